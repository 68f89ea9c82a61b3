// What a new row has in its columns.
#include <algorithm>

#include "control/window/control_window.h"
#include "engine/format/calendar.h"
#include "engine/format/date_picture.h"
#include "engine/format/display_format.h"
#include "engine/format/written_value.h"
#include "engine/property/letter_case.h"

namespace control {
namespace {

bool ShowsFractions(const ZVE_CONTROL& column) {
    const auto picture = zve::editablePicture(PictureOf(column), zve::Type::DateTime);
    return picture && std::ranges::any_of(zve::readPicture(*picture).tokens(), [](const auto& token) {
               return token.field == zve::DatePicture::Field::Fraction;
           });
}

// As exactly as people see it, who calculate with it.
zve::DateTime Now(const ZVE_CONTROL* column) {
    zve::DateTime now = zve::currentDateTime();
    if (column && !ShowsFractions(*column)) now.time.microsecond = 0;
    return now;
}

// "today" stands for the day, or the moment, at which the row is made.
zve::Value InitialValue(std::string_view text, zve::Type type, const ZVE_CONTROL* column) {
    const bool isToday = zve::sameName(text, "today");
    if (isToday && type == zve::Type::Date) return Now(column).date;
    if (isToday && type == zve::Type::Time) return Now(column).time;
    if (isToday && type == zve::Type::DateTime) return Now(column);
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
            report.rows->initialise(
                row, column,
                InitialValue(initial, report.rows->column(column).type(), object.columnControl(column)));
    editing.refresh();
    return row;
}

}  // namespace control
