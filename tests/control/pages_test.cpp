#include <sys/resource.h>

#include <csignal>
#include <filesystem>
#include <fstream>

#include "control/output/print.h"
#include "layout.h"
#include "running.h"
#include "tests/content.h"
#include "tests/samples.h"
#include "win32/testing_choosers.h"

namespace {

using control::Item;
using control::Placed;
using control::Report;

long PagesIn(const std::string& file) {
    std::ifstream stream(file, std::ios::binary);
    const std::string bytes((std::istreambuf_iterator<char>(stream)), {});
    long count = 0;
    for (std::size_t at = 0; (at = bytes.find("/Type /Page\n", at)) != std::string::npos; ++at) ++count;
    return count;
}

class Pages : public Layout {
  protected:
    // One that shows nothing else.
    static std::unique_ptr<Report> reportWith(std::unique_ptr<Report> inner) {
        auto outer = std::make_unique<Report>(
            compiled("detail(height=40)\r\ntable(column=(type=long name=a))\r\ndata(1,)\r\n"
                     "report(band=detail name=inner dataobject=none height.autosize=yes y=\"0\"" +
                     std::string(kPlace) + ")"));
        outer->nest(1, "inner", std::move(inner));
        outer->nestedArrived();
        return outer;
    }
    static std::unique_ptr<Report> chart() {
        auto made = std::make_unique<Report>(compiled(
            "detail(height=0)\r\ntable(column=(type=long name=n))\r\ndata(1,)\r\n"
            "graph(band=background name=bars graphtype=7 category=\"n\" values=\"n\" x=\"0\" y=\"0\" "
            "width=\"100\" height=\"100\")"));
        made->object->object.need(zve::Section::OBJECT).set("processing", "3");
        made->planAnew();
        return made;
    }
};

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
    // One print may be another, and leaves nothing behind.
    control::PrintOrder once;
    once.file = file;
    once.printer = zvePrinterOf(running.control);
    once.printer.dmOrientation = DMORIENT_PORTRAIT;
    EXPECT_EQ(zvePrint(running.control, once), 0);
    EXPECT_NE(ContentOf(file).find("/MediaBox [0 0 420"), std::string::npos);
    EXPECT_EQ(zvePrinterOf(running.control).dmOrientation, DMORIENT_LANDSCAPE);
}

