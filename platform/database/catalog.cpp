#include "catalog.h"

#include "ascii/ascii.h"
#include "connection.h"
#include "quoting.h"
#include "words.h"
#include "writing.h"

#include <QSqlDriver>
#include <QSqlError>
#include <QSqlRecord>

#include <algorithm>

std::vector<std::vector<std::string>> kxdbCatalogRows(KX_TRANSACTION& transaction, const char* sql,
                                                      const std::vector<std::string>& values) {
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

namespace {

std::string QuotedName(const KX_DBCONNECTION& connection, const KX_DBTABLE& table) {
    const std::string owner = table.owner.empty() ? "" : kxdbQuoted(connection, table.owner) + '.';
    return owner + kxdbQuoted(connection, table.name);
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
    if (connection.embedded()) return kxdbCatalogRows(transaction, question.embedded, {table.name});
    if (connection.isKind("QPSQL"))
        return kxdbCatalogRows(transaction, question.postgres, {QuotedName(connection, table)});
    if (connection.isKind("QMYSQL"))
        return kxdbCatalogRows(transaction, question.mySql,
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

constexpr TableQuestion kAreClosed{
    .embedded = kAreComputed.embedded,
    .postgres =
        "SELECT attname FROM pg_attribute WHERE attrelid = to_regclass(CAST(? AS text)) AND attnum > 0"
        " AND (attgenerated <> '' OR attidentity = 'a' OR NOT has_column_privilege(attrelid, attnum, "
        "'INSERT'))",
    .mySql =
        "SELECT column_name FROM information_schema.columns WHERE table_name = ?"
        " AND table_schema = ? AND (generation_expression <> '' OR privileges NOT LIKE '%insert%')"};

std::vector<std::string> ColumnsThat(KX_TRANSACTION& transaction, const TableQuestion& question,
                                     const KX_DBTABLE& table) {
    std::vector<std::string> names;
    for (const auto& row : AnswersOf(transaction, question, table)) names.push_back(row[0]);
    return names;
}

}  // namespace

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

std::vector<std::string> kxvmDbClosedColumns(KX_TRANSACTION& transaction, const KX_DBTABLE& table) {
    return ColumnsThat(transaction, kAreClosed, table);
}

namespace {

bool HasEmptyText(KX_TRANSACTION& transaction, const KX_DBTABLE& table, const std::string& column) {
    const KX_DBCONNECTION& connection = *transaction.connection;
    const std::string sql = "SELECT 1 FROM " + QuotedName(connection, table) + " WHERE " +
                            kxdbQuoted(connection, column) + " = '' LIMIT 1";
    return !kxdbCatalogRows(transaction, sql.c_str(), {}).empty();
}

// Those that may name a row of another table or none, where no row there has an empty name.
std::vector<std::string> NamesOfOthers(KX_TRANSACTION& transaction, const KX_DBTABLE& table) {
    constexpr TableQuestion kMayBeNull{
        // SQLite would take a row without its key.
        .embedded = "SELECT name FROM pragma_table_info(?) WHERE \"notnull\" = 0 AND pk = 0",
        // Without those of tables that the login can't read: PostgreSQL takes nothing more after a refusal.
        .postgres =
            "SELECT attname FROM pg_attribute JOIN pg_type t ON t.oid = atttypid"
            " WHERE attrelid = to_regclass(CAST(? AS text)) AND attnum > 0 AND NOT attnotnull"
            " AND typcategory = 'S' AND NOT EXISTS (SELECT 1 FROM pg_constraint WHERE conrelid = attrelid"
            " AND contype = 'f' AND attnum = ANY (conkey) AND NOT has_table_privilege(confrelid, 'SELECT'))",
        .mySql =
            "SELECT column_name FROM information_schema.columns WHERE table_name = ? AND table_schema = ?"
            " AND is_nullable = 'YES' AND character_maximum_length IS NOT NULL"};
    std::vector<std::string> names;
    const std::vector<KX_DBFOREIGNKEY> keys = kxvmDbForeignKeys(transaction, table);
    if (keys.empty()) return names;
    const std::vector<std::string> nullable = ColumnsThat(transaction, kMayBeNull, table);
    for (const KX_DBFOREIGNKEY& key : keys) {
        const auto& [here, there] = key.columns[0];
        if (key.columns.size() == 1 && std::ranges::count(nullable, here) &&
            !HasEmptyText(transaction, key.table, there))
            names.push_back(here);
    }
    return names;
}

}  // namespace

std::vector<std::string> kxvmDbNeverEmpty(KX_TRANSACTION& transaction, const KX_DBTABLE& table) {
    constexpr TableQuestion kNeverEmpty{
        .embedded = nullptr,
        .postgres =
            "SELECT attname FROM pg_attribute JOIN pg_type t ON t.oid = atttypid"
            " WHERE attrelid = to_regclass(CAST(? AS text)) AND attnum > 0"
            " AND (typcategory IN ('A', 'B', 'D', 'E', 'I', 'N', 'R', 'T')"
            " OR typname IN ('json', 'jsonb', 'uuid'))"
            " AND NOT EXISTS (SELECT 1 FROM pg_enum WHERE enumtypid = t.oid AND enumlabel = '')",
        .mySql =
            "SELECT column_name FROM information_schema.columns WHERE table_name = ? AND table_schema = ?"
            " AND (data_type IN ('inet4', 'inet6', 'json', 'uuid')"
            " OR (data_type = 'enum' AND column_type NOT REGEXP '[(,]''''[,)]'))"};
    // MariaDB has JSON as texts with a check.
    constexpr TableQuestion kAreChecked{
        .embedded = nullptr,
        .postgres = nullptr,
        .mySql =
            "SELECT column_name FROM information_schema.columns c JOIN information_schema.check_constraints k"
            " ON k.constraint_schema = c.table_schema AND k.table_name = c.table_name"
            " AND k.check_clause = concat('json_valid(`', c.column_name, '`)')"
            " WHERE c.table_name = ? AND c.table_schema = ?"};
    const KX_DBDIALECT dialect = kxvmDbDialect(transaction);
    std::vector<std::string> names = NamesOfOthers(transaction, table);
    if (dialect.kind == KX_DBDIALECT::SQLITE) return names;
    std::ranges::move(ColumnsThat(transaction, kNeverEmpty, table), std::back_inserter(names));
    if (dialect.kind == KX_DBDIALECT::MYSQL)
        std::ranges::move(ColumnsThat(transaction, kAreChecked, table), std::back_inserter(names));
    return names;
}

std::vector<std::string> kxvmDbColumnsOfDays(KX_TRANSACTION& transaction, const KX_DBTABLE& table) {
    constexpr TableQuestion kHaveDays{
        .embedded = nullptr,
        .postgres =
            "SELECT attname FROM pg_attribute JOIN pg_type t ON t.oid = atttypid"
            " WHERE attrelid = to_regclass(CAST(? AS text)) AND attnum > 0 AND typcategory = 'D'",
        .mySql =
            "SELECT column_name FROM information_schema.columns WHERE table_name = ? AND table_schema = ?"
            " AND data_type IN ('date', 'datetime', 'timestamp')"};
    return kxvmDbDialect(transaction).kind == KX_DBDIALECT::SQLITE
               ? std::vector<std::string>()
               : ColumnsThat(transaction, kHaveDays, table);
}

bool kxvmDbRewrites(KX_TRANSACTION& transaction, const KX_DBTABLE& table) {
    constexpr TableQuestion kTriggers{
        .embedded = nullptr,
        .postgres =
            "SELECT 1 FROM pg_trigger WHERE tgrelid = to_regclass(CAST(? AS text)) AND NOT tgisinternal"
            " AND (tgtype & 66) <> 0 AND has_table_privilege(tgrelid, 'SELECT')",  // before, or instead of
        .mySql =
            "SELECT 1 FROM information_schema.triggers WHERE action_timing = 'BEFORE'"
            " AND event_manipulation = 'INSERT' AND event_object_table = ? AND event_object_schema = ?"};
    return kxvmDbDialect(transaction).kind != KX_DBDIALECT::SQLITE &&
           !AnswersOf(transaction, kTriggers, table).empty();
}

std::map<std::string, std::string> kxvmDbStoredTypes(KX_TRANSACTION& transaction, const KX_DBTABLE& table) {
    constexpr TableQuestion kTypes{
        .embedded = nullptr,
        .postgres =
            "SELECT attname, format_type(atttypid, atttypmod) FROM pg_attribute"
            " WHERE attrelid = to_regclass(CAST(? AS text)) AND attnum > 0 AND NOT attisdropped",
        .mySql = nullptr};
    std::map<std::string, std::string> types;
    if (kxvmDbDialect(transaction).kind == KX_DBDIALECT::POSTGRES)
        for (const auto& row : AnswersOf(transaction, kTypes, table)) types.emplace(row[0], row[1]);
    return types;
}

std::map<std::string, std::string> kxvmDbFilledIn(KX_TRANSACTION& transaction, const KX_DBTABLE& table) {
    constexpr TableQuestion kFilledIn{
        .embedded = nullptr,
        .postgres = nullptr,
        .mySql =
            "SELECT column_name, if(character_maximum_length IS NULL, 0, quote(''))"
            " FROM information_schema.columns WHERE table_name = ? AND table_schema = ? AND "
            "@@global.sql_mode NOT LIKE '%STRICT%'"
            " AND is_nullable = 'NO' AND column_default IS NULL AND coalesce(generation_expression, '') = ''"
            " AND extra NOT LIKE '%auto_increment%' AND data_type <> 'enum'"};
    std::map<std::string, std::string> values;
    if (kxvmDbDialect(transaction).kind == KX_DBDIALECT::MYSQL)
        for (const auto& row : AnswersOf(transaction, kFilledIn, table))
            values.emplace(kxvmDbQuoteName(transaction, row[0]), row[1]);
    return values;
}

namespace {

// Nothing for what only the database can work out.
std::optional<std::string> ConstantIn(std::string_view sql, KX_DBDIALECT dialect) {
    const std::vector<std::string_view> words = kxdbWords(sql, dialect);
    const bool isNegative = words.size() == 2 && words[0] == "-";
    if (words.size() != 1 && !isNegative) return std::nullopt;
    const std::string_view word = words.back();
    if (std::ranges::all_of(word, [](char c) { return ascii::isDigit(c) || c == '.'; }))
        return (isNegative ? "-" : "") + std::string(word);
    if (isNegative) return std::nullopt;
    if (kxdbIsSameWord(word, "true")) return "1";
    if (kxdbIsSameWord(word, "false")) return "0";
    return kxdbTextIn(word, dialect);
}

}  // namespace

std::map<std::string, std::string> kxvmDbPlainDefaults(KX_TRANSACTION& transaction, const KX_DBTABLE& table) {
    constexpr TableQuestion kDefaults{
        .embedded = "SELECT name, dflt_value FROM pragma_table_info(?) WHERE dflt_value IS NOT NULL",
        // Behind a text it names the column's type: 'Y'::bpchar, or '{}'::text[].
        .postgres =
            "SELECT attname, regexp_replace(pg_get_expr(adbin, adrelid), '::[][a-zA-Z0-9_. \"()]+$', '')"
            " FROM pg_attribute JOIN pg_attrdef ON adrelid = attrelid AND adnum = attnum"
            " WHERE attrelid = to_regclass(CAST(? AS text)) AND attgenerated = ''"
            " AND has_column_privilege(attrelid, attnum, 'INSERT')",
        .mySql =
            "SELECT column_name, regexp_replace(column_default, '^b''([01])''$', '\\\\1')"
            " FROM information_schema.columns WHERE table_name = ?"
            " AND table_schema = ? AND column_default IS NOT NULL AND privileges LIKE '%insert%'"};
    std::map<std::string, std::string> defaults;
    for (const auto& row : AnswersOf(transaction, kDefaults, table))
        if (std::optional<std::string> constant = ConstantIn(row[1], kxvmDbDialect(transaction)))
            defaults.emplace(row[0], std::move(*constant));
    return defaults;
}

KX_DBDRAWN kxvmDbDrawnColumns(KX_TRANSACTION& transaction, const KX_DBTABLE& table) {
    constexpr TableQuestion kDrawn{
        .embedded =
            "SELECT t.name, t.type = 'INTEGER' COLLATE NOCASE AND m.sql NOT LIKE '%AUTOINCREMENT%'"
            " FROM sqlite_master m JOIN pragma_table_info(m.name) t"
            " WHERE m.name = ? COLLATE NOCASE AND m.type = 'table' AND t.pk = 1"
            " AND (t.dflt_value LIKE '%random%' OR (t.type = 'INTEGER' COLLATE NOCASE"
            " AND m.sql NOT LIKE '%WITHOUT ROWID%'"
            " AND NOT EXISTS (SELECT 1 FROM pragma_table_info(m.name) WHERE pk > 1)))",
        .postgres =
            "SELECT attname, 0 FROM pg_attribute"
            " LEFT JOIN pg_attrdef ON adrelid = attrelid AND adnum = attnum"
            " WHERE attrelid = to_regclass(CAST(? AS text)) AND attnum > 0"
            " AND (attidentity <> '' OR pg_get_expr(adbin, adrelid) ~ '(nextval|uuid[a-z0-9_]*)\\(')",
        .mySql =
            "SELECT column_name, 0 FROM information_schema.columns WHERE table_name = ? AND table_schema = ?"
            " AND (extra LIKE '%auto_increment%' OR column_default REGEXP '(nextval|uuid[a-z0-9_]*)[(]')"};
    KX_DBDRAWN drawn;
    for (const auto& row : AnswersOf(transaction, kDrawn, table)) {
        drawn.columns.push_back(row[0]);
        drawn.mayBeGiven |= row[1] == "1";
    }
    return drawn;
}

std::vector<std::string> kxvmDbMayBeEmpty(KX_TRANSACTION& transaction, const KX_DBTABLE& table) {
    constexpr TableQuestion kMayBeNull{
        .embedded = "SELECT name FROM pragma_table_info(?) WHERE \"notnull\" = 0 AND pk = 0",
        .postgres =
            "SELECT attname FROM pg_attribute JOIN pg_type t ON t.oid = atttypid"
            " WHERE attrelid = to_regclass(CAST(? AS text)) AND attnum > 0 AND NOT attisdropped"
            " AND NOT attnotnull AND NOT typnotnull",
        .mySql =
            "SELECT column_name FROM information_schema.columns WHERE table_name = ? AND table_schema = ?"
            " AND is_nullable = 'YES'"};
    return ColumnsThat(transaction, kMayBeNull, table);
}

std::vector<std::string> kxvmDbFilledUnlessEmptied(KX_TRANSACTION& transaction, const KX_DBTABLE& table) {
    const std::map<std::string, std::string> defaults = kxvmDbPlainDefaults(transaction, table);
    if (defaults.empty()) return {};
    std::vector<std::string> names = kxvmDbMayBeEmpty(transaction, table);
    std::erase_if(names, [&](const std::string& name) { return !defaults.contains(name); });
    return names;
}

KX_DBVALUE kxvmDbDrawnId(KX_TRANSACTION& transaction, const KX_DBTABLE& table, const std::string& column) {
    if (kxvmDbDialect(transaction).kind != KX_DBDIALECT::POSTGRES) return {};
    const auto rows = kxdbCatalogRows(transaction, "SELECT currval(pg_get_serial_sequence(?, ?))",
                                      {QuotedName(*transaction.connection, table), column});
    return rows.empty() || rows[0][0].empty() ? KX_DBVALUE() : KX_DBVALUE(rows[0][0]);
}

bool kxvmDbRollsBack(KX_TRANSACTION& transaction, const KX_DBTABLE& table) {
    constexpr TableQuestion kKind{
        .embedded = nullptr,
        .postgres = nullptr,
        .mySql =
            "SELECT engine FROM information_schema.tables JOIN information_schema.engines USING (engine)"
            " WHERE table_name = ? AND table_schema = ? AND transactions <> 'YES'"};
    return kxvmDbDialect(transaction).kind != KX_DBDIALECT::MYSQL ||
           AnswersOf(transaction, kKind, table).empty();
}

bool kxvmDbComesBackWhole(KX_TRANSACTION& transaction, const KX_DBTABLE& table) {
    constexpr TableQuestion kWhatIsLost{
        .embedded =
            "SELECT 1 FROM (SELECT ? AS name) asked JOIN sqlite_master m"
            " WHERE (m.type = 'view' AND m.name = asked.name COLLATE NOCASE) OR (m.type = 'table'"
            " AND EXISTS (SELECT 1 FROM pragma_foreign_key_list(m.name) k"
            " WHERE k.\"table\" = asked.name COLLATE NOCASE"
            " AND k.on_delete IN ('CASCADE', 'SET NULL', 'SET DEFAULT')))",
        .postgres =
            "SELECT 1 FROM pg_class t WHERE oid = to_regclass(CAST(? AS text)) AND (relkind = 'v'"
            " OR EXISTS (SELECT 1 FROM pg_constraint WHERE confrelid = t.oid AND confdeltype IN ('c', 'n', "
            "'d'))"
            " OR EXISTS (SELECT 1 FROM pg_attribute WHERE attrelid = t.oid AND attidentity = 'a'))",
        .mySql =
            "SELECT 1 FROM (SELECT ? AS name, ? AS owner) asked WHERE EXISTS (SELECT 1"
            " FROM information_schema.views WHERE table_name = name AND table_schema = owner)"
            " OR EXISTS (SELECT 1 FROM information_schema.referential_constraints"
            " WHERE referenced_table_name = name AND unique_constraint_schema = owner"
            " AND delete_rule IN ('CASCADE', 'SET NULL', 'SET DEFAULT'))"
            " OR EXISTS (SELECT 1 FROM information_schema.columns"
            " WHERE table_name = name AND table_schema = owner AND extra LIKE '%INVISIBLE%')"};
    return AnswersOf(transaction, kWhatIsLost, table).empty();
}

bool kxdbIsView(KX_TRANSACTION& transaction, const KX_DBTABLE& table) {
    constexpr TableQuestion kView{
        .embedded = nullptr,
        .postgres = "SELECT 1 FROM pg_class WHERE oid = to_regclass(CAST(? AS text)) AND relkind = 'v'",
        .mySql = nullptr};
    return kxvmDbDialect(transaction).kind == KX_DBDIALECT::POSTGRES &&
           !AnswersOf(transaction, kView, table).empty();
}

std::vector<std::string> kxdbIndirectReads(KX_TRANSACTION& transaction) {
    const auto question = [&] {
        switch (kxvmDbDialect(transaction).kind) {
            case KX_DBDIALECT::POSTGRES:
                return "SELECT relname FROM pg_class JOIN pg_namespace n ON n.oid = relnamespace"
                       " WHERE (relkind IN ('f', 'v') OR relhassubclass)"
                       " AND nspname NOT IN ('pg_catalog', 'information_schema')"
                       " UNION SELECT proname FROM pg_proc JOIN pg_language l ON l.oid = prolang"
                       " JOIN pg_namespace n ON n.oid = pronamespace WHERE lanname NOT IN ('c', 'internal')"
                       " AND nspname NOT IN ('pg_catalog', 'information_schema')";
            case KX_DBDIALECT::MYSQL:
                return "SELECT table_name FROM information_schema.views WHERE table_schema <> 'sys'"
                       " UNION SELECT routine_name FROM information_schema.routines"
                       " WHERE routine_schema <> 'sys'";
            default:
                return "SELECT name FROM sqlite_master WHERE type = 'view'";
        }
    };
    std::vector<std::string> names;
    for (const auto& row : kxdbCatalogRows(transaction, question())) names.push_back(row[0]);
    return names;
}

std::string kxvmDbHolding(KX_TRANSACTION& transaction, const KX_DBTABLE& table) {
    switch (kxvmDbDialect(transaction).kind) {
        case KX_DBDIALECT::POSTGRES:
            // It holds no rows that a view puts together, as with GROUP BY. Others may still refer to them.
            return kxdbIsView(transaction, table) ? "" : " FOR NO KEY UPDATE";
        case KX_DBDIALECT::MYSQL:
            return " FOR UPDATE";
        default:
            return {};  // SQLite lets nobody else write meanwhile
    }
}

std::vector<KX_DBFOREIGNKEY> kxvmDbForeignKeys(KX_TRANSACTION& transaction, const KX_DBTABLE& table) {
    // Rows of: the key's name, the other table's owner and name, the column here, the one there.
    constexpr TableQuestion kForeign{
        .embedded =
            "SELECT id, '', \"table\", \"from\", \"to\" FROM pragma_foreign_key_list(?) ORDER BY id DESC, "
            "seq",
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
