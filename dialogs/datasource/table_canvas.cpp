#include "dialogs/datasource/table_canvas.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

constexpr int kMostColumns = 12;  // at a time; the wheel brings the others
constexpr int kGap = 72;          // between boxes, for their lines
constexpr int kEdge = 16;
constexpr int kTopEdge = 32;  // where lines lead around the first boxes
constexpr int kBeside = 7;    // nearer to a box a line would seem to be its edge

bool Crosses(POINTF a, POINTF b, const RECT& box) {
    // What is left of the line between two parallel sides.
    double begin = 0, end = 1;
    const auto cut = [&](double from, double to, double low, double high) {
        if (from == to) return from > low && from < high;
        const double one = (low - from) / (to - from), other = (high - from) / (to - from);
        begin = std::max(begin, std::min(one, other));
        end = std::min(end, std::max(one, other));
        return begin < end;
    };
    return cut(a.x, b.x, box.left, box.right) && cut(a.y, b.y, box.top, box.bottom);
}

double DistanceTo(POINT point, POINTF a, POINTF b) {
    const double dx = b.x - a.x, dy = b.y - a.y, length = dx * dx + dy * dy;
    const double along = length > 0 ? ((point.x - a.x) * dx + (point.y - a.y) * dy) / length : 0;
    const double at = std::clamp(along, 0.0, 1.0);
    return std::hypot(a.x + at * dx - point.x, a.y + at * dy - point.y);
}

}  // namespace

// ---- The window ----

void PZV_TABLECANVAS::registerClass() {
    WNDCLASS description;
    description.style = CS_DBLCLKS | CS_HREDRAW | CS_VREDRAW;
    description.lpfnWndProc = procedure;
    description.windowWords = 1;
    description.hCursor = LoadCursor(nullptr, IDC_ARROW);
    description.hbrBackground = GetSysColorBrush(COLOR_WINDOW);
    description.lpszClassName = kClass;
    RegisterClass(description);  // refused when it is there already
}

void PZV_TABLECANVAS::bind(HWND window) {
    window_ = window;
    SetWindowLong(window, 0, reinterpret_cast<std::intptr_t>(this));
}

LRESULT PZV_TABLECANVAS::procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    auto* canvas = reinterpret_cast<PZV_TABLECANVAS*>(GetWindowLong(window, 0));
    if (canvas && message == WM_NCDESTROY) SetWindowLong(window, 0, 0);
    return canvas ? canvas->answer(message, wParam, lParam) : DefWindowProc(window, message, wParam, lParam);
}

LRESULT PZV_TABLECANVAS::answer(UINT message, WPARAM wParam, LPARAM lParam) {
    const POINT point{GET_X_LPARAM(lParam) + scrolled_.x, GET_Y_LPARAM(lParam) + scrolled_.y};
    const bool begins = message == WM_LBUTTONDOWN || message == WM_KEYDOWN || message == WM_CONTEXTMENU;
    if (begins && !events.mayBegin()) return 0;
    switch (message) {
        case WM_PAINT:
            paint();
            return 0;
        case WM_SIZE:
            // Until a person puts a box somewhere, they stand where there is room.
            if (!isArranged_) {
                stands_.clear();
                scrolled_ = {};
                placeNew();
            }
            setScrollBars();
            return 0;
        case WM_HSCROLL:
        case WM_VSCROLL:
            scroll(message == WM_HSCROLL ? SB_HORZ : SB_VERT, wParam);
            return 0;
        case WM_MOUSEWHEEL:
            turnWheel(static_cast<std::int16_t>(HIWORD(wParam)),
                      {GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)});
            return 0;
        case WM_LBUTTONDOWN:
            press(point);
            return 0;
        case WM_MOUSEMOVE:
            move(point);
            return 0;
        case WM_LBUTTONUP:
            release(point);
            return 0;
        case WM_CAPTURECHANGED:
            drag_ = Drag::None;
            InvalidateRect(window_, nullptr, true);
            return 0;
        case WM_LBUTTONDBLCLK:
            if (const PZV_COLUMNPLACE place = columnAt(point); place.table >= 0 && place.column < 0)
                events.check(place);
            else if (const int line = lineAt(point); place.table < 0 && line >= 0)
                events.openLine(line);
            else
                press(point);
            return 0;
        case WM_KEYDOWN:
            return handleKey(static_cast<int>(wParam)) ? 0 : DefWindowProc(window_, message, wParam, lParam);
        case WM_GETDLGCODE:
            return wantsKey(static_cast<int>(wParam)) ? DLGC_WANTALLKEYS : 0;
        case WM_CONTEXTMENU:
            openMenu({GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)});
            return 0;
        case WM_SETFOCUS:
        case WM_KILLFOCUS:
            if (message == WM_SETFOCUS && current_.table < 0 && !boxes_.empty())
                current_ = {tablesAsTheyCame()[0], -1};
            tellReader();
            InvalidateRect(window_, nullptr, true);
            return 0;
        default:
            return DefWindowProc(window_, message, wParam, lParam);
    }
}

