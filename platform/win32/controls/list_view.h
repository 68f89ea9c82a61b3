// "SysListView32": rows with columns, or the same rows as a list or as icons.
#pragma once

#include <QPoint>
#include <QWidget>
#include <array>

#include "win32/controls/control.h"
#include "win32/controls/custom_draw.h"
#include "win32/controls/list_view_rows.h"

class QAbstractItemView;
class QItemSelection;
class QListView;
class QMouseEvent;
class QStackedLayout;
class QTreeView;

namespace win32 {

// Being both a QWidget and a Control, it can sit in Qt layouts and answer window messages. It
// keeps one ListRows beside a tree view and a list view, so rows are stored apart from the widget
// that shows them.
class ListView final : public QWidget, public Control {
  public:
    ListView(const CREATESTRUCT& create, QWidget* parent);
    ~ListView() override;

    QSize sizeHint() const override;

  protected:
    void created() override;
    // An empty result stands for a message not answered here, as opposed to an answer of 0; the
    // three parts below return the same type and so can make that distinction too.
    std::optional<LRESULT> answer(UINT message, WPARAM wParam, LPARAM lParam) override;
    void focusChanged(bool gained) override;
    bool eventFilter(QObject* watched, QEvent* event) override;

  private:
    friend class ListDelegate;

    std::optional<LRESULT> answerColumns(UINT message, WPARAM wParam, LPARAM lParam);
    std::optional<LRESULT> answerRows(UINT message, WPARAM wParam, LPARAM lParam);
    std::optional<LRESULT> answerLook(UINT message, WPARAM wParam, LPARAM lParam);

    // Returns a reference, so callers need no null check, and a const method can still get a view
    // it may change.
    QAbstractItemView& view() const;
    void prepare(QAbstractItemView& view);
    void applyStyle(DWORD style);
    int insertColumn(int place, const LVCOLUMN& column);
    int insertRow(const LVITEM& item);
    void setState(int row, const LVITEM& item);
    UINT state(int row) const;
    void selectRows(const std::vector<int>& rows);
    std::vector<int> selectedRows() const;
    int next(int after, LPARAM flags) const;
    int hitTest(LVHITTESTINFO& hit) const;
    LRESULT setImages(WPARAM kind, HIMAGELIST images);
    void useImages();
    void fitGrid(int row);

    void reportSelection(const QItemSelection& chosen, const QItemSelection& left);
    void report(UINT code, int row, UINT newState = 0, UINT oldState = 0);
    bool pressed(const QMouseEvent& event);
    bool moved(const QMouseEvent& event);
    bool released(const QMouseEvent& event);
    bool typed(int qtKey);

    ListRows* rows_;
    QTreeView* report_;
    QListView* list_;
    QStackedLayout* views_;
    CustomDraw customDraw_;
    // Both slots start as null; ListRows::setImages takes a single list, so only one can supply
    // the row pictures at a time.
    std::array<HIMAGELIST, 2> images_{};
    QPoint pressPlace_;
    // Rows count from 0, so -1 can't be a real one and ListRows::has refuses it.
    int pressedRow_ = -1;
    bool dragging_ = false;
};

}  // namespace win32
