#include "painter/parts/saved.h"

#include "engine/source/written_order.h"
#include "newobject/newobject.h"
#include "painter/object/band_places.h"
#include "painter/object/expressions.h"
#include "painter/parts/columns.h"
#include "painter/parts/design.h"
#include "painter/parts/kinds.h"

namespace {

// Found anew only after a change of what it follows from.
void FindWhatFollows(const PZV_PAINTER& painter, PZV_CONTROL& control) {
    if (control.kind == PZV_KIND::COMPUTE && !control.resultType)
        control.resultType = pzvExpressionType(painter, control.value("expression"));
    if (control.kind == PZV_KIND::REPORT && !control.arguments)
        control.arguments = pzvArgumentsOfEntry(painter, control.value("dataobject"));
}

// A column's control is called like the column; one that can't be stays unnamed.
void NameAfterColumn(PZV_PAINTER& painter, PZV_CONTROL& control) {
    const PZV_TABLECOLUMN* column = pzvTableColumnOf(painter, control);
    if (!column || !pzvBeginsName(column->name)) return;
    if (!pzvIsName(column->name) || !pzvSetControlName(painter, control, column->name))
        pzvMakeUniqueName(painter, control, PZV_NAMEKIND::COLUMN, column->name);
}

// The name that it gets is written down: expressions that use it are to find it in the saved object.
void UseName(PZV_PAINTER& painter, PZV_CONTROL& control, const std::string& wanted) {
    pzvSetControlName(painter, control, wanted);  // an undo step may take a first name back
    if (!control.name.empty()) return;
    if (control.kind == PZV_KIND::COLUMN)
        NameAfterColumn(painter, control);
    else
        pzvMakeUniqueName(painter, control, pzvFindKind(control.kind)->name);
    if (control.name.empty()) return;
    auto named = std::make_shared<ZVE_CONTROL>(*control.source);
    named->set("name", control.name);
    control.source = std::move(named);
}

// Expressions that name a computed field go by the type of its result.
void TellType(PZV_PAINTER& painter, const PZV_CONTROL& control) {
    const auto entry = painter.names.find(control.name);
    if (entry != painter.names.end()) entry->second.extra = static_cast<std::uint16_t>(control.resultType);
}

bool HasBand(const PZV_PAINTER& painter, HSECTION band) {
    constexpr DWORD kNoBand = 0xFFFFFFFF;
    return pzvIsLayer(band) || kxDrawGetSectionColor(painter.surface, band) != kNoBand;
}

// The surface measures in report units from its top.
RECT OnSurface(const PZV_PAINTER& painter, const KXDRAW_PLACE& place) {
    const HWND surface = painter.surface;
    const int top = pzvIsLayer(place.section)
                        ? 0
                        : kxDrawGetLYtoPY(surface, kxDrawGetSectionStart(surface, place.section));
    return {kxDrawGetPXtoLX(surface, place.rect.left), kxDrawGetPYtoLY(surface, top + place.rect.top),
            kxDrawGetPXtoLX(surface, place.rect.right), kxDrawGetPYtoLY(surface, top + place.rect.bottom)};
}

bool IsOnSurface(const PZV_PAINTER& painter, const PZV_CONTROL& control) {
    return control.gob && pzvControlOf(painter, control.gob) == &control;
}

// A gob of its own, or what it has filled anew.
void Draw(PZV_PAINTER& painter, PZV_CONTROL& control, const KXDRAW_PLACE& place, HGOB former) {
    const PZV_DRAWING drawing{painter, control, place.section, OnSurface(painter, place)};
    const HGOB made = pzvFindKind(control.kind)->draw(drawing);
    if (IsOnSurface(painter, control))
        kxDrawGobRefill(painter.surface, control.gob, made);
    else
        control.gob = former && kxDrawGobRestoreHandle(painter.surface, made, former) ? former : made;
}

// A new control says what each of its kind says.
PZV_SOURCE SourceOf(const PZV_CONTROL& saved) {
    if (saved.id) return saved.source;
    auto complete = std::make_shared<ZVE_CONTROL>(*saved.source);
    zve::addUsualAttributes(*complete);
    return complete;
}

PZV_CONTROL& RecordOf(PZV_PAINTER& painter, const PZV_CONTROL& saved) {
    if (!saved.id) return pzvNewControl(painter, saved.kind);
    std::unique_ptr<PZV_CONTROL>& record = painter.controls[saved.id];
    if (!record) record = std::make_unique<PZV_CONTROL>();
    record->kind = saved.kind;
    record->id = saved.id;
    return *record;
}

}  // namespace

