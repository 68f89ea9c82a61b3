#include "dialogs/datasource/table_line.h"

#include "dialogs/datasource/value_in_sql.h"
#include "dialogs/form/form.h"

namespace {

using enum table_line::Id;
struct Joined {
    std::string comparison;
    int keeps = 0;  // 1: the rows of the first table, 2: of the second one
};
constexpr forms::Radio kKept[] = {{kMatching, 0}, {kAllFrom, 1}, {kAllTo, 2}, {kAll, 3}};
constexpr forms::Field<Joined> kFields[] = {
    {forms::Word{kComparison, kColumnOperators}, &Joined::comparison},
    {forms::Radios{kKept}, &Joined::keeps},
};

}  // namespace

bool pzvEditTableLine(HWND owner, KX_DBDIALECT dialect, const PZV_TABLEBOX& from, const PZV_TABLEBOX& to,
                      PZV_TABLELINE& line) {
    const std::string left = from.name + '.' + from.columns[static_cast<std::size_t>(line.from.column)].name;
    const std::string right = to.name + '.' + to.columns[static_cast<std::size_t>(line.to.column)].name;
    const std::string allFrom = "All rows of &" + from.name + ", and those of " + to.name + " that match";
    const std::string allTo = "All rows of " + to.name + ", and those of " + from.name + " that match";
    const DialogControl compared[] = {
        dialog::label(left).at(0, 0),
        dialog::comboBox(kComparison).at(0, 1).size(4),
        dialog::label(right).at(0, 2),
    };
    const DialogControl both = dialog::radio(kAll, "All rows of &both").at(3, 0);
    const DialogControl kept[] = {
        dialog::radio(kMatching, "&Only rows that match").at(0, 0), dialog::radio(kAllFrom, allFrom).at(1, 0),
        dialog::radio(kAllTo, allTo).at(2, 0),
        dialect.kind == KX_DBDIALECT::MYSQL ? both.fold() : both,  // which MariaDB can't
    };
    const DialogControl controls[] = {dialog::panel(compared).at(0, 0), dialog::group("Show", kept).at(1, 0)};
    constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel()};
    Joined joined{line.comparison, (line.keepsFrom ? 1 : 0) + (line.keepsTo ? 2 : 0)};
    if (!forms::EditInDialog<Joined>({"Join", controls, kButtons}, {.fields = kFields}, owner, joined))
        return false;
    line.comparison = joined.comparison;
    line.keepsFrom = joined.keeps & 1;
    line.keepsTo = joined.keeps & 2;
    return true;
}
