#include "control/edit/grid_dragging.h"

#include <algorithm>
#include <cstdlib>

#include "control/window/control_window.h"

namespace control {
namespace {

constexpr int kNear = 4;     // pixels
constexpr int kNearRow = 2;  // where a press is rather meant for a cell

}  // namespace

// ---- What can be dragged

std::vector<GridDragging::Column> GridDragging::columns() const {
    const ZVE_OBJECT& object = *control_.report.object;
    std::vector<Column> shown;
    if (!IsGrid(object) || control_.isPreview()) return shown;
    const bool movesAny = zveGetObjectSettings(&object).gridColumnMove;
    const std::vector<GridColumn> all = GridColumns(object);
    const std::vector<int>& lines = control_.report.plan.detail.gridLines;
    for (std::size_t i = 0; i < all.size(); ++i) {
        const zve::Element& control = object.object.elements[all[i].control];
        const int last = PixelsAcross(object, all[i].right) - 1;
        const RECT begin = control_.rowsPlace(PixelsAcross(object, all[i].left)),
                   end = control_.rowsPlace(last);
        const int left = std::max<int>(control_.across(PixelsAcross(object, all[i].left)), begin.left);
        const int right = control_.across(last) + 1;
        if (right <= end.left || left >= begin.right) continue;
        const bool hasEdge = control.flag("resizeable") && right <= end.right;
        const int edge = std::min<int>(control_.across(lines[i]), end.right);
        shown.push_back({i, all[i], left, std::min<int>(right, end.right), edge, hasEdge,
                         movesAny && control.flag("moveable")});
    }
    return shown;
}

std::vector<GridDragging::RowEdge> GridDragging::rowEdges() const {
    const ZVE_OBJECT& object = *control_.report.object;
    std::vector<RowEdge> edges;
    if (!IsGrid(object) || !zveGetObjectSettings(&object).rowResize || control_.isPreview()) return edges;
    const int end = control_.rowsPlace(0).bottom;
    control_.lookAtRows([&](looks::Canvas&, std::vector<Placed>& placed) {
        for (const Placed& one : placed) {
            if (one.item || one.band != &control_.report.plan.detail) continue;
            if (const int y = control_.onWindow(one.rect).bottom; y < end) edges.push_back({one.row, y});
        }
    });
    return edges;
}

bool GridDragging::isOnHeader(POINT point) const {
    return point.y < control_.rowsPlace(0).top;
}

std::optional<GridDragging::Column> GridDragging::edgeAt(POINT point) const {
    if (!isOnHeader(point)) return std::nullopt;
    for (const Column& column : columns())
        if (column.canResize && std::abs(point.x - column.edge) <= kNear) return column;
    return std::nullopt;
}

std::optional<GridDragging::RowEdge> GridDragging::rowEdgeAt(POINT point) const {
    if (isOnHeader(point)) return std::nullopt;
    for (const RowEdge& edge : rowEdges())
        if (std::abs(point.y - edge.y) <= kNearRow) return edge;
    return std::nullopt;
}

// ---- Dragging

bool GridDragging::pressed(POINT point) {
    cancel();
    if (const auto edge = edgeAt(point)) {
        begin(Drag::Edge, *edge);
        from_ = point.x - edge->edge;
        showMark(edge->edge);
        return true;
    }
    if (const auto edge = rowEdgeAt(point)) {
        begin(Drag::Row, {});
        row_ = edge->row;
        showMark(edge->y);
        return true;
    }
    if (!isOnHeader(point)) return false;
    for (const Column& column : columns())
        if (column.canMove && point.x >= column.left && point.x < column.right) {
            begin(Drag::Column, column);
            from_ = point.x;
        }
    return false;
}

void GridDragging::begin(Drag drag, const Column& column) {
    drag_ = drag;
    column_ = column;
    SetCapture(control_.window);
}

void GridDragging::moved(POINT point) {
    if (drag_ == Drag::Edge) {
        showMark(std::max<int>(point.x - from_, column_.left + kNear));
    } else if (drag_ == Drag::Row) {
        showMark(std::clamp<int>(point.y, control_.rowsPlace(0).top, control_.rowsPlace(0).bottom));
    } else if (drag_ == Drag::Column && (mark_ >= 0 || std::abs(point.x - from_) > kNear)) {
        int mark = -1;
        for (const Column& column : columns()) {
            const bool isBehind = point.x >= (column.left + column.right) / 2;
            if (mark >= 0 && !isBehind) continue;
            mark = isBehind ? column.right : column.left;
            target_ = column.number + isBehind;
        }
        showMark(mark);
    }
    const Drag meant = drag_ != Drag::None ? drag_
                       : edgeAt(point)     ? Drag::Edge
                       : rowEdgeAt(point)  ? Drag::Row
                                           : Drag::None;
    if (meant == Drag::Edge) SetCursor(LoadCursor(nullptr, IDC_SIZEWE));
    if (meant == Drag::Row) SetCursor(LoadCursor(nullptr, IDC_SIZENS));
}

void GridDragging::showMark(int at) {
    if (std::exchange(mark_, at) != at) control_.repaint();
}

void GridDragging::cancel() {
    drag_ = Drag::None;
    showMark(-1);
}

void GridDragging::released() {
    const Drag drag = drag_;
    const int mark = mark_;
    if (drag == Drag::None) return;
    cancel();
    ReleaseCapture();
    const bool isDone = mark >= 0 && (drag == Drag::Row ? dropRow(mark) : dropColumn(drag, mark));
    if (!isDone) return;
    control_.planAnew();
    control_.notify(ZVEN_OBJECT_CHANGED);
}

// False: nothing is different, or what was dragged isn't there any more.
bool GridDragging::dropColumn(Drag drag, int mark) const {
    const std::vector<Column> now = columns();
    const auto column = std::ranges::find(now, column_.number, &Column::number);
    if (column == now.end() || column->place != column_.place) return false;
    if (drag == Drag::Column) {
        const std::size_t to = target_ > column->number ? target_ - 1 : target_;
        if (to != column->number) control_.moveColumn(column->number, to);
        return to != column->number;
    }
    const int by = UnitsAcross(*control_.report.object, (mark - column->edge) * 100 / control_.zoom());
    if (by) control_.resizeColumn(column->number, std::max(column->place.right - column->place.left + by, 1));
    return by != 0;
}

bool GridDragging::dropRow(int mark) const {
    const std::vector<RowEdge> now = rowEdges();
    const auto edge = std::ranges::find(now, row_, &RowEdge::row);
    return edge != now.end() && control_.resizeRows((mark - edge->y) * 100 / control_.zoom());
}

void GridDragging::draw(looks::Canvas& canvas) const {
    if (mark_ < 0) return;
    RECT mark = canvas.area();
    if (drag_ == Drag::Row)
        mark.top = mark_ - 1, mark.bottom = mark_ + 1;
    else
        mark.left = mark_ - 1, mark.right = mark_ + 1;
    canvas.fill(mark, GetSysColor(COLOR_HIGHLIGHT));
}

}  // namespace control
