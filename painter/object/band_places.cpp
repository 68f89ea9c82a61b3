#include "painter/object/band_places.h"

#include <algorithm>

namespace {

// From top to bottom: headers, group headers from the outermost group, detail, group trailers from the
// innermost group, summary, footer.
std::vector<HSECTION> BandsInOrder(const PZV_OBJECTDEF& object) {
    std::vector<HSECTION> bands = object.headers;
    for (const PZV_GROUP& group : object.groups) bands.push_back(group.header);
    bands.push_back(object.detail);
    for (auto group = object.groups.rbegin(); group != object.groups.rend(); ++group)
        bands.push_back(group->trailer);
    bands.push_back(object.summary);
    bands.push_back(object.footer);
    return bands;
}

}  // namespace

HSECTION pzvSectionAtY(const PZV_PAINTER& painter, int y) {
    if (!painter.object) return nullptr;
    if (painter.style() == PZV_STYLE::LABEL) return painter.object->detail;
    const int bar = kxDrawGetSectionBarHeight(painter.surface);
    for (const HSECTION band : BandsInOrder(*painter.object))
        if (band && y < kxDrawGetSectionPos(painter.surface, band) + bar) return band;
    return painter.object->footer;
}

HSECTION pzvBandBelow(const PZV_PAINTER& painter, HSECTION band) {
    if (!painter.object) return band;
    const std::vector<HSECTION> bands = BandsInOrder(*painter.object);
    const auto found = std::ranges::find(bands, band);
    return found == bands.end() || found + 1 == bands.end() ? band : *(found + 1);
}

bool pzvClipToBand(const PZV_PAINTER& painter, HGOB gob, RECT* rect) {
    const HSECTION band = kxDrawGetSection(painter.surface, gob);
    if (!band || pzvIsLayer(band) || band == SECTION_NONE) return false;
    const int end =
        kxDrawGetSectionStart(painter.surface, band) + kxDrawGetSectionHeight(painter.surface, band);
    if (rect->top > end) return true;
    rect->bottom = std::min(rect->bottom, end);
    return false;
}

const KXDRAW_BANDPLACE& pzvBandAtPixel(std::span<const KXDRAW_BANDPLACE> bands, int y) {
    const auto found =
        std::ranges::find_if(bands, [y](const KXDRAW_BANDPLACE& band) { return y < band.barEnd; });
    return found == bands.end() ? bands.back() : *found;
}
