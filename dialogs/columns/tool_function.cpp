#include "dialogs/columns/tool_function.h"

#include "dialogs/form/form.h"
#include "engine/expression/functions.h"

namespace {

using enum tool_function::Id;

constexpr DialogControl kControls[] = {
    dialog::label("&Select Function:").at(0, 0),
    dialog::listBox(kFunctions, 13).at(1, 0).size(30, 13),
};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel(), dialog::button(kHelp, "&Help")};
constexpr DialogTemplate kLayout{"Function for Toolbar", kControls, kButtons};

struct Chosen {
    std::vector<int> rows{0};
};
constexpr forms::Field<Chosen> kFields[] = {{forms::Selection{kFunctions}, &Chosen::rows}};

void Open(const forms::Place& place, Chosen&) {
    for (const zve::AggregateFunction& function : zve::aggregateFunctions())
        SendDlgItemMessage(place.dialog, kFunctions, LB_ADDSTRING, 0,
                           reinterpret_cast<LPARAM>(std::string(function.name).c_str()));
}

const forms::Form<Chosen> kForm{.fields = kFields, .help = {kHelp, 121}, .open = Open};

}  // namespace

std::optional<std::string> pzvToolFunctionDlg(HWND owner) {
    Chosen chosen;
    if (!forms::EditInDialog(kLayout, kForm, owner, chosen) || chosen.rows.empty()) return std::nullopt;
    return std::string(zve::aggregateFunctions()[chosen.rows.front()].name);
}
