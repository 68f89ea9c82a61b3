// What dialogs and pages share in which the person puts a list together out of what is offered.
#pragma once

#include <algorithm>
#include <functional>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "control/control.h"
#include "control/dialogs/drag_lists.h"
#include "dialogs/form/expressions.h"
#include "dialogs/form/form.h"
#include "runtime/runtime.h"

namespace picking {

enum Id {
    // The list of what the person has chosen; kSource is the list of what is offered.
    kRows = 111,
    kSource,
    kFirstHint,
    kLastHint,
    kHelp = 116,
    // The four buttons from kAdd to kDown must stay next to each other, since isChange tests them
    // as a range.
    kAdd,
    kRemove,
    kUp,
    kDown,
    kExpression,
    kNewPage,
    kResetPageCount,
    kExpressionLabel,
};

constexpr DialogControl List(int id, std::string_view object = "typ(crosstab)") {
    return dialog::control("kxzv90", id, object, WS_TABSTOP | WS_BORDER | WS_VSCROLL).size(30, 10);
}
constexpr DialogControl kMoves[] = {
    dialog::button(kAdd, "A&dd").at(0, 0),
    dialog::button(kRemove, "&Remove").at(1, 0),
    dialog::button(kUp, "&Up").at(2, 0),
    dialog::button(kDown, "Do&wn").at(3, 0),
};
constexpr DialogControl kEntry[] = {
    dialog::label("&Expression:", kExpressionLabel).at(0, 0),
    dialog::edit(kExpression).at(0, 1).size(40),
};
constexpr DialogControl kHints[] = {
    dialog::label("1) Drag and Drop items.", kFirstHint).at(0, 0),
    dialog::label("2) Double click column to edit expression.", kLastHint).at(1, 0),
};
constexpr DialogControl kHintPanel = dialog::panel(kHints).at(0, 0, 1, 3);
constexpr DialogControl kSourceTitle = dialog::label("&Source Data").at(1, 0);
constexpr DialogControl kSourceList = List(kSource).at(2, 0);
constexpr DialogControl kMovePanel = dialog::panel(kMoves).at(2, 1);
constexpr DialogControl kColumnsTitle = dialog::label("&Columns").at(1, 2);
constexpr DialogControl kRowList = List(kRows).at(2, 2);
constexpr DialogControl kEntryPanel = dialog::panel(kEntry).at(3, 0, 1, 3);

// Only a sort has directions.
using Rows = std::vector<ZVE_SORTKEY>;

// What a dialog passes to Picking to adapt it. Each function may be left empty, which switches its
// step off.
struct Rules {
    unsigned helpTopic = 0;
    std::vector<std::string> offered;
    // What a row says when this is added; without it the same.
    std::function<std::string(const std::string& offered)> rowFor{};
    // The row that arrived last stays, and other rows with the same text are removed, so adding a
    // row again in effect moves it.
    bool onlyOnce = false;
    // Shows a dialog for the row and answers the new one; nothing: it was cancelled.
    std::function<std::optional<std::string>(HWND dialog, const std::string& row)> edit{};
    // Tells the person why a row isn't valid, as pzvCheckExpression does.
    std::function<PZV_CHECKED(HWND dialog, std::string& row)> check{};
    // Tells the person that a row is needed; without it none is.
    std::function<void(HWND dialog)> refuseNone{};
};

// The lists hold what the person has so far.
template <class Base>
class Picking : public Base {
  public:
    Picking(Rules rules, Rows rows)
        : Base({kHelp, rules.helpTopic}, 2), rules_(std::move(rules)), rows_(std::move(rows)) {}
    // Gives the rows passed to the constructor until read has accepted the lists; what is still
    // being edited isn't in here.
    const Rows& rows() const { return rows_; }

