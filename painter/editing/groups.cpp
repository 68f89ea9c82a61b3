#include "painter/editing/groups.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "engine/access/rewrite.h"
#include "engine/iterator/lists.h"
#include "painter/editing/column_map.h"
#include "painter/editing/edit.h"
#include "painter/editing/erase.h"
#include "painter/editing/rename.h"
#include "painter/object/expressions.h"
#include "painter/object/messages.h"
#include "painter/parts/design.h"
#include "painter/selection/selection.h"
#include "resources/texts.h"

namespace {

using zve::Element;
using zve::Section;

bool IsOfGroup(const ZVE_BAND& band) {
    return band.kind == ZVE_BANDKIND::GROUP_HEADER || band.kind == ZVE_BANDKIND::GROUP_TRAILER;
}

// Gives each group the level at which it stands, without the one that goes, whose elements are left out.
void Renumber(ZVE_OBJECT& object, int gone) {
    std::vector<Element>& elements = object.object.elements;
    std::vector<bool> leaves(elements.size());
    const auto placeOf = [&](const Element* element) {
        return static_cast<std::size_t>(element - elements.data());
    };
    for (const ZVE_BAND& band : pzvBandsOf(&object)) {
        if (!IsOfGroup(band)) continue;
        const std::string level = std::to_string(band.level > gone ? band.level - 1 : band.level);
        const std::string name = (band.kind == ZVE_BANDKIND::GROUP_HEADER ? "header." : "trailer.") + level;
        leaves[placeOf(band.element)] = band.level == gone;
        elements[placeOf(band.element)].set("level", level);
        for (const Element* control : band.controls) {
            leaves[placeOf(control)] = band.level == gone;
            elements[placeOf(control)].set("band", name);
        }
    }
    for (std::size_t i = elements.size(); i-- > 0;)
        if (leaves[i]) elements.erase(elements.begin() + static_cast<std::ptrdiff_t>(i));
    object.object.forgetNames();
}

bool NamesGroup(const std::string& expression, int group) {
    const int none = group - 1;  // takes its number
    return !pzvIsCommentedOut(expression) && pzvIsCommentedOut(zve::withoutGroup(expression, group, none));
}

void RenumberExpressions(PZV_PAINTER& painter, int gone, int left) {
    std::vector<std::string> shifted;  // mean another group now: fields by their names, others as they stand
    pzvRewriteExpressions(painter, [&](const std::string& expression, const zve::Use& use) {
        std::string renumbered = zve::withoutGroup(expression, gone, left);
        if (renumbered != expression && pzvIsCommentedOut(renumbered)) {
            pzvTellInvalid(painter, expression, use);
        } else if (NamesGroup(expression, gone)) {
            const std::string name(use.element.value("name"));
            const std::string& told = name.empty() ? expression : name;
            if (std::ranges::find(shifted, told) == shifted.end()) shifted.push_back(told);
        }
        return renumbered;
    });
    std::string names;
    for (const std::string& name : shifted) names += (names.empty() ? "" : ", ") + name;
    if (!names.empty())
        pzvTellWithEdit(painter,
                        pzvFormatFromId(texts::kFieldsOfDeletedGroup, {std::to_string(gone), names}));
}

// Graphs and OLE objects say by a group's number whose rows they show. Those of the deleted one show what has
// its number now, or else the rows around it.
void RenumberRanges(PZV_PAINTER& painter, int gone, int left) {
    std::vector<PZV_CONTROL*> renumbered;
    std::string names;
    for (const auto& [id, control] : painter.controls) {
        const int range = control->number("range");
        if (range < gone) continue;
        renumbered.push_back(control.get());
        if (range == gone) names += (names.empty() ? "" : ", ") + control->name;
    }
    pzvEditControls(painter, PZVSTEP_CHANGE, renumbered, [gone, left](PZV_SAVEDCONTROL& control) {
        const int range = control.record.number("range");
        control.set("range", std::to_string(range > gone ? range - 1 : std::min(gone, left)));
    });
    if (!names.empty())
        pzvTellWithEdit(painter, pzvFormatFromId(texts::kRowsOfDeletedGroup, {std::to_string(gone), names}));
}

std::vector<HGOB> GobsIn(const PZV_PAINTER& painter, const PZV_GROUP& group) {
    std::vector<HGOB> gobs = pzvTopLevelGobs(painter);
    std::erase_if(gobs, [&](HGOB gob) {
        const HSECTION band = kxDrawGetGobPlace(painter.surface, gob).section;
        return band != group.header && band != group.trailer;
    });
    return gobs;
}

void RemoveBands(PZV_PAINTER& painter, std::size_t group) {
    PZV_SAVEDDESIGN design = pzvSaveDesign(painter);
    const PZV_GROUP bands = painter.object->groups[group];
    for (std::size_t i = design.bands.size(); i-- > 0;) {
        if (design.bands[i] != bands.header && design.bands[i] != bands.trailer) continue;
        design.bands.erase(design.bands.begin() + static_cast<std::ptrdiff_t>(i));
        design.bandHeights.erase(design.bandHeights.begin() + static_cast<std::ptrdiff_t>(i));
    }
    const auto source = std::make_shared<ZVE_OBJECT>(*design.source);
    Renumber(*source, static_cast<int>(group) + 1);
    design.source = source;
    pzvPlaceDesign(painter, design);
}

}  // namespace

