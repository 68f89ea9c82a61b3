#include "painter/editing/clipboard_text.h"

#include <algorithm>
#include <memory>
#include <utility>

#include "engine/access/rewrite.h"
#include "engine/object/processing.h"
#include "engine/property/letter_case.h"
#include "engine/source/embedded.h"
#include "engine/source/writer.h"
#include "painter/editing/units.h"
#include "painter/object/compiled.h"
#include "painter/object/names.h"
#include "painter/parts/design.h"
#include "painter/parts/kinds.h"

namespace {

constexpr int kPixels = 1;

using zve::Element;
using zve::Section;

bool BringsLargeObject(const Element& column) {
    return column.value("type") == "blob";
}

// By their names, and those of large objects whole.
Element ColumnsOf(const zve::Object& design) {
    Element columns(Section::TABLE);
    const Element* table = design.first(Section::TABLE);
    if (!table) return columns;
    for (const Element& column : table->children)
        if (BringsLargeObject(column))
            columns.children.push_back(column);
        else
            columns.children.emplace_back(Section::TABLE_COLUMN)
                .set("name", std::string(column.value("name")));
    return columns;
}

bool ShowsColumn(const Element& control) {
    return control.section == Section::COLUMN || control.section == Section::TABLEBLOB;
}

// Within what the surface can reckon with, and no box inside out.
RECT UsableRect(const Element& control) {
    constexpr int kFarthest = 100'000;
    RECT rect = pzvRectIn(control);
    for (auto* side : {&rect.left, &rect.top, &rect.right, &rect.bottom})
        *side = std::clamp<std::remove_pointer_t<decltype(side)>>(*side, -kFarthest, kFarthest);
    if (control.section == Section::LINE) return rect;
    rect.right = std::max(rect.left, rect.right);
    rect.bottom = std::max(rect.top, rect.bottom);
    return rect;
}

PZV_COPIEDCONTROL NewControl(const PZV_PAINTER& painter, const zve::Object& read, const Element& said) {
    PZV_COPIEDCONTROL copied;
    PZV_SAVEDCONTROL& control = copied.control;
    control.record.kind = pzvFindKind(said.section)->kind;
    auto source = std::make_shared<ZVE_CONTROL>(said);
    pzvConvertMeasures(painter, *source, kPixels, painter.object->units);
    control.record.source = std::move(source);
    control.place = {.section = pzvFindBand(painter, said.value("band")), .rect = UsableRect(said)};
    pzvFindColumnHere(painter, read, copied);
    if (pzvValidateName(painter, said.value("name"), false))
        control.record.name = zve::lowerCase(said.value("name"));
    else
        control.unset("name");
    return copied;
}

// Names needn't be unique, so a column with the same name and number comes first.
long NumberHere(const zve::Object& here, const zve::Object& from, long number) {
    const Element* column = from.tableColumn(number);
    if (!column) return 0;
    const std::string_view name = column->value("name");
    const Element* same = here.tableColumn(number);
    if (same && zve::sameName(same->value("name"), name)) return number;
    return here.columnNumber(name);
}

// By its number an expression would mean whatever column has it here.
void FollowNumbers(const zve::Object& here, const zve::Object& from, PZV_SAVEDCONTROL& control) {
    zve::ColumnChanges changes;
    const auto follow = [&](const std::string& expression, const zve::Use& use) {
        if (use.property == zve::PropertyId("id") || expression.find('#') == expression.npos)
            return expression;
        for (long number = std::ssize(changes.numbers) + 1; from.tableColumn(number); ++number)
            changes.numbers.push_back(static_cast<int>(NumberHere(here, from, number)));
        return zve::followColumns(expression, changes);
    };
    Element source = *control.record.source;
    if (zve::rewriteExpressions(source, follow))
        control.record.source = std::make_shared<const Element>(std::move(source));
}

}  // namespace

void pzvFindColumnHere(const PZV_PAINTER& painter, const zve::Object& from, PZV_COPIEDCONTROL& copied) {
    const zve::Object& here = painter.object->source->object;
    FollowNumbers(here, from, copied.control);
    const Element& source = *copied.control.record.source;
    if (!ShowsColumn(source)) return;
    long number = NumberHere(here, from, source.number("id"));
    const Element* column = from.tableColumn(source.number("id"));
    if (column && source.section == Section::TABLEBLOB && BringsLargeObject(*column) &&
        (!number || here.tableColumn(number)->value("dbname") != column->value("dbname"))) {
        copied.column = *column;
        number = 0;
    }
    copied.control.set("id", std::to_string(number));
}

std::string pzvControlsToText(const PZV_PAINTER& painter, const std::vector<PZV_COPIEDCONTROL>& controls) {
    zve::Object written;
    written.need(Section::OBJECT).set("units", std::to_string(kPixels));
    written.elements.push_back(ColumnsOf(painter.object->source->object));
    for (const auto& [control, column, isWhole] : controls) {
        if (isWhole)
            written.need(Section::OBJECT)
                .set("processing", std::to_string(static_cast<int>(painter.style())));
        Element& element = written.elements.emplace_back(*control.record.source);
        pzvConvertMeasures(painter, element, painter.object->units, kPixels);
        element.set("band", pzvBandName(painter, control.place.section));
        pzvSetRectIn(element, control.place.rect);
    }
    const std::string blocks = zve::giveEmbedded(written);
    return zve::wholeObject(zve::writeObject(written), blocks);
}

std::optional<std::vector<PZV_COPIEDCONTROL>> pzvControlsFromText(const PZV_PAINTER& painter,
                                                                  std::string_view text) {
    std::string_view blocks;
    const PZV_COMPILED read(zve::partWhole(text, blocks) ? zveCompile(text) : nullptr);
    if (!read) return std::nullopt;
    zve::readEmbedded(read->object, blocks);
    std::vector<PZV_COPIEDCONTROL> controls;
    // The lowest graph is the object's own.
    bool isOwnToCome = zve::processingOf(read->object) == zve::Processing::Graph;
    for (const Element& element : read->object.elements) {
        if (!pzvFindKind(element.section)) continue;
        controls.push_back(NewControl(painter, read->object, element));
        if (element.section == Section::GRAPH) controls.back().isWhole = std::exchange(isOwnToCome, false);
    }
    return controls;
}
