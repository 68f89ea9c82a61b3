#include "win32/dialogs/dialog_window.h"

#include <QScreen>
#include <QWidget>
#include <algorithm>

#include "win32/controls/tab_order.h"
#include "win32/core/window_object.h"
#include "win32/dialogs/dialog_keys.h"
#include "win32/dialogs/dialog_layout.h"
#include "win32/gdi/qt_bridge.h"

namespace win32 {
namespace {

constexpr std::string_view kDialogClass = "#32770";
// Beside DWL_MSGRESULT.
constexpr int kDialogWord = 1;

bool IsColorQuestion(UINT message) {
    return message >= WM_CTLCOLOREDIT && message <= WM_CTLCOLORSTATIC;
}

LRESULT AnswerByDefault(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_CLOSE: {
            const HWND cancel = GetDlgItem(window, IDCANCEL);
            if (!cancel || IsWindowEnabled(cancel))
                SendMessage(window, WM_COMMAND, IDCANCEL, reinterpret_cast<LPARAM>(cancel));
            return 0;
        }
        case WM_SETFONT:
            if (QWidget* client = ClientWidget(window))
                client->setFont(ToQFont(reinterpret_cast<HFONT>(wParam)));
            return DefWindowProc(window, message, wParam, lParam);
        case DM_GETDEFID: {
            const HWND button = DefaultButton(window);
            return button ? static_cast<LRESULT>(
                                MAKELONG(static_cast<unsigned>(GetDlgCtrlID(button)), DC_HASDEFID))
                          : 0;
        }
        case DM_SETDEFID:
            SetDefaultButton(window, GetDlgItem(window, static_cast<int>(wParam)));
            return TRUE;
        default:
            return DefWindowProc(window, message, wParam, lParam);
    }
}

LRESULT DialogProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    Dialog* dialog = FindDialog(window);
    if (!dialog || !dialog->procedure) {
        if (dialog && message == WM_NCDESTROY) delete dialog;
        return AnswerByDefault(window, message, wParam, lParam);
    }
    // An answer that the procedure has already given to an outer message outlives the inner ones.
    const std::intptr_t outerResult = SetWindowLong(window, DWL_MSGRESULT, 0);
    ++dialog->depth;
    const std::intptr_t handled = dialog->procedure(window, message, wParam, lParam);
    const std::intptr_t result = GetWindowLong(window, DWL_MSGRESULT);
    dialog = FindDialog(window);
    if (!dialog) return result;
    if (--dialog->depth > 0) SetWindowLong(window, DWL_MSGRESULT, outerResult);
    if (message == WM_NCDESTROY) {
        SetWindowLong(window, kDialogWord, 0);
        delete dialog;
        return 0;
    }
    if (handled) return message == WM_INITDIALOG || IsColorQuestion(message) ? handled : result;
    return AnswerByDefault(window, message, wParam, lParam);
}

// As far as the screen has room for it.
void Center(QWidget& frame, QPoint middle) {
    const QRect screen = frame.screen()->availableGeometry();
    QRect place(QPoint(), frame.size());
    place.moveCenter(middle);
    const int x = std::max(std::min(place.x(), screen.right() - place.width()), screen.left());
    const int y = std::max(std::min(place.y(), screen.bottom() - place.height()), screen.top());
    frame.move(x, y);
}

std::intptr_t RunModal(HWND window) {
    const std::shared_ptr<ModalRun> run = FindDialog(window)->run;
    if (!run->ended) {
        ShowAlone(window);
        PumpMessagesUntil([&] { return run->ended || !IsWindow(window); });
    }
    DestroyWindow(window);
    return run->result;
}

QWidget* FirstTabStop(HWND dialog) {
    const QWidget* client = ClientWidget(dialog);
    QWidget* first = NextInTabOrder(client, true);
    return first && client->isAncestorOf(first) ? first : nullptr;
}

}  // namespace

void RegisterDialogs() {
    WNDCLASS description;
    description.lpszClassName = kDialogClass;
    description.lpfnWndProc = DialogProcedure;
    description.windowWords = kDialogWord + 1;
    description.hbrBackground = GetSysColorBrush(COLOR_BTNFACE);
    description.style = CS_GLOBALCLASS | CS_DBLCLKS;
    RegisterClass(description);
    AddKeyHook(HandleDialogKey);
}

Dialog* FindDialog(HWND window) {
    const WindowObject* object = FindWindowObject(window);
    if (!object || object->windowClass->description.lpfnWndProc != DialogProcedure) return nullptr;
    return reinterpret_cast<Dialog*>(GetWindowLong(window, kDialogWord));
}

