#include "control/data/saved_rows.h"

#include <algorithm>
#include <functional>
#include <optional>
#include <unordered_map>

#include "control/data/long_text.h"
#include "engine/property/letter_case.h"
#include "engine/source/escape.h"
#include "engine/source/saved_rows_refit.h"
#include "engine/source/scanner.h"

namespace control {
namespace {

constexpr zve::RowId kBehindAll = ~zve::RowId{0};

void AppendCell(zve::Scanner& scanner, zve::Column& column) {
    if (scanner.take('"')) {
        column.appendAgain(zve::unescapeQuoted(scanner.quoted('"').value_or(std::string_view())));
        return;
    }
    const std::string_view word = scanner.word();
    if (word.empty() || zve::sameName(word, "null"))
        column.appendNull();
    else
        column.appendAgain(std::string(word));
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

// `next` names one row after the other, and has an end.
void WriteRows(const zve::Object& object, const zve::Rows& rows, std::string& out,
               const std::function<std::optional<zve::RowId>()>& next) {
    const std::vector<int> columns = zve::filledColumns(object);
    out += "data(";
    for (std::optional<zve::RowId> row = next(); row; row = next()) {
        for (const int column : columns) {
            AppendCell(out, rows.column(column).value(*row));
            out += ',';
        }
        out += ' ';
    }
    out += ')';
}

// As they arrived, whatever was sorted or filtered since. Those that a person inserted stand before the row
// that follows them.
std::vector<zve::RowId> KeptOrder(const zve::Rows& rows) {
    const auto isInserted = [&](zve::RowId row) {
        return rows.state(row) == zve::RowState::New || rows.state(row) == zve::RowState::NewModified;
    };
    std::vector<zve::RowId> arrived, inserted;
    std::unordered_map<zve::RowId, std::vector<zve::RowId>> before;
    for (const zve::Buffer buffer : {zve::Buffer::Primary, zve::Buffer::Filtered}) {
        for (long number = 1; number <= rows.count(buffer); ++number) {
            const zve::RowId row = rows.id(number, buffer);
            if (isInserted(row)) {
                inserted.push_back(row);
                continue;
            }
            arrived.push_back(row);
            if (!inserted.empty()) before[row] = std::exchange(inserted, {});
        }
        if (buffer == zve::Buffer::Primary) before[kBehindAll] = std::exchange(inserted, {});
    }
    std::ranges::sort(arrived);
    std::vector<zve::RowId> order;
    const auto add = [&](const std::vector<zve::RowId>& some) {
        order.insert(order.end(), some.begin(), some.end());
    };
    for (const zve::RowId row : arrived) {
        if (const auto found = before.find(row); found != before.end()) add(found->second);
        order.push_back(row);
    }
    add(before[kBehindAll]);
    add(inserted);
    return order;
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
    WriteRows(object, rows, out, [&, row = 0L]() mutable {
        return ++row <= rows.count() && goesOn() ? std::optional(rows.id(row)) : std::nullopt;
    });
}

std::string SavedRows(const zve::Object& object, const zve::Rows& rows, const MayGoOn& goesOn) {
    LongText text;
    WriteSavedRows(object, rows, text.end, [&] { return text.settle(), goesOn(); });
    return text.joined(goesOn);
}

std::string AllSavedRows(const zve::Object& object, const zve::Rows& rows, const MayGoOn& goesOn) {
    const std::vector<zve::RowId> order = KeptOrder(rows);
    if (order.empty()) return {};
    LongText text;
    WriteRows(object, rows, text.end, [&, next = order.begin()]() mutable {
        text.settle();
        return next != order.end() && goesOn() ? std::optional(*next++) : std::nullopt;
    });
    return text.joined(goesOn);
}

}  // namespace control
