// The same as bench_control_waits, for what an object brings along: drop-down reports, crosstabs, totals over
// all rows, kept rows and files in other encodings.
//
//     bench_control_waits_objects [rows]
#include <unistd.h>

#include <filesystem>

#include "control/control.h"
#include "ear.h"
#include "newobject/newobject.h"
#include "pay_report.h"
#include "win32/testing.h"

namespace {

// Shows one object after another in a window and times what each brings along. The functions up
// here make the sources of the objects and the XML files, and main hands the objects to show,
// which replaces the control before, and runs the steps under an Ear. The part with the list is a
// chain: a report is saved, read again and shown with its kept rows, and that control then shares
// and copies its rows to a new one. The parts after it each start with a new control.
constexpr int kListed = 100'000;

// The rows behind the drop-down. The SELECT stops at kListed, so with a million rows in pay the
// ids above 100000 have no entry in the list.
std::string ListReport() {
    return "release 9;\r\nzevoform(units=1)\r\ndetail(height=18)\r\ntable(column=(type=long name=id "
           "dbname=\"pay.id\") column=(type=char(30) name=name dbname=\"pay.name\") retrieve=\"SELECT id, "
           "name FROM pay WHERE id <= " +
           std::to_string(kListed) +
           "\")\r\ncolumn(band=detail id=2 name=name x=\"0\" y=\"1\" width=\"200\" height=\"16\")\r\n";
}

// Each cell of the first column has its text from a list.
std::string ReportWithList() {
    std::string source = report();
    const std::string mark = "column(band=detail id=1 name=id";
    // The text goes in right behind the mark, inside the parentheses of that column. The mark has
    // to stand in report() word for word, since the place is counted from it.
    return source.insert(source.find(mark) + mark.size(),
                         " tabsequence=10 ddzv.name=list ddzv.displaycolumn=name ddzv.datacolumn=id "
                         "ddzv.allowedit=yes");
}

// With what only all rows together can tell.
std::string ReportWithTotals() {
    // Also closes the parenthesis and the line, so each compute needs only its band, name and
    // expression before it.
    const std::string place = " x=\"500\" y=\"1\" width=\"90\" height=\"16\")\r\n";
    return report() + "compute(band=detail name=share expression=\"amount / sum(amount * rate for all)\"" +
           place + "compute(band=detail name=middle expression=\"median(amount for all)\"" + place;
}

// Works in two steps: the query gives a plain source, which is compiled with the crosstab clause
// added, and from that description the object to show is built. The description is destroyed here,
// the result belongs to the caller. On failure the error is printed and the result is null.
ZVE_OBJECT* Crosstab(KX_TRANSACTION& db) {
    std::string error;
    const std::string base = zveSyntaxFromSQL(db, kQuery, {}, "style(type=crosstab)", error);
    // Rows are thousands of ids and columns the remainder by 20: id 12345 falls into row 12 and
    // column 12345 - 20 * 617 = 5. So there are 20 columns at most, while the rows grow with the
    // table.
    ZVE_OBJECT* described =
        zveCompile(base +
                   " crosstab(band=foreground rows=\"int(id / 1000)\" columns=\"id - 20 * int(id / "
                   "20)\" values=\"sum(amount for crosstab)\")");
    ZVE_OBJECT* made = described ? zveBuildCrosstab(*described, nullptr, error) : nullptr;
    if (!made) std::printf("%s\n", error.c_str());
    zveDestroyObject(described);
    return made;
}

void WriteIn(const std::string& encoding, const std::string& path, int rows) {
    std::ofstream file(path, std::ios::binary);
    const bool isWide = encoding == "UTF-16";
    // For UTF-16 each byte gets a zero behind it, low byte first. That is right for ASCII only, so
    // other characters can't go through here in that encoding.
    const auto write = [&](std::string_view text) {
        for (const char c : text) {
            file.put(c);
            if (isWide) file.put('\0');
        }
    };
    // The byte order mark for low byte first. It bypasses write, which would put zeros between its
    // bytes.
    if (isWide) file << "\xFF\xFE";
    write("<?xml version=\"1.0\" encoding=\"" + encoding + "\"?>\n<rows>\n");
    for (int row = 1; row <= rows; ++row) {
        write("<row><id>" + std::to_string(row) + "</id><name>M");
        // FC is the letter ü in both one-byte encodings, so the reader has something to convert
        // there. UTF-16 gets a plain u.
        write(isWide ? "u" : "\xFC");
        write("ller " + std::to_string(row) + "</name><amount>12.5</amount></row>\n");
    }
    write("</rows>\n");
}

}  // namespace

