/*
 * Lets a person choose sort keys, group columns, OLE data lists and suppressed columns in modal
 * dialogs, and the first two also on property sheet pages. The RulesOf functions say what is
 * offered, how a row is edited and checked and what happens when none is left; dialogs and pages
 * both draw on them. A dialog works on a copy of the rows, which Pick writes back when it is
 * accepted. A page is made on WM_INITDIALOG from the sheet in lParam and puts its rows into the
 * sheet's record once its base class has refused nothing.
 */
#include "dialogs/presentation/sort_and_group.h"

#include <algorithm>
#include <utility>

#include "dialogs/columns/expression.h"
#include "dialogs/presentation/picking.h"
#include "painter/object/expressions.h"
#include "painter/object/messages.h"
#include "resources/texts.h"

namespace {

using namespace picking;

// ---- Layouts ----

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
// Expressions are the painter's matter: a new object has its columns only.
constexpr DialogControl kGroupPageHints[] = {kHints[0], kHints[1].fold()};
// The folded parts, the second hint and the entry panel, are those that GroupPage::open shows when
// there is a painter.
constexpr DialogControl kGroupPageControls[] = {
    dialog::panel(kGroupPageHints).at(0, 0, 1, 3),
    kSourceTitle,
    kSourceList,
    kMovePanel,
    kColumnsTitle,
    kRowList,
    kEntryPanel.fold(),
    dialog::check(kNewPage, "&New Page on Group Break").at(4, 0, 1, 3),
    dialog::check(kResetPageCount, "Reset Page Num&ber on Group Break").at(5, 0, 1, 3),
};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel(), dialog::button(kHelp, "&Help")};
constexpr DialogTemplate kSortLayout{"Specify Sort Columns", kSortControls, kButtons};
constexpr DialogTemplate kGroupLayout{"Specify Group Columns", kGroupControls, kButtons};
constexpr DialogControl kPlainButtons[] = {dialog::ok(), dialog::cancel()};
constexpr DialogTemplate kTargetLayout{"Modify Target Data", kTargetControls, kPlainButtons};
constexpr DialogTemplate kGroupByLayout{"Modify Group By", kGroupByControls, kPlainButtons};
constexpr DialogTemplate kSparseLayout{"Specify Repeating Value Suppression List", kSparseControls, kButtons};
// The page templates have no buttons, as a property sheet brings its own.
constexpr DialogTemplate kSortPage{"Specify Sort Columns", kSortControls};
const zvDialogResource kKnownSortPage{PZV_SORTPAGEID, kSortPage};
constexpr DialogTemplate kGroupPage{"Specify Group Columns", kGroupPageControls};
const zvDialogResource kKnownGroupPage{PZV_GROUPPAGEID, kGroupPage};

// ---- What they have in common ----

bool Pick(const DialogTemplate& layout, Rules rules, HWND owner, Rows& rows) {
    // The rules are moved into the talk, so the caller's need not outlive the call. rows is
    // assigned only after the dialog was accepted.
    Picking<forms::Talk> talk(std::move(rules), rows);
    if (!forms::RunDialog(layout, owner, talk)) return false;
    rows = talk.rows();
    return true;
}

bool PickTexts(const DialogTemplate& layout, Rules rules, HWND owner, std::vector<std::string>& texts) {
    Rows rows = RowsOf(texts);
    if (!Pick(layout, std::move(rules), owner, rows)) return false;
    texts = TextsOf(rows);
    return true;
}

// The returned function refers to painter, which must therefore outlive any dialog or page that
// holds it; group is copied. Callers that aren't sorting groups leave it at 0.
std::function<std::optional<std::string>(HWND, const std::string&)> EditorOf(const PZV_PAINTER& painter,
                                                                             int group = 0) {
    return [&painter, group](HWND dialog, const std::string& row) {
        return pzvExpressionDialog(painter, dialog, {.text = row, .functionsFor = group});
    };
}

