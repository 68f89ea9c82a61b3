#include "painter/editing/edit.h"

#include <algorithm>
#include <utility>

#include "control/control.h"
#include "control/kept_reports.h"
#include "engine/source/writer.h"
#include "painter/parts/design.h"
#include "painter/selection/selection.h"
#include "resources/resources.h"

namespace {

// Controls come or go.
bool ChangesWhatThereIs(const PZV_EDIT& edit) {
    return std::ranges::any_of(edit,
                               [](const PZV_EDITED& edited) { return !edited.before || !edited.after; });
}

const PZV_SAVEDCONTROL* ControlIn(const std::optional<PZV_SAVED>& saved) {
    return saved ? std::get_if<PZV_SAVEDCONTROL>(&*saved) : nullptr;
}

bool ChangesTypes(const PZV_EDIT& edit) {
    return std::ranges::any_of(edit, [](const PZV_EDITED& edited) {
        const PZV_SAVEDCONTROL* before = ControlIn(edited.before);
        const PZV_SAVEDCONTROL* after = ControlIn(edited.after);
        return before && after && before->record.resultType != after->record.resultType;
    });
}

std::vector<PZV_CONTROL*> ComputedFields(const PZV_PAINTER& painter) {
    std::vector<PZV_CONTROL*> fields;
    for (const auto& [id, control] : painter.controls)
        if (control->kind == PZV_KIND::COMPUTE) fields.push_back(control.get());
    return fields;
}

bool ChangesBands(const PZV_EDIT& edit) {
    return std::ranges::any_of(edit, [](const PZV_EDITED& edited) {
        const auto* before = edited.before ? std::get_if<PZV_SAVEDDESIGN>(&*edited.before) : nullptr;
        const auto* after = edited.after ? std::get_if<PZV_SAVEDDESIGN>(&*edited.after) : nullptr;
        return before && after && before->bands != after->bands;
    });
}

// Nobody goes on with a band that is gone.
void FollowBands(PZV_PAINTER& painter) {
    painter.selectedBand = nullptr;
    painter.contextBand = nullptr;
    painter.contextGroup = -1;
    if (!painter.current) pzvPublisherOf(painter).Publish(nullptr, PZVE_REFRESHPROPERTIES, 0, 0);
}

void Tell(PZV_PAINTER& painter, const PZV_EDIT& edit) {
    if (ChangesBands(edit)) FollowBands(painter);
    if (ChangesTypes(edit)) pzvSettleTypes(painter, ComputedFields(painter));
    pzvFitSelection(painter);
    pzvDesignChanged(painter);
    IKX_Publisher& publisher = pzvPublisherOf(painter);
    publisher.Publish(nullptr, PZVE_EDITED, reinterpret_cast<WPARAM>(&edit), 0);
    if (ChangesWhatThereIs(edit)) publisher.Publish(nullptr, PZVE_LISTCHANGED, 0, 0);
}

std::string WrittenWithoutRows(const zve::Object& object) {
    std::string written;
    zve::writeObject(object, written, [](std::string&) {});
    return written;
}

// Every change of the design replaces its source, also one to what it says already.
bool SaysWhatItSaid(const PZV_EDITED& edited) {
    const auto* before = edited.before ? std::get_if<PZV_SAVEDDESIGN>(&*edited.before) : nullptr;
    const auto* after = edited.after ? std::get_if<PZV_SAVEDDESIGN>(&*edited.after) : nullptr;
    if (!before || !after) return false;
    PZV_SAVEDDESIGN withFormerSource = *after;
    withFormerSource.source = before->source;
    const zve::Object &was = before->source->object, &is = after->source->object;
    return withFormerSource == *before && was.savedRows == is.savedRows &&
           WrittenWithoutRows(was) == WrittenWithoutRows(is);
}

PZV_TARGET TargetOf(const PZV_EDITED& edited) {
    const PZV_SAVEDCONTROL* control = ControlIn(edited.before ? edited.before : edited.after);
    return control ? PZV_TARGET(control->record.id) : PZV_TARGET(PZV_DESIGN{});
}

// Controls stand in its bands and columns.
void PutDesignFirst(PZV_EDIT& edit) {
    std::ranges::stable_partition(
        edit, [](const PZV_EDITED& edited) { return TargetOf(edited) == PZV_TARGET(PZV_DESIGN{}); });
}

// The rows that a design keeps may be many: a step has only what it changes of them.
class RowsChange {
  public:
    RowsChange(const std::string& before, const std::string& after)
        : at_(static_cast<std::size_t>(std::ranges::mismatch(before, after).in1 - before.begin())) {
        const auto room = static_cast<std::ptrdiff_t>(std::min(before.size(), after.size()) - at_);
        const auto end = std::mismatch(before.rbegin(), before.rbegin() + room, after.rbegin()).first;
        const auto same = static_cast<std::size_t>(end - before.rbegin());
        before_ = before.substr(at_, before.size() - at_ - same);
        after_ = after.substr(at_, after.size() - at_ - same);
    }
    void turnRound() { std::swap(before_, after_); }
    void apply(std::string& rows) const { rows.replace(at_, before_.size(), after_); }

