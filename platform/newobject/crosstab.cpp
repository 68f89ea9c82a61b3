// The values of some columns stand across, those of others down, and sums where they meet.
#include <algorithm>
#include <set>
#include <sstream>

#include "ascii/capitals.h"
#include "engine/access/rewrite.h"
#include "engine/access/scope.h"
#include "engine/engine.h"
#include "engine/expression/lexer.h"
#include "engine/iterator/lists.h"
#include "engine/object/column_type.h"
#include "engine/property/letter_case.h"
#include "engine/source/writer.h"
#include "newobject/crosstab.h"
#include "newobject/styles.h"

using zve::Element;
using zve::Section;

namespace newobject {
namespace {

constexpr int kEdge = 4;
constexpr int kGap = 8;
constexpr int kAir = 4;
constexpr const char* kTotal = "Grand total";

// ---- What the expressions result in ----

struct Result {
    ZVE_NEWCOLUMN column;
    std::string total;    // the aggregate that adds such values up; empty: none does
    std::string table{};  // whose column it adds up as it is stored
};

// A function, and nothing before or behind it.
struct Call {
    std::string function;
    std::string argument;  // without "for crosstab"
};
std::optional<Call> CallIn(const std::string& expression) {
    zve::Lexer lexer(expression);
    Call call{lexer.current().text, {}};
    if (lexer.current().kind != zve::Token::Kind::Name || lexer.following() != '(') return std::nullopt;
    lexer.next();
    const std::size_t begin = lexer.current().end;
    std::optional<std::size_t> end;
    for (int depth = 1; depth > 0;) {
        lexer.next();
        depth += lexer.current().is("(") - lexer.current().is(")");
        if (!end && (depth == 0 || lexer.current().is("for"))) end = lexer.current().begin;
    }
    if (lexer.following()) return std::nullopt;
    const std::size_t last = expression.find_last_not_of(' ', *end - 1);
    call.argument = expression.substr(begin, last + 1 - begin);
    return call;
}

// Sums of sums are sums; of averages there is no total but from the rows themselves.
std::string TotalOf(const std::string& function) {
    if (function == "sum" || function == "count") return "sum";
    return function == "min" || function == "max" ? function : std::string();
}

std::string Spoken(std::string function) {
    constexpr std::pair<std::string_view, std::string_view> kShort[] = {
        {"avg", "Average"}, {"max", "Maximum"}, {"min", "Minimum"}};
    for (const auto& [name, word] : kShort)
        if (name == function) return std::string(word);
    function[0] = ascii::toUpper(function[0]);
    return function;
}

// "sum_amount" for "sum(amount for crosstab)".
std::string NameFor(const std::string& expression) {
    constexpr int kMostWords = 3;
    std::string name;
    int words = 0;
    for (zve::Lexer lexer(expression); lexer.current().kind != zve::Token::Kind::End; lexer.next()) {
        if (lexer.current().is("for")) break;
        if (lexer.current().kind != zve::Token::Kind::Name) continue;
        name += (name.empty() ? "" : "_") + lexer.current().text;
        ++words;
    }
    return words && words <= kMostWords ? name : "compute";
}

std::string WithoutRange(std::string expression) {
    constexpr std::string_view kRange = " for crosstab";
    for (std::size_t at = 0; (at = expression.find(kRange, at)) != std::string::npos;)
        expression.erase(at, kRange.size());
    return expression;
}

Result ResultOf(const std::string& expression) {
    Result result;
    result.column.name = NameFor(expression);
    if (const auto call = CallIn(expression); call && !call->argument.empty()) {
        result.column.heading = Spoken(call->function) + " of " + call->argument;
        std::ranges::replace(result.column.heading, '_', ' ');
        result.total = TotalOf(call->function);
    } else if (!zve::sameName(expression, result.column.name)) {
        result.column.heading = WithoutRange(expression);
    }
    return result;
}

// Empty for what is reckoned.
std::string TableOf(std::string_view name, const ZVE_OBJECT& base) {
    for (const Element& column : base.object.first(Section::TABLE)->children) {
        const std::string_view stored = column.value("dbname");
        const std::size_t end = stored.find('.');
        const bool isStored = end != stored.npos && stored.find_first_of("*/+-(") == stored.npos;
        if (isStored && zve::sameName(column.value("name"), name)) return std::string(stored.substr(0, end));
    }
    return {};
}

std::optional<std::vector<Result>> ResultsOf(std::string_view list, const ZVE_OBJECT& base,
                                             std::string& error) {
    const zve::ObjectScope scope(base);
    const auto items = zve::Expression::compileList(list, scope, error);
    if (!items) return std::nullopt;
    std::vector<Result> results;
    for (const auto& [text, expression] : *items) {
        Result& result = results.emplace_back(ResultOf(text));
        result.column.type = static_cast<std::uint8_t>(expression.type());
        for (const zve::Reference& reference : expression.references()) {
            if (reference.kind != zve::Reference::Kind::Column) continue;
            const zve::ColumnType type =
                zve::columnType(base.object.tableColumn(reference.index)->value("type"));
            result.column.length = std::max(result.column.length, type.length);
            result.column.decimals = std::max<std::uint16_t>(result.column.decimals, type.decimals);
        }
        if (!result.total.empty()) result.table = TableOf(CallIn(text)->argument, base);
    }
    return results;
}

// ---- The layout ----

struct Part {
    std::size_t first;  // of the draft's columns
    std::size_t count;
};

class CrosstabLayout {
  public:
    CrosstabLayout(Draft& draft, Part rows, Part levels, Part values, std::vector<std::string> totals)
        : draft_(draft), rows_(rows), levels_(levels), values_(values), totals_(std::move(totals)) {}

