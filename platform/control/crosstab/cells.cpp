#include "control/crosstab/cells.h"

#include <algorithm>
#include <limits>
#include <numeric>
#include <span>
#include <unordered_map>

#include "control/data/sort_in_slices.h"
#include "engine/format/same_value.h"

namespace control {
namespace {

using Number = std::uint32_t;
constexpr Number kNone = ~Number{0};

// ---- The rows that an expression sees ----

class SourceRows final : public zve::RowSource {
  public:
    SourceRows(const zve::Rows& rows, const std::vector<zve::Value>& arguments,
               const std::function<bool()>& goOn)
        : rows_(rows), arguments_(arguments), goOn_(goOn) {}

    void see(std::span<const Number> rows) { seen_ = rows; }
    bool goesOn() const { return goesOn_; }

    long rowCount() const override { return static_cast<long>(seen_.size()); }
    zve::Value value(const zve::Reference& reference, long row) const override {
        const auto index = static_cast<std::size_t>(reference.index);
        if (reference.kind == zve::Reference::Kind::Argument)
            return index < arguments_.size() ? arguments_[index] : zve::Value();
        if (!look() || row < 1 || row > rowCount()) return {};
        // Who else shows the rows may have emptied them.
        const long number = seen_[static_cast<std::size_t>(row) - 1];
        return number <= rows_.count() ? rows_.value(number, reference.index) : zve::Value();
    }
    // Also for expressions that read nothing.
    bool look() const {
        constexpr unsigned kOften = 0x3FF;
        return (++asked_ & kOften) == 0 ? ask() : goesOn_;
    }
    bool ask() const { return goesOn_ = goesOn_ && goOn_(); }

  private:
    const zve::Rows& rows_;
    const std::vector<zve::Value>& arguments_;
    const std::function<bool()>& goOn_;
    std::span<const Number> seen_;  // numbers of rows, from 1
    mutable unsigned asked_ = 0;
    mutable bool goesOn_ = true;
};

std::vector<zve::Evaluator> Evaluators(const std::vector<zve::Expression>& expressions,
                                       const zve::RowSource& rows) {
    std::vector<zve::Evaluator> made;
    for (const zve::Expression& expression : expressions) made.emplace_back(expression, rows);
    return made;
}

// ---- Values that differ ----

// Numbers each combination in the order in which they come, and then by their values.
class Combinations {
  public:
    explicit Combinations(const std::vector<zve::Expression>& expressions) {
        for (const zve::Expression& expression : expressions) levels_.emplace_back(expression.type());
    }

    // Level by level: a combination is the one before it with one value more.
    template <class ValueOf>
    Number take(const ValueOf& valueOf) {
        Number number = 0;
        for (std::size_t i = 0; i < levels_.size(); ++i) {
            Level& level = levels_[i];
            zve::Value value = valueOf(i);
            auto [known, isNew] =
                level.values.try_emplace(std::move(value), static_cast<Number>(level.order.size()));
            if (isNew) level.order.append(known->first);
            const std::uint64_t longer = std::uint64_t{number} << 32 | known->second;
            const auto next = static_cast<Number>(level.parts.size());
            const auto [place, isNewPart] = level.numbers.try_emplace(longer, next);
            if (isNewPart) level.parts.push_back({number, known->second});
            number = place->second;
        }
        return number;
    }

    std::size_t count() const { return levels_.back().parts.size(); }

    // Answers the place of each number. When the work is ended there are none.
    std::vector<Number> arrange(const MayGoOn& goesOn) {
        const std::size_t depth = levels_.size();
        std::vector<Number> values;
        values.reserve(count() * depth);
        for (Number number = 0; number < count(); ++number) appendValues(number, values);
        std::vector<Number> order(count());
        std::iota(order.begin(), order.end(), Number{0});
        const auto isBefore = [&](Number left, Number right) {
            for (std::size_t i = 0; i < depth; ++i)
                if (const auto found =
                        levels_[i].order.compare(values[left * depth + i], values[right * depth + i]);
                    found != 0)
                    return found < 0;
            return false;
        };
        if (!SortInSlices(order, isBefore, goesOn)) return {};
        std::vector<Number> places(count());
        arranged.reserve(count());
        for (Number place = 0; place < count(); ++place) {
            places[order[place]] = place;
            Combination& combination = arranged.emplace_back();
            for (std::size_t i = 0; i < depth; ++i)
                combination.push_back(levels_[i].order.value(values[order[place] * depth + i]));
            if (!goesOn()) return {};
        }
        return places;
    }
    std::vector<Combination> arranged;

  private:
    struct Level {
        explicit Level(zve::Type type) : order(type == zve::Type::None ? zve::Type::String : type) {}
        std::unordered_map<zve::Value, Number, zve::SameValue, zve::SameValue> values;
        zve::Column order;  // the same values, to be compared as their type
        struct Part {
            Number before, value;
        };
        std::vector<Part> parts;
        std::unordered_map<std::uint64_t, Number> numbers;  // by the combination before and the value
    };

    void appendValues(Number number, std::vector<Number>& values) const {
        values.resize(values.size() + levels_.size());
        auto value = values.end();
        for (std::size_t i = levels_.size(); i-- > 0; number = levels_[i].parts[number].before)
            *--value = levels_[i].parts[number].value;
    }

