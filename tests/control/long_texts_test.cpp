// Texts of several lines, and those that grow.
#include "drawn_text.h"
#include "editing.h"
#include "newobject/newobject.h"

namespace {

// Drives a live control with keys, clicks and the wheel to check fields whose text has several
// lines or whose rows grow with it. A test builds its own Running from form source, goes to a cell
// with GoTo, types or clicks, and sends ZVEM_ACCEPT_EDIT before it compares stored texts, since
// what is typed must first be confirmed. The window behind ZVEM_EDITOR is the field being edited,
// and DrawnText tells where the same text stands when it is painted. LinesInField and
// WithoutBlanks bring both into a form that can be compared. Much of the rest settles when Enter
// breaks a line and when it moves on.
TEST(Editing, WhoTypesSeesItAlsoInAnEmptyTextThatMayGrow) {
    const Running running("employee_card");
    running.retrieve({std::int64_t{3}});
    ASSERT_EQ(zveModify(running.control, "zevoform.detail.height.autosize=yes notes.height.autosize=yes"),
              "");
    zveSetItemString(running.control, 1, 9, "");
    GoTo(running, 1, 9);
    TypeText("x");
    PumpMessages();
    // Both rectangles are in screen coordinates, so their intersection is the part of the field
    // that shows inside the control. A field that is high enough but cut off by its row or the
    // window would still fail.
    RECT field, room, seen;
    GetWindowRect(reinterpret_cast<HWND>(running.send(ZVEM_EDITOR)), &field);
    GetWindowRect(running.control, &room);
    ASSERT_TRUE(IntersectRect(&seen, field, room));
    EXPECT_GT(seen.bottom - seen.top, 30);
}

TEST(Editing, ANewRowStandsAboveTheNextOneAlsoWhereAllItsTextsMayGrow) {
    const Running running(
        "release 9;\nzevoform(units=1) detail(height=20 height.autosize=yes)\n"
        "table(column=(type=char(40) name=code) column=(type=char(40) name=label))\n"
        "column(band=detail id=1 name=code tabsequence=1 x=\"0\" y=\"2\" height=\"16\" width=\"90\" "
        "height.autosize=yes)\n"
        "column(band=detail id=2 name=label tabsequence=2 x=\"100\" y=\"2\" height=\"16\" width=\"90\" "
        "height.autosize=yes)\ndata(\"a\",\"one\",\"b\",\"two\",)");
    // The new row goes before row 1, so "a", "one" becomes row 2. The last check relies on this
    // shift.
    running.send(ZVEM_INSERT_ROW, 1);
    GoTo(running, 1, 1);
    TypeText("c");
    // x=110 lies in the second column (100 to 190) and y=10 within a first row of normal height.
    // Had the row with its empty texts shrunk to nothing, the click would land on "one" in row 2.
    MouseClick(running.control, 110, 10);
    EXPECT_EQ(running.send(ZVEM_CURRENT_ROW), 1) << "beside what was typed";
    TypeText("three");
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_EQ(running.text(1, 2), "three");
    EXPECT_EQ(running.text(2, 2), "one");
}

TEST(Editing, AFieldHasTheLinesToWhichItsTextHasGrown) {
    const Running running(
        "release 9;\nzevoform(units=1) detail(height=20 height.autosize=yes)\n"
        "table(column=(type=char(200) name=remark))\ndata(null,)\n"
        "column(band=detail id=1 name=remark tabsequence=1 x=\"0\" y=\"0\" height=\"16\" width=\"90\" "
        "edit.autoselect=yes height.autosize=yes)\n");
    GoTo(running, 1, 1);
    TypeText("More words than one line has room for");
    PumpMessages();
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    // EM_GETLINECOUNT counts wrapped lines too, so a text without any break of its own gives more
    // than 1 once the field is high enough to wrap it. It is asked after the edit is accepted,
    // with the editor still open.
    EXPECT_GT(SendMessage(reinterpret_cast<HWND>(running.send(ZVEM_EDITOR)), EM_GETLINECOUNT, 0, 0), 1);
    // Typing goes on without a new GoTo. With edit.autoselect=yes, a field that selected its text
    // again on accepting would lose the whole sentence to these letters.
    TypeText(", and more");  // where he was
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_EQ(running.text(1, 1), "More words than one line has room for, and more");
}

TEST(Editing, AClickIntoARemarkOfANewFormReplacesNothing) {
    const ZVE_NEWCOLUMN remark{"remark", std::uint8_t(zve::Type::String), 300};
    std::string error;
    const Running running(zveSyntaxFromDescription({&remark, 1}, {}, {}, "style(type=form)", error));
    running.send(ZVEM_INSERT_ROW);
    zveSetItemString(running.control, 1, 1, "Likes short lessons");
    RECT field, room;
    GoTo(running, 1, 1);
    GetWindowRect(reinterpret_cast<HWND>(running.send(ZVEM_EDITOR)), &field);
    GetWindowRect(running.control, &room);
    // The focus leaves the control first, so that the click has to enter the field afresh, which
    // is when a text might get selected.
    SetFocus(running.parent());
    // The difference of the two window corners turns screen coordinates into a point within the
    // control, 60 to the right and 6 down in the field.
    MouseClick(running.control, field.left - room.left + 60, field.top - room.top + 6);
    TypeText("!");
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    // Where the "!" lands depends on the width of the letters, so the length alone is compared: 19
    // characters and one more. Had the click selected the text, just 1 would be left.
    EXPECT_EQ(running.text(1, 1).size(), std::string("Likes short lessons!").size());
}

TEST(Editing, EnterBreaksTheLineOfALongFieldWithCtrlToo) {
    const Running running(
        "release 9;\nzevoform(units=1) detail(height=50)\ntable(column=(type=char(50) name=note))\n"
        "column(band=detail id=1 name=note tabsequence=10 x=\"0\" y=\"0\" height=\"48\" width=\"100\")\n"
        "data(\"one\",\"two\")");
    for (const long row : {1, 2}) {
        GoTo(running, row, 1);
        // End also drops a selection made on entering, which the line break would otherwise
        // replace.
        KeyPress(VK_END);
        KeyPress(VK_RETURN, MK_CONTROL);
        TypeText("more");
        running.send(ZVEM_ACCEPT_EDIT);
        // The break is stored as a single \n, without \r, in a text that had no break before.
        EXPECT_EQ(running.text(row, 1), row == 1 ? "one\nmore" : "two\nmore");
    }
}

// Two empty rows: the first takes the text under test, the second is a place to go to, so that a
// click enters the first from outside. One test replaces the first "190" found here and inserts an
// attribute before "edit.auto", so the column's height must remain the first "190".
constexpr const char* kRemarks =
    "release 9;\nzevoform(units=1)\ndetail(height=200)\ntable(column=(type=char(999) name=remark))\n"
    "column(band=detail id=1 name=remark tabsequence=10 x=\"0\" y=\"0\" height=\"190\" width=\"130\" "
    "edit.autoselect=no)\n"
    "data(\"\",\"\",)";
// "prefers e-mail" is in here twice, so a search for "e-mail" finds the earlier one. The words
// that tests look up alone, such as "bigger" and "moved", occur once.
constexpr const char* kRemark =
    "prefers e-mail; key no. 17 lent out; prefers e-mail; moved house, wants a bigger plot; knee trouble";

using Lines = std::vector<std::string>;

// Where a line ends counts, and not the blanks there, or those in place of a tab.
Lines WithoutBlanks(Lines lines) {
    // Blanks between words go as well, so what is compared is how the letters are spread over the
    // lines. Empty lines at the end are dropped afterwards, while those in the middle still count.
    for (std::string& line : lines) std::erase_if(line, [](char c) { return c == ' ' || c == '\t'; });
    while (!lines.empty() && lines.back().empty()) lines.pop_back();
    return lines;
}

// With EM_FMTLINES on, the edit control returns its text with \r\r\n where it wraps and \r\n where
// the text itself breaks. Dropping \r and splitting at \n treats both alike: "a\r\r\nb\r\nc" gives
// a, b, c. An empty text gives no lines at all.
Lines LinesInField(const Running& running) {
    const HWND field = reinterpret_cast<HWND>(running.send(ZVEM_EDITOR));
    SendMessage(field, EM_FMTLINES, TRUE, 0);
    const std::string marked = GetWindowText(field);
    // Switched off again, or whoever reads the field's text next would get the wraps as if they
    // were part of it.
    SendMessage(field, EM_FMTLINES, FALSE, 0);
    Lines lines(1);
    for (const char c : marked)
        if (c == '\n')
            lines.emplace_back();
        else if (c != '\r')
            lines.back() += c;
    return WithoutBlanks(std::move(lines));
}

TEST(Editing, ALongTextHasTheLinesInWhichItIsDrawn) {
    const Running running(kRemarks);
    // Places where two ways of wrapping easily differ: hyphens and slashes, words wider than the
    // field, runs of blanks, tabs, breaks of the text's own, writing without blanks, writing from
    // right to left, and characters made of several code units.
    const char* texts[] = {
        kRemark,
        "Karl-Theodor-von-Dalberg-Straße and/or Donaudampfschifffahrtsgesellschaftskapitän",
        "several   blanks    and many                                        more   ",
        "                                                               behind blanks",
        "a\ttab\tor\ttwo\tbefore\tthe end\t",
        "lines\n\nof their own, also long ones that go on\n",
        "東京都です。東京都大阪府、ABC 東京都大阪府です。東京",
        "אני גר ברחוב הירקון ורוצה גינה גדולה יותר בבקשה",
        "office e\u0301te\u0301 😀😀😀😀😀😀😀😀😀😀😀😀😀😀 fin"};
    for (const char* text : texts) {
        SCOPED_TRACE(text);
        zveSetItemString(running.control, 1, 1, text);
        GoTo(running, 1, 1);
        EXPECT_EQ(LinesInField(running), WithoutBlanks(DrawnText(running, text).lines));
    }
}

TEST(Editing, KeysLeadThroughTheLinesInWhichATextIsDrawn) {
    const Running running(kRemarks);
    // The keys follow a click into "bigger", and the "+" typed then must turn "before" into "now".
    // The expected lines are "e-mail; moved house,", "wants a bigger plot;" and "knee trouble":
    // Home leads to "wants", Home and Down to "knee". Without keys a double click selects the
    // word, and "+" replaces it.
    const struct {
        std::vector<int> keys;
        const char *before, *now;
    } cases[] = {{{}, "bigger", "+"},
                 {{VK_HOME}, "wants", "+wants"},
                 {{VK_END}, "plot;", "plot;+"},
                 {{VK_HOME, VK_DOWN}, "knee", "+knee"},
                 {{VK_HOME, VK_UP}, "e-mail; moved", "+e-mail; moved"}};
    for (const auto& [keys, before, now] : cases) {
        SCOPED_TRACE(now);
        // The text is set anew for each case, as the one before has typed into it.
        zveSetItemString(running.control, 1, 1, kRemark);
        GoTo(running, 1, 1);
        // The place of the word is taken before going to row 2, so the click that follows enters
        // the first row at the letter as it was drawn.
        const DrawnText drawn(running, kRemark);
        const auto word = drawn.middleOf("bigger");
        ASSERT_TRUE(word);
        GoTo(running, 2, 1);
        keys.empty() ? MouseDoubleClick(running.control, word->x, word->y)
                     : MouseClick(running.control, word->x, word->y);
        for (const int key : keys) KeyPress(key);
        TypeText("+");
        EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
        std::string wanted = kRemark;
        // "e-mail; moved" includes the next word so that find skips the first "e-mail" and hits
        // the one in the line above "bigger".
        wanted.replace(wanted.find(before), std::string(before).size(), now);
        EXPECT_EQ(running.text(1, 1), wanted);
    }
}

// A scroll bar makes the lines narrower, but not while somebody points at a letter.
TEST(Editing, APressMeansTheLetterThatIsDrawnThereAlsoWhereABarMayCome) {
    // "fits" tells whether the whole text has room in the height. At 60 it has not: the bar takes
    // some width and the field's lines must differ from the drawn ones. At 72 and 190 they must be
    // the same.
    constexpr struct {
        const char *height, *selectsAll;
        bool fits;
    } cases[] = {{"60", "no", false}, {"60", "yes", false}, {"72", "no", true}, {"190", "no", true}};
    for (const auto& [height, selectsAll, fits] : cases) {
        SCOPED_TRACE(std::string(height) + selectsAll);
        std::string source = kRemarks;
        source.replace(source.find("190"), 3, height);
        // A length of 0 makes this an insertion before edit.autoselect, which stays and is set by
        // zveModify below.
        source.replace(source.find("edit.auto"), 0, "edit.vscrollbar=yes ");
        const Running running(source);
        zveModify(running.control, std::string("remark.edit.autoselect=") + selectsAll);
        zveSetItemString(running.control, 1, 1, kRemark);
        GoTo(running, 1, 1);
        PumpMessages();
        const DrawnText drawn(running, kRemark);
        const Lines lines = LinesInField(running);
        EXPECT_EQ(lines == WithoutBlanks(drawn.lines), fits);
        const auto word = drawn.middleOf("moved");
        ASSERT_TRUE(word);
        GoTo(running, 2, 1);
        // The point comes from the drawn lines, though the field wraps differently once its bar is
        // there. The press must still meet "moved".
        MouseDoubleClick(running.control, word->x, word->y);
        // Waits until the field has the lines measured before, narrowed by the bar where it
        // doesn't fit. The selected word must outlast that new wrapping, or "+" would land
        // elsewhere.
        PumpMessagesUntil([&] { return LinesInField(running) == lines; });
        TypeText("+");
        EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
        std::string wanted = kRemark;
        wanted.replace(wanted.find("moved"), 5, "+");
        EXPECT_EQ(running.text(1, 1), wanted);
    }
}

TEST(Editing, ALongTextStaysAtItsSideOrInTheMiddle) {
    for (const char* alignment : {"1", "2"}) {
        SCOPED_TRACE(alignment);
        const Running running(kRemarks);
        zveModify(running.control, std::string("remark.alignment=") + alignment);
        zveSetItemString(running.control, 1, 1, "one two\nthe second line");
        GoTo(running, 1, 1);
        // The place of "one" depends on the alignment. If the field set its lines differently from
        // the drawing, the double click would select another word or none, and "+" would not
        // replace just "one".
        const auto word = DrawnText(running, "one two\nthe second line").middleOf("one");
        GoTo(running, 2, 1);
        MouseDoubleClick(running.control, word->x, word->y);
        TypeText("+");
        EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
        EXPECT_EQ(running.text(1, 1), "+ two\nthe second line");
    }
}

// Also blanks that don't break, and the ends of lines that are no paragraphs.
TEST(Editing, ALongTextChangesOnlyWhereOneTypes) {
    // kSmall is adapted to a long text: the field and its row get higher, and edit.case=upper and
    // the check for a length of 3 go, since the text is in small letters and longer than that.
    std::string source = kSmall;
    const std::string_view column = "height=\"16\" width=\"100\" resizeable=1 moveable=1 edit.case=upper";
    source.replace(source.find(column), column.size(), "height=\"60\" width=\"100\"");
    source.replace(source.find("detail(height=20"), 16, "detail(height=64");
    source.replace(source.find("validation=\"len(code) = 3\""), 26, "");
    const Running running(source);
    const long row = running.send(ZVEM_INSERT_ROW);
    // A no-break space, a line separator (U+2028) and a \r\n. The comparison with text + '!' at
    // the end fails if any of them is turned into a plain blank or \n.
    const std::string text = "a\u00a0b\u2028c\r\nd";
    zveSetItemString(running.control, row, 1, text.c_str());
    GoTo(running, row, 1);
    // With Ctrl, End goes behind the whole text. Alone it would stop at the end of a line.
    KeyPress(VK_END, MK_CONTROL);
    TypeText("!");
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_EQ(running.text(row, 1), text + '!');
}

TEST(Editing, TheWheelScrollsALongTextBeforeTheForm) {
    const Running running(
        "release 9;\nzevoform(units=1)\ndetail(height=100)\ntable(column=(type=char(999) name=notes))\n"
        "text(band=detail text=\"Notes\" x=\"0\" y=\"0\" height=\"16\" width=\"80\")\n"
        "column(band=detail id=1 name=notes tabsequence=10 x=\"0\" y=\"20\" height=\"50\" width=\"200\" "
        "edit.limit=0 edit.vscrollbar=yes)\ndata(\"1\n2\n3\n4\n5\n6\n7\n8\n9\",\"short\",\"x\",\"y\",\"z\",)",
        {300, 150});
    GoTo(running, 1, 1);
    const HWND text = GetFocus();
    // The first text has nine lines in a field 50 high, so the wheel belongs to the field, and the
    // form must stay at row 1 through all nine turns.
    for (int turns = 0; turns < 9; ++turns) MouseWheel(text, 20, 20, -1);
    EXPECT_EQ(running.send(ZVEM_CURRENT_ROW), 1);
    GoTo(running, 2, 1);
    // "short" leaves nothing to scroll in the field, so the same turns now move the form on to
    // later rows.
    for (int turns = 0; turns < 9; ++turns) MouseWheel(running.control, 20, 60, -1);
    EXPECT_GT(running.send(ZVEM_CURRENT_ROW), 2);
}

TEST(Editing, EnterEmptiesNoTextOfSeveralLinesThatIsPassedThrough) {
    const Running running(
        "release 9;\nzevoform(units=1)\ndetail(height=60)\ntable(column=(type=char(99) name=address))\n"
        "column(band=detail id=1 name=address tabsequence=10 x=\"0\" y=\"2\" height=\"50\" width=\"200\" "
        "edit.limit=0 edit.autoselect=yes)\ndata(\"Oak Road 7\",\"Elm Road 8\",)");
    GoTo(running, 1, 1);
    // The text is selected on entering. Enter must go to the next row here and not put a line
    // break in place of the selection.
    KeyPress(VK_RETURN);
    EXPECT_EQ(running.send(ZVEM_CURRENT_ROW), 2);
    // End drops the selection and shows that somebody is at work in this text, so the next Enter
    // breaks the line.
    KeyPress(VK_END);
    KeyPress(VK_RETURN);
    TypeText("York");
    // Now all is selected by hand, and Enter must not replace it either.
    KeyPress('A', MK_CONTROL);
    KeyPress(VK_RETURN);
    running.send(ZVEM_ACCEPT_EDIT);
    EXPECT_EQ(running.text(1, 1), "Oak Road 7");
    // The start and the end are checked apart, so the break between them may be \n or \r\n.
    EXPECT_EQ(running.text(2, 1).substr(0, 10), "Elm Road 8");
    EXPECT_TRUE(running.text(2, 1).ends_with("\nYork"));
}

// Where nothing is selected on the way, too.
TEST(Editing, EnterLeadsThroughAFormPastItsNotes) {
    const struct {
        const char *selects, *notes;
        std::string after;
    } cases[] = {{"yes", "", "x\ny"},
                 {"no", "", "x\ny"},
                 {"yes", "Paid~nLate", "Paid\nLatex\ny"},
                 {"no", "Paid~nLate", "Paid\nLatex\ny"}};
    for (const auto& [selects, notes, after] : cases) {
        SCOPED_TRACE(std::string(notes) + ", selects: " + selects);
        // Builds a label and its column at the same height. The tab sequence is the number with a
        // 0 behind it, so field 2 gets 20.
        const auto field = [selects](int number, int y, int height) {
            return "text(band=detail text=\"Label\" x=\"0\" y=\"" + std::to_string(y) +
                   "\" height=\"16\" width=\"80\")\ncolumn(band=detail id=" + std::to_string(number) +
                   " name=c" + std::to_string(number) + " tabsequence=" + std::to_string(number) +
                   "0 x=\"90\" y=\"" + std::to_string(y) + "\" height=\"" + std::to_string(height) +
                   "\" width=\"200\" edit.limit=0 edit.autoselect=" + selects + ")\n";
        };
        const Running running(
            "release 9;\nzevoform(units=1)\ndetail(height=120)\n"
            "table(column=(type=char(99) name=c1) column=(type=char(99) name=c2) "
            "column=(type=char(99) name=c3))\n" +
            field(1, 2, 16) + field(2, 22, 60) + field(3, 90, 16) + "data(\"Ann\",\"" + notes + "\",\"\")");
        GoTo(running, 1, 1);
        KeyPress(VK_RETURN);
        // The second Enter passes the notes, which are 60 high and would have room for a break.
        // "York" must therefore end up in the third field.
        KeyPress(VK_RETURN);
        TypeText("York");
        EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
        GoTo(running, 1, 2);
        KeyPress(VK_END, MK_CONTROL);
        // Once something is typed in the notes, the next Enter breaks the line: "x", Enter, "y"
        // gives "x\ny".
        TypeText("x");
        KeyPress(VK_RETURN);
        TypeText("y");
        EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
        EXPECT_EQ(running.text(1, 2), after);
        EXPECT_EQ(running.text(1, 3), "York");
    }
}

// Each row is a line high, and grows with its text.
std::string GrowingList(const std::string& texts, const std::string& selects = "yes") {
    // "texts" goes into data() as it is, so callers bring the quotes and commas. A width of 90
    // makes the longer names wrap, which the tests on growing rows need.
    return "release 9;\nzevoform(units=1)\ndetail(height=20 height.autosize=yes)\n"
           "table(column=(type=char(99) name=remark))\ncolumn(band=detail id=1 name=remark tabsequence=10 "
           "x=\"0\" y=\"2\" height=\"16\" width=\"90\" height.autosize=yes edit.limit=0 edit.autoselect=" +
           selects + ")\ndata(" + texts + ")";
}

// In a list, whose rows have only grown with what they show.
TEST(Editing, EnterBreaksTheLineOfATextThatHasSeveral) {
    // Plain Enter breaks a line if the text has breaks of its own and somebody has moved in it;
    // lines that come from wrapping don't count. Otherwise it goes to row 2, where "new" replaces
    // the selected "other", or stands before it as "newother" if nothing is selected. Ctrl+Enter
    // breaks in either kind of text. A text with \r\n gets its new break as \r\n too.
    const struct {
        const char* remark;
        bool goesToItsEnd;
        int with;
        std::string first, second;
        const char* selects = "yes";
    } cases[] = {
        {"Paid~r~nLate", true, 0, "Paid\r\nLate\r\nnew", "other"},
        {"Paid~nLate", true, MK_CONTROL, "Paid\nLate\nnew", "other"},
        {"Paid~nLate", false, 0, "Paid\nLate", "new"},  // passed through
        {"Paid~nLate", false, 0, "Paid\nLate", "newother", "no"},
        {"A name that needs more than one line", true, 0, "A name that needs more than one line", "new"},
        {"A name that needs more than one line", true, MK_CONTROL,
         "A name that needs more than one line\nnew", "other"},
        {"Paid", true, 0, "Paid", "new"},
    };
    for (const auto& [remark, goesToItsEnd, with, first, second, selects] : cases) {
        SCOPED_TRACE(remark);
        const Running running(GrowingList("\"" + std::string(remark) + "\",\"other\",", selects));
        GoTo(running, 1, 1);
        if (goesToItsEnd) KeyPress(VK_END, MK_CONTROL);
        KeyPress(VK_RETURN, with);
        TypeText("new");
        EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
        EXPECT_EQ(running.text(1, 1), first);
        EXPECT_EQ(running.text(2, 1), second);
    }
}

TEST(Editing, EnterBeginsTheSecondLineOfARemarkWhereOthersHaveSome) {
    // In the first case nothing is typed and another row has two lines, so Enter breaks "Paid" as
    // well. A typed "d" makes it confirm instead. "newline" arises because row 2 is the last:
    // Enter has no row to go to, and "line" is added behind "new". In the last case Ctrl breaks
    // the line, and the plain Enter after it moves on.
    const struct {
        const char* remarks;
        const char* typed;  // behind the first one
        int with;
        std::string first, second;
    } cases[] = {
        {"\"Paid\",\"Late~nTwice\"", "", 0, "Paid\nnew\nline", "Late\nTwice"},
        {"\"Pai\",\"Late~nTwice\"", "d", 0, "Paid", "newline"},
        {"\"Paid\",\"Late\"", "", 0, "Paid", "newline"},
        {"\"Paid\",\"Late\"", "", MK_CONTROL, "Paid\nnew", "line"},
    };
    for (const auto& [remarks, typed, with, first, second] : cases) {
        SCOPED_TRACE(std::string(remarks) + typed);
        const Running running(GrowingList(remarks));
        GoTo(running, 1, 1);
        KeyPress(VK_END);
        TypeText(typed);
        KeyPress(VK_RETURN, with);
        TypeText("new");
        KeyPress(VK_RETURN);
        TypeText("line");
        EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
        EXPECT_EQ(running.text(1, 1), first);
        EXPECT_EQ(running.text(2, 1), second);
    }
}

// Who writes one line after the other down a column, with Ctrl where a text has two.
// The cell gets its second line when the name is confirmed.
TEST(Editing, ALongNameStaysInItsLineWhileItIsTypedWhereTheCellMayGrow) {
    const Running running(GrowingList("\"Ann\",\"Bob\""));
    GoTo(running, 1, 1);
    TypeText("Annemarie of Luxembourg and Nassau");
    // Home must reach the start of the whole name. Had the field wrapped it already, "St " would
    // stand before a later word.
    KeyPress(VK_HOME);
    TypeText("St ");
    // Down leaves for the next row, as there is no second line to go to yet. "Carl" then replaces
    // the selected "Bob".
    KeyPress(VK_DOWN);
    TypeText("Carl");
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_EQ(running.text(1, 1), "St Annemarie of Luxembourg and Nassau");
    EXPECT_EQ(running.text(2, 1), "Carl");
}

TEST(Editing, EnterConfirmsATextThatHasGotLinesJustNow) {
    const Running running(GrowingList("\"A name that needs more than one line\",\"other\""));
    GoTo(running, 1, 1);
    KeyPress(VK_END);
    KeyPress(VK_RETURN, MK_CONTROL);
    TypeText("and another");
    // The text had no break of its own when it was entered, so the one just made with Ctrl doesn't
    // turn plain Enter into a line break. It confirms, and "next" replaces "other".
    KeyPress(VK_RETURN);
    TypeText("next");
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_EQ(running.text(1, 1), "A name that needs more than one line\nand another");
    EXPECT_EQ(running.text(2, 1), "next");
}

}  // namespace
