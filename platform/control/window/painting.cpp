#include <algorithm>

#include "control/window/control_window.h"
#include "control/window/measuring.h"

namespace control {
namespace {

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
    // Pages are broken over all rows, so they wait for the last one.
    const bool waits = retrieving_ && isPreview();
    if (window && !waits) InvalidateRect(window, nullptr, false);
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

bool ControlWindow::isPreview() const {
    // Labels are only seen on their sheets.
    constexpr int kLabels = 2;
    return report.object->object.view.flag("print.preview") ||
           zveGetObjectSettings(report.object.get()).processing == kLabels;
}

long ControlWindow::firstVisibleRow() const {
    if (isPreview()) return std::min(report.pages.rowsOn(preview_.page()).first, report.rows->count());
    const long row = report.sheet.firstRow(topSlot_);
    return row <= report.rows->count() ? row : 0;
}

long ControlWindow::lastVisibleRow() const {
    if (isPreview()) return report.pages.rowsOn(preview_.page()).last;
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
    if (!IsRectEmpty(painting.rcPaint) && isPreview()) {
        RECT client;
        GetClientRect(window, &client);
        preview_.paint(dc, client, painting.rcPaint, scrollX_, pictures_);
    } else if (!IsRectEmpty(painting.rcPaint)) {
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
    if (isPreview()) return std::nullopt;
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

}  // namespace control
