#include "painter/selection/selection.h"

#include <algorithm>
#include <functional>
#include <unordered_set>

#include "painter/object/band_places.h"
#include "scope/raised.h"

namespace {

bool IsGroup(const PZV_PAINTER& painter, HGOB gob) {
    return gob && pzvKindOf(painter, gob) == PZV_KIND::SELECTION;
}

std::vector<HGOB> MembersOf(const PZV_PAINTER& painter, HGOB group) {
    std::vector<HGOB> members;
    for (HGOB gob = kxDrawGetGroupFirst(painter.surface, group); gob;
         gob = kxDrawGetGroupNext(painter.surface, gob))
        members.push_back(gob);
    return members;
}

std::vector<HGOB> SelectedGobs(const PZV_PAINTER& painter) {
    if (!painter.current) return {};
    if (IsGroup(painter, painter.current)) return MembersOf(painter, painter.current);
    return {painter.current};
}

// Its members stand among the others again.
void DissolveGroup(PZV_PAINTER& painter) {
    const HGOB group = painter.current;
    if (!IsGroup(painter, group)) return;
    PZV_CONTROL* record = pzvControlOf(painter, group);
    painter.current = nullptr;
    kxDrawGroupDisolve(painter.surface, group);
    pzvFreeControl(painter, *record);
}

void MakeCurrent(PZV_PAINTER& painter, HGOB gob) {
    kxDrawHilite(painter.surface, gob);
    painter.current = gob;
}

// Several controls become members of one group; the first one leads when they are aligned.
void SelectGobs(PZV_PAINTER& painter, const std::vector<HGOB>& gobs) {
    DissolveGroup(painter);
    if (gobs.size() < 2) {
        MakeCurrent(painter, gobs.empty() ? nullptr : gobs.front());
        return;
    }
    PZV_CONTROL& record = pzvNewControl(painter, PZV_KIND::SELECTION);
    record.gob = kxDrawGroup(painter.surface, nullptr, &record);
    for (const HGOB gob : gobs) kxDrawGroupAdd(painter.surface, record.gob, gob);
    kxDrawSetGroupCoord(painter.surface, record.gob);
    MakeCurrent(painter, record.gob);
}

void Clear(PZV_PAINTER& painter) {
    if (!painter.current) return;
    const scope::Raised clearing(painter.clearingSelection);
    DissolveGroup(painter);
    MakeCurrent(painter, nullptr);
}

// Whoever shows the selection hears of it once, whatever steps the change takes.
void Change(PZV_PAINTER& painter, const std::function<void()>& change) {
    const std::vector<HGOB> before = SelectedGobs(painter);
    change();
    if (SelectedGobs(painter) != before) pzvAsk(pzvPublisherOf(painter), PZVE_SELECTIONCHANGED);
}

// What can be seen of the gob; nothing for one that lies below the end of its band.
std::optional<RECT> SeenRect(const PZV_PAINTER& painter, HGOB gob) {
    RECT rect;
    kxDrawGetGobRect(painter.surface, gob, &rect);
    rect = OrderedRect(rect);
    if (painter.style() != PZV_STYLE::LABEL && pzvClipToBand(painter, gob, &rect)) return std::nullopt;
    return rect;
}

// Edges that only touch count.
bool MeetAcross(const RECT& a, const RECT& b) {
    return a.left <= b.right && b.left <= a.right;
}
bool MeetDown(const RECT& a, const RECT& b) {
    return a.top <= b.bottom && b.top <= a.bottom;
}

bool Lies(const RECT& rect, PZV_SELECT side, const RECT& from) {
    switch (side) {
        case PZV_SELECT::LEFT:
            return rect.left < from.left && MeetDown(rect, from);
        case PZV_SELECT::RIGHT:
            return rect.left > from.left && MeetDown(rect, from);
        case PZV_SELECT::ABOVE:
            return rect.top < from.top && MeetAcross(rect, from);
        case PZV_SELECT::BELOW:
            return rect.top > from.top && MeetAcross(rect, from);
        default:
            return false;
    }
}

bool IsSide(PZV_SELECT which) {
    return which >= PZV_SELECT::LEFT;
}

// `from` counts for the sides only.
bool Matches(const PZV_PAINTER& painter, HGOB gob, PZV_SELECT which, const RECT& from) {
    if (which == PZV_SELECT::ALL) return true;
    if (which == PZV_SELECT::TEXTS) return pzvKindOf(painter, gob) == PZV_KIND::TEXT;
    if (which == PZV_SELECT::COLUMNS) return pzvKindOf(painter, gob) == PZV_KIND::COLUMN;
    const std::optional<RECT> rect = SeenRect(painter, gob);
    return rect && Lies(*rect, which, from);
}

}  // namespace

bool pzvIsWholeObject(const PZV_PAINTER& painter, HGOB gob) {
    return painter.object && painter.object->isWhole(gob);
}

std::vector<HGOB> pzvTopLevelGobs(const PZV_PAINTER& painter) {
    std::vector<HGOB> gobs;
    for (HGOB gob = kxDrawGetGobFirst(painter.surface); gob; gob = kxDrawGetGobNext(painter.surface, gob))
        if (pzvControlOf(painter, gob) && !IsGroup(painter, gob)) gobs.push_back(gob);
    return gobs;
}

