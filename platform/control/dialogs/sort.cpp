#include "control/dialogs/help.h"
#include "control/dialogs/names.h"
#include "control/dialogs/order.h"
#include "engine/iterator/lists.h"
#include "engine/source/scanner.h"

namespace control {
namespace {

enum Id { kFirstKey = 100, kFirstDescending = 200 };
constexpr std::size_t kFewestKeys = 4;

struct Asked {
    HWND control;
    const Report& report;
    std::vector<ZVE_SORTKEY> keys;  // as many as the dialog has lines
};

void open(HWND dialog, const Asked& asked) {
    const std::vector<std::string> names = OfferedNames(asked.report);
    for (std::size_t i = 0; i < asked.keys.size(); ++i) {
        const int line = static_cast<int>(i);
        FillCombo(dialog, kFirstKey + line, names);
        SetDlgItemText(dialog, kFirstKey + line, asked.keys[i].expression);
        CheckDlgButton(dialog, kFirstDescending + line, asked.keys[i].descending);
    }
}

void accept(HWND dialog, Asked& asked) {
    std::vector<ZVE_SORTKEY> keys;
    for (std::size_t i = 0; i < asked.keys.size(); ++i) {
        const int line = static_cast<int>(i);
        const std::string text = GetDlgItemText(dialog, kFirstKey + line);
        const std::string_view expression = zve::trimmed(text);
        if (expression.empty()) continue;
        if (!AcceptsExpression(dialog, kFirstKey + line, asked.report, std::string(expression),
                               zve::Expression::Purpose::Value))
            return;
        keys.push_back({std::string(expression), IsDlgButtonChecked(dialog, kFirstDescending + line) != 0});
    }
    asked.keys = std::move(keys);
    EndDialog(dialog, IDOK);
}

std::intptr_t procedure(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_INITDIALOG) {
        SetWindowLong(dialog, GWL_USERDATA, lParam);
        open(dialog, *reinterpret_cast<const Asked*>(lParam));
        return 1;
    }
    Asked& asked = *reinterpret_cast<Asked*>(GetWindowLong(dialog, GWL_USERDATA));
    if (AsksForHelp(message, wParam)) return ShowHelp(asked.control, "help.typeid.setsort"), 1;
    if (message != WM_COMMAND) return 0;
    if (LOWORD(wParam) == IDOK) accept(dialog, asked);
    if (LOWORD(wParam) == IDCANCEL) EndDialog(dialog, IDCANCEL);
    return 1;
}

}  // namespace

std::optional<std::string> AskSort(HWND owner, const Report& report) {
    Asked asked{owner, report, zveGetObjectHeader(report.object.get()).sort};
    asked.keys.resize(std::max(asked.keys.size() + 1, kFewestKeys));
    std::vector<DialogControl> controls;
    for (std::size_t i = 0; i < asked.keys.size(); ++i) {
        const int line = static_cast<int>(i);
        controls.push_back(dialog::label(i ? "Then by:" : "&Sort by:").at(line, 0));
        controls.push_back(dialog::comboBox(kFirstKey + line, CBS_DROPDOWN).at(line, 1).size(36));
        controls.push_back(dialog::check(kFirstDescending + line, "Descending").at(line, 2));
    }
    constexpr DialogControl buttons[] = {dialog::ok(), dialog::cancel(), kHelpButton};
    const std::intptr_t answer = DialogBoxIndirectParam(nullptr, {"Sort Rows", controls, buttons}, owner,
                                                        procedure, reinterpret_cast<LPARAM>(&asked));
    return answer == IDOK ? std::optional(zve::sortText(asked.keys)) : std::nullopt;
}

}  // namespace control
