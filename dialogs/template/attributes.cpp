#include "control/control.h"
#include "dialogs/form/form.h"
#include "dialogs/template/template_dialogs.h"
#include "engine/property/letter_case.h"

namespace {

using enum xml_attributes::Id;

enum Cell { kAttribute, kControl, kText, kCondition, kCells };

constexpr DialogControl kAttributes[] = {
    dialog::control("kxzv90", kGrid, "zvo(xml_attributes)", WS_TABSTOP | WS_BORDER | WS_VSCROLL)
        .at(0, 0)
        .size(100, 11),
};
constexpr DialogControl kControls[] = {
    dialog::label("Element:").at(0, 0),
    dialog::edit(kName).at(1, 0).size(40).keepSize(),
    dialog::group("Attributes", kAttributes).at(2, 0),
};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel(), dialog::button(kHelp, "&Help")};
constexpr DialogTemplate kLayout{"Element Attributes", kControls, kButtons};

struct Entered {
    std::string name;
    forms::Grid::Value attributes;
};
constexpr forms::Field<Entered> kFields[] = {
    {forms::Text{kName}, &Entered::name},
    {forms::Grid{.control = kGrid, .grows = true}, &Entered::attributes}};

Entered EnteredOf(const PZV_XMLELEMENT& element) {
    Entered entered{element.name, {}};
    for (const auto& [name, control, text, condition] : element.attributes)
        entered.attributes.push_back({name, control, text, condition});
    if (entered.attributes.empty()) entered.attributes.emplace_back(kCells);
    return entered;
}

PZV_XMLELEMENT ElementOf(const Entered& entered) {
    PZV_XMLELEMENT element{entered.name, {}};
    for (const forms::Grid::Cells& row : entered.attributes)
        if (!row[kAttribute].empty())
            element.attributes.push_back({row[kAttribute], row[kControl], row[kText], row[kCondition]});
    return element;
}

void OfferControls(HWND grid, const std::vector<std::string>& controls) {
    constexpr int kColumn = kControl + 1;
    zveClearValues(grid, kColumn);
    int index = 1;
    zveSetValue(grid, kColumn, index, "");
    for (const std::string& control : controls) zveSetValue(grid, kColumn, ++index, control);
}

// The row whose button for the condition was pressed.
forms::Grid::Cells* PressedRow(HWND grid, Entered& entered) {
    const std::string clicked = zveGetClickedObject(grid);
    const std::size_t tab = clicked.find('\t');
    if (tab == clicked.npos || !zve::sameName(clicked.substr(0, tab), "b_expr")) return nullptr;
    const auto row = static_cast<std::size_t>(std::atol(clicked.c_str() + tab + 1));
    return row >= 1 && row <= entered.attributes.size() ? &entered.attributes[row - 1] : nullptr;
}

}  // namespace

bool pzvXmlAttributesDialog(HWND owner, PZV_XMLELEMENT element, const std::vector<std::string>& controls,
                            const PZV_ASKCONDITION& askCondition, const PZV_TAKE<PZV_XMLELEMENT>& take) {
    const auto open = [&](const forms::Place& place, const Entered&) {
        OfferControls(GetDlgItem(place.dialog, kGrid), controls);
    };
    const auto used = [&](HWND dialog, Entered& entered, int control, unsigned notification) {
        if (control != kGrid || notification != ZVEN_BUTTON_CLICKED) return false;
        forms::Grid::Cells* row = PressedRow(GetDlgItem(dialog, kGrid), entered);
        const auto condition = row ? askCondition(dialog, (*row)[kCondition]) : std::nullopt;
        if (condition) (*row)[kCondition] = *condition;
        return condition.has_value();
    };
    const auto refuse = [&](HWND dialog, const Entered& entered) {
        return take(dialog, ElementOf(entered)) ? 0 : int{kName};
    };
    Entered entered = EnteredOf(element);
    return forms::EditInDialog(
        kLayout, {.fields = kFields, .help = {kHelp, 634}, .open = open, .refuse = refuse, .used = used},
        owner, entered);
}
