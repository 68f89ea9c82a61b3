// The dialog that magnifies the layout.
#include <algorithm>
#include <string>

#include "painter/toolbars/toolbars.h"
#include "resources/resources.h"

namespace {

constexpr int kHelp = 110;
constexpr int kCustom = 115;
constexpr int kPercent = 116;
constexpr unsigned kHelpTopic = 99;
constexpr int kLargest = 999;

struct Choice {
    int radio;
    int percent;
};
constexpr Choice kChoices[] = {{111, 200}, {112, 100}, {113, 65}, {114, 30}};

constexpr DialogControl kMagnification[] = {
    dialog::radio(111, "&200%").at(0, 0, 1, 2), dialog::radio(112, "&100%").at(1, 0, 1, 2),
    dialog::radio(113, "&65%").at(2, 0, 1, 2),  dialog::radio(114, "&30%").at(3, 0, 1, 2),
    dialog::radio(kCustom, "&Custom").at(4, 0), dialog::edit(kPercent, ES_NUMBER).at(4, 1).size(5),
};
constexpr DialogControl kControls[] = {
    dialog::group("Magnification", kMagnification).at(0, 0),
    dialog::label("Magnification is view only.").at(1, 0),
};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel(), dialog::button(kHelp, "&Help")};
constexpr DialogTemplate kTemplate{"Zoom", kControls, kButtons};

void CheckMatchingRadio(HWND dialog) {
    const int percent = static_cast<int>(GetDlgItemInt(dialog, kPercent, nullptr, false));
    const auto found = std::ranges::find(kChoices, percent, &Choice::percent);
    CheckRadioButton(dialog, kChoices[0].radio, kCustom,
                     found == std::end(kChoices) ? kCustom : found->radio);
}

// The number is there to be typed over.
void TakePercent(HWND dialog) {
    SetFocus(GetDlgItem(dialog, kPercent));
    SendDlgItemMessage(dialog, kPercent, EM_SETSEL, 0, -1);
}

void Confirm(HWND dialog) {
    const UINT percent = GetDlgItemInt(dialog, kPercent, nullptr, false);
    if (percent == 0)
        MessageBeep(0);
    else
        EndDialog(dialog, static_cast<std::intptr_t>(percent));
}

void RunDialogCommand(HWND dialog, int control, unsigned notification) {
    const auto choice = std::ranges::find(kChoices, control, &Choice::radio);
    if (choice != std::end(kChoices) && notification == BN_CLICKED)
        SetDlgItemInt(dialog, kPercent, static_cast<UINT>(choice->percent), false);
    else if (control == kCustom && notification == BN_CLICKED)
        TakePercent(dialog);
    else if (control == kPercent && notification == EN_CHANGE)
        CheckMatchingRadio(dialog);
    else if (control == IDOK)
        Confirm(dialog);
    else if (control == IDCANCEL)
        EndDialog(dialog, 0);
    else if (control == kHelp)
        kxsysShowHelpTopic(kxsysGetApp(), kHelpTopic);
}

std::intptr_t ZoomDialogProcedure(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_INITDIALOG) {
        SendDlgItemMessage(dialog, kPercent, EM_LIMITTEXT, 3, 0);
        SetDlgItemInt(dialog, kPercent, static_cast<UINT>(lParam), false);
        CheckMatchingRadio(dialog);
        return true;
    }
    if (message != WM_COMMAND) return false;
    RunDialogCommand(dialog, LOWORD(wParam), HIWORD(wParam));
    return true;
}

}  // namespace

int pzvZoomDialog(HWND owner, const PZV_PAINTER& painter) {
    const int shown = std::min(kxDrawZoom(painter.surface, 0), kLargest);
    const auto percent = DialogBoxIndirectParam(zvResources(), kTemplate, owner, ZoomDialogProcedure, shown);
    return kxDrawZoom(painter.surface, std::max(static_cast<int>(percent), 0));
}
