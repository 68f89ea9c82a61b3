#include "control/criteria/star_columns.h"

#include <algorithm>

#include "engine/property/letter_case.h"
#include "engine/source/saved_rows_refit.h"

namespace control {
namespace {

constexpr std::size_t kNowhere = static_cast<std::size_t>(-1);

// ".invoice.total" ends with ".total"; a column's name may have a dot, too.
std::string BehindDot(std::string_view name) {
    return '.' + zve::lowerCase(name);
}

// A column of the result.
struct Given {
    explicit Given(const KX_DBCOLUMN& column)
        : name(BehindDot(column.name)), table(column.table.empty() ? "" : BehindDot(column.table) + '.') {
        if (!table.empty()) stored = table + zve::lowerCase(column.stored);
    }
    std::string name, table, stored;  // the last two are empty for an expression
    bool isTaken = false;
};

// One of the object.
struct Wanted {
    explicit Wanted(const zve::Element& column)
        : name(BehindDot(column.value("name"))), dbName(BehindDot(column.value("dbname"))) {}

    bool isCalled(const Given& column) const { return name == column.name || dbName.ends_with(column.name); }
    bool isOfTable(const Given& column) const {
        return !column.table.empty() && dbName.find(column.table) != dbName.npos;
    }
    void take(std::vector<Given>& given, std::vector<Given>::iterator column) {
        column->isTaken = true;
        place = static_cast<std::size_t>(column - given.begin());
    }

    std::string name, dbName;
    bool isStored = false;  // in a table that the result has columns of
    std::size_t place = kNowhere;
};

// The same column may come several times, but always in the same order.
void FindStored(std::vector<Wanted>& wanted, std::vector<Given>& given) {
    for (Wanted& column : wanted) {
        column.isStored =
            std::ranges::any_of(given, [&](const Given& each) { return column.isOfTable(each); });
        const auto found = std::ranges::find_if(given, [&](const Given& each) {
            return !each.isTaken && !each.stored.empty() && column.dbName.ends_with(each.stored);
        });
        if (found != given.end()) column.take(given, found);
    }
}

// Those of tables that the result has no columns of can only be found by their names.
void FindNamed(std::vector<Wanted>& wanted, std::vector<Given>& given) {
    for (Wanted& column : wanted) {
        const auto isMeant = [&](const Given& each) { return !each.isTaken && column.isCalled(each); };
        if (!column.isStored && std::ranges::count_if(given, isMeant) == 1)
            column.take(given, std::ranges::find_if(given, isMeant));
    }
}

}  // namespace

std::vector<std::size_t> StarPlaces(const zve::Object& source, const std::vector<KX_DBCOLUMN>& columns,
                                    std::string& error) {
    std::vector<Given> given(columns.begin(), columns.end());
    std::vector<Wanted> wanted;
    for (const int number : zve::filledColumns(source)) wanted.emplace_back(*source.tableColumn(number));
    FindStored(wanted, given);
    FindNamed(wanted, given);
    const auto isFound = [](const Wanted& column) { return column.place != kNowhere; };
    if (std::ranges::none_of(wanted, isFound)) return {};  // somebody wanted other names
    bool haveMoved = false;
    for (std::size_t i = 0; i < wanted.size(); ++i) haveMoved |= isFound(wanted[i]) && wanted[i].place != i;
    std::vector<std::size_t> places;
    for (const Wanted& column : wanted) {
        const bool isBehind = places.size() >= given.size();
        const bool hasTable = column.dbName.find('.', 1) != column.dbName.npos;
        if (isFound(column)) {
            places.push_back(column.place + 1);
        } else if (isBehind && !hasTable) {
            break;  // there an object may have columns that no table has
        } else if (isBehind || haveMoved || column.isStored) {
            error = "The columns of the SELECT have changed, and it can't be told which one is \"" +
                    column.name.substr(1) + "\" now. In the design, Data Source brings the new ones.";
            return {};
        } else {
            places.push_back(places.size() + 1);
        }
    }
    return haveMoved ? places : std::vector<std::size_t>();
}

}  // namespace control
