// The tests' way into the choosers.
#pragma once

#include <optional>

#include "win32/testing_choosers.h"

namespace win32 {

// Nothing unless a test answers.
std::optional<std::string> AnswerOfTest(const ShownChooser& chooser);

}  // namespace win32
