#include "control/data/arriving_rows.h"

#include "engine/format/display_format.h"
#include "engine/source/scanner.h"

namespace control {
namespace {

std::vector<zve::Type> typesOf(const zve::Rows& rows) {
    std::vector<zve::Type> types;
    for (int column = 1; column <= rows.columnCount(); ++column) types.push_back(rows.column(column).type());
    return types;
}

// What programs write comes before what people do: "1.234" is one and a bit in any country.
zve::Value read(const std::string& text, zve::Type type) {
    if (!zve::isNumeric(type)) return zve::parseValue(text, type);
    const zve::Value number = zve::numberFromPlainText(text);
    return zve::isNull(number) ? zve::parseNumber(text) : number;
}

bool isText(zve::Type type) {
    return !zve::isNumeric(type) && type != zve::Type::Date && type != zve::Type::Time &&
           type != zve::Type::DateTime;
}

}  // namespace

ArrivingRows::ArrivingRows(Report& report) : report_(report), rows_(typesOf(*report.rows)) {}

bool ArrivingRows::add(const Texts& texts) {
    for (const auto& [column, text] : texts) {
        zve::Column& cells = rows_.arriving(column);
        const bool isBlank = !text || (!isText(cells.type()) && zve::trimmed(*text).empty());
        cells.append(isBlank                ? zve::Value()
                     : isText(cells.type()) ? zve::Value(*text)
                                            : read(std::string(zve::trimmed(*text)), cells.type()));
        if (isBlank || !cells.isNull(cells.size() - 1)) continue;
        error_ = "Row " + std::to_string(rows_.count() + 1) + ": \"" + *text + "\" can't be a value of " +
                 std::string(report_.object->object.tableColumn(column)->value("name")) + '.';
        return false;
    }
    rows_.arrived();
    return true;
}

Imported ArrivingRows::finish() {
    if (!error_.empty()) return {0, error_};
    zve::Rows& target = *report_.rows;
    for (long row = 1; row <= rows_.count(); ++row) {
        for (int column = 1; column <= rows_.columnCount(); ++column)
            target.arriving(column).append(rows_.value(row, column));
        target.arrived();
        target.setState(target.count(), zve::RowState::NewModified);
    }
    target.tellArrived();
    return {rows_.count(), {}};
}

}  // namespace control
