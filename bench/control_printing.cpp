// A long report into a PDF, beside QPainter writing the same texts on as many pages and nothing else. Told
// are the time, and what the work takes of memory at its most.
//
//     bench_control_printing
#include <QPainter>
#include <QPdfWriter>
#include <algorithm>
#include <ctime>
#include <filesystem>
#include <functional>

#include "pay_report.h"
#include "timing.h"

namespace {

struct Spent {
    double milliseconds = 1e9;
    double megabytes = 0;
};

double most = 0;

void WatchMemory(HWND, UINT, std::uintptr_t, DWORD) {
    most = std::max(most, megabytes());
}

Spent SpentOn(const std::function<void()>& work) {
    const double before = most = megabytes();
    const std::clock_t start = std::clock();
    work();
    const std::clock_t end = std::clock();
    return {static_cast<double>(end - start) * 1000 / CLOCKS_PER_SEC, most - before};
}

long LastRowOnPage(HWND control, long page) {
    long first = 1, last = zveSendMessage(control, ZVEM_ROW_COUNT, 0, 0);
    while (first < last) {
        const long middle = (first + last + 1) / 2;
        const std::string on = zveDescribe(control, "evaluate('page()'," + std::to_string(middle) + ")");
        (std::stol(on) <= page ? first : last) = std::stol(on) <= page ? middle : middle - 1;
    }
    return first;
}

std::vector<QString> TextsOn(HWND control, long pages) {
    std::vector<QString> texts;
    const long rows = LastRowOnPage(control, pages);
    for (long row = 1; row <= rows; ++row)
        for (int column = 1; column <= kColumns; ++column) {
            std::string text;
            zveGetItemString(control, row, column, &text);
            texts.push_back(QString::fromStdString(text));
        }
    return texts;
}

void Paint(const std::vector<QString>& texts, long pages, const std::string& file) {
    constexpr int kBetweenLooks = 50;
    QPdfWriter writer(QString::fromStdString(file));
    writer.setResolution(600);
    QPainter painter(&writer);
    painter.setFont(QFont("Liberation Sans", 9));
    const auto count = static_cast<std::size_t>(pages);
    const std::size_t onPage = (texts.size() + count - 1) / count;
    for (std::size_t i = 0; i < texts.size(); ++i) {
        const int place = static_cast<int>(i % onPage);
        if (i && !place) writer.newPage();
        if (i % (onPage * kBetweenLooks) == 0) most = std::max(most, megabytes());
        painter.drawText(QPointF(place % kColumns * 560, 120 + place / kColumns * 112), texts[i]);
    }
}

}  // namespace

int main(int argc, char** argv) {
    constexpr int kRows = 70'000;
    const Win32Session session(argc, argv);
    KeepFreedMemory();
    const std::string folder = GetTempPath();
    KX_TRANSACTION db;
    if (!kxvmDbConnect(db, {.database = folder + "/rows.db", .create = true})) return 1;
    fill(db, kRows);
    const HWND parent =
        CreateWindowEx(0, "STATIC", "", WS_POPUP, 0, 0, kWidth, kHeight, nullptr, nullptr, nullptr, nullptr);
    const HWND control = makeControl(parent, db);
    zveSendMessage(control, ZVEM_RETRIEVE, 1, 0);
    SetTimer(nullptr, 0, 100, WatchMemory);
    std::printf("pages   ours, ms    peer, ms   ratio     ours, MB   peer, MB\n");
    for (const long pages : Sizes({250L, 500L, 1000L})) {
        Spent ours, peers;
        for (int round = 0; round < 3; ++round) {
            zveModify(control, "zevoform.print.page.range='1-" + std::to_string(pages) +
                                   "' zevoform.print.filename='" + folder + "/ours.pdf'");
            const Spent our = SpentOn([&] { zveSendMessage(control, ZVEM_PRINT, 0, 0); });
            const std::vector<QString> texts = TextsOn(control, pages);
            const Spent peer = SpentOn([&] { Paint(texts, pages, folder + "/peer.pdf"); });
            ours = {std::min(ours.milliseconds, our.milliseconds), std::max(ours.megabytes, our.megabytes)};
            peers = {std::min(peers.milliseconds, peer.milliseconds),
                     std::max(peers.megabytes, peer.megabytes)};
        }
        std::printf("%5ld %10.0f %11.0f %7.2f %12.1f %10.1f\n", pages, ours.milliseconds, peers.milliseconds,
                    ours.milliseconds / peers.milliseconds, ours.megabytes, peers.megabytes);
    }
    DestroyWindow(parent);
}
