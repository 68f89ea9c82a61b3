#include "win32/resources.h"

#include <QBuffer>
#include <QCursor>
#include <QGuiApplication>
#include <QImageReader>
#include <QPixmap>
#include <algorithm>
#include <map>

#include "win32/core/handle_table.h"
#include "win32/gdi/device_context.h"
#include "win32/gdi/qt_bridge.h"

using namespace win32;

namespace {

HandleTable<HICON, QImage>& Icons() {
    static HandleTable<HICON, QImage> icons;
    return icons;
}

HandleTable<HCURSOR, QCursor>& Cursors() {
    static HandleTable<HCURSOR, QCursor> cursors;
    return cursors;
}

struct SystemCursor {
    unsigned id;
    Qt::CursorShape shape;
};
constexpr SystemCursor kSystemCursors[] = {
    {IDC_ARROW, Qt::ArrowCursor},    {IDC_IBEAM, Qt::IBeamCursor},        {IDC_WAIT, Qt::WaitCursor},
    {IDC_CROSS, Qt::CrossCursor},    {IDC_SIZENWSE, Qt::SizeFDiagCursor}, {IDC_SIZENESW, Qt::SizeBDiagCursor},
    {IDC_SIZEWE, Qt::SizeHorCursor}, {IDC_SIZENS, Qt::SizeVerCursor},     {IDC_SIZEALL, Qt::SizeAllCursor},
    {IDC_NO, Qt::ForbiddenCursor},   {IDC_HAND, Qt::PointingHandCursor},
};

HCURSOR LoadSystemCursor(unsigned id) {
    static std::map<unsigned, HCURSOR> loaded;
    for (const SystemCursor& cursor : kSystemCursors) {
        if (cursor.id != id) continue;
        HCURSOR& handle = loaded[id];
        if (!handle) handle = Cursors().add(std::make_unique<QCursor>(cursor.shape));
        return handle;
    }
    return nullptr;
}

// Vector pictures are drawn at the size that is asked for, others scaled to it.
QImage Render(const PictureResource& picture, int width, int height) {
    QByteArray bytes(picture.data.data(), static_cast<qsizetype>(picture.data.size()));
    QBuffer buffer(&bytes);
    QImageReader reader(&buffer);
    if (width > 0 && height > 0) reader.setScaledSize(QSize(width, height));
    return reader.read();
}

QImage Render(const PictureResource& picture) {
    return Render(picture, picture.width, picture.height);
}

// Icons are shown by controls, on whatever screen these are.
QImage RenderForScreens(const PictureResource& picture) {
    const double density = qGuiApp->devicePixelRatio();
    const QSize dots = (QSizeF(picture.width, picture.height) * density).toSize();
    QImage image = Render(picture, dots.width(), dots.height());
    image.setDevicePixelRatio(density);
    return image;
}

}  // namespace

QIcon win32::ToQIcon(const PictureResource* picture) {
    if (!picture) return {};
    QIcon icon;
    for (const int width : {16, 20, 24, 32, 40, 48})
        icon.addPixmap(QPixmap::fromImage(
            Render(*picture, width, picture->height * width / std::max(picture->width, 1))));
    return icon;
}

// Toolbars are made anew for each first document, and drawing the pictures would be most of that work.
QIcon win32::CommandIcon(HINSTANCE module, unsigned command) {
    static std::map<std::pair<HINSTANCE, unsigned>, QIcon> icons;
    if (!module) return {};
    const auto [icon, isNew] = icons.try_emplace({module, command});
    if (isNew) icon->second = ToQIcon(module->bitmap(command));
    return icon->second;
}

std::string LoadString(HINSTANCE module, unsigned id) {
    return module ? std::string(module->text(id)) : std::string();
}

HBITMAP LoadBitmap(HINSTANCE module, unsigned id) {
    const PictureResource* picture = module ? module->bitmap(id) : nullptr;
    return picture ? FromQImage(Render(*picture)) : nullptr;
}

HICON LoadIcon(HINSTANCE module, unsigned id) {
    const PictureResource* picture = module ? module->icon(id) : nullptr;
    if (!picture) return nullptr;
    QImage image = RenderForScreens(*picture);
    return image.isNull() ? nullptr : Icons().add(std::make_unique<QImage>(std::move(image)));
}

bool DestroyIcon(HICON icon) {
    return Icons().take(icon) != nullptr;
}

bool DrawIcon(HDC dc, int x, int y, HICON icon) {
    const QImage image = ToQImage(icon);
    const QSize size = image.deviceIndependentSize().toSize();
    const HBITMAP bitmap = FromQImage(image);
    const bool drawn = DrawBitmap(dc, x, y, size.width(), size.height(), bitmap);
    DeleteObject(bitmap);
    return drawn;
}

HCURSOR LoadCursor(HINSTANCE module, unsigned id) {
    if (!module) return LoadSystemCursor(id);
    const PictureResource* picture = module->cursor(id);
    const QImage image = picture ? Render(*picture) : QImage();
    if (image.isNull()) return nullptr;
    return Cursors().add(
        std::make_unique<QCursor>(QPixmap::fromImage(image), picture->hotSpot.x, picture->hotSpot.y));
}

bool DestroyCursor(HCURSOR cursor) {
    for (const SystemCursor& system : kSystemCursors)
        if (LoadSystemCursor(system.id) == cursor) return true;
    return Cursors().take(cursor) != nullptr;
}

namespace win32 {

QImage ToQImage(HICON icon) {
    const QImage* image = Icons().find(icon);
    return image ? *image : QImage();
}

QCursor ToQCursor(HCURSOR cursor) {
    const QCursor* found = Cursors().find(cursor);
    return found ? *found : QCursor(Qt::ArrowCursor);
}

}  // namespace win32
