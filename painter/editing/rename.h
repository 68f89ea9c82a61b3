// Names and numbers that expressions use.
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/expression/lexer.h"
#include "painter/object/painter.h"

// Lets all expressions of the design follow a control or column that has another name now. To be called
// within the edit that renames it.
void pzvRenameReferences(PZV_PAINTER& painter, const std::string& from, const std::string& to);

// Asks for each word, at which the lexer stands, what takes its place. A text that is no expression stays as
// it is.
std::string pzvReplaceWords(const std::string& expression,
                            const std::function<std::optional<std::string>(const zve::Lexer&)>& replacement);

// Rewrites all expressions of an element and its children. Sort orders and groups lose those that come back
// as a comment. False when nothing changed.
using PZV_REWRITE = std::function<std::string(const std::string& expression, zve::PropertyId property)>;
bool pzvRewriteExpressions(zve::Element& element, const PZV_REWRITE& rewrite);
