#include "control/data/kept_rows.h"

#include <algorithm>

#include "control/data/saved_rows.h"
#include "engine/format/display_format.h"
#include "engine/iterator/lists.h"
#include "engine/object/column_type.h"
#include "engine/property/letter_case.h"
#include "engine/source/parser.h"
#include "engine/source/sealed.h"
#include "engine/source/writer.h"

namespace control {
namespace {

// retrieved(name="3000" places=("A", "B") other=null), in the arguments' order.
constexpr std::string_view kRetrieved = "retrieved";

bool isRetrieved(const zve::Element& element) {
    return element.section == zve::Section::UNKNOWN && zve::sameName(element.keyword, kRetrieved);
}

zve::Attribute attributeOf(const std::string& name, const zve::Value& value) {
    zve::Attribute attribute;
    attribute.foreignName = std::make_shared<const std::string>(name);
    if (const auto* list = std::get_if<zve::List>(&value); list && *list) {
        std::vector<std::string> texts;
        for (const zve::Value& item : (*list)->items) texts.push_back(zve::plainText(item));
        attribute.form = zve::Form::LIST;
        attribute.value = zve::textList(texts);
    } else {
        const bool isNull = zve::isNull(value);
        attribute.form = isNull ? zve::Form::BARE : zve::Form::QUOTED;
        attribute.value = isNull ? "null" : zve::plainText(value);
    }
    return attribute;
}

zve::Value valueOf(const std::string& text, zve::Type type) {
    return type == zve::Type::String ? zve::Value(text)
           : zve::isNumeric(type)    ? zve::numberFromPlainText(text)
                                     : zve::parseValue(text, type);
}

zve::Value valueOf(const zve::Attribute& attribute, zve::Type type) {
    if (attribute.form == zve::Form::BARE) return {};
    if (attribute.form != zve::Form::LIST) return valueOf(attribute.value, type);
    auto list = std::make_shared<zve::ValueList>();
    for (const std::string& text : zve::listTexts(attribute.value))
        list->items.push_back(valueOf(text, type));
    return zve::List(std::move(list));
}

zve::Element retrievedBy(const Report& report) {
    zve::Element element;
    element.keyword = kRetrieved;
    const PZV_ARGLIST arguments = zveGetObjectHeader(report.object.get()).arguments;
    const std::size_t count = std::min(arguments.entries.size(), report.sheet.arguments.size());
    for (std::size_t i = 0; i < count; ++i)
        element.attributes.push_back(attributeOf(arguments.entries[i].name, report.sheet.arguments[i]));
    return element;
}

// The columns' types are all that the rows need of their object.
zve::Element columnsOf(const zve::Object& object) {
    zve::Element table(zve::Section::TABLE);
    for (std::size_t number = 1; number <= object.tableColumnCount(); ++number) {
        const zve::Element& column = *object.tableColumn(static_cast<long>(number));
        zve::Element& kept = table.children.emplace_back(zve::Section::TABLE_COLUMN);
        kept.set("type", std::string(column.value("type")));
        if (column.has("compute")) kept.set("compute", "0");
    }
    return table;
}

bool haveSameColumns(const zve::Object& left, const zve::Object& right) {
    if (left.tableColumnCount() != right.tableColumnCount()) return false;
    for (long number = 1; number <= static_cast<long>(left.tableColumnCount()); ++number) {
        const zve::Element &a = *left.tableColumn(number), &b = *right.tableColumn(number);
        if (a.has("compute") != b.has("compute") ||
            zve::columnType(a.value("type")).type != zve::columnType(b.value("type")).type)
            return false;
    }
    return true;
}

std::vector<zve::Value> argumentsIn(const zve::Object& kept, const PZV_ARGLIST& arguments) {
    const auto found = std::ranges::find_if(kept.elements, isRetrieved);
    if (found == kept.elements.end()) return {};
    std::vector<zve::Value> values;
    for (std::size_t i = 0; i < std::min(arguments.entries.size(), found->attributes.size()); ++i)
        values.push_back(
            valueOf(found->attributes[i], zve::argumentReference(arguments.entries[i].type, 0).type));
    return values;
}

}  // namespace

void KeepRows(const Report& report, zve::Object& object) {
    std::erase_if(object.elements, isRetrieved);
    zve::Element retrieved = retrievedBy(report);
    if (!retrieved.attributes.empty()) object.elements.push_back(std::move(retrieved));
    object.forgetNames();
    object.savedRows = SavedRows(report.object->object, *report.rows);
}

std::vector<zve::Value> KeptArguments(const ZVE_OBJECT& object) {
    return argumentsIn(object.object, zveGetObjectHeader(&object).arguments);
}

std::string KeptBlock(const Report& report) {
    zve::Object kept;
    kept.elements = {zve::Element(zve::Section::OBJECT), columnsOf(report.object->object)};
    KeepRows(report, kept);
    return zve::sealed(zve::writeObject(kept));
}

bool TakeBlock(Report& report, std::string_view block) {
    zve::Object kept;
    zve::SourceError error;
    if (!zve::breakSeal(block) || !zve::parseObject(block, kept, error) ||
        !haveSameColumns(kept, report.object->object))
        return false;
    report.forgetNested();
    report.rows->reset();
    ReadSavedRows(kept, *report.rows);
    report.rows->tellArrived();
    report.sheet.arguments = argumentsIn(kept, zveGetObjectHeader(report.object.get()).arguments);
    report.sheet.rowsReordered();
    return true;
}

}  // namespace control
