#include "painter/load/ask_new_object.h"

#include "dialogs/datasource/described_columns.h"
#include "dialogs/datasource/library_choice.h"
#include "dialogs/datasource/new_object.h"
#include "dialogs/datasource/quick_select.h"
#include "host/host.h"
#include "painter/object/messages.h"
#include "resources/resources.h"
#include "resources/texts.h"

namespace {

bool Connect(KX_APPRECORD* app, PZV_WIZARDREQUEST& request) {
    const std::string caption = LoadString(zvResources(), texts::kTitle);
    if (!app->transaction && kxdtsConnect(app, caption, app->frameWindow)) request.connectedHere = true;
    return app->transaction != nullptr;
}

bool AskSelect(KX_APPRECORD* app, PZV_DATASOURCE source, PZV_WIZARDREQUEST& request) {
    if (!Connect(app, request)) return false;
    const auto select = source == PZV_DATASOURCE::QUERY
                            ? pzvStoredQueryDialog(app->frameWindow)
                            : pzvQuickSelectDialog(app->frameWindow, *app->transaction);
    request.dataSource = select.value_or("");
    return select.has_value();
}

bool AskContent(KX_APPRECORD* app, const PZV_NEWCHOICE& choice, PZV_WIZARDREQUEST& request) {
    request.kind = static_cast<PZV_NEWSTYLE>(choice.style);
    request.dataSource.clear();
    request.reports.clear();
    if (request.kind == PZV_NEWSTYLE::NESTED) {
        request.columns.clear();
        request.reports = pzvNestedObjectsDialog(app->frameWindow);
        return !request.reports.empty();
    }
    const auto source = static_cast<PZV_DATASOURCE>(choice.source);
    if (source == PZV_DATASOURCE::EXTERNAL)
        return pzvDescribeColumnsDialog(app->frameWindow, request.columns);
    return AskSelect(app, source, request);
}

}  // namespace

// Who cancels a later dialog comes back to the first one.
std::shared_ptr<const PZV_WIZARDREQUEST> pzvAskNewObject(KX_APPRECORD* app) {
    PZV_WIZARDREQUEST request;
    PZV_NEWCHOICE choice;
    while (pzvNewObjectDialog(app->frameWindow, choice))
        if (AskContent(app, choice, request) && pzvGenerateNewObject(app, app->frameWindow, request))
            return std::make_shared<const PZV_WIZARDREQUEST>(std::move(request));
    if (request.connectedHere) kxdtsDisconnect(app);
    return nullptr;
}