int main(int argc, char** argv) {
    const int rows = SizeAskedFor(argc, argv, 1'000'000);
    const Win32Session session(argc, argv);
    const std::string folder = std::filesystem::temp_directory_path() / ("waits" + std::to_string(getpid()));
    std::filesystem::create_directory(folder);
    // Whatever entry is asked for, the answer is the list report. It has to be set before the
    // first object with a drop-down is shown.
    zveSetEntryReader(
        [](const std::string&, std::string_view) { return std::optional<std::string>(ListReport()); });
    KX_TRANSACTION db;
    if (!kxvmDbConnect(db, {.database = folder + "/rows.db", .create = true})) return 1;
    fill(db, rows);
    const HWND parent = makeParent();
    Ear ear;
    std::printf("%d rows, ms%22s %10s %10s\n", rows, "work", "longest", "afterwards");
    HWND control = nullptr;
    // Without a transaction the control is left unconnected, so that connecting can be a step of
    // its own. The messages are worked off at the end to keep the first painting out of the next
    // step.
    const auto show = [&](ZVE_OBJECT* object, KX_TRANSACTION* transaction) {
        const std::string library = "list";
        if (control) DestroyWindow(control);
        zveSetLibraryList(object, {&library, 1});
        control = zveCreateWindow("kxzv90", "", WS_CHILD | WS_VISIBLE | WS_VSCROLL, 0, 0, kWidth, kHeight,
                                  parent, 5007, nullptr, object);
        if (transaction) zveSetTransObject(control, transaction);
        PumpMessages();
    };
    // Without a text the message gets 1 and 0, as for retrieving or selecting all rows; with one
    // it gets 0 and the pointer to the text.
    const auto works = [&](const char* what, UINT message, const std::string& text = {}) {
        ear.listen(what, [&] {
            zveSendMessage(control, message, text.empty() ? 1 : 0,
                           text.empty() ? 0 : reinterpret_cast<LPARAM>(text.c_str()));
        });
    };

    show(zveCompile(ReportWithList()), &db);
    works("retrieve with a list", ZVEM_RETRIEVE);
    const std::string report = folder + "/rows.qrf";
    works("save a report", ZVEM_SAVE_ROWS, report);
    ear.listen("tell the rows", [&] { zveDescribe(control, "zevoform.syntax.data"); });
    // The keys below are sent without naming a window, so the control needs the focus, and the
    // current cell must be in the first column, which has the list.
    SetFocus(control);
    zveSetCurrentCell(control, 1, 1);
    ear.listen("drop down", [] { KeyPress(VK_F4); });
    // Marks the text of the cell, so that the letter typed next replaces it.
    KeyPress('A', MK_CONTROL);
    ear.listen("type the first letter", [] { TypeText("n"); });
    ear.listen("type the next one", [] { TypeText("a"); });
    ear.listen("mark the next row", [] { KeyPress(VK_DOWN); });
    ear.listen("close the list", [] { KeyPress(VK_ESCAPE); });
    works("select all rows", ZVEM_SELECT_ROW);
    ear.listen("copy them", [&] { zveDescribe(control, "zevoform.selected.data"); });
    ZVE_OBJECT* opened = nullptr;
    // The callback looks at the messages whenever the reader calls it, and the Ear can hear
    // nothing else during the reading.
    ear.listen("read the report",
               [&] { opened = zveCreateFromEntryName(report, [] { return PumpMessages(), true; }); });
    // Takes the kept rows out of the object before it is shown, so that adding them can be timed
    // alone.
    std::string kept = std::exchange(opened->object.savedRows, {});
    show(opened, nullptr);
    ear.listen("show its rows", [&] { zveAddSavedRows(control, std::move(kept)); });
    ear.listen("connect it", [&] { zveSetTransObject(control, &db); });
    // With control set to null, show leaves this window alone. It has to stay while its rows are
    // shared and copied, and is destroyed by hand afterwards.
    const HWND source = std::exchange(control, nullptr);
    show(zveCompile(ReportWithList()), &db);
    ear.listen("share its rows", [&] { zveShareData(source, control); });
    ear.listen("share them no more", [&] { zveShareDataOff(control); });
    ear.listen("copy rows", [&] { zveRowsMove(source, 1, rows / 2, control, 0, ZVE_COPY_ROWS); });
    DestroyWindow(source);

    show(zveCompile(ReportWithTotals()), &db);
    works("retrieve with totals", ZVEM_RETRIEVE);
    ear.listen("change a cell", [&] { zveSetItemNumber(control, 1, 4, 5); });
    ear.listen("go to the end", [&] { SendMessage(control, WM_VSCROLL, SB_BOTTOM, 0); });
    // share is the computed field of ReportWithTotals, so the search needs a sum over all rows.
    ear.listen("find by a total",
               [&] { zveFind(control, "upper(name) = 'X' or amount * rate < 0 - share", 1, rows); });

    show(Crosstab(db), &db);
    works("retrieve a crosstab", ZVEM_RETRIEVE);

    // All three use the same path, and each file replaces the one before. A new control each time
    // keeps the rows of one import out of the next.
    for (const char* encoding : {"ISO-8859-1", "windows-1252", "UTF-16"}) {
        const std::string path = folder + "/rows.xml";
        WriteIn(encoding, path, rows);
        // The string report above hides the function of that name, hence the colons.
        show(zveCompile(::report()), &db);
        works(encoding, ZVEM_IMPORT, path);
    }
    DestroyWindow(parent);
    std::filesystem::remove_all(folder);
}
