// The types of computed columns in SQLite, which has types for values only.
#include "connection.h"
#include "sql_text.h"
#include "types.h"

#include <QSqlDriver>

#include <algorithm>

namespace {

constexpr KX_DBDIALECT kRead{KX_DBDIALECT::SQLITE};

// A value that no other column has, so that a result that is equal to it tells its column.
KX_DBVALUE SampleOf(const KX_DBCOLUMN& column, std::size_t number) {
    switch (column.type) {
        case KXDB_LONG:
        case KXDB_ULONG:
            return std::int64_t(100003 + number);
        case KXDB_DOUBLE:
        case KXDB_REAL:
        case KXDB_DECIMAL:
            return 100003.25 + double(number);
        case KXDB_DATE:
            return "2024-05-31";
        case KXDB_TIME:
            return "13:05:07";
        case KXDB_DATETIME:
            return "2024-05-31 13:05:07";
        case KXDB_BLOB:
            return KX_DBBYTES{"bytes " + std::to_string(number)};
        default:
            return "text " + std::to_string(number);
    }
}

bool IsExpression(const KX_DBCOLUMN& column) {
    return column.expression;
}

std::optional<std::string> DefinitionOfView(const KX_DBCONNECTION& connection, std::string_view name) {
    QSqlQuery query = kxdbNewQuery(connection);
    query.prepare("SELECT sql FROM sqlite_master WHERE type = 'view' AND name = ? COLLATE NOCASE");
    query.addBindValue(QString::fromUtf8(name.data(), qsizetype(name.size())));
    if (!query.exec() || !query.next()) return std::nullopt;
    return query.value(0).toString().toStdString();
}

// The computed columns of the reads and views that a statement's tables are made of.
std::vector<KX_DBCOLUMN> ComputedBelow(const KX_DBCONNECTION& connection, std::string_view tables) {
    std::vector<KX_DBCOLUMN> computed;
    const auto add = [&](std::string_view read) {
        QSqlQuery query = kxdbNewQuery(connection);
        if (!query.prepare(QString::fromUtf8(read.data(), qsizetype(read.size())))) return;
        auto columns = kxdbColumnsOf(query, true);
        kxdbTypeExpressions(connection, query, kxdbPlaceholderCount(read, kRead), columns);
        std::copy_if(columns.begin(), columns.end(), std::back_inserter(computed), IsExpression);
    };
    for (const std::string_view read : kxdbInnerReads(tables, kRead)) add(read);
    for (const std::string_view word : kxdbWords(tables, kRead))
        if (const auto view = DefinitionOfView(connection, kxdbNameIn(word, kRead)))
            add(kxdbReadOfView(*view, kRead));
    return computed;
}

void TakeType(KX_DBCOLUMN& column, const KX_DBCOLUMN& source) {
    column.type = source.type;
    column.length = source.length;
    column.decimals = source.decimals;
}

// One row with all columns of a statement's tables. Expressions tell their types on it, whatever rows there
// are and whatever they are compared with.
class SampleRow {
  public:
    SampleRow(const KX_DBCONNECTION& connection, const KX_DBSELECT& select) : connection_(connection) {
        with_ = std::string(select.with);
        QSqlQuery query = kxdbNewQuery(connection);
        if (select.from.empty() || !query.prepare(textOf("*", select.from))) return;
        columns_ = kxdbColumnsOf(query, true);
        const bool computed = std::any_of(columns_.begin(), columns_.end(), IsExpression);
        const auto below = computed ? ComputedBelow(connection, with_ + std::string(select.from))
                                    : std::vector<KX_DBCOLUMN>();
        for (KX_DBCOLUMN& column : columns_) {
            const auto source = std::find_if(below.begin(), below.end(), [&](const KX_DBCOLUMN& each) {
                return each.name == column.name;
            });
            const bool known = !column.expression || source != below.end();
            if (column.expression && known) TakeType(column, *source);
            row_ += (row_.empty() ? " FROM (SELECT ? AS " : ", ? AS ") + kxdbQuoted(connection, column.name);
            samples_.push_back(known ? SampleOf(column, samples_.size()) : KX_DBVALUE());
        }
        if (!row_.empty()) row_ += ")";
    }

    // False when the expression has no value here.
    bool applyType(std::string_view item, KX_DBCOLUMN& column) const {
        QSqlQuery query = kxdbNewQuery(connection_);
        const std::string expression = kxdbWithoutTables(item, kRead);
        if (!query.prepare(QString::fromStdString(with_ + "SELECT " + expression + row_))) return false;
        // Arguments have no types: this one is a text, and a number with decimals where one is needed.
        for (std::size_t i = kxdbPlaceholderCount(with_ + expression, kRead); i > 0; --i)
            query.addBindValue("1.5");
        for (const KX_DBVALUE& sample : samples_) query.addBindValue(kxdbToVariant(sample));
        if (!query.exec() || !query.next() || query.isNull(0)) return false;
        const auto same = std::find(samples_.begin(), samples_.end(), kxdbFromVariant(query.value(0)));
        if (same == samples_.end())
            kxdbApplyValueType(query.value(0), column);
        else
            TakeType(column, columns_[same - samples_.begin()]);
        return true;
    }

  private:
    QString textOf(std::string_view items, std::string_view from) const {
        return QString::fromStdString(with_ + "SELECT " + std::string(items) + " FROM " + std::string(from));
    }

    const KX_DBCONNECTION& connection_;
    std::string with_;
    std::vector<KX_DBCOLUMN> columns_;
    std::vector<KX_DBVALUE> samples_;
    std::string row_;
};

// Where the text doesn't tell, the first values do.
void TypeByValues(QSqlQuery& query, std::size_t placeholders, std::vector<KX_DBCOLUMN>& columns,
                  std::vector<std::size_t> open) {
    constexpr int kRows = 100;
    if (open.empty() || !kxdbRunWithNulls(query, placeholders)) return;
    for (int row = 0; row < kRows && !open.empty() && query.next(); ++row)
        std::erase_if(open, [&](std::size_t i) {
            if (query.isNull(int(i))) return false;
            kxdbApplyValueType(query.value(int(i)), columns[i]);
            return true;
        });
    query.finish();
}

}  // namespace

void kxdbTypeExpressions(const KX_DBCONNECTION& connection, QSqlQuery& query, std::size_t placeholders,
                         std::vector<KX_DBCOLUMN>& columns) {
    if (std::none_of(columns.begin(), columns.end(), IsExpression)) return;
    const std::string sql = query.lastQuery().toStdString();
    const KX_DBSELECT select = kxdbSplitSelect(sql, kRead).value_or(KX_DBSELECT{});
    const auto items = kxdbItemsOfColumns(select.items, columns.size());
    const SampleRow row(connection, select);
    std::vector<std::size_t> open;
    for (std::size_t i = 0; i < columns.size(); ++i) {
        const std::string item =
            items[i].empty() ? kxdbQuoted(connection, columns[i].name) : std::string(items[i]);
        if (columns[i].expression && !row.applyType(item, columns[i])) open.push_back(i);
    }
    TypeByValues(query, placeholders, columns, std::move(open));
}