    std::vector<Level> levels_;
};

// ---- The cells ----

// The rows in the order of their places, those of one place in the order in which they came.
std::vector<Number> InOrder(const std::vector<Number>& rows, const std::vector<Number>& places,
                            std::size_t count) {
    std::vector<std::size_t> begins(count + 1);
    for (const Number row : rows) ++begins[places[row - 1] + std::size_t{1}];
    std::partial_sum(begins.begin(), begins.end(), begins.begin());
    std::vector<Number> ordered(rows.size());
    for (const Number row : rows) ordered[begins[places[row - 1]]++] = row;
    return ordered;
}

// The part at the beginning whose rows have the same place.
std::span<const Number> Together(std::span<const Number> rows, const std::vector<Number>& places) {
    const auto end =
        std::ranges::find_if(rows, [&](Number row) { return places[row - 1] != places[rows.front() - 1]; });
    return rows.first(static_cast<std::size_t>(end - rows.begin()));
}

// Sums of real numbers have noise at their end. It shows where all digits before it are zeros or nines.
zve::Value WithoutNoise(zve::Value value) {
    constexpr std::size_t kDigits = 4;
    const auto* real = std::get_if<double>(&value);
    if (!real) return value;
    const double rounded = zve::withDigits(*real, std::numeric_limits<double>::digits10);
    return zve::plainText(rounded).size() + kDigits < zve::plainText(value).size() ? rounded : *real;
}

// What the values come to in the cells of each row, and over the whole of it.
class Filling {
  public:
    Filling(const std::vector<zve::Expression>& values, SourceRows& seen, std::size_t down,
            std::size_t across)
        : seen_(seen), values_(Evaluators(values, seen)), across_(across) {
        cells.reserve(down * (across + 1) * values.size());
    }

    void fill(std::span<const Number> row, const std::vector<Number>& columnPlaces) {
        const std::size_t begin = cells.size();
        cells.resize(begin + (across_ + 1) * values_.size());
        for (std::span<const Number> rest = row; !rest.empty();) {
            const std::span<const Number> cell = Together(rest, columnPlaces);
            evaluate(cell, begin + columnPlaces[cell.front() - 1] * values_.size());
            rest = rest.subspan(cell.size());
        }
        evaluate(row, begin + across_ * values_.size());
    }
    std::vector<zve::Value> cells;

  private:
    void evaluate(std::span<const Number> rows, std::size_t at) {
        seen_.see(rows);
        for (zve::Evaluator& value : values_) {
            value.rowsChanged();
            cells[at++] = WithoutNoise(value.evaluate(1));
        }
    }

    SourceRows& seen_;
    std::vector<zve::Evaluator> values_;
    std::size_t across_;
};

// Nobody looks at more columns, and each takes its time to be laid out. More cells don't fit into memory.
std::string ReasonAgainst(std::size_t down, std::size_t across, std::size_t values) {
    constexpr std::size_t kMostColumns = 2'000, kMostCells = 20'000'000;
    const std::size_t columns = across * values;
    if (columns <= kMostColumns && down * columns <= kMostCells) return {};
    return "The crosstab would be too large: it would have " + std::to_string(columns) +
           " columns of values for " + std::to_string(down) + " rows.";
}

}  // namespace

Crossed Cross(const CrosstabExpressions& expressions, const zve::Rows& source,
              const std::vector<zve::Value>& arguments, const std::vector<Combination>* only,
              const std::function<bool()>& goOn) {
    SourceRows seen(source, arguments, goOn);
    std::vector<Number> rows(static_cast<std::size_t>(source.count()));
    std::iota(rows.begin(), rows.end(), Number{1});
    const std::vector<Number> all = rows;
    seen.see(all);

    Combinations down(expressions.rows), across(expressions.columns);
    if (only)
        for (const Combination& combination : *only)
            across.take([&](std::size_t i) { return combination[i]; });
    std::vector<zve::Evaluator> rowValues = Evaluators(expressions.rows, seen);
    std::vector<zve::Evaluator> columnValues = Evaluators(expressions.columns, seen);
    std::vector<Number> rowPlaces(rows.size()), columnPlaces(rows.size());
    std::erase_if(rows, [&](Number row) {
        if (!seen.look()) return true;
        Number& column = columnPlaces[row - 1];
        column = across.take([&](std::size_t i) { return columnValues[i].evaluate(row); });
        if (only && column >= only->size()) return true;
        rowPlaces[row - 1] = down.take([&](std::size_t i) { return rowValues[i].evaluate(row); });
        return false;
    });
    Crossed crossed;
    crossed.rowsLeftOut = source.count() - std::ssize(rows);
    crossed.refusal =
        ReasonAgainst(down.count(), only ? only->size() : across.count(), expressions.values.size());
    if (!crossed.refusal.empty()) return crossed;
    const auto arrange = [&](Combinations& combinations, std::vector<Number>& places) {
        const std::vector<Number> arranged = combinations.arrange([&] { return seen.ask(); });
        for (Number& place : places)
            if (place < arranged.size()) place = arranged[place];
    };
    arrange(down, rowPlaces);
    if (!only) arrange(across, columnPlaces);
    if (!seen.ask()) return {};

    crossed.across = only ? *only : std::move(across.arranged);
    const std::vector<Number> ordered =
        InOrder(InOrder(rows, columnPlaces, crossed.across.size()), rowPlaces, down.count());
    Filling filling(expressions.values, seen, down.count(), crossed.across.size());
    for (std::span<const Number> rest = ordered; !rest.empty() && seen.goesOn();) {
        const std::span<const Number> row = Together(rest, rowPlaces);
        filling.fill(row, columnPlaces);
        rest = rest.subspan(row.size());
    }
    crossed.cells = std::move(filling.cells);
    crossed.down = std::move(down.arranged);
    return crossed;
}

}  // namespace control
