// What an edit mask can be for each type of value.
#pragma once

#include <span>
#include <string>
#include <string_view>

#include "runtime/formats/value_formats.h"

struct PZV_MASKING {
    KX_FORMATKIND type;
    const char* usual;
    std::span<const std::string_view> choices;  // masks and parts of them; behind " - " what one means
};
// The masks for a column of the engine's type.
const PZV_MASKING& pzvMaskingOf(int columnType);
std::string_view pzvMaskIn(std::string_view choice);
// Why people couldn't type their values through the mask; empty where they can. Nobody has to mend first how
// the one that an older object has parts its decimals.
std::string pzvFaultOfMask(const std::string& mask, int columnType, std::string_view before = {});

// Between which values the buttons of a spin control lead; either may be missing.
struct PZV_SPINRANGE {
    std::string lowest, highest;
};
// A column's source and its property have two "~" between them, everything else one.
PZV_SPINRANGE pzvReadSpinRange(std::string_view text);
std::string pzvSpinRangeText(const PZV_SPINRANGE& range);