  private:
    std::size_t at_;
    std::string before_, after_;
};

PZV_SAVEDDESIGN* DesignIn(std::optional<PZV_SAVED>& saved) {
    return saved ? std::get_if<PZV_SAVEDDESIGN>(&*saved) : nullptr;
}

void SetRows(PZV_SAVEDDESIGN& design, std::string rows) {
    if (design.source->object.savedRows != rows) design.change().savedRows = std::move(rows);
}

class UndoEdit final : public IKX_Undo {
  public:
    UndoEdit(PZV_PAINTER& painter, PZV_STEP step, PZV_EDIT edit)
        : painter_(painter), step_(step), edit_(std::move(edit)), reportsSaved_(painter.reportsSaved) {
        PZV_SAVEDDESIGN *before = DesignIn(edit_.front().before), *after = DesignIn(edit_.front().after);
        if (!before || !after) return;
        const std::string &was = before->source->object.savedRows, &is = after->source->object.savedRows;
        if (was != is) rows_.emplace_back(was, is);
        found_ = std::hash<std::string>()(was);
        left_ = std::hash<std::string>()(is);
        SetRows(*before, {});
        SetRows(*after, {});
    }
    HRESULT Undo() override { return turnRound(); }
    HRESULT Redo() override { return turnRound(); }
    std::string Describe() const override { return LoadString(zvResources(), step_.textId); }
    bool Merge(const IKX_Undo& next) override {
        const auto* other = dynamic_cast<const UndoEdit*>(&next);
        if (!other || step_.repeats == PZV_REPEATS::NO || step_.repeats != other->step_.repeats) return false;
        if (!std::ranges::equal(edit_, other->edit_, {}, TargetOf, TargetOf)) return false;
        for (std::size_t i = 0; i < edit_.size(); ++i) edit_[i].after = other->edit_[i].after;
        rows_.insert(rows_.end(), other->rows_.begin(), other->rows_.end());
        left_ = other->left_;
        return true;
    }

  private:
    HRESULT turnRound() {
        kxDrawReleaseCapture(painter_.surface);  // what is being dragged is about to change
        for (PZV_EDITED& edited : edit_) std::swap(edited.before, edited.after);
        const PZV_EDIT edit = withRows();
        // What goes can't stay selected, and what comes back is.
        const bool changesWhatThereIs = ChangesWhatThereIs(edit_);
        if (changesWhatThereIs) pzvClearSelection(painter_);
        const bool isWhole = place(edit);
        if (changesWhatThereIs) selectWhatCameBack();
        Tell(painter_, edit);
        return isWhole ? S_OK : E_FAIL;
    }

