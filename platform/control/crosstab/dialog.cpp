// "Crosstab Definition": the columns of the source are dragged, or sent by buttons, to where their values
// shall stand.
#include "control/crosstab/dialog.h"

#include <algorithm>

#include "control/control.h"
#include "control/dialogs/drag_lists.h"
#include "engine/access/rewrite.h"
#include "engine/access/scope.h"
#include "engine/property/letter_case.h"

namespace {

using enum control::crosstab_dialog::Id;

constexpr DialogControl List(int id) {
    return dialog::control("kxzv90", id, "typ(crosstab)", WS_TABSTOP | WS_BORDER | WS_VSCROLL).size(28, 7);
}
constexpr DialogControl kHints[] = {
    dialog::label("1) Click and Drag items", 115).at(0, 0),
    dialog::label("2) Drop over COLUMNS, ROWS,\r\n        or VALUES", 116).at(1, 0),
    dialog::label("3) Double click to edit item", 117).at(2, 0),
};
constexpr DialogControl kMoves[] = {
    dialog::button(kToColumns, "To &Columns").at(0, 0), dialog::button(kToRows, "To Ro&ws").at(0, 1),
    dialog::button(kToValues, "To &Values").at(0, 2),   dialog::button(kRemove, "Re&move").at(0, 3),
    dialog::button(kEdit, "&Edit...").at(0, 4),
};
constexpr DialogControl kControls[] = {
    dialog::label("&Source Data").at(0, 0),
    List(kSource).at(1, 0, 3, 1),
    dialog::panel(kHints).at(1, 1),
    dialog::label("Columns").at(0, 2),
    List(kColumns).at(1, 2),
    dialog::label("Rows").at(2, 1),
    List(kRows).at(3, 1),
    dialog::label("Values").at(2, 2),
    List(kValues).at(3, 2),
    dialog::panel(kMoves).at(4, 0, 1, 3),
    dialog::check(kDynamic, "&Rebuild columns at runtime").at(5, 0, 1, 3),
};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel(), dialog::button(kHelp, "&Help")};
constexpr DialogTemplate kLayout{"Crosstab Definition", kControls, kButtons};

constexpr int kTargets[] = {kColumns, kRows, kValues};
struct ListOf {
    int id;
    zve::PropertyId property;  // of the crosstab section
};
constexpr ListOf kLists[] = {{kColumns, "columns"}, {kRows, "rows"}, {kValues, "values"}};

class CrosstabDialog {
  public:
    CrosstabDialog(const ZVE_CROSSTABDIALOG& asks, ZVE_OBJECT& base) : asks_(asks), base_(base) {}

    std::intptr_t run(HWND owner) {
        return DialogBoxIndirectParam(nullptr, kLayout, owner, procedure, reinterpret_cast<LPARAM>(this));
    }

  private:
    static std::intptr_t procedure(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam) {
        if (message == WM_INITDIALOG) {
            SetWindowLong(dialog, GWL_USERDATA, lParam);
            reinterpret_cast<CrosstabDialog*>(lParam)->open(dialog);
            return 1;
        }
        auto* self = reinterpret_cast<CrosstabDialog*>(GetWindowLong(dialog, GWL_USERDATA));
        return self && self->handle(message, wParam, lParam);
    }

    bool handle(UINT message, WPARAM wParam, LPARAM lParam) {
        if (lists_.handle(message, wParam, lParam)) return true;
        if (message == WM_COMMAND) command(LOWORD(wParam), HIWORD(wParam));
        if (message == WM_HELP) asks_.help();
        return message == WM_COMMAND || message == WM_HELP;
    }

    bool isComplete() const {
        return std::ranges::all_of(kTargets, [this](int id) { return lists_.count(id) > 0; });
    }
    void enable() {
        EnableWindow(GetDlgItem(dialog_, IDOK), isComplete());
        for (const int button : {kRemove, kEdit})
            EnableWindow(GetDlgItem(dialog_, button), lists_.count(target_) > 0);
    }
    void arranged(int list) {
        enter(list);
        if (isComplete()) SetFocus(GetDlgItem(dialog_, IDOK));
    }

    void open(HWND dialog) {
        dialog_ = dialog;
        lists_.open(dialog, {.source = kSource,
                             .targets = {kColumns, kRows, kValues},
                             .rowFor = [this](int from, int to,
                                              const std::string& text) { return rowFor(from, to, text); },
                             .dropped = [this](int list, long) { arranged(list); }});
        for (const ZVE_COLUMN& source : zveGetColumns(&base_)) lists_.insert(kSource, 0, source.name);
        const zve::Element& definition = base_.object.need(zve::Section::CROSSTAB);
        for (const auto& [list, property] : kLists) {
            std::string error;
            const auto items =
                zve::Expression::compileList(definition.value(property), zve::ObjectScope(base_), error);
            if (!items) continue;
            for (const auto& item : *items) lists_.insert(list, 0, item.text);
        }
        lists_.goTo(kSource, 1);
        CheckDlgButton(dialog, kDynamic, base_.object.need(zve::Section::OBJECT).flag("crosstab.dynamic"));
        mark();
    }

