#include "control/window/print_preview.h"

#include <algorithm>
#include <chrono>

#include "control/layout/measuring.h"
#include "control/output/print.h"

namespace control {
namespace {

constexpr int kGap = 12;    // around each page
constexpr int kRuler = 18;  // its width

}  // namespace

int Preview::zoom() const {
    const long percent = view().number("print.preview.zoom");
    return percent > 0 ? static_cast<int>(std::min(percent, 1000L)) : 100;
}

// Rulers stand in front of the first page.
int Preview::margin() const {
    return kGap + (view().flag("print.preview.rulers") ? kRuler : 0);
}

// A short report has all its pages at once.
void Preview::need(long page) {
    using Clock = std::chrono::steady_clock;
    constexpr std::chrono::milliseconds kUnnoticed(10);
    Pages& pages = report_.pages;
    if (pages.reaches(page)) return;
    const bool begins = pages.count() == 0;
    const auto start = Clock::now();
    pages.make(Measuring(), PaperOf(*report_.object),
               [&] { return !pages.reaches(page) || (begins && Clock::now() - start < kUnnoticed); });
}

int Preview::pageStep() {
    need(0);
    return zoomed(report_.pages.paper().size.cy) + kGap;
}

std::int64_t Preview::height() {
    return std::int64_t{pageStep()} * report_.pages.count() + margin();
}

int Preview::width() {
    need(0);
    return (zoomed(report_.pages.paper().size.cx) + kGap) * report_.pages.countAcross() + margin();
}

void Preview::moveTo(std::int64_t top, int room) {
    need(static_cast<long>((top + room) / pageStep()));
    top_ = std::clamp<std::int64_t>(top, 0, std::max<std::int64_t>(height() - room, 0));
}

void Preview::scrollTo(std::int64_t top, int room) {
    awaited_.reset();
    moveTo(top, room);
}

void Preview::showRow(long row, int room) {
    const std::int64_t step = pageStep();
    const bool isEnd = row > report_.rows->count();
    const bool isThere = isEnd ? report_.pages.made() : report_.pages.reachesRow(row);
    if (isThere) return scrollTo(isEnd ? height() : step * report_.pages.pageOf(row), room);
    awaited_ = row;
}

bool Preview::showAwaited(int room) {
    if (!awaited_) return false;
    showRow(*awaited_, room);
    return !awaited_;
}

long Preview::page() {
    const int step = pageStep();
    const long uppermost = static_cast<long>((top_ + step / 2) / step);
    need(uppermost);
    return std::clamp<long>(uppermost, 0, report_.pages.count() - 1);
}

bool Preview::hasButtons() const {
    return zveGetObjectSettings(report_.object.get()).print.previewButtons;
}

int Preview::stepAcross() const {
    return zoomed(report_.pages.paper().size.cx) + kGap;
}

looks::Canvas Preview::canvasOf(HDC dc, POINT page, const RECT& area) const {
    return {
        {.zoom = zoom() == 100 ? 0 : zoom(), .dpiY = ScreenResolution().cy, .running = true, .ofPaper = true},
        dc,
        looks::Canvas::Device::Screen,
        {zoom(), 100, page.x},
        {zoom(), 100, page.y},
        area};
}

std::optional<Placed> Preview::buttonAt(POINT point, int scrollX) {
    if (!hasButtons()) return std::nullopt;
    const int step = pageStep();
    const std::int64_t down = top_ + point.y - margin(), aside = std::int64_t{point.x} + scrollX - margin();
    const long page = static_cast<long>(down / step), across = static_cast<long>(aside / stepAcross()) + 1;
    if (down < 0 || aside < 0 || page >= report_.pages.count() || across > report_.pages.countAcross())
        return std::nullopt;
    const Measuring dc;
    report_.pages.place(dc, page, static_cast<int>(across), contents_);
    const POINT at{static_cast<int>(aside % stepAcross()), static_cast<int>(down % step)};
    const looks::Canvas canvas = canvasOf(dc, {}, {});
    for (const auto* placed : {&contents_.around, &contents_.rows, &contents_.behind})
        for (const Placed& one : *placed)
            if (one.item && one.item->kind == ZVE_CONTROLKIND::BUTTON &&
                PtInRect(canvas.toDevice(one.rect), at))
                return one;
    return std::nullopt;
}

void Preview::paintPage(HDC dc, long page, int across, POINT at, const RECT& area, Pictures& pictures,
                        const Buttons& buttons) {
    const Paper& paper = report_.pages.paper();
    const RECT paperPlace{at.x, at.y, at.x + zoomed(paper.size.cx), at.y + zoomed(paper.size.cy)};
    RECT shown{};
    if (!IntersectRect(&shown, paperPlace, area)) return;
    report_.pages.place(dc, page, across, contents_);
    if (contents_.isBlank) return;
    FillRect(dc, paperPlace, GetStockObject(StockBrush::White));
    looks::Canvas canvas = canvasOf(dc, at, shown);
    DrawPage(canvas, contents_, hasButtons(), pictures);
    if (!hasButtons()) return;
    for (const auto* placed : {&contents_.behind, &contents_.rows, &contents_.around})
        buttons.draw(canvas, *placed);
}

// Marks for each inch or centimetre of the page that lies uppermost.
void Preview::paintRulers(HDC dc, const RECT& client, int scrollX) {
    const bool metric = looks::HasMetricRulers(zveGetObjectSettings(report_.object.get()).units);
    constexpr int kRoomForNumber = 22;
    const double step = ScreenResolution().cx / (metric ? 2.54 : 1.0) * zoom() / 100;
    const int numbered = static_cast<int>(kRoomForNumber / step) + 1;  // each mark, or one of several
    const int first = margin() - scrollX;
    const int top = static_cast<int>(std::int64_t{pageStep()} * page() + margin() - top_);
    FillRect(dc, {0, 0, client.right, kRuler}, GetSysColorBrush(COLOR_BTNFACE));
    FillRect(dc, {0, 0, kRuler, client.bottom}, GetSysColorBrush(COLOR_BTNFACE));
    const int saved = SaveDC(dc);
    SelectObject(dc, GetStockObject(StockFont::AnsiVariable));
    SetBkMode(dc, TRANSPARENT);
    SetTextColor(dc, GetSysColor(COLOR_BTNTEXT));
    for (int mark = 0; first + mark * step < client.right; ++mark) {
        const int x = first + static_cast<int>(mark * step);
        if (x < kRuler) continue;
        FillRect(dc, {x, kRuler - 5, x + 1, kRuler}, GetSysColorBrush(COLOR_BTNTEXT));
        if (mark % numbered == 0) TextOut(dc, x + 2, 1, std::to_string(mark));
    }
    for (int mark = 0; top + mark * step < client.bottom; ++mark) {
        const int y = top + static_cast<int>(mark * step);
        if (y < kRuler) continue;
        FillRect(dc, {kRuler - 5, y, kRuler, y + 1}, GetSysColorBrush(COLOR_BTNTEXT));
        if (mark % numbered == 0) TextOut(dc, 1, y + 1, std::to_string(mark));
    }
    RestoreDC(dc, saved);
}

void Preview::paint(HDC dc, const RECT& client, const RECT& area, int scrollX, Pictures& pictures,
                    const Buttons& buttons) {
    FillRect(dc, area, GetSysColorBrush(COLOR_APPWORKSPACE));
    const int step = pageStep();
    moveTo(top_, client.bottom);  // there may be fewer pages now
    isFull_ = report_.pages.count() > (top_ + client.bottom) / step + 1;
    for (long page = std::max(static_cast<long>(top_ / step) - 1, 0L); page < report_.pages.count(); ++page) {
        const std::int64_t y = std::int64_t{step} * page + margin() - top_;
        if (y > area.bottom) break;
        for (int across = 1; across <= report_.pages.countAcross(); ++across)
            paintPage(dc, page, across,
                      {margin() + (across - 1) * stepAcross() - scrollX, static_cast<int>(y)}, area, pictures,
                      buttons);
    }
    if (view().flag("print.preview.rulers")) paintRulers(dc, client, scrollX);
}

}  // namespace control
