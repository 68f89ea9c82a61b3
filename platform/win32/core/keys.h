// Virtual keys and Qt's, and which are down.
#pragma once

#include <Qt>

#include "win32/types.h"

class QInputEvent;

namespace win32 {

// 0 for a key that has no virtual number.
int VirtualKeyOf(int qtKey);
Qt::Key QtKeyOf(int virtualKey);
bool IsModifier(int qtKey);  // Alt and the like only begin a key

// What GetKeyState answers, as of the latest event.
void NoteKey(int virtualKey, bool down);
void NoteModifiers(Qt::KeyboardModifiers modifiers);
void NoteButtons(Qt::MouseButtons buttons);
Qt::KeyboardModifiers DownModifiers();
Qt::MouseButtons DownButtons();

}  // namespace win32
