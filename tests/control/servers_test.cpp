// The same rows on real servers, where KX_TEST_SERVERS names some: "QPSQL 127.0.0.1 5432 user password
// database" and so on, with a semicolon between two. Their database is only used for tables that begin with
// "kx ".
#include <chrono>
#include <cstdlib>
#include <sstream>

#include "database/cursor.h"
#include "database/quoting.h"
#include "database/writing.h"
#include "long_work.h"
#include "running.h"

namespace {

struct Server {
    KX_DBLOGIN login;
    std::string password;
    bool isPostgres() const { return login.kind == "QPSQL"; }
};

void PrintTo(const Server& server, std::ostream* out) {
    *out << server.login.kind;
}

std::vector<Server> servers() {
    const char* const named = std::getenv("KX_TEST_SERVERS");
    std::vector<Server> found;
    std::istringstream all(named ? named : "");
    for (std::string one; std::getline(all, one, ';');) {
        Server& server = found.emplace_back();
        KX_DBLOGIN& login = server.login;
        std::istringstream(one) >> login.kind >> login.host >> login.port >> login.user >> server.password >>
            login.database;
    }
    if (found.empty()) found.push_back({.login = {.kind = "none"}, .password = {}});
    return found;
}

class Servers : public testing::TestWithParam<Server> {
  protected:
    void SetUp() override {
        if (GetParam().login.kind == "none") GTEST_SKIP() << "KX_TEST_SERVERS names no server";
        ASSERT_TRUE(connect(other)) << other.errorText;
        const bool isPostgres = GetParam().isPostgres();
        const std::string table = kxvmDbQuoteName(other, "kx Stock");
        run("DROP TABLE IF EXISTS " + table);
        run("CREATE TABLE " + table + " (id " +
            (isPostgres ? "serial PRIMARY KEY, " : "int AUTO_INCREMENT PRIMARY KEY, ") +
            kxvmDbQuoteName(other, "group") +
            " varchar(40), price decimal(12,2), open boolean, big bigint, rate " +
            (isPostgres ? "real" : "float") + ", since date, at time, changed " +
            (isPostgres ? "timestamp" : "datetime(6)") + ", code char(5))");
        run("INSERT INTO " + table + " (" + kxvmDbQuoteName(other, "group") +
            ", price, open, big, rate, since, at, changed, code) VALUES "
            "('lamps', 1234567890.12, true, 9007199254740993, 0.1, '2024-05-31', '13:05:07', "
            "'2024-05-31 13:05:07.123656', 'ab'), (NULL, 0.1, false, NULL, NULL, NULL, NULL, NULL, NULL), "
            "('chairs', 120, NULL, -1, 2.5, '2023-01-01', '00:00:00', '1999-12-31 23:59:59.999999', 'xyz')");
    }
    void TearDown() override {
        if (other.connection) run("DROP TABLE IF EXISTS " + kxvmDbQuoteName(other, "kx Stock"));
    }

    static bool connect(KX_TRANSACTION& transaction) {
        return kxvmDbConnect(transaction, GetParam().login, GetParam().password);
    }
    void run(const std::string& sql) {
        EXPECT_TRUE(kxvmDbPrepare(other, sql) && kxvmDbExecute(other)) << sql << '\n' << other.errorText;
    }
    std::string answer(const std::string& sql) {
        KX_DBROW row;
        EXPECT_TRUE(kxvmDbPrepare(other, sql) && kxvmDbExecute(other) && kxvmDbFetch(other, row))
            << sql << '\n'
            << other.errorText;
        return row.empty() || !std::holds_alternative<std::string>(row[0]) ? ""
                                                                           : std::get<std::string>(row[0]);
    }
    std::string labels() {
        const std::string group = kxvmDbQuoteName(other, "group"), table = kxvmDbQuoteName(other, "kx Stock");
        return answer(GetParam().isPostgres()
                          ? "SELECT string_agg(coalesce(" + group + ", '-'), ' ' ORDER BY id) FROM " + table
                          : "SELECT group_concat(coalesce(" + group +
                                ", '-') ORDER BY id SEPARATOR ' ') FROM " + table);
    }
    std::string object(const std::string& retrieve, const std::string& options = "updatewhere=1") const {
        std::string columns;
        for (const auto& [type, name] :
             std::initializer_list<std::pair<const char*, const char*>>{{"char(40)", "group"},
                                                                        {"decimal(2)", "price"},
                                                                        {"long", "open"},
                                                                        {"decimal(0)", "big"},
                                                                        {"real", "rate"},
                                                                        {"date", "since"},
                                                                        {"time", "at"},
                                                                        {"datetime", "changed"},
                                                                        {"char(5)", "code"}})
            columns += std::string("column=(type=") + type + " update=yes updatewhereclause=yes name=c_" +
                       name + " dbname=\"kx Stock." + name + "\")";
        return "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\n"
               "table(column=(type=long key=yes identity=yes name=id dbname=\"kx Stock.id\")" +
               columns + " retrieve=\"" + zveEscapeText(retrieve) + "\" update=\"kx Stock\" " + options +
               " arguments=((\"price\", number), (\"names\", stringlist)))\r\n";
    }
    std::unique_ptr<Running> open(const std::string& options = "updatewhere=1") {
        auto running = std::make_unique<Running>(
            object("SELECT * FROM " + kxvmDbQuoteName(other, "kx Stock") + " ORDER BY id", options));
        EXPECT_TRUE(connect(*running->db)) << running->db->errorText;
        EXPECT_EQ(running->retrieve(), 3) << zveLastMessage(running->control);
        return running;
    }

