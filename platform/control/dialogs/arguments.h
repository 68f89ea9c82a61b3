// Asks the person for the values of retrieval arguments that nobody gave.
#pragma once

#include <optional>

#include "database/database.h"
#include "engine/engine.h"
#include "engine/expression/request.h"
#include "win32/win32.h"

namespace control {

// The number of the first value's field, which those of the others follow.
constexpr int kFirstArgument = 100;

// What the person should know before he gives a day for one of these arguments of the object: its SELECT
// compares it with times, and would leave out the rest of that day. Empty where it doesn't.
std::string HintOnDays(const ZVE_OBJECT& object, const PZV_ARGLIST& asked, const KX_TRANSACTION* transaction);

// Asks for the values that an object takes; nothing when it was cancelled. Several values for one argument
// are separated by commas. Those given the last time, if any, are offered again.
std::optional<std::vector<zve::Value>> AskArguments(HWND owner, const std::string& object,
                                                    const PZV_ARGLIST& arguments,
                                                    std::vector<zve::Value> former = {},
                                                    const std::string& hint = {});

}  // namespace control
