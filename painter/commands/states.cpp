#include "painter/commands/states.h"

#include "painter/commands/command.h"
#include "resources/resources.h"

namespace {

// Toolbar buttons that open a list of commands follow one of them. The others have no menu item either.
struct ToolbarCommand {
    unsigned id;
    unsigned follows;
};
constexpr ToolbarCommand kToolbarCommands[] = {
    {602, 602},   {604, 604},   {700, 700},   {702, 702},   {724, 1420},  {728, 1760},
    {732, 1780},  {734, 1812},  {1084, 602},  {1086, 602},  {1088, 602},  {1090, 602},
    {1092, 1092}, {1094, 1094}, {1096, 1096}, {1098, 1098}, {1546, 1546}, {1934, 1934},
    {1996, 1996}, {2000, 2000}, {2002, 2002}, {2004, 2004}, {2006, 2006},
};

bool IsEnabled(const PZV_PAINTER& painter, unsigned id) {
    const PZV_COMMAND* command = pzvFindCommand(id);
    return command && pzvIsCommandEnabled(painter, *command);
}

bool IsUsable(HMENU menu, int position);

// A popup in which nothing can be chosen needn't open.
bool ShowPopupStates(HMENU menu) {
    bool any = false;
    for (int i = 0; i < GetMenuItemCount(menu); ++i) {
        if (const HMENU popup = GetSubMenu(menu, i))
            EnableMenuItem(menu, static_cast<unsigned>(i),
                           MF_BYPOSITION | (ShowPopupStates(popup) ? MF_ENABLED : MF_GRAYED));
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
    constexpr unsigned kZoom = 20012;
    constexpr unsigned kTabOrder = 1468;
    constexpr unsigned kSave = 1452;
    const auto holds = [popup](unsigned id) { return GetMenuState(popup, id, MF_BYCOMMAND) >= 0; };
    if (painter.tabOrderMode) return holds(kTabOrder) || holds(kSave);
    return kxDrawZoom(painter.surface, 0) == 100 || holds(kZoom);
}

void ShowTopLevelStates(const PZV_PAINTER& painter, HMENU menuBar) {
    for (int i = 0; i < GetMenuItemCount(menuBar); ++i)
        EnableMenuItem(
            menuBar, static_cast<unsigned>(i),
            MF_BYPOSITION | (IsReachable(painter, GetSubMenu(menuBar, i)) ? MF_ENABLED : MF_GRAYED));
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

constexpr unsigned kPrintReport = 20022;
constexpr unsigned kPrintDefinition = 20023;
void ShowPrintText(HMENU menu, unsigned textId) {
    constexpr unsigned kPrint = 1438;
    ShowText(menu, kPrint, "&" + LoadString(zvResources(), textId) + "...");
}

}  // namespace

void pzvShowCommandStates(const PZV_PAINTER& painter, HMENU menu) {
    for (const PZV_COMMAND& command : pzvCommands()) {
        const bool enabled = pzvIsCommandEnabled(painter, command);
        if (EnableMenuItem(menu, command.id, MF_BYCOMMAND | (enabled ? MF_ENABLED : MF_GRAYED)) < 0) continue;
        if (command.checked)
            CheckMenuItem(menu, command.id, command.checked(painter) ? MF_CHECKED : MF_UNCHECKED);
    }
    // Those of the first group are in the table.
    const std::size_t groups = painter.object ? painter.object->groups.size() : 0;
    for (unsigned id = PZVCMD_FIRSTGROUP + 2; id < PZVCMD_FIRSTGROUP + 2 * groups; ++id)
        EnableMenuItem(menu, id, MF_BYCOMMAND | (IsEnabled(painter, id) ? MF_ENABLED : MF_GRAYED));
    for (int i = 0; i < GetMenuItemCount(menu); ++i)
        if (const HMENU popup = GetSubMenu(menu, i)) ShowPopupStates(popup);
}

namespace {

// In a text they select its words and lines.
void ShowLetterTexts(HMENU menuBar) {
    struct Text {
        unsigned command;
        unsigned textId;
    };
    constexpr Text kTexts[] = {{1268, 3877}, {3091, 3878}, {3092, 3879}, {3089, 3880},
                               {3090, 3881}, {3036, 3882}, {3037, 3883}};
    for (const Text& text : kTexts) ShowText(menuBar, text.command, LoadString(zvResources(), text.textId));
}

}  // namespace

void pzvShowAllCommandStates(const PZV_PAINTER& painter, HMENU menuBar) {
    constexpr unsigned kUndo = 1258;
    constexpr unsigned kRedo = 1348;
    pzvShowCommandStates(painter, menuBar);
    ShowTopLevelStates(painter, menuBar);
    const IKX_UndoStack& steps = pzvSteps(painter);
    ShowUndoText(menuBar, kUndo, steps.CanUndo(), 8300, steps.UndoDescription());
    ShowUndoText(menuBar, kRedo, steps.CanRedo(), 8301, steps.RedoDescription());
    ShowPrintText(menuBar, kPrintDefinition);
    if (painter.object && painter.object->letter) ShowLetterTexts(menuBar);
    for (const ToolbarCommand& shown : kToolbarCommands) {
        const PZV_COMMAND* command = pzvFindCommand(shown.id);
        const bool checked = command && command->checked && command->checked(painter);
        kxsysSetCommandState(painter.app, painter.documentWindow, shown.id,
                             (IsEnabled(painter, shown.follows) ? KXCMD_ENABLED : KXCMD_DISABLED) |
                                 (checked ? KXCMD_CHECKED : 0));
    }
}

void pzvApplyMenuState(KX_APPRECORD* app, HWND document, const PZV_MENUSTATE& state) {
    const HMENU menuBar = kxsysGetFrameMenu(app, document);
    // Views know the item by a number of its own.
    constexpr unsigned kReplaceItem = 20018;
    constexpr unsigned kReplace = 20008;
    for (const auto& [id, flags] : state) {
        if (id == kPrintReport || id == kPrintDefinition) {
            ShowPrintText(menuBar, id);
            continue;
        }
        const unsigned command = id == kReplaceItem ? kReplace : id;
        const bool enabled = flags & PZVMS_ENABLED;
        const bool hasItem = EnableMenuItem(menuBar, command, enabled ? MF_ENABLED : MF_GRAYED) >= 0;
        if (!hasItem) kxsysSetCommandState(app, document, command, enabled ? KXCMD_ENABLED : KXCMD_DISABLED);
        if (flags & (PZVMS_CHECK | PZVMS_UNCHECK))
            CheckMenuItem(menuBar, command, flags & PZVMS_CHECK ? MF_CHECKED : MF_UNCHECKED);
    }
}