    void lay() {
        placeAcross();
        layHeader();
        layDetail();
        laySummary();
        draft_.band(Section::FOOTER, 0);
        SetProcessing(draft_, Processing::Crosstab);
    }

  private:
    struct Place {
        std::size_t column;
        int x, width;
    };
    const Column& column(std::size_t number) const { return draft_.columns()[number]; }
    bool hasOneValue() const { return values_.count == 1; }

    int widthOf(std::size_t number, bool hasLabel) const {
        const int label = hasLabel ? draft_.boldTexts().width(column(number).label) + kSlack : 0;
        return std::max(draft_.usualWidth(column(number)), label);
    }

    // Its heading takes some lines rather than the room of values.
    int widthOfValue(std::size_t number) const {
        constexpr int kMostLines = 3, kStep = 4;
        int width = draft_.sumWidth(column(number));
        if (hasOneValue()) return width;
        std::istringstream words(column(number).label);
        for (std::string word; words >> word;) width = std::max(width, draft_.texts().width(word) + kSlack);
        while (linesOf(number, width) > kMostLines || nearlyFits(number, width)) width += kStep;
        return width;
    }
    // Such a heading has a line less when it's shown, and would stand higher than those beside it.
    bool nearlyFits(std::size_t number, int width) const {
        return linesOf(number, width) != linesOf(number, width + kSlack);
    }
    int linesOf(std::size_t number, int width) const {
        return draft_.texts().linesIn(column(number).label, width - kSlack);
    }

    void placeAcross() {
        int x = kEdge;
        const auto place = [&](std::vector<Place>& places, std::size_t number, int width) {
            places.push_back({number, x, width});
            x += width + kGap;
        };
        for (std::size_t i = 0; i < rows_.count; ++i)
            place(left_, rows_.first + i, widthOf(rows_.first + i, true));
        const int total = draft_.boldTexts().width(kTotal) + kSlack;
        if (const int missing = total - boxOver(left_, 0).width; missing > 0) {
            left_.back().width += missing;
            x += missing;
        }
        // The values of the innermost level stand over those that belong to them.
        constexpr int kMostCharacters = 14;
        const int name = draft_.usualWidth(column(levels_.first + levels_.count - 1), kMostCharacters);
        const int least = (name + static_cast<int>(values_.count) - 1) / static_cast<int>(values_.count);
        for (std::size_t i = 0; i < values_.count; ++i)
            place(middle_, values_.first + i, std::max(widthOfValue(values_.first + i), least));
        for (const Place& value : middle_)
            place(right_, value.column + values_.count, std::max(value.width, hasOneValue() ? total : 0));
    }

