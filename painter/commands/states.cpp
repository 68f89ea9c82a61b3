#include "painter/commands/states.h"

#include <algorithm>
#include <iterator>

#include "host/commands.h"
#include "painter/commands/command.h"
#include "painter/editing/rich_text_design.h"
#include "resources/resources.h"
#include "resources/texts.h"

namespace {

// Toolbar buttons that open a list of commands follow one of them. The others have no menu item either.
struct ToolbarCommand {
    unsigned id;
    unsigned follows;
};
constexpr ToolbarCommand kToolbarCommands[] = {
    {IDM_FONT, IDM_FONT},
    {IDM_FONT_SIZE, IDM_FONT_SIZE},
    {IDM_BACKGROUND_COLOR, IDM_BACKGROUND_COLOR},
    {IDM_TEXT_COLOR, IDM_TEXT_COLOR},
    {IDM_CONTROL_LIST_BUTTON, IDM_SELECT_POINTER},
    {IDM_BORDER, IDM_BORDER_NONE},
    {IDM_ARRANGE_LIST, IDM_TOP_EDGES},
    {IDM_SLIDE_ABOVE_LIST, IDM_NO_SLIDE_ABOVE},
    {IDM_BOLD, IDM_FONT},
    {IDM_ITALIC, IDM_FONT},
    {IDM_UNDERLINE, IDM_FONT},
    {IDM_STRIKE_OUT, IDM_FONT},
    {IDM_ALIGN_LEFT, IDM_ALIGN_LEFT},
    {IDM_ALIGN_CENTER, IDM_ALIGN_CENTER},
    {IDM_ALIGN_RIGHT, IDM_ALIGN_RIGHT},
    {IDM_ALIGN_JUSTIFY, IDM_ALIGN_JUSTIFY},
    {IDM_ROW, IDM_ROW},
    {IDM_DELETE_ROW, IDM_DELETE_ROW},
    {IDM_UPDATE, IDM_UPDATE},
    {IDM_FIRST_PAGE, IDM_FIRST_PAGE},
    {IDM_NEXT_PAGE, IDM_NEXT_PAGE},
    {IDM_PRIOR_PAGE, IDM_PRIOR_PAGE},
    {IDM_LAST_PAGE, IDM_LAST_PAGE},
};

bool IsEnabled(const PZV_PAINTER& painter, unsigned id, std::string_view activeView = {}) {
    const PZV_COMMAND* command = pzvFindCommand(id);
    return command && pzvIsCommandEnabled(painter, *command) &&
           !pzvIsAnotherViews(painter, *command, activeView);
}

bool IsUsable(HMENU menu, int position);

void EnableAt(HMENU menu, int position, bool enabled) {
    EnableMenuItem(menu, static_cast<unsigned>(position), MF_BYPOSITION | (enabled ? MF_ENABLED : MF_GRAYED));
}

void EnablePopups(HMENU menu) {
    for (int i = 0; i < GetMenuItemCount(menu); ++i) {
        const HMENU popup = GetSubMenu(menu, i);
        if (!popup) continue;
        EnableAt(menu, i, true);
        EnablePopups(popup);
    }
}

// A popup in which nothing can be chosen needn't open.
bool GreyEmptyPopups(HMENU menu) {
    bool any = false;
    for (int i = 0; i < GetMenuItemCount(menu); ++i) {
        if (const HMENU popup = GetSubMenu(menu, i); popup && !GreyEmptyPopups(popup))
            EnableAt(menu, i, false);
        any = any || IsUsable(menu, i);
    }
    return any;
}

bool IsUsable(HMENU menu, int position) {
    const int state = GetMenuState(menu, static_cast<unsigned>(position), MF_BYPOSITION);
    return GetMenuItemID(menu, position) != 0 && !(state & MF_GRAYED);
}

// While it is zoomed or its columns are numbered, the layout is reached by the one menu that ends this.
// Saving ends the numbering too.
bool IsReachable(const PZV_PAINTER& painter, HMENU popup) {
    const auto holds = [popup](unsigned id) { return GetMenuState(popup, id, MF_BYCOMMAND) >= 0; };
    if (painter.tabOrderMode) return holds(IDM_TAB_ORDER) || holds(IDM_SAVE);
    return kxDrawZoom(painter.surface, 0) == 100 || holds(IDM_ZOOM_20012);
}

// The other views can be worked in meanwhile.
void ShowTopLevelStates(const PZV_PAINTER& painter, HMENU menuBar, bool isDesignActive) {
    for (int i = 0; i < GetMenuItemCount(menuBar); ++i) {
        const bool isReachable = !isDesignActive || IsReachable(painter, GetSubMenu(menuBar, i));
        EnableMenuItem(menuBar, static_cast<unsigned>(i),
                       MF_BYPOSITION | (isReachable ? MF_ENABLED : MF_GRAYED));
    }
}

// Its shortcut stays.
void ShowText(HMENU menu, unsigned command, std::string text) {
    const std::string old = GetMenuString(menu, command, MF_BYCOMMAND);
    if (const std::size_t tab = old.find('\t'); tab != std::string::npos) text += old.substr(tab);
    if (text != old) SetMenuItemText(menu, command, MF_BYCOMMAND, text);
}

// The person reads what the next step takes back.
void ShowUndoText(HMENU menu, unsigned command, bool possible, unsigned textId, const std::string& step) {
    const unsigned impossible = textId + 2;
    ShowText(menu, command,
             possible ? LoadString(zvResources(), textId) + step : LoadString(zvResources(), impossible));
}

void ShowPrintText(HMENU menu, unsigned textId) {
    ShowText(menu, IDM_PRINT_DEFINITION, "&" + LoadString(zvResources(), textId) + "...");
}

}  // namespace

