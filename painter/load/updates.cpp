#include "painter/load/updates.h"

#include <algorithm>
#include <map>

#include "dialogs/datasource/update_procedures.h"
#include "dialogs/datasource/update_properties.h"
#include "engine/iterator/lists.h"
#include "newobject/newobject.h"
#include "painter/editing/edit.h"
#include "painter/load/painter_record.h"
#include "painter/parts/columns.h"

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

bool HasSeveralLines(const PZV_PAINTER& painter, const PZV_CONTROL& field) {
    constexpr int kLeastToScroll = 2;
    int line = 0, width = 0;
    kxDrawTextSize(painter.surface, "A", kxDrawGetTextFont(painter.surface, field.gob), &line, &width);
    const RECT rect = kxDrawGetGobPlace(painter.surface, field.gob).rect;
    return rect.bottom - rect.top > kLeastToScroll * line;
}

// Into what was laid out only to be read. What the person said of a field stays.
void LetPeopleType(PZV_PAINTER& painter, const PZV_UPDATEPROPERTIES& before,
                   const PZV_UPDATEPROPERTIES& after) {
    constexpr int kStep = 10;
    std::map<int, std::vector<const PZV_CONTROL*>> fields;  // in the order in which a new object has them
    int last = 0;
    for (const auto& [id, control] : painter.controls) {
        if (control->kind != PZV_KIND::COLUMN) continue;
        fields[control->number("id")].push_back(control.get());
        if (const int place = control->number("tabsequence"); place != PZV_NOTABSTOP)
            last = std::max(last, place);
    }
    for (std::size_t i = 0; i < after.columns.size(); ++i) {
        if (!after.columns[i].isUpdated || before.columns[i].isUpdated) continue;
        const PZV_TABLECOLUMN& column = *std::ranges::find(painter.object->table.columns,
                                                           after.columns[i].number, &PZV_TABLECOLUMN::number);
        for (const PZV_CONTROL* control : fields[column.number]) {
            PZV_SAVEDCONTROL field = pzvSaveControl(painter, *control);
            Element source = *field.record.source;
            const ZVE_NEWCOLUMN described{column.name, column.type, column.length, column.decimals};
            if (!zveTypeInto(source, described, HasSeveralLines(painter, *control))) continue;
            source.set("tabsequence", std::to_string(last += kStep));
            field.record.source = std::make_shared<const ZVE_CONTROL>(std::move(source));
            pzvPlaceControl(painter, field);
        }
    }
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
        LetPeopleType(painter, before, after);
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
