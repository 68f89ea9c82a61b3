#include <algorithm>

#include "painter/commands/handlers.h"

namespace {

using enum PZV_STYLE;
using Painter = const PZV_PAINTER&;

bool Always(Painter) {
    return true;
}
bool IsUnzoomed(Painter painter) {
    return kxDrawZoom(painter.surface, 0) == 100;
}
bool HasSelection(Painter painter) {
    return painter.current != nullptr;
}
bool CanArrange(Painter painter) {
    return painter.current && !painter.tabOrderMode && IsUnzoomed(painter);
}
bool HasSeveral(Painter painter) {
    return pzvKindOf(painter, painter.current) == PZV_KIND::SELECTION;
}
bool HasThree(Painter painter) {
    if (!HasSeveral(painter)) return false;
    HGOB gob = kxDrawGetGroupFirst(painter.surface, painter.current);
    for (int i = 0; i < 2 && gob; ++i) gob = kxDrawGetGroupNext(painter.surface, gob);
    return gob != nullptr;
}

bool IsNumericType(int type) {
    constexpr int kNumericTypes[] = {2, 10, 11, 12, 13};
    return std::ranges::find(kNumericTypes, type) != std::end(kNumericTypes);
}
bool IsNumeric(Painter painter, HGOB gob) {
    PZV_CONTROL* control = pzvControlOf(painter, gob);
    if (!control || !painter.object) return false;
    if (const auto* compute = control->is<PZV_COMPUTEPART>()) return IsNumericType(compute->resultType);
    const auto* column = control->is<PZV_COLUMNPART>();
    const auto& columns = painter.object->table.columns;
    return column && column->columnNumber >= 0 && column->columnNumber < std::ssize(columns) &&
           IsNumericType(columns[static_cast<std::size_t>(column->columnNumber)].type);
}
// Of several controls the first three are looked at.
bool HasNumber(Painter painter) {
    if (!HasSeveral(painter)) return IsNumeric(painter, painter.current);
    HGOB gob = kxDrawGetGroupFirst(painter.surface, painter.current);
    for (int i = 0; i < 3 && gob; ++i, gob = kxDrawGetGroupNext(painter.surface, gob))
        if (IsNumeric(painter, gob)) return true;
    return false;
}

bool HasReport(Painter painter) {
    return pzvKindOf(painter, painter.current) == PZV_KIND::REPORT;
}
bool HasText(Painter painter) {
    constexpr PZV_KIND kKinds[] = {PZV_KIND::TEXT, PZV_KIND::GRAPH, PZV_KIND::BUTTON, PZV_KIND::GROUPBOX};
    return std::ranges::find(kKinds, pzvKindOf(painter, painter.current)) != std::end(kKinds);
}
bool CanUndo(Painter painter) {
    return painter.undoStack->CanUndo();
}
bool CanRedo(Painter painter) {
    return painter.undoStack->CanRedo();
}
bool HasSelect(Painter painter) {
    return painter.object && painter.object->table.dataSource == ZVE_DATASOURCE::SELECT;
}
bool HasOneRowPerDetail(Painter painter) {
    return painter.object && painter.object->rowsPerDetail <= 1;
}
bool HasGroups(Painter painter) {
    return painter.object && !painter.object->groups.empty();
}
bool CanSaveAs(Painter painter) {
    return painter.object && !painter.saveAsRefused;
}
template <unsigned Command>
bool CanShow(Painter painter) {
    return pzvCanShowView(painter, Command);
}

bool Control(Painter painter, bool (*test)(const PZV_CONTROL&)) {
    const PZV_CONTROL* control = pzvControlOf(painter, painter.current);
    return control && test(*control);
}
bool AutosizesHeight(Painter painter) {
    return Control(painter, [](const PZV_CONTROL& control) { return control.autosizesHeight; });
}
bool SlidesLeft(Painter painter) {
    return Control(painter, [](const PZV_CONTROL& control) { return control.slideLeft; });
}
bool IsNewspaperColumn(Painter painter) {
    return Control(painter, [](const PZV_CONTROL& control) { return control.hideSnaked; });
}
template <PZV_SLIDEUP Slide>
bool SlidesUp(Painter painter) {
    return Control(painter, [](const PZV_CONTROL& control) { return control.slideUp == Slide; });
}
template <unsigned Command>
bool HasAlignment(Painter painter) {
    return painter.text.alignment == Command;
}
template <PZV_KIND Tool>
bool HasTool(Painter painter) {
    return painter.shownTool == Tool;
}
bool IsTabOrderMode(Painter painter) {
    return painter.tabOrderMode;
}
bool RetrievesAsNeeded(Painter painter) {
    return painter.object && painter.object->table.retrieveAsNeeded;
}
bool StoresOnDisk(Painter painter) {
    return painter.object && painter.object->table.storedOnDisk;
}

constexpr unsigned kRichText = pzvStyles({RICHTEXT});
constexpr unsigned kGrids = pzvStyles({GRID, CROSSTAB});
constexpr unsigned kNoRows = pzvStyles({LABEL, GRAPH, OLE});
constexpr unsigned kComposite = pzvStyles({COMPOSITE});
constexpr unsigned kNoAggregates = pzvStyles({LABEL, GRAPH, COMPOSITE, OLE, RICHTEXT});
constexpr unsigned DESIGN = PZVCMD_DESIGN;
constexpr unsigned TOOL = PZVCMD_TOOL;

constexpr PZV_COMMAND kCommands[] = {
    // File
    {1452},                              // Save
    {2308},                              // Save Report
    {3009, nullptr, CanSaveAs},          // Save As
    {3121, nullptr, CanSaveAs},          // Save Report As
    {167},                               // Save All, by the host with the command of each document
    {3139, pzvOpenFileCommand, Always},  // Open File
    {3140},                              // Save As File
    {20007},                             // Save Rows As
    {20028, nullptr, nullptr, pzvStyles({COMPOSITE, OLE})},  // HTML Preview
    {1438},                                                  // Print Definition
    {3122},                                                  // likewise

    // Edit
    {1258, pzvUndoCommand, CanUndo},
    {1348, pzvRedoCommand, CanRedo},
    {1260, nullptr, HasSelection, 0, nullptr, DESIGN},           // Cut
    {1262, nullptr, HasSelection, 0, nullptr, DESIGN},           // Copy
    {1264, nullptr, nullptr, 0, nullptr, DESIGN},                // Paste
    {20027, nullptr, HasSelection, kRichText, nullptr, DESIGN},  // Duplicate
    {1266, nullptr, HasSelection, 0, nullptr, DESIGN},           // Delete
    {1268, pzvSelectCommand, nullptr, kRichText, nullptr, TOOL},
    {3036, pzvSelectCommand, nullptr, kRichText, nullptr, TOOL},
    {3037, pzvSelectCommand, nullptr, kRichText, nullptr, TOOL},
    {3089, pzvSelectCommand, HasSelection, kRichText, nullptr, TOOL},
    {3090, pzvSelectCommand, HasSelection, kRichText, nullptr, TOOL},
    {3091, pzvSelectCommand, HasSelection, kRichText, nullptr, TOOL},
    {3092, pzvSelectCommand, HasSelection, kRichText, nullptr, TOOL},
    {20001, nullptr, nullptr, ~kRichText, nullptr, DESIGN},  // Find
    {20002, nullptr, nullptr, ~kRichText, nullptr, DESIGN},  // Find Next
    {20003, nullptr, nullptr, ~kRichText, nullptr, DESIGN},  // Find Previous
    {20008, nullptr, nullptr, ~kRichText, nullptr, DESIGN},  // Replace
    {3080, pzvEditFocusCommand, HasText, 0, nullptr, DESIGN},
    {3081, pzvObjectFocusCommand, nullptr, 0, nullptr, DESIGN},
    {600, pzvTextBoxCommand, HasText, 0, nullptr, TOOL},

    // View
    {3155, nullptr},  // the design view is always there
    {3158, pzvShowViewCommand, CanShow<3158>},
    {3159, pzvShowViewCommand, CanShow<3159>, pzvStyles({CROSSTAB, COMPOSITE})},
    {3160, pzvShowViewCommand, CanShow<3160>, pzvStyles({CROSSTAB, COMPOSITE})},
    {3161, pzvShowViewCommand, CanShow<3161>, kRichText},
    {3162, pzvShowViewCommand, CanShow<3162>},
    {3156, pzvShowViewCommand, CanShow<3156>, kRichText},

    // Insert
    {1386, pzvPointerToolCommand, nullptr, 0, HasTool<PZV_KIND::POINTER>, TOOL},
    {1420, nullptr, nullptr, kRichText, nullptr, TOOL},                                   // Text
    {1742, nullptr, nullptr, pzvStyles({CROSSTAB, COMPOSITE}), nullptr, TOOL},            // Column
    {1738, nullptr, nullptr, kComposite, nullptr, TOOL},                                  // Computed Field
    {1436, nullptr, nullptr, 0, nullptr, TOOL},                                           // Picture
    {1398, nullptr, nullptr, kRichText, nullptr, TOOL},                                   // Line
    {1404, nullptr, nullptr, kRichText, nullptr, TOOL},                                   // Oval
    {1410, nullptr, nullptr, kRichText, nullptr, TOOL},                                   // Rectangle
    {1412, nullptr, nullptr, kRichText, nullptr, TOOL},                                   // Round Rectangle
    {1394, nullptr, nullptr, kRichText, nullptr, TOOL},                                   // Group Box
    {1392, nullptr, nullptr, kRichText, nullptr, TOOL},                                   // Button
    {1432, nullptr, nullptr, pzvStyles({COMPOSITE, RICHTEXT}), nullptr, TOOL},            // Graph
    {1756, nullptr, nullptr, pzvStyles({LABEL, CROSSTAB, RICHTEXT}), nullptr, TOOL},      // Report
    {1442, nullptr, nullptr, kRichText, nullptr, TOOL},                                   // OLE Object
    {1800, nullptr, nullptr, pzvStyles({CROSSTAB, COMPOSITE, RICHTEXT}), nullptr, TOOL},  // Database Blob
    {1744, nullptr, nullptr, kNoAggregates, nullptr, TOOL},                               // Sum
    {1796, nullptr, nullptr, kNoAggregates, nullptr, TOOL},                               // Count
    {1798, nullptr, nullptr, kNoAggregates, nullptr, TOOL},                               // Average
    {1748, nullptr, nullptr, 0, nullptr, TOOL},                                           // Page n of n
    {1750, nullptr, nullptr, 0, nullptr, TOOL},                                           // Today()
    {20025, nullptr, nullptr, ~kRichText, nullptr, DESIGN},                               // File

    // Format
    {3017, pzvOrderCommand, CanArrange, 0, nullptr, DESIGN | TOOL},
    {3018, pzvOrderCommand, CanArrange, 0, nullptr, DESIGN | TOOL},
    {1752, nullptr, HasNumber, 0, nullptr, TOOL},    // Currency
    {1754, nullptr, HasNumber, 0, nullptr, TOOL},    // Percent
    {3141, nullptr, HasReport, 0, nullptr, DESIGN},  // Modify Report
    {1808, nullptr, CanArrange, 0, AutosizesHeight, TOOL},
    {1812, nullptr, CanArrange, 0, SlidesUp<PZV_SLIDEUP::NO>, TOOL},
    {1804, nullptr, CanArrange, 0, SlidesUp<PZV_SLIDEUP::ALLABOVE>, TOOL},
    {1806, nullptr, CanArrange, 0, SlidesUp<PZV_SLIDEUP::DIRECTLYABOVE>, TOOL},
    {1802, nullptr, CanArrange, 0, SlidesLeft, TOOL},
    {1810, nullptr, CanArrange, 0, IsNewspaperColumn, TOOL},
    {1760, nullptr, CanArrange, 0, nullptr, TOOL},  // the borders
    {1762, nullptr, CanArrange, 0, nullptr, TOOL},
    {1764, nullptr, CanArrange, 0, nullptr, TOOL},
    {1766, nullptr, CanArrange, 0, nullptr, TOOL},
    {1768, nullptr, CanArrange, 0, nullptr, TOOL},
    {1770, nullptr, CanArrange, 0, nullptr, TOOL},
    {1772, nullptr, CanArrange, 0, nullptr, TOOL},
    {1774, nullptr, HasSeveral, kGrids, nullptr, TOOL},     // align left edges
    {1782, nullptr, HasSeveral, kGrids, nullptr, TOOL},     // center vertical
    {1778, nullptr, HasSeveral, kGrids, nullptr, TOOL},     // right edges
    {1780, nullptr, HasSeveral, 0, nullptr, TOOL},          // top edges
    {1776, nullptr, HasSeveral, kGrids, nullptr, TOOL},     // center horizontal
    {1784, nullptr, HasSeveral, 0, nullptr, TOOL},          // bottom edges
    {1786, nullptr, HasThree, kGrids, nullptr, TOOL},       // space horizontally
    {1788, nullptr, HasThree, kGrids, nullptr, TOOL},       // space vertically
    {1790, nullptr, HasSeveral, kGrids, nullptr, TOOL},     // same widths
    {1792, nullptr, HasSeveral, 0, nullptr, TOOL},          // same heights
    {1816, nullptr, HasSeveral, 0, nullptr, TOOL},          // same heights and widths
    {1092, nullptr, nullptr, 0, HasAlignment<1092>, TOOL},  // left
    {1094, nullptr, nullptr, 0, HasAlignment<1094>, TOOL},  // centred
    {1096, nullptr, nullptr, 0, HasAlignment<1096>, TOOL},  // right
    {1098, nullptr, nullptr, 0, HasAlignment<1098>, TOOL},  // justified
    {1468, pzvTabOrderCommand, nullptr, ~pzvStyles({FORM, GRID}), IsTabOrderMode, TOOL},

    // Design
    {1274, nullptr, nullptr, kComposite},  // Data Source
    {20009, nullptr, nullptr, ~pzvStyles({CROSSTAB})},
    {3112, pzvCustomColorsCommand, nullptr, kRichText},
    {1322},  // Options
    {20012, pzvZoomCommand, nullptr, kRichText, nullptr, DESIGN},
    {20024, pzvShowViewCommand, CanShow<20024>, kRichText},

    // Rows
    {1994},                                                                 // Retrieve
    {2130, nullptr, nullptr, kComposite},                                   // Filter
    {2136, nullptr, nullptr, kComposite},                                   // Sort
    {3082, nullptr, HasOneRowPerDetail, kNoRows | kComposite | kRichText},  // Suppress Repeating Values
    {3087, pzvRowsOptionCommand, nullptr, pzvStyles({CROSSTAB, COMPOSITE}), RetrievesAsNeeded},
    {3088, pzvRowsOptionCommand, nullptr, 0, StoresOnDisk},
    {3137, nullptr, HasSelect},                                             // Prompt for Criteria
    {3068, nullptr, nullptr, kNoRows | pzvStyles({CROSSTAB, COMPOSITE})},   // Update Properties
    {3070, nullptr, nullptr, kNoRows | pzvStyles({CROSSTAB})},              // Stored Procedure Update
    {3350, nullptr, HasOneRowPerDetail, kNoRows | kComposite | kRichText},  // Create Group
    {3023},                                                                 // Delete Group
    {3351},  // the same of a group by its number
    {3352, pzvEditGroupCommand, HasGroups},
    {1546},  // Insert Row
    {1934},  // Delete Row
    {1996},  // Save Changes to Database
    {2000},  // pages
    {2002},
    {2004},
    {2006},

    // Context menus
    {3207, nullptr, HasSelection, 0, nullptr, DESIGN},  // Original Size
    {3142, nullptr, HasSelection, 0, nullptr, DESIGN},  // OLE: Clear
    {3143, nullptr, HasSelection, 0, nullptr, DESIGN},  // Insert
    {3146, nullptr, HasSelection, 0, nullptr, DESIGN},  // Open
    {3147, nullptr, HasSelection, 0, nullptr, DESIGN},  // Paste Special
    {3022, nullptr, HasSelection, 0, nullptr, DESIGN},  // Pin Data
    {3124, nullptr, nullptr, ~kRichText, nullptr, DESIGN},
    {3130, nullptr, nullptr, ~kRichText, nullptr, DESIGN},
};

}  // namespace

std::span<const PZV_COMMAND> pzvCommands() {
    return kCommands;
}

const PZV_COMMAND* pzvFindCommand(unsigned id) {
    const bool isGroups = id >= PZVCMD_FIRSTGROUP && id < PZVCMD_FIRSTGROUP + 2 * PZVCMD_MOSTGROUPS;
    if (isGroups) id = PZVCMD_FIRSTGROUP + (id - PZVCMD_FIRSTGROUP) % 2;
    const auto found = std::ranges::find(kCommands, id, &PZV_COMMAND::id);
    return found == std::end(kCommands) ? nullptr : &*found;
}

bool pzvIsCommandEnabled(const PZV_PAINTER& painter, const PZV_COMMAND& command) {
    if (!command.run) return false;
    if (painter.object && (command.notInStyles >> static_cast<int>(painter.style()) & 1)) return false;
    return command.enabled ? command.enabled(painter) : painter.object != nullptr;
}
