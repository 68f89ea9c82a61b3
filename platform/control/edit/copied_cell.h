// A cell on the clipboard: beside its text the value itself, which other cells may show in other ways.
#pragma once

#include <optional>
#include <string>

#include "engine/format/value.h"
#include "win32/types.h"

namespace control {

struct CopiedCell {
    zve::Value value;
    std::string shown;
};

// Beside the text that the clipboard has.
void AddToClipboard(HWND owner, const CopiedCell& cell);
std::optional<CopiedCell> CellOnClipboard(HWND reader);

// As a column of the type has it; null when that would be another value.
zve::Value AsType(const zve::Value& value, zve::Type type);

}  // namespace control
