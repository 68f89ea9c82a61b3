#include "database/joined_with_itself.h"

#include <algorithm>

#include "ascii/ascii.h"
#include "database/quoting.h"
#include "database/select.h"
#include "database/sql_text.h"

namespace {

constexpr int kNone = -1;

class ShownRows {
  public:
    ShownRows(std::string_view select, const std::string& table, const std::vector<KX_SHOWNCOLUMN>& columns,
              KX_DBDIALECT dialect)
        : table_(table), columns_(columns), dialect_(dialect) {
        const KX_DBSELECT split = kxdbSplitSelect(select, dialect).value_or(KX_DBSELECT{});
        items_ = kxdbItemsOfColumns(split.items, columns.size());
        for (const KX_SELECT::Table& read : kxdbTablesIn(split.from, dialect))
            if (ascii::sameName(kxdbNameIn(kxdbWords(read.name, dialect).back(), dialect), table))
                names_.push_back(kxdbNameIn(read.shownName(), dialect));
        addViews();
        for (const std::string_view item : split.items)
            if (std::ranges::find(items_, item.data(), &std::string_view::data) == items_.end())
                behindStars_.push_back(item);
    }

    // The place in FROM of the row that the column shows; none where only one can be meant.
    int rowOf(std::size_t column) const {
        if (items_[column].empty()) return rowBehindStar(column);
        const auto name = nameOf(items_[column]);
        return name ? rowCalled(name->table) : kNone;
    }
    std::string nameIn(int row, std::size_t column) const {
        return names_[std::size_t(row)] + '.' + ownName(column);
    }

  private:
    std::optional<KX_COLUMNNAME> nameOf(std::string_view item) const {
        return kxdbReadColumnName(kxdbReadColumn(item, dialect_).expression, dialect_);
    }
    int rowCalled(const std::string& name) const {
        const auto found = std::ranges::find_if(
            names_, [&](const std::string& each) { return ascii::sameName(each, name); });
        return found == names_.end() ? kNone : int(found - names_.begin());
    }
    std::string ownName(std::size_t column) const { return kxvmDbColumnIn(table_, columns_[column].dbName); }
    bool isOfTable(std::size_t column) const {
        return ascii::sameName(columns_[column].dbName, table_ + '.' + ownName(column));
    }

    // Of what is read through them, too, databases tell the table itself.
    void addViews() {
        for (std::size_t i = 0; i < items_.size(); ++i) {
            const auto name = isOfTable(i) ? nameOf(items_[i]) : std::nullopt;
            if (name && !name->table.empty() && rowCalled(name->table) == kNone)
                names_.push_back(name->table);
        }
    }

    // A star shows each column of a row once: a column that comes again is the next row's.
    int rowBehindStar(std::size_t column) const {
        if (!isOfTable(column)) return kNone;
        std::vector<int> rows;
        for (const std::string_view item : behindStars_) {
            const auto words = kxdbWords(item, dialect_);
            const auto name = nameOf(item);
            if (words.size() == 1 && words[0] == "*")
                for (int row = 0; row < std::ssize(names_); ++row) rows.push_back(row);
            else if (words.back() == "*" && words.size() > 2)
                rows.push_back(rowCalled(kxdbNameIn(words[words.size() - 3], dialect_)));
            else if (name && ascii::sameName(name->column, ownName(column)))
                rows.push_back(rowCalled(name->table));
        }
        std::erase(rows, kNone);
        std::size_t before = 0;
        for (std::size_t i = 0; i < column; ++i)
            before += items_[i].empty() && ascii::sameName(columns_[i].dbName, columns_[column].dbName);
        return before < rows.size() ? rows[before] : kNone;
    }

    const std::string& table_;
    const std::vector<KX_SHOWNCOLUMN>& columns_;
    const KX_DBDIALECT dialect_;
    std::vector<std::string_view> items_;        // by column; empty behind a star
    std::vector<std::string_view> behindStars_;  // those that no column is known to show
    std::vector<std::string> names_;             // of the table's rows, as the SELECT calls them
};

}  // namespace

std::vector<std::string> kxdbColumnsOfOtherRows(std::string_view select, const std::string& table,
                                                const std::vector<KX_SHOWNCOLUMN>& columns,
                                                KX_DBDIALECT dialect) {
    const ShownRows shown(select, table, columns, dialect);
    std::vector<int> rows;
    for (std::size_t i = 0; i < columns.size(); ++i) rows.push_back(shown.rowOf(i));
    const auto firstRow = [&](bool onlyMarked) {
        int first = kNone;
        for (std::size_t i = 0; i < columns.size(); ++i)
            if (rows[i] != kNone && (columns[i].isMarked || !onlyMarked) &&
                (first == kNone || rows[i] < first))
                first = rows[i];
        return first;
    };
    const int marked = firstRow(true);
    const int meant = marked == kNone ? firstRow(false) : marked;
    std::vector<std::string> others;
    for (std::size_t i = 0; i < columns.size(); ++i)
        others.push_back(rows[i] == kNone || rows[i] == meant ? std::string() : shown.nameIn(rows[i], i));
    return others;
}
