#include "control/dialogs/help.h"
#include "control/dialogs/names.h"
#include "control/dialogs/order.h"
#include "engine/access/scope.h"
#include "engine/engine.h"
#include "engine/format/display_format.h"
#include "engine/source/scanner.h"

namespace control {
namespace {

enum Id { kCondition = 100, kName, kComparison, kValue, kAnd, kOr };

struct Comparison {
    std::string_view name;
    std::string_view pattern;  // 1 stands for the name, 2 for the value
    bool ofTexts = false;
};
constexpr Comparison kComparisons[] = {
    {"is", "1 = 2"},
    {"is not", "1 <> 2"},
    {"is less than", "1 < 2"},
    {"is at most", "1 <= 2"},
    {"is greater than", "1 > 2"},
    {"is at least", "1 >= 2"},
    {"contains", "pos(lower(string(1)), lower(2)) > 0", true},
    {"is empty", "isNull(1)"},
    {"is not empty", "not isNull(1)"},
};

constexpr DialogControl kParts[] = {
    dialog::comboBox(kName).at(0, 0).size(20),
    dialog::comboBox(kComparison).at(0, 1).size(14),
    dialog::edit(kValue).at(0, 2).size(20),
};
constexpr DialogControl kJoins[] = {
    dialog::button(kAnd, "&And").at(0, 0).keepSize(),
    dialog::button(kOr, "O&r").at(0, 1).keepSize(),
};
constexpr DialogControl kControls[] = {
    dialog::label("&Condition on which a row shows:").at(0, 0),
    dialog::textBox(kCondition, 4).at(1, 0).size(60, 4),
    dialog::label("A&dd a part to it:").at(2, 0),
    dialog::panel(kParts).at(3, 0),
    dialog::panel(kJoins).at(4, 0),
};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel(), kHelpButton};
constexpr DialogTemplate kLayout{"Filter Rows", kControls, kButtons};

struct Asked {
    HWND control;
    const Report& report;
    std::string condition;
};

std::string literal(std::string_view text, zve::Type type) {
    if (zve::isNumeric(type)) {
        const zve::Value number = zve::parseNumber(text);
        if (!zve::isNull(number)) return zve::plainText(number);
    }
    const std::string quoted = '"' + zveEscapeText(text) + '"';
    if (type == zve::Type::Date) return "date(" + quoted + ')';
    if (type == zve::Type::Time) return "time(" + quoted + ')';
    if (type == zve::Type::DateTime) return "datetime(" + quoted + ')';
    return quoted;
}

void addPart(HWND dialog, const Report& report, std::string_view join) {
    const std::string name = GetDlgItemText(dialog, kName);
    const LRESULT chosen = SendDlgItemMessage(dialog, kComparison, CB_GETCURSEL, 0, 0);
    if (name.empty() || chosen < 0) return;
    const Comparison& comparison = kComparisons[chosen];
    const zve::Type type =
        comparison.ofTexts ? zve::Type::String : zve::ObjectScope(*report.object).typeOf(name);
    std::string part;
    for (const char c : comparison.pattern) {
        if (c == '1')
            part += name;
        else if (c == '2')
            part += literal(GetDlgItemText(dialog, kValue), type);
        else
            part += c;
    }
    const std::string before(zve::trimmed(GetDlgItemText(dialog, kCondition)));
    SetDlgItemText(dialog, kCondition, before.empty() ? part : before + std::string(join) + part);
}

void open(HWND dialog, const Asked& asked) {
    FillCombo(dialog, kName, OfferedNames(asked.report));
    std::vector<std::string> comparisons;
    for (const Comparison& comparison : kComparisons) comparisons.emplace_back(comparison.name);
    FillCombo(dialog, kComparison, comparisons);
    for (const int list : {kName, kComparison}) SendDlgItemMessage(dialog, list, CB_SETCURSEL, 0, 0);
    SetDlgItemText(dialog, kCondition, asked.condition);
}

void accept(HWND dialog, Asked& asked) {
    const std::string text = GetDlgItemText(dialog, kCondition);
    const std::string condition(zve::trimmed(text));
    if (!condition.empty() &&
        !AcceptsExpression(dialog, kCondition, asked.report, condition, zve::Expression::Purpose::Condition))
        return;
    asked.condition = condition;
    EndDialog(dialog, IDOK);
}

std::intptr_t procedure(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_INITDIALOG) {
        SetWindowLong(dialog, GWL_USERDATA, lParam);
        open(dialog, *reinterpret_cast<const Asked*>(lParam));
        return 1;
    }
    Asked& asked = *reinterpret_cast<Asked*>(GetWindowLong(dialog, GWL_USERDATA));
    if (AsksForHelp(message, wParam)) return ShowHelp(asked.control, "help.typeid.setfilter"), 1;
    if (message != WM_COMMAND) return 0;
    switch (LOWORD(wParam)) {
        case IDOK:
            accept(dialog, asked);
            break;
        case IDCANCEL:
            EndDialog(dialog, IDCANCEL);
            break;
        case kAnd:
            addPart(dialog, asked.report, " and ");
            break;
        case kOr:
            addPart(dialog, asked.report, " or ");
            break;
    }
    return 1;
}

}  // namespace

std::optional<std::string> AskFilter(HWND owner, const Report& report) {
    Asked asked{owner, report, zveGetObjectHeader(report.object.get()).filter};
    const std::intptr_t answer =
        DialogBoxIndirectParam(nullptr, kLayout, owner, procedure, reinterpret_cast<LPARAM>(&asked));
    return answer == IDOK ? std::optional(std::move(asked.condition)) : std::nullopt;
}

}  // namespace control
