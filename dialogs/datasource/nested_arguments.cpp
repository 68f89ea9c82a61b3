/*
 * Edits the expressions that a nested report receives for its retrieval arguments, one grid row
 * per argument. Open joins the arguments and their expressions into rows, Use opens the expression
 * dialog on a double click, and Refuse checks the rows and writes them back to page.expressions.
 * Rows, argument entries and expressions are matched by position, so their order must stay the
 * same throughout.
 */
#include "dialogs/datasource/nested_arguments.h"

#include <algorithm>

#include "ascii/ascii.h"
#include "control/control.h"
#include "dialogs/columns/expression.h"
#include "dialogs/datasource/arguments.h"
#include "dialogs/form/expressions.h"
#include "painter/object/expressions.h"
#include "painter/object/messages.h"
#include "resources/texts.h"

namespace {

using enum nested_arguments::Id;
// Counted from 1, as the grid counts columns; in a row's cells the same column has index 2.
constexpr int kExpression = 3;  // the column
constexpr DialogControl kControls[] = {
    dialog::control("kxzv90", kRows, "zvo(nest_args)", WS_TABSTOP | WS_BORDER | WS_VSCROLL)
        .at(0, 0)
        .size(80, 10),
};
constexpr DialogTemplate kLayout{"Retrieval Arguments", kControls};
constexpr forms::Grid kGrid{kRows};
const zvDialogResource kKnown{PZV_NARGPAGEID, kLayout};

// Needs a row that already has its expression cell, which Open appends.
std::string& ExpressionIn(forms::Grid::Cells& row) {
    return row[kExpression - 1];
}

void Open(const forms::Place& place, PZV_NARGPAGE& page) {
    const HWND grid = GetDlgItem(place.dialog, kRows);
    EnableWindow(grid, !page.arguments.entries.empty());
    // Old choices go first, so that the names below are numbered from 1 in an empty list.
    zveClearValues(grid, kExpression);
    for (int number = 0;
         const std::string& name : pzvListNames(*page.painter, {.columns = true, .arguments = true}))
        zveSetValue(grid, kExpression, ++number, name);
    page.rows = pzvArgumentRows(page.arguments);
    // Page.expressions may be empty, meaning none were given. Resizing makes blanks of them, so
    // that each row gets its third cell.
    page.expressions.resize(page.rows.size());
    for (std::size_t i = 0; i < page.rows.size(); ++i) page.rows[i].push_back(page.expressions[i]);
}

// Takes a row counted from 0 and puts the cursor on its expression; index 0 is row 1 of the grid.
// The control number it returns is what Refuse answers for a rejected page.
int BackTo(HWND dialog, std::size_t row) {
    const HWND grid = GetDlgItem(dialog, kRows);
    zveSendMessage(grid, ZVEM_GO_TO_ROW, 0, static_cast<LPARAM>(row) + 1);
    zveSetCurrentCell(grid, static_cast<long>(row) + 1, kExpression);
    return kRows;
}

// A report gets a value for each argument, or none at all.
int Refuse(HWND dialog, PZV_NARGPAGE& entered) {
    const auto isBlank = [](forms::Grid::Cells& row) { return ascii::trimmed(ExpressionIn(row)).empty(); };
    // Emptied before the test for blanks, so that a page with all rows blank leaves no expressions
    // at all rather than a list of empty ones.
    entered.expressions.clear();
    if (std::ranges::all_of(entered.rows, isBlank)) return 0;
    for (std::size_t i = 0; i < entered.rows.size(); ++i) {
        std::string& expression = ExpressionIn(entered.rows[i]);
        // A fresh request for each row, since the type check below reads the result type that
        // belongs to this expression.
        PZV_EXPRREQUEST request = pzvNewExpressionRequest(*entered.painter);
        if (pzvCheckExpression(*entered.painter, request, expression, dialog) != PZV_CHECKED::VALID)
            return BackTo(dialog, i);
        // A valid expression can still have the wrong type for its argument, such as a number for
        // a date.
        if (!pzvFitsArgument(request.resultType, entered.arguments.entries[i].type)) {
            pzvMessageFromId(*entered.painter, dialog, MB_ICONHAND, texts::kArgumentsInvalid);
            return BackTo(dialog, i);
        }
        entered.expressions.push_back(expression);
    }
    return 0;
}

bool Use(HWND dialog, PZV_NARGPAGE& page, int control, unsigned notification) {
    if (control != kRows || notification != ZVEN_DOUBLE_CLICK) return false;
    const HWND grid = GetDlgItem(dialog, kRows);
    const auto row = static_cast<std::size_t>(zveSendMessage(grid, ZVEM_CURRENT_ROW, 0, 0));
    // The grid counts rows from 1, so 0 or a number past the end means that no argument was hit.
    // The cell being edited must also be accepted before its text can be read.
    if (row < 1 || row > page.rows.size() || !kGrid.accept({dialog})) return false;
    // Takes over what was typed in the grid, so that the expression dialog begins with the current
    // text and other rows keep their edits.
    kGrid.read({dialog}, page.rows);
    std::string& expression = ExpressionIn(page.rows[row - 1]);
    const auto edited = pzvExpressionDialog(*page.painter, dialog, {.text = expression});
    if (edited) expression = *edited;
    zveSetActionCode(grid, 1);
    // True only if page.rows got a new expression here; a cancelled dialog leaves the row as it
    // was.
    return edited.has_value();
}

constexpr forms::Field<PZV_NARGPAGE> kFields[] = {{kGrid, &PZV_NARGPAGE::rows}};
const forms::Form<PZV_NARGPAGE> kForm{
    .fields = kFields, .help = {0, 242}, .open = Open, .refuse = Refuse, .used = Use};

}  // namespace

// The argument's code is first turned into an engine type, while the result is one already. A
// DateTime result fits a DateTime, Date or Time argument, and a numeric result of whatever kind
// fits a Number argument. Otherwise both types must be equal, so a Date result does not fit a
// DateTime argument.
bool pzvFitsArgument(int result, int argument) {
    using enum zve::Type;
    const zve::Type taken = zve::argumentReference(static_cast<std::uint8_t>(argument), 0).type;
    const auto given = static_cast<zve::Type>(result);
    if (given == DateTime) return taken == DateTime || taken == Date || taken == Time;
    return given == taken || (zve::isNumeric(given) && taken == Number);
}

std::intptr_t PZV_PSXnargsDlgProc(HWND page, UINT message, WPARAM wParam, LPARAM lParam) {
    return forms::AnswerPage(kForm, page, message, wParam, lParam);
}