void pzvShowCommandStates(const PZV_PAINTER& painter, HMENU menu, std::string_view activeView) {
    for (const PZV_COMMAND& command : pzvCommands()) {
        const bool enabled =
            pzvIsCommandEnabled(painter, command) && !pzvIsAnotherViews(painter, command, activeView);
        if (EnableMenuItem(menu, command.id, MF_BYCOMMAND | (enabled ? MF_ENABLED : MF_GRAYED)) < 0) continue;
        if (command.checked)
            CheckMenuItem(menu, command.id, command.checked(painter) ? MF_CHECKED : MF_UNCHECKED);
    }
    // Those of the first group are in the table.
    const std::size_t groups = painter.object ? painter.object->groups.size() : 0;
    for (unsigned id = PZVCMD_FIRSTGROUP + 2; id < PZVCMD_FIRSTGROUP + 2 * groups; ++id)
        EnableMenuItem(menu, id, MF_BYCOMMAND | (IsEnabled(painter, id) ? MF_ENABLED : MF_GRAYED));
    for (int i = 0; i < GetMenuItemCount(menu); ++i)
        if (const HMENU popup = GetSubMenu(menu, i)) EnablePopups(popup);
    pzvShowPopupStates(menu);
}

void pzvShowPopupStates(HMENU menu) {
    for (int i = 0; i < GetMenuItemCount(menu); ++i)
        if (const HMENU popup = GetSubMenu(menu, i)) GreyEmptyPopups(popup);
}

namespace {

// In a text they select its words and lines.
void ShowRichTextTexts(HMENU menuBar) {
    struct Text {
        unsigned command;
        unsigned textId;
    };
    constexpr Text kTexts[] = {
        {IDM_SELECT_ALL, texts::kSelectAll},     {IDM_SELECT_ABOVE, texts::kSelectAbove},
        {IDM_SELECT_BELOW, texts::kSelectBelow}, {IDM_SELECT_LEFT, texts::kSelectLeft},
        {IDM_SELECT_RIGHT, texts::kSelectRight}, {IDM_SELECT_COLUMNS, texts::kSelectLine},
        {IDM_SELECT_TEXT, texts::kSelectWord}};
    for (const Text& text : kTexts) ShowText(menuBar, text.command, LoadString(zvResources(), text.textId));
}

}  // namespace

