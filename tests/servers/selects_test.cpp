// SELECTs that people write into new objects, and what these then show, on each database.
#include "control/criteria/criteria.h"
#include "control/data/arrivals.h"
#include "database/quoting.h"
#include "dialogs/datasource/quick_select.h"
#include "dialogs/datasource/select_editing.h"
#include "dialogs/datasource/value_in_sql.h"
#include "newobject/newobject.h"
#include "tests/control/running.h"
#include "tests/servers/servers.h"
#include "tests/temporary_folder.h"

namespace {

std::vector<Server> databases() {
    static const TemporaryFolder folder;
    std::vector<Server> all = servers();
    all.push_back({{.kind = "QSQLITE", .database = folder / "selects.db", .create = true}, {}});
    return all;
}

struct Select {
    const char* on;  // the databases: PostgreSQL, MariaDB, SQLite
    const char* sql;
    const char* shown;  // its cells
    zve::Value argument{};
};
const Select kSelects[] = {
    {"S", "SELECT coalesce(sold, 'open') AS a FROM kx_sale ORDER BY id", "2024-05-31|open"},
    {"S", "SELECT ifnull(price, 'n/a') AS a FROM kx_sale ORDER BY id", "2.5|n/a"},
    {"S", "SELECT CASE WHEN qty > 3 THEN qty ELSE 'sold out' END AS a FROM kx_sale ORDER BY id",
     "5|sold out"},
    {"S", "SELECT sold, qty FROM kx_sale WHERE id = 1 UNION ALL SELECT 'Total', sum(qty) FROM kx_sale",
     "2024-05-31|5|Total|8"},
    {"S", "SELECT seen FROM kx_sale ORDER BY id", "2024-05-31 10:00:00|2024-05-31 08:00:00.500000"},
    {"PMS", "SELECT qty * :factor AS a FROM kx_sale ORDER BY id", "7.5|4.5", 1.5},
    {"PMS", "SELECT :factor + qty AS a FROM kx_sale ORDER BY id", "7|5", std::int64_t{2}},
    {"P", "SELECT sold + :days AS a FROM kx_sale WHERE id = 1", "2024-06-02", std::int64_t{2}},
    {"M", "SELECT sec_to_time(sum(109800)) AS a, sec_to_time(-61) AS b FROM kx_sale WHERE id = 1",
     "30:30:00|-00:01:01"},
    {"P", "SELECT max(12345678901234567891) + 1 AS a, avg(qty) AS b FROM kx_sale", "12345678901234567892|4"},
    {"PMS", "SELECT qty FROM kx_sale WHERE (:v IS NULL OR dept = :v) ORDER BY id", "3", std::string("b")},
    {"PMS", "SELECT qty FROM kx_sale WHERE (:v IS NULL OR dept = :v) ORDER BY id", "5|3"},
    {"P", "SELECT qty FROM kx_sale WHERE sold > :v - interval '7 days'", "5", zve::Date{2024, 6, 5}},
    {"P", "SELECT qty FROM kx_sale WHERE sold::timestamp >= :v AND sold::timestamp < :v + 1", "5",
     zve::Date{2024, 5, 31}},
    {"P", "SELECT qty FROM kx_sale WHERE sold < :v + 1 AND dept <> :v", "5", zve::Date{2024, 5, 31}},
    {"P", "SELECT extract(year from :v) AS a, date_trunc('month', :v) AS b FROM kx_sale WHERE id = 1",
     "2024|2024-06-01 00:00:00", zve::Date{2024, 6, 5}},
};

class Selects : public testing::TestWithParam<Server> {};

TEST_P(Selects, ShowWhatTheRowsSay) {
    const auto& [login, password] = GetParam();
    ASSERT_NE(login.kind, "none") << "KX_TEST_SERVERS names no server: .ci/servers does";
    const char letter = login.kind == "QPSQL" ? 'P' : login.kind == "QMYSQL" ? 'M' : 'S';
    KX_TRANSACTION db;
    ASSERT_TRUE(kxvmDbConnect(db, login, password)) << db.errorText;
    const std::string sale =
        "CREATE TABLE kx_sale (id int PRIMARY KEY, qty int, price decimal(8,2), sold date, dept varchar(9), "
        "seen " +
        std::string(letter == 'S' ? "datetime" : "varchar(40)") + ")";
    for (const std::string& sql :
         {std::string("DROP TABLE IF EXISTS kx_sale"), sale,
          std::string("INSERT INTO kx_sale VALUES (1, 5, 2.5, '2024-05-31', 'a', '2024-05-31T10:00:00Z'), "
                      "(2, 3, NULL, NULL, 'b', '2024-05-31 10:00:00.5+02:00')")})
        ASSERT_TRUE(kxvmDbPrepare(db, sql) && kxvmDbExecute(db)) << db.errorText;
    for (const auto& [on, sql, shown, argument] : kSelects) {
        if (std::string_view(on).find(letter) == std::string_view::npos) continue;
        std::string error, cells;
        const std::string source = zveSyntaxFromSQL(db, sql, {}, "style(type=tabular)", error);
        ASSERT_NE(source, "") << sql << '\n' << error;
        const Running running(source);
        ASSERT_TRUE(kxvmDbConnect(*running.db, login, password));
        EXPECT_GE(running.retrieve({argument}), 0) << sql << '\n' << zveLastMessage(running.control);
        for (long row = 1; row <= running.send(ZVEM_ROW_COUNT); ++row)
            for (int column = 1; zveGetColumnType(running.control, column); ++column)
                cells += (cells.empty() ? "" : "|") + running.text(row, column);
        EXPECT_EQ(cells, shown) << sql;
    }
    if (letter == 'P') {
        std::string error;
        const std::string source =
            zveSyntaxFromSQL(db, "SELECT id, qty FROM ONLY kx_sale", {}, "style(type=tabular)", error);
        EXPECT_NE(source.find(" update=\"kx_sale\""), source.npos) << source;
    }
    EXPECT_TRUE(kxvmDbPrepare(db, "DROP TABLE kx_sale") && kxvmDbExecute(db));
}

// What a table gets or loses later moves those that a star shows behind it.
TEST_P(Selects, ShowNothingUnderTheHeadingOfAnotherColumn) {
    const auto& [login, password] = GetParam();
    ASSERT_NE(login.kind, "none") << "KX_TEST_SERVERS names no server: .ci/servers does";
    KX_TRANSACTION db;
    ASSERT_TRUE(kxvmDbConnect(db, login, password)) << db.errorText;
    const auto run = [&](const std::string& sql) {
        ASSERT_TRUE(kxvmDbPrepare(db, sql) && kxvmDbExecute(db)) << db.errorText;
    };
    for (const char* sql :
         {"DROP TABLE IF EXISTS kx_town", "DROP TABLE IF EXISTS kx_shop",
          "CREATE TABLE kx_town (id int, tax int)", "CREATE TABLE kx_shop (id int, buy int, sell int)",
          "INSERT INTO kx_town VALUES (1, 2)", "INSERT INTO kx_shop VALUES (3, 4, 5)"})
        run(sql);
    std::string error;
    const std::string source = zveSyntaxFromSQL(db, "SELECT kx_town.*, kx_shop.* FROM kx_town, kx_shop", {},
                                                "style(type=tabular)", error);
    const struct {
        const char *change, *shown, *lost;
    } kSteps[] = {
        {"ALTER TABLE kx_town ADD buy int", "1|2|3|4|5", ""},
        {"ALTER TABLE kx_shop DROP COLUMN sell", "", "sell"},
        {"ALTER TABLE kx_town DROP COLUMN buy", "", "sell"},
        {"ALTER TABLE kx_shop ADD discount int", "", "sell"},
        {"ALTER TABLE kx_shop ADD sell int", "1|2|3|4|", ""},
    };
    for (const auto& [change, shown, lost] : kSteps) {
        run(change);
        const Running running(source);
        ASSERT_TRUE(kxvmDbConnect(*running.db, login, password));
        EXPECT_EQ(running.retrieve(), *lost ? -1 : 1) << change << zveLastMessage(running.control);
        EXPECT_NE(zveLastMessage(running.control).find(lost), std::string::npos) << change;
        std::string cells;
        for (int column = 1; column <= 5; ++column)
            cells += (column == 1 ? "" : "|") + running.text(1, column);
        EXPECT_EQ(cells, *lost ? "||||" : shown) << change;
    }
    run("DROP TABLE kx_town");
    run("DROP TABLE kx_shop");
}

// Also where the server itself doesn't say how many decimals they have.
TEST_P(Selects, ShowComputedAmountsWithTheirDecimals) {
    const auto& [login, password] = GetParam();
    ASSERT_NE(login.kind, "none") << "KX_TEST_SERVERS names no server: .ci/servers does";
    if (login.kind == "QSQLITE") return;  // it counts with doubles
    KX_TRANSACTION db;
    ASSERT_TRUE(kxvmDbConnect(db, login, password)) << db.errorText;
    for (const char* sql : {"DROP VIEW IF EXISTS kx_amounts", "DROP TABLE IF EXISTS kx_item",
                            "CREATE TABLE kx_item (qty int, price decimal(10,2))",
                            "INSERT INTO kx_item VALUES (4, 2.50), (3, 1234567.25)",
                            "CREATE VIEW kx_amounts AS SELECT qty * price AS a FROM kx_item",
                            "DROP TABLE IF EXISTS kx_measured",
                            "CREATE TABLE kx_measured (qty int, exact decimal(24,12), own decimal(24,12))",
                            "INSERT INTO kx_measured VALUES (4, 0.000000009667, 2.123456789012)"})
        ASSERT_TRUE(kxvmDbPrepare(db, sql) && kxvmDbExecute(db)) << db.errorText;
    // Later rows may have more where the server doesn't say.
    const bool isOpen = login.kind == "QPSQL";
    const std::pair<std::string, std::string> amount{isOpen ? "decimal(16)" : "decimal(2)",
                                                     isOpen ? "\"#,##0.00##############\"" : "\"#,##0.00\""};
    const std::pair<std::string, std::string> quotient{"decimal(6)", "\"#,##0.000000\""};
    const std::pair<std::string, std::string> exact{"decimal(12)", "\"#,##0.############\""};
    const std::pair<std::string, std::string> small{"decimal(16)", "\"#,##0.################\""};
    for (const auto& [sql, shown] : {std::pair("SELECT qty * price AS a FROM kx_item", amount),
                                     {"SELECT sum(price) AS a FROM kx_item WHERE qty > :least", amount},
                                     {"SELECT a FROM kx_amounts", amount},
                                     {"SELECT avg(price) AS a FROM kx_item", quotient},
                                     {"SELECT exact FROM kx_measured JOIN kx_item USING (qty)", exact},
                                     {"SELECT own FROM kx_measured JOIN kx_item USING (qty)", exact},
                                     {"SELECT exact * 1000 AS a FROM kx_measured", isOpen ? small : exact},
                                     {"SELECT avg(exact) AS a FROM kx_measured", small}}) {
        const auto& [type, format] = shown;
        std::string error;
        const std::string source = zveSyntaxFromSQL(db, sql, {}, "style(type=tabular)", error);
        EXPECT_NE(source.find("type=" + type), source.npos) << sql << '\n' << source;
        EXPECT_NE(source.find("format=" + format), source.npos) << sql;
    }
    // Nobody waits long for rows that only tell that.
    for (const bool inTransaction : {false, true}) {
        if (!isOpen) break;
        if (inTransaction) kxvmDbBeginTrans(db);
        std::string error;
        const std::string slow = "SELECT sum(price) AS a FROM kx_item WHERE pg_sleep(2) IS NOT NULL";
        const std::string source = zveSyntaxFromSQL(db, slow, {}, "style(type=tabular)", error);
        EXPECT_NE(source.find("format=\"[general]\""), source.npos) << source << error;
        KX_DBROW row;
        EXPECT_TRUE(kxvmDbPrepare(db, "SHOW statement_timeout") && kxvmDbExecute(db) && kxvmDbFetch(db, row));
        EXPECT_EQ(row, KX_DBROW{std::string("0")});
        EXPECT_TRUE(!inTransaction || kxvmDbCommit(db));
    }
    EXPECT_TRUE(kxvmDbPrepare(db, "DROP VIEW kx_amounts") && kxvmDbExecute(db));
    EXPECT_TRUE(kxvmDbPrepare(db, "DROP TABLE kx_item, kx_measured") && kxvmDbExecute(db));
}

// What a row shows finds it again, whatever the database has there: by criteria, in a quick select and among
// the conditions of a SELECT.
TEST_P(Selects, FindWhatTheRowsShow) {
    const auto& [login, password] = GetParam();
    ASSERT_NE(login.kind, "none") << "KX_TEST_SERVERS names no server: .ci/servers does";
    KX_TRANSACTION db;
    ASSERT_TRUE(kxvmDbConnect(db, login, password)) << db.errorText;
    const bool isPostgres = login.kind == "QPSQL", isEmbedded = login.kind == "QSQLITE";
    for (const std::string& sql :
         {std::string("DROP TABLE IF EXISTS kx_shown"),
          "CREATE TABLE kx_shown (active boolean, price " +
              std::string(isPostgres ? "money" : "decimal(8,2)") + ", rate " +
              (isPostgres ? "real" : "float") + ", seen " + (isPostgres ? "timestamp" : "datetime(6)") +
              ", pieces" + (isEmbedded ? "" : " int") + ", ratio double" + (isPostgres ? " precision" : "") +
              ", hour " + (isPostgres || isEmbedded ? "time" : "time(6)") + ", doc " +
              (isPostgres ? "json" : "text") + ")",
          "INSERT INTO kx_shown VALUES (true, 2.5, 12345.67, '2024-02-29" +
              std::string(isEmbedded ? "T10:00Z" : " 10:00:00.25") +
              "', 20, 123456789012345678, '10:00:00.25', '{\"a\": 1}'),"
              " (false, 3, 12345.7, '2024-03-01 00:00:00', 3, 0.5, '23:59:59', '{}')"})
        ASSERT_TRUE(kxvmDbPrepare(db, sql) && kxvmDbExecute(db)) << db.errorText;
    const struct {
        const char *column, *comparison, *typed;
    } cases[] = {
        {"active", "=", "1"},
        {"active", "<>", "0"},
        {"price", "=", "2.50"},
        {"price", "<", "3"},
        {"rate", "=", "12345.67"},
        {"rate", "<", "12345.7"},
        {"rate", "<=", "12345.67"},
        {"rate", "BETWEEN", "1e-10 and 12345.67"},
        {"seen", "=", "2/29/2024 10:00"},
        {"seen", "=", "02/29/2024"},
        {"seen", "<=", "02/29/2024"},
        {"seen", "<>", "3/1/2024"},
        {"seen", "BETWEEN", "2/28/2024 and 2/29/2024"},
        {"seen", "IN", "2/28/2024, 2/29/2024"},
        {"active", "IN", "1, 2"},
        {"pieces", ">", "10"},
        {"ratio", "=", "123456789012346000"},
        {"ratio", "<=", "0.5"},
        {"ratio", "<>", "0.5"},
        {"hour", "=", "10:00:00"},
        {"hour", "=", "10:00:00.25"},
        {"hour", "<=", "10:00"},
        {"hour", ">", "10:00"},
        {"hour", "=", "23:59:59"},
        {"doc", "=", "{\"a\": 1}"},
    };
    std::string error;
    const std::string source =
        zveSyntaxFromSQL(db, "SELECT * FROM kx_shown", {}, "style(type=tabular)", error);
    const Running running(source);
    const ZVE_OBJECT* const object = zveGetControlObject(running.control);
    const std::vector<control::AskedColumn> asked = control::AskedColumns(*object);
    const PZV_QUICKTABLE table = pzvReadTable(db, {"kx_shown", ""});
    const auto count = [&](const std::string& sql) {
        std::vector<KX_DBROW> rows(1);
        const bool ran = kxvmDbPrepare(db, sql) && kxvmDbExecute(db);
        while (ran && kxvmDbFetch(db, rows.back())) rows.emplace_back();
        EXPECT_EQ(db.errorText, "") << sql;
        return rows.size() - 1;
    };
    for (const auto& [name, comparison, typed] : cases) {
        SCOPED_TRACE(std::string(name) + ' ' + comparison + ' ' + typed);
        const int place =
            int(std::ranges::find(table.columns, name, &KX_DBCOLUMN::name) - table.columns.begin());
        const KX_DBCOLUMN& column = table.columns[std::size_t(place)];
        const std::string spelled = pzvSpelledOut(db, {column, name, comparison}, typed);
        const std::string value = pzvComparedInSql(db, {column.type, comparison, {}}, typed).value_or("");
        const std::string condition = kxvmDbComparable(db, column, name) + ' ' + comparison + ' ' + value;
        EXPECT_EQ(count("SELECT rate FROM kx_shown WHERE " + (spelled.empty() ? condition : spelled)), 1u);
        if (std::isalpha(comparison[0])) continue;
        const PZV_QUICKSELECT select{
            .tables = {table}, .columns = {0}, .criteria = {{{place, comparison, typed}}}};
        EXPECT_EQ(count(pzvQuickSelectSql(db, select, error)), 1u) << error;
        const auto [conditions, problem] =
            control::ReadConditions(asked[std::size_t(place)], std::string(comparison) + ' ' + typed, false);
        EXPECT_EQ(problem, "");
        const auto cursor = control::OpenRows(db, *object, {}, {{conditions}}, error);
        ASSERT_TRUE(cursor) << error;
        zve::Rows rows(std::vector<zve::ColumnType>(1, {.type = zve::Type::Long}));
        control::Arrivals arrivals(rows, {1}, [] { return true; });
        EXPECT_EQ(kxvmDbFetchRows(*cursor, arrivals), KXDB_END) << kxvmDbCursorError(*cursor).text;
        EXPECT_EQ(rows.count(), 1);
    }
    EXPECT_TRUE(kxvmDbPrepare(db, "DROP TABLE kx_shown") && kxvmDbExecute(db));
}

// One server takes a name there for the result's own, whatever the tables have.
TEST_P(Selects, KeepConditionsOnGroupsWhenATableGoesThatHasSuchAColumn) {
    const auto& [login, password] = GetParam();
    ASSERT_NE(login.kind, "none") << "KX_TEST_SERVERS names no server: .ci/servers does";
    KX_TRANSACTION db;
    ASSERT_TRUE(kxvmDbConnect(db, login, password)) << db.errorText;
    for (const char* sql : {"DROP TABLE IF EXISTS kx_sold", "DROP TABLE IF EXISTS kx_other",
                            "CREATE TABLE kx_sold (id int)", "CREATE TABLE kx_other (id int, pieces int)"})
        ASSERT_TRUE(kxvmDbPrepare(db, sql) && kxvmDbExecute(db)) << db.errorText;
    PZV_SELECTEDITING editing(db);
    editing.select = *kxdbReadSelect(
        "SELECT id, count(*) AS pieces FROM kx_sold GROUP BY id HAVING pieces > 1", kxvmDbDialect(db));
    editing.addTable({"kx_other", {}});
    editing.removeTable(1);
    EXPECT_EQ(editing.select.having.size(), 1u);
    for (const char* sql : {"DROP TABLE kx_sold", "DROP TABLE kx_other"})
        EXPECT_TRUE(kxvmDbPrepare(db, sql) && kxvmDbExecute(db));
}

INSTANTIATE_TEST_SUITE_P(All, Selects, testing::ValuesIn(databases()),
                         [](const auto& each) { return each.param.login.kind; });

}  // namespace
