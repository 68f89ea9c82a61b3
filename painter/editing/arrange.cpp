#include "painter/editing/arrange.h"

#include <algorithm>

#include "painter/editing/edit.h"
#include "painter/object/band_places.h"
#include "painter/selection/selection.h"

namespace {

int MiddleOf(const PZV_EXTENT& extent) {
    return extent.begin + (extent.end - extent.begin) / 2;
}

void Shift(PZV_EXTENT& extent, int distance) {
    extent.begin += distance;
    extent.end += distance;
}

// The ends of a rectangle along an axis; a line's may stand the other way round.
struct Ends {
    int* from;
    int* to;
};
Ends EndsOf(RECT& rect, PZV_AXIS axis) {
    const Ends ends =
        axis == PZV_AXIS::ACROSS ? Ends{&rect.left, &rect.right} : Ends{&rect.top, &rect.bottom};
    return *ends.from <= *ends.to ? ends : Ends{ends.to, ends.from};
}

// A selected control with its place on the surface.
struct Placed {
    HGOB gob;
    KXDRAW_PLACE place;
    int bandTop = 0;

    RECT onSurface() const {
        return {place.rect.left, place.rect.top + bandTop, place.rect.right, place.rect.bottom + bandTop};
    }
};

Placed PlaceOf(const PZV_PAINTER& painter, std::span<const KXDRAW_BANDPLACE> bands, HGOB gob) {
    Placed placed{gob, kxDrawGetGobPlace(painter.surface, gob)};
    const auto band = std::ranges::find(bands, placed.place.section, &KXDRAW_BANDPLACE::section);
    if (band != bands.end()) placed.bandTop = band->top;
    return placed;
}

bool MayStand(const PZV_PAINTER& painter, std::span<const KXDRAW_BANDPLACE> bands, const Placed& control,
              const RECT& rect) {
    const int top = std::min(rect.top, rect.bottom);
    if (std::min(rect.left, rect.right) < 0 || top < 0) return false;
    return pzvIsLayer(control.place.section) || painter.style() == PZV_STYLE::LABEL ||
           pzvBandAtPixel(bands, top).section == control.place.section;
}

}  // namespace

void pzvArrange(std::vector<PZV_EXTENT>& extents, PZV_ARRANGE how) {
    if (extents.size() < 2) return;
    const PZV_EXTENT model = extents.front();
    const int gap = extents[1].begin - model.end;
    int next = model.begin;
    for (PZV_EXTENT& extent : extents) {
        switch (how) {
            case PZV_ARRANGE::BEGINS:
                Shift(extent, model.begin - extent.begin);
                break;
            case PZV_ARRANGE::MIDDLES:
                Shift(extent, MiddleOf(model) - MiddleOf(extent));
                break;
            case PZV_ARRANGE::ENDS:
                Shift(extent, model.end - extent.end);
                break;
            case PZV_ARRANGE::SIZES:
                extent.end = extent.begin + model.end - model.begin;
                break;
            case PZV_ARRANGE::GAPS:
                Shift(extent, next - extent.begin);
                next = extent.end + gap;
                break;
        }
    }
}

void pzvArrangeSelected(PZV_PAINTER& painter, PZV_ARRANGE how, PZV_AXIS axis) {
    const std::vector<PZV_CONTROL*> controls = pzvSelectedControls(painter);
    const std::vector<KXDRAW_BANDPLACE> bands = kxDrawGetSectionPlaces(painter.surface);
    std::vector<Placed> placed;
    std::vector<PZV_EXTENT> extents;
    for (const PZV_CONTROL* control : controls) {
        placed.push_back(PlaceOf(painter, bands, control->gob));
        RECT rect = placed.back().onSurface();
        const Ends ends = EndsOf(rect, axis);
        extents.push_back({*ends.from, *ends.to});
    }
    pzvArrange(extents, how);
    pzvEdit(painter, PZVSTEP_MOVE, pzvTargetsOf(controls), [&] {
        for (std::size_t i = 0; i < placed.size(); ++i) {
            RECT rect = placed[i].onSurface();
            const Ends ends = EndsOf(rect, axis);
            *ends.from = extents[i].begin;
            *ends.to = extents[i].end;
            if (!MayStand(painter, bands, placed[i], rect)) continue;
            OffsetRect(&rect, 0, -placed[i].bandTop);
            placed[i].place.rect = rect;
            kxDrawSetGobPlace(painter.surface, placed[i].gob, placed[i].place);
        }
    });
}
