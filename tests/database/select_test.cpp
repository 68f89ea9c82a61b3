// SELECTs as their parts: what is read, what is left alone, and that nothing gets lost on the way.
#include "database/select.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>

#include "database/database.h"
#include "database/named_columns.h"
#include "database/sql_text.h"
#include "tests/temporary_folder.h"

namespace {

std::string ConditionsOf(const KX_CONDITIONS& conditions) {
    std::string text;
    for (const KX_CONDITION& condition : conditions)
        text += std::string(condition.isOr ? "|" : "&") + '[' + condition.left + ']' + condition.comparison +
                '[' + condition.right + ']';
    return text;
}

// Only what there is: columns, tables, Where, Group, Having, Order, Limit.
std::string PartsOf(const KX_SELECT& select) {
    std::string text = select.isDistinct ? "!" : "", group, order;
    for (const auto& column : select.columns) text += '[' + column.expression + ']' + column.alias;
    text += ' ';
    for (const auto& table : select.tables)
        text += std::string(1, table.isJoined ? "+<>*"[static_cast<int>(table.keeps)] : ',') + '[' +
                table.name + ']' + table.alias + ConditionsOf(table.on);
    for (const std::string& item : select.group) group += '[' + item + ']';
    for (const auto& each : select.order) order += '[' + each.expression + (each.isDescending ? "]-" : "]");
    const std::pair<const char*, std::string> rest[] = {{" W", ConditionsOf(select.where)},
                                                        {" G", group},
                                                        {" H", ConditionsOf(select.having)},
                                                        {" O", order},
                                                        {" L", select.limit}};
    for (const auto& [name, part] : rest)
        if (!part.empty()) text += name + part;
    return text;
}

struct Case {
    const char* sql;
    const char* parts;
};
// clang-format off
constexpr Case kCases[] = {
    {R"(SELECT * FROM employee)", R"([*] ,[employee])"},
    {R"(select e.* from employee e;)", R"([e.*] ,[employee]e)"},
    {R"(SELECT emp_id, emp_name FROM employee WHERE dept_id = 10)",
     R"([emp_id][emp_name] ,[employee] W&[dept_id]=[10])"},
    {R"(SELECT DISTINCT city, country FROM customer ORDER BY country, city DESC)",
     R"(![city][country] ,[customer] O[country][city]-)"},
    {R"(SELECT emp_name AS name, salary * 12 AS yearly FROM employee)",
     R"([emp_name]name[salary * 12]yearly ,[employee])"},
    {R"(SELECT emp_name name, (salary) pay, count(*) n FROM employee GROUP BY emp_name, salary)",
     R"([emp_name]name[(salary)]pay[count(*)]n ,[employee] G[emp_name][salary])"},
    {R"(SELECT "Größe in cm", "a ""b""" FROM "Käufer und Kunden" AS "K 1" WHERE "K 1"."Straße" = )"
     R"('Süd')",
     R"(["Größe in cm"]["a ""b"""] ,["Käufer und Kunden"]"K 1" W&["K 1"."Straße"]=['Süd'])"},
    {R"(SELECT `order`, `from` FROM `group` WHERE `where` = 1)",
     R"([`order`][`from`] ,[`group`] W&[`where`]=[1])"},
    {R"(SELECT t.order, t.end, f(a, b) FROM t)", R"([t.order][t.end][f(a, b)] ,[t])"},
    {R"(SELECT 'select a from b where c', 'it''s' AS "from" FROM t WHERE x = 'a AND b OR c')",
     R"(['select a from b where c']['it''s']"from" ,[t] W&[x]=['a AND b OR c'])"},
    {R"(SELECT hr.employee.emp_name FROM hr.employee WHERE hr.employee.emp_id = :id)",
     R"([hr.employee.emp_name] ,[hr.employee] W&[hr.employee.emp_id]=[:id])"},
    {R"(SELECT a.x, b.y FROM sales.orders a, sales.items b WHERE a.id = b.id AND b.qty > 5)",
     R"([a.x][b.y] ,[sales.orders]a,[sales.items]b W&[a.id]=[b.id]&[b.qty]>[5])"},
    {R"(SELECT d.dept_name, e.emp_name FROM department d JOIN employee e ON e.dept_id = d.dept_id)",
     R"([d.dept_name][e.emp_name] ,[department]d+[employee]e&[e.dept_id]=[d.dept_id])"},
    {R"(SELECT * FROM a INNER JOIN b ON a.x = b.x LEFT OUTER JOIN c ON c.y = b.y AND c.z <> 0)",
     R"([*] ,[a]+[b]&[a.x]=[b.x]<[c]&[c.y]=[b.y]&[c.z]<>[0])"},
    {R"(SELECT * FROM a RIGHT JOIN b ON a.x = b.x)", R"([*] ,[a]>[b]&[a.x]=[b.x])"},
    {R"(SELECT * FROM a FULL OUTER JOIN b ON (a.x = b.x OR a.y = b.y))",
     R"([*] ,[a]*[b]&[(a.x = b.x OR a.y = b.y)][])"},
    {R"(SELECT * FROM a CROSS JOIN b)", R"([*] ,[a]+[b])"},
    {R"(SELECT * FROM a, b LEFT JOIN c ON b.x = c.x WHERE a.x = b.x)",
     R"([*] ,[a],[b]<[c]&[b.x]=[c.x] W&[a.x]=[b.x])"},
    {R"(SELECT name FROM t WHERE born BETWEEN :from_date AND :to_date AND name LIKE :pattern)",
     R"([name] ,[t] W&[born]BETWEEN[:from_date AND :to_date]&[name]LIKE[:pattern])"},
    {R"(SELECT name FROM t WHERE born NOT BETWEEN 1 AND 2 OR name NOT LIKE 'A%' ESCAPE '\')",
     R"([name] ,[t] W&[born]NOT BETWEEN[1 AND 2]|[name]NOT LIKE['A%' ESCAPE '\'])"},
    {R"(SELECT name FROM t WHERE id IN (1, 2, 3) AND dept NOT IN (SELECT id FROM closed WHERE y = 1 )"
     R"(UNION SELECT 7))",
     R"([name] ,[t] W&[id]IN[(1, 2, 3)]&[dept]NOT IN[(SELECT id FROM closed WHERE y = 1 UNION )"
     R"(SELECT 7)])"},
    {R"(SELECT name FROM t WHERE note IS NULL AND photo IS NOT NULL)",
     R"([name] ,[t] W&[note]IS NULL[]&[photo]IS NOT NULL[])"},
    {R"(SELECT name FROM t WHERE (a = 1 OR b = 2) AND c >= 3)",
     R"([name] ,[t] W&[(a = 1 OR b = 2)][]&[c]>=[3])"},
    {R"(SELECT name FROM t WHERE NOT a = 1 AND EXISTS (SELECT 1 FROM u WHERE u.id = t.id))",
     R"([name] ,[t] W&[NOT a = 1][]&[EXISTS (SELECT 1 FROM u WHERE u.id = t.id)][])"},
    {R"(SELECT name FROM t WHERE upper(name) = upper(:name) AND length(trim(name)) > 0)",
     R"([name] ,[t] W&[upper(name)]=[upper(:name)]&[length(trim(name))]>[0])"},
    {R"(SELECT name FROM t WHERE a=-1 AND b<>-2 AND c<=+3 AND d!=4)",
     R"([name] ,[t] W&[a]=[-1]&[b]<>[-2]&[c]<=[+3]&[d]!=[4])"},
    {R"(SELECT name FROM t WHERE a || ' ' || b = 'x y' AND data->>'kind' = 'k')",
     R"([name] ,[t] W&[a || ' ' || b]=['x y']&[data->>'kind']=['k'])"},
    {R"(SELECT CASE WHEN sex = 'F' AND age > 3 THEN 'Ms' ELSE 'Mr' END AS title, emp_name FROM )"
     R"(employee)",
     R"([CASE WHEN sex = 'F' AND age > 3 THEN 'Ms' ELSE 'Mr' END]title[emp_name] ,[employee])"},
    {R"(SELECT CASE status WHEN 'A' THEN 1 END s, CASE WHEN a IS NULL THEN 0 END FROM t WHERE CASE )"
     R"(WHEN a = 1 THEN b END = 2)",
     R"([CASE status WHEN 'A' THEN 1 END]s[CASE WHEN a IS NULL THEN 0 END] ,[t] W&[CASE WHEN a = 1 )"
     R"(THEN b END]=[2])"},
    {R"(SELECT dept_id, sum(salary) AS total FROM employee GROUP BY dept_id HAVING sum(salary) > )"
     R"(100000 AND count(*) >= 2 ORDER BY 2 DESC)",
     R"([dept_id][sum(salary)]total ,[employee] G[dept_id] H&[sum(salary)]>[100000]&[count(*)]>=[2] )"
     R"(O[2]-)"},
    {R"(SELECT extract(year FROM order_date) AS y, sum(q) FROM o GROUP BY extract(year FROM )"
     R"(order_date))",
     R"([extract(year FROM order_date)]y[sum(q)] ,[o] G[extract(year FROM order_date)])"},
    {R"(SELECT substring(name FROM 1 FOR 3), cast(x AS decimal(10, 2)) AS d FROM t)",
     R"([substring(name FROM 1 FOR 3)][cast(x AS decimal(10, 2))]d ,[t])"},
    {R"(SELECT sum(x) OVER (PARTITION BY y ORDER BY z) AS running, rank() OVER w FROM t)",
     R"([sum(x) OVER (PARTITION BY y ORDER BY z)]running[rank() OVER w] ,[t])"},
    {R"(SELECT sum(x) OVER (ORDER BY z) running FROM t)", R"([sum(x) OVER (ORDER BY z)]running ,[t])"},
    {R"(SELECT a FROM t ORDER BY lower(a) ASC, b DESC LIMIT 10 OFFSET 20)",
     R"([a] ,[t] O[lower(a)][b]- LLIMIT 10 OFFSET 20)"},
    {R"(SELECT a FROM t OFFSET 5 ROWS FETCH NEXT 10 ROWS ONLY)",
     R"([a] ,[t] LOFFSET 5 ROWS FETCH NEXT 10 ROWS ONLY)"},
    {R"(SELECT a FROM t WHERE x = ? FOR UPDATE)", R"([a] ,[t] W&[x]=[?] LFOR UPDATE)"},
    {R"(SELECT a FROM t ORDER BY b NULLS LAST, c COLLATE nocase DESC)",
     R"([a] ,[t] O[b NULLS LAST][c COLLATE nocase]-)"},
    {R"(SELECT a IS NULL, NOT b, DATE '2024-01-01', x COLLATE nocase, a ISNULL FROM t)",
     R"([a IS NULL][NOT b][DATE '2024-01-01'][x COLLATE nocase][a ISNULL] ,[t])"},
    {R"(SELECT x::text, y::date AS d FROM t WHERE z::int = :n)",
     R"([x::text][y::date]d ,[t] W&[z::int]=[:n])"},
    {R"(SELECT e.emp_name, m.emp_name AS boss FROM employee e, department d, employee m WHERE )"
     R"(e.dept_id = d.dept_id AND d.manager_id = m.emp_id ORDER BY e.emp_name)",
     R"([e.emp_name][m.emp_name]boss ,[employee]e,[department]d,[employee]m )"
     R"(W&[e.dept_id]=[d.dept_id]&[d.manager_id]=[m.emp_id] O[e.emp_name])"},
    {R"(SELECT p.category, sum(i.quantity * i.unit_price) FROM product p JOIN sales_order_item i ON )"
     R"(i.product_id = p.product_id JOIN sales_order o ON o.order_id = i.order_id WHERE )"
     R"(o.order_date >= :since GROUP BY p.category)",
     R"([p.category][sum(i.quantity * i.unit_price)] )"
     R"(,[product]p+[sales_order_item]i&[i.product_id]=[p.product_id]+[sales_order]o&[o.order_id]=[i)"
     R"(.order_id] W&[o.order_date]>=[:since] G[p.category])"},
    {R"(SELECT coalesce(phone, '-') phone FROM customer WHERE (country, city) = ('DE', 'Köln'))",
     R"([coalesce(phone, '-')]phone ,[customer] W&[(country, city)]=[('DE', 'Köln')])"},
    {R"(SELECT (SELECT max(x) FROM u) AS m, t.y FROM t)", R"([(SELECT max(x) FROM u)]m[t.y] ,[t])"},
    {R"(SELECT  a ,b  FROM	t  WHERE  a  =  1)", R"([a][b] ,[t] W&[a]=[1])"},
    {R"(SELECT nr AS "Nr. ""1""" FROM t WHERE kürzel = 'Ä')", R"([nr]"Nr. ""1""" ,[t] W&[kürzel]=['Ä'])"},
    {R"(SELECT a FROM t WHERE a = ANY (ARRAY[1, 2]) AND b[1] > 0)",
     R"([a] ,[t] W&[a]=[ANY (ARRAY[1, 2])]&[b[1]]>[0])"},
    {R"(SELECT a FROM t WHERE name = :name OR :name IS NULL)",
     R"([a] ,[t] W&[name]=[:name]|[:name]IS NULL[])"},
    {R"(SELECT a FROM t WHERE a <-> b < 5)", R"([a] ,[t] W&[a <-> b]<[5])"},
};
constexpr const char* kLeftAlone[] = {
    R"(SELECT a FROM t -- all of them)",
    R"(SELECT /* ids */ a FROM t)",
    R"(SELECT a FROM t UNION ALL SELECT b FROM u)",
    R"(WITH x AS (SELECT 1 AS a) SELECT a FROM x)",
    R"(SELECT a FROM (SELECT b AS a FROM u) v)",
    R"(SELECT a FROM t JOIN u USING (id))",
    R"(SELECT a FROM t NATURAL JOIN u)",
    R"(SELECT a FROM t JOIN u JOIN v ON u.x = v.x ON t.x = u.x)",
    R"(SELECT a FROM t JOIN (u JOIN v ON u.x = v.x) ON t.x = u.x)",
    R"(SELECT a FROM t, u RIGHT JOIN v ON u.x = v.x)",
    R"(SELECT TOP 10 a FROM t)",
    R"(SELECT DISTINCT ON (a) a, b FROM t)",
    R"(SELECT a INTO new_t FROM t)",
    R"(SELECT a FROM generate_series(1, 3) a)",
    R"(SELECT a FROM t TABLESAMPLE system (10))",
    R"(SELECT a IS DISTINCT FROM b FROM t)",
    R"(SELECT a FROM t GROUP BY a WINDOW w AS (ORDER BY a))",
    R"(SELECT 1)",
    R"(SELECT a, FROM t)",
    R"(SELECT a FROM t WHERE)",
    R"(SELECT a FROM t; DELETE FROM t)",
    R"(SELECT a FROM t WHERE x = 'open)",
    R"(SELECT a FROM t WHERE (x = 1)",
    R"(UPDATE t SET a = 1)",
};
// clang-format on

