// Gobs in their lists: walking, z-order, bands and deletion.
#include <algorithm>

#include "surface/bands.h"
#include "surface/geometry.h"
#include "surface/gob_list.h"

using namespace surface;

namespace {

// Those of a multiple selection have their own depths, and keep their order among each other.
void RestackMembers(KXDRAW_CONTEXT& context, const KXDRAW_GOB& selection, bool toFront) {
    std::vector<KXDRAW_GOB*> members;
    for (KXDRAW_GOB* member = selection.firstMember; member; member = member->next) members.push_back(member);
    std::ranges::sort(members, {}, &KXDRAW_GOB::order);
    if (toFront) {
        std::ranges::for_each(members, [&](KXDRAW_GOB* member) { context.index.orderInFront(*member); });
    } else {
        std::for_each(members.rbegin(), members.rend(),
                      [&](KXDRAW_GOB* member) { context.index.orderBehind(*member); });
    }
}

// Whether nothing lies beyond the gob, or beyond any member of a multiple selection.
bool IsOutermost(const KXDRAW_CONTEXT& context, const KXDRAW_GOB& gob, bool isFront) {
    const auto liesBeyond = [isFront](std::int64_t one, std::int64_t other) {
        return isFront ? one > other : one < other;
    };
    const KXDRAW_GOB* part = gob.memberHandles ? gob.firstMember : &gob;
    std::int64_t innermost = part ? part->order : gob.order;
    for (; gob.memberHandles && part; part = part->next)
        if (liesBeyond(innermost, part->order)) innermost = part->order;
    const KXDRAW_GOB* end = isFront ? context.lastGob : context.firstGob;
    if (end == &gob) end = isFront ? gob.prev : gob.next;
    return !end || !liesBeyond(end->order, innermost);
}

// Takes the gob out of its list and puts it in at one end, in the open group if there is one.
void Restack(const GobRef& gob, bool toFront) {
    if (!gob || gob.gob == gob.context->openGroup) return;
    KXDRAW_CONTEXT& context = *gob.context;
    if (!gob->group && !context.openGroup && IsOutermost(context, *gob.gob, toFront)) return;
    context.modified = true;
    Unlink(context, *gob.gob);
    (toFront ? LinkLast : LinkFirst)(context, *gob.gob, context.openGroup);
    if (gob->memberHandles) RestackMembers(context, *gob.gob, toFront);
    InvalidateGob(context, *gob.gob);
    UpdateWindow(context.window);
}

// A member of a group only keeps the number; it goes there when the group lets it go.
void MoveToDepth(KXDRAW_CONTEXT& context, KXDRAW_GOB& gob, std::int64_t order) {
    context.index.orderAt(gob, order);
    if (!gob.group) {
        Unlink(context, gob);
        LinkWhereItStood(context, gob, nullptr);
    }
    InvalidateGob(context, gob);
}

}  // namespace

HGOB kxDrawGetGobFirst(HWND window) {
    const ContextRef context(window);
    return context ? HandleOf(context->firstGob) : nullptr;
}

HGOB kxDrawGetGobLast(HWND window) {
    const ContextRef context(window);
    return context ? HandleOf(context->lastGob) : nullptr;
}

HGOB kxDrawGetGobNext(HWND window, HGOB handle) {
    const GobRef gob(window, handle);
    return gob ? HandleOf(gob->next) : nullptr;
}

HGOB kxDrawGetGobPrior(HWND window, HGOB handle) {
    const GobRef gob(window, handle);
    return gob ? HandleOf(gob->prev) : nullptr;
}

std::vector<HGOB> kxDrawGetGobsNear(HWND window, const RECT& rect) {
    const ContextRef context(window);
    std::vector<HGOB> near;
    if (context) {
        // Units are coarser than pixels or finer, so a pixel more on every side.
        RECT area = UnitsToPixels(*context, rect.left, rect.top, rect.right, rect.bottom);
        InflateRect(&area, 1, 1);
        for (const KXDRAW_GOB* gob : context->index.find(area)) near.push_back(gob->handle);
    }
    return near;
}

