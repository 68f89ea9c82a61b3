// Whoever writes lets the program live while the database is at work for him.
#include "database/writing.h"

#include "connection.h"
#include "server.h"

#include <QSqlDriver>

#include <sqlite3.h>

#include <thread>

bool KX_DBWRITER::ask() {
    if (!goOn()) isStopped = true;
    return !isStopped;
}

const char* KX_DBWRITER::whyOver() const {
    return isStopped ? kDbStopped : isEnded ? kDbEnded : nullptr;
}

sqlite3* kxdbEmbeddedDatabase(const KX_DBCONNECTION& connection) {
    return *static_cast<sqlite3* const*>(connection.database.driver()->handle().constData());
}

namespace {

// Other than 0 goes on waiting for a lock that another program holds.
int WhileLocked(void* data, int tries) {
    constexpr std::chrono::milliseconds kBetweenTries{5};
    const KX_DBCONNECTION& connection = *static_cast<KX_DBCONNECTION*>(data);
    KX_DBWRITER& writer = *connection.writer;
    const auto now = std::chrono::steady_clock::now();
    if (!tries) writer.lockedSince = now;
    if (now - writer.lockedSince >= writer.lockTimeout || (connection.isBusy && !writer.ask())) return 0;
    std::this_thread::sleep_for(kBetweenTries);
    return 1;
}

std::chrono::milliseconds LockTimeout(const KX_DBCONNECTION& connection) {
    QSqlQuery query(connection.database);
    const bool isKnown = query.exec(QStringLiteral("PRAGMA busy_timeout")) && query.next();
    return std::chrono::milliseconds(isKnown ? query.value(0).toInt() : 0);
}

}  // namespace

KX_DBWRITING::KX_DBWRITING(KX_TRANSACTION& shared, std::function<bool()> goOn)
    : writer_(std::make_unique<KX_DBWRITER>(std::move(goOn))) {
    transaction.connection = shared.connection;
    KX_DBCONNECTION* const connection = shared.connection.get();
    if (!connection || connection->isAtWork() || connection->writer) return;  // then nothing will be written
    connection->writer = writer_.get();
    if (!connection->embedded()) return;
    writer_->lockTimeout = LockTimeout(*connection);
    kxdbAskWhileWorking(*connection);
    sqlite3_busy_handler(kxdbEmbeddedDatabase(*connection), WhileLocked, connection);
}

KX_DBWRITING::~KX_DBWRITING() {
    const std::shared_ptr<KX_DBCONNECTION> connection = std::move(transaction.connection);
    if (!connection || connection->writer != writer_.get()) return;
    connection->writer = nullptr;
    if (connection->embedded())
        sqlite3_busy_timeout(kxdbEmbeddedDatabase(*connection), int(writer_->lockTimeout.count()));
}

const char* KX_DBWRITING::whyOver() const {
    return writer_->whyOver();
}

std::string kxvmDbAnswering(const KX_TRANSACTION& transaction, const std::string& quotedColumns,
                            bool isNumber) {
    const KX_DBCONNECTION& connection = *transaction.connection;
    const bool isAsked = !connection.isKind("QMYSQL") || (connection.answersInserts && !isNumber);
    return isAsked ? " RETURNING " + quotedColumns : std::string();
}

KX_DBROW kxvmDbInserted(KX_TRANSACTION& transaction) {
    KX_DBROW row;
    if (!transaction.connection) return row;
    KX_DBREAD& read = transaction.connection->read;
    if (read.types().empty()) {
        const QVariant id = read.query().lastInsertId();
        if (id.isValid()) row.emplace_back(std::int64_t(id.toLongLong()));
        return row;
    }
    if (!kxvmDbFetch(transaction, row)) row.clear();
    read.finish();
    return row;
}
