#include <algorithm>

#include "dialogs/form/form.h"
#include "dialogs/form/lists.h"
#include "dialogs/template/template_dialogs.h"
#include "resources/texts.h"

namespace {

using enum control_reference::Id;

struct Chosen {
    int row = -1;
};

constexpr DialogControl kContent[] = {
    dialog::label("Select:").at(0, 0),
    dialog::control(WC_LISTVIEW, kControls, "Controls",
                    WS_TABSTOP | WS_BORDER | LVS_REPORT | LVS_SINGLESEL | LVS_SHOWSELALWAYS | LVS_NOLABELWRAP)
        .at(1, 0)
        .size(58, 12),
};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel(), dialog::button(kHelp, "&Help")};
constexpr DialogTemplate kLayout{"Zevoform Control Reference", kContent, kButtons};

constexpr forms::Field<Chosen> kFields[] = {{forms::Row{kControls}, &Chosen::row}};

}  // namespace

bool pzvXmlControlRefDialog(HWND owner, const std::vector<PZV_XMLCONTROL>& controls,
                            const std::string& current, const PZV_TAKE<std::string>& take) {
    std::vector<unsigned> icons;
    for (const PZV_XMLCONTROL& control : controls) icons.push_back(control.picture);
    const auto pictures = forms::MakePictures(icons);
    const auto open = [&](const forms::Place& place, Chosen&) {
        const HWND list = GetDlgItem(place.dialog, kControls);
        forms::AddColumn(list, 0, 160, LoadString(zvResources(), texts::kControlNameHeading));
        forms::AddColumn(list, 1, 180, LoadString(zvResources(), texts::kTagHeading));
        SendMessage(list, LVM_SETIMAGELIST, LVSIL_SMALL, reinterpret_cast<LPARAM>(pictures.get()));
        for (int row = 0; const PZV_XMLCONTROL& control : controls) {
            forms::AddRow(list, row, {control.name, control.tag}, row);
            ++row;
        }
    };
    const auto used = [](HWND dialog, const Chosen&, int control, unsigned notification) {
        if (control == kControls && notification == NM_DBLCLK) PostMessage(dialog, WM_COMMAND, IDOK, 0);
        return false;
    };
    bool isTaken = false;
    const auto refuse = [&](HWND dialog, const Chosen& entered) {
        if (entered.row < 0) return 0;
        isTaken = take(dialog, controls[static_cast<std::size_t>(entered.row)].name);
        return isTaken ? 0 : int{kControls};
    };
    const auto known = std::ranges::find(controls, current, &PZV_XMLCONTROL::name);
    Chosen chosen{known == controls.end() ? -1 : static_cast<int>(known - controls.begin())};
    const forms::Form<Chosen> form{
        .fields = kFields, .help = {kHelp, 635}, .open = open, .refuse = refuse, .used = used};
    return forms::EditInDialog(kLayout, form, owner, chosen) && isTaken;
}
