#include "dialogs/form/form.h"
#include "dialogs/template/template_dialogs.h"
#include "resources/texts.h"
#include "win32/owned.h"

namespace {

enum Id { kText = 110, kCondition, kHelp };
// Without and with a condition.
constexpr unsigned kPictures[] = {2921, 2922};

constexpr DialogControl kControls[] = {
    dialog::label("! [ CDATA").at(0, 1),
    dialog::label("[").at(1, 0),
    dialog::textBox(kText, 8, ES_WANTRETURN | ES_AUTOHSCROLL).at(1, 1).size(50, 8),
    dialog::label("]  ]").at(1, 2),
    dialog::button(kCondition, "").at(1, 3).keepSize(),
};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel(), dialog::button(kHelp, "&Help")};
constexpr DialogTemplate kLayout{"CDATA Section", kControls, kButtons};

constexpr forms::Field<PZV_XMLCDATA> kFields[] = {{forms::Lines{{kText}}, &PZV_XMLCDATA::text}};

void ShowCondition(HWND dialog, const std::string& condition) {
    const win32::Owned picture(LoadIcon(zvResources(), kPictures[condition.empty() ? 0 : 1]));
    SendDlgItemMessage(dialog, kCondition, BM_SETIMAGE, IMAGE_ICON, reinterpret_cast<LPARAM>(picture.get()));
}

}  // namespace

bool pzvXmlCDataDialog(HWND owner, PZV_XMLCDATA section, const PZV_ASKCONDITION& askCondition,
                       const PZV_TAKE<PZV_XMLCDATA>& take) {
    const auto open = [](const forms::Place& place, const PZV_XMLCDATA& entered) {
        ShowCondition(place.dialog, entered.condition);
    };
    const auto used = [&](HWND dialog, PZV_XMLCDATA& entered, int control, unsigned) {
        if (control != kCondition) return false;
        if (const auto condition = askCondition(dialog, entered.condition)) entered.condition = *condition;
        ShowCondition(dialog, entered.condition);
        return false;
    };
    const auto refuse = [&](HWND dialog, PZV_XMLCDATA& entered) {
        if (entered.text.empty() && entered.condition.empty()) return int{kText};
        const bool endsEarly = entered.text.find("]]>") != entered.text.npos ||
                               entered.condition.find("]]>") != entered.condition.npos;
        if (endsEarly) pzvTellTemplateError(dialog, LoadString(zvResources(), texts::kForbiddenInCdata));
        return endsEarly || !take(dialog, entered) ? int{kText} : 0;
    };
    return forms::EditInDialog(
        kLayout, {.fields = kFields, .help = {kHelp, 636}, .open = open, .refuse = refuse, .used = used},
        owner, section);
}
