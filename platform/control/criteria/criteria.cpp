#include "control/criteria/criteria.h"

#include <algorithm>

#include "control/criteria/star_columns.h"
#include "control/edit/terms.h"
#include "control/edit/typed_value.h"
#include "database/comparing.h"
#include "database/quoting.h"
#include "database/sql_text.h"
#include "engine/engine.h"
#include "engine/format/display_format.h"
#include "engine/format/edit_mask.h"
#include "engine/format/written_value.h"
#include "engine/iterator/edit_options.h"
#include "engine/object/column_type.h"
#include "engine/object/model.h"
#include "engine/object/processing.h"
#include "engine/property/letter_case.h"
#include "engine/rows/rows.h"
#include "engine/source/saved_rows_refit.h"
#include "engine/source/scanner.h"
#include "newobject/newobject.h"

namespace control {
namespace {

constexpr std::string_view kLike = "like";
// The longer ones come before those that they begin with.
constexpr std::string_view kComparisons[] = {"<=", ">=",  "<>",       "!=",      "<",          ">",
                                             "=",  kLike, "not like", "is null", "is not null"};

bool IsWordCharacter(char c) {
    return std::isalnum(static_cast<unsigned char>(c)) || c == '_';
}

// Empty when the text begins with none.
std::string_view ComparisonAt(std::string_view text) {
    for (const std::string_view comparison : kComparisons) {
        const std::string_view rest = text.substr(std::min(comparison.size(), text.size()));
        const bool isWhole = !IsWordCharacter(comparison.back()) || rest.empty() || !IsWordCharacter(rest[0]);
        if (isWhole && zve::sameName(text.substr(0, comparison.size()), comparison)) return comparison;
    }
    return {};
}

bool TakesValue(std::string_view comparison) {
    return !comparison.ends_with("null");
}

// Where such a word goes on with a comparison: others belong to the value, and so does all between quotes.
// The end when none does.
std::size_t FindJoin(std::string_view text, std::string_view join) {
    for (std::size_t at = 0; at + join.size() < text.size(); ++at) {
        const std::size_t close = text[at] == '"' ? text.find('"', at + 1) : text.npos;
        if (close != text.npos)
            at = close;
        else if (zve::sameName(text.substr(at, join.size()), join) &&
                 !ComparisonAt(zve::trimmed(text.substr(at + join.size()))).empty())
            return at;
    }
    return text.size();
}

// How to write what SQL says with words that join nothing here. As a text all of it would be looked for, and
// found nowhere. Empty without such words, and where a list may have them.
std::string_view AdviceOn(const AskedColumn& column, std::string_view text) {
    constexpr std::string_view kNot = "not ", kIn = "in", kBetween = "between ", kAnd = " and ";
    constexpr std::string_view kLines = " Write each value into a line of its own.";
    if (column.entry == Entry::Listed) return {};
    if (FindJoin(text, " or ") < text.size()) return kLines;
    const std::string_view first = ComparisonAt(text);
    if (!TakesValue(first) && zve::beginsWithName(zve::trimmed(text.substr(first.size())), "or "))
        return kLines;
    if (zve::beginsWithName(text, kNot)) text = zve::trimmed(text.substr(kNot.size()));
    const bool isList = zve::beginsWithName(text, kIn) && text.ends_with(')') &&
                        zve::trimmed(text.substr(kIn.size())).starts_with('(');
    if (isList) return kLines;
    const bool isRange = !column.onlyEqual && zve::beginsWithName(text, kBetween) &&
                         zve::lowerCase(text).find(kAnd) != text.npos;
    return isRange ? " Write a range as in >= 10 and <= 20." : "";
}

// Null when the text is no value of the column. Among moments a date stays one: it is the whole day.
zve::Value ValueOf(const AskedColumn& column, std::string_view comparison, std::string_view text,
                   bool isStored) {
    const bool isText = column.type == zve::Type::String || comparison.ends_with(kLike);
    if (!isText && column.type == zve::Type::DateTime)
        if (const auto day = zve::writtenDay(text, column.picture)) return *day;
    return isText     ? zve::Value(std::string(text))
           : isStored ? zve::storedValue(text, column.type)
                      : zve::writtenValue(text, column.type, column.picture);
}

bool IsMaskedText(const ZVE_COLUMNATTRS& attributes, zve::Type type) {
    return type == zve::Type::String && attributes.editStyle & kEditMaskStyle &&
           !(attributes.editStyle & zve::MASK_CODE_TABLE);
}

// The mask of a date or a number leaves out the signs of a comparison, as if nobody had typed them.
bool HidesComparisons(const ZVE_COLUMNATTRS& attributes, zve::Type type) {
    return attributes.editStyle & kEditMaskStyle && !(attributes.editStyle & zve::MASK_CODE_TABLE) &&
           type != zve::Type::String && !attributes.criteriaRequired;
}

Entry EntryOf(const ZVE_COLUMNATTRS& attributes, zve::Type type) {
    const std::uint32_t style = attributes.editStyle;
    if (attributes.criteriaOverrideEdit || !style || HidesComparisons(attributes, type)) return Entry::Free;
    const bool isOpenList = (style & kDropDownListStyle && style & zve::LIST_EDITABLE) ||
                            (style & kDropDownChildStyle && style & zve::CHILD_EDITABLE);
    if (isOpenList || (style & kEditStyle && style & zve::EDIT_CODE_TABLE)) return Entry::Listed;
    return style & kEditStyle ? Entry::Styled : Entry::Chosen;
}

// `column comparison value`, with the scanner in front of it.
std::optional<Condition> ParseCondition(const std::vector<AskedColumn>& columns, std::string_view text,
                                        zve::Scanner& scanner) {
    const auto take = [&](std::string_view part) {
        scanner.moveTo(scanner.position() + part.size());
        scanner.skipBlanks();
    };
    scanner.skipBlanks();
    const std::string_view rest = text.substr(scanner.position());
    const std::string_view name = rest.substr(0, rest.find_first_of(" \t\r\n<>=!"));
    const auto column = std::ranges::find_if(
        columns, [&](const AskedColumn& each) { return zve::sameName(each.name, name); });
    take(name);
    const std::string_view comparison = ComparisonAt(text.substr(scanner.position()));
    if (column == columns.end() || comparison.empty()) return std::nullopt;
    take(comparison);
    Condition condition{.place = column->place, .comparison = std::string(comparison)};
    if (!TakesValue(comparison)) return condition;
    if (scanner.take(':')) {
        condition.name = scanner.word();
        return condition;
    }
    const auto value = scanner.take('"') ? scanner.quoted('"') : scanner.word();
    if (value) condition.value = ValueOf(*column, comparison, zveUnescapeText(*value), true);
    return zve::isNull(condition.value) ? std::nullopt : std::optional(std::move(condition));
}

std::string_view WithoutEnd(std::string_view sql) {
    const std::size_t last = sql.find_last_not_of("; \t\r\n");
    return sql.substr(0, last == std::string_view::npos ? 0 : last + 1);
}

bool IsCrosstab(const ZVE_OBJECT& object) {
    return zve::processingOf(object.object) == zve::Processing::Crosstab &&
           object.object.first(zve::Section::CROSSTAB);
}

// `source` has the columns that the SELECT fills. Only a crosstab shows others.
std::vector<AskedColumn> ColumnsOf(const ZVE_OBJECT& source, const ZVE_OBJECT& shown) {
    std::vector<AskedColumn> columns;
    int place = 0;
    for (const int number : zve::filledColumns(source.object)) {
        const zve::Element& data = *source.object.tableColumn(number);
        AskedColumn column{.place = ++place, .number = number, .name = std::string(data.value("name"))};
        column.type = zve::columnType(data.value("type")).type;
        if (&source != &shown) column.number = static_cast<int>(shown.object.columnNumber(column.name));
        const zve::Element* known = shown.object.tableColumn(column.number);
        if (!known || column.type == zve::Type::Blob || column.type == zve::Type::Timestamp) continue;
        if (column.name.empty()) column.name = '#' + std::to_string(column.number);
        column.isPrompted = known->flag("criteria.dialog");
        if (const ZVE_CONTROL* control = shown.object.columnControl(column.number)) {
            const ZVE_COLUMNATTRS attributes = zveGetColumnAttrs(*control);
            column.entry = EntryOf(attributes, column.type);
            column.onlyEqual = attributes.criteriaRequired;
            column.picture = PictureOf(*control);
            if (IsMaskedText(attributes, column.type)) column.mask = attributes.editFormat;
        }
        columns.push_back(std::move(column));
    }
    return columns;
}

// Input methods of East Asia make wide signs of these keys. Texts may hold them.
std::string WithPlainComparisons(std::string_view typed, zve::Type type) {
    constexpr std::pair<std::string_view, std::string_view> kWide[] = {{"＜", "<"}, {"＞", ">"}, {"＝", "="}};
    std::string plain(typed);
    if (type == zve::Type::String) return plain;
    for (const auto& [wide, narrow] : kWide)
        for (std::size_t at = 0; (at = plain.find(wide, at)) != plain.npos;)
            plain.replace(at, wide.size(), narrow);
    return plain;
}

}  // namespace

std::vector<AskedColumn> AskedColumns(const ZVE_OBJECT& object) {
    if (zveGetObjectHeader(&object).dataSource != ZVE_DATASOURCE::SELECT) return {};
    return IsCrosstab(object) ? ColumnsOf(zveCrosstabSource(object), object) : ColumnsOf(object, object);
}

TypedConditions ReadConditions(const AskedColumn& column, std::string_view text, bool takesNames) {
    TypedConditions read;
    const std::string plain = WithPlainComparisons(zve::trimmed(text), column.type);
    const bool isText = column.type == zve::Type::String;
    constexpr const char* kQuotes = " A text with such words stands in quotes: \"…\"";
    for (text = plain; !text.empty();) {
        const std::size_t end = FindJoin(text, " and ");
        std::string_view typed = zve::trimmed(text.substr(0, end));
        if (const std::string_view advice = AdviceOn(column, typed); !advice.empty())
            return {{}, CannotBe(typed, column.name) + std::string(advice) + (isText ? kQuotes : "")};
        text = zve::trimmed(text.substr(std::min(end + 4, text.size())));
        const std::string_view whole = typed;
        Condition condition{.place = column.place, .comparison = std::string(ComparisonAt(typed))};
        typed = zve::trimmed(typed.substr(condition.comparison.size()));
        // As in "Is Null and Void".
        if (!TakesValue(condition.comparison) && !typed.empty()) condition.comparison.clear(), typed = whole;
        const bool isPattern = isText && typed.find('%') != typed.npos;
        if (condition.comparison.empty())
            condition.comparison = isPattern && !column.onlyEqual ? kLike : std::string_view("=");
        if (column.onlyEqual && condition.comparison != "=")
            return {{}, column.name + " takes a value only, no comparison."};
        if (typed.empty() && TakesValue(condition.comparison))
            return {{},
                    "Behind \"" + condition.comparison + "\" the value for " + column.name + " is missing."};
        if (takesNames && typed.starts_with(':'))
            condition.name = zve::trimmed(typed.substr(1));
        else if (TakesValue(condition.comparison))
            condition.value = ValueOf(column, condition.comparison, zve::withoutQuotes(typed), false);
        const bool isPlain = typed.find_first_of("%_") == typed.npos && zve::withoutQuotes(typed) == typed;
        if (isText && isPlain && condition.comparison == kLike && condition.name.empty())
            condition.title = whole;
        if (TakesValue(condition.comparison) && condition.name.empty() && zve::isNull(condition.value))
            return {{}, CannotBe(typed, column.name, column.type, column.picture)};
        read.conditions.push_back(std::move(condition));
    }
    return read;
}

namespace {

// As the person would type it: in the shortest form that is read as the same condition.
std::string TextOf(const AskedColumn& column, const Condition& condition, bool isFirst) {
    if (!TakesValue(condition.comparison)) return condition.comparison;
    if (!condition.title.empty()) return condition.title;
    const bool needsComparison = !isFirst || condition.comparison != "=";
    if (!condition.name.empty())
        return (needsComparison ? condition.comparison + " :" : ":") + condition.name;
    const std::string plain = zve::plainText(condition.value);
    const auto isClear = [&](const std::string& text) {
        const std::vector<Condition> read = ReadConditions(column, text, false).conditions;
        return read.size() == 1 && read[0].comparison == condition.comparison &&
               zve::isSame(read[0].value, condition.value);
    };
    // In the column's own picture the day that people write may be another one.
    const bool isPattern = condition.comparison.ends_with(kLike);
    for (const std::string& value :
         {isPattern ? plain : zve::localText(plain, typeOf(condition.value)), plain}) {
        if (isFirst && isClear(value)) return value;
        if (const std::string compared = condition.comparison + ' ' + value; isClear(compared))
            return compared;
    }
    return condition.comparison + " \"" + plain + '"';
}

}  // namespace

std::string TextOfConditions(const AskedColumn& column, const std::vector<Condition>& line) {
    std::string text;
    for (const Condition& condition : line) {
        if (condition.place != column.place) continue;
        if (column.entry == Entry::Chosen) return zve::plainText(condition.value);
        text += (text.empty() ? "" : " and ") + TextOf(column, condition, text.empty());
    }
    return text;
}

std::string CriteriaText(const std::vector<AskedColumn>& columns, const Criteria& criteria) {
    std::string text;
    for (const std::vector<Condition>& line : criteria) {
        std::string_view join = text.empty() ? "" : " or ";
        for (const Condition& condition : line) {
            const auto column = std::ranges::find(columns, condition.place, &AskedColumn::place);
            text += std::string(join) + column->name + ' ' + condition.comparison;
            if (!condition.name.empty())
                text += " :" + condition.name;
            else if (TakesValue(condition.comparison))
                text += " \"" + zveEscapeText(zve::plainText(condition.value)) + '"';
            join = " and ";
        }
    }
    return text;
}

std::optional<Criteria> ParseCriteria(const std::vector<AskedColumn>& columns, std::string_view text) {
    text = zve::trimmed(text);
    Criteria criteria;
    zve::Scanner scanner(text);
    for (std::string_view join = text.empty() ? "" : "or"; !join.empty(); join = scanner.word()) {
        if (zve::sameName(join, "or"))
            criteria.emplace_back();
        else if (!zve::sameName(join, "and"))
            return std::nullopt;
        std::optional<Condition> condition = ParseCondition(columns, text, scanner);
        if (!condition) return std::nullopt;
        criteria.back().push_back(std::move(*condition));
        scanner.skipBlanks();
    }
    return scanner.atEnd() ? std::optional(std::move(criteria)) : std::nullopt;
}

namespace {

// What the rows may have for the condition: behind a mask two texts may look the same.
std::vector<zve::Value> ValuesFor(const Condition& condition, const std::vector<AskedColumn>& asked) {
    if (!condition.namesakes.empty()) return condition.namesakes;
    if (!condition.title.empty()) return {condition.value, condition.title};
    const auto column = std::ranges::find(asked, condition.place, &AskedColumn::place);
    const auto* text = std::get_if<std::string>(&condition.value);
    const bool isMasked =
        text && condition.comparison == "=" && column != asked.end() && !column->mask.empty();
    const auto mask = isMasked ? zve::readEditMask(column->mask, zve::MaskKind::String) : nullptr;
    if (!mask) return {condition.value};
    const std::vector<std::string> forms = zve::storedForms(*mask, *text);
    return {forms.begin(), forms.end()};
}

// The columns are called c1, c2 … by their places: names of their own may be missing, or the same for two.
std::string ConditionOf(const Criteria& criteria, const std::vector<AskedColumn>& shown,
                        const KX_TRANSACTION& transaction, const std::vector<KX_DBCOLUMN>& columns,
                        const std::vector<std::size_t>& places, std::vector<KX_DBVALUE>& values) {
    std::string lines;
    for (const std::vector<Condition>& line : criteria) {
        lines += lines.empty() ? "((" : " OR (";
        for (const Condition& condition : line) {
            if (&condition != &line.front()) lines += " AND ";
            auto place = static_cast<std::size_t>(condition.place);
            if (place <= places.size()) place = places[place - 1];
            KX_DBASKED asked{.column = place <= columns.size() ? columns[place - 1] : KX_DBCOLUMN(),
                             .name = 'c' + std::to_string(place),
                             .comparison = condition.comparison};
            // SQLite knows no types of expressions.
            const bool isMoment = std::holds_alternative<zve::DateTime>(condition.value) ||
                                  std::holds_alternative<zve::Date>(condition.value);
            if (isMoment && asked.column.type != KXDB_DATE) asked.column.type = KXDB_DATETIME;
            const auto ask = [&](const zve::Value& value) {
                asked.value = zve::plainText(value);
                return kxvmDbAsked(transaction, asked, [&] { return WriteCompared(value, values); });
            };
            std::string any;
            for (const zve::Value& value : ValuesFor(condition, shown))
                any += (any.empty() ? "(" : " OR ") + ask(value);
            lines += any + ')';
        }
        lines += ')';
    }
    return lines + ')';
}

// So that the statement gives the rows that are asked for, with the columns where the object has them. False:
// the error tells why not.
bool Arrange(KX_TRANSACTION& transaction, Statement& statement, const ZVE_OBJECT& object,
             const std::vector<Criteria>& criteria, std::string& error, std::vector<KX_DBCOLUMN>& columns) {
    const KX_DBDIALECT dialect = kxvmDbDialect(transaction);
    const std::string_view select = WithoutEnd(statement.sql);
    const bool isRestricted = !std::ranges::all_of(criteria, &Criteria::empty);
    const bool hasStar = kxdbHasStar(select, dialect);
    if (!isRestricted && !hasStar) return true;
    if (columns.empty()) columns = kxvmDbResultColumns(transaction, std::string(select));
    if (columns.empty()) {
        if (isRestricted) error = transaction.errorText;
        return !isRestricted;  // whoever opens it hears what is wrong
    }
    std::vector<std::size_t> places;
    if (hasStar)
        places = IsCrosstab(object) ? StarPlaces(zveCrosstabSource(object).object, columns, error)
                                    : StarPlaces(object.object, columns, error);
    if (!error.empty()) return false;
    if (!isRestricted && places.empty()) return true;
    std::string wanted;
    for (const Criteria& each : criteria)
        if (!each.empty())
            wanted += (wanted.empty() ? "" : " AND ") +
                      ConditionOf(each, AskedColumns(object), transaction, columns, places, statement.values);
    statement.sql = kxdbRestrict(select, columns, wanted.empty() ? "1 = 1" : wanted, dialect, places);
    return true;
}

}  // namespace

KX_DBCURSOROWNER OpenRows(KX_TRANSACTION& transaction, const ZVE_OBJECT& object,
                          const std::vector<zve::Value>& arguments, const std::vector<Criteria>& criteria,
                          std::string& error, std::vector<KX_DBCOLUMN>* known) {
    std::vector<KX_DBCOLUMN> columns;
    const ZVE_OBJECTHEADER header = zveGetObjectHeader(&object);
    const bool isSelect = header.dataSource == ZVE_DATASOURCE::SELECT;
    Statement statement = Retrieving(transaction, header, arguments);
    if (!isSelect && !std::ranges::all_of(criteria, &Criteria::empty))
        statement.error = "Criteria need a SELECT.";
    error = statement.error;
    if (!error.empty() ||
        (isSelect && !Arrange(transaction, statement, object, criteria, error, known ? *known : columns)))
        return nullptr;
    const KX_DBCURSOROWNER cursor =
        kxvmDbOpen(transaction, statement.sql, statement.values, statement.may, statement.result);
    if (!cursor) error = transaction.errorText;
    return cursor;
}

}  // namespace control
