#include "dialogs/presentation/sort_and_group.h"

#include <algorithm>
#include <utility>

#include "control/control.h"
#include "control/dialogs/drag_lists.h"
#include "dialogs/columns/expression.h"
#include "dialogs/form/expressions.h"
#include "dialogs/form/form.h"
#include "painter/object/expressions.h"
#include "painter/object/messages.h"
#include "resources/texts.h"
#include "runtime/runtime.h"

namespace {

enum Id {
    kRows = 111,
    kSource,
    kFirstHint,
    kLastHint,
    kHelp = 116,
    kAdd,
    kRemove,
    kUp,
    kDown,
    kExpression,
    kNewPage,
    kResetPageCount,
    kTitle,
};

// ---- Layouts ----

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
    dialog::label("&Expression:").at(0, 0),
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

constexpr DialogControl kSortTitles[] = {
    dialog::label("&Columns").at(0, 0).size(22),
    dialog::label("Ascending").at(0, 1),
};
constexpr DialogControl kSortControls[] = {
    kHintPanel,
    kSourceTitle,
    kSourceList,
    kMovePanel,
    dialog::panel(kSortTitles).at(1, 2),
    List(kRows, "typ(sort_expr)").at(2, 2),
    kEntryPanel,
};
constexpr DialogControl kGroupControls[] = {kHintPanel,    kSourceTitle, kSourceList, kMovePanel,
                                            kColumnsTitle, kRowList,     kEntryPanel};
constexpr DialogControl kTargetControls[] = {
    kHintPanel, kSourceTitle, kSourceList, kMovePanel, dialog::label("&Target Data").at(1, 2),
    kRowList,   kEntryPanel,
};
constexpr DialogControl kGroupByControls[] = {
    kHintPanel, kSourceTitle, kSourceList, kMovePanel, dialog::label("&Group By").at(1, 2),
    kRowList,   kEntryPanel,
};
constexpr DialogControl kSparseControls[] = {
    dialog::label("Drag and drop from Source to Suppression List", kFirstHint).at(0, 0, 1, 3),
    kSourceTitle,
    kSourceList,
    kMovePanel,
    dialog::label("Su&ppression List").at(1, 2),
    kRowList,
};
constexpr DialogControl kReportControls[] = {
    dialog::label("1) Drag and Drop items.", kFirstHint).at(0, 0, 1, 3),
    kSourceTitle,
    kSourceList,
    kMovePanel,
    kColumnsTitle,
    kRowList,
    dialog::check(kNewPage, "&New Page on Group Break").at(3, 0, 1, 3),
    dialog::check(kResetPageCount, "Re&set Page Number on Group Break").at(4, 0, 1, 3),
    dialog::label("&Page Header:").at(5, 0, 1, 3),
    dialog::textBox(kTitle, 2).at(6, 0, 1, 3),
};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel(), dialog::button(kHelp, "&Help")};
constexpr DialogTemplate kSortLayout{"Specify Sort Columns", kSortControls, kButtons};
constexpr DialogTemplate kGroupLayout{"Specify Group Columns", kGroupControls, kButtons};
constexpr DialogControl kPlainButtons[] = {dialog::ok(), dialog::cancel()};
constexpr DialogTemplate kTargetLayout{"Modify Target Data", kTargetControls, kPlainButtons};
constexpr DialogTemplate kGroupByLayout{"Modify Group By", kGroupByControls, kPlainButtons};
constexpr DialogTemplate kReportLayout{"Group Report", kReportControls, kButtons};
constexpr DialogTemplate kSparseLayout{"Specify Repeating Value Suppression List", kSparseControls, kButtons};

// ---- What they have in common ----

// Only a sort has directions.
using Rows = std::vector<ZVE_SORTKEY>;

struct Rules {
    unsigned helpTopic = 0;
    std::vector<std::string> offered;
    // What a row says when this is added; without it the same.
    std::function<std::string(const std::string& offered)> rowFor{};
    bool onlyOnce = false;
    // By its own dialog; nothing: it was cancelled.
    std::function<std::optional<std::string>(HWND dialog, const std::string& row)> edit{};
    // Tells the person why a row isn't valid, as pzvCheckExpression does.
    std::function<PZV_CHECKED(HWND dialog, std::string& row)> check{};
    // Tells the person that a row is needed; without it none is.
    std::function<void(HWND dialog)> refuseNone{};
};

