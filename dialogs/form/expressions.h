// What dialogs ask about expressions and the names that expressions may use.
#pragma once

#include "painter/object/expressions.h"

enum class PZV_CHECKED { BLANK = -1, INVALID = 0, VALID = 1 };
// As pzvReadExpression, and tells the person over `owner` why a text isn't valid.
PZV_CHECKED pzvCheckExpression(const PZV_PAINTER& painter, PZV_EXPRREQUEST& request, std::string& text,
                               HWND owner, PZV_CHECK check = PZV_CHECK::EXPRESSION);

// The condition for a column's values, or the expression for the text that a value which fails it brings up.
bool pzvAcceptsValidation(const PZV_PAINTER& painter, std::string& text, HWND owner, PZV_CHECK check);

struct PZV_LISTEDNAMES {
    bool columns = false;
    bool computes = false;
    bool arguments = false;  // those that no column or computed field is called like
};
// Columns of the table given, or of the object's own; without the computed field called `leftOut`.
std::vector<std::string> pzvListNames(const PZV_PAINTER& painter, PZV_LISTEDNAMES listed,
                                      const PZV_TABLEDEF* table = nullptr, std::string_view leftOut = {});
// As it stands in an expression: an unnamed column is known by its number.
std::string pzvNameInExpression(const std::string& column);
