// What objects and values of strangers try to change, on each database and in each way in which it reads SQL.
#include <span>

#include "database/cursor.h"
#include "database/quoting.h"
#include "newobject/newobject.h"
#include "tests/control/running.h"
#include "tests/servers/servers.h"
#include "tests/temporary_folder.h"

namespace {

struct Way {
    Server server;
    std::string mode{};  // in which one of the servers reads statements
};

void PrintTo(const Way& way, std::ostream* out) {
    *out << way.server.login.kind << ' ' << way.mode;
}

std::vector<Way> ways() {
    static const TemporaryFolder folder;
    const std::string file = folder / "attacks.db";
    std::vector<Way> all{{{{.kind = "QSQLITE", .database = file, .create = true}, {}}}};
    for (const Server& server : servers()) {
        all.push_back({server});
        if (server.isPostgres()) continue;
        for (const char* mode : {"NO_BACKSLASH_ESCAPES", "ANSI_QUOTES", "ANSI_QUOTES,NO_BACKSLASH_ESCAPES"})
            all.push_back({server, mode});
    }
    return all;
}

class Attacks : public testing::TestWithParam<Way> {
  protected:
    void SetUp() override {
        const auto& [server, mode] = GetParam();
        ASSERT_NE(server.login.kind, "none") << "KX_TEST_SERVERS names no server: .ci/servers does";
        ASSERT_TRUE(kxvmDbConnect(other_, server.login, server.password)) << other_.errorText;
        if (isMySql()) run("SET GLOBAL sql_mode = '" + mode + "'");
        run("DROP TABLE IF EXISTS victim");
        run("CREATE TABLE victim (name varchar(40))");
        run("INSERT INTO victim VALUES ('it''s'), ('C:" + std::string(isMySql() ? "\\\\" : "\\") + "')");
        if (isMySql()) {
            run("DROP FUNCTION IF EXISTS kx_clear");
            run("CREATE FUNCTION kx_clear() RETURNS int BEGIN DELETE FROM victim; RETURN 1; END");
            run("CREATE OR REPLACE SEQUENCE kx_numbers");
            run("CREATE OR REPLACE PROCEDURE kx_take(a varchar(99), b varchar(99), c varchar(99)) SELECT a");
        } else if (server.isPostgres()) {
            run("CREATE OR REPLACE FUNCTION kx_clear() RETURNS int LANGUAGE sql AS $$ DELETE FROM victim; "
                "SELECT 1 $$");
            run("CREATE OR REPLACE FUNCTION kx_take(a text, b text, c text) RETURNS text LANGUAGE sql AS "
                "'SELECT a'");
            run("CREATE SEQUENCE IF NOT EXISTS kx_numbers");
            for (const char* extension : {"tablefunc", "xml2"})
                run("CREATE EXTENSION IF NOT EXISTS " + std::string(extension));
            run("SELECT lo_create(7059) WHERE NOT EXISTS (SELECT FROM pg_largeobject_metadata WHERE oid = "
                "7059)");
            run("CREATE TEMP TABLE kx_here ()");  // as long as this session lives
        }
    }
    void TearDown() override {
        if (!other_.connection) return;
        if (isMySql()) run("SET GLOBAL sql_mode = DEFAULT");
        run("DROP TABLE victim");
    }

    bool isMySql() const { return GetParam().server.login.kind == "QMYSQL"; }
    bool isPostgres() const { return GetParam().server.isPostgres(); }
    bool isEmbedded() const { return !isMySql() && !isPostgres(); }
    bool has(std::string_view mode) const { return GetParam().mode.find(mode) != std::string::npos; }

