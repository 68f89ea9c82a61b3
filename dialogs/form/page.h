// Property pages: the record, fields and rules of a form, inside a sheet. Who builds the sheet makes a
// PZV_SHEET for each page and names the page's procedure and template:
//
//     PZV_SHEET<PZV_GRIDOPTIONS> grid{.record = …, .apply = …};
//     const PROPSHEETPAGE pages[] = {forms::PageOf(3413, "General", PZV_PSXgridDlgProc, grid)};
//
// The page's procedure is one line: return forms::AnswerPage(kForm, page, message, wParam, lParam);
#pragma once

#include <memory>

#include "dialogs/form/form.h"

template <class Record>
struct PZV_SHEET {
    Record record{};  // what the page shows first; after each check that it passed, what it holds
    // Called with changes only. False, after the person was told why, leaves them unapplied.
    std::function<bool(Record& record)> apply{};
    int units = 2;
    bool accepted = false;    // as applied: an unchanged page isn't checked again
    bool readOnly = false;    // nothing is checked or applied
    bool isProposal = false;  // what it shows is applied even if nobody changes it
};

namespace forms {

class PageTalk : public Talk {
  public:
    using Talk::Talk;
    std::intptr_t notify(UINT code);

  protected:
    virtual bool isSettled() const = 0;  // needs no check while it is unchanged
    virtual bool isReadOnly() const = 0;
    virtual bool isProposal() const = 0;
    virtual bool apply() = 0;
    void changed() override;

  private:
    std::intptr_t leave(bool applies);
    void setChanged(bool changed);

    bool isChanged_ = false;
    bool wasShown_ = false;
};

// What answers for the controls of a page, with its sheet's record.
template <class Record, class Base>
class SheetTalk : public Base {
  public:
    template <class... More>
    explicit SheetTalk(PZV_SHEET<Record>& sheet, More&&... more)
        : Base(std::forward<More>(more)...), sheet_(sheet) {}

  protected:
    bool isSettled() const override { return sheet_.accepted; }
    bool isReadOnly() const override { return sheet_.readOnly; }
    bool isProposal() const override { return sheet_.isProposal; }
    bool apply() override {
        sheet_.accepted = !sheet_.apply || sheet_.apply(sheet_.record);
        return sheet_.accepted;
    }
    Record& record() const { return sheet_.record; }

  private:
    PZV_SHEET<Record>& sheet_;
};

// The sheet whose page begins, from the parameter of WM_INITDIALOG.
template <class Record>
PZV_SHEET<Record>& SheetOf(LPARAM lParam) {
    return *reinterpret_cast<PZV_SHEET<Record>*>(reinterpret_cast<const PROPSHEETPAGE*>(lParam)->lParam);
}

void BeginPage(HWND page, std::shared_ptr<PageTalk> talk);
std::intptr_t AnswerPage(HWND page, UINT message, WPARAM wParam, LPARAM lParam);

// The form outlives the page.
template <class Record>
std::intptr_t AnswerPage(const Form<Record>& form, HWND page, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message != WM_INITDIALOG) return AnswerPage(page, message, wParam, lParam);
    auto& sheet = SheetOf<Record>(lParam);
    BeginPage(page, std::make_shared<SheetTalk<Record, TalkOf<Record, PageTalk>>>(sheet, form, sheet.record,
                                                                                  sheet.units));
    return true;
}

template <class Record>
PROPSHEETPAGE PageOf(unsigned templateId, std::string title, DLGPROC procedure, PZV_SHEET<Record>& sheet) {
    return {PSP_USETITLE | PSP_HASHELP, zvResources(), templateId,
            std::move(title),           procedure,     reinterpret_cast<LPARAM>(&sheet)};
}

// The pages agree when the person confirms; false when the sheet was cancelled.
bool ShowSheet(HWND owner, const std::string& caption, std::span<const PROPSHEETPAGE> pages, int first = 0);

}  // namespace forms
