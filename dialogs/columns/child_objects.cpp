#include "dialogs/columns/child_objects.h"

#include <algorithm>

#include "engine/engine.h"
#include "engine/property/letter_case.h"
#include "painter/object/compiled.h"
#include "painter/object/shown_objects.h"
#include "runtime/library/library.h"

std::vector<std::string> pzvObjectsOfLibraries(const std::vector<std::string>& libraries,
                                               std::string_view without) {
    std::vector<std::string> names;
    // Names with an "@" are those of objects that aren't for people to choose.
    for (KX_LISTEDENTRY& entry : kxvmLibListEntries(".srz", libraries))
        if (!zve::sameName(entry.name, without) && entry.name.find('@') == entry.name.npos)
            names.push_back(std::move(entry.name));
    // The first library that has an object of that name is the one that is searched.
    std::ranges::sort(names, {}, zve::lowerCase);
    const auto same = std::ranges::unique(names, zve::sameName);
    names.erase(same.begin(), same.end());
    return names;
}

std::vector<std::string> pzvChildColumns(const PZV_PAINTER& painter, const std::string& name) {
    const PZV_COMPILED object(name.empty() ? nullptr : zveCreateFromLibrary(pzvLibrariesFor(painter), name));
    std::vector<std::string> names;
    if (!object) return names;
    const auto add = [&](std::string_view column) {
        const auto isIt = [&](const std::string& known) { return zve::sameName(known, column); };
        if (!column.empty() && std::ranges::none_of(names, isIt)) names.emplace_back(column);
    };
    for (const ZVE_BAND& band : zveGetBands(object.get()))
        for (const ZVE_CONTROL* control : band.controls)
            if (control->section == zve::Section::COLUMN || control->section == zve::Section::COMPUTE)
                add(object->object.nameOfControl(*control));
    for (const ZVE_COLUMN& column : zveGetColumns(object.get())) add(column.name);
    return names;
}
