// What the first rows of a SELECT tell of its columns, where the database itself doesn't.
#pragma once

#include <string>
#include <vector>

struct KX_TRANSACTION;

// A column that says more takes any number of decimals, and a value that has more has no end: nobody wants to
// read so many.
inline constexpr int kDbMostDecimals = 10;
// Said of a column without a scale: each value has as many as it needs.
inline constexpr int kDbAnyDecimals = 16;

struct KX_DBDECIMALS {
    int most = 0;
    bool beginLate = false;  // some numbers have only zeros in the first five
};
// Of the columns that are asked for, which hold such numbers as PostgreSQL calls numeric. None where the rows
// say nothing, or take too long to come.
std::vector<KX_DBDECIMALS> kxvmDbFirstDecimals(KX_TRANSACTION& transaction, const std::string& sql,
                                               const std::vector<bool>& isAsked);
