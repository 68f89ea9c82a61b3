#include <algorithm>

#include "control/richtext/rich_text_window.h"
#include "control/window/control_window.h"
#include "control/window/long_rows.h"

namespace control {

namespace {

constexpr int kNotch = 60;  // of the wheel, in pixels

// The last line that shows may be cut.
int StepWithinRows(int shown) {
    constexpr int kLine = 24;
    return std::max(shown - kLine, kLine);
}

}  // namespace

void ControlWindow::updateScrollBars() {
    if (!window) return;
    aside.update();
    const int height = clientHeight();
    const bool isCovered = query.isOpen() || (report.richText && !isPreview());  // by what has its own bars
    if (isCovered) return SetBar(window, SB_VERT, 0, 0, 1);
    if (isPreview()) return SetBar(window, SB_VERT, preview_.top(), preview_.height() - height, height);
    scrolled_.updateBar();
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
    return {scrolled_.place(), preview_.top()};
}

void ControlWindow::scrollBy(int pixels) {
    scrollFrom(place(), pixels);
}

// The place may have changed already.
void ControlWindow::scrollFrom(const Place& before, int pixels) {
    if (!isPreview())
        scrolled_.scrollBy(pixels);
    else if (pixels)
        preview_.scrollTo(preview_.top() + pixels, clientHeight());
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
    const int record = report.plan.detail.height, room = scrolled_.room().height(), rows = room - record;
    if (isPreview()) {
        scrollBy(pages * preview_.pageStep());
    } else if (HasLongRows(report)) {
        scrollBy(pages * StepWithinRows(room));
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
        scrolled_.scrollSlots(pages);
        scrollFrom(before, 0);
    }
    return window && before != place();
}

// Where no further page is, the first or last row follows. A row may go on over several.
long ControlWindow::rowAfterPages(int pages, long moved) {
    const long row = currentRow() + moved, count = report.rows->count();
    const bool isEnd = !moved && (pages < 0 ? firstVisibleRow() == 1 : lastVisibleRow() == count);
    return std::clamp(!isEnd ? row : pages < 0 ? 1 : count, 1L, count);
}

// The record that people typed into may have stood between the ends of others: they go on from it, and not
// from those.
void ControlWindow::turnPages(int pages) {
    const long first = firstVisibleRow();
    scrollPages(pages);
    const bool isRecord = window && !query.isOpen() && !HasLongRows(report) && editing.rowInSight() > 0;
    const long row = isRecord ? rowAfterPages(pages, firstVisibleRow() - first) : 0;
    if (isRecord && row != currentRow() && editing.leaveForALook({row, currentColumn()}))
        editing.goAlong(row);
    else
        takeCellAlong();
}

void ControlWindow::showRow(long row) {
    if (row < 1 || row > report.rows->count()) return;
    const Place before = place();
    if (isPreview())
        preview_.showRow(row, clientHeight());
    else
        scrolled_.show(row);
    scrollFrom(before, 0);
    repaint();
}

// In a form people type into the record that they see: the cell goes along, and nothing else moves. Whoever
// has begun to type only looks something up, and goes on where he was, as in a table.
void ControlWindow::takeCellAlong() {
    const long row = window && !query.isOpen() ? editing.rowInSight() : 0;
    if (!row || row == currentRow() || editing.hasTypedText()) return;
    if (!editing.leaveForALook({row, currentColumn()})) return;
    const ScrolledRows::Place seen = scrolled_.place();
    if (!editing.goAlong(row)) return;
    const Place shown = place();
    scrolled_.goTo(seen);
    scrollFrom(shown, 0);
}

void ControlWindow::dragTo(int step) {
    const Place before = place();
    if (!isPreview()) {
        scrolled_.scrollTo(step);
    } else if (step == kBarSteps) {
        preview_.showRow(report.rows->count() + 1, clientHeight());
    } else {
        const std::int64_t range = std::max<std::int64_t>(preview_.height() - clientHeight(), 0);
        preview_.scrollTo(range * step / kBarSteps, clientHeight());
    }
    scrollFrom(before, 0);
    repaint();
}

void ControlWindow::scrolledDown(WPARAM request) {
    int line = std::max(report.plan.detail.height, 1);
    if (HasLongRows(report)) line = std::min({line, kNotch, StepWithinRows(scrolled_.room().height()) / 2});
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
    if (!isPreview()) scrolled_.scrollBy(0);
    updateScrollBars();
    repaint();
    fetchWaiting(false);
}

}  // namespace control
