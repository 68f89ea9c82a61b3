// What the person has for files that this program doesn't show, and for mail.
#include <QFileInfo>
#include <QProcess>
#include <QStandardPaths>

#include "win32/core/qt_values.h"
#include "win32/system.h"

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
