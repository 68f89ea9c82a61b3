#include "dialogs/columns/column_specifications.h"

#include "ascii/ascii.h"
#include "control/control.h"
#include "dialogs/form/expressions.h"
#include "dialogs/form/form.h"
#include "painter/object/messages.h"
#include "resources/texts.h"

namespace {

using enum column_specifications::Id;

constexpr DialogControl kControls[] = {
    dialog::control("kxzv90", kGrid, "zvo(column_fields)", WS_TABSTOP | WS_BORDER | WS_HSCROLL | WS_VSCROLL)
        .at(0, 0)
        .size(100, 16),
};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel(), dialog::button(kHelp, "&Help")};
constexpr DialogTemplate kLayout{"Column Specifications", kControls, kButtons};

// In the order of the grid's columns.
constexpr PZV_COLUMNCELL kCells[] = {PZVCELL_NAME,       PZVCELL_TYPE,    PZVCELL_INITIAL,
                                     PZVCELL_VALIDATION, PZVCELL_MESSAGE, PZVCELL_DBNAME};
constexpr int kInitial = 3;

struct Entered {
    forms::Grid::Value rows;
};
constexpr forms::Field<Entered> kFields[] = {{forms::Grid{kGrid}, &Entered::rows}};

void Open(HWND dialog, bool readOnly) {
    const HWND grid = GetDlgItem(dialog, kGrid);
    zveModify(grid, "zevoform.color=67108864 zevoform.selected.mouse=no");
    // Rows are known by number and name, wherever the others have scrolled.
    zveModify(grid, "zevoform.horizontalscrollsplit=" + zveDescribe(grid, "type.x"));
    if (!readOnly) return;
    // What could be changed is hidden, and the database's names take its place.
    const std::string place = zveDescribe(grid, "initial.x");
    zveModify(grid,
              "initial_t.visible=0 initial.visible=0 validation_t.visible=0 validation.visible=0 "
              "message_t.visible=0 message.visible=0 database_name_t.x=" +
                  place + " database_name.x=" + place);
    ShowWindow(GetDlgItem(dialog, IDCANCEL), SW_HIDE);
}

// Keeps the initial values that were changed. Answers the row, from 1, of one that its column can't have; or
// 0.
long ReadInitialValues(const PZV_PAINTER& painter, const Entered& entered, std::vector<PZV_COLUMNROW>& rows) {
    for (std::size_t row = 0; row < rows.size(); ++row) {
        const std::string& typed = entered.rows[row][kInitial - 1];
        if (typed == rows[row][PZVCELL_INITIAL]) continue;
        const std::optional<std::string> initial = pzvInitialValue(painter, typed, rows[row].number);
        if (!initial) return static_cast<long>(row) + 1;
        rows[row].initial = *initial;
    }
    return 0;
}

// Leads to the first text that isn't valid; blank ones say nothing.
int Refuse(const PZV_PAINTER& painter, HWND dialog, Entered& entered, std::vector<PZV_COLUMNROW> rows) {
    if (const long wrong = ReadInitialValues(painter, entered, rows)) {
        const forms::Grid::Cells& cells = entered.rows[static_cast<std::size_t>(wrong) - 1];
        pzvMessageFromId(painter, dialog, MB_ICONEXCLAMATION, texts::kNoValue,
                         {cells[kInitial - 1], cells.front()});
        zveSetCurrentCell(GetDlgItem(dialog, kGrid), wrong, kInitial);
        return kGrid;
    }
    constexpr struct {
        int column;
        PZV_CHECK check;
    } kChecked[] = {{4, PZV_CHECK::CONDITION}, {5, PZV_CHECK::EXPRESSION}};
    for (long row = 1; forms::Grid::Cells & cells : entered.rows) {
        for (const auto& [column, check] : kChecked) {
            std::string& text = cells[static_cast<std::size_t>(column) - 1];
            if (ascii::trimmed(text).empty()) text.clear();
            if (pzvAcceptsValidation(painter, text, dialog, check)) continue;
            zveSetCurrentCell(GetDlgItem(dialog, kGrid), row, column);
            return kGrid;
        }
        ++row;
    }
    return 0;
}

}  // namespace

std::optional<std::vector<PZV_COLUMNROW>> pzvColumnSpecificationsDialog(const PZV_PAINTER& painter) {
    const bool readOnly = painter.companionMode;
    std::vector<PZV_COLUMNROW> rows = pzvColumnRows(painter.object->table, PZV_TYPETEXT::WHOLE);
    Entered entered;
    for (const PZV_COLUMNROW& row : rows)
        for (forms::Grid::Cells& cells = entered.rows.emplace_back(); const PZV_COLUMNCELL cell : kCells)
            cells.push_back(row[cell]);
    const forms::Form<Entered> form{
        .fields = kFields,
        .help = {kHelp, readOnly ? 102u : 103u},
        .open = [&](const forms::Place& place, Entered&) { Open(place.dialog, readOnly); },
        .refuse = [&](HWND dialog,
                      Entered& now) { return readOnly ? 0 : Refuse(painter, dialog, now, rows); }};
    if (!forms::EditInDialog(kLayout, form, painter.designWindow, entered) || readOnly) return std::nullopt;
    ReadInitialValues(painter, entered, rows);
    for (std::size_t row = 0; row < rows.size(); ++row)
        for (std::size_t cell = 0; cell < std::size(kCells); ++cell)
            rows[row][kCells[cell]] = entered.rows[row][cell];
    return rows;
}
