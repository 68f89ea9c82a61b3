// How people choose rows, and how these show.
#include "control/window/selection.h"

#include <algorithm>

#include "control/window/control_window.h"

namespace control {

void ControlWindow::selectRows(long first, long last, bool select) {
    for (long row = std::max(first, 1L); row <= std::min(last, report.rows->count()); ++row)
        selected_.set(report.rows->id(row), select);
    repaint();
}

// Ctrl adds a row or takes it away, Shift adds all from the current one to it; a plain click leaves none.
void ControlWindow::selectByMouse(long row) {
    if (!report.object->object.first(zve::Section::OBJECT)->flag("selected.mouse")) return;
    editing.rowsMarked(GetKeyState(VK_SHIFT) < 0 || GetKeyState(VK_CONTROL) < 0);
    if (GetKeyState(VK_SHIFT) < 0) {
        const long from = currentRow() ? currentRow() : row;
        selectRows(std::min(from, row), std::max(from, row), true);
    } else if (GetKeyState(VK_CONTROL) < 0) {
        selectRows(row, row, !selected_.contains(report.rows->id(row)));
    } else if (selected_.count()) {
        selected_.clear();
        repaint();
    }
}

// Who deletes selected rows one by one means the next of them.
long ControlWindow::selectedNear(long row) const {
    const long count = report.rows->count();
    for (long away = 0; away < count; ++away)
        for (const long near : {row - 1 - away, row + away})
            if (near >= 1 && near <= count && selected_.contains(report.rows->id(near))) return near;
    return row;
}

void ControlWindow::markSelected(std::vector<Placed>& placed) {
    if (!selected_.count() && !listOf) return;
    looks::KXDRAW_ATTR* clear = report.plan.attributes.background(looks::BackgroundOf(TRANSPARENT, 0));
    for (Placed& one : placed) {
        const bool isRow = one.band == &report.plan.detail && one.row >= 1 && one.row <= report.rows->count();
        if (!isRow) continue;
        const zve::RowId row = report.rows->id(one.row);
        if (!selected_.contains(row) && !(listOf && row == current_)) continue;
        one.look.isSelected = true;
        one.look.textColor = COLORNUMBER_SYSTEM + (one.item ? COLOR_HIGHLIGHTTEXT : COLOR_HIGHLIGHT);
        if (one.look.background) one.look.background = clear;
    }
}

}  // namespace control
