// How the boxes of a SELECT's tables look, and the lines between them.
#include <algorithm>

#include "dialogs/datasource/table_canvas.h"
#include "painter/object/messages.h"
#include "resources/texts.h"
#include "runtime/runtime.h"
#include "win32/owned.h"

namespace {

constexpr int kNarrowest = 130, kWidest = 280;
constexpr UINT kText = DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX;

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

void Fill(HDC dc, const RECT& rect, COLORREF color) {
    FillRect(dc, rect, win32::Owned(CreateSolidBrush(color)));
}
void Frame(HDC dc, const RECT& rect, COLORREF color) {
    FrameRect(dc, rect, win32::Owned(CreateSolidBrush(color)));
}
win32::Owned<HFONT> FontOf(HWND window, bool isBold) {
    LOGFONT font;
    const auto shown = reinterpret_cast<HFONT>(SendMessage(window, WM_GETFONT, 0, 0));
    GetFontDescription(shown ? shown : GetStockObject(StockFont::DefaultGui), &font);
    if (isBold) font.lfWeight = 700;
    return win32::Owned(CreateFontIndirect(font));
}

void DrawCheck(HDC dc, const RECT& rect, bool isChecked) {
    kxvmMarkDraw(dc, ControlMark::CheckBox, rect, GetSysColor(COLOR_WINDOW), false);
    if (isChecked) kxvmTickDraw(dc, rect, GetSysColor(COLOR_WINDOWTEXT));
}

}  // namespace

void PZV_TABLECANVAS::measure() {
    const win32::WindowDC dc(window_);
    const win32::Selected bold(dc, FontOf(window_, true));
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
    const RECT title{rect.left, rect.top, rect.right, rect.top + row + 4};
    Fill(dc, title, TitleColor());
    Frame(dc, rect, current_.table == table ? GetSysColor(COLOR_HIGHLIGHT) : FrameColor());
    SetTextColor(dc, GetSysColor(COLOR_WINDOWTEXT));
    SetBkMode(dc, TRANSPARENT);
    paintTitle(dc, table, title);
    const int first = stands_.at(box.name).first, shown = shownColumns(box);
    for (int place = 0; place < shown; ++place)
        paintColumn(dc, {table, first + place},
                    {rect.left + margin, title.bottom + place * row, rect.right - margin,
                     title.bottom + (place + 1) * row});
    const int count = static_cast<int>(box.columns.size());
    if (shown == count) return;
    const int length = shown * row;
    Fill(dc,
         {rect.right - 5, title.bottom + length * first / count, rect.right - 2,
          title.bottom + length * (first + shown) / count},
         FrameColor());
}

// With the cross that takes the table away.
void PZV_TABLECANVAS::paintTitle(HDC dc, int table, const RECT& title) const {
    const int row = metrics_.row;
    RECT name = title;
    InflateRect(&name, -metrics_.margin, 0);
    name.right -= row;
    {
        const win32::Selected bold(dc, FontOf(window_, true));
        DrawText(dc, boxes_[static_cast<std::size_t>(table)].name, &name, kText | DT_END_ELLIPSIS);
    }
    if (GetFocus() == window_ && current_ == PZV_COLUMNPLACE{table, -1}) DrawFocusRect(dc, name);
    const double middle = title.top + (row + 4) / 2.0, end = title.right - row / 2.0 - 2, arm = row / 5.0;
    const POINTF cross[2][2] = {{{end - arm, middle - arm}, {end + arm, middle + arm}},
                                {{end - arm, middle + arm}, {end + arm, middle - arm}}};
    for (const auto& stroke : cross) StrokeSmooth(dc, stroke, 1.4, FrameColor());
}

void PZV_TABLECANVAS::paintColumn(HDC dc, PZV_COLUMNPLACE place, const RECT& rect) const {
    const PZV_TABLEBOX::Column& column =
        boxes_[static_cast<std::size_t>(place.table)].columns[static_cast<std::size_t>(place.column)];
    const win32::Selected font(dc, FontOf(window_, column.isKey));
    const int check = metrics_.check, above = (metrics_.row - check) / 2;
    DrawCheck(dc, {rect.left, rect.top + above, rect.left + check, rect.top + above + check},
              column.isChecked);
    RECT name = rect;
    name.left += check + metrics_.margin;
    DrawText(dc, column.name, &name, kText | DT_END_ELLIPSIS);
    if (GetFocus() == window_ && current_ == place) DrawFocusRect(dc, rect);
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
    DrawText(dc, line.comparison, &sign, kText | DT_CENTER);
}

void PZV_TABLECANVAS::paint() {
    const win32::Painting dc(window_);
    RECT room;
    GetClientRect(window_, &room);
    Fill(dc, room, GetSysColor(COLOR_WINDOW));
    const win32::Selected font(dc, FontOf(window_, false));
    for (int line = 0; line < static_cast<int>(lines_.size()); ++line) paintLine(dc, line);
    for (int table = 0; table < static_cast<int>(boxes_.size()); ++table) paintBox(dc, table);
    if (drag_ == Drag::Column && columnAt(pointer_) != pressed_) {
        const POINT from = placeOf(pressed_);
        const POINTF line[] = {{double(from.x), double(from.y)},
                               {double(pointer_.x - scrolled_.x), double(pointer_.y - scrolled_.y)}};
        StrokeSmooth(dc, line, 2, GetSysColor(COLOR_HIGHLIGHT));
    }
    paintNote(dc, room);
    paintHint(dc, room);
}

void PZV_TABLECANVAS::paintNote(HDC dc, const RECT& room) const {
    const std::string note =
        joined_.table < 0 ? note_ : pzvFormatFromId(texts::kFinishJoin, {describe(joined_)});
    if (note.empty()) return;
    RECT strip{0, room.bottom - metrics_.row - 4, room.right, room.bottom};
    Fill(dc, strip, TitleColor());
    InflateRect(&strip, -metrics_.margin, 0);
    SetTextColor(dc, GetSysColor(COLOR_WINDOWTEXT));
    SetBkMode(dc, TRANSPARENT);
    DrawText(dc, note, &strip, kText | DT_END_ELLIPSIS);
}

// What was there before it shows through.
void PZV_TABLECANVAS::paintHint(HDC dc, RECT room) const {
    if (hint_.empty()) return;
    const double right = room.right, bottom = room.bottom;
    const POINTF veil[] = {{0, 0}, {right, 0}, {right, bottom}, {0, bottom}};
    FillSmooth(dc, veil, GetSysColor(COLOR_WINDOW), 0.75);
    SetTextColor(dc, GetSysColor(boxes_.empty() ? COLOR_GRAYTEXT : COLOR_WINDOWTEXT));
    SetBkMode(dc, TRANSPARENT);
    DrawText(dc, hint_, &room, kText | DT_CENTER);
}