// Groups are put in order by what their rows come to.
std::string GroupKey(const PZV_PAINTER& painter, const std::string& name, int group) {
    // For salary and group 2 the key is sum(salary for group 2) if that expression has a type,
    // otherwise count(salary for group 2).
    const std::string rest = "(" + name + " for group " + std::to_string(group) + ")";
    return (pzvExpressionType(painter, "sum" + rest) ? "sum" : "count") + rest;
}

// The object's names and types may be others by the next time.
std::function<PZV_CHECKED(HWND, std::string&)> CheckerOf(const PZV_PAINTER& painter) {
    // Captures nothing but the painter and builds its request anew at each call, so the function
    // can be moved into a page that lives on after CheckerOf has returned.
    return [&painter](HWND dialog, std::string& row) {
        PZV_EXPRREQUEST request = pzvNewExpressionRequest(painter);
        return pzvCheckExpression(painter, request, row, dialog);
    };
}

// No refuseNone is set, unlike in the group rules, as a sort may have no keys. offered is left to
// the caller: the page lists arguments too, the dialog only columns and computed fields.
Rules RulesOfSort(const PZV_PAINTER& painter, int group, PZV_LISTEDNAMES offered) {
    Rules rules{.helpTopic = 131,
                .offered = pzvListNames(painter, offered),
                .edit = EditorOf(painter, group),
                .check = CheckerOf(painter)};
    if (group)
        rules.rowFor = [&painter, group](const std::string& name) { return GroupKey(painter, name, group); };
    return rules;
}

constexpr unsigned kGroupTopic = 105;

Rules RulesOfGroup(const PZV_PAINTER& painter) {
    return {.helpTopic = kGroupTopic,
            .offered = pzvListNames(painter, {.columns = true, .computes = true, .arguments = true}),
            .edit = EditorOf(painter),
            .check = CheckerOf(painter),
            .refuseNone = [&painter](HWND dialog) {
                pzvMessageFromId(painter, dialog, MB_ICONHAND, texts::kGroupDefinitionRequired);
            }};
}

// Without a painter, rows can be neither edited nor checked as expressions, so those two functions
// stay empty and the refusal goes through MessageBox.
Rules RulesOfNewGroup(std::vector<std::string> columns) {
    return {.helpTopic = kGroupTopic,
            .offered = std::move(columns),
            .onlyOnce = true,
            .refuseNone = [](HWND dialog) {
                MessageBox(dialog, LoadString(zvResources(), texts::kGroupDefinitionRequired),
                           kGroupPage.title, MB_ICONHAND);
            }};
}

// ---- Pages ----

using PickingOnPage = Picking<forms::PageTalk>;

// Needs a painter in the record, since the constructor dereferences it; GroupPage can do without
// one.
class SortPage final : public forms::SheetTalk<PZV_SORTPAGE, PickingOnPage> {
  public:
    explicit SortPage(PZV_SHEET<PZV_SORTPAGE>& sheet)
        : SheetTalk(sheet,
                    RulesOfSort(*sheet.record.painter, sheet.record.group,
                                {.columns = true, .computes = true, .arguments = true}),
                    sheet.record.keys) {}

  private:
    int read(const forms::Place& place) override {
        const int refused = SheetTalk::read(place);
        // The keys go into the record only when the base has accepted the page.
        if (!refused) record().keys = rows();
        return refused;
    }
};

// The painter in the record decides how this page works: with one, rows are expressions that can
// be edited and checked; without one, they are plain names from the record's own columns.
class GroupPage final : public forms::SheetTalk<PZV_GROUPPAGE, PickingOnPage> {
  public:
    explicit GroupPage(PZV_SHEET<PZV_GROUPPAGE>& sheet)
        : SheetTalk(sheet,
                    sheet.record.painter ? RulesOfGroup(*sheet.record.painter)
                                         : RulesOfNewGroup(sheet.record.columns),
                    RowsOf(sheet.record.by)) {
        // A new object has no group yet that could stay as it is.
        if (!sheet.record.painter) sheet.isProposal = true;
    }

