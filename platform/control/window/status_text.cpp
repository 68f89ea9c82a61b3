#include "control/window/control_window.h"

#include "control/richtext/rich_text.h"

namespace control {
namespace {

std::string Named(const std::vector<long>& rows) {
    constexpr std::size_t kMostNamed = 5;
    if (rows.size() == 1)
        return rows[0] ? "Row " + std::to_string(rows[0]) + " keeps its" : "The text keeps its";
    const std::size_t named = std::min(rows.size(), kMostNamed);
    std::string text = "Rows ";
    for (std::size_t i = 0; i < named; ++i) {
        if (i) text += i + 1 == rows.size() ? " and " : ", ";
        text += std::to_string(rows[i]);
    }
    if (rows.size() > named) text += " and " + std::to_string(rows.size() - named) + " more";
    return text + " keep their";
}

}  // namespace

std::string ControlWindow::textsBehind() const {
    const std::vector<long> rows = report.richText ? report.richText->rowsBehind() : std::vector<long>();
    return rows.empty() ? std::string() : Named(rows) + " own wording where the design was changed";
}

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
    add(reportsWithin.remark());
    add(report.rows->unarranged);
    add(textsBehind());
    const long withoutColumn = crosstab_ ? crosstab_->rowsWithoutColumn() : 0;
    if (withoutColumn == 1) add("1 row belongs to no column, and is in no total");
    if (withoutColumn > 1)
        add(std::to_string(withoutColumn) + " rows belong to no column, and are in no total");
    if (filtered == 1) add("1 row is filtered out");
    if (filtered > 1) add(std::to_string(filtered) + " rows are filtered out");
    return text;
}

}  // namespace control
