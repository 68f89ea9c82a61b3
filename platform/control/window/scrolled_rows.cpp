#include "control/window/scrolled_rows.h"

#include <algorithm>
#include <utility>

#include "control/layout/measuring.h"
#include "control/window/control_window.h"
#include "scope/meanwhile.h"

namespace control {

ScrolledRows::Room ScrolledRows::room() const {
    const Plan& plan = control_.report.plan;
    Room room{.bottom = control_.displaySize().cy};
    const int enough = std::max(std::min(plan.detail.height, room.bottom / 4), 1);
    for (const Band& header : plan.headers) room.top += header.height;
    if (room.height() < enough) room.headers = std::exchange(room.top, 0);
    if (room.height() - plan.footer.height < enough)
        room.footer = plan.footer.height;
    else
        room.bottom -= plan.footer.height;
    return room;
}

int ScrolledRows::headersTop() const {
    const int height = room().headers;
    if (!height) return 0;
    const std::int64_t firstRow = -control_.report.placement.heights().top(place_.slot) - place_.offset;
    return static_cast<int>(std::max<std::int64_t>(firstRow, 0)) - height;
}

int ScrolledRows::footerTop(HDC dc) const {
    const Room room = this->room();
    return room.footer ? room.top + reach(dc).height : room.bottom;
}

ScrolledRows::Reached ScrolledRows::reach(HDC dc) const {
    Placement& placement = control_.report.placement;
    const int room = this->room().height();
    Reached reached{place_.slot, -place_.offset};
    while (reached.slot < placement.heights().count() && reached.height < room)
        reached.height += placement.settle(dc, reached.slot++);
    return reached;
}

// ---- What shows

long ScrolledRows::firstRow() const {
    return std::min(control_.report.placement.firstRow(place_.slot), control_.report.rows->count());
}

long ScrolledRows::lastRow() const {
    const long behind =
        std::max(reach(Measuring()).slot, place_.slot + 1);  // nobody may have painted them yet
    return std::min(control_.report.placement.firstRow(behind) - 1, control_.report.rows->count());
}

std::vector<Placed> ScrolledRows::visible(HDC dc) {
    if (control_.report.plan.isOneGraph) return {};
    settle(dc);
    const Room room = this->room();
    Placement& placement = control_.report.placement;
    std::vector<Placed> placed;
    int top = room.top - place_.offset;
    const scope::Meanwhile visible(placement.reach, {room.top, room.bottom});
    for (long slot = place_.slot; slot < placement.heights().count() && top < room.bottom; ++slot) {
        // Rows without a height may stand here by the thousand, behind one total.
        const int height = placement.settle(dc, slot);
        if (height) placement.place(dc, slot, top, placed, slot == place_.slot);
        top += height;
    }
    return placed;
}

bool ScrolledRows::reachFarDown() const {
    constexpr int kPages = 3;
    const HeightIndex& heights = control_.report.placement.heights();
    return heights.total() - heights.top(place_.slot) > std::int64_t{kPages} * room().height();
}

// ---- The place

// Keeps the end of what is scrolled at the lower end of the room, or its beginning at the upper one.
void ScrolledRows::settle(HDC dc) {
    Placement& placement = control_.report.placement;
    const long count = placement.heights().count();
    const Room room = this->room();
    place_.slot = std::clamp(place_.slot, 0L, count - 1);
    const auto beginWithin = [&] {
        while (place_.offset < 0 && place_.slot > 0) place_.offset += placement.settle(dc, --place_.slot);
        place_.offset = std::max(place_.offset, -room.headers);
    };
    beginWithin();
    while (place_.slot < count - 1 && place_.offset >= placement.settle(dc, place_.slot))
        place_.offset -= placement.settle(dc, place_.slot++);

    const Reached reached = reach(dc);
    const int missing = room.height() - reached.height - (reached.slot == count ? room.footer : 0);
    if (missing <= 0) return;
    place_.offset -= missing;
    beginWithin();
}

bool ScrolledRows::areAtBeginning() const {
    return place_.slot == 0 && place_.offset <= -room().headers;
}

void ScrolledRows::scrollBy(int pixels) {
    place_.offset += pixels;
    settle(Measuring());
}

void ScrolledRows::scrollSlots(long slots) {
    place_.slot += slots;
    const bool isBelowAll = place_.slot >= control_.report.placement.heights().count();
    place_.offset = place_.slot < 0 ? -room().headers : isBelowAll ? room().footer : 0;
}

void ScrolledRows::scrollTo(int step) {
    Placement& placement = control_.report.placement;
    const HeightIndex& heights = placement.heights();
    if (step == kBarSteps) {
        // Heights above aren't all exact yet.
        const long last = heights.count() - 1;
        place_ = {last, placement.settle(Measuring(), last)};
        return;
    }
    const Room room = this->room();
    const std::int64_t all = room.headers + heights.total() + room.footer;
    const std::int64_t range = std::max<std::int64_t>(all - room.height(), 0);
    const std::int64_t top = range * step / kBarSteps - room.headers;
    const HeightIndex::Found found = heights.at(std::max<std::int64_t>(top, 0));
    place_ = {found.slot, static_cast<int>(top - found.top)};
}

void ScrolledRows::show(long row) {
    Placement& placement = control_.report.placement;
    const Measuring dc;
    const long slot = placement.slotOf(row);
    if (slot < place_.slot || (slot == place_.slot && place_.offset > 0)) {
        place_ = {slot, 0};
        return;
    }
    const int room = this->room().height();
    int bottom = -place_.offset;
    long each = place_.slot;
    while (each <= slot && bottom <= room) bottom += placement.settle(dc, each++);
    if (each > slot && bottom <= room) return;
    place_ = {slot, std::min(placement.settle(dc, slot) - room, 0)};
}

void ScrolledRows::stay(bool atBeginning) {
    Placement& placement = control_.report.placement;
    if (atBeginning) place_.offset = -room().headers;
    place_.slot = std::min(place_.slot, placement.heights().count() - 1);
    place_.offset = std::min(place_.offset, placement.settle(Measuring(), place_.slot) - 1);
}

void ScrolledRows::updateBar() const {
    reach(Measuring());  // nobody may have painted what shows, and it may be far higher than designed
    const Room room = this->room();
    const HeightIndex& heights = control_.report.placement.heights();
    SetBar(control_.window, SB_VERT, room.headers + heights.top(place_.slot) + place_.offset,
           room.headers + heights.total() + room.footer - room.height(), room.height());
}

}  // namespace control
