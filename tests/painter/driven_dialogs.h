// Dialogs that a test uses as a person does.
#pragma once

#include <gtest/gtest.h>

#include <cstdlib>
#include <functional>
#include <string>
#include <string_view>

#include "control/control.h"
#include "win32/testing.h"
#include "win32/win32.h"

// Runs `open`, which may show something modal, and `act` inside it. What is left open is cancelled.
template <class Open>
auto During(const Open& open, std::function<void(HWND dialog)> act) {
    static std::function<void(HWND)> step;
    static HWND before;
    step = std::move(act);
    before = GetActiveWindow();
    struct Timer {
        const std::uintptr_t id;
        ~Timer() { KillTimer(nullptr, id); }
    };
    const Timer timer{SetTimer(nullptr, 0, 1, [](HWND, UINT, std::uintptr_t id, DWORD) {
        const HWND dialog = GetActiveWindow();
        if (!dialog || dialog == before) return;
        KillTimer(nullptr, id);
        // It may show another dialog in the same way.
        const std::function<void(HWND)> taken = std::move(step);
        taken(dialog);
        if (IsWindow(dialog) && IsWindowVisible(dialog)) SendMessage(dialog, WM_CLOSE, 0, 0);
    })};
    return open();
}

inline void Press(HWND dialog, int button) {
    SendDlgItemMessage(dialog, button, BM_CLICK, 0, 0);
}

// Goes on in the dialog that follows, known by a control.
inline void Then(HWND dialog, int button, int control, std::function<void(HWND dialog)> act) {
    static std::function<void(HWND)> step;
    static int sought;
    static HWND before;
    step = std::move(act);
    before = dialog;
    sought = control;
    SetTimer(nullptr, 0, 1, [](HWND, UINT, std::uintptr_t id, DWORD) {
        const HWND next = GetActiveWindow();
        if (!next || next == before || !GetDlgItem(next, sought)) return;
        KillTimer(nullptr, id);
        const std::function<void(HWND)> taken = std::move(step);
        taken(next);
    });
    Press(dialog, button);
}

// A sheet's page that has the control.
inline HWND Holder(HWND window, int control) {
    if (GetDlgItem(window, control)) return window;
    for (HWND child = GetWindow(window, GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT))
        if (const HWND found = Holder(child, control)) return found;
    return nullptr;
}

inline void PressSheet(HWND sheet, WPARAM button) {
    SendMessage(sheet, PSM_PRESSBUTTON, button, 0);
}

// The list's row that says this becomes the current one.
inline void ChooseRow(HWND dialog, int list, std::string_view text) {
    const HWND rows = GetDlgItem(dialog, list);
    for (long row = static_cast<long>(zveSendMessage(rows, ZVEM_ROW_COUNT, 0, 0)); row > 0; --row) {
        std::string says;
        zveGetItemString(rows, row, 1, &says);
        if (says == text) return static_cast<void>(zveSendMessage(rows, ZVEM_GO_TO_ROW, 0, row));
    }
    ADD_FAILURE() << text << " isn't there";
}

// From one list of a dialog into another; rows count from 1.
inline void DragRow(HWND dialog, int from, int row, int to) {
    constexpr int kRowHeight = 16;
    const HWND source = GetDlgItem(dialog, from), target = GetDlgItem(dialog, to);
    MousePress(source, 20, row * kRowHeight - kRowHeight / 2);
    POINT end{20, 60};
    ClientToScreen(target, &end);
    ScreenToClient(source, &end);
    MouseMove(source, end.x, end.y, MK_LBUTTON);
    MouseRelease(source, end.x, end.y);
}

inline void Picture(HWND dialog, const std::string& name) {
    if (const char* folder = std::getenv("DIALOG_PICTURES"))
        SaveWindowPicture(dialog, std::string(folder) + "/" + name + ".png");
}
