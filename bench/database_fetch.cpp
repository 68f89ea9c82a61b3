// Reads growing tables row by row and through a cursor. The peer gets the same values by the embedded
// database's own calls, in the same way: as rows of values, or cell by cell.
#include "database/cursor.h"

#include <sqlite3.h>
#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <functional>

#include "timing.h"

namespace {

// Reads the same query in four ways: ReadRows and ReadCells use the kxvm calls, PeerRows and
// PeerCells step through it with SQLite on a second handle to the same file. Each reader adds what
// it finds to a Sum, by which Compare checks that both sides saw the same cells while it times
// them. main fills the table anew for each size and then compares rows with rows and cells with
// cells. The exit code is 1 as soon as one comparison has failed.
constexpr const char* kQuery = "SELECT id, name, amount, due, rate, note FROM pay";
constexpr int kAmountColumn = 2;  // decimals are given as texts, which the peer's database makes itself

void Fill(KX_TRANSACTION& db, int rows) {
    for (const char* sql : {"DROP TABLE IF EXISTS pay",
                            "CREATE TABLE pay (id INTEGER PRIMARY KEY, name VARCHAR(30),"
                            " amount DECIMAL(10,2), due DATE, rate DOUBLE, note TEXT)"})
        kxvmDbPrepare(db, sql) && kxvmDbExecute(db);
    // One statement makes all rows: n counts from 1 up to the parameter. Row 4 gets 'Name of 4',
    // 4.25 and 4 / 7.0, and note is NULL in each row, so that nulls are read too.
    kxvmDbPrepare(db,
                  "WITH RECURSIVE n (i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < ?)"
                  " INSERT INTO pay SELECT i, 'Name of ' || i, i + 0.25, '2024-05-31', i / 7.0, NULL FROM n");
    kxvmDbExecute(db, {std::int64_t{rows}});
}

// What a reader gets out of the cells, so that both sides have to look at each.
struct Sum {
    // Counted apart, since a null would otherwise leave no trace in the sums, just like a 0 or an
    // empty text.
    std::size_t nulls = 0;
    std::size_t bytes = 0;
    std::int64_t whole = 0;
    double real = 0;
    // The doubles are compared exactly, which works as long as both sides add the same values in
    // the same order.
    bool operator==(const Sum&) const = default;

    // These overloads serve std::visit in add and are also called directly by the readers of
    // cells. A std::string in a value ends up at the one for string_view.
    void operator()(std::monostate) { ++nulls; }
    void operator()(std::int64_t number) { whole += number; }
    void operator()(double number) { real += number; }
    void operator()(std::string_view text) { bytes += text.size(); }
    void operator()(const KX_DBBYTES& data) { bytes += data.data.size(); }
    void add(const KX_DBROW& row) {
        for (const KX_DBVALUE& value : row) std::visit(*this, value);
    }
};

// One row object serves for the whole loop, so its storage can be used again from row to row.
Sum ReadRows(KX_TRANSACTION& db) {
    Sum sum;
    kxvmDbPrepare(db, kQuery) && kxvmDbExecute(db);
    for (KX_DBROW row; kxvmDbFetch(db, row);) sum.add(row);
    kxvmDbRollback(db);
    return sum;
}

// Builds no row of values: the sink gets a call for each cell by its type and adds it to the sum
// at once.
Sum ReadCells(KX_TRANSACTION& db) {
    struct Sink final : IKX_DBSINK {
        Sum sum;
        void addNull() override { sum(std::monostate()); }
        void addInteger(std::int64_t number) override { sum(number); }
        void addReal(double number) override { sum(number); }
        void addText(std::string_view text) override { sum(text); }
        bool endRow() override { return true; }
    } sink;
    const auto cursor = kxvmDbOpen(db, kQuery);
    kxvmDbFetchRows(*cursor, sink);
    return sink.sum;
}

std::string_view TextOf(sqlite3_stmt* statement, int column) {
    // The text has to be asked for before its length, because this call may convert the value, and
    // the length is then that of the converted text. The view holds only until the next step or
    // conversion, and a null must be sorted out before.
    const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement, column));
    return {text, std::size_t(sqlite3_column_bytes(statement, column))};
}