// The lists hold what the person has so far.
class Picking : public forms::Talk {
  public:
    Picking(const Rules& rules, Rows rows)
        : Talk({kHelp, rules.helpTopic}, 2), rules_(rules), rows_(std::move(rows)) {}
    const Rows& rows() const { return rows_; }

  protected:
    void open(const forms::Place& place) override {
        lists_.open(place.dialog,
                    {.source = kSource,
                     .targets = {kRows},
                     .rowFor = [this](int, int, const std::string& text) { return rowFor(text); },
                     .dropped = [this](int list, long row) { arrived(list == kRows ? row : 0); }});
        for (const std::string& name : rules_.offered) lists_.insert(kSource, 0, name);
        for (const ZVE_SORTKEY& key : rows_) {
            const long row = lists_.insert(kRows, 0, key.expression);
            if (key.descending) zveSetItemString(lists_.list(kRows), row, kDirection, kDescending);
        }
        for (const int list : {kSource, kRows}) lists_.goTo(list, 1);
        zveModify(lists_.list(kRows), "zevoform.color=" + std::to_string(COLORNUMBER_BTNFACE));
    }

    void show(const forms::Place& place) override {
        for (const int list : {kSource, kRows}) mark(list);
        const long row = lists_.current(kRows), count = lists_.count(kRows);
        const auto enable = [&](int control, bool enabled) {
            if (const HWND window = GetDlgItem(place.dialog, control)) EnableWindow(window, enabled);
        };
        for (const int control : {int{kRemove}, int{kExpression}}) enable(control, count > 0);
        enable(kUp, row > 1);
        enable(kDown, row < count);
        enable(kAdd, !rules_.offered.empty());
        enable(IDOK, count > 0 || !rules_.refuseNone);
        // Setting it again would move the caret of who types.
        const std::string text = count ? lists_.text(kRows, row) : std::string();
        if (GetDlgItemText(place.dialog, kExpression) != text)
            SetDlgItemText(place.dialog, kExpression, text);
    }

    int take(const forms::Place& place) override {
        Rows taken;
        for (long row = 1; row <= lists_.count(kRows); ++row) {
            std::string text = lists_.text(kRows, row);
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
        if (taken.empty() && rules_.refuseNone) {
            rules_.refuseNone(place.dialog);
            return kRows;
        }
        rows_ = std::move(taken);
        return 0;
    }

  private:
    static constexpr int kDirection = 2;  // the column
    static constexpr const char* kDescending = "D";

    bool isChange(int, unsigned) const override { return false; }

    bool handle(UINT message, WPARAM wParam, LPARAM lParam) override {
        return lists_.handle(message, wParam, lParam) || Talk::handle(message, wParam, lParam);
    }

    bool use(const forms::Place& place, int control, unsigned notification) override {
        if (control == kSource || control == kRows) {
            if (control == kRows && notification == ZVEN_DOUBLE_CLICK) edit(place.dialog);
            return notification == ZVEN_ROW_CHANGED || notification == ZVEN_DOUBLE_CLICK;
        }
        if (control == kExpression && notification == EN_CHANGE && lists_.count(kRows))
            lists_.setText(kRows, lists_.current(kRows), GetDlgItemText(place.dialog, kExpression));
        return notification == BN_CLICKED && press(control);
    }

    void edit(HWND dialog) {
        const long row = lists_.clicked(kRows);
        if (row < 1 || !rules_.edit) return;
        if (const auto edited = rules_.edit(dialog, lists_.text(kRows, row)))
            lists_.setText(kRows, row, *edited);
    }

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

    void arrived(long row) {
        if (row) lists_.goTo(kRows, row);
        if (row && rules_.onlyOnce) {
            const std::vector<std::string> texts = lists_.texts(kRows);
            const std::string& last = texts[static_cast<std::size_t>(row) - 1];
            for (long other = lists_.count(kRows); other > 0; --other)
                if (other != row && texts[static_cast<std::size_t>(other) - 1] == last)
                    lists_.remove(kRows, other);
        }
        showAgain();
    }

    void mark(int list) const {
        zveSendMessage(lists_.list(list), ZVEM_SELECT_ROW, 0, 0);
        zveSendMessage(lists_.list(list), ZVEM_SELECT_ROW, 1, lists_.current(list));
    }

    const Rules& rules_;
    Rows rows_;
    control::DragLists lists_;
};

bool Pick(const DialogTemplate& layout, const Rules& rules, HWND owner, Rows& rows) {
    Picking picking(rules, rows);
    if (!forms::RunDialog(layout, owner, picking)) return false;
    rows = picking.rows();
    return true;
}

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

std::function<std::optional<std::string>(HWND, const std::string&)> EditorOf(const PZV_PAINTER& painter,
                                                                             int group = 0) {
    return [&painter, group](HWND dialog, const std::string& row) {
        return pzvExpressionDialog(painter, dialog, {.text = row, .functionsFor = group});
    };
}

// Groups are put in order by what their rows come to.
std::string GroupKey(const PZV_PAINTER& painter, const std::string& name, int group) {
    const std::string rest = "(" + name + " for group " + std::to_string(group) + ")";
    return (pzvExpressionType(painter, "sum" + rest) ? "sum" : "count") + rest;
}

}  // namespace

