#include "painter/editing/new_compute_format.h"

#include <algorithm>

#include "engine/access/scope.h"
#include "engine/expression/lexer.h"
#include "engine/format/calendar.h"
#include "engine/format/display_format.h"
#include "engine/property/letter_case.h"
#include "painter/parts/design.h"

namespace {

using zve::Reference;
using zve::Type;

// What conditions may compare with: it leads to the texts that they choose.
std::vector<zve::Value> ConstantsIn(std::string_view text) {
    std::vector<zve::Value> constants = {zve::Value(), std::int64_t{0}};
    for (zve::Lexer words(text); words.current().kind != zve::Token::Kind::End; words.next())
        if (words.current().kind == zve::Token::Kind::Constant) constants.push_back(words.current().value);
    return constants;
}

// Ordinary rows, whose values are as long as most people's. Behind them stands one for each of the given
// values, which all columns have that can.
class TrialRows final : public zve::RowSource {
  public:
    TrialRows(const PZV_TABLEDEF& table, long ordinary, std::vector<zve::Value> values)
        : table_(table), ordinary_(ordinary), values_(std::move(values)) {}
    long lastOrdinary() const { return ordinary_; }
    long rowCount() const override { return ordinary_ + static_cast<long>(values_.size()); }
    zve::Value value(const Reference& reference, long row) const override {
        if (row > ordinary_) {
            const zve::Value& given = values_[static_cast<std::size_t>(row - ordinary_ - 1)];
            const Type type = zve::typeOf(given);
            if (zve::isNull(given) || type == reference.type ||
                (zve::isNumeric(type) && zve::isNumeric(reference.type)))
                return given;
        }
        return ordinaryValue(reference);
    }
    zve::PagePosition pagePosition(long) const override { return {999, 999, 1, 1}; }

