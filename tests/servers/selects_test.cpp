// SELECTs that people write into new objects, and what these then show, on each database.
#include "database/quoting.h"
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
    {"PMS", "SELECT qty FROM kx_sale WHERE (:v IS NULL OR dept = :v) ORDER BY id", "3", std::string("b")},
    {"PMS", "SELECT qty FROM kx_sale WHERE (:v IS NULL OR dept = :v) ORDER BY id", "5|3"},
    {"P", "SELECT qty FROM kx_sale WHERE sold > :v - interval '7 days'", "5", zve::Date{2024, 6, 5}},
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
    EXPECT_TRUE(kxvmDbPrepare(db, "DROP TABLE kx_sale") && kxvmDbExecute(db));
}

INSTANTIATE_TEST_SUITE_P(All, Selects, testing::ValuesIn(databases()),
                         [](const auto& each) { return each.param.login.kind; });

}  // namespace
