// Undo and Redo in a view that shows rows: what people did there, the newest first. Rows from the database
// have steps of their own. What changes the design, as rows that it keeps or the width of a column, lies in
// the design's history among the steps of other views. Those are theirs to take back.
#pragma once

#include <functional>
#include <set>

#include "views/row_undo.h"

namespace views {

class OwnSteps final : public IKX_History {
  public:
    explicit OwnSteps(const PZV_ROWVIEW& view);
    const PZV_ROWVIEW& view() const { return view_; }

    // ---- What people do: of what was taken back here before, nothing can be redone any more
    void push(const std::shared_ptr<IKX_Undo>& rowStep);
    void asOne(unsigned textId, const std::function<void()>& change);  // of the rows
    void changeDesign(const std::function<void()>& change);
    void designChanged();  // from here
    // They stand in another order, or are others: steps that know them by their numbers are void.
    void rowsReordered() { rows_->Clear(); }
    // Before anybody looks at the steps. In a text its own ones come first.
    void follow(bool isText);

    bool CanUndo() const override { return canUndoText() || undoes(); }
    bool CanRedo() const override { return !canUndoText() && redoes(); }
    HRESULT Undo() override;
    HRESULT Redo() override;
    std::string UndoDescription() const override;
    std::string RedoDescription() const override;

  private:
    HWND control() const { return pzvFindEngineControl(view_.window); }
    long countRows() const { return zveSendMessage(control(), ZVEM_ROW_COUNT, 0, 0); }
    bool canUndoText() const;
    // Of the design's steps: 0 unless it was done here.
    unsigned long own(unsigned long step) const { return ofDesign_.contains(step) ? step : 0; }
    // Whose step is next; null: there is none.
    IKX_UndoStack* undoes() const;
    IKX_UndoStack* redoes() const;

    PZV_ROWVIEW view_;
    std::shared_ptr<IKX_UndoStack> rows_ = kxdevUndoStackCreate();
    std::shared_ptr<IKX_UndoStack> design_;
    std::set<unsigned long> ofDesign_;  // those that were done here
    long countedRows_ = 0;              // after the last step
    bool isText_ = false;
};

}  // namespace views
