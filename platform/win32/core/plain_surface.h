// A plain window's widgets: a frame with border, scroll bars and perhaps a menu bar, and inside it the client
// area, which shows the picture that the window's procedure draws.
#pragma once

#include <QRegion>
#include <array>

#include "win32/core/window_object.h"
#include "win32/gdi/objects.h"

class QScrollBar;

namespace win32 {

class PlainSurface {
  public:
    PlainSurface(WindowObject& window, QWidget* parent);

    QWidget* frame() const { return frame_; }
    QWidget* client() const { return client_; }
    const RasterPointer& raster() const { return raster_; }

    // Fits the client area into the frame; what becomes visible is invalid.
    void layOut();
    void showTouched();
    // As the display has it now; the raster follows with the next layout.
    PixelScale displayScale() const;

    void setTopBar(QWidget* bar);
    // Null for a window without this bar.
    QScrollBar* bar(int which) const { return bars_[which]; }
    void showBar(int which, bool show);

    // Waiting for WM_PAINT.
    QRegion invalid;
    bool erase = false;
    // Since the latest WM_PAINT was sent.
    bool wasPainted = false;

  private:
    int borderWidth() const;

    HWND window_ = nullptr;
    QWidget* frame_;
    QWidget* client_;
    QWidget* topBar_ = nullptr;
    std::array<QScrollBar*, 2> bars_{};
    RasterPointer raster_;
};

}  // namespace win32
