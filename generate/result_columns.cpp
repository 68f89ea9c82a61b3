#include "generate/result_columns.h"

#include <algorithm>

#include "engine/property/letter_case.h"

namespace {

bool IsSame(std::string_view one, std::string_view other) {
    return one == other;
}
// Databases tell a column's table or not, in any letter case.
bool IsLike(std::string_view one, std::string_view other) {
    const std::string table = pzvOwnerIn(one);
    const std::string otherTable = pzvOwnerIn(other);
    return pzvNameIn(one) == pzvNameIn(other) && (table.empty() || otherTable.empty() || table == otherTable);
}

}  // namespace

std::string pzvNameIn(std::string_view dbName) {
    return zve::lowerCase(dbName.substr(dbName.rfind('.') + 1));
}
std::string pzvOwnerIn(std::string_view dbName) {
    const std::size_t dot = dbName.rfind('.');
    return dot == dbName.npos ? std::string() : zve::lowerCase(dbName.substr(0, dot));
}

bool pzvComesWithRows(const zve::Element& column) {
    return !column.has("compute") && !zve::sameName(column.value("type"), "blob");
}

// A column that is like another one doesn't take it from one that is the same.
std::vector<int> pzvFormerColumns(const std::vector<zve::Element>& described,
                                  const std::vector<zve::Element>& now) {
    std::vector<int> formers(described.size());
    for (const auto matches : {IsSame, IsLike})
        for (std::size_t i = 0; i < described.size(); ++i)
            for (int number = 1; const zve::Element& column : now) {
                const bool isFree = std::ranges::find(formers, number) == formers.end();
                if (formers[i] == 0 && isFree && pzvComesWithRows(column) &&
                    matches(column.value("dbname"), described[i].value("dbname")))
                    formers[i] = number;
                ++number;
            }
    return formers;
}
