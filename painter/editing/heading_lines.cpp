#include "painter/editing/heading_lines.h"

#include <algorithm>
#include <cstdlib>
#include <vector>

#include "control/paper.h"
#include "painter/editing/edit.h"
#include "painter/object/band_places.h"

namespace refit {

namespace {

// Of columns and of what is computed beside them.
RECT RoomOfFields(const PZV_PAINTER& painter) {
    RECT room{};
    for (const auto& [id, control] : painter.controls) {
        const KXDRAW_PLACE place = kxDrawGetGobPlace(painter.surface, control->gob);
        const bool isField = control->kind == PZV_KIND::COLUMN || control->kind == PZV_KIND::COMPUTE;
        if (isField && place.section == painter.object->detail) UnionRect(&room, room, place.rect);
    }
    return room;
}

int EndOnPaper(const PZV_PAINTER& painter, const RECT& fields) {
    return std::min<int>(fields.right, zvePaperWidth(*painter.object->source));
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
    const int onPaper = EndOnPaper(painter, fields);
    for (const auto& [id, control] : painter.controls) {
        if (control->kind != PZV_KIND::LINE) continue;
        const KXDRAW_PLACE place = kxDrawGetGobPlace(painter.surface, control->gob);
        const RECT line = OrderedRect(place.rect);
        const bool beginsBefore = line.left < fields.left || IsSame(line.left, fields.left);
        const bool staysOnPaper = IsSame(line.right, onPaper);
        const bool isAlongAll =
            line.top == line.bottom && beginsBefore && (staysOnPaper || IsSame(line.right, fields.right));
        if (isAlongAll && IsAboveDetail(painter, place.section)) staysOnPaper_[id] = staysOnPaper;
    }
}

void HeadingLines::follow(PZV_PAINTER& painter) const {
    const RECT fields = RoomOfFields(painter);
    if (!fields.right) return;
    const int onPaper = EndOnPaper(painter, fields);
    const auto endOf = [&](PZV_CONTROLID id) { return staysOnPaper_.at(id) ? onPaper : fields.right; };
    std::vector<PZV_CONTROL*> lines;
    for (const auto& [id, staysOnPaper] : staysOnPaper_) {
        const auto found = painter.controls.find(id);
        if (found == painter.controls.end()) continue;
        const RECT line = OrderedRect(kxDrawGetGobPlace(painter.surface, found->second->gob).rect);
        if (!IsSame(line.right, endOf(id))) lines.push_back(found->second.get());
    }
    pzvEditControls(painter, PZVSTEP_CHANGE, lines, [&](PZV_SAVEDCONTROL& line) {
        RECT& rect = line.place.rect;
        (rect.left > rect.right ? rect.left : rect.right) = endOf(line.record.id);
    });
}

}  // namespace refit
