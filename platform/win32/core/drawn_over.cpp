#include "win32/core/drawn_over.h"

#include <QPainter>
#include <QWidget>

#include "win32/core/painting.h"
#include "win32/core/window_object.h"

namespace win32 {
namespace {

constexpr const char* kName = "drawn over";

class DrawnOver final : public QWidget {
  public:
    explicit DrawnOver(QWidget* control) : QWidget(control) {
        setObjectName(kName);
        setAttribute(Qt::WA_TransparentForMouseEvents);
    }

    RasterPointer picture;
    QRegion drawn;

  protected:
    void paintEvent(QPaintEvent*) override {
        QPainter painter(this);
        painter.setClipRegion(drawn);
        QImage image = picture->view(QImage::Format_RGB32);
        image.setDevicePixelRatio(picture->scale().factor);
        painter.drawImage(0, 0, image);
    }
};

DrawnOver* Find(const WindowObject& control) {
    return static_cast<DrawnOver*>(control.client->findChild<QWidget*>(kName, Qt::FindDirectChildrenOnly));
}

}  // namespace

RasterPointer PictureOfControl(WindowObject& control) {
    const QImage now = control.client->grab().toImage().convertToFormat(QImage::Format_ARGB32_Premultiplied);
    auto picture = std::make_shared<Raster>(control.client->width(), control.client->height(), 0xFFFFFFFF,
                                            PixelScale{now.devicePixelRatio()});
    for (int y = 0; y < std::min(now.height(), picture->height()); ++y)
        std::copy_n(reinterpret_cast<const std::uint32_t*>(now.constScanLine(y)),
                    std::min(now.width(), picture->width()), picture->row(y));
    DrawnOver* over = Find(control);
    if (!over) over = new DrawnOver(control.client);
    over->picture = picture;
    picture->onFirstTouch = [window = control.handle] { ScheduleShow(window); };
    return picture;
}

void ShowDrawnOver(WindowObject& control) {
    DrawnOver* over = Find(control);
    if (!over) return;
    const RECT touched = over->picture->resetTouched();
    const double scale = over->picture->scale().factor;
    over->drawn |= QRectF(touched.left / scale, touched.top / scale, (touched.right - touched.left) / scale,
                          (touched.bottom - touched.top) / scale)
                       .toAlignedRect();
    over->setGeometry(control.client->rect());
    over->raise();
    over->show();
    over->update();
}

void ForgetDrawnOver(WindowObject& control, const QRegion& region) {
    DrawnOver* over = Find(control);
    if (!over) return;
    over->drawn -= region;
    over->update();
}

}  // namespace win32
