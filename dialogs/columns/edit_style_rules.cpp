#include "dialogs/columns/edit_style_rules.h"

#include <algorithm>

#include "dialogs/columns/display_format.h"
#include "dialogs/columns/masks.h"
#include "engine/iterator/edit_options.h"
#include "engine/iterator/edit_style.h"

namespace {

struct Options {
    std::uint32_t kind, one, other;
};
// Who switches one off means the other, too.
constexpr Options kTogether[] = {{kDropDownListStyle, zve::LIST_ALWAYS_SHOWN, zve::LIST_AS_BORDER},
                                 {kDropDownChildStyle, zve::CHILD_ALWAYS_SHOWN, zve::CHILD_AS_BORDER}};
// Without the one the other options say nothing.
constexpr Options kNeeded[] = {
    {kEditStyle, zve::EDIT_CODE_TABLE, zve::EDIT_VALIDATES_CODE},
    {kDropDownChildStyle, zve::CHILD_EDITABLE, zve::CHILD_UPPER_CASE | zve::CHILD_LOWER_CASE},
    {kEditMaskStyle, zve::MASK_SPINS, zve::MASK_CODE_TABLE | zve::MASK_READ_ONLY}};

void SettleMask(const PZV_EDITSTYLE& before, PZV_EDITSTYLE& style) {
    const KX_FORMATKIND type = pzvFormatKindOf(style.type);
    const std::string lowest = type == KXFK_NUMBER ? "0" : "";
    const bool isOther = style.type != before.type;
    if (isOther) style.format = pzvMaskingOf(style.type).usual;
    if (!(style.style & zve::MASK_SPINS)) {
        style.spinRange = "";
        style.limit = 0;
        return;
    }
    if (isOther || !(before.style & zve::MASK_SPINS)) style.spinRange = pzvSpinRangeText({lowest, ""});
    if (!style.limit) style.limit = 1;
    if (isOther && style.values.empty()) style.style &= ~zve::MASK_CODE_TABLE;
    if (type != KXFK_STRING) return;
    // Texts have no next one but that of a code table.
    style.style |= zve::MASK_CODE_TABLE;
    style.spinRange = "";
}

// Stored objects have the second one as well.
constexpr std::string_view kPasswordFormats[] = {"'*****';'*****'", "*********"};

}  // namespace

PZV_EDITSTYLE pzvNewEditStyle(std::uint32_t kind, int columnType) {
    PZV_EDITSTYLE style{.style = kind, .focusRectangle = true, .type = columnType};
    if (kind == kDropDownChildStyle) {
        style.style |= zve::CHILD_AUTO_RETRIEVE;
        style.percentWidth = 100;
    }
    if (kind == kRadioButtonsStyle) style.limit = 1;
    // Databases tell truth by these numbers; which texts do only the person knows.
    if (kind == kCheckBoxStyle && zve::isNumeric(static_cast<zve::Type>(columnType))) style.values = "\t1/0";
    if (kind == kEditMaskStyle) style.format = pzvMaskingOf(columnType).usual;
    return style;
}

bool pzvHasOption(const PZV_EDITSTYLE& style, std::uint32_t kind, std::uint32_t option) {
    return (style.style & kind) && (style.style & option);
}

bool pzvTakesCodeTable(const PZV_EDITSTYLE& style) {
    return style.style & (kDropDownListStyle | kRadioButtonsStyle) ||
           pzvHasOption(style, kEditStyle, zve::EDIT_CODE_TABLE) ||
           pzvHasOption(style, kEditMaskStyle, zve::MASK_CODE_TABLE);
}

void pzvSettleEditStyle(const PZV_EDITSTYLE& before, PZV_EDITSTYLE& style) {
    for (const auto& [kind, one, other] : kTogether)
        if ((style.style & kind) && (before.style & ~style.style & (one | other)))
            style.style &= ~(one | other);
    for (const auto& [kind, needed, others] : kNeeded)
        if ((style.style & kind) && !(style.style & needed)) style.style &= ~others;
    if (style.style & kEditMaskStyle) SettleMask(before, style);
    if (style.childObject != before.childObject) style.displayColumn = style.dataColumn = "";
    if ((style.style & kDropDownChildStyle) && !style.percentWidth) style.percentWidth = 100;
}

std::string pzvFormatWithPassword(bool isPassword, const std::string& present) {
    if (isPassword) return std::string(kPasswordFormats[0]);
    return std::ranges::count(kPasswordFormats, present) ? "[general]" : present;
}