int kxDrawGetGobMaxX(HWND window) {
    const ContextRef context(window);
    return context && context->firstGob
               ? PixelsToUnitsX(*context, std::max(BoundsOf(context->firstGob).right, 0))
               : 0;
}

KXUSERDATA kxDrawGetUserData(HWND window, HGOB handle) {
    const ContextRef context(window);
    if (const KXDRAW_GOB* gob = context ? context->gobs.find(handle) : nullptr) return gob->userData;
    return context && handle == context->dissolvedGroup.handle ? context->dissolvedGroup.userData : nullptr;
}

void kxDrawSetUserData(HWND window, HGOB handle, KXUSERDATA data) {
    if (const GobRef gob(window, handle); gob) {
        gob->userData = data;
        gob.context->modified = true;
    }
}

HSECTION kxDrawGetSection(HWND window, HGOB handle) {
    const GobRef gob(window, handle);
    if (!gob || gob->layer == Layer::Bands) return gob ? HandleOf(gob->section) : nullptr;
    return gob->layer == Layer::Background ? SECTION_BACKGROUND : SECTION_FOREGROUND;
}

HSECTION kxDrawSetSection(HWND window, HGOB handle, HSECTION section) {
    const GobRef gob(window, handle);
    if (!gob) return SECTION_NONE;
    KXDRAW_CONTEXT& context = *gob.context;
    const HSECTION before = HandleOf(gob->section);
    const Layer layerBefore = gob->layer;
    context.modified = true;
    VisitWithMembers(*gob.gob, [&](KXDRAW_GOB& part) { PutIntoSection(context, part, section); });
    if (layerBefore != Layer::Bands || gob->layer != Layer::Bands) InvalidateGob(context, *gob.gob);
    return before;
}

void kxDrawGobTop(HWND window, HGOB gob) {
    Restack(GobRef(window, gob), true);
}

void kxDrawGobBottom(HWND window, HGOB gob) {
    Restack(GobRef(window, gob), false);
}

std::int64_t kxDrawGetGobOrder(HWND window, HGOB handle) {
    const GobRef gob(window, handle);
    return gob ? gob->order : 0;
}

void kxDrawSetGobOrder(HWND window, HGOB handle, std::int64_t order) {
    if (const GobRef gob(window, handle); gob && gob->order != order) {
        gob.context->modified = true;
        MoveToDepth(*gob.context, *gob.gob, order);
    }
}

KXUSERDATA kxDrawGobDelete(HWND window, HGOB handle, bool repaint) {
    const GobRef gob(window, handle);
    if (!gob || gob.gob == gob.context->graphOnly || gob.gob == gob.context->oleOnly) return nullptr;
    KXDRAW_CONTEXT& context = *gob.context;
    const KXUSERDATA data = gob->userData;
    const bool hadHit = context.lastHit;
    const bool wasSelected = gob.gob == context.selection;
    context.modified = true;
    context.deletedOrders[handle] = gob->order;
    if (repaint) InvalidateGob(context, *gob.gob);
    FreeGob(context, *gob.gob);
    if (wasSelected) UpdateHandles(context);
    ReportLostHit(context, hadHit);
    if (repaint && context.window) UpdateWindow(context.window);
    return data;
}

void kxDrawGobPurge(HWND window) {
    const ContextRef context(window);
    if (!context) return;
    const bool hadHit = context->lastHit;
    while (context->lastGob) FreeGob(*context, *context->lastGob);
    context->modified = true;
    context->extents = {};
    UpdateHandles(*context);
    InvalidateAll(*context);
    ReportLostHit(*context, hadHit);
    if (context->window) UpdateWindow(context->window);
}

bool kxDrawGobRestoreHandle(HWND window, HGOB handle, HGOB former) {
    const GobRef gob(window, handle);
    if (!gob || (handle != former && !gob.context->gobs.rename(*gob.gob, former))) return false;
    if (const auto deleted = gob.context->deletedOrders.extract(former))
        MoveToDepth(*gob.context, *gob.gob, deleted.mapped());
    return true;
}
