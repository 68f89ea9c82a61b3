// The types of computed columns in SQLite, which has types for values only.
#include "connection.h"
#include "database/first_rows.h"
#include "sql_text.h"
#include "types.h"
#include "unconditional.h"

#include <QSqlDriver>
#include <QSqlRecord>

#include <algorithm>
#include <cmath>
#include <random>
#include <set>

namespace {

constexpr KX_DBDIALECT kRead{KX_DBDIALECT::SQLITE};

std::vector<std::size_t> UntypedAmong(const std::vector<KX_DBCOLUMN>& columns) {
    std::vector<std::size_t> places;
    for (std::size_t i = 0; i < columns.size(); ++i)
        if (columns[i].expression) places.push_back(i);
    return places;
}

void TakeType(KX_DBCOLUMN& column, const KX_DBCOLUMN& source) {
    column.type = source.type;
    column.length = source.length;
    column.decimals = source.decimals;
}

bool IsFraction(const KX_DBCOLUMN& column) {
    return column.type == KXDB_DECIMAL || column.type == KXDB_DOUBLE || column.type == KXDB_REAL;
}

// While a SELECT is typed, a floating number says how many decimals it has where it was reckoned.
std::uint32_t MostDecimals(const KX_DBCOLUMN& column) {
    const bool isFloating = column.type == KXDB_DOUBLE || column.type == KXDB_REAL;
    return isFloating && !column.expression ? kDbAnyDecimals : column.decimals;
}

// Among whole numbers others may follow, among those with decimals more exact ones, and among days moments.
void Widen(KX_DBCOLUMN& column, const KX_DBCOLUMN& other) {
    const bool isWhole = column.type == KXDB_LONG || column.type == KXDB_ULONG;
    // Only a reckoned amount says no length. It gives way to a share or an average.
    const bool givesWay = column.type == KXDB_DECIMAL && (other.type == KXDB_DECIMAL || !column.length);
    const bool isMoreExact = givesWay && IsFraction(other) && MostDecimals(other) > column.decimals;
    if ((isWhole && IsFraction(other)) || isMoreExact ||
        (column.type == KXDB_DATE && other.type == KXDB_DATETIME))
        TakeType(column, other);
}

bool IsMoment(const KX_DBCOLUMN& column) {
    return column.type == KXDB_DATE || column.type == KXDB_TIME || column.type == KXDB_DATETIME;
}

// Among numbers "007" would lose its noughts.
bool IsNumberWithNoughts(const QVariant& value) {
    const QString text = value.typeId() == QMetaType::QString ? value.toString() : QString();
    bool isNumber = false;
    text.toDouble(&isNumber);
    return isNumber && text.size() > 1 && text[0] == '0' && text[1].isDigit();
}

// Where the text doesn't tell, the first values do.
void TypeByValues(QSqlQuery& query, std::size_t placeholders, std::vector<KX_DBCOLUMN>& columns,
                  const std::vector<std::size_t>& open) {
    constexpr int kRows = 100;
    if (open.empty() || !kxdbRunWithNulls(query, placeholders)) return;
    std::set<std::size_t> known;
    for (int row = 0; row < kRows && query.next(); ++row)
        for (const std::size_t i : open) {
            const QVariant value = query.value(int(i));
            KX_DBCOLUMN found;
            kxdbApplyValueType(value, found);
            const bool isOtherText = found.type == KXDB_VARCHAR && !value.toString().isEmpty();
            if (value.isNull()) continue;
            if (known.insert(i).second || (IsMoment(columns[i]) && isOtherText) || IsNumberWithNoughts(value))
                TakeType(columns[i], found);
            else
                Widen(columns[i], found);
        }
    query.finish();
}

// Columns of one type are alike where something joins them. Elsewhere they differ, so that NULLIF leaves
// something. Those with decimals always do.
enum class Samples { ALIKE, DIFFERENT };

// Each run of a SELECT has other numbers, so that in one of them at least no decimals of a result are noughts
// only by chance. Whole ones are the same in the first runs: what differs there comes from fractions.
constexpr std::size_t kRuns = 16, kRunsWithSameWholes = 4;

std::int64_t WholeOf(std::size_t number, std::size_t run) {
    constexpr std::size_t kFirst = 100003, kStep = 1009, kStepOfRuns = 1007;
    return std::int64_t(kFirst + kStep * number + (run < kRunsWithSameWholes ? 0 : kStepOfRuns * run));
}

// With all decimals that the column can have: floating numbers have no end.
double FractionOf(const KX_DBCOLUMN& column, std::size_t number, std::size_t run) {
    std::mt19937 random(std::uint32_t(number * kRuns + run));
    const double any = 20 + 70 * (double(random()) / double(std::mt19937::max()));
    if (column.type != KXDB_DECIMAL || column.decimals > kDbMostDecimals) return any;
    // The sum of two odd ones is even, and half of it has a decimal less than it could.
    const std::string_view last = run ? "12346789" : "1379";
    const double scale = std::pow(10, column.decimals);
    return (std::floor(any * scale / 10) * 10 + (last[random() % last.size()] - '0')) / scale;
}

// A value that columns of other types don't have, so that a result that is equal to it tells its type.
KX_DBVALUE SampleOf(const KX_DBCOLUMN& column, std::size_t number, Samples samples) {
    const std::string moment = std::to_string(11 + (samples == Samples::DIFFERENT ? number % 13 : 0));
    switch (column.type) {
        case KXDB_LONG:
        case KXDB_ULONG:
            return WholeOf(number, 0);
        case KXDB_DOUBLE:
        case KXDB_REAL:
        case KXDB_DECIMAL:
            return FractionOf(column, number, 0);
        case KXDB_DATE:
            return "2024-05-" + moment;
        case KXDB_TIME:
            return moment + ":05:07";
        case KXDB_DATETIME:
            return "2024-05-" + moment + " 13:05:07";
        case KXDB_BLOB:
            return KX_DBBYTES{"bytes " + std::to_string(number)};
        default:
            // SQLite also counts with it and takes it for a day, but not for JSON, which could hold anything.
            // As a number it could have any decimals.
            return '+' + std::to_string(2460000.618034 + double(number));
    }
}

// With as many more decimals as servers give it.
KX_DBCOLUMN AverageOf(KX_DBCOLUMN column) {
    constexpr std::uint32_t kMore = 4;
    column.length += kMore;
    column.decimals += kMore;
    return column;
}

// One row for each table that a statement names, beside which the real ones can't be seen. Expressions tell
// their types on it, whatever rows there are.
class SampleTables {
  public:
    SampleTables(const KX_DBCONNECTION& connection, std::string_view select, Samples samples)
        : connection_(connection), kind_(samples) {
        addThoseIn(select);
    }

