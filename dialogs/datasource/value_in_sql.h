// What a person types for a condition, as it stands in SQL.
#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "database/dialect.h"

constexpr std::string_view kConditionOperators[] = {
    "=", "<>", "<", "<=", ">", ">=", "LIKE", "NOT LIKE", "IN", "NOT IN", "BETWEEN", "IS NULL", "IS NOT NULL"};
constexpr std::span<const std::string_view> kColumnOperators = std::span(kConditionOperators).first(6);
constexpr std::span<const std::string_view> kValueOperators = std::span(kConditionOperators).first(7);

// A value as this person writes it, "31.12.2010" or "1.250,00", in the database's form. Nothing when it is
// none of the type.
std::optional<std::string> pzvValueInSql(const KX_TRANSACTION& transaction, KX_DBTYPE type,
                                         const std::string& text);

struct PZV_COMPARED {
    KX_DBTYPE type;                           // of what stands on the left
    std::string comparison;                   // "=", "IN", "BETWEEN" …
    const std::vector<std::string>& columns;  // that expressions may name
    bool wasExpression = false;               // what stood there before the person changed it
};
// Whether a text of SQL is more than values, a column or an argument.
bool pzvIsExpression(std::string_view text, KX_DBDIALECT dialect);
// The same behind a comparison, which takes lists and expressions as well: columns, arguments, calls and
// words of SQL stay as they are.
std::optional<std::string> pzvComparedInSql(const KX_TRANSACTION& transaction, const PZV_COMPARED& with,
                                            const std::string& text);
