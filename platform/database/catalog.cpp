#include "connection.h"
#include "database/dialect.h"
#include "database/words.h"
#include "quoting.h"
#include "types.h"

#include <QSqlDriver>
#include <QSqlError>
#include <QSqlRecord>

#include <algorithm>
#include <span>

namespace {

std::string QuotedName(const KX_DBCONNECTION& connection, const KX_DBTABLE& table) {
    const std::string owner = table.owner.empty() ? "" : kxdbQuoted(connection, table.owner) + '.';
    return owner + kxdbQuoted(connection, table.name);
}

// The rows of a catalogue query, all columns as text. It leaves the prepared statement alone.
std::vector<std::vector<std::string>> CatalogRows(KX_TRANSACTION& transaction, const char* sql,
                                                  const std::vector<std::string>& values = {}) {
    std::vector<std::vector<std::string>> rows;
    if (!kxdbStartAnew(transaction)) return rows;
    kxdbTalk(transaction, [&](KX_TRANSACTION& own) {
        QSqlQuery query = kxdbNewQuery(*own.connection);
        bool ran = query.prepare(QLatin1String(sql));
        for (const std::string& value : values) query.addBindValue(QString::fromStdString(value));
        ran = ran && query.exec();
        while (ran && query.next()) {
            auto& row = rows.emplace_back();
            for (int i = 0; i < query.record().count(); ++i)
                row.push_back(query.value(i).toString().toStdString());
        }
        return !query.lastError().isValid() || kxdbFail(own, query.lastError());
    });
    return rows;
}

// One question to the catalogues of all databases. Each takes the table in its own way: by its name, by its
// quoted name with the owner, or by name and owner.
struct TableQuestion {
    const char* embedded;  // SQLite
    const char* postgres;
    const char* mySql;  // MariaDB
};

// The drivers themselves take a dot in a name for an owner, and look for tables without one in all of them.
std::vector<std::vector<std::string>> AnswersOf(KX_TRANSACTION& transaction, const TableQuestion& question,
                                                const KX_DBTABLE& table) {
    if (!kxdbStartAnew(transaction)) return {};
    const KX_DBCONNECTION& connection = *transaction.connection;
    if (connection.embedded()) return CatalogRows(transaction, question.embedded, {table.name});
    if (connection.isKind("QPSQL"))
        return CatalogRows(transaction, question.postgres, {QuotedName(connection, table)});
    if (connection.isKind("QMYSQL"))
        return CatalogRows(transaction, question.mySql,
                           {table.name, table.owner.empty() ? connection.defaultOwner : table.owner});
    return {};
}

constexpr TableQuestion kArePrimaryKeys{
    .embedded = "SELECT name FROM pragma_table_info(?) WHERE pk > 0 ORDER BY pk",
    .postgres =
        "SELECT attname FROM pg_index JOIN pg_attribute ON attrelid = indrelid"
        " AND attnum = ANY (indkey) WHERE indisprimary AND indrelid = to_regclass(CAST(? AS text))"
        " ORDER BY array_position(CAST(indkey AS int2[]), attnum)",
    .mySql =
        "SELECT column_name FROM information_schema.statistics"
        " WHERE index_name = 'PRIMARY' AND table_name = ? AND table_schema = ?"
        " ORDER BY seq_in_index"};
constexpr TableQuestion kAreComputed{
    .embedded = "SELECT name FROM pragma_table_xinfo(?) WHERE hidden > 1",
    .postgres =
        "SELECT attname FROM pg_attribute WHERE attrelid = to_regclass(CAST(? AS text))"
        " AND (attgenerated <> '' OR attidentity = 'a')",
    .mySql =
        "SELECT column_name FROM information_schema.columns WHERE table_name = ?"
        " AND table_schema = ? AND generation_expression <> ''"};

std::vector<std::string> ColumnsThat(KX_TRANSACTION& transaction, const TableQuestion& question,
                                     const KX_DBTABLE& table) {
    std::vector<std::string> names;
    for (const auto& row : AnswersOf(transaction, question, table)) names.push_back(row[0]);
    return names;
}

bool IsSystemOwner(const KX_DBCONNECTION& connection, const std::string& owner) {
    if (connection.isKind("QPSQL")) return owner == "information_schema" || owner == "pg_catalog";
    return kxdbIsOneOf(owner, {"information_schema", "mysql", "performance_schema", "sys"});
}

}  // namespace

