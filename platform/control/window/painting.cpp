#include <algorithm>

#include "control/window/control_window.h"

namespace control {
namespace {

// A screen context for measuring.
class Measuring {
  public:
    Measuring() : dc_(GetDC(nullptr)) {}
    ~Measuring() { ReleaseDC(nullptr, dc_); }
    Measuring(const Measuring&) = delete;
    Measuring& operator=(const Measuring&) = delete;
    operator HDC() const { return dc_; }

  private:
    HDC dc_;
};

constexpr int kUnzoomed = 100;

int fromScreen(int pixels, int zoom) {
    return (pixels * kUnzoomed + zoom - 1) / zoom;
}

}  // namespace

int ControlWindow::zoom() const {
    const long percent = report.object->object.view.number("zoom");
    return percent > 0 ? static_cast<int>(std::min(percent, 1000L)) : kUnzoomed;
}

ControlWindow::Area ControlWindow::area() const {
    RECT client;
    GetClientRect(window, &client);
    Area area;
    for (const Band& band : report.plan.headers) area.top += band.height;
    area.bottom = std::max(fromScreen(client.bottom, zoom()) - report.plan.footer.height, area.top);
    area.width = fromScreen(client.right, zoom());
    return area;
}

void ControlWindow::repaint() const {
    if (window) InvalidateRect(window, nullptr, false);
}

// ---- The place: a slot and an offset into it

// Keeps the rows' end at the lower end of the area, or the first row at the upper one.
void ControlWindow::normalize(HDC dc) {
    Sheet& sheet = report.sheet;
    const long last = sheet.heights().count() - 1;
    topSlot_ = std::clamp(topSlot_, 0L, last);
    while (offset_ < 0 && topSlot_ > 0) offset_ += sheet.settle(dc, --topSlot_);
    offset_ = std::max(offset_, 0);
    while (topSlot_ < last && offset_ >= sheet.settle(dc, topSlot_)) offset_ -= sheet.settle(dc, topSlot_++);

    const Area view = area();
    int filled = -offset_;
    long slot = topSlot_;
    while (slot <= last && filled < view.bottom - view.top) filled += sheet.settle(dc, slot++);
    int missing = view.bottom - view.top - filled;
    if (missing <= 0) return;
    const int shown = std::min(missing, offset_);
    offset_ -= shown;
    missing -= shown;
    while (missing > 0 && topSlot_ > 0) {
        const int height = sheet.settle(dc, --topSlot_);
        offset_ = std::max(height - missing, 0);
        missing -= height;
    }
}

std::vector<Placed> ControlWindow::placeVisible(HDC dc) {
    normalize(dc);
    const Area view = area();
    std::vector<Placed> placed;
    int top = view.top - offset_;
    for (long slot = topSlot_; slot < report.sheet.heights().count() && top < view.bottom; ++slot) {
        report.sheet.place(dc, slot, top, placed, slot == topSlot_);
        top += report.sheet.settle(dc, slot);
    }
    return placed;
}

long ControlWindow::firstVisibleRow() const {
    const long row = report.sheet.firstRow(topSlot_);
    return row <= report.rows->count() ? row : 0;
}

long ControlWindow::lastVisibleRow() const {
    const Area view = area();
    const Heights& heights = report.sheet.heights();
    int bottom = view.top - offset_;
    long slot = topSlot_;
    while (slot + 1 < heights.count() && (bottom += heights.height(slot)) < view.bottom) ++slot;
    return std::min(report.sheet.firstRow(slot + 1) - 1, report.rows->count());
}

// ---- Painting

void ControlWindow::drawSelection(looks::Canvas& canvas, const std::vector<Placed>& placed) {
    if (selected_.empty()) return;
    for (const Placed& one : placed) {
        const bool isRow = !one.item && one.band == &report.plan.detail && one.row <= report.rows->count();
        if (!isRow || !selected_.contains(report.rows->id(one.row))) continue;
        const RECT rect = canvas.toDevice(one.rect);
        const RECT line{canvas.area().left, rect.top, canvas.area().right, rect.bottom};
        canvas.lend([&] { return InvertRect(canvas.dc(), line); });
    }
}

void ControlWindow::draw(looks::Canvas& canvas) {
    const Area view = area();
    canvas.fill(canvas.area(), kxvmColorTranslate(report.plan.color));
    const auto drawAll = [&](const std::vector<Placed>& placed) {
        for (const Placed& one : placed) Draw(canvas, one, pictures_);
    };
    const auto drawBand = [&](Band& band, int top) {
        std::vector<Placed> placed;
        const int height = report.sheet.placeBand(canvas.dc(), band, firstVisibleRow(), top, placed);
        drawAll(placed);
        return height;
    };
    const auto clipTo = [&](int top, int bottom) {
        const RECT strip{canvas.area().left, canvas.y().position(top), canvas.area().right,
                         canvas.y().position(bottom)};
        RECT clipped{};
        IntersectRect(&clipped, strip, canvas.area());
        canvas.clipTo(clipped);
        return !IsRectEmpty(clipped);
    };
    drawBand(report.plan.background, 0);
    if (clipTo(view.top, view.bottom)) {
        const std::vector<Placed> rows = placeVisible(canvas.dc());
        drawAll(rows);
        drawSelection(canvas, rows);
    }
    int top = 0;
    for (Band& header : report.plan.headers) {
        clipTo(top, top + header.height);
        top += drawBand(header, top);
    }
    clipTo(view.bottom, view.bottom + report.plan.footer.height);
    drawBand(report.plan.footer, view.bottom);
    canvas.clipTo(canvas.area());
    drawBand(report.plan.foreground, 0);
}

void ControlWindow::paint() {
    PAINTSTRUCT painting;
    const HDC dc = BeginPaint(window, &painting);
    if (!IsRectEmpty(painting.rcPaint)) {
        const looks::View view{.zoom = zoom() == kUnzoomed ? 0 : zoom(),
                               .dpiY = ScreenResolution().cy,
                               .ground = report.plan.color};
        looks::Canvas canvas(view, dc, looks::Canvas::Device::Screen, {zoom(), kUnzoomed, -scrollX_},
                             {zoom(), kUnzoomed, 0}, painting.rcPaint);
        draw(canvas);
    }
    EndPaint(window, &painting);
}

std::optional<Placed> ControlWindow::findAt(POINT point) {
    const POINT at{fromScreen(point.x + scrollX_, zoom()), fromScreen(point.y, zoom())};
    const Area view = area();
    const Measuring dc;
    std::vector<Placed> placed;
    if (at.y < view.top) {
        int top = 0;
        for (Band& header : report.plan.headers)
            top += report.sheet.placeBand(dc, header, firstVisibleRow(), top, placed);
    } else if (at.y < view.bottom) {
        placed = placeVisible(dc);
    } else {
        report.sheet.placeBand(dc, report.plan.footer, firstVisibleRow(), view.bottom, placed);
    }
    // What was drawn last lies on top; the ground of a band reaches from edge to edge.
    for (auto one = placed.rbegin(); one != placed.rend(); ++one) {
        RECT rect = one->rect;
        if (!one->item) rect.left = at.x, rect.right = at.x + 1;
        if (PtInRect(rect, at)) return *one;
    }
    return std::nullopt;
}

// ---- Scrolling

namespace {

// The bars count in steps, so that any height fits into their messages.
constexpr int kSteps = 10'000;

}  // namespace

void ControlWindow::updateScrollBars() {
    if (!window) return;
    const Area view = area();
    const Heights& heights = report.sheet.heights();
    const std::int64_t total = std::max<std::int64_t>(heights.total(), 1);
    const std::int64_t page = view.bottom - view.top;
    const bool scrolls = heights.total() > page;
    const std::int64_t place = heights.top(topSlot_) + offset_;
    SetScrollRange(window, SB_VERT, 0, scrolls ? kSteps : 0, false);
    SetScrollPage(window, SB_VERT, static_cast<int>(std::max<std::int64_t>(page * kSteps / total, 1)));
    SetScrollPos(window, SB_VERT,
                 scrolls ? static_cast<int>(place * kSteps / std::max<std::int64_t>(total - page, 1)) : 0,
                 true);
    const int width = report.plan.width * zoom() / kUnzoomed;
    const int across = std::max(width - view.width * zoom() / kUnzoomed, 0);
    scrollX_ = std::min(scrollX_, across);
    SetScrollRange(window, SB_HORZ, 0, across, false);
    SetScrollPos(window, SB_HORZ, scrollX_, true);
}

void ControlWindow::scrollBy(int pixels) {
    const Measuring dc;
    const auto before = std::pair(topSlot_, offset_);
    offset_ += pixels;
    normalize(dc);
    updateScrollBars();
    if (before == std::pair(topSlot_, offset_)) return;
    repaint();
    notify(ZVEN_SCROLLED);
}

void ControlWindow::scrollPages(int pages) {
    const Area view = area();
    scrollBy(pages * std::max(view.bottom - view.top - report.plan.detail.height, 1));
}

void ControlWindow::showEnd() {
    topSlot_ = report.sheet.heights().count() - 1;
    offset_ = 0;
    scrollBy(0);
    repaint();
}

void ControlWindow::showRow(long row) {
    if (row < 1 || row > report.rows->count()) return;
    const Measuring dc;
    const long slot = report.sheet.slotOf(row);
    const Area view = area();
    if (slot < topSlot_ || (slot == topSlot_ && offset_)) {
        topSlot_ = slot;
        offset_ = 0;
    } else {
        int bottom = -offset_;
        long each = topSlot_;
        while (each <= slot && bottom <= view.bottom - view.top) bottom += report.sheet.settle(dc, each++);
        if (each > slot && bottom <= view.bottom - view.top) return;
        topSlot_ = slot;
        offset_ = std::min(report.sheet.settle(dc, slot) - (view.bottom - view.top), 0);
    }
    scrollBy(0);
    repaint();
}

void ControlWindow::scrolled(int bar, WPARAM request) {
    constexpr int kLine = 24;
    const int code = LOWORD(request), position = HIWORD(request);
    if (bar == SB_HORZ) {
        const int page = area().width;
        const int moved = code == SB_LINEUP     ? -kLine
                          : code == SB_LINEDOWN ? kLine
                          : code == SB_PAGEUP   ? -page
                          : code == SB_PAGEDOWN ? page
                                                : 0;
        const bool dragged = code == SB_THUMBTRACK || code == SB_THUMBPOSITION;
        scrollX_ = std::max(dragged ? position : scrollX_ + moved, 0);
        updateScrollBars();
        return repaint();
    }
    const int line = std::max(report.plan.detail.height, 1);
    switch (code) {
        case SB_LINEUP:
            return scrollBy(-line);
        case SB_LINEDOWN:
            return scrollBy(line);
        case SB_PAGEUP:
            return scrollPages(-1);
        case SB_PAGEDOWN:
            return scrollPages(1);
        case SB_TOP:
            topSlot_ = offset_ = 0;
            repaint();
            return scrollBy(0);
        case SB_BOTTOM:
            return showEnd();
        case SB_THUMBTRACK:
        case SB_THUMBPOSITION: {
            const Area view = area();
            const Heights& heights = report.sheet.heights();
            const std::int64_t range = std::max<std::int64_t>(heights.total() - (view.bottom - view.top), 0);
            const Heights::Found found = heights.at(range * position / kSteps);
            topSlot_ = found.slot;
            offset_ = static_cast<int>(range * position / kSteps - found.top);
            repaint();
            return scrollBy(0);
        }
        default:
            return;
    }
}

void ControlWindow::sized() {
    updateScrollBars();
    repaint();
}

}  // namespace control
