/*
 * Runs the modal dialogs in which a person builds an ordered list out of offered names: sort keys,
 * group columns, the columns of a group report, OLE data lists and suppressed columns. Each entry
 * function fills a Rules with what sets its dialog apart, and Picking does the rest on its own
 * copy of the rows. Its handlers change rows_ and current_ and return true when the list has to be
 * shown anew, and take() checks the rows before they are accepted. The caller's values are written
 * only after that.
 */
#include "dialogs/presentation/row_lists.h"

#include <algorithm>
#include <utility>

#include "dialogs/form/expressions.h"
#include "dialogs/form/form.h"
#include "painter/object/messages.h"
#include "painter/object/modify.h"
#include "resources/texts.h"

namespace {

enum Id {
    kRows = 111,
    kSource,
    kHelp = 116,
    kAdd,
    kRemove,
    kUp,
    kDown,
    kExpression,
    kAscending,
    kNewPage,
    kResetPageCount,
    kTitle,
};

// ---- Layouts ----

constexpr DialogControl kMoves[] = {
    dialog::button(kAdd, "A&dd").at(0, 0),
    dialog::button(kRemove, "&Remove").at(1, 0),
    dialog::button(kUp, "&Up").at(2, 0),
    dialog::button(kDown, "Do&wn").at(3, 0),
};
constexpr DialogControl kEntry[] = {
    dialog::label("&Expression:").at(0, 0),
    dialog::edit(kExpression).at(0, 1).size(40),
};
// These pieces are shared by the layouts, so Picking finds the same ids whichever dialog runs. It
// allows for ids that a layout lacks, such as kAscending outside the sort.
constexpr DialogControl kSourceTitle = dialog::label("&Source Data").at(0, 0);
constexpr DialogControl kSourceList = dialog::listBox(kSource, 10).at(1, 0).size(28, 10);
constexpr DialogControl kMovePanel = dialog::panel(kMoves).at(1, 1);
constexpr DialogControl kColumnsTitle = dialog::label("&Columns").at(0, 2);
constexpr DialogControl kRowList = dialog::listBox(kRows, 10).at(1, 2).size(28, 10);
constexpr DialogControl kEntryPanel = dialog::panel(kEntry).at(2, 0, 1, 3);

constexpr DialogControl kSortControls[] = {
    kSourceTitle,
    kSourceList,
    kMovePanel,
    kColumnsTitle,
    kRowList,
    kEntryPanel,
    dialog::check(kAscending, "&Ascending").at(3, 2),
};
constexpr DialogControl kGroupControls[] = {kSourceTitle,  kSourceList, kMovePanel,
                                            kColumnsTitle, kRowList,    kEntryPanel};
constexpr DialogControl kTargetControls[] = {
    kSourceTitle, kSourceList, kMovePanel, dialog::label("&Target Data").at(0, 2), kRowList, kEntryPanel,
};
constexpr DialogControl kGroupByControls[] = {
    kSourceTitle, kSourceList, kMovePanel, dialog::label("&Group By").at(0, 2), kRowList, kEntryPanel,
};
constexpr DialogControl kSparseControls[] = {
    kSourceTitle, kSourceList, kMovePanel, dialog::label("Su&ppression List").at(0, 2), kRowList,
};
constexpr DialogControl kReportControls[] = {
    kSourceTitle,
    kSourceList,
    kMovePanel,
    kColumnsTitle,
    kRowList,
    dialog::check(kNewPage, "&New Page on Group Break").at(2, 0, 1, 3),
    dialog::check(kResetPageCount, "Re&set Page Number on Group Break").at(3, 0, 1, 3),
    dialog::label("&Page Header:").at(4, 0, 1, 3),
    dialog::textBox(kTitle, 2).at(5, 0, 1, 3),
};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel(), dialog::button(kHelp, "&Help")};
constexpr DialogTemplate kSortLayout{"Specify Sort Columns", kSortControls, kButtons};
constexpr DialogTemplate kGroupLayout{"Specify Group Columns", kGroupControls, kButtons};
constexpr DialogControl kPlainButtons[] = {dialog::ok(), dialog::cancel()};
constexpr DialogTemplate kTargetLayout{"Modify Target Data", kTargetControls, kPlainButtons};
constexpr DialogTemplate kGroupByLayout{"Modify Group By", kGroupByControls, kPlainButtons};
constexpr DialogTemplate kReportLayout{"Group Report", kReportControls, kButtons};
constexpr DialogTemplate kSparseLayout{"Specify Repeating Value Suppression List", kSparseControls, kButtons};

