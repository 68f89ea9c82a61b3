// Compares what a surface shows with pictures that a person has looked at.
#pragma once

#include <string>
#include <vector>

#include "win32/win32.h"

// A named part of the picture; what differs is reported by this name.
struct GoldenCell {
    std::string name;
    RECT rect;
};

// Against tests/surface/golden/<name>.png. With SURFACE_RENEW_GOLDEN set the picture is saved instead: look
// at it before you commit it. Smoothing of letters may differ a little, everything else not at all.
void ExpectGolden(HWND window, const std::string& name, const std::vector<GoldenCell>& cells);
