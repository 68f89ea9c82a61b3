#include "win32/controls/tree_view.h"

#include <QLineEdit>
#include <QMouseEvent>
#include <QPainter>

#include "win32/controls/image_list.h"
#include "win32/controls/line_as_text.h"
#include "win32/controls/size_hints.h"
#include "win32/core/keys.h"
#include "win32/gdi/qt_bridge.h"

namespace win32 {

struct TreeItem final : QTreeWidgetItem {
    HTREEITEM handle = nullptr;
    LPARAM parameter = 0;
    int image = 0;
    int selectedImage = 0;
};

class TreeDelegate final : public QStyledItemDelegate {
  public:
    explicit TreeDelegate(TreeView& tree) : QStyledItemDelegate(&tree), tree_(tree) {}

    void setModelData(QWidget* editor, QAbstractItemModel*, const QModelIndex&) const override {
        if (const auto* line = qobject_cast<const QLineEdit*>(editor)) tree_.typed_ = line->text();
    }

  protected:
    // A menu that opens by keys takes these, not the text that is typed: its commands mean that.
    bool eventFilter(QObject* editor, QEvent* event) override {
        const bool opensMenu = event->type() == QEvent::FocusOut &&
                               static_cast<QFocusEvent*>(event)->reason() == Qt::MenuBarFocusReason;
        if (!opensMenu) return QStyledItemDelegate::eventFilter(editor, event);
        QFocusEvent leaving(QEvent::FocusOut, Qt::PopupFocusReason);
        return editor->event(&leaving);
    }
    void initStyleOption(QStyleOptionViewItem* option, const QModelIndex& index) const override {
        QStyledItemDelegate::initStyleOption(option, index);
        const TreeItem* item = tree_.itemOf(index);
        if (!item) return;
        const QImage picture =
            ImageOf(tree_.images_, tree_.currentItem() == item ? item->selectedImage : item->image);
        if (!picture.isNull()) {
            option->features |= QStyleOptionViewItem::HasDecoration;
            option->icon = ItemIcon(picture);
            option->decorationSize = picture.deviceIndependentSize().toSize();
        }
        tree_.customDraw_.color(reinterpret_cast<std::uintptr_t>(item->handle), item->parameter, *option);
    }

