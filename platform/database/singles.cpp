#include "singles.h"

#include "database/select.h"
#include "database/sql_text.h"
#include "database/words.h"
#include "server_rows.h"

#include <array>
#include <charconv>

namespace {

std::string Quoted(const std::string& name) {
    std::string quoted = "`";
    for (const char c : name) quoted.append(c == '`' ? 2 : 1, c);
    return quoted + '`';
}

// A column of a table as the statement calls it. Empty for what is reckoned: it would be done twice.
std::string ColumnIn(std::string_view item, const KX_DBORIGIN& origin, KX_DBDIALECT dialect) {
    if (item.empty()) return Quoted(origin.table) + '.' + Quoted(origin.column);
    const std::string expression = kxdbReadColumn(item, dialect).expression;
    return kxdbReadColumnName(expression, dialect) ? expression : std::string();
}

}  // namespace

KX_DBSINGLES kxdbSinglesIn(const QSqlDriver& driver, const std::string& sql, KX_DBDIALECT dialect) {
    const auto select = kxdbSplitSelect(sql, dialect);
    if (!select || select->from.empty() || !kxdbUnitedWith(sql, dialect).empty()) return {};
    const std::vector<KX_DBSINGLE> found = kxdbSinglesOf(driver, sql);
    if (found.empty()) return {};
    const auto items = kxdbItemsOfColumns(select->items, std::size_t(found.front().columns));
    KX_DBSINGLES singles;
    std::string others;
    for (const KX_DBSINGLE& single : found) {
        const std::string column = ColumnIn(items[std::size_t(single.column)], single.shown, dialect);
        if (column.empty()) continue;
        others += ", " + column + " + 0e0";
        singles.columns.push_back(single.column);
    }
    if (singles.columns.empty()) return {};
    const std::string_view last = kxdbWords(select->items.back(), dialect).back();  // before any comment
    const auto end = std::size_t(last.data() + last.size() - sql.data());
    singles.sql = sql.substr(0, end) + others + sql.substr(end);
    return singles;
}

double kxdbShortSingle(double number) {
    std::array<char, 32> digits{};
    const auto end =
        std::to_chars(digits.data(), digits.data() + digits.size(), static_cast<float>(number)).ptr;
    std::from_chars(digits.data(), end, number);
    return number;
}
