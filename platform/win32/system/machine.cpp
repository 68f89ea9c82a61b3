#include <QApplication>
#include <QDir>
#include <QFileInfo>
#include <QProcess>
#include <QStandardPaths>
#include <QTemporaryDir>

#include "win32/core/qt_values.h"
#include "win32/system.h"

bool MessageBeep(UINT) {
    QApplication::beep();
    return true;
}

DWORD GetCurrentProcessId() {
    return static_cast<DWORD>(QCoreApplication::applicationPid());
}

std::string GetTempPath() {
    // Others may write to the machine's folder, so a file with a known name is only safe in one of our own.
    static const QTemporaryDir folder(QDir::tempPath() + "/zevoform-XXXXXX");
    return folder.isValid() ? folder.path().toStdString() + '/' : std::string();
}

namespace {

QString MailProgram() {
    return QStandardPaths::findExecutable("xdg-email");
}

// An absolute path can't be taken for an option.
bool HandOver(const QString& program, QStringList options, std::string_view path) {
    const QFileInfo file(win32::ToQString(path));
    return file.exists() && !program.isEmpty() &&
           QProcess::startDetached(program, options << file.absoluteFilePath());
}

}  // namespace

bool OpenInViewer(std::string_view path) {
    return HandOver(QStandardPaths::findExecutable("xdg-open"), {}, path);
}

bool CanMailFiles() {
    return !MailProgram().isEmpty();
}

bool MailFile(std::string_view path) {
    return HandOver(MailProgram(), {"--attach"}, path);
}
