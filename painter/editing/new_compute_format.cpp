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

// The one with the longest names: what people make in May has to have room in September, too.
zve::DateTime LongestMoment() {
    const zve::DateNames& names = zve::formatSettings().names;
    const auto longest = [](const auto& all) {
        return std::ranges::max_element(all, {}, &std::string::size) - all.begin();
    };
    const auto month = static_cast<std::uint8_t>(longest(names.months) + 1);
    zve::Date date{zve::currentDateTime().date.year, month, 22};
    while (zve::dayOfWeek(date) != longest(names.days) + 1) ++date.day;
    return {date, {22, 50, 50}};
}

// Rows of an ordinary object: their values are as long as most people's. No column has those of another one,
// as their difference would be short.
class OrdinaryRows : public zve::RowSource {
  public:
    OrdinaryRows(const PZV_TABLEDEF& table, long count) : table_(table), count_(count) {}
    long rowCount() const override { return count_; }
    zve::Value value(const Reference& reference, long) const override {
        constexpr std::size_t kUsualLength = 20;
        const auto column = std::ranges::find(table_.columns, reference.index, &PZV_TABLECOLUMN::number);
        const bool isColumn = reference.kind == Reference::Kind::Column && column != table_.columns.end();
        const std::size_t length = isColumn && column->length ? column->length : kUsualLength;
        switch (reference.type) {
            case Type::String:
                return std::string(std::min(length, kUsualLength), 'n');
            case Type::Date:
                return dateOf(reference.index);
            case Type::Time:
                return moment_.time;
            case Type::DateTime:
            case Type::Timestamp:
                return zve::DateTime{dateOf(reference.index), moment_.time};
            case Type::Long:
            case Type::UnsignedLong:
                return std::int64_t{123'456 - 1'234LL * reference.index};
            default:
                return zve::isNumeric(reference.type)
                           ? zve::Value(zve::Decimal{123'456'789 - 1'234'567LL * reference.index, 2})
                           : zve::Value();
        }
    }
    zve::PagePosition pagePosition(long) const override { return {999, 999, 1, 1}; }
    zve::DateTime now() const override { return moment_; }

  private:
    // Long ago, as the days since then have many digits. After as many years a date has its weekday again.
    zve::Date dateOf(int column) const {
        constexpr int kSameDays = 28;
        zve::Date date = moment_.date;
        date.year -= kSameDays * (1 + column % 2);
        return date;
    }

    const PZV_TABLEDEF& table_;
    const long count_;
    const zve::DateTime moment_ = LongestMoment();
};

constexpr std::size_t kMostChoices = 100;

// On which conditions choose one way after the other, as nobody knows yet what rows will come. Those within a
// total choose for each of its rows: too many to try singly, they all go one way, and then all the other.
class RowsOfEachChoice final : public OrdinaryRows {
  public:
    using OrdinaryRows::OrdinaryRows;
    bool isChosen(bool) const override {
        if (asked_ == choices_.size()) choices_.push_back(true);
        return choices_[asked_++];
    }
    bool next() {
        asked_ = 0;
        if (choices_.size() > kMostChoices) {
            const bool wereTaken = choices_.front();
            choices_.assign(choices_.size(), false);
            return wereTaken;
        }
        while (!choices_.empty() && !choices_.back()) choices_.pop_back();
        if (!choices_.empty()) choices_.back() = false;
        return !choices_.empty();
    }

  private:
    mutable std::vector<bool> choices_;
    mutable std::size_t asked_ = 0;
};

std::string CutAtLongest(std::string text) {
    constexpr std::size_t kLongest = 60;
    std::size_t end = std::min(text.size(), kLongest);
    while (end < text.size() && zve::continuesCharacter(text[end])) --end;
    return text.substr(0, end);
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
    constexpr const char* kUnknown = "nnnnnnnn";
    constexpr long kManyRows = 9000;
    const PZV_COMPILED design = pzvWrittenObject(painter);
    std::string error;
    const auto expression = zve::Expression::compile(text, zve::ObjectScope(*design), error);
    if (!expression) return {FormatFor(Type::None), kUnknown, kUnknown};
    const std::string format = FormatFor(painter, *expression, text);
    const auto shownOn = [&](const OrdinaryRows& rows) {
        return zve::show(zve::Evaluator(*expression, rows).evaluate(1), format, expression->type()).text;
    };
    // A total stands below its column, and has its width.
    const bool isText = expression->type() == Type::String;
    std::string shown = shownOn(OrdinaryRows(painter.object->table, isText ? kManyRows : 1));
    if (shown.empty()) shown = kUnknown;
    std::string longest = shown;
    if (isText) {
        RowsOfEachChoice rows(painter.object->table, kManyRows);
        std::size_t tried = 0;
        do {
            if (std::string other = shownOn(rows); other.size() > longest.size()) longest = std::move(other);
        } while (++tried < kMostChoices && rows.next());
    }
    return {format, CutAtLongest(shown), CutAtLongest(longest), WidthOfNumbers(painter, *expression)};
}
