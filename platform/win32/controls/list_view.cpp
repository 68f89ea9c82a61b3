#include "win32/controls/list_view.h"

#include <QApplication>
#include <QHeaderView>
#include <QListView>
#include <QMouseEvent>
#include <QStackedLayout>
#include <QTreeView>
#include <algorithm>

#include "win32/controls/image_list.h"
#include "win32/controls/size_hints.h"
#include "win32/core/keys.h"
#include "win32/gdi/qt_bridge.h"

namespace win32 {

class ListDelegate final : public QStyledItemDelegate {
  public:
    explicit ListDelegate(ListView& list) : QStyledItemDelegate(&list), list_(list) {}

  protected:
    void initStyleOption(QStyleOptionViewItem* option, const QModelIndex& index) const override {
        QStyledItemDelegate::initStyleOption(option, index);
        list_.customDraw_.color(static_cast<std::uintptr_t>(index.row()), list_.rows_->parameter(index.row()),
                                *option);
    }

  private:
    ListView& list_;
};

ListView::ListView(const CREATESTRUCT& create, QWidget* parent)
    : QWidget(parent),
      rows_(new ListRows(this)),
      report_(new QTreeView(this)),
      list_(new QListView(this)),
      views_(new QStackedLayout(this)) {
    const bool single = (create.style & LVS_SINGLESEL) != 0;
    const bool framed = (create.style & WS_BORDER) || (create.dwExStyle & WS_EX_CLIENTEDGE);
    for (QAbstractItemView* view :
         {static_cast<QAbstractItemView*>(report_), static_cast<QAbstractItemView*>(list_)}) {
        prepare(*view);
        view->setSelectionMode(single ? QAbstractItemView::SingleSelection
                                      : QAbstractItemView::ExtendedSelection);
        if (!framed) view->setFrameShape(QFrame::NoFrame);
    }
    list_->setSelectionModel(report_->selectionModel());
    report_->setRootIsDecorated(false);
    report_->setUniformRowHeights(true);
    report_->setAllColumnsShowFocus(true);
    report_->header()->setHighlightSections(false);
    report_->header()->setSectionsMovable(false);
    report_->header()->setSectionsClickable(!(create.style & LVS_NOSORTHEADER));
    report_->setHeaderHidden((create.style & LVS_NOCOLUMNHEADER) != 0);
    list_->setWrapping(true);
    list_->setResizeMode(QListView::Adjust);

    QObject::connect(report_->header(), &QHeaderView::sectionClicked, this, [this](int column) {
        NMLISTVIEW click;
        click.iSubItem = column;
        Notify(handle(), LVN_COLUMNCLICK, click);
    });
    QObject::connect(report_->selectionModel(), &QItemSelectionModel::selectionChanged, this,
                     &ListView::reportSelection);
    applyStyle(create.style);
}

ListView::~ListView() {
    QObject::disconnect(report_->selectionModel(), nullptr, this, nullptr);
}

void ListView::prepare(QAbstractItemView& view) {
    view.setModel(rows_);
    view.setItemDelegate(new ListDelegate(*this));
    view.setEditTriggers(QAbstractItemView::NoEditTriggers);
    view.setSelectionBehavior(QAbstractItemView::SelectRows);
    view.installEventFilter(this);
    view.viewport()->installEventFilter(this);
    views_->addWidget(&view);
}

void ListView::created() {
    for (QAbstractItemView* view :
         {static_cast<QAbstractItemView*>(report_), static_cast<QAbstractItemView*>(list_)}) {
        WatchPart(handle(), view);
        WatchPart(handle(), view->viewport());
    }
}

QSize ListView::sizeHint() const {
    return ListSizeHint(*this);
}

QAbstractItemView& ListView::view() const {
    return static_cast<QAbstractItemView&>(*views_->currentWidget());
}

void ListView::applyStyle(DWORD style) {
    const DWORD type = style & LVS_TYPEMASK;
    const bool icons = type == LVS_ICON;
    list_->setViewMode(icons ? QListView::IconMode : QListView::ListMode);
    list_->setFlow(icons ? QListView::LeftToRight : QListView::TopToBottom);
    list_->setWrapping(true);
    list_->setMovement(QListView::Static);
    list_->setWordWrap(icons && !(style & LVS_NOLABELWRAP));
    list_->setSpacing(icons ? 6 : 0);
    views_->setCurrentWidget(type == LVS_REPORT ? static_cast<QWidget*>(report_) : list_);
    setFocusProxy(&view());
    useImages();
}

void ListView::useImages() {
    const bool icons = list_->viewMode() == QListView::IconMode && views_->currentWidget() == list_;
    const HIMAGELIST images = images_[icons ? LVSIL_NORMAL : LVSIL_SMALL];
    rows_->setImages(images);
    if (const ImageList* found = FindImageList(images)) view().setIconSize(found->size);
    list_->setGridSize({});
    for (int row = 0; icons && row < rows_->rowCount(); ++row) fitGrid(row);
}

// Icons stand in straight columns: each cell is as large as the largest one.
void ListView::fitGrid(int row) {
    const QSize cell =
        list_->sizeHintForIndex(rows_->index(row, 0)) + QSize(list_->spacing(), list_->spacing());
    list_->setGridSize(list_->gridSize().expandedTo(cell));
}

LRESULT ListView::setImages(WPARAM kind, HIMAGELIST images) {
    if (kind > LVSIL_SMALL) return 0;
    const HIMAGELIST previous = std::exchange(images_[kind], images);
    useImages();
    return reinterpret_cast<LRESULT>(previous);
}

int ListView::insertColumn(int place, const LVCOLUMN& column) {
    // Otherwise the last column would keep the room that it takes only as the last one.
    report_->header()->setStretchLastSection(false);
    const int columns = report_->header()->count();
    std::vector<int> widths;
    for (int i = 0; i < columns; ++i) widths.push_back(report_->columnWidth(i));
    const bool first = !rows_->headerData(0, Qt::Horizontal, Qt::DisplayRole).isValid();
    const int at = first ? 0 : std::clamp(place, 0, columns);
    rows_->insertColumn(at, column);
    if (first) widths.clear();
    widths.insert(widths.begin() + at, (column.mask & LVCF_WIDTH) ? column.cx : 100);
    for (std::size_t i = 0; i < widths.size(); ++i) report_->setColumnWidth(static_cast<int>(i), widths[i]);
    report_->header()->setStretchLastSection(true);
    return at;
}

int ListView::insertRow(const LVITEM& item) {
    const int row = rows_->insert(item);
    if (list_->viewMode() == QListView::IconMode) fitGrid(row);
    if (item.mask & LVIF_STATE) setState(row, item);
    return row;
}

UINT ListView::state(int row) const {
    const QItemSelectionModel& selection = *report_->selectionModel();
    return (selection.isRowSelected(row) ? LVIS_SELECTED : 0) |
           (selection.currentIndex().row() == row ? LVIS_FOCUSED : 0);
}

void ListView::setState(int row, const LVITEM& item) {
    if (row == -1) {
        for (int each = 0; each < rows_->rowCount(); ++each) setState(each, item);
        return;
    }
    if (!rows_->has(row)) return;
    // Inserted with a state, a row has no mask.
    const UINT mask = item.stateMask ? item.stateMask : item.state;
    QItemSelectionModel& selection = *report_->selectionModel();
    const QModelIndex index = rows_->index(row, 0);
    if (mask & item.state & LVIS_FOCUSED) selection.setCurrentIndex(index, QItemSelectionModel::NoUpdate);
    if (!(mask & LVIS_SELECTED)) return;
    const bool alone = report_->selectionMode() == QAbstractItemView::SingleSelection;
    const QItemSelectionModel::SelectionFlags command = !(item.state & LVIS_SELECTED)
                                                            ? QItemSelectionModel::Deselect
                                                        : alone ? QItemSelectionModel::ClearAndSelect
                                                                : QItemSelectionModel::Select;
    selection.select(index, command | QItemSelectionModel::Rows);
}

void ListView::selectRows(const std::vector<int>& rows) {
    QItemSelection selection;
    for (std::size_t first = 0, after = 0; first < rows.size(); first = after) {
        for (after = first + 1; after < rows.size() && rows[after] == rows[after - 1] + 1;) ++after;
        selection.append({rows_->index(rows[first], 0), rows_->index(rows[after - 1], 0)});
    }
    QItemSelectionModel& model = *report_->selectionModel();
    if (!rows.empty()) model.setCurrentIndex(rows_->index(rows.back(), 0), QItemSelectionModel::NoUpdate);
    model.select(selection, QItemSelectionModel::ClearAndSelect | QItemSelectionModel::Rows);
}

std::vector<int> ListView::selectedRows() const {
    std::vector<int> rows;
    for (const QItemSelectionRange& range : report_->selectionModel()->selection())
        for (int row = range.top(); row <= range.bottom(); ++row) rows.push_back(row);
    std::ranges::sort(rows);
    rows.erase(std::ranges::unique(rows).begin(), rows.end());
    return rows;
}

int ListView::next(int after, LPARAM flags) const {
    for (int row = after + 1; row < rows_->rowCount(); ++row) {
        const UINT now = state(row);
        const bool focused = !(flags & LVNI_FOCUSED) || (now & LVIS_FOCUSED);
        const bool selected = !(flags & LVNI_SELECTED) || (now & LVIS_SELECTED);
        if (focused && selected) return row;
    }
    return -1;
}

int ListView::hitTest(LVHITTESTINFO& hit) const {
    const QModelIndex index = view().indexAt(view().viewport()->mapFrom(this, QPoint(hit.pt.x, hit.pt.y)));
    hit.iItem = index.isValid() ? index.row() : -1;
    hit.flags = index.isValid() ? LVHT_ONITEMLABEL : LVHT_NOWHERE;
    return hit.iItem;
}

std::optional<LRESULT> ListView::answerColumns(UINT message, WPARAM wParam, LPARAM lParam) {
    const int column = static_cast<int>(wParam);
    switch (message) {
        case LVM_INSERTCOLUMN:
            return insertColumn(column, *reinterpret_cast<const LVCOLUMN*>(lParam));
        case LVM_DELETECOLUMN:
            return rows_->removeColumn(column);
        case LVM_GETCOLUMNWIDTH:
            return report_->columnWidth(column);
        case LVM_SETCOLUMNWIDTH:
            if (lParam < 0)
                report_->resizeColumnToContents(column);
            else
                report_->setColumnWidth(column, static_cast<int>(lParam));
            return TRUE;
        default:
            return std::nullopt;
    }
}

std::optional<LRESULT> ListView::answerRows(UINT message, WPARAM wParam, LPARAM lParam) {
    const int row = static_cast<int>(wParam);
    auto* item = reinterpret_cast<LVITEM*>(lParam);
    switch (message) {
        case LVM_GETITEMCOUNT:
            return rows_->rowCount();
        case LVM_INSERTITEM:
            return insertRow(*item);
        case LVM_DELETEITEM:
            return rows_->remove(row);
        case LVM_DELETEALLITEMS:
            rows_->clear();
            return TRUE;
        case LVM_GETITEM:
            item->state = state(item->iItem);
            return rows_->read(*item);
        case LVM_SETITEM:
            if (item->mask & LVIF_STATE) setState(item->iItem, *item);
            return rows_->assign(*item);
        case LVM_GETITEMTEXT:
            item->iItem = row;
            item->mask = LVIF_TEXT;
            rows_->read(*item);
            return static_cast<LRESULT>(item->pszText.size());
        case LVM_SETITEMTEXT:
            item->iItem = row;
            item->mask = LVIF_TEXT;
            return rows_->assign(*item);
        case LVM_GETITEMSTATE:
            return state(row) & static_cast<UINT>(lParam);
        case LVM_SETITEMSTATE:
            setState(row, *item);
            return TRUE;
        case LVM_SETSELECTEDROWS:
            selectRows(*reinterpret_cast<const std::vector<int>*>(lParam));
            return TRUE;
        case LVM_GETSELECTEDROWS:
            *reinterpret_cast<std::vector<int>*>(lParam) = selectedRows();
            return TRUE;
        case LVM_GETSELECTEDCOUNT:
            return report_->selectionModel()->selectedRows().size();
        case LVM_GETNEXTITEM:
            return next(row, lParam);
        case LVM_HITTEST:
            return hitTest(*reinterpret_cast<LVHITTESTINFO*>(lParam));
        case LVM_ENSUREVISIBLE:
            if (rows_->has(row)) view().scrollTo(rows_->index(row, 0));
            return rows_->has(row);
        case LVM_SORTITEMS:
            rows_->sort(reinterpret_cast<PFNLVCOMPARE>(lParam), static_cast<LPARAM>(wParam));
            return TRUE;
        default:
            return std::nullopt;
    }
}

std::optional<LRESULT> ListView::answerLook(UINT message, WPARAM wParam, LPARAM lParam) {
    const auto paint = [this, lParam](QPalette::ColorRole role) {
        QPalette look = palette();
        look.setColor(role, ToQColor(static_cast<COLORREF>(lParam)));
        setPalette(look);
        return TRUE;
    };
    switch (message) {
        case LVM_SETIMAGELIST:
            return setImages(wParam, reinterpret_cast<HIMAGELIST>(lParam));
        case LVM_SETBKCOLOR:
        case LVM_SETTEXTBKCOLOR:
            return paint(QPalette::Base);
        case LVM_SETTEXTCOLOR:
            return paint(QPalette::Text);
        case WM_STYLECHANGED:
            applyStyle(styleBits());
            return 0;
        case WM_GETDLGCODE:
            return DLGC_WANTARROWS | DLGC_WANTCHARS;
        default:
            return std::nullopt;
    }
}

std::optional<LRESULT> ListView::answer(UINT message, WPARAM wParam, LPARAM lParam) {
    if (const auto answered = answerRows(message, wParam, lParam)) return answered;
    if (const auto answered = answerColumns(message, wParam, lParam)) return answered;
    return answerLook(message, wParam, lParam);
}

void ListView::focusChanged(bool gained) {
    Notify(handle(), gained ? NM_SETFOCUS : NM_KILLFOCUS);
}

void ListView::report(UINT code, int row, UINT newState, UINT oldState) {
    NMLISTVIEW change;
    change.iItem = row;
    change.uNewState = newState;
    change.uOldState = oldState;
    change.uChanged = newState != oldState ? LVIF_STATE : 0;
    change.ptAction = {pressPlace_.x(), pressPlace_.y()};
    if (rows_->has(row)) change.lParam = rows_->parameter(row);
    Notify(handle(), code, change);
}

void ListView::reportSelection(const QItemSelection& chosen, const QItemSelection& left) {
    const auto tell = [this](const QItemSelection& selection, UINT newState, UINT oldState) {
        for (const QModelIndex& index : selection.indexes())
            if (index.column() == 0) report(LVN_ITEMCHANGED, index.row(), newState, oldState);
    };
    tell(left, 0, LVIS_SELECTED);
    tell(chosen, LVIS_SELECTED, 0);
}

bool ListView::pressed(const QMouseEvent& event) {
    pressPlace_ = mapFromGlobal(event.globalPosition().toPoint());
    pressedRow_ = view().indexAt(event.position().toPoint()).row();
    dragging_ = false;
    return false;
}

bool ListView::moved(const QMouseEvent& event) {
    if (event.buttons() == Qt::NoButton || pressedRow_ == -1) return false;
    const QPoint way = mapFromGlobal(event.globalPosition().toPoint()) - pressPlace_;
    if (!dragging_ && way.manhattanLength() >= QApplication::startDragDistance()) {
        dragging_ = true;
        report(event.buttons() & Qt::RightButton ? LVN_BEGINRDRAG : LVN_BEGINDRAG, pressedRow_);
    }
    // A row that was taken hold of is dragged; it doesn't select the rows on its way.
    return true;
}

bool ListView::released(const QMouseEvent& event) {
    if (!dragging_) report(event.button() == Qt::RightButton ? NM_RCLICK : NM_CLICK, pressedRow_);
    return !IsWindow(handle());
}

bool ListView::typed(int qtKey) {
    NMLVKEYDOWN key;
    key.wVKey = static_cast<WORD>(VirtualKeyOf(qtKey));
    if (key.wVKey) Notify(handle(), LVN_KEYDOWN, key);
    return !IsWindow(handle());
}

bool ListView::eventFilter(QObject* watched, QEvent* event) {
    const bool onRows = watched == view().viewport();
    switch (event->type()) {
        case QEvent::Paint:
            if (onRows) customDraw_.begin(handle());
            return false;
        case QEvent::MouseButtonPress:
            return onRows && pressed(static_cast<QMouseEvent&>(*event));
        case QEvent::MouseMove:
            return onRows && moved(static_cast<QMouseEvent&>(*event));
        case QEvent::MouseButtonRelease:
            return onRows && released(static_cast<QMouseEvent&>(*event));
        case QEvent::MouseButtonDblClick:
            if (onRows) report(NM_DBLCLK, pressedRow_);
            return !IsWindow(handle());
        case QEvent::KeyPress:
            return watched == &view() && typed(static_cast<QKeyEvent&>(*event).key());
        default:
            return false;
    }
}

}  // namespace win32
