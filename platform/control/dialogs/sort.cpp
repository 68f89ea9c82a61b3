#include "control/dialogs/expressions.h"
#include "control/dialogs/question.h"
#include "control/dialogs/sort_and_filter.h"
#include "engine/iterator/lists.h"
#include "engine/source/scanner.h"

namespace control {
namespace {

using enum sort_question::Id;
constexpr std::size_t kFewestKeys = 4;

class SortQuestion final : public Question {
  public:
    SortQuestion(HWND control, const Report& asked)
        : Question(control, "help.typeid.setsort"), report_(asked) {}

    std::vector<ZVE_SORTKEY> keys;  // as many as the dialog has lines

  private:
    void open(HWND dialog) override;
    void accept(HWND dialog) override;

    const Report& report_;
};

void SortQuestion::open(HWND dialog) {
    const std::vector<std::string> names = OfferedNames(report_);
    for (std::size_t i = 0; i < keys.size(); ++i) {
        const int line = static_cast<int>(i);
        FillCombo(dialog, kFirstKey + line, names);
        SetDlgItemText(dialog, kFirstKey + line, keys[i].expression);
        CheckDlgButton(dialog, kFirstDescending + line, keys[i].descending);
    }
}

void SortQuestion::accept(HWND dialog) {
    std::vector<ZVE_SORTKEY> entered;
    for (std::size_t i = 0; i < keys.size(); ++i) {
        const int line = static_cast<int>(i);
        const std::string text = GetDlgItemText(dialog, kFirstKey + line);
        std::string expression(zve::trimmed(text));
        if (expression.empty()) continue;
        if (!AcceptsExpression(dialog, kFirstKey + line, report_, expression,
                               zve::Expression::Purpose::Value))
            return;
        entered.push_back({std::move(expression), IsDlgButtonChecked(dialog, kFirstDescending + line) != 0});
    }
    keys = std::move(entered);
    EndDialog(dialog, IDOK);
}

}  // namespace

std::optional<std::string> AskSort(HWND owner, const Report& report) {
    SortQuestion asked(owner, report);
    asked.keys = zveGetObjectHeader(report.object.get()).sort;
    asked.keys.resize(std::max(asked.keys.size() + 1, kFewestKeys));
    std::vector<DialogControl> controls;
    for (std::size_t i = 0; i < asked.keys.size(); ++i) {
        const int line = static_cast<int>(i);
        controls.push_back(dialog::label(i ? "Then by:" : "&Sort by:").at(line, 0));
        controls.push_back(dialog::comboBox(kFirstKey + line, CBS_DROPDOWN).at(line, 1).size(36));
        controls.push_back(dialog::check(kFirstDescending + line, "Descending").at(line, 2));
    }
    constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel(), kHelpButton};
    return asked.ask({"Sort Rows", controls, kButtons}) ? std::optional(zve::sortText(asked.keys))
                                                        : std::nullopt;
}

}  // namespace control
