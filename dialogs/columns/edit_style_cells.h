// An edit style as rows of texts: in the pane that its dialog shows for its kind, and as the database's
// catalogue takes it.
#pragma once

#include "dialogs/form/fields.h"
#include "runtime/catalogue/catalogue.h"

forms::Grid::Cells pzvCellsOf(const PZV_EDITSTYLE& style);
// Into a style of the kind that the cells are for.
void pzvReadCells(const forms::Grid::Cells& cells, PZV_EDITSTYLE& style);

std::vector<PZV_ESDEFROW> pzvDefinitionOf(const PZV_EDITSTYLE& style, bool isNew);
