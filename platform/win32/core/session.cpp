#include <clocale>

#include "win32/controls/control.h"
#include "win32/core/application.h"
#include "win32/core/timers.h"
#include "win32/core/window_object.h"
#include "win32/dialogs/dialog_window.h"
#include "win32/gdi/system_look.h"
#include "win32/mdi/mdi_client.h"
#include "win32/menus/menu.h"

namespace {

win32::Application* application = nullptr;

}  // namespace

Win32Session::Win32Session(int& argumentCount, char** arguments) {
    application = new win32::Application(argumentCount, arguments);
    // Qt took over the desktop's way of writing numbers, which would break the reading of stored ones.
    std::setlocale(LC_NUMERIC, "C");
    QApplication::setQuitOnLastWindowClosed(false);
    win32::ApplySystemLook(*application);
    win32::RegisterControls();
    win32::RegisterDialogs();
    win32::RegisterMdiClient();
}

Win32Session::~Win32Session() {
    for (const HWND window : win32::AllWindows()) DestroyWindow(window);
    win32::DestroyAllMenus();
    win32::KillTimersOf(nullptr);
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    delete application;
    application = nullptr;
}