    // Values are summed up; a summed up value becomes what it was made of again.
    std::string rowFor(int from, int target, const std::string& text) const {
        constexpr std::string_view kEnd = " for crosstab)";
        if (target == kValues && from != kValues) {
            const std::string sum = "sum(" + text + std::string(kEnd);
            const bool hasSum = zve::ObjectScope(base_).typeOf(sum) != zve::Type::None;
            return hasSum ? sum : "count(" + text + std::string(kEnd);
        }
        if (from != kValues) return text;
        const std::size_t begin = text.find_first_not_of(' ', std::min(text.find('('), text.size() - 1) + 1);
        const std::string lower = zve::lowerCase(text);
        const std::size_t end = lower.size() - std::min(lower.size(), kEnd.size());
        if (begin == std::string::npos || begin >= end || !lower.ends_with(kEnd)) return {};
        return text.substr(begin, end - begin);
    }

    // ---- Buttons

    void add(int target) {
        const long row = lists_.current(kSource);
        if (row < 1) return;
        lists_.goTo(target, lists_.insert(target, 0, rowFor(kSource, target, lists_.text(kSource, row))));
        arranged(target);
    }

    void remove() {
        lists_.remove(target_, lists_.current(target_));
        SetFocus(lists_.list(target_));
        mark();
    }

    void enter(int id) {
        if (id && id != kSource) target_ = id;
        mark();
    }

    // What the buttons act on: a row of the source, and one in the list where the person was last.
    void mark() {
        for (const int target : kTargets) zveSendMessage(lists_.list(target), ZVEM_SELECT_ROW, 0, 0);
        lists_.markCurrent(kSource);
        lists_.markCurrent(target_);
        enable();
    }

    // ---- Other texts

    void edit(int id, long row) {
        if (row < 1) return;
        const std::string before = lists_.text(id, row);
        const auto after =
            id == kSource ? asks_.rename(dialog_, base_, before) : asks_.edit(dialog_, base_, before);
        if (!after || *after == before) return;
        lists_.setText(id, row, *after);
        if (id == kSource) rename(row, zve::lowerCase(before), *after);
    }

    void rename(long column, const std::string& before, const std::string& after) {
        zve::Element& table = base_.object.need(zve::Section::TABLE);
        table.children.at(static_cast<std::size_t>(column) - 1).set("name", after);
        base_.object.forgetNames();
        for (const int id : kTargets)
            for (long row = 1; row <= lists_.count(id); ++row)
                lists_.setText(
                    id, row,
                    zve::replaceWords(
                        lists_.text(id, row), [&](const zve::Lexer& lexer) -> std::optional<std::string> {
                            return zve::nameAt(lexer) == before ? std::optional(after) : std::nullopt;
                        }));
    }

    void command(int id, unsigned notification) {
        const bool isList = id >= kColumns && id <= kSource;
        if (isList && notification == ZVEN_DOUBLE_CLICK) return edit(id, lists_.clicked(id));
        if (isList && (notification == ZVEN_FOCUS_GAINED || notification == ZVEN_ROW_CHANGED))
            return enter(id);
        if (notification == BN_CLICKED && id >= kToColumns && id <= kToValues)
            return add(kColumns + (id - kToColumns));
        if (notification == BN_CLICKED && id == kRemove) return remove();
        if (notification == BN_CLICKED && id == kEdit) return edit(target_, lists_.current(target_));
        if (id == kHelp) return asks_.help();
        if (id == IDCANCEL) EndDialog(dialog_, IDCANCEL);
        if (id == IDOK && isComplete()) accept();
    }

    void accept() {
        ZVE_OBJECT entered = base_;
        zve::Element& definition = entered.object.need(zve::Section::CROSSTAB);
        definition.set("band", "foreground");
        definition.set("crosstabonly", "yes");
        bool isValid = true;
        for (const auto& [list, property] : kLists) {
            std::string text;
            for (const std::string& item : lists_.texts(list)) text += (text.empty() ? "" : ", ") + item;
            isValid = isValid && accepts(text);
            definition.set(property, text);
        }
        const bool isDynamic = IsDlgButtonChecked(dialog_, kDynamic) != 0;
        entered.object.need(zve::Section::OBJECT).set("crosstab.dynamic", isDynamic ? "yes" : "no");
        if (isValid && asks_.accept(dialog_, entered))
            EndDialog(dialog_, IDOK);
        else
            MessageBeep(0);
    }

    bool accepts(const std::string& list) const {
        std::string reason;
        const bool isValid = zve::Expression::compileList(list, zve::ObjectScope(base_), reason).has_value();
        if (!isValid) asks_.refuse(dialog_, list, reason);
        return isValid;
    }

    const ZVE_CROSSTABDIALOG& asks_;
    ZVE_OBJECT& base_;
    HWND dialog_ = nullptr;
    int target_ = kColumns;  // where the person was last
    control::DragLists lists_;
};

}  // namespace

bool zveEditCrosstab(HWND owner, ZVE_OBJECT& base, const ZVE_CROSSTABDIALOG& asks) {
    return zveInitControls(nullptr) && CrosstabDialog(asks, base).run(owner) == IDOK;
}
