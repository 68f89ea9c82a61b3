// What new controls say before a person changes them, and how they come onto the surface.
#pragma once

#include "dialogs/columns/large_object.h"
#include "painter/parts/saved.h"

// Each stands at the surface's top left, in the size that its kind begins with. Looks come from the painter's
// defaults.
PZV_SAVEDCONTROL pzvNewText(const PZV_PAINTER& painter, const std::string& text);
PZV_SAVEDCONTROL pzvNewColumn(const PZV_PAINTER& painter, int number, int rowInDetail);
// As large as a sample of what it will show.
PZV_SAVEDCONTROL pzvNewCompute(const PZV_PAINTER& painter, const std::string& expression,
                               std::string_view sample);
PZV_SAVEDCONTROL pzvNewToday(PZV_PAINTER& painter);
PZV_SAVEDCONTROL pzvNewPageNumber(PZV_PAINTER& painter);
// The expression that shows "Page 1 of 9".
std::string pzvPageExpression(const std::string& page = "page()", const std::string& count = "pageCount()");
int pzvUsualWidth(const PZV_PAINTER& painter);  // in pixels, of a field of which nothing else is known
// In a crosstab a field made from a column that repeats, repeats with it.
bool pzvRepeats(const PZV_PAINTER& painter, const std::string& expression);
PZV_SAVEDCONTROL pzvNewButton(const PZV_PAINTER& painter);
PZV_SAVEDCONTROL pzvNewGroupBox(PZV_PAINTER& painter);
PZV_SAVEDCONTROL pzvNewLine(const PZV_PAINTER& painter);
PZV_SAVEDCONTROL pzvNewShape(const PZV_PAINTER& painter, PZV_KIND kind);
PZV_SAVEDCONTROL pzvNewPicture(const PZV_PAINTER& painter, const std::string& file);
PZV_SAVEDCONTROL pzvNewGraph(const PZV_PAINTER& painter);  // shows nothing yet
// Without an object of another program: that comes later, or never.
PZV_SAVEDCONTROL pzvNewOle(const PZV_PAINTER& painter);
PZV_SAVEDCONTROL pzvNewBlob(const PZV_PAINTER& painter, const PZV_LARGEOBJECT& object);
PZV_SAVEDCONTROL pzvNewReport(const PZV_PAINTER& painter, const std::string& entry);
// A new text fills the column of the grid in which it begins.
void pzvFillGridColumn(const PZV_PAINTER& painter, RECT& rect);

// What grows or slides up in the band would else be printed over a new control that stands below it. That
// does as its line does: no label leaves its field.
void pzvSlideBelowOthers(const PZV_PAINTER& painter, PZV_SAVEDCONTROL& added);
// Part of an edit: the control becomes one more on the surface, under its own name where that is free. Null
// when its band is gone.
PZV_CONTROL* pzvAddControl(PZV_PAINTER& painter, PZV_SAVEDCONTROL added);
// Whether it gets a column of the grid with that, for which others make room.
bool pzvMakesGridColumn(const PZV_PAINTER& painter, const PZV_SAVEDCONTROL& control);
void pzvMakeGridColumn(const PZV_PAINTER& painter, PZV_SAVEDCONTROL& field);
void pzvStandInGridColumn(const PZV_PAINTER& painter, PZV_SAVEDCONTROL& field);
// The same for the heading of a field in a grid; nothing for any other field. It looks like that of another
// one, and says the column's name unless a text is given.
void pzvAddHeading(PZV_PAINTER& painter, const PZV_CONTROL& field, const PZV_CONTROL* like = nullptr,
                   std::string text = {});
// What the text needs there where it has one line only; 0: it has more.
int pzvWidthOfHeading(const PZV_PAINTER& painter, const PZV_CONTROL& like, const std::string& text);

// Part of an edit: the band becomes as high as what stands there needs.
void pzvMakeRoom(const PZV_PAINTER& painter, const KXDRAW_PLACE& place);

// Font, colours and border of another control.
void pzvCopyLooks(PZV_SAVEDCONTROL& control, const PZV_CONTROL& like);
