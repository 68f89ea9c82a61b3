#include "control/edit/tab_order.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "engine/iterator/tab_stop.h"
#include "engine/property/letter_case.h"
#include "win32/text_marks.h"

namespace control {
namespace {

long RowOf(const Report& report, const Item& item, long slot) {
    return report.placement.firstRow(slot) + item.rowInDetail - 1;
}

bool IsField(const Item& item) {
    return item.column && item.tabSequence > 0;
}

bool TakesValues(const Report& report, const Item& item) {
    return IsField(item) && !item.showsPicture && !report.plan.columns.contains(item.column);
}

bool IsOpen(const Form& form) {
    return form.visible && !form.isProtected;
}

// Those that Tab passes over come last.
std::vector<Item*> Fields(Report& report) {
    std::vector<Item*> found;
    for (Item& item : report.plan.detail.items)
        if (IsField(item)) found.push_back(&item);
    std::ranges::stable_sort(found, {}, &Item::tabSequence);
    return found;
}

bool IsIn(const Report& report, const Item& item, long slot) {
    return RowOf(report, item, slot) < report.placement.firstRow(slot + 1);
}

bool StandsBehind(const Item& item, const Item& other) {
    const RECT &place = item.usual().place, &before = other.usual().place;
    return std::pair(place.top, place.left) > std::pair(before.top, before.left);
}

// What stands in a record, from top to bottom.
struct Lines {
    int count = 0;
    int firstEnd = std::numeric_limits<int>::max(), lastStart = std::numeric_limits<int>::min();

    void add(const RECT& place) {
        ++count;
        firstEnd = std::min(firstEnd, place.bottom);
        lastStart = std::max(lastStart, place.top);
    }
    bool hasBelow(const Lines& others) const { return others.lastStart >= firstEnd; }
};

}  // namespace

Item* ItemOf(Report& report, Cell cell) {
    if (cell.row < 1 || cell.row > report.rows->count()) return nullptr;
    const long slot = report.placement.slotOf(cell.row);
    const auto place = [&](Item& item) {
        return CanEnter(report, item, cell.row) ? item.tabSequence : std::numeric_limits<int>::max();
    };
    Item* found = nullptr;
    for (Item& item : report.plan.detail.items) {
        if (item.column != cell.column || RowOf(report, item, slot) != cell.row) continue;
        if (!found || place(item) < place(*found)) found = &item;
    }
    return found;
}

const Item* ItemOf(const Report& report, int column) {
    const auto place = [](const Item& item) {
        return IsField(item) ? item.tabSequence : std::numeric_limits<int>::max();
    };
    const Item* found = nullptr;
    for (const Item& item : report.plan.detail.items)
        if (item.column == column && (!found || place(item) < place(*found))) found = &item;
    return found;
}

std::string LabelOf(const zve::Object& object, const std::string& column) {
    const zve::Element* text = object.control(column + "_t");
    std::string label =
        text && text->section == zve::Section::TEXT ? GetTextWithoutMarks(text->value("text")) : "";
    while (!label.empty() && (label.back() == ':' || label.back() == ' ')) label.pop_back();
    for (char& sign : label)
        if (sign == '\n' || sign == '\r') sign = ' ';
    return label.empty() ? column : label;
}

bool CanEnter(Report& report, Item& item, long row) {
    return TakesValues(report, item) && IsOpen(item.in(row));
}

bool CanEnterHidden(const Report& report, const Item& item) {
    return TakesValues(report, item) && IsOpen(item.usual());
}

std::optional<Cell> NextCell(Report& report, long row, const Item* from, bool forward) {
    std::vector<Item*> order = Fields(report);
    std::erase_if(order, [](const Item* item) { return item->tabSequence == kNoTabStop; });
    if (order.empty() || !report.rows->count()) return std::nullopt;
    if (!forward) std::ranges::reverse(order);
    long slot = report.placement.slotOf(row);
    auto next = std::ranges::find(order, from);
    if (next != order.end())
        ++next;
    else
        next = std::ranges::find_if(
            order, [&](const Item* item) { return !from || StandsBehind(*item, *from) == forward; });
    for (; slot >= 0 && slot < report.placement.heights().count() - 1; slot += forward ? 1 : -1) {
        for (; next != order.end(); ++next) {
            const Cell cell{RowOf(report, **next, slot), (*next)->column};
            const bool isItsField = ItemOf(report, cell) == *next;  // and not another one of the same column
            if (IsIn(report, **next, slot) && isItsField && CanEnter(report, **next, cell.row)) return cell;
        }
        next = order.begin();
    }
    return std::nullopt;
}

long RowBelow(Report& report, Cell cell, int step) {
    const Item* const item = ItemOf(report, cell);
    long row = cell.row + step;
    if (report.plan.rowsPerDetail == 1 || !item) return row;
    const auto isBeside = [&](long other) {
        const Item* const its = ItemOf(report, {other, cell.column});
        return !its || its->usual().place.left != item->usual().place.left;
    };
    const long count = report.rows->count();
    while (row >= 1 && row <= count && isBeside(row)) row += step;
    // The last line may have fewer rows.
    const long end = step > 0 ? count : 1;
    const bool isBeyond = row < 1 || row > count;
    return isBeyond && report.placement.slotOf(end) != report.placement.slotOf(cell.row) ? end : row;
}

bool IsBefore(Report& report, Cell first, Cell other) {
    if (first.row != other.row) return first.row < other.row;
    const Item *one = ItemOf(report, first), *two = ItemOf(report, other);
    return one && two && one->tabSequence < two->tabSequence;
}

bool IsInForm(const Report& report, const Item& cell) {
    Lines fields, texts;
    for (const Item& item : report.plan.detail.items) {
        if (item.rowInDetail != cell.rowInDetail || !item.usual().visible) continue;
        if (item.column) fields.add(item.usual().place);
        if (item.kind == ZVE_CONTROLKIND::TEXT) texts.add(item.usual().place);
    }
    const bool isTable = fields.count > 1 && !fields.hasBelow(fields);
    return !isTable && (fields.hasBelow(texts) || texts.hasBelow(fields));
}

std::optional<Cell> FirstCell(Report& report, long row) {
    for (Item* item : Fields(report)) {
        const long slot = report.placement.slotOf(row);
        if (RowOf(report, *item, slot) == row && CanEnter(report, *item, row)) return Cell{row, item->column};
    }
    return std::nullopt;
}

int FirstColumn(const Report& report) {
    const Item* first = nullptr;
    for (const Item& item : report.plan.detail.items)
        if (IsField(item) && (!first || item.tabSequence < first->tabSequence)) first = &item;
    return first ? first->column : 1;
}

}  // namespace control
