#include "painter/editing/table_columns.h"

#include <algorithm>

#include "dialogs/columns/display_format.h"
#include "engine/iterator/edit_options.h"
#include "engine/iterator/edit_style.h"
#include "engine/object/column_type.h"
#include "engine/property/letter_case.h"
#include "painter/editing/column_map.h"
#include "painter/editing/new_control.h"
#include "painter/editing/rename.h"
#include "painter/object/names.h"
#include "resources/texts.h"

namespace {

using zve::Element;

int CountColumns(const PZV_PAINTER& painter) {
    return static_cast<int>(painter.object->source->object.tableColumnCount());
}

std::vector<PZV_CONTROL*> FieldsOf(const PZV_PAINTER& painter, int number) {
    std::vector<PZV_CONTROL*> fields;
    for (const auto& [id, control] : painter.controls)
        if (control->kind == PZV_KIND::COLUMN && control->number("id") == number)
            fields.push_back(control.get());
    return fields;
}

bool IsCalled(const Element& column, std::string_view name) {
    const std::string lower = zve::lowerCase(name);
    return zve::lowerCase(column.value("name")) == lower || zve::lowerCase(column.value("dbname")) == lower;
}

// A rich text's field goes by the column's name; it stands in no control.
void RenameRichTextField(PZV_PAINTER& painter, int number, const std::string& from, const std::string& to) {
    const auto isMeant = [&](const Element& element) {
        return element.section == zve::Section::COLUMN && element.number("id") == number &&
               zve::sameName(element.value("name"), from);
    };
    if (std::ranges::none_of(painter.object->source->object.elements, isMeant)) return;
    pzvEditDesign(painter, PZVSTEP_CHANGE, [&](zve::Object& object) {
        for (Element& element : object.elements)
            if (isMeant(element)) element.set("name", to);
    });
}

KX_FORMATKIND KindOf(const Element& column) {
    return pzvFormatKindOf(static_cast<int>(zve::columnType(column.value("type")).type));
}

void CopyEditStyle(Element& field, const Element& from) {
    const auto isOfStyle = [](const zve::Attribute& attribute) {
        return zve::editStyleOf(attribute.property) != 0 ||
               attribute.property == zve::PropertyId("edit.name");
    };
    std::erase_if(field.attributes, isOfStyle);
    for (const zve::Attribute& attribute : from.attributes)
        if (isOfStyle(attribute)) field.set(attribute.property, std::string(from.value(attribute.property)));
}

std::string FreeName(const PZV_PAINTER& painter) {
    std::string name;
    for (int number = 1; !pzvValidateName(painter, name, true) || !pzvIsOwnColumnName(painter, 0, name);
         ++number)
        name = "name_" + std::to_string(number);
    return name;
}

}  // namespace

int pzvInsertTableColumn(PZV_PAINTER& painter, int before) {
    const int number = std::clamp(before, 1, CountColumns(painter) + 1);
    const std::string name = FreeName(painter);
    Element column(zve::Section::TABLE_COLUMN);
    column.set("type", "char(10)");
    column.set("name", name);
    column.set("dbname", name);
    std::vector<PZV_PLACEDCOLUMN> columns = pzvTableColumns(painter);
    columns.insert(columns.begin() + number - 1, {0, std::move(column)});
    pzvSetTableColumns(painter, texts::kAddColumnStep, std::move(columns));
    return number;
}

void pzvDeleteTableColumn(PZV_PAINTER& painter, int number) {
    std::vector<PZV_PLACEDCOLUMN> columns = pzvTableColumns(painter);
    if (std::erase_if(columns, [&](const PZV_PLACEDCOLUMN& column) { return column.former == number; }))
        pzvSetTableColumns(painter, texts::kDeleteColumnStep, std::move(columns));
}

bool pzvIsOwnColumnName(const PZV_PAINTER& painter, int number, const std::string& name) {
    if (!pzvValidateName(painter, name, false)) return false;
    const zve::Object& object = painter.object->source->object;
    for (int other = 1; other <= CountColumns(painter); ++other)
        if (other != number && IsCalled(*object.tableColumn(other), name)) return false;
    return true;
}

