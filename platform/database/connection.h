// The Qt side of a transaction.
#pragma once

#include "database/cursor.h"
#include "database/database.h"
#include "read.h"

#include <QSqlDatabase>
#include <QSqlQuery>

// Shared by the transaction and its cursors; closed by the last of them.
struct KX_DBCONNECTION {
    KX_DBCONNECTION() = default;
    KX_DBCONNECTION(const KX_DBCONNECTION&) = delete;
    ~KX_DBCONNECTION();

    QSqlDatabase database;
    KX_DBREAD read;         // the transaction's own
    bool prepared = false;  // it has a statement
    std::size_t placeholders = 0;
    bool inTransaction = false;
    std::vector<std::function<void(bool committed)>> whenEnded;

    std::vector<KX_DBCURSOR*> cursors;
    KX_DBCURSOR* working = nullptr;  // the one that the database is at work for: nothing else may call it
    bool rollbackWaits = false;      // until that work is done, as do
    std::vector<KX_DBREAD> dropped;  // the reads that were dropped meanwhile

    bool embedded() const { return database.driverName() == QLatin1String("QSQLITE"); }
};

void kxdbClearError(KX_TRANSACTION& transaction);
KX_DBERROR kxdbErrorOf(const QSqlError& error);
bool kxdbFail(KX_TRANSACTION& transaction, KX_DBERROR error);        // always false
bool kxdbFail(KX_TRANSACTION& transaction, const QSqlError& error);  // always false
bool kxdbFail(KX_TRANSACTION& transaction, const char* text);        // always false

inline constexpr const char* kxdbAtWork = "The database is still at work on another read.";

// Clears the last error; false, with an error, when there is no connection that can be used.
bool kxdbStart(KX_TRANSACTION& transaction);
bool kxdbRollBack(KX_DBCONNECTION& connection);
void kxdbTellEnded(KX_DBCONNECTION& connection, bool committed);
void kxdbEndCursors(KX_DBCONNECTION& connection);

QSqlQuery kxdbNewQuery(const KX_DBCONNECTION& connection);

bool kxdbBind(KX_TRANSACTION& transaction, QSqlQuery& query, std::size_t placeholders,
              const KX_DBROW& values);
bool kxdbRunWithNulls(QSqlQuery& query, std::size_t placeholders);
std::vector<KX_DBCOLUMN> kxdbColumnsOf(const QSqlQuery& query, bool embedded);
std::vector<bool> kxdbDecimals(const QSqlQuery& query, bool embedded);
bool kxdbDescribeQuery(KX_DBCONNECTION& connection, QSqlQuery& query, std::size_t placeholders,
                       std::vector<KX_DBCOLUMN>& columns);

// For a prepared read of the embedded database, which knows only the types of a table's own columns.
void kxdbTypeExpressions(const KX_DBCONNECTION& connection, QSqlQuery& query, std::size_t placeholders,
                         std::vector<KX_DBCOLUMN>& columns);
