#include "control/window/control_window.h"

namespace control {

std::string ControlWindow::statusText() const {
    if (retrieval.isRunning()) return "Retrieving rows...";
    if (retrieved().missing.waiting) return "More rows follow as you scroll";
    const long filtered = report.rows->count(zve::Buffer::Filtered);
    std::string text;
    const auto add = [&](const std::string& said) {
        if (!text.empty() && !said.empty()) text += ' ';
        text += said;
    };
    add(retrieved().missing.why.empty() ? report.missingReports.why : retrieved().missing.why);
    add(reportsWithin.unanswered());
    add(report.rows->unarranged);
    if (filtered == 1) add("1 row is filtered out");
    if (filtered > 1) add(std::to_string(filtered) + " rows are filtered out");
    return text;
}

}  // namespace control
