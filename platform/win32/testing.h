// For tests and tours: real mouse and key events, which reach a window the way a person's do, and pictures.
#pragma once

#include "win32/types.h"
#include "win32/window.h"

// Positions are the window's client area's. `keys` holds MK_SHIFT and MK_CONTROL.
enum class MouseButton { Left, Right };
void MouseMove(HWND window, int x, int y, WPARAM keys = 0);
void MousePress(HWND window, int x, int y, MouseButton button = MouseButton::Left, WPARAM keys = 0);
void MouseRelease(HWND window, int x, int y, MouseButton button = MouseButton::Left, WPARAM keys = 0);
void MouseClick(HWND window, int x, int y, MouseButton button = MouseButton::Left, WPARAM keys = 0);
void MouseDoubleClick(HWND window, int x, int y, MouseButton button = MouseButton::Left, WPARAM keys = 0);
// Its second half, which another window may get.
void MouseSecondClick(HWND window, int x, int y, MouseButton button = MouseButton::Left, WPARAM keys = 0);
// A double click whose first press puts something else under the pointer comes so.
void MousePressTwice(HWND window, int x, int y);
void MouseWheel(HWND window, int x, int y, int notches);  // below 0: towards the person
// Keys go to the window with the focus, or else to the active one.
void KeyPress(int virtualKey, WPARAM keys = 0);
void TypeText(std::string_view text);
void TypeOnKeypad(std::string_view text);
// As dead keys and input methods hand it over, which may show something else until then.
void ComposeText(std::string_view text, std::string_view shownBefore = {});

// As another program's text is dragged there and let go. False: it is refused.
bool DropText(HWND window, int x, int y, std::string_view text);

// Puts a picture on the clipboard, as browsers do with the page that shows it, and the screen without one.
void CopyPicture(std::string_view file, std::string_view html = {});

// Paints what waits and saves the whole window with all in it.
bool SaveWindowPicture(HWND window, std::string_view path);
// As the person reads it: a maximized document stands in the frame's caption.
std::string ShownCaption(HWND window);
