// The ends of wizards: a painter opens on the object that the person has described.
#include <sstream>

#include "dialogs/datasource/arguments.h"
#include "dialogs/presentation/graph_samples.h"
#include "painter/frame/entry.h"
#include "painter/object/column_list.h"
#include "resources/resources.h"
#include "resources/texts.h"
#include "wizard/choice.h"
#include "wizard/functions.h"

using wizard::TheChoice;

namespace {

enum SourceKind { kFromDatabase, kDescribed };

// Nothing after the person was told why there can't be an object.
std::optional<PZV_WIZARDREQUEST> RequestFor(const std::string& source, const std::string& style, int kind,
                                            int sourceKind, const std::string& procedureCall) {
    PZV_WIZARDREQUEST request{.isComplete = true};
    if (sourceKind != kFromDatabase && sourceKind != kDescribed) return request;
    request.kind = static_cast<PZV_NEWSTYLE>(kind);
    request.styleText = style;
    request.dataSource = sourceKind == kFromDatabase ? source : procedureCall;
    if (sourceKind == kDescribed) {
        request.columns = pzvParseColumnList(source);
        if (request.columns.empty()) {
            const std::string reasons[] = {LoadString(zvResources(), texts::kNoColumns)};
            wizard::Tell(texts::kCannotCreateObject, reasons);
            return std::nullopt;
        }
        if (procedureCall.empty()) return request;
    }
    // The painter that had connected the program may be closed by now.
    if (!wizard::Connect(nullptr)) return std::nullopt;
    // What the person chose before may belong to another source.
    request.arguments =
        pzvArgumentsOf(*kxsysGetApp()->transaction, request.dataSource, TheChoice().arguments);
    // A SELECT that is missing is refused like a wrong one: no object is to come without rows unasked.
    if (request.dataSource.empty()) request.dataSource = ' ';
    return request;
}

// The wizard is over when there is an object; until then the script can try other choices.
void Open(std::optional<PZV_WIZARDREQUEST> request) {
    KX_APPRECORD* app = kxsysGetApp();
    if (!request || !pzvGenerateNewObject(app, wizard::ActiveWindow(), *request)) return;
    request->connected.takeOver(TheChoice().connected);
    OpenPainterForRequest(std::make_shared<const PZV_WIZARDREQUEST>(std::move(*request)), app);
    const HWND selectDocument = std::exchange(TheChoice(), {}).selectDocument;
    if (selectDocument) PostMessage(GetParent(selectDocument), WM_CLOSE, 0, 0);
}

}  // namespace

void kxpzv_zv_painter(const std::string& source, const std::string& style, int kind, int sourceKind,
                      const std::string& procedureCall) {
    Open(RequestFor(source, style, kind, sourceKind, procedureCall));
}

void kxpzv_zv_painter_ole(const std::string& source, const std::string& style, const std::string& target,
                          const std::string& grouping, int kind, int sourceKind,
                          const std::string& procedureCall) {
    auto request = RequestFor(source, style, kind, sourceKind, procedureCall);
    if (!request) return;
    request->oleTarget = target;
    request->oleGrouping = grouping;
    Open(std::move(request));
}

void kxpzv_zv_painter_crosstab(const std::string& source, const std::string& style, const std::string& rows,
                               const std::string& values, const std::string& columns, int kind,
                               int sourceKind, int isDynamic, const std::string& procedureCall) {
    auto request = RequestFor(source, style, kind, sourceKind, procedureCall);
    if (!request) return;
    request->crosstabRows = rows;
    request->crosstabValues = values;
    request->crosstabColumns = columns;
    request->crosstabDynamic = isDynamic != 0;
    Open(std::move(request));
}

void kxpzv_zv_painter_graph(const std::string& source, const std::string& style, const std::string& category,
                            const std::string& values, const std::string& series, const std::string& title,
                            int graphType, int kind, int sourceKind, const std::string& procedureCall) {
    auto request = RequestFor(source, style, kind, sourceKind, procedureCall);
    if (!request) return;
    request->graphCategory = category;
    request->graphValues = values;
    request->graphSeries = series;
    request->graphTitle = title;
    request->graphType = pzvGraphTypeCode(graphType);
    Open(std::move(request));
}

void kxpzv_zv_painter_composite(const std::string& reportList, int reportCount, int) {
    PZV_WIZARDREQUEST request{.kind = PZV_NEWSTYLE::NESTED, .isComplete = true};
    std::istringstream names(reportList);
    for (std::string name; std::ssize(request.reports) < reportCount && std::getline(names, name, ',');)
        request.reports.push_back(name);
    // This style asks for nothing.
    const int code = static_cast<int>(request.kind);
    KX_APPRECORD* app = kxsysGetApp();
    if (pzvPreviewStyle(app, app->companionTool ? -code : code, request.styleText, app->frameWindow))
        Open(std::move(request));
}

KX_CALLVALUE kxpzv_getzvsyntax(const std::string& source, const std::string& style, int sourceKind) {
    if (sourceKind != kFromDatabase && sourceKind != kDescribed) return KX_NULLTEXT();
    std::string error;
    const int anyKind = static_cast<int>(PZV_NEWSTYLE::TABULAR);  // the style text says it
    const auto request = RequestFor(source, style, anyKind, sourceKind, {});
    if (!request) return {};
    const std::string syntax = pzvSyntaxOfRequest(kxsysGetApp()->transaction, *request, error);
    if (!syntax.empty()) return syntax;
    const std::string reasons[] = {error};
    wizard::Tell(texts::kCannotCreateObject, reasons);
    return {};
}
