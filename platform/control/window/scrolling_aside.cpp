#include "control/window/scrolling_aside.h"

#include <algorithm>

#include "control/layout/grid.h"
#include "control/layout/measuring.h"
#include "control/window/control_window.h"

namespace control {
namespace {

constexpr int kBox = 7;  // pixels, across
constexpr zve::PropertyId kSplit = "horizontalscrollsplit";
constexpr zve::PropertyId kPositions[] = {"horizontalscrollposition", "horizontalscrollposition2"};

}  // namespace

void SetBar(HWND window, int bar, std::int64_t place, std::int64_t range, std::int64_t page) {
    const bool scrolls = range > 0;
    SetScrollRange(window, bar, 0, scrolls ? kBarSteps : 0, false);
    if (!scrolls) return;
    SetScrollPage(window, bar,
                  static_cast<int>(std::max<std::int64_t>(page * kBarSteps / (range + page), 1)));
    SetScrollPos(window, bar, static_cast<int>(place * kBarSteps / range), true);
}

Aside::Aside(ControlWindow& control)
    : control_(control),
      hasBar_(GetWindowLong(control.window, GWL_STYLE) & WS_HSCROLL),
      isSplittable_(IsGrid(*control.report.object)) {}

RECT Aside::client() const {
    RECT client;
    GetClientRect(control_.window, &client);
    return client;
}

int Aside::split() const {
    const ZVE_OBJECT& object = *control_.report.object;
    const long units = object.object.view.number(kSplit);
    if (units <= 0 || control_.isPreview()) return 0;
    const int place = PixelsAcross(object, static_cast<int>(units));
    return place * control_.zoom() / kUnzoomed < client().right ? place : 0;
}

std::vector<Aside::Part> Aside::parts() const {
    const int right = client().right, zoom = control_.zoom(), half = split() * zoom / kUnzoomed;
    const int first = places_[kLeft] * zoom / kUnzoomed, second = places_[kRight] * zoom / kUnzoomed;
    if (!half) return {{0, right, first}};
    return {{0, half, first}, {half, right, second - half}};
}

Aside::Part Aside::partAt(int x) const {
    const auto all = parts();
    return x < all.front().right ? all.front() : all.back();
}

Aside::Part Aside::partOf(int layout) const {
    const auto all = parts();
    return layout < places_[kLeft] + split() ? all.front() : all.back();
}

// ---- Limits

Aside::Range Aside::rangeOf(Half half) const {
    const int right = client().right, cut = split();
    if (half == kPages) return {0, std::max(control_.pagesWidth() - right, 0), right};
    const int room = right * kUnzoomed / control_.zoom();
    const int most = std::max(control_.report.plan.width - room, 0);
    if (half == kRight) return {cut, most + cut, room - cut};
    return {0, most, cut ? cut : room};
}

void Aside::moveTo(Half half, int place) {
    places_[half] = place;
    if (const int cut = split(); half == kRight) places_[kLeft] = std::min(places_[kLeft], place - cut);
    update();
    control_.repaint();
}

void Aside::scrollBy(int x, int pixels) {
    if (control_.isPreview()) return moveTo(kPages, places_[kPages] + pixels);
    const Half half = split() && x >= boxPlace() ? kRight : kLeft;
    moveTo(half, places_[half] + pixels * kUnzoomed / control_.zoom());
}

void Aside::scrolled(WPARAM request, HWND bar) {
    constexpr int kLine = 24;
    const Half half = control_.isPreview() ? kPages : split() && bar == bars_[kRight] ? kRight : kLeft;
    const Range range = rangeOf(half);
    const int place = places_[half];
    switch (LOWORD(request)) {
        case SB_LINEUP:
            return moveTo(half, place - kLine);
        case SB_LINEDOWN:
            return moveTo(half, place + kLine);
        case SB_PAGEUP:
            return moveTo(half, place - range.page);
        case SB_PAGEDOWN:
            return moveTo(half, place + range.page);
        case SB_THUMBTRACK:
        case SB_THUMBPOSITION:
            return moveTo(half, range.from + (range.to - range.from) * HIWORD(request) / kBarSteps);
        default:
            return;
    }
}

// ---- Bars

bool Aside::hasBar() const {
    return hasBar_ && !control_.query.isOpen();  // whose overlay has bars of its own
}

bool Aside::hasOwnBars() const {
    return hasBar() && !control_.isPreview() && (isSplittable_ || split());
}

int Aside::barHeight() const {
    return hasOwnBars() && rangeOf(kLeft).to ? GetSystemMetrics(SM_CYHSCROLL) : 0;
}

int Aside::boxPlace() const {
    return split() * control_.zoom() / kUnzoomed;
}

void Aside::placeBar(Half half, int left, int right) {
    HWND& bar = bars_[half];
    const int height = barHeight();
    if (!bar && !height) return;
    if (!bar)
        bar = CreateWindowEx(0, "SCROLLBAR", "", WS_CHILD | SBS_HORZ, 0, 0, 0, 0, control_.window, ChildId(0),
                             nullptr, nullptr);
    ShowWindow(bar, height && left < right ? SW_SHOWNOACTIVATE : SW_HIDE);
    MoveWindow(bar, left, client().bottom - height, right - left, height, true);
    const Half moved = split() ? half : kLeft;
    const Range range = rangeOf(moved);
    SetBar(bar, SB_CTL, places_[moved] - range.from, range.to - range.from, range.page);
}

void Aside::update() {
    if (!control_.window) return;
    const Half whole = control_.isPreview() ? kPages : kLeft;
    const int cut = split();
    // A half that shows its first columns goes on with them, wherever it begins now.
    if (places_[kRight] == std::exchange(cut_, cut)) places_[kRight] = cut;
    for (const Half half : {whole, cut ? kRight : whole}) {
        const Range range = rangeOf(half);
        places_[half] = std::clamp(places_[half], range.from, range.to);
    }
    // Halves that were just parted go on where the whole was.
    if (whole == kLeft) places_[kRight] = cut ? std::max(places_[kRight], places_[kLeft] + cut) : 0;
    if (hasBar_) {
        const Range range = hasOwnBars() || !hasBar() ? Range{} : rangeOf(whole);
        SetBar(control_.window, SB_HORZ, places_[whole], range.to, range.page);
    }
    placeBar(kLeft, 0, boxPlace());
    placeBar(kRight, boxPlace() + kBox, client().right);
}

// ---- Programs

std::optional<std::string> Aside::describe(std::string_view path) const {
    for (const Half half : {kLeft, kRight})
        if (path == zve::nameOf(kPositions[half]))
            return std::to_string(
                UnitsAcross(*control_.report.object, half == kRight && !split() ? 0 : places_[half]));
    return std::nullopt;
}

void Aside::useModified() {
    zve::Element& view = control_.report.object->object.view;
    for (const Half half : {kLeft, kRight}) {
        if (!view.has(kPositions[half])) continue;
        const int place =
            PixelsAcross(*control_.report.object, static_cast<int>(view.number(kPositions[half])));
        std::erase_if(view.attributes,
                      [&](const zve::Attribute& each) { return each.property == kPositions[half]; });
        moveTo(half, place);
    }
}

// ---- People

bool Aside::pressed(POINT point, bool twice) {
    const int height = barHeight();
    if (!height || point.y < client().bottom - height) return false;
    if (twice) {
        splitAt(0);
        return true;
    }
    dragged_ = boxPlace();
    SetCapture(control_.window);
    return true;
}

void Aside::moved(POINT point) {
    const int height = barHeight();
    if (dragged_ >= 0) {
        dragged_ = std::clamp<int>(point.x, 0, client().right - kBox);
        control_.repaint();
    }
    if (dragged_ >= 0 || (height && point.y >= client().bottom - height))
        SetCursor(LoadCursor(nullptr, IDC_SIZEWE));
}

void Aside::released() {
    const int place = std::exchange(dragged_, -1);
    if (place < 0) return;
    ReleaseCapture();
    if (place != boxPlace()) splitAt(place);
}

void Aside::cancel() {
    if (std::exchange(dragged_, -1) >= 0) control_.repaint();
}

// What shows stays where it is.
void Aside::splitAt(int x) {
    constexpr int kNarrowest = 16;
    const int layout = x < kNarrowest ? 0 : x * kUnzoomed / control_.zoom();
    ZVE_OBJECT& object = *control_.report.object;
    object.object.view.set(kSplit, std::to_string(UnitsAcross(object, layout)));
    places_[kRight] = 0;
    control_.viewChanged();
}

void Aside::draw(HDC dc) const {
    const RECT client = this->client();
    if (dragged_ >= 0)
        FillRect(dc, {dragged_ + kBox / 2, 0, dragged_ + kBox / 2 + 2, client.bottom},
                 GetSysColorBrush(COLOR_HIGHLIGHT));
    const int box = boxPlace(), top = client.bottom - barHeight();
    if (box && rangeOf(kLeft).to) FillRect(dc, {box - 1, 0, box, top}, GetSysColorBrush(COLOR_BTNSHADOW));
    if (top == client.bottom) return;
    FillRect(dc, {0, top, client.right, client.bottom}, GetSysColorBrush(COLOR_BTNFACE));
    FillRect(dc, {box + kBox / 2 - 1, top + 3, box + kBox / 2 + 2, client.bottom - 3},
             GetSysColorBrush(COLOR_BTNSHADOW));
}

}  // namespace control
