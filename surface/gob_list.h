// Making, linking and freeing gobs.
#pragma once

#include "surface/context.h"

namespace surface {

// Goes to the open group, or in front of all others.
KXDRAW_GOB& MakeGob(KXDRAW_CONTEXT& context, GobKind kind, HSECTION section, KXUSERDATA data);
// The last step of making a gob: gives it its place and shows it.
HGOB PlaceGob(KXDRAW_CONTEXT& context, KXDRAW_GOB& gob, const RECT& rect);
void PutIntoSection(KXDRAW_CONTEXT& context, KXDRAW_GOB& gob, HSECTION section);
// Deletes a gob with all that it holds; every reference to them is forgotten.
void FreeGob(KXDRAW_CONTEXT& context, KXDRAW_GOB& gob);
// After gobs were freed: tells the owner when the last hit gob was among them.
void ReportLostHit(KXDRAW_CONTEXT& context, bool hadHit);

void LinkLast(KXDRAW_CONTEXT& context, KXDRAW_GOB& gob, KXDRAW_GOB* group);
void LinkFirst(KXDRAW_CONTEXT& context, KXDRAW_GOB& gob, KXDRAW_GOB* group);
// Back into the top-level list after it was in a group, as if it had never left. `behind`: where to start
// looking, a gob that is known to lie behind it, or null.
void LinkWhereItStood(KXDRAW_CONTEXT& context, KXDRAW_GOB& gob, KXDRAW_GOB* behind);
void Unlink(KXDRAW_CONTEXT& context, KXDRAW_GOB& gob);

// Whether `inner` is the gob itself or lies in it, however deep.
bool Holds(const KXDRAW_GOB& outer, const KXDRAW_GOB* inner);
// Calls visit(gob) for a gob and all that it holds.
template <class Visitor>
void VisitWithMembers(KXDRAW_GOB& gob, const Visitor& visit) {
    visit(gob);
    for (KXDRAW_GOB* member = gob.firstMember; member; member = member->next)
        VisitWithMembers(*member, visit);
}

}  // namespace surface
