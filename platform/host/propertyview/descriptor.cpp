#include "host/propertyview/descriptor.h"

#include <algorithm>
#include <cstdlib>

#include "host/propertyview/font_fields.h"

namespace host {
namespace {

// Keys are written in several ways ("Values", "values"); of two with one name the first counts.
class Fields {
  public:
    explicit Fields(std::string_view text) {
        for (const std::string& field : SplitText(text, '\t')) {
            const std::size_t end = field.find('=');
            if (end != std::string::npos)
                fields_.emplace_back(Folded(field.substr(0, end)), field.substr(end + 1));
        }
    }
    const std::string* find(std::string_view key) const {
        const auto found = std::ranges::find(fields_, key, &std::pair<std::string, std::string>::first);
        return found == fields_.end() ? nullptr : &found->second;
    }
    std::string text(std::string_view key) const {
        const std::string* value = find(key);
        return value ? *value : std::string();
    }
    std::string folded(std::string_view key) const { return Folded(text(key)); }
    bool flag(std::string_view key) const { return folded(key) == "true"; }
    std::optional<double> number(std::string_view key) const {
        const std::string value = text(key);
        char* end = nullptr;
        const double result = std::strtod(value.c_str(), &end);
        return end == value.c_str() ? std::nullopt : std::optional(result);
    }

  private:
    std::vector<std::pair<std::string, std::string>> fields_;
};

template <class Value>
struct Named {
    std::string_view name;
    Value value;
};

constexpr Named<FieldKind> kStyles[] = {
    {"boolean", FieldKind::Flag},        {"edittext", FieldKind::Text},     {"number", FieldKind::Number},
    {"singlechoice", FieldKind::Choice}, {"color", FieldKind::Color},       {"picture", FieldKind::Choice},
    {"file", FieldKind::File},           {"kxobject", FieldKind::Object},   {"editdialog", FieldKind::Dialog},
    {"editmenu", FieldKind::Menu},       {"statictext", FieldKind::Static}, {"grid", FieldKind::Grid},
    {"command", FieldKind::Command},     {"datetime", FieldKind::DateTime},
};

constexpr std::string_view kWholeTypes[] = {"long", "integer"};
constexpr std::string_view kDecimalTypes[] = {"decimal", "number"};

constexpr std::string_view kPointers = "Default|Arrow|Text Beam|Cross|Hour Glass|Hand";
constexpr std::string_view kPointerValues = "|Arrow!|Beam!|Cross!|HourGlass!|Hand!";

FieldKind KindOf(std::string_view style, FieldKind otherwise) {
    const auto found = std::ranges::find(kStyles, style, &Named<FieldKind>::name);
    return found == std::end(kStyles) ? otherwise : found->value;
}

void ReadColumns(const Fields& fields, Descriptor& result) {
    const std::vector<std::string> titles = SplitText(fields.text("headers"), '|');
    for (const std::string& style : SplitText(fields.folded("styles"), '|')) {
        const std::size_t index = result.columns.size();
        GridColumn column;
        column.kind = KindOf(style, FieldKind::Text);
        if (index < titles.size()) column.title = titles[index];
        const std::string number = std::to_string(index);
        column.maxLength = static_cast<int>(fields.number("max" + number).value_or(0));
        column.choices = ReadChoices(fields.text("items" + number), "");
        result.columns.push_back(std::move(column));
    }
    result.gridForm = fields.folded("values") == "editmask" ? GridForm::CodeTable : GridForm::Pipes;
    result.fixedRows = fields.folded("ui") == "noselectrow";
}

// "Extra=Min=0" says what "Min=0" says.
std::optional<double> BoundOf(const Fields& fields, std::string_view key) {
    if (const auto bound = fields.number(key)) return bound;
    return Fields(fields.text("extra")).number(key);
}

std::string LabelOf(const Fields& fields) {
    std::string label = fields.text("label");
    std::erase(label, '&');
    while (label.ends_with(':') || label.ends_with(' ')) label.pop_back();
    return label;
}

}  // namespace

std::string Folded(std::string_view text) {
    std::string result(text);
    for (char& letter : result)
        if (letter >= 'A' && letter <= 'Z') letter = static_cast<char>(letter - 'A' + 'a');
    return result;
}

std::vector<std::string> SplitText(std::string_view text, char separator) {
    std::vector<std::string> parts;
    if (text.empty()) return parts;
    for (std::size_t start = 0; start <= text.size();) {
        const std::size_t end = std::min(text.find(separator, start), text.size());
        parts.emplace_back(text.substr(start, end - start));
        start = end + 1;
    }
    return parts;
}

std::vector<FieldChoice> ReadChoices(std::string_view labels, std::string_view values) {
    const std::vector<std::string> texts = SplitText(values, '|');
    std::vector<FieldChoice> choices;
    for (std::string& label : SplitText(labels, '|')) {
        const std::size_t index = choices.size();
        std::string value = index < texts.size() ? texts[index] : label;
        choices.push_back({std::move(label), std::move(value)});
    }
    return choices;
}

Descriptor ReadDescriptor(std::string_view text) {
    Descriptor result;
    result.hidden = text.empty() || Folded(text) == "none";
    const Fields fields(text);
    result.kind = KindOf(fields.folded("style"), FieldKind::Text);
    result.group = fields.text("group");
    result.order = static_cast<int>(fields.number("order").value_or(0));
    result.label = LabelOf(fields);
    result.help = fields.text("help");
    if (const std::string* divider = fields.find("divider")) result.divider = *divider;
    result.readOnly = fields.flag("readonly");
    result.takesExpression = fields.flag("expression");
    result.choices = ReadChoices(fields.text("items"), fields.text("values"));
    result.typed = fields.flag("edit");

    const std::string style = fields.folded("style");
    const std::string variant = fields.folded("ui");
    if (style == "font") ReadFontField(fields.folded("fontproperty"), result);
    if (style == "picture") {
        result.choices = ReadChoices(kPointers, kPointerValues);
        result.typed = true;
    }
    if (const std::string* word = fields.find("true"); word && result.trueText.empty()) {
        result.trueText = *word;
        result.falseText = fields.text("false");
    }
    result.sorted = fields.flag("sort");
    if (result.sorted) std::ranges::stable_sort(result.choices, {}, &FieldChoice::label);
    result.replacesWhole = fields.folded("replacesel") == "false";
    result.pictures = std::atoi(fields.text("images").c_str());
    const std::string type = fields.folded("datatype");
    const bool isWhole = std::ranges::find(kWholeTypes, type) != std::end(kWholeTypes);
    result.numeric = isWhole || std::ranges::find(kDecimalTypes, type) != std::end(kDecimalTypes);
    // Measures are typed as texts in the object's units, with decimals.
    result.whole = isWhole && result.kind == FieldKind::Number;
    result.least = BoundOf(fields, "min");
    result.most = BoundOf(fields, "max");
    result.step = fields.number("increment").value_or(1);
    result.slider = variant == "slider";
    result.multiLine = fields.flag("multiline");
    result.transparent = fields.flag("showtransparent");
    result.withDate = variant != "time";
    result.withTime = variant == "time" || variant == "datetime";
    result.fontSet = fields.text("fontset");
    if (result.kind == FieldKind::Grid) ReadColumns(fields, result);
    return result;
}

}  // namespace host
