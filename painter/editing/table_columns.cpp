#include "painter/editing/table_columns.h"

#include <algorithm>
#include <numeric>

#include "engine/object/column_type.h"
#include "engine/property/letter_case.h"
#include "engine/source/saved_rows.h"
#include "painter/editing/column_map.h"
#include "painter/editing/edit.h"
#include "painter/editing/rename.h"
#include "painter/object/names.h"

namespace {

using zve::Element;
using zve::Type;

constexpr unsigned kAddColumn = 8312;
constexpr unsigned kDeleteColumn = 8313;

std::size_t PlaceOf(int number) {
    return static_cast<std::size_t>(number - 1);
}

std::vector<Element>& ColumnsOf(zve::Object& object) {
    return object.need(zve::Section::TABLE).children;
}

int CountColumns(const PZV_PAINTER& painter) {
    return static_cast<int>(painter.object->source->object.tableColumnCount());
}

std::vector<int> NumbersUpTo(int last) {
    std::vector<int> numbers(static_cast<std::size_t>(last));
    std::iota(numbers.begin(), numbers.end(), 1);
    return numbers;
}

// `formers` has for each column the number that it had; 0 for the one that is new.
void Rearrange(PZV_PAINTER& painter, unsigned step, const std::vector<int>& formers, const Element& added) {
    std::vector<int> map(static_cast<std::size_t>(CountColumns(painter)), -1);
    for (int place = 0; const int former : formers) {
        if (former) map[PlaceOf(former)] = place;
        ++place;
    }
    pzvEdit(painter, step, pzvAllTargets(painter), [&] {
        const PZV_DESIGNSOURCE before = painter.object->source;
        pzvEditDesign(painter, step, [&](zve::Object& object) {
            const std::vector<Element> old = std::move(ColumnsOf(object));
            std::vector<Element>& columns = ColumnsOf(object);
            columns.clear();
            for (const int former : formers) columns.push_back(former ? old[PlaceOf(former)] : added);
            object.savedRows = zve::savedRowsFor(before->object, object, formers);
        });
        pzvApplyColumnMap(painter, map);
    });
}

bool IsCalled(const Element& column, std::string_view name) {
    return zve::sameName(column.value("name"), name) || zve::sameName(column.value("dbname"), name);
}

std::string FreeName(const PZV_PAINTER& painter) {
    std::string name;
    for (int number = 1; name.empty() || !pzvCanNameTableColumn(painter, 0, name); ++number)
        name = "name_" + std::to_string(number);
    return name;
}

bool HoldsValuesOf(Type type, Type former) {
    return type == former || type == Type::String || (type == Type::DateTime && former == Type::Date) ||
           (zve::isNumeric(type) && zve::isNumeric(former) && type != Type::UnsignedLong);
}

}  // namespace

int pzvInsertTableColumn(PZV_PAINTER& painter, int before) {
    const int number = std::clamp(before, 1, CountColumns(painter) + 1);
    std::vector<int> formers = NumbersUpTo(CountColumns(painter));
    formers.insert(formers.begin() + number - 1, 0);
    const std::string name = FreeName(painter);
    Element column(zve::Section::TABLE_COLUMN);
    column.set("type", "char(10)");
    column.set("name", name);
    column.set("dbname", name);
    Rearrange(painter, kAddColumn, formers, column);
    return number;
}

void pzvDeleteTableColumn(PZV_PAINTER& painter, int number) {
    std::vector<int> formers = NumbersUpTo(CountColumns(painter));
    if (std::erase(formers, number)) Rearrange(painter, kDeleteColumn, formers, Element());
}

bool pzvCanNameTableColumn(const PZV_PAINTER& painter, int number, const std::string& name) {
    if (!pzvValidateName(painter, name, false)) return false;
    const zve::Object& object = painter.object->source->object;
    for (int other = 1; other <= CountColumns(painter); ++other)
        if (other != number && IsCalled(*object.tableColumn(other), name)) return false;
    return true;
}

void pzvRenameTableColumn(PZV_PAINTER& painter, int number, const std::string& name) {
    const std::string former(painter.object->source->object.tableColumn(number)->value("name"));
    const std::string lower = zve::lowerCase(name);
    if (lower == former) return;
    pzvEdit(painter, PZVSTEP_CHANGE, {PZV_DESIGN{}}, [&] {
        pzvSetTableColumn(painter, number, "name", lower);
        std::vector<PZV_CONTROL*> called;
        for (const auto& [id, control] : painter.controls)
            if (control->kind == PZV_KIND::COLUMN && control->number("id") == number &&
                control->name == former)
                called.push_back(control.get());
        pzvEditControls(painter, PZVSTEP_CHANGE, called,
                        [&](PZV_SAVEDCONTROL& control) { control.rename(lower); });
        pzvRenameReferences(painter, former, lower);
    });
}

void pzvRetypeTableColumn(PZV_PAINTER& painter, int number, const std::string& type) {
    const PZV_DESIGNSOURCE before = painter.object->source;
    const std::string_view former = before->object.tableColumn(number)->value("type");
    if (former == type) return;
    pzvEditDesign(painter, PZVSTEP_CHANGE, [&](zve::Object& object) {
        ColumnsOf(object)[PlaceOf(number)].set("type", type);
        if (HoldsValuesOf(zve::columnType(type).type, zve::columnType(former).type)) return;
        std::vector<int> formers = NumbersUpTo(CountColumns(painter));
        formers[PlaceOf(number)] = 0;
        object.savedRows = zve::savedRowsFor(before->object, object, formers);
    });
}

void pzvSetTableColumn(PZV_PAINTER& painter, int number, zve::PropertyId property, const std::string& value) {
    if (painter.object->source->object.tableColumn(number)->value(property) == value) return;
    pzvEditDesign(painter, PZVSTEP_CHANGE, [&](zve::Object& object) {
        Element& column = ColumnsOf(object)[PlaceOf(number)];
        if (value.empty())
            std::erase_if(column.attributes,
                          [&](const zve::Attribute& attribute) { return attribute.property == property; });
        else
            column.set(property, value);
    });
}
