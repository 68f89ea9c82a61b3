#include <filesystem>
#include <regex>

#include "control/layout/measuring.h"
#include "control/print_order.h"
#include "control/richtext/text_layout.h"
#include "newobject/newobject.h"
#include "richtext/following.h"
#include "richtext/richtext.h"
#include "running.h"
#include "runtime/drawing/drawing.h"
#include "tests/content.h"
#include "tests/temporary_folder.h"
#include "win32/system.h"
#include "win32/testing_dialogs.h"

namespace {

using richtext::Document;
using richtext::ReadRtf;

std::string TextOf(const Document& document) {
    std::string text;
    for (const richtext::Paragraph& paragraph : document) {
        if (!text.empty()) text += '\n';
        for (const richtext::Piece& piece : paragraph.pieces)
            text += !piece.picture.empty() ? "[" + piece.picture + "]"
                    : piece.field.empty()  ? piece.text
                                           : "<" + piece.field + "|" + piece.text + ">";
    }
    return text;
}

TEST(RichText, ReadsWhatOtherProgramsWrite) {
    const struct {
        const char* rtf;
        const char* text;
    } cases[] = {
        {R"({\rtf1\ansi A\par B\par})", "A\nB"},
        {R"({\rtf1 {\*\generator Some;}{\info{\title x}}A\'e4\u8364?\~b{\b c}})", "Aä€\u00A0bc"},
        {R"({\rtf1\uc2 \u-10179??\u-8704??x})", "😀x"},
        {R"({\rtf1 \u-10179?\u-8704?\u-8704?x})", "😀x"},
        {R"({\rtf1 {\field{\*\fldinst{ MERGEFIELD  name \\* MERGEFORMAT}}{\fldrslt{Anna}}}!})",
         "<name|Anna>!"},
        {R"({\rtf1 Dear {\field{\*\fldinst emp_name}},\line x\tab y})", "Dear <emp_name|>,\nx\ty"},
        {R"({\rtf1 \{a\\\}})", "{a\\}"},
        {R"({\rtf1\ansi\ansicpg1250 \'e8\'80})", "č€"},
        {R"({\rtf1\ansi\ansicpg1252\deff0{\fonttbl{\f0\fcharset204 Arial;}{\f1\fcharset0 Arial;}})"
         R"(\'cf{\f1\'cf}\u1088\'f0\'f0})",
         "ПÏрр"},
        {R"({\rtf1\ansi\ansicpg932 \'83A\'83\par\'95\\})", "ア\n表"},
        {R"({\rtf1\ansi\ansicpg99999 \'93})", "\u201C"},
        {R"({\rtf1 A{\v hidden} b\v c\v0 d{\headerl left}{\footerr right}})", "A bd"},
        {R"({\rtf1 See {\field{\*\fldinst HYPERLINK "http://a.b"}{\fldrslt\ul our \b page}}, p. )"
         R"({\field{\*\fldinst PAGE}{\fldrslt 3}} for {\field{\*\fldinst emp_name}{\fldrslt Ann}}.})",
         "See our page, p. 3 for <emp_name|Ann>."},
        {R"({\rtf1{\header\pard{\pict 41}{\field{\*\fldinst PAGE}{\fldrslt 1}}\par}{\*\ftnsep\par}B\par})",
         "B"},
        {R"({\rtf1{\*\shppict{\pict\pngblip 41}}{\nonshppict{\pict\wmetafile8 42}}})", "[A]"},
        {R"({\rtf1{\*\shppict{\pict\emfblip 41}}{\nonshppict{\pict\wmetafile8 42}}})", "[B]"},
        {R"({\rtf1{\shp{\*\shpinst{\sp{\sn pib}{\sv{\pict 41}}}}{\shprslt\par{\pict 42}}}})", "[A]"},
        {R"({\rtf1{\pict 41}{\shp{\*\shpinst{\sp{\sn shapeType}{\sv 136}}}{\shprslt{\pict 42}C}}})",
         "[A][B]C"},
        {R"({\rtf1{\nonshppict{\pict 41}}{\nonshppict{\pict 42}}})", "[A][B]"},
        {R"({\rtf1{\shpgrp{\*\shpinst{\shp{\*\shpinst{\sv{\pict 41}}}}}{\shprslt{\pict 42}}}{\pict 43}})",
         "[B][C]"},
        {R"({\rtf1{\shp{\*\shpinst{\shptxt C{\*\shppict{\pict 41}}{\nonshppict{\pict 42}}}}{\shprslt C}}})",
         "C[A]"},
        {R"({\rtf1{\shp{\*\shpinst{\sp{\sn x}{\sv 1}}{\shptxt\pard Box\par}}{\shprslt{\*\do{\dptxbxtext Box}}}}Text})",
         "Box\nText"},
        {R"({\rtf1 open {\b never closed)", "open never closed"},
        {"plain", "plain"},
        {"", ""},
    };
    const auto knows = [](std::string_view name) { return name == "emp_name"; };
    for (const auto& each : cases) EXPECT_EQ(TextOf(ReadRtf(each.rtf, knows)), each.text) << each.rtf;
}

TEST(RichText, MeasuresStaySoSmallThatTheyCanBeAdded) {
    const richtext::Layout layout = ReadRtf(R"({\rtf1\li-5\fi-2147483648\tx2147483647 x})")[0].layout;
    EXPECT_GT(layout.first, -10'000'000);
    EXPECT_LT(layout.tabs.at(0).position, 10'000'000);
}

TEST(RichText, ComesBackAsWritten) {
    Document document = ReadRtf(
        R"({\rtf1\deff0{\fonttbl{\f0 Arial;}{\f1 Times New Roman;}}{\colortbl ;\red255\green0\blue9;})"
        R"(\pard\qj\li720\fi-300\sa120\tx900 {\f1\fs30\b\i\ul\strike\sub\cf1\highlight1 Ünter {} 😀}\par)"
        R"(\page\pard\qr\sl360\slmult1 {\field{\*\fldinst city}{\fldrslt Köln}}{\pict\pngblip\picwgoal300 00ff10})"
        R"({\pict{\*\blipuid 0a}\wmetafile8\picw20\picwgoal300 0100ff}\par\pard\par})");
    ASSERT_EQ(document.size(), 3U);
    EXPECT_TRUE(document[1].layout.beginsPage);
    EXPECT_NE(WriteRtf(document).find("{\\pict\\wmetafile8\\picw20\\picwgoal300 0100ff}"), std::string::npos);
    EXPECT_NE(WriteRtf(document).find("\\sl360\\slmult1"), std::string::npos);
    EXPECT_EQ(WriteRtf(ReadRtf(WriteRtf(document))), WriteRtf(document));
    EXPECT_EQ(ReadRtf(WriteRtf(document))[0].pieces, document[0].pieces);
    // The editor keeps it too.
    const Running owner("employee_list");
    InitRichText();
    const HWND editor =
        CreateWindowEx(0, "KXRTC80", "", WS_CHILD, 0, 0, 300, 300, owner.parent(), nullptr, nullptr, nullptr);
    richtext::SetDocument(editor, document);
    EXPECT_EQ(WriteRtf(richtext::GetDocument(editor)), WriteRtf(document));
}

// One letter stands for a paragraph; what people write in a copy begins with it.
TEST(RichText, CopiesFollowTheirOriginal) {
    const struct {
        const char *before, *now, *copy, *followed;
        bool isWhole = true;
    } cases[] = {
        {"A||B||C", "A||b||C", "A!||B||C", "A!||b||C"},
        {"A|B", "a|B", "A|B!", "a|B!"},
        {"A||B", "a|X||B", "A||B||P.S.", "a|X||B||P.S."},
        {"A|B|C|D", "A|D", "A!|B|C|D", "A!|D"},
        {"A|B|C", "A|B|x|C|y", "New|A|B|C!", "New|A|B|x|C!|y"},
        {"A|B|C", "A|B|x|C", "A|C", "A|x|C"},
        {"A|B|C", "A|b|C|d", "A|b|C!", "A|b|C!|d"},
        {"A|B|C", "A|b|c", "A|B!|C", "A|B!|c", false},
        {"A|B", "A|b", "A|b", "A|b"},
        {"A|B", "B|A", "A!|B", "A!|B", false},
        {"A|B|C", "C", "A|B!|C", "A|B!|C", false},
        {"A", "B", "", "", false},
    };
    const auto document = [](std::string text) {
        std::ranges::replace(text, '|', '\n');
        return richtext::ReadPlain(text);
    };
    for (const auto& each : cases) {
        richtext::Copy copy{document(each.copy), document(each.before)};
        EXPECT_EQ(richtext::Follow(copy, document(each.now)), each.isWhole) << each.copy;
        std::string text = TextOf(copy.text);
        std::ranges::replace(text, '\n', '|');
        EXPECT_EQ(text, each.followed);
    }
}

TEST(RichText, SurvivesAnyDamage) {
    const std::string whole =
        R"({\rtf1{\fonttbl{\f0 Arial;}}{\colortbl;\red1;}\u-10179?\'e4{\field{\*\fldinst a}{\fldrslt b}}{\pict 0a}\bin3 abc\par})";
    for (std::size_t at = 0; at < whole.size(); ++at) {
        EXPECT_FALSE(ReadRtf(whole.substr(0, at)).empty());
        for (const char c : {'{', '}', '\\', '9', '-', '\xFF'}) {
            std::string damaged = whole;
            damaged[at] = c;
            EXPECT_FALSE(ReadRtf(WriteRtf(ReadRtf(damaged))).empty());
        }
    }
}

HWND TextWindow(const Running& running) {
    for (HWND child = GetWindow(running.control, GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT))
        if (GetDlgCtrlID(child) == 1) return child;
    return nullptr;
}

TEST(RichTexts, EachRowHasItsOwn) {
    const Running running("welcome_letter");
    const long rows = running.retrieve();
    ASSERT_GT(rows, 2);
    if (const char* folder = std::getenv("CONTROL_PICTURES")) {
        PumpMessages();
        SaveWindowPicture(running.parent(), std::string(folder) + "/letter.png");
    }
    const HWND text = TextWindow(running);
    EXPECT_NE(GetWindowText(text).find("Dear " + running.text(1, 1) + ","), std::string::npos);
    zveSetCurrentCell(running.control, 2, 1);
    EXPECT_NE(GetWindowText(text).find("Dear " + running.text(2, 1) + ","), std::string::npos);

    EXPECT_EQ(zveModify(running.control, "zevoform.print.preview=yes"), "");
    PumpMessages();
    EXPECT_FALSE(IsWindowVisible(text));
    // Whoever gets a letter gets no other one.
    EXPECT_EQ(zveDescribe(running.control, "evaluate('pagecount()',1)"), "1");
    EXPECT_EQ(zveDescribe(running.control, "zevoform.firstrowonpage"), "2") << "whose letter showed";
    running.send(ZVEM_NEXT_PAGE);
    EXPECT_EQ(zveDescribe(running.control, "zevoform.firstrowonpage"), "3");
    if (const char* folder = std::getenv("CONTROL_PICTURES"))
        SaveWindowPicture(running.parent(), std::string(folder) + "/letter_pages.png");
}

// What somebody writes stays with its row; a value goes into the row's cell.
TEST(RichTexts, AreWrittenRowByRow) {
    const Running running("welcome_letter");
    running.retrieve();
    const HWND text = TextWindow(running);
    Document letter = richtext::GetDocument(text);
    for (richtext::Piece& piece : letter[0].pieces)
        if (piece.field == "emp_name") piece.text = "Zoë";
    letter.back().pieces.emplace_back().text = "P.S.";
    richtext::SetDocument(text, letter);
    zveSetCurrentCell(running.control, 2, 1);
    EXPECT_EQ(running.text(1, 1), "Zoë");
    EXPECT_EQ(zveDescribe(running.control, "zevoform.firstrowonpage"), "2");
    EXPECT_EQ(GetWindowText(text).find("P.S."), std::string::npos);
    running.send(ZVEM_PRIOR_PAGE);
    EXPECT_NE(GetWindowText(text).find("Dear Zoë,"), std::string::npos);
    EXPECT_NE(GetWindowText(text).find("P.S."), std::string::npos);
    EXPECT_EQ(running.send(ZVEM_MODIFIED_COUNT), 1);
}

// No database holds it.
TEST(RichTexts, GoAlongWithTheirRowsAsTheyWereWritten) {
    const TemporaryFolder folder;
    const Running running("welcome_letter"), sharing("welcome_letter"), loaded("welcome_letter");
    running.retrieve();
    const auto shows = [](const Running& shown, long row) {
        zveSetCurrentCell(shown.control, row, 1);
        return GetWindowText(TextWindow(shown)).find("P.S.") != std::string::npos;
    };
    EXPECT_FALSE(zveHasUnsavedTexts(running.control));
    zveSetCurrentCell(running.control, 2, 1);
    running.send(ZVEM_FOCUS_TEXT);
    KeyPress(VK_END, MK_CONTROL);
    TypeText("P.S.");

    // It wasn't taken yet.
    ASSERT_TRUE(zveShareData(running.control, sharing.control));
    zveShareDataOff(sharing.control);
    std::string block;
    ASSERT_TRUE(zveReportDataStore(running.control, &block));
    ASSERT_TRUE(zveReportDataLoad(loaded.control, block));
    EXPECT_TRUE(zveHasUnsavedTexts(running.control));
    const std::string file = folder / "letters.qrf";
    ASSERT_TRUE(zveReportDataStore(running.control, file));
    EXPECT_FALSE(zveHasUnsavedTexts(running.control));
    const std::unique_ptr<ZVE_OBJECT, decltype(&zveDestroyObject)> object(zveCreateFromEntryName(file),
                                                                          zveDestroyObject);
    ASSERT_TRUE(object);
    const Running opened(zveDescribe(object.get(), "zevoform.syntax"));
    for (const Running* each : {&running, &sharing, &loaded, &opened}) {
        EXPECT_TRUE(shows(*each, 2));
        EXPECT_FALSE(shows(*each, 1));
    }
    EXPECT_TRUE(zveHasUnsavedTexts(sharing.control));
    EXPECT_FALSE(zveHasUnsavedTexts(opened.control));

    running.retrieve();
    EXPECT_FALSE(shows(running, 2));
    EXPECT_FALSE(zveHasUnsavedTexts(running.control));
}

// Else one of many letters goes out with the old wording.
TEST(RichTexts, FollowTheDesignWhereNobodyWrote) {
    const Running running("welcome_letter");
    running.retrieve();
    zveSetCurrentCell(running.control, 2, 1);
    running.send(ZVEM_FOCUS_TEXT);
    KeyPress(VK_HOME, MK_CONTROL);
    TypeText("My ");
    KeyPress(VK_END, MK_CONTROL);
    KeyPress(VK_RETURN);
    TypeText("P.S.");
    ASSERT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    std::string design = zveDescribe(running.control, "zevoform.syntax");
    const auto change = [&](std::string_view from, std::string_view to) {
        design.replace(design.find(from), from.size(), to);
        zveChangeDesign(running.control, zveCompile(design), ZVE_KEPT::REPORTS);
        PumpMessages();
        return GetWindowText(TextWindow(running));
    };
    // Whoever designs may take back what he has just deleted beside it.
    std::string letter = GetWindowText(TextWindow(running));
    const std::string before = "Sincerely,\\par\\par", deleted = "\\par Your personnel department";
    EXPECT_EQ(change(deleted, "").find("Your personnel"), std::string::npos);
    EXPECT_EQ(change(before, before + deleted), letter);

    letter = change("We look forward to", "We all look forward to");
    EXPECT_TRUE(letter.starts_with("My Dear " + running.text(2, 1) + ",")) << letter;
    EXPECT_NE(letter.find("We all look forward to"), std::string::npos) << letter;
    EXPECT_EQ(zveStatusText(running.control), "");

    letter = change("Dear ", "Hello ");
    EXPECT_TRUE(letter.starts_with("My Dear ")) << letter;
    const std::string told = "Row 2 keeps its own wording where the design was changed";
    EXPECT_EQ(zveStatusText(running.control), told);
    const TemporaryFolder folder;
    control::PrintOrder order;
    order.file = folder / "letters.pdf";
    EXPECT_EQ(zvePrint(running.control, order), 0);
    EXPECT_EQ(zveLastMessage(running.control), told);
    letter = change("Sincerely", "Yours");
    EXPECT_NE(letter.find("Yours,"), std::string::npos) << letter;
    EXPECT_NE(zveStatusText(running.control), "");
    zveSetCurrentCell(running.control, 1, 1);
    EXPECT_TRUE(GetWindowText(TextWindow(running)).starts_with("Hello "));
    change("Hello ", "Dear ");
    EXPECT_EQ(zveStatusText(running.control), "");
}

// Nobody looks at the rows that a report keeps while its design changes.
TEST(RichTexts, FollowTheDesignOfAFile) {
    const TemporaryFolder folder;
    const std::string file = folder / "letters.qrf";
    {
        const Running running("welcome_letter");
        running.retrieve();
        running.send(ZVEM_FOCUS_TEXT);
        KeyPress(VK_END, MK_CONTROL);
        TypeText("P.S.");
        ASSERT_TRUE(zveReportDataStore(running.control, file));
    }
    const std::unique_ptr<ZVE_OBJECT, decltype(&zveDestroyObject)> object(zveCreateFromEntryName(file),
                                                                          zveDestroyObject);
    ASSERT_TRUE(object);
    std::string design = zveDescribe(object.get(), "zevoform.syntax");
    design.replace(design.find("Dear "), 5, "Hello ");
    const std::string letter = GetWindowText(TextWindow(Running(design)));
    EXPECT_TRUE(letter.starts_with("Hello ")) << letter;
    EXPECT_NE(letter.find("P.S."), std::string::npos) << letter;
}

// Of one row: the employee's name may be typed into, the department can't.
std::string LetterOf(const std::string& settings, const std::string& detail) {
    return "release 9; zevoform(units=2 processing=7 richtext.inputfieldsvisible=yes " + settings +
           ") detail(text=\"{\\rtf1\\f0\\fs20 " + detail + "}\") header(text=\"\") footer(text=\"\") " +
           R"(table(column=(type=char(50) update=yes name=name dbname="employee.emp_name")
             column=(type=char(40) name=team dbname="department.dept_name")
             retrieve="SELECT 'Ann', 'Sales'")
             compute(name=day visible="1" width.autosize=yes expression="'Monday'")
             column(name=name id=1 visible="1" width.autosize=yes)
             column(name=team id=2 visible="1" width.autosize=no width="1000" alignment="1"))";
}

