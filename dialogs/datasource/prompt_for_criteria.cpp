/*
 * Lets a person mark the columns for which criteria are asked before rows are retrieved.
 * pzvRetrievalCriteriaDialog collects the eligible columns of a live control, has
 * pzvPromptColumnsDialog edit their marks and writes the marks back to the control. The dialog in
 * the middle works on a plain list and can be used without a control.
 */
#include "dialogs/datasource/prompt_for_criteria.h"

#include <algorithm>

#include "ascii/ascii.h"
#include "control/control.h"
#include "dialogs/form/form.h"

namespace {

using enum prompt_for_criteria::Id;
constexpr unsigned kHelpTopic = 128;

constexpr DialogControl kControls[] = {
    dialog::label("&Ask for criteria on these columns before retrieving:").at(0, 0),
    dialog::listBox(kColumns, 12, LBS_MULTIPLESEL).at(1, 0).size(40, 12),
};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel(), dialog::button(kHelp, "&Help")};
constexpr DialogTemplate kLayout{"Prompt For Criteria", kControls, kButtons};

// Selected rows counted from 0, which are also indices into the list of columns.
struct Chosen {
    std::vector<int> rows;
};
constexpr forms::Field<Chosen> kFields[] = {{forms::Selection{kColumns}, &Chosen::rows}};

}  // namespace

// Leaves out columns without a name and those whose name is "compute_" followed by four digits.
// Only the first four characters after the prefix are looked at: "compute_0001" and
// "compute_0001x" are refused, while "compute_12" and "compute_total" pass.
bool pzvIsCriteriaColumn(std::string_view name) {
    constexpr std::string_view kComputed = "compute_";
    constexpr std::size_t kDigits = 4;
    if (!name.starts_with(kComputed)) return !name.empty();
    const std::string_view number = name.substr(kComputed.size(), kDigits);
    return number.size() < kDigits || !std::ranges::all_of(number, ascii::isDigit);
}

bool pzvPromptColumnsDialog(HWND owner, std::vector<PZV_PROMPTCOLUMN>& columns) {
    Chosen chosen;
    for (std::size_t i = 0; i < columns.size(); ++i)
        if (columns[i].isPrompted) chosen.rows.push_back(static_cast<int>(i));
    // Adds the names in the order of columns, since the selection is matched to them by row
    // number.
    const auto open = [&](const forms::Place& place, Chosen&) {
        for (const PZV_PROMPTCOLUMN& column : columns)
            SendDlgItemMessage(place.dialog, kColumns, LB_ADDSTRING, 0,
                               reinterpret_cast<LPARAM>(column.name.c_str()));
    };
    const forms::Form<Chosen> form{.fields = kFields, .help = {kHelp, kHelpTopic}, .open = open};
    if (!forms::EditInDialog(kLayout, form, owner, chosen)) return false;
    // Sets each mark anew, so a column that was deselected loses its mark. After a cancel this is
    // not reached and the list stays as it was.
    for (std::size_t i = 0; i < columns.size(); ++i)
        columns[i].isPrompted = std::ranges::count(chosen.rows, static_cast<int>(i)) > 0;
    return true;
}

bool pzvRetrievalCriteriaDialog(HWND owner, HWND control) {
    const ZVE_OBJECT* object = zveGetControlObject(control);
    // A control without an object has no columns to offer, which gives the same answer as a
    // cancelled dialog.
    if (!object) return false;
    std::vector<PZV_PROMPTCOLUMN> columns;
    for (const ZVE_COLUMN& column : zveGetColumns(object))
        if (pzvIsCriteriaColumn(column.name))
            columns.push_back({column.number, column.name, column.criteriaDialog});
    if (!pzvPromptColumnsDialog(owner, columns)) return false;
    // Written for both answers, because a column that was marked before needs an explicit "no". A
    // marked column "id" gives "id.criteria.dialog=yes".
    for (const PZV_PROMPTCOLUMN& column : columns)
        zveModify(control, column.name + ".criteria.dialog=" + (column.isPrompted ? "yes" : "no"));
    return true;
}
