// Rows as a text, for other programs.
#include "control/data/long_text.h"
#include "control/dialogs/progress.h"
#include "control/layout/filled_rows.h"
#include "control/output/rows_format.h"
#include "control/window/control_window.h"
#include "engine/format/written_value.h"

namespace control {
namespace {

// Spreadsheets read what is pasted as their user would write it: "2.500" is two thousand for many.
std::vector<zve::Value> InUsersWay(std::vector<zve::Value> cells) {
    for (zve::Value& cell : cells)
        if (const zve::Type type = zve::typeOf(cell); zve::isNumeric(type))
            cell = zve::localText(zve::plainText(cell), type);
    return cells;
}

}  // namespace

std::string ControlWindow::rowsAsText(bool onlySelected) {
    if ((onlySelected && !selected_.count()) || isBusy()) return {};
    const auto lasting = work.begin();
    Progress progress(window, "Copy", "Copying the rows...");
    std::optional<FilledRows> rows;
    if (!onlySelected) rows.emplace(report.placement);
    const Columns columns = report.shownColumns();
    const RowCells cells(report, columns);
    const auto format = SeparatedTexts(columns, '\t', false);
    LongText text;
    for (long row = 1; row <= report.rows->count(); ++row) {
        if (!onlySelected || selected_.contains(report.rows->id(row)))
            format->addRow(text.end, onlySelected ? InUsersWay(cells.of(row)) : cells.of(row));
        text.settle();
        if (!progress.goesOn()) return {};
    }
    return text.joined([&] { return progress.goesOn(); });
}

}  // namespace control
