#include <gtest/gtest.h>

#include <map>

#include "control/report.h"
#include "win32/win32.h"

namespace {

using control::Placed;
using control::Report;

constexpr const char* kPlace = " x=\"0\" width=\"150\" height=\"16\" font.face=\"Arial\" font.height=\"-9\" ";

class Layout : public testing::Test {
  protected:
    ~Layout() override { ReleaseDC(nullptr, dc); }

    static Report::Object compiled(const std::string& source) {
        return Report::Object(zveCompile("release 9;\r\nzevoform(units=1 print.paper.size=9)\r\n" + source));
    }

    std::vector<std::vector<Placed>> pagesOf(Report& report) const {
        EXPECT_TRUE(report.pages.make(dc, control::PaperOf(*report.object), [] { return true; }));
        std::vector<std::vector<Placed>> pages;
        for (long page = 0; page < report.pages.count(); ++page) {
            control::PageContents contents;
            report.pages.place(dc, page, 1, contents);
            std::erase_if(contents.rows, [](const Placed& one) { return !one.item; });
            pages.push_back(std::move(contents.rows));
        }
        return pages;
    }

    const HDC dc = GetDC(nullptr);
};

// Each column may grow, and slides up to where others left room; the one aside slides to the left.
TEST_F(Layout, WhatSlidesTakesThePlaceOfWhatIsEmpty) {
    const std::string column = "column(band=detail height.autosize=yes";
    const struct {
        const char* values;
        std::vector<std::pair<std::string, int>> tops;
        int height;
    } cases[] = {{"\"a\",\"b\",\"c\"", {{"a", 2}, {"b", 22}, {"c", 42}}, 62},
                 {"\"a\",\"\",\"c\"", {{"a", 2}, {"c", 22}}, 42},
                 {"\"\",\"\",\"c\"", {{"c", 2}}, 22},
                 {"\"a\",\"b\",\"\"", {{"a", 2}, {"b", 22}}, 42}};
    for (const auto& [values, tops, height] : cases) {
        SCOPED_TRACE(values);
        Report report(compiled(
            "detail(height=62 height.autosize=yes)\r\ntable(column=(type=char(9) name=a)column=(type=char(9) "
            "name=b)column=(type=char(9) name=c))\r\ndata(" +
            std::string(values) + ",)\r\n" + column + " id=1 name=a y=\"2\"" + kPlace + ")\r\n" + column +
            " id=2 name=b y=\"22\" slideup=directlyabove" + kPlace + ")\r\n" + column +
            " id=3 name=c y=\"42\" slideup=directlyabove" + kPlace + ")\r\n"));
        std::vector<Placed> placed;
        report.placement.place(dc, 0, 0, placed);
        std::vector<std::pair<std::string, int>> found;
        for (const Placed& one : placed)
            if (one.item && one.rect.top < one.rect.bottom) found.emplace_back(one.look.text, one.rect.top);
        EXPECT_EQ(found, tops);
        EXPECT_EQ(report.placement.settle(dc, 0), height);
    }
}

TEST_F(Layout, AGroupThatGoesOnHasItsHeaderOnEachPage) {
    std::string data;
    for (int row = 1; row <= 100; ++row) data += std::to_string(row) + (row < 70 ? ",1," : ",2,");
    Report report(
        compiled("detail(height=20)\r\ntable(column=(type=long name=n)column=(type=long name=g))\r\n"
                 "group(level=1 header.height=30 trailer.height=0 by=(\"g\"))\r\ndata(" +
                 data + ")\r\ncolumn(band=header.1 id=2 name=g y=\"2\"" + kPlace +
                 ")\r\ncolumn(band=detail id=1 name=n y=\"2\"" + kPlace + ")\r\n"));
    const auto pages = pagesOf(report);
    ASSERT_GT(pages.size(), 1u);
    int next = 1;
    for (const auto& page : pages) {
        EXPECT_EQ(page.front().item->name, "g");
        EXPECT_EQ(page.front().look.text, next < 70 ? "1" : "2");
        for (const Placed& one : page) next += one.item->name == "n" && one.look.text == std::to_string(next);
        EXPECT_LE(page.back().rect.bottom, report.pages.paper().height());
    }
    EXPECT_EQ(next, 101);
}

TEST_F(Layout, AReportWithinAnotherHasItsHeadersOnEachPage) {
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

TEST_F(Layout, TextsHigherThanAPageAreCutBetweenTheirLines) {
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

TEST_F(Layout, PagesBesideEachOtherCutNoColumn) {
    std::string columns;
    for (int x = 0; x < 2000; x += 160)
        columns += "text(band=detail name=t" + std::to_string(x) + " text=\"t\" x=\"" + std::to_string(x) +
                   "\" y=\"0\" width=\"150\" height=\"16\" font.face=\"Arial\" font.height=\"-9\")\r\n";
    const std::string row = "detail(height=20)\r\ntable(column=(type=long name=a))\r\ndata(1,)\r\n";
    for (const bool isWithin : {false, true}) {
        auto alone = std::make_unique<Report>(compiled(row + columns));
        Report outer(compiled(row + "report(band=detail name=inner dataobject=none y=\"0\"" + kPlace + ")"));
        Report& report = isWithin ? outer : *alone;
        if (isWithin) outer.nest(1, "inner", std::move(alone));
        ASSERT_TRUE(report.pages.make(dc, control::PaperOf(*report.object), [] { return true; }));
        ASSERT_EQ(report.pages.countAcross(), 3);
        control::PageContents contents;
        int whole = 0;
        for (int across = 1; across <= 3; ++across) {
            report.pages.place(dc, 0, across, contents);
            for (const Placed& one : contents.rows) {
                if (!one.item || one.inner || one.rect.right <= 0 || one.rect.left >= contents.rowsArea.right)
                    continue;
                EXPECT_TRUE(one.rect.left >= 0 && one.rect.right <= contents.rowsArea.right)
                    << one.item->name;
                ++whole;
            }
        }
        EXPECT_EQ(whole, 13);
    }
}

// Of a crosstab each says which rows and columns it shows.
TEST_F(Layout, PagesBesideEachOtherBeginWithTheHeadingsOfACrosstab) {
    constexpr int kMonths = 24, kWidth = 70;
    std::string columns, controls, data = "\"North\"";
    const auto place = [](int x, int width) {
        return " x=\"" + std::to_string(x) + "\" width=\"" + std::to_string(width) +
               "\" y=\"0\" height=\"16\" font.face=\"Arial\" font.height=\"-9\")\r\n";
    };
    const auto left = [&](int month) { return 100 + month * (kWidth + 5); };
    for (int month = 0; month < kMonths; ++month) {
        const std::string number = std::to_string(month + 1);
        columns += "column=(type=long name=v" + number + ")";
        data += ',' + number;
        controls += "column(band=detail name=v" + number + " id=" + std::to_string(month + 2) +
                    place(left(month), kWidth);
    }
    for (int year : {0, 1})
        controls += "text(band=header alignment=1 text=\"202" + std::to_string(year) + '"' +
                    place(left(12 * year), left(12) - left(0) - 5);
    Report report(compiled(
        "header(height=20)\r\ndetail(height=20)\r\ntable(column=(type=char(9) name=region)" + columns +
        " crosstabdata=\"char(9)\" crosstabdata(1)=\"long\")\r\ndata(" + data +
        ",)\r\ncolumn(band=detail name=region id=1" + place(0, 90) + controls +
        "crosstab(band=foreground columns=\"n\" rows=\"r\" values=\"count(n)\" sourcenames=\"r, n\")"));
    report.object->object.need(zve::Section::OBJECT).set("processing", "4");
    report.planAnew();
    ASSERT_TRUE(report.pages.make(dc, control::PaperOf(*report.object), [] { return true; }));
    ASSERT_GT(report.pages.countAcross(), 2);
    int next = 1;
    for (int across = 1; across <= report.pages.countAcross(); ++across) {
        control::PageContents contents;
        report.pages.place(dc, 0, across, contents);
        std::string years, expected;
        for (const Placed& one : contents.around)
            if (one.item) years += one.look.text + ' ';
        std::string first;
        for (const Placed& one : contents.rows) {
            if (!one.item) continue;
            EXPECT_GE(one.rect.left, contents.printed.left);
            EXPECT_LE(one.rect.right, contents.printed.right);
            if (first.empty()) {
                first = one.look.text;
                continue;
            }
            EXPECT_EQ(one.look.text, std::to_string(next));
            const std::string year = next++ <= 12 ? "2020 " : "2021 ";
            if (!expected.ends_with(year)) expected += year;
        }
        EXPECT_EQ(first, "North");
        EXPECT_EQ(years, expected);
    }
    EXPECT_EQ(next, kMonths + 1);
}

TEST_F(Layout, APageBesideAnotherIsLeftOutWhereNothingStandsOnIt) {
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

// Also one that is higher than a page; and a summary alone has none.
TEST_F(Layout, TotalsOfPagesCountEachRowOnce) {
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

TEST_F(Layout, AReportWithinAnotherKnowsItsPage) {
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

std::string Row(const std::string& texts) {
    return "detail(height=20)\r\ntable(column=(type=decimal(2) name=n)column=(type=char(20) name=phone))\r\n"
           "data(" +
           texts + ")\r\n";
}

TEST_F(Layout, WhatHasNoValueSaysNothing) {
    const std::string format = " format=\"#,##0.00;[red]-#,##0.00\"", four = " format=\"0;-0;zero;none\"";
    Report report(
        compiled(Row("null,\"\",") + "column(band=detail id=1 name=n y=\"0\"" + format + kPlace +
                 ")\r\ncolumn(band=detail id=1 name=n4 y=\"0\"" + four + kPlace +
                 ")\r\ncompute(band=detail name=c expression=\"n * 2\" y=\"0\"" + format + kPlace +
                 ")\r\ncompute(band=detail name=c4 expression=\"n * 2\" y=\"0\"" + four + kPlace +
                 ")\r\ncolumn(band=detail id=2 name=phone y=\"0\" editmask.mask=\"(###) ###-####\"" + kPlace +
                 ")\r\n"));
    std::vector<Placed> placed;
    report.placement.place(dc, 0, 0, placed);
    std::map<std::string, std::string> texts;
    for (const Placed& one : placed)
        if (one.item) texts[one.item->name] = one.look.text;
    const std::map<std::string, std::string> expected{
        {"n", ""}, {"n4", "none"}, {"c", ""}, {"c4", "none"}, {"phone", ""}};
    EXPECT_EQ(texts, expected);
}

// The band's own height is that of one row.
TEST_F(Layout, AnyBandGrowsWithTheReportInIt) {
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

TEST_F(Layout, NoRowCoversWhatStandsOutOfTheOneBefore) {
    for (const bool pictureGrows : {true, false}) {
        Report report(compiled(
            "detail(height=20 height.autosize=yes)\r\n"
            "table(column=(type=char(50) name=a)column=(type=char(50) name=b))\r\n"
            "data(\"a text that needs several lines in its field\",\"\",\"next\",\"\",)\r\n"
            "column(band=detail id=1 name=a y=\"2\" height.autosize=yes x=\"0\" width=\"60\" height=\"16\" "
            "font.face=\"Arial\" font.height=\"-9\")\r\n"
            "column(band=detail id=2 name=b y=\"2\" bitmapname=yes x=\"70\" width=\"40\" height=\"200\" " +
            std::string(pictureGrows ? "height.autosize=yes" : "") + ")\r\n"));
        const int next = report.placement.settle(dc, 0);
        std::vector<Placed> placed;
        report.placement.place(dc, 0, 0, placed);
        for (const Placed& one : placed)
            EXPECT_TRUE(!one.item || !one.item->grows || one.rect.bottom <= next) << one.item->name;
        EXPECT_GT(next, pictureGrows ? 200 : 40);
    }
}

TEST_F(Layout, AReportInAGroupBandStaysWithTheGroupsValues) {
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

TEST_F(Layout, AReportInAPageHeaderStandsOnEachPage) {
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

TEST_F(Layout, ReportsBesideEachOtherCoverNothingOnAnySheet) {
    const auto report = [](const std::string& name, int x, int width) {
        return "report(band=detail name=" + name +
               " dataobject=none height.autosize=yes y=\"0\" height=\"100\" x=\"" + std::to_string(x) +
               "\" width=\"" + std::to_string(width) + "\")\r\n";
    };
    constexpr int kTable = 200, kWide = 2000;
    Report outer(compiled("detail(height=100)\r\ntable(column=(type=long name=a))\r\ndata(1,)\r\n" +
                          report("chart", 0, kTable) + report("table", kTable, kWide)));
    auto chart = std::make_unique<Report>(
        compiled("detail(height=0)\r\ntable(column=(type=long name=n))\r\ndata(1,)\r\n"
                 "graph(band=background name=bars graphtype=7 category=\"n\" values=\"n\" x=\"0\" y=\"0\" "
                 "width=\"100\" height=\"100\")"));
    chart->object->object.need(zve::Section::OBJECT).set("processing", "3");
    chart->planAnew();
    outer.nest(1, "chart", std::move(chart));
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

TEST_F(Layout, NoPageIsForEmptyRoom) {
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

TEST_F(Layout, NoPageIsForAnEmptySummary) {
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

TEST_F(Layout, ASummaryAloneHasItsOwnPageAroundIt) {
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

TEST_F(Layout, EachNewspaperColumnHasItsHeadings) {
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

}  // namespace
