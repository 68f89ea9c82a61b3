// Expressions as the open object knows them: by the names and types of its columns, fields and arguments.
#pragma once

#include "engine/engine.h"
#include "painter/object/painter.h"

// Entries name='expression' separated by "|". The reason why one is wrong, or nothing.
std::optional<std::string> pzvCheckNamedExpressionList(const PZV_PAINTER& painter, std::string_view list);

// An expression that is no longer valid is kept between "/*" and "*/".
bool pzvIsCommentedOut(std::string_view text);

// A request with the painter's names, arguments and columns; the painter outlives it.
PZV_EXPRREQUEST pzvNewExpressionRequest(const PZV_PAINTER& painter);

// The engine's column type; 0 for an expression that isn't valid.
int pzvExpressionType(const PZV_PAINTER& painter, std::string_view expression);
bool pzvIsTextExpression(const PZV_PAINTER& painter, std::string_view expression);