// ---- Values ----

void PZV_SAVEDCONTROL::set(zve::PropertyId property, std::string value, std::string expression) {
    if (record.source->has(property) && record.value(property) == value &&
        record.expression(property) == expression)
        return;
    auto changed = std::make_shared<ZVE_CONTROL>(*record.source);
    changed->set(property, std::move(value), std::move(expression));
    if (property == zve::PropertyId("graphtype")) zveDressPieLabels(*changed);
    record.source = std::move(changed);
    if (property == zve::PropertyId("expression")) record.resultType = 0;
    if (property == zve::PropertyId("dataobject")) record.arguments.reset();
}

void PZV_SAVEDCONTROL::unset(zve::PropertyId property) {
    auto changed = std::make_shared<ZVE_CONTROL>(*record.source);
    std::erase_if(changed->attributes,
                  [&](const zve::Attribute& attribute) { return attribute.property == property; });
    record.source = std::move(changed);
}

void PZV_SAVEDCONTROL::hold(std::shared_ptr<const std::string> object) {
    auto changed = std::make_shared<ZVE_CONTROL>(*record.source);
    changed->embedded = std::move(object);
    record.source = std::move(changed);
}

void PZV_SAVEDCONTROL::rename(const std::string& name) {
    record.name = name;
    if (name.empty()) return unset("name");
    set("name", name, "");
}

// ---- Between values and the surface ----

PZV_SAVEDCONTROL pzvSaveControl(const PZV_PAINTER& painter, const PZV_CONTROL& control) {
    return {control, kxDrawGetGobPlace(painter.surface, control.gob)};
}

std::optional<PZV_SAVED> pzvSave(const PZV_PAINTER& painter, PZV_TARGET target) {
    const auto* id = std::get_if<PZV_CONTROLID>(&target);
    if (!id) return pzvSaveDesign(painter);
    const auto control = painter.controls.find(*id);
    if (control == painter.controls.end()) return std::nullopt;
    return pzvSaveControl(painter, *control->second);
}

PZV_CONTROL* pzvPlaceControl(PZV_PAINTER& painter, const PZV_SAVEDCONTROL& saved) {
    if (!HasBand(painter, saved.place.section)) return nullptr;
    PZV_CONTROL& control = RecordOf(painter, saved.record);
    const bool looksAsBefore = IsOnSurface(painter, control) && control.source == saved.record.source &&
                               control.name == saved.record.name;
    control.source = SourceOf(saved.record);
    control.resultType = saved.record.resultType;
    control.arguments = saved.record.arguments;
    if (saved.record.gridColumn) control.gridColumn = saved.record.gridColumn;
    FindWhatFollows(painter, control);
    UseName(painter, control, saved.record.name);
    TellType(painter, control);
    if (!looksAsBefore) Draw(painter, control, saved.place, saved.record.gob);
    KXDRAW_PLACE place = saved.place;
    if (!place.order) place.order = kxDrawGetGobPlace(painter.surface, control.gob).order;
    kxDrawSetGobPlace(painter.surface, control.gob, place);
    return &control;
}

bool pzvPlace(PZV_PAINTER& painter, const PZV_SAVED& saved) {
    if (const auto* control = std::get_if<PZV_SAVEDCONTROL>(&saved))
        return pzvPlaceControl(painter, *control);
    pzvPlaceDesign(painter, std::get<PZV_SAVEDDESIGN>(saved));
    return true;
}

void pzvDropControl(PZV_PAINTER& painter, PZV_CONTROLID id) {
    PZV_CONTROL* control = pzvFindControl(painter, id);
    if (!control) return;
    const HGOB gob = control->gob;
    pzvFreeControl(painter, *control);
    kxDrawGobDelete(painter.surface, gob, true);
}

void pzvRedrawControl(PZV_PAINTER& painter, PZV_CONTROL& control) {
    Draw(painter, control, kxDrawGetGobPlace(painter.surface, control.gob), control.gob);
}