// ---- What the three have in common ----

// Only a sort has directions.
using Rows = std::vector<ZVE_SORTKEY>;

// Picking keeps only a reference to this, so a Rules must live until its dialog has closed.
// Functions left empty mean no rewording, no check and no least number of rows.
struct Rules {
    unsigned helpTopic = 0;
    std::vector<std::string> offered;
    // What a row says when this is added; without it the same.
    std::function<std::string(const std::string& offered)> rowFor{};
    bool onlyOnce = false;
    // Tells the person why a row isn't valid.
    std::function<PZV_CHECKED(HWND dialog, const std::string& row)> check{};
    // Tells the person that a row is needed; without it none is.
    std::function<void(HWND dialog)> refuseNone{};
};

void AddText(HWND dialog, int list, const std::string& text) {
    SendDlgItemMessage(dialog, list, LB_ADDSTRING, 0, reinterpret_cast<LPARAM>(text.c_str()));
}

// current_ is the index of the selected row, or -1 for none, and the handlers that change rows_
// must keep it within the list: the other methods use it as an index after testing only that it
// isn't negative.
class Picking : public forms::Talk {
  public:
    Picking(const Rules& rules, Rows rows)
        : Talk({kHelp, rules.helpTopic}, 2),
          rules_(rules),
          rows_(std::move(rows)),
          current_(rows_.empty() ? -1 : 0) {}
    const Rows& rows() const { return rows_; }

  protected:
    void open(const forms::Place& place) override {
        // add() takes the position in the list box as an index into offered, so the names must
        // stand there in this order. The first is selected at once, so that Add works without a
        // click in the list.
        for (const std::string& name : rules_.offered) AddText(place.dialog, kSource, name);
        if (!rules_.offered.empty()) SendDlgItemMessage(place.dialog, kSource, LB_SETCURSEL, 0, 0);
    }

    void show(const forms::Place& place) override {
        // Builds the whole list anew from rows_, as one added, removed or moved row can shift
        // others. A current_ of -1 makes LB_SETCURSEL clear the selection.
        SendDlgItemMessage(place.dialog, kRows, LB_RESETCONTENT, 0, 0);
        for (const ZVE_SORTKEY& row : rows_)
            AddText(place.dialog, kRows, row.expression + (row.descending ? "  (descending)" : ""));
        SendDlgItemMessage(place.dialog, kRows, LB_SETCURSEL, static_cast<WPARAM>(current_), 0);
        showCurrent(place.dialog);
    }

  private:
    void showCurrent(HWND dialog) const {
        const bool any = current_ >= 0;
        const ZVE_SORTKEY row = any ? rows_[static_cast<std::size_t>(current_)] : ZVE_SORTKEY();
        const auto enable = [dialog](int control, bool enabled) {
            if (const HWND window = GetDlgItem(dialog, control)) EnableWindow(window, enabled);
        };
        for (const int control : {int{kRemove}, int{kExpression}, int{kAscending}}) enable(control, any);
        // With three rows and the first selected, Up is off and Down is on, as 0 + 1 < 3. With the
        // last selected, 2 + 1 < 3 fails and it is the other way round.
        enable(kUp, current_ > 0);
        enable(kDown, any && current_ + 1 < static_cast<int>(rows_.size()));
        enable(kAdd, !rules_.offered.empty());
        enable(IDOK, !rows_.empty() || !rules_.refuseNone);
        // Setting it again would move the caret of who types.
        if (GetDlgItemText(dialog, kExpression) != row.expression)
            SetDlgItemText(dialog, kExpression, row.expression);
        CheckDlgButton(dialog, kAscending, any && !row.descending);
    }

