// Reads a compiled object into a painter whose surface is empty.
#include "engine/property/letter_case.h"
#include "painter/load/attributes.h"
#include "painter/load/context.h"
#include "painter/load/rebuild.h"
#include "painter/load/settings.h"
#include "painter/object/bands.h"
#include "painter/object/messages.h"
#include "runtime/runtime.h"

namespace {

// Controls keep their own names, so those are taken before any control gets a new one.
void ReserveNames(PZV_LOADCONTEXT& context, const std::vector<ZVE_BAND>& bands) {
    for (const ZVE_BAND& band : bands)
        for (const ZVE_CONTROL* control : band.controls) {
            std::string name = zve::lowerCase(zveGetControlName(*control));
            if (name.empty()) continue;
            context.painter.names.try_emplace(name);
            context.reservedNames.insert(std::move(name));
        }
}

std::string HeaderText(const ZVE_BAND& band) {
    return band.isOneOfSeveral ? pzvFormatFromId(3956, {std::to_string(band.level + 1)})
                               : pzvFormatFromId(3957);
}

std::string BarText(const PZV_OBJECTDEF& object, const ZVE_BAND& band) {
    const std::size_t group = static_cast<std::size_t>(band.level - 1);
    switch (band.kind) {
        case ZVE_BANDKIND::HEADER:
            return HeaderText(band);
        case ZVE_BANDKIND::DETAIL:
            return pzvFormatFromId(3959);
        case ZVE_BANDKIND::SUMMARY:
            return pzvFormatFromId(3960);
        case ZVE_BANDKIND::FOOTER:
            return pzvFormatFromId(3961);
        case ZVE_BANDKIND::GROUP_HEADER:
            return pzvGroupBandText(object.groups.at(group), band.level - 1, true);
        case ZVE_BANDKIND::GROUP_TRAILER:
            return pzvGroupBandText(object.groups.at(group), band.level - 1, false);
        default:
            return {};
    }
}

void KeepSection(PZV_OBJECTDEF& object, const ZVE_BAND& band, const PZV_BAND& made) {
    switch (band.kind) {
        case ZVE_BANDKIND::HEADER:
            object.headers.push_back({made, band.level});
            break;
        case ZVE_BANDKIND::DETAIL:
            object.detail = made;
            object.detailAutosizes = band.autosizesHeight;
            break;
        case ZVE_BANDKIND::SUMMARY:
            object.summary = made;
            break;
        case ZVE_BANDKIND::FOOTER:
            object.footer = made;
            break;
        case ZVE_BANDKIND::GROUP_HEADER:
            object.groups.back().header = made.section;
            break;
        case ZVE_BANDKIND::GROUP_TRAILER:
            object.groups.at(static_cast<std::size_t>(band.level - 1)).trailer = made.section;
            break;
        default:
            break;
    }
}

// The band's section, which begins at the context's top.
PZV_BAND MakeSection(const PZV_LOADCONTEXT& context, const ZVE_BAND& band) {
    PZV_OBJECTDEF& object = *context.painter.object;
    if (band.kind == ZVE_BANDKIND::GROUP_HEADER)
        object.groups.push_back({.by = band.group.by,
                                 .sort = band.group.sort,
                                 .newPage = band.group.newPage,
                                 .resetPageCount = band.group.resetPageCount});
    PZV_BANDATTRS& attributes =
        object.bandAttributes.emplace_back(ExpressionOf(band.color), ExpressionOf(band.pointer));
    const bool isLabel = object.style == PZV_STYLE::LABEL && band.kind == ZVE_BANDKIND::DETAIL;
    const int height = isLabel ? SumWithin(object.label.height, 1) : band.height;
    const int bottom = SumWithin(context.top, height);
    const std::string pointer(band.pointer.value);
    const HSECTION section =
        kxDrawSection(context.painter.surface, &attributes, 1, bottom, BarText(object, band),
                      static_cast<DWORD>(band.color.number(COLORNUMBER_TRANSPARENT)), pointer.c_str());
    return {section, bottom};
}

void LoadBands(PZV_LOADCONTEXT& context) {
    const HWND surface = context.painter.surface;
    const std::vector<ZVE_BAND> bands = zveGetBands(context.object);
    ReserveNames(context, bands);
    const int barHeight = kxDrawGetSectionBarHeight(surface);
    int top = 0;
    for (const ZVE_BAND& band : bands) {
        const bool isLayer = band.kind == ZVE_BANDKIND::BACKGROUND || band.kind == ZVE_BANDKIND::FOREGROUND;
        context.top = isLayer ? 0 : top;
        if (isLayer) {
            context.section = band.kind == ZVE_BANDKIND::BACKGROUND ? SECTION_BACKGROUND : SECTION_FOREGROUND;
        } else {
            const PZV_BAND made = MakeSection(context, band);
            KeepSection(*context.painter.object, band, made);
            context.section = made.section;
            top = SumWithin(made.bottom, barHeight);
        }
        for (const ZVE_CONTROL* control : band.controls) BuildControl(context, *control);
    }
}

void ShowLabelShape(const PZV_PAINTER& painter) {
    const ZVE_LABELSETTINGS& label = painter.object->label;
    if (painter.style() != PZV_STYLE::LABEL) {
        kxDrawLabel(painter.surface, 0, 0, 0, 0, 0);
        return;
    }
    const int mode = label.shape == ZVE_LABELSHAPE::OVAL        ? 1
                     : label.shape == ZVE_LABELSHAPE::RECTANGLE ? 2
                                                                : 3;
    kxDrawLabel(painter.surface, mode, label.width, label.height, label.ellipseWidth, label.ellipseHeight);
}

// A presentation that is one graph or OLE object shows it alone; without it, the object is a form.
void ShowOnlyObject(const PZV_LOADCONTEXT& context) {
    PZV_OBJECTDEF& object = *context.painter.object;
    const HWND surface = context.painter.surface;
    const bool isGraph = object.style == PZV_STYLE::GRAPH;
    const bool isOle = object.style == PZV_STYLE::OLE;
    object.graphOnly = isGraph ? context.lastGraph : nullptr;
    object.oleOnly = isOle ? context.lastOle : nullptr;
    kxDrawGraphOnly(surface, object.graphOnly);
    kxDrawOleOnly(surface, object.oleOnly);
    if ((isGraph && !object.graphOnly) || (isOle && !object.oleOnly)) object.style = PZV_STYLE::FORM;
}

}  // namespace

void pzvLoadObject(PZV_PAINTER& painter, const ZVE_OBJECT* object) {
    painter.object = std::make_unique<PZV_OBJECTDEF>();
    PZV_OBJECTDEF& definition = *painter.object;
    const ZVE_OBJECTSETTINGS settings = zveGetObjectSettings(object);
    ReadObjectSettings(object, settings, definition);
    definition.table = pzvReadTableDefinition(object);
    if (definition.style == PZV_STYLE::RICHTEXT) {
        definition.richText = PZV_RICHTEXT{zveGetRichTextSettings(object)};
        return;
    }
    const HWND surface = painter.surface;
    kxDrawSetUnits(surface, definition.units);
    kxDrawSetBkColor(surface, static_cast<DWORD>(settings.color.number(COLORNUMBER_WINDOW)));
    ShowLabelShape(painter);
    PZV_LOADCONTEXT context{.painter = painter, .object = object};
    LoadBands(context);
    definition.suppressedNames = zveGetSparseNames(object);
    ShowOnlyObject(context);
}