TEST(RichTexts, KnowWhatBelongsToAField) {
    constexpr int kRight = VK_RIGHT, kBack = VK_BACK, kDelete = VK_DELETE;
    struct Case {
        const char* detail;
        int steps;  // from the beginning of the text to the right
        std::vector<int> keys;
        const char* typed;
        const char* name;  // in the row afterwards
        const char* text;
    };
    const Case cases[] = {
        {"To {\\field{\\*\\fldinst name}}.", 6, {}, "e", "Anne", "To Anne."},
        {"To {\\field{\\*\\fldinst name}}.", 6, {kRight}, "!", "Ann", "To Ann!."},
        {"To {\\field{\\*\\fldinst name}}.", 7, {kBack}, "a", "Ana", "To Ana."},
        {"To {\\field{\\*\\fldinst name}}.", 6, {kDelete}, "", "Ann", "To Ann"},
        {"To {\\field{\\*\\fldinst name}}.", 6, {kBack, kBack, kBack}, "Bo", "Bo", "To Bo."},
        // Who takes the field away leaves the value.
        {"To {\\field{\\*\\fldinst name}}.", 6, {kBack, kBack, kBack, kBack}, "you", "Ann", "To you."},
        {"{\\field{\\*\\fldinst day}}, {\\field{\\*\\fldinst name}}", 3, {}, "x", "Ann", "Monday, Ann"},
        {"{\\field{\\*\\fldinst day}}, {\\field{\\*\\fldinst name}}", 6, {kBack}, "Now", "Ann", "Now, Ann"},
        {"{\\field{\\*\\fldinst day}}, {\\field{\\*\\fldinst name}}", 0, {}, "On ", "Ann", "On Monday, Ann"},
    };
    for (const Case& each : cases) {
        const Running running(LetterOf("", each.detail));
        ASSERT_EQ(running.retrieve(), 1);
        const HWND text = TextWindow(running);
        running.send(ZVEM_FOCUS_TEXT);
        ASSERT_EQ(GetFocus(), text);
        KeyPress(VK_HOME, MK_CONTROL);
        for (int step = 0; step < each.steps; ++step) KeyPress(kRight);
        for (const int key : each.keys) KeyPress(key);
        TypeText(each.typed);
        EXPECT_EQ(GetWindowText(text), each.text) << each.typed;
        EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
        EXPECT_EQ(running.text(1, 1), each.name) << each.typed;
    }
}

