// A long rich text with a field in each paragraph: from its control to the text on the screen, and how long
// it takes to undo. The peer is a text editor that is given the same text as a web page. Then a long letter
// to many people: all its pages, and how long nobody hears keys meanwhile. The peer is a text on pages that
// gets each name in turn.
//
//     bench_control_rich_text [paragraphs]
#include <QApplication>
#include <QTextBlock>
#include <QTextCursor>
#include <QTextEdit>
#include <filesystem>

#include "control/control.h"
#include "richtext/richtext.h"
#include "timing.h"
#include "win32/testing.h"

namespace {

std::string Object(const std::string& text, const std::string& select) {
    return "release 9; zevoform(units=2 processing=7 richtext.inputfieldsvisible=yes "
           "richtext.inputfieldbackcolor=65535) detail(text=\"{\\rtf1\\fs20 " +
           text +
           "}\") header(text=\"\") footer(text=\"\") table(column=(type=char(50) update=yes name=name "
           "dbname=\"employee.emp_name\") retrieve=\"" +
           select + "\") column(name=name id=1 visible=\"1\" width.autosize=yes)";
}

std::string Letter(int paragraphs) {
    std::string text;
    for (int i = 0; i < paragraphs; ++i)
        text += "Paragraph " + std::to_string(i) +
                " for {\\field{\\*\\fldinst name}}, with {\\b bold words} and enough of others to go on over "
                "the end of a line, as most of them do in letters.\\par ";
    return Object(text, "SELECT 'Ann'");
}

QString Page(int paragraphs) {
    QString text;
    for (int i = 0; i < paragraphs; ++i)
        text +=
            "<p>Paragraph " + QString::number(i) +
            " for <span style='background:yellow'>Ann</span>, with <b>bold words</b> and enough of others "
            "to go on over the end of a line, as most of them do in letters.</p>";
    return text;
}

HWND TextIn(HWND control) {
    HWND text = GetWindow(control, GW_CHILD);
    while (text && GetDlgCtrlID(text) != 1) text = GetWindow(text, GW_HWNDNEXT);
    return text;
}

constexpr int kPeople = 72;

std::string NameOf(int person) {
    return "Ann " + std::to_string(person);
}

std::string LetterToMany(int lines) {
    std::string text = "Dear {\\field{\\*\\fldinst name}},\\par ", select = "SELECT '" + NameOf(1) + "'";
    for (int i = 1; i < lines; ++i) text += "line " + std::to_string(i) + "\\par ";
    for (int i = 2; i <= kPeople; ++i) select += " UNION ALL SELECT '" + NameOf(i) + "'";
    return Object(text, select);
}

double PeerToMany(int lines) {
    QString text = "Dear " + QString::fromStdString(NameOf(1));
    for (int i = 1; i < lines; ++i) text += "\nline " + QString::number(i);
    return Milliseconds([&] {
        QTextDocument letter;
        letter.setPageSize({800, 1100});
        letter.setPlainText(text);
        for (int i = 2; i <= kPeople; ++i) {
            QTextCursor name(letter.firstBlock());
            name.select(QTextCursor::BlockUnderCursor);
            name.insertText("Dear " + QString::fromStdString(NameOf(i)));
            if (letter.pageCount() < 2) GiveUp("The peer has no pages.");
        }
    });
}

void ComparePages(HWND parent, KX_TRANSACTION& db, int lines) {
    const HWND control = zveCreateWindow("kxzv90", "", WS_CHILD | WS_VISIBLE, 0, 0, 800, 600, parent, 1,
                                         nullptr, zveCompile(LetterToMany(lines)));
    zveSetTransObject(control, &db);
    if (zveSendMessage(control, ZVEM_RETRIEVE, 0, 0) != kPeople) GiveUp("Somebody got no letter.");
    PumpMessages();
    double first = 0, longest = 0;
    const double own = Milliseconds([&] {
        first = Milliseconds([&] { zveModify(control, "zevoform.print.preview=yes"); });
        while (zveDescribe(control, "evaluate('pagecount()'," + std::to_string(kPeople) + ")") == "1")
            longest = std::max(longest, Milliseconds(PumpMessages));
    });
    DestroyWindow(control);
    const double peer = PeerToMany(lines);
    std::printf(
        "%d lines to %d people: first page %.0f ms, all %.0f ms, at most %.0f at once; the peer %.0f ms; "
        "ratio %.2f\n",
        lines, kPeople, first, own, longest, peer, own / peer);
}

}  // namespace

int main(int argc, char** argv) {
    const int most = SizeAskedFor(argc, argv, 1800);
    const Win32Session session(argc, argv);
    if (!zveInitControls(nullptr)) return 1;
    KX_TRANSACTION db;
    if (!kxvmDbConnect(db, {.database = GetTempPath() + "letters.db", .create = true})) return 1;
    const HWND parent =
        CreateWindowEx(0, "STATIC", "", WS_VISIBLE, 0, 0, 800, 600, nullptr, nullptr, nullptr, nullptr);
    for (const int paragraphs : Sizes({most / 4, most / 2, most})) {
        HWND control = nullptr;
        const double open = BestOf(3, [&] {
            if (control) DestroyWindow(control);
            control = zveCreateWindow("kxzv90", "", WS_CHILD | WS_VISIBLE, 0, 0, 800, 600, parent, 1, nullptr,
                                      zveCompile(Letter(paragraphs)));
            zveSetTransObject(control, &db);
            zveSendMessage(control, ZVEM_RETRIEVE, 0, 0);
            PumpMessages();
            UpdateWindow(control);
        });
        const HWND text = TextIn(control);
        const double undo = BestOf(5, [&] {
            SendMessage(text, RTCM_SELECTALL, 0, 0);
            SendMessage(text, RTCM_SETCHARFORMAT, RTCS_BOLD, -1);
            SendMessage(text, RTCM_UNDO, 0, 0);
            PumpMessages();
        });
        // As the design does it: the former text comes back.
        const richtext::Document before = richtext::GetDocument(text);
        richtext::Document after = before;
        after[after.size() / 2].pieces.front().text += '!';
        const double back = BestOf(5, [&] {
            richtext::SetDocument(text, after);
            richtext::SetDocument(text, before);
            PumpMessages();
        });
        const QString html = Page(paragraphs);
        const double peer = BestOf(3, [&] {
            QTextEdit editor;
            editor.resize(800, 600);
            editor.setHtml(html);
            editor.show();
            QApplication::processEvents();
        });
        std::printf(
            "%d paragraphs: open %.0f ms, undo %.1f ms, in the design %.1f ms; the peer opens in %.0f "
            "ms; ratio %.2f\n",
            paragraphs, open, undo, back / 2, peer, open / peer);
        DestroyWindow(control);
    }
    for (const int lines : Sizes({most, 3 * most, 11 * most})) ComparePages(parent, db, lines);
}
