#include "generate/new_object.h"

#include "dialogs/presentation/group_report.h"
#include "engine/engine.h"
#include "engine/iterator/lists.h"
#include "engine/property/letter_case.h"
#include "engine/source/writer.h"
#include "generate/composite.h"
#include "generate/crosstab.h"
#include "generate/data_source.h"
#include "painter/object/messages.h"
#include "painter/object/names.h"
#include "resources/resources.h"
#include "resources/texts.h"

namespace {

// Else a person described the columns.
bool IsFromDatabase(const PZV_WIZARDREQUEST& request) {
    return !request.dataSource.empty() && request.columns.empty();
}

std::string SelectOf(KX_APPRECORD* app, const PZV_WIZARDREQUEST& request) {
    return pzvSelectOfSource(*app->transaction, request.dataSource, zve::argumentList(request.arguments));
}

std::string TitleOf(KX_APPRECORD* app, const PZV_WIZARDREQUEST& request) {
    std::string title;
    if (IsFromDatabase(request))
        for (const std::string& table : zveTablesOfSelect(*app->transaction, SelectOf(app, request)))
            title += table + ' ';
    return pzvAsTitle(title + LoadString(zvResources(), texts::kReport));
}

std::vector<std::string> ColumnsOf(KX_APPRECORD* app, const PZV_WIZARDREQUEST& request) {
    if (IsFromDatabase(request)) return zveColumnsOfSelect(*app->transaction, SelectOf(app, request));
    std::vector<std::string> names;
    for (const ZVE_NEWCOLUMN& column : request.columns) names.push_back(column.name);
    return names;
}

bool AskGrouping(KX_APPRECORD* app, HWND owner, PZV_WIZARDREQUEST& request) {
    const std::vector<std::string> columns = ColumnsOf(app, request);
    // Without any, the engine says why.
    return columns.empty() || pzvGroupSheet(owner, columns, TitleOf(app, request), request.styleText);
}

bool AskForLook(KX_APPRECORD* app, HWND owner, PZV_WIZARDREQUEST& request) {
    const int code = static_cast<int>(request.kind);
    if (!pzvPreviewStyle(app, app->companionTool ? -code : code, request.styleText, owner)) return false;
    return request.kind != PZV_NEWSTYLE::GROUP || AskGrouping(app, owner, request);
}

std::string CaptionOf(const PZV_WIZARDREQUEST& request) {
    return LoadString(zvResources(), request.isComplete ? texts::kWizardTitle : texts::kTitle);
}

// The source becomes that of the crosstab.
bool DefineCrosstab(KX_APPRECORD* app, HWND owner, PZV_WIZARDREQUEST& request) {
    const PZV_COMPILED base(zveCompile(request.source));
    if (!base) return false;
    const PZV_CROSSTABREQUEST definition{
        .app = app, .owner = owner, .title = CaptionOf(request), .base = base.get()};
    const bool isDynamic = request.crosstabDynamic || !request.isComplete;
    base->object.need(zve::Section::OBJECT).set("crosstab.dynamic", isDynamic ? "yes" : "no");
    const PZV_COMPILED crosstab =
        request.isComplete ? pzvBuildCrosstab(definition, {request.crosstabRows, request.crosstabValues,
                                                           request.crosstabColumns})
                           : pzvDefineCrosstab(definition);
    if (crosstab) request.source = zve::writeObject(crosstab->object);
    return crosstab != nullptr;
}

}  // namespace

std::string pzvSyntaxOfRequest(KX_TRANSACTION* transaction, const PZV_WIZARDREQUEST& request,
                               std::string& error) {
    const std::string style = request.styleText + pzvPlaceCompositeReports(request.reports);
    const std::string arguments = zve::argumentList(request.arguments);
    if (!IsFromDatabase(request))
        return pzvSyntaxOfDescribed(request.columns, request.dataSource, arguments, style, error);
    if (transaction) return pzvSyntaxOfSource(*transaction, request.dataSource, arguments, style, error);
    error = LoadString(zvResources(), texts::kNotConnected);
    return {};
}

bool pzvGenerateNewObject(KX_APPRECORD* app, HWND owner, PZV_WIZARDREQUEST& request) {
    if (!request.isComplete && !AskForLook(app, owner, request)) return false;
    std::string error;
    request.source = pzvSyntaxOfRequest(app->transaction, request, error);
    if (!request.source.empty())
        return request.kind != PZV_NEWSTYLE::CROSSTAB || DefineCrosstab(app, owner, request);
    const std::string reasons[] = {error};
    kxsysMessageBoxById(app, owner, CaptionOf(request), MB_ICONHAND, zvResources(),
                        texts::kCannotCreateObject, reasons);
    return false;
}