// The keys that remove words know fields as those do that remove letters.
TEST(RichTexts, WordsEndWithTheirField) {
    constexpr WPARAM kShift = MK_SHIFT, kControl = MK_CONTROL;
    const std::string day = "{\\field{\\*\\fldinst day}}", name = "{\\field{\\*\\fldinst name}}";
    const struct {
        std::string detail;
        int steps;  // from the beginning of the text to the right
        std::vector<std::pair<int, WPARAM>> keys;
        const char* text;  // with what was typed then
    } cases[] = {
        {"x" + day + name, 8, {{VK_BACK, kControl}}, "x!<name|Ann>"},
        {"x" + day + name, 1, {{VK_DELETE, kControl}}, "x!<name|Ann>"},
        {"x" + day + name, 0, {{VK_DELETE, kControl}}, "!<day|Mon day><name|Ann>"},
        {name + name, 6, {{VK_BACK, kControl}}, "<name|Ann><name|!n>"},
        {name + name, 1, {{VK_DELETE, kControl}}, "<name|A!><name|Ann>"},
        // Who mends a value's first letter means the value.
        {"x" + name, 2, {{VK_BACK, 0}}, "x<name|!nn>"},
        {"x" + name, 1, {{VK_DELETE, 0}}, "x<name|!nn>"},
        {"x\\par " + name, 2, {{VK_BACK, 0}}, "x!<name|Ann>"},
        {name, 3, {{VK_DELETE, 0}, {'1', 0}, {VK_RIGHT, 0}}, "<name|Ann1>!"},
        // Commands type nothing over what is selected.
        {"x" + day, 1, {{VK_RIGHT, kShift}, {'1', kControl}, {VK_LEFT, 0}}, "x!<day|Mon day>"},
    };
    for (const auto& [detail, steps, keys, shown] : cases) {
        std::string source = LetterOf("", detail);
        source.replace(source.find("Monday"), 6, "Mon day");
        const Running running(source);
        ASSERT_EQ(running.retrieve(), 1);
        running.send(ZVEM_FOCUS_TEXT);
        KeyPress(VK_HOME, MK_CONTROL);
        for (int step = 0; step < steps; ++step) KeyPress(VK_RIGHT);
        for (const auto& [key, with] : keys) KeyPress(key, with);
        TypeText("!");
        EXPECT_EQ(TextOf(richtext::GetDocument(TextWindow(running))), shown) << detail << " at " << steps;
    }
}

// Beneath the text the next ones stand.
TEST(RichTexts, AClickOnTheFrameLeadsToNoOther) {
    std::string source = LetterOf("", "{\\field{\\*\\fldinst name}}");
    source.replace(source.find("\"SELECT 'Ann', 'Sales'") + 1, 0, "SELECT 'Zoë', 'Sales' UNION ALL ");
    const Running running(source);
    ASSERT_EQ(running.retrieve(), 2);
    MouseClick(TextWindow(running), 0, 20);
    EXPECT_EQ(running.send(ZVEM_CURRENT_ROW), 1);
}

TEST(RichTexts, WhatReplacesMoreThanAFieldIsNoneOfIt) {
    const struct {
        const char* detail;
        int key;  // with Shift
        const char* text;
    } cases[] = {{"Dear\\par {\\field{\\*\\fldinst name}}", VK_DOWN, "To <name|Ann>"},
                 {"Dear\\par {\\field{\\*\\fldinst day}}", VK_DOWN, "To <day|Monday>"},
                 {"Dear {\\field{\\*\\fldinst name}}", VK_END, "To "},
                 {"{\\field{\\*\\fldinst name}}", VK_END, "<name|To >"}};
    for (const auto& [detail, key, shown] : cases) {
        const Running running(LetterOf("", detail));
        ASSERT_EQ(running.retrieve(), 1);
        const HWND text = TextWindow(running);
        running.send(ZVEM_FOCUS_TEXT);
        KeyPress(VK_HOME, MK_CONTROL);
        KeyPress(key, MK_SHIFT);
        TypeText("To ");
        EXPECT_EQ(TextOf(richtext::GetDocument(text)), shown) << detail;
    }
}

TEST(RichTexts, WhatReplacesASelectionIsOneStep) {
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"x", [] { TypeText("x"); }},
        {"é", [] { ComposeText("é"); }},
        {"é", [] { ComposeText("é", "´"); }},
        {"\n", [] { KeyPress(VK_RETURN); }},
        {"\t", [] { KeyPress(VK_TAB); }},
        {"Monday, ", [] { KeyPress('V', MK_CONTROL); }},
        {"", [] { KeyPress('X', MK_CONTROL); }},
    };
    for (const auto& [shown, act] : cases) {
        const Running running(LetterOf("", "{\\field{\\*\\fldinst day}}, {\\field{\\*\\fldinst name}}"));
        ASSERT_EQ(running.retrieve(), 1);
        const HWND text = TextWindow(running);
        const Document before = richtext::GetDocument(text);
        running.send(ZVEM_FOCUS_TEXT);
        KeyPress(VK_HOME, MK_CONTROL);
        for (int step = 0; step < 8; ++step) KeyPress(VK_RIGHT, MK_SHIFT);
        KeyPress('C', MK_CONTROL);
        // A field that nobody may type into goes as a whole.
        KeyPress(VK_HOME, MK_CONTROL);
        KeyPress(VK_RIGHT);
        for (int step = 0; step < 7; ++step) KeyPress(VK_RIGHT, MK_SHIFT);
        act();
        EXPECT_EQ(GetWindowText(text), shown + std::string("Ann"));
        KeyPress('Z', MK_CONTROL);
        EXPECT_EQ(richtext::GetDocument(text), before) << shown;
    }
}