bool pzvSortColumnsDialog(const PZV_PAINTER& painter, HWND owner, std::vector<ZVE_SORTKEY>& keys, int group) {
    PZV_EXPRREQUEST request = pzvNewExpressionRequest(painter);
    Rules rules{
        .helpTopic = 131,
        .offered = pzvListNames(painter, {.columns = true, .computes = true}),
        .edit = EditorOf(painter, group),
        .check = [&](HWND dialog,
                     std::string& row) { return pzvCheckExpression(painter, request, row, dialog); },
    };
    if (group) rules.rowFor = [&](const std::string& name) { return GroupKey(painter, name, group); };
    return Pick(kSortLayout, rules, owner, keys);
}

bool pzvGroupColumnsDialog(const PZV_PAINTER& painter, HWND owner, std::vector<std::string>& by) {
    PZV_EXPRREQUEST request = pzvNewExpressionRequest(painter);
    const Rules rules{
        .helpTopic = 105,
        .offered = pzvListNames(painter, {.columns = true, .computes = true, .arguments = true}),
        .edit = EditorOf(painter),
        .check = [&](HWND dialog,
                     std::string& row) { return pzvCheckExpression(painter, request, row, dialog); },
        .refuseNone =
            [&](HWND dialog) {
                pzvMessageFromId(painter, dialog, MB_ICONHAND, texts::kGroupDefinitionRequired);
            },
    };
    return PickTexts(kGroupLayout, rules, owner, by);
}

bool pzvGroupReportDialog(HWND owner, const std::vector<std::string>& offered, PZV_GROUPREPORT& report) {
    const Rules rules{.helpTopic = 105, .offered = offered, .onlyOnce = true, .refuseNone = [](HWND dialog) {
                          MessageBox(dialog, LoadString(zvResources(), texts::kGroupDefinitionRequired),
                                     kReportLayout.title, MB_ICONHAND);
                      }};
    PickingGroups picking(rules, report);
    return forms::RunDialog(kReportLayout, owner, picking);
}

bool pzvOleDataListDialog(const PZV_PAINTER& painter, HWND owner, PZV_OLEDATALIST which, std::string& list) {
    PZV_EXPRREQUEST request = pzvNewExpressionRequest(painter);
    request.text = list;
    std::vector<std::string> texts = zveParseExpressionList(request).value_or(std::vector<std::string>());
    const Rules rules{
        .offered = pzvListNames(painter, {.columns = true}),
        .edit = EditorOf(painter),
        .check = [&](HWND dialog,
                     std::string& row) { return pzvCheckExpression(painter, request, row, dialog); },
    };
    const bool isTarget = which == PZV_OLEDATALIST::TARGET;
    if (!PickTexts(isTarget ? kTargetLayout : kGroupByLayout, rules, owner, texts)) return false;
    list.clear();
    for (const std::string& text : texts) list += (list.empty() ? "" : ", ") + text;
    return true;
}

bool pzvSparseDialog(HWND owner, const std::vector<std::string>& offered, std::vector<std::string>& names) {
    return PickTexts(kSparseLayout, {.helpTopic = 125, .offered = offered, .onlyOnce = true}, owner, names);
}
