/*
 * Asks for the groups and the page title of a new object in a sheet of two pages, then appends
 * both answers to the style text. The group clause comes first and the title after it. Each clause
 * has its own function, which takes just the record of its page, so it can be used without this
 * sheet.
 */
#include "dialogs/presentation/group_report.h"

#include <algorithm>

#include "engine/engine.h"

namespace {

using enum group_report::Id;
constexpr DialogControl kControls[] = {
    dialog::label("Page Header:    Use Ctrl+Enter for multiple lines").at(0, 0),
    dialog::textBox(kTitle, 4).at(1, 0),
};
constexpr DialogTemplate kLayout{"Specify Page Header", kControls};
const zvDialogResource kKnown{PZV_TITLEPAGEID, kLayout};

constexpr int kLongest = 254;
constexpr forms::Field<PZV_TITLEPAGE> kFields[] = {{forms::Lines{{kTitle, kLongest}}, &PZV_TITLEPAGE::title}};
const forms::Form<PZV_TITLEPAGE> kForm{.fields = kFields};

}  // namespace

std::intptr_t PZV_PSXgrptDlgProc(HWND page, UINT message, WPARAM wParam, LPARAM lParam) {
    // Set before the form answers the same message, so that it already knows the title for a
    // proposal when it opens the page.
    if (message == WM_INITDIALOG) forms::SheetOf<PZV_TITLEPAGE>(lParam).isProposal = true;
    return forms::AnswerPage(kForm, page, message, wParam, lParam);
}

bool pzvGroupSheet(HWND owner, const std::vector<std::string>& columns, const std::string& title,
                   std::string& styleText) {
    // The pages work on these two records while the sheet runs, and the answers are read from them
    // afterwards, so both must outlive ShowSheet.
    PZV_SHEET<PZV_GROUPPAGE> groups{.record = {.columns = columns}};
    PZV_SHEET<PZV_TITLEPAGE> header{.record = {title}};
    const PROPSHEETPAGE pages[] = {forms::PageOf(PZV_GROUPPAGEID, "Definition", PZV_PSXgrpDlgProc, groups),
                                   forms::PageOf(PZV_TITLEPAGEID, "Title", PZV_PSXgrptDlgProc, header)};
    // The chain stops at a cancelled sheet, which leaves the style text untouched.
    return forms::ShowSheet(owner, "Group Report", pages) &&
           pzvInvokeGroupReportUpdate(groups.record, styleText) &&
           pzvInvokeGroupTitleUpdate(header.record, styleText);
}

bool pzvInvokeGroupReportUpdate(const PZV_GROUPPAGE& page, std::string& styleText) {
    styleText += " group(";
    // Columns are given by position, counted from 1, in the order of the grouping: with the
    // columns dept, city, name and groups by city, then dept, the text is " group( 2 1) ". A name
    // that isn't among the columns is passed over.
    for (const std::string& name : page.by) {
        const auto column = std::ranges::find(page.columns, name);
        if (column != page.columns.end())
            styleText += ' ' + std::to_string(column - page.columns.begin() + 1);
    }
    if (page.newPage) styleText += " newpage";
    if (page.resetsPageCount) styleText += " resetpagecount";
    styleText += ") ";
    return true;
}

bool pzvInvokeGroupTitleUpdate(const PZV_TITLEPAGE& page, std::string& styleText) {
    // The title goes between double quotes, so it has to be escaped first.
    styleText += "title(\"" + zveEscapeText(page.title) + "\") ";
    return true;
}
