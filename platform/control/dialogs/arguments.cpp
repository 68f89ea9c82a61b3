#include "control/dialogs/arguments.h"

#include <algorithm>

#include "control/control.h"
#include "control/dialogs/question.h"
#include "control/edit/typed_value.h"
#include "database/argument_types.h"
#include "database/select.h"
#include "engine/format/display_format.h"
#include "engine/format/written_value.h"
#include "engine/iterator/iterator.h"
#include "engine/property/letter_case.h"
#include "engine/source/scanner.h"
#include "win32/input_method.h"
#include "win32/one_value.h"

namespace control {
namespace {

class ArgumentsQuestion final : public Question {
  public:
    ArgumentsQuestion(HWND owner, const PZV_ARGLIST& asked, std::vector<zve::Value> former)
        : Question(owner, "help.typeid.retrieve.argument"), values(std::move(former)), arguments_(asked) {}

    std::vector<zve::Value> values;

  private:
    void open(HWND dialog) override;
    void accept(HWND dialog) override;

    const PZV_ARGLIST& arguments_;
};

// Null: an empty field. Nothing: the text is no such value.
std::optional<zve::Value> ReadValue(std::string_view text, zve::Type type) {
    if (type == zve::Type::String) return std::string(text);
    text = zve::trimmed(text);
    if (text.empty()) return zve::Value();
    zve::Value value = zve::writtenValue(text, type);
    // Codes and amounts may be longer than a real number holds.
    if (zve::isNumeric(type)) {
        const zve::Value exact = zve::writtenValue(text, zve::Type::Decimal);
        const auto real = zve::toDouble(value);
        if (!real || zve::compare(zve::decimalOf(*real), exact) != std::strong_ordering::equal) value = exact;
    }
    return zve::isNull(value) ? std::nullopt : std::optional(std::move(value));
}

std::optional<zve::Value> ReadList(std::string_view text, zve::Type type) {
    auto list = std::make_shared<zve::ValueList>();
    for (const std::string_view item : zve::writtenList(text, type)) {
        auto value = ReadValue(type == zve::Type::String ? zve::withoutQuotes(item) : item, type);
        if (!value) return std::nullopt;
        list->items.push_back(std::move(*value));
    }
    return zve::Value(zve::List(std::move(list)));
}

std::string TextOf(const zve::Value& value) {
    return zve::localText(zve::plainText(value), zve::typeOf(value));
}

// Some texts are read as one of a list, and as they are, only in quotes.
std::string TextInList(const zve::Value& value) {
    std::string text = TextOf(value);
    const bool needsQuotes = zve::typeOf(value) == zve::Type::String &&
                             (text.find(';') != text.npos || zve::withoutQuotes(text) != text);
    return needsQuotes ? '"' + text + '"' : text;
}

std::string TextOffered(const zve::Value& value) {
    const auto* list = std::get_if<zve::List>(&value);
    if (!list) return TextOf(value);
    std::vector<std::string> items;
    for (const zve::Value& item : (*list)->items) items.push_back(TextInList(item));
    // Semicolons separate what holds commas itself, and stand also behind a single one.
    const bool hasComma =
        std::ranges::any_of(items, [](const std::string& item) { return item.find(',') != item.npos; });
    std::string text;
    for (const std::string& item : items) text += hasComma ? item + "; " : (text.empty() ? "" : ", ") + item;
    return text;
}

void ArgumentsQuestion::open(HWND dialog) {
    for (int field = kFirstArgument; const PZV_ARGLIST::Entry& argument : arguments_.entries)
        SetDecimalKey(GetDlgItem(dialog, field++),
                      zve::decimalKeySign(zve::argumentReference(argument.type, 0).type));
    if (values.size() != arguments_.entries.size()) return;
    for (int field = kFirstArgument; const zve::Value& value : values)
        SetDlgItemText(dialog, field++, TextOffered(value));
}

void ArgumentsQuestion::accept(HWND dialog) {
    values.clear();
    for (std::size_t i = 0; i < arguments_.entries.size(); ++i) {
        const PZV_ARGLIST::Entry& argument = arguments_.entries[i];
        const zve::Reference kind = zve::argumentReference(argument.type, 0);
        const int field = kFirstArgument + static_cast<int>(i);
        const std::string text = GetDlgItemText(dialog, field);
        const std::string unclear = kind.isList ? zve::faultOfList(text, kind.type) : "";
        auto value = kind.isList ? ReadList(text, kind.type) : ReadValue(text, kind.type);
        if (!value || !unclear.empty()) {
            MessageBox(dialog,
                       unclear.empty()
                           ? CannotBe(text, argument.name, kind.type)
                           : '"' + text + "\" may be one value of " + argument.name + " or two." + unclear,
                       "Retrieval Arguments", MB_OK | MB_ICONEXCLAMATION);
            SetFocus(GetDlgItem(dialog, field));
            return;
        }
        values.push_back(std::move(*value));
    }
    EndDialog(dialog, IDOK);
}

// None where it is no column; `otherwise` where the object doesn't show it.
zve::Type TypeOfColumn(const std::vector<ZVE_COLUMN>& columns, std::string_view expression,
                       KX_DBDIALECT dialect, zve::Type otherwise) {
    const auto asked = kxdbReadColumnName(expression, dialect);
    if (!asked) return zve::Type::None;
    for (const ZVE_COLUMN& column : columns) {
        const auto name = kxdbReadColumnName(column.dbName, dialect);
        if (name && zve::sameName(name->column, asked->column)) return zve::Type{column.type};
    }
    return otherwise;
}

}  // namespace

std::string HintOnDays(const ZVE_OBJECT& object, const PZV_ARGLIST& asked,
                       const KX_TRANSACTION* transaction) {
    const ZVE_OBJECTHEADER header = zveGetObjectHeader(&object);
    if (!transaction || header.dataSource != ZVE_DATASOURCE::SELECT) return {};
    const KX_DBDIALECT dialect = kxvmDbDialect(*transaction);
    const std::vector<ZVE_COLUMN> columns = zveGetColumns(&object);
    std::string names;
    for (const PZV_ARGLIST::Entry& argument : asked.entries) {
        const zve::Type type = zve::argumentReference(argument.type, 0).type;
        if (type != zve::Type::Date && type != zve::Type::DateTime) continue;
        const auto hasTimes = [&](const std::string& side) {
            return TypeOfColumn(columns, side, dialect, type) == zve::Type::DateTime;
        };
        if (std::ranges::any_of(kxdbComparedByTimes(header.retrieve, ':' + argument.name, dialect), hasTimes))
            names += (names.empty() ? "" : ", ") + argument.name;
    }
    return names.empty() ? names : "A day given for " + names + " means 0:00, its beginning.";
}

std::optional<std::vector<zve::Value>> AskArguments(HWND owner, const std::string& object,
                                                    const PZV_ARGLIST& arguments,
                                                    std::vector<zve::Value> former, const std::string& hint) {
    std::vector<std::string> labels;
    for (const PZV_ARGLIST::Entry& argument : arguments.entries) {
        const bool isList = zve::argumentReference(argument.type, 0).isList;
        labels.push_back(argument.name + (isList ? " (a, b, …):" : ":"));
    }
    std::vector<DialogControl> controls;
    for (std::size_t i = 0; i < labels.size(); ++i) {
        const int row = static_cast<int>(i);
        controls.push_back(dialog::label(labels[i]).at(row, 0));
        const bool isText = zve::argumentReference(arguments.entries[i].type, 0).type == zve::Type::String;
        controls.push_back(dialog::edit(kFirstArgument + row, isText ? 0 : ES_ONEVALUE).at(row, 1).size(30));
    }
    if (!hint.empty()) controls.push_back(dialog::label(hint).at(static_cast<int>(labels.size()), 0, 1, 2));
    constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel(), kHelpButton};
    ArgumentsQuestion question(owner, arguments, std::move(former));
    const std::string title = TitleOf("Retrieval Arguments", object);
    return question.ask({title, controls, kButtons}) ? std::optional(std::move(question.values))
                                                     : std::nullopt;
}

}  // namespace control

bool zveArgumentsDialog(HWND owner, const PZV_ARGLIST& arguments, PZVT_ARGVALUES& values) {
    const std::string object = zveGetControlObject(owner) ? GetWindowText(owner) : std::string();
    auto entered = control::AskArguments(owner, object, arguments, values.values);
    if (entered) values.values = std::move(*entered);
    return entered.has_value();
}