    Box boxOver(const std::vector<Place>& places, int y) const {
        const int x = places.front().x;
        return {x, y, places.back().x + places.back().width - x, draft_.line()};
    }
    Align alignmentOver(const Place& value) const {
        return hasOneValue() ? AlignmentOf(column(value.column)) : Align::Left;
    }
    void heading(const std::string& name, const std::string& text, const Box& box, Align align) {
        draft_.text("header", name, text, box, align).set("font.weight", kBold);
    }
    static void repeat(Element& element) { element.set("crosstab.repeat", "yes"); }

    void layHeader() {
        const int line = draft_.line();
        int y = kAir;
        std::string levels;
        for (std::size_t i = 0; i < levels_.count; ++i)
            levels += (i ? " / " : "") + column(levels_.first + i).label;
        if (hasOneValue()) {
            const std::string& label = column(values_.first).label;
            Box box = boxOver(left_, y);
            const int needed = draft_.boldTexts().width(label) + kSlack;
            if (needed > box.width) y += line;
            box.width = std::max(box.width, needed);
            heading("values_t", label, box, Align::Left);
        }
        // Whoever makes a column narrower moves what reaches beyond it to the left. Once there are rows,
        // these reach over all columns that belong to them.
        Box first{middle_.front().x, y, middle_.front().width, line};
        draft_.text("header", "columns_t", levels, first, Align::Left);
        for (std::size_t i = 0; i < levels_.count; ++i) {
            const bool isInnermost = i + 1 == levels_.count;  // others are found where their columns begin
            first.y = y += line;
            Element& level = draft_.column("header", levels_.first + i, first,
                                           isInnermost ? alignmentOver(middle_.front()) : Align::Left);
            level.set("font.weight", kBold);
            repeat(level);
        }
        heading("total_t", kTotal, boxOver(right_, y), alignmentOver(middle_.front()));
        if (!hasOneValue()) {
            int lines = 1;
            for (const Place& value : middle_) lines = std::max(lines, linesOf(value.column, value.width));
            y += lines * line;  // they end with the last one
            for (const Place& value : middle_) repeat(labelOf(value, value.column, y));
            for (const Place& total : right_) labelOf(total, total.column - values_.count, y);
        }
        for (const Place& row : left_)
            heading(column(row.column).name + "_t", column(row.column).label, {row.x, y, row.width, line},
                    AlignmentOf(column(row.column)));
        draft_.band(Section::HEADER, y + line + kAir, kTint);
    }

    // Only computed fields repeat, so that the text is an expression.
    Element& labelOf(const Place& place, std::size_t number, int y) {
        const Column& value = column(number);
        const int above = (linesOf(number, place.width) - 1) * draft_.line();
        Element& label =
            draft_.compute("header", column(place.column).name + "_t", '"' + zveEscapeText(value.label) + '"',
                           {place.x, y - above, place.width, above + draft_.line()}, AlignmentOf(value));
        return label;
    }

    void layDetail() {
        Element& detail = draft_.band(Section::DETAIL, kAir + draft_.line() + kAir);
        for (const std::vector<Place>* places : {&left_, &middle_, &right_})
            for (const Place& place : *places) {
                Element& field =
                    draft_.column("detail", place.column, {place.x, kAir, place.width, draft_.line()},
                                  AlignmentOf(column(place.column)));
                if (places != &left_) field.set("format", SumFormatOf(column(place.column)));
                if (places == &left_) GrowWithText(draft_, column(place.column), place.width, field, detail);
                if (places == &middle_) repeat(field);
                if (places == &right_) field.set("font.weight", kBold);
            }
    }

