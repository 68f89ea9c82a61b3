#include "painter/editing/clipboard.h"

#include <algorithm>
#include <cstring>
#include <unordered_map>
#include <utility>

#include "engine/access/rewrite.h"
#include "painter/editing/clipboard_text.h"
#include "painter/editing/edit.h"
#include "painter/editing/erase.h"
#include "painter/editing/nested_reports.h"
#include "painter/editing/new_control.h"
#include "painter/editing/table_columns.h"
#include "painter/editing/units.h"
#include "painter/object/band_places.h"
#include "painter/object/expressions.h"
#include "painter/object/messages.h"
#include "painter/object/shown_objects.h"
#include "painter/parts/columns.h"
#include "painter/parts/design.h"
#include "painter/selection/selection.h"
#include "resources/resources.h"
#include "resources/texts.h"
#include "win32/system.h"

namespace {

struct Copied : PZV_COPIEDCONTROL {
    int bandTop = 0;       // on the surface that it comes from
    bool isOthers = true;  // it comes from another object
};
// All that a design says at one time.
struct Said {
    PZV_DESIGNSOURCE design{};
    std::unordered_map<PZV_CONTROLID, PZV_SOURCE> controls{};
};
struct Store {
    const PZV_PAINTER* owner = nullptr;
    bool isOfFormer = false;  // it shows another object by now
    std::vector<Copied> controls;
    PZV_DESIGNSOURCE design;                    // whose columns they show
    int units = 0;                              // in which they say their measures
    std::shared_ptr<const ZVE_OBJECT> whole{};  // they alone, in their design
    Said beforeCut{}, afterCut{};               // by the others; nothing when they were only copied
};
Store store;

bool IsCopiedFrom(const PZV_PAINTER& painter) {
    return store.owner == &painter && !store.isOfFormer;
}

unsigned ControlFormat() {
    static const unsigned format = RegisterClipboardFormat("PZVCLIP90");
    return format;
}

unsigned TextFormat() {
    static const unsigned format = RegisterClipboardFormat("PZVCLIP90 source");
    return format;
}

class OpenedClipboard {
  public:
    explicit OpenedClipboard(HWND owner) : opened_(OpenClipboard(owner)) {}
    ~OpenedClipboard() {
        if (opened_) CloseClipboard();
    }
    OpenedClipboard(const OpenedClipboard&) = delete;
    OpenedClipboard& operator=(const OpenedClipboard&) = delete;
    explicit operator bool() const { return opened_; }

