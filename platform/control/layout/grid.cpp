#include "control/layout/grid.h"

#include <algorithm>
#include <map>

#include "control/layout/control_look.h"
#include "engine/iterator/tab_stop.h"
#include "engine/object/model.h"
#include "engine/object/processing.h"
#include "engine/property/letter_case.h"

namespace control {
namespace {

using zve::Element;

constexpr zve::PropertyId kAcross[] = {"x", "x1", "x2"};

int LeftOf(const Element& control) {
    return static_cast<int>(control.has("x") ? control.number("x") : control.number("x1"));
}

bool IsControl(const Element& element) {
    return element.has("band") && (element.has("x") || element.has("x1"));
}

// Each control goes with the column above or below which it begins; a title over several stays.
std::vector<int> ColumnsOfControls(const zve::Object& object, const std::vector<GridColumn>& columns) {
    std::vector<int> owners(object.elements.size(), -1);
    for (std::size_t i = 0; i < owners.size(); ++i) {
        const Element& control = object.elements[i];
        if (!IsControl(control)) continue;
        const int left = LeftOf(control), right = left + static_cast<int>(control.number("width"));
        for (std::size_t column = 0; column < columns.size(); ++column) {
            const bool isLast = column + 1 == columns.size();
            const int end = isLast ? columns[column].right : columns[column + 1].left;
            const bool spans = !isLast && right > columns[column + 1].left;
            if (left >= columns[column].left && left < end && !spans) owners[i] = static_cast<int>(column);
        }
    }
    return owners;
}

}  // namespace

void ShiftPlace(Element& control, zve::PropertyId place, int by) {
    if (control.has(place))
        control.set(place, std::to_string(control.number(place) + by),
                    std::string(control.expression(place)));
}

bool IsGrid(const ZVE_OBJECT& object) {
    const zve::Processing processing = zve::processingOf(object.object);
    return processing == zve::Processing::Grid || processing == zve::Processing::Crosstab;
}

int PixelsAcross(const ZVE_OBJECT& object, int units) {
    return looks::UnitsToPixelsX(zveGetObjectSettings(&object).units, ScreenResolution().cx, units);
}

int UnitsAcross(const ZVE_OBJECT& object, int pixels) {
    return looks::PixelsToUnitsX(zveGetObjectSettings(&object).units, ScreenResolution().cx, pixels);
}

std::vector<GridColumn> GridColumns(const ZVE_OBJECT& object) {
    std::vector<GridColumn> columns;
    const auto& elements = object.object.elements;
    for (std::size_t i = 0; i < elements.size(); ++i) {
        const Element& control = elements[i];
        const bool isField =
            control.section == zve::Section::COLUMN || control.section == zve::Section::COMPUTE;
        if (!isField || !zve::sameName(control.value("band"), "detail") || !control.number("visible"))
            continue;
        const int left = LeftOf(control);
        columns.push_back({i, left, left + static_cast<int>(control.number("width"))});
    }
    std::ranges::stable_sort(columns, {}, &GridColumn::left);
    return columns;
}

void ResizeGridColumn(ZVE_OBJECT& object, const GridColumn& column, int width) {
    const int by = width - (column.right - column.left);
    if (!by) return;
    for (Element& control : object.object.elements) {
        if (!IsControl(control)) continue;
        const int left = LeftOf(control), right = left + static_cast<int>(control.number("width"));
        const bool isAsWide = left == column.left && right == column.right;
        if (isAsWide) ShiftPlace(control, "width", by);
        for (const zve::PropertyId place : kAcross)
            if (control.has(place) && control.number(place) >= column.right) ShiftPlace(control, place, by);
    }
    ++object.object.revision;
}

bool ResizeGridRows(ZVE_OBJECT& object, int by) {
    zve::Element* detail = object.object.first(zve::Section::DETAIL);
    if (!detail) return false;
    const int height = static_cast<int>(detail->number("height"));
    std::vector<Element*> cells;
    int lowest = height;
    for (const GridColumn& column : GridColumns(object)) {
        Element& cell = object.object.elements[column.control];
        const int own = static_cast<int>(cell.number("height"));
        if (2 * (cell.number("y") + own) <= height) continue;
        cells.push_back(&cell);
        lowest = std::min(lowest, own);
    }
    by = std::max(by, 1 - lowest);
    if (!by) return false;
    ShiftPlace(*detail, "height", by);
    for (Element* cell : cells) ShiftPlace(*cell, "height", by);
    ++object.object.revision;
    return true;
}

GridWidths::GridWidths(const ZVE_OBJECT& object) {
    if (!IsGrid(object)) return;
    for (const Element& control : object.object.elements)
        before_.push_back({LeftOf(control), static_cast<int>(control.number("width"))});
}

void GridWidths::follow(ZVE_OBJECT& object) const {
    auto& elements = object.object.elements;
    if (before_.size() != elements.size()) return;
    for (std::size_t i = 0; i < elements.size(); ++i)
        if (LeftOf(elements[i]) != before_[i].left) return;
    std::map<std::size_t, int> asked;  // by the place of the control
    for (std::size_t i = 0; i < elements.size(); ++i) {
        const int width = static_cast<int>(elements[i].number("width"));
        if (!IsControl(elements[i]) || width == before_[i].width) continue;
        asked[i] = width;
        elements[i].set("width", std::to_string(before_[i].width));
    }
    // What spans several columns, or less than one, has a width of its own.
    const std::vector<GridColumn> columns = GridColumns(object);
    std::map<std::size_t, int, std::greater<>> widths;  // the last column first: it moves none of the others
    for (const auto& [control, width] : asked) {
        const auto column = std::ranges::find_if(columns, [&](const GridColumn& one) {
            return one.left == before_[control].left && one.right == one.left + before_[control].width;
        });
        if (column == columns.end())
            elements[control].set("width", std::to_string(width));
        else
            widths[static_cast<std::size_t>(column - columns.begin())] = width;
    }
    for (const auto& [place, width] : widths) ResizeGridColumn(object, columns[place], width);
}

void MoveGridColumn(ZVE_OBJECT& object, std::size_t from, std::size_t to) {
    const std::vector<GridColumn> columns = GridColumns(object);
    if (from >= columns.size() || to >= columns.size() || from == to) return;
    const std::vector<int> owners = ColumnsOfControls(object.object, columns);
    std::vector<std::size_t> order(columns.size());
    for (std::size_t i = 0; i < order.size(); ++i) order[i] = i;
    order.erase(order.begin() + static_cast<std::ptrdiff_t>(from));
    order.insert(order.begin() + static_cast<std::ptrdiff_t>(to), from);

    std::vector<int> moves(columns.size());
    std::vector<long> sequences;
    int left = columns.front().left;
    for (std::size_t place = 0; place < order.size(); ++place) {
        const GridColumn& column = columns[order[place]];
        moves[order[place]] = left - column.left;
        const int gap = place + 1 < columns.size() ? columns[place + 1].left - columns[place].right : 0;
        left += column.right - column.left + gap;
        const long sequence = object.object.elements[column.control].number("tabsequence");
        if (zve::isTabStop(sequence)) sequences.push_back(sequence);
    }
    for (std::size_t i = 0; i < owners.size(); ++i)
        for (const zve::PropertyId place : kAcross)
            if (owners[i] >= 0)
                ShiftPlace(object.object.elements[i], place, moves[static_cast<std::size_t>(owners[i])]);

    std::ranges::sort(sequences);
    auto next = sequences.begin();
    for (const std::size_t moved : order) {
        Element& control = object.object.elements[columns[moved].control];
        if (zve::isTabStop(control.number("tabsequence")))
            control.set("tabsequence", std::to_string(*next++));
    }
    ++object.object.revision;
}

}  // namespace control
