#include "control/dialogs/drag_lists.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "control/control.h"
#include "control/layout/control_look.h"
#include "control/window/control_window.h"

namespace control {
namespace {

// Of the lists' objects, whose unit is a thousandth of an inch.
constexpr int kRowHeight = 166;
constexpr int kMarkAbove = 52;
constexpr int kMarkerEnd = 31;
constexpr const char* kNoMarker = "r1.visible=0 r2.visible=0 r3.visible=0";

int PerInch() {
    return ScreenResolution().cy;
}

long Ask(HWND list, UINT message, LPARAM lParam = 0) {
    return static_cast<long>(zveSendMessage(list, message, 0, lParam));
}

}  // namespace

void LeaveList(HWND list, bool forward) {
    const auto takesFocus = [](HWND control) {
        const std::intptr_t style = GetWindowLong(control, GWL_STYLE);
        return (style & WS_VISIBLE) && (style & WS_TABSTOP) && IsWindowEnabled(control);
    };
    const UINT way = forward ? GW_HWNDNEXT : GW_HWNDPREV;
    HWND next = GetWindow(list, way);
    while (next && !takesFocus(next)) next = GetWindow(next, way);
    if (!next) next = GetDlgItem(GetParent(GetParent(list)), IDOK);
    if (next) SetFocus(next);
}

void DragLists::open(HWND dialog, Rules rules) {
    dialog_ = dialog;
    rules_ = std::move(rules);
}

// ---- The rows

long DragLists::count(int id) const {
    return Ask(list(id), ZVEM_ROW_COUNT);
}
long DragLists::current(int id) const {
    return Ask(list(id), ZVEM_CURRENT_ROW);
}
void DragLists::goTo(int id, long row) const {
    Ask(list(id), ZVEM_GO_TO_ROW, row);
}
long DragLists::clicked(int id) const {
    return Ask(list(id), ZVEM_CLICKED_ROW);
}

std::string DragLists::text(int id, long row) const {
    std::string text;
    zveGetItemString(list(id), row, 1, &text);
    return text;
}

std::vector<std::string> DragLists::texts(int id) const {
    std::vector<std::string> all;
    for (long row = 1; row <= count(id); ++row) all.push_back(text(id, row));
    return all;
}

void DragLists::setText(int id, long row, const std::string& text) const {
    zveSetItemString(list(id), row, 1, text.c_str());
}

long DragLists::insert(int id, long before, const std::string& text) const {
    const long row = Ask(list(id), ZVEM_INSERT_ROW, before);
    setText(id, row, text);
    return row;
}

void DragLists::remove(int id, long row) const {
    Ask(list(id), ZVEM_DELETE_ROW, row);
}

void DragLists::move(int id, long row, long before) const {
    zveRowsMove(list(id), row, row, list(id), before, ZVE_MOVE_ROWS);
}

void DragLists::markCurrent(int id) const {
    zveSendMessage(list(id), ZVEM_SELECT_ROW, 0, 0);
    zveSendMessage(list(id), ZVEM_SELECT_ROW, 1, current(id));
}

// ---- Dragging

bool DragLists::handle(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_COMMAND:
            if (LOWORD(wParam) == IDCANCEL && dragged_) {
                putBack();
                return true;
            }
            return notified(LOWORD(wParam), HIWORD(wParam));
        case WM_SETCURSOR:
            if (!dragged_) return false;
            SetCursor(LoadCursor(nullptr, IDC_HAND));
            SetWindowLong(dialog_, DWL_MSGRESULT, 1);
            return true;
        case WM_MOUSEMOVE:
            if (dragged_) showMarker(targetAt(lParam));
            return dragged_ != 0;
        case WM_LBUTTONUP:
            if (!dragged_) return false;
            end(targetAt(lParam));
            return true;
        case WM_CAPTURECHANGED:
            if (dragged_) putBack();
            return false;
        default:
            return false;
    }
}

bool DragLists::isTarget(int id) const {
    return std::ranges::find(rules_.targets, id) != rules_.targets.end();
}