// Whatever the letter said that it was copied from.
TEST(RichTexts, PastedFieldsSayTheirRowsValues) {
    std::string source = LetterOf("", "Dear {\\field{\\*\\fldinst name}}, {\\field{\\*\\fldinst team}}");
    source.replace(source.find("\"SELECT 'Ann', 'Sales'") + 1, 0, "SELECT 'Bob', 'Stock' UNION ALL ");
    for (const bool removesFirst : {false, true}) {
        const Running running(source);
        ASSERT_EQ(running.retrieve(), 2);
        running.send(ZVEM_FOCUS_TEXT);
        KeyPress('A', MK_CONTROL);
        KeyPress('C', MK_CONTROL);
        running.send(ZVEM_NEXT_PAGE);
        running.send(ZVEM_FOCUS_TEXT);
        KeyPress('A', MK_CONTROL);
        if (removesFirst) KeyPress(VK_DELETE);
        KeyPress('V', MK_CONTROL);
        EXPECT_EQ(TextOf(richtext::GetDocument(TextWindow(running))), "Dear <name|Ann>, <team|Sales>");
        KeyPress(VK_HOME);
        for (int step = 0; step < 6; ++step) KeyPress(VK_RIGHT);
        TypeText("!");
        EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
        EXPECT_EQ(running.text(2, 1), "A!nn");
    }
}

TEST(RichTexts, ValuesStayWholeWhateverComesToThem) {
    const TemporaryFolder folder;
    const std::string file = folder / "day.rtf";
    std::ofstream(file) << "{\\rtf1 x{\\field{\\*\\fldinst day}}}";
    const struct {
        std::function<void(HWND text)> act;  // behind the name's first letter
        const char* name;
        const char* text;
    } cases[] = {
        // Nobody has saved what was typed into the field that is cut and pasted.
        {[](HWND) {
             TypeText("!");
             for (const int key : {'A', 'X', 'V'}) KeyPress(key, MK_CONTROL);
         },
         "A!nn", "To <name|A!nn>."},
        {[](HWND) {
             KeyPress(VK_LEFT);
             for (int step = 0; step < 3; ++step) KeyPress(VK_RIGHT, MK_SHIFT);
             ComposeText("É");
             TypeText("va");
         },
         "Éva", "To <name|Éva>."},
        // What was cut out of a value comes back as it was, wherever it is put.
        {[](HWND) {
             KeyPress(VK_END, MK_SHIFT);
             KeyPress(VK_LEFT, MK_SHIFT);
             KeyPress('X', MK_CONTROL);
             KeyPress(VK_END);
             KeyPress('V', MK_CONTROL);
         },
         "A", "To <name|A>.nn"},
        // Where a field ends isn't seen: who selects all of its letters and more means the field.
        {[](HWND) {
             KeyPress(VK_HOME);
             for (int step = 0; step < 6; ++step) KeyPress(VK_RIGHT, MK_SHIFT);
             KeyPress('X', MK_CONTROL);
             KeyPress(VK_END);
             KeyPress('V', MK_CONTROL);
         },
         "Ann", ".To <name|Ann>"},
        // What is dragged in the meantime, or only selected, leaves the clipboard as it is.
        {[](HWND text) {
             TypeText("!");
             for (const int key : {'A', 'X'}) KeyPress(key, MK_CONTROL);
             TypeText("So ");
             KeyPress(VK_HOME, MK_SHIFT);
             MousePress(text, 12, 16);
             MouseMove(text, 60, 16);
             MouseRelease(text, 60, 16);
             KeyPress(VK_END);
             KeyPress('V', MK_CONTROL);
         },
         "A!nn", "So To <name|A!nn>."},
        {[&](HWND text) { SendMessage(text, RTCM_INSERTFILE, 3, reinterpret_cast<LPARAM>(file.c_str())); },
         "Ann", "To <name|Ann>x<day|Monday>."},
    };
    for (const auto& [act, name, shown] : cases) {
        const Running running(LetterOf("", "To {\\field{\\*\\fldinst name}}."));
        ASSERT_EQ(running.retrieve(), 1);
        const HWND text = TextWindow(running);
        running.send(ZVEM_FOCUS_TEXT);
        KeyPress(VK_HOME, MK_CONTROL);
        for (int step = 0; step < 4; ++step) KeyPress(VK_RIGHT);
        act(text);
        EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
        EXPECT_EQ(running.text(1, 1), name);
        EXPECT_EQ(TextOf(richtext::GetDocument(text)), shown);
    }
}

TEST(RichTexts, RefuseWhatIsDroppedWhereNobodyMayType) {
    const Running running(LetterOf("", "{\\field{\\*\\fldinst day}} {\\field{\\*\\fldinst name}}"));
    ASSERT_EQ(running.retrieve(), 1);
    const HWND text = TextWindow(running);
    EXPECT_FALSE(DropText(text, 30, 16, "so"));
    EXPECT_EQ(TextOf(richtext::GetDocument(text)), "<day|Monday> <name|Ann>");
    EXPECT_TRUE(DropText(text, 300, 16, " so"));
    EXPECT_EQ(TextOf(richtext::GetDocument(text)), "<day|Monday> <name|Ann> so");
}

// Letters typed for the team are refused.
std::string LetterWithTeamNumber(const std::string& detail) {
    std::string source = LetterOf("", detail);
    source.replace(source.find("type=char(40)"), 13, "type=long update=yes");
    source.replace(source.find("'Sales'"), 7, "7");
    return source;
}

TEST(RichTexts, AFieldThatStandsTwiceKeepsItsValueWhenARefusedOneIsMended) {
    const MessageBoxAnswers boxes;
    const Running running(
        LetterWithTeamNumber("{\\field{\\*\\fldinst name}}, {\\field{\\*\\fldinst name}}, "
                             "{\\field{\\*\\fldinst team}}"));
    ASSERT_EQ(running.retrieve(), 1);
    running.send(ZVEM_FOCUS_TEXT);
    KeyPress(VK_HOME, MK_CONTROL);
    KeyPress(VK_RIGHT);
    TypeText("!");
    KeyPress(VK_END, MK_CONTROL);
    KeyPress(VK_LEFT);
    TypeText("x");
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), -1);
    KeyPress(VK_BACK);
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_EQ(running.text(1, 1), "A!nn");
    EXPECT_EQ(GetWindowText(TextWindow(running)), "A!nn, A!nn, 7");
}

TEST(RichTexts, TakeBackAValueThatWentWithARefusedOne) {
    const MessageBoxAnswers boxes;
    const Running running(LetterWithTeamNumber("{\\field{\\*\\fldinst name}}, {\\field{\\*\\fldinst team}}"));
    ASSERT_EQ(running.retrieve(), 1);
    running.send(ZVEM_FOCUS_TEXT);
    KeyPress(VK_HOME, MK_CONTROL);
    KeyPress(VK_RIGHT);
    TypeText("!");
    for (int step = 0; step < 6; ++step) KeyPress(VK_RIGHT);
    TypeText("x");
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), -1) << GetWindowText(TextWindow(running));
    KeyPress('Z', MK_CONTROL);
    KeyPress('Z', MK_CONTROL);
    EXPECT_EQ(GetWindowText(TextWindow(running)), "Ann, 7");
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_EQ(running.text(1, 1), "Ann");
}

TEST(RichTexts, AFieldThatStandsTwiceHasOneValue) {
    const Running running(LetterOf("", "{\\field{\\*\\fldinst name}}, {\\field{\\*\\fldinst team}}. "));
    ASSERT_EQ(running.retrieve(), 1);
    const HWND text = TextWindow(running);
    running.send(ZVEM_FOCUS_TEXT);
    // Copied, it is still a field.
    KeyPress('A', MK_CONTROL);
    KeyPress('C', MK_CONTROL);
    KeyPress(VK_END, MK_CONTROL);
    KeyPress('V', MK_CONTROL);
    EXPECT_EQ(TextOf(richtext::GetDocument(text)), "<name|Ann>, <team|Sales>. <name|Ann>, <team|Sales>. ");
    KeyPress(VK_HOME, MK_CONTROL);
    KeyPress(VK_RIGHT);
    TypeText("!");
    KeyPress(VK_RETURN);  // a value of one line
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_EQ(running.text(1, 1), "A!nn");
    EXPECT_EQ(GetWindowText(text), "A!nn, Sales. A!nn, Sales. ");
}

// With nothing between them each is a field of its own still.
TEST(RichTexts, EqualFieldsStandSideBySide) {
    for (const std::string field : {"name", "day"}) {
        const std::string two = "{\\field{\\*\\fldinst " + field + "}}{\\field{\\*\\fldinst " + field + "}}";
        const Running running(LetterOf("", two));
        ASSERT_EQ(running.retrieve(), 1);
        const HWND text = TextWindow(running);
        const std::string value = field == "name" ? "Ann" : "Monday", shown = '<' + field + '|' + value + '>';
        EXPECT_EQ(TextOf(richtext::GetDocument(text)), shown + shown);
        running.send(ZVEM_FOCUS_TEXT);
        KeyPress('A', MK_CONTROL);
        KeyPress('B', MK_CONTROL);  // the text itself is another, too
        KeyPress(VK_END, MK_CONTROL);
        KeyPress(VK_BACK);
        EXPECT_EQ(GetWindowText(text), field == "name" ? "AnnAn" : "Monday");
        if (field == "day") continue;
        EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
        EXPECT_EQ(running.text(1, 1), "An");
        EXPECT_EQ(GetWindowText(text), "AnAn");
    }
}

