#include "painter/editing/heading_lines.h"

#include <algorithm>
#include <cstdlib>

#include "control/paper.h"
#include "painter/editing/edit.h"
#include "painter/object/band_places.h"

namespace refit {

namespace {

// Of columns and of what is computed beside them, on the paper: a line that went on behind it would need
// sheets of its own.
RECT RoomOfFields(const PZV_PAINTER& painter) {
    RECT room{};
    for (const auto& [id, control] : painter.controls) {
        const KXDRAW_PLACE place = kxDrawGetGobPlace(painter.surface, control->gob);
        const bool isField = control->kind == PZV_KIND::COLUMN || control->kind == PZV_KIND::COMPUTE;
        if (isField && place.section == painter.object->detail) UnionRect(&room, room, place.rect);
    }
    room.right = std::min(room.right, zvePaperWidth(*painter.object->source));
    return room;
}

// But for what rounding to pixels does.
bool IsSame(int one, int other) {
    return std::abs(one - other) <= 2;
}

bool IsAboveDetail(const PZV_PAINTER& painter, HSECTION band) {
    for (const KXDRAW_BANDPLACE& each : kxDrawGetSectionPlaces(painter.surface))
        if (each.section == band || each.section == painter.object->detail)
            return each.section != painter.object->detail;
    return false;
}

}  // namespace

HeadingLines::HeadingLines(const PZV_PAINTER& painter) {
    if (pzvHasGrid(painter)) return;
    const RECT fields = RoomOfFields(painter);
    for (const auto& [id, control] : painter.controls) {
        if (control->kind != PZV_KIND::LINE) continue;
        const KXDRAW_PLACE place = kxDrawGetGobPlace(painter.surface, control->gob);
        const RECT line = OrderedRect(place.rect);
        const bool beginsBefore = line.left < fields.left || IsSame(line.left, fields.left);
        const bool isAlongAll = line.top == line.bottom && beginsBefore && IsSame(line.right, fields.right);
        if (isAlongAll && IsAboveDetail(painter, place.section)) lines_.push_back(id);
    }
}

void HeadingLines::follow(PZV_PAINTER& painter) const {
    const int right = RoomOfFields(painter).right;
    std::vector<PZV_CONTROL*> lines;
    for (const PZV_CONTROLID id : lines_) {
        const auto found = painter.controls.find(id);
        if (!right || found == painter.controls.end()) continue;
        const RECT line = OrderedRect(kxDrawGetGobPlace(painter.surface, found->second->gob).rect);
        if (!IsSame(line.right, right)) lines.push_back(found->second.get());
    }
    pzvEditControls(painter, PZVSTEP_CHANGE, lines, [right](PZV_SAVEDCONTROL& line) {
        RECT& rect = line.place.rect;
        (rect.left > rect.right ? rect.left : rect.right) = right;
    });
}

}  // namespace refit
