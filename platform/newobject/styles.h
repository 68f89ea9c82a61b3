// The presentation styles: each lays the columns of a draft out.
#pragma once

#include "engine/object/processing.h"
#include "newobject/draft.h"

namespace newobject {

constexpr int kMargin = 10;

// ---- Labels over columns ----
struct Stand;
constexpr int kAir = 4;  // above and below a row's texts
void LayTabular(Draft& draft);
void LayGrid(Draft& draft);
void LayCrosstabBase(Draft& draft);  // the rows that a crosstab is made of
void LayNUp(Draft& draft);
void LayGroup(Draft& draft);
// Nobody wants to look for the end of a long text: its row grows.
void GrowWithText(const Draft& draft, const Column& column, int width, zve::Element& field,
                  zve::Element& detail);
// The detail band with a field for each column. `block`: of several rows in it, from 1; 0: there is one.
void LayValues(Draft& draft, const std::vector<Stand>& stands, int block = 0);
int LayRuledLabels(Draft& draft, const std::vector<Stand>& stands, int top);  // answers where the header ends

// ---- Fields of one row ----
void LayForm(Draft& draft);
void LayLabel(Draft& draft);
void LayRichText(Draft& draft);

// ---- Objects that fill the whole ----
constexpr Box kWhole{0, 0, 640, 400};
void LayNoBands(Draft& draft);
void LayGraph(Draft& draft);
void LayNested(Draft& draft);
void LayOle(Draft& draft);

using zve::Processing;
void SetProcessing(Draft& draft, Processing processing);

}  // namespace newobject
