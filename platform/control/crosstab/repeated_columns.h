// The design of a crosstab, with what repeats standing there once for each combination of column values.
#pragma once

#include "control/crosstab/cells.h"
#include "engine/engine.h"

namespace control {

// Which of a crosstab's table columns hold what, counted from 1. The first combination across has the columns
// of the design; those of the others stand behind all columns.
struct ResultColumns {
    int rows = 0;
    int levels = 0;  // of column values
    int values = 0;

    int level(int number) const { return rows + number; }
    int value(int number) const { return rows + levels + number; }
    int total(int number) const { return rows + levels + values + number; }
    int count() const { return rows + levels + 2 * values; }
    int valueIn(std::size_t combination, int number) const {
        return combination ? count() + static_cast<int>(combination - 1) * values + number : value(number);
    }
};

// A column value as the design shows it; `column` of its table holds such values.
std::string ShownValue(const zve::Object& design, int column, const zve::Value& value);

// What a combination is called where no layout shows what its values belong to, so it's never empty.
std::string HeadingOf(const zve::Object& design, const ResultColumns& results,
                      const Combination& combination);

// What says a column value is a plain text there, and its name in an expression is that value. Answers which
// element of the design each one comes from.
std::vector<std::size_t> Expand(ZVE_OBJECT& design, const ResultColumns& results,
                                const std::vector<Combination>& across);

}  // namespace control
