#include "engine/property/letter_case.h"
#include "runtime/drawing/drawing.h"

HCURSOR kxvmPointerCalled(std::string_view name) {
    constexpr std::pair<std::string_view, unsigned> kPointers[] = {{"Arrow!", IDC_ARROW},
                                                                   {"Beam!", IDC_IBEAM},
                                                                   {"Cross!", IDC_CROSS},
                                                                   {"HourGlass!", IDC_WAIT},
                                                                   {"Hand!", IDC_HAND}};
    for (const auto& [known, id] : kPointers)
        if (zve::sameName(known, name)) return LoadCursor(nullptr, id);
    return nullptr;
}
