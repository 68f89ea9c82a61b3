// What people read of a column whose heading nobody gave.
#include <algorithm>
#include <cctype>
#include <set>

#include "engine/object/model.h"
#include "engine/property/letter_case.h"
#include "newobject/column.h"

namespace newobject {
namespace {

std::string TableOf(const Column& column) {
    const std::size_t dot = column.dbName.rfind('.');
    return dot == std::string::npos ? "" : column.dbName.substr(0, dot);
}

// "emp_name" of the table employee is its name. But "No" of "part_no" would be no number.
std::string WithoutTable(const Column& column) {
    constexpr std::size_t kLeast = 3;
    const std::size_t word = column.name.find('_');
    if (word == std::string::npos || word < kLeast) return column.name;
    const std::string table = TableOf(column), rest = column.name.substr(word + 1);
    const bool repeats = zve::beginsWithName(table.substr(table.rfind('.') + 1), column.name.substr(0, word));
    return repeats && (rest.size() >= kLeast || zve::sameName(rest, "id")) ? rest : column.name;
}

// "hire_date" and "HIRE_DATE" read "Hire date".
std::string AsWords(std::string name) {
    std::ranges::replace(name, '_', ' ');
    if (std::ranges::none_of(name, [](unsigned char c) { return std::islower(c); }))
        name = zve::lowerCase(name);
    if (name == "id" || name.ends_with(" id")) name.replace(name.size() - 2, 2, "ID");
    std::size_t first = 1;
    while (first < name.size() && zve::continuesCharacter(name[first])) ++first;
    return zve::upperCase(name.substr(0, first)) + name.substr(std::min(first, name.size()));
}

}  // namespace

void LabelColumns(std::vector<Column>& columns) {
    std::set<std::string> tables;
    std::multiset<std::string> labels;
    for (const Column& column : columns) {
        if (const std::string table = TableOf(column); !table.empty()) tables.insert(table);
        labels.insert(AsWords(WithoutTable(column)));
    }
    for (Column& column : columns) {
        if (!column.label.empty()) continue;
        const std::string label = AsWords(WithoutTable(column));
        column.label = tables.size() == 1 && labels.count(label) == 1 ? label : AsWords(column.name);
    }
}

}  // namespace newobject

std::vector<std::string> zveLabelsOf(const zve::Element& table) {
    std::vector<newobject::Column> columns;
    for (const zve::Element& column : table.children)
        columns.push_back(
            {.name = std::string(column.value("name")), .dbName = std::string(column.value("dbname"))});
    newobject::LabelColumns(columns);
    std::vector<std::string> labels;
    for (newobject::Column& column : columns) labels.push_back(std::move(column.label));
    return labels;
}
