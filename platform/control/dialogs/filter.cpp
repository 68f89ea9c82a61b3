#include <algorithm>
#include <set>

#include "control/dialogs/expressions.h"
#include "control/dialogs/question.h"
#include "control/dialogs/sort_and_filter.h"
#include "control/edit/typed_value.h"
#include "engine/access/scope.h"
#include "engine/engine.h"
#include "engine/expression/entered_dates.h"
#include "engine/format/display_format.h"
#include "engine/format/written_value.h"
#include "engine/source/scanner.h"
#include "win32/input_method.h"

namespace control {
namespace {

using enum filter_question::Id;

struct Comparison {
    std::string_view name;
    std::string_view pattern;  // 1 stands for the name, 2 for the value
    bool ofTexts = false;
    std::string_view ofSeveral = {};  // instead, where 2 stands for all that have the name
};
constexpr Comparison kComparisons[] = {
    {"is", "1 = 2", false, "1 in (2)"},
    {"is not", "1 <> 2", false, "1 not in (2)"},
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
    dialog::comboBox(kValue, CBS_DROPDOWN).at(0, 2).size(20),
    dialog::button(kAnd, "&And").at(0, 3).keepSize(),
    dialog::button(kOr, "O&r").at(0, 4).keepSize(),
};
constexpr DialogControl kControls[] = {
    dialog::label("&Condition on which a row shows:").at(0, 0),
    dialog::textBox(kCondition, 4).at(1, 0).size(60, 4),
    dialog::label("A&dd a part to it:").at(2, 0),
    dialog::panel(kParts).at(3, 0),
};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel(), kHelpButton};
constexpr DialogTemplate kLayout{"Filter Rows", kControls, kButtons};

class FilterQuestion final : public Question {
  public:
    FilterQuestion(HWND control, const Report& asked)
        : Question(control, "help.typeid.setfilter"),
          condition(zveGetObjectHeader(asked.object.get()).filter),
          report_(asked) {}

    std::string condition;

  private:
    void open(HWND dialog) override;
    void accept(HWND dialog) override;
    void command(HWND dialog, int id, int notification) override;