TEST(RichTexts, AFieldOfSeveralLinesKeepsThemWhenTheyAreCopied) {
    std::string source = LetterOf("", "{\\field{\\*\\fldinst name}}");
    source.replace(source.find("id=1"), 4, "id=1 multiline=yes");
    const Running running(source);
    ASSERT_EQ(running.retrieve(), 1);
    running.send(ZVEM_FOCUS_TEXT);
    KeyPress(VK_HOME, MK_CONTROL);
    KeyPress(VK_RIGHT);
    KeyPress(VK_RETURN);
    KeyPress('A', MK_CONTROL);
    KeyPress('C', MK_CONTROL);
    KeyPress(VK_HOME, MK_CONTROL);
    KeyPress(VK_RIGHT);
    KeyPress('V', MK_CONTROL);
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_EQ(running.text(1, 1), "AA\nnn\nnn");
}

TEST(RichTexts, ANewLetterHasTheLinesOfAnAddress) {
    const ZVE_NEWCOLUMN columns[] = {{"name", std::uint8_t(zve::Type::String), 20},
                                     {"address", std::uint8_t(zve::Type::String), 300}};
    std::string error;
    const std::string made = zveSyntaxFromDescription(columns, {}, {}, "style(type=richtext)", error);
    for (const std::string end : {"~n", "~r~n"}) {
        const Running running(made + "data(\"Ann\",\"7 Elm Road" + end + "Lille\",)");
        const HWND text = TextWindow(running);
        EXPECT_NE(GetWindowText(text).find("7 Elm Road\nLille"), std::string::npos) << GetWindowText(text);
        running.send(ZVEM_FOCUS_TEXT);
        KeyPress(VK_END, MK_CONTROL);
        KeyPress(VK_LEFT);
        KeyPress(VK_LEFT);
        TypeText("!");
        EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
        EXPECT_EQ(running.text(1, 2), end == "~n" ? "7 Elm Road\nLill!e" : "7 Elm Road\r\nLill!e");
    }
}

// A letter shows an address on one line; in the database it has three.
TEST(RichTexts, AValueOfSeveralLinesKeepsThemInAFieldOfOne) {
    constexpr WPARAM kControl = MK_CONTROL;
    const struct {
        std::string signs;  // that end a line
        int steps;          // from the beginning of "Ann 7 Elm Road Lille"
        std::vector<std::pair<int, WPARAM>> keys;
        std::string typed;
        std::string value;  // with `/` for each end of a line
    } cases[] = {
        {"10", 1, {}, "!", "A!nn/7 Elm Road/Lille"},
        {"13, 10", 1, {}, "!", "A!nn/7 Elm Road/Lille"},
        {"10", 3, {}, " Lee", "Ann Lee/7 Elm Road/Lille"},
        {"10", 4, {}, "1 7 ", "Ann/1 7 7 Elm Road/Lille"},
        {"10", 4, {{VK_BACK, 0}}, ", ", "Ann, 7 Elm Road/Lille"},
        // Both mended before anybody asks for the value
        {"10", 3, {{VK_BACK, 0}, {VK_RIGHT, 0}, {VK_RIGHT, 0}}, "b", "An/7b Elm Road/Lille"},
        {"10",
         1,
         {{'A', kControl}, {'X', kControl}, {'V', kControl}, {VK_HOME, 0}, {VK_RIGHT, 0}},
         "!",
         "A!nn/7 Elm Road/Lille"},
    };
    for (const auto& [signs, steps, keys, typed, value] : cases) {
        std::string source = LetterOf("", "{\\field{\\*\\fldinst name}}.");
        source.replace(source.find("'Ann'"), 5, "replace('Ann/7 Elm Road/Lille', '/', char(" + signs + "))");
        const Running running(source);
        ASSERT_EQ(running.retrieve(), 1);
        const HWND text = TextWindow(running);
        ASSERT_EQ(GetWindowText(text), "Ann 7 Elm Road Lille.");
        running.send(ZVEM_FOCUS_TEXT);
        KeyPress(VK_HOME, MK_CONTROL);
        for (int step = 0; step < steps; ++step) KeyPress(VK_RIGHT);
        for (const auto& [key, with] : keys) KeyPress(key, with);
        TypeText(typed);
        EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
        EXPECT_EQ(running.text(1, 1),
                  std::regex_replace(value, std::regex("/"), signs == "10" ? "\n" : "\r\n"));
        EXPECT_EQ(GetWindowText(text), std::regex_replace(value + '.', std::regex("/"), " "));
    }
}

TEST(RichTexts, PagesBeginWhereSomebodySaysSo) {
    const Running running(LetterOf("", "One"));
    ASSERT_EQ(running.retrieve(), 1);
    const HWND text = TextWindow(running);
    const auto breaks = [&] {
        std::string all;
        for (const richtext::Paragraph& each : richtext::GetDocument(text))
            all += each.layout.beginsPage ? '|' : '.';
        return all;
    };
    running.send(ZVEM_FOCUS_TEXT);
    KeyPress(VK_END, MK_CONTROL);
    KeyPress(VK_RETURN, MK_CONTROL);
    TypeText("Two");
    KeyPress(VK_RETURN);
    EXPECT_EQ(breaks(), ".|.");
    KeyPress(VK_UP);
    KeyPress(VK_HOME);
    KeyPress(VK_BACK);
    EXPECT_EQ(breaks(), "...");
    KeyPress('Z', MK_CONTROL);
    EXPECT_EQ(zveModify(running.control, "zevoform.print.preview=yes"), "");
    EXPECT_EQ(zveDescribe(running.control, "evaluate('pagecount()',1)"), "2");
}

std::vector<control::Placed> Laid(const Running& running, const Document& document, int width) {
    looks::AttributeSet attributes;
    control::LineMaker lines(*zveGetControlObject(running.control), attributes);
    control::LineMaker::Text text(lines, control::Share(std::make_shared<const Document>(document)), width);
    text.layOut(control::Measuring());
    std::vector<control::Placed> placed;
    text.place({}, {}, placed);
    return placed;
}

// Left edge and width of the texts that a line shows.
std::vector<std::pair<int, int>> PlacesOf(const richtext::Paragraph& paragraph, int width) {
    std::vector<std::pair<int, int>> places;
    for (const control::Placed& one : Laid(Running("welcome_letter"), {paragraph}, width))
        if (one.item && !one.look.text.empty())
            places.emplace_back(one.rect.left, one.rect.right - one.rect.left);
    return places;
}

std::vector<std::string> LinesOnPaper(const richtext::Paragraph& paragraph, int width) {
    std::vector<std::string> texts;
    for (const control::Placed& one : Laid(Running("welcome_letter"), {paragraph}, width))
        if (one.item)
            texts.back() += one.look.text;
        else
            texts.emplace_back();
    for (std::string& text : texts) text.erase(text.find_last_not_of(' ') + 1);
    return texts;
}

std::vector<std::string> LinesOnScreen(const richtext::Paragraph& paragraph, int width, std::size_t count,
                                       bool wrapsAtWindow) {
    const Running owner("employee_list");
    const HWND editor = CreateWindowEx(0, "KXRTC80", "", WS_CHILD | WS_VISIBLE, 0, 0, 800, 300,
                                       owner.parent(), nullptr, nullptr, nullptr);
    richtext::SetPaperWidth(editor, width);
    SendMessage(editor, RTCM_SETOPTION, RTCO_WORDWRAP, wrapsAtWindow);
    richtext::SetDocument(editor, {paragraph});
    SetFocus(editor);
    std::vector<std::string> texts;
    for (std::size_t i = 0; i < count; ++i, KeyPress(VK_DOWN)) {
        SendMessage(editor, RTCM_SELECTLINE, 0, 0);
        SendMessage(editor, RTCM_COPY, 0, 0);
        OpenClipboard(editor);
        texts.push_back(GetClipboardData(CF_TEXT).value_or(""));
        CloseClipboard();
        texts.back().erase(texts.back().find_last_not_of(' ') + 1);
        std::erase(texts.back(), '\t');
        KeyPress(VK_LEFT);
    }
    return texts;
}

TEST(RichTexts, BreakLinesOnPaperAsOnTheScreen) {
    constexpr const char* kTexts[] = {
        R"({\rtf1{\fonttbl{\f0 Arial;}{\f1 Times New Roman;}}\fs20 The quick brown fox jumps over the lazy dog, )"
        R"(a well-known sen{\b ten}ce of type-setters; {\f1\fs23 illustrious millinery fills little tills with )"
        R"(WAVY AVOWALS} and {\i\fs17 more of it} until there are several lines to be compared with each other.})",
        // Tabs that nobody set
        R"({\rtf1\li300\fs20 a\tab b\tab c\tab d\tab e\tab f\tab g\tab h\tab i\tab j\tab k\tab l})",
        R"({\rtf1\fs20 Bonjour ! Ma voiture ? Ah ! Elle roule ! Comment ? Oui ! Alors ... au revoir ! Adieu !})",
        R"({\rtf1\fs20   Donaudampfschifffahrtselektrizitaetenhauptbetriebswerkbauunterbeamtengesellschaft})"};
    for (const char* const written : kTexts)
        for (int width = 200; width < 700; width += 73) {
            const richtext::Paragraph text = ReadRtf(written).front();
            const std::vector<std::string> lines = LinesOnPaper(text, width);
            for (const bool wrapsAtWindow : {false, true})
                EXPECT_EQ(LinesOnScreen(text, width, lines.size(), wrapsAtWindow), lines) << width;
        }
}

