#include "connection.h"
#include "database/writing.h"

#include <QSqlError>

KX_TRANSACTION::KX_TRANSACTION() = default;
KX_TRANSACTION::KX_TRANSACTION(KX_TRANSACTION&&) noexcept = default;

KX_TRANSACTION& KX_TRANSACTION::operator=(KX_TRANSACTION&& other) noexcept {
    if (this != &other) {
        kxvmDbDisconnect(*this);
        errorCode = other.errorCode;
        errorText = std::move(other.errorText);
        login = std::move(other.login);
        defaultOwner = std::move(other.defaultOwner);
        columns = std::move(other.columns);
        rowsAffected = other.rowsAffected;
        catalogues = std::move(other.catalogues);
        connection = std::move(other.connection);
    }
    return *this;
}

KX_TRANSACTION::~KX_TRANSACTION() {
    kxvmDbDisconnect(*this);
}

bool kxdbRollBack(KX_DBCONNECTION& connection) {
    connection.rollbackWaits = false;
    connection.read.finish();
    kxdbEndCursors(connection);
    if (!std::exchange(connection.inTransaction, false)) return true;
    const bool rolledBack = kxdbFinish(connection, [&] { return connection.database.rollback(); });
    kxdbTellEnded(connection, false);
    return rolledBack;
}

void kxdbTellEnded(KX_DBCONNECTION& connection, bool committed) {
    for (const auto& tell : std::exchange(connection.whenEnded, {})) tell(committed);
}

bool kxvmDbBeginTrans(KX_TRANSACTION& transaction) {
    if (!kxdbStartAnew(transaction)) return false;
    KX_DBCONNECTION& connection = *transaction.connection;
    if (connection.inTransaction) return kxdbFail(transaction, "A transaction is already open.");
    if (!connection.isKind("QPSQL")) {
        // SQLite takes the write lock now, while waiting for another program is still possible. What the
        // driver of MariaDB says begins a block of statements in one of its modes.
        QSqlQuery begin(connection.database);
        const QLatin1String sql(connection.embedded() ? "BEGIN IMMEDIATE" : "START TRANSACTION");
        if (!kxdbWork(connection, [&] { return begin.exec(sql); }))
            return kxdbFail(transaction, begin.lastError());
    } else if (!kxdbWork(connection, [&] { return connection.database.transaction(); })) {
        return kxdbFail(transaction, connection.database.lastError());
    }
    connection.inTransaction = true;
    connection.routines.clear();
    connection.arguments.clear();
    return true;
}

bool kxvmDbCommit(KX_TRANSACTION& transaction) {
    if (!kxdbStart(transaction)) {
        if (transaction.connection && transaction.connection->isLost) kxvmDbRollback(transaction);
        return false;
    }
    KX_DBCONNECTION& connection = *transaction.connection;
    connection.read.finish();
    if (!connection.inTransaction) return true;
    if (kxdbWorkUnsettled(connection, [&] { return connection.database.commit(); })) {
        connection.inTransaction = false;
        const auto kept = transaction.connection;  // whoever is told may disconnect
        kxdbTellEnded(*kept, true);
        kxdbSettle(*kept);  // a rollback that was asked for meanwhile comes too late
        return true;
    }
    kxdbFail(transaction, connection.database.lastError());
    if (connection.isLost) {
        transaction.errorCode = KXDB_UNSURE;
        transaction.errorText =
            "The connection was lost while the database was saving. Nobody knows whether it has saved: "
            "look at the rows in the database before you save them again.";
        kxvmDbRollback(transaction);
        return false;
    }
    // PostgreSQL only undoes it when a statement had failed before, and gives no reason but its brackets.
    constexpr qsizetype kBrackets = 2;
    if (connection.database.lastError().databaseText().size() <= kBrackets)
        transaction.errorText =
            "The database has undone the transaction, because a statement in it had failed.";
    kxvmDbRollback(transaction);
    return false;
}

bool kxvmDbRollback(KX_TRANSACTION& transaction) {
    if (!transaction.connection) return kxdbStart(transaction);
    const auto kept = transaction.connection;  // whoever is told of the end may disconnect
    KX_DBCONNECTION& connection = *kept;
    if (connection.isAtWork()) {
        kxdbEndCursors(connection);
        return connection.rollbackWaits = true;
    }
    if (kxdbRollBack(connection)) return true;
    // After some errors, a full disk for one, SQLite has already rolled back by itself.
    return transaction.errorCode != 0 || kxdbFail(transaction, connection.database.lastError());
}

bool kxvmDbIsAtWork(const KX_TRANSACTION& transaction) {
    return transaction.connection && transaction.connection->isAtWork();
}

bool kxvmDbInTransaction(const KX_TRANSACTION& transaction) {
    return transaction.connection && transaction.connection->inTransaction;
}

bool kxvmDbIsLost(const KX_TRANSACTION& transaction) {
    return transaction.connection && transaction.connection->isLost;
}

bool kxvmDbGaveNoAnswer(const KX_TRANSACTION& transaction) {
    return transaction.errorCode &&
           (!transaction.connection || transaction.connection->isLost || transaction.connection->isStopped);
}

void kxvmDbWhenEnded(KX_TRANSACTION& transaction, std::function<void(bool committed)> ended) {
    if (kxvmDbInTransaction(transaction))
        transaction.connection->whenEnded.push_back(std::move(ended));
    else
        ended(true);
}
