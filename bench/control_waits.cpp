// How long the program is deaf while the control works on many rows: for each work the longest time between
// two looks at the messages. A person notices 50 ms, so that is the measure here, not a peer.
//
//     bench_control_waits [rows]
#include <unistd.h>

#include <filesystem>

#include "control/control.h"
#include "ear.h"
#include "pay_report.h"

namespace {

// Puts one control through a long chain of work on a big table and lets an Ear print how each step
// went. The steps build on one another: the rows are retrieved first, then edited, sorted,
// filtered, paged and printed, then saved to files, and after all rows are deleted three of those
// files are imported. main owns the folder, the database and the parent window and clears them
// away at the end, while small lambdas send the messages under the Ear.
HWND MakeControl(HWND parent, KX_TRANSACTION* db) {
    const HWND control = zveCreateWindow("kxzv90", "", WS_CHILD | WS_VISIBLE | WS_VSCROLL, 0, 0, kWidth,
                                         kHeight, parent, 5007, nullptr, zveCompile(report()));
    zveSetTransObject(control, db);
    return control;
}

}  // namespace

int main(int argc, char** argv) {
    const int rows = SizeAskedFor(argc, argv, 1'000'000);
    const Win32Session session(argc, argv);
    // The process id keeps two runs at the same time out of each other's files.
    const std::string folder = std::filesystem::temp_directory_path() / ("waits" + std::to_string(getpid()));
    std::filesystem::create_directory(folder);
    KX_TRANSACTION db;
    if (!kxvmDbConnect(db, {.database = folder + "/rows.db", .create = true})) return 1;
    fill(db, rows);
    const HWND parent = makeParent();
    const HWND control = MakeControl(parent, &db);
    // Works off what the new windows have waiting, so that it isn't counted with the first step.
    PumpMessages();

    Ear ear;
    std::printf("%d rows, ms%22s %10s %10s\n", rows, "work", "longest", "afterwards");
    // The text travels as a bare pointer in lParam, so it has to live until the call returns.
    // Without a text lParam is 0.
    const auto send = [&](UINT message, WPARAM wParam = 0, const char* text = nullptr) {
        return zveSendMessage(control, message, wParam, reinterpret_cast<LPARAM>(text));
    };
    const auto works = [&](const char* what, UINT message, WPARAM wParam = 0) {
        ear.listen(what, [&] { send(message, wParam); });
    };
    // Has its own call because the row goes into lParam, where send can only put a text.
    const auto goTo = [&](const char* what, long row) {
        ear.listen(what, [&] { zveSendMessage(control, ZVEM_GO_TO_ROW, 0, row); });
    };
    works("retrieve", ZVEM_RETRIEVE, 1);
    works("retrieve again", ZVEM_RETRIEVE, 1);
    goTo("go to the last row", 99'999'999);
    ear.listen("change a cell there", [&] { zveSetItemNumber(control, rows, 4, 5); });
    ear.listen("delete a row", [&] { zveSendMessage(control, ZVEM_DELETE_ROW, 0, 7); });
    // Makes up for the row just deleted: the control holds as many rows as before, and the range 1
    // to rows still fits the search below.
    ear.listen("insert a row", [&] { zveSendMessage(control, ZVEM_INSERT_ROW, 0, 7); });
    goTo("go to the first row", 1);
    // Setting the order isn't timed, only the sorting that follows. The filters below are split in
    // the same way.
    send(ZVEM_SET_SORT, 0, "note A, amount D");
    works("sort by two columns", ZVEM_SORT);
    send(ZVEM_SET_SORT, 0, "dept A, id A");
    works("sort into groups", ZVEM_SORT);
    send(ZVEM_SET_FILTER, 0, "amount > 5000");
    works("filter", ZVEM_FILTER);
    send(ZVEM_SET_FILTER, 0, "");
    works("show all again", ZVEM_FILTER);
    ear.listen("change the object", [&] { zveModify(control, "zevoform.color=12345"); });
    ear.listen("find in the last row", [&] { zveFind(control, "id = " + std::to_string(rows), 1, rows); });
    ear.listen("preview pages", [&] { zveModify(control, "zevoform.print.preview=yes"); });
    ear.listen("last page", [&] { SendMessage(control, WM_VSCROLL, SB_BOTTOM, 0); });
    ear.listen("rows again", [&] { zveModify(control, "zevoform.print.preview=no"); });
    // The range bounds the work, however many pages the rows would fill, and the file name sends
    // them into the folder.
    zveModify(control, "zevoform.print.page.range='1-300' zevoform.print.filename='" + folder + "/rows.pdf'");
    works("print 300 pages", ZVEM_PRINT);
    // The message is the same for each file, so only the ending of the path tells the formats
    // apart.
    for (const char* name :
         {"rows.txt", "rows.csv", "rows.sql", "rows.xlsx", "rows.xml", "rows.html", "rows.qrf"}) {
        const std::string path = folder + '/' + name;
        ear.listen(name, [&] { send(ZVEM_SAVE_ROWS, 0, path.c_str()); });
    }
    works("delete all rows", ZVEM_DELETE_ALL);
    // Reads back what the loop above has written, so these names must be among the ones saved
    // there. Nothing is deleted between the three imports.
    for (const char* name : {"rows.csv", "rows.xml", "rows.xlsx"}) {
        const std::string path = folder + '/' + name;
        ear.listen((std::string("import ") + name).c_str(), [&] { send(ZVEM_IMPORT, 0, path.c_str()); });
    }
    // The control is a child of this window and goes with it, before its database's folder is
    // removed.
    DestroyWindow(parent);
    std::filesystem::remove_all(folder);
}