  private:
    TreeView& tree_;
};

TreeView::TreeView(const CREATESTRUCT& create, QWidget* parent) : QTreeWidget(parent) {
    setHeaderHidden(true);
    setUniformRowHeights(true);
    setEditTriggers(NoEditTriggers);
    setRootIsDecorated((create.style & TVS_HASBUTTONS) && (create.style & TVS_LINESATROOT));
    setItemDelegate(new TreeDelegate(*this));
    if (!(create.style & WS_BORDER) && !(create.dwExStyle & WS_EX_CLIENTEDGE)) setFrameShape(NoFrame);
    QObject::connect(this, &QTreeWidget::currentItemChanged, this, &TreeView::reportSelection);
}

TreeView::~TreeView() {
    QObject::disconnect(this, nullptr, this, nullptr);
}

void TreeView::created() {
    WatchPart(handle(), viewport());
}

QSize TreeView::sizeHint() const {
    return ListSizeHint(*this);
}

TreeItem* TreeView::find(HTREEITEM handle) const {
    const auto found = items_.find(handle);
    return found == items_.end() ? nullptr : found->second;
}

TreeItem* TreeView::itemOf(const QModelIndex& index) const {
    return static_cast<TreeItem*>(itemFromIndex(index));
}

// The item that commands mean is always the one that shows as selected. Qt would let go of it at a click with
// Ctrl, and begin at the first item without a sign when the focus comes.
QItemSelectionModel::SelectionFlags TreeView::selectionCommand(const QModelIndex& index,
                                                               const QEvent*) const {
    return index.isValid() ? QItemSelectionModel::ClearAndSelect | QItemSelectionModel::Rows
                           : QItemSelectionModel::NoUpdate;
}

void TreeView::reportSelection(QTreeWidgetItem* now, QTreeWidgetItem* before) {
    if (now && !now->isSelected())
        selectionModel()->select(currentIndex(),
                                 QItemSelectionModel::ClearAndSelect | QItemSelectionModel::Rows);
    NMTREEVIEW change;
    const auto fill = [](TVITEM& target, QTreeWidgetItem* item) {
        if (!item) return;
        target.mask = TVIF_HANDLE | TVIF_PARAM;
        target.hItem = static_cast<TreeItem*>(item)->handle;
        target.lParam = static_cast<TreeItem*>(item)->parameter;
    };
    fill(change.itemNew, now);
    fill(change.itemOld, before);
    Notify(handle(), TVN_SELCHANGED, change);
}

void TreeView::assign(TreeItem& item, const TVITEM& values) {
    if (values.mask & TVIF_TEXT) item.setText(0, QString::fromStdString(values.pszText));
    if (values.mask & TVIF_IMAGE) item.image = values.iImage;
    if (values.mask & TVIF_SELECTEDIMAGE) item.selectedImage = values.iSelectedImage;
    if (values.mask & TVIF_PARAM) item.parameter = values.lParam;
    if (!(values.mask & TVIF_STATE)) return viewport()->update();
    if (values.stateMask & TVIS_BOLD) {
        QFont font = item.font(0);
        font.setBold((values.state & TVIS_BOLD) != 0);
        item.setFont(0, font);
    }
    if (values.stateMask & TVIS_EXPANDED) item.setExpanded((values.state & TVIS_EXPANDED) != 0);
    if ((values.stateMask & values.state & TVIS_SELECTED) != 0) setCurrentItem(&item);
}

LRESULT TreeView::insert(const TVINSERTSTRUCT& insertion) {
    QTreeWidgetItem* parent = find(insertion.hParent);
    if (!parent) parent = invisibleRootItem();
    auto* item = new TreeItem;
    item->handle = reinterpret_cast<HTREEITEM>(++lastHandle_);
    item->setFlags(item->flags() | Qt::ItemIsEditable);
    items_.emplace(item->handle, item);

    const TreeItem* previous = find(insertion.hInsertAfter);
    int place = parent->childCount();
    if (insertion.hInsertAfter == TVI_FIRST) place = 0;
    if (previous && parent->indexOfChild(const_cast<TreeItem*>(previous)) >= 0)
        place = parent->indexOfChild(const_cast<TreeItem*>(previous)) + 1;
    parent->insertChild(place, item);
    assign(*item, insertion.item);
    return reinterpret_cast<LRESULT>(item->handle);
}

void TreeView::forget(TreeItem& item) {
    for (int i = 0; i < item.childCount(); ++i) forget(static_cast<TreeItem&>(*item.child(i)));
    if (edited_ == item.handle) edited_ = nullptr;
    if (mark_ == item.handle) mark_ = nullptr;
    items_.erase(item.handle);
}

bool TreeView::remove(HTREEITEM handle) {
    if (!handle || handle == TVI_ROOT) {
        items_.clear();
        edited_ = mark_ = nullptr;
        clear();
        return true;
    }
    TreeItem* item = find(handle);
    if (!item) return false;
    // The neighbour is chosen, and told, while the item is still there.
    if (currentItem() == item) {
        QTreeWidgetItem* neighbour = itemBelow(item);
        while (neighbour && neighbour->parent() != item->parent()) neighbour = itemBelow(neighbour);
        setCurrentItem(neighbour ? neighbour : itemAbove(item));
        item = find(handle);
        if (!item) return true;
    }
    forget(*item);
    delete item;
    return true;
}

bool TreeView::read(TVITEM& values) const {
    TreeItem* item = find(values.hItem);
    if (!item) return false;
    if (values.mask & TVIF_TEXT) values.pszText = item->text(0).toStdString();
    values.iImage = item->image;
    values.iSelectedImage = item->selectedImage;
    values.lParam = item->parameter;
    values.state = (item->isSelected() ? TVIS_SELECTED : 0) | (item->font(0).bold() ? TVIS_BOLD : 0) |
                   (item->isExpanded() ? TVIS_EXPANDED : 0);
    return true;
}

bool TreeView::expand(HTREEITEM handle, WPARAM action) {
    TreeItem* item = find(handle);
    if (!item || item->childCount() == 0) return false;
    item->setExpanded(action == TVE_EXPAND || (action == TVE_TOGGLE && !item->isExpanded()));
    return true;
}

HTREEITEM TreeView::next(HTREEITEM handle, WPARAM relation) const {
    const auto handleOf = [](const QTreeWidgetItem* item) {
        return item ? static_cast<const TreeItem*>(item)->handle : nullptr;
    };
    if (relation == TVGN_ROOT) return handleOf(topLevelItem(0));
    if (relation == TVGN_CARET) return handleOf(currentItem());
    if (relation == TVGN_CHILD && (!handle || handle == TVI_ROOT)) return handleOf(topLevelItem(0));
    TreeItem* item = find(handle);
    if (!item) return nullptr;
    if (relation == TVGN_PARENT) return handleOf(item->parent());
    if (relation == TVGN_CHILD) return handleOf(item->child(0));
    const QTreeWidgetItem* parent = item->parent() ? item->parent() : invisibleRootItem();
    const int place = parent->indexOfChild(item);
    return handleOf(parent->child(relation == TVGN_NEXT ? place + 1 : place - 1));
}

HTREEITEM TreeView::hitTest(TVHITTESTINFO& hit) const {
    const QPoint place = viewport()->mapFrom(this, QPoint(hit.pt.x, hit.pt.y));
    const auto* item = static_cast<TreeItem*>(itemAt(place));
    hit.hItem = item ? item->handle : nullptr;
    hit.flags = TVHT_NOWHERE;
    if (!item) return nullptr;
    const QRect row = visualItemRect(item);
    const int margin = style()->pixelMetric(QStyle::PM_FocusFrameHMargin) + 1;
    const QImage picture = ImageOf(images_, item->image);
    const int label =
        row.left() + (picture.isNull() ? 0 : picture.deviceIndependentSize().toSize().width() + 2 * margin);
    const QFontMetrics metrics(item->font(0).resolve(font()));
    const int end = label + metrics.horizontalAdvance(item->text(0)) + 2 * margin;
    if (place.x() < row.left())
        hit.flags = item->childCount() && place.x() >= row.left() - indentation() ? TVHT_ONITEMBUTTON
                                                                                  : TVHT_ONITEMINDENT;
    else
        hit.flags = place.x() < label ? TVHT_ONITEMICON
                    : place.x() < end ? TVHT_ONITEMLABEL
                                      : TVHT_ONITEMRIGHT;
    return hit.hItem;
}

LRESULT TreeView::edit(HTREEITEM handle) {
    TreeItem* item = find(handle);
    if (!item || !(styleBits() & TVS_EDITLABELS) || state() == EditingState) return 0;
    NMTVDISPINFO info;
    info.item.mask = TVIF_HANDLE | TVIF_PARAM;
    info.item.hItem = handle;
    info.item.lParam = item->parameter;
    if (Notify(Control::handle(), TVN_BEGINLABELEDIT, info) || !find(handle)) return 0;
    edited_ = handle;
    typed_.reset();
    setCurrentItem(item);
    SetFocus(Control::handle());
    editItem(item);
    return reinterpret_cast<LRESULT>(Control::handle());
}

void TreeView::closeEditor(QWidget* editor, QAbstractItemDelegate::EndEditHint) {
    // Tab leads on to no other label.
    QTreeWidget::closeEditor(editor, QAbstractItemDelegate::NoHint);
    endEdit();
}

void TreeView::endEdit() {
    const HTREEITEM handle = std::exchange(edited_, nullptr);
    const std::optional<QString> typed = std::exchange(typed_, std::nullopt);
    const TreeItem* item = find(handle);
    if (!item) return;
    NMTVDISPINFO info;
    info.item.mask = TVIF_HANDLE | TVIF_PARAM | (typed ? TVIF_TEXT : 0);
    info.item.hItem = handle;
    info.item.lParam = item->parameter;
    info.item.pszText = typed.value_or(QString()).toStdString();
    const bool taken = Notify(Control::handle(), TVN_ENDLABELEDIT, info) != 0;
    if (TreeItem* still = find(handle); still && taken && typed) still->setText(0, *typed);
}

std::optional<LRESULT> TreeView::answer(UINT message, WPARAM wParam, LPARAM lParam) {
    const auto handle = reinterpret_cast<HTREEITEM>(lParam);
    switch (message) {
        case TVM_INSERTITEM:
            return insert(*reinterpret_cast<const TVINSERTSTRUCT*>(lParam));
        case TVM_DELETEITEM:
            return remove(handle);
        case TVM_GETCOUNT:
            return static_cast<LRESULT>(items_.size());
        case TVM_GETITEM:
            return read(*reinterpret_cast<TVITEM*>(lParam));
        case TVM_SETITEM: {
            const auto& values = *reinterpret_cast<const TVITEM*>(lParam);
            TreeItem* item = find(values.hItem);
            if (item) assign(*item, values);
            return item != nullptr;
        }
        case TVM_EXPAND:
            return expand(handle, wParam);
        case TVM_GETNEXTITEM:
            return reinterpret_cast<LRESULT>(next(handle, wParam));
        case TVM_SELECTITEM:
            setCurrentItem(find(handle));
            return TRUE;
        case TVM_ENSUREVISIBLE:
            scrollToItem(find(handle));
            return TRUE;
        case TVM_EDITLABEL:
            return edit(handle);
        case TVM_HITTEST:
            return reinterpret_cast<LRESULT>(hitTest(*reinterpret_cast<TVHITTESTINFO*>(lParam)));
        case TVM_SETIMAGELIST:
            viewport()->update();
            return reinterpret_cast<LRESULT>(std::exchange(images_, reinterpret_cast<HIMAGELIST>(lParam)));
        case TVM_SETINSERTMARK:
            mark_ = handle;
            markBelow_ = wParam != 0;
            viewport()->update();
            return TRUE;
        case TVM_SETINSERTMARKCOLOR:
            viewport()->update();
            return std::exchange(markColor_, static_cast<COLORREF>(lParam));
        case WM_GETDLGCODE:
            return state() == EditingState ? DLGC_WANTALLKEYS : DLGC_WANTARROWS | DLGC_WANTCHARS;
        default:
            return answerAsText(message);
    }
}

std::optional<LRESULT> TreeView::answerAsText(UINT message) const {
    auto* line = state() == EditingState ? viewport()->findChild<QLineEdit*>() : nullptr;
    return line ? AnswerAsText(*line, message) : std::nullopt;
}

void TreeView::focusChanged(bool gained) {
    Notify(handle(), gained ? NM_SETFOCUS : NM_KILLFOCUS);
}

void TreeView::mousePressEvent(QMouseEvent* event) {
    // The parent hears of a click while the item that was selected before still is. The right button selects
    // nothing.
    if (event->button() != Qt::LeftButton) return;
    if (Notify(handle(), NM_CLICK) == 0 && IsWindow(handle())) QTreeWidget::mousePressEvent(event);
}

void TreeView::mouseReleaseEvent(QMouseEvent* event) {
    if (event->button() == Qt::RightButton)
        Notify(handle(), NM_RCLICK);
    else
        QTreeWidget::mouseReleaseEvent(event);
}

void TreeView::mouseDoubleClickEvent(QMouseEvent* event) {
    if (event->button() != Qt::LeftButton) return;
    if (Notify(handle(), NM_DBLCLK) == 0 && IsWindow(handle())) QTreeWidget::mouseDoubleClickEvent(event);
}

void TreeView::keyPressEvent(QKeyEvent* event) {
    NMTVKEYDOWN key;
    key.wVKey = static_cast<WORD>(VirtualKeyOf(event->key()));
    if (key.wVKey && (Notify(handle(), TVN_KEYDOWN, key) || !IsWindow(handle()))) return;
    QTreeWidget::keyPressEvent(event);
}

void TreeView::paintEvent(QPaintEvent* event) {
    customDraw_.begin(handle());
    QTreeWidget::paintEvent(event);
    drawInsertMark();
}

void TreeView::drawInsertMark() {
    const TreeItem* item = find(mark_);
    if (!item) return;
    const QRect row = visualItemRect(item);
    QPainter painter(viewport());
    painter.setPen(QPen(ToQColor(markColor_), 2));
    const int y = markBelow_ ? row.bottom() : row.top();
    painter.drawLine(row.left(), y, row.right(), y);
}

}  // namespace win32
