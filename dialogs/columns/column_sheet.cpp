#include "dialogs/columns/column_sheet.h"

#include "dialogs/columns/display_format.h"
#include "dialogs/columns/edit_style.h"
#include "dialogs/columns/validation.h"
#include "resources/texts.h"

bool pzvColumnSheet(HWND owner, PZV_COLUMNDRAFT& draft, PZV_COLUMNPAGE first) {
    PZV_COLUMNDRAFT entered = draft;
    const auto title = [](unsigned text) { return LoadString(zvResources(), text); };
    PZV_SHEET<PZV_EDITSTYLEPAGE> style{.record = pzvEditStylePage(entered)};
    PZV_SHEET<PZV_FORMATPAGE> format{.record = {.draft = &entered}};
    PZV_SHEET<PZV_VALIDATIONPAGE> validation{.record = {.draft = &entered}};
    std::vector<PROPSHEETPAGE> pages;
    if (draft.style.style)
        pages.push_back(forms::PageOf(PZV_EDITSTYLEPAGEID, title(texts::kEditStylePage),
                                      PZV_PropColEditStyleProc, style));
    const auto firstPage = first == PZV_COLUMNPAGE::FORMAT ? std::ssize(pages) : 0;
    pages.push_back(forms::PageOf(PZV_FORMATPAGEID, title(texts::kFormatPage), PZV_PSXfmtdDlgProc, format));
    if (draft.validation)
        pages.push_back(forms::PageOf(PZV_VALIDATIONPAGEID, title(texts::kValidationPage), PZV_PSXvalDlgProc,
                                      validation));
    if (!forms::ShowSheet(owner, title(texts::kColumnSheet), pages, static_cast<int>(firstPage)))
        return false;
    draft.style = std::move(entered.style);
    draft.format = std::move(entered.format);
    draft.validation = std::move(entered.validation);
    return true;
}
