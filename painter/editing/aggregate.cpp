#include "painter/editing/aggregate.h"

#include <algorithm>

#include "engine/property/letter_case.h"
#include "painter/editing/edit.h"
#include "painter/editing/new_control.h"
#include "painter/editing/place_tool.h"
#include "painter/editing/text_row.h"
#include "painter/object/band_places.h"
#include "painter/object/expressions.h"
#include "painter/object/messages.h"
#include "painter/object/names.h"
#include "painter/parts/columns.h"
#include "painter/selection/selection.h"
#include "resources/texts.h"

namespace {

constexpr int kFromBandTop = 1;

// As an expression knows what the control shows; empty for one that can't be reckoned with.
std::string ArgumentOf(const PZV_PAINTER& painter, const PZV_CONTROL& control) {
    if (control.kind == PZV_KIND::COMPUTE) return std::string(control.value("expression"));
    const PZV_TABLECOLUMN* column = pzvTableColumnOf(painter, control);
    if (!column) return {};
    return pzvBeginsName(column->name) ? column->name : "#" + std::to_string(column->number);
}

// Over which rows a field of that band reckons; empty for a band that ends none.
std::string RowsOf(const PZV_OBJECTDEF& object, HSECTION band) {
    if (band == object.summary) return " for all)";
    const auto group = std::ranges::find(object.groups, band, &PZV_GROUP::trailer);
    if (group == object.groups.end()) return {};
    return " for group " + std::to_string(group - object.groups.begin() + 1) + ")";
}

bool HasCompute(const PZV_PAINTER& painter, std::string_view expression) {
    return std::ranges::any_of(painter.controls, [&](const auto& entry) {
        return entry.second->kind == PZV_KIND::COMPUTE && entry.second->value("expression") == expression;
    });
}

// True when the field is there, also from before.
bool AddField(PZV_PAINTER& painter, const PZV_CONTROL& source, std::string_view function) {
    const KXDRAW_PLACE from = kxDrawGetGobPlace(painter.surface, source.gob);
    const HSECTION band = pzvBandBelow(painter, from.section);
    const std::string argument = ArgumentOf(painter, source);
    const std::string rows = RowsOf(*painter.object, band);
    if (argument.empty() || rows.empty()) return false;
    const std::string expression = std::string(function) + "(" + argument + rows;
    if (!pzvExpressionType(painter, expression)) return false;
    if (HasCompute(painter, expression)) return true;

    PZV_SAVEDCONTROL field = pzvNewCompute(painter, expression, {});
    for (const zve::PropertyId property : {zve::PropertyId("alignment"), zve::PropertyId("border")})
        field.set(property, std::string(source.value(property)));
    const bool isCount = zve::sameName(function, "count");  // a number, whatever it counts
    if (!isCount && !source.value("format").empty()) field.set("format", std::string(source.value("format")));
    const int height = from.rect.bottom - from.rect.top;
    field.place = {band, {from.rect.left, kFromBandTop, from.rect.right, kFromBandTop + height}};
    const PZV_CONTROL* added = pzvAddControl(painter, field);
    if (!added) return false;
    pzvStandInNearestRow(painter, *added);
    pzvMakeRoom(painter, kxDrawGetGobPlace(painter.surface, added->gob));
    return true;
}

}  // namespace

void pzvAddAggregateFields(PZV_PAINTER& painter, std::string_view function) {
    if (!painter.object) return;
    bool hasAny = false;
    pzvEdit(painter, PZVSTEP_ADD, {PZV_DESIGN{}}, [&] {
        for (const PZV_CONTROL* source : pzvSelectedControls(painter))
            hasAny = AddField(painter, *source, function) || hasAny;
    });
    if (hasAny)
        pzvChooseTool(painter, PZV_KIND::POINTER);
    else
        pzvMessageFromId(painter, nullptr, MB_ICONEXCLAMATION, texts::kNothingToAggregate);
}
