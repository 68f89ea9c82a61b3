// Nested reports, OLE objects and the crosstab's definition.
#include <memory>

#include "painter/editing/nested_reports.h"
#include "painter/load/attributes.h"
#include "painter/load/context.h"
#include "painter/object/modify.h"
#include "surface/objects.h"

namespace {

std::vector<std::string> SplitExpressions(const PZV_PAINTER& painter, std::string_view text) {
    if (text.find_first_not_of(' ') == std::string_view::npos) return {};
    PZV_EXPRREQUEST request = pzvNewExpressionRequest(painter);
    request.text = text;
    return zveParseExpressionList(request).value_or(std::vector<std::string>{});
}

}  // namespace

void BuildReport(PZV_LOADCONTEXT& context, const ZVE_CONTROL& control) {
    const ZVE_REPORTATTRS attributes = zveGetReportAttrs(control);
    PZV_CONTROL& record = MakeRecord(context, PZV_KIND::REPORT, attributes);
    record.autosizesHeight = attributes.autosizesHeight;
    ReadPlaceExpressions(attributes.place, record);
    const std::string name(attributes.dataObject);
    record.part = PZV_REPORTPART{.objectName = name,
                                 .criteria = std::string(attributes.criteria),
                                 .nestedArguments = attributes.nestedArguments,
                                 .arguments = pzvArgumentsOfEntry(name),
                                 .border = ExpressionOf(attributes.border),
                                 .newPage = attributes.newPage,
                                 .trailFooter = attributes.trailFooter};
    GiveName(context, record, attributes.name);
    const HWND surface = context.painter.surface;
    const RECT place = PlaceOnSurface(context, attributes.place);
    record.gob = kxDrawReport(surface, context.section, &record, PlaceholderFont(context.painter), place.left,
                              place.top, place.right, place.bottom, name.c_str());
    kxDrawSetTextAccent(surface, record.gob, attributes.border.number(), 0);
}

void BuildOle(PZV_LOADCONTEXT& context, const ZVE_CONTROL& control) {
    const ZVE_OLEATTRS attributes = zveGetOleAttrs(control);
    PZV_CONTROL& record = MakeRecord(context, PZV_KIND::OLE, attributes);
    record.sizeToDisplay = attributes.sizeToDisplay;
    ReadPlaceExpressions(attributes.place, record);
    record.part = PZV_OLEPART{.groupBy = std::string(attributes.groupBy),
                              .target = std::string(attributes.target),
                              .clientName = std::string(attributes.clientName),
                              .mapRetrieve = std::string(attributes.mapRetrieve),
                              .mapThematicDomain = std::string(attributes.mapThematicDomain),
                              .mapGeographicDomain = std::string(attributes.mapGeographicDomain),
                              .type = attributes.type,
                              .activation = attributes.activation,
                              .displayType = attributes.displayType,
                              .contentsAllowed = attributes.contentsAllowed,
                              .linkUpdateOptions = attributes.linkUpdateOptions,
                              .range = attributes.range,
                              .binaryIndex = attributes.binaryIndex,
                              .border = ExpressionOf(attributes.border)};
    GiveName(context, record, attributes.name);
    const RECT place = PlaceOnSurface(context, attributes.place);
    record.gob = kxDrawOle(context.painter.surface, context.section, &record, place.left, place.top,
                           place.right, place.bottom, attributes.border.number());
    context.lastOle = record.gob;
}

void BuildCrosstab(PZV_LOADCONTEXT& context, const ZVE_CONTROL& control) {
    const ZVE_CROSSTABATTRS attributes = zveGetCrosstabAttrs(context.object, control);
    if (!attributes.crosstabOnly) return;
    const PZV_PAINTER& painter = context.painter;
    painter.object->crosstab = PZV_CROSSTAB{.columns = std::string(attributes.columns),
                                            .rows = std::string(attributes.rows),
                                            .values = std::string(attributes.values),
                                            .columnList = SplitExpressions(painter, attributes.columns),
                                            .rowList = SplitExpressions(painter, attributes.rows),
                                            .valueList = SplitExpressions(painter, attributes.values),
                                            .sourceNames = attributes.sourceNames,
                                            .dynamic = attributes.dynamic};
}
