#include "cursor.h"

#include "connection.h"
#include "only_reads.h"
#include "reads.h"
#include "rows_aside.h"
#include "server.h"
#include "sql_text.h"
#include "typed_values.h"

#include <QSqlDriver>
#include <QSqlError>

#include <sqlite3.h>

struct KX_DBCURSOR : std::enable_shared_from_this<KX_DBCURSOR> {
    KX_DBCURSOR(std::shared_ptr<KX_DBCONNECTION> shared) : connection(std::move(shared)), read(*connection) {
        connection->cursors.push_back(this);
    }
    ~KX_DBCURSOR() {
        std::erase(connection->cursors, this);
        if (!connection->embedded())
            kxdbDrop(*connection, std::move(read));
        else if (connection->isAtWork())
            connection->dropped.push_back(std::move(read));
    }

    bool isOver() const { return ended && aside.isEmpty(); }

    std::shared_ptr<KX_DBCONNECTION> connection;
    KX_DBREAD read;
    KX_DBASIDE aside;  // the next rows, before those that the database still has
    KX_DBMAY may = KX_DBMAY::READ;
    bool begun = false;    // the statement runs
    bool ended = false;    // the database has no more
    bool isAhead = false;  // on a row that nobody has taken yet
    KX_DBERROR error;
    KX_DBERROR whyEnded;  // by others; empty: whoever reads wanted it
    std::function<bool()> goOn;
    int mostSeconds = 0;  // 0: as many as it takes
};

namespace {

// SQLite calls it during its work; other than 0 interrupts that.
int WhileWorking(void* data) {
    const KX_DBCONNECTION& connection = *static_cast<KX_DBCONNECTION*>(data);
    KX_DBCURSOR* const cursor = connection.working;
    if (!cursor) return connection.writer && connection.isBusy && !connection.writer->ask();
    if (cursor->goOn && !cursor->goOn()) cursor->ended = true;
    return cursor->ended;
}

bool Begin(KX_DBCURSOR& cursor) {
    if (cursor.may == KX_DBMAY::CHANGE) return cursor.read.run(cursor.error);
    const KX_DBREADONLY guard(*cursor.connection, cursor.read.text());  // servers give all rows at once
    cursor.error = guard.error();
    // For as long as the guard lives.
    if (cursor.mostSeconds)
        QSqlQuery(cursor.connection->database)
            .exec(QString("SET LOCAL statement_timeout = '%1s'").arg(cursor.mostSeconds));
    return !cursor.error.code && cursor.read.run(cursor.error);
}

// True on a row; otherwise the read is over.
bool Advance(KX_DBCURSOR& cursor) {
    KX_DBCONNECTION& connection = *cursor.connection;
    connection.working = &cursor;
    std::function<bool()> goOn;
    if (cursor.goOn) goOn = [&] { return !WhileWorking(&connection); };
    const bool running =
        std::exchange(cursor.begun, true) || kxdbWorkUnsettled(
                                                 connection, [&] { return Begin(cursor); }, goOn);
    const bool row = running && cursor.read.next(cursor.error);
    connection.working = nullptr;
    if (cursor.error.code && kxdbIsLoss(connection, cursor.error)) {
        connection.isLost = true;
        cursor.error.text = kDbLost;
    }
    if (cursor.error.code && connection.isStopped) cursor.error.text = kDbStopped;
    if (cursor.error.code == SQLITE_NOMEM && connection.embedded()) cursor.error.text = kDbNoMemory;
    if (cursor.ended) cursor.error = cursor.whyEnded;
    if (!row || cursor.ended) {
        cursor.ended = true;
        cursor.read.finish();
    }
    kxdbSettle(connection);
    return !cursor.ended;
}

struct GiveCell {
    IKX_DBSINK& sink;
    void operator()(std::monostate) const { sink.addNull(); }
    void operator()(std::int64_t number) const { sink.addInteger(number); }
    void operator()(double number) const { sink.addReal(number); }
    void operator()(std::string_view text) const { sink.addText(text); }
    void operator()(KX_DBBLOB blob) const { sink.addText(blob.bytes); }
};

bool Fail(KX_DBCURSOR& cursor, const char* why) {
    cursor.error = {-1, why};
    cursor.ended = true;
    cursor.aside = {};
    cursor.read.finish();
    return false;
}

// On a row that the database gives.
bool HasRow(KX_DBCURSOR& cursor) {
    return !cursor.ended && (std::exchange(cursor.isAhead, false) || Advance(cursor));
}

// What was taken of the row stays with the sink.
bool Give(KX_DBCURSOR& cursor, IKX_DBSINK& sink, bool isAside) {
    try {
        if (!isAside)
            cursor.read.eachCell(GiveCell{sink});
        else if (!cursor.aside.give(sink))
            return Fail(cursor, "The temporary file with the rest of the rows can't be read.");
        sink.finishRow();
        return true;
    } catch (const std::bad_alloc&) {
        return Fail(cursor, kDbNoMemory);
    }
}

}  // namespace