    // A SELECT whose results are kept for all that ask.
    struct Runs {
        QSqlQuery query;
        bool isReady = false;
        std::vector<std::vector<std::vector<QVariant>>> columns{};  // of each run, with their rows
    };

    Runs runsOf(const std::string& select) const {
        Runs runs{kxdbNewQuery(connection_)};
        const std::string sql = tables_ + "SELECT * FROM (" + select + "\n)";
        runs.isReady = runs.query.prepare(QString::fromStdString(sql));
        return runs;
    }

    // The one of the result's columns gets the type of its value; false when it has none. `others` has it at
    // `otherPlace`, and needn't run for each column anew.
    bool applyType(Runs& runs, std::size_t place, Runs& others, std::size_t otherPlace,
                   KX_DBCOLUMN& column) const {
        // Unions have several rows, each with the types of one SELECT.
        const std::vector<QVariant> values = results(runs, place, 0);
        bool isKnown = false;
        for (std::size_t row = 0; row < values.size(); ++row) {
            if (values[row].isNull()) continue;
            KX_DBCOLUMN found = typeOf(values[row]);
            if (found.type == KXDB_DOUBLE) {
                const bool areSame = results(others, otherPlace, 0) == values;
                areSame ? applyDecimals(others, otherPlace, row, found)
                        : applyDecimals(runs, place, row, found);
            }
            isKnown ? Widen(column, found) : TakeType(column, found);
            isKnown = true;
        }
        return isKnown;
    }

  private:
    struct Sample {
        KX_DBCOLUMN column;
        KX_DBVALUE value;
        std::vector<QVariant> numbers{};  // for each run
    };

    std::vector<QVariant> results(Runs& runs, std::size_t place, std::size_t run) const {
        while (runs.isReady && runs.columns.size() <= run) runNext(runs);
        return runs.isReady && place < runs.columns[run].size() ? runs.columns[run][place]
                                                                : std::vector<QVariant>();
    }

