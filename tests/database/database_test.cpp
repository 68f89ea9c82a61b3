#include "database/database.h"
#include "database/cursor.h"
#include "database/sql_text.h"
#include "database/writing.h"

#include "tests/temporary_folder.h"

#include <gtest/gtest.h>

#include <filesystem>

namespace {

using Rows = std::vector<KX_DBROW>;

class DatabaseTest : public testing::Test {
  protected:
    TemporaryFolder folder;
    KX_DBLOGIN login{.database = (folder / "with space & 100%.db").string(), .create = true};
    KX_TRANSACTION db;

    void SetUp() override {
        ASSERT_TRUE(kxvmDbConnect(db, login)) << db.errorText;
        run("CREATE TABLE pay (id INTEGER PRIMARY KEY, name VARCHAR(30) NOT NULL, amount DECIMAL(10,2),"
            " rate DOUBLE, due DATE, photo BLOB)");
    }

    void run(const std::string& sql, const KX_DBROW& values = {}) {
        ASSERT_TRUE(kxvmDbPrepare(db, sql) && kxvmDbExecute(db, values)) << db.errorText;
    }
    Rows rows(const std::string& sql, const KX_DBROW& values = {}) {
        run(sql, values);
        Rows all;
        for (KX_DBROW row; kxvmDbFetch(db, row);) all.push_back(row);
        EXPECT_EQ(db.errorCode, 0) << db.errorText;
        return all;
    }
};

TEST_F(DatabaseTest, ValuesComeBackAsTheyWereBound) {
    const std::string hostile = "Zoë'); DROP TABLE pay; -- ?";
    const KX_DBROW row{std::int64_t{1} << 40,     hostile,
                       std::string("12345678.9"), 0.1,
                       std::string("2024-02-29"), KX_DBBYTES{std::string("\0\xff\n", 3)}};
    run("INSERT INTO pay VALUES (?, ?, ?, ?, ?, ?)", row);
    EXPECT_EQ(db.rowsAffected, 1);
    EXPECT_EQ(rows("SELECT * FROM pay WHERE name = ? /* ? */", {hostile}), (Rows{row}));

    run("INSERT INTO pay (id, name) VALUES (?, ?)", {std::int64_t{2}, std::string()});
    const KX_DBROW nulls{std::int64_t{2}, std::string(), {}, {}, {}, {}};
    EXPECT_EQ(rows("SELECT * FROM pay WHERE id = 2"), (Rows{nulls}));
}

TEST_F(DatabaseTest, ALoginWithoutAFileMakesNone) {
    KX_TRANSACTION other;
    EXPECT_FALSE(kxvmDbConnect(other, {}));
    EXPECT_EQ(other.errorText, "No database file is named.");
}

TEST_F(DatabaseTest, AMissingValueIsAnErrorAndNotTheOneOfTheRunBefore) {
    run("INSERT INTO pay (id, name) VALUES (?, ?)", {std::int64_t{1}, std::string("a")});
    EXPECT_FALSE(kxvmDbExecute(db, {std::int64_t{2}}));
    EXPECT_NE(db.errorCode, 0);
}

TEST_F(DatabaseTest, DescribeTellsTypesWithoutRunningTheStatement) {
    run("INSERT INTO pay (id, name, amount) VALUES (1, 'a', 2.5)");
    ASSERT_TRUE(kxvmDbPrepare(db,
                              "SELECT name AS who, amount, due, photo, count(*) AS n, 'x?' AS t"
                              " FROM pay WHERE id > ? OR 1 = 1"));
    ASSERT_TRUE(kxvmDbDescribe(db)) << db.errorText;
    const struct {
        const char* name;
        const char* table;
        KX_DBTYPE type;
        unsigned length, decimals;
        bool expression;
    } expected[] = {
        {"who", "pay", KXDB_VARCHAR, 30, 0, false}, {"amount", "pay", KXDB_DECIMAL, 10, 2, false},
        {"due", "pay", KXDB_DATE, 0, 0, false},     {"photo", "pay", KXDB_BLOB, 0, 0, false},
        {"n", "", KXDB_LONG, 0, 0, true},           {"t", "", KXDB_VARCHAR, 0, 0, true},
    };
    ASSERT_EQ(db.columns.size(), std::size(expected));
    for (std::size_t i = 0; i < db.columns.size(); ++i) {
        const KX_DBCOLUMN& column = db.columns[i];
        EXPECT_EQ(column.name, expected[i].name);
        EXPECT_EQ(column.table, expected[i].table) << column.name;
        EXPECT_EQ(column.type, expected[i].type) << column.name;
        EXPECT_EQ(column.length, expected[i].length) << column.name;
        EXPECT_EQ(column.decimals, expected[i].decimals) << column.name;
        EXPECT_EQ(column.expression, expected[i].expression) << column.name;
    }

    ASSERT_TRUE(kxvmDbPrepare(db, "DELETE FROM pay RETURNING id + 1"));
    EXPECT_TRUE(kxvmDbDescribe(db));
    EXPECT_EQ(rows("SELECT id FROM pay").size(), 1u);
}

TEST_F(DatabaseTest, ComputedColumnsHaveTheirTypesWithoutRowsAndArguments) {
    run("CREATE TABLE line (pay_id INT, pieces INT, price NUMBER(10,2), made TIMESTAMP, scan LONGBLOB)");
    run("CREATE VIEW Months AS SELECT max(due) AS m, sum(amount) AS total FROM pay GROUP BY due");
    run("INSERT INTO line (price) VALUES (2.5)");
    run("CREATE TABLE kept AS SELECT price FROM line");
    run("DELETE FROM line");
    run("CREATE TABLE visit (seen, again, weight)");
    run("INSERT INTO visit VALUES ('2024-05-31', '2024-05-31', 2), (NULL, 'soon', 2.5)");
    for (int i = 0; i < 200; ++i) run("INSERT INTO visit VALUES ('2024-06-01', NULL, 3)");
    run("INSERT INTO visit (seen) VALUES ('2024-06-02 13:05:00')");
    const struct {
        const char* sql;
        std::vector<KX_DBTYPE> types;
    } cases[] = {
        {"SELECT sum(amount), sum(amount) * 2, avg(id), count(*) FROM pay WHERE id > ?",
         {KXDB_DECIMAL, KXDB_DECIMAL, KXDB_DOUBLE, KXDB_LONG}},
        {"SELECT p.name || ', ' || l.pieces, l.pieces * l.price AS total, max(l.made)"
         " FROM pay p LEFT JOIN line AS l ON l.pay_id = p.id WHERE p.due = ? GROUP BY p.id, p.name",
         {KXDB_VARCHAR, KXDB_DECIMAL, KXDB_DATETIME}},
        {"SELECT upper(name) AS big, pay.*, amount + ? AS more FROM pay -- from line",
         {KXDB_VARCHAR, KXDB_LONG, KXDB_VARCHAR, KXDB_DECIMAL, KXDB_DOUBLE, KXDB_DATE, KXDB_BLOB,
          KXDB_DOUBLE}},
        {"WITH due AS (SELECT due AS d, pieces AS n FROM pay, line WHERE id = ?)"
         " SELECT DISTINCT coalesce(d, ?), n - 1, (SELECT count(*) FROM line) FROM due UNION SELECT 1, 2, 3",
         {KXDB_DATE, KXDB_LONG, KXDB_LONG}},
        {"SELECT 1.5, 'it''s, from', scan, price FROM line",
         {KXDB_DOUBLE, KXDB_VARCHAR, KXDB_BLOB, KXDB_DECIMAL}},
        {"SELECT * FROM (SELECT sum(amount) + 1 AS s, 2 AS two FROM pay)", {KXDB_DECIMAL, KXDB_LONG}},
        {"SELECT m, total FROM months m, line WHERE total > ?", {KXDB_DATE, KXDB_DECIMAL}},
        {"SELECT max(CASE WHEN name = 'NO3' THEN rate END) / 2, sum(CASE name WHEN 'a' THEN 0 ELSE amount"
         " END), avg(rate) FILTER (WHERE name = 'b'), iif(name = 'c', 1, 0.5), CASE WHEN id > ? THEN due ELSE"
         " '' END FROM pay WHERE due BETWEEN ? AND ? GROUP BY id HAVING count(*) > 1 ORDER BY 2 LIMIT 5",
         {KXDB_DOUBLE, KXDB_DECIMAL, KXDB_DOUBLE, KXDB_DOUBLE, KXDB_DATE}},
        {"WITH a AS (SELECT id, avg(rate) AS r FROM pay WHERE due > ? GROUP BY id), b(n, step) AS"
         " (SELECT id, r - lag(r, 1) OVER (ORDER BY id) FROM a UNION ALL SELECT n + 1, 0 FROM b)"
         " SELECT CAST(step AS REAL), rank() OVER w, (SELECT max(rate) FROM pay WHERE id > b.n) FROM b"
         " LEFT JOIN line ON pay_id = n AND made > ? WINDOW w AS (ORDER BY step)",
         {KXDB_DOUBLE, KXDB_LONG, KXDB_DOUBLE}},
        {"SELECT price / (pieces - pay_id), strftime('%Y', name) + 0 FROM line, pay WHERE due > ?",
         {KXDB_DOUBLE, KXDB_LONG}},
        {"SELECT total FROM pay JOIN (SELECT pay_id AS id, sum(price) AS total FROM line GROUP BY 1) USING "
         "(id)",
         {KXDB_DECIMAL}},
        {"SELECT price, sum(amount), date(due, '+14 days') FROM main.kept, \"main\".pay",
         {KXDB_DOUBLE, KXDB_DECIMAL, KXDB_DATE}},
        {"SELECT * FROM visit", {KXDB_DATETIME, KXDB_VARCHAR, KXDB_DOUBLE}},
        {"SELECT 0 AS debit, id, due FROM pay UNION ALL SELECT amount, rate, made FROM pay, line ORDER BY 1",
         {KXDB_DECIMAL, KXDB_DOUBLE, KXDB_DATETIME}},
        {"SELECT id, due FROM pay EXCEPT SELECT amount, made FROM pay, line", {KXDB_LONG, KXDB_DATE}},
        {"SELECT sum(debit), n FROM (SELECT 0 AS debit FROM pay WHERE id > 1 UNION ALL SELECT amount FROM "
         "pay),"
         " (WITH r(n) AS (SELECT 1 UNION SELECT n + 1 FROM r WHERE n < 9) SELECT n FROM r)",
         {KXDB_DECIMAL, KXDB_LONG}},
        {"SELECT round(rate * id, 2) AS r, sum(round(rate, 3)), round(rate, 2) / 3, round(rate) FROM pay",
         {KXDB_DECIMAL, KXDB_DECIMAL, KXDB_DOUBLE, KXDB_DOUBLE}},
    };
    // A whole first row says nothing about those that follow.
    for (const char* fill : {"DELETE FROM pay", "INSERT INTO pay (id, name, amount) VALUES (1, 'a', 2)"}) {
        run(fill);
        for (const auto& each : cases) {
            ASSERT_TRUE(kxvmDbPrepare(db, each.sql) && kxvmDbDescribe(db)) << each.sql << db.errorText;
            std::vector<KX_DBTYPE> types;
            for (const KX_DBCOLUMN& column : db.columns) types.push_back(column.type);
            EXPECT_EQ(types, each.types) << each.sql;
        }
    }
}

TEST_F(DatabaseTest, ComputedNumbersHaveTheDecimalsThatTheyAreAskedFor) {
    run("CREATE TABLE milk (morning DECIMAL(5,1), dose DECIMAL(7,2), pieces INT, weight DOUBLE, day DATE,"
        " note TEXT)");
    const struct {
        const char* expression;
        KX_DBTYPE type;
        unsigned decimals;
    } cases[] = {
        {"round(avg(morning), 2)", KXDB_DECIMAL, 2},
        {"cast(avg(morning) AS decimal(8, 3))", KXDB_DECIMAL, 3},
        {"max(CAST(dose AS NUMERIC(9,3)))", KXDB_DECIMAL, 3},
        {"round(dose, 3)", KXDB_DECIMAL, 3},
        {"avg(morning)", KXDB_DECIMAL, 5},
        {"coalesce(avg(DISTINCT morning) FILTER (WHERE dose > 1), 0)", KXDB_DECIMAL, 5},
        {"avg(CASE WHEN pieces > 1 THEN dose END) OVER (ORDER BY dose)", KXDB_DECIMAL, 6},
        {"avg(morning) || ' l'", KXDB_VARCHAR, 0},
        {"cast(avg(dose) AS int)", KXDB_LONG, 0},
        {"(SELECT a FROM (SELECT avg(dose) AS a FROM milk))", KXDB_DECIMAL, 6},
        {"avg(pieces)", KXDB_DOUBLE, 0},
        {"avg(dose) || ''", KXDB_VARCHAR, 0},
        {"avg(dose) / 3", KXDB_DOUBLE, 0},
        {"sum(morning)", KXDB_DECIMAL, 1},
        {"cast(dose AS decimal)", KXDB_DECIMAL, 2},
        {"dose FROM milk UNION ALL SELECT avg(dose)", KXDB_DECIMAL, 6},
        {"cast(dose AS decimal(8, 1)) FROM milk UNION SELECT dose", KXDB_DECIMAL, 2},
        {"dose - morning", KXDB_DECIMAL, 2},
        {"-morning - (morning - 3)", KXDB_DECIMAL, 1},
        {"morning - 100.125", KXDB_DECIMAL, 3},
        {"dose - lag(dose) OVER (ORDER BY pieces)", KXDB_DECIMAL, 2},
        {"max(dose) - min(dose)", KXDB_DECIMAL, 2},
        {"max(0, dose - morning)", KXDB_DECIMAL, 2},
        {"min(morning, 10)", KXDB_DECIMAL, 1},
        {"coalesce(sum(dose), 0) - coalesce(sum(morning), 0)", KXDB_DECIMAL, 2},
        {"CASE WHEN pieces > 1 THEN dose - 1 WHEN pieces < 0 THEN 0.5 ELSE -morning END", KXDB_DECIMAL, 2},
        {"(SELECT dose - m FROM (SELECT sum(morning) AS m FROM milk))", KXDB_DECIMAL, 2},
        {"a.dose - b.dose FROM milk a JOIN milk b ON a.pieces = b.pieces + 1 UNION SELECT 0", KXDB_DECIMAL,
         2},
        {"dose * morning", KXDB_DECIMAL, 3},
        {"10 * dose", KXDB_DECIMAL, 2},
        {"pieces * dose * 1.25", KXDB_DECIMAL, 4},
        {"(dose + morning) * 0.5", KXDB_DECIMAL, 3},
        {"sum(dose) / count(*)", KXDB_DOUBLE, 0},
        {"dose * 100 / morning - dose", KXDB_DOUBLE, 0},
        {"dose / 2", KXDB_DOUBLE, 0},
        {"pieces / 2", KXDB_LONG, 0},
        {"dose - weight", KXDB_DOUBLE, 0},
        {"CASE WHEN pieces > 1 THEN dose ELSE weight END", KXDB_DOUBLE, 0},
        {"round(weight, 2) - dose", KXDB_DECIMAL, 2},
        {"dose - ?", KXDB_DOUBLE, 0},
        {"julianday(day) - julianday(day, '-1 day')", KXDB_DOUBLE, 0},
        {"julianday(day)", KXDB_DOUBLE, 0},
        {"pieces * 1.5", KXDB_DOUBLE, 0},
        {"pieces - 1e-5", KXDB_DOUBLE, 0},
        {"dose - morning || ' l'", KXDB_DECIMAL, 2},
        {"(dose - morning) || ' l'", KXDB_VARCHAR, 0},
        {"dose - morning FROM milk UNION ALL SELECT dose / morning", KXDB_DOUBLE, 0},
        {"dose - morning FROM milk UNION ALL SELECT weight", KXDB_DOUBLE, 0},
        {"dose - morning FROM milk UNION ALL SELECT 0.5", KXDB_DECIMAL, 2},
        {"dose - morning FROM milk UNION ALL SELECT 0.125", KXDB_DOUBLE, 0},
        {"d FROM (SELECT dose - morning AS d FROM milk UNION ALL SELECT dose / 3 FROM milk), milk UNION ALL "
         "SELECT 0",
         KXDB_DOUBLE, 0},
        {"note + dose", KXDB_DOUBLE, 0},
        {"pieces / 2 * dose", KXDB_DECIMAL, 2},
        {"(pieces + 7) * dose", KXDB_DECIMAL, 2},
        {"dose * -10", KXDB_DECIMAL, 2},
        {"dose * CASE WHEN pieces > 1 THEN 10 ELSE 1 END", KXDB_DECIMAL, 2},
        {"pieces * dose - 2 / dose / dose", KXDB_DOUBLE, 0},
    };
    for (const auto& [expression, type, decimals] : cases) {
        const std::string sql = std::string("SELECT ") + expression + " AS a FROM milk";
        ASSERT_TRUE(kxvmDbPrepare(db, sql) && kxvmDbDescribe(db)) << sql << db.errorText;
        EXPECT_EQ(db.columns.at(0).type, type) << sql;
        EXPECT_EQ(db.columns.at(0).decimals, decimals) << sql;
    }
}

TEST_F(DatabaseTest, AmountsHaveTheirDecimalsWhateverStandsBesideThem) {
    std::string before;
    for (const char* other :
         {"a VARCHAR(9)", "b DATE", "c TIME", "d BLOB", "e DATETIME", "f DECIMAL(7,3)", "g DOUBLE"}) {
        before += std::string(other) + ", ";
        run("CREATE TABLE line (" + before + "price DECIMAL(9,2), pieces INT)");
        ASSERT_TRUE(kxvmDbPrepare(db, "SELECT price * pieces FROM line") && kxvmDbDescribe(db));
        EXPECT_EQ(db.columns.at(0).decimals, 2u) << before;
        run("DROP TABLE line");
    }
}

TEST_F(DatabaseTest, WhatCouldNotBePreparedIsNeitherDescribedNorRun) {
    ASSERT_TRUE(kxvmDbPrepare(db, "SELECT id FROM pay"));
    EXPECT_FALSE(kxvmDbPrepare(db, "SELECT FROM pay"));
    EXPECT_FALSE(kxvmDbDescribe(db));
    EXPECT_NE(db.errorText, "");
    EXPECT_FALSE(kxvmDbExecute(db));
}

TEST_F(DatabaseTest, AFailedStatementLeavesItsErrorThroughTheRollback) {
    run("INSERT INTO pay (id, name) VALUES (1, 'a')");
    ASSERT_TRUE(kxvmDbBeginTrans(db));
    run("UPDATE pay SET name = 'b'");
    ASSERT_TRUE(kxvmDbPrepare(db, "INSERT INTO pay (id, name) VALUES (1, 'c')"));
    EXPECT_FALSE(kxvmDbExecute(db));
    const std::string error = db.errorText;
    EXPECT_NE(error.find("UNIQUE"), std::string::npos) << error;
    EXPECT_TRUE(kxvmDbRollback(db));
    EXPECT_EQ(db.errorText, error);
    EXPECT_EQ(rows("SELECT name FROM pay"), (Rows{KX_DBROW{std::string("a")}}));
}

TEST_F(DatabaseTest, AFailedCommitUndoesItsWorkAndTheNextTransactionOpens) {
    run("CREATE TABLE line (pay_id INTEGER REFERENCES pay (id) DEFERRABLE INITIALLY DEFERRED)");
    ASSERT_TRUE(kxvmDbBeginTrans(db));
    run("INSERT INTO line VALUES (77)");
    EXPECT_FALSE(kxvmDbCommit(db));
    EXPECT_NE(db.errorCode, 0);
    EXPECT_TRUE(rows("SELECT * FROM line").empty());
    EXPECT_TRUE(kxvmDbBeginTrans(db)) << db.errorText;
    run("INSERT INTO pay (id, name) VALUES (77, 'x')");
    EXPECT_TRUE(kxvmDbCommit(db));
    EXPECT_EQ(rows("SELECT * FROM pay").size(), 1u);
}

TEST_F(DatabaseTest, RollbackEndsAReadSoThatOthersCanWrite) {
    for (int id = 0; id < 3; ++id) run("INSERT INTO pay (id, name) VALUES (?, 'a')", {std::int64_t{id}});
    run("SELECT * FROM pay");
    KX_DBROW row;
    ASSERT_TRUE(kxvmDbFetch(db, row));
    EXPECT_TRUE(kxvmDbRollback(db));
    EXPECT_FALSE(kxvmDbFetch(db, row));

    KX_TRANSACTION other;
    ASSERT_TRUE(kxvmDbConnect(other, login));
    EXPECT_TRUE(kxvmDbPrepare(other, "DELETE FROM pay") && kxvmDbExecute(other)) << other.errorText;
}

TEST_F(DatabaseTest, WhoWritesMeanwhileReadsWhatToDo) {
    KX_TRANSACTION other;
    login.options = "QSQLITE_BUSY_TIMEOUT=1";
    ASSERT_TRUE(kxvmDbConnect(other, login) && kxvmDbBeginTrans(db));
    EXPECT_FALSE(kxvmDbBeginTrans(other));
    EXPECT_EQ(other.errorText, "Somebody else is changing the same data. Try again in a moment.");
}

TEST_F(DatabaseTest, WhoeverHearsOfTheEndMayDisconnect) {
    for (const auto end : {kxvmDbCommit, kxvmDbRollback}) {
        ASSERT_TRUE(kxvmDbConnect(db, login) && kxvmDbBeginTrans(db));
        kxvmDbWhenEnded(db, [this](bool) { kxvmDbDisconnect(db); });
        EXPECT_TRUE(end(db));
    }
}

TEST_F(DatabaseTest, TheCatalogueNamesTablesColumnsAndKeys) {
    run("CREATE TABLE \"odd \"\"name\" (a INT, b CHAR(2), c INT, PRIMARY KEY (a, c))");
    run("CREATE VIEW rich AS SELECT name, amount FROM pay");
    const auto tables = kxvmDbTableList(db);
    ASSERT_EQ(tables.size(), 3u);
    EXPECT_EQ(tables[0].name, "odd \"name");
    EXPECT_EQ(tables[1].name, "pay");
    EXPECT_EQ(tables[2].name, "rich");
    EXPECT_EQ(kxvmDbColumnList(db, tables[0]).at(1).type, KXDB_CHAR);
    EXPECT_EQ(kxvmDbColumnList(db, tables[2]).at(1).type, KXDB_DECIMAL);
    EXPECT_EQ(kxvmDbPrimaryKeys(db, tables[0]), (std::vector<std::string>{"a", "c"}));
    EXPECT_TRUE(kxvmDbPrimaryKeys(db, tables[2]).empty());
    run("CREATE TABLE \"old.pay\" (a INT PRIMARY KEY)");
    EXPECT_EQ(kxvmDbPrimaryKeys(db, {"old.pay", {}}), (std::vector<std::string>{"a"}));
    EXPECT_TRUE(kxvmDbColumnList(db, {"missing", {}}).empty());
    EXPECT_NE(db.errorCode, 0);
}

TEST_F(DatabaseTest, ProceduresComeFromTheStandardCatalogue) {
    EXPECT_FALSE(kxvmDbHasProcedures(db));
    EXPECT_TRUE(kxvmDbProcedureList(db).empty());
    EXPECT_EQ(db.errorCode, 0);

    run("ATTACH DATABASE ':memory:' AS information_schema");
    run("CREATE TABLE information_schema.routines (routine_schema, routine_name, routine_definition,"
        " routine_type, specific_name)");
    run("CREATE TABLE information_schema.parameters (specific_schema, specific_name,"
        " ordinal_position INT, parameter_name, data_type, parameter_mode)");
    run("INSERT INTO information_schema.routines VALUES ('sys', 'stat', NULL, 'FUNCTION', 's1'),"
        " ('dbo', 'byname', 'select 1', 'FUNCTION', 'b1')");
    run("INSERT INTO information_schema.parameters VALUES ('dbo', 'b1', 2, '@since', 'date', 'IN'),"
        " ('dbo', 'b1', 1, '@name', 'character varying', 'IN'), ('dbo', 'b1', 3, 'answer', 'int', 'OUT'),"
        " ('sys', 's1', 1, '@no', 'int', 'IN')");
    const auto procedures = kxvmDbProcedureList(db);
    ASSERT_EQ(procedures.size(), 2u);
    EXPECT_EQ(procedures[0].name, "byname");
    EXPECT_FALSE(procedures[0].system);
    EXPECT_TRUE(procedures[1].system);
    const auto args = kxvmDbProcedureArgs(db, procedures[0]);
    ASSERT_EQ(args.size(), 2u);
    EXPECT_EQ(args[0].name, "@name");
    EXPECT_EQ(args[1].type, KXDB_DATE);
    EXPECT_EQ(kxvmDbProcedureSource(db, procedures[0]), "select 1");
}

TEST_F(DatabaseTest, OnlyAnExistingDatabaseOpensUnlessItMayBeMade) {
    KX_TRANSACTION other;
    const auto missing = folder / "missing.db";
    EXPECT_FALSE(kxvmDbConnect(other, {.database = missing.string()}));
    EXPECT_NE(other.errorCode, 0);
    EXPECT_FALSE(std::filesystem::exists(missing));
    EXPECT_FALSE(kxvmDbPrepare(other, "SELECT 1"));

    EXPECT_FALSE(kxvmDbConnect(other, {.kind = "QNONE"}));
    EXPECT_NE(other.errorText.find("QNONE"), std::string::npos);
}

// Databases are free to forget the order of what others select from.
TEST_F(DatabaseTest, ARestrictedSelectKeepsItsOrder) {
    run("INSERT INTO pay (id, name, amount) VALUES (1, 'd', 5), (2, 'B', 1), (3, 'b', 4), (4, 'a', 4), (5, "
        "'c', 2)");
    constexpr const char* kSelects[] = {
        "SELECT id, name FROM pay ORDER BY name COLLATE NOCASE DESC, pay.amount -- the dearest",
        "SELECT id, pay.name FROM pay WHERE name <> ')' ORDER BY pay.amount DESC, 1",
        "SELECT p.id, -p.amount AS \"amount\" FROM pay p ORDER BY amount, abs(p.id - 4)",
        "SELECT DISTINCT pay.id, upper(name) n FROM pay ORDER BY upper(name), pay.id DESC",
        "SELECT max(id), lower(name) FROM pay GROUP BY lower(name) ORDER BY sum(amount) DESC, 2",
        "SELECT * FROM pay ORDER BY amount DESC, name LIMIT 4",
        "WITH dear AS (SELECT * FROM pay WHERE amount > 1) SELECT id, name FROM dear UNION SELECT 9, 'e' "
        "ORDER BY name",
    };
    for (const std::string select : kSelects) {
        Rows expected = rows(select);
        std::erase_if(expected, [](const KX_DBROW& row) { return std::get<std::int64_t>(row[0]) <= 2; });
        const std::string restricted = kxdbRestrict(select, kxvmDbResultColumns(db, select), "c1 > ?");
        EXPECT_EQ(rows(restricted, {std::int64_t{2}}), expected) << restricted;
        EXPECT_NE(restricted.find("> ? ORDER BY c"), restricted.npos) << restricted;
    }
}

}  // namespace