  protected:
    // Returns 0 when the rows are accepted, otherwise the control that the refusal concerns. An
    // invalid row becomes the current one and ends the check. A row found neither valid nor
    // invalid is just left out, so three rows with such a one in the middle come out as two. rows_
    // is replaced at the very end, so a refusal keeps the list as entered.
    int take(const forms::Place& place) override {
        Rows taken;
        for (std::size_t i = 0; i < rows_.size(); ++i) {
            const PZV_CHECKED checked =
                rules_.check ? rules_.check(place.dialog, rows_[i].expression) : PZV_CHECKED::VALID;
            if (checked == PZV_CHECKED::INVALID) {
                current_ = static_cast<int>(i);
                show(place);
                return kExpression;
            }
            if (checked == PZV_CHECKED::VALID) taken.push_back(rows_[i]);
        }
        // Tests what is left over and not rows_, so a list whose rows have all been left out is
        // refused too, although OK was enabled for it.
        if (taken.empty() && rules_.refuseNone) {
            rules_.refuseNone(place.dialog);
            return kRows;
        }
        rows_ = std::move(taken);
        return 0;
    }

  private:
    bool isChange(int, unsigned) const override { return false; }

    // Goes by the control first, because a notification code has its meaning only within one kind
    // of control. Selecting another row changes current_ but not the rows, hence the false after
    // useRows.
    bool use(const forms::Place& place, int control, unsigned notification) override {
        const HWND dialog = place.dialog;
        if (control == kSource) return notification == LBN_DBLCLK && add(dialog);
        if (control == kRows) {
            useRows(dialog, notification);
            return false;
        }
        if (control == kExpression) return notification == EN_CHANGE && type(dialog);
        return notification == BN_CLICKED && press(dialog, control);
    }

    // LB_GETCURSEL gives -1 when nothing is selected, which suits current_ as it is. A double
    // click moves to the entry field and selects its whole text, ready to be typed over; layouts
    // without that field ignore it.
    void useRows(HWND dialog, unsigned notification) {
        if (notification == LBN_SELCHANGE) {
            current_ = static_cast<int>(SendDlgItemMessage(dialog, kRows, LB_GETCURSEL, 0, 0));
            showCurrent(dialog);
        } else if (const HWND entry = GetDlgItem(dialog, kExpression); entry && notification == LBN_DBLCLK) {
            SetFocus(entry);
            SendMessage(entry, EM_SETSEL, 0, -1);
        }
    }

    bool press(HWND dialog, int button) {
        // Add comes before the test for a current row, since it has to work on an empty list. The
        // other buttons all act on the current row.
        if (button == kAdd) return add(dialog);
        if (current_ < 0) return false;
        switch (button) {
            case kRemove:
                rows_.erase(rows_.begin() + current_);
                // Keeps the position, or goes to the new last row: removing index 2 of three rows
                // gives min(2, 1) = 1, and removing the only row gives min(0, -1) = -1, no
                // selection.
                current_ = std::min(current_, static_cast<int>(rows_.size()) - 1);
                return true;
            case kUp:
                return moveTo(current_ - 1);
            case kDown:
                return moveTo(current_ + 1);
            case kAscending:
                // The box says ascending and the key stores descending, hence the negation here
                // and in showCurrent.
                rows_[static_cast<std::size_t>(current_)].descending =
                    !IsDlgButtonChecked(dialog, kAscending);
                return true;
            default:
                return false;
        }
    }

