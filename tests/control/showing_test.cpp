#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <thread>

#include "control/dialogs/arguments.h"
#include "running.h"
#include "tests/content.h"
#include "tests/samples.h"
#include "tests/temporary_folder.h"

namespace {

// CONTROL_PICTURES=folder saves what each sample looks like with its rows.
void SavePicture(const Running& running, const std::string& name) {
    const char* folder = std::getenv("CONTROL_PICTURES");
    EXPECT_TRUE(!folder || SaveWindowPicture(running.parent(), std::string(folder) + "/" + name + ".png"));
}

struct Sample {
    const char* name;
    std::vector<zve::Value> arguments;
};

TEST(Showing, SamplesShowTheirRows) {
    const Sample samples[] = {{"employee_list", {}},
                              {"salaries_by_department", {3000.0}},
                              {"employee_card", {std::int64_t{3}}},
                              {"order_entry", {}},
                              {"department_grid", {}},
                              {"phone_list", {}},
                              {"staff_list", {std::int64_t{100}}},
                              {"dd_departments", {}},
                              {"department_staff", {}},
                              {"sales_graph", {}}};
    for (const Sample& sample : samples) {
        SCOPED_TRACE(sample.name);
        const Running running(sample.name);
        EXPECT_GT(running.retrieve(sample.arguments), 0) << zveLastMessage(running.control);
        PumpMessages();
        EXPECT_EQ(zveDescribe(running.control, "zevoform.firstrowonpage"), "1");
        SavePicture(running, sample.name);
    }
    for (const Sample& sample : {Sample{"salaries_by_department", {3000.0}}, Sample{"customer_labels", {}}}) {
        const Running running(sample.name);
        running.retrieve(sample.arguments);
        zveModify(
            running.control,
            "zevoform.print.preview=yes zevoform.print.preview.zoom=65 zevoform.print.preview.rulers=yes");
        SavePicture(running, std::string(sample.name) + "_preview");
    }
    const Running prices("price_list");
    SavePicture(prices, "price_list");
}

// Nobody sees the control of which the picture is.
TEST(Showing, GivesAPictureOfWhatItShows) {
    const std::string library = SampleLibrary();
    const HWND control = zveCreateWindow("kxzv90", "", WS_POPUP, 0, 0, 0, 0, nullptr, 0, nullptr,
                                         zveCreateFromLibrary({&library, 1}, "price_list"));
    const HBITMAP picture = zveMetafilePicture(control, {300, 200});
    BITMAP size;
    ASSERT_TRUE(GetBitmapSize(picture, &size));
    EXPECT_EQ(size.bmWidth, 300);
    EXPECT_EQ(size.bmHeight, 200);
    const HDC dc = CreateCompatibleDC(nullptr);
    SelectObject(dc, picture);
    const COLORREF ground = GetPixel(dc, 299, 199);
    int drawn = 0;
    for (int y = 0; y < 200; ++y)
        for (int x = 0; x < 300; ++x) drawn += GetPixel(dc, x, y) != ground;
    DeleteDC(dc);
    DeleteObject(picture);
    EXPECT_GT(drawn, 500);
    EXPECT_FALSE(zveMetafilePicture(control, {0, 200}));
    DestroyWindow(control);
    EXPECT_FALSE(zveMetafilePicture(control, {300, 200}));
}

// Line by line.
std::vector<COLORREF> PixelsOf(const Running& running, SIZE size) {
    const HBITMAP picture = zveMetafilePicture(running.control, size);
    const HDC dc = CreateCompatibleDC(nullptr);
    SelectObject(dc, picture);
    std::vector<COLORREF> pixels;
    for (int y = 0; y < size.cy; ++y)
        for (int x = 0; x < size.cx; ++x) pixels.push_back(GetPixel(dc, x, y));
    DeleteDC(dc);
    DeleteObject(picture);
    return pixels;
}

TEST(Showing, FootersTellOfTheUppermostRowAsSoonAsTheWindowHasRoomForMore) {
    const Running running(
        "release 9; zevoform(units=1) detail(height=20) footer(height=20) table(column=(type=char(9) name=a))"
        " column(band=detail id=1 name=a x=\"0\" y=\"0\" height=\"16\" width=\"90\")"
        " compute(band=footer name=uppermost expression=\"a\" x=\"0\" y=\"0\" height=\"16\" width=\"90\")"
        " data(\"Ada\",\"Bert\",\"Cleo\",\"Dora\",\"Emil\",)",
        {200, 70});
    constexpr SIZE kLarge{200, 300};
    const std::vector<COLORREF> before = PixelsOf(running, kLarge);
    running.send(ZVEM_GO_TO_ROW, 5);
    EXPECT_NE(zveDescribe(running.control, "zevoform.firstrowonpage"), "1");
    EXPECT_EQ(PixelsOf(running, kLarge), before);
}

TEST(Showing, TellsTheUppermostRowAsSoonAsTheWindowHasRoomForMore) {
    const Running running(
        "release 9; zevoform(units=1) detail(height=20) table(column=(type=char(9) name=a))"
        " column(band=detail id=1 name=a x=\"0\" y=\"0\" height=\"16\" width=\"90\")"
        " data(\"Ada\",\"Bert\",\"Cleo\",\"Dora\",\"Emil\",)",
        {200, 50});
    running.send(ZVEM_GO_TO_ROW, 5);
    EXPECT_NE(zveDescribe(running.control, "zevoform.firstrowonpage"), "1");
    MoveWindow(running.control, 0, 0, 200, 300, true);
    EXPECT_EQ(zveDescribe(running.control, "zevoform.firstrowonpage"), "1");
}

// Pages on the screen are as they come on paper, which goes to others.
TEST(Showing, NamesThePictureThatCannotBeReadBesideTheRowsOnly) {
    const TemporaryFolder folder;
    const auto shown = [&](const std::string& file, bool asPages) {
        const Running running(
            "release 11; zevoform(units=1) detail(height=30) table(column=(type=char(9) name=a))"
            " column(band=detail id=1 bitmapname=yes x=\"10\" y=\"5\" height=\"20\" width=\"90\" name=a"
            " font.face=\"Arial\" font.height=\"-10\" color=\"0\") data(\"" +
            file + "\")");
        if (asPages) zveModify(running.control, "zevoform.print.preview=yes");
        PumpMessages();
        const std::string picture = folder / "shown.png";
        EXPECT_TRUE(SaveWindowPicture(running.parent(), picture));
        return ContentOf(picture);
    };
    EXPECT_NE(shown("gone.png", false), shown("", false));
    EXPECT_EQ(shown("gone.png", true), shown("", true));
}

TEST(Showing, PicturesOfRowsKeepTheirShape) {
    const TemporaryFolder folder;
    const std::string file = folder / "tall.svg";
    std::ofstream(file) << "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"10\" height=\"20\">"
                           "<rect width=\"10\" height=\"20\" fill=\"red\"/></svg>";
    for (const int alignment : {0, 1, 2}) {
        const Running running(
            "release 11; zevoform(units=1) detail(height=40) table(column=(type=char(99) name=a))"
            " column(band=detail id=1 bitmapname=yes alignment=\"" +
            std::to_string(alignment) + "\" x=\"0\" y=\"0\" height=\"40\" width=\"100\" name=a) data(\"" +
            file + "\")");
        const std::vector<COLORREF> pixels = PixelsOf(running, {100, 40});
        EXPECT_EQ(std::ranges::count(pixels, RGB(255, 0, 0)), 20 * 40);
        const auto first = std::ranges::find(pixels, RGB(255, 0, 0)) - pixels.begin();
        EXPECT_EQ(first, alignment == 0 ? 0 : alignment == 1 ? 80 : 40);
    }
}

// A number without its first or last digits would be another one.
TEST(Showing, CutsNoDigitsOffNumbers) {
    const auto picture = [](int alignment, int width, const char* number) {
        const Running running(
            "release 11; zevoform(units=1) header(height=30) table(column=(type=long name=a))"
            " compute(band=header alignment=\"" +
            std::to_string(alignment) + "\" expression=\"" + number +
            "\" x=\"10\" y=\"5\" height=\"20\" width=\"" + std::to_string(width) +
            "\" name=c font.face=\"Arial\" font.height=\"-10\" color=\"0\")");
        return PixelsOf(running, {200, 30});
    };
    for (const int alignment : {0, 1, 2}) {
        EXPECT_EQ(picture(alignment, 20, "21899"), picture(alignment, 20, "97531"));
        EXPECT_NE(picture(alignment, 20, "21899"), picture(alignment, 20, ""));
        EXPECT_NE(picture(alignment, 80, "21899"), picture(alignment, 80, "97531"));
    }
}

TEST(Showing, TellsWhenOtherRowsOrAnotherPageShow) {
    const Running running("salaries_by_department");
    ASSERT_GT(running.retrieve({3000.0}), 40);
    std::vector<int> codes;
    Running::heard = [&](int code) { codes.push_back(code); };
    const auto heardOf = [&](const std::function<void()>& act) {
        codes.clear();
        act();
        return std::pair(std::ranges::count(codes, ZVEN_SCROLLED),
                         std::ranges::count(codes, ZVEN_PAGE_CHANGED));
    };
    const auto drag = [&](unsigned place) {
        return [&running, place] {
            SendMessage(running.control, WM_VSCROLL, MAKEWPARAM(SB_THUMBTRACK, place), 0);
        };
    };
    EXPECT_EQ(heardOf(drag(5000)), std::pair(1L, 0L));
    EXPECT_EQ(heardOf(drag(5000)), std::pair(0L, 0L));
    zveModify(running.control, "zevoform.print.preview=yes");
    EXPECT_EQ(heardOf([&] { running.send(ZVEM_NEXT_PAGE); }), std::pair(1L, 1L));
    EXPECT_EQ(heardOf([&] { SendMessage(running.control, WM_VSCROLL, SB_LINEDOWN, 0); }), std::pair(1L, 0L));
}

TEST(Showing, AsksForTheFocusWhenPressedBesideItsRows) {
    const Running running(
        "release 9;\r\nzevoform(units=1 processing=1 "
        "grid.columnmove=yes)\r\nheader(height=20)\r\ndetail(height=20)"
        "\r\ntable(column=(type=long name=a))\r\ncolumn(band=detail id=1 name=a x=\"2\" y=\"2\" "
        "width=\"90\" height=\"16\" resizeable=1 moveable=1)\r\n");
    std::vector<int> codes;
    Running::heard = [&](int code) { codes.push_back(code); };
    MouseClick(running.control, 92, 8);  // a column's edge
    EXPECT_EQ(std::ranges::count(codes, ZVEN_FOCUS_WANTED), 1);
    EXPECT_EQ(std::ranges::count(codes, ZVEN_CLICK), 0);
}

TEST(Showing, AClickBesideTheReportsOfACompositeGoesThere) {
    const Running running(
        "release 9;\r\nzevoform(units=1 processing=5)\r\ndetail(height=200)\r\ntable(unbound=yes)\r\n"
        "report(band=detail dataobject=staff_list name=zv_1 x=\"0\" y=\"0\" width=\"90\" height=\"90\" "
        "nest_arguments=((\"100\")))\r\n");
    running.retrieve();
    MouseClick(running.control, 600, 100);
    EXPECT_EQ(GetFocus(), running.control);
}

template <int kButton>
void AnswerArguments(HWND parent) {
    SetTimer(parent, 1, 20, [](HWND window, UINT, std::uintptr_t id, DWORD) {
        const HWND dialog = GetActiveWindow();
        if (!GetWindowText(dialog).starts_with("Retrieval Arguments")) return;
        KillTimer(window, id);
        SetDlgItemText(dialog, control::kFirstArgument, "3000");
        SendMessage(dialog, WM_COMMAND, kButton, 0);
    });
}

// One of the reports in it has an argument.
std::string WithoutAnswer() {
    std::string source = ContentOf("samples/sales_overview.srz");
    const std::size_t answer = source.find("nest_arguments=");
    return source.erase(answer, source.find("))", answer) + 2 - answer);
}

TEST(Showing, AsksForArgumentsThatNobodyGave) {
    const Running running(WithoutAnswer());
    AnswerArguments<IDOK>(running.parent());
    EXPECT_EQ(running.send(ZVEM_RETRIEVE), 1) << zveLastMessage(running.control);
    EXPECT_GT(running.send(ZVEM_NESTED_COUNT), 0);
    SavePicture(running, "sales_overview");
}

TEST(Showing, WhoCancelsTheArgumentsOfAReportWithinHearsOfNoFailure) {
    const Running running(WithoutAnswer());
    AnswerArguments<IDCANCEL>(running.parent());
    EXPECT_EQ(running.send(ZVEM_RETRIEVE), 1);
    EXPECT_EQ(zveLastMessage(running.control), "");
}

TEST(Showing, ScrollsToTheLastRowAndBack) {
    const Running running("employee_list", {700, 200});
    const long count = running.retrieve();
    EXPECT_EQ(running.send(ZVEM_GO_TO_ROW, 99999999), count);
    EXPECT_EQ(zveDescribe(running.control, "zevoform.lastrowonpage"), std::to_string(count));
    EXPECT_GT(std::stol(zveDescribe(running.control, "zevoform.firstrowonpage")), 1);
    EXPECT_EQ(running.send(ZVEM_GO_TO_ROW, 1), 1);
    EXPECT_EQ(zveDescribe(running.control, "zevoform.firstrowonpage"), "1");
    EXPECT_EQ(running.send(ZVEM_NEXT_PAGE), 0);
    EXPECT_GT(std::stol(zveDescribe(running.control, "zevoform.firstrowonpage")), 1);
}

// A person scrolled past the last row, to what stands below it.
TEST(Showing, NamesTheLastRowWhereOnlyTheSummaryShows) {
    const Running running(
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\nsummary(height=900)\r\n"
        "table(column=(type=long name=emp_id dbname=\"employee.emp_id\" )\r\n"
        " retrieve=\"SELECT employee.emp_id FROM employee\" )\r\n",
        {300, 200});
    const long count = running.retrieve();
    ASSERT_GT(count, 1);
    SendMessage(running.control, WM_VSCROLL, SB_BOTTOM, 0);
    EXPECT_EQ(zveDescribe(running.control, "zevoform.firstrowonpage"), std::to_string(count));
    EXPECT_EQ(zveDescribe(running.control, "zevoform.lastrowonpage"), std::to_string(count));
}

TEST(Showing, KnowsTheRowsInSightBeforeTheyArePainted) {
    const Running running("department_staff");
    ASSERT_GT(running.retrieve(), 0);
    const auto last = [&] { return zveDescribe(running.control, "zevoform.lastrowonpage"); };
    const std::string before = last();
    PumpMessages();
    EXPECT_EQ(before, last());
}

// Scrolling reaches them, too.
TEST(Showing, HeadersAndFootersAsHighAsTheWindowHideNoRows) {
    constexpr COLORREF kRed = 0xFF, kGreen = 0xFF00, kBlue = 0xFF0000;
    for (const auto& [header, footer] : {std::pair(250, 0), {0, 250}, {120, 120}, {250, 250}, {20, 20}}) {
        SCOPED_TRACE(header * 1000 + footer);
        const auto band = [](const char* name, int height, COLORREF color) {
            return std::string(name) + "(height=" + std::to_string(height) + " color=\"" +
                   std::to_string(color) + "\") ";
        };
        const Running running("release 9; zevoform(units=1) " + band("header", header, kRed) +
                                  band("footer", footer, kBlue) + band("detail", 100, kGreen) +
                                  "table(column=(type=long name=a)) data(1,2,3,)",
                              {300, 200});
        const auto shown = [&] {  // at the left edge, from above
            constexpr int kWidth = 100;
            const std::vector<COLORREF> pixels = PixelsOf(running, {kWidth, 200});
            std::vector<COLORREF> colors;
            for (std::size_t at = 0; at < pixels.size(); at += kWidth) colors.push_back(pixels[at]);
            return colors;
        };
        EXPECT_GE(std::ranges::count(shown(), kGreen), 50);
        SendMessage(running.control, WM_VSCROLL, SB_TOP, 0);
        EXPECT_EQ(shown().front(), header ? kRed : kGreen);
        SendMessage(running.control, WM_VSCROLL, SB_BOTTOM, 0);
        EXPECT_EQ(shown().back(), footer ? kBlue : kGreen);
        running.send(ZVEM_GO_TO_ROW, 2);
        EXPECT_GE(std::ranges::count(shown(), kGreen), 50);
    }
}

// They come after the design, and may leave no room for the rows.
TEST(Showing, HeadersStayInSightWhenTheyGrowWithTheirReports) {
    const Running running("employee_list", {900, 250});
    ASSERT_GT(running.retrieve(), 0);
    const std::string library = SampleLibrary();
    ZVE_OBJECT* design =
        zveCompile(zveDescribe(running.control, "zevoform.syntax") +
                   " report(band=header dataobject=\"staff_list\" x=\"73\" y=\"104\" height=\"264\" "
                   "width=\"1829\" height.autosize=yes nest_arguments=((\"100\")) name=zv_staff)");
    ASSERT_TRUE(design);
    zveSetLibraryList(design, {&library, 1});
    const auto last = [&] { return zveDescribe(running.control, "zevoform.lastrowonpage"); };
    std::string told;
    Running::heard = [&](int code) {
        if (code == ZVEN_SCROLLED) told = last();
    };
    zveChangeDesign(running.control, design, ZVE_KEPT::ROWS);
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    while (told.empty() && std::chrono::steady_clock::now() < end) PumpMessages();
    EXPECT_EQ(GetScrollPos(running.control, SB_VERT), 0);
    PumpMessages();
    EXPECT_EQ(told, last());
}

// There all frames are black lines.
TEST(Showing, PrintPreviewHasTheBordersOfPaper) {
    const auto picture = [](int border, const std::string& preview) {
        const Running running(
            "release 9; zevoform(units=1) detail(height=100) table(column=(type=long name=a)) data(1,) "
            "text(band=detail x=\"30\" y=\"30\" width=\"90\" height=\"20\" border=\"" +
            std::to_string(border) + "\")");
        zveModify(running.control, "zevoform.print.preview=" + preview);
        return PixelsOf(running, {200, 100});
    };
    constexpr int kNone = 0, kBox = 2, kLowered = 5, kRaised = 6;
    EXPECT_TRUE(picture(kNone, "yes") != picture(kBox, "yes"));
    for (const int border : {kLowered, kRaised}) {
        EXPECT_TRUE(picture(border, "yes") == picture(kBox, "yes")) << border;
        EXPECT_TRUE(picture(border, "no") != picture(kBox, "no")) << border;
    }
}

// Computed columns have no cells by which repeated values could be told.
// Zoomed now or from the beginning: reports within a report have fonts of their own.
TEST(Showing, AZoomReachesTheReportsWithin) {
    const TemporaryFolder folder;
    const auto picture = [&](bool wasShownBefore) {
        const Running running("department_staff");
        running.retrieve();
        const std::string before = folder / "before.png";
        EXPECT_TRUE(!wasShownBefore || SaveWindowPicture(running.parent(), before));
        zveModify(running.control, "zevoform.zoom=50");
        const std::string path = folder / "zoomed.png";
        EXPECT_TRUE(SaveWindowPicture(running.parent(), path));
        std::ifstream file(path, std::ios::binary);
        return std::string{std::istreambuf_iterator<char>(file), {}};
    };
    EXPECT_TRUE(picture(true) == picture(false));
}

TEST(Showing, ValuesOnTheRightBeginWithTheirFirstLetterAtEachZoom) {
    const TemporaryFolder folder;
    const auto picture = [&](const std::string& name, int zoom) {
        const Running running(
            "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\n"
            "table(column=(type=char(1) name=a values=\"" +
                name +
                "\tb/\"))\r\ndata(\"b\",)\r\ncolumn(band=detail id=1 name=a alignment=\"1\" "
                "x=\"10\" y=\"0\" width=\"94\" height=\"16\" font.face=\"Arial\" "
                "font.height=\"-9\" ddlb.limit=0 ddlb.useasborder=yes)",
            {300, 100});
        zveModify(running.control, "zevoform.zoom=" + std::to_string(zoom));
        const std::string path = folder / "picture.png";
        EXPECT_TRUE(SaveWindowPicture(running.parent(), path));
        return ContentOf(path);
    };
    for (const int zoom : {65, 100, 150})
        EXPECT_TRUE(picture("Brazil and others", zoom) != picture("Prazil and others", zoom)) << zoom;
}

TEST(Showing, OnlyRepeatedValuesAreLeftOut) {
    const TemporaryFolder folder;
    const std::string file = folder / "page.html";
    const Running running(
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\ntable(column=(type=long name=a)"
        "column=(type=long name=b compute=\"a * 11\"))\r\ndata(1,1,2,3,)\r\n"
        "column(band=detail id=2 name=b x=\"0\" y=\"0\" width=\"90\" height=\"16\")\r\nsparse(names=\"b\")");
    ASSERT_EQ(zveSendMessage(running.control, ZVEM_SAVE_ROWS, ZVE_SAVED_HTML,
                             reinterpret_cast<LPARAM>(file.c_str())),
              0);
    std::ifstream page(file);
    const std::string text{std::istreambuf_iterator<char>(page), {}};
    EXPECT_EQ(text.find(">11<"), text.rfind(">11<"));
    for (const char* value : {">11<", ">22<", ">33<"})
        EXPECT_NE(text.find(value), std::string::npos) << value;
}

TEST(Showing, ObjectsWithDamagedColumnsShowNothingThere) {
    for (const char* column : {"id=9", "id=-1", "id=1 checkbox.on=\"1\" checkbox.off=\"0\"",
                               "id=9 ddzv.name=dd_departments ddzv.displaycolumn=dept_name "
                               "ddzv.datacolumn=dept_id"}) {
        SCOPED_TRACE(column);
        const Running running(
            "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\ntable(column=(type=long name=a "
            "values=\"/\")retrieve=\"SELECT dept_id FROM department\")\r\ncolumn(band=detail name=b " +
            std::string(column) +
            " x=\"0\" y=\"0\" width=\"90\" height=\"16\" tabsequence=10)\r\nsparse(names=\"b\")");
        EXPECT_GT(running.retrieve(), 1) << zveLastMessage(running.control);
        PumpMessages();
        MouseClick(running.control, 15, 28);
        PumpMessages();
        EXPECT_EQ(running.send(ZVEM_CURRENT_ROW), 2);
    }
}

TEST(Showing, EachControlOfAColumnShowsWhatItsOwnListSays) {
    const std::string list = "ddzv.name=dd_departments ddzv.datacolumn=dept_id ddzv.displaycolumn=";
    const Running running(
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\ntable(column=(type=long name=a)"
        "retrieve=\"SELECT dept_id FROM department UNION SELECT 3\")\r\n"
        "column(band=detail id=1 name=a x=\"0\" y=\"0\" width=\"90\" height=\"16\" " +
        list +
        "dept_name)\r\n"
        "column(band=detail id=1 name=b x=\"100\" y=\"0\" width=\"90\" height=\"16\" " +
        list +
        "dept_id)\r\n"
        "column(band=detail id=1 name=c x=\"200\" y=\"0\" width=\"90\" height=\"16\" ddzv.name=price_list "
        "ddzv.datacolumn=product_id ddzv.displaycolumn=unit_price)");
    ASSERT_GT(running.retrieve(), 1);
    const TemporaryFolder folder;
    const std::string file = folder / "page.html";
    ASSERT_EQ(zveSendMessage(running.control, ZVEM_SAVE_ROWS, ZVE_SAVED_HTML,
                             reinterpret_cast<LPARAM>(file.c_str())),
              0);
    std::ifstream page(file);
    const std::string text{std::istreambuf_iterator<char>(page), {}};
    for (const char* shown : {">Research<", ">100<", ">249.50<"})
        EXPECT_NE(text.find(shown), std::string::npos) << shown;
}

TEST(Showing, ThePointerFollowsWhatLiesUnderIt) {
    const Running running(
        "release 9;\r\nzevoform(units=1 pointer=\"Cross!\")\r\ndetail(height=20)\r\n"
        "table(column=(type=long name=a))\r\ndata(1,2,)\r\n"
        "column(band=detail id=1 name=a x=\"0\" y=\"0\" width=\"90\" height=\"16\" "
        "pointer=\"Beam!~tif(a = 2, 'Hand!', 'Beam!')\")");
    const auto pointerAt = [&](int x, int y) {
        SendMessage(running.control, WM_MOUSEMOVE, 0, MAKELPARAM(x, y));
        return SetCursor(LoadCursor(nullptr, IDC_ARROW));
    };
    EXPECT_EQ(pointerAt(10, 8), LoadCursor(nullptr, IDC_IBEAM));
    EXPECT_EQ(pointerAt(10, 28), LoadCursor(nullptr, IDC_HAND));
    EXPECT_EQ(pointerAt(200, 28), LoadCursor(nullptr, IDC_CROSS));
}

TEST(Showing, AClickTellsWhatLiesUnderIt) {
    const Running running("employee_list");
    running.retrieve();
    const auto number = [&](const char* path) { return std::stoi(zveDescribe(running.control, path)); };
    EXPECT_EQ(zveModify(running.control,
                        "zevoform.units=1 zevoform.header.height=20 zevoform.detail.height=20 "
                        "emp_name.x=10 emp_name.y=2 emp_name.width=200 emp_name.height=16"),
              "");
    EXPECT_EQ(number("emp_name.width"), 200);
    MouseClick(running.control, 15, 20 + 2 * 20 + 8);
    PumpMessages();
    EXPECT_EQ(zveGetClickedObject(running.control), "emp_name\t3");
    EXPECT_EQ(running.send(ZVEM_CURRENT_ROW), 3);
    EXPECT_EQ(running.send(ZVEM_CLICKED_ROW), 3);
}

TEST(Showing, PaintsAgainWhenItsTimeHasCome) {
    static int painted;
    static WNDPROC procedure;
    const auto paintsIn = [](const std::string& interval) {
        const Running running("release 9;\r\nzevoform(units=1 timer_interval=" + interval +
                              ")\r\ndetail(height=20)\r\ntable(column=(type=long name=a))\r\ndata(1,)\r\n"
                              "compute(band=detail name=clock expression=\"now()\" x=\"0\" y=\"0\" "
                              "width=\"90\" height=\"16\")\r\n");
        PumpMessages();
        const auto count = [](HWND window, UINT message, WPARAM wParam, LPARAM lParam) -> LRESULT {
            painted += message == WM_PAINT;
            return CallWindowProc(procedure, window, message, wParam, lParam);
        };
        painted = 0;
        procedure = reinterpret_cast<WNDPROC>(SetWindowLong(
            running.control, GWL_WNDPROC, reinterpret_cast<std::intptr_t>(static_cast<WNDPROC>(count))));
        for (int i = 0; i < 50 && painted < 3; ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
            PumpMessages();
        }
        return painted;
    };
    EXPECT_EQ(paintsIn("10"), 3);
    EXPECT_EQ(paintsIn("0"), 0);
}

}  // namespace
