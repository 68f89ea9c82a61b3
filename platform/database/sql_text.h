// SQL statements as texts: what they want, and the parts of a SELECT.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "database/words.h"

std::size_t kxdbPlaceholderCount(std::string_view sql, KX_DBDIALECT dialect = {});
// Where a statement wants the value of an argument: ":name", with its colon.
std::vector<std::string_view> kxdbArguments(std::string_view sql, KX_DBDIALECT dialect = {});

// The statement with what `write` gives for each argument, such as "?". That is an operator of PostgreSQL,
// too: the operator is written as "??" from then on.
std::string kxdbReplaceArguments(std::string_view sql, KX_DBDIALECT dialect,
                                 const std::function<std::string(std::string_view name)>& write);

// A SELECT that gives no more than so many rows; any other statement as it is, and one that says so itself.
std::string kxdbWithRows(int most, std::string_view sql, KX_DBDIALECT dialect = {});
// So that it costs nothing.
std::string kxdbWithoutRows(std::string_view sql, KX_DBDIALECT dialect = {});

// Words between SELECT and its first item, such as DISTINCT.
bool kxdbIsSelectOption(std::string_view word, KX_DBDIALECT dialect = {});

struct KX_DBSELECT {
    std::string_view with;                // all that stands before it
    std::vector<std::string_view> items;  // of the result
    std::string_view from;                // empty without tables
};

// Takes a SELECT apart, of a union the first one; nothing for any other statement.
std::optional<KX_DBSELECT> kxdbSplitSelect(std::string_view sql, KX_DBDIALECT dialect = {});
// The others of a union, each as a statement of its own.
std::vector<std::string> kxdbUnitedWith(std::string_view sql, KX_DBDIALECT dialect = {});
// Whether it shows whatever columns its tables have: "*", "invoice.*".
bool kxdbHasStar(std::string_view select, KX_DBDIALECT dialect = {});
// For each column of the result the item that makes it; empty where a star hides which one that is.
std::vector<std::string_view> kxdbItemsOfColumns(const std::vector<std::string_view>& items,
                                                 std::size_t columns);

// The rows of a SELECT for which a condition holds, in the order that it gives them. The condition knows its
// columns as c1, c2 … and its placeholders come behind all others. `places`: which columns are wanted, from 1
// and in this order; all of them without any.
std::string kxdbRestrict(std::string_view select, const std::vector<KX_DBCOLUMN>& columns,
                         std::string_view condition, KX_DBDIALECT dialect = {},
                         std::vector<std::size_t> places = {});

// The reads in brackets among a statement's tables.
std::vector<std::string_view> kxdbInnerReads(std::string_view tables, KX_DBDIALECT dialect = {});
// Whether an expression makes one value of many rows, as "sum(x)" does; "max(x, y)" takes two of one row.
bool kxdbIsTotal(std::string_view expression, KX_DBDIALECT dialect = {});
// How many decimals "round(x, 2)" or "cast(x AS decimal(8, 2))" asks for, or a total of such values; 0:
// nobody says it.
std::uint32_t kxdbRoundedTo(std::string_view expression, KX_DBDIALECT dialect = {});
// A view's definition without its head.
std::string_view kxdbReadOfView(std::string_view definition, KX_DBDIALECT dialect = {});
