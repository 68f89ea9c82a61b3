// Many rows from the database through the control that runs an object, beside a table view over the same
// query. Both work in the same run; each figure is the best of three.
//
//     bench_control_rows [rows]
#include <QApplication>
#include <QScrollBar>
#include <QSqlDatabase>
#include <cstdio>
#include <optional>
#include <random>

#include "pay_report.h"
#include "timing.h"

namespace {

struct Figure {
    double ours = 0;
    double peer = 0;
    void keepOurs(double figure) { ours = ours ? std::min(ours, figure) : figure; }
    void keepPeers(double figure) { peer = peer ? std::min(peer, figure) : figure; }
    void take(double our, double peers) {
        keepOurs(our);
        keepPeers(peers);
    }
    void print(const char* what) const {
        std::printf("%-42s %10.2f %10.2f %8.3f\n", what, ours, peer, ours / peer);
    }
};

// The first page is on the screen when the row behind it is told. Nobody waits for more when only that
// counts.
long rowsHeard = 0;
bool stopsThere = false;
Clock::time_point firstPageShown;

LRESULT ParentProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    constexpr long kFirstPage = 64;
    if (message != WM_COMMAND) return DefWindowProc(window, message, wParam, lParam);
    if (HIWORD(wParam) == ZVEN_RETRIEVE_ROW && ++rowsHeard == kFirstPage + 1) {
        firstPageShown = Clock::now();
        if (stopsThere) zveSetActionCode(reinterpret_cast<HWND>(lParam), 1);
    }
    return 0;
}

HWND Retrieve(HWND parent, KX_TRANSACTION& db) {
    const HWND control = makeControl(parent, db);
    rowsHeard = 0;
    zveSendMessage(control, ZVEM_RETRIEVE, 1, 0);
    PumpMessages();
    return control;
}

// Both make their window, too, each several times in a row: so both find the memory for its pixels in their
// hands, which to get anew takes longer than all else.
Figure MeasureFirstPage(HWND parent, KX_TRANSACTION& db, const QSqlDatabase& peerDb) {
    constexpr int kTries = 20;
    Figure first;
    stopsThere = true;
    for (int i = 0; i < kTries; ++i) {
        const auto start = Clock::now();
        DestroyWindow(Retrieve(parent, db));
        QApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);  // as in a program's event loop
        first.keepOurs(std::chrono::duration<double, std::milli>(firstPageShown - start).count());
    }
    stopsThere = false;
    for (int i = 0; i < kTries; ++i) {
        std::optional<Peer> peer;
        first.keepPeers(Milliseconds([&] {
            peer.emplace(peerDb);
            QApplication::processEvents();
        }));
    }
    return first;
}

void LookAnywhere(HWND control, Peer& peer, Figure& anywhere) {
    static std::mt19937 random(7);
    constexpr int kLooks = 200;
    const double ours = Milliseconds([&] {
        for (int i = 0; i < kLooks; ++i) {
            SendMessage(control, WM_VSCROLL, MAKEWPARAM(SB_THUMBTRACK, random() % 10'000), 0);
            PumpMessages();
        }
    });
    const double theirs = Milliseconds([&] {
        for (int i = 0; i < kLooks; ++i) {
            QScrollBar* bar = peer.view.verticalScrollBar();
            bar->setValue(static_cast<int>(random() / 4294967296.0 * bar->maximum()));
            QApplication::processEvents();
        }
    });
    anywhere.take(ours / kLooks, theirs / kLooks);
}

}  // namespace

int main(int argc, char** argv) {
    const int rows = SizeAskedFor(argc, argv, 1'000'000);
    const Win32Session session(argc, argv);
    KeepFreedMemory();
    const std::string file = GetTempPath() + "rows.db";
    KX_TRANSACTION db;
    if (!kxvmDbConnect(db, {.database = file, .create = true})) return 1;
    fill(db, rows);
    QSqlDatabase peerDb = QSqlDatabase::addDatabase("QSQLITE", "peer");
    peerDb.setDatabaseName(QString::fromStdString(file));
    peerDb.open();
    const HWND parent = makeParent(ParentProcedure);
    PumpMessages();

    std::printf("%d rows%36s %10s %8s\n", rows, "ours", "peer", "ratio");
    MeasureFirstPage(parent, db, peerDb).print("first page on the screen, ms");
    Figure all, memory, anywhere;
    for (int round = 0; round < 3; ++round) {
        double before = megabytes();
        HWND control = nullptr;
        const double ours = Milliseconds([&] { control = Retrieve(parent, db); });
        const double ourMemory = megabytes() - before;
        before = megabytes();
        std::optional<Peer> peer;
        const double theirs = Milliseconds([&] {
            peer.emplace(peerDb);
            peer->fetchAll();
        });
        all.take(ours, theirs);
        memory.take(ourMemory, megabytes() - before);
        LookAnywhere(control, *peer, anywhere);
        DestroyWindow(control);
    }
    all.print("all rows, window alive, grouped, ms");
    memory.print("memory, MB");
    anywhere.print("a page painted anywhere, ms");
    DestroyWindow(parent);
}
