#include "control/edit/copied_cell.h"

#include <algorithm>

#include "control/edit/editing.h"
#include "control/window/control_window.h"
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

// ---- In the field over a cell

std::optional<CopiedCell> Editing::copied() const {
    if (!editor_ || editor_->kind().terms.hidesText || !editor_->isWhollySelected()) return std::nullopt;
    const zve::Value now = fieldValue();
    if (zve::isNull(now)) return std::nullopt;
    return CopiedCell{now, editor_->text()};
}

bool Editing::paste() {
    const std::optional<CopiedCell> copied = CellOnClipboard(control_.window);
    if (!copied || !editor_) return false;
    const CellKind& kind = editor_->kind();
    const zve::Value value = AsType(copied->value, kind.type);
    if (zve::isNull(value)) return false;
    // People mean the word that they see: another column may have it for another value.
    const bool isWord = kind.type == zve::Type::String || kind.terms.usesCodes;
    if (isWord && editor_->textOf(value) != copied->shown) return false;
    // A code that the list lacks is no beginning of a name there.
    const bool isOfList = kind.codes && kind.codes->find(value) >= 0;
    const bool isWhole =
        kind.terms.dropsDown() && (isOfList || zve::isSame(kind.read(copied->shown).value, value));
    const bool hasLines = copied->shown.find('\n') != std::string::npos;  // a field may end them otherwise
    const bool isDay = kind.type == zve::Type::Date || kind.type == zve::Type::DateTime;
    const auto self = control_.shared_from_this();  // whoever hears of the change may end all this
    if (!editor_->paste(value)) return false;
    const bool saysLess = isDay && editor_ && !zve::isSame(read().value, value);  // as without its century
    if ((hasLines || saysLess) && editor_) picked_ = {editor_->text(), {value, {}}};
    if (isWhole && editor_ && editor_->text() == copied->shown) {
        picked_ = {copied->shown, {value, {}}};
        isName_ = false;
        list_.close();  // which it opened like a word to be found
    }
    return true;
}

}  // namespace control
