#include "painter/load/updates.h"

#include <algorithm>
#include <map>

#include "control/control.h"
#include "dialogs/datasource/update_procedures.h"
#include "dialogs/datasource/update_properties.h"
#include "engine/access/answer.h"
#include "engine/iterator/lists.h"
#include "painter/editing/edit.h"
#include "painter/editing/editable_fields.h"
#include "painter/load/painter_record.h"
#include "painter/object/modify.h"
#include "painter/parts/design.h"

namespace {

using zve::Element;
using zve::PropertyId;
using zve::Section;

PZV_UPDATEPROPERTIES PropertiesOf(const PZV_TABLEDEF& table) {
    PZV_UPDATEPROPERTIES properties{
        !table.updateTable.empty(), table.updateTable, table.updateWhere, table.updateKeyInPlace, {}, {}};
    for (const PZV_TABLECOLUMN& column : table.columns) {
        if (!column.computeExpression.empty()) continue;
        const bool isShown = column.type != static_cast<std::uint8_t>(zve::Type::Blob);
        const int place = isShown ? static_cast<int>(properties.shown.size()) : -1;
        if (isShown) properties.shown.push_back(column.dbName.empty() ? column.name : column.dbName);
        if (column.type != static_cast<std::uint8_t>(zve::Type::Timestamp))
            properties.columns.push_back({column.number, column.name, column.dbName, place, column.update,
                                          column.key, column.identity});
    }
    return properties;
}

std::string SelectOf(const PZV_TABLEDEF& table) {
    return table.dataSource == ZVE_DATASOURCE::SELECT ? table.retrieve : std::string();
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

// The same for an object that runs. It keeps the table that isn't updated any more.
std::string AssignmentsFor(const PZV_UPDATEPROPERTIES& before, const PZV_UPDATEPROPERTIES& after) {
    std::string assignments;
    const auto assign = [&](const std::string& path, const std::string& value) {
        assignments += zve::assignment(path, {value}) + ' ';
    };
    const auto flag = [&](const std::string& path, bool isSet) { assign(path, isSet ? "yes" : "no"); };
    if (after.isAllowed) assign("zevoform.table.updatetable", after.table);
    assign("zevoform.table.updatewhere", std::to_string(after.where));
    flag("zevoform.table.updatekeyinplace", after.keyInPlace);
    for (std::size_t i = 0; i < after.columns.size(); ++i) {
        const PZV_UPDATECOLUMN& column = after.columns[i];
        const std::string path = '#' + std::to_string(column.number);
        if (column.isUpdated && !before.columns[i].isUpdated) flag(path + ".updatewhereclause", true);
        flag(path + ".update", column.isUpdated);
        flag(path + ".key", column.isKey);
        flag(path + ".identity", column.isIdentity);
    }
    return assignments;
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
    const PZV_UPDATEPROPERTIES before = PropertiesOf(table);
    PZV_UPDATEPROPERTIES after = before;
    if (!pzvUpdatePropertiesDialog(painter.designWindow, *painter.app->transaction, SelectOf(table),
                                   painter.title, after) ||
        after == before)
        return;
    pzvEdit(painter, PZVSTEP_CHANGE, pzvAllTargets(painter), [&] {
        pzvEditDesign(painter, PZVSTEP_CHANGE,
                      [&](zve::Object& object) { SetUpdateProperties(object.need(Section::TABLE), after); });
        pzvFollowUpdates(painter, EntryAfter(before, after));
    });
}

bool pzvUpdate(HWND owner, KX_APPRECORD* app, HWND control, const std::string& caption) {
    const ZVE_OBJECT* object = zveGetControlObject(control);
    if (!app->transaction || !object) return false;
    const PZV_TABLEDEF table = pzvReadTableDefinition(object);
    PZV_UPDATEPROPERTIES before = PropertiesOf(table);
    // A table of which no column is updated isn't updated either.
    if (std::ranges::none_of(before.columns, &PZV_UPDATECOLUMN::isUpdated)) {
        before.isAllowed = false;
        before.table.clear();
    }
    PZV_UPDATEPROPERTIES after = before;
    return pzvUpdatePropertiesDialog(owner, *app->transaction, SelectOf(table), caption, after) &&
           (after == before || pzvModify(control, AssignmentsFor(before, after)));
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
