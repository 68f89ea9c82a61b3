// The expressions of computed fields, filters, validation rules and properties: a text is compiled once and
// evaluated for many rows. Which functions there are: functions.h.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/format/value.h"

namespace zve {

// What a name or #n stands for. The index is the scope's own; the row source gets it back.
struct Reference {
    enum class Kind : std::uint8_t { Column, Argument, Computed };
    Kind kind = Kind::Column;
    int index = 0;
    Type type = Type::None;
    bool isList = false;  // an argument that takes several values; only "in" may use it
    int subtotalOf = 0;   // the group, of a computed field that is nothing but its subtotal
};

// The names that an expression may use.
class Scope {
  public:
    virtual ~Scope() = default;
    virtual std::optional<Reference> findName(std::string_view name) const = 0;  // in lower case
    virtual std::optional<Reference> findColumn(int number) const = 0;           // #number, from 1
    virtual int groupCount() const { return 0; }
    // Why a name or #n that exists cannot be used, in one sentence; empty when there is none of it.
    virtual std::string problemWith(std::string_view) const { return {}; }
};

// Rows count from 1; both ends belong to the range; empty when last < first.
struct RowRange {
    long first = 1;
    long last = 0;
};

struct PagePosition {
    int page = 1;
    int pageCount = 1;
    int pageAcross = 1;
    int pageCountAcross = 1;
};

// The rows that an expression is evaluated over. "for crosstab" and "for graph" mean all rows of the
// source: whoever builds a crosstab cell or a graph point hands in just the rows that belong to it.
class RowSource {
  public:
    virtual ~RowSource() = default;
    virtual long rowCount() const = 0;
    // For an argument the row says nothing. A computed field is best answered by an Evaluator of its own.
    virtual Value value(const Reference& reference, long row) const = 0;
    virtual RowRange groupRows(int level, long row) const;  // the row's group; all rows by default
    virtual RowRange pageRows(long row) const;              // the rows on the row's page; all by default
    virtual PagePosition pagePosition(long row) const;
    virtual std::string editText() const;  // what the user has typed into the cell being validated
    virtual DateTime now() const;
    // Whether if() and case() take what stands behind a condition.
    virtual bool isChosen(bool isTrue) const { return isTrue; }
};

struct Program;

class Expression {
  public:
    enum class Purpose { Value, Condition };

    // Nothing when the text is no valid expression; the error then says why in one sentence.
    static std::optional<Expression> compile(std::string_view text, const Scope& scope, std::string& error,
                                             Purpose purpose = Purpose::Value);

    struct ListItem;
    // A list separated by commas, each item with its own text, comments included.
    static std::optional<std::vector<ListItem>> compileList(std::string_view text, const Scope& scope,
                                                            std::string& error);

    Type type() const;
    const std::vector<Reference>& references() const;
    bool hasTotals() const;     // over several rows
    bool dependsOnAll() const;  // the rows: it has totals, or says how many there are
    int subtotalOf() const;     // the group, where it is nothing but its subtotal; 0 otherwise
    bool isCallOf(std::string_view function) const;

  private:
    friend class Evaluator;
    explicit Expression(std::shared_ptr<const Program> program) : program_(std::move(program)) {}
    std::shared_ptr<const Program> program_;
};

struct Expression::ListItem {
    std::string text;
    Expression expression;
};

// Evaluates one expression over one row source and remembers its aggregates. Not for several threads.
class Evaluator {
  public:
    Evaluator(Expression expression, const RowSource& rows);
    ~Evaluator();
    Evaluator(Evaluator&&) noexcept;

    // Null where the value is missing or impossible (division by zero, a date out of range, a computed
    // field that uses itself).
    Value evaluate(long row);
    Type type() const;      // of what it evaluates to
    bool isTrue(long row);  // null counts as false
    void rowsChanged();     // call after any change of rows, groups, pages or arguments
    void rowsAdded();       // behind the last one: totals go on from where they stood

  private:
    struct Run;
    struct Total;
    std::shared_ptr<const Program> program_;
    const RowSource* rows_;
    std::vector<Value> stack_;
    std::vector<std::unordered_map<long, Total>> aggregates_;  // per aggregate: by first row of the range
    std::optional<long> lastRow_;
    Value lastValue_;
    bool busy_ = false;
};

bool isCommentedOut(std::string_view text);  // nothing but blanks and comments

}  // namespace zve
