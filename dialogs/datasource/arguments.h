// Retrieval arguments: the values that a SELECT or a procedure asks for by name, in their order.
#pragma once

#include <string>

#include "database/database.h"
#include "dialogs/form/fields.h"
#include "engine/expression/request.h"

// The type of an argument that is compared with a column of the database's type.
std::uint8_t pzvArgumentType(KX_DBTYPE type);
// The type of an argument that takes several values of the type.
constexpr std::uint8_t pzvArrayOf(std::uint8_t argumentType) {
    return static_cast<std::uint8_t>(argumentType + argumentType % 2);
}

// Why the arguments can't be used; empty: they can. Expressions know them by their names.
std::string pzvArgumentFault(const PZV_ARGLIST& arguments);

// The person names, types and orders them; those without a name are dropped. False when it was cancelled.
bool pzvArgListDialog(HWND owner, PZV_ARGLIST& arguments);

// ---- As rows of the grid "zvo(select_arguments)"
void pzvOfferArgumentTypes(HWND grid);
forms::Grid::Value pzvArgumentRows(const PZV_ARGLIST& arguments);
PZV_ARGLIST pzvArgumentsOfRows(const forms::Grid::Value& rows);
