// Where an object's rows come from: a SELECT, or a stored procedure's call such as "1 execute name;1 a = :a".
#pragma once

#include <span>
#include <string>
#include <string_view>

#include "engine/object/model.h"
#include "newobject/newobject.h"

std::string_view pzvSourceIn(const zve::Element& table);
// The table has one source only. `arguments` as the language lists them, or empty; `question`: what the
// source answers, in plain words.
void pzvSetSource(zve::Element& table, const std::string& source, const std::string& arguments,
                  const std::string& question = {});

// The SELECT that says which columns come. Not every database has one for each procedure.
std::string pzvSelectOfSource(KX_TRANSACTION& transaction, const std::string& source,
                              std::string_view arguments);

// Whether the database tells which columns come. Nothing runs only to see them.
bool pzvTellsColumns(KX_TRANSACTION& transaction, const std::string& source, std::string_view arguments);

// As zveSyntaxFromSQL.
std::string pzvSyntaxOfSource(KX_TRANSACTION& transaction, const std::string& source,
                              std::string_view arguments, std::string_view style, std::string& error);
// The same with columns that a person described.
std::string pzvSyntaxOfDescribed(std::span<const ZVE_NEWCOLUMN> columns, const std::string& source,
                                 std::string_view arguments, std::string_view style, std::string& error);
