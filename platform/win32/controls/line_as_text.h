// A line in which a person types within a larger control, such as a name in a tree, is to commands a text
// like any other.
#pragma once

#include <QLineEdit>
#include <optional>

#include "win32/types.h"

namespace win32 {

// What is selected stays so while a menu is open, by keys as by mouse: its commands mean that.
class TypedLine final : public QLineEdit {
  public:
    using QLineEdit::QLineEdit;

  protected:
    void focusOutEvent(QFocusEvent* event) override;
};

// Moves to the text's end or beginning with Ctrl, as the keys do that Qt knows only in texts of several
// lines. False: it's another key.
bool GoToEnd(QLineEdit& line, const QKeyEvent& key);

// Nothing: the message isn't about texts.
std::optional<LRESULT> AnswerAsText(QLineEdit& line, UINT message);

}  // namespace win32
