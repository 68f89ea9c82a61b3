// Objects behind handles. A handle is a slot's number and how often the slot was used, so a stale handle
// finds nothing.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

namespace win32 {

template <class Handle, class Object, class Owner = std::unique_ptr<Object>>
class HandleTable {
  public:
    Handle add(Owner object) {
        if (free_.empty()) {
            free_.push_back(static_cast<std::uint32_t>(slots_.size()));
            slots_.emplace_back();
        }
        const std::uint32_t index = free_.back();
        free_.pop_back();
        Slot& slot = slots_[index];
        slot.object = std::move(object);
        return reinterpret_cast<Handle>((std::uintptr_t{slot.uses} << 32) | (index + 1));
    }

    Object* find(Handle handle) const {
        const Slot* slot = slotOf(handle);
        return slot ? &*slot->object : nullptr;
    }

    // Empty for a stale handle.
    Owner take(Handle handle) {
        Slot* slot = const_cast<Slot*>(slotOf(handle));
        if (!slot) return Owner{};
        ++slot->uses;
        free_.push_back(static_cast<std::uint32_t>(slot - slots_.data()));
        return std::exchange(slot->object, Owner{});
    }

    std::vector<Handle> all() const {
        std::vector<Handle> handles;
        for (std::size_t index = 0; index < slots_.size(); ++index)
            if (slots_[index].object)
                handles.push_back(
                    reinterpret_cast<Handle>((std::uintptr_t{slots_[index].uses} << 32) | (index + 1)));
        return handles;
    }

  private:
    struct Slot {
        Owner object{};
        std::uint32_t uses = 1;
    };

    const Slot* slotOf(Handle handle) const {
        const auto value = reinterpret_cast<std::uintptr_t>(handle);
        const std::uintptr_t index = (value & 0xFFFFFFFF) - 1;
        if (index >= slots_.size() || slots_[index].uses != value >> 32 || !slots_[index].object)
            return nullptr;
        return &slots_[index];
    }

    std::vector<Slot> slots_;
    std::vector<std::uint32_t> free_;
};

}  // namespace win32