  private:
    void open(const forms::Place& place) override {
        SheetTalk::open(place);
        // Undoes the folding in kGroupPageControls for an object whose rows may be expressions.
        if (record().painter)
            for (const int control : {int{kLastHint}, int{kExpressionLabel}, int{kExpression}})
                ShowWindow(GetDlgItem(place.dialog, control), SW_SHOW);
        for (const auto& field : kFields) field.show(place, record());
    }
    // The rows come first because the base can refuse them. Only after that do the two check boxes
    // and the group texts go into the record, so these stay as they were on a refusal.
    int read(const forms::Place& place) override {
        if (const int refused = SheetTalk::read(place)) return refused;
        for (const auto& field : kFields) field.read(place, record());
        record().by = TextsOf(rows());
        return 0;
    }
    // The two check boxes are known only to this class, so their clicks have to be added to what
    // the base counts as a change.
    bool isChange(int control, unsigned notification) const override {
        return SheetTalk::isChange(control, notification) ||
               std::ranges::any_of(kFields,
                                   [&](const auto& field) { return field.isChange(control, notification); });
    }

    static constexpr forms::Field<PZV_GROUPPAGE> kFields[] = {
        {forms::Check{kNewPage}, &PZV_GROUPPAGE::newPage},
        {forms::Check{kResetPageCount}, &PZV_GROUPPAGE::resetsPageCount},
    };
};

// lParam carries the sheet only with WM_INITDIALOG, so the page object is made then and handed to
// BeginPage as a shared pointer. Every other message goes to AnswerPage, which gets no Page type
// and has to find the object by the window.
template <class Page, class Record>
std::intptr_t AnswerListPage(HWND page, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message != WM_INITDIALOG) return forms::AnswerPage(page, message, wParam, lParam);
    forms::BeginPage(page, std::make_shared<Page>(forms::SheetOf<Record>(lParam)));
    // Lets Windows set the focus to the default control.
    return true;
}

}  // namespace

bool pzvSortColumnsDialog(const PZV_PAINTER& painter, HWND owner, std::vector<ZVE_SORTKEY>& keys, int group) {
    return Pick(kSortLayout, RulesOfSort(painter, group, {.columns = true, .computes = true}), owner, keys);
}

bool pzvGroupColumnsDialog(const PZV_PAINTER& painter, HWND owner, std::vector<std::string>& by) {
    return PickTexts(kGroupLayout, RulesOfGroup(painter), owner, by);
}

std::intptr_t PZV_PSXsortgDlgProc(HWND page, UINT message, WPARAM wParam, LPARAM lParam) {
    return AnswerListPage<SortPage, PZV_SORTPAGE>(page, message, wParam, lParam);
}
std::intptr_t PZV_PSXgrpDlgProc(HWND page, UINT message, WPARAM wParam, LPARAM lParam) {
    return AnswerListPage<GroupPage, PZV_GROUPPAGE>(page, message, wParam, lParam);
}

bool pzvOleDataListDialog(const PZV_PAINTER& painter, HWND owner, PZV_OLEDATALIST which, std::string& list) {
    // Serves only to parse the list, as the checks make requests of their own. If parsing fails,
    // the dialog opens with no rows.
    PZV_EXPRREQUEST request = pzvNewExpressionRequest(painter);
    request.text = list;
    std::vector<std::string> texts = zveParseExpressionList(request).value_or(std::vector<std::string>());
    const Rules rules{.offered = pzvListNames(painter, {.columns = true}),
                      .edit = EditorOf(painter),
                      .check = CheckerOf(painter)};
    const bool isTarget = which == PZV_OLEDATALIST::TARGET;
    if (!PickTexts(isTarget ? kTargetLayout : kGroupByLayout, rules, owner, texts)) return false;
    // Cleared only after acceptance, so cancelling keeps the old text. The loop then relies on an
    // empty list to leave out the first separator: rows a and b give "a, b".
    list.clear();
    for (const std::string& text : texts) list += (list.empty() ? "" : ", ") + text;
    return true;
}

bool pzvSparseDialog(HWND owner, const std::vector<std::string>& offered, std::vector<std::string>& names) {
    // Neither an editor nor a check is given, as the rows are names from offered and not
    // expressions.
    return PickTexts(kSparseLayout, {.helpTopic = 125, .offered = offered, .onlyOnce = true}, owner, names);
}
