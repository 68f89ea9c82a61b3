// Owns records and knows them by handles that are never used twice, so that a stale handle finds nothing.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

namespace surface {

// The surface's number stands in the upper half, so a handle of another surface finds nothing either.
template <class Record, class Handle>
class HandleTable {
  public:
    explicit HandleTable(std::uint32_t surfaceNumber)
        : base_((static_cast<std::uint64_t>(surfaceNumber) << 32) + kFirstSerial) {}

    Record& add(std::unique_ptr<Record> record) {
        records_.push_back(std::move(record));
        Record& added = *records_.back();
        added.handle = handleAt(records_.size() - 1);
        return added;
    }
    Record* find(Handle handle) const {
        const std::uint64_t slot = reinterpret_cast<std::uintptr_t>(handle) - base_;
        return slot < records_.size() ? records_[slot].get() : nullptr;
    }
    void remove(const Record& record) { records_[slotOf(record.handle)].reset(); }
    // False when the former handle still names a record, or never named one.
    bool rename(Record& record, Handle former) {
        const std::uint64_t slot = slotOf(former);
        if (slot >= records_.size() || records_[slot]) return false;
        records_[slot] = std::move(records_[slotOf(record.handle)]);
        record.handle = former;
        return true;
    }
    template <class Visitor>
    void forEach(Visitor visit) const {
        for (const auto& record : records_)
            if (record) visit(*record);
    }

  private:
    // Small numbers are layer codes where a band is expected.
    static constexpr std::uint64_t kFirstSerial = 64;
    std::uint64_t slotOf(Handle handle) const { return reinterpret_cast<std::uintptr_t>(handle) - base_; }
    Handle handleAt(std::uint64_t slot) const { return reinterpret_cast<Handle>(base_ + slot); }

    std::uint64_t base_;
    std::vector<std::unique_ptr<Record>> records_;
};

}  // namespace surface
