#include "engine/source/saved_rows_refit.h"

#include <algorithm>

#include "engine/iterator/lists.h"
#include "engine/object/processing.h"
#include "engine/property/letter_case.h"
#include "engine/source/scanner.h"

namespace zve {
namespace {

// Its quotes and escapes stay.
std::string_view nextCell(Scanner& scanner, std::string_view text) {
    const std::size_t begin = scanner.position();
    if (scanner.take('"'))
        scanner.quoted('"');
    else
        scanner.word();
    const std::string_view cell = text.substr(begin, scanner.position() - begin);
    scanner.skipBlanks();
    scanner.take(',');
    return cell;
}

// For each cell of a new row the place of the cell that it takes over; -1: none.
std::vector<std::ptrdiff_t> placesOf(const std::vector<int>& filledBefore, const Object& after,
                                     const std::vector<int>& formers) {
    std::vector<std::ptrdiff_t> places;
    for (const int column : filledColumns(after)) {
        const auto former = std::ranges::find(filledBefore, formers.at(static_cast<std::size_t>(column - 1)));
        places.push_back(former == filledBefore.end() ? -1 : former - filledBefore.begin());
    }
    return places;
}

}  // namespace

bool comesWithRows(const Element& column) {
    return !column.has("compute") && !sameName(column.value("type"), "blob");
}

std::vector<int> filledColumns(const Object& object) {
    std::vector<int> columns;
    for (std::size_t number = 1; number <= object.tableColumnCount(); ++number)
        if (comesWithRows(*object.tableColumn(static_cast<long>(number))))
            columns.push_back(static_cast<int>(number));
    return columns;
}

bool keepsSourceRows(const Object& object) {
    const Element* crosstab = object.first(Section::CROSSTAB);
    const Element* table = object.first(Section::TABLE);
    if (!crosstab || !table || processingOf(object) != Processing::Crosstab) return false;
    // Behind the types of the source's columns stand the values of columns that are fixed.
    const auto described =
        std::ranges::count(table->attributes, PropertyId("crosstabdata"), &Attribute::property);
    return described <= std::ssize(splitNames(crosstab->value("sourcenames")));
}

std::string savedRowsFor(const Object& before, const Object& after, const std::vector<int>& formers) {
    if (keepsSourceRows(before)) return {};  // they have no cells for these columns
    constexpr std::string_view kNull = "null";
    const std::string_view text = before.savedRows;
    const std::vector<int> filled = filledColumns(before);
    const std::vector<std::ptrdiff_t> places = placesOf(filled, after, formers);
    Scanner scanner(text);
    scanner.moveTo(std::min(text.find('('), text.size()));
    if (filled.empty() || places.empty() || !scanner.take('(')) return {};
    std::string rows = "data(";
    std::vector<std::string_view> row;
    const auto write = [&] {
        row.resize(filled.size(), kNull);
        for (const std::ptrdiff_t place : places)
            (rows += place < 0 ? kNull : row[static_cast<std::size_t>(place)]) += ',';
        rows += ' ';
        row.clear();
    };
    for (scanner.skipBlanks(); !scanner.atEnd() && scanner.peek() != ')'; scanner.skipBlanks()) {
        const std::size_t begin = scanner.position();
        row.push_back(nextCell(scanner, text));
        if (scanner.position() == begin) return {};  // nothing that a cell can be
        if (row.size() == filled.size()) write();
    }
    if (!row.empty()) write();
    return rows + ')';
}

}  // namespace zve
