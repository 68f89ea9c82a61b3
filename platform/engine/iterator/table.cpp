#include "engine/access/scope.h"
#include "engine/iterator/edit_style.h"
#include "engine/iterator/fields.h"
#include "engine/iterator/iterator.h"
#include "engine/iterator/lists.h"
#include "engine/object/column_type.h"
#include "engine/property/letter_case.h"

namespace zve {
namespace {

constexpr Field<ZVE_OBJECTHEADER> kHeaderFields[] = {
    {"update", &ZVE_OBJECTHEADER::updateTable},
    {"filter", &ZVE_OBJECTHEADER::filter},
    {"language", &ZVE_OBJECTHEADER::language},
    {"updatewhere", &ZVE_OBJECTHEADER::updateWhere},
    {"updatekeyinplace", &ZVE_OBJECTHEADER::updateKeyInPlace},
    {"retrieve.asneeded", &ZVE_OBJECTHEADER::retrieveAsNeeded},
};

constexpr Field<ZVE_COLUMN> kColumnFields[] = {
    {"name", &ZVE_COLUMN::name},
    {"dbname", &ZVE_COLUMN::dbName},
    {"validation", &ZVE_COLUMN::validation},
    {"validationmsg", &ZVE_COLUMN::validationMessage},
    {"compute", &ZVE_COLUMN::computeExpression},
    {"initial", &ZVE_COLUMN::initial},
    {"key", &ZVE_COLUMN::key},
    {"update", &ZVE_COLUMN::update},
    {"criteria.dialog", &ZVE_COLUMN::criteriaDialog},
    {"identity", &ZVE_COLUMN::identity},
    {"updatewhereclause", &ZVE_COLUMN::updateWhereClause},
};

bool isBlob(const Element& column) {
    return sameName(column.value("type"), "blob");
}

void readDataSource(const Element& table, ZVE_OBJECTHEADER& header) {
    if (table.has("retrieve")) {
        header.dataSource = ZVE_DATASOURCE::SELECT;
        header.retrieve = table.value("retrieve");
    } else if (table.has("procedure")) {
        header.dataSource = ZVE_DATASOURCE::PROCEDURE;
        header.retrieve = table.value("procedure");
    } else if (table.flag("unbound")) {
        header.dataSource = ZVE_DATASOURCE::EXTERNAL;
    }
}

ZVE_UPDATEMETHOD updateMethod(const Element& table, PropertyId procedure, PropertyId arguments) {
    return {std::string(table.value(procedure)), parseMethodArguments(table.value(arguments))};
}

}  // namespace
}  // namespace zve

using namespace zve;

ZVE_OBJECTHEADER zveGetObjectHeader(const ZVE_OBJECT* object) {
    ZVE_OBJECTHEADER header{};
    header.savedRows = object->object.savedRows;
    const Element* table = object->object.first(Section::TABLE);
    if (!table) return header;
    readFields(*table, kHeaderFields, header);
    readDataSource(*table, header);
    header.storedOnDisk = sameName(table->value("data.storage"), "disk");
    header.sort = parseSort(table->value("sort"));
    header.arguments = parseArguments(table->value("arguments"));
    for (const Attribute& attribute : table->attributes)
        if (attribute.property == PropertyId("crosstabdata")) header.crosstabData.push_back(attribute.value);
    header.updateMethod = updateMethod(*table, "update.method", "update.method.arguments");
    header.insertMethod = updateMethod(*table, "insert.method", "insert.method.arguments");
    header.deleteMethod = updateMethod(*table, "delete.method", "delete.method.arguments");
    return header;
}

std::vector<ZVE_COLUMN> zveGetColumns(const ZVE_OBJECT* object) {
    std::vector<ZVE_COLUMN> columns;
    const Element* table = object->object.first(Section::TABLE);
    if (!table) return columns;
    const ObjectScope scope(*object);
    for (std::size_t i = 0; i < table->children.size(); ++i) {
        const Element& element = table->children[i];
        if (isBlob(element)) continue;
        ZVE_COLUMN& column = columns.emplace_back();
        column.number = int(i) + 1;
        readFields(element, kColumnFields, column);
        const ColumnType type = columnType(element.value("type"));
        column.type = std::uint8_t(column.computeExpression.empty() ? type.type
                                                                    : scope.typeOf(column.computeExpression));
        column.length = type.length;
        column.decimals = type.decimals;
        column.values = element.value("values");
        const Element* control = object->object.columnControl(long(i) + 1);
        if (column.values.empty() && control) column.values = checkBoxValues(*control);
    }
    return columns;
}

int zveFindColumnRef(const ZVE_OBJECT* object, std::string_view name) {
    const Element* control = object->object.control(name);
    if (control && control->section == Section::COLUMN) return int(control->number("id"));
    return int(object->object.columnNumber(name));
}

std::uint8_t zveGetColumnRefType(const ZVE_OBJECT* object, int column) {
    const std::optional<Reference> found = ObjectScope(*object).findColumn(column);
    return std::uint8_t(found ? found->type : Type::None);
}