namespace {

struct DeclaredType {
    std::string_view name;
    bool hasLength = false;
    bool hasDecimals = false;
};
constexpr DeclaredType kStandardTypes[] = {
    {"varchar", true}, {"char", true},       {"integer"}, {"smallint"}, {"decimal", true, true},
    {"bigint"},        {"double precision"}, {"real"},    {"date"},     {"time"},
    {"timestamp"},     {"boolean"},          {"clob"},    {"blob"},
};
constexpr DeclaredType kPostgresTypes[] = {
    {"varchar", true}, {"char", true}, {"text"},
    {"integer"},       {"smallint"},   {"numeric", true, true},
    {"bigint"},        {"money"},      {"double precision"},
    {"real"},          {"boolean"},    {"date"},
    {"time"},          {"timestamp"},  {"timestamp with time zone"},
    {"interval"},      {"bytea"},      {"uuid"},
    {"json"},          {"jsonb"},      {"xml"},
};
constexpr DeclaredType kMySqlTypes[] = {
    {"varchar", true},
    {"char", true},
    {"text"},
    {"tinytext"},
    {"mediumtext"},
    {"longtext"},
    {"int"},
    {"smallint"},
    {"tinyint"},
    {"mediumint"},
    {"decimal", true, true},
    {"bigint"},
    {"double"},
    {"float"},
    {"date"},
    {"time"},
    {"datetime"},
    {"timestamp"},
    {"year"},
    {"blob"},
    {"tinyblob"},
    {"mediumblob"},
    {"longblob"},
    {"binary", true},
    {"varbinary", true},
    {"bit", true},
    {"json"},
};

std::span<const DeclaredType> TypesOf(KX_DBDIALECT::Kind database) {
    switch (database) {
        case KX_DBDIALECT::POSTGRES:
            return kPostgresTypes;
        case KX_DBDIALECT::MYSQL:
            return kMySqlTypes;
        default:
            return kStandardTypes;
    }
}

KX_DBTYPENAME NamedType(const DeclaredType& declared) {
    KX_DBCOLUMN column;
    kxdbApplyDeclaredType(declared.name, column);
    return {std::string(declared.name), column.type, declared.hasLength, declared.hasDecimals};
}

}  // namespace

std::vector<KX_DBTYPENAME> kxvmDbTypeList(KX_TRANSACTION& transaction) {
    const KX_DBDIALECT::Kind database = kxvmDbDialect(transaction).kind;
    std::vector<KX_DBTYPENAME> types;
    std::ranges::transform(TypesOf(database), std::back_inserter(types), NamedType);
    if (database != KX_DBDIALECT::POSTGRES) return types;
    // Only here people make types of their own.
    for (const auto& row : CatalogRows(transaction,
                                       "SELECT format_type(t.oid, NULL) FROM pg_type t JOIN pg_namespace n"
                                       " ON n.oid = typnamespace WHERE typtype IN ('d', 'e')"
                                       " AND nspname NOT IN ('pg_catalog', 'information_schema') ORDER BY 1"))
        types.push_back({.name = row[0]});
    return types;
}

std::vector<KX_DBTABLE> kxvmDbTableList(KX_TRANSACTION& transaction) {
    std::vector<KX_DBTABLE> tables;
    if (!kxdbStartAnew(transaction)) return tables;
    const QSqlDatabase& database = transaction.connection->database;
    const bool owners = !transaction.connection->embedded();
    kxdbWork(*transaction.connection, [&] {
        for (const QSql::TableType type : {QSql::Tables, QSql::Views})
            for (const QString& name : database.tables(type))
                tables.push_back(owners ? kxvmDbTableIn(name.toStdString())
                                        : KX_DBTABLE{name.toStdString(), {}});
        return true;
    });
    // The driver doesn't tell that it got no answer.
    if (transaction.connection->isStopped) kxdbFail(transaction, kDbStopped);
    std::erase_if(tables, [](const KX_DBTABLE& table) { return table.name.starts_with(kDbOwnTables); });
    std::sort(tables.begin(), tables.end(), [](const KX_DBTABLE& a, const KX_DBTABLE& b) {
        return std::tie(a.owner, a.name) < std::tie(b.owner, b.name);
    });
    return tables;
}

