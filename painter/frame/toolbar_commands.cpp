#include "painter/frame/toolbar_commands.h"

namespace {

constexpr WORD SEP = KXBAR_SEPARATOR;

constexpr WORD kMain[] = {1452, 1438, SEP,  1258, 1348, SEP,  724, SEP,  1260,
                          1262, 1264, 1266, SEP,  2136, 2130, SEP, 1274, 2290};
constexpr WORD kFormat[] = {732, SEP, 702, 700, 1752, 1754, 728, 1808, 734, 1802, 1810, SEP, 1468};
constexpr WORD kFormatCompanion[] = {732, SEP, 702, 700, 1752, 1754, 728, 1808, 734, 1802, 1810};
constexpr WORD kRows[] = {1994, 1996, SEP, 1546, 1934, SEP, 2000, 2004, 2002, 2006};
constexpr WORD kRowsCompanion[] = {1994, SEP, 1546, 1934, SEP, 2000, 2004, 2002, 2006};
constexpr WORD kStyle[] = {600, 602, 604, SEP, 1084, 1086, 1088, SEP, 1092, 1094, 1096, 1098};
constexpr WORD kAll[] = {
    1452, 1438, SEP,  1260, 1262, 1264, 1322, SEP,  724,  1386, 1392, 1420, 1436, 1394, 1398, 1404, 1410,
    1412, 1742, 1738, 1432, 1756, 1442, 1800, 1798, 1796, SEP,  1258, 1266, SEP,  732,  1774, 1776, 1778,
    1780, 1782, 1784, 1786, 1788, 1792, 1790, 1816, SEP,  702,  700,  1752, 1754, 1744, 1748, 1750, 728,
    1760, 1762, 1764, 1766, 1772, 1768, 1770, 1808, 734,  1812, 1804, 1806, 1802, 1810, 1456, SEP,  1468,
    1274, SEP,  2290, SEP,  600,  602,  604,  SEP,  1084, 1086, 1088, 1090, SEP,  1092, 1094, 1096, 1098};
constexpr WORD kAllCompanion[] = {
    2308, SEP,  724,  1420, 1436, 1398, 1404, 1410, 1412, 1742, 1738, 1432, 1756, 1442, 1800, SEP,
    1258, 1266, SEP,  732,  1774, 1776, 1778, 1780, 1782, 1784, 1786, 1788, 1792, 1790, 1816, SEP,
    702,  700,  1752, 1754, 1744, 1748, 1750, 728,  1760, 1762, 1764, 1766, 1772, 1768, 1770, 1808,
    734,  1812, 1804, 1806, 1802, 1810, 1456, SEP,  1274, SEP,  2290, SEP,  600,  602,  604,  SEP,
    1084, 1086, 1088, 1090, SEP,  1092, 1094, 1096, 1098, SEP,  1438, 1260, 1262, 1264, 1322};
static_assert(std::size(kAll) == 85 && std::size(kAllCompanion) == 79);

struct Bar {
    WPARAM bar;
    std::span<const WORD> commands;
    std::span<const WORD> companion;
};
constexpr Bar kBars[] = {
    {KXBAR_MAIN, kMain, kMain},          {KXBAR_FORMAT, kFormat, kFormatCompanion},
    {KXBAR_ROWS, kRows, kRowsCompanion}, {KXBAR_STYLE, kStyle, kStyle},
    {KXBAR_ALL, kAll, kAllCompanion},
};

}  // namespace

std::span<const WORD> pzvToolbarCommands(WPARAM which, bool companionTool) {
    for (const Bar& bar : kBars)
        if (bar.bar == which) return companionTool ? bar.companion : bar.commands;
    return {};
}

// The left half is the host's; four panes share the rest.
PZV_STATUSLAYOUT pzvStatusLayout(int width) {
    constexpr int kSmallest = 16;
    constexpr int kPanes = 4;
    constexpr int kGap = 2;
    PZV_STATUSLAYOUT layout;
    if (width <= kSmallest) return layout;
    const int room = width - 8;
    layout.reservedWidth = room / 2;
    int start = room / 2 + kGap;
    for (int i = 0; i < kPanes; ++i, start += room / 8 + kGap) layout.panes.push_back({start, room / 8, {}});
    return layout;
}
