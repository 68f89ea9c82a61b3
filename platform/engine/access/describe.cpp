#include "engine/access/describe.h"

#include <algorithm>
#include <charconv>

#include "engine/access/check_box.h"
#include "engine/access/path.h"
#include "engine/access/property_values.h"
#include "engine/access/scope.h"
#include "engine/engine.h"
#include "engine/iterator/edit_style.h"
#include "engine/iterator/lists.h"
#include "engine/object/column_type.h"
#include "engine/property/letter_case.h"
#include "engine/source/escape.h"
#include "engine/source/scanner.h"
#include "engine/source/writer.h"

namespace zve {
namespace {

constexpr std::string_view kUnset = "?";
constexpr std::string_view kInvalid = "!";

class NoRows : public RowSource {
  public:
    long rowCount() const override { return 0; }
    Value value(const Reference&, long) const override { return {}; }
};

std::string joined(const std::vector<std::string_view>& names) {
    std::string text;
    for (std::string_view name : names) {
        if (!text.empty()) text += '\t';
        text += name;
    }
    return text;
}

std::string controlNames(const Object& object) {
    std::vector<std::string_view> names;
    for (const Element& element : object.elements) {
        if (!isControl(element.section)) continue;
        const std::string_view name = object.nameOfControl(element);
        if (!name.empty()) names.push_back(name);
    }
    return joined(names);
}

std::string propertyNames(Section section) {
    std::vector<std::string_view> names;
    for (const PropertyRow& row : propertyRows())
        if (row.homes & in(section)) names.push_back(row.name);
    return joined(names);
}

std::string columnCount(const Object& object) {
    return std::to_string(object.tableColumnCount());
}

std::string hasNestedReport(const Object& object) {
    return object.first(Section::REPORT) ? "yes" : "no";
}

struct ObjectAnswer {
    std::string_view path;
    std::string (*answer)(const Object& object);
};

constexpr ObjectAnswer kObjectAnswers[] = {
    {"objects", controlNames},
    {"attributes", [](const Object&) { return propertyNames(Section::OBJECT); }},
    {"column.count", columnCount},
    {"nested", hasNestedReport},
    {"syntax", writeObject},
    {"syntax.data", [](const Object& object) { return object.savedRows; }},
    {"data", [](const Object& object) { return object.savedRows; }},
    {"firstrowonpage", [](const Object&) { return std::string("0"); }},
    {"lastrowonpage", [](const Object&) { return std::string("0"); }},
    {"nest_arguments",
     [](const Object& object) {
         const Element* table = object.first(Section::TABLE);
         return table ? argumentGrid(table->value("arguments")) : std::string();
     }},
    {"selected", [](const Object& object) { return std::string(object.view.value("selected")); }},
    {"selected.data", [](const Object&) { return std::string(); }},
    {"printer",
     [](const Object& object) {
         return std::string(object.first(Section::OBJECT)->value("print.printername"));
     }},
};

std::string layer(const Element& control) {
    const std::string_view band = control.value("band");
    return sameName(band, "background") ? "1" : sameName(band, "foreground") ? "2" : "0";
}

std::string_view typeWord(Type type) {
    switch (type) {
        case Type::None:
            return kUnset;
        case Type::String:
            return "char";
        case Type::DateTime:
            return "datetime";
        case Type::Date:
            return "date";
        case Type::Time:
            return "time";
        case Type::Timestamp:
            return "timestamp";
        default:
            return "number";
    }
}

std::string_view maskType(const Element* column) {
    const Type type = column ? columnType(column->value("type")).type : Type::None;
    const bool isText = type == Type::None || type == Type::String || type == Type::Timestamp;
    return isText ? "string" : typeWord(type);
}

// Nothing when the column's type is stated.
std::optional<std::string> computedType(const ZVE_OBJECT& object, const Element& element) {
    const bool isField = element.section == Section::COMPUTE;
    const Element* column =
        element.section == Section::COLUMN ? object.object.tableColumn(element.number("id")) : &element;
    const std::string_view expression = isField  ? element.value("expression")
                                        : column ? column->value("compute")
                                                 : std::string_view();
    if (expression.empty() && !isField) return std::nullopt;
    return std::string(typeWord(ObjectScope(object).typeOf(expression)));
}

// What a control answers without having an attribute for it.
std::optional<std::string> controlAnswer(const ZVE_OBJECT& object, const Item& item) {
    const Element& element = *item.element;
    if (sameName(item.rest, "attributes")) return propertyNames(element.section);
    if (isControl(element.section) && sameName(item.rest, "layer")) return layer(element);
    if (element.section == Section::COLUMN && sameName(item.rest, "edit.style"))
        return std::string(editStyleName(std::max(editStyleOf(element), kEditStyle)));
    if (element.section == Section::COLUMN && sameName(item.rest, "editmask.type"))
        return std::string(maskType(object.object.tableColumn(element.number("id"))));
    if (sameName(item.rest, "coltype")) return computedType(object, element);
    if (element.section == Section::COLUMN && sameName(item.rest, "values")) {
        // The source may state a check box's values with the control alone.
        const Element* column = object.object.tableColumn(element.number("id"));
        if (column && !column->has("values") && editStyleOf(element) == kCheckBoxStyle)
            return checkBoxValues(element);
    }
    if (element.section == Section::COLUMN && findProperty(item.rest) == PropertyId("checkbox.threestates"))
        return hasThirdState(element) ? "yes" : "no";
    if (element.section == Section::TABLE_COLUMN && sameName(item.rest, "id"))
        return std::to_string(&element - object.object.tableColumn(1) + 1);
    return std::nullopt;
}

std::string attributeAnswer(const PropertyRow& row, const Attribute* attribute) {
    if (!attribute) return row.fallback.empty() ? std::string(kUnset) : toldValue(row, row.fallback);
    const std::string value = toldValue(row, attribute->value);
    if (row.choices == Choices::NAME_OR_NONE && sameName(value, "none")) return std::string(kUnset);
    if (!attribute->expression.empty()) return '"' + escapeLine(value) + '\t' + attribute->expression + '"';
    // Without its own quotes such a text would be taken for a value with an expression.
    if (row.takesExpression && (value.starts_with('"') || value.find('\t') != std::string::npos))
        return '"' + (value.find('\t') == std::string::npos ? value : escapeLine(value)) + '"';
    return value;
}

// evaluate('expression', row)
std::string evaluated(const ZVE_OBJECT& object, std::string_view request, const LiveState* live) {
    Scanner scanner(request);
    scanner.word();
    scanner.take('(');
    scanner.skipBlanks();
    const char quote = scanner.peek();
    if (quote != '\'' && quote != '"') return std::string(kInvalid);
    scanner.take(quote);
    const auto text = scanner.quoted(quote);
    if (!text) return std::string(kInvalid);
    scanner.skipBlanks();
    scanner.take(',');
    scanner.skipBlanks();
    const std::string_view number = scanner.word();
    long row = 0;
    if (std::from_chars(number.data(), number.data() + number.size(), row).ec != std::errc())
        return std::string(kInvalid);

    std::string error;
    const ObjectScope scope(object);
    auto expression = Expression::compile(unescapeQuoted(*text), scope, error);
    if (!expression) return std::string(kInvalid);
    const NoRows noRows;
    const RowSource& rows = !live ? noRows : expression->dependsOnAll() ? live->allRows() : live->rows();
    const Value value = Evaluator(std::move(*expression), rows).evaluate(row);
    return isNull(value) ? std::string(kUnset) : plainText(value);
}

std::string answer(const ZVE_OBJECT& object, std::string_view path, const LiveState* live) {
    if (beginsWithName(path, "evaluate(")) return evaluated(object, path, live);
    if (addressesObject(path)) {
        const std::string rest = lowerCase(path.substr(path.find('.') + 1));
        if (live)
            if (auto told = live->describe(rest)) return std::move(*told);
        for (const ObjectAnswer& row : kObjectAnswers)
            if (row.path == rest) return row.answer(object.object);
    } else if (const Item item = findItem(object.object, path); item.element) {
        if (auto told = controlAnswer(object, item)) return *told;
    }
    const std::vector<Place> places =
        path.starts_with('*') ? std::vector<Place>() : findPlaces(object.object, path);
    if (places.empty()) return std::string(kInvalid);
    const Place& place = places.front();
    const std::optional<Element> box = controlWithStates(object.object, place);
    const Element* element = box ? &*box : elementAt(object.object, place);
    const Attribute* attribute = element ? element->attribute(place.property) : nullptr;
    // Callers tell by "!" that an object has no such data source.
    const bool isSource =
        place.property == PropertyId("retrieve") || place.property == PropertyId("procedure");
    return isSource && !attribute ? std::string(kInvalid) : attributeAnswer(place.row(), attribute);
}

// A line for each answer, so that none can hold a line end.
void appendLine(std::string& lines, std::string_view answer) {
    for (char c : answer) {
        if (c == '\r' || c == '\n')
            lines += c == '\r' ? "~r" : "~n";
        else
            lines += c;
    }
}

// An expression to be evaluated may hold a tab.
std::size_t endOfPath(std::string_view paths) {
    if (!beginsWithName(paths, "evaluate(")) return paths.find('\t');
    Scanner scanner(paths);
    scanner.word();
    return scanner.parenthesised() ? paths.find('\t', scanner.position()) : std::string_view::npos;
}

}  // namespace

std::string describe(const ZVE_OBJECT& object, std::string_view paths, const LiveState* live) {
    std::size_t end = endOfPath(paths);
    if (end == std::string_view::npos) return answer(object, trimmed(paths), live);
    std::string lines;
    for (;;) {
        appendLine(lines, answer(object, trimmed(paths.substr(0, end)), live));
        paths.remove_prefix(std::min(end, paths.size() - 1) + 1);
        if (trimmed(paths).empty()) return lines;
        lines += '\n';
        end = endOfPath(paths);
    }
}

}  // namespace zve

std::string zveDescribe(const ZVE_OBJECT* object, std::string_view paths) {
    return object ? zve::describe(*object, paths) : "!";
}
