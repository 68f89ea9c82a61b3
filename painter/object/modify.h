// What stands between the painter and the engine's property language and expressions.
#pragma once

#include "engine/engine.h"
#include "painter/object/painter.h"

// Tells the person what was wrong when the engine refuses.
bool pzvModify(ZVE_OBJECT* object, const std::string& assignments);
bool pzvModify(HWND control, const std::string& assignments);

// Puts a function or column into an expression's edit control and selects what is to be replaced in it.
void pzvInsertTemplateText(HWND dialog, int editId, std::string_view text);

// Entries name='expression' separated by "|". The reason why one is wrong, or nothing.
std::optional<std::string> pzvCheckNamedExpressionList(const PZV_PAINTER& painter, std::string_view list);

// An expression that is no longer valid is kept between "/*" and "*/".
bool pzvIsCommentedOut(std::string_view text);

// A request with the painter's names, arguments and columns; the painter outlives it.
PZV_EXPRREQUEST pzvNewExpressionRequest(const PZV_PAINTER& painter);

// The engine's column type; 0 for an expression that isn't valid.
int pzvExpressionType(const PZV_PAINTER& painter, std::string_view expression);
bool pzvIsTextExpression(const PZV_PAINTER& painter, std::string_view expression);

// False, after a message, for a column that the crosstab's definition made.
bool pzvCanDeleteControl(const PZV_PAINTER& painter, HGOB gob);
