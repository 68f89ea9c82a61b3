/*
 * Prints layouts to a PDF file and reads the words back as text, which shows the pages, their
 * order and their contents. SetUp opens the printer and starts the document, then a test draws its
 * gobs and calls kxDrawPrint. After that printedText ends the document, because the file must be
 * complete before it is converted, so a test can call it only once. The conversion needs the
 * program pdftotext on the search path.
 */
#include <cstdlib>

#include "owner.h"
#include "runtime/runtime.h"
#include "tests/content.h"

namespace {

class PrintTest : public SurfaceTest {
  protected:
    void SetUp() override {
        SurfaceTest::SetUp();
        font = kxDrawFont(surface, -9, 0, 400, false, false, false, 0, 2, 2, "Liberation Sans", true);
        printer = CreatePrinterDC(path);
        ASSERT_TRUE(printer);
        ASSERT_GT(StartDoc(printer, {"Layout"}), 0);
    }
    void TearDown() override {
        DeleteDC(printer);
        SurfaceTest::TearDown();
    }
    void text(const char* words, int x, int y, HSECTION section) {
        kxDrawText(surface, section, nullptr, font, background, words, 0, 0, x, y, x + 100, y + 20, false, 1);
    }
    // The texts of each page, in reading order.
    std::string printedText() {
        EXPECT_GT(EndDoc(printer), 0);
        // The option keeps the words arranged as on the page. The quotes allow for blanks in the
        // path of the temporary directory.
        EXPECT_EQ(std::system(("pdftotext -layout '" + path + "' '" + path + ".txt'").c_str()), 0);
        return ContentOf(path + ".txt");
    }

