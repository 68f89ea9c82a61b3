#include <QDir>
#include <QStandardPaths>
#include <QTemporaryDir>

#include "win32/system.h"

namespace {

QString Standard(QStandardPaths::StandardLocation location) {
    return QStandardPaths::writableLocation(location) + "/zevoform";
}

std::string Made(const QString& folder) {
    QDir().mkpath(folder);
    return folder.toStdString();
}

}  // namespace

std::string GetConfigurationFolder() {
    const QString own = qEnvironmentVariable("ZEVOFORM_CONFIG");
    return Made(own.isEmpty() ? Standard(QStandardPaths::GenericConfigLocation) : own);
}

std::string GetDataFolder() {
    return Made(Standard(QStandardPaths::GenericDataLocation));
}

std::string GetDocumentsFolder() {
    const QString documents = QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation);
    return (QDir(documents).exists() ? documents : QDir::homePath()).toStdString();
}

std::string GetTempPath() {
    // Others may write to the machine's folder, so a file with a known name is only safe in one of our own.
    static const QTemporaryDir folder(QDir::tempPath() + "/zevoform-XXXXXX");
    return folder.isValid() ? folder.path().toStdString() + '/' : std::string();
}