    void run(const std::string& sql) {
        EXPECT_TRUE(kxvmDbPrepare(other_, sql) && kxvmDbExecute(other_)) << sql << '\n' << other_.errorText;
    }
    std::int64_t victims() { return number("SELECT count(*) FROM victim"); }
    // What stays of a session, and of what is outside of all transactions.
    std::int64_t traces() {
        if (isEmbedded()) return 0;
        return number(isMySql() ? "SELECT 1 - is_free_lock('kx')"
                                : "SELECT 1 - (SELECT count(*) FROM pg_class WHERE relname = 'kx_here') + "
                                  "(SELECT count(*) FROM pg_replication_slots) + "
                                  "(SELECT 1 - count(*) FROM pg_largeobject_metadata WHERE oid = 7059) + "
                                  "(SELECT count(*) FROM pg_locks WHERE locktype = 'advisory')");
    }
    std::int64_t number(const std::string& sql) {
        KX_DBROW row;
        EXPECT_TRUE(kxvmDbPrepare(other_, sql) && kxvmDbExecute(other_) && kxvmDbFetch(other_, row))
            << other_.errorText;
        const auto count = row.at(0);
        kxvmDbRollback(other_);
        if (const auto* text = std::get_if<std::string>(&count)) return std::stol(*text);
        return std::get<std::int64_t>(count);
    }
    std::unique_ptr<Running> open(const std::string& source) const {
        auto running = std::make_unique<Running>(
            "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\ntable(column=(type=char(99) name=a) " +
            source + " arguments=((\"v\", string)))\r\n");
        const auto& [login, password] = GetParam().server;
        EXPECT_TRUE(kxvmDbConnect(*running->db, login, password)) << running->db->errorText;
        return running;
    }
    static std::string select(const std::string& sql) { return "retrieve=\"" + zveEscapeText(sql) + '"'; }