bool DragLists::notified(int id, unsigned notification) {
    if (id != rules_.source && !isTarget(id)) return false;
    switch (notification) {
        case ZVEN_CLICK:
            return begin(id);
        case ZVEN_TAB_OUT:
        case ZVEN_TAB_BACK:
            LeaveList(list(id), notification == ZVEN_TAB_OUT);
            return true;
        case ZVEN_ENTER:
            zveSetActionCode(list(id), 1);
            PostMessage(dialog_, WM_COMMAND, IDOK, 0);
            return true;
        default:
            return false;
    }
}

// What stands beside the text is used by a click.
bool DragLists::begin(int from) {
    const long row = clicked(from);
    if (row < 1 || Ask(list(from), ZVEM_CLICKED_COLUMN) > 1) return false;
    from_ = from;
    dragged_ = row;
    zveSendMessage(list(from), ZVEM_SELECT_ROW, 1, row);
    zveSetActionCode(list(from), 1);
    SetCapture(dialog_);
    return true;
}

void DragLists::end(const Target& over) {
    const long row = std::exchange(dragged_, 0);
    ReleaseCapture();
    showMarker({});
    zveSendMessage(list(from_), ZVEM_SELECT_ROW, 0, row);
    drop(row, over);
}

void DragLists::putBack() {
    end({from_, dragged_, 0});
}

void DragLists::drop(long row, const Target& over) {
    Target now = over;
    if (over.list == from_) {
        const bool moves = over.before != row && over.before != row + 1;
        if (moves) move(from_, row, over.before);
        now.before = moves && over.before > row ? over.before - 1 : moves ? over.before : row;
    } else {
        std::string dragged = over.list ? text(from_, row) : std::string();
        if (over.list && rules_.rowFor) dragged = rules_.rowFor(from_, over.list, dragged);
        now.before = dragged.empty() ? 0 : insert(over.list, over.before, dragged);
        from_ == rules_.source ? goTo(from_, row) : remove(from_, row);
    }
    if (now.before) goTo(now.list, now.before);
    if (rules_.dropped) rules_.dropped(now.before ? now.list : 0, now.before);
}

// ---- Where it would land

DragLists::Target DragLists::targetAt(LPARAM position) const {
    POINT cursor{GET_X_LPARAM(position), GET_Y_LPARAM(position)};
    ClientToScreen(dialog_, &cursor);
    for (const int id : rules_.targets) {
        POINT point = cursor;
        ScreenToClient(list(id), &point);
        RECT client;
        GetClientRect(list(id), &client);
        if (point.x < 0 || point.y < 0 || point.x > client.right || point.y > client.bottom) continue;
        const long first = std::atol(zveDescribe(list(id), "zevoform.firstrowonpage").c_str());
        const long last = std::atol(zveDescribe(list(id), "zevoform.lastrowonpage").c_str());
        if (first == 0) return {id, 1, 0};
        const long below =
            (ControlWindow::of(list(id))->layoutAt(point).y * 1000L / PerInch() + kRowHeight / 2) /
            kRowHeight;
        const long boundary = std::min(below, last - first + 1);
        return {id, first + boundary, static_cast<int>(boundary)};
    }
    return {};
}

void DragLists::showMarker(const Target& over) {
    if (over == shown_) return;
    if (shown_.list && shown_.list != over.list) zveModify(list(shown_.list), kNoMarker);
    shown_ = over;
    if (!over.list) return;
    const int y = kRowHeight * over.boundary;
    const int width = zveGetRoomWidth(list(over.list)) * 1000 / PerInch();
    const std::string ends = std::to_string(std::max(y - kMarkAbove, 0));
    zveModify(list(over.list), "r1.visible=1 r2.visible=1 r3.visible=1 r1.y=" + std::to_string(y) +
                                   " r2.y=" + ends + " r3.y=" + ends + " r1.width=" + std::to_string(width) +
                                   " r3.x=" + std::to_string(width - kMarkerEnd));
}

}  // namespace control
