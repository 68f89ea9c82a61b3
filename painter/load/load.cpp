// Reads a compiled object into a painter whose surface is empty.
#include <algorithm>

#include "control/kept_reports.h"
#include "engine/property/letter_case.h"
#include "engine/source/written_order.h"
#include "painter/editing/rich_text_design.h"
#include "painter/load/open_object.h"
#include "painter/object/names.h"
#include "painter/parts/design.h"
#include "painter/parts/kinds.h"
#include "painter/parts/saved.h"

namespace {

// A text with a negative size can't be shown. Its source stays with the rest of the design.
bool CanBeShown(const ZVE_CONTROL& control) {
    constexpr zve::Section kTexts[] = {zve::Section::TEXT, zve::Section::COLUMN, zve::Section::COMPUTE,
                                       zve::Section::BUTTON, zve::Section::GROUPBOX};
    const bool isText = std::ranges::find(kTexts, control.section) != std::end(kTexts);
    return !isText || (control.number("width") >= 0 && control.number("height") >= 0);
}

bool IsShown(const ZVE_CONTROL& element, PZV_STYLE style) {
    return style != PZV_STYLE::RICHTEXT && pzvFindKind(element.section) && CanBeShown(element);
}

// Each band is as many pixels high as it would be alone: the parts of pixels that units leave don't add up.
void MakeSections(PZV_PAINTER& painter, const ZVE_OBJECT* object) {
    const HWND surface = painter.surface;
    const int labelHeight = zveGetObjectSettings(object).label.height;
    const int bar = kxDrawGetLYtoPY(surface, kxDrawGetSectionBarHeight(surface));
    int top = 0;
    for (const ZVE_BAND& band : pzvBandsOf(object)) {
        const bool isLabel = painter.style() == PZV_STYLE::LABEL && band.kind == ZVE_BANDKIND::DETAIL;
        const int height = isLabel ? pzvSumWithin(labelHeight, 1) : band.height;
        const int bottom = pzvSumWithin(top, kxDrawGetLYtoPY(surface, height));
        kxDrawSection(surface, nullptr, 1, kxDrawGetPYtoLY(surface, bottom), "", 0, "");
        top = pzvSumWithin(bottom, bar);
    }
}

// A crosstab is defined by both sections, which a file that somebody wrote may lack.
void CompleteCrosstab(zve::Object& object) {
    for (const zve::Section section : {zve::Section::TABLE, zve::Section::CROSSTAB}) {
        if (object.first(section)) continue;
        const auto behind = std::ranges::find_if(
            object.elements, [section](const zve::Element& element) { return element.section > section; });
        zve::addUsualAttributes(*object.elements.emplace(behind, section));
    }
}

std::shared_ptr<ZVE_OBJECT> WithoutControls(const ZVE_OBJECT& object, PZV_STYLE style) {
    auto design = std::make_shared<ZVE_OBJECT>();
    design->object.release = object.object.release;
    design->object.savedRows = object.object.savedRows;
    for (const zve::Element& element : object.object.elements)
        if (!IsShown(element, style)) design->object.elements.push_back(element);
    if (style == PZV_STYLE::CROSSTAB) CompleteCrosstab(design->object);
    return design;
}

// One that was there already is still the same.
PZV_CONTROL& RecordFor(PZV_PAINTER& painter, const zve::Element& element, PZV_FORMERCONTROLS& former) {
    const PZV_KIND kind = pzvFindKind(element.section)->kind;
    const auto known = former.extract(zve::lowerCase(element.value("name")));
    if (known.empty() || known.mapped().kind != kind) return pzvNewControl(painter, kind);
    std::unique_ptr<PZV_CONTROL>& record = painter.controls[known.mapped().id];
    record = std::make_unique<PZV_CONTROL>();
    record->kind = kind;
    record->id = known.mapped().id;
    record->gob = known.mapped().gob;
    return *record;
}

// Controls keep their own names, so those are taken before any control gets a new one. Expressions may use
// the results of computed fields that come later.
std::vector<PZV_SAVEDCONTROL> NameControls(PZV_PAINTER& painter, const ZVE_OBJECT& object,
                                           PZV_FORMERCONTROLS former) {
    std::vector<PZV_SAVEDCONTROL> controls;
    for (const zve::Element& element : object.object.elements) {
        if (!IsShown(element, painter.style())) continue;
        PZV_CONTROL& control = RecordFor(painter, element, former);
        if (control.kind == PZV_KIND::COMPUTE) control.resultType = zveGetResultType(&object, element);
        pzvSetControlName(painter, control, element.value("name"));
        controls.push_back({control, {}});
        controls.back().record.source = std::make_shared<ZVE_CONTROL>(element);
    }
    return controls;
}

// A presentation that is one graph or OLE object shows it alone; without it, the object is a form.
void ShowOnlyObject(PZV_PAINTER& painter) {
    PZV_OBJECTDEF& object = *painter.object;
    // Others were added later.
    const auto firstOf = [&](PZV_KIND kind) {
        HGOB gob = kxDrawGetGobFirst(painter.surface);
        while (gob && pzvKindOf(painter, gob) != kind) gob = kxDrawGetGobNext(painter.surface, gob);
        return gob;
    };
    object.graphOnly = object.style == PZV_STYLE::GRAPH ? firstOf(PZV_KIND::GRAPH) : nullptr;
    object.oleOnly = object.style == PZV_STYLE::OLE ? firstOf(PZV_KIND::OLE) : nullptr;
    kxDrawGraphOnly(painter.surface, object.graphOnly);
    kxDrawOleOnly(painter.surface, object.oleOnly);
    const bool isAlone = object.style == PZV_STYLE::GRAPH || object.style == PZV_STYLE::OLE;
    if (isAlone && !object.graphOnly && !object.oleOnly) object.style = PZV_STYLE::FORM;
}

}  // namespace

void pzvLoadObject(PZV_PAINTER& painter, const ZVE_OBJECT* object, PZV_FORMERCONTROLS former) {
    // A mere text doesn't say.
    if (!object->libraries.empty()) painter.libraries = object->libraries;
    if (!object->folder.empty()) painter.folder = object->folder;
    painter.object = std::make_unique<PZV_OBJECTDEF>();
    PZV_OBJECTDEF& definition = *painter.object;
    definition.style = pzvGetObjectStyle(object);
    const bool hasSurface = definition.style != PZV_STYLE::RICHTEXT;
    if (hasSurface) {
        kxDrawSetUnits(painter.surface, zveGetObjectSettings(object).units);
        MakeSections(painter, object);
    }
    const auto design = WithoutControls(*object, definition.style);
    if (former.empty()) zveNoteWhatReportsAnswer(design->object, object->object);
    pzvSetDesignSource(painter, design);
    if (!hasSurface) {
        definition.richText = std::make_shared<PZV_RICHTEXTDESIGN>(painter);
        return;
    }
    for (PZV_SAVEDCONTROL& control : NameControls(painter, *object, std::move(former))) {
        control.place = pzvSaidPlace(painter, *control.record.source);
        pzvPlaceControl(painter, control);
    }
    ShowOnlyObject(painter);
}
