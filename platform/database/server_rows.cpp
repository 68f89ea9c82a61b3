#include "server_rows.h"

#include <QLibrary>
#include <QSqlDriver>
#include <QSqlResult>

namespace {

// The libraries are there when their drivers are: nothing else needs them.
template <class Function>
Function* find(const char* library, int version, const char* name) {
    return reinterpret_cast<Function*>(QLibrary::resolve(QLatin1String(library), version, name));
}

struct Postgres {
    int (*count)(const void*) = find<int(const void*)>("pq", 5, "PQntuples");
    int (*isNull)(const void*, int, int) = find<int(const void*, int, int)>("pq", 5, "PQgetisnull");
    int (*length)(const void*, int, int) = find<int(const void*, int, int)>("pq", 5, "PQgetlength");
    char* (*value)(const void*, int, int) = find<char*(const void*, int, int)>("pq", 5, "PQgetvalue");
    int (*socket)(const void*) = find<int(const void*)>("pq", 5, "PQsocket");
};
const Postgres& postgres() {
    static const Postgres functions;
    return functions;
}

struct MySql {
    char** (*next)(void*) = find<char**(void*)>("mariadb", 3, "mysql_fetch_row");
    unsigned long* (*lengths)(void*) = find<unsigned long*(void*)>("mariadb", 3, "mysql_fetch_lengths");
    int (*socket)(const void*) = find<int(const void*)>("mariadb", 3, "mysql_get_socket");
};
const MySql& mySql() {
    static const MySql functions;
    return functions;
}

void* pointerIn(const QVariant& handle) {
    return *static_cast<void* const*>(handle.constData());
}

bool isOf(const QVariant& handle, const char* type) {
    return handle.isValid() && handle.typeName() == std::string_view(type);
}

}  // namespace

KX_DBSERVERROWS::KX_DBSERVERROWS(const QSqlQuery& query) {
    const QVariant handle = query.result()->handle();
    isPostgres_ = isOf(handle, "pg_result*") && postgres().value;
    if (isPostgres_ || (isOf(handle, "st_mysql_res*") && mySql().next)) rows_ = pointerIn(handle);
}

bool KX_DBSERVERROWS::next() {
    if (isPostgres_) return ++row_ < postgres().count(rows_);
    cells_ = mySql().next(rows_);
    lengths_ = cells_ ? mySql().lengths(rows_) : nullptr;
    return cells_ != nullptr;
}

std::optional<std::string_view> KX_DBSERVERROWS::cell(int column) const {
    if (isPostgres_) {
        if (postgres().isNull(rows_, row_, column)) return std::nullopt;
        return std::string_view(postgres().value(rows_, row_, column),
                                std::size_t(postgres().length(rows_, row_, column)));
    }
    if (!cells_[column]) return std::nullopt;
    return std::string_view(cells_[column], lengths_[column]);
}

int kxdbSocketOf(const QSqlDriver& driver) {
    const QVariant handle = driver.handle();
    if (isOf(handle, "pg_conn*") && postgres().socket) return postgres().socket(pointerIn(handle));
    if (isOf(handle, "st_mysql*") && mySql().socket) return mySql().socket(pointerIn(handle));
    return -1;
}
