#include <algorithm>
#include <array>

#include "host/commands.h"
#include "resources/menus.h"
#include "resources/tables.h"

namespace {

constexpr MenuItemTemplate separator(int depth) {
    return {depth, "", 0, 0};
}

// The host puts its own items (New, Open, Close, Exit) round the File menu's and adds Window and Help.
constexpr MenuItemTemplate painterMenu[] = {
    {0, "&File"},
    {1, "&Save\tCtrl+S", IDM_SAVE, IDM_SAVE},
    {1, "Save &As...", IDM_SAVE_AS},
    {1, "Save Al&l", IDM_SAVE_ALL},
    separator(1),
    {1, "Open File...", IDM_OPEN_FILE},
    {1, "Save As File...", IDM_SAVE_AS_FILE},
    {1, "Save &Rows As...", IDM_SAVE_ROWS_AS},
    {1, "S&end...", IDM_SEND},
    separator(1),
    {1, "Print Pre&view", IDM_PRINT_PREVIEW},
    {1, "Print Preview R&ulers", IDM_PRINT_PREVIEW_RULERS},
    {1, "Print Preview &Zoom...", IDM_PRINT_PREVIEW_ZOOM},
    {1, "&HTML Preview", IDM_HTML_PREVIEW},
    {1, "&Print Definition...\tCtrl+P", IDM_PRINT_DEFINITION, IDM_PRINT_DEFINITION},

    {0, "&Edit"},
    {1, "&Undo\tCtrl+Z", IDM_UNDO, IDM_UNDO},
    {1, "&Redo\tCtrl+Y", IDM_REDO, IDM_REDO},
    separator(1),
    {1, "Cu&t\tCtrl+X", IDM_CUT, IDM_CUT},
    {1, "&Copy\tCtrl+C", IDM_COPY, IDM_COPY},
    {1, "&Paste\tCtrl+V", IDM_PASTE, IDM_PASTE},
    {1, "Duplicate", IDM_DUPLICATE},
    {1, "&Delete\tDel", IDM_DELETE, IDM_DELETE},
    {1, "Delete Row", IDM_DELETE_ROW, IDM_DELETE_ROW},
    {1, "Delete All Rows", IDM_DELETE_ALL_ROWS},
    separator(1),
    {1, "&Select"},
    {2, "&Select All\tCtrl+A", IDM_SELECT_ALL},
    {2, "Select &Above\tCtrl+Up Arrow", IDM_SELECT_ABOVE},
    {2, "Select &Below\tCtrl+Down Arrow", IDM_SELECT_BELOW},
    {2, "Select &Left\tCtrl+Left Arrow", IDM_SELECT_LEFT},
    {2, "Select &Right\tCtrl+Right Arrow", IDM_SELECT_RIGHT},
    {2, "Select &Columns", IDM_SELECT_COLUMNS},
    {2, "Select &Text", IDM_SELECT_TEXT},
    separator(1),
    {1, "&Find...\tCtrl+F", IDM_FIND},
    {1, "Find Next\tF3", IDM_FIND_NEXT},
    {1, "Find Previous\tShift+F3", IDM_FIND_PREVIOUS},
    {1, "R&eplace...\tCtrl+H", IDM_REPLACE},
    separator(1),
    {1, "&Go To"},
    {2, "Edit Focus", IDM_EDIT_FOCUS},
    {2, "Object Focus", IDM_OBJECT_FOCUS},

    {0, "&View"},
    {1, "Design", IDM_DESIGN},
    {1, "Preview", IDM_PREVIEW},
    {1, "Column Specifications", IDM_COLUMN_SPECIFICATIONS},
    {1, "Data", IDM_DATA},
    {1, "Control List", IDM_CONTROL_LIST},
    {1, "XML", IDM_XML},
    {1, "Properties", IDM_PROPERTIES_3156},

    {0, "&Insert"},
    {1, "C&ontrol"},
    {2, "&Text", IDM_TEXT, IDM_TEXT},
    {2, "&Column", IDM_COLUMN, IDM_COLUMN},
    {2, "Computed &Field", IDM_COMPUTED_FIELD, IDM_COMPUTED_FIELD},
    separator(2),
    {2, "P&icture", IDM_PICTURE, IDM_PICTURE},
    {2, "&Line", IDM_LINE, IDM_LINE},
    {2, "O&val", IDM_OVAL, IDM_OVAL},
    {2, "&Rectangle", IDM_RECTANGLE, IDM_RECTANGLE},
    {2, "Ro&und Rectangle", IDM_ROUND_RECTANGLE, IDM_ROUND_RECTANGLE},
    {2, "Group Bo&x", IDM_GROUP_BOX, IDM_GROUP_BOX},
    {2, "&Button", IDM_BUTTON, IDM_BUTTON},
    separator(2),
    {2, "&Graph", IDM_GRAPH, IDM_GRAPH},
    {2, "R&eport", IDM_REPORT, IDM_REPORT},
    {2, "&OLE Object", IDM_OLE_OBJECT, IDM_OLE_OBJECT},
    {2, "OLE &Database Blob", IDM_OLE_DATABASE_BLOB, IDM_OLE_DATABASE_BLOB},
    separator(1),
    {1, "Su&m", IDM_SUM, IDM_SUM},
    {1, "Cou&nt", IDM_COUNT, IDM_COUNT},
    {1, "&Average", IDM_AVERAGE, IDM_AVERAGE},
    separator(1),
    {1, "&Page n of n", IDM_PAGE_N_OF_N, IDM_PAGE_N_OF_N},
    {1, "Toda&y()", IDM_TODAY, IDM_TODAY},
    separator(1),
    {1, "File", IDM_FILE},
    {1, "Row", IDM_ROW, IDM_ROW},

    {0, "F&ormat"},
    {1, "Bring to &Front", IDM_BRING_TO_FRONT},
    {1, "Send to &Back", IDM_SEND_TO_BACK},
    separator(1),
    {1, "&Currency", IDM_CURRENCY, IDM_CURRENCY},
    {1, "&Percent", IDM_PERCENT, IDM_PERCENT},
    separator(1),
    {1, "Modify Report", IDM_MODIFY_REPORT},
    separator(1),
    {1, "Autosize Height", IDM_AUTOSIZE_HEIGHT, IDM_AUTOSIZE_HEIGHT},
    {1, "No Slide Above", IDM_NO_SLIDE_ABOVE, IDM_NO_SLIDE_ABOVE},
    {1, "Slide All Above", IDM_SLIDE_ALL_ABOVE, IDM_SLIDE_ALL_ABOVE},
    {1, "Slide Direct Above", IDM_SLIDE_DIRECT_ABOVE, IDM_SLIDE_DIRECT_ABOVE},
    {1, "Slide Left", IDM_SLIDE_LEFT, IDM_SLIDE_LEFT},
    {1, "Newspaper column", IDM_NEWSPAPER_COLUMN, IDM_NEWSPAPER_COLUMN},
    {1, "Bo&rder"},
    {2, "None", IDM_BORDER_NONE, IDM_BORDER_NONE},
    {2, "Underline", IDM_BORDER_UNDERLINE, IDM_BORDER_UNDERLINE},
    {2, "Box", IDM_BORDER_BOX, IDM_BORDER_BOX},
    {2, "Shadow Box", IDM_BORDER_SHADOW_BOX, IDM_BORDER_SHADOW_BOX},
    {2, "Resize", IDM_BORDER_RESIZE, IDM_BORDER_RESIZE},
    {2, "3D Raised", IDM_BORDER_RAISED, IDM_BORDER_RAISED},
    {2, "3D Lowered", IDM_BORDER_LOWERED, IDM_BORDER_LOWERED},
    separator(1),
    {1, "&Align"},
    {2, "Align left edges to first selected", IDM_LEFT_EDGES, IDM_LEFT_EDGES},
    {2, "Align center vertical to first selected", IDM_CENTERS_VERTICAL, IDM_CENTERS_VERTICAL},
    {2, "Align right edges to first selected", IDM_RIGHT_EDGES, IDM_RIGHT_EDGES},
    separator(2),
    {2, "Align top edges to first selected", IDM_TOP_EDGES, IDM_TOP_EDGES},
    {2, "Align center horizontal to first selected", IDM_CENTERS_HORIZONTAL, IDM_CENTERS_HORIZONTAL},
    {2, "Align bottom edges to first selected", IDM_BOTTOM_EDGES, IDM_BOTTOM_EDGES},
    {1, "&Space"},
    {2, "Space evenly horizontally", IDM_SPACE_HORIZONTALLY, IDM_SPACE_HORIZONTALLY},
    {2, "Space evenly vertically", IDM_SPACE_VERTICALLY, IDM_SPACE_VERTICALLY},
    {1, "Si&ze"},
    {2, "Make all widths same as first selected", IDM_SAME_WIDTHS, IDM_SAME_WIDTHS},
    {2, "Make all heights same as first selected", IDM_SAME_HEIGHTS, IDM_SAME_HEIGHTS},
    {2, "Make all heights and widths same as first selected", IDM_SAME_SIZES, IDM_SAME_SIZES},
    separator(1),
    {1, "&Tab Order", IDM_TAB_ORDER, IDM_TAB_ORDER},

    {0, "&Design"},
    {1, "&Data Source...", IDM_DATA_SOURCE, IDM_DATA_SOURCE},
    {1, "Cross&tab...", IDM_CROSSTAB_20009},
    separator(1),
    {1, "&Custom Colors...", IDM_CUSTOM_COLORS},
    {1, "&Options...", IDM_OPTIONS},
    {1, "&Query Governor...", IDM_QUERY_GOVERNOR},
    separator(1),
    {1, "&Zoom...", IDM_ZOOM_20012},
    {1, "Header/&Footer", IDM_HEADER_FOOTER},
    {1, "P&roperties...", IDM_PROPERTIES_20024},

    {0, "&Rows"},
    {1, "&Retrieve\tCtrl+R", IDM_RETRIEVE, IDM_RETRIEVE},
    {1, "&Update", IDM_UPDATE, IDM_UPDATE},
    {1, "&Import...", IDM_IMPORT},
    {1, "&Described...", IDM_DESCRIBED},
    separator(1),
    {1, "&Filter...", IDM_FILTER, IDM_FILTER},
    {1, "&Sort...", IDM_SORT, IDM_SORT},
    {1, "Suppress Repeating &Values...", IDM_SUPPRESS_REPEATING_VALUES},
    separator(1),
    {1, "Rows As &Needed", IDM_ROWS_AS_NEEDED},
    {1, "Rows to &Disk", IDM_ROWS_TO_DISK},
    {1, "Prompt for &Criteria...", IDM_PROMPT_FOR_CRITERIA},
    separator(1),
    {1, "Update &Properties...", IDM_UPDATE_PROPERTIES},
    {1, "S&tored Procedure Update...", IDM_STORED_PROCEDURE_UPDATE},
    separator(1),
    {1, "Create &Group...", IDM_CREATE_GROUP},
    {1, "D&elete Group"},
    {2, "1", IDM_DELETE_GROUP},
    {1, "Ed&it Group"},
    {2, "1...", IDM_EDIT_GROUP},
};

// What most selections offer, below what is their own.
constexpr std::array controlItems = {
    MenuItemTemplate{1, "Cu&t\tCtrl+X", IDM_CUT, IDM_CUT},
    MenuItemTemplate{1, "&Copy\tCtrl+C", IDM_COPY, IDM_COPY},
    MenuItemTemplate{1, "&Delete\tDel", IDM_DELETE, IDM_DELETE},
    MenuItemTemplate{1, "Duplicate", IDM_DUPLICATE},
    separator(1),
    MenuItemTemplate{1, "Bring to &Front", IDM_BRING_TO_FRONT},
    MenuItemTemplate{1, "Send to &Back", IDM_SEND_TO_BACK},
    separator(1),
    MenuItemTemplate{1, "P&roperties...", IDM_PROPERTIES_20024},
};
template <std::size_t Count>
constexpr auto withControlItems(const MenuItemTemplate (&own)[Count]) {
    std::array<MenuItemTemplate, Count + controlItems.size()> items;
    std::ranges::copy(controlItems, std::ranges::copy(own, items.begin()).out);
    return items;
}
constexpr auto controlMenu = withControlItems({{0, "Control"}});
constexpr auto pictureMenu =
    withControlItems({{0, "Picture"}, {1, "Original Size", IDM_ORIGINAL_SIZE}, separator(1)});
constexpr auto reportMenu =
    withControlItems({{0, "Report"}, {1, "&Modify Report...", IDM_MODIFY_REPORT}, separator(1)});
constexpr MenuItemTemplate graphObjectMenu[] = {
    {0, "Graph"},
    {1, "&Paste\tCtrl+V", IDM_PASTE, IDM_PASTE},
    {1, "P&roperties...", IDM_PROPERTIES_20024},
};
constexpr MenuItemTemplate oleMenu[] = {
    {0, "OLE"},
    {1, "Cu&t\tCtrl+X", IDM_CUT, IDM_CUT},
    {1, "&Copy\tCtrl+C", IDM_COPY, IDM_COPY},
    {1, "&Delete\tDel", IDM_DELETE, IDM_DELETE},
    separator(1),
    {1, "&Insert...", IDM_OLE_INSERT},
    {1, "&Open...", IDM_OLE_OPEN},
    {1, "Cl&ear", IDM_OLE_CLEAR},
    {1, "Paste &Special...", IDM_OLE_PASTE_SPECIAL},
    {1, "Pin Data...", IDM_PIN_DATA},
    separator(1),
    {1, "P&roperties...", IDM_PROPERTIES_20024},
};
constexpr MenuItemTemplate oleObjectMenu[] = {
    {0, "OLE"},
    {1, "&Insert...", IDM_OLE_INSERT},
    {1, "&Open...", IDM_OLE_OPEN},
    {1, "Cl&ear", IDM_OLE_CLEAR},
    {1, "Paste &Special...", IDM_OLE_PASTE_SPECIAL},
    {1, "Pin Data...", IDM_PIN_DATA},
    separator(1),
    {1, "P&roperties...", IDM_PROPERTIES_20024},
};
constexpr MenuItemTemplate groupBandMenu[] = {
    {0, "Group"},
    {1, "&Delete", IDM_DELETE_3023},
    {1, "P&roperties...", IDM_PROPERTIES_20024},
};
constexpr MenuItemTemplate propertiesMenu[] = {
    {0, "Object"},
    {1, "P&roperties...", IDM_PROPERTIES_20024},
};
constexpr MenuItemTemplate pasteMenu[] = {
    {0, "Object"},
    {1, "&Paste\tCtrl+V", IDM_PASTE, IDM_PASTE},
    separator(1),
    {1, "P&roperties...", IDM_PROPERTIES_20024},
};
constexpr MenuItemTemplate crosstabMenu[] = {
    {0, "Object"},
    {1, "&Crosstab...", IDM_CROSSTAB_20009},
    separator(1),
    {1, "P&roperties...", IDM_PROPERTIES_20024},
};
constexpr MenuItemTemplate richTextMenu[] = {
    {0, "Text"},  {1, "&Paste\tCtrl+V", IDM_PASTE, IDM_PASTE},    {1, "&Insert File...", IDM_INSERT_FILE},
    separator(1), {1, "P&roperties...", IDM_RICHTEXT_PROPERTIES},
};

// What all views of rows offer, above what is their own.
constexpr std::array gridItems = {
    MenuItemTemplate{1, "Find...", IDM_FIND},
    MenuItemTemplate{1, "Find Next", IDM_FIND_NEXT},
    MenuItemTemplate{1, "Find Previous", IDM_FIND_PREVIOUS},
    separator(1),
    MenuItemTemplate{1, "&First Page", IDM_FIRST_PAGE},
    MenuItemTemplate{1, "&Prior Page", IDM_PRIOR_PAGE},
    MenuItemTemplate{1, "&Next Page", IDM_NEXT_PAGE},
    MenuItemTemplate{1, "&Last Page", IDM_LAST_PAGE},
    separator(1),
};
template <std::size_t Count>
constexpr auto withGridItems(const MenuItemTemplate (&own)[Count]) {
    std::array<MenuItemTemplate, 1 + gridItems.size() + Count> items{MenuItemTemplate{0, "Rows"}};
    std::ranges::copy(own, std::ranges::copy(gridItems, items.begin() + 1).out);
    return items;
}
constexpr MenuItemTemplate insertRow{1, "Insert Row", IDM_ROW};
constexpr MenuItemTemplate appendRow{1, "Append Row", IDM_APPEND_ROW};
constexpr MenuItemTemplate deleteRow{1, "Delete Row", IDM_DELETE_ROW};
constexpr MenuItemTemplate deleteAllRows{1, "Delete All Rows", IDM_DELETE_ALL_ROWS};
constexpr MenuItemTemplate expression{1, "Expression...", IDM_EXPRESSION};
constexpr MenuItemTemplate shareData{1, "ShareData", IDM_SHAREDATA};
constexpr auto selectedColumnsMenu = withGridItems({expression});
constexpr auto columnsMenu = withGridItems({insertRow, appendRow, deleteRow, separator(1), expression});
constexpr auto procedureColumnsMenu = withGridItems({insertRow,
                                                     appendRow,
                                                     deleteRow,
                                                     separator(1),
                                                     {1, "Stored Procedure...", IDM_STORED_PROCEDURE},
                                                     separator(1),
                                                     expression});
constexpr auto dataMenu = withGridItems(
    {insertRow, appendRow, deleteRow, deleteAllRows, separator(1), {1, "Retrieve", IDM_RETRIEVE}, shareData});
constexpr auto enteredDataMenu =
    withGridItems({insertRow, appendRow, deleteRow, deleteAllRows, separator(1), shareData});

// ---- XML templates ----
constexpr MenuItemTemplate rootElementMenu[] = {
    {0, "RMB"},
    {1, "&Edit", IDM_EDIT_3266},
    {1, "Edit/Add A&ttribute...", IDM_EDIT_ADD_ATTRIBUTE},
    separator(1),
    {1, "&Add Child"},
    {2, "&Element", IDM_ELEMENT},
    {2, "&Zevoform Control Reference...", IDM_ZEVOFORM_CONTROL_REFERENCE},
    {2, "Zevoform E&xpression...", IDM_ZEVOFORM_EXPRESSION},
    {2, "&Text", IDM_TEXT_3271},
    {2, "&CDATA Section...", IDM_CDATA_SECTION},
    {2, "Co&mment", IDM_COMMENT_3273},
    {2, "&Processing Instruction", IDM_PROCESSING_INSTRUCTION_3274},
    {1, "&Insert Before"},
    {2, "&XML Declaration...", IDM_XML_DECLARATION},
    {2, "&Document Type...", IDM_DOCUMENT_TYPE},
    {2, "Co&mment", IDM_COMMENT},
    {2, "&Processing Instruction", IDM_PROCESSING_INSTRUCTION},
    separator(1),
    {1, "Schema &Options...", IDM_SCHEMA_OPTIONS},
};
// What stands among an element's children can have a neighbour.
constexpr MenuItemTemplate insertBeforeItems[] = {
    {1, "&Insert Before"},
    {2, "&Element", IDM_ELEMENT_3276},
    {2, "&Zevoform Control Reference", IDM_ZEVOFORM_CONTROL_REFERENCE_3277},
    {2, "Zevoform E&xpression...", IDM_ZEVOFORM_EXPRESSION_3278},
    {2, "&Text", IDM_TEXT_3279},
    {2, "&CDATA Section", IDM_CDATA_SECTION_3280},
    {2, "Co&mment", IDM_COMMENT},
    {2, "&Processing Instruction", IDM_PROCESSING_INSTRUCTION},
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
constexpr auto contentMenu = withInsertBefore({{0, "RMB"}, {1, "&Edit", IDM_EDIT_3282}, separator(1)},
                                              {{1, "&Delete", IDM_DELETE_3283}});
constexpr auto elementMenu =
    withInsertBefore({{0, "RMB"},
                      {1, "&Edit", IDM_EDIT_3266},
                      {1, "Edit/Add A&ttribute...", IDM_EDIT_ADD_ATTRIBUTE},
                      separator(1),
                      {1, "&Add Child"},
                      {2, "&Element", IDM_ELEMENT},
                      {2, "&Zevoform Control Reference", IDM_ZEVOFORM_CONTROL_REFERENCE},
                      {2, "Zevoform E&xpression...", IDM_ZEVOFORM_EXPRESSION},
                      {2, "&Text", IDM_TEXT_3271},
                      {2, "&CDATA Section", IDM_CDATA_SECTION},
                      {2, "Co&mment", IDM_COMMENT_3273},
                      {2, "&Processing Instruction", IDM_PROCESSING_INSTRUCTION_3274}},
                     {{1, "&Starts Detail", IDM_STARTS_DETAIL},
                      {1, "Starts &Group Header", IDM_STARTS_GROUP_HEADER},
                      separator(1),
                      {1, "&Delete", IDM_DELETE_3283}});
constexpr MenuItemTemplate templateMenu[] = {
    {0, "RMB"},
    {1, "&New", IDM_NEW},
    {1, "New Default", IDM_NEW_DEFAULT},
    separator(1),
    {1, "&Open...", IDM_OPEN_3256},
    separator(1),
    {1, "&Save", IDM_SAVE_3257},
    {1, "Save &As...", IDM_SAVE_AS_3258},
    {1, "&Delete", IDM_DELETE_3259},
};
constexpr MenuItemTemplate declarationMenu[] = {
    {0, "RMB"},
    {1, "&Edit...", IDM_EDIT},
    separator(1),
    {1, "&Delete", IDM_DELETE_3283},
};
constexpr MenuItemTemplate documentTypeMenu[] = {
    {0, "RMB"},
    {1, "&Edit...", IDM_EDIT_3262},
    separator(1),
    {1, "&Insert Before"},
    {2, "&XML Declaration...", IDM_XML_DECLARATION},
    {2, "Co&mment", IDM_COMMENT},
    {2, "&Processing Instruction", IDM_PROCESSING_INSTRUCTION},
    separator(1),
    {1, "&Delete", IDM_DELETE_3283},
};
constexpr MenuItemTemplate storedTemplateMenu[] = {
    {0, "RMB"},
    {1, "&Delete", IDM_DELETE_3259},
};
constexpr MenuItemTemplate previewMenu[] = {
    {0, "RMB"},
    {1, "Find...", IDM_FIND},
    {1, "Find Next", IDM_FIND_NEXT},
    {1, "Find Previous", IDM_FIND_PREVIOUS},
    separator(1),
    {1, "First Page", IDM_FIRST_PAGE},
    {1, "Next Page", IDM_NEXT_PAGE},
    {1, "Prior Page", IDM_PRIOR_PAGE},
    {1, "Last Page", IDM_LAST_PAGE},
    separator(1),
    insertRow,
    deleteRow,
    deleteAllRows,
    separator(1),
    {1, "Save Rows As...", IDM_SAVE_ROWS_AS},
    separator(1),
    {1, "Retrieve", IDM_RETRIEVE},
};

struct Menu {
    unsigned id;
    MenuTemplate menu;
};
constexpr Menu kMenus[] = {
    {menus::kPainter, {painterMenu}},
    {menus::kReportPainter, {painterMenu}},
    {menus::kControl, {controlMenu}},
    {menus::kPicture, {pictureMenu}},
    {menus::kWholeGraph, {graphObjectMenu}},
    {menus::kNestedReport, {reportMenu}},
    {menus::kOle, {oleMenu}},
    {menus::kWholeOle, {oleObjectMenu}},
    {menus::kDetail, {pasteMenu}},
    {menus::kGroupBand, {groupBandMenu}},
    {menus::kBand, {propertiesMenu}},
    {menus::kGrid, {pasteMenu}},
    {menus::kComposite, {pasteMenu}},
    {menus::kLabel, {pasteMenu}},
    {menus::kCrosstab, {crosstabMenu}},
    {menus::kObject, {pasteMenu}},
    {menus::kRichTextDetail, {richTextMenu}},
    {menus::kRichTextHeader, {richTextMenu}},
    {menus::kRichTextFooter, {richTextMenu}},
    {menus::kSelectedColumns, {selectedColumnsMenu}},
    {menus::kColumns, {columnsMenu}},
    {menus::kProcedureColumns, {procedureColumnsMenu}},
    {menus::kData, {dataMenu}},
    {menus::kEnteredData, {enteredDataMenu}},
    {menus::kRootElement, {rootElementMenu}},
    {menus::kTemplateContent, {contentMenu}},
    {menus::kElement, {elementMenu}},
    {menus::kTemplate, {templateMenu}},
    {menus::kXmlDeclaration, {declarationMenu}},
    {menus::kDocumentType, {documentTypeMenu}},
    {menus::kStoredTemplate, {storedTemplateMenu}},
    {menus::kPreview, {previewMenu}},
};

constexpr AcceleratorEntry painterKeys[] = {
    {.key = 'S', .control = true, .command = IDM_SAVE},
    {.key = 'P', .control = true, .command = IDM_PRINT_DEFINITION},
    {.key = 'Z', .control = true, .command = IDM_UNDO},
    {.key = 'Y', .control = true, .command = IDM_REDO},
    {.key = 'X', .control = true, .command = IDM_CUT},
    {.key = 'C', .control = true, .command = IDM_COPY},
    {.key = 'V', .control = true, .command = IDM_PASTE},
    {.key = 'A', .control = true, .command = IDM_SELECT_ALL},
    {.key = VK_LEFT, .control = true, .command = IDM_SELECT_LEFT},
    {.key = VK_RIGHT, .control = true, .command = IDM_SELECT_RIGHT},
    {.key = VK_UP, .control = true, .command = IDM_SELECT_ABOVE},
    {.key = VK_DOWN, .control = true, .command = IDM_SELECT_BELOW},
    {.key = 'F', .control = true, .command = IDM_FIND},
    {.key = 'H', .control = true, .command = IDM_REPLACE},
    {.key = VK_F1 + 2, .command = IDM_FIND_NEXT},
    {.key = VK_F1 + 2, .shift = true, .command = IDM_FIND_PREVIOUS},
    {.key = 'R', .control = true, .command = IDM_RETRIEVE},
};

}  // namespace

const MenuTemplate* resourceMenu(unsigned id) {
    for (const Menu& menu : kMenus)
        if (menu.id == id) return &menu.menu;
    return resourceRunMenu(id);
}

std::span<const AcceleratorEntry> resourceAccelerators(unsigned id) {
    return id == menus::kPainter ? painterKeys : resourceRunKeys(id);
}
