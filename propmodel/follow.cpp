/*
 * Chooses whose properties are published after a selection or a change: the object's, a band's or
 * those of a single HGOB. Without an object, or in the RICHTEXT style, pzvSelectObjectProperties
 * publishes nothing.
 */
#include "propmodel/follow.h"

#include "painter/selection/selection.h"
#include "propmodel/propmodel.h"

void pzvSelectObjectProperties(PZV_PAINTER& painter) {
    if (painter.object && painter.style() != PZV_STYLE::RICHTEXT) pzvPublishObjectSelection(painter);
}

namespace {

void ShowBandProperties(PZV_PAINTER& painter) {
    if (painter.selectedBand)
        pzvPublishBandSelection(painter, painter.selectedBand);
    else
        pzvSelectObjectProperties(painter);
}

}  // namespace

void pzvShowSelectionProperties(PZV_PAINTER& painter) {
    if (!painter.current)
        ShowBandProperties(painter);
    else if (pzvIsWholeObject(painter, painter.current))
        pzvSelectObjectProperties(painter);
    else
        pzvPublishSelection(painter, painter.current);
}

// In the GRAPH style a pointer to a null HGOB stands for the object, which a null pointer alone
// does not. A changed HGOB of another kind than GRAPH that isn't the whole object publishes
// nothing.
void pzvFollowChange(PZV_PAINTER& painter, const HGOB* changed) {
    const HGOB gob = changed ? *changed : nullptr;
    const bool isObject = changed && !gob && painter.style() == PZV_STYLE::GRAPH;
    if (isObject || pzvIsWholeObject(painter, gob))
        pzvSelectObjectProperties(painter);
    else if (!gob)
        ShowBandProperties(painter);
    else if (pzvKindOf(painter, gob) == PZV_KIND::GRAPH)
        pzvPublishSelection(painter, gob);
}
