#include <algorithm>

#include "control/edit/cell_editor.h"
#include "engine/expression/text_functions.h"
#include "win32/left_out.h"
#include "win32/one_value.h"

namespace control {

void CellEditor::place(const Seat& seat) {
    if (seat == seat_) return;
    seat_ = seat;
    // Out of sight it keeps the focus, which a hidden window would lose.
    constexpr POINT kOutOfSight{-20'000, -20'000};
    const bool shows = !IsRectEmpty(seat.window);
    const RECT& place = seat.window;
    SendMessage(window_, WM_SETFONT, reinterpret_cast<WPARAM>(seat.font), 0);
    MoveWindow(window_, shows ? place.left : kOutOfSight.x, shows ? place.top : kOutOfSight.y,
               place.right - place.left, place.bottom - place.top, true);
    SendMessage(window_, EM_SETRECT, 0, reinterpret_cast<LPARAM>(&seat.text));
}

void CellEditor::show(const zve::Value& value) {
    begin(value);
    before_ = text();
}

bool CellEditor::isWhollySelected() const {
    int first = 0, last = 0;
    SendMessage(window_, EM_GETSEL, reinterpret_cast<WPARAM>(&first), reinterpret_cast<LPARAM>(&last));
    return first == 0 && last == static_cast<int>(GetWindowText(window_).size());
}

bool CellEditor::goesOnInLines() const {
    const std::string now = text();
    if (before_.empty() || !now.starts_with(before_)) return false;
    int first = 0, last = 0;
    SendMessage(window_, EM_GETSEL, reinterpret_cast<WPARAM>(&first), reinterpret_cast<LPARAM>(&last));
    const bool isAtEnd = first == last && last == static_cast<int>(GetWindowText(window_).size());
    return isAtEnd && (now == before_ || now.find('\n', before_.size()) != std::string::npos);
}

namespace {

// A field of the styles that take any text.
class TextEditor final : public CellEditor {
  public:
    TextEditor(CellKind kind, HWND field, bool severalLines)
        : CellEditor(std::move(kind), field), severalLines_(severalLines) {
        limit(this->kind().room());
    }

    std::string text() const override {
        std::string text = GetWindowText(window());
        if (!breaksWithReturn_) std::erase(text, '\r');
        return text;
    }
    void setText(const std::string& text) override {
        limit(0);  // an entry of a list may be longer than what a person may type
        SendMessage(window(), EM_SETSEL, 0, -1);
        SendMessage(window(), EM_REPLACESEL, TRUE, reinterpret_cast<LPARAM>(text.c_str()));
        SendMessage(window(), EM_SETLEFTOUT, 0, 0);
        limit(kind().room());
    }
    Typed read() const override { return kind().read(text()); }
    std::string textOf(const zve::Value& value) const override { return kind().textOf(value); }
    bool paste(const zve::Value& value) override {
        const Terms& terms = kind().terms;
        const std::string text = textOf(value);
        const bool isTooLong = kind().room() > 0 && zve::length(text) > kind().room();
        const bool isText = kind().type == zve::Type::String && !terms.usesCodes;
        // People can't put ends of lines into such a field, but a cell may have them.
        const bool losesLines = !severalLines_ && text.find('\n') != std::string::npos;
        if ((isText && !losesLines) || isTooLong || terms.onlyShows || !isWhollySelected()) return false;
        setText(text);
        return true;
    }
    bool keeps(int key) const override {
        if (key == VK_HOME || key == VK_END) return true;
        // Who only passes through finds the whole text selected, and would empty it, or begin an empty one
        // with an empty line.
        if (key == VK_RETURN) return breaksLines() && !kind().terms.onlyShows && !isWhollySelected();
        const bool movesInLines = key == VK_UP || key == VK_DOWN || key == VK_PRIOR || key == VK_NEXT;
        return movesInLines && hasLines();
    }

  protected:
    void begin(const zve::Value& value) override {
        const std::string text = kind().textOf(value);
        breaksWithReturn_ = text.find('\r') != std::string::npos;
        hadLines_ = text.find('\n') != std::string::npos;
        if (text != this->text()) SetWindowText(window(), text);
        SendMessage(window(), EM_SETLEFTOUT, 0, 0);
    }

  private:
    // A long name that has only grown is confirmed by Return as one of a single line is. Whoever goes on
    // with a remark that had lines wants another one, but not who only comes by and stands before its text.
    bool breaksLines() const {
        if (GetWindowLong(window(), GWL_STYLE) & ES_WANTRETURN) return true;
        int end = 0;
        SendMessage(window(), EM_GETSEL, 0, reinterpret_cast<LPARAM>(&end));
        const bool goesOn = hadLines_ && end > 0 && text().find('\n') != std::string::npos;
        return severalLines_ && (goesOn || GetKeyState(VK_CONTROL) < 0);
    }
    // A cell that has only grown with its text is one of a single line again when that has become short.
    bool hasLines() const {
        return severalLines_ && (GetWindowLong(window(), GWL_STYLE) & ES_WANTRETURN ||
                                 SendMessage(window(), EM_GETLINECOUNT, 0, 0) > 1);
    }
    void limit(int characters) const {
        SendMessage(window(), EM_LIMITTEXT, static_cast<WPARAM>(std::max(characters, 0)), 0);
    }

    bool severalLines_;
    bool breaksWithReturn_ = false;
    bool hadLines_ = false;  // before somebody typed
};

DWORD StyleOf(const CellKind& kind, const Seat& seat) {
    const Terms& terms = kind.terms;
    DWORD style = WS_CHILD;
    // The name of an entry may have been copied from two lines.
    if (kind.type != zve::Type::String && !terms.onlyCodes) style |= ES_ONEVALUE;
    if (seat.textFlags & DT_RIGHT) style |= ES_RIGHT;
    if (seat.textFlags & DT_CENTER) style |= ES_CENTER;
    if (terms.upperCase) style |= ES_UPPERCASE;
    if (terms.lowerCase) style |= ES_LOWERCASE;
    if (terms.onlyShows) style |= ES_READONLY;
    if (terms.hidesText) return style | ES_PASSWORD;
    if (!seat.severalLines) return style | ES_AUTOHSCROLL;
    if (terms.acrossBar) style |= ES_AUTOHSCROLL | WS_HSCROLL;
    if (seat.breaksLines) style |= ES_WANTRETURN;
    return style | ES_MULTILINE | (terms.downBar ? WS_VSCROLL : 0);
}

}  // namespace

std::unique_ptr<CellEditor> MakeTextEditor(HWND control, CellKind kind, const Seat& seat) {
    const DWORD style = StyleOf(kind, seat);
    const HWND field =
        CreateWindowEx(0, "EDIT", "", style, 0, 0, 0, 0, control, ChildId(0), nullptr, nullptr);
    if (!field) return nullptr;
    return std::make_unique<TextEditor>(std::move(kind), field, style & ES_MULTILINE);
}

}  // namespace control
