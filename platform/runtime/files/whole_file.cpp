#include "runtime/files/whole_file.h"

#include <QSaveFile>

bool kxvmWriteWholeFile(const std::string& path, std::string_view content, std::string* reason) {
    QSaveFile file(QString::fromStdString(path));
    const auto size = static_cast<qint64>(content.size());
    const bool written = file.open(QIODevice::WriteOnly) && file.write(content.data(), size) == size;
    // Committing what failed removes it.
    const bool saved = written && file.commit();
    if (!saved && reason) *reason = file.errorString().toStdString();
    return saved;
}