template <typename Take>
void EachPeerRow(sqlite3* handle, Take take) {
    sqlite3_stmt* statement = nullptr;
    sqlite3_prepare_v2(handle, kQuery, -1, &statement, nullptr);
    while (sqlite3_step(statement) == SQLITE_ROW) take(statement);
    sqlite3_finalize(statement);
}

Sum PeerRows(sqlite3* handle) {
    Sum sum;
    // Lives outside the lambda, so that a string from the row before can be overwritten in place
    // instead of being made anew.
    KX_DBROW row;
    EachPeerRow(handle, [&](sqlite3_stmt* statement) {
        row.resize(sqlite3_column_count(statement));
        for (int i = 0; i < int(row.size()); ++i) {
            const int type = sqlite3_column_type(statement, i);
            // amount is stored as a real but leaves this chain as text, like the decimals on the
            // other side: 4.25 adds 4 to bytes and nothing to real.
            if (type == SQLITE_NULL)
                row[i] = {};
            else if (type == SQLITE_INTEGER)
                row[i] = std::int64_t(sqlite3_column_int64(statement, i));
            else if (type == SQLITE_FLOAT && i != kAmountColumn)
                row[i] = sqlite3_column_double(statement, i);
            else if (auto* text = std::get_if<std::string>(&row[i]))
                text->assign(TextOf(statement, i));
            else
                row[i] = std::string(TextOf(statement, i));
        }
        sum.add(row);
    });
    return sum;
}

// Unlike PeerRows it takes amount as a double, so 4.25 goes to real here. The sink in ReadCells
// has to be given it as a real too, or the sums differ.
Sum PeerCells(sqlite3* handle) {
    Sum sum;
    EachPeerRow(handle, [&](sqlite3_stmt* statement) {
        for (int i = 0; i < sqlite3_column_count(statement); ++i) {
            const int type = sqlite3_column_type(statement, i);
            if (type == SQLITE_NULL)
                sum(std::monostate());
            else if (type == SQLITE_INTEGER)
                sum(std::int64_t(sqlite3_column_int64(statement, i)));
            else if (type == SQLITE_FLOAT)
                sum(sqlite3_column_double(statement, i));
            else
                sum(TextOf(statement, i));
        }
    });
    return sum;
}

// Both sides in turn, so that they find the same caches and the same load; the first round only warms them.
bool Compare(const char* name, const std::function<Sum()>& ours, const std::function<Sum()>& peer) {
    constexpr int kRounds = 7;
    double best = 1e9;
    double bestPeer = 1e9;
    // Runs eight times, of which seven count. The sums are compared in the first round too, and
    // outside the measured time.
    for (int round = 0; round <= kRounds; ++round) {
        Sum sum;
        Sum peerSum;
        const double time = Milliseconds([&] { sum = ours(); });
        const double peerTime = Milliseconds([&] { peerSum = peer(); });
        if (sum != peerSum) return false;
        if (round == 0) continue;
        best = std::min(best, time);
        bestPeer = std::min(bestPeer, peerTime);
    }
    std::printf("  %s %8.2f ms, %5.2f of the peer", name, best, best / bestPeer);
    return true;
}

}  // namespace

int main() {
    const auto file = (std::filesystem::temp_directory_path() / "kx_bench_fetch.db").string();
    // A file left by a run that broke off would otherwise be opened again.
    std::filesystem::remove(file);
    KX_TRANSACTION db;
    if (!kxvmDbConnect(db, {.database = file, .create = true})) return 1;
    sqlite3* handle = nullptr;
    sqlite3_open(file.c_str(), &handle);
    bool same = true;
    for (int rows : Sizes({1000, 10000, 100000, 400000})) {
        Fill(db, rows);
        std::printf("%7d rows", rows);
        // Compare stands on the right of &=, so it still runs after an earlier difference and all
        // sizes are printed.
        same &= Compare(
            "rows", [&] { return ReadRows(db); }, [&] { return PeerRows(handle); });
        same &= Compare(
            "cells", [&] { return ReadCells(db); }, [&] { return PeerCells(handle); });
        std::printf("\n");
    }
    // Closes the second handle before its file is removed.
    sqlite3_close(handle);
    std::filesystem::remove(file);
    return same ? 0 : 1;
}
