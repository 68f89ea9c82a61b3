#include "server_rows.h"

#include <QLibrary>
#include "connection.h"

#include <QSqlDriver>
#include <QSqlError>
#include <QSqlResult>

namespace {

// The libraries are there when their drivers are: nothing else needs them.
template <class Function>
Function* Find(const char* library, int version, const char* name) {
    return reinterpret_cast<Function*>(QLibrary::resolve(QLatin1String(library), version, name));
}

struct Postgres {
    int (*count)(const void*) = Find<int(const void*)>("pq", 5, "PQntuples");
    int (*isNull)(const void*, int, int) = Find<int(const void*, int, int)>("pq", 5, "PQgetisnull");
    int (*length)(const void*, int, int) = Find<int(const void*, int, int)>("pq", 5, "PQgetlength");
    char* (*value)(const void*, int, int) = Find<char*(const void*, int, int)>("pq", 5, "PQgetvalue");
    unsigned (*table)(const void*, int) = Find<unsigned(const void*, int)>("pq", 5, "PQftable");
    int (*column)(const void*, int) = Find<int(const void*, int)>("pq", 5, "PQftablecol");
    int (*socket)(const void*) = Find<int(const void*)>("pq", 5, "PQsocket");
    int (*encrypted)(const void*) = Find<int(const void*)>("pq", 5, "PQsslInUse");
    void* (*prepare)(void*, const char*, const char*, int, const void*) =
        Find<void*(void*, const char*, const char*, int, const void*)>("pq", 5, "PQprepare");
    void* (*describe)(void*, const char*) = Find<void*(void*, const char*)>("pq", 5, "PQdescribePrepared");
    int (*valueCount)(const void*) = Find<int(const void*)>("pq", 5, "PQnparams");
    unsigned (*valueType)(const void*, int) = Find<unsigned(const void*, int)>("pq", 5, "PQparamtype");
    int (*status)(const void*) = Find<int(const void*)>("pq", 5, "PQresultStatus");
    char* (*error)(const void*) = Find<char*(const void*)>("pq", 5, "PQresultErrorMessage");
    char* (*field)(const void*, int) = Find<char*(const void*, int)>("pq", 5, "PQresultErrorField");
    void (*clear)(void*) = Find<void(void*)>("pq", 5, "PQclear");
};
const Postgres& PostgresFunctions() {
    static const Postgres functions;
    return functions;
}

// A column of a result, as far as it is read here.
struct MySqlColumn {
    const char *name, *ownName, *table, *ownTable, *database, *catalogue, *standard;
    unsigned long length, longest;
    unsigned lengths[7], flags, decimals, letters;
    int type;
};
struct MySql {
    char** (*next)(void*) = Find<char**(void*)>("mariadb", 3, "mysql_fetch_row");
    unsigned long* (*lengths)(void*) = Find<unsigned long*(void*)>("mariadb", 3, "mysql_fetch_lengths");
    MySqlColumn* (*column)(void*, unsigned) = Find<MySqlColumn*(void*, unsigned)>("mariadb", 3,
                                                                                  "mysql_fetch_field_direct");
    int (*socket)(const void*) = Find<int(const void*)>("mariadb", 3, "mysql_get_socket");
    int (*setOption)(void*, int) = Find<int(void*, int)>("mariadb", 3, "mysql_set_server_option");
    void* (*newStatement)(void*) = Find<void*(void*)>("mariadb", 3, "mysql_stmt_init");
    int (*prepare)(void*, const char*,
                   unsigned long) = Find<int(void*, const char*, unsigned long)>("mariadb", 3,
                                                                                 "mysql_stmt_prepare");
    void* (*describe)(void*) = Find<void*(void*)>("mariadb", 3, "mysql_stmt_result_metadata");
    unsigned (*columns)(void*) = Find<unsigned(void*)>("mariadb", 3, "mysql_num_fields");
    void (*freeResult)(void*) = Find<void(void*)>("mariadb", 3, "mysql_free_result");
    char (*close)(void*) = Find<char(void*)>("mariadb", 3, "mysql_stmt_close");
    const char* (*cipher)(void*) = Find<const char*(void*)>("mariadb", 3, "mysql_get_ssl_cipher");
};
const MySql& MySqlFunctions() {
    static const MySql functions;
    return functions;
}

void* PointerIn(const QVariant& handle) {
    return *static_cast<void* const*>(handle.constData());
}

bool IsOf(const QVariant& handle, const char* type) {
    return handle.isValid() && handle.typeName() == std::string_view(type);
}

}  // namespace

KX_DBSERVERROWS::KX_DBSERVERROWS(const QSqlQuery& query) {
    const QVariant handle = query.result()->handle();
    isPostgres_ = IsOf(handle, "pg_result*") && PostgresFunctions().value;
    if (isPostgres_ || (IsOf(handle, "st_mysql_res*") && MySqlFunctions().next)) rows_ = PointerIn(handle);
}