// Single ones would be wider.
TEST(RichTexts, JoinLettersOnTheScreenAsOnPaper) {
    const richtext::Paragraph text =
        ReadRtf("{\\rtf1\\fs20 يولد جميع الناس أحرارا متساوين في الكرامة والحقوق وقد وهبوا عقلا وضميرا}")
            .front();
    for (int width = 100; width < 300; width += 20)
        EXPECT_EQ(LinesOnScreen(text, width, 1, false).front(), LinesOnPaper(text, width).front()) << width;
}

// Who writes in one place moves what stands below it, and lays nothing else out again.
TEST(RichTexts, StandAsIfTheyWereLaidOutAnew) {
    const Running running("welcome_letter");
    looks::AttributeSet attributes;
    control::LineMaker lines(*zveGetControlObject(running.control), attributes);
    const auto share = [](const char* rtf) {
        return control::Share(std::make_shared<const Document>(ReadRtf(rtf)));
    };
    const auto laid = [&](const char* rtf, const control::LineMaker::Text* other) {
        auto text = std::make_unique<control::LineMaker::Text>(lines, share(rtf), 200, other);
        text->layOut(control::Measuring());
        return text;
    };
    const auto shown = [](const control::LineMaker::Text& text) {
        std::vector<control::Placed> placed;
        text.place({}, {}, placed);
        std::string all = std::to_string(text.height());
        for (const control::Placed& one : placed)
            all += '\n' + std::to_string(one.rect.left) + ' ' + std::to_string(one.rect.top) + ' ' +
                   std::to_string(one.rect.bottom) + ' ' + one.look.text;
        return all;
    };
    const auto before =
        laid(R"({\rtf1 Dear Ann,\par\fs40 one\par\sb200 two, three and four\par\sb0 five})", nullptr);
    for (
        const char* const rtf :
        {R"({\rtf1 Dear Bob,\par\fs40 one\par\sb200 two, three and four\par\sb0 five})",
         R"({\rtf1 Dear Ann,\par\fs40 one\par\fs60 and a half\par\fs40\sb200 two, three and four\par\sb0 five})",
         R"({\rtf1\fs40\sb200 two, three and four\par\sb0 five})", R"({\rtf1 five})", R"({\rtf1 })"})
        EXPECT_EQ(shown(*laid(rtf, before.get())), shown(*laid(rtf, nullptr))) << rtf;
}

// Where the point of a long text stands is only known when much of it has its place.
TEST(RichTexts, LoseNothingAtADecimalTab) {
    richtext::Paragraph paragraph;
    paragraph.layout.tabs = {{3000, richtext::TabKind::Decimal}};
    constexpr int kWidth = 400;
    for (const std::string text :
         {"\tYour first day with us is the 1.5. of the year, at nine in the morning",
          "\tDr. Who, your first day with us is the first of May, at nine in the morning",
          "Dear\tnobody, your first day with us is the first of May, at nine o'clock",
          "\tYour.first.day.with.us.is.the.first.of.May.at.nine.in.the.morning"}) {
        paragraph.pieces.resize(1);
        paragraph.pieces.front().text = text;
        std::string shown;
        for (const std::string& line : LinesOnPaper(paragraph, kWidth)) shown += line + ' ';
        std::string whole = text;
        std::erase_if(whole, [](char c) { return c == ' ' || c == '\t'; });
        std::erase(shown, ' ');
        EXPECT_EQ(shown, whole);
        for (const auto& [left, width] : PlacesOf(paragraph, kWidth)) EXPECT_LE(left + width, kWidth) << text;
    }
}

TEST(RichTexts, PutTextsAtTheirTabs) {
    using enum richtext::TabKind;
    constexpr int kTwipsPerPixel = 15;
    richtext::Paragraph paragraph;
    paragraph.pieces.emplace_back().text = "a\t12.75";
    for (const auto kind : {Left, Center, Right, Decimal}) {
        paragraph.layout.tabs = {{200 * kTwipsPerPixel, kind}};
        const auto places = PlacesOf(paragraph, 600);
        ASSERT_EQ(places.size(), 2U);
        const auto [left, width] = places[1];
        const int point = kind == Left     ? left
                          : kind == Center ? left + width / 2
                          : kind == Right  ? left + width
                                           : 200;
        EXPECT_NEAR(point, 200, 1);
        if (kind == Decimal) {
            EXPECT_LT(left, 200);
            EXPECT_GT(left + width, 200);
        }
    }
}

// Office programs write how large a picture was once, and by how much it has shrunk.
TEST(RichTexts, PicturesKeepTheirShapeWhereTheLineEnds) {
    const Document document =
        ReadRtf(R"({\rtf1{\pict\picscalex50\picscaley50\picwgoal60480\pichgoal30240 41}})");
    const std::vector<control::Placed> placed = Laid(Running("welcome_letter"), document, 500);
    const auto picture = std::ranges::find_if(
        placed, [](const control::Placed& one) { return !one.look.pictureFile.empty(); });
    ASSERT_NE(picture, placed.end());
    EXPECT_EQ(picture->rect.right - picture->rect.left, 500);
    EXPECT_EQ(picture->rect.bottom - picture->rect.top, 250);
}

TEST(RichTexts, KeepTheWidthOfAField) {
    richtext::Paragraph paragraph;
    richtext::Piece field;
    field.field = "name";
    field.text = "Ann Bell";
    field.width = 3000;  // 200 pixels
    paragraph.pieces = {field, {}};
    paragraph.pieces[1].text = "x";
    for (const char* text : {"Ann Bell", "A name that is much too long for the width that it has here"}) {
        paragraph.pieces[0].text = text;
        const auto places = PlacesOf(paragraph, 600);
        ASSERT_EQ(places.size(), 2U);
        EXPECT_EQ(places[0], std::pair(0, 200));
        EXPECT_EQ(places[1].first, 200);
    }
    paragraph.pieces[0].hasLines = true;
    const auto lines = PlacesOf(paragraph, 600);
    EXPECT_GT(lines.size(), 2U);
    EXPECT_EQ(lines.back().first, 200);
}

TEST(RichTexts, RulerMovesTabsAndIndents) {
    const Running running(LetterOf("richtext.rulerbar=yes", "a\\tab b"));
    ASSERT_EQ(running.retrieve(), 1);
    PumpMessages();
    const HWND text = TextWindow(running);
    HWND bars = GetWindow(running.control, GW_CHILD);
    while (bars && GetClassName(bars) != "KXRTCBARS80") bars = GetWindow(bars, GW_HWNDNEXT);
    ASSERT_TRUE(bars);
    constexpr int kOrigin = 9, kInch = 96, kScale = 15, kLeftIndent = 22;
    const auto drag = [&](POINT from, POINT to) {
        MousePress(bars, from.x, from.y);
        MouseMove(bars, to.x, to.y);
        MouseRelease(bars, to.x, to.y);
        return richtext::GetDocument(text).front().layout;
    };
    const auto tabs = [](std::initializer_list<richtext::Tab> all) { return std::vector(all); };
    EXPECT_EQ(drag({kOrigin + kInch, kScale}, {kOrigin + 2 * kInch, kScale}).tabs, tabs({{2880}}));
    EXPECT_EQ(drag({kOrigin + 3 * kInch, kScale}, {kOrigin + 3 * kInch, kScale}).tabs,
              tabs({{2880}, {4320}}));
    // A tab that goes over another one leaves it where it is.
    EXPECT_EQ(drag({kOrigin + 2 * kInch, kScale}, {kOrigin + 4 * kInch, kScale}).tabs,
              tabs({{4320}, {5760}}));
    EXPECT_EQ(drag({kOrigin, kLeftIndent}, {kOrigin + kInch, kLeftIndent}).left, 1440);
    SendMessage(text, RTCM_UNDO, 0, 0);
    EXPECT_EQ(richtext::GetDocument(text).front().layout.left, 0);
}

// A red dot of 2 x 2
constexpr char kDot[] =
    "iVBORw0KGgoAAAANSUhEUgAAAAIAAAACCAIAAAD91JpzAAAAEElEQVR4nGP4z8AARAwQCgAf7gP9i18U1AAAAABJRU5ErkJggg==";

std::string PicturesIn(const Document& document) {
    std::string widths;
    for (const richtext::Paragraph& paragraph : document)
        for (const richtext::Piece& piece : paragraph.pieces)
            if (!piece.picture.empty()) widths += std::to_string(piece.width) + ' ';
    return widths;
}

