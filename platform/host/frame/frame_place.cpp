#include "host/frame/frame_place.h"

#include <QGuiApplication>
#include <QScreen>
#include <QStyle>
#include <QWidget>
#include <algorithm>

#include "runtime/runtime.h"
#include "win32/core/window_object.h"

namespace host {
namespace {

// Place, size and whether the frame is maximized, from run to run.
constexpr std::string_view kPlaceSection = "frame";
constexpr std::string_view kPlaceKey = "place";

// The screen may be smaller than the last one. Above the window stands its caption.
void KeepOnScreen(QWidget& window) {
    QRect room = window.screen()->availableGeometry();
    room.setTop(room.top() + window.style()->pixelMetric(QStyle::PM_TitleBarHeight));
    QRect place = window.geometry();
    place.setSize(place.size().boundedTo(room.size()));
    place.moveTopLeft({std::clamp(place.left(), room.left(), room.right() + 1 - place.width()),
                       std::clamp(place.top(), room.top(), room.bottom() + 1 - place.height())});
    window.setGeometry(place);
}

}  // namespace

// A small screen holds the whole frame, its caption included.
QSize FrameSize() {
    constexpr QSize kUsual(1360, 860);
    return kUsual.boundedTo(QGuiApplication::primaryScreen()->availableSize() * 0.93);
}

void KeepFramePlace(HWND frame) {
    const QByteArray place = win32::ClientWidget(frame)->window()->saveGeometry().toBase64();
    kxvmProfileSetString(kPlaceSection, kPlaceKey, place.toStdString());
}

void RestoreFramePlace(HWND frame) {
    const std::string place = kxvmProfileReadString(kPlaceSection, kPlaceKey, "");
    QWidget& window = *win32::ClientWidget(frame)->window();
    const bool isRestored = window.restoreGeometry(QByteArray::fromBase64(QByteArray::fromStdString(place)));
    if (isRestored && !window.isMaximized() && !window.isFullScreen()) KeepOnScreen(window);
}

}  // namespace host
