// The presentation styles: each lays the columns of a draft out.
#pragma once

#include "engine/object/processing.h"
#include "newobject/draft.h"

namespace newobject {

constexpr int kMargin = 10;

// ---- Labels over columns ----
void LayTabular(Draft& draft);
void LayGrid(Draft& draft);
void LayCrosstabBase(Draft& draft);  // the rows that a crosstab is made of
void LayNUp(Draft& draft);
void LayGroup(Draft& draft);
// Nobody wants to look for the end of a long text: its row grows.
void GrowWithText(const Draft& draft, const Column& column, int width, zve::Element& field,
                  zve::Element& detail);

// ---- Fields of one row ----
void LayForm(Draft& draft);
void LayLabel(Draft& draft);
void LayRichText(Draft& draft);

// ---- Objects that fill the whole ----
void LayGraph(Draft& draft);
void LayNested(Draft& draft);
void LayOle(Draft& draft);

using zve::Processing;
void SetProcessing(Draft& draft, Processing processing);

}  // namespace newobject
