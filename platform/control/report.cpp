#include "control/report.h"

#include "control/data/saved_rows.h"
#include "engine/object/column_type.h"

namespace control {
namespace {

std::shared_ptr<zve::Rows> makeRows(const zve::Object& object) {
    std::vector<zve::Type> types;
    for (std::size_t number = 1; number <= object.tableColumnCount(); ++number)
        types.push_back(zve::columnType(object.tableColumn(static_cast<long>(number))->value("type")).type);
    auto rows = std::make_shared<zve::Rows>(types);
    ReadSavedRows(object, *rows);
    return rows;
}

}  // namespace

Report::Report(Object made) : object(std::move(made)), rows(makeRows(object->object)), sheet(plan) {
    plan.make(*object, sheet);
    sheet.show(rows);
}

void Report::planAnew() {
    plan.make(*object, sheet);
    sheet.rowsReordered();
}

}  // namespace control