    // The rows are those of now, but for what changes. Others may have taken the place of those that it
    // knows, or reports have come in them.
    PZV_EDIT withRows() {
        std::ranges::reverse(rows_);
        for (RowsChange& change : rows_) change.turnRound();
        std::swap(found_, left_);
        PZV_EDIT edit = edit_;
        PZV_SAVEDDESIGN *before = DesignIn(edit.front().before), *after = DesignIn(edit.front().after);
        if (!before || !after) return edit;
        before->source = painter_.object->source;
        std::string rows = before->source->object.savedRows;
        const bool changesThem = !rows_.empty() && std::hash<std::string>()(rows) == found_;
        if (reportsSaved_ != painter_.reportsSaved && !changesThem) {
            zveKeepRowsOf(before->source->object, after->change());
            return edit;
        }
        for (const RowsChange& change : rows_) change.apply(rows);
        SetRows(*after, std::move(rows));
        return edit;
    }

    bool place(const PZV_EDIT& edit) {
        // What goes may have a name that another one takes.
        for (const PZV_EDITED& edited : edit)
            if (const PZV_SAVEDCONTROL* gone = edited.after ? nullptr : ControlIn(edited.before))
                pzvDropControl(painter_, gone->record.id);
        bool isWhole = true;
        for (const PZV_EDITED& edited : edit)
            if (edited.after) isWhole = pzvPlace(painter_, *edited.after) && isWhole;
        return isWhole;
    }

    void selectWhatCameBack() {
        std::vector<HGOB> gobs;
        for (const PZV_EDITED& edited : edit_)
            if (const PZV_SAVEDCONTROL* back = edited.before ? nullptr : ControlIn(edited.after))
                if (const PZV_CONTROL* control = pzvFindControl(painter_, back->record.id))
                    gobs.push_back(control->gob);
        if (!gobs.empty()) pzvSelectGobs(painter_, gobs);
    }

    // The stack is emptied before the painter goes.
    PZV_PAINTER& painter_;
    PZV_STEP step_;
    PZV_EDIT edit_;                     // with no rows
    std::vector<RowsChange> rows_;      // one after the other
    std::size_t found_ = 0, left_ = 0;  // what tells all rows before and after it from others
    unsigned reportsSaved_;             // before it
};

}  // namespace

void pzvSettleTypes(PZV_PAINTER& painter, const std::vector<PZV_CONTROL*>& fields) {
    bool hasChanged = true;
    for (std::size_t round = 0; hasChanged && round < fields.size(); ++round) {
        hasChanged = false;
        for (const PZV_CONTROL* field : fields) {
            const int former = field->resultType;
            PZV_SAVEDCONTROL again = pzvSaveControl(painter, *field);
            again.record.resultType = 0;
            pzvPlaceControl(painter, again);
            hasChanged = hasChanged || field->resultType != former;
        }
    }
}

std::vector<PZV_TARGET> pzvTargetsOf(const std::vector<PZV_CONTROL*>& controls) {
    std::vector<PZV_TARGET> targets;
    for (const PZV_CONTROL* control : controls) targets.emplace_back(control->id);
    return targets;
}

std::vector<PZV_TARGET> pzvAllTargets(const PZV_PAINTER& painter) {
    std::vector<PZV_TARGET> targets{PZV_DESIGN{}};
    for (const auto& [id, control] : painter.controls)
        if (control->kind != PZV_KIND::SELECTION) targets.emplace_back(id);
    return targets;
}

PZV_OPENEDIT pzvBeginEdit(const PZV_PAINTER& painter, std::vector<PZV_TARGET> targets) {
    PZV_OPENEDIT edit{std::move(targets), {}, painter.lastControlId};
    for (const PZV_TARGET& target : edit.targets) edit.before.push_back(pzvSave(painter, target));
    return edit;
}

