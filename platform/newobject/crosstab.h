// What a crosstab that is defined anew has from the one before.
#pragma once

#include <string>

#include "engine/access/rewrite.h"

struct ZVE_OBJECT;

namespace newobject {

// `madeBefore`: the layout that the definition before leads to. What else there was is a person's own. Tells
// people which of that is left out, as it speaks of columns that there aren't any more; empty: nothing.
std::string KeepChanges(ZVE_OBJECT& made, const ZVE_OBJECT& before, const ZVE_OBJECT& madeBefore);

// Font, colours and border, which all kinds of controls with a text have.
bool SaysLook(const zve::Attribute& attribute);

// How columns and controls are called in a layout that differs from another one in nothing else.
zve::ColumnChanges NamesFrom(const ZVE_OBJECT& before, const ZVE_OBJECT& now);
void Rename(ZVE_OBJECT& object, const zve::ColumnChanges& changes);

}  // namespace newobject
