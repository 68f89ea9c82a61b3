#include "dialogs/columns/edit_style_cells.h"

#include <algorithm>
#include <array>
#include <map>
#include <variant>

#include "dialogs/columns/masks.h"
#include "dialogs/form/code_table.h"
#include "engine/access/check_box.h"
#include "engine/format/display_format.h"
#include "engine/format/written_value.h"
#include "engine/iterator/edit_options.h"
#include "engine/iterator/edit_style.h"
#include "painter/object/compiled.h"
#include "resources/resources.h"

namespace {

// ---- What a cell shows ----

struct Letters {
    std::uint32_t first, second;  // options that exclude each other, by the cell's numbers 1 and 2
};
struct MaskType {};
using Bound = std::string PZV_SPINRANGE::*;
// An option, an attribute of a check box or a member.
using Cell = std::variant<std::uint32_t, Letters, MaskType, Bound, zve::PropertyId,
                          std::string PZV_EDITSTYLE::*, int PZV_EDITSTYLE::*, bool PZV_EDITSTYLE::*>;

// What each column of a pane's object shows, by the column's name.
using Cells = std::map<std::string_view, Cell>;
const Cells kEdit = {
    {"elimit", &PZV_EDITSTYLE::limit},
    {"ecase", Letters{zve::EDIT_UPPER_CASE, zve::EDIT_LOWER_CASE}},
    {"eaccelerator", &PZV_EDITSTYLE::accelerator},
    {"eformat", &PZV_EDITSTYLE::format},
    {"ecodetable", zve::EDIT_CODE_TABLE},
    {"evalidate", zve::EDIT_VALIDATES_CODE},
    {"edisplayonly", zve::EDIT_DISPLAY_ONLY},
    {"enull", zve::EDIT_EMPTY_IS_NULL},
    {"eautoselect", zve::EDIT_AUTO_SELECT},
    {"efocusrectangle", &PZV_EDITSTYLE::focusRectangle},
    {"epassword", zve::EDIT_PASSWORD},
    {"erequired", zve::EDIT_REQUIRED},
    {"eautohscroll", zve::EDIT_SCROLLS_ACROSS},
    {"eautovscroll", zve::EDIT_SCROLLS_DOWN},
    {"ehscrollbar", zve::EDIT_ACROSS_BAR},
    {"evscrollbar", zve::EDIT_DOWN_BAR},
};
const Cells kList = {
    {"elimit", &PZV_EDITSTYLE::limit},
    {"ecase", Letters{zve::LIST_LOWER_CASE, zve::LIST_UPPER_CASE}},
    {"eaccelerator", &PZV_EDITSTYLE::accelerator},
    {"esorted", zve::LIST_SORTED},
    {"eshowlist", zve::LIST_ALWAYS_SHOWN},
    {"eautohscroll", zve::LIST_SCROLLS_ACROSS},
    {"erequired", zve::LIST_REQUIRED},
    {"euseasborder", zve::LIST_AS_BORDER},
    {"evscrollbar", zve::LIST_DOWN_BAR},
    {"eallowedit", zve::LIST_EDITABLE},
    {"enull", zve::LIST_EMPTY_IS_NULL},
};
const Cells kChild = {
    {"ezevoform", &PZV_EDITSTYLE::childObject},
    {"edisplaycolumn", &PZV_EDITSTYLE::displayColumn},
    {"edatacolumn", &PZV_EDITSTYLE::dataColumn},
    {"eaccelerator", &PZV_EDITSTYLE::accelerator},
    {"eshowlist", zve::CHILD_ALWAYS_SHOWN},
    {"euseasborder", zve::CHILD_AS_BORDER},
    {"elimit", &PZV_EDITSTYLE::limit},
    {"ecase", Letters{zve::CHILD_LOWER_CASE, zve::CHILD_UPPER_CASE}},
    {"erequired", zve::CHILD_REQUIRED},
    {"eautohscroll", zve::CHILD_SCROLLS_ACROSS},
    {"eallowedit", zve::CHILD_EDITABLE},
    {"enull", zve::CHILD_EMPTY_IS_NULL},
    {"evscrollbar", zve::CHILD_DOWN_BAR},
    {"ehscrollbar", zve::CHILD_ACROSS_BAR},
    {"ehsplitscroll", zve::CHILD_SPLIT_SCROLL},
    {"eddzvwidth", &PZV_EDITSTYLE::percentWidth},
    {"edddlines", &PZV_EDITSTYLE::lines},
    {"enoretrieve", zve::CHILD_AUTO_RETRIEVE},
};
const Cells kCheckBox = {
    {"text", zve::PropertyId("checkbox.text")},
    {"left_text", zve::CHECK_BOX_LEFT_TEXT},
    {"third_state", zve::CHECK_BOX_THREE_STATES},
    {"scale", zve::CHECK_BOX_SCALED},
    {"three_d", zve::CHECK_BOX_SUNKEN},
    {"on_value", zve::PropertyId("checkbox.on")},
    {"off_value", zve::PropertyId("checkbox.off")},
    {"other_value", zve::PropertyId("checkbox.other")},
};
const Cells kRadioButtons = {
    {"eacross", &PZV_EDITSTYLE::limit},
    {"eleft_text", zve::RADIO_LEFT_TEXT},
    {"escale", zve::RADIO_SCALED},
    {"ethree_d", zve::RADIO_SUNKEN},
};
const Cells kMask = {
    {"etype", MaskType{}},
    {"eaccelerator", &PZV_EDITSTYLE::accelerator},
    {"efocusrectangle", &PZV_EDITSTYLE::focusRectangle},
    {"eautoskip", zve::MASK_AUTO_SKIP},
    {"espin", zve::MASK_SPINS},
    {"espinincrement", &PZV_EDITSTYLE::limit},
    {"ecodetable", zve::MASK_CODE_TABLE},
    {"ereadonly", zve::MASK_READ_ONLY},
    {"espinmin", &PZV_SPINRANGE::lowest},
    {"espinmax", &PZV_SPINRANGE::highest},
    {"erequired", zve::MASK_REQUIRED},
    {"euseformat", zve::MASK_USES_FORMAT},
};

struct Style {
    std::uint32_t bit;
    KX_STYLECODE code;
    std::string_view pane;
    const Cells& cells;
};
const Style kStyles[] = {
    {kEditStyle, KXSC_EDIT, "es_edit", kEdit},
    {kDropDownListStyle, KXSC_DROPDOWNLIST, "es_listbox", kList},
    {kDropDownChildStyle, KXSC_DROPDOWNCHILD, "es_ddzv", kChild},
    {kCheckBoxStyle, KXSC_CHECKBOX, "es_checkbox", kCheckBox},
    {kRadioButtonsStyle, KXSC_RADIOBUTTONS, "es_radio", kRadioButtons},
    {kEditMaskStyle, KXSC_EDITMASK, "es_emoptions", kMask},
};
const Style& StyleOf(const PZV_EDITSTYLE& style) {
    const auto found = std::ranges::find_if(kStyles, [&](const Style& row) { return row.bit & style.style; });
    return found == std::end(kStyles) ? kStyles[0] : *found;
}

// What a row of the pane's grid holds, from its first cell to the last.
std::vector<Cell> RowOf(const Style& style) {
    const PZV_COMPILED pane(zveCompile(zvBuiltInObject(style.pane)));
    std::vector<Cell> row;
    for (int place = 1; const zve::Element* column = pane->object.tableColumn(place); ++place)
        row.push_back(style.cells.at(column->value("name")));
    return row;
}

// ---- Both ways ----

// The engine's column types by their places in the mask's list of types.
constexpr std::array kMaskTypes = {1, 2, 4, 5, 3};
std::size_t MaskTypePlace(int type) {
    constexpr int kFirstExactNumber = 10;
    const auto found = std::ranges::find(kMaskTypes, type >= kFirstExactNumber ? 2 : type);
    return found == kMaskTypes.end() ? 0 : static_cast<std::size_t>(found - kMaskTypes.begin());
}

constexpr zve::PropertyId kBoxText("checkbox.text");  // the only text of a check box that is no value

// The texts of a check box lie in its code table.
zve::Element CheckBoxOf(const PZV_EDITSTYLE& style) {
    zve::Element box(zve::Section::COLUMN);
    if (style.style & kCheckBoxStyle) zve::readCodeTable(style.values, box);
    return box;
}

struct Teller {
    const PZV_EDITSTYLE& style;
    const zve::Element& box;

