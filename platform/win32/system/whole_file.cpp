#include "win32/whole_file.h"

#include <fcntl.h>

#include <QSaveFile>

struct KX_WHOLEFILE::File {
    explicit File(const QString& path) : file(path) {}
    QSaveFile file;
    qint64 begun = 0;  // the disk has been told to write what stands before
    bool good = false;
};

KX_WHOLEFILE::KX_WHOLEFILE(const std::string& path)
    : file_(std::make_unique<File>(QString::fromStdString(path))) {
    file_->good = file_->file.open(QIODevice::WriteOnly | QIODevice::Unbuffered);
}

KX_WHOLEFILE::~KX_WHOLEFILE() = default;

// The disk works meanwhile, so that nobody has to wait for all of it at the end.
bool KX_WHOLEFILE::write(std::string_view piece) {
    // A disk that gets full takes a part, and only then refuses and tells why.
    while (file_->good && !piece.empty()) {
        const qint64 taken = file_->file.write(piece.data(), static_cast<qint64>(piece.size()));
        file_->good = taken > 0;
        if (file_->good) piece.remove_prefix(static_cast<std::size_t>(taken));
    }
    constexpr qint64 kPiece = 1 << 20;
    const qint64 written = file_->file.pos();
    if (file_->good && written - file_->begun >= kPiece) {
        const int handle = file_->file.handle();
        sync_file_range(handle, 0, file_->begun, SYNC_FILE_RANGE_WAIT_BEFORE);
        sync_file_range(handle, file_->begun, written - file_->begun, SYNC_FILE_RANGE_WRITE);
        file_->begun = written;
    }
    return file_->good;
}

bool KX_WHOLEFILE::replaceBeginning(std::string_view piece) {
    const qint64 end = file_->file.pos();
    file_->good = file_->good && file_->file.seek(0) && write(piece) && file_->file.seek(end);
    return file_->good;
}

bool KX_WHOLEFILE::isGood() const {
    return file_->good;
}

// Committing what failed removes it.
bool KX_WHOLEFILE::finish() {
    return file_->good = file_->good && file_->file.commit();
}

std::string KX_WHOLEFILE::reason() const {
    return file_->file.errorString().toStdString();
}

bool kxvmWriteWholeFile(const std::string& path, std::string_view content, std::string* reason) {
    KX_WHOLEFILE file(path);
    const bool saved = file.write(content) && file.finish();
    if (!saved && reason) *reason = file.reason();
    return saved;
}
