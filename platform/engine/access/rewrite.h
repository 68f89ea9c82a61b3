// Changes names and numbers that expressions use, and follows columns wherever an object refers to them.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/expression/lexer.h"
#include "engine/object/model.h"

namespace zve {

// Asks for each word, at which the lexer stands, what takes its place. A text that is no expression stays as
// it is.
std::string replaceWords(const std::string& expression,
                         const std::function<std::optional<std::string>(const Lexer&)>& replacement);

// The name at which the lexer stands, in lower case; empty for any other word, and for functions.
std::string_view nameAt(const Lexer& lexer);

// Rewrites all that an element and its children refer by: see Refers. Each piece of a value is given as an
// expression, also a name that stands alone; a column's number comes as #number. One that comes back as a
// comment is gone: lists lose it, and what can't do without it keeps its former text. False when nothing
// changed.
struct Use {
    PropertyId property;
    const Element& element;
};
using Rewrite = std::function<std::string(const std::string& expression, const Use& use)>;
bool rewriteExpressions(Element& element, const Rewrite& rewrite);

// What becomes of an expression that is no longer valid.
std::string commentedOut(std::string expression);

// The expression when group `gone` (from 1) is away and `left` others remain; a comment when it names none of
// them.
std::string withoutGroup(const std::string& expression, int gone, int left);

// What became of columns: renamed, moved and deleted ones differ in nothing else.
struct ColumnChanges {
    std::map<std::string, std::string, std::less<>> names;  // by the former ones in lower case; empty: gone
    std::vector<int> numbers;                               // by the former ones, from 1; 0: gone
};
ColumnChanges renamed(std::string_view from, const std::string& to);

// A comment when the expression names a column that is gone.
std::string followColumns(const std::string& expression, const ColumnChanges& changes);

}  // namespace zve
