#include "control/edit/missing_value.h"

#include "control/edit/tab_order.h"
#include "control/edit/typed_value.h"

namespace control {
namespace {

std::vector<Item*> RequiredItems(Report& report) {
    std::vector<Item*> found;
    for (Item& item : report.plan.detail.items)
        if (item.column && item.tabSequence > 0 && TermsOf(*report.object, item.control()).required)
            found.push_back(&item);
    return found;
}

// An entry of a code table may stand for no value.
bool IsEmpty(const Report& report, const Item& item, zve::RowId row) {
    const zve::Value value = report.rows->column(item.column).value(row);
    return zve::plainText(value).empty() && !(item.codes && item.codes->find(value) >= 0);
}

}  // namespace

std::optional<MissingValue> FindMissingValue(Report& report) {
    const std::vector<Item*> required = RequiredItems(report);
    if (required.empty()) return std::nullopt;
    for (const zve::Buffer buffer : {zve::Buffer::Primary, zve::Buffer::Filtered})
        for (long i = 1; i <= report.rows->count(buffer); ++i) {
            const zve::RowId row = report.rows->id(i, buffer);
            if (report.rows->state(row) != zve::RowState::NewModified) continue;
            for (Item* item : required) {
                // Nobody can fill what he can't enter.
                const bool isHidden = buffer == zve::Buffer::Filtered;
                const bool isOpen = isHidden ? CanEnterHidden(report, *item) : CanEnter(report, *item, i);
                if (!isOpen || !IsEmpty(report, *item, row)) continue;
                return MissingValue{row, item->column,
                                    MustHaveValue(LabelOf(report.object->object, item->name))};
            }
        }
    return std::nullopt;
}

}  // namespace control