  private:
    zve::Value ordinaryValue(const Reference& reference) const {
        constexpr std::size_t kUsualLength = 20;
        const auto column = std::ranges::find(table_.columns, reference.index, &PZV_TABLECOLUMN::number);
        const bool isColumn = reference.kind == Reference::Kind::Column && column != table_.columns.end();
        const std::size_t length = isColumn && column->length ? column->length : kUsualLength;
        switch (reference.type) {
            case Type::String:
                return std::string(std::min(length, kUsualLength), 'n');
            case Type::Date:
                return zve::currentDateTime().date;
            case Type::Time:
                return zve::currentDateTime().time;
            case Type::DateTime:
            case Type::Timestamp:
                return zve::currentDateTime();
            case Type::Long:
            case Type::UnsignedLong:
                return std::int64_t{123'456};
            default:
                return zve::isNumeric(reference.type) ? zve::Value(zve::Decimal{123'456'789, 2})
                                                      : zve::Value();
        }
    }

    const PZV_TABLEDEF& table_;
    const long ordinary_;
    const std::vector<zve::Value> values_;
};

std::optional<zve::Expression> Compiled(const PZV_PAINTER& painter, std::string_view text) {
    const PZV_COMPILED design = pzvWrittenObject(painter);
    std::string error;
    return zve::Expression::compile(text, zve::ObjectScope(*design), error);
}

// The longest one of the last ordinary row and those behind it.
std::string ResultIn(const TrialRows& rows, const zve::Expression& expression, std::string_view format) {
    zve::Evaluator evaluator(expression, rows);
    std::string longest;
    for (long row = rows.lastOrdinary(); row <= rows.rowCount(); ++row)
        if (std::string shown = zve::show(evaluator.evaluate(row), format, expression.type()).text;
            shown.size() > longest.size())
            longest = std::move(shown);
    constexpr std::size_t kLongest = 60;
    std::size_t end = std::min(longest.size(), kLongest);
    while (end < longest.size() && zve::continuesCharacter(longest[end])) --end;
    return longest.substr(0, end);
}

std::string FormatFor(Type type) {
    switch (type) {
        case Type::DateTime:
            return "[SHORTDATE] [TIME]";
        case Type::Date:
            return "[SHORTDATE]";
        case Type::Time:
            return "[TIME]";
        default:
            return "[GENERAL]";
    }
}

// Of the control that shows the column; empty for a column without one.
std::string FormatOfColumn(const PZV_PAINTER& painter, int number) {
    for (const auto& [id, control] : painter.controls)
        if (control->kind == PZV_KIND::COLUMN && control->number("id") == number)
            return std::string(control->value("format"));
    return {};
}

// Amounts that are only added and subtracted give one more amount: it stands below and beside the others.
// Empty where it is anything else.
std::string FormatOfAmounts(const PZV_PAINTER& painter, const zve::Expression& expression,
                            std::string_view text) {
    constexpr std::string_view kMakeOtherThings = "*/^<>=";
    if (expression.type() != Type::Decimal || text.find_first_of(kMakeOtherThings) != text.npos) return {};
    std::string common;
    for (const Reference& name : expression.references()) {
        if (name.kind != Reference::Kind::Column || !zve::isNumeric(name.type)) continue;
        const std::string format = FormatOfColumn(painter, name.index);
        if (format.empty() || (!common.empty() && format != common)) return {};
        common = format;
    }
    return common;
}

// What amounts are divided by leaves them amounts, unless it is one, too: that gives a share. A variance is
// none either.
bool GivesNoAmount(std::string_view text) {
    bool divides = false;
    for (zve::Lexer words(text); words.current().kind != zve::Token::Kind::End; words.next()) {
        const zve::Token& word = words.current();
        const bool refers = word.kind == zve::Token::Kind::Column ||
                            (word.kind == zve::Token::Kind::Name && !word.is("count"));
        if (word.is("var") || word.is("varp") || (divides && refers)) return true;
        divides = word.is("/") || (divides && word.is("("));
    }
    return false;
}

std::string FormatFor(const PZV_PAINTER& painter, const zve::Expression& expression, std::string_view text) {
    const std::vector<Reference>& names = expression.references();
    const bool isTotal = expression.hasTotals() && !zve::beginsWithName(text, "count") &&
                         !GivesNoAmount(text) && !names.empty() &&
                         names.front().kind == Reference::Kind::Column &&
                         zve::isNumeric(names.front().type) == zve::isNumeric(expression.type());
    const std::string own =
        isTotal ? FormatOfColumn(painter, names.front().index) : FormatOfAmounts(painter, expression, text);
    return own.empty() ? FormatFor(expression.type()) : own;
}

// A difference can be as long as what it is taken from, and the trial row doesn't tell.
int WidthOfNumbers(const PZV_PAINTER& painter, const zve::Expression& expression) {
    int width = 0;
    if (!zve::isNumeric(expression.type())) return width;
    for (const Reference& name : expression.references()) {
        if (name.kind != Reference::Kind::Column || !zve::isNumeric(name.type)) continue;
        for (const auto& [id, control] : painter.controls) {
            if (control->kind != PZV_KIND::COLUMN || control->number("id") != name.index) continue;
            const RECT rect = kxDrawGetGobPlace(painter.surface, control->gob).rect;
            width = std::max<int>(width, rect.right - rect.left);
        }
    }
    return width;
}

}  // namespace

PZV_EXPECTED pzvExpectedResult(const PZV_PAINTER& painter, const std::string& text) {
    constexpr std::string_view kUnknown = "nnnnnnnn";
    const auto expression = Compiled(painter, text);
    if (!expression) return {FormatFor(Type::None), std::string(kUnknown)};
    const std::string format = FormatFor(painter, *expression, text);
    std::string shown = ResultIn({painter.object->table, 1, {}}, *expression, format);
    if (shown.empty()) shown = kUnknown;
    return {format, std::move(shown), WidthOfNumbers(painter, *expression)};
}

std::string pzvLongestResult(const PZV_PAINTER& painter, const std::string& text, std::string_view format) {
    constexpr long kManyRows = 9000;
    const auto expression = Compiled(painter, text);
    if (!expression) return {};
    // A total stands below its column, and has its width.
    if (expression->type() != Type::String)
        return ResultIn({painter.object->table, 1, {}}, *expression, format);
    return ResultIn({painter.object->table, kManyRows, ConstantsIn(text)}, *expression, format);
}
