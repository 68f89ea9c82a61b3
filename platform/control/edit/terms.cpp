#include "control/edit/terms.h"

#include <algorithm>

#include "engine/iterator/edit_options.h"
#include "engine/object/model.h"

namespace control {
namespace {

struct Option {
    std::uint32_t style;
    std::uint32_t bit;
    bool Terms::*term;
};
constexpr Option kOptions[] = {
    {kEditStyle, zve::EDIT_UPPER_CASE, &Terms::upperCase},
    {kEditStyle, zve::EDIT_LOWER_CASE, &Terms::lowerCase},
    {kEditStyle, zve::EDIT_AUTO_SELECT, &Terms::selectsAll},
    {kEditStyle, zve::EDIT_PASSWORD, &Terms::hidesText},
    {kEditStyle, zve::EDIT_ACROSS_BAR, &Terms::acrossBar},
    {kEditStyle, zve::EDIT_DOWN_BAR, &Terms::downBar},
    {kEditStyle, zve::EDIT_CODE_TABLE, &Terms::usesCodes},
    {kEditStyle, zve::EDIT_VALIDATES_CODE, &Terms::onlyCodes},
    {kEditStyle, zve::EDIT_DISPLAY_ONLY, &Terms::onlyShows},
    {kEditStyle, zve::EDIT_EMPTY_IS_NULL, &Terms::emptyIsNull},
    {kEditStyle, zve::EDIT_REQUIRED, &Terms::required},
    {kDropDownListStyle, zve::LIST_UPPER_CASE, &Terms::upperCase},
    {kDropDownListStyle, zve::LIST_LOWER_CASE, &Terms::lowerCase},
    {kDropDownListStyle, zve::LIST_DOWN_BAR, &Terms::downBar},
    {kDropDownListStyle, zve::LIST_SORTED, &Terms::sorted},
    {kDropDownListStyle, zve::LIST_ALWAYS_SHOWN, &Terms::opensList},
    {kDropDownListStyle, zve::LIST_EMPTY_IS_NULL, &Terms::emptyIsNull},
    {kDropDownListStyle, zve::LIST_REQUIRED, &Terms::required},
    {kDropDownChildStyle, zve::CHILD_UPPER_CASE, &Terms::upperCase},
    {kDropDownChildStyle, zve::CHILD_LOWER_CASE, &Terms::lowerCase},
    {kDropDownChildStyle, zve::CHILD_DOWN_BAR, &Terms::downBar},
    {kDropDownChildStyle, zve::CHILD_ACROSS_BAR, &Terms::acrossBar},
    {kDropDownChildStyle, zve::CHILD_ALWAYS_SHOWN, &Terms::opensList},
    {kDropDownChildStyle, zve::CHILD_EMPTY_IS_NULL, &Terms::emptyIsNull},
    {kDropDownChildStyle, zve::CHILD_REQUIRED, &Terms::required},
    {kEditMaskStyle, zve::MASK_REQUIRED, &Terms::required},
    {kEditMaskStyle, zve::MASK_AUTO_SKIP, &Terms::skips},
    {kEditMaskStyle, zve::MASK_SPINS, &Terms::spins},
    {kEditMaskStyle, zve::MASK_READ_ONLY, &Terms::onlySpins},
    {kEditMaskStyle, zve::MASK_CODE_TABLE, &Terms::usesCodes},
};

}  // namespace

Terms TermsOf(const ZVE_OBJECT& object, const ZVE_CONTROL& column) {
    const ZVE_COLUMNATTRS attributes = zveGetColumnAttrs(column);
    Terms terms;
    terms.style = attributes.editStyle;
    for (const Option& option : kOptions)
        if (terms.style & option.style && terms.style & option.bit) terms.*option.term = true;
    if (!(terms.style & kEditStyle)) terms.selectsAll = true;  // the others leave no choice
    if (terms.dropsDown()) {
        const bool takesOther =
            terms.style & (terms.style & kDropDownListStyle ? std::uint32_t{zve::LIST_EDITABLE}
                                                            : std::uint32_t{zve::CHILD_EDITABLE});
        terms.usesCodes = true;
        terms.partsNamesakes = terms.style & kDropDownChildStyle;
        terms.onlyCodes = !takesOther;
    }
    const bool masked = terms.style & kEditMaskStyle;
    if (masked)
        terms.spinIncrement = std::max(attributes.limit, 1);
    else
        terms.limit = attributes.limit;
    (masked ? terms.mask : terms.format) = attributes.editFormat;
    terms.spinRange = attributes.spinRange;
    terms.childLines = attributes.childLines;
    terms.childWidthPercent = attributes.childWidthPercent;
    terms.focusRectangle = attributes.focusRectangle;
    enum { kAsUsual, kInputMethodOn, kInputMethodOff, kInputMethodFixed };
    terms.plainKeys = attributes.imeMode >= kInputMethodOff;
    if (const zve::Element* data = object.object.tableColumn(attributes.columnNumber))
        terms.codeTable = data->value("values");
    return terms;
}

std::string PictureOf(const ZVE_CONTROL& control) {
    const std::string_view edited = zveGetColumnAttrs(control).editFormat;
    return std::string(edited.empty() ? control.value("format") : edited);
}

}  // namespace control