TEST(Select, ReadsWhatPeopleWrite) {
    for (const auto& [sql, parts] : kCases) {
        const auto select = kxdbReadSelect(sql);
        EXPECT_EQ(select ? PartsOf(*select) : "", parts) << sql;
    }
    for (const char* sql : kLeftAlone) EXPECT_FALSE(kxdbReadSelect(sql)) << sql;
}

TEST(Select, TakesNoOptionForAColumn) {
    const KX_DBDIALECT mySql{KX_DBDIALECT::MYSQL};
    const std::string sql = "SELECT STRAIGHT_JOIN SQL_NO_CACHE a, b FROM t";
    const auto parts = kxdbSplitSelect(sql, mySql);
    ASSERT_TRUE(parts);
    EXPECT_EQ(parts->items, (std::vector<std::string_view>{"a", "b "}));
    EXPECT_FALSE(kxdbReadSelect(sql, mySql));
    EXPECT_EQ(kxdbReadSelect("SELECT sql_cache FROM t").value().columns[0].expression, "sql_cache");
}

// ---- Whatever parts a person puts together are read back as these ----

using Random = std::mt19937;

template <std::size_t N>
const char* Any(Random& random, const char* const (&texts)[N]) {
    return texts[random() % N];
}

constexpr const char* kExpressions[] = {"a",
                                        "e.name",
                                        "\"Straße 1\".\"from\"",
                                        "sum(x, 'where (')",
                                        "CASE WHEN a = 1 OR b < 2 THEN 'x' END",
                                        "a->>'k' || -1",
                                        "(SELECT 1 FROM t WHERE a = 1)",
                                        ":arg",
                                        "f(x) OVER (ORDER BY y)"};

