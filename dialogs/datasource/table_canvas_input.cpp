// What a person does on the canvas, with the mouse or with keys.
#include <algorithm>
#include <numeric>
#include <utility>

#include "dialogs/datasource/table_canvas.h"
#include "win32/accessible.h"
#include "win32/owned.h"

namespace {

enum Command : unsigned {
    kCheck = 1,
    kCheckAll,
    kJoin,
    kRemoveTable,
    kFirstLine = 100
};  // two for each line

}  // namespace

// ---- With the mouse ----

void PZV_TABLECANVAS::press(POINT point) {
    SetFocus(window_);
    if (!hint_.empty() && !boxes_.empty()) return;
    pressed_ = columnAt(point);
    current_ = pressed_;
    chosenLine_ = pressed_.table < 0 ? lineAt(point) : -1;
    pointer_ = point;
    if (pressed_.table >= 0) {
        const RECT box = rectOf(pressed_.table);
        grip_ = {point.x - box.left, point.y - box.top};
        SetCapture(window_);
        drag_ = pressed_.column < 0 ? Drag::Box : Drag::Column;
    }
    tellReader();
    InvalidateRect(window_, nullptr, true);
}

void PZV_TABLECANVAS::move(POINT point) {
    if (drag_ == Drag::None) return;
    pointer_ = point;
    isArranged_ |= drag_ == Drag::Box;
    if (drag_ == Drag::Box)
        stands_.at(boxes_[static_cast<std::size_t>(pressed_.table)].name).at = {
            std::max(point.x - grip_.x, 0), std::max(point.y - grip_.y, 0)};
    InvalidateRect(window_, nullptr, true);
}

// What the owner is told of may change everything here.
void PZV_TABLECANVAS::release(POINT point) {
    const Drag ended = std::exchange(drag_, Drag::None);
    if (ended == Drag::None) return;
    ReleaseCapture();
    const PZV_COLUMNPLACE from = pressed_, to = columnAt(point);
    setScrollBars();
    InvalidateRect(window_, nullptr, true);
    if (ended == Drag::Box) {
        if (from == to && PtInRect(closeOf(from.table), point)) events.removeTable(from.table);
    } else if (from == to) {
        joined_.table >= 0 ? finishJoin() : events.check(to);
    } else if (to.table >= 0 && to.table != from.table && to.column >= 0) {
        events.join(from, to);
    }
}

// ---- With keys ----

bool PZV_TABLECANVAS::wantsKey(int key) const {
    const bool isJoining = joined_.table >= 0;
    return (key == VK_RETURN && (isJoining || chosenLine_ >= 0)) || (key == VK_ESCAPE && isJoining);
}

bool PZV_TABLECANVAS::handleKey(int key) {
    if (boxes_.empty() || !hint_.empty()) return false;
    const int last =
        static_cast<int>(boxes_[static_cast<std::size_t>(std::max(current_.table, 0))].columns.size()) - 1;
    switch (key) {
        case VK_UP:
        case VK_DOWN:
            goTo({current_.table, std::clamp(current_.column + (key == VK_UP ? -1 : 1), -1, last)});
            return true;
        case VK_HOME:
            goTo({current_.table, -1});
            return true;
        case VK_END:
            goTo({current_.table, last});
            return true;
        case VK_LEFT:
        case VK_RIGHT:
            goToTable(key == VK_LEFT ? -1 : 1);
            return true;
        case VK_SPACE:
            if (joined_.table >= 0)
                finishJoin();
            else if (current_.table >= 0)
                events.check(current_);
            return true;
        case VK_RETURN:
            if (chosenLine_ >= 0)
                events.openLine(chosenLine_);
            else if (joined_.table >= 0)
                finishJoin();
            return true;
        case VK_ESCAPE:
            joined_ = {};
            InvalidateRect(window_, nullptr, true);
            return true;
        case VK_DELETE:
            removeChosen();
            return true;
        default:
            return false;
    }
}

void PZV_TABLECANVAS::goTo(PZV_COLUMNPLACE place) {
    current_ = {std::max(place.table, 0), place.column};
    chosenLine_ = -1;
    const PZV_TABLEBOX& box = boxes_[static_cast<std::size_t>(current_.table)];
    if (current_.column >= 0) {
        int& first = stands_.at(box.name).first;
        first = std::clamp(first, current_.column - shownColumns(box) + 1, current_.column);
    }
    reveal(rectOf(current_.table));
    tellReader();
    InvalidateRect(window_, nullptr, true);
}

std::vector<int> PZV_TABLECANVAS::tablesAsTheyCame() const {
    std::vector<int> tables(boxes_.size());
    std::iota(tables.begin(), tables.end(), 0);
    std::ranges::sort(tables, {}, [this](int table) {
        return stands_.at(boxes_[static_cast<std::size_t>(table)].name).number;
    });
    return tables;
}

