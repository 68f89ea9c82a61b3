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

void kxdbSettle(KX_DBCONNECTION& connection) {
    connection.dropped.clear();
    if (!std::exchange(connection.rollbackWaits, false)) return;
    if (connection.writer) connection.writer->isEnded = true;
    kxdbRollBack(connection);
}

void kxdbDrop(KX_DBCONNECTION& connection, KX_DBREAD read) {
    const auto dropped = std::make_shared<KX_DBREAD>(std::move(read));
    connection.helper.start([dropped] {
        *dropped = {};
        return true;
    });
}

bool kxdbWork(KX_DBCONNECTION& connection, const std::function<bool()>& work) {
    const bool done = kxdbWorkUnsettled(connection, work);
    kxdbSettle(connection);
    return done;
}

bool kxdbWorkUnsettled(KX_DBCONNECTION& connection, const std::function<bool()>& work,
                       std::function<bool()> goOn) {
    if (connection.helper.isItself()) return work();
    KX_DBWRITER* const writer = connection.writer;
    const bool wasBusy = std::exchange(connection.isBusy, true);
    bool done = false;
    if (connection.embedded()) {
        done = work();
    } else {
        if (!goOn) goOn = writer ? [writer] { return writer->ask(); } : kxdbPatience();
        std::future<bool> answer = connection.helper.start(work);
        connection.isStopped = !kxdbWaitAside(connection, answer, goOn);
        done = answer.get();
    }
    connection.isBusy = wasBusy;
    return done;
}

bool kxdbTalk(KX_TRANSACTION& transaction, const std::function<bool(KX_TRANSACTION& own)>& talk) {
    KX_DBCONNECTION& connection = *transaction.connection;
    if (connection.embedded() || connection.helper.isItself()) return talk(transaction);
    KX_TRANSACTION own;
    own.defaultOwner = transaction.defaultOwner;
    own.connection = transaction.connection;
    const bool done = kxdbWork(connection, [&] { return talk(own); });
    own.connection.reset();  // or its end would disconnect
    if (own.errorCode) kxdbFail(transaction, {own.errorCode, own.errorText});
    return done;
}

bool kxdbFinish(KX_DBCONNECTION& connection, const std::function<bool()>& work) {
    if (connection.embedded() || connection.helper.isItself()) return work();
    KX_DBWRITER* const writer = connection.writer;
    const std::function<bool()> goOn = writer ? [writer] { return writer->ask(), true; } : kxdbPatience();
    connection.isBusy = true;
    std::future<bool> answer = connection.helper.start(work);
    kxdbFinishAside(connection, answer, goOn);
    const bool done = answer.get();
    connection.isBusy = false;
    connection.dropped.clear();
    connection.rollbackWaits = false;   // it was just done
    if (!done) kxdbHangUp(connection);  // or its locks would stay until somebody needs the session again
    return done;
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
