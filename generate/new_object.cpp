#include "generate/new_object.h"

#include <algorithm>
#include <optional>

#include "dialogs/presentation/row_lists.h"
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

// Nothing when the person cancelled.
std::optional<std::string> Grouping(KX_APPRECORD* app, HWND owner, const PZV_WIZARDREQUEST& request) {
    const std::vector<std::string> columns = ColumnsOf(app, request);
    if (columns.empty()) return "";  // the engine says why
    PZV_GROUPREPORT report;
    report.title = TitleOf(app, request);
    if (!pzvGroupReportDialog(owner, columns, report)) return std::nullopt;
    std::string text = " group(";
    for (const std::string& name : report.columns)
        text += ' ' + std::to_string(std::ranges::find(columns, name) - columns.begin() + 1);
    if (report.newPage) text += " newpage";
    if (report.resetsPageCount) text += " resetpagecount";
    return text + ") title(\"" + zveEscapeText(report.title) + "\")";
}

// What the style text alone doesn't know.
std::optional<std::string> Additions(KX_APPRECORD* app, HWND owner, const PZV_WIZARDREQUEST& request) {
    if (request.kind == PZV_NEWSTYLE::GROUP) return Grouping(app, owner, request);
    return pzvPlaceCompositeReports(request.reports);
}

// The source becomes that of the crosstab.
bool DefineCrosstab(KX_APPRECORD* app, HWND owner, PZV_WIZARDREQUEST& request) {
    const PZV_COMPILED base(zveCompile(request.source));
    if (!base) return false;
    base->object.need(zve::Section::OBJECT).set("crosstab.dynamic", "yes");
    const PZV_COMPILED crosstab = pzvDefineCrosstab(
        {.app = app, .owner = owner, .title = LoadString(zvResources(), texts::kTitle), .base = base.get()});
    if (crosstab) request.source = zve::writeObject(crosstab->object);
    return crosstab != nullptr;
}

}  // namespace

bool pzvGenerateNewObject(KX_APPRECORD* app, HWND owner, PZV_WIZARDREQUEST& request) {
    if (!request.dataSource.empty() && !app->transaction) return false;
    const int code = static_cast<int>(request.kind);
    std::string style;
    if (!pzvPreviewStyle(app, app->companionTool ? -code : code, style, owner)) return false;
    const std::optional<std::string> additions = Additions(app, owner, request);
    if (!additions) return false;
    style += *additions;
    std::string error;
    const std::string arguments = zve::argumentList(request.arguments);
    request.source = IsFromDatabase(request)
                         ? pzvSyntaxOfSource(*app->transaction, request.dataSource, arguments, style, error)
                         : pzvSyntaxOfDescribed(request.columns, request.dataSource, arguments, style, error);
    if (!request.source.empty())
        return request.kind != PZV_NEWSTYLE::CROSSTAB || DefineCrosstab(app, owner, request);
    const std::string reasons[] = {error};
    kxsysMessageBoxById(app, owner, LoadString(zvResources(), texts::kTitle), MB_ICONHAND, zvResources(),
                        texts::kCannotCreateObject, reasons);
    return false;
}
