#include "control/data/update_procedure.h"

#include "control/data/retrieval_statement.h"
#include "database/writing.h"
#include "engine/access/scope.h"

namespace control {
namespace {

// What was deleted goes by what was retrieved: keys that the person changed before would find other rows.
zve::Value ValueIn(const Report& report, const SavedRow& row, int column, bool wantsOriginal = false) {
    return wantsOriginal || row.isDeleted ? report.rows->original(row.id, column)
                                          : report.rows->column(column).value(row.id);
}

// A row that doesn't show has no number by which expressions could ask for it: it stands alone.
class HiddenRow final : public zve::RowSource {
  public:
    HiddenRow(const Report& report, const SavedRow& row) : report_(report), row_(row) {}
    long rowCount() const override { return 1; }
    zve::Value value(const zve::Reference& reference, long) const override {
        if (reference.kind == zve::Reference::Kind::Argument) return report_.placement.value(reference, 0);
        const bool isColumn = reference.kind == zve::Reference::Kind::Column;
        return isColumn ? ValueIn(report_, row_, reference.index) : zve::Value();
    }

  private:
    const Report& report_;
    const SavedRow& row_;
};

// Nothing when the object hasn't all that the text names.
std::optional<zve::Value> Evaluate(const Report& report, const std::string& text, const SavedRow& row) {
    std::string error;
    auto expression = zve::Expression::compile(text, zve::ObjectScope(*report.object), error);
    if (!expression) return std::nullopt;
    const HiddenRow hidden(report, row);
    const zve::RowSource& source = row.shown ? static_cast<const zve::RowSource&>(report.placement) : hidden;
    return zve::Evaluator(std::move(*expression), source).evaluate(row.shown ? row.shown : 1);
}

bool ComesBack(const ZVE_UPDATEMETHOD::Argument& argument) {
    return argument.source == ZVE_ARGUMENTSOURCE::COLUMN && argument.direction != ZVE_ARGUMENTDIRECTION::IN;
}

// Nothing when the object hasn't what the argument takes.
std::optional<KX_DBVALUE> ValueFor(const Report& report, const ZVE_UPDATEMETHOD::Argument& argument,
                                   const SavedRow& row) {
    if (argument.source == ZVE_ARGUMENTSOURCE::UNUSED) return KX_DBVALUE();
    if (argument.source != ZVE_ARGUMENTSOURCE::COLUMN) {
        const auto value = Evaluate(report, argument.value, row);
        return value ? std::optional(Bound(*value)) : std::nullopt;
    }
    const int column = static_cast<int>(report.object->object.columnNumber(argument.value));
    if (!column) return std::nullopt;
    if (argument.direction == ZVE_ARGUMENTDIRECTION::OUT) return KX_DBVALUE();
    return Bound(ValueIn(report, row, column, argument.originalValue));
}

bool Refuse(KX_TRANSACTION& transaction, const ZVE_UPDATEMETHOD::Argument& argument) {
    transaction.errorCode = -1;
    transaction.errorText = "The procedure's argument \"" + argument.name + "\" takes \"" + argument.value +
                            "\", which the object doesn't have.";
    return false;
}

}  // namespace

bool CallProcedure(Report& report, KX_TRANSACTION& transaction, const ZVE_UPDATEMETHOD& method,
                   const SavedRow& row) {
    std::vector<KX_DBARGUMENT> arguments;
    for (const ZVE_UPDATEMETHOD::Argument& argument : method.arguments) {
        std::optional<KX_DBVALUE> value = ValueFor(report, argument, row);
        if (!value) return Refuse(transaction, argument);
        arguments.push_back({.name = argument.name,
                             .value = std::move(*value),
                             .takes = argument.direction != ZVE_ARGUMENTDIRECTION::OUT,
                             .answers = ComesBack(argument),
                             .isUnused = argument.source == ZVE_ARGUMENTSOURCE::UNUSED});
    }
    KX_DBROW answer;
    if (!kxvmDbCall(transaction, ProcedureIn(method.procedure), arguments, answer)) return false;
    std::size_t next = 0;
    for (const ZVE_UPDATEMETHOD::Argument& argument : method.arguments) {
        if (!ComesBack(argument) || next == answer.size()) continue;
        const int column = static_cast<int>(report.object->object.columnNumber(argument.value));
        if (column) report.rows->answered(row.id, column, CellOf(answer[next]));
        ++next;
    }
    return true;
}

}  // namespace control
