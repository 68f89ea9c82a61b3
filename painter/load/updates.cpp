#include "painter/load/updates.h"

#include <map>

#include "dialogs/datasource/update_procedures.h"
#include "dialogs/datasource/update_properties.h"
#include "engine/iterator/lists.h"
#include "painter/editing/edit.h"
#include "painter/editing/entry.h"
#include "painter/load/painter_record.h"

namespace {

using zve::Element;
using zve::PropertyId;
using zve::Section;

PZV_UPDATEPROPERTIES PropertiesOf(const PZV_TABLEDEF& table) {
    PZV_UPDATEPROPERTIES properties{
        !table.updateTable.empty(), table.updateTable, table.updateWhere, table.updateKeyInPlace, {}};
    for (const PZV_TABLECOLUMN& column : table.columns)
        if (column.computeExpression.empty() &&
            column.type != static_cast<std::uint8_t>(zve::Type::Timestamp))
            properties.columns.push_back(
                {column.number, column.name, column.dbName, column.update, column.key, column.identity});
    return properties;
}

void SetFlag(Element& element, PropertyId property, bool isSet) {
    if (element.flag(property) != isSet) element.set(property, isSet ? "yes" : "no");
}

void SetUpdateProperties(Element& table, const PZV_UPDATEPROPERTIES& properties) {
    if (properties.isAllowed)
        table.set("update", properties.table);
    else
        table.unset("update");
    table.set("updatewhere", std::to_string(properties.where));
    table.set("updatekeyinplace", properties.keyInPlace ? "yes" : "no");
    for (const PZV_UPDATECOLUMN& column : properties.columns) {
        Element& changed = table.children.at(static_cast<std::size_t>(column.number) - 1);
        // What can be written anew is also compared, or changes of others would be lost.
        if (column.isUpdated && !changed.flag("update")) SetFlag(changed, "updatewhereclause", true);
        SetFlag(changed, "update", column.isUpdated);
        SetFlag(changed, "key", column.isKey);
        SetFlag(changed, "identity", column.isIdentity);
    }
}

// Fields of an object that isn't saved at all stay as they are.
std::map<int, bool> EntryAfter(const PZV_UPDATEPROPERTIES& before, const PZV_UPDATEPROPERTIES& after) {
    std::map<int, bool> changes;
    for (std::size_t i = 0; i < after.columns.size() && after.isAllowed; ++i) {
        const PZV_UPDATECOLUMN& column = after.columns[i];
        const bool isTypedInNewRows = column.isKey && !column.isUpdated;
        if (column.isUpdated != before.columns[i].isUpdated && !isTypedInNewRows)
            changes.emplace(column.number, column.isUpdated);
    }
    return changes;
}

struct MethodProperties {
    ZVE_UPDATEMETHOD PZV_UPDATEMETHODS::*method;
    PropertyId type, procedure, arguments;
};
constexpr MethodProperties kMethods[] = {
    {&PZV_UPDATEMETHODS::update, "update.method.type", "update.method", "update.method.arguments"},
    {&PZV_UPDATEMETHODS::insert, "insert.method.type", "insert.method", "insert.method.arguments"},
    {&PZV_UPDATEMETHODS::remove, "delete.method.type", "delete.method", "delete.method.arguments"},
};

void SetMethod(Element& table, const MethodProperties& properties, const ZVE_UPDATEMETHOD& method) {
    for (const PropertyId property : {properties.type, properties.procedure, properties.arguments})
        table.unset(property);
    if (method.procedure.empty()) return;
    table.set(properties.type, "SP");
    table.set(properties.procedure, method.procedure);
    if (!method.arguments.empty()) table.set(properties.arguments, zve::methodArgumentList(method.arguments));
}

}  // namespace

void pzvEditUpdateProperties(PZV_PAINTER& painter) {
    if (!pzvConnect(painter)) return;
    const PZV_TABLEDEF& table = painter.object->table;
    const std::string select = table.dataSource == ZVE_DATASOURCE::SELECT ? table.retrieve : std::string();
    const PZV_UPDATEPROPERTIES before = PropertiesOf(table);
    PZV_UPDATEPROPERTIES after = before;
    if (!pzvUpdatePropertiesDialog(painter.designWindow, *painter.app->transaction, select, after) ||
        after == before)
        return;
    pzvEdit(painter, PZVSTEP_CHANGE, pzvAllTargets(painter), [&] {
        pzvEditDesign(painter, PZVSTEP_CHANGE,
                      [&](zve::Object& object) { SetUpdateProperties(object.need(Section::TABLE), after); });
        pzvFollowUpdates(painter, EntryAfter(before, after));
    });
}

void pzvEditUpdateProcedures(PZV_PAINTER& painter) {
    const PZV_TABLEDEF& table = painter.object->table;
    const PZV_UPDATEMETHODS before{table.updateMethod, table.insertMethod, table.deleteMethod};
    PZV_UPDATEMETHODS after = before;
    const auto connect = [&] { return pzvConnect(painter) ? painter.app->transaction : nullptr; };
    if (!pzvUpdateProceduresSheet(painter, painter.designWindow, after, connect) || after == before) return;
    pzvEditDesign(painter, PZVSTEP_CHANGE, [&](zve::Object& object) {
        for (const MethodProperties& properties : kMethods)
            if (after.*properties.method != before.*properties.method)
                SetMethod(object.need(Section::TABLE), properties, after.*properties.method);
    });
}
