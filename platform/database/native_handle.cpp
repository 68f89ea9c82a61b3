#include "database/native_handle.h"

#include "connection.h"

#include <QSqlDriver>
#include <QVariant>

#include <algorithm>

void* kxvmDbNativeHandle(KX_TRANSACTION& transaction) {
    if (!kxdbStartAnew(transaction)) return nullptr;
    // The last one is ODBC's.
    constexpr std::string_view kPointers[] = {"sqlite3*", "pg_conn*", "st_mysql*", "void*"};
    const QVariant handle = transaction.connection->database.driver()->handle();
    const bool isPointer = handle.isValid() && std::ranges::count(kPointers, handle.typeName());
    return isPointer ? *static_cast<void* const*>(handle.constData()) : nullptr;
}

void kxvmDbWhenClosing(KX_TRANSACTION& transaction, std::function<void()> closing) {
    if (transaction.connection) transaction.connection->whenClosing.push_back(std::move(closing));
}

void kxdbTellClosing(KX_DBCONNECTION& connection) {
    for (const auto& tell : std::exchange(connection.whenClosing, {})) tell();
}