    bool add(HWND dialog) {
        const LRESULT chosen = SendDlgItemMessage(dialog, kSource, LB_GETCURSEL, 0, 0);
        if (chosen < 0) return false;
        const std::string& offered = rules_.offered[static_cast<std::size_t>(chosen)];
        const ZVE_SORTKEY row{rules_.rowFor ? rules_.rowFor(offered) : offered};
        // Has to come before push_back, or the new row would go as well. With a, b, c in the list,
        // adding a again gives b, c, a.
        if (rules_.onlyOnce) std::erase(rows_, row);
        rows_.push_back(row);
        current_ = static_cast<int>(rows_.size()) - 1;
        return true;
    }

    bool moveTo(int place) {
        // press() passes current_ - 1 or current_ + 1 untested, so both ends of the list are
        // caught here.
        if (place < 0 || place >= static_cast<int>(rows_.size())) return false;
        std::swap(rows_[static_cast<std::size_t>(current_)], rows_[static_cast<std::size_t>(place)]);
        current_ = place;
        return true;
    }

    bool type(HWND dialog) {
        if (current_ < 0) return false;
        std::string& expression = rows_[static_cast<std::size_t>(current_)].expression;
        // A text set by showCurrent sends EN_CHANGE too. It then equals what the row says already,
        // so the result is false and the list isn't shown again.
        const std::string former = std::exchange(expression, GetDlgItemText(dialog, kExpression));
        return former != expression;
    }

    const Rules& rules_;
    Rows rows_;
    // Must stay declared after rows_: its initializer asks whether rows_ is empty, and members are
    // initialized in the order of their declaration.
    int current_;
};

bool Pick(const DialogTemplate& layout, const Rules& rules, HWND owner, Rows& rows) {
    Picking picking(rules, rows);
    if (!forms::RunDialog(layout, owner, picking)) return false;
    rows = picking.rows();
    return true;
}

// Plain texts travel as sort keys with the direction left at its default; TextsOf drops it again.
Rows RowsOf(const std::vector<std::string>& texts) {
    Rows rows;
    for (const std::string& text : texts) rows.push_back({text});
    return rows;
}
std::vector<std::string> TextsOf(const Rows& rows) {
    std::vector<std::string> texts;
    for (const ZVE_SORTKEY& row : rows) texts.push_back(row.expression);
    return texts;
}

bool PickTexts(const DialogTemplate& layout, const Rules& rules, HWND owner,
               std::vector<std::string>& texts) {
    Rows rows = RowsOf(texts);
    if (!Pick(layout, rules, owner, rows)) return false;
    texts = TextsOf(rows);
    return true;
}

// Adds two check boxes and a title to the picking. They and the columns are written straight to
// the caller's report, but only after Picking::take has accepted the rows, so a refusal changes
// nothing in it.
class PickingGroups final : public Picking {
  public:
    PickingGroups(const Rules& rules, PZV_GROUPREPORT& report)
        : Picking(rules, RowsOf(report.columns)), report_(report) {}

  private:
    void open(const forms::Place& place) override {
        Picking::open(place);
        for (const auto& field : kFields) field.open(place);
        for (const auto& field : kFields) field.show(place, report_);
    }
    int take(const forms::Place& place) override {
        if (const int refused = Picking::take(place)) return refused;
        for (const auto& field : kFields) field.take(place, report_);
        report_.columns = TextsOf(rows());
        return 0;
    }

    static constexpr forms::Field<PZV_GROUPREPORT> kFields[] = {
        {forms::Check{kNewPage}, &PZV_GROUPREPORT::newPage},
        {forms::Check{kResetPageCount}, &PZV_GROUPREPORT::resetsPageCount},
        {forms::Lines{{kTitle, 254}}, &PZV_GROUPREPORT::title},
    };
    PZV_GROUPREPORT& report_;
};

