#include <QWidget>
#include <algorithm>
#include <vector>

#include "win32/controls/control.h"
#include "win32/core/application.h"
#include "win32/dialogs/dialog_window.h"
#include "win32/dialogs/message_icon.h"
#include "win32/gdi/qt_bridge.h"
#include "win32/mdi/mdi_client.h"
#include "win32/testing_dialogs.h"

using namespace win32;

namespace {

constexpr int kIcon = 20;
constexpr int kText = 0xFFFF;

constexpr DialogControl kButtons[] = {
    dialog::button(IDABORT, "&Abort"),   dialog::button(IDRETRY, "&Retry"),
    dialog::button(IDIGNORE, "&Ignore"), dialog::button(IDYES, "&Yes"),
    dialog::button(IDNO, "&No"),         dialog::button(IDOK, "OK"),
    dialog::button(IDCANCEL, "Cancel"),
};

struct ButtonSet {
    UINT type;
    std::vector<int> ids;
};
const ButtonSet kSets[] = {
    {MB_OK, {IDOK}},
    {MB_OKCANCEL, {IDOK, IDCANCEL}},
    {MB_ABORTRETRYIGNORE, {IDABORT, IDRETRY, IDIGNORE}},
    {MB_YESNOCANCEL, {IDYES, IDNO, IDCANCEL}},
    {MB_YESNO, {IDYES, IDNO}},
    {MB_RETRYCANCEL, {IDRETRY, IDCANCEL}},
};

const std::vector<int>& IdsOf(UINT flags) {
    const auto found = std::ranges::find(kSets, flags & 0x0F, &ButtonSet::type);
    return found == std::end(kSets) ? kSets[0].ids : found->ids;
}

int DefaultOf(UINT flags) {
    const std::vector<int>& ids = IdsOf(flags);
    return ids[std::min<std::size_t>((flags >> 8) & 0x0F, ids.size() - 1)];
}

// The buttons stay on the screen, however much there is to tell.
DialogControl TextOf(std::string_view text) {
    constexpr int kMostLines = 20, kCharacters = 70;
    if (std::ranges::count(text, '\n') < kMostLines)
        return dialog::control("STATIC", kText, text, SS_LEFT | SS_NOPREFIX);
    DialogControl scrolled = dialog::textBox(kText, kMostLines, ES_READONLY).size(kCharacters, kMostLines);
    scrolled.text = text;
    return scrolled;
}

void ShowIcon(HWND box, UINT flags) {
    const QFontMetrics metrics = ClientWidget(box)->fontMetrics();
    const HBITMAP picture = FromQImage(MessageIcon(flags, 5 * metrics.height() / 2));
    SendDlgItemMessage(box, kIcon, STM_SETIMAGE, IMAGE_BITMAP, reinterpret_cast<LPARAM>(picture));
    DeleteObject(picture);
}

std::intptr_t BoxProcedure(HWND box, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_INITDIALOG) {
        const auto flags = static_cast<UINT>(lParam);
        ShowIcon(box, flags);
        SetWindowLong(box, GWL_USERDATA, static_cast<std::intptr_t>(flags));
        SendMessage(box, DM_SETDEFID, static_cast<WPARAM>(DefaultOf(flags)), 0);
        SetFocus(GetDlgItem(box, DefaultOf(flags)));
        TypingDropped::shows();
        return FALSE;
    }
    if (message != WM_COMMAND) return FALSE;
    int id = LOWORD(wParam);
    const std::vector<int>& ids = IdsOf(static_cast<UINT>(GetWindowLong(box, GWL_USERDATA)));
    // Escape answers a box that only tells something, and says no to a question.
    if (id == IDCANCEL && std::ranges::count(ids, IDCANCEL) == 0) id = ids.size() == 1 ? ids.front() : IDNO;
    if (std::ranges::count(ids, id) > 0) EndDialog(box, id);
    return TRUE;
}

int ShowBox(HWND owner, std::string_view text, std::string_view caption, UINT flags) {
    std::vector<DialogControl> controls;
    if (flags & 0xF0) controls.push_back(dialog::control("STATIC", kIcon, "", SS_BITMAP).at(0, 0));
    controls.push_back(TextOf(text).at(0, 1));
    std::vector<DialogControl> buttons;
    for (const int id : IdsOf(flags)) buttons.push_back(*std::ranges::find(kButtons, id, &DialogControl::id));
    const DialogTemplate box(caption, controls, buttons, DialogButtons::Bottom);
    const TypingDropped typingDropped;
    return static_cast<int>(
        DialogBoxIndirectParam(nullptr, box, owner, BoxProcedure, static_cast<LPARAM>(flags)));
}

MessageBoxAnswers* innermostAnswers = nullptr;

}  // namespace

int MessageBox(HWND owner, std::string_view text, std::string_view caption, UINT flags) {
    // People see what they are asked about. Who was only told something goes on where he was.
    const HWND before = BringDocumentForward(owner);
    int answer = 0;
    if (innermostAnswers)
        answer = innermostAnswers->answer({owner, std::string(text), std::string(caption), flags});
    if (!answer) answer = ShowBox(owner, text, caption, flags);
    if (IdsOf(flags).size() == 1) BringDocumentForward(before);
    return answer;
}

MessageBoxAnswers::MessageBoxAnswers(std::vector<int> answers)
    : MessageBoxAnswers(
          [answers = std::move(answers), next = std::size_t{0}](const ShownMessageBox& box) mutable {
              return next < answers.size() ? answers[next++] : DefaultOf(box.flags);
          }) {}

MessageBoxAnswers::MessageBoxAnswers(std::function<int(const ShownMessageBox&)> answer)
    : answer_(std::move(answer)), outer_(std::exchange(innermostAnswers, this)) {}

MessageBoxAnswers::~MessageBoxAnswers() {
    innermostAnswers = outer_;
}

int MessageBoxAnswers::answer(const ShownMessageBox& box) {
    shown_.push_back(box);
    return answer_(box);
}
