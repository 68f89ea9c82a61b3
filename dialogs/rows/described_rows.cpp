#include "dialogs/rows/described_rows.h"

#include "control/control.h"
#include "dialogs/form/form.h"

namespace {

enum Id { kDisplayed = 110, kFiltered, kDeleted, kModified, kHelp };

constexpr DialogControl kControls[] = {
    dialog::label("Deleted Rows:").at(0, 0),   dialog::label("", kDeleted).at(0, 1).size(10),
    dialog::label("Displayed Rows:").at(1, 0), dialog::label("", kDisplayed).at(1, 1),
    dialog::label("Filtered Rows:").at(2, 0),  dialog::label("", kFiltered).at(2, 1),
    dialog::label("Modified Rows:").at(3, 0),  dialog::label("", kModified).at(3, 1),
};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::button(kHelp, "&Help")};
constexpr DialogTemplate kLayout{"Describe Rows", kControls, kButtons};

struct Count {
    Id field;
    ZVE_MESSAGE message;
};
constexpr Count kCounts[] = {{kDeleted, ZVEM_DELETED_COUNT},
                             {kDisplayed, ZVEM_ROW_COUNT},
                             {kFiltered, ZVEM_FILTERED_COUNT},
                             {kModified, ZVEM_MODIFIED_COUNT}};

struct Nothing {};

}  // namespace

void pzvtDescribeRowsDialog(HWND owner, HWND control) {
    const auto open = [control](const forms::Place& place, Nothing&) {
        for (const Count& count : kCounts)
            SetDlgItemText(place.dialog, count.field,
                           std::to_string(zveSendMessage(control, count.message, 0, 0)));
    };
    Nothing nothing;
    forms::EditInDialog<Nothing>(kLayout, {.fields = {}, .help = {kHelp, 164}, .open = open}, owner, nothing);
}
