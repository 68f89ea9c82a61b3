#include "dialogs/presentation/zoom.h"

#include <algorithm>

#include "dialogs/form/form.h"
#include "surface/surface.h"

namespace {

using enum zoom::Id;
constexpr int kLargest = 999;

struct Magnification {
    int choice = 0;  // one of the radio buttons' percentages, or another one
    int percent = 100;
};

constexpr DialogControl kMagnification[] = {
    dialog::radio(k200, "&200%").at(0, 0, 1, 2), dialog::radio(k100, "&100%").at(1, 0, 1, 2),
    dialog::radio(k65, "&65%").at(2, 0, 1, 2),   dialog::radio(k30, "&30%").at(3, 0, 1, 2),
    dialog::radio(kCustom, "&Custom").at(4, 0),  dialog::edit(kPercent, ES_NUMBER).at(4, 1).size(5),
};
constexpr DialogControl kControls[] = {
    dialog::group("Magnification", kMagnification).at(0, 0),
    dialog::label("Magnification is view only.").at(1, 0),
};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel(), dialog::button(kHelp, "&Help")};
constexpr DialogTemplate kLayout{"Zoom", kControls, kButtons};

constexpr forms::Radio kChoices[] = {{k200, 200}, {k100, 100}, {k65, 65}, {k30, 30}, {kCustom, 0}};
constexpr forms::Field<Magnification> kFields[] = {
    {forms::Radios{kChoices}, &Magnification::choice},
    {forms::Number{kPercent, 1, kLargest}, &Magnification::percent},
};

// The radio buttons and the number follow each other.
bool Follow(HWND dialog, Magnification& entered, int control, unsigned notification) {
    if (control == kPercent && notification == EN_CHANGE) {
        // Also while what stands there is no number yet.
        const UINT percent = GetDlgItemInt(dialog, kPercent, nullptr, false);
        forms::Radios{kChoices}.show({dialog}, static_cast<int>(percent));
        return false;
    }
    if (control == kPercent || notification != BN_CLICKED) return false;
    if (control == kCustom) {
        SetFocus(GetDlgItem(dialog, kPercent));
        SendDlgItemMessage(dialog, kPercent, EM_SETSEL, 0, -1);
        return false;
    }
    entered.percent = entered.choice;
    return true;
}

}  // namespace

std::optional<int> pzvAskZoom(HWND owner, int shown, unsigned helpTopic) {
    shown = std::min(shown, kLargest);
    Magnification magnification{shown, shown};
    const bool changes = forms::EditInDialog(
        kLayout, {.fields = kFields, .help = {kHelp, helpTopic}, .used = Follow}, owner, magnification);
    return changes ? std::optional(magnification.percent) : std::nullopt;
}

int pzvZoomDialog(HWND owner, HWND surface) {
    constexpr unsigned kTopic = 99;
    return kxDrawZoom(surface, pzvAskZoom(owner, kxDrawZoom(surface, 0), kTopic).value_or(0));
}
