// "SysTreeView32"
#pragma once

#include <QTreeWidget>
#include <optional>
#include <unordered_map>

#include "win32/controls/control.h"
#include "win32/controls/custom_draw.h"

namespace win32 {

struct TreeItem;

class TreeView final : public QTreeWidget, public Control {
  public:
    TreeView(const CREATESTRUCT& create, QWidget* parent);
    ~TreeView() override;

    QSize sizeHint() const override;

  protected:
    void created() override;
    std::optional<LRESULT> answer(UINT message, WPARAM wParam, LPARAM lParam) override;
    void focusChanged(bool gained) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void paintEvent(QPaintEvent* event) override;
    void closeEditor(QWidget* editor, QAbstractItemDelegate::EndEditHint hint) override;
    QItemSelectionModel::SelectionFlags selectionCommand(const QModelIndex& index,
                                                         const QEvent* event) const override;

  private:
    friend class TreeDelegate;

    TreeItem* find(HTREEITEM handle) const;
    TreeItem* itemOf(const QModelIndex& index) const;
    LRESULT insert(const TVINSERTSTRUCT& insertion);
    bool remove(HTREEITEM handle);
    void forget(TreeItem& item);
    void assign(TreeItem& item, const TVITEM& values);
    bool read(TVITEM& values) const;
    bool expand(HTREEITEM handle, WPARAM action);
    HTREEITEM next(HTREEITEM handle, WPARAM relation) const;
    HTREEITEM hitTest(TVHITTESTINFO& hit) const;
    LRESULT edit(HTREEITEM handle);
    void endEdit();
    std::optional<LRESULT> answerAsText(UINT message) const;  // while a label is typed
    void reportSelection(QTreeWidgetItem* now, QTreeWidgetItem* before);
    void drawInsertMark();

    std::unordered_map<HTREEITEM, TreeItem*> items_;
    std::uintptr_t lastHandle_ = 0;
    HIMAGELIST images_ = nullptr;
    CustomDraw customDraw_;
    HTREEITEM edited_ = nullptr;
    std::optional<QString> typed_;
    HTREEITEM mark_ = nullptr;
    bool markBelow_ = false;
    COLORREF markColor_ = 0;
};

}  // namespace win32
