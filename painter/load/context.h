// What the builders of controls share while an object is loaded.
#pragma once

#include <string>
#include <unordered_set>

#include "engine/engine.h"
#include "painter/object/painter.h"

struct PZV_LOADCONTEXT {
    PZV_PAINTER& painter;
    const ZVE_OBJECT* object;
    HSECTION section = nullptr;  // of the current band, or a layer
    int top = 0;                 // of that band, report units
    // Names of controls yet to come: no unnamed control before them may take one.
    std::unordered_set<std::string> reservedNames{};
    HGOB lastGraph = nullptr;
    HGOB lastOle = nullptr;
};

// Makes the control and its place on the surface.
void BuildControl(PZV_LOADCONTEXT& context, const ZVE_CONTROL& control);

// ---- Steps that the builders share ----
// Absurd places stay where the surface can still reckon with them.
int SumWithin(int a, int b);
// The place on the surface of a control that stands there in its band.
RECT PlaceOnSurface(const PZV_LOADCONTEXT& context, const ZVE_PLACE& place);
PZV_CONTROL& MakeRecord(PZV_LOADCONTEXT& context, PZV_KIND kind, const ZVE_COMMONATTRS& attributes);
void ReadPlaceExpressions(const ZVE_PLACE& place, PZV_CONTROL& record);
// Gives the control the name that it has in the source, if it has one. A computed field's result type is
// known by then.
void GiveOwnName(PZV_LOADCONTEXT& context, PZV_CONTROL& record, const ZVE_ATTR& name);
// The same, or a new name.
void GiveName(PZV_LOADCONTEXT& context, PZV_CONTROL& record, const ZVE_ATTR& name);

HATTR FontOf(const PZV_LOADCONTEXT& context, const ZVE_FONT& font);
// Of the texts that stand for what can't be shown here.
HATTR PlaceholderFont(const PZV_PAINTER& painter);
HATTR BackgroundOf(const PZV_LOADCONTEXT& context, const ZVE_BACKGROUND& background);

using Builder = void (*)(PZV_LOADCONTEXT& context, const ZVE_CONTROL& control);
void BuildText(PZV_LOADCONTEXT& context, const ZVE_CONTROL& control);
void BuildGroupBox(PZV_LOADCONTEXT& context, const ZVE_CONTROL& control);
void BuildButton(PZV_LOADCONTEXT& context, const ZVE_CONTROL& control);
void BuildCompute(PZV_LOADCONTEXT& context, const ZVE_CONTROL& control);
void BuildColumn(PZV_LOADCONTEXT& context, const ZVE_CONTROL& control);
void BuildBitmap(PZV_LOADCONTEXT& context, const ZVE_CONTROL& control);
void BuildTableBlob(PZV_LOADCONTEXT& context, const ZVE_CONTROL& control);
void BuildReport(PZV_LOADCONTEXT& context, const ZVE_CONTROL& control);
void BuildOle(PZV_LOADCONTEXT& context, const ZVE_CONTROL& control);
void BuildLine(PZV_LOADCONTEXT& context, const ZVE_CONTROL& control);
void BuildRectangle(PZV_LOADCONTEXT& context, const ZVE_CONTROL& control);
void BuildEllipse(PZV_LOADCONTEXT& context, const ZVE_CONTROL& control);
void BuildRoundRectangle(PZV_LOADCONTEXT& context, const ZVE_CONTROL& control);
void BuildGraph(PZV_LOADCONTEXT& context, const ZVE_CONTROL& control);
void BuildCrosstab(PZV_LOADCONTEXT& context, const ZVE_CONTROL& control);
