// A wide crosstab into a PDF, beside QPainter writing the same cells on as many sheets and nothing else. The
// number of rows stays: the work grows with the columns.
//
//     bench_control_crosstab
#include <QPainter>
#include <QPdfWriter>
#include <cstdio>
#include <functional>

#include "engine/source/writer.h"
#include "newobject/newobject.h"
#include "pay_report.h"
#include "timing.h"

namespace {

constexpr int kRows = 300;

std::string SourceOf(KX_TRANSACTION& db, int columns) {
    const std::string cells = std::to_string(kRows * columns), across = std::to_string(columns);
    const std::string select =
        "WITH RECURSIVE c(n) AS (SELECT 0 UNION ALL SELECT n + 1 FROM c WHERE n + 1 < " + cells +
        ") SELECT n / " + across + " AS place, n % " + across + " AS day, n AS amount FROM c";
    std::string error;
    const std::string base = zveSyntaxFromSQL(db, select, {}, "style(type=crosstab)", error) +
                             " crosstab(band = foreground columns = \"day\" rows = \"place\" "
                             "values = \"sum(amount for crosstab)\")";
    ZVE_OBJECT* described = zveCompile(base);
    ZVE_OBJECT* built = described ? zveBuildCrosstab(*described, nullptr, error) : nullptr;
    std::string source = built ? zve::writeObject(built->object) : std::string();
    zveDestroyObject(described);
    zveDestroyObject(built);
    return source;
}

void Paint(int columns, const std::string& file) {
    constexpr int kAcross = 8, kDown = 50;
    QPdfWriter writer(QString::fromStdString(file));
    writer.setResolution(600);
    QPainter painter(&writer);
    painter.setFont(QFont("Liberation Sans", 9));
    for (int top = 0; top < kRows; top += kDown)
        for (int left = 0; left < columns; left += kAcross) {
            if (top || left) writer.newPage();
            for (int row = top; row < std::min(top + kDown, kRows); ++row)
                for (int column = left; column < std::min(left + kAcross, columns); ++column)
                    painter.drawText(QPointF((column - left) * 560, 120 + (row - top) * 112),
                                     QString::number(row * columns + column));
        }
}

}  // namespace

int main(int argc, char** argv) {
    const Win32Session session(argc, argv);
    KeepFreedMemory();
    const std::string folder = GetTempPath();
    KX_TRANSACTION db;
    if (!kxvmDbConnect(db, {.database = folder + "/crosstab.db", .create = true})) return 1;
    const HWND parent =
        CreateWindowEx(0, "STATIC", "", WS_POPUP, 0, 0, kWidth, kHeight, nullptr, nullptr, nullptr, nullptr);
    std::printf("columns   ours, ms   peer, ms   ratio\n");
    for (const int columns : Sizes({60, 120, 240, 480})) {
        const HWND control = zveCreateWindow("kxzv90", "", WS_CHILD, 0, 0, kWidth, kHeight, parent, 1,
                                             nullptr, zveCompile(SourceOf(db, columns)));
        zveSetTransObject(control, &db);
        if (zveSendMessage(control, ZVEM_RETRIEVE, 1, 0) != kRows) return 1;
        zveModify(control, "zevoform.print.filename='" + folder + "/ours.pdf'");
        const double ours = BestOf(3, [&] { zveSendMessage(control, ZVEM_PRINT, 0, 0); });
        const double peers = BestOf(3, [&] { Paint(columns, folder + "/peer.pdf"); });
        std::printf("%7d %10.0f %10.0f %7.2f\n", columns, ours, peers, ours / peers);
        DestroyWindow(control);
    }
    DestroyWindow(parent);
}
