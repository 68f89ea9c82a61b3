// Where the field over the current cell stands and shows its text, and when it comes into sight.
#include "editing.h"
#include "runtime/drawing/drawing.h"
#include "tests/temporary_folder.h"
#include "win32/testing_dialogs.h"

namespace {

using Pixels = std::vector<int>;

Pixels PixelsOf(const Running& running, const TemporaryFolder& folder) {
    PumpMessages();
    const std::string path = folder / "picture.png";
    EXPECT_TRUE(SaveWindowPicture(running.parent(), path));
    const PictureOwner picture = kxvmPictureLoad({path});
    const HDC dc = CreateCompatibleDC(nullptr);
    SelectObject(dc, picture->bitmap);
    Pixels pixels;
    for (int y = 0; y < picture->height; ++y)
        for (int x = 0; x < picture->width; ++x) pixels.push_back(GetGValue(GetPixel(dc, x, y)));
    DeleteDC(dc);
    return pixels;
}

TEST(Editing, WhoTypesSeesItAlsoInAWindowThatBecameSmaller) {
    const Running running("employee_list");
    running.retrieve();
    GoTo(running, 1, 6);
    const auto width = [&] {
        RECT rect;
        GetWindowRect(reinterpret_cast<HWND>(running.send(ZVEM_EDITOR)), &rect);
        return rect.right - rect.left;
    };
    const int before = width();
    MoveWindow(running.control, 0, 0, 650, 300, true);
    PumpMessages();
    EXPECT_LT(width(), before);
    TypeText("1");
    PumpMessages();
    EXPECT_EQ(width(), before);
}

TEST(Editing, TheCurrentCellIsInSight) {
    const Running running(kSmall, {200, 150});
    running.send(ZVEM_INSERT_ROW);
    SetFocus(running.control);
    for (const int column : {2, 3, 1}) {
        if (column == 1)
            GoTo(running, 1, 1);
        else
            KeyPress(VK_TAB);
        ASSERT_EQ(running.send(ZVEM_CURRENT_COLUMN), column);
        PumpMessages();
        RECT field, room;
        GetWindowRect(reinterpret_cast<HWND>(running.send(ZVEM_EDITOR)), &field);
        GetWindowRect(running.control, &room);
        EXPECT_GE(field.left, room.left);
        EXPECT_LE(field.right, room.right);
        EXPECT_GT(field.right - field.left, 60) << "column " << column;
    }
}

TEST(Editing, TheFieldGoesWhereRowsHaveNoRoom) {
    const Running running("employee_list", {600, 300});
    running.retrieve();
    GoTo(running, 1, 2);
    PumpMessages();
    zveModify(running.control, "zevoform.zoom=400");
    SendMessage(running.control, WM_VSCROLL, SB_TOP, 0);  // the header fills the window
    PumpMessages();
    RECT field, room, shared;
    GetWindowRect(reinterpret_cast<HWND>(running.send(ZVEM_EDITOR)), &field);
    GetWindowRect(running.control, &room);
    EXPECT_FALSE(IntersectRect(&shared, field, room));
}

TEST(Editing, BringsItsCellIntoSightForWhoeverComesToType) {
    const Running running("order_entry");
    running.retrieve();
    zveSetCurrentCell(running.control, 1, 2);
    SendMessage(running.control, WM_VSCROLL, SB_BOTTOM, 0);
    SetFocus(running.control);
    KeyPress('A', MK_CONTROL);
    TypeText("17");
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_EQ(running.text(1, 2), "17");
}

TEST(Editing, ShowsTheRowThatAKeyChangesOrDeletes) {
    const Running running(
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\ntable(column=(type=char(1) name=a))\r\n"
        "column(band=detail id=1 name=a tabsequence=10 x=\"10\" y=\"2\" width=\"100\" height=\"16\" "
        "checkbox.text=\"\" checkbox.on=\"Y\" checkbox.off=\"N\")\r\n",
        {400, 160});
    for (int row = 0; row < 40; ++row) running.send(ZVEM_INSERT_ROW);
    GoTo(running, 2, 1);
    const auto scrollAway = [&] {
        SendMessage(running.control, WM_VSCROLL, SB_BOTTOM, 0);
        EXPECT_GT(NumberOf(running, "zevoform.firstrowonpage"), 2);
    };
    scrollAway();
    KeyPress(VK_SPACE);
    EXPECT_EQ(running.text(2, 1), "Y");
    EXPECT_LE(NumberOf(running, "zevoform.firstrowonpage"), 2);
    scrollAway();
    EXPECT_EQ(running.send(ZVEM_DELETE_ROW), 1);
    EXPECT_EQ(running.text(2, 1), "");
    EXPECT_LE(NumberOf(running, "zevoform.firstrowonpage"), 2);
}

TEST(Editing, ReportsStayWhereTheyWereScrolledWhenTheyGetTheFocus) {
    const Running running(
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\ntable(column=(type=long name=a))\r\n"
        "column(band=detail id=1 name=a tabsequence=0 x=\"10\" y=\"2\" width=\"100\" height=\"16\")\r\n",
        {400, 160});
    for (int row = 0; row < 40; ++row) running.send(ZVEM_INSERT_ROW);
    SetFocus(nullptr);
    SendMessage(running.control, WM_VSCROLL, SB_BOTTOM, 0);
    const int first = NumberOf(running, "zevoform.firstrowonpage");
    ASSERT_GT(first, 1);
    SetFocus(running.control);
    EXPECT_EQ(NumberOf(running, "zevoform.firstrowonpage"), first);
}

TEST(Editing, GoesOnWhereItWasAfterThePagesWereShown) {
    const Running running("order_entry");
    running.retrieve();
    GoTo(running, 1, 2);
    SendMessage(running.control, WM_VSCROLL, SB_PAGEDOWN, 0);
    const std::string first = zveDescribe(running.control, "zevoform.firstrowonpage");
    zveModify(running.control, "zevoform.print.preview=yes");
    SendMessage(running.control, WM_VSCROLL, SB_BOTTOM, 0);
    zveModify(running.control, "zevoform.print.preview=no");
    EXPECT_NE(first, "1");
    EXPECT_EQ(zveDescribe(running.control, "zevoform.firstrowonpage"), first);
    KeyPress('A', MK_CONTROL);
    TypeText("17");
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_EQ(running.text(running.send(ZVEM_CURRENT_ROW), 2), "17");
}

TEST(Editing, PriorPageLeadsToTheRecordBeforeAlsoWhereItsEndShows) {
    for (const char* place : {"2", "70"}) {
        const Running running(
            "release 9;\nzevoform(units=1)\ndetail(height=100)\ntable(column=(type=long name=number))\n"
            "column(band=detail id=1 name=number tabsequence=10 x=\"0\" height=\"16\" width=\"80\" y=\"" +
                std::string(place) +
                "\")\ntext(band=detail text=\"Rest\" x=\"0\" y=\"40\" height=\"16\" width=\"80\")\n"
                "data(1,2,3,4,5,6,7,8,9,)",
            {300, 140});
        GoTo(running, 9, 1);
        for (const int row : {8, 7, 6, 5, 4, 3, 2, 1, 1}) {
            running.send(ZVEM_PRIOR_PAGE);
            EXPECT_EQ(running.send(ZVEM_CURRENT_ROW), row) << place;
        }
        for (const int row : {2, 3, 4, 5, 6, 7, 8, 9, 9}) {
            running.send(ZVEM_NEXT_PAGE);
            EXPECT_EQ(running.send(ZVEM_CURRENT_ROW), row) << place;
        }
    }
}

TEST(Editing, NextPageGoesOnWithinALongRecord) {
    std::string remark;
    for (int line = 0; line < 40; ++line) remark += "line ";
    const Running running(
        "release 9;\nzevoform(units=1)\ndetail(height=50 height.autosize=yes)\n"
        "table(column=(type=long name=number) column=(type=char(900) name=remark))\n"
        "column(band=detail id=1 name=number tabsequence=10 x=\"0\" y=\"2\" height=\"16\" width=\"80\")\n"
        "column(band=detail id=2 name=remark tabsequence=20 x=\"0\" y=\"30\" height=\"16\" width=\"40\" "
        "height.autosize=yes)\ndata(1,\"" +
            remark + "\",2,\"\",3,\"\",4,\"\",)",
        {300, 140});
    GoTo(running, 1, 1);
    running.send(ZVEM_NEXT_PAGE);
    EXPECT_EQ(running.send(ZVEM_CURRENT_ROW), 1);
    EXPECT_EQ(zveDescribe(running.control, "zevoform.firstrowonpage"), "1");
}

TEST(Editing, TheCellGoesAlongWithAFormAlsoWhereItIsOutOfSightSideways) {
    const Running form(
        "release 9;\nzevoform(units=1)\ndetail(height=100)\ntable(column=(type=long name=number))\n"
        "column(band=detail id=1 name=number tabsequence=10 x=\"0\" y=\"2\" height=\"16\" width=\"80\")\n"
        "text(band=detail text=\"Rest\" x=\"500\" y=\"40\" height=\"16\" width=\"80\")\ndata(1,2,3,4,)",
        {200, 150});
    GoTo(form, 1, 1);
    EXPECT_EQ(zveModify(form.control, "zevoform.horizontalscrollposition=300"), "");
    constexpr int kNotch = -120;  // the first number goes above the window, and the rest of its record stays
    SendMessage(GetFocus(), WM_MOUSEWHEEL, MAKEWPARAM(0, static_cast<unsigned>(kNotch)), 0);
    EXPECT_EQ(form.send(ZVEM_CURRENT_ROW), 2);
}

TEST(Editing, AListOpensWhereItsCellCanBeSeen) {
    const Running form(
        "release 9;\nzevoform(units=1)\ndetail(height=100)\ntable(column=(type=char(9) name=kind "
        "values=\"Red\tR/Green\tG/Gray\tY/\"))\n"
        "column(band=detail id=1 name=kind tabsequence=10 x=\"0\" y=\"2\" height=\"16\" width=\"80\" "
        "ddlb.allowedit=yes)\ntext(band=detail text=\"Rest\" x=\"0\" y=\"40\" height=\"16\" width=\"80\")\n"
        "data(\"R\",\"R\",\"R\",\"R\",\"R\",)",
        {200, 150});
    GoTo(form, 1, 1);
    TypeText("Gre");
    SendMessage(GetFocus(), WM_MOUSEWHEEL, MAKEWPARAM(0, static_cast<unsigned>(-600)), 0);
    PumpMessages();
    ASSERT_NE(zveDescribe(form.control, "zevoform.firstrowonpage"), "1");
    KeyPress(VK_DOWN);
    PumpMessages();
    EXPECT_EQ(zveDescribe(form.control, "zevoform.firstrowonpage"), "1");
    KeyPress(VK_DOWN);
    EXPECT_EQ(zveGetEditText(form.control), "Gray") << "it is still open";
}

// Who scrolls through a form types into the record that he sees. Whoever has begun to type, and in a table
// everybody, is led back by the next letter.
TEST(Editing, TheCellGoesAlongWhenAFormIsScrolled) {
    const auto makeRows = [](const std::string& texts) {
        return "release 9;\nzevoform(units=1)\ndetail(height=100)\ntable(column=(type=long name=number))\n"
               "column(band=detail id=1 name=number tabsequence=10 x=\"0\" y=\"2\" height=\"16\" "
               "width=\"80\" "
               "edit.limit=0 edit.autoselect=yes)\n" +
               texts + "data(1,2,3,4,5,6,7,8,9,)";
    };
    const auto turn = [](const Running& running, int notches) {
        for (; notches > 0; --notches)
            SendMessage(GetFocus(), WM_MOUSEWHEEL, MAKEWPARAM(0, static_cast<unsigned>(-120)), 0);
        PumpMessages();
        return running.send(ZVEM_CURRENT_ROW);
    };
    const Running form(
        makeRows("text(band=detail text=\"Rest\" x=\"0\" y=\"40\" height=\"16\" width=\"80\")\n"),
        {200, 150});
    GoTo(form, 1, 1);
    const long row = turn(form, 5);
    const std::string first = zveDescribe(form.control, "zevoform.firstrowonpage");
    EXPECT_GT(row, 3);
    TypeText("20");
    EXPECT_EQ(zveDescribe(form.control, "zevoform.firstrowonpage"), first);
    EXPECT_EQ(turn(form, 5), row) << "he only looks something up";
    TypeText("7");
    form.send(ZVEM_ACCEPT_EDIT);
    EXPECT_EQ(form.text(1, 1) + ' ' + form.text(row, 1), "1 207");
    TypeText("x");
    const MessageBoxAnswers told;
    EXPECT_EQ(turn(form, 5), row) << "there is something to mend";
    EXPECT_NE(zveDescribe(form.control, "zevoform.firstrowonpage"), first) << "but others may be looked at";
    EXPECT_TRUE(told.shown().empty());
    EXPECT_EQ(zveGetEditText(form.control), "207x");

    const Running table(makeRows(""), {200, 150});
    GoTo(table, 1, 1);
    EXPECT_EQ(turn(table, 5), 1);
}

TEST(Editing, WhoClicksAClosedValueTypesIntoTheRecordToWhichHeScrolls) {
    const Running form(
        "release 9;\nzevoform(units=1)\ndetail(height=100)\ntable(column=(type=long name=number) "
        "column=(type=long name=amount))\n"
        "text(band=detail text=\"Number\" x=\"0\" y=\"2\" height=\"16\" width=\"50\")\n"
        "column(band=detail id=1 name=number tabsequence=10 x=\"60\" y=\"2\" height=\"16\" width=\"80\")\n"
        "compute(band=detail name=double expression=\"2 * number\" x=\"60\" y=\"30\" height=\"16\" "
        "width=\"80\")\n"
        "column(band=detail id=2 name=amount tabsequence=20 x=\"60\" y=\"60\" height=\"16\" width=\"80\")\n"
        "data(1,1,2,2,3,3,4,4,5,5,6,6,7,7,8,8,9,9,)",
        {200, 150});
    const auto turn = [&] {
        SendMessage(GetFocus(), WM_MOUSEWHEEL, MAKEWPARAM(0, static_cast<unsigned>(-600)), 0);
    };
    const auto nextPage = [&] { form.send(ZVEM_NEXT_PAGE); };
    for (const std::function<void()>& scroll : {std::function<void()>(turn), {nextPage}}) {
        GoTo(form, 1, 1);
        MouseClick(form.control, 80, 38);
        scroll();
        const long row = form.send(ZVEM_CURRENT_ROW);
        EXPECT_GT(row, 1);
        KeyPress(VK_TAB);
        TypeText("0");
        EXPECT_EQ(form.send(ZVEM_ACCEPT_EDIT), 0);
        EXPECT_EQ(form.text(1, 2) + form.text(row, 2), "10");
    }
}

TEST(Editing, TheFieldStandsWhereTheTextIsDrawn) {
    const TemporaryFolder folder;
    const Running running("employee_card", {600, 440});
    running.retrieve({std::int64_t{3}});
    zveSetItemString(running.control, 1, 9,
                     "Speaks Danish, Dutch and French, and some 日本語.\nLikes the sea");
    zveSendMessage(running.control, ZVEM_GRID_MODE, 2, 0);
    for (const int zoom : {100, 75, 110}) {
        zveModify(running.control, "zevoform.zoom=" + std::to_string(zoom));
        zveSetCurrentCell(running.control, 1, 4);
        const Pixels drawn = PixelsOf(running, folder);
        for (const int column : {2, 5, 6, 7, 9}) {
            zveSetCurrentCell(running.control, 1, column);
            ASSERT_TRUE(running.send(ZVEM_EDITOR));
            const Pixels typed = PixelsOf(running, folder);
            long difference = 0;
            for (std::size_t i = 0; i < drawn.size(); ++i) difference += std::abs(drawn[i] - typed[i]);
            // Letters are blended a little otherwise; a pixel aside it would be ten times as much.
            EXPECT_LT(difference, 2000) << "column " << column << " at " << zoom << " %";
        }
    }
}

TEST(Editing, ATextThatHasGrownStandsStillWhereverTheCaretIs) {
    const TemporaryFolder folder;
    const std::string text = "short and a very long remark that needs more lines than one";
    for (const char* look : {"font.face=\"Arial\" font.height=\"-12\"",
                             "font.face=\"Arial\" font.height=\"-8\" edit.vscrollbar=yes",
                             "font.face=\"Times New Roman\" font.height=\"-16\" border=\"5\""}) {
        const Running running(
            "release 9;\nzevoform(units=1) detail(height=50 height.autosize=yes)\n"
            "table(column=(type=char(200) name=remark)) data(\"" +
                text +
                "\",)\ncolumn(band=detail id=1 name=remark tabsequence=1 x=\"6\" y=\"6\" height=\"18\" "
                "width=\"150\" height.autosize=yes " +
                look + ")\n",
            {300, 150});
        GoTo(running, 1, 1);
        const auto withCaretAt = [&](std::size_t letter) {
            SendMessage(reinterpret_cast<HWND>(running.send(ZVEM_EDITOR)), EM_SETSEL, letter,
                        static_cast<LPARAM>(letter));
            return PixelsOf(running, folder);
        };
        const Pixels before = withCaretAt(0);
        for (const std::size_t letter : {text.find("remark"), text.size()}) {
            const Pixels now = withCaretAt(letter);
            long moved = 0;
            for (std::size_t i = 0; i < now.size(); ++i) moved += now[i] != before[i];
            EXPECT_LT(moved, 70) << "more than the caret before letter " << letter << ": " << look;
        }
    }
}

TEST(Editing, ALineThatIsHalfHiddenComesIntoSightWithTheCaret) {
    const TemporaryFolder folder;
    const Running running(
        "release 9;\nzevoform(units=1) detail(height=60)\n"
        "table(column=(type=char(200) name=remark)) data(\"one\r\ntwo\r\nthree\",)\n"
        "column(band=detail id=1 name=remark tabsequence=1 x=\"6\" y=\"6\" height=\"47\" width=\"150\" "
        "font.face=\"Arial\" font.height=\"-12\" edit.autovscroll=yes)\n",
        {300, 150});
    GoTo(running, 1, 1);
    const auto withCaretAt = [&](WPARAM letter) {
        SendMessage(reinterpret_cast<HWND>(running.send(ZVEM_EDITOR)), EM_SETSEL, letter,
                    static_cast<LPARAM>(letter));
        return PixelsOf(running, folder);
    };
    const Pixels atTop = withCaretAt(0), atEnd = withCaretAt(11);
    long moved = 0;
    for (std::size_t i = 0; i < atTop.size(); ++i) moved += atTop[i] != atEnd[i];
    EXPECT_GT(moved, 150) << "the lines go up";
}

TEST(Editing, ALongTextKeepsShowingItsBeginningWhenItIsEntered) {
    const TemporaryFolder folder;
    const Running running("employee_card", {600, 440});
    running.retrieve({std::int64_t{3}});
    zveSetItemString(running.control, 1, 2, "Anna-Theresia Wilhelmina van den Oudenhoven-Silvermountain");
    const auto pixelsAfter = [&](int column) {
        GoTo(running, 1, column);
        KeyPress(VK_TAB, MK_SHIFT);
        SetFocus(GetParent(running.control));
        return PixelsOf(running, folder);
    };
    const Pixels drawn = pixelsAfter(5), typed = pixelsAfter(3);
    long difference = 0;
    for (std::size_t i = 0; i < drawn.size(); ++i) difference += std::abs(drawn[i] - typed[i]);
    EXPECT_EQ(running.send(ZVEM_CURRENT_COLUMN), 2);
    EXPECT_LT(difference, 20'000);  // as much as the sign that more follows
}

TEST(Editing, TextsKeepToOneLineWithFramedFields) {
    const TemporaryFolder folder;
    const auto column = [](int id, const std::string& more) {
        return "column(band=detail id=" + std::to_string(id) + " name=c" + std::to_string(id) +
               " y=\"10\" height=\"20\" width=\"60\" x=\"" + std::to_string(100 * id - 90) + "\" " + more +
               ")\n";
    };
    const Running running(
        "release 9;\nzevoform(units=1 color=16777215)\ndetail(height=40)\n"
        "table(column=(type=char(9) name=c1) column=(type=char(9) name=c2))\n" +
            column(1, "border=\"0\"") + column(2, "border=\"5\""),
        {200, 60});
    running.send(ZVEM_INSERT_ROW);
    for (const int id : {1, 2}) zveSetItemString(running.control, 1, id, "Hill");
    const Pixels pixels = PixelsOf(running, folder);
    const auto width = pixels.size() / 60;
    const auto rowsWithInk = [&](std::size_t from) {
        std::vector<std::size_t> rows;
        for (std::size_t y = 10; y < 30; ++y)
            for (std::size_t x = from; x < from + 50; ++x)
                if (pixels[y * width + x] < 90 && (rows.empty() || rows.back() != y)) rows.push_back(y);
        return rows;
    };
    const auto inFrame = rowsWithInk(112);
    ASSERT_FALSE(inFrame.empty());
    EXPECT_EQ(rowsWithInk(10), inFrame);
    EXPECT_LE(std::abs(static_cast<long>(inFrame.front() - 10) - static_cast<long>(29 - inFrame.back())), 2)
        << "in the middle";
}

}  // namespace