KX_CONDITIONS AnyConditions(Random& random, unsigned least) {
    constexpr const char* kComparisons[] = {"=", "<>", ">=", "LIKE", "NOT IN", "BETWEEN", "IS NULL", ""};
    KX_CONDITIONS conditions;
    for (unsigned left = least + random() % 3; left > 0; --left) {
        KX_CONDITION condition{Any(random, kExpressions), Any(random, kComparisons)};
        if (condition.comparison == "NOT IN")
            condition.right = "('a', 2)";
        else if (condition.comparison == "BETWEEN")
            condition.right = "1 AND :to";
        else if (condition.comparison.empty())
            condition.left = "NOT (a = 1 AND b = 2)";
        else if (condition.comparison != "IS NULL")
            condition.right = Any(random, kExpressions);
        condition.isOr = !conditions.empty() && random() % 2;
        conditions.push_back(condition);
    }
    return conditions;
}

KX_SELECT AnySelect(Random& random) {
    constexpr const char* kAliases[] = {"", "n", "\"a b\"", "größe"};
    constexpr const char* kTables[] = {"t", "hr.employee", "\"My \"\"Table\"\"\"", "`order`"};
    KX_SELECT select{.isDistinct = random() % 2 == 0};
    for (unsigned left = 1 + random() % 4; left > 0; --left)
        select.columns.push_back({Any(random, kExpressions), Any(random, kAliases)});
    const bool isJoined = random() % 2;
    for (unsigned left = 1 + random() % 4; left > 0; --left) {
        KX_SELECT::Table table{Any(random, kTables), Any(random, kAliases)};
        if (isJoined && !select.tables.empty()) {
            table.isJoined = true;
            table.keeps = static_cast<KX_KEEPS>(random() % 4);
            table.on = AnyConditions(random, table.keeps == KX_KEEPS::NONE ? 0 : 1);
        }
        select.tables.push_back(table);
    }
    select.where = AnyConditions(random, 0);
    select.having = AnyConditions(random, 0);
    for (unsigned left = random() % 3; left > 0; --left) {
        select.group.push_back(Any(random, kExpressions));
        select.order.push_back({Any(random, kExpressions), random() % 2 == 0});
    }
    if (random() % 3 == 0) select.limit = "LIMIT 5";
    return select;
}