bool KX_DBSERVERROWS::next() {
    if (isPostgres_) return ++row_ < PostgresFunctions().count(rows_);
    cells_ = MySqlFunctions().next(rows_);
    lengths_ = cells_ ? MySqlFunctions().lengths(rows_) : nullptr;
    return cells_ != nullptr;
}

std::optional<std::string_view> KX_DBSERVERROWS::cell(int column) const {
    if (isPostgres_) {
        if (PostgresFunctions().isNull(rows_, row_, column)) return std::nullopt;
        return std::string_view(PostgresFunctions().value(rows_, row_, column),
                                std::size_t(PostgresFunctions().length(rows_, row_, column)));
    }
    if (!cells_[column]) return std::nullopt;
    return std::string_view(cells_[column], lengths_[column]);
}

KX_DBORIGIN KX_DBSERVERROWS::origin(int column) const {
    if (isPostgres_)
        return {PostgresFunctions().table(rows_, column), PostgresFunctions().column(rows_, column)};
    const MySqlColumn& found = *MySqlFunctions().column(rows_, static_cast<unsigned>(column));
    return {.table = found.ownTable, .column = found.ownName};
}

KX_DBERROR kxdbPrepareNatively(const QSqlDriver& driver, const std::string& name, const std::string& sql) {
    constexpr int kDone = 1;
    const Postgres& functions = PostgresFunctions();
    const QVariant handle = driver.handle();
    if (!IsOf(handle, "pg_conn*") || !functions.prepare) return {-1, "The database's library is missing."};
    void* const result = functions.prepare(PointerIn(handle), name.c_str(), sql.c_str(), 0, nullptr);
    KX_DBERROR error;
    if (functions.status(result) != kDone)
        error =
            kxdbErrorOf(QSqlError({}, QString::fromUtf8(functions.error(result)), QSqlError::StatementError,
                                  QString::fromLatin1(functions.field(result, 'C'))));
    functions.clear(result);
    return error;
}

std::vector<unsigned> kxdbValueTypes(const QSqlDriver& driver, const std::string& name) {
    const Postgres& functions = PostgresFunctions();
    const QVariant handle = driver.handle();
    if (!IsOf(handle, "pg_conn*") || !functions.describe) return {};
    void* const result = functions.describe(PointerIn(handle), name.c_str());
    std::vector<unsigned> types;
    for (int i = 0; i < functions.valueCount(result); ++i) types.push_back(functions.valueType(result, i));
    functions.clear(result);
    return types;
}

std::vector<KX_DBSINGLE> kxdbSinglesOf(const QSqlDriver& driver, const std::string& sql) {
    constexpr int kFloat = 4;
    constexpr unsigned kAnyDecimals = 31;
    const MySql& functions = MySqlFunctions();
    const QVariant handle = driver.handle();
    if (!IsOf(handle, "st_mysql*") || !functions.describe) return {};
    std::vector<KX_DBSINGLE> singles;
    void* const statement = functions.newStatement(PointerIn(handle));
    const bool isKnown = statement && !functions.prepare(statement, sql.data(), sql.size());
    if (void* const result = isKnown ? functions.describe(statement) : nullptr) {
        const unsigned columns = functions.columns(result);
        for (unsigned i = 0; i < columns; ++i) {
            const MySqlColumn& column = *functions.column(result, i);
            if (column.type == kFloat && column.decimals >= kAnyDecimals)
                singles.push_back({int(i), int(columns), {.table = column.table, .column = column.name}});
        }
        functions.freeResult(result);
    }
    if (statement) functions.close(statement);
    return singles;
}

bool kxdbAllowOneAtATime(const QSqlDriver& driver) {
    constexpr int kOneAtATime = 1;
    const QVariant handle = driver.handle();
    return IsOf(handle, "st_mysql*") && MySqlFunctions().setOption &&
           MySqlFunctions().setOption(PointerIn(handle), kOneAtATime) == 0;
}

bool kxdbIsEncrypted(const QSqlDriver& driver) {
    const QVariant handle = driver.handle();
    if (IsOf(handle, "pg_conn*"))
        return PostgresFunctions().encrypted && PostgresFunctions().encrypted(PointerIn(handle));
    return IsOf(handle, "st_mysql*") && MySqlFunctions().cipher && MySqlFunctions().cipher(PointerIn(handle));
}

int kxdbSocketOf(const QSqlDriver& driver) {
    const QVariant handle = driver.handle();
    if (IsOf(handle, "pg_conn*") && PostgresFunctions().socket)
        return PostgresFunctions().socket(PointerIn(handle));
    if (IsOf(handle, "st_mysql*") && MySqlFunctions().socket)
        return MySqlFunctions().socket(PointerIn(handle));
    return -1;
}
