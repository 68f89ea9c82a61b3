#include <gtest/gtest.h>

#include "database/requoting.h"
#include "database/sql_text.h"

namespace {

constexpr KX_DBDIALECT kSqlite{KX_DBDIALECT::SQLITE}, kPostgres{KX_DBDIALECT::POSTGRES},
    kMySql{KX_DBDIALECT::MYSQL, true, true}, kPlainMySql{KX_DBDIALECT::MYSQL, false, false};

// What "?" stands for differs by what the database takes for a text, a name or a comment.
TEST(Words, StandWhereTheDatabaseReadsThem) {
    const struct {
        KX_DBDIALECT dialect;
        const char* sql;
        const char* replaced;
    } cases[] = {
        {kMySql, R"('it\'s' :v ')", R"('it\'s' ? ')"},
        {kMySql, R"("a\"b" :v ')", R"("a\"b" ? ')"},
        {kMySql, "# it's\n:v", "# it's\n?"},
        {kMySql, "1--1 :v", "1--1 ?"},
        {kMySql, "1-- :v\n:w", "1-- :v\n?"},
        {kMySql, ":no#1 = :v", "? = ?"},
        {kMySql, "`a``:v` :v", "`a``:v` ?"},
        {kPlainMySql, R"('C:\' :v)", R"('C:\' ?)"},
        {kPlainMySql, R"("a\" :v)", R"("a\" ?)"},
        {kPostgres, R"('C:\' || :v)", R"('C:\' || ?)"},
        {kPostgres, R"(E'it\'s' :v)", R"(E'it\'s' ?)"},
        {kPostgres, "e'a'\n'\\':v' :v", "e'a'\n'\\':v' ?"},
        {kPostgres, "note'\\' :v", "note'\\' ?"},
        {kPostgres, "$$it's$$ :v $a$ :v $$ $a$", "$$it's$$ ? $a$ :v $$ $a$"},
        {kPostgres, "a$$ :v", "a$$ ?"},
        {kPostgres, "/* /* */ :v */ :v", "/* /* */ :v */ ?"},
        {kPostgres, "-- :v\r:v", "-- :v\r?"},
        {kPostgres, R"(a ? 'b' AND a ?| :v AND :v?'c')", R"(a ?? 'b' AND a ??| ? AND ? ??'c')"},
        {kSqlite, "[a:v'] :v", "[a:v'] ?"},
        {kSqlite, "/* /* */ :v", "/* /* */ ?"},
    };
    for (const auto& each : cases)
        EXPECT_EQ(kxdbReplaceArguments(each.sql, each.dialect, [](auto) { return "?"; }), each.replaced);
    EXPECT_EQ(kxdbPlaceholderCount(R"(a ?? 'b' AND c = ?)", kPostgres), 1u);
}

TEST(Words, GetTheQuotesOfTheirDatabase) {
    const struct {
        KX_DBDIALECT dialect;
        const char* sql;
        const char* own;
        bool isSure;
    } cases[] = {
        {kPostgres, R"(SELECT o.`id`, `a"b``c` FROM o WHERE x = '`'))",
         R"(SELECT o."id", "a""b`c" FROM o WHERE x = '`'))", true},
        {kMySql, R"(SELECT "order"."Größe" FROM "order" WHERE a = '"')",
         "SELECT `order`.`Größe` FROM `order` WHERE a = '\"'", true},
        {kMySql, R"(SELECT `a`, "b" FROM t)", R"(SELECT `a`, "b" FROM t)", true},
        {kMySql, R"(SELECT a FROM t WHERE b = "it's")", R"(SELECT a FROM t WHERE b = "it's")", true},
        {kMySql, R"(SELECT "Größe" FROM t)", "SELECT `Größe` FROM t", false},
        {kMySql, R"(SELECT a FROM t ORDER BY "Größe")", "SELECT a FROM t ORDER BY `Größe`", false},
        {kPlainMySql, R"(SELECT "a" FROM t)", R"(SELECT "a" FROM t)", true},
    };
    for (const auto& each : cases) {
        const KX_DBSPELLING spelling = kxdbInOwnQuotes(each.sql, each.dialect);
        EXPECT_EQ(spelling.sql, each.own);
        EXPECT_EQ(spelling.isSure, each.isSure) << each.sql;
    }
}

}  // namespace
