#include <algorithm>

#include "painter/commands/subjects.h"
#include "painter/parts/columns.h"

namespace {

using namespace commands;

bool IsNumericType(int type) {
    constexpr int kNumericTypes[] = {2, 10, 11, 12, 13};
    return std::ranges::find(kNumericTypes, type) != std::end(kNumericTypes);
}
bool IsNumeric(Painter painter, HGOB gob) {
    const PZV_CONTROL* control = pzvControlOf(painter, gob);
    if (!control) return false;
    const PZV_TABLECOLUMN* column = pzvTableColumnOf(painter, *control);
    return IsNumericType(column ? column->type : control->resultType);
}
// Of several controls the first three are looked at.
bool HasNumber(Painter painter) {
    if (!HasSeveral(painter)) return IsNumeric(painter, painter.current);
    HGOB gob = kxDrawGetGroupFirst(painter.surface, painter.current);
    for (int i = 0; i < 3 && gob; ++i, gob = kxDrawGetGroupNext(painter.surface, gob))
        if (IsNumeric(painter, gob)) return true;
    return false;
}

bool HasReport(Painter painter) {
    return pzvKindOf(painter, painter.current) == PZV_KIND::REPORT;
}
bool Control(Painter painter, bool (*test)(const PZV_CONTROL&)) {
    const PZV_CONTROL* control = pzvControlOf(painter, painter.current);
    return control && test(*control);
}
bool AutosizesHeight(Painter painter) {
    return Control(painter, [](const PZV_CONTROL& control) { return control.flag("height.autosize"); });
}
bool SlidesLeft(Painter painter) {
    return Control(painter, [](const PZV_CONTROL& control) { return control.flag("slideleft"); });
}
bool IsNewspaperColumn(Painter painter) {
    return Control(painter, [](const PZV_CONTROL& control) { return control.flag("hidesnaked"); });
}
template <PZV_SLIDEUP Slide>
bool SlidesUp(Painter painter) {
    return Control(painter, [](const PZV_CONTROL& control) { return control.slidesUp() == Slide; });
}
template <unsigned Command>
bool HasAlignment(Painter painter) {
    return painter.text.alignment == Command;
}

constexpr PZV_COMMAND kCommands[] = {
    {1752, nullptr, HasNumber, 0, nullptr, TOOL},    // Currency
    {1754, nullptr, HasNumber, 0, nullptr, TOOL},    // Percent
    {3141, nullptr, HasReport, 0, nullptr, DESIGN},  // Modify Report
    {1808, nullptr, CanArrange, 0, AutosizesHeight, TOOL},
    {1812, nullptr, CanArrange, 0, SlidesUp<PZV_SLIDEUP::NO>, TOOL},
    {1804, nullptr, CanArrange, 0, SlidesUp<PZV_SLIDEUP::ALLABOVE>, TOOL},
    {1806, nullptr, CanArrange, 0, SlidesUp<PZV_SLIDEUP::DIRECTLYABOVE>, TOOL},
    {1802, nullptr, CanArrange, 0, SlidesLeft, TOOL},
    {1810, nullptr, CanArrange, 0, IsNewspaperColumn, TOOL},
    {1760, nullptr, CanArrange, 0, nullptr, TOOL},  // the borders
    {1762, nullptr, CanArrange, 0, nullptr, TOOL},
    {1764, nullptr, CanArrange, 0, nullptr, TOOL},
    {1766, nullptr, CanArrange, 0, nullptr, TOOL},
    {1768, nullptr, CanArrange, 0, nullptr, TOOL},
    {1770, nullptr, CanArrange, 0, nullptr, TOOL},
    {1772, nullptr, CanArrange, 0, nullptr, TOOL},
    {1092, nullptr, nullptr, 0, HasAlignment<1092>, TOOL},  // left
    {1094, nullptr, nullptr, 0, HasAlignment<1094>, TOOL},  // centred
    {1096, nullptr, nullptr, 0, HasAlignment<1096>, TOOL},  // right
    {1098, nullptr, nullptr, 0, HasAlignment<1098>, TOOL},  // justified
};

}  // namespace

std::span<const PZV_COMMAND> commands::format() {
    return kCommands;
}
