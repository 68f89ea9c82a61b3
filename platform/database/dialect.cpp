#include "database/dialect.h"

#include "connection.h"

KX_DBDIALECT kxdbDialectOf(const KX_DBCONNECTION& connection, const QString& mode) {
    if (connection.isKind("QPSQL")) return {KX_DBDIALECT::POSTGRES, mode == "off"};
    return {KX_DBDIALECT::MYSQL, !mode.contains("NO_BACKSLASH_ESCAPES"), !mode.contains("ANSI_QUOTES")};
}

KX_DBDIALECT kxvmDbDialect(const KX_TRANSACTION& transaction) {
    return transaction.connection ? transaction.connection->dialect : KX_DBDIALECT{};
}