    // Named after the running test, so that tests running side by side do not write to the same
    // file.
    const std::string path =
        testing::TempDir() + testing::UnitTest::GetInstance()->current_test_info()->name() + ".pdf";
    HATTR font = nullptr;
    HDC printer = nullptr;
};

long Count(const std::string& text, const std::string& part) {
    long found = 0;
    // The search goes on one character after each hit, so overlapping hits count too: "aa" is
    // found twice in "aaa".
    for (std::size_t at = text.find(part); at != std::string::npos; at = text.find(part, at + 1)) {
        ++found;
    }
    return found;
}

TEST_F(PrintTest, WideLayoutGoesDownFirstThenAcross) {
    // Paper of A4 size holds 793 by 1122 of these pixels.
    const HSECTION section = kxDrawSection(surface, nullptr, 1, 1500, "Detail", 0xFFFFFF, nullptr);
    // The texts are created in the reverse of the order expected on paper and on different layers,
    // so the right order can only come from the printing. Those at 1100 lie beyond the paper's
    // width of 793 and those at 1300 beyond its height of 1122, which makes two pages across and
    // two down.
    text("lowerright", 1100, 1300, section);
    text("upperright", 1100, 100, SECTION_FOREGROUND);
    text("lowerleft", 100, 1300, section);
    text("upperleft", 100, 100, SECTION_BACKGROUND);
    int headers = 0;
    const auto header = [&] {
        // The first call prints one word and the later ones another, so the text shows which page
        // came first.
        TextOut(printer, 0, 0, headers++ ? "pagenumber" : "pageheader");
        return 300;
    };
    ASSERT_EQ(kxDrawPrint(surface, printer, nullptr, header), 0);
    EXPECT_EQ(headers, 4);

    const std::string printed = printedText();
    // The converter ends each page with a form feed, so their number is the number of pages.
    EXPECT_EQ(Count(printed, "\f"), 4);
    std::size_t last = 0;
    for (const char* words : {"pageheader", "upperleft", "lowerleft", "upperright", "lowerright"}) {
        EXPECT_EQ(Count(printed, words), 1) << words;
        EXPECT_GE(printed.find(words), last) << words;
        last = printed.find(words);
    }
}

TEST_F(PrintTest, LayoutWithoutBandsReachesItsLastPage) {
    text("first", 10, 10, SECTION_FOREGROUND);
    // With no band to give the layout a height, this text alone has to. At 2000 it lies past the
    // first page's 1122 pixels and before the end of the second at 2244.
    text("last", 10, 2000, SECTION_FOREGROUND);
    ASSERT_EQ(kxDrawPrint(surface, printer, nullptr, nullptr), 0);
    const std::string printed = printedText();
    EXPECT_EQ(Count(printed, "\f"), 2);
    EXPECT_EQ(Count(printed, "last"), 1);
}

TEST_F(PrintTest, ClosingTheAbortDialogStops) {
    text("words", 10, 10, SECTION_FOREGROUND);
    // The dialog borrows the owner's window class but its window word is never set, so
    // ownerProcedure finds no test there and leaves its messages to the default handling.
    const HWND dialog =
        CreateWindowEx(0, "surface_owner", "", WS_POPUP, 0, 0, 10, 10, nullptr, nullptr, nullptr, nullptr);
    const auto closeDialog = [&] {
        DestroyWindow(dialog);
        return 0;
    };
    EXPECT_EQ(kxDrawPrint(surface, printer, dialog, closeDialog), 1);
    // The document is dropped instead of ended, as nothing is read back from it.
    AbortDoc(printer);
}

TEST_F(PrintTest, AnOwnerMayTakeGobsAwayMeanwhile) {
    text("stays", 10, 10, SECTION_FOREGROUND);
    text("goes", 10, 50, SECTION_FOREGROUND);
    answer = [&](WORD) -> LRESULT {
        return kxDrawGobDelete(surface, kxDrawGetGobLast(surface), true) != nullptr;
    };
    // The message is posted and not sent, and nothing is pumped here, so it waits until
    // kxDrawPrint handles messages. Then answer deletes the last gob, which is the text "goes",
    // before it has been printed.
    PostMessage(owner, WM_COMMAND, MAKEWPARAM(kControlId, KXDN_DELETE), 0);
    ASSERT_EQ(kxDrawPrint(surface, printer, nullptr, nullptr), 0);
    const std::string printed = printedText();
    EXPECT_EQ(Count(printed, "stays"), 1);
    EXPECT_EQ(Count(printed, "goes"), 0);
}

TEST_F(PrintTest, EveryKindPrints) {
    const HSECTION section = kxDrawSection(surface, nullptr, 1, 400, "Detail", 0xFFFFFF, nullptr);
    for (int border = 0; border < 12; ++border) {
        // Lays the borders out in rows of four: border 7 has column 3 and row 1, so x is 360 and y
        // is 40.
        const int x = border % 4 * 120;
        const int y = border / 4 * 40;
        kxDrawText(surface, section, nullptr, font, background, ("b" + std::to_string(border)).c_str(), 0,
                   static_cast<DWORD>(MAKELONG(0, border)), x, y + 10, x + 100, y + 30, false, 1);
    }
    kxDrawButton(surface, section, nullptr, font, background, "pressme", 0, 0, 0, 140, 100, 170, {});
    kxDrawGroupBox(surface, section, nullptr, font, background, "boxed", 0, MAKELONG(0, 5), 120, 140, 220,
                   190, false);
    kxDrawCheckbox(surface, section, nullptr, font, background, 2, "checkme", 0, 2, 0, false, 240, 140, 340,
                   170);
    const char* items[] = {"oneitem", "twoitem"};
    kxDrawRadioButton(surface, section, nullptr, font, background, 0, 2, 0, items, 0, 0, false, 0, 200, 100,
                      250);
    kxDrawReport(surface, section, nullptr, font, 120, 200, 220, 250, "nestedname");
    box(240, 200, 340, 250, section);
    ASSERT_EQ(kxDrawPrint(surface, printer, nullptr, nullptr), 0);
    const std::string printed = printedText();
    // Of the numbered texts only b0 and b11 are asked for, because "b1" would also be found inside
    // "b10" and "b11". The band's title has to appear as well.
    for (const char* words :
         {"b0", "b11", "pressme", "boxed", "checkme", "oneitem", "twoitem", "nestedname", "Detail"}) {
        EXPECT_EQ(Count(printed, words), 1) << words;
    }
}

}  // namespace
