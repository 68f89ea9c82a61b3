#include "control/data/procedure.h"

#include "control/data/statement.h"
#include "database/writing.h"
#include "engine/access/scope.h"

namespace control {
namespace {

// A row that doesn't show has no number by which expressions could ask for it: it stands alone.
class HiddenRow final : public zve::RowSource {
  public:
    HiddenRow(const Report& report, zve::RowId row) : report_(report), row_(row) {}
    long rowCount() const override { return 1; }
    zve::Value value(const zve::Reference& reference, long) const override {
        if (reference.kind == zve::Reference::Kind::Argument) return report_.placement.value(reference, 0);
        const bool isColumn = reference.kind == zve::Reference::Kind::Column;
        return isColumn ? report_.rows->column(reference.index).value(row_) : zve::Value();
    }

  private:
    const Report& report_;
    zve::RowId row_;
};

zve::Value Evaluate(const Report& report, const std::string& text, zve::RowId row, long shown) {
    std::string error;
    auto expression = zve::Expression::compile(text, zve::ObjectScope(*report.object), error);
    if (!expression) return {};
    const HiddenRow hidden(report, row);
    const zve::RowSource& source = shown ? static_cast<const zve::RowSource&>(report.placement) : hidden;
    return zve::Evaluator(std::move(*expression), source).evaluate(shown ? shown : 1);
}

bool ComesBack(const ZVE_UPDATEMETHOD::Argument& argument) {
    return argument.source == ZVE_ARGUMENTSOURCE::COLUMN && argument.direction != ZVE_ARGUMENTDIRECTION::IN;
}

KX_DBVALUE ValueFor(const Report& report, const ZVE_UPDATEMETHOD::Argument& argument, zve::RowId row,
                    long shown) {
    if (argument.source == ZVE_ARGUMENTSOURCE::UNUSED) return {};
    if (argument.source != ZVE_ARGUMENTSOURCE::COLUMN)
        return Bound(Evaluate(report, argument.value, row, shown));
    const int column = static_cast<int>(report.object->object.columnNumber(argument.value));
    if (!column || argument.direction == ZVE_ARGUMENTDIRECTION::OUT) return {};
    return Bound(argument.originalValue ? report.rows->original(row, column)
                                        : report.rows->column(column).value(row));
}

}  // namespace

bool CallProcedure(Report& report, KX_TRANSACTION& transaction, const ZVE_UPDATEMETHOD& method,
                   zve::RowId row, long shown) {
    std::vector<KX_DBARGUMENT> arguments;
    for (const ZVE_UPDATEMETHOD::Argument& argument : method.arguments)
        arguments.push_back({.value = ValueFor(report, argument, row, shown),
                             .takes = argument.direction != ZVE_ARGUMENTDIRECTION::OUT,
                             .answers = ComesBack(argument),
                             .isUnused = argument.source == ZVE_ARGUMENTSOURCE::UNUSED});
    KX_DBROW answer;
    if (!kxvmDbCall(transaction, ProcedureIn(method.procedure), arguments, answer)) return false;
    std::size_t next = 0;
    for (const ZVE_UPDATEMETHOD::Argument& argument : method.arguments) {
        if (!ComesBack(argument) || next == answer.size()) continue;
        const int column = static_cast<int>(report.object->object.columnNumber(argument.value));
        if (column) report.rows->answered(row, column, CellOf(answer[next]));
        ++next;
    }
    return true;
}

}  // namespace control