void PZV_TABLECANVAS::goToTable(int step) {
    const std::vector<int> tables = tablesAsTheyCame();
    const auto next = std::ranges::find(tables, std::max(current_.table, 0)) - tables.begin() + step;
    const int table =
        tables[static_cast<std::size_t>(std::clamp(next, std::ptrdiff_t{0}, std::ssize(tables) - 1))];
    const int last = static_cast<int>(boxes_[static_cast<std::size_t>(table)].columns.size()) - 1;
    goTo({table, std::min(current_.column, last)});
}

void PZV_TABLECANVAS::finishJoin() {
    const PZV_COLUMNPLACE from = std::exchange(joined_, {});
    InvalidateRect(window_, nullptr, true);
    if (current_.table >= 0 && current_.table != from.table && current_.column >= 0)
        events.join(from, current_);
}

void PZV_TABLECANVAS::removeChosen() {
    const int line = std::exchange(chosenLine_, -1);
    if (line >= 0)
        events.removeLine(line);
    else if (current_.table >= 0 && current_.column < 0)
        events.removeTable(current_.table);
}

// ---- The menu ----

void PZV_TABLECANVAS::openMenu(POINT screen) {
    if (boxes_.empty() || !hint_.empty()) return;
    const bool isByKey = screen.x == -1 && screen.y == -1;
    if (isByKey) {
        if (current_.table < 0) return;
        screen = placeOf(current_);
        ClientToScreen(window_, &screen);
    } else {
        POINT point = screen;
        ScreenToClient(window_, &point);
        point = {point.x + scrolled_.x, point.y + scrolled_.y};
        current_ = columnAt(point);
        chosenLine_ = current_.table < 0 ? lineAt(point) : -1;
        InvalidateRect(window_, nullptr, true);
    }
    const win32::Owned menu(CreatePopupMenu());
    if (current_.table >= 0) {
        const PZV_TABLEBOX& box = boxes_[static_cast<std::size_t>(current_.table)];
        if (current_.column >= 0) {
            const bool isShown = box.columns[static_cast<std::size_t>(current_.column)].isChecked;
            AppendMenu(menu, isShown ? MF_CHECKED : 0, kCheck, "&Show");
            AppendMenu(menu, boxes_.size() > 1 ? 0 : MF_GRAYED, kJoin, "&Join...");
        }
        AppendMenu(menu, 0, kCheckAll, "Show &All Columns");
    }
    const auto isMeant = [&](PZV_COLUMNPLACE end) {
        return end == current_ || (end.table == current_.table && current_.column < 0);
    };
    for (int number = 0; const PZV_TABLELINE& line : lines_) {
        if (number == chosenLine_ || (current_.table >= 0 && (isMeant(line.from) || isMeant(line.to)))) {
            const std::string ends = describe(line.from) + ' ' + line.comparison + ' ' + describe(line.to);
            AppendMenu(menu, MF_SEPARATOR, 0, "");
            AppendMenu(menu, 0, kFirstLine + 2 * static_cast<unsigned>(number), ends + "...");
            AppendMenu(menu, 0, kFirstLine + 2 * static_cast<unsigned>(number) + 1, "Remove " + ends);
        }
        ++number;
    }
    if (current_.table >= 0) {
        AppendMenu(menu, MF_SEPARATOR, 0, "");
        AppendMenu(menu, 0, kRemoveTable, "&Remove Table");
    }
    const int command =
        GetMenuItemCount(menu) > 0 ? TrackPopupMenu(menu, TPM_RETURNCMD, screen.x, screen.y, window_) : 0;
    run(static_cast<unsigned>(command));
}

void PZV_TABLECANVAS::run(unsigned command) {
    const PZV_COLUMNPLACE place = current_;
    if (command == kCheck) events.check(place);
    if (command == kCheckAll) events.check({place.table, -1});
    if (command == kRemoveTable) events.removeTable(place.table);
    if (command == kJoin) {
        joined_ = place;
        InvalidateRect(window_, nullptr, true);
    }
    if (command < kFirstLine) return;
    const auto line = static_cast<int>((command - kFirstLine) / 2);
    (command - kFirstLine) % 2 ? events.removeLine(line) : events.openLine(line);
}

// ---- Screen readers ----

std::string PZV_TABLECANVAS::describe(PZV_COLUMNPLACE place) const {
    const PZV_TABLEBOX& box = boxes_[static_cast<std::size_t>(place.table)];
    if (place.column < 0) return box.name;
    return box.name + '.' + box.columns[static_cast<std::size_t>(place.column)].name;
}

void PZV_TABLECANVAS::tellReader() const {
    if (current_.table < 0) return SetAccessibleText(window_, "Tables", hint_);
    std::string state = "table";
    if (current_.column >= 0) {
        const auto& column = boxes_[static_cast<std::size_t>(current_.table)]
                                 .columns[static_cast<std::size_t>(current_.column)];
        state = column.isChecked ? "shown" : "not shown";
        if (column.isKey) state += ", key";
    }
    for (const PZV_TABLELINE& line : lines_) {
        if (line.from == current_) state += ", joined with " + describe(line.to);
        if (line.to == current_) state += ", joined with " + describe(line.from);
    }
    SetAccessibleText(window_, describe(current_), state);
}
