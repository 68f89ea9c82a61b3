#include "control/edit/validation_rule.h"

#include <map>

#include "engine/access/scope.h"

namespace control {
namespace {

// The rows as they would be with the new value in its cell.
class Supposed final : public zve::RowSource {
  public:
    Supposed(const Report& report, int column) : rows_(report.placement), column_(column) {}

    void suppose(long row, const zve::Value& value, const std::string& typed) {
        row_ = row;
        value_ = value;
        typed_ = typed;
    }

    long rowCount() const override { return rows_.rowCount(); }
    zve::Value value(const zve::Reference& reference, long row) const override {
        const bool isNew = reference.kind == zve::Reference::Kind::Column && reference.index == column_;
        return isNew && row == row_ ? value_ : rows_.value(reference, row);
    }
    zve::RowRange groupRows(int level, long row) const override { return rows_.groupRows(level, row); }
    zve::RowRange pageRows(long row) const override { return rows_.pageRows(row); }
    zve::PagePosition pagePosition(long row) const override { return rows_.pagePosition(row); }
    std::string editText() const override { return typed_; }

  private:
    const Placement& rows_;
    int column_;
    long row_ = 0;
    zve::Value value_;
    std::string typed_;
};

class Rule {
  public:
    Rule(const Report& report, int column)
        : report_(report),
          definition_(*report.object->object.tableColumn(column)),
          rows_(report, column),
          condition_(compiled("validation")) {}
    Rule(const Rule&) = delete;  // its expression reads its rows

    std::string refusal(long row, const zve::Value& value, const std::string& typed) {
        rows_.suppose(row, value, typed);
        // A rule that nobody can decide, as about an empty cell, refuses nothing.
        if (!condition_ || zve::toDouble(condition_->evaluate(row)).value_or(1) != 0) return {};
        auto told = compiled("validationmsg");
        const std::string message = told ? zve::plainText(told->evaluate(row)) : std::string();
        if (!message.empty()) return message;
        return "\"" + typed + "\" breaks the validation rule of " + std::string(definition_.value("name")) +
               ".";
    }

  private:
    std::optional<zve::Evaluator> compiled(zve::PropertyId property) const {
        std::string error;
        auto expression =
            zve::Expression::compile(definition_.value(property), zve::ObjectScope(*report_.object), error);
        if (!expression) return std::nullopt;
        return std::optional<zve::Evaluator>(std::in_place, std::move(*expression), rows_);
    }

    const Report& report_;
    const zve::Element& definition_;
    Supposed rows_;
    std::optional<zve::Evaluator> condition_;
};

}  // namespace

std::string BrokenRule(const Report& report, long row, int column, const zve::Value& value,
                       const std::string& typed) {
    if (report.object->object.tableColumn(column)->value("validation").empty()) return {};
    return Rule(report, column).refusal(row, value, typed);
}

void FindBrokenRules(const Report& report, zve::RowRange rows, Refusals& refusals, const MayGoOn& goesOn) {
    constexpr long kBetweenQuestions = 256;
    std::map<int, Rule> rules;
    for (int column = 1; const zve::Element* each = report.object->object.tableColumn(column); ++column)
        if (!each->value("validation").empty()) rules.try_emplace(column, report, column);
    if (rules.empty()) return;
    for (long row = rows.first; row <= rows.last; ++row) {
        for (auto& [column, rule] : rules) {
            const zve::Value value = report.rows->value(row, column);
            const std::string refusal = rule.refusal(row, value, zve::plainText(value));
            if (!refusal.empty()) refusals.add(row - rows.first + 1, refusal);
        }
        if (row % kBetweenQuestions == 0 && !goesOn()) break;
    }
}

}  // namespace control
