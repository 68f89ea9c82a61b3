// Changes many rows and saves them through the control that runs an object, beside the same changes by the
// driver alone. Both work in the same run; each figure is the best of five.
//
//     bench_control_saving [kind host port user password database]
#include <QSqlDatabase>
#include <QSqlQuery>
#include <cstdio>
#include <cstdlib>
#include <filesystem>

#include "pay_report.h"
#include "timing.h"

namespace {

// Saves the same table twice and compares the times: once by editing rows in a control and telling
// it to update, once by plain Qt SQL statements on a connection of its own. For each size main
// fills kx_pay anew, lets saveOurs and then savePeers change every row, and prints the control's
// time and its ratio to the peer's. That order matters, because the texts of the peer are chosen
// to differ from what saveOurs left behind.
constexpr const char* kObject =
    "release 9;\r\nzevoform(units=1)\r\ndetail(height=18)\r\n"
    "table(column=(type=long key=yes name=id dbname=\"kx_pay.id\")"
    "column=(type=char(30) update=yes updatewhereclause=yes name=name dbname=\"kx_pay.name\")"
    " retrieve=\"SELECT id, name FROM kx_pay ORDER BY id\" update=\"kx_pay\" updatewhere=0)\r\n"
    "column(band=detail id=2 name=name x=\"0\" y=\"1\" width=\"200\" height=\"16\")\r\n";

// Holds both ways into the one database. db is only borrowed and has to outlive the Bench, while
// peer is a handle to the connection that main registered.
struct Bench {
    HWND parent;
    KX_TRANSACTION& db;
    QSqlDatabase peer;

    void fill(int rows) const {
        // The table of the former size goes first, so each size starts with the ids 1 to rows and
        // no others. BEGIN comes last and puts all the inserts below into one transaction.
        for (const char* sql : {"DROP TABLE IF EXISTS kx_pay",
                                "CREATE TABLE kx_pay (id INTEGER PRIMARY KEY, name VARCHAR(30))", "BEGIN"})
            QSqlQuery(peer).exec(sql);
        QSqlQuery insert(peer);
        insert.prepare("INSERT INTO kx_pay VALUES (?, 'old')");
        for (int id = 1; id <= rows; ++id) {
            insert.bindValue(0, id);
            insert.exec();
        }
        QSqlQuery(peer).exec("COMMIT");
    }

    // False: not all rows were saved.
    bool saveOurs(int rows, double& best) const {
        const HWND control = zveCreateWindow("kxzv90", "", WS_CHILD | WS_VISIBLE, 0, 0, kWidth, kHeight,
                                             parent, 5007, nullptr, zveCompile(kObject));
        // fill leaves no gaps in the ids and the object's SELECT sorts by them, so row 7 of the
        // control is the record with id 7.
        zveSetTransObject(control, &db);
        zveSendMessage(control, ZVEM_RETRIEVE, 1, 0);
        int round = 0;
        bool isSaved = true;
        best = 1e9;
        for (; round < 5; ++round) {
            // Only the update is timed, not these edits. Row 1 goes from "old" to "1", then to "2"
            // and so on up to "5", so every row is changed in every round.
            for (int row = 1; row <= rows; ++row)
                zveSetItemString(control, row, 2, std::to_string(row + round).c_str());
            // The update has to report exactly as many rows as were changed, and one bad round
            // keeps isSaved false.
            best = std::min(
                best, Milliseconds([&] { isSaved &= zveSendMessage(control, ZVEM_UPDATE, 0, 0) == rows; }));
        }
        // The message belongs to the control, so it is read before the window goes.
        if (!isSaved) std::printf("%s\n", zveLastMessage(control).c_str());
        DestroyWindow(control);
        return isSaved;
    }

    // It looks at each row again, as the control does for what the database made of it.
    double savePeers(int rows) const {
        // Counts downwards from -1, away from the texts of saveOurs: row 1 holds "5" by then and
        // gets "0", then "-1".
        int round = 0;
        return BestOf(5, [&] {
            --round;  // the same values again wouldn't be written
            QSqlQuery(peer).exec("BEGIN");
            QSqlQuery update(peer), read(peer);
            update.prepare("UPDATE kx_pay SET name = ? WHERE id = ?");
            for (int row = 1; row <= rows; ++row) {
                update.bindValue(0, QString::number(row + round));
                update.bindValue(1, row);
                update.exec();
            }
            read.prepare("SELECT id, name FROM kx_pay WHERE id = ?");
            for (int row = 1; row <= rows; ++row) {
                read.bindValue(0, row);
                read.exec();
                read.next();
            }
            // Lets go of the last result, so that no SELECT is still open when the transaction
            // ends.
            read.finish();
            QSqlQuery(peer).exec("COMMIT");
        });
    }
};

}  // namespace

int main(int argc, char** argv) {
    const Win32Session session(argc, argv);
    const std::string file = (std::filesystem::temp_directory_path() / "kx_bench_saving.db").string();
    KX_DBLOGIN login{.database = file, .create = true};
    // Six arguments and the program's name make 7. With any other number of them the bench runs on
    // a file in the temporary folder.
    const bool isServer = argc == 7;
    if (isServer)
        login = {.kind = argv[1],
                 .database = argv[6],
                 .host = argv[2],
                 .port = std::atoi(argv[3]),
                 .user = argv[4]};
    KX_TRANSACTION db;
    if (!kxvmDbConnect(db, login, isServer ? argv[5] : "")) {
        std::printf("%s\n", db.errorText.c_str());
        return 1;
    }
    bool isSaved = true;
    {
        // The same kind names the driver for Qt and the database for kxvmDbConnect, so it must be
        // a word that both know.
        QSqlDatabase peer = QSqlDatabase::addDatabase(QString::fromStdString(login.kind));
        peer.setDatabaseName(QString::fromStdString(login.database));
        peer.setHostName(QString::fromStdString(login.host));
        // Port 0, which atoi also gives for a text that is no number, leaves the driver's own
        // default in place.
        if (login.port) peer.setPort(login.port);
        peer.setUserName(QString::fromStdString(login.user));
        if (isServer) peer.setPassword(argv[5]);
        peer.open();
        const Bench bench{makeParent(), db, peer};
        for (const int rows : Sizes({1, 100, 1000, 10000})) {
            bench.fill(rows);
            double ours = 0;
            isSaved &= bench.saveOurs(rows, ours);
            const double peers = bench.savePeers(rows);
            std::printf("%6d rows %10.2f ms, %5.2f of the peer\n", rows, ours, ours / peers);
        }
        QSqlQuery(peer).exec("DROP TABLE kx_pay");
    }
    // Qt wants no handle to a connection left when it is removed. That is why peer and bench live
    // in the block above.
    QSqlDatabase::removeDatabase(QSqlDatabase::defaultConnection);
    if (!isServer) std::filesystem::remove(file);
    return !isSaved;
}
