#include "control/control.h"
#include "dialogs/form/form.h"
#include "dialogs/template/template_dialogs.h"
#include "engine/property/letter_case.h"

namespace {

enum Id { kName = 110, kGrid, kHelp };

enum Column { kAttribute = 1, kControl, kText, kCondition };
struct Cell {
    int column;
    std::string PZV_XMLATTRIBUTE::*member;
};
constexpr Cell kCells[] = {{kAttribute, &PZV_XMLATTRIBUTE::name},
                           {kControl, &PZV_XMLATTRIBUTE::control},
                           {kText, &PZV_XMLATTRIBUTE::text},
                           {kCondition, &PZV_XMLATTRIBUTE::condition}};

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

constexpr forms::Field<PZV_XMLELEMENT> kFields[] = {{forms::Text{kName}, &PZV_XMLELEMENT::name}};

std::string TextIn(HWND grid, long row, int column) {
    std::string text;
    zveGetItemString(grid, row, column, &text);
    return text;
}

void Append(HWND grid, const PZV_XMLATTRIBUTE& attribute) {
    const LRESULT row = zveSendMessage(grid, ZVEM_INSERT_ROW, 0, 0);
    for (const auto& [column, member] : kCells)
        zveSetItemString(grid, row, column, (attribute.*member).c_str());
}

void Fill(HWND grid, const PZV_XMLELEMENT& element, const std::vector<std::string>& controls) {
    for (const PZV_XMLATTRIBUTE& attribute : element.attributes) Append(grid, attribute);
    if (element.attributes.empty()) Append(grid, {});
    zveClearValues(grid, kControl);
    int index = 1;
    zveSetValue(grid, kControl, index, "");
    for (const std::string& control : controls) zveSetValue(grid, kControl, ++index, control);
}

std::vector<PZV_XMLATTRIBUTE> ReadRows(HWND grid) {
    std::vector<PZV_XMLATTRIBUTE> attributes;
    const LRESULT count = zveSendMessage(grid, ZVEM_ROW_COUNT, 0, 0);
    for (long row = 1; row <= count; ++row) {
        PZV_XMLATTRIBUTE attribute;
        for (const auto& [column, member] : kCells) attribute.*member = TextIn(grid, row, column);
        if (!attribute.name.empty()) attributes.push_back(std::move(attribute));
    }
    return attributes;
}

void AddRow(HWND grid) {
    Append(grid, {});
    zveSendMessage(grid, ZVEM_GO_TO_ROW, 0, zveSendMessage(grid, ZVEM_ROW_COUNT, 0, 0));
    zveSetCurrentCell(grid, zveSendMessage(grid, ZVEM_CURRENT_ROW, 0, 0), kAttribute);
    SetFocus(grid);
}

void EditCondition(HWND grid, const PZV_ASKCONDITION& askCondition) {
    const std::string clicked = zveGetClickedObject(grid);
    const std::size_t tab = clicked.find('\t');
    if (tab == clicked.npos || !zve::sameName(clicked.substr(0, tab), "b_expr")) return;
    const long row = std::atol(clicked.c_str() + tab + 1);
    zveSendMessage(grid, ZVEM_ACCEPT_EDIT, 0, 0);
    if (const auto condition = askCondition(GetParent(grid), TextIn(grid, row, kCondition)))
        zveSetItemString(grid, row, kCondition, condition->c_str());
}

}  // namespace

bool pzvXmlAttributesDialog(HWND owner, PZV_XMLELEMENT element, const std::vector<std::string>& controls,
                            const PZV_ASKCONDITION& askCondition, const PZV_TAKE<PZV_XMLELEMENT>& take) {
    const auto open = [&](const forms::Place& place, const PZV_XMLELEMENT& entered) {
        Fill(GetDlgItem(place.dialog, kGrid), entered, controls);
    };
    const auto used = [&](HWND dialog, const PZV_XMLELEMENT&, int control, unsigned notification) {
        const HWND grid = GetDlgItem(dialog, kGrid);
        if (control != kGrid) return false;
        if (notification == ZVEN_BUTTON_CLICKED) EditCondition(grid, askCondition);
        if (notification == ZVEN_TAB_OUT || notification == ZVEN_PAST_END) AddRow(grid);
        return false;
    };
    const auto refuse = [&](HWND dialog, PZV_XMLELEMENT& entered) {
        const HWND grid = GetDlgItem(dialog, kGrid);
        if (zveSendMessage(grid, ZVEM_ACCEPT_EDIT, 0, 0) < 0) return int{kGrid};
        entered.attributes = ReadRows(grid);
        return take(dialog, entered) ? 0 : int{kName};
    };
    return forms::EditInDialog(
        kLayout, {.fields = kFields, .help = {kHelp, 634}, .open = open, .refuse = refuse, .used = used},
        owner, element);
}
