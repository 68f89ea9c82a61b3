#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>
#include <algorithm>
#include <memory>

#include "win32/system.h"

namespace {

constexpr unsigned kFirstRegistered = 0xC000;

struct Clipboard {
    bool isOpen = false;
    HWND owner = nullptr;
    // What the next CloseClipboard shows to everybody; null while nothing changed.
    std::unique_ptr<QMimeData> changed;
    std::vector<std::string> formats;
};

Clipboard& TheClipboard() {
    static Clipboard clipboard;
    return clipboard;
}

const QMimeData* Content() {
    const Clipboard& clipboard = TheClipboard();
    return clipboard.changed ? clipboard.changed.get() : QGuiApplication::clipboard()->mimeData();
}

QString MimeTypeOf(unsigned format) {
    const std::vector<std::string>& formats = TheClipboard().formats;
    if (format < kFirstRegistered || format - kFirstRegistered >= formats.size()) return {};
    const QByteArray name = QByteArray::fromStdString(formats[format - kFirstRegistered]);
    return QStringLiteral("application/x-") + QString::fromLatin1(name.toPercentEncoding().toLower());
}

std::unique_ptr<QMimeData> CopyOf(const QMimeData* source) {
    auto copy = std::make_unique<QMimeData>();
    if (!source) return copy;
    for (const QString& format : source->formats()) copy->setData(format, source->data(format));
    if (source->hasImage()) copy->setImageData(source->imageData());
    return copy;
}

}  // namespace

unsigned RegisterClipboardFormat(std::string_view name) {
    if (name.empty()) return 0;
    std::vector<std::string>& formats = TheClipboard().formats;
    const auto known = std::ranges::find(formats, name);
    const auto index = static_cast<unsigned>(known - formats.begin());
    if (known == formats.end()) formats.emplace_back(name);
    return kFirstRegistered + index;
}

bool OpenClipboard(HWND owner) {
    Clipboard& clipboard = TheClipboard();
    if (clipboard.isOpen && clipboard.owner != owner) return false;
    clipboard.isOpen = true;
    clipboard.owner = owner;
    return true;
}

bool CloseClipboard() {
    Clipboard& clipboard = TheClipboard();
    if (!std::exchange(clipboard.isOpen, false)) return false;
    if (clipboard.changed) QGuiApplication::clipboard()->setMimeData(clipboard.changed.release());
    return true;
}

bool EmptyClipboard() {
    if (!TheClipboard().isOpen) return false;
    TheClipboard().changed = std::make_unique<QMimeData>();
    return true;
}

bool SetClipboardData(unsigned format, std::string_view data) {
    Clipboard& clipboard = TheClipboard();
    const QString type = MimeTypeOf(format);
    if (!clipboard.isOpen || (format != CF_TEXT && type.isEmpty())) return false;
    if (!clipboard.changed) clipboard.changed = CopyOf(Content());
    const auto size = static_cast<qsizetype>(data.size());
    if (format == CF_TEXT)
        clipboard.changed->setText(QString::fromUtf8(data.data(), size));
    else
        clipboard.changed->setData(type, QByteArray(data.data(), size));
    return true;
}

std::optional<std::string> GetClipboardData(unsigned format) {
    if (!TheClipboard().isOpen || !IsClipboardFormatAvailable(format)) return std::nullopt;
    if (format == CF_TEXT) return Content()->text().toStdString();
    return Content()->data(MimeTypeOf(format)).toStdString();
}

bool IsClipboardFormatAvailable(unsigned format) {
    const QMimeData* content = Content();
    if (!content) return false;
    const QString type = MimeTypeOf(format);
    return format == CF_TEXT ? content->hasText() : !type.isEmpty() && content->hasFormat(type);
}