void PZV_TABLECANVAS::show(std::vector<PZV_TABLEBOX> boxes, std::vector<PZV_TABLELINE> lines) {
    const std::string current =
        current_.table < 0 ? "" : boxes_[static_cast<std::size_t>(current_.table)].name;
    const std::set<std::string> chosen = endsOf(chosenLine_);
    boxes_ = std::move(boxes);
    lines_ = std::move(lines);
    hint_.clear();
    note_.clear();
    joined_ = {};
    // A table that comes in may change the places of the others.
    const auto box = std::ranges::find(boxes_, current, &PZV_TABLEBOX::name);
    if (box != boxes_.end()) current_.table = static_cast<int>(box - boxes_.begin());
    if (endsOf(chosenLine_) != chosen) {
        chosenLine_ = static_cast<int>(lines_.size()) - 1;
        while (chosenLine_ >= 0 && endsOf(chosenLine_) != chosen) --chosenLine_;
    }
    measure();
    const bool isFirstLook = stands_.empty();
    const int added = placeNew();
    stayWithinColumns();
    setScrollBars();
    if (added >= 0 && !isFirstLook) reveal(rectOf(added));
    tellReader();
    InvalidateRect(window_, nullptr, true);
}

std::set<std::string> PZV_TABLECANVAS::endsOf(int line) const {
    if (line < 0 || line >= static_cast<int>(lines_.size())) return {};
    const PZV_TABLELINE& known = lines_[static_cast<std::size_t>(line)];
    return {describe(known.from), describe(known.to)};
}

// While a text is being written, another table may come to stand at the same place, or under the same name.
void PZV_TABLECANVAS::stayWithinColumns() {
    if (current_.table >= static_cast<int>(boxes_.size())) current_ = {};
    for (int table = 0; const PZV_TABLEBOX& box : boxes_) {
        const int count = static_cast<int>(box.columns.size());
        int& first = stands_.at(box.name).first;
        first = std::min(first, count - shownColumns(box));
        if (table++ == current_.table) current_.column = std::min(current_.column, count - 1);
    }
}

void PZV_TABLECANVAS::showHint(std::string hint) {
    hint_ = std::move(hint);
    InvalidateRect(window_, nullptr, true);
}

void PZV_TABLECANVAS::showNote(std::string note) {
    note_ = std::move(note);
    InvalidateRect(window_, nullptr, true);
}

// ---- Where everything stands ----

int PZV_TABLECANVAS::shownColumns(const PZV_TABLEBOX& box) const {
    return std::min(static_cast<int>(box.columns.size()), kMostColumns);
}

RECT PZV_TABLECANVAS::rectOf(int table) const {
    const PZV_TABLEBOX& box = boxes_[static_cast<std::size_t>(table)];
    const POINT at = stands_.at(box.name).at;
    return {at.x, at.y, at.x + widths_[static_cast<std::size_t>(table)],
            at.y + metrics_.row * (shownColumns(box) + 1) + 8};
}

RECT PZV_TABLECANVAS::closeOf(int table) const {
    const RECT box = rectOf(table);
    return {box.right - metrics_.row - 2, box.top + 2, box.right - 2, box.top + metrics_.row + 2};
}

