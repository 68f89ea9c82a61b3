// The properties of a column that have pages of their own, in one sheet. What the pages agree on is the
// draft; whoever opened the sheet applies it, as one step.
#pragma once

#include <optional>

#include "dialogs/form/page.h"
#include "painter/object/painter.h"
#include "runtime/catalogue/catalogue.h"

struct PZV_VALIDATION {
    std::string rule;     // a condition for new values
    std::string message;  // an expression: what people are told of a value that doesn't meet it
    bool operator==(const PZV_VALIDATION&) const = default;
};

// Without a style, or a validation, there is no page for it: a computed field has its format only.
struct PZV_COLUMNDRAFT {
    const PZV_PAINTER& painter;
    int type = 0;  // the engine's, of the values
    PZV_EDITSTYLE style{};
    std::string format{};
    std::optional<PZV_VALIDATION> validation{};
};

enum class PZV_COLUMNPAGE { EDITSTYLE, FORMAT };
// False when the person cancelled: then the draft is as it was.
bool pzvColumnSheet(HWND owner, PZV_COLUMNDRAFT& draft, PZV_COLUMNPAGE first);
