#include "painter/toolbars/text_box.h"

#include <algorithm>

#include "painter/editing/change_text.h"
#include "painter/editing/edit.h"
#include "win32/text_marks.h"

namespace {

struct Escape {
    char character;
    char letter;
};
constexpr Escape kEscapes[] = {{'\n', 'n'}, {'\t', 't'}, {'\v', 'v'}, {'\r', 'r'}, {'\f', 'f'}, {'~', '~'}};

}  // namespace

std::string pzvTextToBox(std::string_view text) {
    std::string box;
    for (const char c : text) {
        const auto escape = std::ranges::find(kEscapes, c, &Escape::character);
        if (escape == std::end(kEscapes))
            box += c;
        else
            (box += '~') += escape->letter;
    }
    return box;
}

std::string pzvTextFromBox(std::string_view box) {
    std::string text;
    for (std::size_t i = 0; i < box.size(); ++i) {
        const char next = box[i] == '~' && i + 1 < box.size() ? box[i + 1] : '\0';
        const char letter = next >= 'A' && next <= 'Z' ? static_cast<char>(next | 0x20) : next;
        const auto escape = std::ranges::find(kEscapes, letter, &Escape::letter);
        if (next && escape != std::end(kEscapes)) {
            text += escape->character;
            ++i;
        } else {
            text += box[i];
        }
    }
    return text;
}

namespace {

// What people write there is all text, but a text whose letters somebody marked goes on as it is.
bool HasPlainText(const PZV_CONTROL& control) {
    return control.kind == PZV_KIND::TEXT && !HasMarkedLetter(control.value("text"));
}

}  // namespace

std::optional<std::string> pzvTextForBox(const PZV_CONTROL& control) {
    if (control.kind == PZV_KIND::GRAPH) return std::string(control.value("title"));
    if (!control.takes("text")) return std::nullopt;
    const std::string_view text = control.value("text");
    return HasPlainText(control) ? GetTextWithoutMarks(text) : std::string(text);
}

void pzvApplyTextBoxText(PZV_PAINTER& painter, HWND textBox) {
    const PZV_CONTROL* control = pzvControlOf(painter, painter.current);
    if (!control || painter.clearingSelection || painter.writingTextBox) return;
    std::string text = pzvTextFromBox(GetWindowText(textBox));
    if (HasPlainText(*control)) text = GetUnmarkedText(text);
    pzvEdit(painter, {PZVSTEP_CHANGE, PZV_REPEATS::TYPING}, {control->id},
            [&] { pzvRetype(painter, *control, text); });
}