HWND BuildDialog(HINSTANCE module, const DialogTemplate& dialogTemplate, HWND owner, DWORD style) {
    const HWND window = CreateWindowEx(0, kDialogClass, dialogTemplate.title, style & ~WS_VISIBLE, 0, 0, 0, 0,
                                       owner, nullptr, module, nullptr);
    if (!window) return nullptr;
    auto* dialog = new Dialog;
    SetWindowLong(window, kDialogWord, reinterpret_cast<std::intptr_t>(dialog));
    dialog->layout = new DialogLayout(window);
    if (!dialog->layout->build(dialogTemplate, module)) {
        DestroyWindow(window);
        return nullptr;
    }
    if (style & WS_CHILD) return window;
    QWidget& frame = *FindWindowObject(window)->frame;
    const QWidget* around = ClientWidget(owner);
    Center(frame, around && around->isVisible() ? around->window()->geometry().center()
                                                : frame.screen()->availableGeometry().center());
    return window;
}

void InitDialog(HWND window, DLGPROC procedure, LPARAM parameter) {
    FindDialog(window)->procedure = procedure;
    const HWND before = GetFocus();
    const QRect place = FindWindowObject(window)->frame->geometry();
    const LRESULT wanted = SendMessage(
        window, WM_INITDIALOG, reinterpret_cast<WPARAM>(WindowOfWidget(FirstTabStop(window))), parameter);
    if (!IsWindow(window)) return;
    FindDialog(window)->layout->fit();
    // What the procedure added may have made it larger.
    QWidget& frame = *FindWindowObject(window)->frame;
    if (frame.isWindow() && frame.pos() == place.topLeft() && frame.size() != place.size())
        Center(frame, place.center());
    // A procedure that moved the focus itself has the last word, whatever it answers.
    if (!wanted || GetFocus() != before) return;
    // The procedure may have disabled a control, or made a choice among radio buttons.
    QWidget* first = FirstTabStop(window);
    if (!first) return;
    first->setFocus(Qt::TabFocusReason);
    SetFocus(WindowOfWidget(first));
    // What stands in a field is there to be replaced.
    SendMessage(WindowOfWidget(first), EM_SETSEL, 0, -1);
}

}  // namespace win32

using namespace win32;

HWND CreateDialogIndirectParam(HINSTANCE module, const DialogTemplate& dialogTemplate, HWND owner,
                               DLGPROC procedure, LPARAM parameter) {
    const HWND window = BuildDialog(module, dialogTemplate, owner, dialogTemplate.style);
    if (!window) return nullptr;
    InitDialog(window, procedure, parameter);
    if (dialogTemplate.style & WS_VISIBLE) ShowWindow(window, SW_SHOW);
    return IsWindow(window) ? window : nullptr;
}

void ShowAlone(HWND dialog) {
    if (const WindowObject* object = FindWindowObject(dialog))
        object->frame->setWindowModality(Qt::ApplicationModal);
    ShowWindow(dialog, SW_SHOW);
}

std::intptr_t DialogBoxIndirectParam(HINSTANCE module, const DialogTemplate& dialogTemplate, HWND owner,
                                     DLGPROC procedure, LPARAM parameter) {
    const HWND window = BuildDialog(module, dialogTemplate, owner, dialogTemplate.style);
    if (!window) return -1;
    const auto run = std::make_shared<ModalRun>();
    FindDialog(window)->run = run;
    InitDialog(window, procedure, parameter);
    return IsWindow(window) ? RunModal(window) : run->result;
}

bool EndDialog(HWND window, std::intptr_t result) {
    const Dialog* dialog = FindDialog(window);
    if (!dialog || !dialog->run) return false;
    *dialog->run = {true, result};
    ShowWindow(window, SW_HIDE);
    return true;
}

bool PlaceInDialog(HWND window, int placeholder, HWND placed) {
    const Dialog* dialog = FindDialog(window);
    const WindowObject* held = FindWindowObject(GetDlgItem(window, placeholder));
    const WindowObject* guest = FindWindowObject(placed);
    if (!dialog || !held || !guest || !dialog->layout->share(*held->frame, *guest->frame)) return false;
    QWidget::setTabOrder(held->client, guest->client);
    SetWindowPos(placed, held->handle, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
    ShowWindow(held->handle, SW_HIDE);
    dialog->layout->fit();
    return true;
}
