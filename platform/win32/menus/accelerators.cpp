// Keys that are commands.
#include <QApplication>
#include <QKeyEvent>
#include <QWidget>
#include <algorithm>

#include "win32/core/handle_table.h"
#include "win32/core/keys.h"
#include "win32/core/window_object.h"
#include "win32/menus/menu.h"

using namespace win32;

namespace {

constexpr std::string_view kTableProperty = "accelerators";

using Table = std::vector<AcceleratorEntry>;
HandleTable<HACCEL, Table>& Tables() {
    static HandleTable<HACCEL, Table> tables;
    return tables;
}

bool IsDown(int virtualKey) {
    return GetKeyState(virtualKey) < 0;
}

// Editors claim the keys that they edit with.
bool NeedsKeyItself(HWND focus, int virtualKey) {
    QWidget* client = ClientWidget(focus);
    if (!client) return false;
    QWidget* editor = client->focusWidget() ? client->focusWidget() : client;
    const Qt::KeyboardModifiers modifiers = DownModifiers();
    const bool types = virtualKey >= '0' && virtualKey <= 'Z' && !(modifiers & ~Qt::ShiftModifier);
    QKeyEvent question(QEvent::ShortcutOverride, QtKeyOf(virtualKey), modifiers,
                       types ? QString(QChar(virtualKey)) : QString());
    question.ignore();
    QApplication::sendEvent(editor, &question);
    return question.isAccepted();
}

const AcceleratorEntry* FindEntry(const Table& table, int virtualKey) {
    const auto found = std::ranges::find_if(table, [virtualKey](const AcceleratorEntry& entry) {
        return entry.key == virtualKey && entry.control == IsDown(VK_CONTROL) &&
               entry.shift == IsDown(VK_SHIFT) && entry.alt == IsDown(VK_MENU);
    });
    return found == table.end() ? nullptr : &*found;
}

// Commands that the menu doesn't have are always on.
bool IsOn(HWND window, unsigned command) {
    window = TopLevelOf(window);
    const HMENU menu = GetMenu(window);
    if (!FindItem(menu, command, MF_BYCOMMAND)) return true;
    // The owner brings the menu's state up to date, as before it opens.
    SendMessage(window, WM_INITMENU, reinterpret_cast<WPARAM>(menu), 0);
    const MenuItem* item = FindItem(menu, command, MF_BYCOMMAND);
    return !item || IsUsable(*item);
}

bool HandleKey(const KeyMessage& message) {
    if (message.message != WM_KEYDOWN && message.message != WM_SYSKEYDOWN) return false;
    const int virtualKey = static_cast<int>(message.wParam);
    for (HWND window = message.window; window;) {
        const Table* table = Tables().find(static_cast<HACCEL>(GetProp(window, kTableProperty)));
        const AcceleratorEntry* entry = table ? FindEntry(*table, virtualKey) : nullptr;
        if (entry) {
            if (NeedsKeyItself(message.window, virtualKey)) return false;
            const unsigned command = entry->command;
            if (IsOn(window, command)) PostMessage(window, WM_COMMAND, MAKEWPARAM(command, 1), 0);
            return true;
        }
        const WindowObject* object = FindWindowObject(window);
        window = object && object->isChild() ? object->parent : nullptr;
    }
    return false;
}

}  // namespace

HACCEL LoadAccelerators(HINSTANCE module, unsigned id) {
    const std::span<const AcceleratorEntry> entries =
        module ? module->accelerators(id) : std::span<const AcceleratorEntry>();
    if (entries.empty()) return nullptr;
    return Tables().add(std::make_unique<Table>(entries.begin(), entries.end()));
}

bool DestroyAcceleratorTable(HACCEL accelerators) {
    return Tables().take(accelerators) != nullptr;
}

void SetAccelerators(HWND window, HACCEL accelerators) {
    [[maybe_unused]] static const int hook = AddKeyHook(HandleKey);
    SetProp(window, kTableProperty, accelerators);
}
