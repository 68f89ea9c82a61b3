// Reads growing tables through a transaction, and by the embedded database's own calls as the peer.
#include "database/database.h"

#include <sqlite3.h>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <functional>

namespace {

constexpr const char* query = "SELECT id, name, amount, due, rate, note FROM pay";

double seconds(const std::function<void()>& work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

void fill(KX_TRANSACTION& db, int rows) {
    for (const char* sql : {"DROP TABLE IF EXISTS pay",
                            "CREATE TABLE pay (id INTEGER PRIMARY KEY, name VARCHAR(30),"
                            " amount DECIMAL(10,2), due DATE, rate DOUBLE, note TEXT)"})
        kxvmDbPrepare(db, sql) && kxvmDbExecute(db);
    kxvmDbPrepare(db,
                  "WITH RECURSIVE n (i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < ?)"
                  " INSERT INTO pay SELECT i, 'Name of ' || i, i * 0.25, '2024-05-31', i / 7.0, NULL FROM n");
    kxvmDbExecute(db, {std::int64_t{rows}});
}

std::size_t readTransaction(KX_TRANSACTION& db) {
    std::size_t bytes = 0;
    kxvmDbPrepare(db, query) && kxvmDbExecute(db);
    for (KX_DBROW row; kxvmDbFetch(db, row);) bytes += std::get<std::string>(row[1]).size();
    kxvmDbRollback(db);
    return bytes;
}

// The peer makes the same texts and numbers, straight from the statement.
std::size_t readPeer(sqlite3* handle) {
    std::size_t bytes = 0;
    sqlite3_stmt* statement = nullptr;
    sqlite3_prepare_v2(handle, query, -1, &statement, nullptr);
    const auto text = [&](int column) {
        const auto* data = reinterpret_cast<const char*>(sqlite3_column_text(statement, column));
        return data ? std::string(data) : std::string();
    };
    while (sqlite3_step(statement) == SQLITE_ROW) {
        const std::string values[] = {text(1), text(2), text(3), text(5)};
        bytes += values[0].size() + (sqlite3_column_int64(statement, 0) < 0) +
                 (sqlite3_column_double(statement, 4) < 0);
    }
    sqlite3_finalize(statement);
    return bytes;
}

}  // namespace

int main() {
    const auto file = (std::filesystem::temp_directory_path() / "kx_bench_fetch.db").string();
    std::filesystem::remove(file);
    KX_TRANSACTION db;
    if (!kxvmDbConnect(db, {.database = file, .create = true})) return 1;
    sqlite3* handle = nullptr;
    sqlite3_open(file.c_str(), &handle);
    for (int rows : {1000, 10000, 100000, 400000}) {
        fill(db, rows);
        std::size_t ours = 0;
        std::size_t theirs = 0;
        const double peer = seconds([&] { theirs = readPeer(handle); });
        const double time = seconds([&] { ours = readTransaction(db); });
        if (ours != theirs) return 1;
        std::printf("%7d rows  %8.2f ms  %5.2f of the peer\n", rows, time * 1e3, time / peer);
    }
    sqlite3_close(handle);
    std::filesystem::remove(file);
}