TEST(RichTexts, HeaderIsAsHighAsItsTextInEachDesign) {
    const Running running("welcome_letter");
    running.retrieve();
    PumpMessages();
    const auto height = [&] {
        RECT client;
        GetClientRect(GetDlgItem(running.control, 2), &client);
        return client.bottom;
    };
    const int before = height();
    std::string design = zveDescribe(running.control, "zevoform.syntax");
    design.replace(design.find("Dear"), 4, "Hello");
    zveChangeDesign(running.control, zveCompile(design), ZVE_KEPT::REPORTS);
    PumpMessages();
    EXPECT_EQ(height(), before);
}

TEST(RichTexts, StayWhereSomebodyReadsWhenTheDesignChanges) {
    std::string lines;
    for (int line = 1; line < 200; ++line) lines += std::to_string(line) + "\\par ";
    const Running running(LetterOf("", "Dear\\par " + lines));
    running.retrieve();
    running.send(ZVEM_FOCUS_TEXT);
    KeyPress(VK_END, MK_CONTROL);
    const auto upperLine = [&] {
        const HWND text = TextWindow(running);
        MouseClick(text, 9, 20);
        SendMessage(text, RTCM_SELECTLINE, 0, 0);
        SendMessage(text, RTCM_COPY, 0, 0);
        OpenClipboard(text);
        const std::string copied = GetClipboardData(CF_TEXT).value_or("");
        CloseClipboard();
        return copied;
    };
    const std::string before = upperLine();
    EXPECT_GT(std::stoi(before), 100);
    std::string design = zveDescribe(running.control, "zevoform.syntax");
    design.replace(design.find("Dear"), 4, "Hello");
    zveChangeDesign(running.control, zveCompile(design), ZVE_KEPT::REPORTS);
    PumpMessages();
    EXPECT_EQ(upperLine(), before);
    EXPECT_TRUE(GetWindowText(TextWindow(running)).starts_with("Hello\n"));
}

// It takes a while until the pages are there again.
TEST(RichTexts, ShowTheSamePersonsPageWhenTheDesignChanges) {
    constexpr int kPeople = 60;
    std::string lines;
    for (int line = 1; line < 3000; ++line) lines += std::to_string(line) + "\\par ";
    std::string design = LetterOf("", "Dear {\\field{\\*\\fldinst name}}\\par " + lines);
    const std::string select = "SELECT 'Ann', 'Sales'";
    for (int i = 1; i < kPeople; ++i) design.insert(design.find(select), select + " UNION ALL ");
    const Running running(design);
    ASSERT_EQ(running.retrieve(), kPeople);
    const auto showsLast = [&] {
        const std::string last = std::to_string(kPeople);
        const auto begun = GetTickCount();
        while (zveDescribe(running.control, "zevoform.firstrowonpage") != last) {
            if (GetTickCount() - begun > 50000) return false;
            PumpMessages();
        }
        return true;
    };
    zveModify(running.control, "zevoform.print.preview=yes");
    SendMessage(running.control, WM_VSCROLL, SB_BOTTOM, 0);
    ASSERT_TRUE(showsLast());
    design.replace(design.find("Dear"), 4, "Hello");
    zveChangeDesign(running.control, zveCompile(design), ZVE_KEPT::REPORTS);
    EXPECT_TRUE(showsLast());
}

// Whoever copies a table from another program finds its columns again.
TEST(RichTexts, KeepTheColumnsOfATable) {
    const Document rtf = ReadRtf(R"({\rtf1\trowd\cellx3000\cellx5000\cellx7000\pard\intbl Passport\cell)"
                                 R"(\pard\intbl\qc 2\cell\pard\intbl\qr 12.50\cell\row\pard Thanks\par})");
    ASSERT_EQ(rtf.size(), 2U);
    EXPECT_EQ(rtf[0].pieces.at(0).text, "Passport\t2\t12.50");
    EXPECT_EQ(rtf[0].layout.alignment, richtext::Alignment::Left);
    EXPECT_EQ(rtf[0].layout.tabs, std::vector<richtext::Tab>(
                                      {{4000, richtext::TabKind::Center}, {7000, richtext::TabKind::Right}}));
    EXPECT_TRUE(rtf[1].layout.tabs.empty());
    const Document page = richtext::ReadHtml(
        "<table><tr><td>Passport</td><td>2</td><td align=right>12.50</td></tr>"
        "<tr><td>Certificate of good conduct</td><td>1</td><td align=right>130.00</td></tr>");
    const std::vector<richtext::Tab>& tabs = page.at(1).layout.tabs;
    EXPECT_EQ(tabs, page.at(2).layout.tabs);
    ASSERT_EQ(tabs.size(), 2U);
    EXPECT_GT(tabs[0].position, 2000);  // behind the longest text before it
    EXPECT_EQ(tabs[1].kind, richtext::TabKind::Right);
}

TEST(RichTexts, PicturesGoByTheirOwnSizeWhereTheTextSaysNone) {
    const std::string tag = "<img src='data:image/png;base64," + std::string(kDot) + "'";
    const std::string whole = richtext::WriteRtf(richtext::ReadHtml(tag + ">")),
                      size = "\\picwgoal30\\pichgoal30";
    ASSERT_NE(whole.find(size), std::string::npos);
    const auto written = [&](std::string_view words) {
        return ReadRtf(std::string(whole).replace(whole.find(size), size.size(), words));
    };
    const std::tuple<Document, int, int> cases[] = {
        {written("\\picscalex200\\picscaley300"), 60, 90},
        {written("\\picscalex200\\picscaley200\\pichgoal90"), 180, 180},
        {richtext::ReadHtml(tag + " width=6>"), 90, 90}};
    for (const auto& [document, width, height] : cases) {
        const richtext::Piece& picture = document.at(0).pieces.at(0);
        EXPECT_EQ(picture.width, width);
        EXPECT_EQ(picture.height, height);
    }
}

TEST(RichTexts, TakePicturesAlongWhereverTheyAreCopiedTo) {
    const TemporaryFolder folder;
    const Document dot =
        richtext::ReadHtml("<p><img src='data:image/png;base64," + std::string(kDot) + "'></p>");
    ASSERT_EQ(PicturesIn(dot), "30 ");
    const std::string path = folder / "dot.rtf";
    std::ofstream(path) << richtext::WriteRtf(dot);
    const Running running(LetterOf("", ""));
    running.retrieve();
    const HWND text = TextWindow(running);
    const auto pictures = [&] { return PicturesIn(richtext::GetDocument(text)); };
    running.send(ZVEM_FOCUS_TEXT);
    EXPECT_TRUE(SendMessage(text, RTCM_INSERTFILE, 3, reinterpret_cast<LPARAM>(path.c_str())));
    EXPECT_EQ(pictures(), "30 ");
    KeyPress('A', MK_CONTROL);
    KeyPress('X', MK_CONTROL);
    EXPECT_EQ(pictures(), "");
    KeyPress('V', MK_CONTROL);
    KeyPress('V', MK_CONTROL);
    EXPECT_EQ(pictures(), "30 30 ");
    PumpMessages();
    SaveWindowPicture(running.parent(), (folder / "shown.png").string());
    const HDC dc = CreateCompatibleDC(nullptr);
    const HBITMAP shown = LoadPictureFile((folder / "shown.png").string());
    SelectObject(dc, shown);
    int red = 0;
    for (int x = 0; x < 40; ++x)
        for (int y = 0; y < 40; ++y) red += GetPixel(dc, x, y) == RGB(255, 0, 0);
    EXPECT_EQ(red, 2 * 2 * 2);
    DeleteDC(dc);
    DeleteObject(shown);
}

TEST(RichTexts, TakePicturesFromTheScreenAndFromBrowsers) {
    const Document dot =
        richtext::ReadHtml("<p><img src='data:image/png;base64," + std::string(kDot) + "'></p>");
    const Running running(LetterOf("", ""));
    running.retrieve();
    running.send(ZVEM_FOCUS_TEXT);
    const std::pair<const char*, const char*> pages[] = {
        {"", "30 "},
        {"<meta charset='utf-8'><img src='https://a.example/b.png'>", "30 "},
        {"<p>Text</p>", ""}};
    for (const auto& [page, pictures] : pages) {
        CopyPicture(dot[0].pieces[0].picture, page);
        EXPECT_TRUE(SendMessage(TextWindow(running), RTCM_CANPASTE, 0, 0));
        KeyPress('A', MK_CONTROL);
        KeyPress('V', MK_CONTROL);
        EXPECT_EQ(PicturesIn(richtext::GetDocument(TextWindow(running))), pictures) << page;
    }
}

// The caret stands in the next one then.
TEST(RichTexts, SayAndTakeBackHowAWholeLineLooks) {
    const Running running(LetterOf("", "one\\par two"));
    running.retrieve();
    running.send(ZVEM_FOCUS_TEXT);
    KeyPress(VK_HOME, MK_CONTROL);
    KeyPress(VK_DOWN, MK_SHIFT);
    for (const bool bold : {true, false, true}) {
        KeyPress('B', MK_CONTROL);
        EXPECT_EQ(richtext::GetLook(TextWindow(running)).format.bold, bold);
        const Document text = richtext::GetDocument(TextWindow(running));
        EXPECT_EQ(text[0].pieces[0].format.bold, bold);
        EXPECT_FALSE(text[1].pieces[0].format.bold);
    }
}

