#include "control/window/control_window.h"

namespace control {

std::string ControlWindow::statusText() const {
    if (retrieving_) return "Retrieving rows...";
    if (waiting_) return "More rows follow as you scroll";
    const long filtered = report.rows->count(zve::Buffer::Filtered);
    std::string text = isSortInvalid_ ? "Sort or GroupSort is invalid. The rows are not sorted by it." : "";
    if (filtered && !text.empty()) text += ' ';
    if (filtered == 1) return text + "1 row is filtered out";
    return filtered ? text + std::to_string(filtered) + " rows are filtered out" : text;
}

}  // namespace control