    // One would stay as long as it is when people make a column narrower or wider.
    void layTotalLines() {
        constexpr int kRule = 2;
        const auto rule = [&](const Place& first, const Place& last) {
            draft_.rule("summary", "total_line", first.x, last.x + last.width, kRule);
        };
        for (const Place& row : left_) rule(row, row);
        rule(middle_.front(), middle_.back());  // over what repeats
        for (const Place& total : right_) rule(total, total);
    }

    void laySummary() {
        if (std::ranges::all_of(totals_, &std::string::empty)) {
            draft_.band(Section::SUMMARY, 0);
            return;
        }
        layTotalLines();
        draft_.text("summary", "totals_t", kTotal, boxOver(left_, kAir), Align::Left)
            .set("font.weight", kBold);
        for (const std::vector<Place>* places : {&middle_, &right_})
            for (std::size_t i = 0; i < places->size(); ++i) {
                if (totals_[i].empty()) continue;
                const Place& place = (*places)[i];
                const Column& value = column(place.column);
                Element& total = draft_.compute(
                    "summary", "all_" + value.name, totals_[i] + '(' + value.name + " for all)",
                    {place.x, kAir, place.width, draft_.line()}, AlignmentOf(value));
                total.set("format", SumFormatOf(value));
                total.set("font.weight", kBold);
                if (places == &middle_) repeat(total);
            }
        draft_.band(Section::SUMMARY, kAir + draft_.line() + kAir);
    }