// Behind the others in their row, or below all when there is no room left.
int PZV_TABLECANVAS::placeNew() {
    RECT room;
    GetClientRect(window_, &room);
    POINT next{kEdge, kTopEdge};
    int bottom = kTopEdge, added = -1;
    const auto passBy = [&](int table) {
        const RECT box = rectOf(table);
        bottom = std::max<int>(bottom, box.bottom);
        if (box.right + kGap > next.x || box.top > next.y) next = {box.right + kGap, box.top};
    };
    std::vector<int> fresh;
    for (int table = 0; const PZV_TABLEBOX& box : boxes_) {
        if (stands_.contains(box.name))
            passBy(table);
        else
            fresh.push_back(table);
        ++table;
    }
    for (const int table : fresh) {
        const auto number = static_cast<std::size_t>(table);
        const bool fits = next.x == kEdge || next.x + widths_[number] + kEdge <= room.right;
        stands_[boxes_[number].name] = {fits ? next : POINT{kEdge, bottom + kEdge}, 0, stands_.size()};
        passBy(table);
        added = table;
    }
    return added;
}

void PZV_TABLECANVAS::reveal(const RECT& rect) {
    RECT room;
    GetClientRect(window_, &room);
    const auto move = [](int& position, int begin, int end, int shown) {
        position = std::min(std::max(position, end + kEdge - shown), std::max(begin - kEdge, 0));
    };
    move(scrolled_.x, rect.left, rect.right, room.right);
    move(scrolled_.y, rect.top, rect.bottom, room.bottom);
    setScrollBars();
}

void PZV_TABLECANVAS::setScrollBars() {
    RECT all, room;
    for (int table = 0; table < static_cast<int>(boxes_.size()); ++table) {
        const RECT box = rectOf(table);
        all.right = std::max(all.right, box.right + kEdge);
        all.bottom = std::max(all.bottom, box.bottom + kEdge);
    }
    for (const PZV_TABLELINE& line : lines_)
        for (const POINTF& point : pathOf(line))
            all.bottom = std::max(all.bottom, static_cast<int>(point.y) + kEdge);
    GetClientRect(window_, &room);
    const auto set = [this](int bar, int length, int shown, int& position) {
        const int most = std::max(length - shown, 0);
        position = std::min(position, most);
        SetScrollRange(window_, bar, 0, most, true);
        SetScrollPage(window_, bar, shown);
        SetScrollPos(window_, bar, position, true);
        ShowScrollBar(window_, bar, most > 0);
    };
    set(SB_HORZ, all.right, room.right, scrolled_.x);
    set(SB_VERT, all.bottom, room.bottom, scrolled_.y);
}

void PZV_TABLECANVAS::scroll(int bar, WPARAM wParam) {
    int least = 0, most = 0;
    RECT room;
    GetScrollRange(window_, bar, &least, &most);
    GetClientRect(window_, &room);
    int& position = bar == SB_HORZ ? scrolled_.x : scrolled_.y;
    const int page = bar == SB_HORZ ? room.right : room.bottom;
    switch (LOWORD(wParam)) {
        case SB_LINEUP:
            position -= metrics_.row;
            break;
        case SB_LINEDOWN:
            position += metrics_.row;
            break;
        case SB_PAGEUP:
            position -= page;
            break;
        case SB_PAGEDOWN:
            position += page;
            break;
        case SB_THUMBTRACK:
        case SB_THUMBPOSITION:
            position = HIWORD(wParam);
            break;
        default:
            break;
    }
    position = std::clamp(position, 0, most);
    SetScrollPos(window_, bar, position, true);
    InvalidateRect(window_, nullptr, true);
}

void PZV_TABLECANVAS::turnWheel(int delta, POINT screen) {
    ScreenToClient(window_, &screen);
    const int table = columnAt({screen.x + scrolled_.x, screen.y + scrolled_.y}).table;
    if (table < 0) return scroll(SB_VERT, delta > 0 ? SB_LINEUP : SB_LINEDOWN);
    const PZV_TABLEBOX& box = boxes_[static_cast<std::size_t>(table)];
    int& first = stands_.at(box.name).first;
    const int most = static_cast<int>(box.columns.size()) - shownColumns(box);
    first = std::clamp(first + (delta > 0 ? -3 : 3), 0, most);
    InvalidateRect(window_, nullptr, true);
}

PZV_COLUMNPLACE PZV_TABLECANVAS::columnAt(POINT point) const {
    for (int table = static_cast<int>(boxes_.size()) - 1; table >= 0; --table) {
        const RECT rect = rectOf(table);
        if (!PtInRect(rect, point)) continue;
        const PZV_TABLEBOX& box = boxes_[static_cast<std::size_t>(table)];
        const int row = (point.y - rect.top - 4) / metrics_.row - 1;
        if (row < 0) return {table, -1};
        return {table, stands_.at(box.name).first + std::min(row, shownColumns(box) - 1)};
    }
    return {};
}

