/*
 * Translates a column's edit style between attributes in the source and a word of bits with
 * accompanying members in ZVE_COLUMNATTRS. kStyles ties each style's bit to its property prefix
 * and its tables of options and members, and both directions run over these tables, so a row added
 * to one is read and written alike. Reading finds the style by the control's attributes and then
 * takes the options and members of that style alone. Writing finds it by the bits, clears the
 * attributes of all styles and states those of the one it found. The tables are constants, so no
 * state is kept between calls.
 */
#include "engine/iterator/edit_style.h"

#include <algorithm>
#include <array>
#include <concepts>
#include <span>

#include "engine/format/code_table.h"
#include "engine/iterator/edit_options.h"
#include "engine/iterator/fields.h"
#include "engine/property/letter_case.h"

namespace zve {
namespace {

// An option that is on raises its bit. Of the two letter cases each has a bit of its own.
struct Option {
    PropertyId property;
    std::uint32_t bit;
    // The value that turns the option on. The default is read as a flag, any other word is
    // compared with the attribute's text.
    std::string_view word = "yes";
};

// edit.case fills two rows, one for each word, so a value such as "any" matches neither and leaves
// both bits clear.
constexpr Option kEditOptions[] = {
    {"edit.case", EDIT_UPPER_CASE, "upper"},   {"edit.case", EDIT_LOWER_CASE, "lower"},
    {"edit.autoselect", EDIT_AUTO_SELECT},     {"edit.password", EDIT_PASSWORD},
    {"edit.autohscroll", EDIT_SCROLLS_ACROSS}, {"edit.autovscroll", EDIT_SCROLLS_DOWN},
    {"edit.hscrollbar", EDIT_ACROSS_BAR},      {"edit.vscrollbar", EDIT_DOWN_BAR},
    {"edit.codetable", EDIT_CODE_TABLE},       {"edit.validatecode", EDIT_VALIDATES_CODE},
    {"edit.displayonly", EDIT_DISPLAY_ONLY},   {"edit.nilisnull", EDIT_EMPTY_IS_NULL},
    {"edit.required", EDIT_REQUIRED},
};

constexpr Option kListOptions[] = {
    {"ddlb.sorted", LIST_SORTED},
    {"ddlb.allowedit", LIST_EDITABLE},
    {"ddlb.autohscroll", LIST_SCROLLS_ACROSS},
    {"ddlb.vscrollbar", LIST_DOWN_BAR},
    {"ddlb.showlist", LIST_ALWAYS_SHOWN},
    {"ddlb.useasborder", LIST_AS_BORDER},
    {"ddlb.case", LIST_UPPER_CASE, "upper"},
    {"ddlb.case", LIST_LOWER_CASE, "lower"},
    {"ddlb.nilisnull", LIST_EMPTY_IS_NULL},
    {"ddlb.required", LIST_REQUIRED},
};

constexpr Option kChildOptions[] = {
    {"ddzv.allowedit", CHILD_EDITABLE},       {"ddzv.autohscroll", CHILD_SCROLLS_ACROSS},
    {"ddzv.vscrollbar", CHILD_DOWN_BAR},      {"ddzv.showlist", CHILD_ALWAYS_SHOWN},
    {"ddzv.case", CHILD_UPPER_CASE, "upper"}, {"ddzv.case", CHILD_LOWER_CASE, "lower"},
    {"ddzv.hscrollbar", CHILD_ACROSS_BAR},    {"ddzv.hsplitscroll", CHILD_SPLIT_SCROLL},
    {"ddzv.nilisnull", CHILD_EMPTY_IS_NULL},  {"ddzv.required", CHILD_REQUIRED},
    {"ddzv.useasborder", CHILD_AS_BORDER},    {"ddzv.autoretrieve", CHILD_AUTO_RETRIEVE},
};

// checkbox.threestates has no row because its bit can also follow from checkbox.other.
// readEditStyle and writeEditStyle treat it separately.
constexpr Option kCheckBoxOptions[] = {
    {"checkbox.lefttext", CHECK_BOX_LEFT_TEXT},
    {"checkbox.threed", CHECK_BOX_SUNKEN},
    {"checkbox.scale", CHECK_BOX_SCALED},
};

constexpr Option kRadioOptions[] = {
    {"radiobuttons.lefttext", RADIO_LEFT_TEXT},
    {"radiobuttons.threed", RADIO_SUNKEN},
    {"radiobuttons.scale", RADIO_SCALED},
};

constexpr Option kMaskOptions[] = {
    {"editmask.required", MASK_REQUIRED},    {"editmask.autoskip", MASK_AUTO_SKIP},
    {"editmask.spin", MASK_SPINS},           {"editmask.readonly", MASK_READ_ONLY},
    {"editmask.codetable", MASK_CODE_TABLE}, {"editmask.useformat", MASK_USES_FORMAT},
};

// The prefix keeps its final dot, on which both the matching of properties and editStyleName rely.
struct Style {
    std::uint32_t bit;
    std::string_view prefix;
    std::span<const Option> options;
    std::span<const Field<ZVE_COLUMNATTRS>> fields;
};

constexpr Field<ZVE_COLUMNATTRS> kEditFields[] = {
    {"edit.limit", &ZVE_COLUMNATTRS::limit},
    {"edit.format", &ZVE_COLUMNATTRS::editFormat},
    {"edit.imemode", &ZVE_COLUMNATTRS::imeMode},
    {"edit.focusrectangle", &ZVE_COLUMNATTRS::focusRectangle},
};

constexpr Field<ZVE_COLUMNATTRS> kListFields[] = {
    {"ddlb.limit", &ZVE_COLUMNATTRS::limit},
    {"ddlb.imemode", &ZVE_COLUMNATTRS::imeMode},
};

constexpr Field<ZVE_COLUMNATTRS> kChildFields[] = {
    {"ddzv.limit", &ZVE_COLUMNATTRS::limit},
    {"ddzv.imemode", &ZVE_COLUMNATTRS::imeMode},
    {"ddzv.name", &ZVE_COLUMNATTRS::childObjectName},
    {"ddzv.displaycolumn", &ZVE_COLUMNATTRS::displayColumn},
    {"ddzv.datacolumn", &ZVE_COLUMNATTRS::dataColumn},
    {"ddzv.percentwidth", &ZVE_COLUMNATTRS::childWidthPercent},
    {"ddzv.lines", &ZVE_COLUMNATTRS::childLines},
};

constexpr Field<ZVE_COLUMNATTRS> kRadioFields[] = {
    {"radiobuttons.columns", &ZVE_COLUMNATTRS::limit},
};

constexpr Field<ZVE_COLUMNATTRS> kMaskFields[] = {
    {"editmask.spinincr", &ZVE_COLUMNATTRS::limit},
    {"editmask.mask", &ZVE_COLUMNATTRS::editFormat},
    {"editmask.spinrange", &ZVE_COLUMNATTRS::spinRange},
    {"editmask.imemode", &ZVE_COLUMNATTRS::imeMode},
    {"editmask.focusrectangle", &ZVE_COLUMNATTRS::focusRectangle},
};

// kStyleOfProperty refers to rows by their place, not by their bit. The edit row has to stay
// first, since writeEditStyle falls back to it.
constexpr Style kStyles[] = {
    {kEditStyle, "edit.", kEditOptions, kEditFields},
    {kDropDownListStyle, "ddlb.", kListOptions, kListFields},
    {kCheckBoxStyle, "checkbox.", kCheckBoxOptions, {}},
    {kDropDownChildStyle, "ddzv.", kChildOptions, kChildFields},
    {kRadioButtonsStyle, "radiobuttons.", kRadioOptions, kRadioFields},
    {kEditMaskStyle, "editmask.", kMaskOptions, kMaskFields},
};

// For every property the style that it belongs to, counted from 1. Any style can carry a style's name.
constexpr auto kStyleOfProperty = [] {
    // Zero-filled, so a property that matches no prefix keeps 0, which means that it has no style.
    std::array<std::uint8_t, PROPERTY_ROW_COUNT> styles{};
    // The dot in each prefix keeps the styles apart: "editmask.mask" doesn't start with "edit.",
    // so it gets 6, for the sixth row of kStyles.
    for (std::size_t row = 0; row < PROPERTY_ROW_COUNT; ++row)
        for (std::size_t style = 0; style < std::size(kStyles); ++style)
            if (nameOf(PropertyId(std::uint16_t(row))).starts_with(kStyles[style].prefix))
                styles[row] = std::uint8_t(style + 1);
    // Without this a drop-down that carries edit.name could be taken for a text box, and
    // writeEditStyle would erase the name.
    styles[PropertyId("edit.name").row] = 0;
    return styles;
}();

const Style* styleOf(PropertyId property) {
    // An unknown property must not be used as an index, so it counts as one without a style.
    const int number = property.known() ? kStyleOfProperty[property.row] : 0;
    return number ? &kStyles[number - 1] : nullptr;
}

// The first attribute that belongs to a style decides, in the order in which the control holds
// them: with ddlb.limit ahead of edit.limit the column is a drop-down list. Null when no attribute
// belongs to one.
const Style* styleOf(const Element& control) {
    for (const Attribute& attribute : control.attributes)
        if (const Style* style = styleOf(attribute.property)) return style;
    return nullptr;
}

bool isOn(const Element& control, const Option& option) {
    return option.word == "yes" ? control.flag(option.property)
                                : sameName(control.value(option.property), option.word);
}

// No table here has a ZVE_ATTR member, but std::visit in writeEditStyle needs an overload for
// every alternative of Member.
std::string textOf(const ZVE_ATTR& value) {
    return std::string(value.value);
}
std::string textOf(std::string_view value) {
    return std::string(value);
}
// For a bool this is preferred to the template below, which would also accept it and give "1" or
// "0".
std::string textOf(bool value) {
    return value ? "yes" : "no";
}
std::string textOf(std::integral auto value) {
    return std::to_string(value);
}

}  // namespace

std::uint32_t editStyleOf(const Element& control) {
    const Style* style = styleOf(control);
    return style ? style->bit : 0;
}

std::uint32_t editStyleOf(PropertyId property) {
    const Style* style = styleOf(property);
    return style ? style->bit : 0;
}

// Expects the bare style bit. A word that also has option bits equals no row and gives an empty
// name.
std::string_view editStyleName(std::uint32_t style) {
    for (const Style& row : kStyles)
        if (row.bit == style) return row.prefix.substr(0, row.prefix.size() - 1);
    return {};
}

std::string_view givenName(std::string_view name) {
    return sameName(name, "none") ? std::string_view() : name;
}

// A stated checkbox.threestates decides, even against a value in checkbox.other. Only when it is
// absent does a non-empty checkbox.other count.
bool hasThirdState(const Element& control) {
    return control.has("checkbox.threestates") ? control.flag("checkbox.threestates")
                                               : !control.value("checkbox.other").empty();
}

void readEditStyle(const Element& control, ZVE_COLUMNATTRS& attributes) {
    // Holds for columns without a style and for styles whose table lacks this member, such as
    // ddlb. For edit and editmask readFields overwrites it below.
    attributes.focusRectangle = true;
    const Style* style = styleOf(control);
    // editStyle and the members below then stay as the caller passed them.
    if (!style) return;
    attributes.editStyle = style->bit;
    for (const Option& option : style->options)
        if (isOn(control, option)) attributes.editStyle |= option.bit;
    if (style->bit == kCheckBoxStyle && hasThirdState(control))
        attributes.editStyle |= CHECK_BOX_THREE_STATES;
    readFields(control, style->fields, attributes);
    // Has to follow readFields, which puts in the names as the source has them, "none" included.
    for (std::string_view* name :
         {&attributes.childObjectName, &attributes.displayColumn, &attributes.dataColumn})
        *name = givenName(*name);
}

void writeEditStyle(const ZVE_COLUMNATTRS& attributes, Element& control) {
    // The present style's attributes go too, so that has() in the loop below sees only what this
    // call has written. edit.name stays, as it belongs to no style.
    std::erase_if(control.attributes,
                  [](const Attribute& known) { return editStyleOf(known.property) != 0; });
    const std::uint32_t word = attributes.editStyle;
    const Style* style = std::find_if(std::begin(kStyles), std::end(kStyles),
                                      [word](const Style& known) { return known.bit & word; });
    // A word without a style bit is written as a plain text box.
    if (style == std::end(kStyles)) style = kStyles;
    // Options that are off are stated as "no". The two rows of a letter case share one property:
    // with only the lower bit set, the upper row writes "any" and the lower row replaces it with
    // "lower"; with only the upper bit set, the lower row finds "upper" there and leaves it.
    for (const Option& option : style->options)
        if (option.word == "yes")
            control.set(option.property, option.bit & word ? "yes" : "no");
        else if (option.bit & word || !control.has(option.property))
            control.set(option.property, option.bit & word ? std::string(option.word) : "any");
    if (style->bit == kCheckBoxStyle)
        control.set("checkbox.threestates", CHECK_BOX_THREE_STATES & word ? "yes" : "no");
    // The type of the member picks the overload of textOf, so focusRectangle becomes yes or no and
    // limit becomes digits.
    for (const Field<ZVE_COLUMNATTRS>& field : style->fields)
        std::visit([&](auto member) { control.set(field.property, textOf(attributes.*member)); },
                   field.member);
}

std::string checkBoxValues(const Element& control) {
    if (editStyleOf(control) != kCheckBoxStyle) return {};
    const std::string text(control.value("checkbox.text"));
    const auto pair = [&](PropertyId state) { return Code{text, std::string(control.value(state)), true}; };
    // The order is on, off, other, and the third pair depends on checkbox.other being present.
    // With the text "Paid" and the values Y and N the pairs are Paid/Y and Paid/N.
    std::vector<Code> pairs{pair("checkbox.on"), pair("checkbox.off")};
    if (control.has("checkbox.other")) pairs.push_back(pair("checkbox.other"));
    return codeTableText(pairs);
}

}  // namespace zve
