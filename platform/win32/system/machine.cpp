#include <QApplication>

#include "win32/system.h"

bool MessageBeep(UINT) {
    QApplication::beep();
    return true;
}

DWORD GetCurrentProcessId() {
    return static_cast<DWORD>(QCoreApplication::applicationPid());
}
