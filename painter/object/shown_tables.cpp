#include "painter/object/shown_tables.h"

#include <algorithm>

std::vector<KX_DBTABLE> pzvTablesByOwner(const PZV_PAINTER& painter) {
    KX_TRANSACTION* transaction = painter.app->transaction;
    if (!transaction) return {};
    std::vector<KX_DBTABLE> tables = kxvmDbTableList(*transaction);
    for (KX_DBTABLE& table : tables)
        if (table.owner == transaction->defaultOwner) table.owner.clear();
    std::ranges::sort(tables, {}, [](const KX_DBTABLE& table) { return std::pair(table.owner, table.name); });
    return tables;
}

std::string pzvShownTableName(const KX_DBTABLE& table) {
    return table.owner.empty() ? table.name : table.owner + "." + table.name;
}

std::vector<KX_DBCOLUMN> pzvColumnsOfShownTable(const PZV_PAINTER& painter, std::string_view shownName) {
    for (const KX_DBTABLE& table : pzvTablesByOwner(painter))
        if (pzvShownTableName(table) == shownName) return kxvmDbColumnList(*painter.app->transaction, table);
    return {};
}

std::string pzvColumnTypeText(const KX_DBCOLUMN& column) {
    switch (column.type) {
        case KXDB_CHAR:
        case KXDB_VARCHAR:
            return "text(" + std::to_string(column.length) + ")";
        case KXDB_DATE:
            return "date";
        case KXDB_TIME:
            return "time";
        case KXDB_DATETIME:
            return "datetime";
        case KXDB_LONGTEXT:
            return "long text";
        case KXDB_BLOB:
            return "blob";
        default:
            return "number";
    }
}
