#include "painter/editing/move.h"

#include <algorithm>
#include <map>

#include "painter/editing/edit.h"
#include "painter/editing/new_control.h"
#include "painter/object/band_places.h"
#include "painter/selection/selection.h"

namespace {

bool IsShape(PZV_KIND kind) {
    constexpr PZV_KIND kShapes[] = {PZV_KIND::RECTANGLE, PZV_KIND::ELLIPSE, PZV_KIND::ROUNDRECTANGLE,
                                    PZV_KIND::GRAPH, PZV_KIND::OLE};
    return std::ranges::find(kShapes, kind) != std::end(kShapes);
}

// The columns of a grid say where across the surface these stand.
bool FollowsGridColumn(PZV_KIND kind) {
    constexpr PZV_KIND kKinds[] = {PZV_KIND::TEXT, PZV_KIND::COLUMN, PZV_KIND::COMPUTE, PZV_KIND::TABLEBLOB,
                                   PZV_KIND::REPORT};
    return std::ranges::find(kKinds, kind) != std::end(kKinds);
}

// A step of the mouse is told in one way, one of the keys in the other.
struct Step {
    int deltas[4] = {};
    bool byKeys = false;
};
Step LastStep(const PZV_PAINTER& painter) {
    Step step;
    kxDrawGetMoveDeltas(painter.surface, step.deltas);
    step.byKeys = std::ranges::none_of(step.deltas, [](int delta) { return delta != 0; });
    if (step.byKeys) kxDrawGetMoveRect(painter.surface, step.deltas);
    return step;
}

PZV_MOVED DirectionOf(const PZV_CONTROL& control, const Step& step) {
    const int up = control.kind == PZV_KIND::LINE ? std::min(step.deltas[1], step.deltas[3]) : step.deltas[1];
    const PZV_MOVED down = step.byKeys ? PZV_MOVED::DOWN : PZV_MOVED::DROPPED;
    return up > 0 ? PZV_MOVED::UP : up < 0 ? down : PZV_MOVED::SIDEWAYS;
}

bool HasHeight(const KXDRAW_BANDPLACE& band) {
    return band.end > band.top;
}

// How far a control must go down to be seen again. Keys take it past empty bands.
int WayOutOfBar(std::span<const KXDRAW_BANDPLACE> bands, const KXDRAW_BANDPLACE*& band, int top, int height,
                PZV_MOVED direction) {
    const KXDRAW_BANDPLACE* const end = bands.data() + bands.size();
    const KXDRAW_BANDPLACE* below = band + 1;
    if (direction == PZV_MOVED::DOWN) below = std::find_if(below, end, HasHeight);
    const bool goesDown =
        direction == PZV_MOVED::DOWN || (direction == PZV_MOVED::DROPPED && HasHeight(*band));
    if (goesDown && below != end && HasHeight(*below)) {
        band = below;
        return below->top - top;
    }
    return std::max(band->top, band->end - std::max(height, 1)) - top;
}

bool IsEmpty(std::span<const KXDRAW_BANDPLACE> bands, HSECTION section) {
    const auto band = std::ranges::find(bands, section, &KXDRAW_BANDPLACE::section);
    return band != bands.end() && !HasHeight(*band);
}

}  // namespace

bool pzvFitsOnSurface(PZV_KIND kind, const RECT& rect, bool inBand) {
    if (rect.left < 0 || rect.top < 0) return false;
    if (kind == PZV_KIND::LINE) return rect.right >= 0 && rect.bottom >= 0;
    if (inBand && IsShape(kind)) return rect.right >= 0;
    return rect.left < rect.right && rect.top < rect.bottom;
}

