// The person who looks at a crosstab defines it anew; the rows that it was made of are still there.
#include "control/dialogs/help.h"
#include "control/dialogs/progress.h"
#include "control/window/control_window.h"
#include "engine/access/rewrite.h"
#include "engine/access/scope.h"
#include "newobject/newobject.h"
#include "scope/raised.h"

namespace control {
namespace {

// ---- One line to change ----

constexpr int kText = 100;
constexpr DialogControl kControls[] = {dialog::edit(kText).at(0, 0).size(50)};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel()};

struct Asked {
    std::string text;
    std::function<std::string(const std::string& text)> refuse;  // why it isn't valid; empty: it is
};

std::intptr_t Procedure(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_INITDIALOG) {
        SetWindowLong(dialog, GWL_USERDATA, lParam);
        SetDlgItemText(dialog, kText, reinterpret_cast<const Asked*>(lParam)->text);
        return 1;
    }
    if (message != WM_COMMAND) return 0;
    if (LOWORD(wParam) == IDCANCEL) EndDialog(dialog, IDCANCEL);
    if (LOWORD(wParam) != IDOK) return 1;
    Asked& asked = *reinterpret_cast<Asked*>(GetWindowLong(dialog, GWL_USERDATA));
    const std::string entered = GetDlgItemText(dialog, kText);
    if (const std::string reason = asked.refuse(entered); !reason.empty()) {
        MessageBox(dialog, reason, GetWindowText(dialog), MB_ICONEXCLAMATION);
        return 1;
    }
    asked.text = entered;
    EndDialog(dialog, IDOK);
    return 1;
}

std::optional<std::string> AskText(HWND owner, std::string_view title, Asked asked) {
    const bool accepted = DialogBoxIndirectParam(nullptr, {title, kControls, kButtons}, owner, Procedure,
                                                 reinterpret_cast<LPARAM>(&asked)) == IDOK;
    return accepted ? std::optional(std::move(asked.text)) : std::nullopt;
}

std::string ReasonAgainst(const ZVE_OBJECT& base, const std::string& expression) {
    std::string error;
    zve::Expression::compile(expression, zve::ObjectScope(base), error);
    return error;
}

std::string ReasonAgainstName(const ZVE_OBJECT& base, const std::string& name) {
    if (base.object.columnNumber(name)) return "Another column has that name.";
    try {
        const zve::Lexer lexer(name);
        if (zve::nameAt(lexer).size() == name.size()) return {};
    } catch (const zve::ExpressionError&) {
        // What can't be read is no name either.
    }
    return "A name begins with a letter, and has letters, digits and underscores.";
}

}  // namespace

bool ControlWindow::redefineCrosstab() {
    if (!crosstab_ || isBusy()) return false;
    const std::shared_ptr<ControlWindow> self = shared_from_this();
    std::unique_ptr<Crosstab> made;
    const ZVE_CROSSTABDIALOG dialog{
        .rename =
            [](HWND owner, const ZVE_OBJECT& base, const std::string& name) {
                return AskText(owner, "New Name",
                               {name, [&](const std::string& entered) {
                                    return entered == name ? "" : ReasonAgainstName(base, entered);
                                }});
            },
        .edit =
            [](HWND owner, const ZVE_OBJECT& base, const std::string& text) {
                return AskText(owner, "Modify Expression", {text, [&](const std::string& entered) {
                                                                return ReasonAgainst(base, entered);
                                                            }});
            },
        .refuse =
            [](HWND owner, const std::string&, const std::string& reason) {
                MessageBox(owner, reason, GetWindowText(owner), MB_ICONEXCLAMATION);
            },
        .accept =
            [&](HWND owner, const ZVE_OBJECT& entered) {
                std::string error;
                made = crosstab_->redefined(entered, error);
                if (!error.empty()) MessageBox(owner, error, GetWindowText(owner), MB_ICONEXCLAMATION);
                return made != nullptr;
            },
        .help = [&] { ShowHelp(window, "help.typeid.setcrosstab"); },
    };
    ZVE_OBJECT base = zveCrosstabSource(*crosstab_->design);
    if (!zveEditCrosstab(window, base, dialog) || !window || isBusy()) return false;
    lastMessage.clear();
    bool isMade = false;
    {
        Progress progress(window, "Crosstab", "Adding up the rows...");
        isMade = makeCrosstab(
            *made, [&] { return progress.goesOn(); }, lastMessage);
    }
    if (!isMade) {
        if (window && !lastMessage.empty()) tell(lastMessage);
        return false;
    }
    crosstab_ = std::move(made);
    markModified();
    showFromStart();
    return true;
}

ZVE_OBJECT* ControlWindow::withFixedColumns(const ZVE_OBJECT& crosstab) {
    const std::unique_ptr<Crosstab> made = Crosstab::of(crosstab);
    if (isBusy() || !made || made->source->columnCount() != report.rows->columnCount()) return nullptr;
    made->source = report.rows;
    const auto lasting = work.begin();
    Progress progress(window, "Crosstab", "Looking for its columns...");
    return made->withFixedColumns([&] { return progress.goesOn(); }).release();
}

}  // namespace control

bool zveCrosstabDialog(HWND window) {
    const auto control = control::ControlWindow::of(window);
    return control && control->redefineCrosstab();
}
