#include "control/data/shown_beside.h"

#include "database/select.h"
#include "database/words.h"
#include "engine/source/saved_rows_refit.h"

namespace control {
namespace {

// What counts over other rows, such as a balance, needs all of them.
bool NeedsOthers(const KX_SELECT::Column& column, KX_DBDIALECT dialect) {
    return std::ranges::any_of(kxdbWords(column.expression, dialect),
                               [](std::string_view word) { return kxdbIsSameWord(word, "over"); });
}

// Its conditions stand in brackets, so that another one can follow.
void EndWithConditions(KX_SELECT& select) {
    std::string all;
    for (const KX_CONDITION& condition : select.where)
        all += (all.empty() ? "(" : condition.isOr ? " OR " : " AND ") + kxdbConditionText(condition);
    select.where = {{all.empty() ? "1 = 1" : all + ')'}};
    select.order.clear();
    select.limit.clear();
}

}  // namespace

ShownBeside::ShownBeside(const Report& report, KX_TRANSACTION& transaction, const TableRows& table)
    : table_(table) {
    const KX_DBDIALECT dialect = kxvmDbDialect(transaction);
    const std::vector<int> filled = zve::filledColumns(report.object->object);
    auto select = kxdbReadSelect(table.header.retrieve, dialect);
    if (!select || select->columns.size() != filled.size() || !select->group.empty()) return;
    std::vector<KX_SELECT::Column> beside;
    for (ZVE_COLUMN& column : zveGetColumns(report.object.get())) {
        const auto place = std::size_t(std::ranges::find(filled, column.number) - filled.begin());
        if (place == filled.size()) continue;
        const auto own = std::ranges::find(table_.columns, column.number, [](const TableRows::Column& each) {
            return each.attributes.number;
        });
        if (own != table_.columns.end()) own->name = select->columns[place].expression;
        const bool isRead = own != table_.columns.end() && own->isReadBack;
        if (isRead || NeedsOthers(select->columns[place], dialect)) continue;
        beside.push_back(select->columns[place]);
        columns_.push_back({std::move(column), {}, {}, false});
    }
    if (columns_.empty()) return;
    select->columns = std::move(beside);
    EndWithConditions(*select);
    Statement statement =
        BindArguments(kxdbWriteSelect(*select), dialect, table_.header.arguments, report.placement.arguments);
    if (!statement.error.empty()) columns_.clear();
    sql_ = std::move(statement.sql);
    values_ = std::move(statement.values);
}

std::string ShownBeside::reading(zve::RowId row, KX_DBROW& values) const {
    values = values_;
    const std::string key = table_.where(row, values, true);
    return key.empty() ? key : sql_ + " AND" + key.substr(std::string_view(" WHERE").size());
}

std::vector<std::pair<int, zve::Value>> ShownBeside::cells(const KX_DBROW& found) const {
    std::vector<std::pair<int, zve::Value>> cells;
    for (std::size_t i = 0; i < columns_.size(); ++i)
        cells.emplace_back(columns_[i].attributes.number, table_.cellOf(columns_[i], found[i]));
    return cells;
}

}  // namespace control
