#include "control/data/saved_rows.h"

#include <algorithm>
#include <charconv>
#include <functional>
#include <optional>
#include <unordered_map>

#include "ascii/utf8.h"
#include "control/data/long_text.h"
#include "engine/property/letter_case.h"
#include "engine/source/escape.h"
#include "engine/source/saved_rows_refit.h"
#include "engine/source/scanner.h"

namespace control {
namespace {

constexpr zve::RowId kBehindAll = ~zve::RowId{0};

constexpr std::string_view kBytes = "0x";  // begins cells that hold no text

void AppendCell(zve::Scanner& scanner, zve::Column& column) {
    if (scanner.take('"')) {
        column.appendAgain(zve::unescapeQuoted(scanner.quoted('"').value_or(std::string_view())));
        return;
    }
    const std::string_view word = scanner.word();
    if (word.empty() || zve::sameName(word, "null"))
        column.appendNull();
    else if (word.starts_with(kBytes))
        column.appendAgain(OfHex(word.substr(kBytes.size())));
    else
        column.appendAgain(std::string(word));
}

// A source text ends at its first zero, and is read in other letters when it isn't all UTF-8.
bool IsText(const std::string& cell) {
    return cell.find('\0') == std::string::npos && ascii::isUtf8(cell, [] { return true; });
}

void AppendCell(std::string& text, const zve::Value& value) {
    const std::string cell = zve::isNull(value) ? "null" : zve::plainText(value);
    if (!IsText(cell)) {
        text.append(kBytes) += InHex(cell);
        return;
    }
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
               const std::function<std::optional<zve::RowId>()>& next, Cells cells = Cells::Now) {
    const std::vector<int> columns = zve::filledColumns(object);
    out += "data(";
    for (std::optional<zve::RowId> row = next(); row; row = next()) {
        for (const int column : columns) {
            AppendCell(out,
                       cells == Cells::Now ? rows.column(column).value(*row) : rows.original(*row, column));
            out += ',';
        }
        out += ' ';
    }
    out += ')';
}

}  // namespace

std::string InHex(std::string_view bytes) {
    constexpr const char* kDigits = "0123456789abcdef";
    std::string text;
    for (const char byte : bytes)
        (text += kDigits[static_cast<unsigned char>(byte) >> 4]) += kDigits[byte & 15];
    return text;
}

std::string OfHex(std::string_view text) {
    std::string bytes;
    for (; text.size() > 1; text.remove_prefix(2)) {
        unsigned byte = 0;
        std::from_chars(text.data(), text.data() + 2, byte, 16);
        bytes += static_cast<char>(byte);
    }
    return bytes;
}

void ReadSavedRows(const zve::Object& object, zve::Rows& rows, const MayGoOn& goesOn) {
    const std::vector<int> columns = zve::filledColumns(object);
    zve::Scanner scanner(object.savedRows);
    scanner.moveTo(std::min(object.savedRows.find('('), object.savedRows.size()));
    if (columns.empty() || !scanner.take('(')) return;
    const auto arrived = [&] {
        rows.arrived();
        rows.kept.push_back(rows.id(rows.count()));
    };
    std::size_t next = 0;
    for (scanner.skipBlanks(); !scanner.atEnd() && !scanner.take(')'); scanner.skipBlanks()) {
        const std::size_t before = scanner.position();
        AppendCell(scanner, rows.arriving(columns[next]));
        scanner.skipBlanks();
        scanner.take(',');
        if (scanner.position() == before) break;  // nothing that a cell can be
        next = (next + 1) % columns.size();
        if (next) continue;
        arrived();
        if (!goesOn()) break;
    }
    if (next) arrived();
}

void WriteSavedRows(const zve::Object& object, const zve::Rows& rows, std::string& out,
                    const MayGoOn& goesOn) {
    if (!rows.count()) return;
    WriteRows(object, rows, out, [&, row = 0L]() mutable {
        return ++row <= rows.count() && goesOn() ? std::optional(rows.id(row)) : std::nullopt;
    });
}

std::string TheseRows(const zve::Object& object, const zve::Rows& rows, std::span<const zve::RowId> these,
                      Cells cells) {
    std::string text;
    const auto next = [&, row = these.begin()]() mutable {
        return row == these.end() ? std::nullopt : std::optional(*row++);
    };
    WriteRows(object, rows, text, next, cells);
    return text;
}

std::string SavedRows(const zve::Object& object, const zve::Rows& rows, const MayGoOn& goesOn) {
    LongText text;
    WriteSavedRows(object, rows, text.end, [&] { return text.settle(), goesOn(); });
    return text.joined(goesOn);
}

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