void pzvEndEdit(PZV_PAINTER& painter, PZV_STEP step, PZV_OPENEDIT open) {
    for (PZV_CONTROLID made = open.lastControl + 1; made <= painter.lastControlId; ++made) {
        const PZV_CONTROL* control = pzvFindControl(painter, made);
        if (!control || control->kind == PZV_KIND::SELECTION) continue;
        open.targets.emplace_back(made);
        open.before.emplace_back();
    }
    PZV_EDIT edit;
    for (std::size_t i = 0; i < open.targets.size(); ++i) {
        PZV_EDITED edited{std::move(open.before[i]), pzvSave(painter, open.targets[i])};
        if (edited.before != edited.after && !SaysWhatItSaid(edited)) edit.push_back(std::move(edited));
    }
    if (edit.empty()) return;
    PutDesignFirst(edit);
    painter.undoStack->Push(std::make_shared<UndoEdit>(painter, step, edit));
    Tell(painter, edit);
}

void pzvEdit(PZV_PAINTER& painter, PZV_STEP step, std::vector<PZV_TARGET> targets,
             const std::function<void()>& change) {
    PZV_OPENEDIT edit = pzvBeginEdit(painter, std::move(targets));
    if (PZV_OPENEDIT* outer = painter.openEdit) {
        for (std::size_t i = 0; i < edit.targets.size(); ++i) {
            const auto* control = std::get_if<PZV_CONTROLID>(&edit.targets[i]);
            const bool isNew = control && *control > outer->lastControl;
            if (isNew || std::ranges::find(outer->targets, edit.targets[i]) != outer->targets.end()) continue;
            outer->targets.push_back(edit.targets[i]);
            outer->before.push_back(std::move(edit.before[i]));
        }
        change();
        return;
    }
    kxDrawReleaseCapture(painter.surface);  // a drag knows only what was there when it began
    painter.openEdit = &edit;
    change();
    painter.openEdit = nullptr;
    std::string told;
    std::ranges::sort(edit.told);
    for (const std::string& text : edit.told) told += (told.empty() ? "" : "\n") + text;
    const std::function<void()> note = std::move(edit.note);
    pzvEndEdit(painter, step, std::move(edit));
    if (note) note();
    if (!told.empty()) MessageBox(painter.designWindow, told, painter.title, MB_ICONEXCLAMATION);
}

void pzvTellWithEdit(PZV_PAINTER& painter, const std::string& text) {
    std::vector<std::string>& told = painter.openEdit->told;
    if (std::ranges::find(told, text) == told.end()) told.push_back(text);
}

void pzvNoteWithEdit(PZV_PAINTER& painter, unsigned flags, unsigned textId, const std::string& argument) {
    const auto note = [app = painter.app, flags, textId, argument] {
        kxsysMessageById(app, zvResources(), textId, flags, std::span(&argument, 1));
    };
    if (painter.openEdit)
        painter.openEdit->note = note;
    else
        note();
}

void pzvEditControls(PZV_PAINTER& painter, PZV_STEP step, const std::vector<PZV_CONTROL*>& controls,
                     const std::function<void(PZV_SAVEDCONTROL& control)>& change) {
    pzvEdit(painter, step, pzvTargetsOf(controls), [&] {
        for (const PZV_CONTROL* control : controls) {
            PZV_SAVEDCONTROL saved = pzvSaveControl(painter, *control);
            change(saved);
            pzvPlaceControl(painter, saved);
        }
    });
}

void pzvEditDesign(PZV_PAINTER& painter, PZV_STEP step,
                   const std::function<void(zve::Object& object)>& change) {
    pzvEdit(painter, step, {PZV_DESIGN{}}, [&] {
        PZV_SAVEDDESIGN saved = pzvSaveDesign(painter);
        change(saved.change());
        pzvPlaceDesign(painter, saved);
    });
}

void pzvEditRows(PZV_PAINTER& painter, PZV_STEP step, const std::string& rows,
                 const std::vector<long>& places) {
    pzvEditDesign(painter, step, [&](zve::Object& design) {
        design.savedRows = rows;
        if (zveKeepsReports(design)) zveFollowKeptRows(*pzvWrittenObject(painter), places, design);
    });
}
