// What new objects look like, for each presentation style: the page "Generation" of the painter's options.
#pragma once

#include <array>

#include "dialogs/form/page.h"

// The numbers of its controls.
namespace generation_options {
enum Id {
    kTextBorder = 110,
    kTextColor,
    kColumnBorder,
    kColumnColor,
    kBackground,
    kWrapLabel = 116,
    kWrapHeight,
    kInches,
    kCentimetres,
    kStyle,
};
}  // namespace generation_options

struct PZV_STYLELOOK {
    DWORD background = 0;
    DWORD textColor = 0;
    std::string textBorder;
    DWORD columnColor = 0;
    std::string columnBorder;
    // Of freeform objects; thousandths of a centimetre, 0: rows don't wrap.
    int wrapHeight = 0;
    std::string typedWrapHeight;  // as the person reads it
    bool operator==(const PZV_STYLELOOK&) const = default;
};

// In the order of the page's list; the words are those of the preferences.
constexpr std::string_view PZV_LOOKSTYLES[] = {"crosstab", "form", "grid",   "group",
                                               "label",    "nup",  "tabular"};
constexpr int PZV_FORMLOOK = 1;
constexpr int PZV_GRIDLOOK = 2;

// The page shows one style at a time, whose look the record itself holds meanwhile.
struct PZV_GENOPTIONS : PZV_STYLELOOK {
    int style = PZV_FORMLOOK;
    int shown = PZV_FORMLOOK;
    std::array<PZV_STYLELOOK, std::size(PZV_LOOKSTYLES)> looks;
    bool offersFormAndGridOnly = false;  // for hosts that make no other objects
};

PZV_GENOPTIONS pzvReadGenerationOptions(int style);
// Preferences of styles that nobody changed stay as they are.
bool pzvInvokeGenOptionsUpdate(const PZV_GENOPTIONS& options);

constexpr unsigned PZV_GENERATIONPAGE = 3441;
std::intptr_t PZV_PSXstylesDlgProc(HWND page, UINT message, WPARAM wParam, LPARAM lParam);
