/*
 * Builds the Qt side of a plain window: a frame widget holding an optional top bar, optional
 * scroll bars and a client widget, which shows the raster that contexts draw on. layOut places
 * these parts, fits the raster to the client's size and display scale and invalidates what is new.
 * Drawing then flows outward: a touch of the raster schedules a pass, showTouched turns the
 * touched pixels into a Qt update, and the client's paintEvent copies them to the screen. Setting
 * a top bar or showing a scroll bar changes the layout only at the next layOut.
 */
#include "win32/core/plain_surface.h"

#include <QApplication>
#include <QInputMethodEvent>
#include <QLabel>
#include <QPaintEvent>
#include <QPainter>
#include <QPointer>
#include <QScrollBar>
#include <QStyleOptionSlider>
#include <algorithm>
#include <cmath>
#include <utility>

#include "win32/core/application.h"
#include "win32/core/painting.h"
#include "win32/core/qt_values.h"
#include "win32/gdi.h"
#include "win32/gdi/qt_bridge.h"

namespace win32 {
namespace {

class FrameWidget final : public QWidget {
  public:
    using QWidget::QWidget;
    int border = 0;

    // Whoever comes here by Tab sees that the keys go here.
    void markFocus() {
        // The connection has this widget as its context and so ends with it. A repaint is asked
        // for only when the focus enters or leaves, not when it moves between widgets inside.
        connect(qApp, &QApplication::focusChanged, this, [this](QWidget*, QWidget* now) {
            const bool isHere = now && isAncestorOf(now);
            if (std::exchange(hasKeys_, isHere) != isHere) update();
        });
    }

  protected:
    void paintEvent(QPaintEvent*) override {
        QPainter painter(this);
        // As areas: a line would lie below the window's content where it begins between two pixels.
        const int line = hasKeys_ ? COLOR_HIGHLIGHT : COLOR_BTNSHADOW;
        // Fills everything with the line's colour; the next fill then covers all but a rim as wide
        // as the border.
        if (border > 0) painter.fillRect(rect(), ToQColor(GetSysColor(line)));
        painter.fillRect(rect().adjusted(border, border, -border, -border),
                         ToQColor(GetSysColor(COLOR_BTNFACE)));
    }

  private:
    bool hasKeys_ = false;
};

class ComposedText final : public QLabel {
  public:
    // Clicks pass through to the client below. Plain text keeps letters such as < from being read
    // as markup.
    explicit ComposedText(QWidget* parent) : QLabel(parent) {
        setAttribute(Qt::WA_TransparentForMouseEvents);
        setAutoFillBackground(true);
        setBackgroundRole(QPalette::Base);
        setFrameShape(Box);
        setTextFormat(Qt::PlainText);
        QFont underlined = font();
        underlined.setUnderline(true);
        setFont(underlined);
    }
};

class ClientArea final : public QWidget {
  public:
    ClientArea(HWND window, QWidget* parent) : QWidget(parent), window_(window) {
        // paintEvent copies finished pixels, so Qt needn't clear the area before it.
        setAttribute(Qt::WA_OpaquePaintEvent);
        setAttribute(Qt::WA_InputMethodEnabled);
        // Without this Qt reports mouse moves only while a button is held.
        setMouseTracking(true);
    }

    // The input method offers its letters there.
    QVariant inputMethodQuery(Qt::InputMethodQuery query) const override {
        if (query == Qt::ImCursorRectangle) return composed_ ? composed_->geometry() : QRect(0, 0, 1, 1);
        return QWidget::inputMethodQuery(query);
    }

  protected:
    // The window gets letters when they are whole. Until then a person sees what the keys make.
    void inputMethodEvent(QInputMethodEvent* event) override {
        // No letters are being composed any more. The QPointer turns null with the delete, so the
        // next text gets a new label.
        if (event->preeditString().isEmpty()) {
            delete composed_;
            return;
        }
        if (!composed_) composed_ = new ComposedText(this);
        composed_->setText(event->preeditString());
        composed_->adjustSize();
        composed_->show();
        composed_->raise();
    }
    void paintEvent(QPaintEvent* event) override {
        const WindowObject* window = FindWindowObject(window_);
        if (!window) return;
        // The window came to a display of another scale.
        if (window->surface->raster()->scale() != window->surface->displayScale()) {
            // This makes a raster of the new scale and invalidates all of it; once the window has
            // drawn there, showTouched brings another paintEvent.
            window->surface->layOut();
            return;
        }
        QPainter painter(this);
        const QImage picture = window->surface->raster()->view(QImage::Format_RGB32);
        const double scale = window->surface->raster()->scale().factor;
        if (scale == 1) {
            for (const QRect& part : event->region()) painter.drawImage(part.topLeft(), picture, part);
            return;
        }
        // Pixel by pixel, also where the window begins between two of the display's.
        const QPointF corner = painter.deviceTransform().map(QPointF(0, 0));
        // At scale 1.5 a client at x = 3 begins at display pixel 4.5. That rounds to 5, so the
        // picture is drawn 0.5 further right and its pixels meet the display's instead of being
        // smeared over two.
        const QPointF aside(std::round(corner.x()) - corner.x(), std::round(corner.y()) - corner.y());
        // Undoes Qt's own scaling, so that one raster pixel takes one display pixel.
        painter.scale(1 / scale, 1 / scale);
        painter.drawImage(aside, picture);
    }

