#include "painter/frame/questions.h"

#include "dialogs/datasource/question.h"
#include "dialogs/form/form.h"
#include "painter/load/question.h"
#include "resources/resources.h"
#include "resources/texts.h"
#include "views/preview/run_window.h"

namespace {

using enum questions::Choice;

struct Chosen {
    int choice = kEditor;
};

constexpr DialogControl kChoices[] = {
    dialog::radio(kEditor, "&Editor").at(0, 0),
    dialog::radio(kQuery, "&Query").at(1, 0),
};
constexpr DialogControl kControls[] = {dialog::group("", kChoices).at(0, 0)};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel()};
constexpr DialogTemplate kLayout{"Veridiz Iriviv", kControls, kButtons};
constexpr forms::Radio kChoiceButtons[] = {{kQuery, kQuery}, {kEditor, kEditor}};
constexpr forms::Field<Chosen> kFields[] = {{forms::Radios{kChoiceButtons}, &Chosen::choice}};

void QueryAdHoc(KX_APPRECORD* app) {
    PZVT_RUNREQUEST request;
    request.title = "Veridiz Iriviv Ad Hoc Query";
    request.flags = PZVT_ADHOC | PZVT_RETRIEVES;
    request.askSelect = [app](HWND owner, PZV_SQLSELECT& select) {
        return pzvMayAskQuestions(app, owner) && pzvAskQuestion(app, owner, select);
    };
    pzvPreview(app->frameWindow, app, std::move(request));
}

void EditDictionary(KX_APPRECORD* app) {
    const std::string caption = LoadString(zvResources(), texts::kQuestions);
    const host::Connected connected(app->frameWindow, caption);
    if (app->transaction && pzvMayAskQuestions(app, app->frameWindow))
        EwizEditDictionary(app, app->frameWindow);
}

void Run(KX_APPRECORD* app) {
    Chosen chosen;
    if (!forms::EditInDialog(kLayout, {.fields = kFields}, app->frameWindow, chosen)) return;
    if (chosen.choice == kEditor)
        EditDictionary(app);
    else
        QueryAdHoc(app);
}

}  // namespace

void PZV_OfferQuestions(KX_APPRECORD* app) {
    if (EwizIsNamed(app)) kxsysAddFrameCommand(app, "Ver&idiz Iriviv...", [app] { Run(app); });
}
