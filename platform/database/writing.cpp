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

bool KX_DBCONNECTION::isAtWork() const {
    return working || (writer && writer->isAtWork);
}

const char* KX_DBWRITER::whyOver() const {
    return isStopped ? kxdbStopped : isEnded ? kxdbEnded : nullptr;
}

sqlite3* kxdbEmbeddedDatabase(const KX_DBCONNECTION& connection) {
    return *static_cast<sqlite3* const*>(connection.database.driver()->handle().constData());
}

void kxdbSettle(KX_DBCONNECTION& connection) {
    connection.dropped.clear();
    if (!std::exchange(connection.rollbackWaits, false)) return;
    if (connection.writer) connection.writer->isEnded = true;
    kxdbRollBack(connection);
}

bool kxdbWork(KX_DBCONNECTION& connection, const std::function<bool()>& work) {
    const bool done = kxdbWorkUnsettled(connection, work);
    kxdbSettle(connection);
    return done;
}

bool kxdbWorkUnsettled(KX_DBCONNECTION& connection, const std::function<bool()>& work) {
    KX_DBWRITER* const writer = connection.writer;
    if (!writer) return work();
    writer->isAtWork = true;
    const bool done = connection.embedded() ? work()
                                            : kxdbWaitAside(connection, writer->helper.start(work),
                                                            [&] { return !writer->ask(); });
    writer->isAtWork = false;
    return done;
}

bool kxdbFinish(KX_DBCONNECTION& connection, const std::function<bool()>& work) {
    KX_DBWRITER* const writer = connection.writer;
    if (!writer || connection.embedded()) return work();
    writer->isAtWork = true;
    const bool done = kxdbFinishAside(connection, writer->helper.start(work), [&] { writer->ask(); });
    writer->isAtWork = false;
    connection.dropped.clear();
    connection.rollbackWaits = false;  // it was just done
    connection.isLost |= !done;        // who can't go back begins anew
    return done;
}

namespace {

// Other than 0 goes on waiting for a lock that another program holds.
int WhileLocked(void* data, int tries) {
    constexpr std::chrono::milliseconds kBetweenTries{5};
    KX_DBWRITER& writer = *static_cast<KX_DBWRITER*>(data);
    const auto now = std::chrono::steady_clock::now();
    if (!tries) writer.lockedSince = now;
    if (now - writer.lockedSince >= writer.lockTimeout || (writer.isAtWork && !writer.ask())) return 0;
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
    sqlite3_busy_handler(kxdbEmbeddedDatabase(*connection), WhileLocked, writer_.get());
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
