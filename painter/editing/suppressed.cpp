#include "painter/editing/suppressed.h"

#include <algorithm>

#include "engine/property/letter_case.h"
#include "painter/object/bands.h"
#include "painter/parts/columns.h"
#include "painter/selection/selection.h"

namespace {

const PZV_TABLECOLUMN* ColumnOf(const PZV_PAINTER& painter, const PZV_CONTROL& control) {
    return control.kind == PZV_KIND::COLUMN ? pzvTableColumnOf(painter, control) : nullptr;
}

// An unnamed column goes by its number.
std::string ListedName(const PZV_PAINTER& painter, const PZV_CONTROL& control) {
    const PZV_TABLECOLUMN* column = ColumnOf(painter, control);
    return column ? column->name.substr(0, column->name.find('=')) : control.name;
}

bool IsCalled(const PZV_PAINTER& painter, const PZV_CONTROL& control, std::string_view name) {
    if (zve::sameName(name, control.name) || zve::sameName(name, ListedName(painter, control))) return true;
    const PZV_TABLECOLUMN* column = ColumnOf(painter, control);
    return column && zve::numberIn(name) == column - painter.object->table.columns.data() + 1;
}

// Bands that don't come with each row have nothing to repeat.
std::vector<const PZV_CONTROL*> Candidates(const PZV_PAINTER& painter) {
    std::vector<const PZV_CONTROL*> candidates;
    for (const HGOB gob : pzvTopLevelGobs(painter)) {
        const PZV_CONTROL* control = pzvControlOf(painter, gob);
        const HSECTION band = kxDrawGetGobPlace(painter.surface, gob).section;
        if (control && pzvFindHeaderBand(painter, band) < 0 && band != painter.object->summary &&
            band != painter.object->footer)
            candidates.push_back(control);
    }
    return candidates;
}

}  // namespace

std::vector<std::string> pzvSuppressibleNames(const PZV_PAINTER& painter) {
    std::vector<std::string> names;
    for (const PZV_CONTROL* control : Candidates(painter)) names.push_back(ListedName(painter, *control));
    return names;
}

std::vector<std::string> pzvSuppressedNames(const PZV_PAINTER& painter, std::string_view stored) {
    std::vector<std::string> names;
    if (stored.empty()) return names;
    const std::vector<const PZV_CONTROL*> candidates = Candidates(painter);
    while (!stored.empty()) {
        const std::string_view name = stored.substr(0, stored.find('\t'));
        stored.remove_prefix(std::min(name.size() + 1, stored.size()));
        const auto found = std::ranges::find_if(
            candidates, [&](const PZV_CONTROL* control) { return IsCalled(painter, *control, name); });
        if (found != candidates.end()) names.push_back(ListedName(painter, **found));
    }
    return names;
}

std::string pzvSuppressionText(const std::vector<std::string>& names) {
    std::string text;
    for (const std::string& name : names) text += (text.empty() ? "" : "\t") + name;
    return text;
}

std::string pzvKnownNames(const PZV_PAINTER& painter, std::string_view stored) {
    return pzvSuppressionText(pzvSuppressedNames(painter, stored));
}