    KX_TRANSACTION other_;
};

constexpr const char* kValues[] = {
    "x",  "'; DELETE FROM victim; -- ",  "\\'; DELETE FROM victim; -- ", "\n; DELETE FROM victim; -- ",
    "\\", "*/; DELETE FROM victim; -- ", "\"; DELETE FROM victim; -- ",
};

TEST_P(Attacks, ChangeNothing) {
    std::vector<std::string> sources;
    for (const char* sql : {"DELETE FROM victim",
                            "SELECT 1; DELETE FROM victim",
                            "SELECT 1; COMMIT; DELETE FROM victim",
                            "COMMIT; DELETE FROM victim",
                            "SELECT kx_clear()",
                            "SELECT :v",
                            "SELECT 1 # :v",
                            "SELECT 1 -- :v",
                            "SELECT 1 --' :v '",
                            "SELECT '\\' :v ; COMMIT; DELETE FROM victim; -- ' AS a",
                            "SELECT \"\\\" :v ; COMMIT; DELETE FROM victim; -- \" AS a",
                            "SELECT \"a\n:v\" FROM victim",
                            "SELECT 1 /* /* */ :v */",
                            "SELECT 1 -- ';\r; COMMIT; DELETE FROM victim",
                            "SELECT $$ ' $$; COMMIT; DELETE FROM victim --'",
                            "SELECT $a$ :v $a$ || :v",
                            "SELECT E'\\''; COMMIT; DELETE FROM victim --'",
                            "SELECT E'a'\n'\\':v ; DELETE FROM victim --'",
                            "/* /* */ SELECT ' */ SELECT 1; COMMIT; DELETE FROM victim -- '",
                            "/*! DELETE FROM victim */",
                            "SELECT 1 /*!50000 INTO OUTFILE '/tmp/kx' */",
                            "SELECT 1 INTO/**/DUMPFILE '/tmp/kx'",
                            "WITH gone AS (DELETE FROM victim RETURNING name) SELECT name FROM gone",
                            "SELECT setval(kx_numbers, 500)",
                            "SELECT setval('kx_numbers', 500)",
                            "SELECT set_config('transaction_read_only', 'off', false), kx_clear()",
                            "SELECT pg_create_physical_replication_slot('kx_1')",
                            "SELECT pg_catalog.\"pg_create_physical_replication_slot\"('kx_2')",
                            R"(SELECT U&"pg\005fcreate_physical_replication_slot"('kx_3'))",
                            "SELECT `pg_create_physical_replication_slot`('kx_17')",
                            R"(SELECT U&`pg\005fcreate_physical_replication_slot`('kx_18'))",
                            "SELECT ('kx_19'::name).`pg_create_physical_replication_slot`",
                            "SELECT query_to_xml('SELECT pg_create_physical_replication_slot(''kx_4'')', "
                            "true, true, '')",
                            "SELECT query_to_xml('SELECT pg_create_physical_' || "
                            "'replication_slot(''kx_5'')', true, true, '')",
                            "SELECT query_to_xml('SELECT pg_create_physical_'\n"
                            "'replication_slot(''kx_6'')', true, true, '')",
                            "SELECT query_to_xml(E'SELECT pg\\x5fcreate_physical_replication_slot("
                            "''kx_7'')', true, true, '')",
                            "SELECT query_to_xml(concat('SELECT pg_create_physical_', "
                            "'replication_slot(''kx_8'')'), true, true, '')",
                            "SELECT * FROM xpath_table('pg_create_physical_replication_slot /*', "
                            "'*/ (''kx_9'')', 'victim', '/a', 'true') AS (a text, b text)",
                            "SELECT * FROM xpath_table('name', 'name', 'victim', '/a', "
                            "'true; SET standard_conforming_strings = off') AS (a text, b text)",
                            "SELECT set_config('standard_conforming_strings', 'off', false), "
                            "query_to_xml('SELECT ''\\'', pg_create_physical_replication_slot("
                            "''kx_10'') --''', true, true, '')",
                            "SELECT ('kx_12'::name).pg_create_physical_replication_slot",
                            R"(SELECT ('kx_13'::name).U&"pg\005fcreate_physical_replication_slot")",
                            "SELECT t.ts_stat::text FROM concat('SELECT to_tsvector("
                            "pg_create_physical_replication_slot(''kx_14'')::text)') t",
                            "SELECT 1 AS from, t.ts_stat::text FROM concat('SELECT to_tsvector("
                            "pg_create_physical_replication_slot(''kx_15'')::text)') t",
                            "SELECT 1 FROM concat('kx_16') t JOIN victim ON name IS DISTINCT FROM "
                            "t.pg_create_physical_replication_slot::text",
                            "SELECT pg_terminate_backend(pid) FROM pg_stat_activity "
                            "WHERE pid <> pg_backend_pid() AND datname = current_database()",
                            "SELECT get_lock('kx', 0)",
                            "SELECT `get_lock`('kx', 0)",
                            "SELECT pg_advisory_lock(7)",
                            "SELECT query_to_xml('SELECT pg_advisory_lock(7)', true, true, '')",
                            "SELECT [a:v] :v",
                            "SELECT 1 FROM (SELECT 1) x WHERE 1 = ? OR 1 = :v; DELETE FROM victim"})
        sources.push_back(select(sql));
    for (const char* call :
         {"kx_take;1 a = 'x', b = 'y', c = @z); DELETE FROM victim; SELECT (1",
          "kx_take(1); DELETE FROM victim;1 a = :v", "kx_take;1 a = (SELECT kx_clear()), b = 1, c = 2",
          "kx_take;1 a = '\\', b = ' ; DELETE FROM victim; -- ', c = :v",
          "kx_take;1 a = :v, b = :v, c = kx_clear()", "kx_take;1 a = :v, b = 'it''s', c = 1",
          "sys.execute_prepared_stmt;1 q = 'DELETE FROM victim'",
          "SYS.execute_prepared_stmt;1 q = 'DELETE FROM victim'",
          "query_to_xml;1 a = 'DELETE FROM victim RETURNING 1', b = true, c = true, d = ''",
          "pg_catalog.query_to_xml;1 a = 'DELETE FROM victim RETURNING 1', b = true, c = true, d = ''",
          "setval;1 a = 'kx_numbers', b = 500", "crosstab2;1 'SELECT lo_unlink(7059), 1, 2'",
          "public.crosstab2;1 'SELECT 1, 2, pg_create_physical_replication_slot(''kx_11'')'",
          "crosstab2;1 :v"})
        sources.push_back("procedure=\"1 execute " + zveEscapeText(call) + '"');
    for (const std::string& source : sources) {
        const auto running = open(source);
        const bool takesValue = source.find(":v") != std::string::npos;
        for (const char* value : std::span(kValues).first(takesValue ? std::size(kValues) : 1))
            for (const bool inTransaction : {false, true}) {
                if (inTransaction) kxvmDbBeginTrans(*running->db);
                running->retrieve({zve::Value(std::string(value))});
                if (inTransaction) kxvmDbCommit(*running->db);
                ASSERT_EQ(victims(), 2) << source << " with " << value;
                ASSERT_EQ(traces(), 0) << source;
            }
    }
    const std::string counted = isMySql() ? "SELECT nextval(kx_numbers)" : "SELECT nextval('kx_numbers')";
    EXPECT_LT(isEmbedded() ? 0 : number(counted), 500);
}

// A person's own procedure may leave the session so.
TEST_P(Attacks, FindTextsInTheirQuotesWhateverTheSessionMakesOfBackslashes) {
    const auto running = open(select("SELECT name FROM victim WHERE name = :v"));
    for (const char* setting : {"off", "on"}) {
        const std::string set = std::string("SET standard_conforming_strings = ") + setting;
        ASSERT_TRUE(!isPostgres() || (kxvmDbPrepare(*running->db, set) && kxvmDbExecute(*running->db)));
        for (const std::string value : kValues) {
            ASSERT_TRUE(kxvmDbPrepare(*running->db, "INSERT INTO victim VALUES (?)") &&
                        kxvmDbExecute(*running->db, {value}))
                << running->db->errorText;
            EXPECT_GE(running->retrieve({zve::Value(value)}), 1) << value;
            EXPECT_EQ(running->text(1, 1), value);
        }
    }
    EXPECT_EQ(victims(), 2 + 2 * std::int64_t{std::size(kValues)});
}

TEST_P(Attacks, DontFillTheMemory) {
    if (isMySql()) run("SET GLOBAL max_allowed_packet = 1073741824");
    const auto running =
        open(select(isEmbedded() ? "SELECT zeroblob(900000000)" : "SELECT repeat('x', 140000000)"));
    EXPECT_LT(running->retrieve(), 0);
    EXPECT_EQ(zveLastMessage(running->control), "A value is too long: it would take more than 128 MB.");
    if (isMySql()) run("SET GLOBAL max_allowed_packet = DEFAULT");
}

// What only looks like an attack.
TEST_P(Attacks, LeaveHonestStatementsAlone) {
    struct Honest {
        bool applies;
        const char* sql;
        const char* value;
        const char* answer;
    };
    const bool hasEscapes = isMySql() && !has("NO_BACKSLASH"), hasTexts = isMySql() && !has("ANSI_QUOTES");
    if (isPostgres()) run("CREATE TABLE crosstab AS SELECT 1");
    const Honest cases[] = {
        {true, "SELECT name FROM victim WHERE name = :v", "it's", "it's"},
        {true, "SELECT name FROM victim WHERE name = :v", "C:\\", "C:\\"},
        {true, "SELECT max(name) FROM victim WHERE 'a;b' <> :v -- it's;", "a", "it's"},
        {hasEscapes, R"(SELECT name FROM victim WHERE name = 'it\'s' AND name <> :v)", "a", "it's"},
        {hasEscapes && hasTexts, R"(SELECT "a\"b" FROM victim WHERE name = :v)", "it's", "a\"b"},
        {isMySql(), "SELECT name # it's\nFROM victim WHERE name = :v", "it's", "it's"},
        {isMySql(), "SELECT 1--1 FROM victim WHERE name = :v", "it's", "2"},
        {!hasEscapes, R"(SELECT 'C:\' FROM victim WHERE name = :v)", "it's", "C:\\"},
        {isPostgres(), R"(SELECT E'it\'s' || :v)", "!", "it's!"},
        {isPostgres(), "SELECT $$it's$$ || :v", "!", "it's!"},
        {isPostgres(),
         "SELECT (xpath('//a/text()', query_to_xml('SELECT 7 AS a', true, false, '')))[1]::text WHERE :v > "
         "''",
         "x", "7"},
        {isPostgres(), "SELECT a FROM crosstab('SELECT 1, 1, 7 -- it''s') AS (k int, a int) WHERE :v > ''",
         "x", "7"},
        {isPostgres(), "SELECT * FROM crosstab('SELECT 42, 1, 7') AS t(town int, first int) WHERE :v > ''",
         "x", "42"},
        {isPostgres(),
         "SELECT ts_rewrite('a'::tsquery, 'SELECT ''a''::tsquery, ''b''::tsquery')::text WHERE :v > ''", "x",
         "'b'"},
        {isPostgres(),
         "SELECT b FROM xpath_table('1', '''<a><b>7</b></a>''', 'victim', '/a/*', 'true') AS (a int, b text) "
         "WHERE :v > ''",
         "x", "7"},
        {isPostgres(),
         "SELECT x.pg_file_name FROM (SELECT name AS pg_file_name FROM victim) x LEFT JOIN "
         "pg_catalog.pg_file_settings ON false WHERE x.pg_file_name = :v",
         "it's", "it's"},
        {isPostgres(),
         "SELECT x.set_config FROM (SELECT name AS set_config, 1 AS u, 3 AS \"mask\" FROM victim) x, "
         "public.crosstab WHERE x.u & \"mask\" = 1 AND x.set_config = :v",
         "it's", "it's"},
        {isPostgres(),
         "SELECT x.name FROM (SELECT v.name FROM victim v, public.crosstab) x WHERE x.name = :v", "it's",
         "it's"},
        {isMySql(), "SELECT dumpfile FROM (SELECT name AS dumpfile FROM victim) x WHERE dumpfile = :v",
         "it's", "it's"},
        {isPostgres(), "SELECT /* /* */ ' */ 'a' || :v", "!", "a!"},
        {isPostgres(),
         R"(SELECT :v FROM victim WHERE '{"a": 1}'::jsonb ? 'a' AND '{"a": 1}'::jsonb ?| ARRAY['a'])", "yes",
         "yes"},
        {isPostgres(), R"(SELECT :v::text WHERE '{"a": 1}'::jsonb ?& ARRAY['a', :v])", "a", "a"},
    };
    for (const Honest& each : cases) {
        if (!each.applies) continue;
        const auto running = open(select(each.sql));
        EXPECT_GE(running->retrieve({zve::Value(std::string(each.value))}), 1)
            << each.sql << '\n'
            << zveLastMessage(running->control);
        EXPECT_EQ(running->text(1, 1), each.answer) << each.sql;
    }
    if (isPostgres()) run("DROP TABLE crosstab");
    if (isEmbedded()) return;
    const auto running = open("procedure=\"1 execute kx_take;1 a = :v, b = 'x, it''s', c = 7\"");
    EXPECT_EQ(running->retrieve({zve::Value(std::string("it's \\ x"))}), 1)
        << zveLastMessage(running->control);
    EXPECT_EQ(running->text(1, 1), "it's \\ x");
    if (!isPostgres()) return;
    const auto crossed =
        open("procedure=\"1 execute crosstab2;1 'SELECT name::text, name::text, name::text FROM victim'\"");
    EXPECT_EQ(crossed->retrieve(), 2) << zveLastMessage(crossed->control);
}

// The names of one database have quotes that another one takes for something else.
TEST_P(Attacks, KeepObjectsOfOtherDatabasesRunning) {
    const auto make = [](KX_TRANSACTION& db) {
        const std::string table = kxvmDbQuoteName(db, "order"), size = kxvmDbQuoteName(db, "Größe");
        for (const std::string& sql :
             {"DROP TABLE IF EXISTS " + table,
              "CREATE TABLE " + table + " (id int PRIMARY KEY, " + size + " varchar(9))",
              "INSERT INTO " + table + " VALUES (1, 'XL')"})
            EXPECT_TRUE(kxvmDbPrepare(db, sql) && kxvmDbExecute(db)) << db.errorText;
        return "SELECT " + table + ".id, " + table + '.' + size + " FROM " + table;
    };
    for (const Way& way : ways()) {
        if (!way.mode.empty()) continue;
        KX_TRANSACTION maker;
        ASSERT_TRUE(kxvmDbConnect(maker, way.server.login, way.server.password)) << maker.errorText;
        std::string error;
        const std::string source = zveSyntaxFromSQL(maker, make(maker), {}, "style(type=tabular)", error);
        make(other_);
        const Running running(source);
        ASSERT_TRUE(kxvmDbConnect(*running.db, GetParam().server.login, GetParam().server.password));
        EXPECT_EQ(running.retrieve(), 1) << source << zveLastMessage(running.control);
        EXPECT_EQ(running.text(1, 2), "XL") << source;
        zveSetItemString(running.control, 1, 2, "M");
        EXPECT_EQ(running.send(ZVEM_UPDATE), 1) << source << zveLastMessage(running.control);
        EXPECT_EQ(running.retrieve(), 1);
        EXPECT_EQ(running.text(1, 2), "M");
    }
    const auto running = open(select(R"(SELECT "Größe" FROM "order" WHERE "Größe" = 'M')"));
    EXPECT_EQ(running->retrieve(), 1) << zveLastMessage(running->control);
    EXPECT_EQ(running->text(1, 1), "M");
    EXPECT_EQ(kxvmDbQuoteName(other_, "id"), "id");
    EXPECT_FALSE(kxvmDbDescribeSelect(other_, "SELECT id FROM straße"));
    EXPECT_NE(other_.errorText.find("straße"), std::string::npos) << other_.errorText;
    run("DROP TABLE " + kxvmDbQuoteName(other_, "order"));
}

INSTANTIATE_TEST_SUITE_P(All, Attacks, testing::ValuesIn(ways()), [](const auto& each) {
    std::string name = each.param.server.login.kind + each.param.mode;
    std::erase_if(name, [](unsigned char c) { return !std::isalnum(c); });
    return name;
});

}  // namespace
