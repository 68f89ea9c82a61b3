// What the object's labels measure, and how the layout follows.
#pragma once

#include "dialogs/presentation/label_options.h"
#include "painter/object/painter.h"

// In inches or centimetres, also where the object has other units.
PZV_LABELSPEC pzvLabelSpecOf(const PZV_PAINTER& painter);
// A stock: in which order its labels are filled stays, and so does the layout.
void pzvGiveLabels(PZV_PAINTER& painter, const PZV_LABELSPEC& stock);
// All of it, as one step.
void pzvSetLabels(PZV_PAINTER& painter, const PZV_LABELSPEC& labels);

// The detail is as high as a label.
void pzvFitDetailToLabel(PZV_PAINTER& painter);
// Ends what begins on the label at its right edge; of other objects nothing.
void pzvEndAtLabelsEdge(const PZV_PAINTER& painter, RECT& rect);
// What reaches over the edge would be printed over the next label; the person is told what was cut.
void pzvCutFieldsAtLabel(PZV_PAINTER& painter);
