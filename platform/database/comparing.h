// Conditions that find the rows that are meant, whatever the way to the program has made of their values.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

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
// Whether a column has what the database made of a value that was written to it. `type`: as kxvmDbStoredTypes
// tells it.
std::string kxvmDbIsWritten(const std::string& column, const std::string& type, const KX_DBVALUE& value,
                            KX_DBROW& values);

// A column or expression as it stands on the left of a comparison: some types can't be compared by
// themselves.
std::string kxvmDbComparable(const KX_TRANSACTION& transaction, const KX_DBCOLUMN& column,
                             const std::string& name);

// The day of a column or expression of that type that has times, too, as it stands in SQL.
std::string kxvmDbDayOf(const KX_TRANSACTION& transaction, KX_DBTYPE type, const std::string& name);
// A day as it is compared with moments.
std::string kxvmDbMidnightOf(const KX_TRANSACTION& transaction, const std::string& name);

// What a person asks of a column.
struct KX_DBASKED {
    KX_DBCOLUMN column;      // what its values are
    std::string name;        // the column or expression as it stands in SQL
    std::string comparison;  // in SQL
    std::string value{};     // plain: "0.1", "2024-02-29 10:00:00"
};
// A condition that finds the rows that show the value, whatever the database has there. Among moments
// "2024-02-29" is the whole day, and "10:00:00" the whole second: "<=" holds until it ends. `write`
// gives the value as it stands in SQL, where that is needed. To be joined with others by AND.
std::string kxvmDbAsked(const KX_TRANSACTION& transaction, const KX_DBASKED& asked,
                        const std::function<std::string()>& write);
