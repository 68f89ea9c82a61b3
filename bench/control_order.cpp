// Rows on their way into the columns of an object, beside a bare loop over the same query that keeps nothing;
// and how sorting, filtering and grouping them grow. "growth" is the time for each n log n, as a multiple of
// that for the fewest rows.
#include <QSqlDatabase>
#include <algorithm>
#include <cmath>

#include "control/data/arrivals.h"
#include "control/data/sort_and_filter.h"
#include "engine/source/saved_rows_refit.h"
#include "pay_report.h"
#include "timing.h"

namespace {

void ReadRows(KX_TRANSACTION& db, control::Report& report) {
    report.rows->reset();
    control::Arrivals arrivals(*report.rows, zve::filledColumns(report.object->object), [] { return true; });
    kxvmDbFetchRows(*kxvmDbOpen(db, kQuery), arrivals);
}

void ReadPeer(const QSqlDatabase& db) {
    QSqlQuery query(db);
    query.setForwardOnly(true);
    query.exec(kQuery);
    while (query.next())
        for (int column = 0; column < kColumns; ++column) query.value(column);
}

struct Measured {
    double ours = 1e9, peer = 1e9, sort = 1e9, filter = 1e9, group = 1e9;
};

Measured Measure(int rows) {
    const std::string file = GetTempPath() + "order" + std::to_string(rows) + ".db";
    KX_TRANSACTION db;
    if (!kxvmDbConnect(db, {.database = file, .create = true})) return {};
    fill(db, rows);
    QSqlDatabase peer = QSqlDatabase::addDatabase("QSQLITE", QString::fromStdString(file));
    peer.setDatabaseName(QString::fromStdString(file));
    peer.open();
    Measured best;
    const auto goesOn = [] { return true; };
    const auto take = [](double& figure, const std::function<void()>& work) {
        figure = std::min(figure, Milliseconds(work));
    };
    for (int round = 0; round < 3; ++round) {
        control::Report report(control::Report::Object(zveCompile(::report())));
        take(best.ours, [&] { ReadRows(db, report); });
        take(best.peer, [&] { ReadPeer(peer); });
        take(best.group, [&] { report.placement.rowsReordered(); });
        take(best.sort, [&] { SortRows(report, {{"note", false}, {"amount", true}}, goesOn); });
        take(best.filter,
             [&] { FilterRows(report, "amount > 5000 and hired > date('2010-01-01')", goesOn); });
    }
    return best;
}

}  // namespace

int main(int argc, char** argv) {
    const Win32Session session(argc, argv);
    std::printf(
        "   rows   columns, ms    loop, ms  ratio   sort, ms growth   filter, ms growth   group, ms "
        "growth\n");
    std::optional<Measured> least;
    const auto work = [](double rows) { return rows * std::log(rows); };
    constexpr int kLeast = 62'500;
    for (const int rows : Sizes({kLeast, 2 * kLeast, 4 * kLeast, 8 * kLeast, 16 * kLeast})) {
        const Measured now = Measure(rows);
        if (!least) least = now;
        const double more = work(rows) / work(kLeast);
        std::printf("%7d %13.1f %11.1f %6.2f %10.1f %6.2f %12.1f %6.2f %11.1f %6.2f\n", rows, now.ours,
                    now.peer, now.ours / now.peer, now.sort, now.sort / least->sort / more, now.filter,
                    now.filter / least->filter / more, now.group, now.group / least->group / more);
    }
}
