// The design without its controls: settings, table and bands.
#include <algorithm>
#include <utility>

#include "painter/object/bands.h"
#include "painter/object/messages.h"
#include "painter/object/names.h"
#include "painter/parts/columns.h"
#include "painter/parts/design.h"
#include "painter/parts/saved.h"
#include "runtime/runtime.h"

namespace {

PZV_STYLE StyleOf(int processing) {
    const bool known = processing >= 0 && processing <= static_cast<int>(PZV_STYLE::RICHTEXT);
    return known ? static_cast<PZV_STYLE>(processing) : PZV_STYLE::FORM;
}

void ShowLabelShape(const PZV_PAINTER& painter, const ZVE_LABELSETTINGS& label) {
    if (painter.style() != PZV_STYLE::LABEL) {
        kxDrawLabel(painter.surface, 0, 0, 0, 0, 0);
        return;
    }
    const int mode = label.shape == ZVE_LABELSHAPE::OVAL        ? 1
                     : label.shape == ZVE_LABELSHAPE::RECTANGLE ? 2
                                                                : 3;
    kxDrawLabel(painter.surface, mode, label.width, label.height, label.ellipseWidth, label.ellipseHeight);
}

void KeepSection(PZV_OBJECTDEF& object, const ZVE_BAND& band, HSECTION section) {
    switch (band.kind) {
        case ZVE_BANDKIND::HEADER:
            object.headers.push_back(section);
            break;
        case ZVE_BANDKIND::GROUP_HEADER:
            object.groups.push_back({band.group, section, nullptr});
            break;
        case ZVE_BANDKIND::DETAIL:
            object.detail = section;
            break;
        case ZVE_BANDKIND::GROUP_TRAILER:
            object.groups.at(static_cast<std::size_t>(band.level - 1)).trailer = section;
            break;
        case ZVE_BANDKIND::SUMMARY:
            object.summary = section;
            break;
        case ZVE_BANDKIND::FOOTER:
            object.footer = section;
            break;
        default:
            break;
    }
}

void ShowBand(PZV_PAINTER& painter, HSECTION section, const ZVE_BAND& band) {
    const HWND surface = painter.surface;
    const auto color = static_cast<DWORD>(band.color.number(COLORNUMBER_TRANSPARENT));
    if (kxDrawGetSectionColor(surface, section) != color) kxDrawSetSectionColor(surface, section, color);
    kxDrawSetSectionPointer(surface, section, std::string(band.pointer.value).c_str());
    const std::string text = pzvBandText(*painter.object, band);
    if (kxDrawGetSectionText(surface, section) != text) kxDrawSectionText(surface, section, text);
}

}  // namespace

int pzvBackgroundMode(DWORD color, std::string_view expression) {
    constexpr int kChosen = 0;
    if (!expression.empty()) return kChosen;
    return color & COLORNUMBER_TRANSPARENT ? TRANSPARENT : OPAQUE;
}

zve::Object& PZV_SAVEDDESIGN::change() {
    auto changed = std::make_shared<ZVE_OBJECT>(*source);
    source = changed;
    changed->object.forgetNames();
    return changed->object;
}

PZV_SAVEDDESIGN pzvSaveDesign(const PZV_PAINTER& painter) {
    PZV_SAVEDDESIGN saved{painter.object->source, {}, {}, kxDrawGetColumns(painter.surface)};
    for (const KXDRAW_BANDPLACE& band : kxDrawGetSectionPlaces(painter.surface)) {
        saved.bands.push_back(band.section);
        saved.bandHeights.push_back(band.end - band.top);
    }
    return saved;
}

