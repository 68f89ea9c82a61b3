// For tests and tours: choosing from menus without a mouse.
#pragma once

#include <functional>

#include "win32/menus.h"

// Goes through the window's menu bar to the command, with all messages on the way. False when it isn't there
// or greyed.
bool ChooseMenuCommand(HWND window, unsigned command);

// A letter while the keys go to the window's menu bar.
void TypeIntoMenuBar(HWND window, char letter);

// In the menu that is open the mouse comes over its first item and leaves the menu, which then closes.
void PassOverOpenMenu();

// While it lives TrackPopupMenu shows nothing: `answer` looks at the menu and names the command, 0 for none.
class PopupMenuAnswers {
  public:
    explicit PopupMenuAnswers(std::function<unsigned(HMENU menu)> answer);
    ~PopupMenuAnswers();
    PopupMenuAnswers(const PopupMenuAnswers&) = delete;
    PopupMenuAnswers& operator=(const PopupMenuAnswers&) = delete;

    unsigned answer(HMENU menu) const { return answer_(menu); }

  private:
    std::function<unsigned(HMENU)> answer_;
    PopupMenuAnswers* outer_;
};
