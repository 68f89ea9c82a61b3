#include "dialogs/form/form.h"
#include "dialogs/form/lists.h"
#include "dialogs/template/template_dialogs.h"
#include "host/commands.h"
#include "resources/menus.h"
#include "resources/texts.h"
#include "win32/owned.h"

namespace {

enum Id { kList = 110, kDetails, kTemplates, kName, kHelp };

struct Chosen {
    int row = -1;
    std::string name;
};

constexpr DialogControl kModes[] = {
    dialog::label("").at(0, 0).size(70),
    dialog::button(kList, "").without(WS_TABSTOP).at(0, 1).keepSize(),
    dialog::button(kDetails, "").without(WS_TABSTOP).at(0, 2).keepSize(),
};
constexpr DialogControl kEntry[] = {
    dialog::label("Template &Name:").at(0, 0),
    dialog::edit(kName).at(0, 1).size(40),
};
constexpr DialogControl kControls[] = {
    dialog::panel(kModes).at(0, 0),
    dialog::control(WC_LISTVIEW, kTemplates, "",
                    WS_TABSTOP | WS_BORDER | LVS_REPORT | LVS_SINGLESEL | LVS_SHOWSELALWAYS | LVS_NOLABELWRAP)
        .at(1, 0)
        .size(75, 8),
    dialog::panel(kEntry).at(2, 0),
};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel(), dialog::button(kHelp, "&Help")};
constexpr DialogTemplate kLayout{"Open Template", kControls, kButtons, DialogButtons::Bottom};

constexpr forms::Field<Chosen> kFields[] = {
    {forms::Row{kTemplates}, &Chosen::row},
    {forms::Text{kName}, &Chosen::name},
};

class OpenDialog {
  public:
    explicit OpenDialog(const PZV_XMLOPENTEMPLATE& asked) : asked_(asked) {}

    void open(HWND dialog, Chosen& entered) {
        const HWND list = GetDlgItem(dialog, kTemplates);
        forms::AddColumn(list, 0, 185, LoadString(zvResources(), texts::kTemplateHeading));
        forms::AddColumn(list, 1, 285, LoadString(zvResources(), texts::kCommentsHeading));
        showPicture(dialog, kList, 2917);
        showPicture(dialog, kDetails, 2923);
        showMode(dialog);
        fill(dialog, entered);
    }

    // True: what is entered was changed.
    bool use(HWND dialog, Chosen& entered, int control, unsigned notification) {
        if (control == kList || control == kDetails) {
            asked_.showsComments = control == kDetails;
            showMode(dialog);
        }
        if (control != kTemplates) return false;
        switch (notification) {
            case LVN_ITEMCHANGED:
                entered.name = nameIn(entered.row);
                return true;
            case NM_DBLCLK:
                PostMessage(dialog, WM_COMMAND, IDOK, 0);
                return false;
            case NM_RCLICK:
                return choosesDelete(dialog) && remove(dialog, entered);
            case LVN_KEYDOWN:
                return GetKeyState(VK_DELETE) < 0 && remove(dialog, entered);
            default:
                return false;
        }
    }

  private:
    std::string nameIn(int row) const {
        return row < 0 ? std::string() : templates_.all()[static_cast<std::size_t>(row)].name;
    }

    void fill(HWND dialog, Chosen& entered) {
        const HWND list = GetDlgItem(dialog, kTemplates);
        SendMessage(list, LVM_DELETEALLITEMS, 0, 0);
        templates_ = asked_.templates();
        entered = {-1, asked_.current()};
        for (int row = 0; const ZVE_XMLTEMPLATE& each : templates_.all()) {
            forms::AddRow(list, row, {each.name, each.comment});
            if (each.name == entered.name) entered.row = row;
            ++row;
        }
    }

    static void showPicture(HWND dialog, int button, unsigned icon) {
        const win32::Owned picture(LoadIcon(zvResources(), icon));
        SendDlgItemMessage(dialog, button, BM_SETIMAGE, IMAGE_ICON, reinterpret_cast<LPARAM>(picture.get()));
    }

    void showMode(HWND dialog) const {
        const HWND list = GetDlgItem(dialog, kTemplates);
        const std::intptr_t style = GetWindowLong(list, GWL_STYLE) & ~std::intptr_t{LVS_TYPEMASK};
        SetWindowLong(list, GWL_STYLE, style | (asked_.showsComments ? LVS_REPORT : LVS_LIST));
        SendDlgItemMessage(dialog, kList, BM_SETSTATE, !asked_.showsComments, 0);
        SendDlgItemMessage(dialog, kDetails, BM_SETSTATE, asked_.showsComments, 0);
    }

    static bool choosesDelete(HWND dialog) {
        POINT point;
        GetCursorPos(&point);
        const win32::Owned menu(LoadMenu(zvResources(), menus::kStoredTemplate));
        const int command =
            TrackPopupMenu(GetSubMenu(menu, 0), TPM_RIGHTBUTTON | TPM_RETURNCMD, point.x, point.y, dialog);
        return command == static_cast<int>(IDM_DELETE_3259);
    }

    bool remove(HWND dialog, Chosen& entered) {
        if (entered.row < 0) return false;
        asked_.remove(dialog, nameIn(entered.row));
        fill(dialog, entered);
        return true;
    }

    const PZV_XMLOPENTEMPLATE& asked_;
    ZVE_XMLTEMPLATES templates_;
};

}  // namespace

bool pzvXmlOpenTemplateDialog(HWND owner, const PZV_XMLOPENTEMPLATE& asked) {
    OpenDialog shown(asked);
    const forms::Form<Chosen> form{
        .fields = kFields,
        .help = {kHelp, 631},
        .open = [&](const forms::Place& place, Chosen& entered) { shown.open(place.dialog, entered); },
        .refuse =
            [&](HWND dialog, const Chosen& entered) {
                return entered.name.empty() || !asked.open(dialog, entered.name) ? int{kName} : 0;
            },
        .used = [&](HWND dialog, Chosen& entered, int control,
                    unsigned notification) { return shown.use(dialog, entered, control, notification); }};
    Chosen chosen;
    return forms::EditInDialog(kLayout, form, owner, chosen);
}
