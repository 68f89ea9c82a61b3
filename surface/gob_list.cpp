#include "surface/gob_list.h"

#include <algorithm>

#include "surface/bands.h"
#include "surface/geometry.h"
#include "surface/input.h"

namespace surface {
namespace {

struct ListEnds {
    KXDRAW_GOB*& first;
    KXDRAW_GOB*& last;
};

ListEnds EndsOf(KXDRAW_CONTEXT& context, KXDRAW_GOB* group) {
    return group ? ListEnds{group->firstMember, group->lastMember}
                 : ListEnds{context.firstGob, context.lastGob};
}

void Forget(KXDRAW_CONTEXT& context, const KXDRAW_GOB& gob) {
    if (context.dragged == &gob) CancelGesture(context);
    for (KXDRAW_GOB** reference : {&context.lastHit, &context.selection, &context.graphOnly, &context.oleOnly,
                                   &context.activeOle, &context.openGroup})
        if (*reference == &gob) *reference = nullptr;
    if (context.tabState) {
        KXDRAW_TABSTATE& state = *context.tabState;
        std::erase(state.entries, &gob);
        state.current = std::clamp(state.current, 0, std::max(0, static_cast<int>(state.entries.size()) - 1));
    }
}

// null: first in the list.
void Link(KXDRAW_CONTEXT& context, KXDRAW_GOB& gob, KXDRAW_GOB* group, KXDRAW_GOB* behind) {
    const ListEnds ends = EndsOf(context, group);
    gob.group = group;
    gob.prev = behind;
    gob.next = behind ? behind->next : ends.first;
    (gob.prev ? gob.prev->next : ends.first) = &gob;
    (gob.next ? gob.next->prev : ends.last) = &gob;
    context.index.add(gob);
}

void LeaveSection(KXDRAW_CONTEXT& context, const KXDRAW_GOB& gob) {
    --context.gobsOnLayer[static_cast<int>(gob.layer)];
}

}  // namespace

KXDRAW_GOB& MakeGob(KXDRAW_CONTEXT& context, GobKind kind, HSECTION section, KXUSERDATA data) {
    KXDRAW_GOB& gob = context.gobs.add(std::make_unique<KXDRAW_GOB>());
    gob.kind = kind;
    gob.userData = data;
    ++context.gobsOnLayer[static_cast<int>(gob.layer)];
    PutIntoSection(context, gob, section);
    LinkLast(context, gob, context.openGroup);
    context.modified = true;
    return gob;
}

HGOB PlaceGob(KXDRAW_CONTEXT& context, KXDRAW_GOB& gob, const RECT& rect) {
    SetGobRect(context, gob, rect);
    GrowExtents(context, rect);
    if (gob.group) GrowGroup(context, *gob.group, rect);
    InvalidateGob(context, gob);
    return gob.handle;
}

void PutIntoSection(KXDRAW_CONTEXT& context, KXDRAW_GOB& gob, HSECTION section) {
    LeaveSection(context, gob);
    gob.layer = section == SECTION_BACKGROUND   ? Layer::Background
                : section == SECTION_FOREGROUND ? Layer::Foreground
                                                : Layer::Bands;
    gob.section = SectionOf(context, section);
    ++context.gobsOnLayer[static_cast<int>(gob.layer)];
}

void FreeGob(KXDRAW_CONTEXT& context, KXDRAW_GOB& gob) {
    while (gob.firstMember) FreeGob(context, *gob.firstMember);
    Unlink(context, gob);
    LeaveSection(context, gob);
    Forget(context, gob);
    context.gobs.remove(gob);
}

void ReportLostHit(KXDRAW_CONTEXT& context, bool hadHit) {
    if (hadHit && !context.lastHit) NotifyOwner(context, KXDN_SELECTED);
}

bool Holds(const KXDRAW_GOB& outer, const KXDRAW_GOB* inner) {
    while (inner && inner != &outer) inner = inner->group;
    return inner != nullptr;
}

void LinkLast(KXDRAW_CONTEXT& context, KXDRAW_GOB& gob, KXDRAW_GOB* group) {
    if (!group || !gob.order) context.index.orderInFront(gob);
    Link(context, gob, group, EndsOf(context, group).last);
}

void LinkFirst(KXDRAW_CONTEXT& context, KXDRAW_GOB& gob, KXDRAW_GOB* group) {
    if (!group) context.index.orderBehind(gob);
    Link(context, gob, group, nullptr);
}

void LinkWhereItStood(KXDRAW_CONTEXT& context, KXDRAW_GOB& gob, KXDRAW_GOB* behind) {
    for (KXDRAW_GOB* next = behind ? behind->next : context.firstGob; next && next->order < gob.order;
         next = next->next)
        behind = next;
    Link(context, gob, nullptr, behind);
}

void Unlink(KXDRAW_CONTEXT& context, KXDRAW_GOB& gob) {
    const ListEnds ends = EndsOf(context, gob.group);
    (gob.prev ? gob.prev->next : ends.first) = gob.next;
    (gob.next ? gob.next->prev : ends.last) = gob.prev;
    context.index.remove(gob);
    if (gob.group) context.index.changed(*gob.group);
    gob.group = gob.next = gob.prev = nullptr;
}

}  // namespace surface
