// Expressions as the open object knows them: by the names and types of its columns, fields and arguments.
#pragma once

#include "engine/engine.h"
#include "painter/object/painter.h"

// An expression that is no longer valid is kept between "/*" and "*/".
bool pzvIsCommentedOut(std::string_view text);

// A request with the painter's names, arguments and columns; the painter outlives it.
PZV_EXPRREQUEST pzvNewExpressionRequest(const PZV_PAINTER& painter);

// The engine's column type; 0 for an expression that isn't valid.
int pzvExpressionType(const PZV_PAINTER& painter, std::string_view expression);

// What a person has written: a valid text gets dates that every country reads alike; of another one the
// request has the error.
enum class PZV_CHECK { EXPRESSION, LIST, CONDITION };
bool pzvReadExpression(PZV_EXPRREQUEST& request, std::string& text, PZV_CHECK check = PZV_CHECK::EXPRESSION);
// False for one that results in no text.
bool pzvReadTextExpression(const PZV_PAINTER& painter, std::string& text);
// Entries name='expression' separated by "|". The reason why one is wrong, or nothing.
std::optional<std::string> pzvReadNamedExpressionList(const PZV_PAINTER& painter, std::string& list);
