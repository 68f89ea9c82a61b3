// A dialog that the control opens by itself.
#pragma once

#include "control/dialogs/help.h"

namespace control {

// Several objects may ask one after the other: the title says which one it is, if it has a name.
std::string TitleOf(std::string_view question, const std::string& object);

class Question {
  public:
    Question(const Question&) = delete;
    Question& operator=(const Question&) = delete;

    // False: the person cancelled.
    bool ask(const DialogTemplate& layout);

  protected:
    Question(HWND control, zve::PropertyId topic) : control_(control), topic_(topic) {}
    ~Question() = default;

    virtual void open(HWND dialog) = 0;
    // Ends the dialog, unless something in it can't be taken.
    virtual void accept(HWND dialog) = 0;
    // Whatever else it has but OK, Cancel and Help.
    virtual void command(HWND, int /*id*/, int /*notification*/) {}

  private:
    static std::intptr_t procedure(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam);

    HWND control_;  // or whoever else asks
    zve::PropertyId topic_;
};

}  // namespace control