TEST(RichTexts, TakeNothingFromAClipboardWithoutText) {
    const Running running(LetterOf("", "Dear"));
    running.retrieve();
    running.send(ZVEM_FOCUS_TEXT);
    KeyPress('A', MK_CONTROL);
    for (const unsigned format : {0u, CF_TEXT, RegisterClipboardFormat("A picture")}) {
        ASSERT_TRUE(OpenClipboard(running.control));
        EmptyClipboard();
        if (format) SetClipboardData(format, "");
        CloseClipboard();
        KeyPress('V', MK_CONTROL);
        EXPECT_EQ(GetWindowText(TextWindow(running)), "Dear") << format;
    }
}

// As when a dialog opens while the button is down.
TEST(RichTexts, ScrollNoFurtherWhenTheReleaseWentElsewhere) {
    std::string words;
    for (int i = 0; i < 2000; ++i) words += "word ";
    const Running running(LetterOf("", words));
    running.retrieve();
    const HWND text = TextWindow(running);
    MousePress(text, 9, 12);
    MouseMove(text, 9, 9000);
    const auto selected = [&] {
        OpenClipboard(text);
        EmptyClipboard();
        CloseClipboard();
        SendMessage(text, RTCM_COPY, 0, 0);
        OpenClipboard(text);
        const std::string copied = GetClipboardData(CF_TEXT).value_or("");
        CloseClipboard();
        return copied.size();
    };
    const std::size_t before = selected();
    EXPECT_GT(before, 0u);
    const DWORD start = GetTickCount();
    while (GetTickCount() - start < 300) PumpMessages();
    EXPECT_EQ(selected(), before);
}

// Its words are no columns, and its pictures stay when the program has ended.
TEST(RichTexts, AreReadInWebPagesAsOnPaper) {
    const TemporaryFolder folder;
    const std::string dot =
        richtext::WriteRtf(richtext::ReadHtml("<img src='data:image/png;base64," + std::string(kDot) + "'>"));
    const std::size_t picture = dot.find("{\\pict");
    const Running running(LetterOf(
        "", "Dear {\\b\\ul {\\field{\\*\\fldinst name}}}, x{\\super 2}\\par\\par\\pard\\tqr\\tx3000 a\\tab " +
                dot.substr(picture, dot.find('}', picture) + 1 - picture) + " b"));
    ASSERT_EQ(running.retrieve(), 1);
    const std::string path = folder / "letter.html";
    ASSERT_EQ(zveSendMessage(running.control, ZVEM_SAVE_ROWS, ZVE_SAVED_HTML,
                             reinterpret_cast<LPARAM>(path.c_str())),
              0);
    const std::string page = ContentOf(path), body = page.substr(page.find("<body>"));
    EXPECT_EQ(std::regex_replace(body, std::regex("<[^>]*>"), ""), "\n\n\nDear Ann, x2\n\na\t b\n\n\n\n\n");
    EXPECT_EQ(std::regex_replace(body, std::regex("[^]*<img src=\"([^\"]*)\"[^]*"), "$1"),
              "data:image/png;base64," + std::string(kDot));
    EXPECT_NE(body.find("text-decoration:underline;\">Ann<"), body.npos);
}

// Whoever wrote a page could name any file, and one that never ends.
TEST(RichText, OpensNothingThatAPageNames) {
    const TemporaryFolder folder;
    const std::string path = folder / "own.svg";
    std::ofstream(path) << "<svg width='9' height='9'/>";
    ASSERT_TRUE(kxvmPictureLoad({path}));
    for (const std::string& address : {path, "file://" + path, std::string("/dev/zero")})
        EXPECT_EQ(PicturesIn(richtext::ReadHtml("<link rel='stylesheet' href='" + address +
                                                "'><p>a<img src='" + address + "'>b</p>")),
                  "")
            << address;
}

TEST(RichText, ReadsWhatBrowsersCopy) {
    const Document pasted = richtext::ReadHtml(
        "<p style='font-size:20px'>E = mc<sup>2</sup></p><ul><li>one</li><li>two</li></ul>"
        "<table><tr><td>a</td><td>b</td></tr><tr><td>c</td><td>d</td></tr></table><ol><li>x</li></ol>");
    EXPECT_EQ(TextOf(pasted), "E = mc2\n\u2022\tone\n\u2022\ttwo\na\tb\nc\td\n\n1.\tx");
    EXPECT_EQ(pasted[0].pieces[0].format.halfPoints, 30);
    EXPECT_EQ(pasted[0].pieces[1].format.script, richtext::Script::Super);
}

TEST(RichTexts, BeginOnTheRightWhereTheyAreReadFromThere) {
    const Running running(LetterOf("print.margin.left=1000 print.margin.right=1000 print.paper.size=9",
                                   "سلام{\\b  1234 Berlin }أهلا \\par Peace"));
    ASSERT_EQ(running.retrieve(), 1);
    const std::string path = testing::TempDir() + "from_right.pdf";
    ASSERT_GE(zveSendMessage(running.control, ZVEM_SAVE_ROWS, ZVE_SAVED_PDF,
                             reinterpret_cast<LPARAM>(path.c_str())),
              0);
    ASSERT_EQ(std::system(("pdftotext -bbox '" + path + "' '" + path + ".txt'").c_str()), 0);
    const std::string words = ContentOf(path + ".txt");
    const auto edgeOf = [&](const char* word, const char* edge) {
        const std::size_t line = words.rfind("<word", words.find(word));
        return std::stod(words.substr(words.find('"', words.find(edge, line)) + 1));
    };
    const char* const lastLetter = "م";
    EXPECT_GT(edgeOf(lastLetter, "xMin"), edgeOf("1234", "xMax") + 1) << "with the blank between them";
    EXPECT_GT(edgeOf("1234", "xMin"), edgeOf("Berlin", "xMax")) << "as on the screen";
    EXPECT_GT(edgeOf("1234", "xMin"), 400);
    EXPECT_LT(edgeOf("Peace", "xMin"), 100);
}

TEST(RichTexts, HoldAPictureOnceInAFileWithItsOwnDots) {
    constexpr int kSide = 30;
    const HBITMAP picture = CreateCompatibleBitmap(nullptr, kSide, kSide);
    const std::string logo = testing::TempDir() + "logo.png", path = testing::TempDir() + "letters.pdf";
    ASSERT_TRUE(SavePictureFile(picture, logo));
    DeleteObject(picture);
    std::string bytes;
    for (const char byte : ContentOf(logo)) {
        bytes += "0123456789abcdef"[static_cast<unsigned char>(byte) / 16];
        bytes += "0123456789abcdef"[static_cast<unsigned char>(byte) % 16];
    }
    const Running running(std::regex_replace(
        LetterOf("", "{\\pict\\pngblip\\picwgoal150\\pichgoal150 " + bytes + "} Dear"), std::regex("'Sales'"),
        "'Sales' UNION SELECT 'Bob', 'Sales' UNION SELECT 'Cid', 'Sales'"));
    ASSERT_EQ(running.retrieve(), 3);
    ASSERT_GE(zveSendMessage(running.control, ZVEM_SAVE_ROWS, ZVE_SAVED_PDF,
                             reinterpret_cast<LPARAM>(path.c_str())),
              0);
    const std::string file = ContentOf(path);
    const std::regex widths("/Subtype /Image\n/Width ([0-9]+)");
    std::vector<std::string> found;
    for (std::sregex_iterator each(file.begin(), file.end(), widths), end; each != end; ++each)
        found.push_back((*each)[1]);
    EXPECT_EQ(found, std::vector<std::string>{std::to_string(kSide)});
}

TEST(RichTexts, StandOnPaperAsTheyWereWritten) {
    const std::string words =
        "The quick brown fox jumps over the lazy dog while illustrious millinery fills little tills. ";
    const Running running(
        LetterOf("print.margin.left=1000 print.margin.right=1000 print.margin.top=1000 print.paper.size=9",
                 "More\\b  bold\\b0 , {\\ul underlined words} and H{\\sub 2}O, x{\\super 2} for "
                 "{\\field{\\*\\fldinst name}}.\\par " +
                     words + words + "\\par\\qj " + words + words + "\\par\\pard\\fs21 " + words + words));
    ASSERT_EQ(running.retrieve(), 1);
    const std::string path = testing::TempDir() + "rich_text.pdf";
    ASSERT_GE(zveSendMessage(running.control, ZVEM_SAVE_ROWS, ZVE_SAVED_PDF,
                             reinterpret_cast<LPARAM>(path.c_str())),
              0);
    ASSERT_EQ(std::system(("pdftotext -layout '" + path + "' '" + path + ".txt'").c_str()), 0);
    const std::string printed = ContentOf(path + ".txt");
    EXPECT_NE(printed.find("More bold, underlined words and H"), std::string::npos) << printed;
    std::size_t sentences = 0;
    for (std::size_t at = printed.find("tills."); at != printed.npos; at = printed.find("tills.", at + 1))
        ++sentences;
    EXPECT_EQ(sentences, 6U) << printed;
}

}  // namespace