void pzvCreateGroup(PZV_PAINTER& painter, const std::vector<std::string>& by) {
    constexpr int kNone = std::numeric_limits<int>::max();
    PZV_SAVEDDESIGN design = pzvSaveDesign(painter);
    const auto source = std::make_shared<ZVE_OBJECT>(*design.source);
    Renumber(*source, kNone);
    Element group(Section::GROUP);
    group.set("level", std::to_string(painter.object->groups.size() + 1));
    group.set("header.height", "0");
    group.set("trailer.height", "0");
    group.set("by", zve::textList(by));
    std::vector<Element>& elements = source->object.elements;
    elements.insert(std::ranges::find_if(
                        elements, [](const Element& element) { return element.section > Section::GROUP; }),
                    std::move(group));
    source->object.forgetNames();
    design.source = source;
    // One band above the detail and one below.
    const auto detail = std::ranges::find(design.bands, painter.object->detail) - design.bands.begin();
    for (const std::ptrdiff_t place : {detail + 1, detail}) {
        design.bands.insert(design.bands.begin() + place, nullptr);
        design.bandHeights.insert(design.bandHeights.begin() + place, 0);
    }
    pzvClearSelection(painter);
    pzvEdit(painter, PZVSTEP_CHANGE, {PZV_DESIGN{}}, [&] { pzvPlaceDesign(painter, design); });
}

void pzvDeleteGroup(PZV_PAINTER& painter, std::size_t group) {
    if (!painter.object || group >= painter.object->groups.size()) return;
    const int gone = static_cast<int>(group) + 1;
    const int left = static_cast<int>(painter.object->groups.size()) - 1;
    pzvClearSelection(painter);
    pzvEdit(painter, PZVSTEP_DELETE, pzvAllTargets(painter), [&] {
        pzvSelectGobs(painter, GobsIn(painter, painter.object->groups[group]));
        pzvDeleteSelected(painter);
        RemoveBands(painter, group);
        RenumberExpressions(painter, gone, left);
        RenumberRanges(painter, gone, left);
    });
}

void pzvSetSort(PZV_PAINTER& painter, const std::vector<ZVE_SORTKEY>& keys, int group) {
    if (group) return pzvSetInGroup(painter, group, "sort", zve::sortText(keys));
    pzvEditDesign(painter, PZVSTEP_CHANGE, [&](zve::Object& object) {
        object.need(zve::Section::TABLE).set("sort", zve::sortText(keys));
    });
}

// The levels that a source gives may leave numbers out.
void pzvSetInGroup(PZV_PAINTER& painter, int group, zve::PropertyId property, const std::string& value) {
    const ZVE_OBJECT& source = *painter.object->source;
    const std::vector<ZVE_BAND> bands = pzvBandsOf(&source);
    const auto band = std::ranges::find_if(bands, [group](const ZVE_BAND& one) {
        return one.kind == ZVE_BANDKIND::GROUP_HEADER && one.level == group;
    });
    const auto place = static_cast<std::size_t>(band->element - source.object.elements.data());
    pzvEditDesign(painter, PZVSTEP_CHANGE,
                  [&](zve::Object& object) { object.elements[place].set(property, value); });
}
