#include "painter/editing/arrange.h"

#include <algorithm>

#include "painter/editing/edit.h"
#include "painter/object/band_places.h"
#include "painter/parts/design.h"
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

// A selected control. What it takes over from another one is what that one's source says, which may be more
// exact than pixels.
struct Selected {
    PZV_SAVEDCONTROL control;
    ZVE_CONTROL element;  // as it would be saved now
    int bandTop = 0;      // pixels
};

Selected SelectedAs(const PZV_PAINTER& painter, std::span<const KXDRAW_BANDPLACE> bands,
                    const PZV_CONTROL& control) {
    Selected selected{pzvSaveControl(painter, control), pzvWrittenControl(painter, control)};
    const auto band = std::ranges::find(bands, selected.control.place.section, &KXDRAW_BANDPLACE::section);
    if (band != bands.end()) selected.bandTop = band->top;
    return selected;
}

// In report units from the surface's top.
RECT OnSurface(const PZV_PAINTER& painter, const Selected& selected) {
    RECT rect = pzvRectIn(selected.element);
    OffsetRect(&rect, 0, kxDrawGetPYtoLY(painter.surface, selected.bandTop));
    return rect;
}

void PlaceRect(const PZV_PAINTER& painter, Selected& selected, RECT rect, PZV_AXIS axis) {
    OffsetRect(&rect, 0, -kxDrawGetPYtoLY(painter.surface, selected.bandTop));
    pzvSetRectIn(selected.element, rect);
    const RECT said = pzvSaidPlace(painter, selected.element).rect;
    RECT& stands = selected.control.place.rect;
    if (axis == PZV_AXIS::ACROSS)
        stands = {said.left, stands.top, said.right, stands.bottom};
    else
        stands = {stands.left, said.top, stands.right, said.bottom};
    selected.control.record.source = std::make_shared<const ZVE_CONTROL>(selected.element);
}

bool MayStand(const PZV_PAINTER& painter, std::span<const KXDRAW_BANDPLACE> bands, const Selected& selected) {
    const auto& [section, rect, order] = selected.control.place;
    const int top = std::min(rect.top, rect.bottom) + selected.bandTop;
    if (std::min(rect.left, rect.right) < 0 || top < 0) return false;
    return pzvIsLayer(section) || painter.style() == PZV_STYLE::LABEL ||
           pzvBandAtPixel(bands, top).section == section;
}

}  // namespace

void pzvArrange(std::vector<PZV_EXTENT>& extents, PZV_ARRANGE how, std::optional<int> gap) {
    if (extents.size() < 2) return;
    const PZV_EXTENT model = extents.front();
    const int distance = gap.value_or(extents[1].begin - model.end);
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
                next = extent.end + distance;
                break;
        }
    }
}

void pzvArrangeSelected(PZV_PAINTER& painter, PZV_ARRANGE how, PZV_AXIS axis, std::optional<int> gap) {
    const std::vector<PZV_CONTROL*> controls = pzvSelectedControls(painter);
    const std::vector<KXDRAW_BANDPLACE> bands = kxDrawGetSectionPlaces(painter.surface);
    std::vector<Selected> selected;
    std::vector<PZV_EXTENT> extents;
    for (const PZV_CONTROL* control : controls) {
        selected.push_back(SelectedAs(painter, bands, *control));
        RECT rect = OnSurface(painter, selected.back());
        const Ends ends = EndsOf(rect, axis);
        extents.push_back({*ends.from, *ends.to});
    }
    pzvArrange(extents, how, gap);
    pzvEdit(painter, PZVSTEP_MOVE, pzvTargetsOf(controls), [&] {
        for (std::size_t i = 0; i < selected.size(); ++i) {
            RECT rect = OnSurface(painter, selected[i]);
            const Ends ends = EndsOf(rect, axis);
            if (extents[i] == PZV_EXTENT{*ends.from, *ends.to}) continue;
            *ends.from = extents[i].begin;
            *ends.to = extents[i].end;
            PlaceRect(painter, selected[i], rect, axis);
            if (MayStand(painter, bands, selected[i])) pzvPlaceControl(painter, selected[i].control);
        }
    });
}

void pzvLineUpSelected(PZV_PAINTER& painter, PZV_AXIS axis, int gap) {
    const bool isRow = axis == PZV_AXIS::ACROSS;
    const int units = (isRow ? kxDrawGetPXtoLX : kxDrawGetPYtoLY)(painter.surface, gap);
    pzvEdit(painter, PZVSTEP_MOVE, {}, [&] {
        pzvArrangeSelected(painter, PZV_ARRANGE::BEGINS, isRow ? PZV_AXIS::DOWN : PZV_AXIS::ACROSS);
        if (gap >= 0) pzvArrangeSelected(painter, PZV_ARRANGE::GAPS, axis, units);
    });
}
