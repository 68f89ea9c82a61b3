#include "dialogs/form/form.h"

#include "host/host.h"
#include "runtime/runtime.h"
#include "scope/raised.h"

namespace forms {
namespace {

Talk* TalkIn(HWND dialog) {
    return reinterpret_cast<Talk*>(GetWindowLong(dialog, GWL_USERDATA));
}

void RunCommand(Talk& talk, int control, unsigned notification) {
    if (control == IDOK) {
        if (talk.accept()) talk.end(1);
    } else if (control == IDCANCEL) {
        talk.cancel();
    } else {
        talk.command(control, notification);
    }
}

bool Answer(Talk& talk, UINT message, WPARAM wParam, LPARAM lParam) {
    if (talk.handle(message, wParam, lParam)) return true;
    if (message == WM_NOTIFY) {
        const auto& notice = *reinterpret_cast<const NMHDR*>(lParam);
        talk.command(static_cast<int>(notice.idFrom), notice.code);
        return true;
    }
    if (message != WM_COMMAND) return false;
    RunCommand(talk, LOWORD(wParam), HIWORD(wParam));
    return true;
}

std::intptr_t DialogProcedure(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_INITDIALOG) {
        SetWindowLong(dialog, GWL_USERDATA, lParam);
        TalkIn(dialog)->begin(dialog);
        return true;
    }
    Talk* talk = TalkIn(dialog);
    return talk && Answer(*talk, message, wParam, lParam);
}

using TalkOwner = std::shared_ptr<Talk>;

std::intptr_t PaneProcedure(HWND pane, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message != WM_INITDIALOG) return AnswerDialog(pane, message, wParam, lParam);
    BeginDialog(pane, *reinterpret_cast<TalkOwner*>(lParam));
    return true;
}

// What is typed next replaces it. A long text is there to be mended.
void SelectText(HWND entry) {
    if (!(GetWindowLong(entry, GWL_STYLE) & ES_MULTILINE)) SendMessage(entry, EM_SETSEL, 0, -1);
}

void Draw(const DRAWITEMSTRUCT& item) {
    item.CtlType == ODT_STATIC ? DrawInColor(item) : kxvmColorListDraw(item);
}

}  // namespace

void Talk::begin(HWND dialog) {
    place_ = {dialog, units_};
    showAll();
    SelectText(GetFocus());
}

// What a control reports while it is being filled was not the person's doing.
void Talk::showAll() {
    const scope::Raised showing(showing_);
    open(place_);
    show(place_);
}

bool Talk::accept() {
    const int refused = read(place_);
    if (!refused) return true;
    MessageBeep(0);
    SetFocus(GetDlgItem(place_.dialog, refused));
    SelectText(GetFocus());  // a list's cell, for one
    return false;
}

void Talk::cancel() {
    if (mayCancel(place_)) end(0);
}

void Talk::command(int control, unsigned notification) {
    if (showing_) return;
    if (control == help_.button) return showHelp();
    if (isChange(control, notification)) changed();
    if (use(place_, control, notification)) showAgain();
}

void Talk::showAgain() {
    const scope::Raised showing(showing_);
    show(place_);
}

// What controls report while they lose the focus is no longer the person's doing either.
void Talk::end(int answer) {
    showing_ = true;
    if (ended)
        ended(answer);
    else
        EndDialog(place_.dialog, answer);
}

bool Talk::handle(UINT message, WPARAM, LPARAM lParam) {
    return answer(message, lParam);
}

bool Talk::answer(UINT message, LPARAM lParam) const {
    if (message == WM_HELP)
        showHelp();
    else if (message == WM_DRAWITEM)
        Draw(*reinterpret_cast<const DRAWITEMSTRUCT*>(lParam));
    return message == WM_HELP || message == WM_DRAWITEM;
}

void Talk::showHelp() const {
    if (help_.topic) kxsysShowHelpTopic(kxsysGetApp(), help_.topic);
}

bool RunDialog(const DialogTemplate& layout, HWND owner, Talk& talk) {
    return DialogBoxIndirectParam(zvResources(), layout, owner, DialogProcedure,
                                  reinterpret_cast<LPARAM>(&talk)) == 1;
}

void BeginDialog(HWND dialog, std::shared_ptr<Talk> talk) {
    // The window's until WM_NCDESTROY.
    SetWindowLong(dialog, GWL_USERDATA, reinterpret_cast<std::intptr_t>(new TalkOwner(talk)));
    talk->begin(dialog);
}

std::intptr_t AnswerDialog(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam) {
    auto* owner = reinterpret_cast<TalkOwner*>(GetWindowLong(dialog, GWL_USERDATA));
    if (!owner) return false;
    // While a message box of the dialog waits, its window can go.
    const TalkOwner talk = *owner;
    if (message != WM_NCDESTROY) return Answer(*talk, message, wParam, lParam);
    SetWindowLong(dialog, GWL_USERDATA, 0);
    delete owner;
    return false;
}

HWND OpenPane(DialogTemplate layout, HWND owner, std::shared_ptr<Talk> talk) {
    layout.style = WS_CHILD | WS_VISIBLE;
    return CreateDialogIndirectParam(zvResources(), layout, owner, PaneProcedure,
                                     reinterpret_cast<LPARAM>(&talk));
}

}  // namespace forms
