#include "control/criteria/star_columns.h"

#include <algorithm>

#include "engine/property/letter_case.h"
#include "engine/source/saved_rows_refit.h"

namespace control {
namespace {

// "total" and "invoice.total"; a column's name may have a dot, too.
bool IsStoredAs(const zve::Element& column, const std::string& name) {
    const std::string full = '.' + std::string(column.value("dbname"));
    const std::size_t length = std::min(name.size() + 1, full.size());
    return zve::sameName(std::string_view(full).substr(full.size() - length), '.' + name);
}

// By its own name or the database's.
bool IsCalled(const zve::Element& column, const std::string& name) {
    return zve::sameName(column.value("name"), name) || IsStoredAs(column, name);
}

// A table's own column, whatever the SELECT calls it.
bool IsSame(const zve::Element& column, const KX_DBCOLUMN& given) {
    return !given.table.empty() && IsStoredAs(column, given.table + '.' + given.stored);
}

bool AreOfOneTable(const zve::Element& column, const KX_DBCOLUMN& given) {
    const std::string full = '.' + zve::lowerCase(column.value("dbname"));
    return !given.table.empty() && full.find('.' + zve::lowerCase(given.table) + '.') != full.npos;
}

// The place of each column in the result, from 0; behind its end where none can be told to be that one.
std::vector<std::size_t> FoundIn(const std::vector<KX_DBCOLUMN>& given,
                                 const std::vector<const zve::Element*>& columns) {
    std::vector<std::size_t> places(columns.size(), given.size());
    const auto find = [&](const auto& isMeant) {
        for (std::size_t i = 0; i < columns.size(); ++i) {
            std::vector<std::size_t> found;
            for (std::size_t place = 0; place < given.size() && places[i] == given.size(); ++place)
                if (isMeant(i, place) && !std::ranges::count(places, place)) found.push_back(place);
            if (found.size() == 1) places[i] = found.front();
        }
    };
    find([&](std::size_t i, std::size_t place) {
        return i == place && IsStoredAs(*columns[i], given[place].name);
    });
    find([&](std::size_t i, std::size_t place) { return IsSame(*columns[i], given[place]); });
    find([&](std::size_t i, std::size_t place) { return IsCalled(*columns[i], given[place].name); });
    return places;
}

}  // namespace

std::vector<std::size_t> StarPlaces(const zve::Object& source, const std::vector<KX_DBCOLUMN>& given,
                                    std::string& error) {
    std::vector<const zve::Element*> columns;
    for (const int number : zve::filledColumns(source)) columns.push_back(source.tableColumn(number));
    std::vector<std::size_t> places = FoundIn(given, columns);
    const auto isFound = [&](std::size_t place) { return place < given.size(); };
    if (std::ranges::none_of(places, isFound)) return {};  // somebody wanted other names
    bool haveMoved = false;
    for (std::size_t i = 0; i < places.size(); ++i) haveMoved |= isFound(places[i]) && places[i] != i;
    for (std::size_t i = 0; i < places.size(); ++i) {
        if (isFound(places[i])) continue;
        const std::string_view dbName = columns[i]->value("dbname");
        const bool isBehind = i >= given.size();
        // There an object may have columns that no table has.
        if (isBehind && dbName.find('.') == dbName.npos) {
            places.resize(i);
            break;
        }
        if (!isBehind && !haveMoved && !AreOfOneTable(*columns[i], given[i])) continue;
        error = "The columns of the SELECT have changed, and it can't be told which one is \"" +
                std::string(columns[i]->value("name")) + "\" now.";
        return {};
    }
    if (!haveMoved) return {};
    for (std::size_t& place : places) ++place;
    return places;
}

}  // namespace control
