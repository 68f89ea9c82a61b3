#include <algorithm>
#include <array>

#include "resources/tables.h"

namespace {

constexpr MenuItemTemplate separator(int depth) {
    return {depth, "", 0, 0};
}

// The host puts its own items (New, Open, Close, Exit) round the File menu's and adds Window and Help.
constexpr MenuItemTemplate painterMenu[] = {
    {0, "&File"},
    {1, "&Save\tCtrl+S", 1452, 1452},
    {1, "Save &As...", 3009},
    {1, "Save Al&l", 167},
    separator(1),
    {1, "Open File...", 3139},
    {1, "Save As File...", 3140},
    {1, "Save &Rows As...", 20007},
    {1, "S&end...", 20010},
    separator(1),
    {1, "Print Pre&view", 20004},
    {1, "Print Preview R&ulers", 20005},
    {1, "Print Preview &Zoom...", 20006},
    {1, "&HTML Preview", 20028},
    {1, "&Print Definition...\tCtrl+P", 1438, 1438},

    {0, "&Edit"},
    {1, "&Undo\tCtrl+Z", 1258, 1258},
    {1, "&Redo\tCtrl+Y", 1348, 1348},
    separator(1),
    {1, "Cu&t\tCtrl+X", 1260, 1260},
    {1, "&Copy\tCtrl+C", 1262, 1262},
    {1, "&Paste\tCtrl+V", 1264, 1264},
    {1, "Duplicate", 20027},
    {1, "&Delete\tDel", 1266, 1266},
    {1, "Delete Row", 1934, 1934},
    {1, "Delete All Rows", 2012},
    separator(1),
    {1, "&Select"},
    {2, "&Select All\tCtrl+A", 1268},
    {2, "Select &Above\tCtrl+Up Arrow", 3091},
    {2, "Select &Below\tCtrl+Down Arrow", 3092},
    {2, "Select &Left\tCtrl+Left Arrow", 3089},
    {2, "Select &Right\tCtrl+Right Arrow", 3090},
    {2, "Select &Columns", 3036},
    {2, "Select &Text", 3037},
    separator(1),
    {1, "&Find...\tCtrl+F", 20001},
    {1, "Find Next\tF3", 20002},
    {1, "Find Previous\tShift+F3", 20003},
    {1, "R&eplace...\tCtrl+H", 20008},
    separator(1),
    {1, "&Go To"},
    {2, "Edit Focus", 3080},
    {2, "Object Focus", 3081},

    {0, "&View"},
    {1, "Design", 3155},
    {1, "Preview", 3158},
    {1, "Column Specifications", 3159},
    {1, "Data", 3160},
    {1, "Control List", 3161},
    {1, "XML", 3162},
    {1, "Properties", 3156},

    {0, "&Insert"},
    {1, "C&ontrol"},
    {2, "&Text", 1420, 1420},
    {2, "&Column", 1742, 1742},
    {2, "Computed &Field", 1738, 1738},
    separator(2),
    {2, "P&icture", 1436, 1436},
    {2, "&Line", 1398, 1398},
    {2, "O&val", 1404, 1404},
    {2, "&Rectangle", 1410, 1410},
    {2, "Ro&und Rectangle", 1412, 1412},
    {2, "Group Bo&x", 1394, 1394},
    {2, "&Button", 1392, 1392},
    separator(2),
    {2, "&Graph", 1432, 1432},
    {2, "R&eport", 1756, 1756},
    {2, "&OLE Object", 1442, 1442},
    {2, "OLE &Database Blob", 1800, 1800},
    separator(1),
    {1, "Su&m", 1744, 1744},
    {1, "Cou&nt", 1796, 1796},
    {1, "&Average", 1798, 1798},
    separator(1),
    {1, "&Page n of n", 1748, 1748},
    {1, "Toda&y()", 1750, 1750},
    separator(1),
    {1, "File", 20025},
    {1, "Row", 1546, 1546},

    {0, "F&ormat"},
    {1, "Bring to &Front", 3017},
    {1, "Send to &Back", 3018},
    separator(1),
    {1, "&Currency", 1752, 1752},
    {1, "&Percent", 1754, 1754},
    separator(1),
    {1, "Modify Report", 3141},
    separator(1),
    {1, "Autosize Height", 1808, 1808},
    {1, "No Slide Above", 1812, 1812},
    {1, "Slide All Above", 1804, 1804},
    {1, "Slide Direct Above", 1806, 1806},
    {1, "Slide Left", 1802, 1802},
    {1, "Newspaper column", 1810, 1810},
    {1, "Bo&rder"},
    {2, "None", 1760, 1760},
    {2, "Underline", 1762, 1762},
    {2, "Box", 1764, 1764},
    {2, "Shadow Box", 1766, 1766},
    {2, "Resize", 1772, 1772},
    {2, "3D Raised", 1768, 1768},
    {2, "3D Lowered", 1770, 1770},
    separator(1),
    {1, "&Align"},
    {2, "Align left edges to first selected", 1774, 1774},
    {2, "Align center vertical to first selected", 1782, 1782},
    {2, "Align right edges to first selected", 1778, 1778},
    separator(2),
    {2, "Align top edges to first selected", 1780, 1780},
    {2, "Align center horizontal to first selected", 1776, 1776},
    {2, "Align bottom edges to first selected", 1784, 1784},
    {1, "&Space"},
    {2, "Space evenly horizontally", 1786, 1786},
    {2, "Space evenly vertically", 1788, 1788},
    {1, "Si&ze"},
    {2, "Make all widths same as first selected", 1790, 1790},
    {2, "Make all heights same as first selected", 1792, 1792},
    {2, "Make all heights and widths same as first selected", 1816, 1816},
    separator(1),
    {1, "&Tab Order", 1468, 1468},

    {0, "&Design"},
    {1, "&Data Source...", 1274, 1274},
    {1, "Cross&tab...", 20009},
    separator(1),
    {1, "&Custom Colors...", 3112},
    {1, "&Options...", 1322},
    {1, "&Query Governor...", 3106},
    separator(1),
    {1, "&Zoom...", 20012},
    {1, "Header/&Footer", 20011},
    {1, "P&roperties...", 20024},

    {0, "&Rows"},
    {1, "&Retrieve\tCtrl+R", 1994, 1994},
    {1, "&Update", 1996, 1996},
    {1, "&Import...", 2014},
    {1, "&Described...", 20026},
    separator(1),
    {1, "&Filter...", 2130, 2130},
    {1, "&Sort...", 2136, 2136},
    {1, "Suppress Repeating &Values...", 3082},
    separator(1),
    {1, "Rows As &Needed", 3087},
    {1, "Rows to &Disk", 3088},
    {1, "Prompt for &Criteria...", 3137},
    separator(1),
    {1, "Update &Properties...", 3068},
    {1, "S&tored Procedure Update...", 3070},
    separator(1),
    {1, "Create &Group...", 3350},
    {1, "D&elete Group"},
    {2, "1", 3351},
    {1, "Ed&it Group"},
    {2, "1...", 3352},
};

// What most selections offer, below what is their own.
constexpr std::array controlItems = {
    MenuItemTemplate{1, "Cu&t\tCtrl+X", 1260, 1260},
    MenuItemTemplate{1, "&Copy\tCtrl+C", 1262, 1262},
    MenuItemTemplate{1, "&Delete\tDel", 1266, 1266},
    MenuItemTemplate{1, "Duplicate", 20027},
    separator(1),
    MenuItemTemplate{1, "Bring to &Front", 3017},
    MenuItemTemplate{1, "Send to &Back", 3018},
    separator(1),
    MenuItemTemplate{1, "P&roperties...", 20024},
};
template <std::size_t Count>
constexpr auto withControlItems(const MenuItemTemplate (&own)[Count]) {
    std::array<MenuItemTemplate, Count + controlItems.size()> items;
    std::ranges::copy(controlItems, std::ranges::copy(own, items.begin()).out);
    return items;
}
constexpr auto controlMenu = withControlItems({{0, "Control"}});
constexpr auto pictureMenu = withControlItems({{0, "Picture"}, {1, "Original Size", 3207}, separator(1)});
constexpr auto reportMenu = withControlItems({{0, "Report"}, {1, "&Modify Report...", 3141}, separator(1)});
constexpr MenuItemTemplate graphObjectMenu[] = {
    {0, "Graph"},
    {1, "&Paste\tCtrl+V", 1264, 1264},
    {1, "P&roperties...", 20024},
};
constexpr MenuItemTemplate oleMenu[] = {
    {0, "OLE"},
    {1, "Cu&t\tCtrl+X", 1260, 1260},
    {1, "&Copy\tCtrl+C", 1262, 1262},
    {1, "&Delete\tDel", 1266, 1266},
    separator(1),
    {1, "&Insert...", 3143},
    {1, "&Open...", 3146},
    {1, "Cl&ear", 3142},
    {1, "Paste &Special...", 3147},
    {1, "Pin Data...", 3022},
    separator(1),
    {1, "P&roperties...", 20024},
};
constexpr MenuItemTemplate oleObjectMenu[] = {
    {0, "OLE"},          {1, "&Insert...", 3143},        {1, "&Open...", 3146},
    {1, "Cl&ear", 3142}, {1, "Paste &Special...", 3147}, {1, "Pin Data...", 3022},
    separator(1),        {1, "P&roperties...", 20024},
};
constexpr MenuItemTemplate groupBandMenu[] = {
    {0, "Group"},
    {1, "&Delete", 3023},
    {1, "P&roperties...", 20024},
};
constexpr MenuItemTemplate propertiesMenu[] = {
    {0, "Object"},
    {1, "P&roperties...", 20024},
};
constexpr MenuItemTemplate pasteMenu[] = {
    {0, "Object"},
    {1, "&Paste\tCtrl+V", 1264, 1264},
    separator(1),
    {1, "P&roperties...", 20024},
};
constexpr MenuItemTemplate crosstabMenu[] = {
    {0, "Object"},
    {1, "&Crosstab...", 20009},
    separator(1),
    {1, "P&roperties...", 20024},
};
constexpr MenuItemTemplate richTextMenu[] = {
    {0, "Text"},  {1, "&Paste\tCtrl+V", 1264, 1264}, {1, "&Insert File...", 3124},
    separator(1), {1, "P&roperties...", 3130},
};

// What all views of rows offer, above what is their own.
constexpr std::array gridItems = {
    MenuItemTemplate{1, "Find...", 20001},
    MenuItemTemplate{1, "Find Next", 20002},
    MenuItemTemplate{1, "Find Previous", 20003},
    separator(1),
    MenuItemTemplate{1, "&First Page", 2000},
    MenuItemTemplate{1, "&Prior Page", 2004},
    MenuItemTemplate{1, "&Next Page", 2002},
    MenuItemTemplate{1, "&Last Page", 2006},
    separator(1),
};
template <std::size_t Count>
constexpr auto withGridItems(const MenuItemTemplate (&own)[Count]) {
    std::array<MenuItemTemplate, 1 + gridItems.size() + Count> items{MenuItemTemplate{0, "Rows"}};
    std::ranges::copy(own, std::ranges::copy(gridItems, items.begin() + 1).out);
    return items;
}
constexpr MenuItemTemplate insertRow{1, "Insert Row", 1546};
constexpr MenuItemTemplate appendRow{1, "Append Row", 20030};
constexpr MenuItemTemplate deleteRow{1, "Delete Row", 1934};
constexpr MenuItemTemplate deleteAllRows{1, "Delete All Rows", 2012};
constexpr MenuItemTemplate expression{1, "Expression...", 3204};
constexpr MenuItemTemplate shareData{1, "ShareData", 20013};
constexpr auto selectedColumnsMenu = withGridItems({expression});
constexpr auto columnsMenu = withGridItems({insertRow, appendRow, deleteRow, separator(1), expression});
constexpr auto procedureColumnsMenu = withGridItems({insertRow,
                                                     appendRow,
                                                     deleteRow,
                                                     separator(1),
                                                     {1, "Stored Procedure...", 3205},
                                                     separator(1),
                                                     expression});
constexpr auto dataMenu = withGridItems(
    {insertRow, appendRow, deleteRow, deleteAllRows, separator(1), {1, "Retrieve", 1994}, shareData});
constexpr auto enteredDataMenu =
    withGridItems({insertRow, appendRow, deleteRow, deleteAllRows, separator(1), shareData});

// ---- XML templates ----
constexpr MenuItemTemplate rootElementMenu[] = {
    {0, "RMB"},
    {1, "&Edit", 3266},
    {1, "Edit/Add A&ttribute...", 3267},
    separator(1),
    {1, "&Add Child"},
    {2, "&Element", 3268},
    {2, "&Zevoform Control Reference...", 3269},
    {2, "Zevoform E&xpression...", 3270},
    {2, "&Text", 3271},
    {2, "&CDATA Section...", 3272},
    {2, "Co&mment", 3273},
    {2, "&Processing Instruction", 3274},
    {1, "&Insert Before"},
    {2, "&XML Declaration...", 3263},
    {2, "&Document Type...", 3275},
    {2, "Co&mment", 3264},
    {2, "&Processing Instruction", 3265},
    separator(1),
    {1, "Schema &Options...", 3326},
};
// What stands among an element's children can have a neighbour.
constexpr MenuItemTemplate insertBeforeItems[] = {
    {1, "&Insert Before"},
    {2, "&Element", 3276},
    {2, "&Zevoform Control Reference", 3277},
    {2, "Zevoform E&xpression...", 3278},
    {2, "&Text", 3279},
    {2, "&CDATA Section", 3280},
    {2, "Co&mment", 3264},
    {2, "&Processing Instruction", 3265},
    separator(1),
};
template <std::size_t Above, std::size_t Below>
constexpr auto withInsertBefore(const MenuItemTemplate (&above)[Above],
                                const MenuItemTemplate (&below)[Below]) {
    std::array<MenuItemTemplate, Above + std::size(insertBeforeItems) + Below> items;
    std::ranges::copy(below,
                      std::ranges::copy(insertBeforeItems, std::ranges::copy(above, items.begin()).out).out);
    return items;
}
constexpr auto contentMenu =
    withInsertBefore({{0, "RMB"}, {1, "&Edit", 3282}, separator(1)}, {{1, "&Delete", 3283}});
constexpr auto elementMenu = withInsertBefore(
    {{0, "RMB"},
     {1, "&Edit", 3266},
     {1, "Edit/Add A&ttribute...", 3267},
     separator(1),
     {1, "&Add Child"},
     {2, "&Element", 3268},
     {2, "&Zevoform Control Reference", 3269},
     {2, "Zevoform E&xpression...", 3270},
     {2, "&Text", 3271},
     {2, "&CDATA Section", 3272},
     {2, "Co&mment", 3273},
     {2, "&Processing Instruction", 3274}},
    {{1, "&Starts Detail", 3281}, {1, "Starts &Group Header", 3284}, separator(1), {1, "&Delete", 3283}});
constexpr MenuItemTemplate templateMenu[] = {
    {0, "RMB"},   {1, "&New", 3254},  {1, "New Default", 3255}, separator(1),         {1, "&Open...", 3256},
    separator(1), {1, "&Save", 3257}, {1, "Save &As...", 3258}, {1, "&Delete", 3259},
};
constexpr MenuItemTemplate declarationMenu[] = {
    {0, "RMB"},
    {1, "&Edit...", 3261},
    separator(1),
    {1, "&Delete", 3283},
};
constexpr MenuItemTemplate documentTypeMenu[] = {
    {0, "RMB"},
    {1, "&Edit...", 3262},
    separator(1),
    {1, "&Insert Before"},
    {2, "&XML Declaration...", 3263},
    {2, "Co&mment", 3264},
    {2, "&Processing Instruction", 3265},
    separator(1),
    {1, "&Delete", 3283},
};
constexpr MenuItemTemplate storedTemplateMenu[] = {
    {0, "RMB"},
    {1, "&Delete", 3259},
};
constexpr MenuItemTemplate previewMenu[] = {
    {0, "RMB"},
    {1, "Find...", 20001},
    {1, "Find Next", 20002},
    {1, "Find Previous", 20003},
    separator(1),
    {1, "First Page", 2000},
    {1, "Next Page", 2002},
    {1, "Prior Page", 2004},
    {1, "Last Page", 2006},
    separator(1),
    insertRow,
    deleteRow,
    deleteAllRows,
    separator(1),
    {1, "Save Rows As...", 20007},
    separator(1),
    {1, "Retrieve", 1994},
};

struct Menu {
    unsigned id;
    MenuTemplate menu;
};
constexpr Menu menus[] = {
    {3000, {painterMenu}},
    {3117, {painterMenu}},
    {3107, {controlMenu}},
    {3189, {pictureMenu}},
    {3110, {graphObjectMenu}},
    {3138, {reportMenu}},
    {3148, {oleMenu}},
    {3150, {oleObjectMenu}},
    {3114, {pasteMenu}},
    {3026, {groupBandMenu}},
    {3027, {propertiesMenu}},
    {3154, {pasteMenu}},
    {3145, {pasteMenu}},
    {3116, {pasteMenu}},
    {3144, {crosstabMenu}},
    {3115, {pasteMenu}},
    {3127, {richTextMenu}},
    {3128, {richTextMenu}},
    {3129, {richTextMenu}},
    {3182, {selectedColumnsMenu}},
    {3185, {columnsMenu}},
    {3187, {procedureColumnsMenu}},
    {3183, {dataMenu}},
    {3186, {enteredDataMenu}},
    {3190, {rootElementMenu}},
    {3191, {contentMenu}},
    {3192, {elementMenu}},
    {3193, {templateMenu}},
    {3194, {declarationMenu}},
    {3195, {documentTypeMenu}},
    {3196, {storedTemplateMenu}},
    {5050, {previewMenu}},
};

constexpr AcceleratorEntry painterKeys[] = {
    {.key = 'S', .control = true, .command = 1452},
    {.key = 'P', .control = true, .command = 1438},
    {.key = 'Z', .control = true, .command = 1258},
    {.key = 'Y', .control = true, .command = 1348},
    {.key = 'X', .control = true, .command = 1260},
    {.key = 'C', .control = true, .command = 1262},
    {.key = 'V', .control = true, .command = 1264},
    {.key = 'A', .control = true, .command = 1268},
    {.key = VK_LEFT, .control = true, .command = 3089},
    {.key = VK_RIGHT, .control = true, .command = 3090},
    {.key = VK_UP, .control = true, .command = 3091},
    {.key = VK_DOWN, .control = true, .command = 3092},
    {.key = 'F', .control = true, .command = 20001},
    {.key = 'H', .control = true, .command = 20008},
    {.key = VK_F1 + 2, .command = 20002},
    {.key = VK_F1 + 2, .shift = true, .command = 20003},
    {.key = 'R', .control = true, .command = 1994},
};

}  // namespace

const MenuTemplate* resourceMenu(unsigned id) {
    for (const Menu& menu : menus)
        if (menu.id == id) return &menu.menu;
    return resourceRunMenu(id);
}

std::span<const AcceleratorEntry> resourceAccelerators(unsigned id) {
    return id == 3000 ? painterKeys : resourceRunKeys(id);
}
