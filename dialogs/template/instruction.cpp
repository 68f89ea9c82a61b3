#include "dialogs/form/form.h"
#include "dialogs/template/template_dialogs.h"
#include "resources/texts.h"

namespace {

enum Id { kTarget = 110, kData, kHelp };

constexpr DialogControl kControls[] = {
    dialog::label("&Target:").at(0, 0),
    dialog::label("?").at(0, 1),
    dialog::edit(kTarget).at(0, 2).size(45),
    dialog::label("&Instruction:").at(1, 0),
    dialog::edit(kData).at(1, 2),
    dialog::label("?").at(1, 3),
};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel(), dialog::button(kHelp, "&Help")};
constexpr DialogTemplate kLayout{"Processing Instruction", kControls, kButtons};

constexpr forms::Field<PZV_XMLINSTRUCTION> kFields[] = {
    {forms::Text{kTarget}, &PZV_XMLINSTRUCTION::target},
    {forms::Text{kData}, &PZV_XMLINSTRUCTION::data},
};

}  // namespace

bool pzvXmlInstructionDialog(HWND owner, PZV_XMLINSTRUCTION instruction,
                             const PZV_TAKE<PZV_XMLINSTRUCTION>& take) {
    const auto refuse = [&](HWND dialog, PZV_XMLINSTRUCTION& entered) {
        const bool endsEarly = entered.data.find("?>") != entered.data.npos;
        if (endsEarly)
            pzvTellTemplateError(dialog, LoadString(zvResources(), texts::kForbiddenInInstruction));
        if (endsEarly || entered.data.empty()) return int{kData};
        return entered.target.empty() || !take(dialog, entered) ? int{kTarget} : 0;
    };
    return forms::EditInDialog(kLayout, {.fields = kFields, .help = {kHelp, 638}, .refuse = refuse}, owner,
                               instruction);
}
