#include "host/propertyview/grid_value.h"

#include <algorithm>

#include "engine/format/code_table.h"
#include "host/grid_cells.h"

namespace host {
namespace {

// A separator inside a cell is doubled.
GridRows ReadCodeTable(const std::string& value, std::size_t columns) {
    GridRows rows;
    std::vector<std::string> row(1);
    const auto endRow = [&] {
        if (row.size() > 1 || !row.front().empty()) {
            row.resize(columns);
            rows.push_back(row);
        }
        row.assign(1, {});
    };
    for (std::size_t i = 0; i < value.size(); ++i) {
        if (value[i] == '\t') {
            row.emplace_back();
        } else if (value[i] != '/') {
            row.back() += value[i];
        } else if (value.compare(i, 2, "//") == 0) {
            row.back() += value[i++];
        } else {
            endRow();
        }
    }
    endRow();
    return rows;
}

std::string WriteCodeTable(const GridRows& rows) {
    std::string text;
    for (const auto& row : rows) {
        for (const std::string& cell : row) {
            if (&cell != &row.front()) text += '\t';
            zve::appendCodeText(text, cell);
        }
        text += '/';
    }
    return text;
}

}  // namespace

std::vector<std::string> SplitCells(std::string_view text) {
    std::vector<std::string> cells(text.empty() ? 0 : 1);
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text.substr(i, 2) == "~|")
            cells.back() += text[++i];
        else if (text[i] == '|')
            cells.emplace_back();
        else
            cells.back() += text[i];
    }
    return cells;
}

std::string JoinCells(const std::vector<std::string>& cells) {
    std::string text;
    for (const std::string& cell : cells) {
        if (&cell != &cells.front()) text += '|';
        for (const char letter : cell) text += letter == '|' ? std::string("~|") : std::string(1, letter);
    }
    return text;
}

GridRows ReadGrid(const Descriptor& field, const std::string& value) {
    const std::size_t columns = std::max<std::size_t>(field.columns.size(), 1);
    if (field.gridForm == GridForm::CodeTable) return ReadCodeTable(value, columns);
    GridRows rows;
    std::size_t index = 0;
    for (std::string& cell : SplitCells(value)) {
        if (index++ % columns == 0) rows.emplace_back();
        rows.back().push_back(std::move(cell));
    }
    if (!rows.empty()) rows.back().resize(columns);
    return rows;
}

std::string WriteGrid(const Descriptor& field, const GridRows& rows) {
    if (field.gridForm == GridForm::CodeTable) return WriteCodeTable(rows);
    std::vector<std::string> cells;
    for (const auto& row : rows) cells.insert(cells.end(), row.begin(), row.end());
    return JoinCells(cells);
}

}  // namespace host
