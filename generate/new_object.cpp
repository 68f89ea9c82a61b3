#include "generate/new_object.h"

#include "engine/engine.h"
#include "engine/property/letter_case.h"
#include "engine/source/writer.h"
#include "generate/crosstab.h"
#include "resources/resources.h"

namespace {

constexpr unsigned kReport = 3641;
constexpr unsigned kCannotCreate = 3784;

// "sales_order Report" reads "Sales Order Report".
std::string Titled(std::string text) {
    bool begins = true;
    for (char& c : text) {
        if (c == '_') c = ' ';
        if (begins && c >= 'a' && c <= 'z') c = static_cast<char>(c - 'a' + 'A');
        begins = c == ' ';
    }
    return text;
}

std::string TitleOf(KX_APPRECORD* app, const PZV_WIZARDREQUEST& request) {
    std::string title;
    if (!request.dataSource.empty())
        for (const std::string& table : zveTablesOfSelect(*app->transaction, request.dataSource))
            title += table + ' ';
    return Titled(title + LoadString(zvResources(), kReport));
}

// What the style text alone doesn't know.
std::string Additions(KX_APPRECORD* app, const PZV_WIZARDREQUEST& request) {
    std::string text;
    if (request.kind == PZV_NEWSTYLE::GROUP)
        text += " title(\"" + zveEscapeText(TitleOf(app, request)) + "\")";
    for (const std::string& report : request.reports)
        text += " report(dataobject=\"" + zveEscapeText(report) + "\")";
    return text;
}

// The source becomes that of the crosstab.
bool DefineCrosstab(KX_APPRECORD* app, HWND owner, PZV_WIZARDREQUEST& request) {
    const PZV_COMPILED base(zveCompile(request.source));
    if (!base) return false;
    base->object.need(zve::Section::OBJECT).set("crosstab.dynamic", "yes");
    const PZV_COMPILED crosstab = pzvDefineCrosstab(
        {.app = app, .owner = owner, .title = LoadString(zvResources(), 3603), .base = base.get()});
    if (crosstab) request.source = zve::writeObject(crosstab->object);
    return crosstab != nullptr;
}

}  // namespace

bool pzvGenerateNewObject(KX_APPRECORD* app, HWND owner, PZV_WIZARDREQUEST& request) {
    if (!request.dataSource.empty() && !app->transaction) return false;
    const int code = static_cast<int>(request.kind);
    std::string style;
    if (!pzvPreviewStyle(app, app->companionTool ? -code : code, style, owner)) return false;
    style += Additions(app, request);
    std::string error;
    request.source = request.dataSource.empty()
                         ? zveSyntaxFromDescription(request.columns, {}, {}, style, error)
                         : zveSyntaxFromSQL(*app->transaction, request.dataSource, {}, style, error);
    if (!request.source.empty())
        return request.kind != PZV_NEWSTYLE::CROSSTAB || DefineCrosstab(app, owner, request);
    const std::string arguments[] = {error};
    kxsysMessageBoxById(app, owner, LoadString(zvResources(), 3603), MB_ICONHAND, zvResources(),
                        kCannotCreate, arguments);
    return false;
}
