#include "dialogs/datasource/table_canvas.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "painter/object/messages.h"
#include "resources/resources.h"
#include "resources/texts.h"
#include "runtime/runtime.h"

namespace {

constexpr int kMostColumns = 12;  // at a time; the wheel brings the others
constexpr int kGap = 72;          // between boxes, for their lines
constexpr int kEdge = 16;
constexpr int kTopEdge = 32;  // where lines lead around the first boxes
constexpr int kBeside = 7;    // nearer to a box a line would seem to be its edge
constexpr int kNarrowest = 130, kWidest = 280;

COLORREF Mixed(int one, int other, int percent) {
    const COLORREF a = GetSysColor(one), b = GetSysColor(other);
    const auto mix = [&](BYTE x, BYTE y) {
        return static_cast<unsigned>((x * percent + y * (100 - percent)) / 100);
    };
    return RGB(mix(GetRValue(a), GetRValue(b)), mix(GetGValue(a), GetGValue(b)),
               mix(GetBValue(a), GetBValue(b)));
}
COLORREF TitleColor() {
    return Mixed(COLOR_HIGHLIGHT, COLOR_WINDOW, 18);
}
COLORREF FrameColor() {
    return Mixed(COLOR_WINDOWTEXT, COLOR_WINDOW, 35);
}
COLORREF LineColor(bool isChosen) {
    return isChosen ? GetSysColor(COLOR_HIGHLIGHT) : Mixed(COLOR_WINDOWTEXT, COLOR_WINDOW, 55);
}

// Selected while it lives.
template <class Object>
class Selected {
  public:
    Selected(HDC dc, Object object) : dc_(dc), object_(object), before_(SelectObject(dc, object)) {}
    ~Selected() {
        SelectObject(dc_, before_);
        DeleteObject(object_);
    }
    Selected(const Selected&) = delete;
    Selected& operator=(const Selected&) = delete;

  private:
    HDC dc_;
    Object object_, before_;
};

void Fill(HDC dc, const RECT& rect, COLORREF color) {
    const HBRUSH brush = CreateSolidBrush(color);
    FillRect(dc, rect, brush);
    DeleteObject(brush);
}
void Frame(HDC dc, const RECT& rect, COLORREF color) {
    const HBRUSH brush = CreateSolidBrush(color);
    FrameRect(dc, rect, brush);
    DeleteObject(brush);
}
HFONT FontOf(HWND window, bool isBold) {
    LOGFONT font;
    const auto shown = reinterpret_cast<HFONT>(SendMessage(window, WM_GETFONT, 0, 0));
    GetFontDescription(shown ? shown : GetStockObject(StockFont::DefaultGui), &font);
    if (isBold) font.lfWeight = 700;
    return CreateFontIndirect(font);
}

void DrawCheck(HDC dc, const RECT& rect, bool isChecked) {
    kxvmMarkDraw(dc, ControlMark::CheckBox, rect, GetSysColor(COLOR_WINDOW), false);
    if (isChecked) kxvmTickDraw(dc, rect, GetSysColor(COLOR_WINDOWTEXT));
}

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
            return takeKey(static_cast<int>(wParam)) ? 0 : DefWindowProc(window_, message, wParam, lParam);
        case WM_GETDLGCODE:
            return wantsKey(static_cast<int>(wParam)) ? DLGC_WANTALLKEYS : 0;
        case WM_CONTEXTMENU:
            openMenu({GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)});
            return 0;
        case WM_SETFOCUS:
        case WM_KILLFOCUS:
            if (message == WM_SETFOCUS && current_.table < 0 && !boxes_.empty()) current_ = {0, -1};
            tellReader();
            InvalidateRect(window_, nullptr, true);
            return 0;
        default:
            return DefWindowProc(window_, message, wParam, lParam);
    }
}

