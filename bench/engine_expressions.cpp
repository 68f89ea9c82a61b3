// Evaluates expressions over growing numbers of rows. The peer is SQLite, which tells the same values from a
// table in memory, row by row. The cost of a row must not grow with their number.
#include <sqlite3.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <string>
#include <vector>

#include "engine/expression/expression.h"
#include "timing.h"

using namespace zve;

namespace {

// Evaluates five expressions for every row of a table in memory and has SQLite work out the same
// from a copy. Rows makes the values and answers the engine's questions about names, cells and
// groups, and Database fills its table from Rows, so both sides start from the same data. main
// adds up the results of each side, stops with 1 if the sums are too far apart, and otherwise
// prints the time for a row. Last it times the compiling of ever longer sums.
constexpr long kGroupSize = 20;

// Plays two parts: as Scope it tells the compiler what a name means, as RowSource it gives the
// evaluator the values. Rows count from 1, the vectors from 0.
class Rows : public Scope, public RowSource {
  public:
    explicit Rows(long count) {
        for (long row = 1; row <= count; ++row) {
            // The amounts repeat after 1000 rows and run from 0 to 249.75, so row 7 has 1.75.
            // Quarters are exact as doubles.
            amounts_.emplace_back(double(row % 1000) / 4);
            cities_.emplace_back(std::string(row % 2 ? "Bern" : "Basel"));
        }
    }
    // Any name but city is taken for amount, so a misspelt column in kPairs would still compile.
    std::optional<Reference> findName(std::string_view name) const override {
        return findColumn(name == "city" ? 2 : 1);
    }
    std::optional<Reference> findColumn(int number) const override {
        return Reference{Reference::Kind::Column, number, number == 2 ? Type::String : Type::Number};
    }
    int groupCount() const override { return 1; }
    long rowCount() const override { return long(amounts_.size()); }
    Value value(const Reference& reference, long row) const override {
        return (reference.index == 2 ? cities_ : amounts_)[std::size_t(row - 1)];
    }
    // There is one group level, so its number is ignored. Row 45 gives 44 / 20 * 20 + 1 = 41 and
    // the range 41 to 60. The end isn't cut at the last row, so the number of rows has to be a
    // multiple of kGroupSize, as the counts in main are.
    RowRange groupRows(int, long row) const override {
        const long first = (row - 1) / kGroupSize * kGroupSize + 1;
        return {first, first + kGroupSize - 1};
    }

  private:
    std::vector<Value> amounts_, cities_;
};

class Database {
  public:
    explicit Database(const Rows& rows) {
        sqlite3_open(":memory:", &database_);
        run("CREATE TABLE t (amount REAL, city TEXT, part INTEGER)", [](sqlite3_stmt*) {});
        sqlite3_stmt* insert = prepared("INSERT INTO t VALUES (?, ?, ?)");
        for (long row = 1; row <= rows.rowCount(); ++row) {
            const Value amount = rows.value(*rows.findColumn(1), row),
                        city = rows.value(*rows.findColumn(2), row);
            sqlite3_bind_double(insert, 1, std::get<double>(amount));
            // SQLITE_TRANSIENT makes SQLite copy the text, because the binding lasts longer than
            // city, which ends with this pass of the loop.
            sqlite3_bind_text(insert, 2, std::get<std::string>(city).c_str(), -1, SQLITE_TRANSIENT);
            // Must cut the rows as groupRows does: 41 to 60 all get part 2.
            sqlite3_bind_int64(insert, 3, (row - 1) / kGroupSize);
            sqlite3_step(insert);
            // Makes the statement ready to be bound and run again.
            sqlite3_reset(insert);
        }
        sqlite3_finalize(insert);
    }
    ~Database() { sqlite3_close(database_); }
    // The destructor closes the handle, so a copy would close it twice.
    Database(const Database&) = delete;
    Database& operator=(const Database&) = delete;

    // Also serves for statements without a result, for which take isn't called.
    template <typename Take>
    void run(const std::string& sql, Take take) {
        sqlite3_stmt* statement = prepared(sql);
        while (sqlite3_step(statement) == SQLITE_ROW) take(statement);
        sqlite3_finalize(statement);
    }

