// The columns of a grid, as wide as what they show.
#include <algorithm>

#include "control/layout/grid.h"
#include "control/layout/measuring.h"
#include "control/window/control_window.h"

namespace control {

std::map<int, int> ControlWindow::widthsOfTexts(long rows) {
    std::map<int, int> widths;
    const Measuring dc;
    looks::Canvas canvas = canvasOn(dc, {}, 0);
    std::vector<Placed> placed;
    for (Band& header : report.plan.headers) report.placement.placeBand(dc, header, 1, 0, placed);
    for (long slot = 0; slot < std::min(rows, report.placement.heights().count()); ++slot)
        report.placement.place(dc, slot, 0, placed);
    for (const Placed& one : placed) {
        if (!one.item || !one.look.font || one.look.text.empty()) continue;
        canvas.useFont(*one.look.font);
        const RECT place = canvas.toDevice(one.rect);
        const int button = place.right - looks::BesideButton(canvas, place, one.look.border).right;
        int& width = widths[one.rect.left];
        const int text = GetTextExtent(canvas.dc(), one.look.text).cx + button;
        width = std::max(width, text * kUnzoomed / zoom());
    }
    return widths;
}

namespace {

// The first column is 1.
void FitColumns(ControlWindow& control, int first, int last) {
    constexpr long kMeasured = 1000;  // rows
    constexpr int kRoom = 6;
    const std::map<int, int> widths = control.widthsOfTexts(kMeasured);  // by the left edge
    ZVE_OBJECT& object = *control.report.object;
    std::vector<int> needed;
    for (const GridColumn& column : GridColumns(object)) {
        const auto width = widths.find(PixelsAcross(object, column.left));
        needed.push_back(width == widths.end() ? 0 : width->second);
    }
    for (std::size_t i = 0; i < needed.size(); ++i) {
        const int place = static_cast<int>(i) + 1;
        if (place >= first && place <= last && needed[i])
            ResizeGridColumn(object, GridColumns(object)[i], UnitsAcross(object, needed[i] + kRoom));
    }
    control.planAnew();
}

}  // namespace
}  // namespace control

void zveFitColumns(HWND window, int first, int last) {
    if (const auto control = control::ControlWindow::of(window)) control::FitColumns(*control, first, last);
}