  protected:
    // The lists must be opened before anything is put into them. They are then emptied and filled
    // from the rules and from rows_, and each is set to its first row.
    void open(const forms::Place& place) override {
        lists_.open(place.dialog,
                    {.source = kSource,
                     .targets = {kRows},
                     .rowFor = [this](int, int, const std::string& text) { return rowFor(text); },
                     .dropped =
                         [this](int list, long row) {
                             // A drop doesn't pass through isChange, so the change is reported
                             // here. A drop on a list other than kRows gives arrived a 0: nothing
                             // is selected or removed, but the controls are shown again.
                             this->changed();
                             arrived(list == kRows ? row : 0);
                         }});
        for (const int list : {kSource, kRows})
            while (lists_.count(list) > 0) lists_.remove(list, 1);
        for (const std::string& name : rules_.offered) lists_.insert(kSource, 0, name);
        for (const ZVE_SORTKEY& key : rows_) {
            const long row = lists_.insert(kRows, 0, key.expression);
            // Only descending rows are marked; in the others the direction column stays as the
            // insertion left it, which read takes as ascending.
            if (key.descending) zveSetItemString(lists_.list(kRows), row, kDirection, kDescending);
        }
        for (const int list : {kSource, kRows}) lists_.goTo(list, 1);
        zveModify(lists_.list(kRows), "zevoform.color=" + std::to_string(COLORNUMBER_BTNFACE));
    }

    // Brings the buttons and the expression field in line with the current row; it also runs from
    // read, to show the row that was refused.
    void show(const forms::Place& place) override {
        for (const int list : {kSource, kRows}) lists_.markCurrent(list);
        const long row = lists_.current(kRows), count = lists_.count(kRows);
        const auto enable = [&](int control, bool enabled) {
            // A dialog may leave out some of these controls, so each is looked up before it is
            // used.
            if (const HWND window = GetDlgItem(place.dialog, control)) EnableWindow(window, enabled);
        };
        for (const int control : {int{kRemove}, int{kExpression}}) enable(control, count > 0);
        // The first row can't go up and the last can't go down: with three rows and row 3 current,
        // Up is enabled and Down is not.
        enable(kUp, row > 1);
        enable(kDown, row < count);
        enable(kAdd, !rules_.offered.empty());
        // An empty list blocks OK only where the rules ask for at least one row.
        enable(IDOK, count > 0 || !rules_.refuseNone);
        // Setting it again would move the caret of who types.
        const std::string text = count ? lists_.text(kRows, row) : std::string();
        if (GetDlgItemText(place.dialog, kExpression) != text)
            SetDlgItemText(place.dialog, kExpression, text);
    }

    // Answers 0 when the rows were taken, otherwise the control where the trouble is. The rows are
    // gathered in a separate list, so a refusal leaves rows_ as it was.
    int read(const forms::Place& place) override {
        Rows taken;
        for (long row = 1; row <= lists_.count(kRows); ++row) {
            std::string text = lists_.text(kRows, row);
            // The check gets a copy that it may change, and the changed text is what is kept. A
            // row that is neither valid nor invalid is silently left out.
            const PZV_CHECKED checked = rules_.check ? rules_.check(place.dialog, text) : PZV_CHECKED::VALID;
            if (checked == PZV_CHECKED::INVALID) {
                lists_.goTo(kRows, row);
                show(place);
                return kExpression;
            }
            std::string direction;
            zveGetItemString(lists_.list(kRows), row, kDirection, &direction);
            if (checked == PZV_CHECKED::VALID) taken.push_back({text, direction == kDescending});
        }
        // Tested after the rows were checked, so a list in which every row was left out counts as
        // empty too.
        if (taken.empty() && rules_.refuseNone) {
            rules_.refuseNone(place.dialog);
            return kRows;
        }
        rows_ = std::move(taken);
        return 0;
    }

    // Moving through the lists isn't a change. Editing by double click and dropping report theirs
    // through changed() instead.
    bool isChange(int control, unsigned notification) const override {
        if (control == kRows) return notification == ZVEN_ITEM_CHANGED;
        if (control == kExpression) return notification == EN_CHANGE;
        return notification == BN_CLICKED && control >= kAdd && control <= kDown;
    }

