// What the names of new controls begin with: the page "Prefixes" of the painter's options.
#pragma once

#include "dialogs/form/page.h"
#include "resources/texts.h"

// The numbers of its controls.
namespace name_prefixes {
// The fields have the numbers of their default texts.
enum Id {
    kCompute = texts::kComputePrefix,
    kGraph,
    kReport,
    kOle,
    kBlob,
    kGroupBox,
    kButton,
    kText,
    kPicture,
    kLine,
    kOval,
    kRectangle,
    kRoundRectangle,
    kPage = texts::kPagePrefix,
    kDate,
};
}  // namespace name_prefixes

struct PZV_PREFIXES {
    std::string compute, graph, report, ole, blob, groupBox, button, text, picture, line, oval, rectangle,
        roundRectangle, page, date;
};
PZV_PREFIXES pzvReadNamePrefixes();
void pzvWriteNamePrefixes(const PZV_PREFIXES& prefixes);

constexpr unsigned PZV_PREFIXPAGE = 3208;
std::intptr_t PZV_PSXprefixesDlgProc(HWND page, UINT message, WPARAM wParam, LPARAM lParam);