std::vector<PZV_CONTROL*> pzvSelectedControls(const PZV_PAINTER& painter) {
    std::vector<PZV_CONTROL*> controls;
    for (const HGOB gob : SelectedGobs(painter))
        if (PZV_CONTROL* control = pzvControlOf(painter, gob)) controls.push_back(control);
    return controls;
}

namespace {

void SelectControl(PZV_PAINTER& painter, HGOB gob) {
    if (!painter.object) return;
    const bool withControl = GetKeyState(VK_CONTROL) < 0;
    std::vector<HGOB> selected = SelectedGobs(painter);
    const auto member = std::ranges::find(selected, gob);
    const bool extends = withControl && painter.current && !pzvIsWholeObject(painter, painter.current);
    if (!extends) {
        // A press on one of several selected controls may start to move them all.
        if (!withControl && member != selected.end()) return;
        SelectGobs(painter, withControl && gob == painter.current ? std::vector<HGOB>() : std::vector{gob});
        return;
    }
    if (!gob || pzvIsWholeObject(painter, gob)) return;
    if (member != selected.end())
        selected.erase(member);
    else
        selected.push_back(gob);
    SelectGobs(painter, selected);
}

void SelectTouched(PZV_PAINTER& painter, const RECT& lasso) {
    if (pzvIsWholeObject(painter, painter.current)) Clear(painter);

    std::vector<HGOB> selected = SelectedGobs(painter);
    const std::unordered_set<HGOB> before(selected.begin(), selected.end());
    for (const HGOB gob : kxDrawGetGobsNear(painter.surface, lasso)) {
        if (!pzvControlOf(painter, gob) || IsGroup(painter, gob)) continue;
        if (before.contains(gob)) continue;
        const std::optional<RECT> rect = SeenRect(painter, gob);
        if (rect && MeetAcross(*rect, lasso) && MeetDown(*rect, lasso)) selected.push_back(gob);
    }
    const HGOB first = selected.empty() ? nullptr : selected.front();
    if (selected.size() > 1)
        std::erase_if(selected, [&painter](HGOB gob) { return pzvIsWholeObject(painter, gob); });
    if (selected.size() == 1) selected = {first};
    if (before.empty() || selected.size() > 1) SelectGobs(painter, selected);
}

void SelectMatching(PZV_PAINTER& painter, PZV_SELECT which) {
    RECT from;
    std::vector<HGOB> selected;
    if (IsSide(which)) {
        kxDrawGetGobRect(painter.surface, painter.current, &from);
        from = OrderedRect(from);
        selected = SelectedGobs(painter);
        std::erase_if(selected, [&painter](HGOB gob) { return pzvIsWholeObject(painter, gob); });
    }
    const std::unordered_set<HGOB> before(selected.begin(), selected.end());
    Clear(painter);
    for (const HGOB gob : pzvTopLevelGobs(painter)) {
        if (pzvIsWholeObject(painter, gob) || before.contains(gob)) continue;
        if (Matches(painter, gob, which, from)) selected.push_back(gob);
    }
    SelectGobs(painter, selected);
}

}  // namespace

void pzvSelectGobs(PZV_PAINTER& painter, const std::vector<HGOB>& gobs) {
    Change(painter, [&] { SelectGobs(painter, gobs); });
}

void pzvSelectControl(PZV_PAINTER& painter, HGOB gob) {
    Change(painter, [&] { SelectControl(painter, gob); });
}

void pzvSelectByLasso(PZV_PAINTER& painter) {
    RECT lasso;
    if (!kxDrawLassoRect(painter.surface, &lasso)) return;
    kxDrawLasso(painter.surface, false);
    if (painter.object) Change(painter, [&] { SelectTouched(painter, lasso); });
}

void pzvFitSelection(const PZV_PAINTER& painter) {
    if (IsGroup(painter, painter.current)) kxDrawSetGroupCoord(painter.surface, painter.current);
}

void pzvClearSelection(PZV_PAINTER& painter) {
    Change(painter, [&] { Clear(painter); });
}

bool pzvSelectByCommand(PZV_PAINTER& painter, PZV_SELECT which) {
    if (!painter.object || (IsSide(which) && !painter.current)) return false;
    Change(painter, [&] { SelectMatching(painter, which); });
    return true;
}

void pzvTabToControl(PZV_PAINTER& painter, bool forward) {
    if (!painter.object) return;
    const HWND surface = painter.surface;
    const auto end = [=] { return forward ? kxDrawGetGobFirst(surface) : kxDrawGetGobLast(surface); };
    HGOB next = nullptr;
    if (painter.current)
        next = forward ? kxDrawGetGobNext(surface, painter.current)
                       : kxDrawGetGobPrior(surface, painter.current);
    if (!next) next = end();
    Change(painter, [&] {
        const bool allSelected = next == painter.current && IsGroup(painter, next);
        if (allSelected) {
            Clear(painter);
            next = end();
        }
        if (next && next != painter.current) SelectControl(painter, next);
    });
    SetFocus(surface);
}
