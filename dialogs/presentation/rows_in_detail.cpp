/*
 * Asks in a small dialog for the number of rows per detail band and returns the accepted number.
 */
#include "dialogs/presentation/rows_in_detail.h"

#include <algorithm>

#include "dialogs/form/form.h"

namespace {

using enum rows_in_detail::Id;
constexpr int kFewest = 2;
constexpr int kMost = 32767;

struct Detail {
    int rows = 0;
};

constexpr DialogControl kControls[] = {
    dialog::label("&Number of rows per detail band:").at(0, 0),
    dialog::edit(kRows, ES_NUMBER).at(0, 1).size(6),
};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel(), dialog::button(kHelp, "&Help")};
constexpr DialogTemplate kLayout{"Specify Rows in Detail", kControls, kButtons};

constexpr forms::Field<Detail> kFields[] = {{forms::Count{kRows}, &Detail::rows}};

// Returns 0 to accept, otherwise the control that was refused. Any entry out of range, 1 as well
// as 40000, is replaced in the field by the fewest, 2.
int Refuse(HWND dialog, Detail& entered) {
    if (entered.rows >= kFewest && entered.rows <= kMost) return 0;
    SetDlgItemInt(dialog, kRows, kFewest, false);
    return kRows;
}

}  // namespace

int pzvRowsInDetailDialog(HWND owner, int rows) {
    // Raises 0 or 1 to 2, so that OK without any typing isn't refused for too small a number.
    Detail detail{std::max(rows, kFewest)};
    const forms::Form<Detail> form{.fields = kFields, .help = {kHelp, 118}, .refuse = Refuse};
    return forms::EditInDialog(kLayout, form, owner, detail) ? detail.rows : 0;
}
