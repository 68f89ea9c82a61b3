#include "painter/editing/clipboard.h"

#include <algorithm>
#include <cstring>
#include <utility>

#include "painter/editing/control_text.h"
#include "painter/editing/edit.h"
#include "painter/editing/new_control.h"
#include "painter/editing/units.h"
#include "painter/object/band_places.h"
#include "painter/object/messages.h"
#include "painter/object/modify.h"
#include "painter/parts/columns.h"
#include "painter/parts/design.h"
#include "painter/selection/selection.h"
#include "resources/resources.h"
#include "resources/texts.h"
#include "win32/system.h"

namespace {

struct Copied {
    PZV_SAVEDCONTROL control;
    int bandTop = 0;  // on the surface that it comes from
};
struct Store {
    const PZV_PAINTER* owner = nullptr;
    std::vector<Copied> controls;
    PZV_DESIGNSOURCE design;                    // whose columns they show
    int units = 0;                              // in which they say their measures
    std::shared_ptr<const ZVE_OBJECT> whole{};  // they alone, in their design
};
Store store;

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
        pzvFindColumnHere(painter, store.design->object, one.control);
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
    for (PZV_SAVEDCONTROL& control : *controls) copied.push_back({std::move(control)});
    return copied;
}

int TopOf(std::span<const KXDRAW_BANDPLACE> bands, HSECTION section) {
    const auto band = std::ranges::find(bands, section, &KXDRAW_BANDPLACE::section);
    return band == bands.end() ? 0 : band->top;
}

// In another painter it goes into the band that lies where its own one lay, and above that one's bar.
KXDRAW_PLACE PlaceHere(std::span<const KXDRAW_BANDPLACE> bands, const Copied& copied) {
    KXDRAW_PLACE place = copied.control.place;
    const bool isKnown = pzvIsLayer(place.section) ||
                         std::ranges::find(bands, place.section, &KXDRAW_BANDPLACE::section) != bands.end();
    if (isKnown || bands.empty()) return place;
    OffsetRect(&place.rect, 0, copied.bandTop);
    const KXDRAW_BANDPLACE& band = pzvBandAtPixel(bands, std::min(place.rect.top, place.rect.bottom));
    const auto [top, bottom] = std::minmax(place.rect.top, place.rect.bottom);
    const int below = std::clamp<int>(bottom - band.end, 0, std::max<int>(top - band.top, 0));
    OffsetRect(&place.rect, 0, -band.top - below);
    place.section = band.section;
    return place;
}

bool IsValidHere(const PZV_PAINTER& painter, const PZV_CONTROL& control) {
    if (control.kind == PZV_KIND::TABLEBLOB)
        return painter.object->source->object.tableColumn(control.number("id")) != nullptr;
    if (control.kind == PZV_KIND::COLUMN) return pzvTableColumnOf(painter, control) != nullptr;
    return control.kind != PZV_KIND::COMPUTE || pzvExpressionType(painter, control.value("expression")) != 0;
}

void Paste(PZV_PAINTER& painter, const std::vector<Copied>& controls) {
    std::vector<HGOB> pasted;
    pzvEdit(painter, PZVSTEP_ADD, pzvAllTargets(painter), [&] {
        pzvClearSelection(painter);
        const std::vector<KXDRAW_BANDPLACE> bands = kxDrawGetSectionPlaces(painter.surface);
        for (const Copied& copied : controls) {
            if (!IsValidHere(painter, copied.control.record)) continue;
            PZV_SAVEDCONTROL control = copied.control;
            control.place = PlaceHere(bands, copied);
            if (const PZV_CONTROL* added = pzvAddControl(painter, std::move(control)))
                pasted.push_back(added->gob);
        }
    });
    const bool isWhole = pasted.size() == controls.size();
    if (!pasted.empty()) pzvSelectGobs(painter, pasted);
    if (!isWhole) pzvMessageFromId(painter, nullptr, MB_ICONEXCLAMATION, texts::kClipboardNotValid);
}

}  // namespace

bool pzvCanPasteControls() {
    return IsClipboardFormatAvailable(ControlFormat());
}

bool pzvCopyControls(const PZV_PAINTER& painter) {
    const std::vector<PZV_CONTROL*> selected = pzvSelectedControls(painter);
    if (selected.empty()) return false;
    const std::vector<KXDRAW_BANDPLACE> bands = kxDrawGetSectionPlaces(painter.surface);
    store = {&painter, {}, painter.object->source, painter.object->units, {}};
    store.whole = pzvWrittenObject(painter, {selected.begin(), selected.end()});
    std::vector<PZV_SAVEDCONTROL> controls;
    for (const PZV_CONTROL* control : selected) {
        controls.push_back(pzvSaveControl(painter, *control));
        store.controls.push_back({controls.back(), TopOf(bands, controls.back().place.section)});
    }
    const DWORD process = GetCurrentProcessId();
    if (const OpenedClipboard clipboard(painter.designWindow); clipboard) {
        SetClipboardData(ControlFormat(), {reinterpret_cast<const char*>(&process), sizeof process});
        SetClipboardData(TextFormat(), pzvControlsToText(painter, controls));
    }
    return true;
}

void pzvPasteControls(PZV_PAINTER& painter) {
    const std::optional<DWORD> process = CopyingProcess(painter);
    if (!process || !painter.object) return;
    if (*process == GetCurrentProcessId()) {
        if (!store.controls.empty()) Paste(painter, CopiedHere(painter));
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

void pzvReleaseControlClipboard(const PZV_PAINTER& painter) {
    if (store.owner != &painter) return;
    store = {};
    if (CopyingProcess(painter) != GetCurrentProcessId()) return;
    if (const OpenedClipboard clipboard(painter.designWindow); clipboard) EmptyClipboard();
}