std::vector<KX_DBCOLUMN> kxvmDbColumnList(KX_TRANSACTION& transaction, const KX_DBTABLE& table) {
    std::vector<KX_DBCOLUMN> columns;
    if (!kxdbStartAnew(transaction)) return columns;
    const KX_DBCONNECTION& connection = *transaction.connection;
    const std::string sql = "SELECT * FROM " + QuotedName(connection, table) + " WHERE 1 = 0";
    kxdbTalk(transaction, [&](KX_TRANSACTION& own) {
        KX_DBREAD read(connection);
        KX_DBERROR error;
        return read.prepare(sql, error) ? kxdbDescribe(own, read, sql, columns)
                                        : kxdbFail(own, std::move(error));
    });
    return columns;
}

std::vector<std::string> kxvmDbPrimaryKeys(KX_TRANSACTION& transaction, const KX_DBTABLE& table) {
    return ColumnsThat(transaction, kArePrimaryKeys, table);
}

std::vector<std::string> kxvmDbComputedColumns(KX_TRANSACTION& transaction, const KX_DBTABLE& table) {
    return ColumnsThat(transaction, kAreComputed, table);
}

bool kxvmDbTakesBack(KX_TRANSACTION& transaction, const KX_DBTABLE& table) {
    constexpr TableQuestion kKind{
        .embedded = nullptr,
        .postgres = nullptr,
        .mySql =
            "SELECT engine FROM information_schema.tables JOIN information_schema.engines USING (engine)"
            " WHERE table_name = ? AND table_schema = ? AND transactions <> 'YES'"};
    return kxvmDbDialect(transaction).kind != KX_DBDIALECT::MYSQL ||
           AnswersOf(transaction, kKind, table).empty();
}

std::vector<KX_DBFOREIGNKEY> kxvmDbForeignKeys(KX_TRANSACTION& transaction, const KX_DBTABLE& table) {
    // Rows of: the key's name, the other table's owner and name, the column here, the one there.
    constexpr TableQuestion kForeign{
        .embedded =
            "SELECT id, '', \"table\", \"from\", \"to\" FROM pragma_foreign_key_list(?) ORDER BY id, seq",
        .postgres =
            "SELECT k.oid, n.nspname, t.relname, here.attname, there.attname FROM pg_constraint k"
            " JOIN pg_class t ON t.oid = k.confrelid JOIN pg_namespace n ON n.oid = t.relnamespace"
            " CROSS JOIN LATERAL unnest(k.conkey, k.confkey) WITH ORDINALITY AS pair (here, there, place)"
            " JOIN pg_attribute here ON here.attrelid = k.conrelid AND here.attnum = pair.here"
            " JOIN pg_attribute there ON there.attrelid = k.confrelid AND there.attnum = pair.there"
            " WHERE k.contype = 'f' AND k.conrelid = to_regclass(CAST(? AS text)) ORDER BY k.oid, pair.place",
        .mySql =
            "SELECT constraint_name, referenced_table_schema, referenced_table_name, column_name,"
            " referenced_column_name FROM information_schema.key_column_usage"
            " WHERE table_name = ? AND table_schema = ?"
            " AND referenced_table_name IS NOT NULL ORDER BY constraint_name, ordinal_position"};
    const std::vector<std::vector<std::string>> rows = AnswersOf(transaction, kForeign, table);
    std::vector<KX_DBFOREIGNKEY> keys;
    const std::string* last = nullptr;
    for (const auto& row : rows) {
        if (!last || *last != row[0]) keys.push_back({{row[2], row[1]}, {}});
        last = &row[0];
        keys.back().columns.emplace_back(row[3], row[4]);
    }
    // Without columns of its own it means the other table's primary key.
    for (KX_DBFOREIGNKEY& key : keys)
        if (key.columns[0].second.empty()) {
            const std::vector<std::string> primary = kxvmDbPrimaryKeys(transaction, key.table);
            for (std::size_t i = 0; i < std::min(primary.size(), key.columns.size()); ++i)
                key.columns[i].second = primary[i];
        }
    return keys;
}

// Databases with procedures list them in the standard's catalogue.
bool kxvmDbHasProcedures(KX_TRANSACTION& transaction) {
    if (!kxdbStart(transaction)) return false;
    CatalogRows(transaction, "SELECT routine_name FROM information_schema.routines WHERE 1 = 0");
    const bool has = transaction.errorCode == 0;
    kxdbClearError(transaction);
    return has;
}

