#include <sys/resource.h>

#include <csignal>
#include <filesystem>
#include <fstream>

#include "control/layout/measuring.h"
#include "control/output/print.h"
#include "running.h"
#include "tests/samples.h"
#include "win32/testing_choosers.h"

namespace {

long PagesIn(const std::string& file) {
    std::ifstream stream(file, std::ios::binary);
    const std::string bytes((std::istreambuf_iterator<char>(stream)), {});
    long count = 0;
    for (std::size_t at = 0; (at = bytes.find("/Type /Page\n", at)) != std::string::npos; ++at) ++count;
    return count;
}

class Printing : public testing::Test {
  protected:
    Printing() { std::filesystem::remove(file); }
    ~Printing() override { std::filesystem::remove(file); }

    long print(const Running& running, const std::string& more = {}) const {
        EXPECT_EQ(zveModify(running.control, "zevoform.print.filename='" + file + "' " + more), "");
        return running.send(ZVEM_PRINT);
    }
    // Tests run side by side.
    const std::string file =
        testing::TempDir() + testing::UnitTest::GetInstance()->current_test_info()->name() + ".pdf";
};

std::string Evaluated(const Running& running, const std::string& expression, long row) {
    return zveDescribe(running.control, "evaluate('" + expression + "'," + std::to_string(row) + ")");
}

// Numbers as damage leaves them make neither millions of pages nor work that can't be stopped.
TEST_F(Printing, DamagedMeasuresMakeFewPages) {
    const char* const damages[] = {
        "detail(height=2000000000)", "detail(height=20) header(height=2000000000)",
        "detail(height=20) text(band=detail text=\"a\" x=\"2000000000\" y=\"2000000000\" "
        "width=\"2000000000\" height=\"2000000000\" name=t)"};
    for (const std::string damage : damages) {
        const Running running(
            "release 9;\r\nzevoform(units=1 print.margin.left=2000000000 print.margin.top=2000000000 "
            "print.preview=yes)\r\n" +
            damage + "\r\ntable(column=(type=long name=n))\r\ndata(1,2,3,)\r\n");
        PumpMessages();
        while (Evaluated(running, "pagecount()", 1) == "0") PumpMessages();
        EXPECT_LT(std::stol(Evaluated(running, "pagecount()", 3)), 10'000) << damage;
        EXPECT_LT(std::stol(Evaluated(running, "pagecountacross()", 3)), 10'000) << damage;
    }
}

TEST_F(Printing, PaperAndPreviewHaveTheSamePages) {
    const Running running("salaries_by_department");
    const long rows = running.retrieve({3000.0});
    EXPECT_EQ(zveModify(running.control, "zevoform.print.preview=yes"), "");
    PumpMessages();
    const std::string pages = Evaluated(running, "pagecount()", 1);
    EXPECT_GT(std::stol(pages), 1);
    EXPECT_EQ(Evaluated(running, "page()", rows), pages);
    EXPECT_EQ(Evaluated(running, "sum(salary for page)", 1),
              Evaluated(running, "sum(if(page() = 1, salary, 0) for all)", 1));
    EXPECT_EQ(print(running), 0);
    EXPECT_EQ(std::to_string(PagesIn(file)), pages);
    EXPECT_EQ(print(running, "zevoform.print.page.range='1' zevoform.print.copies=3"), 0);
    EXPECT_EQ(PagesIn(file), 3);
    std::filesystem::remove(file);
    EXPECT_LT(print(running, "zevoform.print.page.range='99'"), 0);
    EXPECT_NE(zveLastMessage(running.control).find("none of the pages"), std::string::npos);
    EXPECT_FALSE(std::filesystem::exists(file));
}

TEST_F(Printing, UsesThePaperThatAPersonChooses) {
    const Running running("phone_list");
    ASSERT_GT(running.retrieve(), 0);
    EXPECT_EQ(zveModify(running.control, "zevoform.print.paper.size=9 zevoform.print.orientation=2"), "");
    const auto isModified = [&] { return zveDescribe(running.control, "zevoform.syntax.modified"); };
    const std::string before = isModified();
    DEVMODE printer = zvePrinterOf(running.control);
    EXPECT_EQ(std::pair(printer.dmPaperSize, printer.dmOrientation), std::pair(9, DMORIENT_PORTRAIT));
    printer.dmPaperSize = 11;
    printer.dmOrientation = DMORIENT_LANDSCAPE;
    printer.dmDuplex = DMDUP_VERTICAL;
    zveUsePrinter(running.control, printer);
    EXPECT_EQ(zvePrinterOf(running.control).dmDuplex, DMDUP_VERTICAL);
    EXPECT_EQ(isModified(), before);
    EXPECT_EQ(print(running), 0);
    std::ifstream stream(file, std::ios::binary);
    const std::string bytes((std::istreambuf_iterator<char>(stream)), {});
    EXPECT_NE(bytes.find("/MediaBox [0 0 595"), std::string::npos)
        << bytes.substr(bytes.find("/MediaBox"), 60);
}

TEST(Pages, AreScrolledAcrossWhereTheRowsNeedNoBar) {
    const Running running("phone_list", {700, 700});
    const auto hasBar = [&] {
        int first = 0, last = 0;
        GetScrollRange(running.control, SB_HORZ, &first, &last);
        return last > 0;
    };
    zveModify(running.control, "zevoform.zoom=50");
    PumpMessages();
    EXPECT_FALSE(hasBar());
    zveModify(running.control, "zevoform.print.preview=yes");
    PumpMessages();
    EXPECT_TRUE(hasBar());
}

constexpr const char* kLongReport =
    "release 9; zevoform(units=1) detail(height=18) footer(height=20)"
    " table(column=(type=long name=id)"
    " retrieve=\"SELECT a.emp_id FROM employee a, employee b, employee c LIMIT 60000\") column(band=detail "
    "id=1 name=id x=\"1\" y=\"1\" width=\"90\" height=\"16\")";

TEST(Pages, TheFirstOnesAreReadyBeforeTheOthers) {
    control::Report report(control::Report::Object(zveCompile(kLongReport)));
    for (int row = 0; row < 2000; ++row) report.rows->insert(report.rows->count() + 1);
    const HDC dc = GetDC(nullptr);
    const control::Paper paper = control::PaperOf(*report.object);
    control::Pages& pages = report.pages;
    EXPECT_FALSE(pages.make(dc, paper, [] { return false; }));
    ASSERT_TRUE(pages.reaches(0) && !pages.made());
    const zve::RowRange first = pages.rowsOn(0);
    EXPECT_TRUE(pages.reachesRow(first.last));
    EXPECT_FALSE(pages.reachesRow(2000));
    // Whoever is asked may want them, too.
    EXPECT_TRUE(pages.make(dc, paper, [&] { return pages.make(dc, paper, [] { return true; }); }));
    EXPECT_EQ(pages.rowsOn(0).last, first.last);
    EXPECT_EQ(pages.count(), (2000 + first.last - 1) / first.last);
    EXPECT_EQ(pages.position(pages.count() - 1, 1).page, pages.count());
    ReleaseDC(nullptr, dc);
}

TEST(Pages, TheEndIsShownAsSoonAsItIsThere) {
    const Running running(kLongReport);
    const long rows = running.retrieve();
    ASSERT_EQ(rows, 60000) << zveLastMessage(running.control);
    EXPECT_EQ(zveModify(running.control, "zevoform.print.preview=yes"), "");
    SendMessage(running.control, WM_VSCROLL, SB_BOTTOM, 0);
    const auto last = [&] { return zveDescribe(running.control, "zevoform.lastrowonpage"); };
    for (int i = 0; i < 10000 && last() != std::to_string(rows); ++i) PumpMessages();
    EXPECT_EQ(last(), std::to_string(rows));
    EXPECT_EQ(Evaluated(running, "page()", rows), Evaluated(running, "pagecount()", 1));
}

TEST(Pages, TheLastOneIsReachedWhereTheLastRowGoesOnOverMany) {
    const Running running(
        "release 9; zevoform(units=1) detail(height=5000) table(column=(type=long name=n)) data(1,2,)");
    zveModify(running.control, "zevoform.print.preview=yes");
    const auto placeAfter = [&](UINT message, WPARAM request, LPARAM row) {
        SendMessage(running.control, message, request, row);
        PumpMessages();
        return GetScrollPos(running.control, SB_VERT);
    };
    EXPECT_EQ(zvePageShown(running.control), 1);
    const int end = placeAfter(WM_VSCROLL, SB_BOTTOM, 0);
    EXPECT_EQ(std::to_string(zvePageShown(running.control)), Evaluated(running, "pagecount()", 1));
    EXPECT_LT(placeAfter(ZVEM_GO_TO_ROW, 0, 2), end);
    EXPECT_EQ(placeAfter(ZVEM_GO_TO_ROW, 0, 99999999), end);
    zveModify(running.control, "zevoform.print.preview=no");
    EXPECT_EQ(zvePageShown(running.control), 0);
}

// They are counted while nothing else happens.
TEST_F(Printing, TheWindowKnowsThePagesToo) {
    const Running running("salaries_by_department");
    ASSERT_GT(running.retrieve({3000.0}), 0);
    for (int i = 0; i < 1000 && Evaluated(running, "pagecount()", 1) == "1"; ++i) PumpMessages();
    const std::string counted = Evaluated(running, "pagecount()", 1);
    EXPECT_NE(counted, "1");
    EXPECT_EQ(zveModify(running.control, "zevoform.print.preview=yes"), "");
    PumpMessages();
    EXPECT_EQ(Evaluated(running, "pagecount()", 1), counted);
}

// Titles stay as wide as the fields below them once were.
TEST(Pages, AnEmptyEndOfATextNeedsNoSheet) {
    const auto across = [](const std::string& text) {
        const std::string source =
            "release 9; zevoform(units=1) header(height=20) detail(height=20) table(column=(type=long "
            "name=n))"
            " text(band=header x=\"5\" y=\"1\" height=\"16\" width=\"1400\" name=t ";
        control::Report report(control::Report::Object(zveCompile(source + text + ")")));
        const control::Measuring dc;
        report.pages.make(dc, control::PaperOf(*report.object), [] { return true; });
        return report.pages.countAcross();
    };
    EXPECT_EQ(across("text=\"Invoice\""), 1);
    EXPECT_EQ(across("text=\"Invoice\" alignment=\"1\""), 2);
    EXPECT_EQ(across("text=\"Invoice\" border=\"2\""), 2);
    EXPECT_EQ(across("text=\"" + std::string(200, 'W') + "\""), 2);
}

TEST(Pages, WhatGoesOnTheNextSheetLeavesNoHairOnThisOne) {
    control::Report report(control::Report::Object(
        zveCompile("release 9; zevoform(units=1 print.paper.size=9) header(height=50) detail(height=20) "
                   "table(column=(type=long name=n)) "
                   "text(band=header x=\"5\" y=\"1\" height=\"16\" width=\"600\" name=a text=\"a\") "
                   "text(band=header x=\"610\" y=\"1\" height=\"16\" width=\"300\" name=b text=\"b\" "
                   "border=\"2\")")));
    const control::Measuring dc;
    report.pages.make(dc, control::PaperOf(*report.object), [] { return true; });
    ASSERT_EQ(report.pages.countAcross(), 2);
    for (const int sheet : {1, 2}) {
        control::PageContents contents;
        report.pages.place(dc, 0, sheet, contents);
        std::string names;
        for (const control::Placed& one : contents.around)
            if (one.item) names += one.item->name;
        EXPECT_EQ(names, sheet == 1 ? "a" : "b");
    }
}

TEST(Pages, HaveOnlyTheNewspaperColumnsThatTheyHaveRoomFor) {
    for (const auto& [asked, given] : {std::pair(2, 2), {3, 2}, {9, 2}}) {
        control::Report report(control::Report::Object(zveCompile(
            "release 9; zevoform(units=1 print.paper.size=9 print.columns.width=300 print.columns=" +
            std::to_string(asked) +
            ") detail(height=600) table(column=(type=long name=n)) column(band=detail id=1 name=n "
            "x=\"0\" y=\"1\" width=\"290\" height=\"16\")")));
        for (int row = 0; row < 12; ++row) report.rows->insert(report.rows->count() + 1);
        const control::Measuring dc;
        report.pages.make(dc, control::PaperOf(*report.object), [] { return true; });
        EXPECT_EQ(report.pages.count(), 12 / given) << asked;
    }
}

TEST_F(Printing, LabelsFillTheirSheets) {
    const Running running("customer_labels");
    const long labels = running.retrieve();
    EXPECT_EQ(print(running), 0);
    EXPECT_EQ(PagesIn(file), (labels + 20) / 21);
}

TEST_F(Printing, HtmlHoldsEachRowAndEscapesTexts) {
    const Running running("employee_list");
    const long count = running.retrieve();
    zveSetItemString(running.control, 1, 2, "<b> & \"Söhne\"");
    EXPECT_EQ(zveSendMessage(running.control, ZVEM_SAVE_ROWS, 16, reinterpret_cast<LPARAM>(file.c_str())), 0);
    std::ifstream stream(file);
    const std::string html((std::istreambuf_iterator<char>(stream)), {});
    EXPECT_NE(html.find("&lt;b&gt; &amp; &quot;Söhne&quot;"), std::string::npos);
    for (long row = 2; row <= count; ++row)
        EXPECT_NE(html.find(">" + running.text(row, 2) + "<"), std::string::npos) << row;
}

TEST_F(Printing, ADocumentThatTheDiskCannotTakeLeavesTheOldOne) {
    std::ofstream(file) << "older";
    const std::string library = SampleLibrary();
    control::Report report(control::Report::Object(zveCreateFromLibrary({&library, 1}, "price_list")));
    control::PrintOrder order;
    order.file = file;
    rlimit before{};
    getrlimit(RLIMIT_FSIZE, &before);
    const auto handler = std::signal(SIGXFSZ, SIG_IGN);
    const rlimit small{4096, before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &small);
    const control::Printed printed = control::Print(report, order, nullptr, [](long, long) { return true; });
    setrlimit(RLIMIT_FSIZE, &before);
    std::signal(SIGXFSZ, handler);
    EXPECT_EQ(printed, control::Printed::Failed);
    EXPECT_EQ(std::filesystem::file_size(file), 5u);
}

// One click on a button of somebody else's object may be enough to print.
TEST_F(Printing, AFileThatTheObjectNamesIsAskedFor) {
    const std::string chosen = file + ".chosen.pdf";
    for (const std::string property :
         {"zevoform(print.printername", "zevoform(print.canusedefaultprinter=yes print.printername",
          "zevoform(print.filename"}) {
        std::ofstream(file) << "older";
        const Running running("release 9;\r\n" + property + "=\"" + file +
                              "\" print.prompt=no)\r\ndetail(height=20)\r\n"
                              "table(column=(type=long name=n))\r\ndata(1,)\r\n");
        {
            const ChooserAnswers nothing;
            EXPECT_LT(running.send(ZVEM_PRINT), 0);
            EXPECT_EQ(std::filesystem::file_size(file), 5U) << property;
        }
        const ChooserAnswers answers({chosen});
        EXPECT_EQ(running.send(ZVEM_PRINT), 0) << zveLastMessage(running.control);
        EXPECT_EQ(std::filesystem::file_size(file), 5U) << property;
        EXPECT_EQ(PagesIn(chosen), 1);
        std::filesystem::remove(chosen);
    }
}

TEST_F(Printing, AStoppedDocumentLeavesNoFile) {
    const std::string library = SampleLibrary();
    control::Report report(control::Report::Object(zveCreateFromLibrary({&library, 1}, "price_list")));
    control::PrintOrder order;
    order.file = file;
    const auto untilPage = [&](long last) {
        return control::Print(report, order, nullptr, [last](long page, long) { return page <= last; });
    };
    EXPECT_EQ(untilPage(1), control::Printed::Stopped);
    EXPECT_FALSE(std::filesystem::exists(file));
    EXPECT_EQ(untilPage(2), control::Printed::Done);
    EXPECT_EQ(PagesIn(file), 1);
}

// Each page places only its own part of them.
TEST(Pages, ShowEachRowOfAReportWithinAnotherOnce) {
    using control::Report;
    constexpr int kRows = 1000;
    const auto compile = [](const std::string& source) {
        return Report::Object(zveCompile("release 9;\r\nzevoform(units=1 print.paper.size=9)\r\n" + source));
    };
    std::string data = "data(";
    for (int row = 1; row <= kRows; ++row) data += std::to_string(row) + ',';
    Report outer(
        compile("detail(height=40 height.autosize=yes)\r\ntable(column=(type=long name=a))\r\ndata(1,2,)"
                "\r\nreport(band=detail name=inner dataobject=none height.autosize=yes x=\"0\" "
                "y=\"10\" width=\"200\" height=\"20\")\r\n"));
    for (long row = 1; row <= 2; ++row)
        outer.nest(
            row, "inner",
            std::make_unique<Report>(compile(
                "header(height=20)\r\ndetail(height=21)\r\ntable(column=(type=long name=n))\r\n" + data +
                ")\r\ncolumn(band=detail id=1 name=n x=\"0\" y=\"2\" width=\"90\" height=\"16\")\r\n")));
    outer.placement.rowsReordered();
    const HDC dc = GetDC(nullptr);
    ASSERT_TRUE(outer.pages.make(dc, control::PaperOf(*outer.object), [] { return true; }));
    EXPECT_GT(outer.pages.count(), 30);
    int next = 1;
    control::PageContents contents;
    for (long page = 0; page < outer.pages.count(); ++page) {
        outer.pages.place(dc, page, 1, contents);
        EXPECT_LT(contents.rows.size(), 200u);
        for (const control::Placed& one : contents.rows) {
            if (!one.item || one.item->name != "n") continue;
            EXPECT_EQ(one.look.text, std::to_string((next++ - 1) % kRows + 1));
        }
    }
    EXPECT_EQ(next, 2 * kRows + 1);
    ReleaseDC(nullptr, dc);
}

TEST(Pages, TheFooterOfTheLastReportMayStandAtTheirFoot) {
    using control::Report;
    const auto compile = [](const std::string& source) {
        return Report::Object(zveCompile("release 9;\r\nzevoform(units=1 print.paper.size=9" + source));
    };
    const std::string place = " dataobject=none height.autosize=yes x=\"0\" width=\"200\" height=\"20\" ";
    for (const bool trails : {true, false}) {
        const std::string trail = trails ? "trail_footer = yes)\r\n" : "trail_footer = no)\r\n";
        Report outer(compile(
            " processing=5)\r\ndetail(height=60 height.autosize=yes)\r\nfooter(height=30)\r\n"
            "table()\r\nreport(band=detail name=one y=\"0\"" +
            place + trail + "report(band=detail name=two y=\"30\" slideup=directlyabove" + place + trail));
        for (const char* name : {"one", "two"})
            outer.nest(1, name,
                       std::make_unique<Report>(compile(
                           ")\r\ndetail(height=20)\r\nfooter(height=20)\r\ntable(column=(type=long name=n))"
                           "\r\ndata(1,2,)\r\ntext(band=footer name=" +
                           std::string(name) +
                           "_end text=\"End\" x=\"0\" y=\"2\" width=\"90\" height=\"16\")\r\n")));
        outer.placement.rowsReordered();
        const HDC dc = GetDC(nullptr);
        const control::Paper paper = control::PaperOf(*outer.object);
        ASSERT_TRUE(outer.pages.make(dc, paper, [] { return true; }));
        control::PageContents contents;
        outer.pages.place(dc, 0, 1, contents);
        std::map<std::string, int> tops;
        for (const control::Placed& one : contents.rows)
            if (one.item) tops[one.item->name] = one.rect.top - paper.margins.top;
        EXPECT_EQ(tops["one_end"], 42);  // another report follows
        EXPECT_EQ(tops["two_end"], trails ? 112 : paper.height() - 30 - 18);
        ReleaseDC(nullptr, dc);
    }
}

TEST(PageRange, NamesPagesAndSpans) {
    for (const auto& [range, page, isIn] :
         std::vector<std::tuple<const char*, long, bool>>{{"", 7, true},
                                                          {"2,5,8-10", 5, true},
                                                          {"2,5,8-10", 6, false},
                                                          {"2,5, 8 - 10", 9, true},
                                                          {"4-", 99, true},
                                                          {"-3", 3, true},
                                                          {"-3", 4, false}})
        EXPECT_EQ(control::IsInRange(range, page), isIn) << range << " " << page;
    for (const char* range : {"2", "2,5,8-10", " 2 , 8 - 10", "4-", "-3"})
        EXPECT_TRUE(zveIsPageRange(range)) << range;
    for (const char* range : {"", ",", "abc", "1;2", "2,x", "10-8", "1-2-3", "-"})
        EXPECT_FALSE(zveIsPageRange(range)) << range;
}

}  // namespace
