#include "layout.h"

#include <fstream>
#include <map>
#include <set>

#include "newobject/newobject.h"
#include "tests/temporary_folder.h"

namespace {

using control::Placed;
using control::Report;

// Each column may grow, and slides up to where others left room; the one aside slides to the left.
TEST_F(Layout, WhatSlidesTakesThePlaceOfWhatIsEmpty) {
    const std::string column = "column(band=detail height.autosize=yes";
    const struct {
        const char* values;
        std::vector<std::pair<std::string, int>> tops;
        int height;
        const char* frame = "";
    } cases[] = {{"\"a\",\"b\",\"c\"", {{"a", 2}, {"b", 22}, {"c", 42}}, 62},
                 {"\"a\",\"\",\"c\"", {{"a", 2}, {"c", 22}}, 42},
                 {"\"a\",\"\",\"c\"", {{"a", 2}, {"", 22}, {"c", 42}}, 62, " border=\"2\""},
                 {"\"\",\"\",\"c\"", {{"c", 2}}, 22},
                 {"\"a\",\"b\",\"\"", {{"a", 2}, {"b", 22}}, 42}};
    for (const auto& [values, tops, height, frame] : cases) {
        SCOPED_TRACE(values);
        Report report(compiled(
            "detail(height=62 height.autosize=yes)\r\ntable(column=(type=char(9) name=a)column=(type=char(9) "
            "name=b)column=(type=char(9) name=c))\r\ndata(" +
            std::string(values) + ",)\r\n" + column + " id=1 name=a y=\"2\"" + kPlace + ")\r\n" + column +
            " id=2 name=b y=\"22\" slideup=directlyabove" + kPlace + frame + ")\r\n" + column +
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

TEST_F(Layout, TheRowsOfANewFormStandStillBesideEmptyFields) {
    const ZVE_NEWCOLUMN columns[] = {{"name", 0, 90}, {"notes"}, {"town", 0, 90}};
    std::string error;
    const std::string source = zveSyntaxFromDescription(columns, {}, {}, "style(type=form)", error);
    Report report{Report::Object(zveCompile(source + "data(\"Zoe\",\"Hi\",\"Ulm\",\"\",\"\",\"Ulm\",)\r\n"))};
    std::map<std::string, std::set<int>> tops;
    for (const long row : {0, 1}) {
        std::vector<Placed> placed;
        report.placement.place(dc, row, 0, placed);
        for (const Placed& one : placed)
            if (one.item) tops[one.item->name].insert(one.rect.top);
    }
    ASSERT_EQ(tops.size(), 6U) << error;
    for (const auto& [name, found] : tops) EXPECT_EQ(found.size(), 1U) << name;
}

// Wherever it stands: fields of the other column may end a little lower.
TEST_F(Layout, TheRowsOfANewFormKeepTheirDistanceFromALongText) {
    constexpr int kColumns = 14;
    for (int notes = 0; notes < kColumns / 2 - 1; ++notes) {
        std::vector<ZVE_NEWCOLUMN> columns;
        std::string error, values;
        for (int i = 0; i < kColumns; ++i)
            columns.push_back({"c" + std::to_string(i), 0, std::uint16_t(i == notes ? 0 : 20)});
        const std::string source = zveSyntaxFromDescription(columns, {}, {}, "style(type=form)", error);
        for (const char* text : {"Hi", "1~n2~n3~n4~n5~n6~n7"})
            for (int i = 0; i < kColumns; ++i) values += '"' + std::string(i == notes ? text : "a") + "\",";
        Report report{Report::Object(zveCompile(source + "data(" + values + ")\r\n"))};
        std::set<int> distances;
        for (const long row : {0, 1}) {
            std::vector<Placed> placed;
            report.placement.place(dc, row, 0, placed);
            const auto rect = [&](int column) {
                const std::string name = "c" + std::to_string(column);
                return std::ranges::find_if(
                           placed, [&](const Placed& one) { return one.item && one.item->name == name; })
                    ->rect;
            };
            distances.insert(rect(notes + 1).top - rect(notes).bottom);
        }
        EXPECT_EQ(distances.size(), 1U) << notes;
    }
}

// A field beside it that is empty leaves its place also there.
TEST_F(Layout, WhatSlidesStandsAsNearToALongTextAsToAShortOne) {
    std::set<int> distances;
    for (const std::string remark : {"1", "1~n2", "1~n2~n3"}) {
        const std::string growing = "column(band=detail height.autosize=yes width=\"80\"";
        Report report(
            compiled("detail(height=90 height.autosize=yes)\r\ntable(column=(type=char(9) name=a)"
                     "column=(type=char(9) name=b)column=(type=char(9) name=c))\r\ndata(\"" +
                     remark + "\",\"\",\"c\",)\r\n" + growing + " id=1 x=\"2\" y=\"2\" height=\"16\")\r\n" +
                     growing + " id=2 x=\"90\" y=\"2\" height=\"60\")\r\n" + growing +
                     " id=3 x=\"2\" y=\"64\" height=\"16\" slideup=allabove)\r\n"));
        std::vector<Placed> placed;
        report.placement.place(dc, 0, 0, placed);
        std::erase_if(placed, [](const Placed& one) { return !one.item; });
        ASSERT_EQ(placed.size(), 3U);
        distances.insert(placed[2].rect.top - placed[0].rect.bottom);
    }
    EXPECT_EQ(distances.size(), 1U);
}

TEST_F(Layout, ALongTextGrowsIntoTheRoomBesideAPicture) {
    constexpr int kBelow = 90;
    Report report(compiled(
        "detail(height=110 height.autosize=yes)\r\ntable(column=(type=char(9) name=a)column=(type=char(9) "
        "name=b))\r\ndata(\"1~n2~n3\",\"b\",)\r\n"
        "rectangle(band=detail x=\"90\" y=\"2\" width=\"80\" height=\"80\")\r\n"
        "column(band=detail id=1 height.autosize=yes x=\"2\" y=\"2\" width=\"80\" height=\"16\")\r\n"
        "column(band=detail id=2 x=\"2\" y=\"" +
        std::to_string(kBelow) + "\" width=\"80\" height=\"16\" slideup=allabove)\r\n"));
    std::vector<Placed> placed;
    report.placement.place(dc, 0, 0, placed);
    EXPECT_EQ(placed.back().rect.top, kBelow);
}

TEST_F(Layout, ADateThatHasNoRoomIsNoOther) {
    const struct {
        const char *format, *width, *shown;
    } cases[] = {
        {"yyyy-mm-dd", "20", "##"}, {"d. mmmm yyyy", "95", "31. December..."}, {"mmmm", "30", "De..."}};
    for (const auto& [format, width, shown] : cases) {
        Report report(compiled(
            "detail(height=20)\r\ntable(column=(type=date name=day))\r\ndata(2026-12-31,)\r\n"
            "column(band=detail id=1 name=day x=\"0\" y=\"0\" height=\"16\" width=\"" +
            std::string(width) + "\" format=\"" + format + "\" font.face=\"Arial\" font.height=\"-9\")\r\n"));
        std::vector<Placed> placed;
        report.placement.place(dc, 0, 0, placed);
        report.placement.breakText(dc, placed.back());
        EXPECT_EQ(placed.back().look.lines, std::vector<std::string>{shown}) << format;
    }
}

TEST_F(Layout, ATextOfTheRowsThatHasNoRoomEndsInASign) {
    const std::string place =
        " x=\"0\" y=\"0\" height=\"16\" width=\"80\" font.face=\"Arial\" font.height=\"-9\")\r\n";
    const std::pair<std::string, std::string> cases[] = {
        {"column(band=detail id=1 name=a", "Historical So..."},
        {"column(band=detail id=1 name=a height.autosize=yes", "Historical Society"},
        {"compute(band=detail expression=\"a\" name=b", "Historical So..."},
        {"text(band=detail text=\"Historical Society\" name=c", "Historical Socie"}};
    for (const auto& [control, shown] : cases) {
        Report report(
            compiled("detail(height=20 height.autosize=yes)\r\ntable(column=(type=char(40) name=a))\r\n"
                     "data(\"Historical Society\",)\r\n" +
                     control + place));
        std::vector<Placed> placed;
        report.placement.place(dc, 0, 0, placed);
        report.placement.breakText(dc, placed.back());
        std::string lines;
        for (const std::string& line : placed.back().look.lines) lines += (lines.empty() ? "" : " ") + line;
        EXPECT_EQ(lines, shown) << control;
    }
}

TEST_F(Layout, WhatSlidesToALongTextStandsBehindAllThatShowsOfIt) {
    constexpr int kGap = 8, kBeside = 230;
    const struct {
        const char *street, *height;
        bool staysAside;
    } cases[] = {{"Elm St 5", "16", false},
                 {"Theodor-von-Dalberg-Promenade 117b, 63739 Aschaffenburg", "16", true},
                 {"Theodor-von-Dalberg-Promenade 117b, 63739 Aschaffenburg", "32", false}};
    const std::string font = " y=\"0\" font.face=\"Arial\" font.height=\"-9\" ";
    for (const auto& [street, height, staysAside] : cases) {
        Report report(
            compiled("detail(height=40)\r\ntable(column=(type=char(60) name=a)column=(type=char(9) "
                     "name=b))\r\ndata(\"" +
                     std::string(street) + "\",\"Ulm\",)\r\ncolumn(band=detail id=1 name=a x=\"0\" width=\"" +
                     std::to_string(kBeside - kGap) + "\" height=\"" + height + "\"" + font +
                     ")\r\ncolumn(band=detail id=2 name=b slideleft=yes x=\"" + std::to_string(kBeside) +
                     "\" width=\"60\" height=\"16\"" + font + ")\r\n"));
        std::vector<Placed> placed;
        report.placement.place(dc, 0, 0, placed);
        EXPECT_EQ(placed.back().rect.left == kBeside, staysAside) << street << ", " << height;
    }
}

// The list is drawn beside the first line, and its rows reach the second one.
TEST_F(Layout, AReportSlidesOverNoFieldThatShowsItsPlace) {
    constexpr int kAside = 300, kEnd = 280;
    const std::string opaque = " background.mode=\"2\" background.color=";
    const struct {
        std::string first, second;
        const char* texts;
        int noFartherThan, atLeast;
    } cases[] = {{"", "", "\"Ann\",\"Ulm\"", 100, kAside - kEnd},
                 {"", "", "\"Ann\",\"Market Harborough on Tyne\"", kAside - 1, 140},
                 {"", "", "\"\",\"\"", 0, 0},
                 {" border=\"2\"", "", "\"Ann\",\"Ulm\"", kAside, kAside},
                 {" border=\"2\"", "", "\"\",\"\"", kAside, kAside},
                 {"", " border=\"2\"", "\"Ann\",\"Ulm\"", kAside, kAside},
                 {opaque + "\"255\"", "", "\"\",\"Ulm\"", kAside, kAside},
                 {opaque + "\"16777215\"", "", "\"Ann\",\"Ulm\"", 100, kAside - kEnd},
                 {"", " border=\"2\" slideup=allabove", "\"Ann\",\"Ulm\"", 100, kAside - kEnd}};
    for (const auto& [first, second, texts, noFartherThan, atLeast] : cases) {
        SCOPED_TRACE(first + " / " + second + " / " + texts);
        const auto field = [&](const char* id, const char* y, const std::string& look) {
            return "column(band=detail id=" + std::string(id) + " x=\"0\" width=\"" + std::to_string(kEnd) +
                   "\" height=\"16\" font.face=\"Arial\" font.height=\"-9\" y=\"" + y + "\"" + look + ")\r\n";
        };
        Report outer(
            compiled("detail(height=60)\r\ntable(column=(type=char(60) name=a)"
                     "column=(type=char(60) name=b))\r\ndata(" +
                     std::string(texts) + ",)\r\n" + field("1", "0", first) + field("2", "24", second) +
                     "report(band=detail name=list dataobject=none height.autosize=yes slideleft=yes "
                     "y=\"0\" height=\"16\" width=\"900\" x=\"" +
                     std::to_string(kAside) + "\")\r\n"));
        outer.nest(1, "list",
                   std::make_unique<Report>(compiled(
                       "detail(height=20)\r\ntable(column=(type=long name=n))\r\ndata(1,2,3,)\r\n")));
        outer.nestedArrived();
        std::vector<Placed> placed;
        outer.placement.place(dc, 0, 0, placed);
        const auto list = std::ranges::find_if(
            placed, [](const Placed& one) { return one.item && one.item->name == "list"; });
        ASSERT_NE(list, placed.end());
        EXPECT_LE(list->rect.left, noFartherThan);
        EXPECT_GE(list->rect.left, atLeast);
    }
}

// As on a label whose lines were drawn for a smaller one.
TEST_F(Layout, ALargeFontLeavesEachTextInItsLineAndTheRoomBesideIt) {
    constexpr int kHeight = 36, kEnd = 200;
    const std::string look = " height=\"16\" height.autosize=yes font.face=\"Arial\" font.height=\"-14\" ";
    Report report(compiled(
        "detail(height=" + std::to_string(kHeight) +
        ")\r\ntable(column=(type=char(60) name=name)column=(type=char(9) name=code)column=(type=char(60) "
        "name=town))\r\ndata(\"Ann\",\"M1\",\"Market Harborough\",)\r\n"
        "column(band=detail id=1 name=name x=\"0\" y=\"0\" width=\"200\"" +
        look + ")\r\ncolumn(band=detail id=2 name=code slideup=allabove x=\"0\" y=\"18\" width=\"90\"" +
        look +
        ")\r\ncolumn(band=detail id=3 name=town slideup=allabove slideleft=yes x=\"95\" y=\"18\" width=\"" +
        std::to_string(kEnd - 95) + "\"" + look + ")\r\n"));
    std::vector<Placed> placed;
    report.placement.place(dc, 0, 0, placed);
    for (const Placed& one : placed) EXPECT_LE(one.rect.bottom, kHeight) << one.look.text;
    EXPECT_LT(placed.back().rect.left, 95);
    EXPECT_EQ(placed.back().rect.right, kEnd);
}

// It would be too high where its room has slid along with it.
TEST_F(Layout, ATownThatFitsOnlyIntoTheRoomThatItLeftTakesThat) {
    const std::string look =
        " height=\"16\" height.autosize=yes slideup=allabove font.face=\"Arial\" "
        "font.height=\"-9\" ";
    Report report(compiled(
        "detail(height=36)\r\ntable(column=(type=char(9) name=code)column=(type=char(60) name=town)"
        "column=(type=char(60) name=land))\r\ndata(\"M1\",\"Market Harborough on Tyne\",\"England\",)\r\n"
        "column(band=detail id=1 name=code x=\"0\" y=\"0\" width=\"90\"" +
        look + ")\r\ncolumn(band=detail id=2 name=town slideleft=yes x=\"95\" y=\"0\" width=\"120\"" + look +
        ")\r\ncolumn(band=detail id=3 name=land x=\"0\" y=\"18\" width=\"90\"" + look + ")\r\n"));
    std::vector<Placed> placed;
    report.placement.place(dc, 0, 0, placed);
    EXPECT_EQ(placed[2].rect.right, 215) << placed[2].look.text;
    EXPECT_EQ(placed.back().rect.top, 18) << placed.back().look.text;
}

TEST_F(Layout, FindsPicturesBesideTheObject) {
    const TemporaryFolder folder;
    const std::string logo = folder / "logo.png", inner = folder / "art/logo.png",
                      whole = folder / "whole.srz";
    std::filesystem::create_directory(folder / "art");
    for (const std::string& file : {logo, inner}) std::ofstream(file) << "picture";
    std::ofstream(whole) << "release 9;\r\nzevoform(units=1)\r\ndetail(height=62)\r\n"
                            "table(column=(type=char(9) name=a))\r\ndata(\"logo.png\",)\r\n"
                            "column(band=detail id=1 name=a bitmapname=yes y=\"0\""
                         << kPlace << ")\r\nbitmap(band=detail name=b filename=\"logo.png\" y=\"20\""
                         << kPlace << ")\r\nbitmap(band=detail name=c filename=\"none.png\" y=\"40\""
                         << kPlace << ")\r\nbitmap(band=detail name=d filename=\"/gone/logo.png\" y=\"40\""
                         << kPlace << ")\r\nbitmap(band=detail name=e filename=\"other/logo.png\" y=\"40\""
                         << kPlace
                         << ")\r\nbitmap(band=detail name=f filename=\"/gone/art/logo.png\" y=\"40\""
                         << kPlace << ")\r\n";
    Report report(Report::Object(zveCreateFromEntryName(whole)));
    std::vector<Placed> placed;
    report.placement.place(dc, 0, 0, placed);
    std::map<std::string, std::string> shown;
    for (const Placed& one : placed)
        if (one.item) shown.emplace(one.item->name, one.look.pictureFile);
    EXPECT_EQ(shown, (std::map<std::string, std::string>{{"a", logo},
                                                         {"b", logo},
                                                         {"c", "none.png"},
                                                         {"d", logo},
                                                         {"e", "other/logo.png"},
                                                         {"f", inner}}));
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

TEST_F(Layout, AGroupsHeaderGrowsWithItsName) {
    constexpr int kDesigned = 40;  // with the row
    const struct {
        const char* name;
        bool grows;
    } cases[] = {{"a text that needs several lines in its field", true}, {"short", false}, {"", false}};
    for (const auto& [name, grows] : cases) {
        Report report(compiled(
            "detail(height=20)\r\ntable(column=(type=char(50) name=a))\r\ndata(\"" + std::string(name) +
            "\",)\r\ngroup(level=1 header.height=20 trailer.height=0 by=(\"a\"))\r\n"
            "column(band=header.1 id=1 name=a y=\"2\" height.autosize=yes x=\"0\" width=\"60\" height=\"16\" "
            "font.face=\"Arial\" font.height=\"-9\")\r\n"));
        const int height = report.placement.settle(dc, 0);
        EXPECT_EQ(height > kDesigned, grows) << name;
        EXPECT_GE(height, kDesigned) << name;
    }
}

}  // namespace