    const Report& report_;
};

std::span<const zve::Code> CodesIn(const Report& report, const std::string& name) {
    return report.plan.codesOf(static_cast<int>(report.object->object.columnNumber(name)));
}

std::string PictureIn(const Report& report, const std::string& name) {
    const zve::Object& object = report.object->object;
    const long column = object.columnNumber(name);
    const zve::Element* const shown = column ? object.columnControl(column) : object.control(name);
    return shown ? PictureOf(*shown) : std::string();
}

const Comparison& ChosenComparison(HWND dialog) {
    return kComparisons[std::max<LRESULT>(SendDlgItemMessage(dialog, kComparison, CB_GETCURSEL, 0, 0), 0)];
}

bool TakesValue(const Comparison& comparison) {
    return comparison.pattern.find('2') != std::string_view::npos;
}

// Who has only just entered a value means it, and so does whoever asks for none.
bool HasUnaddedPart(HWND dialog) {
    return !GetDlgItemText(dialog, kValue).empty() || !TakesValue(ChosenComparison(dialog));
}

std::string AllCalled(const std::string& name, std::span<const zve::Code> codes, zve::Type type) {
    std::string values;
    for (const zve::Code& code : zve::codesShownAs(codes, name))
        values +=
            (values.empty() ? "" : ", ") + zve::inExpression(zve::storedValue(code.stored(), type), type);
    return values;
}

// False: what was entered is no value, and the person was told.
bool AddPart(HWND dialog, const Report& report, std::string_view join) {
    const std::string name = GetDlgItemText(dialog, kName);
    if (name.empty()) return true;
    const Comparison& comparison = ChosenComparison(dialog);
    const zve::Type type =
        comparison.ofTexts ? zve::Type::String : zve::ObjectScope(*report.object).typeOf(name);
    const bool takesValue = TakesValue(comparison);
    const std::string entered = GetDlgItemText(dialog, kValue);
    const std::string typed = comparison.ofTexts ? entered : zve::asInList(CodesIn(report, name), entered);
    SetFocus(GetDlgItem(dialog, kValue));
    if (typed.empty() && takesValue) return true;
    if (takesValue && !comparison.ofTexts && zve::isHiddenKey(CodesIn(report, name), typed)) {
        MessageBox(dialog, IsNotAmong(typed, name), kLayout.title, MB_OK | MB_ICONEXCLAMATION);
        return false;
    }
    // Whole numbers are compared with any number.
    zve::Value value =
        zve::writtenValue(typed, zve::isNumeric(type) ? zve::Type::Decimal : type, PictureIn(report, name));
    if (zve::isNull(value) && type == zve::Type::Time) value = zve::writtenLength(typed);
    const auto day =
        type == zve::Type::DateTime ? zve::writtenDay(typed, PictureIn(report, name)) : std::nullopt;
    const zve::Code* code = comparison.ofTexts ? nullptr : zve::codeShownAs(CodesIn(report, name), typed);
    if (code && code->hasData) value = zve::storedValue(code->data, type);
    if (takesValue && zve::isNull(value)) {
        MessageBox(dialog, CannotBe(typed, name, type, PictureIn(report, name)), kLayout.title,
                   MB_OK | MB_ICONEXCLAMATION);
        return false;
    }
    std::string_view pattern = comparison.pattern;
    std::string compared =
        day && !code ? zve::inExpression(*day, zve::Type::Date) : zve::inExpression(value, type);
    if (code && !comparison.ofSeveral.empty() && zve::isNameOfSeveral(CodesIn(report, name), typed)) {
        pattern = comparison.ofSeveral;
        compared = AllCalled(typed, CodesIn(report, name), type);
    }
    std::string part;
    for (const char c : pattern) {
        if (c == '1')
            part += name;
        else if (c == '2')
            part += compared;
        else
            part += c;
    }
    const std::string before(zve::trimmed(GetDlgItemText(dialog, kCondition)));
    SetDlgItemText(dialog, kCondition, before.empty() ? part : before + std::string(join) + part);
    SetDlgItemText(dialog, kValue, "");
    if (!takesValue) SendDlgItemMessage(dialog, kComparison, CB_SETCURSEL, 0, 0);
    return true;
}

void OfferValues(HWND dialog, const Report& report) {
    const std::string name = GetDlgItemText(dialog, kName);
    SetDecimalKey(GetDlgItem(dialog, kValue),
                  zve::decimalKeySign(zve::ObjectScope(*report.object).typeOf(name)));
    SendDlgItemMessage(dialog, kValue, CB_RESETCONTENT, 0, 0);
    std::vector<std::string> texts;
    for (const zve::Code& code : CodesIn(report, name)) texts.push_back(code.display);
    FillCombo(dialog, kValue, texts);
}

void FilterQuestion::open(HWND dialog) {
    FillCombo(dialog, kName, OfferedNames(report_));
    std::vector<std::string> comparisons;
    for (const Comparison& comparison : kComparisons) comparisons.emplace_back(comparison.name);
    FillCombo(dialog, kComparison, comparisons);
    for (const int list : {kName, kComparison}) SendDlgItemMessage(dialog, list, CB_SETCURSEL, 0, 0);
    SetDlgItemText(dialog, kCondition, condition);
    OfferValues(dialog, report_);
}

// The first of a crosstab's columns is called like the value in all of them.
bool IsFirstOfSeveral(const Report& report, int column, const std::string& next) {
    const std::vector<ShownColumn>& shown = report.crosstabColumns;
    const auto place = std::ranges::find(shown, column, &ZVE_COLUMN::number) - shown.begin();
    const bool isBehindHeadings = place < std::ssize(shown) && column > place + 1;
    return isBehindHeadings && report.object->object.columnNumber(next);
}

// False, when the condition names what a crosstab's row doesn't have, or has several times and the person
// meant all of it.
bool AcceptsColumns(HWND dialog, const Report& report, const std::string& condition) {
    SetFocus(GetDlgItem(dialog, kCondition));
    std::string error;
    const auto compiled = zve::Expression::compile(condition, zve::ObjectScope(*report.object), error,
                                                   zve::Expression::Purpose::Condition);
    std::set<int> named;
    for (const zve::Reference& used : compiled->references())
        if (used.kind == zve::Reference::Kind::Column) named.insert(used.index);
    for (const int column : named) {
        const std::string name(report.object->object.tableColumn(column)->value("name"));
        const std::string next = name + "_2";
        if (IsHeading(report, column)) {
            MessageBox(
                dialog,
                '"' + name + "\" has no value of its own in a row, and a filter shows or hides whole rows.",
                kLayout.title, MB_OK | MB_ICONEXCLAMATION);
            return false;
        }
        const bool knowsNext = named.contains(static_cast<int>(report.object->object.columnNumber(next)));
        if (!knowsNext && IsFirstOfSeveral(report, column, next) &&
            MessageBox(dialog,
                       '"' + name + "\" is only the first of several columns; the next one is \"" + next +
                           "\". Compare the first one alone?",
                       kLayout.title, MB_YESNO | MB_ICONQUESTION) != IDYES)
            return false;
    }
    return true;
}

void FilterQuestion::accept(HWND dialog) {
    if (HasUnaddedPart(dialog) && !AddPart(dialog, report_, " and ")) return;
    const std::string text = GetDlgItemText(dialog, kCondition);
    std::string entered(zve::trimmed(text));
    if (!entered.empty() &&
        (!AcceptsExpression(dialog, kCondition, report_, entered, zve::Expression::Purpose::Condition) ||
         !AcceptsColumns(dialog, report_, entered)))
        return;
    condition =
        entered.empty() ? entered : zve::withWholeDays(entered, condition, zve::ObjectScope(*report_.object));
    EndDialog(dialog, IDOK);
}

void FilterQuestion::command(HWND dialog, int id, int notification) {
    if (id == kName && notification == CBN_SELCHANGE) OfferValues(dialog, report_);
    if (id == kAnd) AddPart(dialog, report_, " and ");
    if (id == kOr) AddPart(dialog, report_, " or ");
}

}  // namespace

std::optional<std::string> AskFilter(HWND owner, const Report& report) {
    FilterQuestion asked(owner, report);
    return asked.ask(kLayout) ? std::optional(std::move(asked.condition)) : std::nullopt;
}

}  // namespace control