void kxdbAskWhileWorking(KX_DBCONNECTION& connection) {
    constexpr int kInstructions = 20000;  // of SQLite's own machine, about a millisecond
    sqlite3_progress_handler(kxdbEmbeddedDatabase(connection), kInstructions, WhileWorking, &connection);
}

KX_DBREAD kxdbReleaseRead(KX_DBCURSOR& cursor) {
    return std::exchange(cursor.read, {});
}

// Whoever wants further rows has to hear that there were some.
void kxdbEndCursors(KX_DBCONNECTION& connection) {
    for (KX_DBCURSOR* cursor : connection.cursors) {
        if (cursor->begun && !cursor->ended)
            cursor->error = cursor->whyEnded = {
                -1, "The transaction ended before all rows had come. Retrieve them again."};
        cursor->ended = true;
        if (!connection.isAtWork()) cursor->read.finish();  // and with it its hold on the tables
    }
}

bool kxvmDbHasReads(const KX_TRANSACTION& transaction) {
    return transaction.connection &&
           std::ranges::any_of(transaction.connection->cursors,
                               [](const KX_DBCURSOR* cursor) { return cursor->begun && !cursor->isOver(); });
}

KX_DBCURSOROWNER kxvmDbOpen(KX_TRANSACTION& transaction, const std::string& sql, const KX_DBROW& values,
                            KX_DBMAY may, int result) {
    if (!kxdbStartAnew(transaction)) return nullptr;
    const auto cursor = std::make_shared<KX_DBCURSOR>(transaction.connection);
    const bool needsTypes = cursor->connection->isKind("QPSQL");
    cursor->may = may;
    cursor->read.choose(result);
    cursor->read.tellExactly();
    const KX_DBDIALECT dialect = cursor->connection->dialect;
    const auto prepare = [&](KX_TRANSACTION& own) {
        const auto kept = kxdbKeepOpenTransaction(*cursor->connection);
        return kxdbPrepareOnly(own, cursor->read, needsTypes ? kxdbWithTypes(sql, dialect, values) : sql,
                               may);
    };
    if (!kxdbTalk(transaction, prepare)) return nullptr;
    return kxdbBind(transaction, cursor->read, kxdbPlaceholderCount(sql, dialect), values) ? cursor : nullptr;
}

void kxvmDbWhileWaiting(KX_DBCURSOR& cursor, std::function<bool()> goOn) {
    cursor.goOn = std::move(goOn);
    if (cursor.connection->embedded()) kxdbAskWhileWorking(*cursor.connection);
}

void kxvmDbLimitSeconds(KX_DBCURSOR& cursor, int most) {
    cursor.mostSeconds = most;
}

KX_DBFETCHED kxvmDbFetchRows(KX_DBCURSOR& cursor, IKX_DBSINK& sink) {
    const KX_DBCURSOROWNER kept = cursor.shared_from_this();  // whoever owns it may drop it meanwhile
    KX_DBCONNECTION& connection = *cursor.connection;
    if (connection.isAtWork()) {
        cursor.error = {-1, kDbAtWork};
        return KXDB_FAILED;
    }
    if (!cursor.ended) cursor.error = {};
    while ((!cursor.aside.isEmpty() || HasRow(cursor)) && kept.use_count() > 1) {
        const bool isAside = !cursor.aside.isEmpty();
        if (!Give(cursor, sink, isAside)) break;
        if (!sink.endRow() && (isAside || !cursor.ended)) return KXDB_MORE;
        if (kept.use_count() == 1) break;
    }
    return cursor.error.code ? KXDB_FAILED : KXDB_END;
}

bool kxvmDbHasMore(KX_DBCURSOR& cursor) {
    const KX_DBCURSOROWNER kept = cursor.shared_from_this();
    if (cursor.connection->isAtWork()) return !cursor.isOver();
    if (!cursor.aside.isEmpty()) return true;
    if (!cursor.ended && !cursor.isAhead) cursor.isAhead = Advance(cursor);
    return cursor.isAhead;
}

bool kxvmDbTakeAside(KX_DBCURSOR& cursor, const std::function<bool()>& goesOn) {
    const KX_DBCURSOROWNER kept = cursor.shared_from_this();
    if (!cursor.connection->embedded()) return true;  // servers have given all rows
    if (cursor.connection->isAtWork()) return cursor.ended;
    while (HasRow(cursor)) {
        if (!Give(cursor, cursor.aside, false) || !cursor.aside.endRow()) break;  // the others stay there
        if (!goesOn()) return cursor.ended;
    }
    return true;
}

const KX_DBERROR& kxvmDbCursorError(const KX_DBCURSOR& cursor) {
    return cursor.error;
}