void pzvRenameTableColumn(PZV_PAINTER& painter, int number, const std::string& name) {
    const std::string former(painter.object->source->object.tableColumn(number)->value("name"));
    const std::string shown = zve::lowerCase(former);
    const std::string lower = zve::lowerCase(name);
    if (lower == former) return;
    pzvEdit(painter, PZVSTEP_CHANGE, {PZV_DESIGN{}}, [&] {
        pzvSetTableColumn(painter, number, "name", lower);
        std::vector<PZV_CONTROL*> called = FieldsOf(painter, number);
        std::erase_if(called, [&](const PZV_CONTROL* control) { return control->name != shown; });
        pzvEditControls(painter, PZVSTEP_CHANGE, called,
                        [&](PZV_SAVEDCONTROL& control) { control.rename(lower); });
        RenameRichTextField(painter, number, shown, lower);
        pzvRenameReferences(painter, shown, lower);
    });
}

void pzvBringTableColumn(PZV_PAINTER& painter, PZV_CONTROL& largeObject, zve::Element column) {
    const std::string name(column.value("name"));
    const bool isFree =
        !painter.names.contains(zve::lowerCase(name)) || zve::sameName(name, largeObject.name);
    if (!pzvIsOwnColumnName(painter, 0, name) || !isFree) column.set("name", largeObject.name);
    pzvEditDesign(painter, PZVSTEP_ADD, [&](zve::Object& design) {
        design.need(zve::Section::TABLE).children.push_back(std::move(column));
    });
    pzvEditControls(painter, PZVSTEP_ADD, {&largeObject}, [&](PZV_SAVEDCONTROL& control) {
        control.set("id", std::to_string(CountColumns(painter)));
    });
}

void pzvRetypeTableColumn(PZV_PAINTER& painter, int number, const std::string& type) {
    std::vector<PZV_PLACEDCOLUMN> columns = pzvTableColumns(painter);
    Element& column = columns.at(static_cast<std::size_t>(number - 1)).element;
    if (column.value("type") == type) return;
    const Element before = column;
    column.set("type", type);
    PZV_WITHCOLUMNS with;
    if (pzvHasOtherKind(column, before))
        with.controls = [&] {
            pzvShowColumnLike(painter, number, *pzvNewColumn(painter, number, 0).record.source);
        };
    pzvSetTableColumns(painter, PZVSTEP_CHANGE, std::move(columns), with);
}

bool pzvHasOtherKind(const Element& column, const Element& other) {
    return KindOf(column) != KindOf(other);
}

void pzvShowColumnLike(PZV_PAINTER& painter, int number, const ZVE_CONTROL& field) {
    pzvEditControls(painter, PZVSTEP_CHANGE, FieldsOf(painter, number), [&](PZV_SAVEDCONTROL& control) {
        auto changed = std::make_shared<ZVE_CONTROL>(*control.record.source);
        changed->set("format", std::string(field.value("format")));
        const std::uint32_t style = zve::editStyleOf(*changed);
        if (!style || style & (kEditStyle | kEditMaskStyle)) CopyEditStyle(*changed, field);
        control.record.source = std::move(changed);
    });
}

void pzvSetTableColumn(PZV_PAINTER& painter, int number, zve::PropertyId property, const std::string& value) {
    if (painter.object->source->object.tableColumn(number)->value(property) == value) return;
    pzvEditDesign(painter, PZVSTEP_CHANGE, [&](zve::Object& object) {
        Element& column = object.need(zve::Section::TABLE).children[static_cast<std::size_t>(number - 1)];
        if (value.empty())
            std::erase_if(column.attributes,
                          [&](const zve::Attribute& attribute) { return attribute.property == property; });
        else
            column.set(property, value);
    });
}

void pzvSetTableColumnRule(PZV_PAINTER& painter, int number, const std::string& rule,
                           const std::string& message) {
    pzvSetTableColumn(painter, number, "validation", rule);
    pzvSetTableColumn(painter, number, "validationmsg", message);
}
