#include "control/edit/grid_mouse.h"

#include <algorithm>
#include <cstdlib>

#include "control/layout/grid.h"
#include "control/window/control_window.h"

namespace control {
namespace {

constexpr int kNear = 4;  // pixels

int pixelsOf(const ZVE_OBJECT& object, int units) {
    return looks::UnitsToPixelsX(zveGetObjectSettings(&object).units, ScreenResolution().cx, units);
}

int unitsOf(const ZVE_OBJECT& object, int pixels) {
    return looks::PixelsToUnitsX(zveGetObjectSettings(&object).units, ScreenResolution().cx, pixels);
}

}  // namespace

std::vector<GridMouse::Column> GridMouse::columns() const {
    const ZVE_OBJECT& object = *control_.report.object;
    std::vector<Column> columns;
    if (!IsGrid(object) || control_.isPreview()) return columns;
    const bool movesAny = zveGetObjectSettings(&object).gridColumnMove;
    for (const GridColumn& column : GridColumns(object)) {
        const zve::Element& control = object.object.elements[column.control];
        columns.push_back({columns.size(), control_.across(pixelsOf(object, column.left)),
                           control_.across(pixelsOf(object, column.right)), control.flag("resizeable"),
                           movesAny && control.flag("moveable")});
    }
    return columns;
}

bool GridMouse::isOnHeader(POINT point) const {
    return point.y < control_.rowsPlace(0).top;
}

std::optional<GridMouse::Column> GridMouse::edgeAt(POINT point) const {
    if (!isOnHeader(point)) return std::nullopt;
    for (const Column& column : columns())
        if (column.canResize && std::abs(point.x - column.right) <= kNear) return column;
    return std::nullopt;
}

bool GridMouse::pressed(POINT point) {
    if (const auto edge = edgeAt(point)) {
        dragged_ = *edge;
        drag_ = Drag::Edge;
        showMark(edge->right);
        return true;
    }
    if (!isOnHeader(point)) return false;
    for (const Column& column : columns())
        if (column.canMove && point.x >= column.left && point.x < column.right) {
            dragged_ = column;
            drag_ = Drag::Column;
            begin_ = point.x;
        }
    return false;
}

void GridMouse::moved(POINT point) {
    if (drag_ == Drag::Edge) {
        showMark(std::max(point.x, dragged_.left + kNear));
    } else if (drag_ == Drag::Column && (mark_ >= 0 || std::abs(point.x - begin_) > kNear)) {
        int mark = -1;
        for (const Column& column : columns()) {
            const bool isBehind = point.x >= (column.left + column.right) / 2;
            if (mark < 0 || isBehind) mark = isBehind ? column.right : column.left;
        }
        showMark(mark);
    }
    if (drag_ == Drag::Edge || (drag_ == Drag::None && edgeAt(point)))
        SetCursor(LoadCursor(nullptr, IDC_SIZEWE));
}

void GridMouse::showMark(int x) {
    if (std::exchange(mark_, x) != x) control_.repaint();
}

void GridMouse::released(POINT) {
    const Drag drag = std::exchange(drag_, Drag::None);
    const int mark = mark_;
    showMark(-1);
    const std::vector<Column> now = columns();
    if (drag == Drag::None || mark < 0 || dragged_.place >= now.size()) return;
    if (drag == Drag::Edge) {
        if (mark == dragged_.right) return;
        resize(mark);
    } else {
        const auto before = std::ranges::count_if(now, [&](const Column& column) {
            return column.place != dragged_.place && column.right <= mark;
        });
        if (static_cast<std::size_t>(before) == dragged_.place) return;
        control_.moveColumn(dragged_.place, static_cast<std::size_t>(before));
    }
    control_.planAnew();
    control_.notify(ZVEN_OBJECT_CHANGED);
}

void GridMouse::resize(int right) const {
    const int pixels = (right - dragged_.left) * 100 / control_.zoom();
    control_.resizeColumn(dragged_.place, unitsOf(*control_.report.object, pixels));
}

void GridMouse::draw(looks::Canvas& canvas) const {
    if (mark_ < 0) return;
    const RECT area = canvas.area();
    canvas.fill({mark_ - 1, area.top, mark_ + 1, area.bottom}, GetSysColor(COLOR_HIGHLIGHT));
}

// ---- Fitting

void FitGridColumns(ControlWindow& control, int first, int last) {
    constexpr long kMeasured = 1000;  // rows
    constexpr int kRoom = 6;
    const std::map<int, int> widths = control.widthsOfTexts(kMeasured);  // by the left edge
    ZVE_OBJECT& object = *control.report.object;
    std::vector<int> needed;
    for (const GridColumn& column : GridColumns(object)) {
        const auto width = widths.find(pixelsOf(object, column.left));
        needed.push_back(width == widths.end() ? 0 : width->second);
    }
    for (std::size_t i = 0; i < needed.size(); ++i) {
        const int place = static_cast<int>(i) + 1;
        if (place >= first && place <= last && needed[i])
            ResizeGridColumn(object, GridColumns(object)[i], unitsOf(object, needed[i] + kRoom));
    }
    control.planAnew();
}

}  // namespace control
