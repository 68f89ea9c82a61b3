#include "control/dialogs/criteria.h"

#include "control/control.h"
#include "control/data/drop_down.h"
#include "control/dialogs/question.h"
#include "control/window/control_window.h"

namespace control {
namespace {

using enum criteria_question::Id;

constexpr std::string_view kExamples = "For example:  Research     A%     > 100     >= 10 and < 20";
constexpr std::string_view kNames = "A name of the report around stands behind a colon:  = :dept_id";

constexpr DialogControl kHead =
    dialog::label("Retrieve the rows for which everything in one of the lines is true:").at(0, 0);
constexpr DialogControl kEntries = dialog::label("", kPlace).at(1, 0).size(76, 13);
constexpr DialogControl kControls[] = {kHead, kEntries, dialog::label(kExamples).at(2, 0)};
constexpr DialogControl kControlsWithNames[] = {kHead, kEntries, dialog::label(kExamples).at(2, 0),
                                                dialog::label(kNames).at(3, 0)};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel(), kHelpButton};

class Talk final : public Question {
  public:
    Talk(HWND control, const CriteriaQuestion& question)
        : Question(control, "help.typeid.retrieve.criteria"), question_(question) {}

    std::optional<Criteria> answer;

  private:
    void open(HWND dialog) override;
    void accept(HWND dialog) override;
    void command(HWND dialog, int id, int notification) override;

    const CriteriaQuestion& question_;
};

void Talk::open(HWND dialog) {
    const HWND window = CreateWindowEx(
        0, "kxzv90", "", WS_CHILD | WS_VISIBLE | WS_TABSTOP | WS_BORDER | WS_VSCROLL | WS_HSCROLL, 0, 0, 0, 0,
        dialog, ChildId(kGrid), nullptr, MakeCriteriaGrid(question_.object, question_.columns).release());
    PlaceInDialog(dialog, kPlace, window);
    const auto grid = ControlWindow::of(window);
    grid->inDialog = true;
    grid->followTextSize();
    grid->transaction = question_.transaction;
    grid->fetchLists(question_.report);
    if (!grid->window) return;
    ShowCriteria(*grid, question_.columns, question_.criteria);
    SetFocus(window);
}

void Talk::accept(HWND dialog) {
    const auto grid = ControlWindow::of(GetDlgItem(dialog, kGrid));
    if (!grid->editing.accept() || !grid->window) return;
    answer = ReadCriteria(*grid, question_.columns, question_.refuseName);
    if (answer && grid->window) EndDialog(dialog, IDOK);
}

void Talk::command(HWND dialog, int id, int notification) {
    if (id != kGrid || notification != ZVEN_ENTER) return;
    zveSetActionCode(GetDlgItem(dialog, kGrid), 1);
    PostMessage(dialog, WM_COMMAND, IDOK, 0);
}

}  // namespace

std::optional<Criteria> AskCriteria(HWND owner, const CriteriaQuestion& question) {
    Talk talk(owner, question);
    const std::span<const DialogControl> controls =
        question.refuseName ? std::span<const DialogControl>(kControlsWithNames) : kControls;
    const std::string title = TitleOf("Specify Retrieval Criteria",
                                      zveGetControlObject(owner) ? GetWindowText(owner) : std::string());
    return talk.ask({title, controls, kButtons}) ? std::move(talk.answer) : std::nullopt;
}

}  // namespace control

using namespace control;

bool zveCriteriaCheck(HWND window) {
    const auto control = ControlWindow::of(window);
    return control && !AskedColumns(control->design()).empty();
}

std::optional<std::string> zveCriteriaDialog(HWND window, PZV_EXPRREQUEST& request,
                                             const std::string& criteria) {
    const auto control = ControlWindow::of(window);
    if (!control) return std::nullopt;
    std::vector<AskedColumn> columns = AskedColumns(control->design());
    for (AskedColumn& column : columns) {
        column.entry = Entry::Free;
        column.onlyEqual = false;
    }
    const Criteria before = ParseCriteria(columns, criteria).value_or(Criteria());
    const RefuseName refuseName = [&](const std::string& name) {
        request.text = name;
        return zveParseExpression(request) ? std::string() : request.error;
    };
    const auto answer = AskCriteria(window, {.object = control->design(),
                                             .report = control->report,
                                             .columns = columns,
                                             .criteria = before,
                                             .refuseName = refuseName});
    if (!answer) return std::nullopt;
    std::string text = CriteriaText(columns, *answer);
    return text == CriteriaText(columns, before) ? std::nullopt : std::optional(std::move(text));
}