void PZV_TABLECANVAS::show(std::vector<PZV_TABLEBOX> boxes, std::vector<PZV_TABLELINE> lines) {
    boxes_ = std::move(boxes);
    lines_ = std::move(lines);
    hint_.clear();
    note_.clear();
    joined_ = {};
    if (chosenLine_ >= static_cast<int>(lines_.size())) chosenLine_ = -1;
    measure();
    const bool isFirstLook = stands_.empty();
    const int added = placeNew();
    stayWithinColumns();
    setScrollBars();
    if (added >= 0 && !isFirstLook) reveal(rectOf(added));
    tellReader();
    InvalidateRect(window_, nullptr, true);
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

void PZV_TABLECANVAS::measure() {
    const HDC dc = GetDC(window_);
    {
        const Selected bold(dc, FontOf(window_, true));
        TEXTMETRIC text;
        GetTextMetrics(dc, &text);
        metrics_ = {text.tmHeight + 4, text.tmAscent, text.tmHeight / 2};
        widths_.clear();
        for (const PZV_TABLEBOX& box : boxes_) {
            int width = GetTextExtent(dc, box.name).cx + metrics_.row;
            for (const auto& column : box.columns)
                width = std::max<int>(width, GetTextExtent(dc, column.name).cx + metrics_.check);
            widths_.push_back(std::clamp(width + 4 * metrics_.margin, kNarrowest, kWidest));
        }
    }
    ReleaseDC(window_, dc);
}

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
    for (std::size_t i = 0; i < boxes_.size(); ++i) {
        const auto table = static_cast<int>(i);
        if (!stands_.contains(boxes_[i].name)) {
            const bool fits = next.x == kEdge || next.x + widths_[i] + kEdge <= room.right;
            stands_[boxes_[i].name].at = fits ? next : POINT{kEdge, bottom + kEdge};
            added = table;
        }
        const RECT box = rectOf(table);
        bottom = std::max<int>(bottom, box.bottom);
        if (box.right + kGap > next.x || box.top > next.y) next = {box.right + kGap, box.top};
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

// ---- Painting ----

void PZV_TABLECANVAS::paintBox(HDC dc, int table) const {
    const PZV_TABLEBOX& box = boxes_[static_cast<std::size_t>(table)];
    RECT rect = rectOf(table);
    OffsetRect(&rect, -scrolled_.x, -scrolled_.y);
    const double left = rect.left, top = rect.top, right = rect.right, bottom = rect.bottom;
    const POINTF shadow[] = {
        {left + 2, top + 3}, {right + 3, top + 3}, {right + 3, bottom + 3}, {left + 2, bottom + 3}};
    FillSmooth(dc, shadow, GetSysColor(COLOR_WINDOWTEXT), 0.10);
    Fill(dc, rect, GetSysColor(COLOR_WINDOW));
    const int row = metrics_.row, margin = metrics_.margin;
    RECT title{rect.left, rect.top, rect.right, rect.top + row + 4};
    Fill(dc, title, TitleColor());
    Frame(dc, rect, current_.table == table ? GetSysColor(COLOR_HIGHLIGHT) : FrameColor());
    SetTextColor(dc, GetSysColor(COLOR_WINDOWTEXT));
    SetBkMode(dc, TRANSPARENT);
    constexpr UINT kLine = DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS;
    const int first = stands_.at(box.name).first, shown = shownColumns(box);
    const auto at = [&](int place) {
        return RECT{rect.left + margin, title.bottom + place * row, rect.right - margin,
                    title.bottom + (place + 1) * row};
    };
    {
        const Selected bold(dc, FontOf(window_, true));
        InflateRect(&title, -margin, 0);
        title.right -= row;
        DrawText(dc, box.name, &title, kLine);
    }
    if (GetFocus() == window_ && current_ == PZV_COLUMNPLACE{table, -1}) DrawFocusRect(dc, title);
    const double middle = title.top + (row + 4) / 2.0, end = rect.right - row / 2.0 - 2, arm = row / 5.0;
    const POINTF cross[2][2] = {{{end - arm, middle - arm}, {end + arm, middle + arm}},
                                {{end - arm, middle + arm}, {end + arm, middle - arm}}};
    for (const auto& stroke : cross) StrokeSmooth(dc, stroke, 1.4, FrameColor());

    for (int place = 0; place < shown; ++place) {
        const auto& column = box.columns[static_cast<std::size_t>(first + place)];
        const Selected font(dc, FontOf(window_, column.isKey));
        RECT text = at(place);
        const int above = (row - metrics_.check) / 2;
        DrawCheck(
            dc, {text.left, text.top + above, text.left + metrics_.check, text.top + above + metrics_.check},
            column.isChecked);
        text.left += metrics_.check + margin;
        DrawText(dc, column.name, &text, kLine);
        if (GetFocus() == window_ && current_ == PZV_COLUMNPLACE{table, first + place})
            DrawFocusRect(dc, at(place));
    }
    const int count = static_cast<int>(box.columns.size());
    if (shown == count) return;
    const int length = shown * row;
    Fill(dc,
         {rect.right - 5, title.bottom + length * first / count, rect.right - 2,
          title.bottom + length * (first + shown) / count},
         FrameColor());
}

void PZV_TABLECANVAS::paintLine(HDC dc, int number) const {
    const PZV_TABLELINE& line = lines_[static_cast<std::size_t>(number)];
    const bool isChosen = chosenLine_ == number;
    std::vector<POINTF> path = pathOf(line);
    for (POINTF& point : path) point = {point.x - scrolled_.x, point.y - scrolled_.y};
    StrokeSmooth(dc, path, isChosen ? 2.4 : 1.6, LineColor(isChosen));
    // A full end keeps all of its rows.
    const auto drawEnd = [&](POINTF at, double direction, bool keeps) {
        const double size = keeps ? 5 : 3;
        const POINTF corners[] = {
            {at.x, at.y - size}, {at.x + direction * size * 1.6, at.y}, {at.x, at.y + size}};
        FillSmooth(dc, corners, keeps ? GetSysColor(COLOR_HIGHLIGHT) : LineColor(isChosen));
    };
    drawEnd(path[0], path[1].x > path[0].x ? 1 : -1, line.keepsFrom);
    const POINTF &end = path.back(), &before = path[path.size() - 2];
    drawEnd(end, before.x > end.x ? 1 : -1, line.keepsTo);
    const POINT middle = middleOf(number);
    const SIZE text = GetTextExtent(dc, line.comparison);
    RECT sign{middle.x - text.cx / 2 - 4, middle.y - text.cy / 2, middle.x + text.cx / 2 + 5,
              middle.y + text.cy / 2 + 1};
    Fill(dc, sign, GetSysColor(COLOR_WINDOW));
    Frame(dc, sign, LineColor(isChosen));
    SetTextColor(dc, GetSysColor(COLOR_WINDOWTEXT));
    SetBkMode(dc, TRANSPARENT);
    DrawText(dc, line.comparison, &sign, DT_SINGLELINE | DT_CENTER | DT_VCENTER | DT_NOPREFIX);
}

void PZV_TABLECANVAS::paint() {
    PAINTSTRUCT painted;
    const HDC dc = BeginPaint(window_, &painted);
    RECT room;
    GetClientRect(window_, &room);
    Fill(dc, room, GetSysColor(COLOR_WINDOW));
    {
        const Selected font(dc, FontOf(window_, false));
        for (int line = 0; line < static_cast<int>(lines_.size()); ++line) paintLine(dc, line);
        for (int table = 0; table < static_cast<int>(boxes_.size()); ++table) paintBox(dc, table);
        if (drag_ == Drag::Column && columnAt(pointer_) != pressed_) {
            const POINT from = placeOf(pressed_);
            const POINTF line[] = {{double(from.x), double(from.y)},
                                   {double(pointer_.x - scrolled_.x), double(pointer_.y - scrolled_.y)}};
            StrokeSmooth(dc, line, 2, GetSysColor(COLOR_HIGHLIGHT));
        }
        const std::string note =
            joined_.table < 0 ? note_ : pzvFormatFromId(texts::kFinishJoin, {describe(joined_)});
        if (!note.empty()) {
            RECT strip{0, room.bottom - metrics_.row - 4, room.right, room.bottom};
            Fill(dc, strip, TitleColor());
            InflateRect(&strip, -metrics_.margin, 0);
            SetTextColor(dc, GetSysColor(COLOR_WINDOWTEXT));
            SetBkMode(dc, TRANSPARENT);
            DrawText(dc, note, &strip, DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS);
        }
        if (!hint_.empty()) {
            const POINTF veil[] = {{0, 0},
                                   {double(room.right), 0},
                                   {double(room.right), double(room.bottom)},
                                   {0, double(room.bottom)}};
            FillSmooth(dc, veil, GetSysColor(COLOR_WINDOW), 0.75);
            SetTextColor(dc, GetSysColor(boxes_.empty() ? COLOR_GRAYTEXT : COLOR_WINDOWTEXT));
            SetBkMode(dc, TRANSPARENT);
            DrawText(dc, hint_, &room, DT_SINGLELINE | DT_CENTER | DT_VCENTER | DT_NOPREFIX);
        }
    }
    EndPaint(window_, &painted);
}
