#include "painter/editing/compute_width.h"

#include <algorithm>
#include <limits>

#include "control/paper.h"
#include "painter/editing/edit.h"
#include "painter/editing/labels.h"
#include "painter/editing/new_compute_format.h"
#include "painter/editing/new_control.h"

namespace {

// Without an end where the layout goes on on another sheet anyway.
int EndOfPaper(const PZV_PAINTER& painter) {
    const int end = zvePaperWidth(*painter.object->source);
    const bool isCrossed = std::ranges::any_of(painter.controls, [&](const auto& entry) {
        return kxDrawGetGobPlace(painter.surface, entry.second->gob).rect.right > end;
    });
    return isCrossed ? std::numeric_limits<int>::max() : end;
}

// From what stands before a field to what stands behind it, or to the end of the paper.
RECT RoomAround(const PZV_PAINTER& painter, const PZV_CONTROL& field, const KXDRAW_PLACE& place) {
    const RECT& own = place.rect;
    RECT room{0, own.top, EndOfPaper(painter), own.bottom};
    for (const auto& [id, control] : painter.controls) {
        const KXDRAW_PLACE other = kxDrawGetGobPlace(painter.surface, control->gob);
        const RECT rect = OrderedRect(other.rect);
        const bool isBeside =
            other.section == place.section && rect.bottom > own.top && rect.top < own.bottom;
        if (!isBeside || control.get() == &field) continue;
        if (rect.right <= own.left) room.left = std::max(room.left, rect.right);
        if (rect.left >= own.right) room.right = std::min(room.right, rect.left);
    }
    pzvEndAtLabelsEdge(painter, room);
    return room;
}

bool IsSizedWithOthers(const PZV_PAINTER& painter, const PZV_CONTROL& field) {
    return field.gridColumn || painter.style() == PZV_STYLE::CROSSTAB;
}

}  // namespace

SIZE pzvSizeOfResult(const PZV_PAINTER& painter, const PZV_CONTROL& field) {
    const std::string shown = pzvExpectedResult(painter, std::string(field.value("expression"))).longest;
    int height = 0, width = 0;
    kxDrawTextSize(painter.surface, shown, kxDrawGetTextFont(painter.surface, field.gob), &height, &width);
    return {kxDrawGetLXtoPX(painter.surface, width), kxDrawGetLYtoPY(painter.surface, height)};
}

void pzvWidenWithResult(PZV_PAINTER& painter, PZV_CONTROL& field, const SIZE& resultBefore) {
    constexpr int kRoundedAway = 1, kRight = 1, kCentred = 2;
    const KXDRAW_PLACE place = kxDrawGetGobPlace(painter.surface, field.gob);
    const SIZE result = pzvSizeOfResult(painter, field);
    RECT rect = place.rect;
    const int missing = result.cx + kRoundedAway - (rect.right - rect.left);
    const int more = std::min<int>(missing, result.cx - resultBefore.cx);
    const bool mayWrap = rect.bottom - rect.top >= 2 * result.cy || field.flag("height.autosize");
    if (more <= 0 || mayWrap || IsSizedWithOthers(painter, field)) return;
    const int alignment = field.number("alignment");
    const int before = alignment == kRight ? more : alignment == kCentred ? more / 2 : 0;
    const RECT room = RoomAround(painter, field, place);
    rect.left = std::max(rect.left - before, room.left);
    rect.right = std::min(rect.right + more - before, room.right);
    pzvEditControls(painter, PZVSTEP_CHANGE, {&field},
                    [&](PZV_SAVEDCONTROL& control) { control.place.rect = rect; });
}

void pzvEndBeforeNext(const PZV_PAINTER& painter, const PZV_CONTROL& field) {
    if (IsSizedWithOthers(painter, field)) return;
    KXDRAW_PLACE place = kxDrawGetGobPlace(painter.surface, field.gob), usual = place;
    const int wanted = place.rect.right;
    usual.rect.right = std::min<int>(wanted, place.rect.left + pzvUsualWidth(painter));
    place.rect.right = std::clamp<int>(RoomAround(painter, field, usual).right, usual.rect.right, wanted);
    kxDrawSetGobPlace(painter.surface, field.gob, place);
}
