#include "host/propertyview/grid_value.h"

#include <algorithm>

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
            for (const char letter : cell) text.append(letter == '/' ? 2 : 1, letter);
        }
        text += '/';
    }
    return text;
}

}  // namespace

GridRows ReadGrid(const Descriptor& field, const std::string& value) {
    const std::size_t columns = std::max<std::size_t>(field.columns.size(), 1);
    if (field.gridForm == GridForm::CodeTable) return ReadCodeTable(value, columns);
    GridRows rows;
    std::size_t index = 0;
    for (std::string& cell : SplitText(value, '|')) {
        if (index++ % columns == 0) rows.emplace_back();
        rows.back().push_back(std::move(cell));
    }
    if (!rows.empty()) rows.back().resize(columns);
    return rows;
}

std::string WriteGrid(const Descriptor& field, const GridRows& rows) {
    if (field.gridForm == GridForm::CodeTable) return WriteCodeTable(rows);
    std::string text;
    for (const auto& row : rows)
        for (const std::string& cell : row) {
            if (&row != &rows.front() || &cell != &row.front()) text += '|';
            text += cell;
        }
    return text;
}

}  // namespace host
