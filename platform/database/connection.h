// The Qt side of a transaction.
#pragma once

#include "database/database.h"

#include <QSqlDatabase>
#include <QSqlQuery>

struct KX_DBCONNECTION {
    QSqlDatabase database;
    QSqlQuery query;
    std::size_t placeholders = 0;
    std::vector<bool> decimals;  // for each column of the running read: does it hold decimals?
    bool inTransaction = false;

    bool embedded() const { return database.driverName() == QLatin1String("QSQLITE"); }
};

void kxdbClearError(KX_TRANSACTION& transaction);
bool kxdbFail(KX_TRANSACTION& transaction, const QSqlError& error);  // always false
bool kxdbFail(KX_TRANSACTION& transaction, const char* text);        // always false

// Clears the last error; false, with an error, when there is no connection.
bool kxdbStart(KX_TRANSACTION& transaction);

std::size_t kxdbPlaceholderCount(const std::string& sql);
QSqlQuery kxdbNewQuery(const QSqlDatabase& database);
bool kxdbDescribeQuery(KX_DBCONNECTION& connection, QSqlQuery& query, std::size_t placeholders,
                       std::vector<KX_DBCOLUMN>& columns);
