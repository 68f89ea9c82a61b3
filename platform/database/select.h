// A SELECT as its parts, for whoever lets a person change them one by one. Each part is a text of SQL as it
// stands in the statement, names with their quotes: what nobody touches is written as it was read. A name
// that comes in anew passes through kxvmDbQuoteName first.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "database/dialect.h"

// "left comparison right"; without a comparison the left side is all of it, such as "(a = 1 OR b = 2)".
struct KX_CONDITION {
    std::string left;
    std::string comparison{};  // "=", "NOT LIKE", "IS NULL" …
    std::string right{};
    bool isOr = false;  // how it follows the one before
    bool operator==(const KX_CONDITION&) const = default;
};
using KX_CONDITIONS = std::vector<KX_CONDITION>;

// Which rows of two sides show that have no match on the other one.
enum class KX_KEEPS { NONE, BEFORE, OWN, BOTH };

struct KX_SELECT {
    struct Column {
        std::string expression;
        std::string alias{};
        bool operator==(const Column&) const = default;
    };
    struct Table {
        std::string name;  // with its owner
        std::string alias{};
        // How it follows those before it: behind a comma, or joined.
        bool isJoined = false;
        KX_KEEPS keeps = KX_KEEPS::NONE;
        KX_CONDITIONS on{};  // none: each row with each
        bool operator==(const Table&) const = default;

        // By which its columns know it: "e" of "hr.employee e", "employee" of "hr.employee".
        std::string_view shownName() const;
    };
    struct Order {
        std::string expression;
        bool isDescending = false;
        bool operator==(const Order&) const = default;
    };

    bool isDistinct = false;
    std::vector<Column> columns{};
    std::vector<Table> tables{};
    KX_CONDITIONS where{};
    std::vector<std::string> group{};
    KX_CONDITIONS having{};
    std::vector<Order> order{};
    std::string limit{};  // all from LIMIT, OFFSET, FETCH or FOR on
    bool operator==(const KX_SELECT&) const = default;
};

// Takes a SELECT apart. Nothing unless kxdbWriteSelect gives all of its words back: for unions, reads within
// FROM, comments …
std::optional<KX_SELECT> kxdbReadSelect(std::string_view sql, KX_DBDIALECT dialect = {});
std::string kxdbWriteSelect(const KX_SELECT& select);
KX_SELECT::Column kxdbReadColumn(std::string_view item, KX_DBDIALECT dialect = {});  // "expression AS name"
KX_CONDITIONS kxdbReadConditions(std::string_view conditions, KX_DBDIALECT dialect = {});
std::string kxdbConditionText(const KX_CONDITION& condition);

// The tables that a FROM clause reads, with their short names, also those in brackets and of texts that no
// KX_SELECT stands for. How they are joined isn't told.
std::vector<KX_SELECT::Table> kxdbTablesIn(std::string_view from, KX_DBDIALECT dialect = {});
// What a statement reads in brackets and gives a name: "(SELECT … FROM name) alias", or "alias AS (…)". The
// name is empty when that reads several tables.
std::vector<KX_SELECT::Table> kxdbNamedReadsIn(std::string_view sql, KX_DBDIALECT dialect = {});

// "table.column" as two names without quotes; nothing for any other expression.
struct KX_COLUMNNAME {
    std::string table;  // empty without one
    std::string column;
};
std::optional<KX_COLUMNNAME> kxdbReadColumnName(std::string_view expression, KX_DBDIALECT dialect = {});

// Changes the SELECT to one for the same rows in which every table is joined by its own conditions, which may
// have stood in WHERE: only so can it keep rows without a match.
void kxdbJoinTables(KX_SELECT& select, KX_DBDIALECT dialect = {});