  private:
    bool opened_;
};

// The program whose controls the clipboard stands for.
std::optional<DWORD> CopyingProcess(const PZV_PAINTER& painter) {
    const OpenedClipboard clipboard(painter.designWindow);
    const std::optional<std::string> data = clipboard ? GetClipboardData(ControlFormat()) : std::nullopt;
    DWORD process = 0;
    if (!data || data->size() != sizeof process) return std::nullopt;
    std::memcpy(&process, data->data(), sizeof process);
    return process;
}

std::vector<Copied> CopiedHere(const PZV_PAINTER& painter) {
    std::vector<Copied> copied = store.controls;
    for (Copied& one : copied) {
        auto source = std::make_shared<ZVE_CONTROL>(*one.control.record.source);
        pzvConvertMeasures(painter, *source, store.units, painter.object->units);
        one.control.record.source = std::move(source);
        one.control.record.gridColumn = nullptr;
        pzvFindColumnHere(painter, store.design->object, one);
        one.isOthers = !IsCopiedFrom(painter);
    }
    return copied;
}

std::optional<std::vector<Copied>> CopiedElsewhere(const PZV_PAINTER& painter) {
    std::optional<std::string> text;
    if (const OpenedClipboard clipboard(painter.designWindow); clipboard)
        text = GetClipboardData(TextFormat());
    auto controls = text ? pzvControlsFromText(painter, *text) : std::nullopt;
    if (!controls) return std::nullopt;
    std::vector<Copied> copied;
    for (PZV_COPIEDCONTROL& control : *controls) copied.push_back({std::move(control)});
    return copied;
}

int TopOf(std::span<const KXDRAW_BANDPLACE> bands, HSECTION section) {
    const auto band = std::ranges::find(bands, section, &KXDRAW_BANDPLACE::section);
    return band == bands.end() ? 0 : band->top;
}

// In another painter it goes into the band that lies where its own one lay. Beside a graph that is the whole
// object no band has any room.
KXDRAW_PLACE PlaceHere(const PZV_PAINTER& painter, std::span<const KXDRAW_BANDPLACE> bands,
                       const Copied& copied) {
    KXDRAW_PLACE place = copied.control.place;
    if (painter.style() == PZV_STYLE::GRAPH && !pzvIsLayer(place.section)) {
        OffsetRect(&place.rect, 0, copied.bandTop);
        place.section = SECTION_FOREGROUND;
        return place;
    }
    const bool isKnown = pzvIsLayer(place.section) ||
                         std::ranges::find(bands, place.section, &KXDRAW_BANDPLACE::section) != bands.end();
    if (isKnown || bands.empty()) return place;
    OffsetRect(&place.rect, 0, copied.bandTop);
    const KXDRAW_BANDPLACE& band = pzvBandAtPixel(bands, std::min(place.rect.top, place.rect.bottom));
    OffsetRect(&place.rect, 0, -band.top);
    place.section = band.section;
    return place;
}

// Those that came into a band from another one stand above its bar, as far as it has room for all of them,
// and as they stood to each other.
void StandAboveBar(const KXDRAW_BANDPLACE& band, const std::vector<KXDRAW_PLACE*>& moved) {
    int top = band.end - band.top, bottom = 0;
    for (const KXDRAW_PLACE* place : moved) {
        if (place->section != band.section) continue;
        top = std::min<int>({top, place->rect.top, place->rect.bottom});
        bottom = std::max<int>({bottom, place->rect.top, place->rect.bottom});
    }
    const int below = std::clamp(bottom - (band.end - band.top), 0, std::max(top, 0));
    for (KXDRAW_PLACE* place : moved)
        if (place->section == band.section) OffsetRect(&place->rect, 0, -below);
}

void PlaceAllHere(const PZV_PAINTER& painter, std::vector<Copied>& controls) {
    const std::vector<KXDRAW_BANDPLACE> bands = kxDrawGetSectionPlaces(painter.surface);
    std::vector<KXDRAW_PLACE*> moved;
    for (Copied& one : controls) {
        KXDRAW_PLACE& place = one.control.place;
        const HSECTION former = std::exchange(place, PlaceHere(painter, bands, one)).section;
        if (place.section != former) moved.push_back(&place);
    }
    for (const KXDRAW_BANDPLACE& band : bands) StandAboveBar(band, moved);
}

// One that isn't there may still come.
bool MayShow(const PZV_PAINTER& painter, const std::string& report) {
    const PZV_COMPILED object(zveCreateFromLibrary(pzvLibrariesFor(painter), report));
    return !object || pzvNestedReportFault(painter, report).empty();
}

bool IsValidHere(const PZV_PAINTER& painter, const Copied& copied, PZV_EXPRREQUEST& request) {
    const PZV_CONTROL& control = copied.control.record;
    if (copied.isWhole && painter.object->graphOnly) return false;  // one would lie over the other
    if (control.kind == PZV_KIND::TABLEBLOB)
        return copied.column || painter.object->source->object.tableColumn(control.number("id"));
    if (control.kind == PZV_KIND::COLUMN) return pzvTableColumnOf(painter, control) != nullptr;
    if (control.kind == PZV_KIND::REPORT && copied.isOthers)
        return MayShow(painter, std::string(control.value("dataobject")));
    request.text = control.value("expression");
    return control.kind != PZV_KIND::COMPUTE || zveParseExpression(request) != 0;
}

// Computed fields may name each other.
void KeepValid(const PZV_PAINTER& painter, std::vector<Copied>& controls) {
    PZV_EXPRREQUEST request = pzvNewExpressionRequest(painter);
    std::size_t before = 0;
    do {
        PZV_NAMETABLE names = painter.names;
        for (const Copied& copied : controls)
            if (const PZV_CONTROL& control = copied.control.record; control.kind == PZV_KIND::COMPUTE)
                names.insert_or_assign(control.name,
                                       PZV_NAMEENTRY{control.name, kComputedNameClass,
                                                     static_cast<std::uint16_t>(control.resultType)});
        request.names = &names;
        before = controls.size();
        std::erase_if(controls, [&](const Copied& copied) { return !IsValidHere(painter, copied, request); });
    } while (controls.size() < before);
}

// Where they got other names, they still mean each other.
void FollowNames(PZV_PAINTER& painter, const std::vector<PZV_CONTROL*>& pasted,
                 const zve::ColumnChanges& changes) {
    const auto follow = [&](const std::string& expression, const zve::Use&) {
        return zve::followColumns(expression, changes);
    };
    pzvEditControls(painter, PZVSTEP_ADD, pasted, [&](PZV_SAVEDCONTROL& control) {
        zve::Element source = *control.record.source;
        if (zve::rewriteExpressions(source, follow))
            control.record.source = std::make_shared<const zve::Element>(std::move(source));
    });
    std::vector<PZV_CONTROL*> fields = pasted;
    std::erase_if(fields, [](const PZV_CONTROL* control) { return control->kind != PZV_KIND::COMPUTE; });
    pzvSettleTypes(painter, fields);
}

// ---- What lost its meaning by a cut, and has it again ----

Said SaidBy(const PZV_PAINTER& painter) {
    Said said{painter.object->source, {}};
    for (const auto& [id, control] : painter.controls)
        if (control->source) said.controls.emplace(id, control->source);
    return said;
}

// What was changed since then stays.
bool BringBack(zve::Element& now, const zve::Element& before, const zve::Element& left) {
    bool found = false;
    for (std::size_t i = 0; i < std::min(before.attributes.size(), left.attributes.size()); ++i) {
        const zve::Attribute &was = before.attributes[i], &is = left.attributes[i];
        zve::Attribute* attribute = was.property.known() ? now.attribute(was.property) : nullptr;
        const auto saysSame = [](const zve::Attribute& one, const zve::Attribute& other) {
            return one.property == other.property && one.index == other.index && one.value == other.value &&
                   one.expression == other.expression;
        };
        if (!attribute || saysSame(was, is) || !saysSame(*attribute, is)) continue;
        *attribute = was;
        found = true;
    }
    if (now.children.size() != left.children.size() || before.children.size() != left.children.size())
        return found;
    for (std::size_t i = 0; i < now.children.size(); ++i)
        found = BringBack(now.children[i], before.children[i], left.children[i]) || found;
    return found;
}

void BringBackDesign(PZV_PAINTER& painter) {
    const std::vector<zve::Element>& before = store.beforeCut.design->object.elements;
    const std::vector<zve::Element>& left = store.afterCut.design->object.elements;
    std::vector<zve::Element> now = painter.object->source->object.elements;
    if (before.size() != left.size() || now.size() != left.size()) return;
    bool found = false;
    for (std::size_t i = 0; i < now.size(); ++i)
        if (now[i].section == left[i].section) found = BringBack(now[i], before[i], left[i]) || found;
    if (found)
        pzvEditDesign(painter, PZVSTEP_ADD, [&](zve::Object& object) { object.elements = std::move(now); });
}

void BringBackOthers(PZV_PAINTER& painter) {
    if (!IsCopiedFrom(painter) || !store.afterCut.design) return;
    for (const auto& [id, left] : store.afterCut.controls) {
        const PZV_SOURCE& before = store.beforeCut.controls.at(id);
        PZV_CONTROL* control = before == left ? nullptr : pzvFindControl(painter, id);
        if (!control) continue;
        zve::Element now = *control->source;
        if (!BringBack(now, *before, *left)) continue;
        pzvEditControls(painter, PZVSTEP_ADD, {control}, [&](PZV_SAVEDCONTROL& saved) {
            saved.record.source = std::make_shared<const zve::Element>(std::move(now));
            saved.record.resultType = 0;
        });
    }
    BringBackDesign(painter);
}

// ---- Into a grid ----

// What stood above or below a column stands there again, though the first column leaves no room for what
// began before it.
void FollowColumn(const std::vector<PZV_SAVEDCONTROL*>& columns, const std::vector<RECT>& copied,
                  RECT& rect) {
    const auto own = std::ranges::find_if(
        copied, [&](const RECT& column) { return rect.left < column.right && rect.right > column.left; });
    if (own == copied.end()) return;
    const int shift = columns[std::size_t(own - copied.begin())]->place.rect.left - own->left;
    OffsetRect(&rect, std::max<int>(shift, -std::min(rect.left, rect.right)), 0);
}

// What makes a column of its own pushes along what stands there already. So that nothing is pushed which is
// pasted with it, such columns come first, from the left. Those of the table stand elsewhere where their like
// stands.
void PlaceInColumns(const PZV_PAINTER& painter, std::vector<Copied>& controls) {
    std::vector<PZV_SAVEDCONTROL*> columns, others;
    for (Copied& one : controls)
        (pzvMakesGridColumn(painter, one.control) ? columns : others).push_back(&one.control);
    std::ranges::stable_sort(columns, {}, [](const PZV_SAVEDCONTROL* one) { return one->place.rect.left; });
    std::vector<RECT> copied;
    for (PZV_SAVEDCONTROL* column : columns) {
        copied.push_back(column->place.rect);
        pzvMakeGridColumn(painter, *column);
    }
    for (PZV_SAVEDCONTROL* column : columns) pzvStandInGridColumn(painter, *column);
    std::ranges::stable_partition(
        others, [](const PZV_SAVEDCONTROL* one) { return one->record.kind == PZV_KIND::COLUMN; });
    for (PZV_SAVEDCONTROL* other : others) {
        const RECT before = other->place.rect;
        FollowColumn(columns, copied, other->place.rect);
        if (other->record.kind != PZV_KIND::COLUMN) continue;
        pzvStandInGridColumn(painter, *other);
        columns.push_back(other);
        copied.push_back(before);
    }
}

void Paste(PZV_PAINTER& painter, std::vector<Copied> controls) {
    const std::size_t copied = controls.size();
    KeepValid(painter, controls);
    std::vector<PZV_CONTROL*> pasted;
    pzvEdit(painter, PZVSTEP_ADD, pzvAllTargets(painter), [&] {
        pzvClearSelection(painter);
        PlaceAllHere(painter, controls);
        if (pzvHasGrid(painter)) PlaceInColumns(painter, controls);
        zve::ColumnChanges renamed;
        for (const Copied& one : controls) {
            PZV_CONTROL* added = pzvAddControl(painter, one.control);
            if (!added) continue;
            pasted.push_back(added);
            // Its band may be lower than the one that it comes from, or closed. Paper says how high labels
            // are.
            if (one.isOthers && painter.style() != PZV_STYLE::LABEL)
                pzvMakeRoom(painter, kxDrawGetGobPlace(painter.surface, added->gob));
            if (one.column) pzvBringTableColumn(painter, *added, *one.column);
            const std::string& name = one.control.record.name;
            if (added->kind == PZV_KIND::COMPUTE && added->name != name)
                renamed.names.emplace(name, added->name);
        }
        FollowNames(painter, pasted, renamed);
        if (renamed.names.empty()) BringBackOthers(painter);
    });
    std::vector<HGOB> gobs;
    for (const PZV_CONTROL* control : pasted) gobs.push_back(control->gob);
    if (!gobs.empty()) pzvSelectGobs(painter, gobs);
    if (gobs.size() < copied)
        pzvMessageFromId(painter, nullptr, MB_ICONEXCLAMATION, texts::kClipboardNotValid);
}

// Reports and lists go by their names, under which this object's library may have others.
void TellOtherReports(const PZV_PAINTER& painter) {
    const std::vector<PZV_CONTROL*> pasted = pzvSelectedControls(painter);
    const PZV_COMPILED shown = pzvWrittenObject(painter, {pasted.begin(), pasted.end()});
    pzvTellOtherObjects(painter.documentWindow, painter.title, *shown, store.whole->libraries);
}

}  // namespace

