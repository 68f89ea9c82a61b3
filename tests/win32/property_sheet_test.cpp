// A property sheet with two pages: turning, refusing, applying, help.
#include <gtest/gtest.h>

#include <algorithm>
#include <functional>

#include "dialog_fixture.h"

namespace {

constexpr int kField = 120, kChoice = 121;
constexpr UINT kStep = WM_USER + 50;

constexpr DialogControl kSmall[] = {dialog::label("&Format:").at(0, 0), dialog::edit(kField).at(0, 1),
                                    dialog::comboBox(kChoice).at(1, 1)};
constexpr DialogControl kLarge[] = {dialog::label("&Rule:").at(0, 0),
                                    dialog::textBox(kField, 6).size(50, 60).at(0, 1)};
constexpr DialogTemplate kFormat{"Format", kSmall};
constexpr DialogTemplate kValidation{"Column Validation", kLarge};

struct Page {
    std::vector<UINT> heard;
    bool refuses = false;
    HWND window = nullptr;
};

std::intptr_t PageProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    auto* page = reinterpret_cast<Page*>(GetWindowLong(window, GWL_USERDATA));
    if (message == WM_INITDIALOG) {
        page = reinterpret_cast<Page*>(reinterpret_cast<const PROPSHEETPAGE*>(lParam)->lParam);
        SetWindowLong(window, GWL_USERDATA, reinterpret_cast<std::intptr_t>(page));
        page->window = window;
        return TRUE;
    }
    if (message == WM_COMMAND && HIWORD(wParam) == EN_CHANGE)
        SendMessage(GetParent(window), PSM_CHANGED, reinterpret_cast<WPARAM>(window), 0);
    if (message != WM_NOTIFY) return FALSE;
    const UINT code = reinterpret_cast<const NMHDR*>(lParam)->code;
    page->heard.push_back(code);
    SetWindowLong(window, DWL_MSGRESULT, page->refuses && (code == PSN_KILLACTIVE || code == PSN_APPLY));
    return TRUE;
}

class PropertySheets : public testing::Test {
  protected:
    // Runs the sheet; `act` is called inside it.
    std::intptr_t run(std::function<void(HWND sheet)> act) {
        static std::function<void(HWND)> step;
        step = std::move(act);
        static PropertySheets* self;
        self = this;
        SetTimer(nullptr, 0, 1, [](HWND, UINT, std::uintptr_t id, DWORD) {
            KillTimer(nullptr, id);
            step(GetParent(self->first_.window));
        });
        const PROPSHEETPAGE pages[] = {
            {PSP_USETITLE | PSP_HASHELP, &module_, 1, "Display", PageProcedure,
             reinterpret_cast<LPARAM>(&first_)},
            {0, &module_, 2, "", PageProcedure, reinterpret_cast<LPARAM>(&second_)},
        };
        PROPSHEETHEADER header;
        header.pszCaption = "Column";
        header.ppsp = pages;
        return PropertySheet(header);
    }
    static void press(HWND sheet, WPARAM button) { SendMessage(sheet, PSM_PRESSBUTTON, button, 0); }
    static HWND button(HWND sheet, const std::string& text) {
        for (HWND child = GetWindow(sheet, GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT))
            if (GetWindowText(child) == text) return child;
        return nullptr;
    }

    const TemplateModule module_{{{1, &kFormat}, {2, &kValidation}}};
    Page first_;
    Page second_;
};

TEST_F(PropertySheets, ApplyWhatWasChanged) {
    const std::intptr_t result = run([this](HWND sheet) {
        const HWND apply = button(sheet, "&Apply");
        EXPECT_FALSE(IsWindowEnabled(apply));
        SetFocus(GetDlgItem(first_.window, kField));
        TypeText("x");
        EXPECT_TRUE(IsWindowEnabled(apply));
        first_.heard.clear();
        SendMessage(apply, BM_CLICK, 0, 0);
        EXPECT_EQ(first_.heard, (std::vector<UINT>{PSN_KILLACTIVE, PSN_APPLY}));
        EXPECT_FALSE(IsWindowEnabled(apply));
        press(sheet, PSBTN_OK);
    });
    EXPECT_EQ(result, 1);
    EXPECT_EQ(second_.window, nullptr) << "a page that nobody looked at is never begun";
}

