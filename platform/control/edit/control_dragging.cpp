#include "control/edit/control_dragging.h"

#include <algorithm>
#include <cstdlib>
#include <span>
#include <utility>

#include "control/layout/grid.h"
#include "control/window/control_window.h"

namespace control {
namespace {

constexpr int kNear = 3;  // pixels

// A line is sized by its second end.
constexpr zve::PropertyId kAcross[] = {"x", "x1", "x2"}, kDown[] = {"y", "y1", "y2"};
constexpr zve::PropertyId kWidth[] = {"width", "x2"}, kHeight[] = {"height", "y2"};

void Shift(zve::Element& control, std::span<const zve::PropertyId> places, int by) {
    for (const zve::PropertyId place : places) ShiftPlace(control, place, by);
}

bool IsNear(int a, int b) {
    return std::abs(a - b) <= kNear;
}

POINT CornerOf(const RECT& rect, bool last) {
    return last ? POINT{rect.right, rect.bottom} : POINT{rect.left, rect.top};
}

// It stays within its band; what lies before or behind all bands has no lower end.
POINT Limited(const Placed& held, const RECT& place, POINT by, bool sizes) {
    const bool isLine = held.item->kind == ZVE_CONTROLKIND::LINE;
    const auto [left, right] = std::minmax(place.left, place.right);
    const auto [top, bottom] = std::minmax(place.top, place.bottom);
    const bool isLayer =
        held.band->kind == ZVE_BANDKIND::BACKGROUND || held.band->kind == ZVE_BANDKIND::FOREGROUND;
    const int lowest = sizes && isLine ? place.bottom : bottom;
    const int room = isLayer ? std::max<int>(by.y, 0) : std::max(held.band->height - lowest, 0);
    if (!sizes) return {std::max<int>(by.x, -left), std::clamp<int>(by.y, std::min<int>(-top, 0), room)};
    if (isLine)
        return {std::max<int>(by.x, -place.right),
                std::clamp<int>(by.y, std::min<int>(-place.bottom, 0), room)};
    return {std::max<int>(by.x, 1 - (right - left)),
            std::clamp<int>(by.y, std::min(1 - (bottom - top), 0), room)};
}

}  // namespace

// ---- What can be held

// Nothing for a control of a report within this one.
std::optional<std::size_t> ControlDragging::numberOf(const Item& item) const {
    const auto& elements = control_.report.object->object.elements;
    const auto found =
        std::ranges::find(elements, &item.control(), [](const zve::Element& each) { return &each; });
    if (found == elements.end()) return std::nullopt;
    return static_cast<std::size_t>(found - elements.begin());
}

// Cells and buttons keep the mouse for themselves, but for their edges.
std::optional<ControlDragging::Grip> ControlDragging::gripOn(const Placed& placed, const RECT& shown,
                                                             POINT point) const {
    Item& item = *placed.item;
    const auto number = item.canMove || item.canResize ? numberOf(item) : std::nullopt;
    if (!number) return std::nullopt;
    const bool isRight = IsNear(point.x, shown.right), isBottom = IsNear(point.y, shown.bottom);
    const bool isLine = item.kind == ZVE_CONTROLKIND::LINE;
    const bool isSized = item.canResize && (isLine ? isRight && isBottom : isRight || isBottom);
    const bool isBusy = item.kind == ZVE_CONTROLKIND::BUTTON || CanEnter(control_.report, item, placed.row);
    const bool isEdge = isRight || isBottom || IsNear(point.x, shown.left) || IsNear(point.y, shown.top);
    if (!isSized && (!item.canMove || (isBusy && !isEdge))) return std::nullopt;
    return Grip{.control = *number,
                .revision = control_.report.object->object.revision,
                .row = placed.row,
                .sizesX = isSized && isRight,
                .sizesY = isSized && isBottom,
                .isEdge = isSized || isBusy,
                .from = point};
}

std::optional<ControlDragging::Grip> ControlDragging::gripAt(POINT point) const {
    if (!control_.report.plan.hasMovable || control_.listOf || control_.isPreview()) return std::nullopt;
    const std::vector<Placed> placed = control_.placeAround(control_.layoutAt(point).y);
    for (auto one = placed.rbegin(); one != placed.rend(); ++one) {
        if (!one->item) continue;
        const RECT shown = control_.onWindow(one->rect);
        RECT near = OrderedRect(shown);
        const bool covers = PtInRect(near, point);
        InflateRect(&near, kNear, kNear);
        if (!PtInRect(near, point)) continue;
        if (const auto grip = gripOn(*one, shown, point)) return grip;
        if (covers) return std::nullopt;
    }
    return std::nullopt;
}

// ---- Dragging

bool ControlDragging::pressed(POINT point) {
    cancel();
    const std::optional<Grip> grip = gripAt(point);
    if (!grip) return false;
    grip_ = grip;
    pointer_ = point;
    SetCapture(control_.window);
    return grip->isEdge;
}

std::optional<Placed> ControlDragging::findHeld() const {
    if (control_.isPreview() || control_.report.object->object.revision != grip_->revision)
        return std::nullopt;
    const zve::Element* held = &control_.report.object->object.elements[grip_->control];
    for (const Placed& one : control_.placeAround(control_.layoutAt(grip_->from).y))
        if (one.item && &one.item->control() == held && one.row == grip_->row) return one;
    return std::nullopt;
}

void ControlDragging::follow() {
    const auto held = findHeld();
    if (!held) return cancel();
    const POINT at = control_.layoutAt(pointer_), corner = CornerOf(held->rect, grip_->sizes());
    if (!mark_) {
        const POINT from = control_.layoutAt(grip_->from);
        grip_->beside = {corner.x - from.x, corner.y - from.y};
    }
    POINT by{at.x + grip_->beside.x - corner.x, at.y + grip_->beside.y - corner.y};
    if (grip_->sizes() && !grip_->sizesX) by.x = 0;
    if (grip_->sizes() && !grip_->sizesY) by.y = 0;
    by_ = Limited(*held, held->item->in(held->row).place, by, grip_->sizes());
    RECT mark = held->rect;
    if (!grip_->sizes()) mark.left += by_.x, mark.top += by_.y;
    mark.right += by_.x, mark.bottom += by_.y;
    showMark(mark);
}

void ControlDragging::moved(POINT point) {
    if (grip_) {
        pointer_ = point;
        const bool hasBegun = mark_ || !IsNear(point.x, grip_->from.x) || !IsNear(point.y, grip_->from.y);
        if (hasBegun) follow();
    }
    const std::optional<Grip> meant = grip_ ? grip_ : gripAt(point);
    if (!meant) return;
    SetCursor(LoadCursor(nullptr, meant->sizesX && meant->sizesY ? IDC_SIZENWSE
                                  : meant->sizesX                ? IDC_SIZEWE
                                  : meant->sizesY                ? IDC_SIZENS
                                                                 : IDC_SIZEALL));
}

void ControlDragging::showMark(std::optional<RECT> mark) {
    const bool isOther = mark || mark_;
    mark_ = mark;
    if (isOther) control_.repaint();
}

void ControlDragging::cancel() {
    grip_.reset();
    showMark(std::nullopt);
}

void ControlDragging::released() {
    if (!grip_) return;
    if (mark_) follow();  // the rows may have scrolled since the last step
    const std::optional<Grip> grip = grip_;
    const bool isDone = mark_ && (by_.x || by_.y);
    cancel();
    ReleaseCapture();
    if (!isDone) return;
    drop(*grip, by_);
    control_.planAnew();
    control_.notify(ZVEN_OBJECT_CHANGED);
}

void ControlDragging::drop(const Grip& grip, POINT by) const {
    ZVE_OBJECT& object = *control_.report.object;
    zve::Element& held = object.object.elements[grip.control];
    const int units = zveGetObjectSettings(&object).units;
    const SIZE dpi = ScreenResolution();
    const int x = looks::PixelsToUnitsX(units, dpi.cx, by.x), y = looks::PixelsToUnitsY(units, dpi.cy, by.y);
    Shift(held, grip.sizes() ? std::span<const zve::PropertyId>(kWidth) : kAcross, x);
    Shift(held, grip.sizes() ? std::span<const zve::PropertyId>(kHeight) : kDown, y);
    ++object.object.revision;
    control_.markModified();
}

void ControlDragging::draw(looks::Canvas& canvas) const {
    if (!mark_) return;
    RECT frame = OrderedRect(control_.onWindow(*mark_));
    InflateRect(&frame, 1, 1);
    canvas.frame(frame, GetSysColor(COLOR_HIGHLIGHT));
}

}  // namespace control
