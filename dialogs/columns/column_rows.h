// The columns of the object's table as rows of text cells, as the built-in grids "view_column_fields…" show
// them.
#pragma once

#include <array>
#include <optional>
#include <string>
#include <vector>

#include "painter/object/painter.h"

enum PZV_COLUMNCELL {
    PZVCELL_NAME = 1,
    PZVCELL_TYPE,
    PZVCELL_LENGTH,
    PZVCELL_DECIMALS,
    PZVCELL_CRITERIA,
    PZVCELL_INITIAL,
    PZVCELL_VALIDATION,
    PZVCELL_MESSAGE,
    PZVCELL_DBNAME,
};

struct PZV_COLUMNROW {
    int number = 0;  // of the column; computed ones have no row
    int type = 0;
    std::string initial;  // as it is kept; its cell shows it in the way of the person's country
    std::array<std::string, 9> cells;
    std::string& operator[](PZV_COLUMNCELL cell) { return cells[static_cast<std::size_t>(cell) - 1]; }
    const std::string& operator[](PZV_COLUMNCELL cell) const {
        return cells[static_cast<std::size_t>(cell) - 1];
    }
};
// In one text, or in cells of its own for length and decimals, where a person describes the columns.
enum class PZV_TYPETEXT { WHOLE, PARTS };
std::vector<PZV_COLUMNROW> pzvColumnRows(const PZV_TABLEDEF& table, PZV_TYPETEXT types);

// An initial value as it is kept, from the text that a person writes for the column with that number; nothing
// when the column can't have it.
std::optional<std::string> pzvInitialValue(const PZV_PAINTER& painter, const std::string& typed, int column);

// The type of a column, put together from the cells of its row as the object language writes it.
std::string pzvTypeOfRow(const PZV_COLUMNROW& row);
