// Many rows from the database through the control that runs an object, beside a table view over the same
// query. Both work in the same run; each figure is the best of three.
//
//     bench_control_rows [rows]
#include <malloc.h>
#include <unistd.h>

#include <QApplication>
#include <QPainter>
#include <QPdfWriter>
#include <QScrollBar>
#include <QSqlDatabase>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <optional>
#include <random>

#include "control/control.h"
#include "pay_report.h"
#include "timing.h"

namespace {

using Clock = std::chrono::steady_clock;

double megabytes() {
    malloc_trim(0);
    std::ifstream file("/proc/self/statm");
    long all = 0, resident = 0;
    file >> all >> resident;
    return static_cast<double>(resident) * static_cast<double>(sysconf(_SC_PAGESIZE)) / 1e6;
}

struct Figure {
    double ours = 0;
    double peer = 0;
    void take(double our, double peers) {
        ours = ours ? std::min(ours, our) : our;
        peer = peer ? std::min(peer, peers) : peers;
    }
    void print(const char* what) const {
        std::printf("%-42s %10.2f %10.2f %8.3f\n", what, ours, peer, ours / peer);
        std::fflush(stdout);
    }
};

// The first page is on the screen when the row behind it is told.
long rowsHeard = 0;
Clock::time_point firstPageShown;

LRESULT parentProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    constexpr long kFirstPage = 64;
    if (message == WM_COMMAND && HIWORD(wParam) == ZVEN_RETRIEVE_ROW && ++rowsHeard == kFirstPage + 1)
        firstPageShown = Clock::now();
    return message == WM_COMMAND ? 0 : DefWindowProc(window, message, wParam, lParam);
}

HWND makeParent() {
    WNDCLASS description;
    description.lpfnWndProc = parentProcedure;
    description.lpszClassName = "BenchParent";
    RegisterClass(description);
    return CreateWindowEx(0, "BenchParent", "", WS_POPUP | WS_VISIBLE, 0, 0, kWidth, kHeight, nullptr,
                          nullptr, nullptr, nullptr);
}

HWND makeControl(HWND parent, KX_TRANSACTION& db) {
    const HWND control = zveCreateWindow("kxzv90", "", WS_CHILD | WS_VISIBLE | WS_VSCROLL, 0, 0, kWidth,
                                         kHeight, parent, 5007, nullptr, zveCompile(report()));
    zveSetTransObject(control, &db);
    return control;
}

long lastRowOnPage(HWND control, long page) {
    long first = 1, last = zveSendMessage(control, ZVEM_ROW_COUNT, 0, 0);
    while (first < last) {
        const long middle = (first + last + 1) / 2;
        const std::string on = zveDescribe(control, "evaluate('page()'," + std::to_string(middle) + ")");
        (std::stol(on) <= page ? first : last) = std::stol(on) <= page ? middle : middle - 1;
    }
    return first;
}

// The same texts on as many pages, and nothing else.
double printPeer(const std::string& file, HWND control, int pages) {
    std::vector<QString> texts;
    const long rows = lastRowOnPage(control, pages);
    for (long row = 1; row <= rows; ++row)
        for (int column = 1; column <= kColumns; ++column) {
            std::string text;
            zveGetItemString(control, row, column, &text);
            texts.push_back(QString::fromStdString(text));
        }
    return Milliseconds([&] {
        QPdfWriter writer(QString::fromStdString(file));
        writer.setResolution(600);
        QPainter painter(&writer);
        painter.setFont(QFont("Liberation Sans", 9));
        const std::size_t onPage = texts.size() / static_cast<std::size_t>(pages);
        for (std::size_t i = 0; i < texts.size(); ++i) {
            const int place = static_cast<int>(i % onPage);
            if (i && !place) writer.newPage();
            painter.drawText(QPointF(place % kColumns * 560, 120 + place / kColumns * 112), texts[i]);
        }
    });
}

struct Figures {
    Figure first, all, memory, anywhere, printed;
};

void measureRetrieval(Figures& figures, HWND control, const QSqlDatabase& peerDb, std::optional<Peer>& peer) {
    const double before = megabytes();
    const auto start = Clock::now();
    rowsHeard = 0;
    const double ours = Milliseconds([&] {
        zveSendMessage(control, ZVEM_RETRIEVE, 1, 0);
        PumpMessages();
    });
    const double filled = megabytes();
    // It hands large fills to other threads, and waits for them now and then.
    constexpr int kTries = 5;
    for (int i = 0; i < kTries; ++i) {
        peer.reset();
        const double theirs = Milliseconds([&] {
            peer.emplace(peerDb);
            QApplication::processEvents();
        });
        figures.first.take(std::chrono::duration<double, std::milli>(firstPageShown - start).count(), theirs);
    }
    figures.all.take(ours, Milliseconds([&] { peer->fetchAll(); }));
    figures.memory.take(filled - before, megabytes() - filled);
}

void measureLooks(Figures& figures, HWND control, const Peer& peer) {
    constexpr int kLooks = 200;
    static std::mt19937 random(7);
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
    figures.anywhere.take(ours / kLooks, theirs / kLooks);
}

void measurePrinting(Figures& figures, HWND control, const std::string& folder) {
    constexpr int kPages = 300;
    zveModify(control, "zevoform.print.page.range='1-300' zevoform.print.filename='" + folder + "/ours.pdf'");
    zveSendMessage(control, ZVEM_PRINT, 0, 0);  // makes the pages
    figures.printed.take(Milliseconds([&] { zveSendMessage(control, ZVEM_PRINT, 0, 0); }),
                         printPeer(folder + "/peer.pdf", control, kPages));
}

}  // namespace

int main(int argc, char** argv) {
    const int rows = argc > 1 ? std::atoi(argv[1]) : 1'000'000;
    const Win32Session session(argc, argv);
    const std::string folder = std::filesystem::temp_directory_path() / ("rows" + std::to_string(getpid()));
    std::filesystem::create_directory(folder);
    KX_TRANSACTION db;
    if (!kxvmDbConnect(db, {.database = folder + "/rows.db", .create = true})) return 1;
    fill(db, rows);
    QSqlDatabase peerDb = QSqlDatabase::addDatabase("QSQLITE", "peer");
    peerDb.setDatabaseName(QString::fromStdString(folder + "/rows.db"));
    peerDb.open();
    const HWND parent = makeParent();
    PumpMessages();

    std::printf("%d rows%36s %10s %8s\n", rows, "ours", "peer", "ratio");
    Figures figures;
    for (int round = 0; round < 3; ++round) {
        const HWND control = makeControl(parent, db);
        std::optional<Peer> peer;
        measureRetrieval(figures, control, peerDb, peer);
        measureLooks(figures, control, *peer);
        measurePrinting(figures, control, folder);
        DestroyWindow(control);
    }
    figures.first.print("first page on the screen, ms");
    figures.all.print("all rows, window alive, grouped, ms");
    figures.memory.print("memory, MB");
    figures.anywhere.print("a page painted anywhere, ms");
    figures.printed.print("300 pages into a PDF, ms");
    DestroyWindow(parent);
    std::filesystem::remove_all(folder);
}