TEST(Select, ComesBackAsItWasWritten) {
    Random random(1);
    for (int round = 0; round < 1000; ++round) {
        const KX_SELECT select = AnySelect(random);
        const std::string sql = kxdbWriteSelect(select);
        const auto read = kxdbReadSelect(sql);
        ASSERT_TRUE(read) << sql;
        ASSERT_EQ(*read, select) << sql << '\n' << PartsOf(*read) << '\n' << PartsOf(select);
    }
}

// ---- Joining in another way brings the same rows ----

// Words of SQL may be called like columns: only those that stand for a value are one.
TEST(Select, TellsWhichColumnsAnExpressionNames) {
    constexpr std::pair<const char*, const char*> kNamed[] = {
        {"sum(a) + t.b * 2", "a t.b "},
        {"CASE WHEN a > 1 THEN 'b' ELSE c END", "a c "},
        {"cast(a AS date) || b COLLATE nocase", "a b "},
        {"a::date - interval '1' day > date '2024-05-31'", "a "},
        {"extract(year FROM a) + year", "a year "},
        {"sum(a) OVER (PARTITION BY b ORDER BY c DESC)", "a b c "},
        {"a = :b AND \"or\" IS NOT NULL", "a \"or\" "},
        {"(SELECT max(a) FROM b JOIN c ON c.d = e WHERE f = 1)", "a c.d e f "},
    };
    for (const auto& [expression, names] : kNamed) {
        std::string found;
        for (const KX_NAMEDCOLUMN& named : kxdbColumnsNamedIn(expression, {KX_DBDIALECT::POSTGRES}))
            found.append(named.text) += ' ';
        EXPECT_EQ(found, names) << expression;
    }
}

