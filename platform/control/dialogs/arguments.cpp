#include "control/dialogs/arguments.h"

#include <algorithm>

#include "control/control.h"
#include "control/dialogs/help.h"
#include "engine/format/display_format.h"
#include "engine/source/scanner.h"

namespace control {
namespace {

constexpr int kFirstField = 100;

struct Question {
    HWND control;  // or whoever else asks
    const PZV_ARGLIST& arguments;
    std::vector<zve::Value> values;
};

// Null: an empty field. Nothing: the text is no such value.
std::optional<zve::Value> read(std::string_view text, zve::Type type) {
    if (type == zve::Type::String) return std::string(text);
    text = zve::trimmed(text);
    if (text.empty()) return zve::Value();
    zve::Value value = zve::parseValue(text, type);
    return zve::isNull(value) ? std::nullopt : std::optional(std::move(value));
}

std::optional<zve::Value> readList(std::string_view text, zve::Type type) {
    auto list = std::make_shared<zve::ValueList>();
    while (!text.empty()) {
        const std::size_t end = std::min(text.find(','), text.size());
        auto value = read(zve::trimmed(text.substr(0, end)), type);
        if (!value) return std::nullopt;
        list->items.push_back(std::move(*value));
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return zve::Value(zve::List(std::move(list)));
}

std::string textOf(const zve::Value& value) {
    const auto* list = std::get_if<zve::List>(&value);
    if (!list) return zve::plainText(value);
    std::string text;
    for (const zve::Value& item : (*list)->items) text += (text.empty() ? "" : ", ") + zve::plainText(item);
    return text;
}

void takeAnswers(HWND dialog, Question& question) {
    question.values.clear();
    for (std::size_t i = 0; i < question.arguments.entries.size(); ++i) {
        const PZV_ARGLIST::Entry& argument = question.arguments.entries[i];
        const zve::Reference kind = zve::argumentReference(argument.type, 0);
        const int field = kFirstField + static_cast<int>(i);
        const std::string text = GetDlgItemText(dialog, field);
        auto value = kind.isList ? readList(text, kind.type) : read(text, kind.type);
        if (!value) {
            MessageBox(dialog, "\"" + text + "\" can't be a value of " + argument.name + ".",
                       "Retrieval Arguments", MB_OK | MB_ICONEXCLAMATION);
            SetFocus(GetDlgItem(dialog, field));
            return;
        }
        question.values.push_back(std::move(*value));
    }
    EndDialog(dialog, IDOK);
}

std::intptr_t procedure(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_INITDIALOG) {
        SetWindowLong(dialog, GWL_USERDATA, lParam);
        const auto& question = *reinterpret_cast<const Question*>(lParam);
        if (question.values.size() == question.arguments.entries.size())
            for (int field = kFirstField; const zve::Value& value : question.values)
                SetDlgItemText(dialog, field++, textOf(value));
        return 1;
    }
    Question& question = *reinterpret_cast<Question*>(GetWindowLong(dialog, GWL_USERDATA));
    if (AsksForHelp(message, wParam)) return ShowHelp(question.control, "help.typeid.retrieve.argument"), 1;
    if (message != WM_COMMAND) return 0;
    if (LOWORD(wParam) == IDOK) takeAnswers(dialog, question);
    if (LOWORD(wParam) == IDCANCEL) EndDialog(dialog, IDCANCEL);
    return 1;
}

}  // namespace

std::optional<std::vector<zve::Value>> AskArguments(HWND owner, const PZV_ARGLIST& arguments,
                                                    std::vector<zve::Value> former) {
    std::vector<std::string> labels;
    for (const PZV_ARGLIST::Entry& argument : arguments.entries) {
        const bool isList = zve::argumentReference(argument.type, 0).isList;
        labels.push_back(argument.name + (isList ? " (a, b, …):" : ":"));
    }
    std::vector<DialogControl> controls;
    for (std::size_t i = 0; i < labels.size(); ++i) {
        const int row = static_cast<int>(i);
        controls.push_back(dialog::label(labels[i]).at(row, 0));
        controls.push_back(dialog::edit(kFirstField + row).at(row, 1).size(30));
    }
    constexpr DialogControl buttons[] = {dialog::ok(), dialog::cancel(), kHelpButton};
    Question question{owner, arguments, std::move(former)};
    const std::intptr_t answer =
        DialogBoxIndirectParam(nullptr, {"Retrieval Arguments", controls, buttons}, owner, procedure,
                               reinterpret_cast<LPARAM>(&question));
    return answer == IDOK ? std::optional(std::move(question.values)) : std::nullopt;
}

}  // namespace control

bool zveArgumentsDialog(HWND owner, const PZV_ARGLIST& arguments, PZVT_ARGVALUES& values) {
    auto entered = control::AskArguments(owner, arguments, values.values);
    if (entered) values.values = std::move(*entered);
    return entered.has_value();
}