    bool handle(UINT message, WPARAM wParam, LPARAM lParam) override {
        return lists_.handle(message, wParam, lParam) || Base::handle(message, wParam, lParam);
    }

  private:
    static constexpr int kDirection = 2;  // the column
    static constexpr const char* kDescending = "D";

    // Acts on a notification and answers whether the controls have to be shown again; typing into
    // the expression answers false.
    bool use(const forms::Place& place, int control, unsigned notification) override {
        if (control == kSource || control == kRows) {
            if (control == kRows && notification == ZVEN_DOUBLE_CLICK) edit(place.dialog);
            return notification == ZVEN_ROW_CHANGED || notification == ZVEN_DOUBLE_CLICK;
        }
        // What is typed goes straight into the current row. Without rows there is none to write
        // to.
        if (control == kExpression && notification == EN_CHANGE && lists_.count(kRows))
            lists_.setText(kRows, lists_.current(kRows), GetDlgItemText(place.dialog, kExpression));
        return notification == BN_CLICKED && press(control);
    }

    // Works on the row that was clicked, which need not be one: below 1 there is nothing to edit.
    // A cancelled dialog leaves the row and the changed state alone.
    void edit(HWND dialog) {
        const long row = lists_.clicked(kRows);
        if (row < 1 || !rules_.edit) return;
        const auto edited = rules_.edit(dialog, lists_.text(kRows, row));
        if (!edited) return;
        lists_.setText(kRows, row, *edited);
        this->changed();
    }

    // Relies on show having disabled the buttons that make no sense for the current row; the row
    // numbers aren't tested here.
    bool press(int button) {
        const long row = lists_.current(kRows);
        switch (button) {
            case kAdd:
                arrived(lists_.insert(kRows, 0, rowFor(lists_.text(kSource, lists_.current(kSource)))));
                return true;
            case kRemove:
                lists_.remove(kRows, row);
                return true;
            case kUp:
                lists_.move(kRows, row, row - 1);
                lists_.goTo(kRows, row - 1);
                return true;
            case kDown:
                // The target is the row to stand before, so going down takes row + 2. Row 2 of A,
                // B, C, D is put before row 4, which gives A, C, B, D, and the row is then number
                // 3.
                lists_.move(kRows, row, row + 2);
                lists_.goTo(kRows, row + 1);
                return true;
            default:
                return false;
        }
    }

    std::string rowFor(const std::string& offered) const {
        return rules_.rowFor ? rules_.rowFor(offered) : offered;
    }

    // Makes the new row current and, where the rules say so, removes its duplicates; 0 means that
    // no row came in.
    void arrived(long row) {
        if (row) lists_.goTo(kRows, row);
        if (row && rules_.onlyOnce) {
            const std::vector<std::string> texts = lists_.texts(kRows);
            const std::string& last = texts[static_cast<std::size_t>(row) - 1];
            // Runs from the end, so that a removal doesn't shift the rows still to be compared
            // with the copied texts. Of a, b, a with row 3 new, row 1 goes and b, a remain.
            for (long other = lists_.count(kRows); other > 0; --other)
                if (other != row && texts[static_cast<std::size_t>(other) - 1] == last)
                    lists_.remove(kRows, other);
        }
        this->showAgain();
    }

    const Rules rules_;
    Rows rows_;
    control::DragLists lists_;
};

// Gives rows without a direction of their own, for lists that aren't a sort; TextsOf drops the
// directions again.
inline Rows RowsOf(const std::vector<std::string>& texts) {
    Rows rows;
    for (const std::string& text : texts) rows.push_back({text});
    return rows;
}
inline std::vector<std::string> TextsOf(const Rows& rows) {
    std::vector<std::string> texts;
    for (const ZVE_SORTKEY& row : rows) texts.push_back(row.expression);
    return texts;
}

}  // namespace picking
