#include "cursor.h"

#include "connection.h"
#include "sql_text.h"
#include "types.h"

#include <QSqlDriver>
#include <QSqlError>

#include <sqlite3.h>

struct KX_DBCURSOR : std::enable_shared_from_this<KX_DBCURSOR> {
    KX_DBCURSOR(std::shared_ptr<KX_DBCONNECTION> shared)
        : connection(std::move(shared)), query(kxdbNewQuery(*connection)) {
        connection->cursors.push_back(this);
    }
    ~KX_DBCURSOR() {
        std::erase(connection->cursors, this);
        if (connection->working) connection->dropped.push_back(std::move(query));
    }

    std::shared_ptr<KX_DBCONNECTION> connection;
    QSqlQuery query;
    bool begun = false;
    bool ended = false;
    std::vector<bool> decimals;
    KX_DBERROR error;
    std::function<bool()> goOn;
};

namespace {

sqlite3* embeddedDatabase(const KX_DBCONNECTION& connection) {
    return *static_cast<sqlite3* const*>(connection.database.driver()->handle().constData());
}

// After the first row, which the driver gets, the embedded database is asked itself: that is much faster.
bool stepEmbedded(KX_DBCURSOR& cursor) {
    const int answer = sqlite3_step(kxdbEmbeddedStatement(cursor.query));
    if (answer != SQLITE_ROW && answer != SQLITE_DONE)
        cursor.error = {answer, sqlite3_errmsg(embeddedDatabase(*cursor.connection))};
    return answer == SQLITE_ROW;
}

bool firstRow(KX_DBCURSOR& cursor) {
    cursor.begun = true;
    if (!cursor.query.exec()) {
        cursor.error = kxdbErrorOf(cursor.query.lastError());
        return false;
    }
    if (cursor.connection->embedded()) return sqlite3_data_count(kxdbEmbeddedStatement(cursor.query)) > 0;
    cursor.decimals = kxdbDecimals(*cursor.connection, cursor.query);
    return cursor.query.next();
}

bool nextRow(KX_DBCURSOR& cursor) {
    if (!cursor.begun) return firstRow(cursor);
    if (cursor.connection->embedded()) return stepEmbedded(cursor);
    const bool row = cursor.query.next();
    if (!row && cursor.query.lastError().isValid()) cursor.error = kxdbErrorOf(cursor.query.lastError());
    return row;
}

// What came up during the work could not be done then.
void settle(KX_DBCONNECTION& connection) {
    connection.dropped.clear();
    if (std::exchange(connection.rollbackWaits, false)) kxdbRollBack(connection);
}

// True on a row; otherwise the read is over.
bool advance(KX_DBCURSOR& cursor) {
    KX_DBCONNECTION& connection = *cursor.connection;
    connection.working = &cursor;
    const bool row = nextRow(cursor);
    connection.working = nullptr;
    if (cursor.ended) cursor.error = {};  // the interruption was wanted
    if (!row || cursor.ended) {
        cursor.ended = true;
        cursor.query.finish();
    }
    settle(connection);
    return !cursor.ended;
}

void giveEmbeddedRow(const KX_DBCURSOR& cursor, IKX_DBSINK& sink) {
    sqlite3_stmt* const statement = kxdbEmbeddedStatement(cursor.query);
    const auto text = [&](int column, const void* data) {
        sink.takeText({static_cast<const char*>(data), std::size_t(sqlite3_column_bytes(statement, column))});
    };
    const int columns = sqlite3_data_count(statement);
    for (int i = 0; i < columns; ++i) {
        switch (sqlite3_column_type(statement, i)) {
            case SQLITE_NULL:
                sink.takeNull();
                break;
            case SQLITE_INTEGER:
                sink.takeInteger(sqlite3_column_int64(statement, i));
                break;
            case SQLITE_FLOAT:
                sink.takeReal(sqlite3_column_double(statement, i));
                break;
            case SQLITE_BLOB:
                text(i, sqlite3_column_blob(statement, i));
                break;
            default:
                text(i, sqlite3_column_text(statement, i));
        }
    }
}

void giveDriverRow(const KX_DBCURSOR& cursor, IKX_DBSINK& sink) {
    struct {
        IKX_DBSINK& sink;
        void operator()(std::monostate) const { sink.takeNull(); }
        void operator()(std::int64_t number) const { sink.takeInteger(number); }
        void operator()(double number) const { sink.takeReal(number); }
        void operator()(const std::string& text) const { sink.takeText(text); }
        void operator()(const KX_DBBYTES& bytes) const { sink.takeText(bytes.data); }
    } give{sink};
    for (std::size_t i = 0; i < cursor.decimals.size(); ++i)
        std::visit(give, kxdbFromVariant(cursor.query.value(int(i)), cursor.decimals[i]));
}

// The embedded database calls it during its work; other than 0 interrupts that.
int whileWorking(void* data) {
    KX_DBCURSOR* const cursor = static_cast<KX_DBCONNECTION*>(data)->working;
    if (!cursor) return 0;
    if (cursor->goOn && !cursor->goOn()) cursor->ended = true;
    return cursor->ended;
}

}  // namespace

void kxdbEndCursors(KX_DBCONNECTION& connection) {
    for (KX_DBCURSOR* cursor : connection.cursors) {
        cursor->ended = true;
        if (!connection.working) cursor->query.finish();  // and with it its hold on the tables
    }
}

KX_DBCURSOROWNER kxvmDbOpen(KX_TRANSACTION& transaction, const std::string& sql, const KX_DBROW& values) {
    if (!kxdbStart(transaction)) return nullptr;
    const auto cursor = std::make_shared<KX_DBCURSOR>(transaction.connection);
    if (!cursor->query.prepare(QString::fromStdString(sql))) {
        kxdbFail(transaction, cursor->query.lastError());
        return nullptr;
    }
    return kxdbBind(transaction, cursor->query, kxdbPlaceholderCount(sql), values) ? cursor : nullptr;
}

void kxvmDbWhileWaiting(KX_DBCURSOR& cursor, std::function<bool()> goOn) {
    constexpr int kInstructions = 20000;  // of the database's own machine, about a millisecond
    cursor.goOn = std::move(goOn);
    if (cursor.connection->embedded())
        sqlite3_progress_handler(embeddedDatabase(*cursor.connection), kInstructions, whileWorking,
                                 cursor.connection.get());
}

KX_DBFETCHED kxvmDbFetchRows(KX_DBCURSOR& cursor, IKX_DBSINK& sink) {
    const KX_DBCURSOROWNER kept = cursor.shared_from_this();  // whoever owns it may drop it meanwhile
    KX_DBCONNECTION& connection = *cursor.connection;
    if (connection.working) {
        cursor.error = {-1, kxdbAtWork};
        return KXDB_FAILED;
    }
    if (!cursor.ended) cursor.error = {};
    const auto giveRow = connection.embedded() ? giveEmbeddedRow : giveDriverRow;
    while (!cursor.ended && advance(cursor) && kept.use_count() > 1) {
        giveRow(cursor, sink);
        if (!sink.endRow()) return cursor.ended ? KXDB_END : KXDB_MORE;
        if (kept.use_count() == 1) break;
    }
    return cursor.error.code ? KXDB_FAILED : KXDB_END;
}

const KX_DBERROR& kxvmDbCursorError(const KX_DBCURSOR& cursor) {
    return cursor.error;
}
