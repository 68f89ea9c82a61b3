#include "control/data/saved_rows.h"

#include "control/data/long_text.h"
#include "engine/property/letter_case.h"
#include "engine/source/escape.h"
#include "engine/source/saved_rows.h"
#include "engine/source/scanner.h"

namespace control {
namespace {

void AppendCell(zve::Scanner& scanner, zve::Column& column) {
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
void AppendCell(std::string& text, const zve::Value& value) {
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

void ReadSavedRows(const zve::Object& object, zve::Rows& rows, const MayGoOn& goesOn) {
    const std::vector<int> columns = zve::filledColumns(object);
    zve::Scanner scanner(object.savedRows);
    scanner.moveTo(std::min(object.savedRows.find('('), object.savedRows.size()));
    if (columns.empty() || !scanner.take('(')) return;
    std::size_t next = 0;
    for (scanner.skipBlanks(); !scanner.atEnd() && !scanner.take(')'); scanner.skipBlanks()) {
        const std::size_t before = scanner.position();
        AppendCell(scanner, rows.arriving(columns[next]));
        scanner.skipBlanks();
        scanner.take(',');
        if (scanner.position() == before) break;  // nothing that a cell can be
        next = (next + 1) % columns.size();
        if (next) continue;
        rows.arrived();
        if (!goesOn()) break;
    }
    if (next) rows.arrived();
}

void WriteSavedRows(const zve::Object& object, const zve::Rows& rows, std::string& out,
                    const MayGoOn& goesOn) {
    if (!rows.count()) return;
    const std::vector<int> columns = zve::filledColumns(object);
    out += "data(";
    for (long row = 1; row <= rows.count() && goesOn(); ++row) {
        for (const int column : columns) {
            AppendCell(out, rows.value(row, column));
            out += ',';
        }
        out += ' ';
    }
    out += ')';
}

std::string SavedRows(const zve::Object& object, const zve::Rows& rows, const MayGoOn& goesOn) {
    LongText text;
    WriteSavedRows(object, rows, text.end, [&] { return text.settle(), goesOn(); });
    return text.joined(goesOn);
}

}  // namespace control
