#include <algorithm>
#include <cstdint>

#include "engine/property/letter_case.h"
#include "painter/load/attributes.h"
#include "painter/load/context.h"
#include "painter/object/names.h"
#include "runtime/runtime.h"

namespace {

// In the order of ZVE_CONTROLKIND.
constexpr Builder kBuilders[] = {
    BuildBitmap,    BuildColumn,         BuildCompute, BuildEllipse,   BuildLine,
    BuildRectangle, BuildRoundRectangle, BuildText,    BuildTableBlob, BuildGraph,
    BuildCrosstab,  BuildReport,         BuildOle,     BuildButton,    BuildGroupBox,
};

PZV_NAMEKIND NameKindOf(PZV_KIND kind) {
    switch (kind) {
        case PZV_KIND::COMPUTE:
            return PZV_NAMEKIND::COMPUTE;
        case PZV_KIND::GRAPH:
            return PZV_NAMEKIND::GRAPH;
        case PZV_KIND::REPORT:
            return PZV_NAMEKIND::REPORT;
        case PZV_KIND::OLE:
            return PZV_NAMEKIND::OLE;
        case PZV_KIND::TABLEBLOB:
            return PZV_NAMEKIND::TABLEBLOB;
        case PZV_KIND::GROUPBOX:
            return PZV_NAMEKIND::GROUPBOX;
        case PZV_KIND::BUTTON:
            return PZV_NAMEKIND::BUTTON;
        case PZV_KIND::BITMAP:
            return PZV_NAMEKIND::PICTURE;
        case PZV_KIND::LINE:
            return PZV_NAMEKIND::LINE;
        case PZV_KIND::ELLIPSE:
            return PZV_NAMEKIND::ELLIPSE;
        case PZV_KIND::RECTANGLE:
            return PZV_NAMEKIND::RECTANGLE;
        case PZV_KIND::ROUNDRECTANGLE:
            return PZV_NAMEKIND::ROUNDRECTANGLE;
        default:
            return PZV_NAMEKIND::TEXT;
    }
}

}  // namespace

void BuildControl(PZV_LOADCONTEXT& context, const ZVE_CONTROL& control) {
    kBuilders[static_cast<int>(zveGetControlKind(control))](context, control);
}

int SumWithin(int a, int b) {
    constexpr std::int64_t kFarthest = 100'000'000;
    return static_cast<int>(std::clamp(std::int64_t{a} + b, -kFarthest, kFarthest));
}

RECT PlaceOnSurface(const PZV_LOADCONTEXT& context, const ZVE_PLACE& place) {
    const int x = SumWithin(place.x.number(), 0);
    const int y = SumWithin(place.y.number(), context.top);
    return {x, y, SumWithin(x, place.width.number()), SumWithin(y, place.height.number())};
}

PZV_CONTROL& MakeRecord(PZV_LOADCONTEXT& context, PZV_KIND kind, const ZVE_COMMONATTRS& attributes) {
    PZV_CONTROL& record = pzvNewControl(context.painter, kind);
    record.visible = NumberOf(attributes.visible, 1);
    record.tag = TextOf(attributes.tag).value;
    record.pointer = TextOf(attributes.pointer);
    record.resizeable = attributes.resizeable;
    record.moveable = attributes.moveable;
    record.slideLeft = attributes.slideLeft;
    record.hideSnaked = attributes.hideSnaked;
    record.slideUp = attributes.slideUpAllAbove        ? PZV_SLIDEUP::ALLABOVE
                     : attributes.slideUpDirectlyAbove ? PZV_SLIDEUP::DIRECTLYABOVE
                                                       : PZV_SLIDEUP::NO;
    return record;
}

void ReadPlaceExpressions(const ZVE_PLACE& place, PZV_CONTROL& record) {
    record.x = place.x.expression;
    record.y = place.y.expression;
    record.width = place.width.expression;
    record.height = place.height.expression;
}

void GiveOwnName(PZV_LOADCONTEXT& context, PZV_CONTROL& record, const ZVE_ATTR& name) {
    const std::string reserved = zve::lowerCase(name.value);
    if (context.reservedNames.erase(reserved)) context.painter.names.erase(reserved);
    pzvSetControlName(context.painter, record, reserved);
}

void GiveName(PZV_LOADCONTEXT& context, PZV_CONTROL& record, const ZVE_ATTR& name) {
    GiveOwnName(context, record, name);
    if (record.name.empty()) pzvMakeUniqueName(context.painter, record, NameKindOf(record.kind));
}

HATTR FontOf(const PZV_LOADCONTEXT& context, const ZVE_FONT& font) {
    return kxDrawFont(context.painter.surface, font.height.number(), font.width.number(),
                      font.weight.number(kNormalWeight), font.italic.number() != 0,
                      font.underline.number() != 0, font.strikethrough.number() != 0, font.charset.number(),
                      font.pitch.number(), font.family.number(), font.face.value, true);
}

HATTR BackgroundOf(const PZV_LOADCONTEXT& context, const ZVE_BACKGROUND& background) {
    return kxDrawBkgrnd(context.painter.surface, background.mode.number(),
                        static_cast<DWORD>(background.color.number(COLORNUMBER_TRANSPARENT)));
}

HATTR PlaceholderFont(const PZV_PAINTER& painter) {
    constexpr int kVariablePitch = 2;
    return kxDrawFont(painter.surface, kxDrawGetPYtoLY(painter.surface, painter.characterHeight), 0,
                      kNormalWeight, false, true, false, 0, kVariablePitch, 0, "MS Sans Serif", true);
}
