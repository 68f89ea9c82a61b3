#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <string>

#include "tests/content.h"
#include "tests/temporary_folder.h"
#include "win32/testing_choosers.h"
#include "win32/win32.h"

namespace {

TEST(Printing, PutsEachPageIntoTheFile) {
    const std::string base = testing::TempDir() + "win32_printing";
    const HDC dc = CreatePrinterDC(base + ".pdf");
    ASSERT_TRUE(dc);
    EXPECT_LT(StartPage(dc), 0);
    ASSERT_GT(StartDoc(dc, {"Two pages"}), 0);
    const int inch = GetDeviceCaps(dc, LOGPIXELSY);
    EXPECT_GE(inch, 300);
    EXPECT_NEAR(GetDeviceCaps(dc, PHYSICALHEIGHT) / double(inch), GetPaperSize(GetUsualPaper()).cy / 1000.,
                0.1);
    LOGFONT description;
    description.lfFaceName = "Arial";
    description.lfHeight = -inch / 4;
    const HFONT font = CreateFontIndirect(description);
    for (int page = 1; page <= 2; ++page) {
        ASSERT_GT(StartPage(dc), 0);
        EXPECT_LT(StartPage(dc), 0);
        SelectObject(dc, font);
        RECT cell{inch, inch, 5 * inch, 2 * inch};
        DrawText(dc, "Page " + std::to_string(page), &cell, DT_SINGLELINE | DT_VCENTER);
        FillRect(dc, {page * inch, 3 * inch, (page + 1) * inch, 4 * inch}, GetStockObject(StockBrush::Black));
        EXPECT_GT(EndPage(dc), 0);
    }
    EXPECT_GT(EndDoc(dc), 0);
    DeleteObject(font);
    DeleteDC(dc);

    // Texts are texts, and each page shows its own square, 72 pixels wide.
    const std::string command =
        "cd " + testing::TempDir() +
        " && pdftotext win32_printing.pdf && pdftoppm -r 72 win32_printing.pdf win32_printing";
    ASSERT_EQ(std::system(command.c_str()), 0);
    EXPECT_EQ(ContentOf(base + ".txt"), "Page 1\n\n\fPage 2\n\n\f");
    for (int page = 1; page <= 2; ++page) {
        const HBITMAP picture = LoadPictureFile(base + "-" + std::to_string(page) + ".ppm");
        ASSERT_TRUE(picture);
        const HDC pixels = CreateCompatibleDC(nullptr);
        SelectObject(pixels, picture);
        EXPECT_EQ(GetPixel(pixels, page * 72 + 36, 252), 0u);
        EXPECT_EQ(GetPixel(pixels, (3 - page) * 72 + 36, 252), RGB(255, 255, 255));
        DeleteDC(pixels);
        DeleteObject(picture);
    }
}

// Arabic letters have a shape for each place in a word, and blanks look like tabs.
TEST(Printing, LetsTextsBeFoundInTheFile) {
    const std::string base = testing::TempDir() + "win32_found";
    const HDC dc = CreatePrinterDC(base + ".pdf");
    ASSERT_GT(StartDoc(dc, {"Found"}), 0);
    ASSERT_GT(StartPage(dc), 0);
    LOGFONT description;
    description.lfHeight = -GetDeviceCaps(dc, LOGPIXELSY) / 4;
    const HFONT font = CreateFontIndirect(description);
    SelectObject(dc, font);
    TextOut(dc, 500, 500, "one two");
    TextOut(dc, 500, 900, "مدينة");
    EXPECT_GT(EndPage(dc), 0);
    EXPECT_GT(EndDoc(dc), 0);
    DeleteObject(font);
    DeleteDC(dc);
    ASSERT_EQ(std::system(("pdftotext " + base + ".pdf " + base + ".txt").c_str()), 0);
    EXPECT_NE(ContentOf(base + ".txt").find("مدينة"), std::string::npos);
    EXPECT_EQ(ContentOf(base + ".pdf").find("<0009>"), std::string::npos);
}

TEST(Printing, SetsALineCloserThatIsTooWide) {
    const std::string base = testing::TempDir() + "win32_close_line";
    const HDC dc = CreatePrinterDC(base + ".pdf");
    ASSERT_GT(StartDoc(dc, {"Close"}), 0);
    ASSERT_GT(StartPage(dc), 0);
    const int inch = GetDeviceCaps(dc, LOGPIXELSY);
    const HFONT font = CreateFontIndirect({.lfExactHeight = -inch / 4.3, .lfFaceName = "Arial"});
    SelectObject(dc, font);
    const int width = GetTextExtent(dc, "-8,093.85").cx * 19 / 20;
    DrawSpreadLine(dc, "-8,093.85", {inch, inch, inch + width, 2 * inch});
    EXPECT_GT(EndPage(dc), 0);
    EXPECT_GT(EndDoc(dc), 0);
    DeleteDC(dc);
    DeleteObject(font);
    ASSERT_EQ(std::system(("pdftotext -bbox " + base + ".pdf " + base + ".txt").c_str()), 0);
    const std::string words = ContentOf(base + ".txt");
    const auto number = [&](const char* name) {
        const std::size_t at = words.find(name);
        return at == std::string::npos ? 0 : std::stod(words.substr(at + std::strlen(name)));
    };
    EXPECT_NE(words.find(">-8,093.85<"), std::string::npos);
    EXPECT_NEAR(number("xMax=\"") - number("xMin=\""), 72.0 * width / inch, 0.5);
}

TEST(Printing, LeavesTheMarginsOfAFileFree) {
    const std::string base = testing::TempDir() + "win32_margins";
    DEVMODE settings;
    settings.dmDeviceName = base + ".pdf";
    settings.dmPdfMargin = 1000;
    const HDC dc = CreatePrinterDC(settings);
    ASSERT_GT(StartDoc(dc, {"Margins"}), 0);
    StartPage(dc);
    const int inch = GetDeviceCaps(dc, LOGPIXELSY);
    FillRect(dc, {-inch, -inch, 20 * inch, 20 * inch}, GetStockObject(StockBrush::Black));
    EndPage(dc);
    EXPECT_GT(EndDoc(dc), 0);
    DeleteDC(dc);
    ASSERT_EQ(std::system(("pdftoppm -r 72 -singlefile " + base + ".pdf " + base).c_str()), 0);
    const HDC pixels = CreateCompatibleDC(nullptr);
    const HBITMAP picture = LoadPictureFile(base + ".ppm");
    SelectObject(pixels, picture);
    EXPECT_EQ(GetPixel(pixels, 36, 36), RGB(255, 255, 255));
    EXPECT_EQ(GetPixel(pixels, 108, 108), RGB(0, 0, 0));
    DeleteDC(pixels);
    DeleteObject(picture);
}

TEST(Printing, WithoutAPrinterThereIsAPdfFile) {
    if (!GetDefaultPrinter().empty()) GTEST_SKIP() << "this machine has a printer";
    const std::vector<PRINTERCHOICE> papers = GetPrinterPapers("");
    constexpr int kA5 = 11;
    EXPECT_TRUE(std::ranges::any_of(papers, [](const PRINTERCHOICE& paper) { return paper.code == kA5; }));
    DEVMODE settings;
    settings.dmPaperSize = kA5;
    settings.dmOrientation = DMORIENT_LANDSCAPE;
    settings.dmPrintQuality = 300;
    const HDC dc = CreatePrinterDC(settings);
    ASSERT_TRUE(dc);
    EXPECT_NEAR(GetDeviceCaps(dc, PHYSICALWIDTH) / 300.0, 8.27, 0.02);
    EXPECT_NEAR(GetDeviceCaps(dc, PHYSICALHEIGHT) / 300.0, 5.83, 0.02);
    {
        const ChooserAnswers nothing;
        EXPECT_LT(StartDoc(dc, {"Report"}), 0);
    }
    const std::string path = testing::TempDir() + "win32_chosen.pdf";
    const ChooserAnswers chosen({path});
    EXPECT_GT(StartDoc(dc, {"Report"}), 0);
    StartPage(dc);
    EndPage(dc);
    EXPECT_GT(EndDoc(dc), 0);
    EXPECT_TRUE(std::filesystem::exists(path));
    DeleteDC(dc);
}

TEST(Printing, TellsWhenItFails) {
    const HDC nowhere = CreatePrinterDC("/no/such/folder/out.pdf");
    EXPECT_LT(StartDoc(nowhere, {}), 0);
    EXPECT_LT(StartPage(nowhere), 0);
    EXPECT_LT(EndDoc(nowhere), 0);
    DeleteDC(nowhere);
    EXPECT_EQ(CreatePrinterDC("No such printer"), nullptr);

    const std::string path = testing::TempDir() + "win32_aborted.pdf";
    const HDC dc = CreatePrinterDC(path);
    ASSERT_GT(StartDoc(dc, {}), 0);
    StartPage(dc);
    EXPECT_GT(AbortDoc(dc), 0);
    DeleteDC(dc);
    EXPECT_FALSE(std::filesystem::exists(path));
}

TEST(Printing, ReplacesAFileOnlyByAWholeDocument) {
    const TemporaryFolder folder;
    const std::filesystem::path file = folder / "report.pdf", link = folder / "link.pdf";
    std::ofstream(file) << "older";
    std::filesystem::permissions(file, std::filesystem::perms(0600));
    std::filesystem::create_symlink(file.filename(), link);
    for (const bool finishes : {false, true}) {
        const HDC dc = CreatePrinterDC(link.string());
        ASSERT_GT(StartDoc(dc, {}), 0);
        EXPECT_GT(StartPage(dc), 0);
        EXPECT_GT(EndPage(dc), 0);
        EXPECT_EQ(ContentOf(file), "older");
        EXPECT_GT(finishes ? EndDoc(dc) : AbortDoc(dc), 0);
        DeleteDC(dc);
        EXPECT_EQ(ContentOf(file).starts_with("%PDF"), finishes);
    }
    EXPECT_TRUE(std::filesystem::is_symlink(link));
    EXPECT_EQ(std::filesystem::status(file).permissions(), std::filesystem::perms(0600));
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder.path), {}), 2);
}

}  // namespace
