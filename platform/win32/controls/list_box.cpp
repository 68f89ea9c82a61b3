#include "win32/controls/list_box.h"

#include <QKeyEvent>
#include <QMouseEvent>
#include <algorithm>

#include "scope/raised.h"
#include "win32/choosing_keys.h"
#include "win32/controls/size_hints.h"
#include "win32/core/window_object.h"

namespace win32 {
namespace {

bool IsOwnerDrawn(DWORD style) {
    return (style & (LBS_OWNERDRAWFIXED | LBS_OWNERDRAWVARIABLE)) != 0;
}

}  // namespace

ListBox::ListBox(const CREATESTRUCT& create, QWidget* parent)
    : QListWidget(parent),
      style_(create.style),
      items_(*model(), {(create.style & LBS_SORT) != 0,
                        !IsOwnerDrawn(create.style) || (create.style & LBS_HASSTRINGS)}) {
    setSelectionMode(style_ & LBS_EXTENDEDSEL   ? ExtendedSelection
                     : style_ & LBS_MULTIPLESEL ? MultiSelection
                                                : SingleSelection);
    if (IsOwnerDrawn(style_)) setItemDelegate(new OwnerItemDelegate(ODT_LISTBOX, *this));
    if (!(style_ & WS_BORDER) && !(create.dwExStyle & WS_EX_CLIENTEDGE)) setFrameShape(NoFrame);
    setHorizontalScrollMode(ScrollPerPixel);
    setAutoFillBackground(true);
    setBackgroundRole(QPalette::Base);
    QObject::connect(this, &QListWidget::itemSelectionChanged, this, &ListBox::reportSelection);
    QObject::connect(this, &QListWidget::itemDoubleClicked, this, [this] {
        if (style_ & LBS_NOTIFY) reportCommand(LBN_DBLCLK);
    });
}

void ListBox::created() {
    WatchPart(handle(), viewport());
}

QSize ListBox::sizeHint() const {
    return ListSizeHint(*this);
}

// Shows whole rows only: the rest of the height stays empty.
void ListBox::updateGeometries() {
    const int rowHeight = style_ & LBS_OWNERDRAWVARIABLE ? 0 : sizeHintForRow(0);
    const int height = viewport()->height() + viewportMargins().bottom();
    const int rest = rowHeight > 0 && height > rowHeight ? height % rowHeight : 0;
    if (rest != viewportMargins().bottom()) setViewportMargins(0, 0, 0, rest);
    QListWidget::updateGeometries();
}

void ListBox::reportSelection() {
    if (isQuiet() || isOnTheWay_) return;
    ++reports_;
    if (style_ & LBS_NOTIFY) reportCommand(LBN_SELCHANGE);
}

void ListBox::keyPressEvent(QKeyEvent* event) {
    if (!choosesByEnter_) return QListWidget::keyPressEvent(event);
    const int key = event->key();
    const bool isMarked = !selectedItems().isEmpty();
    if (isMarked && (key == Qt::Key_Space || key == Qt::Key_Return || key == Qt::Key_Enter)) {
        reportSelection();
        if (style_ & LBS_NOTIFY) reportCommand(LBN_DBLCLK);
        return;
    }
    const scope::Raised onTheWay(isOnTheWay_);
    // The way begins at the first row.
    if (!isMarked && key == Qt::Key_Down && count() > 0)
        setCurrentRow(std::max(currentRow(), 0), QItemSelectionModel::ClearAndSelect);
    else
        QListWidget::keyPressEvent(event);
}

void ListBox::mousePressEvent(QMouseEvent* event) {
    const int before = reports_;
    QListWidget::mousePressEvent(event);
    // Choosing the chosen row again counts: lists whose rows insert a text depend on it.
    const bool onRow = event->button() == Qt::LeftButton && itemAt(event->position().toPoint());
    if (onRow && reports_ == before) reportSelection();
}

// A click chooses one row, also when the hand trembles: some lists insert a text for each choice.
void ListBox::mouseMoveEvent(QMouseEvent* event) {
    if (isMultiple()) QListWidget::mouseMoveEvent(event);
}

// Typing a row's first letters only goes there where rows are chosen one by one: each letter would
// choose or drop another row.
QItemSelectionModel::SelectionFlags ListBox::selectionCommand(const QModelIndex& index,
                                                              const QEvent* event) const {
    const bool isTyped = !event && selectionMode() == MultiSelection;
    return isTyped ? QItemSelectionModel::NoUpdate : QListWidget::selectionCommand(index, event);
}

LRESULT ListBox::choose(int row) {
    if (row != -1 && !items_.has(row)) return LB_ERR;
    if (row == -1) {
        clearSelection();
        setCurrentRow(-1);
        return LB_ERR;
    }
    setCurrentRow(row);
    return row;
}

LRESULT ListBox::select(bool selected, int row) {
    if (!isMultiple() || (row != -1 && !items_.has(row))) return LB_ERR;
    if (row == -1) {
        selected ? selectAll() : clearSelection();
        return 0;
    }
    item(row)->setSelected(selected);
    if (selected) scrollToItem(item(row));
    return 0;
}

std::optional<LRESULT> ListBox::answer(UINT message, WPARAM wParam, LPARAM lParam) {
    const int row = static_cast<int>(wParam);
    switch (message) {
        case LB_ADDSTRING:
            return items_.add(lParam);
        case LB_INSERTSTRING:
            return items_.insert(row, lParam);
        case LB_DELETESTRING:
            return items_.remove(row);
        case LB_RESETCONTENT:
            items_.clear();
            return 0;
        case LB_GETCOUNT:
            return items_.count();
        case LB_GETTEXT:
            return items_.text(row, lParam);
        case LB_GETTEXTLEN:
            return items_.text(row, 0);
        case LB_GETITEMDATA:
            return items_.data(row);
        case LB_SETITEMDATA:
            return items_.setData(row, lParam);
        case LB_FINDSTRING:
            return items_.find(row, lParam, false);
        case LB_FINDSTRINGEXACT:
            return items_.find(row, lParam, true);
        case LB_SELECTSTRING: {
            const LRESULT found = items_.find(row, lParam, false);
            return found == LB_ERR ? LB_ERR : choose(static_cast<int>(found));
        }
        case LB_SETCURSEL:
            return choose(row);
        case LB_GETCURSEL:
            return !isMultiple() && selectedItems().isEmpty() ? LB_ERR : currentRow();
        case LB_SETSEL:
            return select(wParam != 0, static_cast<int>(lParam));
        case LB_GETSEL:
            return items_.has(row) ? item(row)->isSelected() : LB_ERR;
        case LB_GETSELCOUNT:
            return isMultiple() ? selectedItems().size() : LB_ERR;
        case LB_SETTOPINDEX:
            if (!items_.has(row)) return LB_ERR;
            scrollToItem(item(row), PositionAtTop);
            return 0;
        case LB_GETTOPINDEX:
            return std::max(indexAt(QPoint(1, 1)).row(), 0);
        case LB_SETHORIZONTALEXTENT:
            // The list scrolls as far as its widest row.
            return 0;
        case WM_GETDLGCODE:
            if (choosesByEnter_ && wParam == VK_RETURN && !selectedItems().isEmpty()) return DLGC_WANTALLKEYS;
            return DLGC_WANTARROWS | DLGC_WANTCHARS;
        default:
            return std::nullopt;
    }
}

void ListBox::focusChanged(bool gained) {
    if (style_ & LBS_NOTIFY) reportCommand(gained ? LBN_SETFOCUS : LBN_KILLFOCUS);
}

}  // namespace win32

void ChooseByEnter(HWND list) {
    if (auto* box = dynamic_cast<win32::ListBox*>(win32::ClientWidget(list))) box->chooseByEnter();
}
