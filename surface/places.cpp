// Gobs put back where they stood, and made anew where they stand.
#include "surface/bands.h"
#include "surface/geometry.h"
#include "surface/gob_list.h"

using namespace surface;

namespace {

// Without a section the offset is 0, so such places count from the top of the layout.
int BandTop(const KXDRAW_CONTEXT& context, const KXDRAW_SECTION* section) {
    return section ? SectionTop(context, *section) : 0;
}

bool Exists(const KXDRAW_CONTEXT& context, HSECTION section) {
    // Null and the two fixed section values name no entry in the list of sections, so they are
    // accepted before any lookup.
    return !section || section == SECTION_BACKGROUND || section == SECTION_FOREGROUND ||
           SectionOf(context, section);
}

// The parts of a control that is a group each fill it.
void PlaceWithMembers(KXDRAW_CONTEXT& context, KXDRAW_GOB& gob, HSECTION section, const RECT& rect) {
    VisitWithMembers(gob, [&](KXDRAW_GOB& part) {
        PutIntoSection(context, part, section);
        SetGobRect(context, part, rect);
    });
}

void MoveMembers(KXDRAW_CONTEXT& context, KXDRAW_GOB& gob, KXDRAW_GOB& from) {
    while (gob.firstMember) FreeGob(context, *gob.firstMember);
    // Unlinking takes the head away, so the loop reads firstMember afresh until none is left.
    // Appending each to the end keeps their order: A, B, C arrive as A, B, C.
    while (KXDRAW_GOB* member = from.firstMember) {
        Unlink(context, *member);
        LinkLast(context, *member, &gob);
    }
}

}  // namespace

KXDRAW_PLACE kxDrawGetGobPlace(HWND window, HGOB handle) {
    const GobRef gob(window, handle);
    if (!gob) return {};
    // A shape may have been dragged over its other side.
    const RECT rect = gob->kind == GobKind::Line ? gob->rect : OrderedRect(gob->rect);
    KXDRAW_PLACE place{kxDrawGetSection(window, handle), rect, gob->order};
    // Places are kept relative to the top of their band, and kxDrawSetGobPlace adds the top back.
    // A gob at 130 in a band that starts at 100 is noted as 30; if the band starts at 150 by then,
    // it returns to 180.
    OffsetRect(&place.rect, 0, -BandTop(*gob.context, gob->section));
    return place;
}

bool kxDrawSetGobPlace(HWND window, HGOB handle, const KXDRAW_PLACE& place) {
    const GobRef gob(window, handle);
    // The section may have gone since the place was noted, so this is checked before anything
    // changes.
    if (!gob || !Exists(*gob.context, place.section)) return false;
    KXDRAW_CONTEXT& context = *gob.context;
    // A gob already in its place counts as success and does not mark the context modified.
    if (kxDrawGetGobPlace(window, handle) == place) return true;
    context.modified = true;
    // The gob is invalidated here at its old place and again below at its new one.
    InvalidateGob(context, *gob.gob);
    RECT rect = place.rect;
    OffsetRect(&rect, 0, BandTop(context, SectionOf(context, place.section)));
    PlaceWithMembers(context, *gob.gob, place.section, rect);
    GrowExtents(context, rect);
    kxDrawSetGobOrder(window, handle, place.order);
    InvalidateGob(context, *gob.gob);
    return true;
}

void kxDrawGobRefill(HWND window, HGOB handle, HGOB madeHandle) {
    const GobRef gob(window, handle);
    const GobRef made(window, madeHandle);
    // The made gob is freed at the end, so it must not be the one being refilled.
    if (!gob || !made || gob.gob == made.gob) return;
    KXDRAW_CONTEXT& context = *gob.context;
    // Section and rectangle are read now, before the look is moved out of the made gob and the gob
    // itself is freed. The refilled gob keeps its own handle throughout.
    const HSECTION section = kxDrawGetSection(window, madeHandle);
    const RECT rect = made->rect;
    InvalidateGob(context, *gob.gob);
    MoveMembers(context, *gob.gob, *made.gob);
    gob->fittedFont = gob->font;
    static_cast<GobLook&>(*gob.gob) = std::move(static_cast<GobLook&>(*made.gob));
    PutIntoSection(context, *gob.gob, section);
    SetGobRect(context, *gob.gob, rect);
    FreeGob(context, *made.gob);
    InvalidateGob(context, *gob.gob);
}
