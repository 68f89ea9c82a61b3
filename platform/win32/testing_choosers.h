// For tests: choosers that answer themselves.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "win32/choosers.h"

// Confirms the chooser that is open as it stands, from a timer or a posted message. False when none is.
bool AcceptChooser();
// Presses one of its other buttons, named without "&".
bool PressInChooser(std::string_view button);

struct ShownChooser {
    std::string title;
    std::string filter;
    std::string proposed;
};

// While it lives no chooser is shown: each is recorded and gets the next answer: a path, a printer's name, or
// a colour as "#rrggbb". An empty answer, or none left, cancels.
class ChooserAnswers {
  public:
    explicit ChooserAnswers(std::vector<std::string> answers = {});
    ~ChooserAnswers();
    ChooserAnswers(const ChooserAnswers&) = delete;
    ChooserAnswers& operator=(const ChooserAnswers&) = delete;

    const std::vector<ShownChooser>& shown() const { return shown_; }
    std::string answer(const ShownChooser& chooser);

  private:
    std::vector<std::string> answers_;
    std::vector<ShownChooser> shown_;
    ChooserAnswers* outer_;
};
