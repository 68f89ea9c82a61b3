// Where commands stand in the painter's menus. Their texts and keys are read from their rows.
#include <map>

#include "painter/commands/command.h"
#include "resources/keyed_menu.h"
#include "resources/menus.h"
#include "resources/resources.h"

namespace {

// An item without a command opens those below it; without a text, too, it is a separator. IDM_BORDER stands
// for the commands of all borders.
struct Item {
    int depth = 0;
    unsigned command = 0;
    std::string_view text{};  // where it isn't the command's own
};

// The host puts its own items (New, Open, Close, Exit) round the File menu's and adds Window and Help.
constexpr Item kPainterMenu[] = {
    {0, 0, "&File"},
    {1, IDM_SAVE},
    {1, IDM_SAVE_AS},
    {1, IDM_SAVE_ALL},
    {1},
    {1, IDM_OPEN_FILE},
    {1, IDM_SAVE_AS_FILE},
    {1, IDM_DELETE_SAVED},
    {1, IDM_SAVE_ROWS_AS},
    {1, IDM_SEND},
    {1},
    {1, IDM_PRINT_PREVIEW},
    {1, IDM_PRINT_PREVIEW_RULERS},
    {1, IDM_PRINT_PREVIEW_ZOOM},
    {1, IDM_HTML_PREVIEW},
    {1, IDM_PRINT_DEFINITION},

    {0, 0, "&Edit"},
    {1, IDM_UNDO},
    {1, IDM_REDO},
    {1},
    {1, IDM_CUT},
    {1, IDM_COPY},
    {1, IDM_PASTE},
    {1, IDM_DUPLICATE},
    {1, IDM_DELETE},
    {1, IDM_DELETE_ROW},
    {1, IDM_DELETE_ALL_ROWS},
    {1},
    {1, 0, "&Select"},
    {2, IDM_SELECT_ALL},
    {2, IDM_SELECT_ABOVE},
    {2, IDM_SELECT_BELOW},
    {2, IDM_SELECT_LEFT},
    {2, IDM_SELECT_RIGHT},
    {2, IDM_SELECT_COLUMNS},
    {2, IDM_SELECT_TEXT},
    {1},
    {1, IDM_FIND},
    {1, IDM_FIND_NEXT},
    {1, IDM_FIND_PREVIOUS},
    {1, IDM_REPLACE},
    {1},
    {1, 0, "&Go To"},
    {2, IDM_EDIT_FOCUS},
    {2, IDM_OBJECT_FOCUS},

    {0, 0, "&View"},
    {1, IDM_DESIGN},
    {1, IDM_PREVIEW},
    {1, IDM_COLUMN_SPECIFICATIONS},
    {1, IDM_DATA},
    {1, IDM_CONTROL_LIST},
    {1, IDM_XML},
    {1, IDM_PROPERTIES_3156},

    {0, 0, "&Insert"},
    {1, 0, "C&ontrol"},
    {2, IDM_TEXT},
    {2, IDM_COLUMN},
    {2, IDM_COMPUTED_FIELD},
    {2},
    {2, IDM_PICTURE},
    {2, IDM_LINE},
    {2, IDM_OVAL},
    {2, IDM_RECTANGLE},
    {2, IDM_ROUND_RECTANGLE},
    {2, IDM_GROUP_BOX},
    {2, IDM_BUTTON},
    {2},
    {2, IDM_GRAPH},
    {2, IDM_REPORT},
    {2, IDM_OLE_OBJECT},
    {2, IDM_OLE_DATABASE_BLOB},
    {1},
    {1, IDM_SUM},
    {1, IDM_COUNT},
    {1, IDM_AVERAGE},
    {1, IDM_FUNCTION},
    {1},
    {1, IDM_PAGE_N_OF_N},
    {1, IDM_TODAY},
    {1},
    {1, IDM_FILE},
    {1, IDM_ROW},

    {0, 0, "F&ormat"},
    {1, IDM_BRING_TO_FRONT},
    {1, IDM_SEND_TO_BACK},
    {1},
    {1, IDM_CURRENCY},
    {1, IDM_PERCENT},
    {1, IDM_DISPLAY_FORMAT},
    {1},
    {1, IDM_MODIFY_REPORT},
    {1},
    {1, IDM_AUTOSIZE_HEIGHT},
    {1, IDM_NO_SLIDE_ABOVE},
    {1, IDM_SLIDE_ALL_ABOVE},
    {1, IDM_SLIDE_DIRECT_ABOVE},
    {1, IDM_SLIDE_LEFT},
    {1, IDM_NEWSPAPER_COLUMN},
    {1, 0, "Bo&rder"},
    {2, IDM_BORDER},
    {1},
    {1, 0, "&Align"},
    {2, IDM_LEFT_EDGES},
    {2, IDM_CENTERS_VERTICAL},
    {2, IDM_RIGHT_EDGES},
    {2},
    {2, IDM_TOP_EDGES},
    {2, IDM_CENTERS_HORIZONTAL},
    {2, IDM_BOTTOM_EDGES},
    {1, 0, "&Space"},
    {2, IDM_SPACE_HORIZONTALLY},
    {2, IDM_SPACE_VERTICALLY},
    {1, 0, "Si&ze"},
    {2, IDM_SAME_WIDTHS},
    {2, IDM_SAME_HEIGHTS},
    {2, IDM_SAME_SIZES},
    {1},
    {1, IDM_TAB_ORDER},

    {0, 0, "&Design"},
    {1, IDM_DATA_SOURCE},
    {1, IDM_CROSSTAB_20009},
    {1},
    {1, IDM_CUSTOM_COLORS},
    {1, IDM_OPTIONS},
    {1, IDM_QUERY_GOVERNOR},
    {1},
    {1, IDM_ZOOM_20012},
    {1, IDM_HEADER_FOOTER},
    {1, IDM_PROPERTIES_20024},

    {0, 0, "&Rows"},
    {1, IDM_RETRIEVE},
    {1, IDM_UPDATE},
    {1, IDM_IMPORT},
    {1, IDM_DESCRIBED},
    {1},
    {1, IDM_FILTER},
    {1, IDM_SORT},
    {1, IDM_SUPPRESS_REPEATING_VALUES},
    {1},
    {1, IDM_ROWS_AS_NEEDED},
    {1, IDM_ROWS_TO_DISK},
    {1, IDM_PROMPT_FOR_CRITERIA},
    {1},
    {1, IDM_UPDATE_PROPERTIES},
    {1, IDM_STORED_PROCEDURE_UPDATE},
    {1},
    {1, IDM_CREATE_GROUP},
    {1, 0, "De&lete Group"},
    {2, IDM_DELETE_GROUP},
    {1, 0, "&Edit Group"},
    {2, IDM_EDIT_GROUP},
};

// What most selections offer, below what is their own.
constexpr Item kControlItems[] = {
    {1, IDM_CUT},          {1, IDM_COPY}, {1, IDM_DELETE},
    {1, IDM_DUPLICATE},    {1},           {1, IDM_BRING_TO_FRONT},
    {1, IDM_SEND_TO_BACK}, {1},           {1, IDM_PROPERTIES_20024},
};
constexpr Item kControlMenu[] = {{0, 0, "Control"}};
constexpr Item kPictureMenu[] = {{0, 0, "Picture"}, {1, IDM_ORIGINAL_SIZE}, {1}};
constexpr Item kReportMenu[] = {{0, 0, "Report"}, {1, IDM_MODIFY_REPORT, "&Modify Report..."}, {1}};
constexpr Item kWholeGraphMenu[] = {
    {0, 0, "Graph"},
    {1, IDM_PASTE},
    {1, IDM_PROPERTIES_20024},
};
constexpr Item kOleMenu[] = {
    {0, 0, "OLE"},
    {1, IDM_CUT},
    {1, IDM_COPY},
    {1, IDM_DELETE},
    {1},
    {1, IDM_OLE_INSERT},
    {1, IDM_OLE_OPEN},
    {1, IDM_OLE_CLEAR},
    {1, IDM_OLE_PASTE_SPECIAL},
    {1, IDM_PIN_DATA},
    {1},
    {1, IDM_PROPERTIES_20024},
};
constexpr Item kWholeOleMenu[] = {
    {0, 0, "OLE"},
    {1, IDM_OLE_INSERT},
    {1, IDM_OLE_OPEN},
    {1, IDM_OLE_CLEAR},
    {1, IDM_OLE_PASTE_SPECIAL},
    {1, IDM_PIN_DATA},
    {1},
    {1, IDM_PROPERTIES_20024},
};
constexpr Item kGroupBandMenu[] = {
    {0, 0, "Group"},
    {1, IDM_DELETE_3023},
    {1, IDM_PROPERTIES_20024},
};
constexpr Item kPropertiesMenu[] = {
    {0, 0, "Object"},
    {1, IDM_PROPERTIES_20024},
};
constexpr Item kPasteMenu[] = {
    {0, 0, "Object"},
    {1, IDM_PASTE},
    {1},
    {1, IDM_PROPERTIES_20024},
};
constexpr Item kCrosstabMenu[] = {
    {0, 0, "Object"},
    {1, IDM_CROSSTAB_20009, "&Crosstab..."},
    {1},
    {1, IDM_PROPERTIES_20024},
};
constexpr Item kRichTextMenu[] = {
    {0, 0, "Text"}, {1, IDM_PASTE}, {1, IDM_INSERT_FILE}, {1}, {1, IDM_RICHTEXT_PROPERTIES},
};

struct Menu {
    unsigned id;
    std::span<const Item> items;
    std::span<const Item> more{};
};
constexpr Menu kMenus[] = {
    {menus::kPainter, kPainterMenu},
    {menus::kReportPainter, kPainterMenu},
    {menus::kControl, kControlMenu, kControlItems},
    {menus::kPicture, kPictureMenu, kControlItems},
    {menus::kWholeGraph, kWholeGraphMenu},
    {menus::kNestedReport, kReportMenu, kControlItems},
    {menus::kOle, kOleMenu},
    {menus::kWholeOle, kWholeOleMenu},
    {menus::kDetail, kPasteMenu},
    {menus::kGroupBand, kGroupBandMenu},
    {menus::kBand, kPropertiesMenu},
    {menus::kGrid, kPasteMenu},
    {menus::kComposite, kPasteMenu},
    {menus::kLabel, kPasteMenu},
    {menus::kCrosstab, kCrosstabMenu},
    {menus::kObject, kPasteMenu},
    {menus::kRichTextDetail, kRichTextMenu},
    {menus::kRichTextHeader, kRichTextMenu},
    {menus::kRichTextFooter, kRichTextMenu},
};

std::vector<AcceleratorEntry> KeysWithout(unsigned modifiers) {
    std::vector<AcceleratorEntry> keys;
    for (const PZV_COMMAND& command : pzvCommands())
        if (const PZV_COMMANDLABEL& label = command.label; label.key && !(label.modifiers & modifiers))
            keys.push_back({.key = label.key,
                            .control = (label.modifiers & kCtrl) != 0,
                            .shift = (label.modifiers & kShift) != 0,
                            .command = command.id});
    return keys;
}

KeyedMenu Make(const Menu& menu) {
    std::vector<MenuItemTemplate> items;
    const auto add = [&](int depth, unsigned command, std::string_view text) {
        items.push_back(
            {depth, command && text.empty() ? pzvFindCommand(command)->label.text : text, command, command});
    };
    for (const std::span<const Item> part : {menu.items, menu.more})
        for (const auto& [depth, command, text] : part)
            if (command == IDM_BORDER)
                for (const unsigned border : IDM_BORDERS) add(depth, border, {});
            else
                add(depth, command, text);
    return WithKeys(items, KeysWithout(0));
}

const MenuTemplate* MenuOf(unsigned id) {
    static const std::map<unsigned, KeyedMenu> menus = [] {
        std::map<unsigned, KeyedMenu> made;
        for (const Menu& menu : kMenus) made[menu.id] = Make(menu);
        return made;
    }();
    const auto found = menus.find(id);
    return found == menus.end() ? nullptr : &found->second.menu;
}

std::span<const AcceleratorEntry> ShortcutsOf(unsigned id) {
    static const std::vector<AcceleratorEntry> keys = KeysWithout(kShown);
    return id == menus::kPainter ? keys : std::span<const AcceleratorEntry>();
}

const zvMenuResources kKnown{MenuOf, ShortcutsOf};

}  // namespace
