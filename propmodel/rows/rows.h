// The tables of properties: what all controls have, what several kinds share, and what belongs to one.
#pragma once

#include "dialogs/columns/display_format.h"
#include "propmodel/property.h"

PZV_PROPERTIES pzvCommonProperties();
PZV_PROPERTIES pzvPlaceProperties();
PZV_PROPERTIES pzvFontProperties();
PZV_PROPERTIES pzvEscapementProperties();

PZV_PROPERTIES pzvTextProperties();
PZV_PROPERTIES pzvGroupBoxProperties();
PZV_PROPERTIES pzvButtonProperties();
PZV_PROPERTIES pzvBitmapProperties();
PZV_PROPERTIES pzvComputeProperties();
PZV_PROPERTIES pzvColumnProperties();
PZV_PROPERTIES pzvEditStyleProperties(std::uint32_t style);
PZV_PROPERTIES pzvShapeProperties();
PZV_PROPERTIES pzvCornerProperties();
PZV_PROPERTIES pzvLineProperties();
PZV_PROPERTIES pzvGraphProperties();
PZV_PROPERTIES pzvGraphDataProperties();
PZV_PROPERTIES pzvAxisProperties();
PZV_PROPERTIES pzvGraphTextProperties();
PZV_PROPERTIES
pzvNamedGraphProperties();  // of each axis and text by its full name; the view has no rows for them
PZV_PROPERTIES pzvReportProperties();
PZV_PROPERTIES pzvOleProperties();
PZV_PROPERTIES pzvBlobProperties();
PZV_PROPERTIES pzvBandProperties();
PZV_PROPERTIES pzvObjectProperties();
PZV_PROPERTIES pzvLabelProperties();
PZV_PROPERTIES pzvStyleProperties(PZV_STYLE style);  // what a presentation adds to the object's

// All that a control of the kind may have; of a column with its edit style.
std::vector<PZV_PROPERTIES> pzvTablesOf(PZV_KIND kind, std::uint32_t editStyle);
std::string pzvTypeNameOf(PZV_KIND kind, std::uint32_t editStyle);

// ---- What rows of several tables do ----
// In a grid columns stand side by side, and a crosstab has their widths too.
bool pzvStandsFree(const PZV_ITEM& item);
bool pzvHasOwnWidth(const PZV_ITEM& item);

// The text that the control shows, or the name of its picture's file.
bool pzvSetText(const PZV_ITEM& item, const PZV_PROPERTY& row, const std::string& value);
bool pzvIsOneOfMany(const PZV_ITEM& item);  // not the graph or OLE object that is the whole
void pzvListGroups(const PZV_ITEM& item, IKX_ChoiceList& list);
// name='expression' separated by "|"
bool pzvSetLinkArguments(const PZV_ITEM& item, const PZV_PROPERTY& row, const std::string& value);

// The colour behind a text or shape; transparent ones have a mode of their own.
std::string pzvTellBackground(const PZV_ITEM& item, const PZV_PROPERTY& row);
void pzvFollowBackground(const PZV_ITEM& item);

// Display formats for values of the engine's column type, and one of them as a sample shows it.
void pzvListFormats(int columnType, const std::string& present, IKX_ChoiceList& list);
std::string pzvSampleOf(const std::string& format, int columnType);
// One that can't show such values is refused, as in the dialog.
bool pzvSetFormat(const PZV_ITEM& item, const PZV_PROPERTY& row, const std::string& format, int columnType);
// Lets the row take a value of the type as people write it, and show it so; it is kept plain.
void pzvAskForValue(int type, IKX_ChoiceList& list);
