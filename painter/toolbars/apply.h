// What a person chooses on the toolbars and in the Format menu goes to the selected controls, as one undo
// step, and to each of them only as far as it has such an attribute. Without a selection, fonts and colours
// are for the controls to come.
#pragma once

#include "host/frame.h"
#include "painter/object/painter.h"

void pzvApplyTextStyle(PZV_PAINTER& painter, const KXTEXTSTYLE& chosen);
void pzvApplyAlignment(PZV_PAINTER& painter, unsigned command);

// Shapes take the background's colour for their outline and the text's for their inside. Where no control
// takes a background, the band or the whole layout does.
enum class PZV_COLOR { BACKGROUND, TEXT };
void pzvApplyColour(PZV_PAINTER& painter, PZV_COLOR which, DWORD color);
// Fills the selected shapes: 0 to 5 hatched, 6 solid.
void pzvApplyFillPattern(PZV_PAINTER& painter, int hatch);

void pzvSetBorder(PZV_PAINTER& painter, unsigned command);
void pzvSetSlideAbove(PZV_PAINTER& painter, unsigned command);

// An option of the layout is on when all selected controls that know it have it. Toggled, all have it or
// none.
struct PZV_LAYOUTOPTION {
    zve::PropertyId property;
    const char* on;
    const char* off;
};
inline constexpr PZV_LAYOUTOPTION PZVOPT_AUTOSIZEHEIGHT{"height.autosize", "yes", "no"};
inline constexpr PZV_LAYOUTOPTION PZVOPT_SLIDELEFT{"slideleft", "yes", "no"};
inline constexpr PZV_LAYOUTOPTION PZVOPT_NEWSPAPERCOLUMN{"hidesnaked", "1", "0"};
bool pzvHasLayoutOption(const PZV_PAINTER& painter, const PZV_LAYOUTOPTION& option);
void pzvToggleLayoutOption(PZV_PAINTER& painter, const PZV_LAYOUTOPTION& option);

// Of the values in a column or computed field; None for other controls.
zve::Type pzvShownType(const PZV_PAINTER& painter, const PZV_CONTROL& control);
// Whether a display format for that type of value fits what the control shows.
bool pzvTakesFormat(const PZV_PAINTER& painter, const PZV_CONTROL& control, zve::Type type);
// With its kind (see pzvNamedFormat): the kind alone where the selected ones have several formats, and
// nothing where they show several kinds of values.
std::string pzvSelectedFormat(const PZV_PAINTER& painter);
void pzvApplyFormat(PZV_PAINTER& painter, const std::string& format, zve::Type type);
