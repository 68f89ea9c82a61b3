#include "dialogs/form/form.h"
#include "dialogs/template/template_dialogs.h"
#include "resources/texts.h"

namespace {

enum Id { kText = 110, kHelp };

struct Entered {
    std::string text;
};

constexpr DialogControl kComment[] = {
    dialog::label("! --").at(0, 0),
    dialog::edit(kText).at(0, 1).size(45),
    dialog::label("--").at(0, 2),
};
constexpr DialogControl kControls[] = {
    dialog::label("Comment:").at(0, 0),
    dialog::panel(kComment).at(1, 0),
};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel(), dialog::button(kHelp, "&Help")};
constexpr DialogTemplate kLayout{"Comment", kControls, kButtons};

constexpr forms::Field<Entered> kFields[] = {{forms::Text{kText}, &Entered::text}};

}  // namespace

void pzvTellTemplateError(HWND owner, const std::string& text) {
    MessageBox(owner, text, LoadString(zvResources(), texts::kTemplateTitle), MB_ICONHAND);
}

bool pzvXmlCommentDialog(HWND owner, const std::string& comment, const PZV_TAKE<std::string>& take) {
    const auto refuse = [&](HWND dialog, Entered& entered) {
        const std::string& text = entered.text;
        if (text.empty()) return int{kText};
        const bool endsEarly = text.find("--") != text.npos || text.ends_with('-');
        if (endsEarly) pzvTellTemplateError(dialog, LoadString(zvResources(), texts::kForbiddenInComment));
        return endsEarly || !take(dialog, text) ? int{kText} : 0;
    };
    Entered entered{comment};
    return forms::EditInDialog(kLayout, {.fields = kFields, .help = {kHelp, 637}, .refuse = refuse}, owner,
                               entered);
}
