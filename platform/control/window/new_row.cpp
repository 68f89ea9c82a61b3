// What a new row has in its columns.
#include <algorithm>

#include "control/window/control_window.h"
#include "engine/format/calendar.h"
#include "engine/format/display_format.h"
#include "engine/format/written_value.h"
#include "engine/property/letter_case.h"

namespace control {
namespace {

// "today" stands for the day, or the moment, at which the row is made.
zve::Value InitialValue(std::string_view text, zve::Type type) {
    const bool isToday = zve::sameName(text, "today");
    if (isToday && type == zve::Type::Date) return zve::currentDateTime().date;
    if (isToday && type == zve::Type::Time) return zve::currentDateTime().time;
    if (isToday && type == zve::Type::DateTime) return zve::currentDateTime();
    return zve::storedValue(text, type);
}

}  // namespace

long ControlWindow::insertRow(long before) {
    if (readOnly() || work.keepsPlaces()) return 0;
    const long row = report.rows->insert(before);
    const zve::Object& object = report.object->object;
    // Shared rows may have more columns than the object.
    const int columns = std::min(report.rows->columnCount(), static_cast<int>(object.tableColumnCount()));
    for (int column = 1; column <= columns; ++column)
        if (const std::string_view initial = object.tableColumn(column)->value("initial"); !initial.empty())
            report.rows->initialise(row, column, InitialValue(initial, report.rows->column(column).type()));
    // Who goes on behind the last cell may want to type, or be done.
    if (notification_ && (notification_->code == ZVEN_TAB_OUT || notification_->code == ZVEN_PAST_END))
        report.rows->beganByItself(row);
    editing.refresh();
    return row;
}

}  // namespace control
