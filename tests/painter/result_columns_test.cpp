// Which columns of a changed SELECT are those that were there before.
#include "generate/result_columns.h"

#include <gtest/gtest.h>

#include <sstream>

namespace {

// What the database calls them: "employee.emp_id sum sum".
std::vector<zve::Element> Described(const char* names) {
    std::vector<zve::Element> columns;
    std::istringstream text(names);
    for (std::string name; text >> name;)
        columns.emplace_back(zve::Section::TABLE_COLUMN).set("dbname", name);
    return columns;
}

struct Case {
    const char* before;
    const char* beforeNames;
    const char* now;
    const char* nowNames;
    std::vector<int> formers;
};
const Case kCases[] = {
    // Unnamed expressions are called alike by the server.
    {"SELECT id, sum(a), sum(a * b) FROM t",
     "t.id sum sum",
     "SELECT id, sum(a * b) FROM t",
     "t.id sum",
     {0, 2}},
    {"SELECT id, sum(a), sum(a * b) FROM t",
     "t.id sum sum",
     "SELECT sum(t.a * t.b), t.id, sum(t.a) FROM t JOIN u ON t.id = u.id",
     "sum t.id sum",
     {2, 0, 1}},
    // Other names, and other expressions under the same one.
    {"SELECT id, a * 12 AS yearly FROM t",
     "t.id yearly",
     "SELECT a * 12 AS annual, id FROM t",
     "annual t.id",
     {1, 0}},
    {"SELECT a AS x, b AS y FROM t", "t.x t.y", "SELECT b AS x, a AS z FROM t", "t.x t.z", {1, 0}},
    {"SELECT a + b AS x, c FROM t", "x t.c", "SELECT c, a - b AS x FROM t", "t.c x", {1, 0}},
    {"SELECT max(a), max(a) AS b FROM t", "max b", "SELECT max(a) AS b FROM t", "b", {1}},
    // An expression takes the place of another one while neither has a name that says what it is.
    {"SELECT id, a * 12 FROM t", "t.id a*12", "SELECT id, a * 13 FROM t", "t.id a*13", {0, 1}},
    {"SELECT id, a * 12 FROM t", "t.id ?column?", "SELECT id, round(a * 12) FROM t", "t.id round", {0, 1}},
    {"SELECT id, a + b AS monthly FROM t", "t.id monthly", "SELECT id, a FROM t", "t.id t.a", {0, -1}},
    {"SELECT id, a + b AS monthly FROM t",
     "t.id monthly",
     "SELECT id, a * 12 AS y FROM t",
     "t.id y",
     {0, -1}},
    {"SELECT id, sum(a) FROM t", "t.id sum", "SELECT id, max(a) FROM t", "t.id max", {0, -1}},
    // What is reckoned from one column alone still is that column, unless it has another name.
    {"SELECT id, a, b FROM t", "t.id t.a t.b", "SELECT coalesce(t.a, 0), b FROM t", "coalesce t.b", {1, 2}},
    {"SELECT id, upper(a) FROM t", "t.id upper", "SELECT id, a FROM t", "t.id t.a", {0, 1}},
    {"SELECT id, a FROM t", "t.id t.a", "SELECT id, a * 12 AS yearly FROM t", "t.id yearly", {0, -1}},
    {"SELECT id, a, b FROM t", "t.id t.a t.b", "SELECT id, a * b FROM t", "t.id a*b", {0, -1}},
    {"SELECT id, a FROM t", "t.id t.a", "SELECT id, sum(a) FROM t", "t.id sum", {0, -1}},
    {"SELECT id, a FROM t", "t.id t.a", "SELECT id, b FROM t", "t.id t.b", {0, -1}},
    {"SELECT sum(a), sum(b) FROM t", "sum sum", "SELECT sum(c) FROM t", "sum", {-1}},
    // It was given the former one's name.
    {"SELECT id, a FROM t", "t.id t.a", "SELECT id, b AS a FROM t", "t.id t.b", {0, 1}},
    // Columns of two tables are two, unless the statement calls them alike.
    {"SELECT e.name, d.id FROM e, d", "e.name d.id", "SELECT d.name, d.id FROM e, d", "d.name d.id", {-1, 1}},
    {"SELECT name, id FROM e", "e.name e.id", "SELECT id, name FROM kept", "kept.id kept.name", {-1, -1}},
    {"SELECT name AS who FROM e", "e.name", "SELECT title AS who FROM kept", "kept.title", {0}},
    // However the tables are written: the database says which ones are meant.
    {"SELECT e.a, sum(d.b) FROM emp e JOIN dept d ON d.id = e.id",
     "emp.a sum",
     "SELECT sum(x.b), y.a FROM emp y /* staff */ JOIN dept AS x USING (id)",
     "sum emp.a",
     {1, 0}},
    {"SELECT a, b FROM emp",
     "emp.a emp.b",
     "SELECT x.b, x.a FROM (SELECT * FROM emp) x",
     "emp.b emp.a",
     {1, 0}},
    // Servers that don't see what is read in brackets call it as the statement does.
    {"SELECT a, b FROM emp",
     "emp.a emp.b",
     "SELECT x.b, x.a FROM (SELECT * FROM emp) AS x",
     "x.b x.a",
     {1, 0}},
    {"SELECT a, b FROM emp",
     "emp.a emp.b",
     "WITH x AS (SELECT a, b FROM emp) SELECT b, a FROM x",
     "x.b x.a",
     {1, 0}},
    {"SELECT a, b FROM emp",
     "emp.a emp.b",
     "SELECT x.b, x.a FROM (SELECT * FROM dept) x",
     "x.b x.a",
     {-1, -1}},
    // None says from which table something is reckoned.
    {"SELECT sum(e.a), sum(e.b) FROM emp e",
     "sum sum",
     "SELECT sum(e.b), sum(e.a) FROM (SELECT * FROM emp) e",
     "sum sum",
     {1, 0}},
    {"SELECT sum(e.a), sum(d.b) FROM emp e, dept d",
     "sum sum",
     "SELECT sum(x.b), sum(x.a) FROM (SELECT a, b FROM emp, dept) x",
     "sum sum",
     {1, 0}},
    {"SELECT e.a * 12 AS yearly FROM emp e",
     "yearly",
     "WITH x AS (SELECT * FROM emp), y AS (SELECT * FROM x) SELECT e.a * 12 AS annual FROM y e",
     "annual",
     {0}},
    {"SELECT x.n FROM (SELECT sum(a) AS n FROM emp, dept) x",
     "n",
     "SELECT y.n FROM (SELECT sum(a) AS n FROM emp, dept) y",
     "n",
     {0}},
    {"SELECT sum(e.a) AS x FROM emp e", "x", "SELECT sum(e.a) AS y FROM (SELECT * FROM dept) e", "y", {-1}},
    // A column of the same table comes before one of which nobody knows the table.
    {"SELECT emp.a FROM emp",
     "emp.a",
     "SELECT x.a, e.a FROM emp e, (SELECT d.a FROM dept d, place) x",
     "x.a emp.a",
     {-1, 0}},
    {"SELECT sum(emp.a) FROM emp",
     "sum",
     "SELECT sum(x.a), sum(e.a) FROM emp e, (SELECT d.a FROM dept d, place) x",
     "sum sum",
     {-1, 0}},
    // One value in brackets is no table, though it is called like one.
    {"SELECT dept.name FROM dept",
     "dept.name",
     "SELECT (SELECT count(*) FROM emp) AS dept, dept.name FROM dept",
     "dept dept.name",
     {-1, 0}},
    // The same table twice, once under another name.
    {"SELECT e.name, m.name FROM emp e, emp m",
     "emp.name emp.name",
     "SELECT m.name FROM emp e, emp m",
     "emp.name",
     {1}},
    {"SELECT * FROM t", "t.id t.a t.b", "SELECT b, count(*) AS n, t.id FROM t", "t.b n t.id", {2, -1, 0}},
    {"SELECT 'A' FROM t UNION SELECT b FROM t", "a", "SELECT 'a' FROM t UNION SELECT b FROM t", "a", {0}},
    // Where no text tells.
    {"", "t.id a", "SELECT a, id FROM t", "t.a t.id", {1, 0}},
};

TEST(ResultColumns, AreKnownByHowTheyAreMadeAndCalled) {
    for (const Case& each : kCases)
        EXPECT_EQ(pzvFormerColumns({each.now, Described(each.nowNames)},
                                   {each.before, Described(each.beforeNames)}),
                  each.formers)
            << each.before << " -> " << each.now;
}

TEST(ResultColumns, AreKnownByTheirPlaceOnceTheDatabaseCallsThemOtherwise) {
    const PZV_SOURCECOLUMNS before{"SELECT id, a, c FROM t", Described("t.id t.a t.c"), true};
    EXPECT_EQ(pzvFormerColumns({"SELECT id, b, c FROM t", Described("t.id t.b t.c")}, before),
              (std::vector<int>{0, 1, 2}));
    EXPECT_EQ(pzvFormerColumns({"SELECT id, c, b FROM t", Described("t.id t.c t.b")}, before),
              (std::vector<int>{0, 2, -1}));
    EXPECT_EQ(pzvFormerColumns({"SELECT c, id FROM renamed", Described("renamed.c renamed.id")}, before),
              (std::vector<int>{2, 0}));
}

}  // namespace
