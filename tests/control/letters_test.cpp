/*
 * Checks the reading and writing of rich text, and a report in which a row is a letter. The
 * RichText tests go from an RTF string through ReadRtf to a Document, and from there back through
 * WriteRtf or through an editor window. They compare flattened text, pieces or the RTF written
 * anew. The Letters tests open "welcome_letter" in a Running, find its text window among the
 * control's children and follow how that window's content changes with the current row.
 */
#include <filesystem>

#include "richtext/richtext.h"
#include "running.h"

namespace {

using richtext::Document;
using richtext::ReadRtf;

// Fields come out as <name|text>, so one without a result reads "<emp_name|>". The line break
// depends on the text so far, so empty paragraphs at the beginning leave no trace.
std::string textOf(const Document& document) {
    std::string text;
    for (const richtext::Paragraph& paragraph : document) {
        if (!text.empty()) text += '\n';
        for (const richtext::Piece& piece : paragraph.pieces)
            text += piece.field.empty() ? piece.text : "<" + piece.field + "|" + piece.text + ">";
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
        {R"({\rtf1 open {\b never closed)", "open never closed"},
        {"plain", "plain"},
        {"", ""},
    };
    for (const auto& each : cases) EXPECT_EQ(textOf(ReadRtf(each.rtf)), each.text) << each.rtf;
}

TEST(RichText, ComesBackAsWritten) {
    Document document = ReadRtf(
        R"({\rtf1\deff0{\fonttbl{\f0 Arial;}{\f1 Times New Roman;}}{\colortbl ;\red255\green0\blue9;})"
        R"(\pard\qj\li720\fi-300\sa120\tx900 {\f1\fs30\b\i\ul\strike\cf1\highlight1 Ünter {} 😀}\par)"
        R"(\page\pard\qr {\field{\*\fldinst city}{\fldrslt Köln}}{\pict\pngblip\picwgoal300 00ff10}\par\pard\par})");
    // The last \par ends the third paragraph and begins no fourth.
    ASSERT_EQ(document.size(), 3U);
    EXPECT_TRUE(document[1].layout.beginsPage);
    // The spelling may differ from the source above, so what has to stay the same is the RTF from
    // the first writing on.
    EXPECT_EQ(WriteRtf(ReadRtf(WriteRtf(document))), WriteRtf(document));
    // Something that WriteRtf leaves out would pass the comparison above, but not this one of the
    // pieces themselves.
    EXPECT_EQ(ReadRtf(WriteRtf(document))[0].pieces, document[0].pieces);
    // The editor keeps it too.
    const Running owner("employee_list");
    InitRichText();
    const HWND editor =
        CreateWindowEx(0, "KXRTC80", "", WS_CHILD, 0, 0, 300, 300, owner.parent(), nullptr, nullptr, nullptr);
    richtext::SetDocument(editor, document);
    EXPECT_EQ(WriteRtf(richtext::GetDocument(editor)), WriteRtf(document));
}

TEST(RichText, SurvivesAnyDamage) {
    const std::string whole =
        R"({\rtf1{\fonttbl{\f0 Arial;}}{\colortbl;\red1;}\u-10179?\'e4{\field{\*\fldinst a}{\fldrslt b}}{\pict 0a}\bin3 abc\par})";
    // Cuts the text before each byte, beginning with nothing at all, and then puts a byte there
    // that means something in RTF or, as FF, can't occur in UTF-8. A document has at least one
    // paragraph even then.
    for (std::size_t at = 0; at < whole.size(); ++at) {
        EXPECT_FALSE(ReadRtf(whole.substr(0, at)).empty());
        for (const char c : {'{', '}', '\\', '9', '-', '\xFF'}) {
            std::string damaged = whole;
            damaged[at] = c;
            EXPECT_FALSE(ReadRtf(WriteRtf(ReadRtf(damaged))).empty());
        }
    }
}

HWND textWindow(const Running& running) {
    for (HWND child = GetWindow(running.control, GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT))
        if (GetDlgCtrlID(child) == 1) return child;
    return nullptr;
}

TEST(Letters, EachRowHasItsOwn) {
    const Running running("welcome_letter");
    const long rows = running.retrieve();
    ASSERT_GT(rows, 2);
    if (const char* folder = std::getenv("CONTROL_PICTURES")) {
        PumpMessages();
        SaveWindowPicture(running.parent(), std::string(folder) + "/letter.png");
    }
    const HWND text = textWindow(running);
    EXPECT_NE(GetWindowText(text).find("Dear " + running.text(1, 1) + ","), std::string::npos);
    // The window found above serves this row too; its content is exchanged.
    zveSetCurrentCell(running.control, 2, 1);
    EXPECT_NE(GetWindowText(text).find("Dear " + running.text(2, 1) + ","), std::string::npos);

    EXPECT_EQ(zveModify(running.control, "zevoform.print.preview=yes"), "");
    PumpMessages();
    EXPECT_FALSE(IsWindowVisible(text));
    EXPECT_EQ(zveDescribe(running.control, "evaluate('pagecount()',1)"), std::to_string(rows));
    if (const char* folder = std::getenv("CONTROL_PICTURES"))
        SaveWindowPicture(running.parent(), std::string(folder) + "/letter_pages.png");
}

// What somebody writes stays with its row; a value goes into the row's cell.
TEST(Letters, AreWrittenRowByRow) {
    const Running running("welcome_letter");
    running.retrieve();
    const HWND text = textWindow(running);
    Document letter = richtext::GetDocument(text);
    for (richtext::Piece& piece : letter[0].pieces)
        if (piece.field == "emp_name") piece.text = "Zoë";
    letter.back().pieces.emplace_back().text = "P.S.";
    richtext::SetDocument(text, letter);
    zveSetCurrentCell(running.control, 2, 1);
    EXPECT_EQ(running.text(1, 1), "Zoë");
    EXPECT_EQ(zveDescribe(running.control, "zevoform.firstrowonpage"), "2");
    // The addition belongs to row 1, so row 2 has to show its letter without it.
    EXPECT_EQ(GetWindowText(text).find("P.S."), std::string::npos);
    running.send(ZVEM_PRIOR_PAGE);
    EXPECT_NE(GetWindowText(text).find("Dear Zoë,"), std::string::npos);
    EXPECT_NE(GetWindowText(text).find("P.S."), std::string::npos);
    // The new name and the postscript are both in row 1, which counts once.
    EXPECT_EQ(running.send(ZVEM_MODIFIED_COUNT), 1);
}

}  // namespace
