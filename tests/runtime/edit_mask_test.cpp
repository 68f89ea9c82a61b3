// The entry field with a mask, typed into as a person does.
#include <gtest/gtest.h>

#include "runtime/runtime.h"
#include "win32/testing.h"
#include "win32/win32.h"

namespace {

int changes = 0;

LRESULT Parent(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_COMMAND && HIWORD(wParam) == EN_CHANGE) ++changes;
    return DefWindowProc(window, message, wParam, lParam);
}

class EditMaskField : public testing::Test {
  protected:
    void SetUp() override {
        WNDCLASS description;
        description.lpszClassName = "MaskParent";
        description.lpfnWndProc = Parent;
        description.hbrBackground = GetSysColorBrush(COLOR_BTNFACE);
        RegisterClass(description);
        parent = CreateWindowEx(0, "MaskParent", "", WS_POPUP | WS_VISIBLE, 0, 0, 300, 200, nullptr, nullptr,
                                nullptr, nullptr);
    }
    void TearDown() override { DestroyWindow(parent); }

    HWND make(KX_EDITMASKCREATE request) {
        const HWND field = CreateWindowEx(0, KXEDIT_CLASS, "", WS_CHILD | WS_VISIBLE | WS_TABSTOP | WS_BORDER,
                                          10, 10 + 40 * made++, 200, 26, parent, nullptr, nullptr, &request);
        SetFocus(field);
        PumpMessages();
        return field;
    }

    HWND parent = nullptr;
    int made = 0;
};

TEST_F(EditMaskField, TakesKeysThroughItsMask) {
    const HWND field = make({"###,###.00", MASK_NUMBER});
    changes = 0;
    TypeText("12x34.5");
    EXPECT_EQ(kxvmEditMaskGetText(field), "1,234.50");
    EXPECT_EQ(kxvmEditMaskGetValue(field), "1234.50");
    EXPECT_GT(changes, 0);
    KeyPress(VK_BACK);
    EXPECT_EQ(kxvmEditMaskGetText(field), "1,234.00");
    KeyPress('A', MK_CONTROL);
    KeyPress('C', MK_CONTROL);
    KeyPress(VK_DELETE);
    EXPECT_EQ(kxvmEditMaskGetText(field), "");
    KeyPress('V', MK_CONTROL);
    EXPECT_EQ(kxvmEditMaskGetText(field), "1,234.00");
}

TEST_F(EditMaskField, AClickIntoAnEmptyOneLeadsToItsFirstPlace) {
    const HWND other = make({"None", MASK_STRING});
    const HWND date = make({"mm/dd/yyyy", MASK_DATE}), number = make({"###,###.00", MASK_NUMBER});
    kxvmEditMaskSetValue(number, "0");
    SetFocus(other);
    MouseClick(date, 190, 10);
    TypeText("12282024");
    EXPECT_EQ(kxvmEditMaskGetValue(date), "2024-12-28");
    MouseClick(number, 190, 10);
    TypeText("12.5");
    EXPECT_EQ(kxvmEditMaskGetText(number), "12.50");
}

TEST_F(EditMaskField, EndLeadsBehindWhatIsTyped) {
    const HWND date = make({"dd/mm/yyyy", MASK_DATE});
    SetFocus(date);
    TypeText("27/02/17");
    KeyPress(VK_END);
    TypeText("81");
    EXPECT_EQ(kxvmEditMaskGetValue(date), "1781-02-27");
}

TEST_F(EditMaskField, EndChangesNothingForWhoeverIsThereAlready) {
    const HWND date = make({"mm/dd/yyyy", MASK_DATE});
    SetFocus(date);
    TypeText("0");
    KeyPress(VK_END);
    TypeText("5.12.2026");
    EXPECT_EQ(kxvmEditMaskGetValue(date), "2026-12-05") << "with points the day is first";
}