KXDRAW_PLACE pzvPlaceInBand(std::span<const KXDRAW_BANDPLACE> bands, const KXDRAW_PLACE& place,
                            PZV_MOVED direction, bool keepsBand) {
    const auto from = std::ranges::find(bands, place.section, &KXDRAW_BANDPLACE::section);
    if (from == bands.end()) return place;
    const auto [top, bottom] = std::minmax({place.rect.top + from->top, place.rect.bottom + from->top});
    const KXDRAW_BANDPLACE* band =
        keepsBand ? &*from : &pzvBandAtPixel(bands, direction == PZV_MOVED::UP ? bottom : top);
    const bool isUnderBar = direction != PZV_MOVED::SIDEWAYS && top >= band->end;
    const PZV_MOVED leaving = keepsBand ? PZV_MOVED::SIDEWAYS : direction;
    const int way = isUnderBar ? WayOutOfBar(bands, band, top, bottom - top, leaving) : 0;
    KXDRAW_PLACE moved = place;
    moved.section = band->section;
    OffsetRect(&moved.rect, 0, from->top + way - band->top);
    return moved;
}

bool pzvCheckControlMove(const PZV_PAINTER& painter, const PZV_CONTROL& control, const int deltas[4]) {
    const HWND surface = painter.surface;
    if (pzvHasGrid(painter) && FollowsGridColumn(control.kind) && (deltas[0] || deltas[2])) return false;
    RECT rect;
    kxDrawGetGobRect(surface, control.gob, &rect);
    rect = {rect.left - deltas[0], rect.top - deltas[1], rect.right - deltas[2], rect.bottom - deltas[3]};
    const HSECTION band = kxDrawGetSection(surface, control.gob);
    const bool inBand = !pzvIsLayer(band) && painter.style() != PZV_STYLE::LABEL;
    if (!pzvFitsOnSurface(control.kind, rect, inBand)) return false;
    if (!inBand) return true;
    const int top = control.kind == PZV_KIND::LINE ? std::min(rect.top, rect.bottom) : rect.top;
    const HSECTION footer = painter.object->footer;
    if (footer && top > kxDrawGetSectionPos(surface, footer)) return false;
    return !pzvHasGrid(painter) || pzvSectionAtY(painter, top) == band;
}

bool pzvBeforeMove(PZV_PAINTER& painter) {
    if (!painter.object) return false;
    const std::vector<PZV_CONTROL*> controls = pzvSelectedControls(painter);
    int deltas[4];
    kxDrawGetMoveRect(painter.surface, deltas);
    const auto mayMove = [&](const PZV_CONTROL* control) {
        return pzvCheckControlMove(painter, *control, deltas);
    };
    if (controls.empty() || !std::ranges::all_of(controls, mayMove)) return true;
    // Nothing has moved yet. A gesture that ends without a move leaves this behind for the next one to
    // replace.
    std::vector<PZV_TARGET> targets = pzvTargetsOf(controls);
    targets.emplace_back(PZV_DESIGN{});  // a band may make room
    painter.gesture = std::make_shared<PZV_OPENEDIT>(pzvBeginEdit(painter, std::move(targets)));
    return false;
}

