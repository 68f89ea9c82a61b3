// The windows in which people write the current row's letter: they cover the control's own.
#pragma once

#include "control/richtext/letter.h"

namespace control {

class LetterWindow {
  public:
    // Hears of each value that was typed into a field; false refuses it.
    using Typed = std::function<bool(zve::RowId row, int column, const std::string& text)>;

    LetterWindow(HWND control, const ZVE_RICHTEXTSETTINGS& settings, Typed typed);
    ~LetterWindow();
    LetterWindow(const LetterWindow&) = delete;
    LetterWindow& operator=(const LetterWindow&) = delete;

    void show(Letter& letter, long row);  // takes what was typed until then first
    void hide(Letter& letter);
    bool take(Letter& letter);  // false: a value was refused
    void sized();

    // Those of rich text; -1: not understood.
    LRESULT handle(UINT message, WPARAM wParam, LPARAM lParam);

  private:
    HWND active() const;
    void showBands(bool shown);
    bool takeValues(const Letter& letter, const richtext::Document& before, const richtext::Document& now);

    HWND control_;
    Typed typed_;
    std::array<HWND, 3> windows_{};
    std::array<richtext::Document, 3> shown_;
    bool hasBands_;
    bool showsBands_;
    bool isShown_ = false;
    bool takes_ = false;
    zve::RowId row_ = 0;
};

}  // namespace control
