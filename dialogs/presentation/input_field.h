// What a person says of a field in a rich text.
#pragma once

#include <optional>
#include <string>

#include "dialogs/columns/column_sheet.h"

// The numbers of its controls.
namespace input_field {
enum Id {
    kName = 110,
    kExpression = 2022,
    kModify,
    kFixed,
    kWidth,
    kAlignment,
    kVisible,
    kRemovesLine,
    kHasLines,
    kExpressionLabel,
};
}  // namespace input_field

struct PZV_INPUTFIELD {
    std::string name;
    bool isComputed = false;
    bool hasOwnName = false;  // others are called like what they show
    int type = 0;             // the engine's, of what it shows
    std::string expression;
    std::string format;
    std::optional<PZV_VALIDATION> validation;  // of the column that it shows
    bool hasWidth = false;
    int width = 0;  // in the object's units
    int alignment = 0;
    bool isVisible = true;
    bool removesLine = false;
    bool hasLines = false;
    bool operator==(const PZV_INPUTFIELD&) const = default;
};
// False when the person cancelled.
bool pzvInputFieldSheet(const PZV_PAINTER& painter, HWND owner, PZV_INPUTFIELD& field);