    static std::string flag(bool on) { return on ? "1" : "0"; }
    std::string operator()(std::uint32_t option) const { return flag(style.style & option); }
    std::string operator()(Letters letters) const {
        return style.style & letters.first ? "1" : style.style & letters.second ? "2" : "0";
    }
    std::string operator()(MaskType) const { return std::to_string(MaskTypePlace(style.type)); }
    std::string operator()(Bound bound) const {
        return zve::localText(pzvReadSpinRange(style.spinRange).*bound, static_cast<zve::Type>(style.type));
    }
    std::string operator()(zve::PropertyId attribute) const {
        const std::string text(box.value(attribute));
        return attribute == kBoxText ? text : zve::localText(text, static_cast<zve::Type>(style.type));
    }
    std::string operator()(std::string PZV_EDITSTYLE::*text) const { return style.*text; }
    std::string operator()(int PZV_EDITSTYLE::*number) const { return std::to_string(style.*number); }
    std::string operator()(bool PZV_EDITSTYLE::*is) const { return flag(style.*is); }
};

struct Reader {
    const std::string& text;
    PZV_EDITSTYLE& style;
    zve::Element& box;

    int number() const { return zve::numberIn(text); }
    void operator()(std::uint32_t option) const { style.style |= number() ? option : 0; }
    void operator()(Letters letters) const {
        style.style |= number() == 1 ? letters.first : number() == 2 ? letters.second : 0;
    }
    void operator()(MaskType) const {
        const auto place = static_cast<std::size_t>(number());
        // An exact number stays one.
        if (place < kMaskTypes.size() && place != MaskTypePlace(style.type)) style.type = kMaskTypes[place];
    }
    void operator()(Bound bound) const {
        PZV_SPINRANGE range = pzvReadSpinRange(style.spinRange);
        range.*bound = zve::storedText(text, static_cast<zve::Type>(style.type));
        style.spinRange = pzvSpinRangeText(range);
    }
    void operator()(zve::PropertyId attribute) const {
        const bool isThird = attribute == zve::PropertyId("checkbox.other");
        if (isThird && !(style.style & zve::CHECK_BOX_THREE_STATES)) return;
        const auto type = static_cast<zve::Type>(style.type);
        box.set(attribute, attribute == kBoxText ? text : zve::storedText(text, type));
    }
    void operator()(std::string PZV_EDITSTYLE::*member) const { style.*member = text; }
    void operator()(int PZV_EDITSTYLE::*member) const { style.*member = number(); }
    void operator()(bool PZV_EDITSTYLE::*member) const { style.*member = number() != 0; }
};

}  // namespace