  private:
    HWND window_;
    QPointer<QLabel> composed_;
};

// Paints its thumb alone when only that moved: rows are scrolled much more often than counted.
class WindowScrollBar final : public QScrollBar {
  public:
    using QScrollBar::QScrollBar;

  protected:
    void sliderChange(SliderChange change) override {
        if (change != SliderValueChange) return QScrollBar::sliderChange(change);
        // painted_ is where the thumb was last drawn, not where it was last set, so several moves
        // between two paints still clear the right spot.
        update(painted_);
        update(thumb());
    }
    void paintEvent(QPaintEvent* event) override {
        QScrollBar::paintEvent(event);
        painted_ = thumb();
    }

  private:
    QRect thumb() const {
        QStyleOptionSlider option;
        initStyleOption(&option);
        const QRect inside =
            style()->subControlRect(QStyle::CC_ScrollBar, &option, QStyle::SC_ScrollBarSlider, this);
        constexpr int kShadow = 2;
        // The margin takes in what a style draws just outside the thumb's rectangle, which would
        // otherwise stay behind as a trace.
        return inside.adjusted(-kShadow, -kShadow, kShadow, kShadow);
    }

    QRect painted_;
};

Qt::WindowFlags FlagsOf(const WindowObject& window) {
    if (window.isChild()) return Qt::Widget;
    // WS_CAPTION consists of two bits, one of which is WS_BORDER. A test for not zero would take a
    // popup with a plain border for a captioned one.
    const bool captioned = (window.style & WS_CAPTION) == WS_CAPTION;
    // Comes before the popup test, so a window that must not be activated is frameless whatever
    // its other styles say.
    if (window.exStyle & WS_EX_NOACTIVATE) return Qt::ToolTip | Qt::FramelessWindowHint;
    if ((window.style & WS_POPUP) && !captioned) return Qt::Tool | Qt::FramelessWindowHint;
    return window.owner ? Qt::Dialog : Qt::Window;
}

}  // namespace

PlainSurface::PlainSurface(WindowObject& window, QWidget* parent)
    : window_(window.handle),
      frame_(new FrameWidget(parent, FlagsOf(window))),
      client_(new ClientArea(window.handle, frame_)),
      raster_(std::make_shared<Raster>(0, 0)) {
    // The bars need frame_ as their parent. The raster starts empty, so the first layOut that
    // finds room treats the whole area as new.
    if (window.style & WS_HSCROLL) showBar(SB_HORZ, true);
    if (window.style & WS_VSCROLL) showBar(SB_VERT, true);
    if (window.style & WS_TABSTOP) static_cast<FrameWidget*>(frame_)->markFocus();
}

int PlainSurface::borderWidth() const {
    const WindowObject* window = FindWindowObject(window_);
    // The desktop draws the frame of a captioned window, so no border is added inside it. With
    // WS_EX_NOACTIVATE FlagsOf makes the window frameless, and its border styles count again.
    const bool isFramed = window && window->hasCaption() && !(window->exStyle & WS_EX_NOACTIVATE);
    const bool bordered =
        window && !isFramed && ((window->style & WS_BORDER) || (window->exStyle & WS_EX_CLIENTEDGE));
    return bordered ? GetSystemMetrics(SM_CXBORDER) : 0;
}

// This follows the display at once, while the raster keeps its own scale until layOut replaces it;
// paintEvent compares the two.
PixelScale PlainSurface::displayScale() const {
    return {client_->devicePixelRatioF()};
}

void PlainSurface::layOut() {
    const int border = borderWidth();
    static_cast<FrameWidget*>(frame_)->border = border;
    QRect room = frame_->rect().adjusted(border, border, -border, -border);
    if (topBar_) {
        // A bar whose height depends on its width gets what it needs for this width; others answer
        // 0 or less and get their size hint.
        const int height = topBar_->heightForWidth(room.width()) > 0 ? topBar_->heightForWidth(room.width())
                                                                     : topBar_->sizeHint().height();
        topBar_->setGeometry(room.left(), room.top(), room.width(), height);
        room.setTop(room.top() + height);
    }
    // isHidden and not isVisible, because a bar in a frame that isn't shown yet is not visible but
    // still needs its room.
    const auto shown = [this](int which) { return bars_[which] && !bars_[which]->isHidden(); };
    const int right = shown(SB_VERT) ? GetSystemMetrics(SM_CXVSCROLL) : 0;
    const int bottom = shown(SB_HORZ) ? GetSystemMetrics(SM_CYHSCROLL) : 0;
    const QRect inside = room.adjusted(0, 0, -right, -bottom);
    const QRect area(inside.topLeft(), QSize(std::max(inside.width(), 0), std::max(inside.height(), 0)));
    // QRect's right is the last column inside: an area 184 wide at x = 0 has right() = 183, so the
    // bar begins at 184.
    if (right) bars_[SB_VERT]->setGeometry(area.right() + 1, area.top(), right, area.height());
    if (bottom) bars_[SB_HORZ]->setGeometry(area.left(), area.bottom() + 1, area.width(), bottom);
    client_->setGeometry(area);
    // A wild size must not end the program: what lies below the picture's limit stays empty.
    const PixelScale scale = displayScale();
    // The number of rows that the pixel limit allows. At scale 2 each unit of area costs four
    // pixels, so a quarter of the rows fit. The divisor is at least 1 for an empty area.
    const double most = Raster::kMostPixels / (scale.factor * scale.factor) / std::max(area.width(), 1);
    // The cap at 1e9 comes before the cast, since a double beyond the range of int has no defined
    // result there.
    const int height = std::min(area.height(), static_cast<int>(std::min(most, 1e9)));
    const bool rescaled = raster_->scale() != scale;
    // With the same size and scale the picture and its invalid area stay as they are, so calling
    // layOut again costs little.
    if (SIZE{area.width(), height} == raster_->size() && !rescaled) return;

    // Contexts on the old picture draw into the void instead of past its end.
    const QRect before = rescaled ? QRect() : QRect(0, 0, raster_->size().cx, raster_->size().cy);
    if (rescaled)
        raster_ = std::make_shared<Raster>(area.width(), height, 0xFFFFFFFF, scale);
    else if (raster_.use_count() > 1)
        raster_ = std::make_shared<Raster>(*raster_);
    if (!rescaled) raster_->resize(area.width(), height);
    // Captures the handle and not this, so the call doesn't depend on the surface when a context
    // still holds the raster.
    raster_->onFirstTouch = [window = window_] { ScheduleShow(window); };
    const WindowObject* window = FindWindowObject(window_);
    const UINT style = window ? window->windowClass->description.style : 0;
    // The class style decides whether a new width or height repaints all. Without it, growing from
    // 100 by 80 to 120 by 80 invalidates just the 20 new columns, and shrinking adds nothing.
    const bool all = ((style & CS_HREDRAW) && before.width() != area.width()) ||
                     ((style & CS_VREDRAW) && before.height() != height);
    const QRegion now(0, 0, area.width(), height);
    invalid &= now;
    // Must follow the resizing, because AddInvalid clips to the raster's present size.
    AddInvalid(window_, all ? now : now - before, true);
}

void PlainSurface::showTouched() {
    const RECT touched = raster_->resetTouched();
    const QRect area = ToQRect(touched);
    const double scale = raster_->scale().factor;
    if (scale == 1)
        client_->update(area);
    else
        client_->update(
            QRectF(area.x() / scale, area.y() / scale, area.width() / scale, area.height() / scale)
                .toAlignedRect()
                .adjusted(-1, -1, 1, 1));
}

void PlainSurface::setTopBar(QWidget* bar) {
    // The old bar may be handling the very event that led here, so it isn't deleted on the spot.
    // Null just removes it.
    if (topBar_ && topBar_ != bar) DeleteAfterEvents(topBar_);
    topBar_ = bar;
    if (!bar) return;
    // The frame becomes the owner. Qt hides a widget when its parent changes, which is why show
    // follows.
    bar->setParent(frame_);
    bar->show();
}

// A bar is made when it is first shown. Hiding it later keeps the widget, and with it the range
// and position.
void PlainSurface::showBar(int which, bool show) {
    if (!bars_[which]) {
        if (!show) return;
        bars_[which] = new WindowScrollBar(which == SB_HORZ ? Qt::Horizontal : Qt::Vertical, frame_);
        bars_[which]->setRange(0, 100);
        // Without a cursor of its own the bar would take over the one set on the frame.
        bars_[which]->setCursor(Qt::ArrowCursor);
        ForwardScrollBar(bars_[which], window_, nullptr);
    }
    bars_[which]->setVisible(show);
}

}  // namespace win32
