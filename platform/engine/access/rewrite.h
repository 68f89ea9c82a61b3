// Changes names and numbers that expressions use.
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/expression/lexer.h"
#include "engine/object/model.h"

namespace zve {

// Asks for each word, at which the lexer stands, what takes its place. A text that is no expression stays as
// it is.
std::string replaceWords(const std::string& expression,
                         const std::function<std::optional<std::string>(const Lexer&)>& replacement);

// The name at which the lexer stands, in lower case; empty for any other word, and for functions.
std::string_view nameAt(const Lexer& lexer);

// Rewrites all expressions of an element and its children. Sort orders and groups lose those that come back
// as a comment. False when nothing changed.
using Rewrite = std::function<std::string(const std::string& expression, PropertyId property)>;
bool rewriteExpressions(Element& element, const Rewrite& rewrite);

}  // namespace zve
