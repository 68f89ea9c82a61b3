#include "control/data/saved_rows.h"

#include "engine/property/letter_case.h"
#include "engine/source/escape.h"
#include "engine/source/saved_rows.h"
#include "engine/source/scanner.h"

namespace control {
namespace {

void appendCell(zve::Scanner& scanner, zve::Column& column) {
    if (scanner.take('"')) {
        column.appendText(zve::unescapeQuoted(scanner.quoted('"').value_or(std::string_view())));
        return;
    }
    const std::string_view word = scanner.word();
    if (word.empty() || zve::sameName(word, "null"))
        column.appendNull();
    else
        column.appendText(word);
}

// A source text ends at its first zero, so a cell can't keep one.
void appendCell(std::string& text, const zve::Value& value) {
    std::string cell = zve::isNull(value) ? "null" : zve::plainText(value);
    std::erase(cell, '\0');
    if (zve::isNull(value) || zve::toDouble(value)) {
        text += cell;
        return;
    }
    text += '"';
    zve::appendEscaped(text, cell);
    text += '"';
}

}  // namespace

void ReadSavedRows(const zve::Object& object, zve::Rows& rows) {
    const std::vector<int> columns = zve::filledColumns(object);
    zve::Scanner scanner(object.savedRows);
    scanner.moveTo(std::min(object.savedRows.find('('), object.savedRows.size()));
    if (columns.empty() || !scanner.take('(')) return;
    std::size_t next = 0;
    for (scanner.skipBlanks(); !scanner.atEnd() && !scanner.take(')'); scanner.skipBlanks()) {
        const std::size_t before = scanner.position();
        appendCell(scanner, rows.arriving(columns[next]));
        scanner.skipBlanks();
        scanner.take(',');
        if (scanner.position() == before) break;  // nothing that a cell can be
        next = (next + 1) % columns.size();
        if (next == 0) rows.arrived();
    }
    if (next) rows.arrived();
}

std::string SavedRows(const zve::Object& object, const zve::Rows& rows) {
    if (!rows.count()) return {};
    const std::vector<int> columns = zve::filledColumns(object);
    std::string text = "data(";
    for (long row = 1; row <= rows.count(); ++row) {
        for (const int column : columns) {
            appendCell(text, rows.value(row, column));
            text += ',';
        }
        text += ' ';
    }
    return text + ')';
}

}  // namespace control
