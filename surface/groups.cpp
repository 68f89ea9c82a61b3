// Groups: multiple selections, and controls made of several gobs.
#include <algorithm>
#include <utility>

#include "surface/geometry.h"
#include "surface/gob_list.h"
#include "surface/input.h"

using namespace surface;

namespace {

void EmptyGroup(KXDRAW_CONTEXT& context, HGOB handle) {
    const KXDRAW_GOB* group = context.gobs.find(handle);
    const bool hadHit = context.lastHit;
    while (group && group->firstMember) FreeGob(context, *group->firstMember);
    ReportLostHit(context, hadHit);
}

// A drag goes on only with what it began with.
void CancelDragOf(KXDRAW_CONTEXT& context, const KXDRAW_GOB& group) {
    if (context.dragged == &group) CancelGesture(context);
}

void ReleaseMembers(KXDRAW_CONTEXT& context, KXDRAW_GOB& group) {
    std::vector<KXDRAW_GOB*> members;
    while (KXDRAW_GOB* member = group.firstMember) {
        Unlink(context, *member);
        members.push_back(member);
    }
    std::ranges::sort(members, {}, &KXDRAW_GOB::order);
    KXDRAW_GOB* behind = nullptr;
    for (KXDRAW_GOB* member : members) {
        LinkWhereItStood(context, *member, behind);
        behind = member;
    }
}

}  // namespace

HGOB kxDrawGroup(HWND window, HSECTION section, KXUSERDATA data) {
    const ContextRef context(window);
    if (!context) return nullptr;
    KXDRAW_GOB& group = MakeGob(*context, GobKind::Group, section, data);
    group.memberHandles = true;
    SetGobRect(*context, group, kEmptyBounds);
    return group.handle;
}

HGOB kxDrawGroupBegin(HWND window, HSECTION section, KXUSERDATA data, HGOB existing) {
    const ContextRef context(window);
    if (!context) return nullptr;
    EmptyGroup(*context, existing);
    KXDRAW_GOB* group = context->gobs.find(existing);
    if (group && group->kind == GobKind::Group) {
        PutIntoSection(*context, *group, section);
        group->userData = data;
    } else {
        group = &MakeGob(*context, GobKind::Group, section, data);
    }
    group->memberHandles = false;
    SetGobRect(*context, *group, kEmptyBounds);
    context->modified = true;
    context->openGroup = group;
    return group->handle;
}

HGOB kxDrawGroupEnd(HWND window) {
    const ContextRef context(window);
    return context ? HandleOf(std::exchange(context->openGroup, nullptr)) : nullptr;
}

void kxDrawGroupAdd(HWND window, HGOB groupHandle, HGOB handle) {
    const GobRef group(window, groupHandle, GobKind::Group);
    const GobRef gob(window, handle);
    if (!group || !gob || Holds(*gob.gob, group.gob)) return;
    KXDRAW_CONTEXT& context = *group.context;
    CancelDragOf(context, *group.gob);
    Unlink(context, *gob.gob);
    LinkLast(context, *gob.gob, group.gob);
    if (gob->rect != kEmptyBounds) {
        const RECT rect = Normalized(gob->rect);
        GrowGroup(context, *group.gob, rect);
        GrowExtents(context, rect);
    }
    if (group.gob == context.selection)
        group->memberHandles ? ShowMemberHandles(context, *gob.gob) : UpdateHandles(context);
}

void kxDrawGroupRemove(HWND window, HGOB groupHandle, HGOB member) {
    const GobRef group(window, groupHandle, GobKind::Group);
    const GobRef gob(window, member);
    if (!group || !gob || gob->group != group.gob) return;
    CancelDragOf(*group.context, *group.gob);
    Unlink(*group.context, *gob.gob);
    LinkWhereItStood(*group.context, *gob.gob, nullptr);
    if (group.gob == group.context->selection) UpdateHandles(*group.context);
}

void kxDrawGroupDisolve(HWND window, HGOB handle) {
    const GobRef group(window, handle, GobKind::Group);
    if (!group) return;
    KXDRAW_CONTEXT& context = *group.context;
    ReleaseMembers(context, *group.gob);
    if (group.gob == context.selection) {
        context.selection = nullptr;
        UpdateHandles(context);
    }
    context.dissolvedGroup = {handle, group->userData};
    FreeGob(context, *group.gob);
}

HGOB kxDrawGetGroupFirst(HWND window, HGOB group) {
    const GobRef gob(window, group, GobKind::Group);
    return gob ? HandleOf(gob->firstMember) : nullptr;
}

HGOB kxDrawGetGroupLast(HWND window, HGOB group) {
    const GobRef gob(window, group, GobKind::Group);
    return gob ? HandleOf(gob->lastMember) : nullptr;
}

HGOB kxDrawGetGroupNext(HWND window, HGOB member) {
    return kxDrawGetGobNext(window, member);
}