KX_DBROUTINE kxdbRoutineOf(KX_TRANSACTION& transaction, const KX_DBTABLE& name) {
    const KX_DBCONNECTION& connection = *transaction.connection;
    const std::string& owner = name.owner.empty() ? connection.defaultOwner : name.owner;
    if (!connection.isKind("QPSQL")) return {name, false, IsSystemOwner(connection, owner)};
    // Without an owner PostgreSQL looks among its own first.
    const auto found = CatalogRows(transaction,
                                   "SELECT routine_schema, routine_type FROM information_schema.routines"
                                   " WHERE routine_name = ? AND CASE CAST(? AS text) WHEN '' THEN"
                                   " CAST(routine_schema AS name) = ANY (current_schemas(true))"
                                   " ELSE routine_schema = ? END ORDER BY routine_schema = 'pg_catalog',"
                                   " array_position(current_schemas(true), CAST(routine_schema AS name)),"
                                   " routine_type DESC NULLS LAST",
                                   {name.name, name.owner, name.owner});
    if (found.empty()) return {name, true, IsSystemOwner(connection, name.owner)};
    const std::string& first = found.front()[0];
    const bool isHidden = first != found.back()[0] && found.back()[0] == "pg_catalog";
    return {isHidden ? KX_DBTABLE{name.name, first} : name, found.front()[1] != "PROCEDURE",
            IsSystemOwner(connection, first)};
}

// Where only procedures can be called, functions give no rows.
std::vector<KX_DBPROCEDURE> kxvmDbProcedureList(KX_TRANSACTION& transaction) {
    std::vector<KX_DBPROCEDURE> procedures;
    if (!kxvmDbHasProcedures(transaction)) return procedures;
    const auto rows = CatalogRows(transaction,
                                  "SELECT routine_name, routine_schema, specific_name, routine_type"
                                  " FROM information_schema.routines"
                                  " ORDER BY routine_schema, routine_name");
    const bool hasFunctions = !transaction.connection->isKind("QMYSQL");
    for (const auto& row : rows)
        if (hasFunctions || row[3] == "PROCEDURE")
            procedures.push_back({row[0], row[1], 1, IsSystemOwner(*transaction.connection, row[1]), row[2]});
    return procedures;
}

std::vector<KX_DBPROCEDUREARG> kxvmDbProcedureArgs(KX_TRANSACTION& transaction,
                                                   const KX_DBPROCEDURE& procedure) {
    std::vector<KX_DBPROCEDUREARG> args;
    const auto rows = CatalogRows(transaction,
                                  "SELECT p.parameter_name, p.data_type, p.parameter_mode"
                                  " FROM information_schema.parameters p"
                                  " JOIN information_schema.routines r"
                                  " ON p.specific_schema = r.routine_schema"
                                  " AND p.specific_name = r.specific_name"
                                  " WHERE r.routine_schema = ? AND r.specific_name = ?"
                                  " AND p.ordinal_position > 0"
                                  " AND (p.parameter_mode <> 'OUT' OR r.routine_type = 'PROCEDURE')"
                                  " ORDER BY p.ordinal_position",
                                  {procedure.owner, procedure.specificName});
    for (const auto& row : rows) {
        KX_DBCOLUMN column;
        kxdbApplyDeclaredType(row[1], column);
        args.push_back({row[0], column.type, row[2] != "OUT", row[2] != "IN"});
    }
    return args;
}

std::vector<KX_DBPROCEDUREARG> kxdbArgumentsOf(
    KX_TRANSACTION& transaction, const KX_DBTABLE& name,
    const std::function<bool(const std::vector<KX_DBPROCEDUREARG>&)>& fits) {
    const auto rows = CatalogRows(transaction,
                                  "SELECT routine_schema, specific_name FROM information_schema.routines"
                                  " WHERE routine_name = ? AND routine_schema LIKE ?",
                                  {name.name, name.owner.empty() ? "%" : name.owner});
    std::vector<KX_DBPROCEDUREARG> found;
    for (const auto& row : rows) {
        const bool isOwn = row[0] == transaction.defaultOwner;
        const std::vector<KX_DBPROCEDUREARG> arguments =
            kxvmDbProcedureArgs(transaction, {.name = name.name, .owner = row[0], .specificName = row[1]});
        if (fits(arguments) && (found.empty() || isOwn)) found = arguments;
    }
    return found;
}

std::string kxvmDbProcedureSource(KX_TRANSACTION& transaction, const KX_DBPROCEDURE& procedure) {
    const auto rows = CatalogRows(transaction,
                                  "SELECT routine_definition FROM information_schema.routines"
                                  " WHERE routine_schema = ? AND specific_name = ?",
                                  {procedure.owner, procedure.specificName});
    return rows.empty() ? std::string() : rows[0][0];
}