// From the side of one box to that of the other; a column that doesn't show stands at the list's end.
std::vector<POINTF> PZV_TABLECANVAS::pathOf(const PZV_TABLELINE& line) const {
    const RECT from = rectOf(line.from.table), to = rectOf(line.to.table);
    const auto height = [&](PZV_COLUMNPLACE place) {
        const PZV_TABLEBOX& box = boxes_[static_cast<std::size_t>(place.table)];
        const int row = std::clamp(place.column - stands_.at(box.name).first, -1, shownColumns(box));
        const int y = rectOf(place.table).top + 4 + metrics_.row * (row + 1) + metrics_.row / 2;
        return std::min<int>(y, rectOf(place.table).bottom - 2) + 0.5;
    };
    const bool isRight = to.left >= from.right, isLeft = to.right <= from.left;
    const int side = isRight || !isLeft ? 1 : -1;
    const int otherSide = isRight ? -1 : 1;
    const double stub = kGap / 4.0;
    const POINTF a{double(side > 0 ? from.right : from.left), height(line.from)};
    const POINTF b{double(otherSide > 0 ? to.right : to.left), height(line.to)};
    POINTF first{a.x + side * stub, a.y}, last{b.x + otherSide * stub, b.y};
    if (side == otherSide) first.x = last.x = std::max(first.x, last.x);
    if (isClear(first, last)) return {a, first, last, b};
    // Around the tables that lie between, beside other lines that do the same.
    constexpr double kBetweenLines = 7;
    constexpr int kMostBeside = 6;
    const double away = kBetweenLines * static_cast<double>((&line - lines_.data()) % kMostBeside);
    const POINTF out{first.x + side * away, first.y}, in{last.x + otherSide * away, last.y};
    if (const auto height = heightAround(out, in, away))
        return {a, out, {out.x, *height}, {in.x, *height}, in, b};
    return {a, first, last, b};
}

bool PZV_TABLECANVAS::isClear(POINTF from, POINTF to) const {
    for (int table = 0; table < static_cast<int>(boxes_.size()); ++table) {
        RECT box = rectOf(table);
        InflateRect(&box, kBeside, kBeside);
        if (Crosses(from, to, box)) return false;
    }
    return true;
}

std::optional<double> PZV_TABLECANVAS::heightAround(POINTF from, POINTF to, double away) const {
    std::optional<double> best;
    const double highest = metrics_.row / 2.0;  // above it the line's sign would be cut off
    const auto lengthAt = [&](double height) { return std::abs(height - from.y) + std::abs(height - to.y); };
    for (int table = 0; table < static_cast<int>(boxes_.size()); ++table) {
        const RECT box = rectOf(table);
        for (const double height : {box.top - kBeside - 1 - away, box.bottom + kBeside + 1 + away}) {
            const POINTF left{from.x, height}, right{to.x, height};
            if (height > highest && (!best || lengthAt(height) < lengthAt(*best)) && isClear(from, left) &&
                isClear(left, right) && isClear(right, to))
                best = height;
        }
    }
    return best;
}

int PZV_TABLECANVAS::lineAt(POINT point) const {
    constexpr double kReach = 6;
    for (std::size_t i = 0; i < lines_.size(); ++i) {
        const auto path = pathOf(lines_[i]);
        for (std::size_t part = 1; part < path.size(); ++part)
            if (DistanceTo(point, path[part - 1], path[part]) <= kReach) return static_cast<int>(i);
    }
    return -1;
}

POINT PZV_TABLECANVAS::placeOf(PZV_COLUMNPLACE place) const {
    const RECT rect = rectOf(place.table);
    const int first =
        place.column < 0 ? 0 : stands_.at(boxes_[static_cast<std::size_t>(place.table)].name).first;
    return {rect.left + 2 * metrics_.margin - scrolled_.x,
            rect.top + 4 + metrics_.row * (place.column - first + 1) + metrics_.row / 2 - scrolled_.y};
}

POINT PZV_TABLECANVAS::middleOf(int line) const {
    const auto path = pathOf(lines_[static_cast<std::size_t>(line)]);
    const POINTF &before = path[path.size() / 2 - 1], &behind = path[path.size() / 2];
    return {static_cast<int>((before.x + behind.x) / 2) - scrolled_.x,
            static_cast<int>((before.y + behind.y) / 2) - scrolled_.y};
}
