#include "host/frame/frame_place.h"

#include <QGuiApplication>
#include <QScreen>
#include <QStyle>
#include <QWidget>
#include <algorithm>
#include <sstream>

#include "runtime/runtime.h"
#include "win32/core/window_object.h"

namespace host {
namespace {

// Left, top, width and height, and a word for a maximized frame, from run to run.
constexpr std::string_view kPlaceSection = "frame";
constexpr std::string_view kPlaceKey = "place";
constexpr std::string_view kMaximized = "maximized";

// There may be other screens than the last time, or smaller ones. Above the window stands its caption.
QRect KeptOnScreen(QRect place, const QWidget& window) {
    const QScreen* holder = QGuiApplication::screenAt(place.center());
    QRect room = (holder ? holder : window.screen())->availableGeometry();
    room.setTop(room.top() + window.style()->pixelMetric(QStyle::PM_TitleBarHeight));
    place.setSize(place.size().boundedTo(room.size()));
    place.moveTopLeft({std::clamp(place.left(), room.left(), room.right() + 1 - place.width()),
                       std::clamp(place.top(), room.top(), room.bottom() + 1 - place.height())});
    return place;
}

}  // namespace

// A small screen holds the whole frame, its caption included.
QSize FrameSize() {
    constexpr QSize kUsual(1360, 860);
    return kUsual.boundedTo(QGuiApplication::primaryScreen()->availableSize() * 0.93);
}

void KeepFramePlace(HWND frame) {
    const QWidget& window = *win32::ClientWidget(frame)->window();
    const QRect place = window.normalGeometry();
    std::ostringstream text;
    text << place.left() << ' ' << place.top() << ' ' << place.width() << ' ' << place.height();
    if (window.isMaximized()) text << ' ' << kMaximized;
    kxvmProfileSetString(kPlaceSection, kPlaceKey, text.str());
}

void RestoreFramePlace(HWND frame) {
    std::istringstream text(kxvmProfileReadString(kPlaceSection, kPlaceKey, ""));
    int left, top, width, height;
    if (!(text >> left >> top >> width >> height) || width <= 0 || height <= 0) return;
    QWidget& window = *win32::ClientWidget(frame)->window();
    window.setGeometry(KeptOnScreen({left, top, width, height}, window));
    std::string state;
    if (text >> state && state == kMaximized) window.setWindowState(Qt::WindowMaximized);
}

}  // namespace host
