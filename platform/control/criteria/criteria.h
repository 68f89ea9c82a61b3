// What a person asks of the rows before they are retrieved: as it is typed, as an object keeps it, and as the
// database is asked for it.
#pragma once

#include "control/data/retrieval_statement.h"
#include "database/cursor.h"
#include "engine/iterator/iterator.h"

namespace control {

// How a person writes what a column shall be.
enum class Entry {
    Free,    // as a text
    Styled,  // the same in the column's own field
    Listed,  // the same, or as one of the values that the field knows
    Chosen,  // as a value, the only one that the column's field takes
};

// A column of a SELECT, as it can be asked for.
struct AskedColumn {
    int place = 0;   // in the result, from 1
    int number = 0;  // in the table of the object that is shown
    std::string name;
    zve::Type type = zve::Type::String;
    std::string picture{};  // in which the person sees it
    std::string mask{};     // of texts, which may be stored with its signs or without them
    Entry entry = Entry::Free;
    bool isPrompted = false;  // before each retrieval
    bool onlyEqual = false;   // takes a value, and no comparison
};
// The columns that a person can ask for; none when the rows don't come from a SELECT.
std::vector<AskedColumn> AskedColumns(const ZVE_OBJECT& object);

struct Condition {
    int place = 0;
    std::string comparison;  // in SQL
    zve::Value value{};
    std::string name{};                   // of the report around, which gives the value instead
    std::vector<zve::Value> namesakes{};  // any of them will do: people see one name for all
    std::string title{};                  // all that was typed, where it may as well be a text: "Like Water"
};
// A row is wanted when it fulfils all of one line. No lines: every row is wanted.
using Criteria = std::vector<std::vector<Condition>>;

// What is typed for a column: "Research", "> 5000", "A%", ">= 10 and < 20", or ":name" where there is a
// report around.
struct TypedConditions {
    std::vector<Condition> conditions;
    std::string problem;  // one sentence when it can't be read
};
TypedConditions ReadConditions(const AskedColumn& column, std::string_view text, bool takesNames);
std::string TextOfConditions(const AskedColumn& column, const std::vector<Condition>& line);

// As a nested report keeps them: `dept_id = :dept_id and emp_name like "A%" or salary > "5000"`.
std::string CriteriaText(const std::vector<AskedColumn>& columns, const Criteria& criteria);
std::optional<Criteria> ParseCriteria(const std::vector<AskedColumn>& columns, std::string_view text);

// Opens the read of an object's rows. Null, and why, when that can't be done. Whoever reads an object again
// and again keeps what its SELECT gives in `known`: servers take their time to tell.
KX_DBCURSOROWNER OpenRows(KX_TRANSACTION& transaction, const ZVE_OBJECT& object,
                          const std::vector<zve::Value>& arguments, const std::vector<Criteria>& criteria,
                          std::string& error, std::vector<KX_DBCOLUMN>* known = nullptr);

}  // namespace control