    void runNext(Runs& runs) const {
        constexpr std::size_t kRows = 100;
        QSqlQuery& query = runs.query;
        int next = 0;
        for (const std::size_t number : bound_)
            query.bindValue(next++, samples_[number].numbers[runs.columns.size()]);
        // Arguments have no types: this one is a text, and a number with decimals where one is needed.
        const int all = int(kxdbPlaceholderCount(query.lastQuery().toStdString(), kRead));
        while (next < all) query.bindValue(next++, "1.6180339887498948");
        auto& columns = runs.columns.emplace_back();
        if (!query.exec()) return;
        columns.resize(std::size_t(query.record().count()));
        for (std::size_t row = 0; row < kRows && query.next(); ++row)
            for (std::size_t i = 0; i < columns.size(); ++i) columns[i].push_back(query.value(int(i)));
    }

    void applyDecimals(Runs& runs, std::size_t place, std::size_t row, KX_DBCOLUMN& column) const {
        const double first = results(runs, place, 0)[row].toDouble();
        column.decimals = kxdbDecimalsIn(first);
        bool isAmount = false;  // and no moment, nor only whole numbers
        for (std::size_t run = 1; run < kRuns && column.decimals <= kDbMostDecimals; ++run) {
            const std::vector<QVariant> values = results(runs, place, run);
            if (row >= values.size()) continue;
            const double next = values[row].toDouble();
            isAmount |= run < kRunsWithSameWholes && next != first;
            column.decimals = std::max(column.decimals, kxdbDecimalsIn(next));
        }
        if (isAmount && column.decimals && column.decimals <= kDbMostDecimals) column.type = KXDB_DECIMAL;
    }

    KX_DBCOLUMN typeOf(const QVariant& value) const {
        const auto source = std::ranges::find(samples_, kxdbFromVariant(value), &Sample::value);
        if (source != samples_.end()) return source->column;
        const auto averaged = std::ranges::find_if(samples_, [&](const Sample& sample) {
            return sample.column.type == KXDB_DECIMAL &&
                   KX_DBVALUE(std::get<double>(sample.value) + kDbAboveValue) == kxdbFromVariant(value);
        });
        if (averaged != samples_.end()) return AverageOf(averaged->column);
        KX_DBCOLUMN column;
        column.expression = true;
        kxdbApplyValueType(value, column);
        return column;
    }

    void addThoseIn(std::string_view select) {
        QSqlQuery query = kxdbNewQuery(connection_);
        query.prepare(
            "SELECT name, CASE type WHEN 'view' THEN sql END FROM sqlite_master"
            " WHERE type IN ('table', 'view') AND name = ? COLLATE NOCASE");
        for (const std::string_view word : kxdbWords(select, kRead)) {
            query.bindValue(0, QString::fromStdString(kxdbNameIn(word, kRead)));
            if (query.exec() && query.next())
                add(query.value(0).toString().toStdString(), query.value(1).toString().toStdString());
        }
    }

    void add(const std::string& name, const std::string& view) {
        const std::string quoted = kxdbQuoted(connection_, name);
        QSqlQuery query = kxdbNewQuery(connection_);
        if (!names_.insert(name).second || !query.prepare(QString::fromStdString("SELECT * FROM " + quoted)))
            return;
        std::string names, values;
        std::vector<KX_DBCOLUMN> columns = kxdbColumnsOf(query, true);
        if (view.empty()) typeTable(quoted, columns);
        for (const KX_DBCOLUMN& column : columns) {
            names += (names.empty() ? "" : ", ") + kxdbQuoted(connection_, column.name);
            if (view.empty()) values += (values.empty() ? "" : ", ") + sampleOf(column);
        }
        const std::string read =
            view.empty() ? "SELECT " + values : kxdbWithoutConditions(kxdbReadOfView(view, kRead));
        tables_ += (tables_.empty() ? "WITH " : ", ") + quoted + " (" + names + ") AS (" + read + "\n) ";
        if (!view.empty()) addThoseIn(read);
    }