TEST(Select, JoinedTablesBringTheSameRows) {
    const TemporaryFolder folder;
    KX_TRANSACTION db;
    ASSERT_TRUE(kxvmDbConnect(db, {.database = (folder / "joins.db").string(), .create = true}));
    const auto rowsOf = [&](const std::string& sql) {
        EXPECT_TRUE(kxvmDbPrepare(db, sql) && kxvmDbExecute(db)) << sql << '\n' << db.errorText;
        std::vector<std::string> rows;
        for (KX_DBROW row; kxvmDbFetch(db, row);) {
            std::string& text = rows.emplace_back();
            for (const KX_DBVALUE& value : row) {
                const auto* const number = std::get_if<std::int64_t>(&value);
                text += number ? std::to_string(*number) + ' ' : "- ";
            }
        }
        std::ranges::sort(rows);
        return rows;
    };
    const std::string names[] = {"a", "b", "c", "d"};
    for (const std::string& name : names) {
        rowsOf("CREATE TABLE " + name + " (x INTEGER, y INTEGER)");
        rowsOf("INSERT INTO " + name + " VALUES (1, 1), (2, NULL), (NULL, 1), (" +
               std::to_string(name[0] - 'a') + ", 3)");
    }
    Random random(1);
    const auto column = [&] { return names[random() % 4] + (random() % 2 ? ".x" : ".y"); };
    std::size_t rows = 0;
    for (int round = 0; round < 300; ++round) {
        KX_SELECT select{.columns = {{"a.x"}, {"a.y"}, {"b.x"}, {"b.y"}, {"c.x"}, {"c.y"}, {"d.x"}, {"d.y"}}};
        for (const std::string& name : names) {
            KX_SELECT::Table table{name};
            table.isJoined = !select.tables.empty() && random() % 3 == 0;
            if (table.isJoined) {
                table.keeps = random() % 2 ? KX_KEEPS::BEFORE : KX_KEEPS::NONE;
                table.on = {{select.tables.back().name + ".x", "=", name + ".x"}};
            }
            select.tables.push_back(table);
        }
        for (int i = 0; i < 3; ++i)
            select.where.push_back(
                {column(), "=", random() % 4 ? column() : "1", i > 0 && random() % 8 == 0});
        KX_SELECT joined = select;
        kxdbJoinTables(joined);
        const auto expected = rowsOf(kxdbWriteSelect(select));
        rows += expected.size();
        ASSERT_EQ(rowsOf(kxdbWriteSelect(joined)), expected) << kxdbWriteSelect(select) << '\n'
                                                             << kxdbWriteSelect(joined);
    }
    EXPECT_GT(rows, 1000u);
}

}  // namespace
