#include <algorithm>

#include "control/layout/measuring.h"
#include "control/richtext/rich_text_window.h"
#include "control/window/control_window.h"
#include "control/window/long_rows.h"
#include "control/window/scrolled_bands.h"

namespace control {

namespace {

constexpr int kNotch = 60;  // of the wheel, in pixels

// The last line that shows may be cut.
int StepWithinRows(int shown) {
    constexpr int kLine = 24;
    return std::max(shown - kLine, kLine);
}

}  // namespace

// ---- The place: a slot and an offset into it

// Keeps the end of what is scrolled at the lower end of the area, or its beginning at the upper one.
void ControlWindow::normalize(HDC dc) {
    Placement& placement = report.placement;
    const long last = placement.heights().count() - 1;
    const Area view = area();
    const ScrolledBands scrolled(report.plan, displaySize().cy);
    topSlot_ = std::clamp(topSlot_, 0L, last);
    const auto beginWithin = [&] {
        while (offset_ < 0 && topSlot_ > 0) offset_ += placement.settle(dc, --topSlot_);
        offset_ = std::max(offset_, -scrolled.headers);
    };
    beginWithin();
    while (topSlot_ < last && offset_ >= placement.settle(dc, topSlot_))
        offset_ -= placement.settle(dc, topSlot_++);

    int filled = -offset_;
    long slot = topSlot_;
    while (slot <= last && filled < view.bottom - view.top) filled += placement.settle(dc, slot++);
    if (slot > last) filled += scrolled.footer;
    const int missing = view.bottom - view.top - filled;
    if (missing <= 0) return;
    offset_ -= missing;
    beginWithin();
}

void ControlWindow::updateScrollBars() {
    if (!window) return;
    aside.update();
    const int height = clientHeight();
    const bool isCovered = query.isOpen() || (report.richText && !isPreview());  // by what has its own bars
    if (isCovered) return SetBar(window, SB_VERT, 0, 0, 1);
    if (isPreview()) return SetBar(window, SB_VERT, preview_.top(), preview_.height() - height, height);
    const Area view = area();
    const ScrolledBands scrolled(report.plan, displaySize().cy);
    const HeightIndex& heights = report.placement.heights();
    const int page = view.bottom - view.top;
    const Measuring dc;  // nobody may have painted what shows, and it may be far higher than designed
    int filled = -offset_;
    for (long slot = topSlot_; slot < heights.count() && filled < page; ++slot)
        filled += report.placement.settle(dc, slot);
    SetBar(window, SB_VERT, scrolled.headers + heights.top(topSlot_) + offset_,
           scrolled.headers + heights.total() + scrolled.footer - page, page);
}

int ControlWindow::pagesWidth() const {
    return preview_.width();
}

int ControlWindow::clientHeight() const {
    RECT client;
    GetClientRect(window, &client);
    return client.bottom;
}

ControlWindow::Place ControlWindow::place() const {
    return {topSlot_, offset_, preview_.top()};
}

void ControlWindow::scrollBy(int pixels) {
    scrollFrom(place(), pixels);
}

// The place may have changed already.
void ControlWindow::scrollFrom(const Place& before, int pixels) {
    if (isPreview()) {
        if (pixels) preview_.scrollTo(preview_.top() + pixels, clientHeight());
    } else {
        const Measuring dc;
        offset_ += pixels;
        normalize(dc);
    }
    updateScrollBars();
    if (before != place()) {
        repaint();
        notify(ZVEN_SCROLLED);
    }
    const long page = window && isPreview() ? preview_.page() : 0;
    if (std::exchange(toldPage_, page) != page) notify(ZVEN_PAGE_CHANGED);
    fetchWaiting(false);
}

namespace {

// As little as it takes; of what is too large its beginning.
int DistanceToShow(int from, int to, int roomFrom, int roomTo) {
    if (from < roomFrom) return from - roomFrom;
    return std::clamp(to - roomTo, 0, from - roomFrom);
}

}  // namespace

void ControlWindow::reveal(const RECT& cell, const RECT& room) {
    if (const int down = DistanceToShow(cell.top, cell.bottom, room.top, room.bottom))
        scrollBy(down * kUnzoomed / zoom());
    const int across = DistanceToShow(cell.left, cell.right, room.left, room.right);
    if (!across || !window) return;
    aside.scrollBy(room.left, across);
}

bool ControlWindow::scrollPages(int pages) {
    if (report.richText && !isPreview()) return goToRow(std::max(currentRow() + pages, 1L));
    const Place before = place();
    const Area view = area();
    const ScrolledBands scrolled(report.plan, displaySize().cy);
    const int record = report.plan.detail.height, rows = view.bottom - view.top - record;
    if (isPreview()) {
        scrollBy(pages * preview_.pageStep());
    } else if (HasLongRows(report)) {
        scrollBy(pages * StepWithinRows(view.bottom - view.top));
        if (!window || !report.rows->count()) return false;
        const long first = firstVisibleRow(), last = std::max(first, lastVisibleRow());
        const Cell cell{std::clamp(currentRow(), first, last), currentColumn()};
        if (FirstCell(report, cell.row) && cell.row != currentRow())
            setCurrentCell(cell.row, cell.column);
        else
            makeCurrent(cell);
    } else if (rows >= std::max(record, 1)) {
        scrollBy(pages * rows);
    } else {
        // Where hardly one has room, each is a page of its own.
        topSlot_ += pages;
        const bool isBelowAll = topSlot_ >= report.placement.heights().count();
        offset_ = topSlot_ < 0 ? -scrolled.headers : isBelowAll ? scrolled.footer : 0;
        scrollFrom(before, 0);
    }
    return window && before != place();
}

void ControlWindow::showRow(long row) {
    if (row < 1 || row > report.rows->count()) return;
    const Place before = place();
    if (isPreview()) {
        preview_.showRow(row, clientHeight());
    } else {
        const Measuring dc;
        bringIntoView(dc, report.placement.slotOf(row));
    }
    scrollFrom(before, 0);
    repaint();
}

// Scrolls as little as it takes.
void ControlWindow::bringIntoView(HDC dc, long slot) {
    const Area view = area();
    const int room = view.bottom - view.top;
    if (slot < topSlot_ || (slot == topSlot_ && offset_ > 0)) {
        topSlot_ = slot;
        offset_ = 0;
        return;
    }
    int bottom = -offset_;
    long each = topSlot_;
    while (each <= slot && bottom <= room) bottom += report.placement.settle(dc, each++);
    if (each > slot && bottom <= room) return;
    topSlot_ = slot;
    offset_ = std::min(report.placement.settle(dc, slot) - room, 0);
}

void ControlWindow::dragTo(int step) {
    const Place before = place();
    if (isPreview() && step == kBarSteps) {
        preview_.showRow(report.rows->count() + 1, clientHeight());
    } else if (isPreview()) {
        const std::int64_t range = std::max<std::int64_t>(preview_.height() - clientHeight(), 0);
        preview_.scrollTo(range * step / kBarSteps, clientHeight());
    } else if (step == kBarSteps) {
        // Heights above aren't all exact yet.
        topSlot_ = report.placement.heights().count() - 1;
        offset_ = report.placement.settle(Measuring(), topSlot_);
    } else {
        const Area view = area();
        const ScrolledBands scrolled(report.plan, displaySize().cy);
        const HeightIndex& heights = report.placement.heights();
        const std::int64_t all = scrolled.headers + heights.total() + scrolled.footer;
        const std::int64_t range = std::max<std::int64_t>(all - (view.bottom - view.top), 0);
        const std::int64_t place = range * step / kBarSteps - scrolled.headers;
        const HeightIndex::Found found = heights.at(std::max<std::int64_t>(place, 0));
        topSlot_ = found.slot;
        offset_ = static_cast<int>(place - found.top);
    }
    scrollFrom(before, 0);
    repaint();
}

void ControlWindow::scrolledDown(WPARAM request) {
    int line = std::max(report.plan.detail.height, 1);
    const Area view = area();
    if (HasLongRows(report)) line = std::min({line, kNotch, StepWithinRows(view.bottom - view.top) / 2});
    switch (LOWORD(request)) {
        case SB_LINEUP:
            return scrollBy(-line);
        case SB_LINEDOWN:
            return scrollBy(line);
        case SB_PAGEUP:
            return void(scrollPages(-1));
        case SB_PAGEDOWN:
            return void(scrollPages(1));
        case SB_TOP:
            return dragTo(0);
        case SB_BOTTOM:
            return dragTo(kBarSteps);
        case SB_THUMBTRACK:
        case SB_THUMBPOSITION:
            return dragTo(HIWORD(request));
        default:
            return;
    }
}

void ControlWindow::scrolledByWheel(int turned, bool isAside, POINT pointer) {
    constexpr int kTurned = 120;
    const int pixels = -turned * kNotch / kTurned;
    if (!isAside) return scrollBy(pixels);
    ScreenToClient(window, &pointer);
    aside.scrollBy(pointer.x, pixels);
}

void ControlWindow::sized() {
    query.sized();
    if (richTextWindow_)
        richTextWindow_->sized();
    else
        showRichText();
    editing.viewChanged();  // a cell that had no room may have it now
    updateScrollBars();
    repaint();
    fetchWaiting(false);
}

}  // namespace control
