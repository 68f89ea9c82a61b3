#include "control/edit/copied_cell.h"

#include <algorithm>

#include "engine/rows/column.h"
#include "win32/system.h"

namespace control {
namespace {

unsigned Format() {
    static const unsigned format = RegisterClipboardFormat("zevoform cell");
    return format;
}

constexpr char kEnd = '\0';  // of the type's number and of what was shown

}  // namespace

void AddToClipboard(HWND owner, const CopiedCell& cell) {
    if (!OpenClipboard(owner)) return;
    std::string data = std::to_string(static_cast<int>(zve::typeOf(cell.value)));
    data.append({kEnd}).append(cell.shown).append({kEnd}).append(zve::plainText(cell.value));
    SetClipboardData(Format(), data);
    CloseClipboard();
}

std::optional<CopiedCell> CellOnClipboard(HWND reader) {
    if (!IsClipboardFormatAvailable(Format()) || !OpenClipboard(reader)) return std::nullopt;
    const std::string data = GetClipboardData(Format()).value_or("");
    CloseClipboard();
    const std::size_t type = data.find(kEnd), shown = data.find(kEnd, type + 1);
    if (type == data.npos || shown == data.npos) return std::nullopt;
    zve::Column column(static_cast<zve::Type>(std::atoi(data.c_str())));
    column.append(zve::Value(data.substr(shown + 1)));
    return CopiedCell{column.value(0), data.substr(type + 1, shown - type - 1)};
}

zve::Value AsType(const zve::Value& value, zve::Type type) {
    const zve::Type own = zve::typeOf(value);
    if (own == type || (zve::isNumeric(own) && zve::isNumeric(type))) return value;
    const auto* date = std::get_if<zve::Date>(&value);
    if (date && type == zve::Type::DateTime) return zve::DateTime{*date, {}};
    const auto* moment = std::get_if<zve::DateTime>(&value);
    if (moment && type == zve::Type::Date && moment->time == zve::Time()) return moment->date;
    return {};
}

}  // namespace control