TEST_F(Pages, AreScrolledAcrossWhereTheRowsNeedNoBar) {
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

TEST_F(Pages, AreCountedThroughWhereGroupsBeginNumbersAnew) {
    const Running running(
        "release 9; zevoform(units=1) detail(height=18) table(column=(type=long name=id)"
        " retrieve=\"SELECT emp_id FROM employee LIMIT 3\") group(level=1 header.height=0 trailer.height=0"
        " by=(\"id\") newpage=yes resetpagecount=yes) column(band=detail id=1 name=id x=\"1\" y=\"1\""
        " width=\"90\" height=\"16\")");
    ASSERT_EQ(running.retrieve(), 3) << zveLastMessage(running.control);
    EXPECT_EQ(zvePagesToShow(running.control), 0);
    zveModify(running.control, "zevoform.print.preview=yes");
    SendMessage(running.control, WM_VSCROLL, SB_BOTTOM, 0);
    PumpMessages();
    EXPECT_EQ(zvePageShown(running.control), 3);
    EXPECT_EQ(zvePagesToShow(running.control), 3);
    EXPECT_EQ(Evaluated(running, "pagecount()", 3), "1");
}

constexpr const char* kLongReport =
    "release 9; zevoform(units=1) detail(height=18) footer(height=20)"
    " table(column=(type=long name=id)"
    " retrieve=\"SELECT a.emp_id FROM employee a, employee b, employee c LIMIT 60000\") column(band=detail "
    "id=1 name=id x=\"1\" y=\"1\" width=\"90\" height=\"16\")";

TEST_F(Pages, TheFirstOnesAreReadyBeforeTheOthers) {
    control::Report report(control::Report::Object(zveCompile(kLongReport)));
    for (int row = 0; row < 2000; ++row) report.rows->insert(report.rows->count() + 1);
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
}

TEST_F(Pages, TheEndIsShownAsSoonAsItIsThere) {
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

TEST_F(Pages, TheLastOneIsReachedWhereTheLastRowGoesOnOverMany) {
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

TEST_F(Pages, AreFoundAsTheyWereLeftUntilOtherRowsShow) {
    const Running running(
        "release 9; zevoform(units=1) detail(height=900) table(column=(type=long name=n)) data(1,2,3,)");
    const auto pageWhenOpened = [&] {
        zveModify(running.control, "zevoform.print.preview=no");
        zveModify(running.control, "zevoform.print.preview=yes");
        PumpMessages();
        return zvePageShown(running.control);
    };
    EXPECT_EQ(pageWhenOpened(), 1);
    SendMessage(running.control, WM_VSCROLL, SB_BOTTOM, 0);
    EXPECT_EQ(pageWhenOpened(), 3);
    running.send(ZVEM_SET_FILTER, reinterpret_cast<LPARAM>("n < 3"));
    running.send(ZVEM_FILTER);
    EXPECT_EQ(pageWhenOpened(), 1);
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
TEST_F(Pages, AnEmptyEndOfATextNeedsNoSheet) {
    const auto across = [&](const std::string& text) {
        const std::string source =
            "release 9; zevoform(units=1) header(height=20) detail(height=20) table(column=(type=long "
            "name=n))"
            " text(band=header x=\"5\" y=\"1\" height=\"16\" width=\"1400\" name=t ";
        control::Report report(control::Report::Object(zveCompile(source + text + ")")));
        report.pages.make(dc, control::PaperOf(*report.object), [] { return true; });
        return report.pages.countAcross();
    };
    EXPECT_EQ(across("text=\"Invoice\""), 1);
    EXPECT_EQ(across("text=\"Invoice\" alignment=\"1\""), 2);
    EXPECT_EQ(across("text=\"Invoice\" border=\"2\""), 2);
    EXPECT_EQ(across("text=\"" + std::string(200, 'W') + "\""), 2);
}

TEST_F(Pages, WhatGoesOnTheNextSheetLeavesNoHairOnThisOne) {
    control::Report report(control::Report::Object(
        zveCompile("release 9; zevoform(units=1 print.paper.size=9) header(height=50) detail(height=20) "
                   "table(column=(type=long name=n)) "
                   "text(band=header x=\"5\" y=\"1\" height=\"16\" width=\"600\" name=a text=\"a\") "
                   "text(band=header x=\"610\" y=\"1\" height=\"16\" width=\"300\" name=b text=\"b\" "
                   "border=\"2\")")));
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

// A group's long name ends with its column or with the paper, and takes no room from other columns.
TEST_F(Pages, HaveOnlyTheNewspaperColumnsThatTheyHaveRoomFor) {
    for (const auto& [asked, width] : {std::pair(2, 300), {3, 300}, {9, 300}, {2, 480}}) {
        SCOPED_TRACE(std::to_string(asked) + " of " + std::to_string(width));
        control::Report report(control::Report::Object(zveCompile(
            "release 9; zevoform(units=1 print.paper.size=9 print.columns.width=" + std::to_string(width) +
            " print.columns=" + std::to_string(asked) +
            ") detail(height=600) table(column=(type=long name=n) column=(type=char(80) name=city))"
            " group(level=1 header.height=20 trailer.height=0 by=(\"city\"))"
            " column(band=detail id=1 name=n x=\"0\" y=\"1\" width=\"290\" height=\"16\")"
            " column(band=header.1 id=2 name=city x=\"0\" y=\"1\" width=\"480\" height=\"16\")")));
        for (int row = 0; row < 12; ++row) report.rows->insert(report.rows->count() + 1);
        report.pages.make(dc, control::PaperOf(*report.object), [] { return true; });
        EXPECT_EQ(report.pages.count(), 12 / 2);
        control::PageContents contents;
        report.pages.place(dc, 0, 1, contents);
        for (const control::Placed& one : contents.rows)
            if (one.item && one.item->name == "city") {
                EXPECT_EQ(one.rect.right, std::min(one.rect.left + width, report.pages.paper().width()));
            }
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

// It is one page, however many paper takes.
TEST_F(Printing, TotalsOfPagesAreThoseOfAllRowsInHtml) {
    std::string data;
    for (int row = 0; row < 200; ++row) data += "7,";
    const Running running(
        "release 9; zevoform(units=1) detail(height=20) footer(height=20) table(column=(type=long name=a)) "
        "data(" +
        data + ") compute(band=footer name=total expression=\"sum(a for page)\" y=\"0\"" + kPlace + ")");
    ASSERT_EQ(zveSendMessage(running.control, ZVEM_SAVE_ROWS, ZVE_SAVED_HTML,
                             reinterpret_cast<LPARAM>(file.c_str())),
              0);
    std::ifstream stream(file);
    const std::string html((std::istreambuf_iterator<char>(stream)), {});
    EXPECT_NE(html.find(">1400<"), std::string::npos) << html.substr(html.size() - 500);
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

TEST_F(Printing, OnlyAnObjectsPrinterMayGiveWayToTheDefaultOne) {
    const Running running(
        "release 9; zevoform(units=1 print.printername=\"nowhere\" print.canusedefaultprinter=yes "
        "print.prompt=no) detail(height=20) table(column=(type=long name=n)) data(1,)");
    EXPECT_EQ(zvePrinterOf(running.control).dmDeviceName, "") << "dialogs say where it goes";
    control::PrintOrder chosen;
    chosen.printer.dmDeviceName = "nowhere";
    EXPECT_LT(zvePrint(running.control, chosen), 0);
    EXPECT_EQ(zveLastMessage(running.control), "There is no such printer.");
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

TEST_F(Printing, PagesAreCalledAfterTheObjectUnlessItSaysMore) {
    for (const std::string said : {"", "Who works where"}) {
        const Running running("release 9; zevoform(units=1 print.documentname=\"" + said +
                              "\") detail(height=20) table(column=(type=long name=n)) data(1,)");
        SetWindowText(running.control, "staff");
        const std::string page = file + ".html", title = said.empty() ? "staff" : said;
        for (const std::string& path : {file, page})
            ASSERT_GE(running.send(ZVEM_SAVE_ROWS, reinterpret_cast<LPARAM>(path.c_str())), 0) << path;
        EXPECT_EQ(std::system(("pdfinfo '" + file + "' | grep -q 'Title: *" + title + "$'").c_str()), 0);
        EXPECT_NE(ContentOf(page).find("<title>" + title + "</title>"), std::string::npos);
        std::filesystem::remove(page);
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
TEST_F(Pages, ShowEachRowOfAReportWithinAnotherOnce) {
    constexpr int kRows = 1000;
    std::string data = "data(";
    for (int row = 1; row <= kRows; ++row) data += std::to_string(row) + ',';
    Report outer(
        compiled("detail(height=40 height.autosize=yes)\r\ntable(column=(type=long name=a))\r\ndata(1,2,)"
                 "\r\nreport(band=detail name=inner dataobject=none height.autosize=yes x=\"0\" "
                 "y=\"10\" width=\"200\" height=\"20\")\r\n"));
    for (long row = 1; row <= 2; ++row)
        outer.nest(
            row, "inner",
            std::make_unique<Report>(compiled(
                "header(height=20)\r\ndetail(height=21)\r\ntable(column=(type=long name=n))\r\n" + data +
                ")\r\ncolumn(band=detail id=1 name=n x=\"0\" y=\"2\" width=\"90\" height=\"16\")\r\n")));
    outer.placement.rowsReordered();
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
}

TEST_F(Pages, TheFooterOfTheLastReportMayStandAtTheirFoot) {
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
        const control::Paper paper = control::PaperOf(*outer.object);
        ASSERT_TRUE(outer.pages.make(dc, paper, [] { return true; }));
        control::PageContents contents;
        outer.pages.place(dc, 0, 1, contents);
        std::map<std::string, int> tops;
        for (const control::Placed& one : contents.rows)
            if (one.item) tops[one.item->name] = one.rect.top - paper.margins.top;
        EXPECT_EQ(tops["one_end"], 42);  // another report follows
        EXPECT_EQ(tops["two_end"], trails ? 112 : paper.height() - 30 - 18);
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

TEST_F(Pages, AGroupThatGoesOnHasItsHeaderOnEachPage) {
    std::string data;
    for (int row = 1; row <= 100; ++row) data += std::to_string(row) + (row < 70 ? ",1," : ",2,");
    Report report(
        compiled("detail(height=20)\r\ntable(column=(type=long name=n)column=(type=long name=g))\r\n"
                 "group(level=1 header.height=30 trailer.height=20 by=(\"g\"))\r\ndata(" +
                 data + ")\r\ncolumn(band=header.1 id=2 name=g y=\"2\"" + kPlace +
                 ")\r\ncolumn(band=trailer.1 id=2 name=end y=\"2\"" + kPlace +
                 ")\r\ncolumn(band=detail id=1 name=n y=\"2\"" + kPlace + ")\r\nsparse(names=\"g\")\r\n"));
    const auto pages = pagesOf(report);
    ASSERT_GT(pages.size(), 1u);
    int next = 1;
    for (const auto& page : pages) {
        EXPECT_EQ(page.front().item->name, "g");
        EXPECT_EQ(page.front().look.text, next < 70 ? "1" : "2");
        for (const Placed& one : page) {
            next += one.item->name == "n" && one.look.text == std::to_string(next);
            EXPECT_TRUE(one.item->name != "end" || one.look.text == (next == 70 ? "1" : "2"));
        }
        EXPECT_LE(page.back().rect.bottom, report.pages.paper().height());
    }
    EXPECT_EQ(next, 101);
}

TEST_F(Pages, AReportWithinAnotherHasItsHeadersOnEachPage) {
    for (const bool breaks : {false, true}) {
        SCOPED_TRACE(breaks);
        Report outer(
            compiled("detail(height=20 height.autosize=yes)\r\ntable(column=(type=long name=a))\r\ndata(1,)"
                     "\r\nreport(band=detail name=inner dataobject=none height.autosize=yes y=\"2\"" +
                     std::string(kPlace) + ")\r\n"));
        std::string data;
        for (int row = 1; row <= 100; ++row) data += std::to_string(row) + (row < 70 ? ",1," : ",2,");
        outer.nest(1, "inner",
                   std::make_unique<Report>(compiled(
                       "header(height=20)\r\ndetail(height=20)\r\ntable(column=(type=long name=n)"
                       "column=(type=long name=g))\r\ngroup(level=1 header.height=30 trailer.height=0 "
                       "by=(\"g\") newpage=" +
                       std::string(breaks ? "yes" : "no") + ")\r\ndata(" + data +
                       ")\r\ntext(band=header name=h text=\"Head\" y=\"2\"" + kPlace +
                       ")\r\ncolumn(band=header.1 id=2 name=g y=\"2\"" + kPlace +
                       ")\r\ncolumn(band=detail id=1 name=n y=\"2\"" + kPlace + ")\r\n")));
        outer.placement.rowsReordered();
        std::string heads;
        int next = 1;
        for (const auto& page : pagesOf(outer)) {
            for (const Placed& one : page) {
                if (one.item->name == "h" || one.item->name == "g") heads += one.look.text + ' ';
                next += one.item->name == "n" && one.look.text == std::to_string(next);
            }
            heads += "| ";
            EXPECT_LE(page.back().rect.bottom, outer.pages.paper().height());
        }
        EXPECT_EQ(heads, breaks ? "Head 1 | Head 1 | Head 2 | " : "Head 1 | Head 1 2 | ");
        EXPECT_EQ(next, 101);
    }
}

TEST_F(Pages, TextsHigherThanAPageAreCutBetweenTheirLines) {
    Report report(
        compiled("detail(height=20 height.autosize=yes)\r\ntable(column=(type=char(9999) name=a))"
                 "\r\ncolumn(band=detail id=1 name=a y=\"2\" height.autosize=yes" +
                 std::string(kPlace) + ")\r\n"));
    std::string text;
    for (int line = 1; line <= 200; ++line) text += std::to_string(line) + "\n";
    report.rows->set(report.rows->insert(0), 1, text);
    const auto pages = pagesOf(report);
    EXPECT_GT(pages.size(), 2u);
    int next = 1;
    for (const auto& page : pages)
        for (const Placed& one : page) {
            for (const std::string& line : one.look.lines) EXPECT_EQ(line, std::to_string(next++));
        }
    EXPECT_EQ(next, 201);
}

// Whatever stands above, around or beside them, alone and within another report.
TEST_F(Pages, SheetsBesideEachOtherCutNoField) {
    const int room = control::PaperOf(*compiled("detail(height=9)\r\ntable()")).width();
    struct Field {
        int x, width;
    };
    const auto control = [](const std::string& kind, const std::string& band, const Field& place) {
        return kind + "(band=" + band + " x=\"" + std::to_string(place.x) + "\" width=\"" +
               std::to_string(place.width) + "\" y=\"0\" height=\"16\" visible=\"1\" ";
    };
    const auto text = [&](const std::string& band, const Field& place, const char* alignment,
                          const std::string& letters = "t") {
        return control("text", band, place) + "text=\"" + letters + "\" alignment=\"" + alignment +
               "\" font.face=\"Arial\" font.height=\"-9\")\r\n";
    };
    std::vector<Field> columns;
    for (int x = 0; x < 2000; x += 160) columns.push_back({x, 150});
    std::string quarters;
    for (int x = 0; x < 1920; x += 480) quarters += text("header", {x, 470}, "2");
    const std::string frame = control("rectangle", "detail", {0, 1960}) + ")\r\n";
    const struct {
        const char* what;
        std::vector<Field> fields;
        std::string others;
        int across;
        int titles;  // on all sheets
    } cases[] = {
        {"columns", columns, "", 3, 0},
        {"a title as wide as all", columns, text("header", {0, 1960}, "2"), 3, 1},
        {"a title with letters across the edge", columns,
         text("header", {600, 470}, "2", std::string(99, 'W')), 3, 1},
        {"a title that ends on the paper",
         {{0, 400}, {410, 200}, {620, 300}, {930, 300}},
         text("header", {0, room}, "1"),
         2,
         1},
        {"titles over three each", columns, quarters, 3, 4},
        {"a heading over a little of the next column", columns, text("header", {640, 180}, "2"), 3, 1},
        {"a frame", columns, frame, 3, 0},
        {"a form a little wider than the paper", {{20, room - 10}, {20, 100}}, "", 1, 0},
        {"fields in no line", {{0, 400}, {410, 400}, {100, 550}, {660, 240}}, "", 2, 0}};
    for (const auto& [what, fields, others, across, titles] : cases)
        for (const bool isWithin : {false, true}) {
            SCOPED_TRACE(std::string(what) + (isWithin ? " within" : ""));
            std::string source =
                "header(height=20)\r\ndetail(height=20)\r\ntable(column=(type=long name=a))"
                "\r\ndata(1,)\r\n" +
                others;
            for (const Field& field : fields) source += text("detail", field, "1");
            auto shown = std::make_unique<Report>(compiled(source));
            if (isWithin) shown = reportWith(std::move(shown));
            Report& report = *shown;
            ASSERT_TRUE(report.pages.make(dc, control::PaperOf(*report.object), [] { return true; }));
            EXPECT_EQ(report.pages.countAcross(), across);
            std::size_t whole = 0;
            int above = 0;
            for (int sheet = 1; sheet <= report.pages.countAcross(); ++sheet) {
                control::PageContents contents;
                report.pages.place(dc, 0, sheet, contents);
                const auto isAbove = [](const Placed& one) {
                    return one.item && one.band->kind == ZVE_BANDKIND::HEADER;
                };
                above += std::ranges::count_if(contents.around, isAbove) +
                         std::ranges::count_if(contents.rows, isAbove);
                for (const Placed& one : contents.rows) {
                    if (!one.item || one.item->kind != ZVE_CONTROLKIND::TEXT ||
                        one.band->kind != ZVE_BANDKIND::DETAIL)
                        continue;
                    EXPECT_GE(one.rect.left, contents.rowsArea.left);
                    EXPECT_LE(one.rect.right, contents.rowsArea.right);
                    ++whole;
                }
            }
            EXPECT_EQ(whole, fields.size());
            EXPECT_EQ(above, titles);
        }
}

// Of a crosstab each says which rows and columns it shows, alone and within another report. The last column
// on each ends at the paper's edge, and has its line nevertheless.
TEST_F(Pages, PagesBesideEachOtherBeginWithTheHeadingsOfACrosstab) {
    constexpr int kMonths = 24, kWidth = 70, kGap = 5, kOnSheet = 8;
    const int first = control::PaperOf(*compiled("detail(height=9)\r\ntable()")).width() -
                      kOnSheet * (kWidth + kGap) + kGap;
    std::string columns, controls, data = "\"North\"";
    const auto place = [](int x, int width, int y = 0) {
        return " x=\"" + std::to_string(x) + "\" width=\"" + std::to_string(width) + "\" y=\"" +
               std::to_string(y) + "\" height=\"16\" font.face=\"Arial\" font.height=\"-9\")\r\n";
    };
    const auto left = [&](int month) { return first + month * (kWidth + kGap); };
    for (int month = 0; month < kMonths; ++month) {
        const std::string number = std::to_string(month + 1);
        columns += "column=(type=long name=v" + number + ")";
        data += ',' + number;
        controls += "column(band=detail name=v" + number + " id=" + std::to_string(month + 2) +
                    place(left(month), kWidth);
    }
    for (int year : {0, 1})
        controls += "text(band=header alignment=1 text=\"202" + std::to_string(year) + '"' +
                    place(left(12 * year), left(12) - left(0) - kGap);
    // It ends where no column does.
    controls += "text(band=header alignment=0 text=\"First months\"" +
                place(left(0) + 1, left(kOnSheet) - left(0) + kWidth / 2, 16);
    const std::string source =
        "header(height=40)\r\ndetail(height=20)\r\ntable(column=(type=char(9) name=region)" + columns +
        " crosstabdata=\"char(9)\" crosstabdata(1)=\"long\")\r\ndata(" + data +
        ",)\r\ncolumn(band=detail name=region id=1" + place(0, 90) + controls +
        "crosstab(band=foreground columns=\"n\" rows=\"r\" values=\"count(n)\" sourcenames=\"r, n\")";
    for (const bool isWithin : {false, true}) {
        SCOPED_TRACE(isWithin);
        auto shown = std::make_unique<Report>(compiled(source));
        shown->object->object.need(zve::Section::OBJECT).set("processing", "4");
        shown->planAnew();
        if (isWithin) shown = reportWith(std::move(shown));
        Report& report = *shown;
        ASSERT_TRUE(report.pages.make(dc, control::PaperOf(*report.object), [] { return true; }));
        ASSERT_EQ(report.pages.countAcross(), kMonths / kOnSheet);
        int next = 1;
        for (int across = 1; across <= report.pages.countAcross(); ++across) {
            control::PageContents contents;
            report.pages.place(dc, 0, across, contents);
            std::string region, years, expected;
            int lines = 0, heading = 0, firstMonth = 0;
            for (const auto* placed : {&contents.around, &contents.rows})
                for (const Placed& one : *placed) {
                    const bool isDetail = one.band->kind == ZVE_BANDKIND::DETAIL;
                    for (const int line : one.band->gridLines)
                        lines += !one.item && isDetail &&
                                 one.sheet.lineAt(one, line).value_or(contents.printed.right) <
                                     contents.printed.right - contents.printed.left;
                    if (!one.item || one.inner) continue;
                    EXPECT_GE(one.rect.left, contents.printed.left);
                    EXPECT_LE(one.rect.right, contents.printed.right);
                    if (one.look.text == "First months") {
                        heading = one.rect.left;
                        EXPECT_EQ(one.look.lines.front(), "First months");
                    } else if (!isDetail) {
                        years += one.look.text + ' ';
                    } else if (region.empty()) {
                        region = one.look.text;
                    } else {
                        if (!firstMonth) firstMonth = one.rect.left;
                        EXPECT_EQ(one.look.text, std::to_string(next));
                        const std::string year = next++ <= 12 ? "2020 " : "2021 ";
                        if (!expected.ends_with(year)) expected += year;
                    }
                }
            EXPECT_EQ(region, "North");
            EXPECT_EQ(years, expected);
            EXPECT_NEAR(heading, across <= 2 ? firstMonth : 0, 1);
            EXPECT_EQ(lines, 1 + kOnSheet);
        }
        EXPECT_EQ(next, kMonths + 1);
    }
}

// For the other's sake its columns are parted within one.
TEST_F(Pages, HeadingsOfACrosstabStayAboveTheirColumnsBesideAnotherWideReport) {
    constexpr int kColumns = 20;
    const auto table = [](int width) {
        std::string columns, controls, data;
        for (int i = 0; i < kColumns; ++i) {
            const std::string number = std::to_string(i + 1);
            const std::string place = " name=n" + number + " x=\"" + std::to_string(i * (width + 5)) +
                                      "\" width=\"" + std::to_string(width) +
                                      "\" y=\"0\" height=\"16\" font.face=\"Arial\" font.height=\"-9\")\r\n";
            columns += "column=(type=long name=v" + number + ")";
            data += number + ',';
            controls += "text(band=header text=\"" + number + '"' + place;
            controls += "column(band=detail id=" + number + place;
        }
        return compiled(
            "header(height=20)\r\ndetail(height=20)\r\ntable(" + columns +
            " crosstabdata=\"long\")\r\ndata(" + data + ")\r\n" + controls +
            "crosstab(band=foreground columns=\"n\" rows=\"r\" values=\"count(n)\" sourcenames=\"r, n\")");
    };
    const auto report = [](const char* name, const char* y) {
        return std::string("report(band=detail dataobject=none height=\"50\" width=\"150\" x=\"0\" name=") +
               name + " y=\"" + y + "\")\r\n";
    };
    Report outer(compiled("detail(height=100)\r\ntable(column=(type=long name=a))\r\ndata(1,)\r\n" +
                          report("months", "0") + report("years", "50")));
    for (const auto& [name, width] : {std::pair("months", 70), std::pair("years", 87)}) {
        auto inner = std::make_unique<Report>(table(width));
        inner->object->object.need(zve::Section::OBJECT).set("processing", "4");
        inner->planAnew();
        outer.nest(1, name, std::move(inner));
    }
    outer.nestedArrived();
    ASSERT_TRUE(outer.pages.make(dc, control::PaperOf(*outer.object), [] { return true; }));
    for (int across = 1; across <= outer.pages.countAcross(); ++across) {
        control::PageContents contents;
        outer.pages.place(dc, 0, across, contents);
        std::map<ZVE_BANDKIND, std::set<std::tuple<std::string, int, int>>> shown;
        for (const Placed& one : contents.rows)
            if (one.item && !one.inner)
                shown[one.band->kind].emplace(one.look.text, one.rect.left, one.rect.right);
        EXPECT_FALSE(shown.empty());
        EXPECT_EQ(shown[ZVE_BANDKIND::HEADER], shown[ZVE_BANDKIND::DETAIL]) << across;
    }
}

TEST_F(Pages, LabelsStandWhereTheirStockHasThem) {
    constexpr int kStep = 1038, kTop = 500, kLabels = 10;  // thousandths of an inch
    const control::Paper paper = control::PaperOf(*control::Report::Object(zveCompile(
        "release 9; zevoform(units=2 processing=2 print.margin.top=500 label.width=2000 label.height=1000 "
        "label.rows=10 label.columns=1 label.rows.spacing=38) detail(height=900) table()")));
    for (int i = 0; i < kLabels; ++i)
        EXPECT_NEAR(paper.labelTops.at(i), (kTop + i * kStep) * 96 / 1000.0, 0.6) << i;
}

TEST_F(Pages, APageBesideAnotherIsLeftOutWhereNothingStandsOnIt) {
    Report report(
        compiled("detail(height=900)\r\ntable(column=(type=long name=a))\r\ndata(1,2,)\r\n"
                 "column(band=detail id=1 name=a y=\"0\"" +
                 std::string(kPlace) +
                 ")\r\nrectangle(band=detail x=\"900\" y=\"0\" width=\"50\" height=\"50\" "
                 "visible=\"1~tif(a = 1, 1, 0)\")\r\n"));
    ASSERT_TRUE(report.pages.make(dc, control::PaperOf(*report.object), [] { return true; }));
    ASSERT_EQ(report.pages.countAcross(), 2);
    std::string blank;
    control::PageContents contents;
    for (long page = 0; page < report.pages.count(); ++page)
        for (int across = 1; across <= 2; ++across) {
            report.pages.place(dc, page, across, contents);
            blank += contents.isBlank ? 'b' : '-';
        }
    EXPECT_EQ(blank, "---b");
}

TEST_F(Pages, LabelsWithoutRoomOnTheirSheetAreOnTheNextOne) {
    const struct {
        const char* print;
        int columns, rows;
    } cases[] = {{"", 3, 5}, {"print.orientation=1", 3, 4}, {"print.margin.right=3000", 2, 5}};
    for (const auto& [print, columns, rows] : cases) {
        const control::Paper paper = control::PaperOf(*control::Report::Object(zveCompile(
            "release 9; zevoform(units=2 processing=2 print.paper.size=9 label.width=2500 label.height=2000 "
            "label.rows=5 label.columns=3 " +
            std::string(print) + ") detail(height=900) table()")));
        EXPECT_EQ(paper.columns, columns) << print;
        EXPECT_EQ(paper.labelRows, rows) << print;
    }
}

// The last line of each label is on paper, whatever paper lies in the printer and however long the name is.
TEST_F(Pages, LabelsLoseNoLine) {
    const struct {
        const char* paper;
        int detail, label, lastLine, onFirstPage;
    } cases[] = {{"9", 140, 140, 100, 8},   // A4
                 {"1", 140, 140, 100, 7},   // Letter has no room for eight
                 {"1", 140, 140, 60, 8},    // but the upper half of the last one has
                 {"9", 140, 126, 100, 8}};  // made lower than the band was drawn
    for (const auto& [paper, detail, label, lastLine, onFirstPage] : cases) {
        const std::string text =
            " font.face=\"Arial\" font.height=\"-9\" height.autosize=yes x=\"10\" width=\"150\" "
            "height=\"16\"";
        std::string data;
        for (int i = 0; i < 9; ++i) data += "\"Historical Society of the Greater Valley Area\",\"02101\",";
        Report report(control::Report::Object(zveCompile(
            "release 9;\r\nzevoform(units=1 processing=2 print.paper.size=" + std::string(paper) +
            " label.width=250 label.rows=8 label.columns=1 label.height=" + std::to_string(label) +
            ")\r\ndetail(height=" + std::to_string(detail) +
            ")\r\ntable(column=(type=char(60) name=company) column=(type=char(5) name=zip))\r\ndata(" + data +
            ")\r\ncolumn(band=detail id=1 name=company y=\"" + std::to_string(lastLine - 18) + "\"" + text +
            ")\r\ncolumn(band=detail id=2 name=zip slideup=allabove y=\"" + std::to_string(lastLine) + "\"" +
            text + ")\r\n")));
        ASSERT_TRUE(report.pages.make(dc, control::PaperOf(*report.object), [] { return true; }));
        control::PageContents contents;
        report.pages.place(dc, 0, 1, contents);
        int codes = 0;
        for (const Placed& one : contents.rows) {
            if (!one.item || one.item->name != "zip") continue;
            ++codes;
            EXPECT_EQ(one.look.lines, std::vector<std::string>{"02101"}) << paper << ' ' << label;
            EXPECT_LE(one.rect.bottom, contents.rowsArea.bottom + 2) << paper << ' ' << label;
        }
        EXPECT_EQ(codes, onFirstPage) << paper << ' ' << lastLine;
    }
}

// Wherever its fields were drawn, and whatever stock it was drawn for. The last one ends with the paper.
TEST_F(Pages, NothingOfALabelStandsOnTheNextOne) {
    constexpr int kWidth = 250, kHeight = 96, kLeft = 100, kPaper = 816, kRounding = 2;
    const auto column = [](int id, int x, int y) {
        return "column(band=detail id=" + std::to_string(id) + " name=c" + std::to_string(id) + " x=\"" +
               std::to_string(x) + "\" y=\"" + std::to_string(y) +
               "\" width=\"230\" height=\"16\" height.autosize=yes slideup=allabove font.face=\"Arial\" "
               "font.height=\"-9\")\r\n";
    };
    const std::string text = "column=(type=char(60) name=";
    Report report(control::Report::Object(
        zveCompile("release 9;\r\nzevoform(units=1 processing=2 print.paper.size=1 print.margin.left=100 "
                   "label.width=250 label.height=96 label.rows=10 label.columns=3)\r\ndetail(height=96)\r\n"
                   "table(" +
                   text + "street)" + text + "zip)" + text + "city)" + text +
                   "land))\r\n"
                   "data(\"268 Martin Luther King Jr. Memorial Boulevard\",\"02101\",\"\",\"USA\","
                   "\"268 Martin Luther King Jr. Memorial Boulevard\",\"\",\"Boston\",\"USA\","
                   "\"Martin Luther King Street\",\"02101\",\"\",\"USA\",)\r\n" +
                   column(1, 100, 10) + column(2, 10, 60) + column(3, 10, 100) + column(4, 260, 10) +
                   "rectangle(band=detail name=frame x=\"0\" y=\"0\" width=\"300\" height=\"140\")\r\n")));
    ASSERT_TRUE(report.pages.make(dc, control::PaperOf(*report.object), [] { return true; }));
    control::PageContents contents;
    report.pages.place(dc, 0, 1, contents);
    std::string shown;
    for (const Placed& one : contents.rows) {
        if (!one.item) continue;
        const RECT& seen = one.label.value_or(one.rect);
        const int end = std::min(kLeft + static_cast<int>(one.row) * kWidth, kPaper + kRounding);
        EXPECT_LE(seen.right, end + kRounding) << one.item->name;
        EXPECT_LE(seen.bottom, kHeight + kRounding) << one.item->name;
        for (const std::string& line : one.look.lines) shown += line + '|';
    }
    EXPECT_EQ(shown,
              "268 Martin Luther King Jr.|Memorial Boulevard|02101|"
              "268 Martin Luther King Jr.|Memorial Boulevard|Boston|"
              "Martin Luther King|Street|02101|");
}

// A name isn't cut beside a firm that is missing, and no town broken beside its state.
TEST_F(Pages, TextsInALineOfALabelShareItsRoom) {
    constexpr int kLetter = 5;  // on average at least
    const auto column = [](int id, int x, const char* slides) {
        return "column(band=detail id=" + std::to_string(id) + " name=c" + std::to_string(id) + " x=\"" +
               std::to_string(x) + "\" y=\"10\" width=\"75\" height=\"16\" " + slides +
               " font.face=\"Arial\" font.height=\"-9\")\r\n";
    };
    const std::string text = "column=(type=char(60) name=";
    Report report(control::Report::Object(zveCompile(
        "release 9;\r\nzevoform(units=1 processing=2 print.paper.size=1 label.width=250 label.height=96 "
        "label.rows=10 label.columns=3)\r\ndetail(height=96)\r\ntable(" +
        text + "a)" + text + "b)" + text +
        "c))\r\ndata(\"Featherstonehaugh-Li\",\"\",\"\",\"Cambridge Springs\",\"MA\",\"USA\","
        "\"Martin Luther King Jr. Memorial Boulevard\",\"12\",\"02101\",)\r\n" +
        column(1, 5, "") + column(2, 85, "slideleft=yes") + column(3, 165, "slideleft=yes"))));
    ASSERT_TRUE(report.pages.make(dc, control::PaperOf(*report.object), [] { return true; }));
    control::PageContents contents;
    report.pages.place(dc, 0, 1, contents);
    std::string shown;
    int end = 0;
    for (const Placed& one : contents.rows) {
        if (!one.item || one.look.text.empty()) continue;
        EXPECT_GE(one.rect.left, end) << one.look.text;
        end = one.rect.left + kLetter * static_cast<int>(one.look.lines.front().size());
        for (const std::string& line : one.look.lines) shown += line + '|';
    }
    EXPECT_EQ(shown,
              "Featherstonehaugh-Li|Cambridge Springs|MA|USA|Martin Luther King Jr. Memorial...|12|02101|");
}

// A price between them stands where it was drawn, and what slides in from outside ends at the edge.
TEST_F(Pages, ALongTextOnALabelCoversNothingBesideIt) {
    const std::string name = "Featherstonehaugh Brothers, Martin Luther King Boulevard";
    const std::string font = " font.face=\"Arial\" font.height=\"-9\"", end = ")\r\n";
    const std::string isNarrow = "width=\"75\" height=\"16\"", isBehind = "x=\"140\" width=\"100\"";
    const struct {
        std::string text, first, between, last, shown;
    } cases[] = {{name, isNarrow, "text(text=\"9.50\" y=\"10\" alignment=\"1\"" + font, isBehind,
                  "Featherston...|9.50|Massachusetts|"},
                 {name, isNarrow, "text(text=\"9.50\" y=\"14\" border=\"2\"" + font, isBehind,
                  "Featherston...|9.50|Massachusetts|"},
                 {name, isNarrow, "rectangle(y=\"10\"", isBehind, "Featherston...|Massachusetts|"},
                 {name, isNarrow, "text(text=\"9.50\" y=\"24\"" + font, isBehind,
                  "Featherstoneha...|9.50|Massachusetts|"},
                 {name, "width=\"120\" height=\"50\"", "", isBehind,
                  "Featherstonehaugh|Brothers, Martin|Luther King Boulevard|Massachusetts|"},
                 {"12 Main Street~r~n02101 Boston", "width=\"155\" height=\"16\"", "",
                  "x=\"165\" width=\"82\"", "12 Main Street 02101 Boston|Massachusetts|"},
                 {"Featherstonehaugh Brothers, Ltd.", "width=\"245\" height=\"16\"", "",
                  "x=\"255\" width=\"200\"", "Featherstonehaugh Brothers, Ltd.|Massach...|"}};
    for (const auto& [text, first, between, last, shown] : cases) {
        SCOPED_TRACE(first + between);
        const std::string other =
            between.empty() ? "" : between + " band=detail x=\"85\" width=\"50\" height=\"16\"" + end;
        Report report(control::Report::Object(zveCompile(
            "release 9;\r\nzevoform(units=1 processing=2 print.paper.size=1 label.width=250 label.height=96 "
            "label.rows=10 label.columns=3)\r\ndetail(height=96)\r\ntable(column=(type=char(90) name=a) "
            "column=(type=char(90) name=c))\r\ndata(\"" +
            text + "\",\"Massachusetts\",)\r\ncolumn(band=detail id=1 x=\"5\" y=\"10\" " + first + font +
            end + other + "column(band=detail id=2 y=\"10\" height=\"16\" slideleft=yes " + last + font +
            end)));
        const std::vector<std::vector<Placed>> pages = pagesOf(report);
        std::string lines;
        for (const Placed& one : pages.front())
            for (const std::string& line : one.look.lines) lines += line + '|';
        EXPECT_EQ(lines, shown);
    }
}

// Unless that leaves the sheet before nearly empty.
TEST_F(Pages, ALabelGoesToTheSheetOfItsField) {
    const std::string lone =
        "column(band=detail id=1 name=lone x=\"574\" y=\"20\" width=\"300\" height=\"16\")";
    const struct {
        int label, width, field;
        std::string below, shown;
    } cases[] = {{510, 60, 230, "", "first |label a |"},
                 {60, 510, 230, "", "first label |a |"},
                 {510, 60, 60, lone, "first |label a lone |"}};
    for (const auto& [label, width, field, below, expected] : cases) {
        const auto place = [](int x, int across) {
            return " x=\"" + std::to_string(x) + "\" y=\"0\" width=\"" + std::to_string(across) +
                   "\" height=\"16\")\r\n";
        };
        Report report(
            compiled("detail(height=40)\r\ntable(column=(type=long name=a))\r\ndata(1,)\r\n"
                     "text(band=detail name=first text=\"First\"" +
                     place(0, label - 10) + "text(band=detail name=label text=\"A\"" + place(label, width) +
                     "column(band=detail id=1 name=a" + place(578, field) + below));
        ASSERT_TRUE(report.pages.make(dc, control::PaperOf(*report.object), [] { return true; }));
        std::string shown;
        control::PageContents contents;
        for (int across = 1; across <= report.pages.countAcross(); ++across, shown += '|') {
            report.pages.place(dc, 0, across, contents);
            for (const Placed& one : contents.rows)
                if (one.item) shown += one.item->name + ' ';
        }
        EXPECT_EQ(shown, expected);
    }
}

TEST_F(Pages, AGroupBoxNeedsASheetWhereItsFrameOrCaptionStands) {
    const struct {
        const char* box;
        int across;
    } cases[] = {{"x=\"500\" border=\"0\" text=\"Sales\"", 1},
                 {"x=\"500\" border=\"2\" text=\"Sales\"", 2},
                 {"x=\"900\" border=\"0\" text=\"Sales\"", 2}};
    for (const auto& [box, across] : cases) {
        Report report(
            compiled("detail(height=50)\r\ntable(column=(type=long name=a))\r\ndata(1,)\r\n"
                     "column(band=detail id=1 name=a y=\"0\"" +
                     std::string(kPlace) + ")\r\ngroupbox(band=detail y=\"0\" width=\"500\" " +
                     "height=\"50\" " + box + ")\r\n"));
        ASSERT_TRUE(report.pages.make(dc, control::PaperOf(*report.object), [] { return true; }));
        EXPECT_EQ(report.pages.countAcross(), across) << box;
    }
}

// Also one that is higher than a page; and a summary alone has none.
TEST_F(Pages, TotalsOfPagesCountEachRowOnce) {
    const struct {
        int height;
        const char* totals;
    } cases[] = {{450, "2 1 0 "}, {1500, "1 0 1 0 1 0 "}};
    for (const auto& [height, totals] : cases) {
        const std::string band = std::to_string(height);
        Report report(compiled(
            "detail(height=" + band +
            ")\r\nsummary(height=700)\r\nfooter(height=20)\r\n"
            "table(column=(type=long name=a))\r\ndata(1,2,3,)\r\n"
            "rectangle(band=detail x=\"0\" y=\"0\" width=\"9\" height=\"" +
            band + "\")\r\ncompute(band=footer name=n expression=\"count(a for page)\" y=\"0\"" + kPlace +
            ")\r\ncompute(band=summary expression=\"count(a for page)\" y=\"0\"" + kPlace + ")\r\n"));
        ASSERT_TRUE(report.pages.make(dc, control::PaperOf(*report.object), [] { return true; }));
        std::string found;
        for (long page = 0; page < report.pages.count(); ++page) {
            control::PageContents contents;
            report.pages.place(dc, page, 1, contents);
            for (const Placed& one : contents.around)
                if (one.item) found += one.look.text + ' ';
        }
        EXPECT_EQ(found, totals) << height;
        std::vector<Placed> placed;
        report.placement.place(dc, report.placement.heights().count() - 1, 0, placed);
        EXPECT_EQ(placed.back().look.text, "0") << "the window's summary isn't on the page of the last row";
    }
}

TEST_F(Pages, AReportWithinAnotherKnowsItsPage) {
    Report outer(compiled(
        "detail(height=2000)\r\ntable(column=(type=long name=a))\r\ndata(1,2,)\r\n"
        "report(band=detail name=inner dataobject=none y=\"10\"" +
        std::string(kPlace) + ")\r\ntext(band=detail name=end text=\"End\" y=\"1900\"" + kPlace + ")\r\n"));
    for (long row = 1; row <= 2; ++row)
        outer.nest(row, "inner",
                   std::make_unique<Report>(compiled("detail(height=16)\r\ntable(column=(type=long name=n))"
                                                     "\r\ndata(1,)\r\ncompute(band=detail "
                                                     "expression=\"page()\" name=p y=\"0\"" +
                                                     std::string(kPlace) + ")\r\n")));
    outer.placement.rowsReordered();
    std::string shown;
    for (const auto& page : pagesOf(outer))
        for (const Placed& one : page)
            if (one.item->name == "p") shown += one.look.text + ' ';
    EXPECT_EQ(shown, "1 3 ");
}

TEST_F(Pages, AReportWithinAnotherSpeaksOfNoRowWhereItHasNone) {
    std::string bands = "header(height=20)\r\nfooter(height=20)\r\ntable(column=(type=long name=n))\r\n";
    for (const char* const band : {"header", "footer", "foreground"})
        bands += "compute(band=" + std::string(band) + " expression=\"getRow()\" y=\"0\"" + kPlace + ")\r\n";
    for (const auto& [data, row] : {std::pair("", "0"), std::pair("data(7,8,)\r\n", "1")}) {
        Report report(compiled(bands + data));
        std::vector<Placed> placed;
        report.place(dc, {}, {}, placed);
        std::erase_if(placed, [](const Placed& one) { return !one.item; });
        ASSERT_EQ(placed.size(), 3u);
        for (const Placed& one : placed) EXPECT_EQ(one.look.text, row);
    }
}

// Its header stands on each page again, and its footer where it ends.
TEST_F(Pages, TotalsOfPagesWithinAnotherReportAreThoseOfItsRowsThere) {
    const auto nested = [&](const std::string& bands, const std::string& data) {
        return std::make_unique<Report>(compiled("table(column=(type=long name=n))\r\n" + bands + data));
    };
    const auto total = [&](const std::string& band) {
        return "compute(band=" + band + " name=total expression=\"count(n for page)\" y=\"2\"" + kPlace +
               ")\r\n";
    };
    const std::string holder =
        "detail(height=20 height.autosize=yes)\r\nreport(band=detail name=inner dataobject=none "
        "height.autosize=yes y=\"2\"" +
        std::string(kPlace) + ")\r\n";
    std::string data = "data(";
    for (int row = 1; row <= 70; ++row) data += std::to_string(row) + ',';
    for (const bool isDeeper : {false, true}) {
        SCOPED_TRACE(isDeeper);
        auto rows = nested(
            "header(height=20)\r\ndetail(height=20)\r\nfooter(height=20)\r\n"
            "group(level=1 header.height=30 trailer.height=0 by=(\"n < 0\"))\r\n",
            data + ")\r\n" + total("header.1") + total("footer") + "column(band=detail id=1 name=n y=\"2\"" +
                kPlace + ")\r\n");
        if (isDeeper) {
            auto between = nested(holder, "data(1,)\r\n");
            between->nest(1, "inner", std::move(rows));
            between->nestedArrived();
            rows = std::move(between);
        }
        Report outer(compiled("table(column=(type=long name=n))\r\n" + holder + "data(1,)\r\n"));
        outer.nest(1, "inner", std::move(rows));
        outer.nestedArrived();
        const auto pages = pagesOf(outer);
        EXPECT_EQ(pages.size(), 2u);
        for (const auto& page : pages) {
            const auto count =
                std::ranges::count(page, "n", [](const Placed& one) { return one.item->name; });
            std::string totals, expected;
            for (const Placed& one : page)
                if (one.item->name == "total")
                    totals += one.look.text + ' ', expected += std::to_string(count) + ' ';
            EXPECT_FALSE(totals.empty());
            EXPECT_EQ(totals, expected);
        }
    }
}

// The band's own height is that of one row.
TEST_F(Pages, AnyBandGrowsWithTheReportInIt) {
    std::string data = "data(";
    for (int row = 1; row <= 100; ++row) data += std::to_string(row) + ',';
    for (const std::string band : {"summary", "trailer.1", "header.1", "detail"}) {
        SCOPED_TRACE(band);
        Report outer(compiled(
            "summary(height=20)\r\ndetail(height=20)\r\ntable(column=(type=long name=a))\r\ndata(1,2,)\r\n"
            "group(level=1 header.height=20 trailer.height=20 by=(\"a\"))\r\nreport(band=" +
            band + " name=inner dataobject=none height.autosize=yes y=\"2\"" + kPlace +
            ")\r\ncolumn(band=detail id=1 name=a y=\"2\"" + kPlace + ")\r\n"));
        for (long row = 1; row <= 2; ++row)
            outer.nest(row, "inner",
                       std::make_unique<Report>(
                           compiled("detail(height=20)\r\ntable(column=(type=long name=n))\r\n" + data +
                                    ")\r\ncolumn(band=detail id=1 name=n y=\"2\"" + kPlace + ")\r\n")));
        outer.nestedArrived();
        int rows = 0, bottom = 0;
        for (const auto& page : pagesOf(outer)) {
            bottom = 0;
            for (const Placed& one : page) {
                if (one.item->name != "n" && (one.item->name != "a" || band == "detail")) continue;
                EXPECT_GE(one.rect.top, bottom);
                bottom = one.rect.bottom;
                rows += one.item->name == "n";
            }
            EXPECT_LE(bottom, outer.pages.paper().height());
        }
        EXPECT_EQ(rows, band == "summary" ? 100 : 200);
    }
}

TEST_F(Pages, AReportInAGroupBandStaysWithTheGroupsValues) {
    Report outer(compiled(
        "detail(height=20)\r\ntable(column=(type=char(9) name=a))\r\ndata(\"A\",\"A\",\"B\",\"B\",)\r\n"
        "group(level=1 header.height=40 trailer.height=0 by=(\"a\"))\r\ncolumn(band=header.1 id=1 "
        "name=title y=\"2\"" +
        std::string(kPlace) + ")\r\nreport(band=header.1 name=inner dataobject=none y=\"20\"" + kPlace +
        ")\r\n"));
    for (const auto& [row, text] : {std::pair(1, "of A"), {3, "of B"}})
        outer.nest(row, "inner",
                   std::make_unique<Report>(
                       compiled("detail(height=16)\r\ntable()\r\ndata()\r\ntext(band=summary name=t text=\"" +
                                std::string(text) + "\" y=\"0\"" + kPlace + ")\r\nsummary(height=16)\r\n")));
    const auto shown = [&] {
        std::string texts;
        for (const auto& page : pagesOf(outer))
            for (const Placed& one : page)
                if (one.item->kind != ZVE_CONTROLKIND::REPORT) texts += one.look.text + ' ';
        return texts;
    };
    outer.nestedArrived();
    EXPECT_EQ(shown(), "A of A B of B ");
    outer.rows->set(3, 1, std::string("A"));
    EXPECT_EQ(shown(), "A of A B of B ");
    outer.rows->remove(1, 1);
    EXPECT_EQ(shown(), "A of A B of B ");
    outer.rows->move(3, 3, 1);
    EXPECT_EQ(shown(), "B of B A of A ");
}

TEST_F(Pages, AReportInAPageHeaderStandsOnEachPage) {
    for (const int y : {2, 15}) {  // the other one stands out of its band
        Report outer(compiled(
            "header(height=20)\r\ndetail(height=900)\r\ntable(column=(type=long name=a))\r\ndata(1,2,)"
            "\r\nreport(band=header name=inner dataobject=none height.autosize=yes y=\"" +
            std::to_string(y) + '"' + std::string(kPlace) + ")\r\ncolumn(band=detail id=1 name=a y=\"2\"" +
            kPlace + ")\r\n"));
        outer.nest(
            1, "inner",
            std::make_unique<Report>(compiled("detail(height=20)\r\ntable(column=(type=long name=n))\r\n"
                                              "data(1,2,3,)\r\ncolumn(band=detail id=1 name=n y=\"2\"" +
                                              std::string(kPlace) + ")\r\n")));
        outer.nestedArrived();
        ASSERT_TRUE(outer.pages.make(dc, control::PaperOf(*outer.object), [] { return true; }));
        ASSERT_EQ(outer.pages.count(), 2);
        for (long page = 0; page < 2; ++page) {
            control::PageContents contents;
            outer.pages.place(dc, page, 1, contents);
            EXPECT_EQ(
                std::ranges::count_if(contents.around,
                                      [](const Placed& one) { return one.item && one.item->name == "n"; }),
                3);
            EXPECT_EQ(contents.rowsArea.top - contents.printed.top, std::max(64, y + 60));
        }
    }
}

// Where all hangs together, a page is cut where it is full, through as little as possible.
TEST(WholeSpans, AreCutOnlyWhereTheyFitOnNoPage) {
    using control::Span;
    const struct {
        std::vector<Span> spans;
        int from, cut;
    } cases[] = {{{{0, 60}, {60, 130}}, 0, 60},
                 {{{0, 90}, {90, 100}}, 0, 100},
                 {{{5, 100}, {10, 60}, {60, 95}, {95, 140}, {95, 140}}, 0, 95},  // a title over columns
                 {{{5, 100}, {10, 60}, {60, 95}, {95, 140}}, 95, 195},
                 {{{5, 40}, {30, 70}, {60, 90}, {80, 120}}, 0, 100},
                 {{{10, 200}}, 0, 100}};
    for (const auto& [spans, from, cut] : cases)
        EXPECT_EQ(control::WholeSpans(spans).cutBetween(from, from + 100, 100), cut)
            << spans.size() << " spans from " << from;
}

TEST_F(Pages, ReportsBesideEachOtherCoverNothingOnAnySheet) {
    const auto report = [](const std::string& name, int x, int width) {
        return "report(band=detail name=" + name +
               " dataobject=none height.autosize=yes y=\"0\" height=\"100\" x=\"" + std::to_string(x) +
               "\" width=\"" + std::to_string(width) + "\")\r\n";
    };
    constexpr int kTable = 200, kWide = 2000;
    Report outer(compiled("detail(height=100)\r\ntable(column=(type=long name=a))\r\ndata(1,)\r\n" +
                          report("chart", 0, kTable) + report("table", kTable, kWide)));
    outer.nest(1, "chart", chart());
    std::string cells;
    for (int x = 0; x < kWide; x += 200)
        cells += "text(band=header text=\"x\" y=\"2\" height=\"16\" width=\"150\" x=\"" + std::to_string(x) +
                 "\" font.face=\"Arial\" font.height=\"-9\")\r\n";
    outer.nest(1, "table",
               std::make_unique<Report>(compiled("header(height=20 color=\"255\")\r\ndetail(height=20)\r\n"
                                                 "table(column=(type=long name=n))\r\ndata(1,)\r\n" +
                                                 cells)));
    outer.nestedArrived();
    ASSERT_TRUE(outer.pages.make(dc, control::PaperOf(*outer.object), [] { return true; }));
    ASSERT_GT(outer.pages.countAcross(), 1);
    for (int across = 1; across <= outer.pages.countAcross(); ++across) {
        control::PageContents contents;
        outer.pages.place(dc, 0, across, contents);
        const auto isBars = [](const Placed& one) { return one.item && one.item->name == "bars"; };
        EXPECT_EQ(std::ranges::count_if(contents.rows, isBars), across == 1) << across;
        for (const Placed& one : contents.rows)
            EXPECT_TRUE(one.item || one.look.textColor != 255 ||
                        (one.rect.left < one.rect.right && one.rect.left - contents.printed.left >= kTable))
                << "its ground begins with the table";
    }
}

// It slides to a short name where one sheet then has room for all of it.
TEST_F(Pages, AWideReportBesideAShortNameHasAllItsTextsOnPaper) {
    constexpr int kAside = 300;
    const auto card = [&](int width) {
        return std::make_unique<Report>(compiled(
            "detail(height=40)\r\ntable(column=(type=char(60) name=a))\r\ndata(\"Ann\",)\r\n"
            "column(band=detail id=1 x=\"0\" width=\"280\" height=\"16\" y=\"0\" font.face=\"Arial\" "
            "font.height=\"-9\")\r\nreport(band=detail name=list dataobject=none height.autosize=yes "
            "slideleft=yes y=\"0\" height=\"16\" width=\"" +
            std::to_string(width) + "\" x=\"" + std::to_string(kAside) + "\")\r\n"));
    };
    for (const int columns : {1, 3, 5})
        for (const bool isWithin : {false, true}) {
            SCOPED_TRACE(std::to_string(columns) + (isWithin ? " within" : ""));
            std::string cells;
            for (int i = 0; i < columns; ++i)
                cells += "text(band=detail text=\"x\" name=cell y=\"2\" height=\"16\" width=\"190\" x=\"" +
                         std::to_string(i * 200) + "\" font.face=\"Arial\" font.height=\"-9\")\r\n";
            std::unique_ptr<Report> outer = card(columns * 200);
            outer->nest(
                1, "list",
                std::make_unique<Report>(compiled(
                    "detail(height=20)\r\ntable(column=(type=long name=n))\r\ndata(1,)\r\n" + cells)));
            outer->nestedArrived();
            if (isWithin) {
                auto around = std::make_unique<Report>(compiled(
                    "detail(height=40)\r\ntable(column=(type=long name=n))\r\ndata(1,)\r\n"
                    "report(band=detail name=card dataobject=none height.autosize=yes x=\"0\" y=\"0\" "
                    "height=\"16\" width=\"500\")\r\n"));
                around->nest(1, "card", std::move(outer));
                around->nestedArrived();
                outer = std::move(around);
            }
            ASSERT_TRUE(outer->pages.make(dc, control::PaperOf(*outer->object), [] { return true; }));
            EXPECT_EQ(outer->pages.countAcross(), columns == 1 ? 1 : 2);
            int whole = 0;
            for (int across = 1; across <= outer->pages.countAcross(); ++across) {
                control::PageContents contents;
                outer->pages.place(dc, 0, across, contents);
                for (const Placed& one : contents.rows) {
                    if (!one.item || one.item->name != "cell") continue;
                    if (!whole) {
                        EXPECT_EQ(one.rect.left - contents.printed.left < kAside, columns < 5);
                    }
                    whole +=
                        one.rect.left >= contents.printed.left && one.rect.right <= contents.printed.right;
                }
            }
            EXPECT_EQ(whole, columns);
        }
}

TEST_F(Pages, AGraphBelowAnotherReportStaysWhole) {
    Report outer(
        compiled("detail(height=200 height.autosize=yes)\r\ntable(column=(type=long name=a))\r\ndata(1,)\r\n"
                 "report(band=detail name=list dataobject=none height.autosize=yes y=\"0\"" +
                 std::string(kPlace) +
                 ")\r\nreport(band=detail name=chart dataobject=none slideup=directlyabove x=\"0\" y=\"20\" "
                 "width=\"180\" height=\"180\")\r\n"));
    const int room = control::PaperOf(*outer.object).height();
    for (int height = room - 220; height <= room + 20; height += 20) {
        outer.nest(1, "list",
                   std::make_unique<Report>(compiled("detail(height=" + std::to_string(height) +
                                                     ")\r\ntable(column=(type=long name=n))"
                                                     "\r\ndata(1,)\r\n")));
        outer.nest(1, "chart", chart());
        outer.nestedArrived();
        int charts = 0;
        for (const auto& page : pagesOf(outer))
            for (const Placed& one : page) {
                if (one.item->name != "bars") continue;
                ++charts;
                EXPECT_GE(one.rect.top, outer.pages.paper().margins.top) << height;
                EXPECT_LE(one.rect.bottom, outer.pages.paper().margins.top + room) << height;
            }
        EXPECT_EQ(charts, 1) << height;
    }
}

TEST_F(Pages, NoPageIsForEmptyRoom) {
    const int room = control::PaperOf(*compiled("detail(height=60)\r\ntable()")).height();
    for (int lines = 1; lines <= 90; ++lines) {
        Report report(
            compiled("detail(height=60 height.autosize=yes)\r\ntable(column=(type=char(9999) name=a))"
                     "\r\ncolumn(band=detail id=1 name=a y=\"2\" height.autosize=yes" +
                     std::string(kPlace) + ")\r\n"));
        std::string text = "a";
        for (int line = 1; line < lines; ++line) text += "\na";
        report.rows->set(report.rows->insert(0), 1, text);
        report.rows->set(report.rows->insert(0), 1, std::string("next"));
        const auto pages = pagesOf(report);
        for (const auto& page : pages) {
            ASSERT_FALSE(page.empty()) << lines;
            EXPECT_FALSE(page.front().look.text.empty()) << lines;
            EXPECT_LE(page.back().rect.bottom, room + 100);
        }
    }
}

TEST_F(Pages, NoPageIsForAnEmptySummary) {
    std::string data = "data(";
    for (int row = 1; row <= 60; ++row) data += std::to_string(row) + ',';
    const std::string total = "text(band=summary name=t text=\"T\" y=\"2\"" + std::string(kPlace) + ")\r\n";
    for (const std::string& summary : {std::string(), total}) {
        Report report(
            compiled("detail(height=20)\r\nsummary(height=1100)\r\ntable(column=(type=long name=n))\r\n" +
                     data + ")\r\ncolumn(band=detail id=1 name=n y=\"2\"" + kPlace + ")\r\n" + summary));
        std::size_t filled = 0;
        const auto pages = pagesOf(report);
        for (const auto& page : pages) filled += !page.empty();
        EXPECT_EQ(filled, pages.size());
        EXPECT_EQ(pages.size(), summary.empty() ? 2u : 3u);
    }
}

TEST_F(Pages, ASummaryAloneHasItsOwnPageAroundIt) {
    std::string data = "data(";
    for (int row = 1; row <= 30; ++row) data += std::to_string(row) + ',';
    Report report(
        compiled("detail(height=20)\r\nsummary(height=900)\r\nfooter(height=20)\r\n"
                 "table(column=(type=long name=n))\r\n" +
                 data + ")\r\ncompute(band=footer expression=\"n * 10 + page()\" y=\"2\"" + kPlace +
                 ")\r\ntext(band=summary text=\"T\" y=\"2\"" + kPlace + ")\r\n"));
    pagesOf(report);
    std::string pages;
    for (const long row : {30, 31}) {
        std::vector<Placed> placed;
        report.placement.placeBand(dc, report.plan.footer, row, 0, placed);
        pages += placed.back().look.text + ' ';
    }
    EXPECT_EQ(pages, "301 302 ");
}

TEST_F(Pages, EachNewspaperColumnHasItsHeadings) {
    std::string data = "data(";
    for (int row = 1; row <= 80; ++row) data += std::to_string(row) + ',';
    // A title that is wider than a column stands there once, whether it says so or not.
    for (const std::string title : {"hidesnaked=1", ""}) {
        Report report(Report::Object(zveCompile(
            "release 9;\r\nzevoform(units=1 print.paper.size=9 print.columns=2 print.columns.width=200)\r\n"
            "header(height=20)\r\ndetail(height=20)\r\ntable(column=(type=long name=n))\r\n" +
            data + ")\r\ntext(band=header name=title text=\"T\" " + title +
            " border=\"2\" x=\"0\" y=\"2\" width=\"600\" height=\"16\")\r\n"
            "footer(height=20)\r\nrectangle(band=footer x=\"0\" y=\"2\" width=\"600\" height=\"16\")\r\n"
            "text(band=header name=head text=\"N\" y=\"2\"" +
            kPlace + ")\r\ncolumn(band=detail id=1 name=n y=\"2\"" + kPlace + ")\r\n")));
        ASSERT_TRUE(report.pages.make(dc, control::PaperOf(*report.object), [] { return true; }));
        ASSERT_EQ(report.pages.count(), 1);
        control::PageContents contents;
        report.pages.place(dc, 0, 1, contents);
        std::string heads;
        for (const Placed& one : contents.around)
            if (one.item && !one.item->name.empty())
                heads += one.item->name + ' ' + std::to_string(one.rect.left) + ' ';
        EXPECT_EQ(heads, "title 0 head 0 head 200 ");
    }
}

TEST_F(Pages, HeadersThatStandThereAgainKeepTheReportsInThem) {
    std::string data;
    for (int row = 1; row <= 100; ++row) data += std::to_string(row) + ',';
    const std::string report = " dataobject=none height.autosize=yes y=\"2\"" + std::string(kPlace) + ")\r\n";
    Report outer(
        compiled("detail(height=20 height.autosize=yes)\r\ntable(column=(type=long name=a))\r\ndata(1,)"
                 "\r\nreport(band=detail name=inner" +
                 report));
    auto inner = std::make_unique<Report>(
        compiled("header(height=40)\r\ndetail(height=20)\r\ntable(column=(type=long name=n))\r\ndata(" +
                 data + ")\r\nreport(band=header name=key" + report +
                 "column(band=detail id=1 name=n y=\"2\"" + kPlace + ")\r\n"));
    inner->nest(1, "key",
                std::make_unique<Report>(compiled("detail(height=20)\r\ntable(column=(type=long name=k))\r\n"
                                                  "data(7,)\r\ncolumn(band=detail id=1 name=k y=\"2\"" +
                                                  std::string(kPlace) + ")\r\n")));
    inner->nestedArrived();
    outer.nest(1, "inner", std::move(inner));
    outer.nestedArrived();
    const auto pages = pagesOf(outer);
    ASSERT_GT(pages.size(), 1u);
    for (const auto& page : pages)
        EXPECT_EQ(std::ranges::count_if(page, [](const Placed& one) { return one.item->name == "k"; }), 1);
}

TEST_F(Pages, ReportsWithoutNamesKeepTheirOwnRows) {
    const std::string control = "report(band=detail dataobject=none" + std::string(kPlace) + " y=\"";
    Report outer(compiled("detail(height=60)\r\ntable(column=(type=long name=a))\r\ndata(1,)\r\n" + control +
                          "0\")\r\n" + control + "30\")\r\n"));
    for (const Item& item : outer.plan.detail.items)
        outer.nest(1, item.name,
                   std::make_unique<Report>(
                       compiled("detail(height=16)\r\ntable(column=(type=long name=n))\r\ndata(" +
                                std::to_string(item.usual().place.top) +
                                ",)\r\ncolumn(band=detail id=1 name=n y=\"0\"" + kPlace + ")\r\n")));
    outer.nestedArrived();
    std::string shown;
    const auto pages = pagesOf(outer);
    for (const Placed& one : pages.front())
        if (one.item->name == "n") shown += one.look.text + ' ';
    EXPECT_EQ(shown, "0 30 ");
}

}  // namespace
