#include "resources/menus.h"

#include "host/commands.h"
#include "resources/menu_parts.h"
#include "resources/tables.h"

namespace {

// What all views of rows offer, above what is their own.
constexpr std::array kGridItems = {
    MenuItemTemplate{1, "Find...", IDM_FIND},
    MenuItemTemplate{1, "Find Next", IDM_FIND_NEXT},
    MenuItemTemplate{1, "Find Previous", IDM_FIND_PREVIOUS},
    Separator(1),
    MenuItemTemplate{1, "&First Page", IDM_FIRST_PAGE},
    MenuItemTemplate{1, "&Prior Page", IDM_PRIOR_PAGE},
    MenuItemTemplate{1, "&Next Page", IDM_NEXT_PAGE},
    MenuItemTemplate{1, "&Last Page", IDM_LAST_PAGE},
    Separator(1),
};
template <std::size_t Count>
constexpr auto WithGridItems(const MenuItemTemplate (&own)[Count]) {
    std::array<MenuItemTemplate, 1 + kGridItems.size() + Count> items{MenuItemTemplate{0, "Rows"}};
    std::ranges::copy(own, std::ranges::copy(kGridItems, items.begin() + 1).out);
    return items;
}
constexpr MenuItemTemplate kInsertRow{1, "Insert Row", IDM_ROW};
constexpr MenuItemTemplate kAppendRow{1, "Append Row", IDM_APPEND_ROW};
constexpr MenuItemTemplate kDeleteRow{1, "Delete Row", IDM_DELETE_ROW};
constexpr MenuItemTemplate kDeleteAllRows{1, "Delete All Rows", IDM_DELETE_ALL_ROWS};
constexpr MenuItemTemplate kExpression{1, "Expression...", IDM_EXPRESSION};
constexpr MenuItemTemplate kShareData{1, "ShareData", IDM_SHAREDATA};
constexpr auto kSelectedColumnsMenu = WithGridItems({kExpression});
constexpr auto kColumnsMenu = WithGridItems({kInsertRow, kAppendRow, kDeleteRow, Separator(1), kExpression});
constexpr auto kProcedureColumnsMenu = WithGridItems({kInsertRow,
                                                      kAppendRow,
                                                      kDeleteRow,
                                                      Separator(1),
                                                      {1, "Stored Procedure...", IDM_STORED_PROCEDURE},
                                                      Separator(1),
                                                      kExpression});
constexpr auto kDataMenu = WithGridItems({kInsertRow,
                                          kAppendRow,
                                          kDeleteRow,
                                          kDeleteAllRows,
                                          Separator(1),
                                          {1, "Retrieve", IDM_RETRIEVE},
                                          kShareData});
constexpr auto kEnteredDataMenu =
    WithGridItems({kInsertRow, kAppendRow, kDeleteRow, kDeleteAllRows, Separator(1), kShareData});

// ---- XML templates ----
constexpr MenuItemTemplate kRootElementMenu[] = {
    {0, "RMB"},
    {1, "&Edit", IDM_EDIT_3266},
    {1, "Edit/Add A&ttribute...", IDM_EDIT_ADD_ATTRIBUTE},
    Separator(1),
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
    Separator(1),
    {1, "Schema &Options...", IDM_SCHEMA_OPTIONS},
};
// What stands among an element's children can have a neighbour.
constexpr MenuItemTemplate kInsertBeforeItems[] = {
    {1, "&Insert Before"},
    {2, "&Element", IDM_ELEMENT_3276},
    {2, "&Zevoform Control Reference", IDM_ZEVOFORM_CONTROL_REFERENCE_3277},
    {2, "Zevoform E&xpression...", IDM_ZEVOFORM_EXPRESSION_3278},
    {2, "&Text", IDM_TEXT_3279},
    {2, "&CDATA Section", IDM_CDATA_SECTION_3280},
    {2, "Co&mment", IDM_COMMENT},
    {2, "&Processing Instruction", IDM_PROCESSING_INSTRUCTION},
    Separator(1),
};
template <std::size_t Above, std::size_t Below>
constexpr auto WithInsertBefore(const MenuItemTemplate (&above)[Above],
                                const MenuItemTemplate (&below)[Below]) {
    std::array<MenuItemTemplate, Above + std::size(kInsertBeforeItems) + Below> items;
    std::ranges::copy(below,
                      std::ranges::copy(kInsertBeforeItems, std::ranges::copy(above, items.begin()).out).out);
    return items;
}
constexpr auto kContentMenu = WithInsertBefore({{0, "RMB"}, {1, "&Edit", IDM_EDIT_3282}, Separator(1)},
                                               {{1, "&Delete", IDM_DELETE_3283}});
constexpr auto kElementMenu =
    WithInsertBefore({{0, "RMB"},
                      {1, "&Edit", IDM_EDIT_3266},
                      {1, "Edit/Add A&ttribute...", IDM_EDIT_ADD_ATTRIBUTE},
                      Separator(1),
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
                      Separator(1),
                      {1, "&Delete", IDM_DELETE_3283}});
constexpr MenuItemTemplate kTemplateMenu[] = {
    {0, "RMB"},
    {1, "&New", IDM_NEW},
    {1, "New Default", IDM_NEW_DEFAULT},
    Separator(1),
    {1, "&Open...", IDM_OPEN_3256},
    Separator(1),
    {1, "&Save", IDM_SAVE_3257},
    {1, "Save &As...", IDM_SAVE_AS_3258},
    {1, "&Delete", IDM_DELETE_3259},
};
constexpr MenuItemTemplate kDeclarationMenu[] = {
    {0, "RMB"},
    {1, "&Edit...", IDM_EDIT},
    Separator(1),
    {1, "&Delete", IDM_DELETE_3283},
};
constexpr MenuItemTemplate kDocumentTypeMenu[] = {
    {0, "RMB"},
    {1, "&Edit...", IDM_EDIT_3262},
    Separator(1),
    {1, "&Insert Before"},
    {2, "&XML Declaration...", IDM_XML_DECLARATION},
    {2, "Co&mment", IDM_COMMENT},
    {2, "&Processing Instruction", IDM_PROCESSING_INSTRUCTION},
    Separator(1),
    {1, "&Delete", IDM_DELETE_3283},
};
constexpr MenuItemTemplate kStoredTemplateMenu[] = {
    {0, "RMB"},
    {1, "&Delete", IDM_DELETE_3259},
};
// ---- The preview; a report's rows are only read ----
constexpr std::array kPreviewPlaces = {
    MenuItemTemplate{0, "RMB"},
    MenuItemTemplate{1, "Find...", IDM_FIND},
    MenuItemTemplate{1, "Find Next", IDM_FIND_NEXT},
    MenuItemTemplate{1, "Find Previous", IDM_FIND_PREVIOUS},
    Separator(1),
    MenuItemTemplate{1, "First Page", IDM_FIRST_PAGE},
    MenuItemTemplate{1, "Next Page", IDM_NEXT_PAGE},
    MenuItemTemplate{1, "Prior Page", IDM_PRIOR_PAGE},
    MenuItemTemplate{1, "Last Page", IDM_LAST_PAGE},
    Separator(1),
};
constexpr std::array kPreviewRows = {kInsertRow, kDeleteRow, kDeleteAllRows, Separator(1)};
constexpr std::array kPreviewEnd = {
    MenuItemTemplate{1, "Save Rows As...", IDM_SAVE_ROWS_AS},
    Separator(1),
    MenuItemTemplate{1, "Retrieve", IDM_RETRIEVE},
};
constexpr auto kPreviewMenu = Joined(kPreviewPlaces, kPreviewRows, kPreviewEnd);
constexpr auto kReadOnlyPreviewMenu = Joined(kPreviewPlaces, kPreviewEnd);

struct Menu {
    unsigned id;
    MenuTemplate menu;
};
constexpr Menu kMenus[] = {
    {menus::kSelectedColumns, {kSelectedColumnsMenu}},
    {menus::kColumns, {kColumnsMenu}},
    {menus::kProcedureColumns, {kProcedureColumnsMenu}},
    {menus::kData, {kDataMenu}},
    {menus::kEnteredData, {kEnteredDataMenu}},
    {menus::kRootElement, {kRootElementMenu}},
    {menus::kTemplateContent, {kContentMenu}},
    {menus::kElement, {kElementMenu}},
    {menus::kTemplate, {kTemplateMenu}},
    {menus::kXmlDeclaration, {kDeclarationMenu}},
    {menus::kDocumentType, {kDocumentTypeMenu}},
    {menus::kStoredTemplate, {kStoredTemplateMenu}},
    {menus::kPreview, {kPreviewMenu}},
    {menus::kReadOnlyPreview, {kReadOnlyPreviewMenu}},
};

}  // namespace

const MenuTemplate* ResourceMenu(unsigned id) {
    for (const Menu& menu : kMenus)
        if (menu.id == id) return &menu.menu;
    return ResourceRunMenu(id);
}