forms::Grid::Cells pzvCellsOf(const PZV_EDITSTYLE& style) {
    const zve::Element box = CheckBoxOf(style);
    forms::Grid::Cells cells;
    for (const Cell& cell : RowOf(StyleOf(style))) cells.push_back(std::visit(Teller{style, box}, cell));
    return cells;
}

void pzvReadCells(const forms::Grid::Cells& cells, PZV_EDITSTYLE& style) {
    const Style& kind = StyleOf(style);
    style.style = kind.bit;
    zve::Element box(zve::Section::COLUMN);
    const std::vector<Cell> row = RowOf(kind);
    for (std::size_t i = 0; i < std::min(cells.size(), row.size()); ++i)
        std::visit(Reader{cells[i], style, box}, row[i]);
    if (kind.bit == kCheckBoxStyle) style.values = zve::checkBoxValues(box);
}

std::vector<PZV_ESDEFROW> pzvDefinitionOf(const PZV_EDITSTYLE& style, bool isNew) {
    const Style& kind = StyleOf(style);
    std::vector<PZV_ESDEFROW> rows;
    const auto add = [&](std::string first, std::string second = {}) {
        const auto place = static_cast<std::uint16_t>(rows.size() + 1);
        rows.push_back({style.name, std::move(first), kind.code, isNew, place == 1 ? style.style : 0, place,
                        std::move(second)});
    };
    const std::string limit = std::to_string(style.limit);
    const std::string focus = style.focusRectangle ? "1" : "0";
    bool hasCodes = true;
    switch (kind.bit) {
        case kCheckBoxStyle: {
            const zve::Element box = CheckBoxOf(style);
            for (const zve::PropertyId text :
                 {zve::PropertyId("checkbox.text"), zve::PropertyId("checkbox.on"),
                  zve::PropertyId("checkbox.off")})
                add(std::string(box.value(text)));
            if (style.style & zve::CHECK_BOX_THREE_STATES) add(std::string(box.value("checkbox.other")));
            return rows;
        }
        case kDropDownChildStyle: {
            const int width = style.percentWidth ? style.percentWidth : 100;
            add(style.childObject, limit);
            add(style.dataColumn, style.accelerator);
            add(style.displayColumn, std::to_string(width) + "," + std::to_string(style.lines));
            return rows;
        }
        case kEditMaskStyle:
            add(style.format, std::to_string(MaskTypePlace(style.type)) + focus + style.accelerator);
            hasCodes = style.style & zve::MASK_SPINS;
            if (hasCodes) add(style.spinRange, limit);
            break;
        case kRadioButtonsStyle:
            add(limit);
            break;
        case kDropDownListStyle:
            add(limit, style.accelerator);
            break;
        default:
            add(limit, style.accelerator);
            add(style.format, focus == "1" ? focus : "");
            hasCodes = style.style & zve::EDIT_CODE_TABLE;
    }
    if (hasCodes)
        for (const PZV_CODEROW& code : pzvReadCodeTable(style.values)) {
            add(code.display);
            add(code.data);
        }
    return rows;
}
