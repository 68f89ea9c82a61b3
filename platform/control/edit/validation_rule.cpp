#include "control/edit/validation_rule.h"

#include "engine/access/scope.h"

namespace control {
namespace {

// The rows as they would be with the new value in its cell.
class Supposed final : public zve::RowSource {
  public:
    Supposed(const Report& report, long row, int column, const zve::Value& value, const std::string& typed)
        : rows_(report.placement), row_(row), column_(column), value_(value), typed_(typed) {}

    long rowCount() const override { return rows_.rowCount(); }
    zve::Value value(const zve::Reference& reference, long row) const override {
        const bool isNew = reference.kind == zve::Reference::Kind::Column && reference.index == column_;
        return isNew && row == row_ ? value_ : rows_.value(reference, row);
    }
    zve::RowRange groupRows(int level, long row) const override { return rows_.groupRows(level, row); }
    zve::RowRange pageRows(long row) const override { return rows_.pageRows(row); }
    zve::PagePosition pagePosition(long row) const override { return rows_.pagePosition(row); }
    std::string editText() const override { return typed_; }

    zve::Value evaluate(const ZVE_OBJECT& object, std::string_view text) const {
        std::string error;
        auto expression = zve::Expression::compile(text, zve::ObjectScope(object), error);
        return expression ? zve::Evaluator(std::move(*expression), *this).evaluate(row_) : zve::Value();
    }

  private:
    const Placement& rows_;
    long row_;
    int column_;
    const zve::Value& value_;
    const std::string& typed_;
};

}  // namespace

std::string BrokenRule(const Report& report, long row, int column, const zve::Value& value,
                       const std::string& typed) {
    const zve::Element& definition = *report.object->object.tableColumn(column);
    const std::string_view rule = definition.value("validation");
    if (rule.empty()) return {};
    const Supposed rows(report, row, column, value, typed);
    // A rule that nobody can decide, as about an empty cell, refuses nothing.
    if (zve::toDouble(rows.evaluate(*report.object, rule)).value_or(1) != 0) return {};
    const std::string message =
        zve::plainText(rows.evaluate(*report.object, definition.value("validationmsg")));
    if (!message.empty()) return message;
    return "\"" + typed + "\" breaks the validation rule of " + std::string(definition.value("name")) + ".";
}

}  // namespace control
