#include <algorithm>
#include <chrono>

#include "control/layout/measuring.h"
#include "control/window/control_window.h"
#include "engine/object/processing.h"
#include "win32/owned.h"

namespace control {
namespace {

int FromScreen(int pixels, int zoom) {
    return (pixels * kUnzoomed + zoom - 1) / zoom;
}

// Texts that tell the time are read again with each painting.
void RepaintByClock(HWND window, UINT, std::uintptr_t id, DWORD) {
    KillTimer(window, id);
    InvalidateRect(window, nullptr, false);
}

}  // namespace

int ControlWindow::zoom() const {
    const long percent = report.object->object.view.number("zoom");
    const long chosen = percent > 0 ? std::min(percent, 1000L) : kUnzoomed;
    return static_cast<int>(chosen * textSize / kUnzoomed);
}

RECT ControlWindow::room() const {
    RECT room;
    GetClientRect(window, &room);
    room.bottom = std::max<int>(room.bottom - aside.barHeight(), 0);
    return room;
}

int ControlWindow::across(int x) const {
    return x * zoom() / kUnzoomed - aside.partOf(x).scroll;
}

RECT ControlWindow::onWindow(const RECT& layout) const {
    const int left = across(layout.left);
    const int right = left + layout.right * zoom() / kUnzoomed - layout.left * zoom() / kUnzoomed;
    return {left, layout.top * zoom() / kUnzoomed, right, layout.bottom * zoom() / kUnzoomed};
}

RECT ControlWindow::rowsPlace(int x) const {
    const ScrolledRows::Room rows = scrolled_.room();
    const Aside::Part part = aside.partOf(x);
    const int headersEnd = scrolled_.headersTop() + rows.headers;
    const int top = std::min(std::max(rows.top, headersEnd), rows.bottom);
    return {part.left, top * zoom() / kUnzoomed, part.right,
            std::min<int>(rows.bottom * zoom() / kUnzoomed, room().bottom)};
}

looks::Canvas ControlWindow::canvasOn(HDC dc, const RECT& area, int scroll) const {
    const looks::View view{.zoom = zoom() == kUnzoomed ? 0 : zoom(),
                           .dpiY = ScreenResolution().cy,
                           .ground = report.plan.ground.colorIn(firstVisibleRow()),
                           .running = true};
    return {view, dc, looks::Canvas::Device::Screen, {zoom(), kUnzoomed, -scroll}, {zoom(), kUnzoomed, 0},
            area};
}

void ControlWindow::lookAtRows(
    const std::function<void(looks::Canvas& canvas, std::vector<Placed>& placed)>& look) {
    const Measuring dc;
    looks::Canvas canvas = canvasOn(dc, {}, 0);
    std::vector<Placed> placed = scrolled_.visible(dc);
    look(canvas, placed);
}

SIZE ControlWindow::displaySize() const {
    const RECT client = room();
    return {FromScreen(client.right, zoom()), FromScreen(client.bottom, zoom())};
}

void ControlWindow::repaint() const {
    if (window) InvalidateRect(window, nullptr, false);
}

bool ControlWindow::isPreview() const {
    // Labels are only seen on their sheets.
    const zve::Object& object = report.object->object;
    return object.view.flag("print.preview") || zve::processingOf(object) == zve::Processing::Label;
}

long ControlWindow::firstVisibleRow() const {
    if (isPreview()) return std::min(report.pages.rowsOn(preview_.page()).first, report.rows->count());
    if (report.richText) return currentRow();
    return scrolled_.firstRow();
}

long ControlWindow::lastVisibleRow() {
    if (isPreview()) return report.pages.rowsOn(preview_.page()).last;
    if (report.richText) return currentRow();
    return scrolled_.lastRow();
}

// ---- Painting

// Rows of the window show where paper will go on on a new page.
void ControlWindow::drawPageBreaks(looks::Canvas& canvas, const std::vector<Placed>& placed) const {
    if (report.object->object.first(zve::Section::OBJECT)->flag("hidegrayline")) return;
    const Placed* outermost = nullptr;  // of the groups that begin with a row
    for (const Placed& one : placed) {
        if (one.item || one.row < 2) continue;
        const auto isHeader = [&](const Group& group) { return &group.header == one.band; };
        const auto group = std::ranges::find_if(report.plan.groups, isHeader);
        if (group == report.plan.groups.end()) continue;
        if (!outermost || outermost->row != one.row) outermost = &one;
        const int y = canvas.y().position(outermost->rect.top);
        if (group->header.beginsPage)
            canvas.fill({canvas.area().left, y, canvas.area().right, y + 1}, GetSysColor(COLOR_BTNSHADOW));
    }
}

// Letters don't shrink as evenly as their place: a value in one line shows what it shows unzoomed. Several
// lines end where their entry field ends them, and have no sign where they have room unzoomed.
void ControlWindow::breakUnzoomed(const looks::Canvas& canvas, Placed& value) {
    std::vector<std::string>& lines = value.look.lines;
    if (!lines.empty()) return;
    const RECT place = canvas.toDevice(value.rect);
    const int button = place.right - looks::BesideButton(canvas, place, value.look.border).right;
    const scope::Meanwhile besideButton(value.rect.right, value.rect.right - FromScreen(button, zoom()));
    report.placement.breakText(canvas.dc(), value);
    if (lines.size() < 2) return;
    lines.clear();
    if (report.placement.hasRoomForText(canvas.dc(), value)) value.look.textFlags &= ~DT_END_ELLIPSIS;
}

void ControlWindow::draw(looks::Canvas& canvas) {
    const ScrolledRows::Room room = scrolled_.room();
    canvas.fill(canvas.area(), kxvmColorTranslate(canvas.view().ground));
    report.placement.display = displaySize();
    const auto drawAll = [&](std::vector<Placed>& placed) {
        for (Placed& one : placed) {
            if (canvas.view().zoom && one.look.textFlags & DT_END_ELLIPSIS) breakUnzoomed(canvas, one);
            Draw(canvas, one, pictures_);
        }
        buttons.draw(canvas, placed);
    };
    // They settle first where the window or their number has changed: headers and footers tell of the
    // uppermost one.
    std::vector<Placed> rows = scrolled_.visible(canvas.dc());
    const bool isScrolled = !report.richText && report.rows->count() > 0;
    const long first = isScrolled ? report.placement.firstRow(scrolled_.place().slot) : currentRow();
    const auto drawBand = [&](Band& band, int top) {
        std::vector<Placed> placed;
        const int height = report.placement.placeBand(canvas.dc(), band, first, top, placed);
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
    // Where rows have no room, the field over the current cell has to go.
    const bool hasRoom = room.height() > 0;
    if (clipTo(room.top, room.bottom) || !hasRoom) {
        editing.follow(canvas, rows);
        markSelected(rows);
        drawAll(rows);
        drawPageBreaks(canvas, rows);
        editing.drawFocus(canvas);
    }
    int top = scrolled_.headersTop();
    for (Band& header : report.plan.headers) {
        clipTo(top, top + header.height);
        top += drawBand(header, top);
    }
    const int foot = scrolled_.footerTop(canvas.dc());
    clipTo(std::max(foot, room.top), foot + report.plan.footer.height);
    drawBand(report.plan.footer, foot);
    canvas.clipTo(canvas.area());
    drawBand(report.plan.foreground, 0);
    gridDragging.draw(canvas);
    controlDragging.draw(canvas);
}

void ControlWindow::paint(HDC dc, const RECT& place) {
    if (isPreview()) {
        RECT client;
        GetClientRect(window, &client);
        return preview_.paint(dc, client, place, aside.pages(), pictures_, buttons);
    }
    editing.lists.refresh();
    for (const Aside::Part& part : aside.parts()) {
        RECT area{};
        if (!IntersectRect(&area, place, {part.left, 0, part.right, place.bottom})) continue;
        looks::Canvas canvas = canvasOn(dc, area, part.scroll);
        draw(canvas);
    }
    aside.draw(dc);
}

HBITMAP ControlWindow::picture(SIZE size) {
    const Measuring screen;
    const HBITMAP made = CreateCompatibleBitmap(screen, size.cx, size.cy);
    if (!made) return nullptr;
    constexpr UINT kSizeOnly = SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE;
    RECT before;
    GetWindowRect(window, &before);
    SetWindowPos(window, nullptr, 0, 0, size.cx, size.cy, kSizeOnly);
    const win32::Owned dc(CreateCompatibleDC(screen));
    const win32::Selected painted(dc, made);
    paint(dc, {0, 0, size.cx, size.cy});
    SetWindowPos(window, nullptr, 0, 0, before.right - before.left, before.bottom - before.top, kSizeOnly);
    return made;
}

void ControlWindow::paint() {
    PAINTSTRUCT painting;
    const HDC dc = BeginPaint(window, &painting);
    const RECT& place = painting.rcPaint;
    // A rich text that is being written stands in windows of its own.
    const bool isWritten = richTextWindow_ && !isPreview();
    if (!IsRectEmpty(place) && isWritten)
        canvasOn(dc, place, 0).fill(place, kxvmColorTranslate(report.plan.ground.colorIn(firstVisibleRow())));
    else if (!IsRectEmpty(place))
        paint(dc, place);
    EndPaint(window, &painting);
    if (needsPages()) SetTimer(window, kPagesTimer, 0, nullptr);
    const long interval = report.object->object.first(zve::Section::OBJECT)->number("timer_interval");
    if (interval > 0) SetTimer(window, kClockTimer, static_cast<UINT>(interval), RepaintByClock);
}

bool ControlWindow::needsPages() const {
    return isPreview() ? !report.pages.made() : report.pages.missed();
}

void ControlWindow::makePages() {
    using Clock = std::chrono::steady_clock;
    constexpr std::chrono::milliseconds kSlice(10);
    constexpr UINT kPause = 50;
    if (isBusy()) return void(SetTimer(window, kPagesTimer, kPause, nullptr));
    const auto end = Clock::now() + kSlice;
    const bool areAll = !needsPages() || report.pages.make(Measuring(), PaperOf(*report.object),
                                                           [&] { return Clock::now() < end; });
    if (areAll)
        KillTimer(window, kPagesTimer);
    else
        SetTimer(window, kPagesTimer, 0, nullptr);
    const bool shows = isPreview() && preview_.showAwaited(clientHeight());
    if (areAll || shows) repaint();
    if (!areAll && !isPreview()) return;
    updateScrollBars();
    if (isPreview()) notify(ZVEN_PAGE_CHANGED);
}

}  // namespace control
