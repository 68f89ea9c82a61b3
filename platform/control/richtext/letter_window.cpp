#include "control/richtext/letter_window.h"

#include <algorithm>

#include "control/control.h"
#include "richtext/richtext.h"

namespace control {
namespace {

std::optional<std::string> textOfField(const richtext::Document& document, std::string_view name) {
    std::optional<std::string> text;
    for (const richtext::Paragraph& paragraph : document)
        for (const richtext::Piece& piece : paragraph.pieces)
            if (piece.field == name) text = text.value_or("") + piece.text;
    return text;
}

// The text without the values: what remains is somebody's own.
richtext::Document withoutValues(richtext::Document document) {
    for (richtext::Paragraph& paragraph : document) {
        std::vector<richtext::Piece>& pieces = paragraph.pieces;
        for (richtext::Piece& piece : pieces)
            if (!piece.field.empty()) piece.text.clear();
        const auto isSame = [](const richtext::Piece& left, const richtext::Piece& right) {
            return !left.field.empty() && left.field == right.field;
        };
        pieces.erase(std::unique(pieces.begin(), pieces.end(), isSame), pieces.end());
    }
    return document;
}

}  // namespace

LetterWindow::LetterWindow(HWND control, const ZVE_RICHTEXTSETTINGS& settings, Typed typed)
    : control_(control),
      typed_(std::move(typed)),
      hasBands_(settings.headerFooter),
      showsBands_(settings.headerFooter) {
    InitRichText();
    const DWORD style = WS_CHILD | WS_CLIPCHILDREN | WS_BORDER | (settings.displayOnly ? ES_READONLY : 0);
    for (const Letter::Part part : Letter::kParts) {
        if (part != Letter::Detail && !hasBands_) continue;
        HWND& window = windows_[part];
        window =
            CreateWindowEx(0, "KXRTC80", "", style, 0, 0, 0, 0, control, ChildId(part + 1), nullptr, nullptr);
        const auto set = [&](RTC_OPTION option, DWORD value) {
            SendMessage(window, RTCM_SETOPTION, option, static_cast<LPARAM>(value));
        };
        set(RTCO_WORDWRAP, 1);
        set(RTCO_BACKCOLOR, kxvmColorTranslate(settings.backColor));
        if (settings.inputFieldsVisible)
            set(RTCO_INPUTFIELDBACKCOLOR, kxvmColorTranslate(settings.inputFieldBackColor));
    }
}

LetterWindow::~LetterWindow() {
    for (const HWND window : windows_)
        if (window && IsWindow(window)) DestroyWindow(window);
}

void LetterWindow::show(Letter& letter, long row) {
    if (takes_) return;
    if (isShown_) take(letter);
    row_ = letter.idOf(row);
    isShown_ = true;
    for (const Letter::Part part : Letter::kParts) {
        if (!windows_[part]) continue;
        richtext::SetDocument(windows_[part], letter.text(part, row));
        shown_[part] = richtext::GetDocument(windows_[part]);
    }
    showBands(showsBands_);
}

void LetterWindow::hide(Letter& letter) {
    if (isShown_) take(letter);
    isShown_ = false;
    for (const HWND window : windows_)
        if (window) ShowWindow(window, SW_HIDE);
}

bool LetterWindow::take(Letter& letter) {
    bool taken = true;
    takes_ = true;  // a value that was taken shows the letter anew
    for (const Letter::Part part : Letter::kParts) {
        if (!windows_[part]) continue;
        richtext::Document now = richtext::GetDocument(windows_[part]);
        if (now == shown_[part]) continue;
        const richtext::Document before = std::exchange(shown_[part], now);
        taken &= takeValues(letter, before, now);
        now = withoutValues(std::move(now));
        if (now != withoutValues(before)) letter.write(part, row_, std::move(now));
    }
    takes_ = false;
    return taken;
}

bool LetterWindow::takeValues(const Letter& letter, const richtext::Document& before,
                              const richtext::Document& now) {
    bool taken = true;
    std::vector<std::string> seen;
    for (const richtext::Paragraph& paragraph : before)
        for (const richtext::Piece& piece : paragraph.pieces) {
            const int column = piece.field.empty() ? 0 : letter.typedColumn(piece.field);
            if (!column || std::ranges::find(seen, piece.field) != seen.end()) continue;
            seen.push_back(piece.field);
            const std::string text = textOfField(now, piece.field).value_or("");
            if (text != textOfField(before, piece.field)) taken &= typed_(row_, column, text);
        }
    return taken;
}

void LetterWindow::showBands(bool shown) {
    showsBands_ = shown && hasBands_;
    for (const Letter::Part part : Letter::kParts)
        if (windows_[part])
            ShowWindow(windows_[part],
                       isShown_ && (part == Letter::Detail || showsBands_) ? SW_SHOW : SW_HIDE);
    sized();
}

// Header and footer are as high as their texts, and leave the letter half of the room.
void LetterWindow::sized() {
    RECT client;
    GetClientRect(control_, &client);
    const auto bandHeight = [&](Letter::Part part) {
        return showsBands_ ? std::min<int>(richtext::GetTextHeight(windows_[part]), client.bottom / 4) : 0;
    };
    const auto place = [&](Letter::Part part, int top, int bottom) {
        if (windows_[part])
            SetWindowPos(windows_[part], nullptr, 0, top, client.right, bottom - top, SWP_NOZORDER);
    };
    const int top = bandHeight(Letter::Header), bottom = client.bottom - bandHeight(Letter::Footer);
    place(Letter::Header, 0, top);
    place(Letter::Detail, top, bottom);
    place(Letter::Footer, bottom, client.bottom);
}

HWND LetterWindow::active() const {
    const auto focused = std::ranges::find(windows_, GetFocus());
    return focused != windows_.end() && *focused ? *focused : windows_[Letter::Detail];
}

LRESULT LetterWindow::handle(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case ZVEM_SHOW_HEADER_FOOTER:
            return showBands(wParam != 0), 0;
        case ZVEM_SHOWS_HEADER_FOOTER:
            return showsBands_;
        case ZVEM_HAS_HEADER_FOOTER:
            return hasBands_;
        case ZVEM_FOCUS_TEXT:
            return SetFocus(active()), 0;
        default:
            return SendMessage(active(), message, wParam, lParam);
    }
}

}  // namespace control
