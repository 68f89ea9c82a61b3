#include "win32/core/keys.h"

#include <algorithm>
#include <bitset>

#include "win32/window.h"

namespace win32 {
namespace {

struct KeyPair {
    int virtualKey;
    Qt::Key key;
};
constexpr KeyPair kKeys[] = {
    {VK_BACK, Qt::Key_Backspace},  {VK_TAB, Qt::Key_Tab},       {VK_TAB, Qt::Key_Backtab},
    {VK_RETURN, Qt::Key_Return},   {VK_RETURN, Qt::Key_Enter},  {VK_SHIFT, Qt::Key_Shift},
    {VK_CONTROL, Qt::Key_Control}, {VK_MENU, Qt::Key_Alt},      {VK_ESCAPE, Qt::Key_Escape},
    {VK_SPACE, Qt::Key_Space},     {VK_PRIOR, Qt::Key_PageUp},  {VK_NEXT, Qt::Key_PageDown},
    {VK_END, Qt::Key_End},         {VK_HOME, Qt::Key_Home},     {VK_LEFT, Qt::Key_Left},
    {VK_UP, Qt::Key_Up},           {VK_RIGHT, Qt::Key_Right},   {VK_DOWN, Qt::Key_Down},
    {VK_INSERT, Qt::Key_Insert},   {VK_DELETE, Qt::Key_Delete},
};

std::bitset<256>& DownKeys() {
    static std::bitset<256> keys;
    return keys;
}

}  // namespace

int VirtualKeyOf(int qtKey) {
    if ((qtKey >= Qt::Key_A && qtKey <= Qt::Key_Z) || (qtKey >= Qt::Key_0 && qtKey <= Qt::Key_9))
        return qtKey;
    if (qtKey >= Qt::Key_F1 && qtKey <= Qt::Key_F12) return VK_F1 + qtKey - Qt::Key_F1;
    for (const KeyPair& pair : kKeys)
        if (pair.key == qtKey) return pair.virtualKey;
    return 0;
}

Qt::Key QtKeyOf(int virtualKey) {
    if (virtualKey >= VK_F1 && virtualKey <= VK_F12)
        return static_cast<Qt::Key>(Qt::Key_F1 + virtualKey - VK_F1);
    for (const KeyPair& pair : kKeys)
        if (pair.virtualKey == virtualKey) return pair.key;
    return static_cast<Qt::Key>(virtualKey);
}

bool IsModifier(int qtKey) {
    constexpr int kModifiers[] = {Qt::Key_Shift, Qt::Key_Control, Qt::Key_Alt, Qt::Key_AltGr, Qt::Key_Meta};
    return std::ranges::count(kModifiers, qtKey) > 0;
}

void NoteKey(int virtualKey, bool down) {
    if (virtualKey > 0 && virtualKey < 256) DownKeys()[static_cast<std::size_t>(virtualKey)] = down;
}

void NoteModifiers(Qt::KeyboardModifiers modifiers) {
    NoteKey(VK_SHIFT, modifiers.testFlag(Qt::ShiftModifier));
    NoteKey(VK_CONTROL, modifiers.testFlag(Qt::ControlModifier));
    NoteKey(VK_MENU, modifiers.testFlag(Qt::AltModifier));
}

void NoteButtons(Qt::MouseButtons buttons) {
    NoteKey(VK_LBUTTON, buttons.testFlag(Qt::LeftButton));
    NoteKey(VK_RBUTTON, buttons.testFlag(Qt::RightButton));
}

Qt::KeyboardModifiers DownModifiers() {
    Qt::KeyboardModifiers modifiers;
    modifiers.setFlag(Qt::ShiftModifier, DownKeys()[VK_SHIFT]);
    modifiers.setFlag(Qt::ControlModifier, DownKeys()[VK_CONTROL]);
    modifiers.setFlag(Qt::AltModifier, DownKeys()[VK_MENU]);
    return modifiers;
}

Qt::MouseButtons DownButtons() {
    Qt::MouseButtons buttons;
    buttons.setFlag(Qt::LeftButton, DownKeys()[VK_LBUTTON]);
    buttons.setFlag(Qt::RightButton, DownKeys()[VK_RBUTTON]);
    return buttons;
}

}  // namespace win32

short GetKeyState(int virtualKey) {
    const bool down = virtualKey > 0 && virtualKey < 256 && win32::DownKeys()[std::size_t(virtualKey)];
    return down ? static_cast<short>(-0x8000) : 0;
}
