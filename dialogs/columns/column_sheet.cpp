#include "dialogs/columns/column_sheet.h"

#include "dialogs/columns/display_format.h"
#include "dialogs/columns/edit_style.h"
#include "resources/texts.h"

bool pzvColumnSheet(HWND owner, PZV_COLUMNDRAFT& draft, PZV_COLUMNPAGE first) {
    PZV_COLUMNDRAFT entered = draft;
    PZV_SHEET<PZV_EDITSTYLEPAGE> style{.record = pzvEditStylePage(entered)};
    PZV_SHEET<PZV_FORMATPAGE> format{.record = {.draft = &entered}};
    const PROPSHEETPAGE pages[] = {
        forms::PageOf(PZV_EDITSTYLEPAGEID, "Edit Style", PZV_PropColEditStyleProc, style),
        forms::PageOf(PZV_FORMATPAGEID, LoadString(zvResources(), texts::kFormatPage), PZV_PSXfmtdDlgProc,
                      format),
    };
    if (!forms::ShowSheet(owner, "Column Properties", pages, static_cast<int>(first))) return false;
    draft.style = std::move(entered.style);
    draft.format = std::move(entered.format);
    return true;
}