namespace {

using Places = std::vector<KXDRAW_PLACE>;

Places PlacesBefore(const PZV_OPENEDIT& move) {
    Places places;
    for (const std::optional<PZV_SAVED>& before : move.before)
        if (const auto* control = before ? std::get_if<PZV_SAVEDCONTROL>(&*before) : nullptr)
            places.push_back(control->place);
    return places;
}

int TopOf(const KXDRAW_PLACE& place) {
    return std::min(place.rect.top, place.rect.bottom);
}

int BottomOf(const KXDRAW_PLACE& place) {
    return std::max(place.rect.top, place.rect.bottom);
}

// Above its top a band shows nothing. What was moved together stays together.
void StandBelowTop(Places& places, bool isSized) {
    std::map<HSECTION, int> above;
    for (const KXDRAW_PLACE& place : places)
        above[place.section] = std::max(above[place.section], -TopOf(place));
    for (KXDRAW_PLACE& place : places) {
        if (!isSized) OffsetRect(&place.rect, 0, above[place.section]);
        place.rect.top = std::max(place.rect.top, 0);
        place.rect.bottom = std::max(place.rect.bottom, 0);
    }
}

// Keys go on over the bar, into the next band above that has any height.
void GoOverBar(std::span<const KXDRAW_BANDPLACE> bands, Places& places) {
    const HSECTION from = places.front().section;
    const auto isElsewhere = [from](const KXDRAW_PLACE& place) { return place.section != from; };
    if (std::ranges::any_of(places, isElsewhere)) return;
    auto above = std::ranges::find(bands, from, &KXDRAW_BANDPLACE::section);
    do {
        if (above == bands.begin() || above == bands.end()) return;
        --above;
    } while (!HasHeight(*above));
    const int lowest = BottomOf(std::ranges::max(places, {}, BottomOf));
    for (KXDRAW_PLACE& place : places) {
        place.section = above->section;
        OffsetRect(&place.rect, 0, std::max(above->end - above->top - lowest, 0));
    }
}

// Below the last band that has any height there is nowhere to go, and nobody presses Down to get higher.
bool LeadsBack(const Places& before, const Places& after) {
    return !std::ranges::equal(before, after, [](const KXDRAW_PLACE& was, const KXDRAW_PLACE& is) {
        return was.section != is.section || TopOf(is) >= TopOf(was);
    });
}

// Where the selected controls, moved by the step to these places, come to stand in their bands.
Places PlacesAfter(const PZV_PAINTER& painter, const Step& step, const Places& before, Places places) {
    const std::vector<KXDRAW_BANDPLACE> bands = kxDrawGetSectionPlaces(painter.surface);
    const bool keepsBand = pzvHasGrid(painter);
    PZV_MOVED direction = PZV_MOVED::SIDEWAYS;
    auto place = places.begin();
    for (const PZV_CONTROL* control : pzvSelectedControls(painter)) {
        direction = DirectionOf(*control, step);
        *place = pzvPlaceInBand(bands, *place, direction, keepsBand);
        ++place;
    }
    StandBelowTop(places, step.deltas[1] != step.deltas[3]);
    if (direction == PZV_MOVED::DOWN && LeadsBack(before, places)) return before;
    if (direction == PZV_MOVED::UP && step.byKeys && !keepsBand && places == before) GoOverBar(bands, places);
    return places;
}

}  // namespace

void pzvAfterMove(PZV_PAINTER& painter) {
    const auto move = std::move(painter.gesture);
    if (!move) return;
    const Step step = LastStep(painter);
    if (painter.style() != PZV_STYLE::LABEL) {
        const std::vector<PZV_CONTROL*> controls = pzvSelectedControls(painter);
        Places moved;
        for (const PZV_CONTROL* control : controls)
            moved.push_back(kxDrawGetGobPlace(painter.surface, control->gob));
        const Places places = PlacesAfter(painter, step, PlacesBefore(*move), std::move(moved));
        for (std::size_t i = 0; i < places.size(); ++i)
            kxDrawSetGobPlace(painter.surface, controls[i]->gob, places[i]);
        const std::vector<KXDRAW_BANDPLACE> bands = kxDrawGetSectionPlaces(painter.surface);
        for (const KXDRAW_PLACE& place : places)
            if (!step.byKeys && IsEmpty(bands, place.section)) pzvMakeRoom(painter, place);
    }
    pzvEndEdit(painter, {PZVSTEP_MOVE, step.byKeys ? PZV_REPEATS::KEYS : PZV_REPEATS::NO}, std::move(*move));
}

std::optional<KXDRAW_PLACE> pzvPlaceAfterStep(const PZV_PAINTER& painter) {
    const PZV_CONTROL* control = pzvControlOf(painter, painter.current);
    if (!control || control->kind == PZV_KIND::SELECTION || pzvIsWholeObject(painter, control->gob))
        return std::nullopt;
    const HWND surface = painter.surface;
    Step step;
    kxDrawGetMoveRect(surface, step.deltas);
    const auto& [left, top, right, bottom] = step.deltas;
    const KXDRAW_PLACE before = kxDrawGetGobPlace(surface, control->gob);
    KXDRAW_PLACE place = before;
    place.rect.left -= kxDrawGetLXtoPX(surface, left);
    place.rect.top -= kxDrawGetLYtoPY(surface, top);
    place.rect.right -= kxDrawGetLXtoPX(surface, right);
    place.rect.bottom -= kxDrawGetLYtoPY(surface, bottom);
    if (control->kind != PZV_KIND::LINE) place.rect = OrderedRect(place.rect);
    if (painter.style() == PZV_STYLE::LABEL) return place;
    return PlacesAfter(painter, step, {before}, {place}).front();
}
