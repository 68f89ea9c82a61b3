#include "win32/dialogs/dialog_keys.h"

#include <QApplication>
#include <QPushButton>
#include <QTabBar>
#include <QTabWidget>

#include "win32/controls/tab_order.h"
#include "win32/dialogs/dialog_window.h"

namespace win32 {
namespace {

bool Wants(HWND window, int key, LRESULT codes) {
    return (SendMessage(window, WM_GETDLGCODE, static_cast<WPARAM>(key), 0) & codes) != 0;
}

HWND DialogAround(HWND window) {
    while (window && !FindDialog(window))
        window = static_cast<HWND>(FindWindowObject(window) ? GetParent(window) : nullptr);
    return window;
}

bool IsChildWindow(HWND window) {
    return (GetWindowLong(window, GWL_STYLE) & WS_CHILD) != 0;
}

// The focused push button, else the nearest default button: a page's own or its sheet's.
bool PressButton(HWND focus) {
    HWND button = qobject_cast<QPushButton*>(ClientWidget(focus)) ? focus : nullptr;
    for (HWND dialog = DialogAround(focus); dialog && !button; dialog = DialogAround(GetParent(dialog))) {
        button = DefaultButton(dialog);
        if (!IsChildWindow(dialog)) break;
    }
    if (button && IsWindowEnabled(button)) SendMessage(button, BM_CLICK, 0, 0);
    return true;
}

// Where nothing is typed, a button's letter presses it without Alt, too.
bool PressButtonOf(char letter, HWND dialog, HWND focus) {
    if (!qobject_cast<QPushButton*>(ClientWidget(focus))) return false;
    for (HWND control = GetWindow(dialog, GW_CHILD); control; control = GetWindow(control, GW_HWNDNEXT)) {
        const auto* button = qobject_cast<QPushButton*>(ClientWidget(control));
        if (!button || !button->isEnabled() || button->isHidden()) continue;
        if (!button->text().contains(QString('&') + QLatin1Char(letter), Qt::CaseInsensitive)) continue;
        SendMessage(control, BM_CLICK, 0, 0);
        return true;
    }
    return false;
}

bool Leave(HWND dialog) {
    while (IsChildWindow(dialog)) {
        dialog = DialogAround(GetParent(dialog));
        if (!dialog) return false;
    }
    SendMessage(dialog, WM_CLOSE, 0, 0);
    return true;
}

bool AskForHelp(HWND dialog) {
    while (dialog && !SendMessage(dialog, WM_HELP, 0, 0))
        dialog = IsChildWindow(dialog) ? DialogAround(GetParent(dialog)) : nullptr;
    return true;
}

bool MoveOn() {
    const QWidget* focused = QApplication::focusWidget();
    QWidget* next = focused ? NextInTabOrder(focused, GetKeyState(VK_SHIFT) >= 0) : nullptr;
    if (next) next->setFocus(Qt::TabFocusReason);
    return next != nullptr;
}

// Around the focus, or else those of the dialog: who is on a sheet's buttons means its pages, too.
QTabWidget* TabsFor(HWND focus, HWND dialog) {
    for (QWidget* around = ClientWidget(focus); around; around = around->parentWidget())
        if (auto* tabs = qobject_cast<QTabWidget*>(around)) return tabs;
    return ClientWidget(dialog)->findChild<QTabWidget*>();
}

// A sheet's buttons may come before its pages.
void EnterPage(const QTabWidget& tabs) {
    QWidget* const first = NextInTabOrder(tabs.tabBar(), true);
    QWidget* next = first;
    while (next && !tabs.currentWidget()->isAncestorOf(next)) {
        next = NextInTabOrder(next, true);
        if (next == first) return;
    }
    if (next) next->setFocus(Qt::TabFocusReason);
}

// Lists would take the key for a letter of their rows.
bool TurnPage(HWND focus, HWND dialog) {
    QTabWidget* const tabs = TabsFor(focus, dialog);
    if (!tabs || tabs->count() < 2) return false;
    const int way = GetKeyState(VK_SHIFT) < 0 ? tabs->count() - 1 : 1;
    const QWidget* former = tabs->currentWidget();
    const bool isInPage = former->isAncestorOf(ClientWidget(focus));
    tabs->setCurrentIndex((tabs->currentIndex() + way) % tabs->count());
    if (isInPage && tabs->currentWidget() != former) EnterPage(*tabs);
    return true;
}

}  // namespace

HWND DefaultButton(HWND dialog) {
    for (HWND control = GetWindow(dialog, GW_CHILD); control; control = GetWindow(control, GW_HWNDNEXT)) {
        const auto* button = qobject_cast<QPushButton*>(ClientWidget(control));
        if (button && button->isDefault()) return control;
    }
    return nullptr;
}

void SetDefaultButton(HWND dialog, HWND button) {
    if (const HWND previous = DefaultButton(dialog)) SendMessage(previous, BM_SETSTYLE, BS_PUSHBUTTON, TRUE);
    SendMessage(button, BM_SETSTYLE, BS_DEFPUSHBUTTON, TRUE);
}

bool HandleDialogKey(const KeyMessage& message) {
    if (message.message != WM_KEYDOWN) return false;
    const HWND dialog = DialogAround(message.window);
    if (!dialog) return false;
    if (GetKeyState(VK_CONTROL) < 0) return message.wParam == VK_TAB && TurnPage(message.window, dialog);
    switch (message.wParam) {
        case VK_RETURN:
            return !Wants(message.window, VK_RETURN, DLGC_WANTALLKEYS) && PressButton(message.window);
        case VK_ESCAPE:
            return !Wants(message.window, VK_ESCAPE, DLGC_WANTALLKEYS) && Leave(dialog);
        case VK_TAB:
            return !Wants(message.window, VK_TAB, DLGC_WANTALLKEYS | DLGC_WANTTAB) && MoveOn();
        case VK_F1:
            return AskForHelp(dialog);
        default:
            return message.wParam >= 'A' && message.wParam <= 'Z' &&
                   PressButtonOf(static_cast<char>(message.wParam), dialog, message.window);
    }
}

}  // namespace win32