    Draft& draft_;
    Part rows_, levels_, values_;
    std::vector<std::string> totals_;  // for each value
    std::vector<Place> left_, middle_, right_;
};

// ---- The object ----

// How the first control of a kind looks.
Element LookOf(const ZVE_OBJECT& object, Section section) {
    Element look(section);
    if (const Element* first = object.object.first(section))
        std::ranges::copy_if(first->attributes, std::back_inserter(look.attributes), SaysLook);
    look.set("font.weight", "400");
    return look;
}

// The rows that arrive have other columns than the crosstab: what they are stands beside their names.
void FillTable(Draft& draft, const ZVE_OBJECT& base) {
    Element& table = draft.table();
    table = *base.object.first(Section::TABLE);
    std::vector<Element> sources = std::move(table.children);
    table.children.clear();
    for (const Column& column : draft.columns()) {
        Element& made = table.children.emplace_back(Section::TABLE_COLUMN);
        made.set("type", TypeOf(column));
        made.set("updatewhereclause", "no");
        made.set("name", column.name);
        made.set("dbname", column.dbName);
    }
    constexpr zve::PropertyId kOfOtherColumns[] = {"update", "updatewhere", "updatekeyinplace",
                                                   "sort",   "filter",      "crosstabdata"};
    std::erase_if(table.attributes, [&](const zve::Attribute& attribute) {
        return std::ranges::find(kOfOtherColumns, attribute.property) != std::end(kOfOtherColumns);
    });
    std::vector<std::string> types;
    for (const Element& source : sources) types.emplace_back(source.value("type"));
    zve::setCrosstabData(table, types);
}

Element WithSourceNames(Element section, const ZVE_OBJECT& base) {
    std::string names;
    for (const Element& source : base.object.first(Section::TABLE)->children)
        names.append(names.empty() ? "" : ", ").append(source.value("name"));
    section.set("sourcenames", names);
    return section;
}

// Where the source's columns take many decimals. What nothing adds up, such as an average, may have no end:
// only the column's own then say how many are worth reading.
void ShowAsAmount(Column& column, bool isAddedUp) {
    constexpr int kUsual = 2;
    if (column.type != zve::Type::Decimal || column.decimals <= kDbMostDecimals) return;
    const bool hasMore = isAddedUp || column.decimals < kDbAnyDecimals;
    column.moreDecimals = hasMore ? column.decimals - kUsual : 0;
    column.decimals = kUsual;
}

struct Described {
    std::vector<Column> columns{};  // behind the values their totals
    Part rows{}, levels{}, values{};
    std::vector<std::string> totals{};  // how each value is added up; empty: it isn't
};

std::optional<Described> ReadDescription(const Element& section, const ZVE_OBJECT& base, std::string& error) {
    Described described;
    std::vector<ZVE_NEWCOLUMN> columns;
    std::vector<std::string> tables;
    const auto take = [&](zve::PropertyId list, Part& part) {
        const auto results = ResultsOf(section.value(list), base, error);
        if (!results) return false;
        part = {columns.size(), results->size()};
        described.totals.clear();
        tables.clear();
        for (const Result& result : *results) {
            columns.push_back(result.column);
            described.totals.push_back(result.total);
            tables.push_back(result.table);
        }
        return true;
    };
    const Part& values = described.values;
    if (!take("rows", described.rows) || !take("columns", described.levels) ||
        !take("values", described.values))
        return std::nullopt;
    for (std::size_t i = 0; i < values.count; ++i) {
        ZVE_NEWCOLUMN total = columns[values.first + i];
        total.name += "_total";
        columns.push_back(std::move(total));
    }
    described.columns = ColumnsOf(columns);
    LabelColumns(described.columns);
    for (Column& column : described.columns) column.isStored = false;
    for (std::size_t i = values.first; i < described.columns.size(); ++i) {
        const std::size_t value = (i - values.first) % values.count;
        described.columns[i].table = tables[value];
        ShowAsAmount(described.columns[i], !described.totals[value].empty());
    }
    return described;
}

std::unique_ptr<ZVE_OBJECT> Build(const ZVE_OBJECT& base, const ZVE_OBJECT* before, std::string& error) {
    const Element* section = base.object.first(Section::CROSSTAB);
    if (!section || !base.object.first(Section::TABLE)) {
        error = "The object isn't described as a crosstab.";
        return nullptr;
    }
    std::optional<Described> described = ReadDescription(*section, base, error);
    if (!described) return nullptr;
    Element texts = before ? LookOf(*before, Section::COLUMN) : LookOf(base, Section::TEXT);
    texts.section = Section::TEXT;
    std::vector<Element> style{*base.object.first(Section::OBJECT), std::move(texts),
                               LookOf(before ? *before : base, Section::COLUMN)};
    if (const Element* html = base.object.first(Section::HTMLTABLE)) style.push_back(*html);
    Draft draft(std::move(described->columns), std::move(style));
    FillTable(draft, base);
    CrosstabLayout(draft, described->rows, described->levels, described->values, std::move(described->totals))
        .lay();

    auto made = std::make_unique<ZVE_OBJECT>();
    made->libraries = base.libraries;
    made->object = draft.object();
    std::vector<Element>& elements = made->object.elements;
    elements.insert(std::ranges::find_if(
                        elements, [](const Element& element) { return element.section > Section::GROUPBOX; }),
                    WithSourceNames(*section, base));
    made->object.forgetNames();
    return made;
}

// What the person called otherwise in a source that is still the same; empty otherwise.
zve::ColumnChanges RenamedIn(const ZVE_OBJECT& base, const ZVE_OBJECT& source) {
    const Element &now = *base.object.first(Section::TABLE), &before = *source.object.first(Section::TABLE);
    zve::ColumnChanges renamed;
    const bool isSame = now.value("retrieve") == before.value("retrieve") &&
                        now.value("procedure") == before.value("procedure") &&
                        now.children.size() == before.children.size();
    for (std::size_t i = 0; isSame && i < now.children.size(); ++i)
        if (const auto name = now.children[i].value("name"), former = before.children[i].value("name");
            name != former)
            renamed.names[zve::lowerCase(former)] = name;
    return renamed;
}

// Calls everything in a crosstab as its definition would lead to now.
void FollowNames(const ZVE_OBJECT& base, ZVE_OBJECT& before, ZVE_OBJECT& madeBefore) {
    ZVE_OBJECT source = zveCrosstabSource(before);
    const zve::ColumnChanges renamed = RenamedIn(base, source);
    if (renamed.names.empty()) return;
    Rename(source, renamed);
    std::string ignored;
    if (const auto made = Build(source, nullptr, ignored)) {
        const zve::ColumnChanges changes = NamesFrom(madeBefore, *made);
        Rename(before, changes);
        Rename(madeBefore, changes);
    }
}

}  // namespace

bool SaysLook(const zve::Attribute& attribute) {
    const std::string_view name = attribute.name();
    return name.starts_with("font.") || name.starts_with("background.") || name == "border" ||
           name == "color";
}

}  // namespace newobject