    KX_TRANSACTION other;
};

std::string rowOf(const Running& running, long row) {
    std::string text;
    for (int column = 1; column <= 10; ++column) text += running.text(row, column) + '|';
    return text;
}

TEST_P(Servers, KeepWhatWasTypedAndFindTheRowAgain) {
    const auto running = open();
    EXPECT_EQ(rowOf(*running, 1).substr(0, 87),
              "1|lamps|1234567890.12|1|9007199254740993|0.1|2024-05-31|13:05:07|2024-05-31 13:05:07.12");
    EXPECT_EQ(rowOf(*running, 2), "2||0.10|0|||||||");
    const char* const values[] = {
        "Ä \\ 'x' \"y\" ?",    "0.35", "0", "-9007199254740993", "0.7", "2020-02-29", "23:59:59",
        "2020-02-29 01:02:03", "q"};
    for (const long row : {1, 2, 3})
        for (int column = 2; column <= 10; ++column) {
            zveSetItemString(running->control, row, column, values[column - 2]);
            EXPECT_EQ(running->send(ZVEM_UPDATE), row != 2 || column != 4)
                << column << ' ' << zveLastMessage(running->control);
        }
    const long added = running->send(ZVEM_INSERT_ROW, 0);
    zveSetItemString(running->control, added, 3, "5");
    EXPECT_EQ(running->send(ZVEM_UPDATE), 1) << zveLastMessage(running->control);
    EXPECT_EQ(running->text(added, 1), "4");
    const std::string before = rowOf(*running, 1);
    EXPECT_EQ(running->retrieve(), 4);
    EXPECT_EQ(rowOf(*running, 1), before);
    for (int row = 0; row < 4; ++row) running->send(ZVEM_DELETE_ROW, 1);
    EXPECT_EQ(running->send(ZVEM_UPDATE), 4) << zveLastMessage(running->control);
}

TEST_P(Servers, RefuseTheSecondOfTwoChanges) {
    const auto first = open("updatewhere=2"), second = open("updatewhere=2");
    zveSetItemString(first->control, 1, 2, "first");
    zveSetItemString(second->control, 1, 2, "second");
    ASSERT_TRUE(kxvmDbBeginTrans(*first->db));
    EXPECT_EQ(first->send(ZVEM_UPDATE), 1) << zveLastMessage(first->control);
    EXPECT_LT(second->send(ZVEM_UPDATE), 0);  // the row is locked
    EXPECT_TRUE(kxvmDbCommit(*first->db));
    EXPECT_LT(second->send(ZVEM_UPDATE), 0);
    EXPECT_EQ(zveLastMessage(second->control),
              "The row was changed or deleted in the database after it was retrieved.");
    EXPECT_EQ(second->text(1, 2), "second");
    EXPECT_EQ(second->send(ZVEM_MODIFIED_COUNT), 1);
    EXPECT_EQ(labels(), "first - chairs");
    const auto letters = open("updatewhere=1");
    zveSetItemString(letters->control, 3, 3, "1");
    run("UPDATE " + kxvmDbQuoteName(other, "kx Stock") + " SET " + kxvmDbQuoteName(other, "group") +
        " = 'Chairs' WHERE id = 3");
    EXPECT_LT(letters->send(ZVEM_UPDATE), 0);
    // The same change by both is no conflict when only the key counts.
    const auto third = open("updatewhere=0");
    zveSetItemString(third->control, 1, 2, "same");
    run("UPDATE " + kxvmDbQuoteName(other, "kx Stock") + " SET " + kxvmDbQuoteName(other, "group") +
        " = 'same' WHERE id = 1");
    EXPECT_EQ(third->send(ZVEM_UPDATE), 1) << zveLastMessage(third->control);
}

TEST_P(Servers, TakeArgumentsAndLists) {
    const std::string table = kxvmDbQuoteName(other, "kx Stock"), group = kxvmDbQuoteName(other, "group");
    const Running running(object("SELECT * FROM " + table +
                                 " WHERE (:price IS NULL OR price * 2 > :price) AND " + group +
                                 " IN (:names) AND big < :price"));
    ASSERT_TRUE(connect(*running.db));
    const auto names = std::make_shared<zve::ValueList>();
    names->items = {zve::Value(std::string("lamps")), zve::Value(std::string("chairs"))};
    EXPECT_EQ(running.retrieve({zve::Decimal{2395, 1}, zve::List(names)}), 1)
        << zveLastMessage(running.control);
}

TEST_P(Servers, ChangeNothingForASelect) {
    const std::string table = kxvmDbQuoteName(other, "kx Stock"), group = kxvmDbQuoteName(other, "group");
    const std::string remove = "DELETE FROM " + table;
    const bool isPostgres = GetParam().isPostgres();
    run("DROP FUNCTION IF EXISTS kx_clear");
    run(isPostgres ? "CREATE FUNCTION kx_clear() RETURNS int LANGUAGE sql AS $$ " + remove + "; SELECT 1 $$"
                   : "CREATE FUNCTION kx_clear() RETURNS int BEGIN " + remove + "; RETURN 1; END");
    std::vector<std::string> harmful = {remove, "SELECT 1; " + remove, "SELECT kx_clear()",
                                        "SELECT 1; COMMIT; " + remove, "SELECT 1 -- ';\r; COMMIT; " + remove};
    if (isPostgres)
        harmful.insert(
            harmful.end(),
            {"WITH gone AS (" + remove + " RETURNING id) SELECT id FROM gone",
             "SELECT $$ ' $$; COMMIT; " + remove + " --'", "SELECT E'\\''; COMMIT; " + remove + " --'",
             "/* /* */ SELECT ' */ SELECT 1; COMMIT; " + remove + " -- '", "COMMIT; " + remove});
    else
        harmful.insert(harmful.end(),
                       {"SELECT 1 /*!50000 INTO OUTFILE '/tmp/kx' */", "/*! " + remove + " */"});
    for (const std::string& sql : harmful) {
        const Running running(object(sql));
        ASSERT_TRUE(connect(*running.db));
        running.retrieve({zve::Value(0.5), zve::Value()});
        kxvmDbDescribeSelect(*running.db, sql);
        EXPECT_EQ(labels(), "lamps - chairs") << sql;
    }
    // A read leaves an open transaction as it was.
    const auto running = open();
    ASSERT_TRUE(kxvmDbBeginTrans(*running->db));
    zveSetItemString(running->control, 1, 2, "new; 'lamps'");
    EXPECT_EQ(running->send(ZVEM_UPDATE), 1) << zveLastMessage(running->control);
    EXPECT_EQ(running->retrieve(), 3) << zveLastMessage(running->control);
    EXPECT_TRUE(kxvmDbCommit(*running->db)) << running->db->errorText;
    EXPECT_EQ(labels(), "new; 'lamps' - chairs");
    EXPECT_TRUE(kxvmDbDescribeSelect(other, "SELECT 'a;b' || 'c' AS x, " + group + " FROM " + table + ";"));
    EXPECT_EQ(other.columns.size(), 2U) << other.errorText;
}

TEST_P(Servers, RunTheirProcedures) {
    const bool isPostgres = GetParam().isPostgres();
    const std::string table = kxvmDbQuoteName(other, "kx Stock"), group = kxvmDbQuoteName(other, "group");
    for (const char* name : {"kx_dear", "kx_add"})
        run((isPostgres ? "DROP ROUTINE IF EXISTS " : "DROP PROCEDURE IF EXISTS ") + std::string(name));
    const std::string select =
        "SELECT id, " + group + " FROM " + table + " WHERE price >= least_price ORDER BY id";
    run(isPostgres ? "CREATE FUNCTION kx_dear(least_price numeric) RETURNS TABLE (a int, b varchar) LANGUAGE "
                     "sql AS $$ " +
                         select + " $$"
                   : "CREATE PROCEDURE kx_dear(IN least_price decimal(12,2)) " + select);
    const std::string insert = "INSERT INTO " + table + " (" + group + ") VALUES (label)";
    run(isPostgres
            ? "CREATE PROCEDURE kx_add(INOUT key_ int, IN label varchar) LANGUAGE plpgsql AS $$ BEGIN " +
                  insert + " RETURNING id INTO key_; END $$"
            : "CREATE PROCEDURE kx_add(INOUT key_ int, IN label varchar(40)) BEGIN " + insert +
                  "; SET key_ = last_insert_id(); END");
    const Running running(
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\n"
        "table(column=(type=long key=yes update=yes name=id)column=(type=char(40) update=yes name=label)"
        " procedure=\"1 execute kx_dear;1 least_price = :least\" arguments=((\"least\", number))"
        " insert.method.type=SP insert.method=\"kx_add;1\" "
        "insert.method.arguments=((\"key_\",column=(\"id\",new,inout)),(\"label\",column=(\"label\",new,in)))"
        ")\r\n");
    ASSERT_TRUE(connect(*running.db));
    EXPECT_EQ(running.retrieve({zve::Value(0.5)}), 2) << zveLastMessage(running.control);
    EXPECT_EQ(running.retrieve({zve::Decimal{1205, 1}}), 1) << zveLastMessage(running.control);
    EXPECT_EQ(running.text(1, 2), "lamps");
    for (const char* id : {"4", "5"}) {
        const long added = running.send(ZVEM_INSERT_ROW, 0);
        zveSetItemString(running.control, added, 2, "it's \\ new");
        EXPECT_EQ(running.send(ZVEM_UPDATE), 1) << zveLastMessage(running.control);
        EXPECT_EQ(running.text(added, 1), id);
    }
    EXPECT_EQ(labels(), "lamps - chairs it's \\ new it's \\ new");
}

TEST_P(Servers, LetTheProgramLiveAndStopWhileTheyWork) {
    const Running running(
        "release 9;\r\nzevoform()\r\ndetail(height=20)\r\ntable(column=(type=long name=a) "
        "retrieve=\"SELECT " +
        std::string(GetParam().isPostgres() ? "1 FROM pg_sleep(20)" : "SLEEP(20)") + "\")\r\n");
    ASSERT_TRUE(connect(*running.db));
    const auto begun = std::chrono::steady_clock::now();
    const AtFirstLook look([&] { return zveEndRetrieve(running.control), true; });
    running.retrieve();
    EXPECT_TRUE(look.happened());
    EXPECT_LT(std::chrono::steady_clock::now() - begun, std::chrono::seconds(5));
    EXPECT_EQ(zveLastMessage(running.control), "");
    EXPECT_TRUE(kxvmDbPrepare(*running.db, "SELECT 1") && kxvmDbExecute(*running.db))
        << running.db->errorText;
}

TEST_P(Servers, LoseNothingWhenTheyGoAway) {
    const auto running = open();
    const auto kill = [&] {
        if (GetParam().isPostgres())
            answer(
                "SELECT CAST(count(pg_terminate_backend(pid)) AS text) FROM pg_stat_activity WHERE pid <> "
                "pg_backend_pid() "
                "AND datname = current_database()");
        else
            run("KILL " + answer("SELECT CAST(max(id) AS char) FROM information_schema.processlist WHERE id "
                                 "<> connection_id() AND user = substring_index(user(), '@', 1)"));
    };
    for (int i = 0; i < 100; ++i)
        zveSetItemString(running->control, running->send(ZVEM_INSERT_ROW, 0), 2, "new");
    zveSetItemString(running->control, 1, 2, "changed");
    {
        const AtFirstLook look([&] { return kill(), true; });
        const Impatient impatient;
        EXPECT_LT(running->send(ZVEM_UPDATE), 0);
        EXPECT_TRUE(look.happened());
    }
    EXPECT_NE(zveLastMessage(running->control), "");
    EXPECT_EQ(running->send(ZVEM_MODIFIED_COUNT), 101);
    EXPECT_EQ(labels(), "lamps - chairs");
    EXPECT_EQ(running->send(ZVEM_UPDATE), 101) << zveLastMessage(running->control);
}

INSTANTIATE_TEST_SUITE_P(Named, Servers, testing::ValuesIn(servers()),
                         [](const auto& each) { return each.param.login.kind; });

}  // namespace
