#include "views/row_undo.h"

#include <algorithm>
#include <utility>

#include "control/all_rows.h"
#include "engine/property/letter_case.h"
#include "painter/object/events.h"
#include "resources/resources.h"

namespace {

class RowStep : public IKX_Undo {
  public:
    RowStep(const PZV_ROWVIEW& view, unsigned textId) : view_(view), textId_(textId) {}
    HRESULT Undo() final { return apply(&RowStep::undo); }
    HRESULT Redo() final { return apply(&RowStep::redo); }
    std::string Describe() const final { return LoadString(zvResources(), textId_); }

  protected:
    virtual void undo(HWND control) = 0;
    virtual void redo(HWND control) = 0;

  private:
    HRESULT apply(void (RowStep::*change)(HWND control)) {
        if (!view_.registry.QueryService<IVS_PaneManager>()->FindView(view_.view)) return E_FAIL;
        const HWND control = pzvFindEngineControl(view_.window);
        if (!control) return E_FAIL;
        (this->*change)(control);
        pzvAsk(*view_.registry.QueryService<IKX_Publisher>(), PZVE_ROWS35030);
        return S_OK;
    }

    PZV_ROWVIEW view_;
    unsigned textId_;
};

class InsertedRow final : public RowStep {
  public:
    InsertedRow(const PZV_ROWVIEW& view, long row, unsigned textId) : RowStep(view, textId), row_(row) {}

  private:
    void undo(HWND control) override { zveSendMessage(control, ZVEM_DELETE_ROW, 0, row_); }
    void redo(HWND control) override {
        const LRESULT row = zveSendMessage(control, ZVEM_INSERT_ROW, 0, row_);
        if (row > 0) zveSendMessage(control, ZVEM_GO_TO_ROW, 0, row);
    }

    long row_;
};

class ImportedRows final : public RowStep {
  public:
    ImportedRows(const PZV_ROWVIEW& view, std::vector<long> rows, unsigned textId)
        : RowStep(view, textId), numbers_(std::move(rows)) {}

  private:
    void undo(HWND control) override {
        // Each time the current row is looked for, from the first one on. There may be very many.
        long current = 0;
        int column = 0;
        zveGetCurrentCell(control, &current, &column);
        if (current) zveSetCurrentCell(control, 1, column);
        for (const long row : numbers_) rows_[row] = zveNewRowAt(control, row);
        zveArrangeRows(control, others(zveSendMessage(control, ZVEM_ROW_COUNT, 0, 0)));
        for (std::size_t i = 0; i < numbers_.size(); ++i)
            zveSendMessage(control, ZVEM_DELETE_ROW, 0, zveSendMessage(control, ZVEM_ROW_COUNT, 0, 0));
        const long above = std::ranges::lower_bound(numbers_, current) - numbers_.begin();
        const long count = zveSendMessage(control, ZVEM_ROW_COUNT, 0, 0);
        if (current && count) zveSetCurrentCell(control, std::min(current - above, count), column);
    }
    void redo(HWND control) override {
        zveInsertRows(control, rows_);
        rows_.clear();
    }
    // Above those that go: from the end each goes at once.
    std::vector<long> others(long count) const {
        std::vector<long> others;
        for (long row = 1; row <= count; ++row)
            if (!std::ranges::binary_search(numbers_, row)) others.push_back(row);
        return others;
    }

    std::vector<long> numbers_;
    std::map<long, ZVE_NEWROW> rows_;  // once they are taken back
};

class DeletedRow final : public RowStep {
  public:
    DeletedRow(const PZV_ROWVIEW& view, long row, unsigned textId) : RowStep(view, textId), row_(row) {
        const HWND control = pzvFindEngineControl(view.window);
        deleted_ = zveNewRowAt(control, row);
        deletedBefore_ = deletedIn(control);
    }

  private:
    static long deletedIn(HWND control) { return zveSendMessage(control, ZVEM_DELETED_COUNT, 0, 0); }

    void undo(HWND control) override {
        // A row of the database comes back as its own; only one that was new has to be made again.
        if (deletedIn(control) > deletedBefore_) return void(zveRestoreRows(control, row_, 1));
        if (deleted_.cameWhole) return zveInsertRows(control, {{row_, deleted_}});
        zveSendMessage(control, ZVEM_INSERT_ROW, 0, row_);
        for (int column = 1; const zve::Value& value : deleted_.values)
            zveSetItem(control, row_, column++, value);
    }
    void redo(HWND control) override { zveSendMessage(control, ZVEM_DELETE_ROW, 0, row_); }

    long row_;
    long deletedBefore_ = 0;
    ZVE_NEWROW deleted_;
};

class ChangedItem final : public RowStep {
  public:
    ChangedItem(const PZV_ROWVIEW& view, PZV_ITEMCHANGE change, unsigned textId)
        : RowStep(view, textId), change_(std::move(change)) {}

  private:
    void undo(HWND control) override { set(control, change_.before); }
    void redo(HWND control) override { set(control, change_.after); }
    void set(HWND control, const zve::Value& value) const {
        zveSetItem(control, change_.row, change_.column, value);
    }

    PZV_ITEMCHANGE change_;
};

// A deleted row may have come back as another one since, but with its number.
class OrderedRows final : public RowStep {
  public:
    OrderedRows(const PZV_ROWVIEW& view, std::vector<long> order, unsigned textId)
        : RowStep(view, textId), forth_(std::move(order)), back_(forth_.size()) {
        for (long row = 0; const long former : forth_) back_[static_cast<std::size_t>(former) - 1] = ++row;
    }

  private:
    void undo(HWND control) override { zveArrangeRows(control, back_); }
    void redo(HWND control) override { zveArrangeRows(control, forth_); }

    std::vector<long> forth_, back_;
};

}  // namespace

std::shared_ptr<IKX_Undo> CKXWS_ZevoformUndoInsertRow::Create(const PZV_ROWVIEW& view, long row,
                                                              unsigned textId) {
    return std::make_shared<InsertedRow>(view, row, textId);
}

std::shared_ptr<IKX_Undo> CKXWS_ZevoformUndoDeleteRow::Create(const PZV_ROWVIEW& view, long row,
                                                              unsigned textId) {
    return std::make_shared<DeletedRow>(view, row, textId);
}

std::shared_ptr<IKX_Undo> CKXWS_ZevoformUndoImport::Create(const PZV_ROWVIEW& view, std::vector<long> rows,
                                                           unsigned textId) {
    return std::make_shared<ImportedRows>(view, std::move(rows), textId);
}

std::shared_ptr<IKX_Undo> CKXWS_ZevoformUndoItemChange::Create(const PZV_ROWVIEW& view, PZV_ITEMCHANGE change,
                                                               unsigned textId) {
    return std::make_shared<ChangedItem>(view, std::move(change), textId);
}

std::shared_ptr<IKX_Undo> CKXWS_ZevoformUndoOrder::Create(const PZV_ROWVIEW& view, std::vector<long> order,
                                                          unsigned textId) {
    return std::make_shared<OrderedRows>(view, std::move(order), textId);
}

HWND pzvFindEngineControl(HWND window) {
    HWND child = GetWindow(window, GW_CHILD);
    while (child && !zve::sameName(GetClassName(child), "kxzv90")) child = GetWindow(child, GW_HWNDNEXT);
    return child;
}
