// What a control shows of its value.
#include <algorithm>

#include "ascii/ascii.h"
#include "control/layout/placement.h"
#include "engine/format/display_format.h"
#include "engine/property/letter_case.h"
#include "looks/number_text.h"

namespace control {

bool Placement::repeats(const Item& item, long row) const {
    if (!item.hidesRepeats || showsRepeats_ || row < 2) return false;
    const auto begins = [&](const std::vector<long>& starts) {
        return std::ranges::binary_search(starts, row);
    };
    if (std::ranges::any_of(starts_, begins)) return false;
    if (item.value) return zve::isSame(item.value->evaluate(row), item.value->evaluate(row - 1));
    if (!item.column) return false;
    if (plan_.columns.contains(item.column)) {
        const zve::Reference column{zve::Reference::Kind::Column, item.column};
        return zve::isSame(value(column, row), value(column, row - 1));
    }
    return rows_->column(item.column).compare(rows_->id(row), rows_->id(row - 1)) ==
           std::strong_ordering::equal;
}

namespace {

// As entry fields show it.
std::string Hidden(std::string_view password) {
    std::string dots;
    for (const char byte : password)
        if (!zve::continuesCharacter(byte)) dots += "\u25CF";
    return dots;
}

// Cut off, a date would be another one as well. With words or a time it may go on in the next line.
void MarkNumber(const zve::Value& value, looks::Look& look) {
    if (zve::isNull(value) || zve::typeOf(value) == zve::Type::String) return;
    const bool hasWords =
        look.text.find(' ') != look.text.npos || std::ranges::none_of(look.text, ascii::isDigit);
    const bool isNumber = zve::isNumeric(zve::typeOf(value)) || !hasWords;
    look.textFlags |= isNumber ? looks::kNumberText : looks::kComputedText;
}

}  // namespace

void Placement::sayColumn(const Item& item, const Form& form, long row, Placed& placed) const {
    looks::Look& look = placed.look;
    const zve::Value value = this->value({zve::Reference::Kind::Column, item.column}, row);
    const int code = item.codes ? item.codes->find(value) : -1;
    if (item.editStyle & kCheckBoxStyle && item.codes) {
        look.text = item.codes->entries().front().display;
        look.chosen = code;
    } else if (item.editStyle & kRadioButtonsStyle && item.codes) {
        for (const zve::Code& each : item.codes->entries()) look.items.push_back(each.display);
        look.chosen = code;
    } else if (repeats(item, row)) {
        look.text.clear();
    } else if (item.showsPicture) {
        look.pictureFile = kxvmPictureBeside(plan_.folder, zve::displayText(value));
        look.keepsShape = true;
    } else if (code >= 0 && item.showsCodes) {
        look.text = item.codes->entries()[static_cast<std::size_t>(code)].display;
    } else if (item.mask) {
        look.text = zve::maskedText(*item.mask, value);
        MarkNumber(value, look);
    } else {
        zve::ShownValue shown = zve::show(value, form.format, item.type);
        look.text = item.hidesText ? Hidden(shown.text) : std::move(shown.text);
        if (shown.color) look.textColor = *shown.color;
        MarkNumber(value, look);
    }
}

void Placement::say(const Item& item, const Form& form, long row, Placed& placed) const {
    if (item.kind == ZVE_CONTROLKIND::COLUMN) {
        sayColumn(item, form, row, placed);
    } else if (item.kind == ZVE_CONTROLKIND::COMPUTE && item.value && !repeats(item, row)) {
        const zve::Value value = item.value->evaluate(row);
        zve::ShownValue shown = zve::show(value, form.format, item.type);
        placed.look.text = std::move(shown.text);
        MarkNumber(value, placed.look);
        if (shown.color) placed.look.textColor = *shown.color;
    }
}

}  // namespace control