bool pzvCanPasteControls() {
    return IsClipboardFormatAvailable(ControlFormat());
}

bool pzvCopyControls(const PZV_PAINTER& painter) {
    std::vector<PZV_CONTROL*> selected = pzvSelectedControls(painter);
    if (selected.empty()) return false;
    // Pasted one after the other, each comes to lie before those that it lay before.
    std::ranges::sort(selected, {}, [&painter](const PZV_CONTROL* control) {
        return kxDrawGetGobPlace(painter.surface, control->gob).order;
    });
    const std::vector<KXDRAW_BANDPLACE> bands = kxDrawGetSectionPlaces(painter.surface);
    store = {
        .owner = &painter, .controls = {}, .design = painter.object->source, .units = painter.object->units};
    store.whole = pzvWrittenObject(painter, {selected.begin(), selected.end()});
    std::vector<PZV_COPIEDCONTROL> controls;
    for (const PZV_CONTROL* control : selected) {
        const bool isWhole = pzvIsWholeObject(painter, control->gob);
        controls.push_back({pzvSaveControl(painter, *control), std::nullopt, isWhole});
        // It is shown as large as the window.
        if (isWhole) controls.back().control.place.rect = pzvSaidPlace(painter, *control->source).rect;
        store.controls.push_back({controls.back(), TopOf(bands, controls.back().control.place.section)});
    }
    const DWORD process = GetCurrentProcessId();
    if (const OpenedClipboard clipboard(painter.designWindow); clipboard) {
        SetClipboardData(ControlFormat(), {reinterpret_cast<const char*>(&process), sizeof process});
        SetClipboardData(TextFormat(), pzvControlsToText(painter, controls));
    }
    return true;
}

