// What tells the type of an argument.
#include "database/argument_types.h"

#include <gtest/gtest.h>

namespace {

// A statement with the parameter :x, and the query expected to yield values of the type that :x is
// compared with.
struct Case {
    const char* sql;
    const char* read;  // the innermost one; empty: nothing tells
    // True where :x alone fills the parentheses, as in `IN (:x)`; in `IN (1, :x)` it is one value
    // among others.
    bool isList = false;
};
// The other side of the comparison becomes the column of a new SELECT over the same FROM. In a
// UNION just the branch around :x counts. A WITH clause is kept because the FROM may need its
// names, and a :x inside it turns into NULL, so that the read needs no value. Two parameters
// facing each other tell nothing, and a ':x' in quotes is no parameter.
const Case kCases[] = {
    {"SELECT a FROM t WHERE b > :x", "SELECT b FROM t"},
    {"SELECT a FROM t WHERE :x <= upper(b) AND c = 1", "SELECT upper(b) FROM t"},
    {"SELECT a FROM t WHERE a = 1 AND t.b BETWEEN :w AND :x", "SELECT t.b FROM t"},
    {"SELECT a FROM t WHERE b NOT IN (:x) OR c", "SELECT b FROM t", true},
    {"SELECT a FROM t WHERE b IN (1, :x)", "SELECT b FROM t"},
    {"SELECT a FROM t WHERE b = :w AND (c + 1) * 2 <> coalesce(:x, 0)", "SELECT (c + 1) * 2 FROM t"},
    {"SELECT a FROM t WHERE b LIKE :x", ""},
    {"SELECT :x FROM t WHERE b = 1", ""},
    {"SELECT a FROM t WHERE :x = :w", ""},
    {"SELECT a FROM t WHERE :x IS NULL OR b = :x", "SELECT b FROM t"},
    {"SELECT a FROM t LIMIT :x", "SELECT 1"},
    {"SELECT a FROM t -- all\nUNION ALL SELECT c FROM u WHERE d = :x ORDER BY 1", "SELECT d FROM u"},
    {"SELECT a FROM t WHERE b = :x UNION SELECT c FROM u WHERE e = 1", "SELECT b FROM t"},
    {"WITH k AS (SELECT a FROM t WHERE b = :x) SELECT a FROM k",
     "WITH k AS (SELECT a FROM t WHERE b = NULL) SELECT b FROM t"},
    {"WITH k AS (SELECT a FROM t) SELECT a FROM k WHERE a < :x",
     "WITH k AS (SELECT a FROM t) SELECT a FROM k"},
    {"SELECT a FROM (SELECT a, sum(b) AS n FROM t GROUP BY a) s WHERE s.n >= :x",
     "SELECT s.n FROM (SELECT a, sum(b) AS n FROM t GROUP BY a) s"},
    {"SELECT a FROM t WHERE EXISTS (SELECT 1 FROM u WHERE t.b = :x)", "SELECT t.b FROM u"},
    {"SELECT a FROM t WHERE b = ':x' AND c = :x", "SELECT c FROM t"},
};

TEST(Compared, IsWhatStandsOnTheOtherSide) {
    for (const Case& each : kCases) {
        const KX_COMPARED compared = kxdbComparedWith(each.sql, ":x");
        // front() must not be called on an empty list.
        const std::string read = compared.reads.empty() ? "" : compared.reads.front();
        // Trailing blanks don't count. For an empty read, find_last_not_of gives npos, and adding
        // 1 wraps to 0, which leaves an empty text.
        EXPECT_EQ(read.substr(0, read.find_last_not_of(' ') + 1), each.read) << each.sql;
        EXPECT_EQ(compared.isList, each.isList) << each.sql;
    }
    // Half of it is there while somebody types.
    for (const Case& each : kCases)
        for (std::string sql = each.sql; !sql.empty(); sql.pop_back()) kxdbComparedWith(sql, ":x");
    // The parenthesis never closes, so there is no complete other side to read.
    EXPECT_TRUE(kxdbComparedWith("SELECT a FROM t WHERE :x = (b", ":x").reads.empty());
    const KX_COMPARED outer =
        kxdbComparedWith("SELECT a FROM t WHERE EXISTS (SELECT 1 FROM u WHERE t.b = :x)", ":x");
    // Innermost first: reads[0] asks u, and reads[1] the SELECT around it, since t.b may belong to
    // either. The assertion also guards the index below.
    ASSERT_EQ(outer.reads.size(), 2u);
    EXPECT_EQ(outer.reads[1].substr(0, 15), "SELECT t.b FROM");
}

// A day without a time stands for its midnight. With `t.b <= :x` a row from 09:30 of that day
// would be missed, so the comparison is reported; `t.b < :x` and `t.b >= :x` are right with
// midnight as it is.
TEST(Compared, ByTimesWhereADayWouldBeItsMidnight) {
    // Swapped sides mirror the operator: `:x >= t.b` counts like `t.b <= :x`. Of BETWEEN only the
    // upper end matters. Plain parentheses around :x change nothing, but once a function or `||`
    // has worked on it, it is no longer a bare day.
    constexpr std::pair<const char*, bool> kConditions[] = {
        {"t.b <= :x", true},
        {"t.b > :x", true},
        {"t.b = :x", true},
        {"t.b <> :x", true},
        {"t.b < :x", false},
        {"t.b >= :x", false},
        {":x >= t.b", true},
        {":x < t.b", true},
        {":x <= t.b", false},
        {":x > t.b", false},
        {"t.b IN (:x)", true},
        {"t.b BETWEEN :w AND :x", true},
        {"b IS :x", false},
        {"t.b BETWEEN :x AND :w", false},
        {"t.b >= :x AND t.b <= :x", true},
        {"t.b IN (:w, :x)", true},
        {"if(t.b <= (:x), 1, 0)", true},
        {"t.b <= date(:x, '+1 day')", false},
        {"t.b BETWEEN :w AND date(:x, '+1 day')", false},
        {"concat(:x, ' 23:59:59') >= t.b", false},
        {"t.b <= :x || ' 23:59:59'", false},
    };
    for (const auto& [condition, isByTimes] : kConditions) {
        // The condition in front shows that the side found starts after the AND and doesn't take
        // in `c = 1`.
        const auto sides =
            kxdbComparedByTimes("SELECT a FROM t WHERE c = 1 AND " + std::string(condition), ":x");
        // Comparing the whole list also catches doubles: `t.b >= :x AND t.b <= :x` must name t.b
        // once, for its second half.
        EXPECT_EQ(sides, isByTimes ? std::vector<std::string>{"t.b"} : std::vector<std::string>())
            << condition;
    }
}

}  // namespace
