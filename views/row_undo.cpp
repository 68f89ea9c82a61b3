#include "views/row_undo.h"

#include <algorithm>
#include <utility>

#include "engine/property/letter_case.h"
#include "painter/object/events.h"
#include "resources/resources.h"

namespace {

constexpr long kAllRows = CKXWS_ZevoformUndoDeleteRow::kAllRows;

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

class DeletedRows final : public RowStep {
  public:
    DeletedRows(const PZV_ROWVIEW& view, long row, unsigned textId) : RowStep(view, textId), row_(row) {
        const HWND control = pzvFindEngineControl(view.window);
        const long last = row == kAllRows ? zveSendMessage(control, ZVEM_ROW_COUNT, 0, 0) : row;
        for (long each = row == kAllRows ? 1 : row; each <= last; ++each) saveRow(control, each);
        deletedBefore_ = deletedIn(control);
    }

  private:
    void saveRow(HWND control, long row) {
        std::vector<zve::Value>& values = rows_.emplace_back();
        for (int column = 1; zveGetColumnType(control, column); ++column)
            zveGetItem(control, row, column, &values.emplace_back());
    }
    static long deletedIn(HWND control) { return zveSendMessage(control, ZVEM_DELETED_COUNT, 0, 0); }
    void undo(HWND control) override {
        long row = std::max(row_, 1L);
        // Rows of the database come back as its own; only what was new has to be made again.
        if (deletedIn(control) - deletedBefore_ == std::ssize(rows_))
            return void(zveRestoreRows(control, row, std::ssize(rows_)));
        for (const std::vector<zve::Value>& values : rows_) {
            zveSendMessage(control, ZVEM_INSERT_ROW, 0, row);
            for (int column = 1; const zve::Value& value : values) zveSetItem(control, row, column++, value);
            ++row;
        }
    }
    void redo(HWND control) override {
        if (row_ == kAllRows)
            zveSendMessage(control, ZVEM_DELETE_ALL, 0, 0);
        else
            zveSendMessage(control, ZVEM_DELETE_ROW, 0, row_);
    }

    long row_;
    long deletedBefore_ = 0;
    std::vector<std::vector<zve::Value>> rows_;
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

}  // namespace

std::shared_ptr<IKX_Undo> CKXWS_ZevoformUndoInsertRow::Create(const PZV_ROWVIEW& view, long row,
                                                              unsigned textId) {
    return std::make_shared<InsertedRow>(view, row, textId);
}

std::shared_ptr<IKX_Undo> CKXWS_ZevoformUndoDeleteRow::Create(const PZV_ROWVIEW& view, long row,
                                                              unsigned textId) {
    return std::make_shared<DeletedRows>(view, row, textId);
}

std::shared_ptr<IKX_Undo> CKXWS_ZevoformUndoItemChange::Create(const PZV_ROWVIEW& view, PZV_ITEMCHANGE change,
                                                               unsigned textId) {
    return std::make_shared<ChangedItem>(view, std::move(change), textId);
}

HWND pzvFindEngineControl(HWND window) {
    HWND child = GetWindow(window, GW_CHILD);
    while (child && !zve::sameName(GetClassName(child), "kxzv90")) child = GetWindow(child, GW_HWNDNEXT);
    return child;
}