void pzvCutControls(PZV_PAINTER& painter) {
    if (!pzvCopyControls(painter)) return;
    Said before = SaidBy(painter);
    pzvDeleteSelected(painter);
    if (store.owner != &painter) return;
    store.beforeCut = std::move(before);
    store.afterCut = SaidBy(painter);
}

void pzvPasteControls(PZV_PAINTER& painter) {
    const std::optional<DWORD> process = CopyingProcess(painter);
    if (!process || !painter.object) return;
    if (*process == GetCurrentProcessId()) {
        if (store.controls.empty()) return;
        Paste(painter, CopiedHere(painter));
        if (!IsCopiedFrom(painter)) TellOtherReports(painter);
    } else if (const auto controls = CopiedElsewhere(painter)) {
        Paste(painter, *controls);
    } else {
        kxsysMessageById(painter.app, zvResources(), texts::kCannotPasteIntoOtherInstance, KXMSG_ERROR);
    }
}

PZV_COPIEDOBJECT pzvCopiedObject(const PZV_PAINTER& painter) {
    const bool isOurs = CopyingProcess(painter) == GetCurrentProcessId();
    const auto controls = isOurs ? store.controls : CopiedElsewhere(painter).value_or(std::vector<Copied>{});
    const PZV_SOURCE only = controls.size() == 1 ? controls.front().control.record.source : nullptr;
    if (only && only->embedded) return {only->embedded, nullptr};
    return {nullptr, PZV_COMPILED(isOurs ? zveCopyObject(store.whole.get()) : nullptr)};
}

void pzvDetachCopiedControls(const PZV_PAINTER& painter) {
    if (store.owner == &painter) store.isOfFormer = true;
}

void pzvReleaseControlClipboard(const PZV_PAINTER& painter) {
    if (store.owner != &painter) return;
    store = {};
    if (CopyingProcess(painter) != GetCurrentProcessId()) return;
    if (const OpenedClipboard clipboard(painter.designWindow); clipboard) EmptyClipboard();
}