ZVE_OBJECT* zveBuildCrosstab(const ZVE_OBJECT& base, const ZVE_OBJECT* before, std::string& told) {
    std::unique_ptr<ZVE_OBJECT> made = newobject::Build(base, before, told);
    if (!made || !before) return made.release();
    std::string ignored;
    if (const auto madeBefore = newobject::Build(zveCrosstabSource(*before), before, ignored)) {
        // Fixed columns follow from the rows as well.
        const bool isDynamic = before->object.first(Section::OBJECT)->flag("crosstab.dynamic");
        if (isDynamic && zve::writeObject(made->object) == zve::writeObject(madeBefore->object))
            return zveCopyObject(before);
        ZVE_OBJECT former = *before;
        newobject::FollowNames(base, former, *madeBefore);
        told = newobject::KeepChanges(*made, former, *madeBefore);
    }
    return made.release();
}

bool zveRepeatsInCrosstab(const ZVE_OBJECT& crosstab, const std::string& expression) {
    std::set<std::string, std::less<>> names;
    std::set<std::int64_t> numbers;
    for (const Element& control : crosstab.object.elements) {
        if (!control.flag("crosstab.repeat")) continue;
        names.insert(zve::lowerCase(crosstab.object.nameOfControl(control)));
        const Element* column = crosstab.object.tableColumn(control.number("id"));
        if (control.section != Section::COLUMN || !column) continue;
        names.insert(zve::lowerCase(column->value("name")));
        numbers.insert(control.number("id"));
    }
    bool found = false;
    zve::replaceWords(expression, [&](const zve::Lexer& lexer) -> std::optional<std::string> {
        const zve::Token& word = lexer.current();
        found =
            found || names.contains(zve::nameAt(lexer)) ||
            (word.kind == zve::Token::Kind::Column && numbers.contains(std::get<std::int64_t>(word.value)));
        return std::nullopt;
    });
    return found;
}

ZVE_OBJECT zveCrosstabSource(const ZVE_OBJECT& crosstab) {
    ZVE_OBJECT source;
    source.libraries = crosstab.libraries;
    source.object.need(Section::OBJECT) = *crosstab.object.first(Section::OBJECT);
    Element& table = source.object.need(Section::TABLE);
    if (const Element* made = crosstab.object.first(Section::TABLE)) table = *made;
    table.children.clear();
    const Element& definition = *crosstab.object.first(Section::CROSSTAB);
    const std::vector<std::string> names = zveGetCrosstabAttrs(&crosstab, definition).sourceNames;
    const std::vector<std::string> types = zveGetObjectHeader(&crosstab).crosstabData;
    for (std::size_t i = 0; i < std::min(names.size(), types.size()); ++i) {
        Element& column = table.children.emplace_back(Section::TABLE_COLUMN);
        column.set("type", types[i]);
        column.set("name", names[i]);
    }
    source.object.need(Section::CROSSTAB) = definition;
    source.object.forgetNames();
    return source;
}