    // By its first and its latest rows: days may have got times since.
    void typeTable(const std::string& table, std::vector<KX_DBCOLUMN>& columns) const {
        const std::vector<std::size_t> untyped = UntypedAmong(columns);
        if (untyped.empty()) return;
        const std::string rows = "SELECT * FROM " + table;
        const std::string first = "SELECT * FROM (" + rows + " LIMIT 50)";
        const std::string latest = "SELECT * FROM (" + rows + " ORDER BY rowid DESC LIMIT 50)";
        QSqlQuery query = kxdbNewQuery(connection_);
        if (!query.prepare(QString::fromStdString(first + " UNION ALL " + latest)))
            query.prepare(QString::fromStdString(rows));  // it has no such order
        TypeByValues(query, 0, columns, untyped);
    }

    // As it stands in the statement.
    std::string sampleOf(const KX_DBCOLUMN& column) {
        const auto isAlike = [&](const Sample& other) {
            return other.column.type == column.type && other.column.length == column.length &&
                   other.column.decimals == column.decimals;
        };
        const bool mayBeAlike = kind_ == Samples::ALIKE && !(IsFraction(column) && column.decimals);
        auto sample = mayBeAlike ? std::ranges::find_if(samples_, isAlike) : samples_.end();
        if (sample == samples_.end())
            sample = samples_.insert(sample, {column, SampleOf(column, samples_.size(), kind_)});
        const bool isWhole = column.type == KXDB_LONG || column.type == KXDB_ULONG;
        if (!isWhole && !IsFraction(column)) return kxdbLiteral(sample->value, kRead);
        const std::size_t number = std::size_t(sample - samples_.begin());
        for (std::size_t run = sample->numbers.size(); run < kRuns; ++run)
            sample->numbers.push_back(isWhole ? QVariant(qlonglong(WholeOf(number, run)))
                                              : QVariant(FractionOf(column, number, run)));
        bound_.push_back(number);
        return "?";
    }

    const KX_DBCONNECTION& connection_;
    Samples kind_;
    std::set<std::string> names_;
    std::string tables_;
    std::vector<Sample> samples_;
    std::vector<std::size_t> bound_;  // the samples that are bound, in the order of their places
};

}  // namespace

// The first SELECT of a union.
static void TypeFirst(const KX_DBCONNECTION& connection, QSqlQuery& query, std::size_t placeholders,
                      std::vector<KX_DBCOLUMN>& columns) {
    std::vector<std::size_t> open = UntypedAmong(columns);
    if (open.empty()) return;
    const std::string sql = query.lastQuery().toStdString();
    const std::string all = kxdbWithoutConditions(sql);
    const KX_DBSELECT select = kxdbSplitSelect(all, kRead).value_or(KX_DBSELECT{});
    const auto items = kxdbItemsOfColumns(select.items, columns.size());
    const std::string from = select.from.empty() ? "" : "\nFROM " + std::string(select.from);
    for (const Samples samples : {Samples::ALIKE, Samples::DIFFERENT}) {
        if (open.empty()) break;
        const SampleTables tables(connection, all, samples);
        SampleTables::Runs together = tables.runsOf(all);
        std::erase_if(open, [&](std::size_t i) {
            if (items[i].empty()) return tables.applyType(together, i, together, i, columns[i]);
            // What can't be computed here leaves the others their types.
            SampleTables::Runs own =
                tables.runsOf(std::string(select.with) + "SELECT " + std::string(items[i]) + from);
            return tables.applyType(own, 0, together, i, columns[i]);
        });
    }
    TypeByValues(query, placeholders, columns, open);
    kxdbApplyRounding(sql, kRead, columns);
}

void kxdbTypeExpressions(const KX_DBCONNECTION& connection, QSqlQuery& query, std::size_t placeholders,
                         std::vector<KX_DBCOLUMN>& columns) {
    TypeFirst(connection, query, placeholders, columns);
    const std::string sql = query.lastQuery().toStdString();
    for (const std::string& next : kxdbUnitedWith(sql, kRead)) {
        QSqlQuery read = kxdbNewQuery(connection);
        if (!read.prepare(QString::fromStdString(next))) continue;
        std::vector<KX_DBCOLUMN> others = kxdbColumnsOf(read, true);
        TypeFirst(connection, read, kxdbPlaceholderCount(next, kRead), others);
        for (std::size_t i = 0; i < std::min(columns.size(), others.size()); ++i)
            Widen(columns[i], others[i]);
    }
    for (KX_DBCOLUMN& column : columns)
        if (column.expression && column.type == KXDB_DOUBLE) column.decimals = 0;
}