TEST_F(EditMaskField, TakesWhatIsPastedAsOneValue) {
    const HWND text = make({"None", MASK_STRING}), date = make({"dd.mm.yyyy", MASK_DATE});
    const auto paste = [&](const char* copied) {
        SetFocus(text);
        kxvmEditMaskSetValue(text, copied);
        KeyPress('A', MK_CONTROL);
        KeyPress('C', MK_CONTROL);
        SetFocus(date);
        KeyPress('V', MK_CONTROL);
        return kxvmEditMaskGetValue(date);
    };
    EXPECT_EQ(paste("2024-12-28"), "2024-12-28");
    EXPECT_EQ(kxvmEditMaskGetText(date), "28.12.2024");
    EXPECT_EQ(paste("later"), "");
    EXPECT_EQ(kxvmEditMaskGetText(date), "later");
}

TEST_F(EditMaskField, TakesComposedLettersThroughItsMask) {
    const HWND field = make({.mask = "!-!", .kind = MASK_STRING});
    ComposeText("\xC3\xA9");
    ComposeText("\xE6\xBC\xA2");
    EXPECT_EQ(kxvmEditMaskGetValue(field), "\xC3\x89\xE6\xBC\xA2");
}

TEST_F(EditMaskField, ARefusedMaskKeepsTheOldOne) {
    const HWND field = make({"mm/dd/yyyy", MASK_DATE});
    EXPECT_FALSE(kxvmEditMaskSet(field, "hh:mm", MASK_DATE));
    TypeText("3/9/2026");
    EXPECT_EQ(kxvmEditMaskGetValue(field), "2026-03-09");
    EXPECT_TRUE(kxvmEditMaskSet(field, "dd.mmm.yy", MASK_DATE));
    EXPECT_EQ(kxvmEditMaskGetText(field), "09.Mar.26");
}

TEST_F(EditMaskField, SpinsWithinItsRange) {
    const HWND field = make({"####0", MASK_NUMBER, {"1\t5000", 10, ""}, KXEM_SPIN});
    kxvmEditMaskSetValue(field, "4985");
    KeyPress(VK_UP);
    EXPECT_EQ(kxvmEditMaskGetText(field), "4995");
    KeyPress(VK_UP);
    EXPECT_EQ(kxvmEditMaskGetText(field), "5000");
    EXPECT_FALSE(kxvmEditMaskSetSpin(field, {"9~1", 1, ""}, 0));
    kxvmEditMaskSpinOff(field);
    KeyPress(VK_DOWN);
    EXPECT_EQ(kxvmEditMaskGetText(field), "5000");
    EXPECT_TRUE(kxvmEditMaskParseValue(field, "1,000"));
    EXPECT_FALSE(kxvmEditMaskParseValue(field, "one"));
    EXPECT_FALSE(kxvmEditMaskCheckRange(field, "5", "1"));
}

TEST_F(EditMaskField, ACodeTableShowsOneAndGivesTheOther) {
    const HWND field =
        make({"x", MASK_STRING, {"", 1, "Open\tO/Shipped\tS/Cancelled\tC/"}, KXEM_SPIN | KXEM_CODETABLE});
    KeyPress(VK_UP);
    EXPECT_EQ(kxvmEditMaskGetText(field), "Open");
    TypeText("c");
    EXPECT_EQ(kxvmEditMaskGetValue(field), "C");
    kxvmEditMaskSetValue(field, "S");
    EXPECT_EQ(kxvmEditMaskGetText(field), "Shipped");
    const HWND longer =
        make({"x", MASK_STRING, {"", 1, "Open again\tA/Open\tO/"}, KXEM_SPIN | KXEM_CODETABLE});
    TypeText("open");
    EXPECT_EQ(kxvmEditMaskGetValue(longer), "O");
    const HWND names =
        make({"x", MASK_STRING, {"", 1, "Perugia\tG/Perú\tP/Peña\tE/"}, KXEM_SPIN | KXEM_CODETABLE});
    TypeText("peru");
    EXPECT_EQ(kxvmEditMaskGetValue(names), "P") << "accents may be left out";
}

TEST_F(EditMaskField, AFullFieldGivesTheFocusOn) {
    const HWND field = make({"##", MASK_STRING, {}, KXEM_AUTOSKIP});
    const HWND next = make({"##", MASK_STRING});
    SetFocus(field);
    TypeText("123");
    EXPECT_EQ(GetFocus(), next);
    EXPECT_EQ(kxvmEditMaskGetText(next).front(), '3');
}

}  // namespace
