// Expressions that a person writes in a dialog: checked while there is no compiled object, only its columns
// and names. Also the list of functions that such dialogs offer.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/expression/expression.h"

// Retrieval arguments. Type codes: 1 number, 3 string, 5 datetime, 7 date, 9 time; the next even number
// is the list of that type.
struct PZV_ARGLIST {
    struct Entry {
        std::string name;
        std::uint8_t type = 0;
        bool operator==(const Entry&) const = default;
    };
    std::vector<Entry> entries;
    bool operator==(const PZV_ARGLIST&) const = default;
};

struct PZV_NAMEENTRY {
    std::string name;  // lower case
    std::uint16_t nameClass = 0;
    std::uint16_t extra = 0;  // the result type of a computed field
};
inline constexpr std::uint16_t kComputedNameClass = 2;
using PZV_NAMETABLE = std::unordered_map<std::string, PZV_NAMEENTRY>;

struct PZV_EXPRREQUEST {
    struct Column {
        std::uint8_t type = 0;
        std::string name;  // empty: the column is only known as #n
        std::uint32_t length = 0;
    };
    std::string text;
    std::uint16_t groupCount = 0;
    std::uint8_t resultType = 0;  // out, after success
    const PZV_NAMETABLE* names = nullptr;
    const PZV_ARGLIST* arguments = nullptr;
    std::string error;  // out, after failure
    std::vector<Column> columns;
};

// Checks the request's text: 1 when it is valid, else 0.
int zveParseExpression(PZV_EXPRREQUEST& request);
int zveParseCondition(PZV_EXPRREQUEST& request);
// The texts of a list separated by commas, or nothing when one of them is invalid.
std::optional<std::vector<std::string>> zveParseExpressionList(PZV_EXPRREQUEST& request);

// Adds the function texts that an expression editor offers, ready to insert. The selector is a group's
// number (aggregates for that group), -3 (aggregates for a crosstab) or anything else (for all rows).
void zveFillFunctionList(const std::function<void(const std::string&)>& add, int selector);

namespace zve {
// What a retrieval argument's type code says; the index is handed on.
Reference argumentReference(std::uint8_t code, int index);
}  // namespace zve
