// What the first rows of a SELECT tell of its columns, where the database itself doesn't.
#pragma once

#include <optional>
#include <string>
#include <vector>

struct KX_TRANSACTION;

// A column that says more takes any number of decimals, and a value that has more has no end: nobody wants to
// read so many.
inline constexpr int kDbMostDecimals = 10;

// How many decimals they have in the columns that are asked for, which hold such numbers as PostgreSQL calls
// numeric. Nothing where they say nothing, or take too long to come.
std::vector<std::optional<int>> kxvmDbFirstDecimals(KX_TRANSACTION& transaction, const std::string& sql,
                                                    const std::vector<bool>& isAsked);