// Groups are put in order by what their rows come to.
std::string GroupKey(const PZV_PAINTER& painter, const std::string& name, int group) {
    // For salary and group 1 this tries sum(salary for group 1). If that expression has no type,
    // the key becomes count(salary for group 1).
    const std::string rest = "(" + name + " for group " + std::to_string(group) + ")";
    return (pzvExpressionType(painter, "sum" + rest) ? "sum" : "count") + rest;
}

}  // namespace

bool pzvSortColumnsDialog(const PZV_PAINTER& painter, HWND owner, std::vector<ZVE_SORTKEY>& keys, int group) {
    PZV_EXPRREQUEST request = pzvNewExpressionRequest(painter);
    Rules rules{
        .helpTopic = 131,
        .offered = pzvListNames(painter, {.columns = true, .computes = true}),
        .check = [&](HWND dialog,
                     const std::string& row) { return pzvCheckExpression(painter, request, row, dialog); },
    };
    // With group 0 rowFor stays empty and names are added as they are. The lambdas may refer to
    // locals, since Pick returns only when the dialog has closed.
    if (group) rules.rowFor = [&](const std::string& name) { return GroupKey(painter, name, group); };
    return Pick(kSortLayout, rules, owner, keys);
}

bool pzvGroupColumnsDialog(const PZV_PAINTER& painter, HWND owner, std::vector<std::string>& by) {
    PZV_EXPRREQUEST request = pzvNewExpressionRequest(painter);
    const Rules rules{
        .helpTopic = 105,
        .offered = pzvListNames(painter, {.columns = true, .computes = true, .arguments = true}),
        .check = [&](HWND dialog,
                     const std::string& row) { return pzvCheckExpression(painter, request, row, dialog); },
        .refuseNone =
            [&](HWND dialog) {
                pzvMessageFromId(painter, dialog, MB_ICONHAND, texts::kGroupDefinitionRequired);
            },
    };
    return PickTexts(kGroupLayout, rules, owner, by);
}

bool pzvGroupReportDialog(HWND owner, const std::vector<std::string>& offered, PZV_GROUPREPORT& report) {
    // There is no painter here to send the message through, hence MessageBox with the layout's
    // title.
    const Rules rules{.helpTopic = 105, .offered = offered, .onlyOnce = true, .refuseNone = [](HWND dialog) {
                          MessageBox(dialog, LoadString(zvResources(), texts::kGroupDefinitionRequired),
                                     kReportLayout.title, MB_ICONHAND);
                      }};
    PickingGroups picking(rules, report);
    return forms::RunDialog(kReportLayout, owner, picking);
}

bool pzvOleDataListDialog(const PZV_PAINTER& painter, HWND owner, PZV_OLEDATA which, std::string& list) {
    PZV_EXPRREQUEST request = pzvNewExpressionRequest(painter);
    request.text = list;
    // A list that can't be parsed opens as an empty one.
    std::vector<std::string> texts = zveParseExpressionList(request).value_or(std::vector<std::string>());
    const Rules rules{
        .offered = pzvListNames(painter, {.columns = true}),
        .check = [&](HWND dialog,
                     const std::string& row) { return pzvCheckExpression(painter, request, row, dialog); },
    };
    const bool isTarget = which == PZV_OLEDATA::TARGET;
    if (!PickTexts(isTarget ? kTargetLayout : kGroupByLayout, rules, owner, texts)) return false;
    list.clear();
    // The separator is left out while list is still empty, so rows a and b give "a, b". No rows at
    // all give an empty list, which is accepted because refuseNone isn't set.
    for (const std::string& text : texts) list += (list.empty() ? "" : ", ") + text;
    return true;
}

bool pzvSparseDialog(HWND owner, const std::vector<std::string>& offered, std::vector<std::string>& names) {
    // The temporary Rules lives until the end of this full expression and so outlasts the dialog
    // that refers to it.
    return PickTexts(kSparseLayout, {.helpTopic = 125, .offered = offered, .onlyOnce = true}, owner, names);
}
