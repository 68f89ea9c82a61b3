#include "host/propertyview/value_text.h"

#include <QLocale>
#include <QObject>
#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "engine/format/display_format.h"
#include "engine/format/written_value.h"
#include "host/look/color_choice.h"
#include "host/propertyview/grid_value.h"
#include "host/propertyview/property_list.h"
#include "host/testing_propertyview.h"

namespace host {
namespace {

constexpr int kLeastBoldWeight = 600;
const QString kUnits = QStringLiteral(" units");

QString ToText(const std::string& value) {
    return QString::fromUtf8(value.data(), static_cast<qsizetype>(value.size()));
}

struct FlagWords {
    std::string_view yes;
    std::string_view no;
};
constexpr FlagWords kFlagWords[] = {{"yes", "no"}, {"true", "false"}, {"1", "0"}};

// Negative heights are points, others the object's own units.
QString SizeText(const std::string& value) {
    const int height = std::atoi(value.c_str());
    return height < 0 ? QString::number(-height) : QString::number(height) + kUnits;
}

TypedValue ReadSize(const QString& text) {
    const bool units = text.endsWith(kUnits);
    bool good = false;
    const int height = text.left(text.size() - (units ? kUnits.size() : 0)).trimmed().toInt(&good);
    if (!good || height <= 0 || height > 32767) return {"", QObject::tr("Type a size in points.")};
    return {std::to_string(units ? height : -height), {}};
}

// Of what a person reads and types otherwise than it is kept.
std::optional<zve::Type> TypeOf(const Descriptor& field) {
    if (field.kind == FieldKind::Number || (field.kind == FieldKind::Text && field.numeric))
        return zve::Type::Number;
    if (field.kind != FieldKind::DateTime) return std::nullopt;
    return !field.withTime ? zve::Type::Date : field.withDate ? zve::Type::DateTime : zve::Type::Time;
}

QString BoundText(double bound) {
    const QString plain = QString::number(bound, 'f', QLocale::FloatingPointShortest);
    return ToText(zve::localText(plain.toStdString(), zve::Type::Number));
}

TypedValue ReadNumber(const Descriptor& field, const QString& text) {
    bool good = false;
    const double number = text.toDouble(&good);
    // Words like "nan" are numbers to Qt.
    if (!good || !std::isfinite(number)) return {"", QObject::tr("Type a number.")};
    if (field.whole && number != std::trunc(number)) return {"", QObject::tr("Type a whole number.")};
    if (field.least && number < *field.least)
        return {"", QObject::tr("The least value is %1.").arg(BoundText(*field.least))};
    if (field.most && number > *field.most)
        return {"", QObject::tr("The greatest value is %1.").arg(BoundText(*field.most))};
    return {field.whole ? QString::number(number, 'f', 0).toStdString() : text.toStdString(), {}};
}

TypedValue ReadChoice(const Descriptor& field, const QString& text) {
    for (const FieldChoice& choice : field.choices)
        if (ToText(choice.label).compare(text, Qt::CaseInsensitive) == 0) return {choice.value, {}};
    if (field.fontPart == FontPart::Size) return ReadSize(text);
    if (field.typed) return {text.toStdString(), {}};
    return {"", QObject::tr("Choose one of the entries of the list.")};
}

// Rows that are there before anybody fills them tell whether they were.
QString GridSummary(const Descriptor& field, const std::string& value) {
    const bool isNamed = !field.columns.empty() && field.columns.front().kind == FieldKind::Static;
    QStringList cells;
    for (const auto& row : ReadGrid(field, value)) {
        if (row.empty()) continue;
        const QString given = ToText(row.back()).trimmed();
        cells.append(isNamed ? QStringLiteral("%1 = %2").arg(ToText(row.front()),
                                                             given.isEmpty() ? QStringLiteral("?") : given)
                             : ToText(row.front()));
    }
    return cells.join(QStringLiteral(", "));
}

bool IsOffered(const Descriptor& field, const std::string& value) {
    const QString text = ToText(value);
    if (field.kind == FieldKind::Choice) {
        bool isNumber = false;
        text.toInt(&isNumber);
        return !isNumber || field.typed || field.choices.empty() || ChoiceOf(field, value);
    }
    const bool isNumber = field.kind == FieldKind::Number || field.numeric;
    // Measures come as people read them.
    return !isNumber || text.isEmpty() ||
           ReadNumber(field, QString(text).replace(',', '.')).problem.isEmpty();
}

Descriptor RowFor(std::string_view descriptor, const std::function<void(IKX_ChoiceList&)>& choose) {
    PropertyEntry row(std::make_shared<ListNews>(), "", descriptor, PropertyEntry::Kind::Row);
    choose(row);
    return row.field();
}

}  // namespace

const FieldChoice* ChoiceOf(const Descriptor& field, const std::string& value) {
    const std::string wanted = Folded(value);
    const auto found = std::ranges::find_if(
        field.choices, [&](const FieldChoice& choice) { return Folded(choice.value) == wanted; });
    return found == field.choices.end() ? nullptr : &*found;
}

QString SeveralValues() {
    return QObject::tr("Several values");
}

QString ShownText(const Descriptor& field, const std::string& value) {
    if (const auto type = TypeOf(field)) return ToText(zve::localText(value, *type));
    switch (field.kind) {
        case FieldKind::Choice:
            if (const FieldChoice* choice = ChoiceOf(field, value)) return ToText(choice->label);
            return field.fontPart == FontPart::Size && !value.empty() ? SizeText(value) : ToText(value);
        case FieldKind::Color:
            if (value.empty()) return {};
            return ColorName(static_cast<DWORD>(std::strtoll(value.c_str(), nullptr, 10)));
        case FieldKind::Grid:
            return GridSummary(field, value);
        case FieldKind::Flag:
        case FieldKind::Command:
            return {};
        default:
            return ToText(value);
    }
}

TypedValue ReadTyped(const Descriptor& field, const QString& typed) {
    const auto type = TypeOf(field);
    const std::string written = typed.trimmed().toStdString();
    const QString text = !type                        ? typed
                         : *type == zve::Type::Number ? ToText(zve::storedNumber(written))
                                                      : ToText(zve::storedText(written, *type));
    switch (field.kind) {
        case FieldKind::Choice:
            return ReadChoice(field, text);
        case FieldKind::Number:
            return ReadNumber(field, text);
        case FieldKind::Text:
            return field.numeric && !text.isEmpty() ? ReadNumber(field, text)
                                                    : TypedValue{text.toStdString(), {}};
        case FieldKind::Color:
            if (const auto color = ColorOfName(text)) return {std::to_string(*color), {}};
            return {"", QObject::tr("Type a colour's name, or red, green, blue as numbers up to 255.")};
        default:
            return {text.toStdString(), {}};
    }
}

bool IsTrue(const Descriptor& field, const std::string& value) {
    if (field.fontPart == FontPart::Weight) return std::atoi(value.c_str()) >= kLeastBoldWeight;
    const std::string word = Folded(value);
    if (!field.trueText.empty()) return word == Folded(field.trueText);
    return std::ranges::find(kFlagWords, word, &FlagWords::yes) != std::end(kFlagWords);
}

std::string FlagValue(const Descriptor& field, const std::string& present, bool on) {
    if (!field.trueText.empty()) return on ? field.trueText : field.falseText;
    const std::string word = Folded(present);
    const auto found = std::ranges::find_if(
        kFlagWords, [&](const FlagWords& words) { return words.yes == word || words.no == word; });
    const FlagWords& words = found == std::end(kFlagWords) ? kFlagWords[0] : *found;
    return std::string(on ? words.yes : words.no);
}

}  // namespace host

bool kxdevOffersValue(std::string_view descriptor, std::string_view value,
                      const std::function<void(IKX_ChoiceList&)>& choose) {
    const std::string wanted(value);
    return host::IsOffered(host::ReadDescriptor(descriptor), wanted) ||
           host::IsOffered(host::RowFor(descriptor, choose), wanted);
}

std::vector<std::string> OfferedValues(std::string_view descriptor,
                                       const std::function<void(IKX_ChoiceList&)>& choose) {
    const host::Descriptor row = host::RowFor(descriptor, choose);
    std::vector<std::string> values;
    for (const host::FieldChoice& choice : row.choices) values.push_back(choice.value);
    if (row.kind == host::FieldKind::Flag && !row.trueText.empty())
        values.insert(values.end(), {row.trueText, row.falseText});
    return values;
}
