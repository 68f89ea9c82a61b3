// Conditions that find the rows that are meant, whatever the way to the program has made of their values.
#pragma once

#include <chrono>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "database/database.h"

struct KX_DBSTORED {
    std::string column;  // quoted already
    KX_DBTYPE type;
    std::optional<std::uint8_t> decimals{};  // to which its values were rounded when they were read
};
// Whether a column still has the value that was read from it. The way here may have rounded
// it, or given it another form. Of a long text each letter counts, whatever the database takes for the same.
std::string kxvmDbIsStill(const KX_TRANSACTION& transaction, const KX_DBSTORED& stored,
                          const KX_DBVALUE& value, KX_DBROW& values);

// A column as its values are shown, to be compared with one that a person typed: servers have a 0.1 of few
// digits that is equal to no other one.
std::string kxvmDbAsShown(const KX_TRANSACTION& transaction, KX_DBTYPE type, const std::string& column);

// Moments compared with a whole day: "<=" holds until it ends. To be joined with others by AND.
std::string kxvmDbComparedWithDay(const KX_TRANSACTION& transaction, const std::string& moment,
                                  std::string_view comparison, std::chrono::year_month_day day);
