// What a person types for a condition, as it stands in SQL.
#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "database/comparing.h"
#include "database/dialect.h"

constexpr std::string_view kConditionOperators[] = {
    "=", "<>", "<", "<=", ">", ">=", "LIKE", "NOT LIKE", "IN", "NOT IN", "BETWEEN", "IS NULL", "IS NOT NULL"};
constexpr std::span<const std::string_view> kColumnOperators = std::span(kConditionOperators).first(6);
constexpr std::span<const std::string_view> kValueOperators = std::span(kConditionOperators).first(7);

// A value as this person writes it, "31.12.2010" or "1.250,00", in the database's form. Nothing when it is
// none of the type.
std::optional<std::string> pzvValueInSql(const KX_TRANSACTION& transaction, KX_DBTYPE type,
                                         const std::string& text);
// What people read then.
std::string pzvNoValueInSql(const std::string& text, const std::string& column, KX_DBTYPE type,
                            const std::string& comparison);

// What a condition with such a value finds shows it: what stands on the left may have to change for that, and
// a day among moments takes two conditions. Nothing when the text is no value of the column.
std::optional<std::string> pzvConditionInSql(const KX_TRANSACTION& transaction, KX_DBASKED asked,
                                             const std::string& text);

// The same for what people type behind any comparison: "1/1/2024 and 1/31/2024". Empty where "column
// comparison value" says all of it, or other things than values are typed.
std::string pzvSpelledOut(const KX_TRANSACTION& transaction, const KX_DBASKED& asked,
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
