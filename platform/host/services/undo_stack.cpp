#include <optional>
#include <vector>

#include "host/services.h"

namespace {

using Record = std::shared_ptr<IKX_Undo>;

unsigned long newestStep = 0;

struct Step {
    std::string name{};  // a group's
    std::vector<Record> records{};
    unsigned long number = ++newestStep;

    std::string description() const { return name.empty() ? records.front()->Describe() : name; }
};

HRESULT UndoRecords(const std::vector<Record>& records) {
    for (std::size_t i = records.size(); i-- > 0;) {
        const HRESULT result = records[i]->Undo();
        if (!FAILED(result)) continue;
        // Half an undone step is a state that never was.
        for (std::size_t undone = i + 1; undone < records.size(); ++undone) records[undone]->Redo();
        return result;
    }
    return S_OK;
}

HRESULT RedoRecords(const std::vector<Record>& records) {
    for (std::size_t i = 0; i < records.size(); ++i) {
        const HRESULT result = records[i]->Redo();
        if (!FAILED(result)) continue;
        for (std::size_t redone = i; redone-- > 0;) records[redone]->Undo();
        return result;
    }
    return S_OK;
}

class UndoStack final : public IKX_UndoStack {
  public:
    void Push(Record record) override {
        if (IsApplying() || !record) return;
        DropUndone();
        if (openGroups_ > 0) {
            group_.records.push_back(std::move(record));
        } else if (!newestTakesMore_ || !done_.back().records.front()->Merge(*record)) {
            done_.push_back({{}, {std::move(record)}});
            newestTakesMore_ = true;
        }
    }

    bool CanUndo() const override { return !done_.empty(); }
    bool CanRedo() const override { return !undone_.empty(); }

    void Clear() override {
        const bool wasSaved = IsSaved();
        done_.clear();
        undone_.clear();
        group_.records.clear();
        newestTakesMore_ = false;
        ++clearings_;
        saved_.reset();
        if (wasSaved) MarkSaved();
    }

    void MarkSaved() override {
        saved_ = position();
        newestTakesMore_ = false;
    }
    bool IsSaved() const override { return saved_ == position(); }
    void DropUndone() override {
        if (saved_ > done_.size()) saved_.reset();
        undone_.clear();
    }

    HRESULT Undo() override { return move(done_, undone_, UndoRecords); }
    HRESULT Redo() override { return move(undone_, done_, RedoRecords); }

    void SetApplying(bool applying) override {
        if (applying)
            ++applying_;
        else if (applying_ > 0)
            --applying_;
    }
    bool IsApplying() const override { return applying_ > 0; }

    void BeginGroup(std::string_view name) override {
        if (openGroups_++ == 0) group_ = {std::string(name), {}};
    }
    void EndGroup() override {
        if (openGroups_ == 0 || --openGroups_ > 0) return;
        if (!group_.records.empty()) {
            done_.push_back(std::move(group_));
            newestTakesMore_ = false;
        }
        group_ = {};
    }

    unsigned long StepToUndo() const override {
        if (!group_.records.empty()) return group_.number;
        return CanUndo() ? done_.back().number : 0;
    }
    unsigned long StepToRedo() const override { return CanRedo() ? undone_.back().number : 0; }

    std::string UndoDescription() const override { return CanUndo() ? done_.back().description() : ""; }
    std::string RedoDescription() const override { return CanRedo() ? undone_.back().description() : ""; }

  private:
    // How many steps lead here from the oldest state that can be reached.
    std::size_t position() const { return done_.size() + (group_.records.empty() ? 0 : 1); }

    HRESULT move(std::vector<Step>& from, std::vector<Step>& to,
                 HRESULT (*apply)(const std::vector<Record>&)) {
        if (from.empty() || IsApplying() || openGroups_ > 0) return S_OK;
        newestTakesMore_ = false;
        // Moved first: who hears of the change asks at once whether the object is saved.
        to.push_back(std::move(from.back()));
        from.pop_back();
        const std::vector<Record> records = to.back().records;
        const unsigned clearings = clearings_;
        SetApplying(true);
        const HRESULT result = apply(records);
        SetApplying(false);
        // A record may have had the stack cleared.
        if (FAILED(result) && clearings == clearings_) {
            from.push_back(std::move(to.back()));
            to.pop_back();
        }
        return result;
    }

    std::vector<Step> done_;
    std::vector<Step> undone_;
    Step group_;
    int openGroups_ = 0;
    int applying_ = 0;
    unsigned clearings_ = 0;
    std::optional<std::size_t> saved_ = 0;  // a position; nothing when no step leads there any more
    bool newestTakesMore_ = false;
};

}  // namespace

std::shared_ptr<IKX_UndoStack> kxdevUndoStackCreate() {
    return std::make_shared<UndoStack>();
}
