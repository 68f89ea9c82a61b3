// Brings the layout and the object's expressions in line with a table whose columns changed. Nothing that the
// person wrote is dropped without a word: what is no longer valid is kept as a comment.
#pragma once

#include "painter/object/painter.h"

// Brings layout and expressions in line with a changed table. Entries are the new numbers of the columns, by
// their old ones; -1 for a column that is gone.
void pzvApplyColumnMap(PZV_PAINTER& painter, const std::vector<int>& map);