namespace {

// Their texts stand with the table's columns.
void RedrawColumns(PZV_PAINTER& painter, const std::vector<PZV_TABLECOLUMN>& before) {
    if (before == painter.object->table.columns) return;
    for (const auto& [id, control] : painter.controls) {
        const PZV_TABLECOLUMN* column = pzvTableColumnOf(painter, *control);
        if (column && std::ranges::find(before, *column) == before.end()) pzvRedrawControl(painter, *control);
    }
}

// A band that comes back has its former handle, by which controls know it.
// Without one above there is none yet.
HSECTION MakeBand(HWND surface, HSECTION above, HSECTION former) {
    const HSECTION made = above ? kxDrawSectionInsert(surface, nullptr, 1, above, "")
                                : kxDrawSection(surface, nullptr, 1, 0, "", COLORNUMBER_TRANSPARENT, "");
    return former && kxDrawSectionRestoreHandle(surface, made, former) ? former : made;
}

// Lets the bands of groups come and go.
void PlaceBands(const PZV_PAINTER& painter, const std::vector<HSECTION>& bands) {
    const HWND surface = painter.surface;
    std::vector<HSECTION> shown;
    for (const KXDRAW_BANDPLACE& band : kxDrawGetSectionPlaces(surface)) shown.push_back(band.section);
    const auto lacks = [](const std::vector<HSECTION>& some, HSECTION band) {
        return std::ranges::find(some, band) == some.end();
    };
    for (const HSECTION band : shown)
        if (lacks(bands, band)) kxDrawSectionDelete(surface, band);
    HSECTION above = nullptr;
    for (const HSECTION band : bands) above = lacks(shown, band) ? MakeBand(surface, above, band) : band;
}

}  // namespace

void pzvPlaceDesign(PZV_PAINTER& painter, const PZV_SAVEDDESIGN& saved) {
    PlaceBands(painter, saved.bands);
    if (saved.source != painter.object->source) {
        const std::vector<PZV_TABLECOLUMN> columns = painter.object->table.columns;
        pzvSetDesignSource(painter, saved.source);
        RedrawColumns(painter, columns);
    }
    auto height = saved.bandHeights.begin();
    for (const KXDRAW_BANDPLACE& band : kxDrawGetSectionPlaces(painter.surface))
        if (const int delta = *height++ - (band.end - band.top))
            kxDrawSectionSize(painter.surface, band.section, delta);
    kxDrawSetColumns(painter.surface, saved.gridColumns);
}

void pzvSetDesignSource(PZV_PAINTER& painter, PZV_DESIGNSOURCE source) {
    PZV_OBJECTDEF& object = *painter.object;
    object.source = std::move(source);
    const ZVE_OBJECTSETTINGS settings = zveGetObjectSettings(object.source.get());
    if (std::exchange(object.units, settings.units) != settings.units)
        InvalidateRect(painter.designWindow, nullptr, true);  // its rulers measure in them
    object.rowsPerDetail = settings.rowsPerDetail;
    object.table = pzvReadTableDefinition(object.source.get());
    kxDrawSetUnits(painter.surface, object.units);
    if (object.style == PZV_STYLE::RICHTEXT) return pzvNameFields(painter);
    kxDrawSetBkColor(painter.surface, static_cast<DWORD>(settings.color.number(COLORNUMBER_WINDOW)));
    ShowLabelShape(painter, settings.label);
    HSECTION section = kxDrawGetSectionFirst(painter.surface);
    object.groups.clear();
    object.headers.clear();
    for (const ZVE_BAND& band : pzvBandsOf(object.source.get())) {
        KeepSection(object, band, section);
        ShowBand(painter, section, band);
        section = kxDrawGetSectionNext(painter.surface, section);
    }
}

PZV_STYLE pzvGetObjectStyle(const ZVE_OBJECT* object) {
    return StyleOf(zveGetObjectSettings(object).processing);
}

std::vector<ZVE_BAND> pzvBandsOf(const ZVE_OBJECT* object) {
    std::vector<ZVE_BAND> bands = zveGetBands(object);
    std::erase_if(bands, [](const ZVE_BAND& band) {
        return band.kind == ZVE_BANDKIND::BACKGROUND || band.kind == ZVE_BANDKIND::FOREGROUND;
    });
    return bands;
}
