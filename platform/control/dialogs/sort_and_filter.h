// Asks the person for the order of the rows, and for the condition on which they show.
#pragma once

#include <optional>

#include "control/report.h"

namespace control {

// The numbers of their controls.
namespace sort_question {
enum Id { kFirstKey = 100, kFirstDescending = 200 };
}  // namespace sort_question
namespace filter_question {
enum Id { kCondition = 100, kName, kComparison, kValue, kAnd, kOr };
}  // namespace filter_question

// What the person entered; nothing: it was cancelled.
std::optional<std::string> AskSort(HWND owner, const Report& report);
std::optional<std::string> AskFilter(HWND owner, const Report& report);

}  // namespace control