void pzvShowAllCommandStates(const PZV_PAINTER& painter, HMENU menuBar, std::string_view activeView) {
    pzvShowCommandStates(painter, menuBar, activeView);
    ShowTopLevelStates(painter, menuBar, activeView.empty() || activeView == PZVIEW_DESIGN);
    const PZV_STEPS steps = pzvSteps(painter);
    ShowUndoText(menuBar, IDM_UNDO, steps.CanUndo(), texts::kUndoStep, steps.UndoDescription());
    ShowUndoText(menuBar, IDM_REDO, steps.CanRedo(), texts::kRedoStep, steps.done.RedoDescription());
    ShowPrintText(menuBar, texts::kPrintDefinition);
    if (painter.object && painter.object->richText) ShowRichTextTexts(menuBar);
    for (const ToolbarCommand& shown : kToolbarCommands) {
        const PZV_COMMAND* command = pzvFindCommand(shown.id);
        const bool checked = command && command->checked && command->checked(painter);
        kxsysSetCommandState(
            painter.app, painter.documentWindow, shown.id,
            (IsEnabled(painter, shown.follows, activeView) ? KXCMD_ENABLED : KXCMD_DISABLED) |
                (checked ? KXCMD_CHECKED : 0));
    }
}

namespace {

// Menus that have no command, by one that stands in each.
struct MenuWith {
    unsigned id;
    unsigned command;
};
constexpr MenuWith kMenus[] = {{IDM_BORDER, IDM_BORDER_NONE},
                               {IDM_ALIGN_MENU, IDM_LEFT_EDGES},
                               {IDM_SPACE_MENU, IDM_SPACE_HORIZONTALLY},
                               {IDM_SIZE_MENU, IDM_SAME_WIDTHS},
                               {IDM_GO_TO_MENU, IDM_EDIT_FOCUS},
                               {IDM_CONTROL_MENU, IDM_TEXT}};

// The innermost one in which the command stands. False when it stands in none, or beside the popups.
bool EnablePopupWith(HMENU menu, unsigned command, bool enabled) {
    for (int i = 0; i < GetMenuItemCount(menu); ++i) {
        const HMENU popup = GetSubMenu(menu, i);
        if (!popup || GetMenuState(popup, command, MF_BYCOMMAND) < 0) continue;
        if (!EnablePopupWith(popup, command, enabled)) EnableAt(menu, i, enabled);
        return true;
    }
    return false;
}

// A popup that was greyed because nothing could be chosen there.
void OpenPopupsWith(HMENU menuBar, unsigned command) {
    for (int i = 0; i < GetMenuItemCount(menuBar); ++i)
        if (const HMENU popup = GetSubMenu(menuBar, i)) EnablePopupWith(popup, command, true);
}

// What ends a mode in which the layout can't be reached stays within reach.
void EnableAllMenus(const PZV_PAINTER& painter, HMENU menuBar, bool enabled) {
    const bool isInMode = painter.tabOrderMode || kxDrawZoom(painter.surface, 0) != 100;
    for (int i = 0; i < GetMenuItemCount(menuBar); ++i)
        EnableAt(menuBar, i, enabled || (isInMode && IsReachable(painter, GetSubMenu(menuBar, i))));
}

}  // namespace

void pzvApplyMenuState(const PZV_PAINTER& painter, const PZV_MENUSTATE& state) {
    KX_APPRECORD* const app = painter.app;
    const HWND document = painter.documentWindow;
    const HMENU menuBar = kxsysGetFrameMenu(app, document);
    for (const auto& [id, flags] : state) {
        const bool enabled = flags & PZVMS_ENABLED;
        if (id == texts::kPrintReport || id == texts::kPrintDefinition) {
            ShowPrintText(menuBar, id);
            continue;
        }
        if (id == IDM_ALL_MENUS) {
            EnableAllMenus(painter, menuBar, enabled);
            continue;
        }
        const auto menu = std::ranges::find(kMenus, id, &MenuWith::id);
        if (menu != std::end(kMenus)) EnablePopupWith(menuBar, menu->command, enabled);
        const unsigned command = id == IDM_REPLACE_STATE ? IDM_REPLACE : id;
        const bool hasItem = EnableMenuItem(menuBar, command, enabled ? MF_ENABLED : MF_GRAYED) >= 0;
        if (!hasItem) kxsysSetCommandState(app, document, command, enabled ? KXCMD_ENABLED : KXCMD_DISABLED);
        if (hasItem && enabled) OpenPopupsWith(menuBar, command);
        if (flags & (PZVMS_CHECK | PZVMS_UNCHECK))
            CheckMenuItem(menuBar, command, flags & PZVMS_CHECK ? MF_CHECKED : MF_UNCHECKED);
    }
}