TEST_F(PropertySheets, HaveTheirButtonsOnTheScreenWhateverTheirPagesAskFor) {
    run([](HWND sheet) {
        RECT place;
        GetWindowRect(GetDlgItem(sheet, IDCANCEL), &place);
        EXPECT_LT(place.bottom, GetSystemMetrics(SM_CYSCREEN));
        press(sheet, PSBTN_CANCEL);
    });
}

TEST_F(PropertySheets, TurnTheirPagesFromAnyControl) {
    run([this](HWND sheet) {
        SendDlgItemMessage(first_.window, kChoice, CB_ADDSTRING, 0, reinterpret_cast<LPARAM>("one"));
        SetFocus(GetDlgItem(first_.window, kChoice));
        KeyPress(VK_TAB, MK_CONTROL);
        EXPECT_TRUE(IsWindowVisible(second_.window));
        EXPECT_EQ(GetFocus(), GetDlgItem(second_.window, kField));
        SetFocus(GetDlgItem(sheet, IDOK));
        KeyPress(VK_TAB, MK_CONTROL);
        EXPECT_TRUE(IsWindowVisible(first_.window));
        press(sheet, PSBTN_CANCEL);
    });
}

TEST_F(PropertySheets, CancelKeepsWhatWasApplied) {
    const std::intptr_t result = run([](HWND sheet) {
        press(sheet, PSBTN_APPLYNOW);
        press(sheet, PSBTN_CANCEL);
    });
    EXPECT_EQ(result, 1);
}

TEST_F(PropertySheets, StayOnAPageThatRefuses) {
    const std::intptr_t result = run([this](HWND sheet) {
        first_.refuses = true;
        SendMessage(sheet, PSM_SETCURSEL, 1, 0);
        EXPECT_TRUE(IsWindowVisible(first_.window));
        EXPECT_EQ(second_.window, nullptr);
        press(sheet, PSBTN_OK);
        EXPECT_TRUE(IsWindowVisible(sheet));
        EXPECT_EQ(std::ranges::count(first_.heard, PSN_APPLY), 0);
        first_.refuses = false;
        RECT before;
        RECT after;
        GetClientRect(sheet, &before);
        EXPECT_TRUE(SaveWindowPicture(sheet, testing::TempDir() + "property_sheet_small.png"));
        SendMessage(sheet, PSM_SETCURSEL, 1, 0);
        PumpMessages();
        GetClientRect(sheet, &after);
        EXPECT_EQ(before, after) << "the largest page sets the size from the start";
        EXPECT_TRUE(IsWindowVisible(second_.window));
        EXPECT_FALSE(IsWindowVisible(first_.window));
        EXPECT_TRUE(SaveWindowPicture(sheet, testing::TempDir() + "property_sheet.png"));
        press(sheet, PSBTN_CANCEL);
    });
    EXPECT_EQ(result, 0);
    EXPECT_EQ(second_.heard, (std::vector<UINT>{PSN_SETACTIVE, PSN_RESET}));
}

TEST_F(PropertySheets, AskThePageInFrontForHelp) {
    run([this](HWND sheet) {
        press(sheet, PSBTN_HELP);
        EXPECT_EQ(first_.heard.back(), PSN_HELP);
        first_.heard.clear();
        KeyPress(VK_F1);
        EXPECT_EQ(first_.heard, std::vector<UINT>{PSN_HELP});
        SendMessage(sheet, PSM_SETCURSEL, 1, 0);
        EXPECT_FALSE(IsWindowEnabled(button(sheet, "Help"))) << "this page has none";
        KeyPress(VK_ESCAPE);
    });
}

}  // namespace
