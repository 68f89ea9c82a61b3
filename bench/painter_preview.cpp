// From the press on Preview to the first page of a report on the screen, while its other rows still come. The
// peer is a table view that is filled with the same rows; its own first page is told, too.
//
//     bench_painter_preview [rows]
#include <QSqlDatabase>
#include <algorithm>
#include <cstdio>

#include "control/control.h"
#include "host/database_session.h"
#include "painter/frame/entry.h"
#include "pay_report.h"
#include "resources/resources.h"
#include "runtime/library/library.h"
#include "timing.h"
#include "views/row_undo.h"

namespace {

// Other views are made of such controls, too.
HWND FindControl(HWND window) {
    constexpr int kPreviewed = 5007;
    for (HWND child = GetWindow(window, GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT)) {
        if (GetClassName(child) == "kxzv90" && GetDlgCtrlID(child) == kPreviewed) return child;
        if (const HWND found = FindControl(child)) return found;
    }
    return nullptr;
}

HWND document = nullptr;
Clock::time_point pressed;
double firstPage = 0;

// Runs whenever the program looks at its messages.
void Watch(HWND, UINT, std::uintptr_t, DWORD) {
    const HWND control = firstPage == 0 ? FindControl(document) : nullptr;
    if (!control || zveSendMessage(control, ZVEM_ROW_COUNT, 0, 0) == 0) return;
    UpdateWindow(control);
    firstPage = MillisecondsSince(pressed);
}

}  // namespace

int main(int argc, char** argv) {
    constexpr WPARAM kPreview = 3158;
    const int rows = SizeAskedFor(argc, argv, 100'000);
    const Win32Session session(argc, argv);
    const std::string database = GetTempPath() + "rows.db", path = GetTempPath() + "pay.kxl";
    KX_TRANSACTION db;
    if (!kxvmDbConnect(db, {.database = database, .create = true})) return 1;
    fill(db, rows);
    QSqlDatabase peerDb = QSqlDatabase::addDatabase("QSQLITE", "peer");
    peerDb.setDatabaseName(QString::fromStdString(database));
    peerDb.open();
    std::remove(path.c_str());
    const KX_LIBRARYPTR library = kxvmLibCreate(path);
    KX_LIBOBJECT object;
    object.source = report();
    if (!library || !kxvmLibObjectSave(*library, "pay", object)) return 1;

    PZV_Startup();
    kxdtsSetStandardLogin({.database = database});
    KX_APPRECORD* app = kxsysStartFrame(zvResources(), PZV_Create);
    double ours = 1e9, peers = 1e9, peersFirst = 1e9;
    for (int round = 0; round < 5; ++round) {
        // The painter opens with the views that it closed with: this time without the preview. Files would
        // show their rows at once, so the report stands in a library.
        kxsysProfileSetString(app, "Zevoform", "Layout\\Preview", "0");
        document = PZV_Create(0, {"pay", path, KXOBJECT_ENTRY, {}, KXWINDOW_PAINTER}, app);
        PumpMessages();
        const std::uintptr_t timer = SetTimer(nullptr, 0, 0, Watch);
        firstPage = 0;
        if (FindControl(document)) GiveUp("The preview is open already.");
        pressed = Clock::now();
        SendMessage(document, WM_COMMAND, kPreview, 0);
        while (firstPage == 0) PumpMessages();
        KillTimer(nullptr, timer);
        ours = std::min(ours, firstPage);
        SendMessage(GetParent(document), WM_CLOSE, 0, 0);
        PumpMessages();

        const auto start = Clock::now();
        Peer peer(peerDb);
        QApplication::processEvents();
        peersFirst = std::min(peersFirst, MillisecondsSince(start));
        peer.fetchAll();
        peers = std::min(peers, MillisecondsSince(start));
    }
    std::printf(
        "%d rows: first page %.1f ms; the peer with all rows %.1f ms, its first page %.1f ms; ratio %.3f\n",
        rows, ours, peers, peersFirst, ours / peers);
    kxsysEndFrame();
}
