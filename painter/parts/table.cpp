// The table of an object: where its rows come from and go to, and its columns.
#include "engine/engine.h"
#include "painter/object/names.h"
#include "painter/parts/design.h"

namespace {

// What a column shows that has no name: its expression, or its place in the database without the table.
std::string ShortName(const ZVE_COLUMN& column) {
    if (!column.computeExpression.empty()) return column.computeExpression;
    std::size_t end = column.dbName.rfind('.');
    if (end == std::string_view::npos) end = column.dbName.rfind(')');
    return end == std::string_view::npos ? column.dbName : column.dbName.substr(end + 1);
}

}  // namespace

PZV_TABLEDEF pzvReadTableDefinition(const ZVE_OBJECT* object) {
    PZV_TABLEDEF table{zveGetObjectHeader(object), zveGetColumns(object)};
    int number = 0;
    for (PZV_TABLECOLUMN& column : table.columns) {
        ++number;
        if (column.name.empty()) column.name = std::to_string(number) + "=" + ShortName(column);
    }
    return table;
}

std::unique_ptr<PZV_PAINTER> pzvRecordOf(KX_APPRECORD* app, const std::string& title,
                                         const ZVE_OBJECT& object) {
    auto record = std::make_unique<PZV_PAINTER>(app, std::make_shared<KXServiceRegistry>());
    record->title = title;
    record->object = std::make_unique<PZV_OBJECTDEF>();
    record->object->source = PZV_DESIGNSOURCE(zveCopyObject(&object), PZV_OBJECTDESTROYER());
    record->object->style = pzvGetObjectStyle(&object);
    record->object->table = pzvReadTableDefinition(&object);
    for (const ZVE_BAND& band : pzvBandsOf(&object))
        if (band.kind == ZVE_BANDKIND::GROUP_HEADER) record->object->groups.push_back({band.group});
    pzvNameFields(*record);
    return record;
}