  private:
    // The caller has to finalize the statement. An error in the SQL ends the program here, so no
    // caller needs to check for null.
    sqlite3_stmt* prepared(const std::string& sql) {
        sqlite3_stmt* statement = nullptr;
        if (sqlite3_prepare_v2(database_, sql.c_str(), -1, &statement, nullptr) == SQLITE_OK)
            return statement;
        std::printf("%s\n", sqlite3_errmsg(database_));
        std::exit(1);
    }
    sqlite3* database_ = nullptr;
};

// The value as both sides can be compared: a number, or how long a text is.
double MeasureOf(const Value& value) {
    if (const auto* text = std::get_if<std::string>(&value)) return double(text->size());
    // A value that is no number counts as 0.
    return toDouble(value).value_or(0);
}
double MeasureOf(sqlite3_stmt* statement) {
    if (sqlite3_column_type(statement, 0) != SQLITE_TEXT) return sqlite3_column_double(statement, 0);
    // Called only for its effect: afterwards the number of bytes is that of the text in UTF-8.
    // 'BERN: 1.75' counts 10 on both sides.
    sqlite3_column_text(statement, 0);
    return sqlite3_column_bytes(statement, 0);
}

// Both texts must mean the same for each row, or main stops at that pair.
struct Pair {
    const char *text, *sql;
};

constexpr Pair kPairs[] = {
    {"amount * 1.08", "amount * 1.08"},
    {"if(amount > 100 and city = 'Bern', 255, 0)",
     "CASE WHEN amount > 100 AND city = 'Bern' THEN 255 ELSE 0 END"},
    {"amount / sum(amount for group 1)", "amount / sum(amount) OVER (PARTITION BY part)"},
    {"amount / sum(amount for all)", "amount / sum(amount) OVER ()"},
    {"upper(city) + ': ' + string(amount, '0.00')", "upper(city) || ': ' || printf('%.2f', amount)"},
};

}  // namespace

int main() {
    KeepFreedMemory();

    for (const long count : Sizes({1'000L, 10'000L, 100'000L})) {
        const Rows rows(count);
        Database database(rows);
        std::printf("%ld rows\n", count);
        for (const auto& [text, sql] : kPairs) {
            std::string error;
            const Expression expression = *Expression::compile(text, rows, error);
            double ours = 0, theirs = 0;
            // 1e6 turns milliseconds into nanoseconds, which are divided by the rows when printed:
            // 2 ms for 10000 rows are 200 ns a row.
            const double time = 1e6 * BestOf(5, [&] {
                                    // New for each run, so that nothing it has kept can shorten
                                    // the next one.
                                    Evaluator evaluator(expression, rows);
                                    // Starts again at 0, so that the sum compared below is that of
                                    // one run and not of all.
                                    ours = 0;
                                    for (long row = 1; row <= count; ++row)
                                        ours += MeasureOf(evaluator.evaluate(row));
                                });
            const double peer =
                1e6 * BestOf(5, [&] {
                    theirs = 0;
                    database.run("SELECT " + std::string(sql) + " FROM t",
                                 [&](sqlite3_stmt* statement) { theirs += MeasureOf(statement); });
                });
            // The two sides may round differently, so a millionth of SQLite's sum is allowed:
            // 0.001 for a sum of 1000. If that sum is 0, ours must be 0 too.
            if (std::abs(ours - theirs) > 1e-6 * std::abs(theirs)) {
                std::printf("%s differs\n", text);
                return 1;
            }
            std::printf("  %-45s %6.0f ns a row, SQLite %6.0f: %.2f\n", text, time / double(count),
                        peer / double(count), time / peer);
        }
    }
    std::string sum = "1";
    // The text is kept from size to size and only made longer, so the sizes must rise. For 10000
    // terms it ends at 20001 characters, which are 10000 plus signs between 10001 ones.
    for (const long terms : Sizes({10'000L, 100'000L})) {
        while (long(sum.size()) < 2 * terms) sum += "+1";
        const Rows rows(1);
        std::string error;
        // The result is dropped at once, so freeing it is part of the time.
        const double time = 1e6 * BestOf(5, [&] { Expression::compile(sum, rows, error); });
        std::printf("compile %ld terms: %.0f ns a term\n", terms, time / double(terms));
    }
}
