// What the columns of each database can be declared as.
#include "catalog.h"
#include "connection.h"
#include "types.h"

#include <algorithm>
#include <iterator>
#include <span>

namespace {

struct DeclaredType {
    std::string_view name;
    bool hasLength = false;
    bool hasDecimals = false;
};
constexpr DeclaredType kStandardTypes[] = {
    {"varchar", true}, {"char", true},       {"integer"}, {"smallint"}, {"decimal", true, true},
    {"bigint"},        {"double precision"}, {"real"},    {"date"},     {"time"},
    {"timestamp"},     {"boolean"},          {"clob"},    {"blob"},
};
constexpr DeclaredType kPostgresTypes[] = {
    {"varchar", true}, {"char", true}, {"text"},
    {"integer"},       {"smallint"},   {"numeric", true, true},
    {"bigint"},        {"money"},      {"double precision"},
    {"real"},          {"boolean"},    {"date"},
    {"time"},          {"timestamp"},  {"timestamp with time zone"},
    {"interval"},      {"bytea"},      {"uuid"},
    {"json"},          {"jsonb"},      {"xml"},
};
constexpr DeclaredType kMySqlTypes[] = {
    {"varchar", true},
    {"char", true},
    {"text"},
    {"tinytext"},
    {"mediumtext"},
    {"longtext"},
    {"int"},
    {"smallint"},
    {"tinyint"},
    {"mediumint"},
    {"decimal", true, true},
    {"bigint"},
    {"double"},
    {"float"},
    {"date"},
    {"time"},
    {"datetime"},
    {"timestamp"},
    {"year"},
    {"blob"},
    {"tinyblob"},
    {"mediumblob"},
    {"longblob"},
    {"binary", true},
    {"varbinary", true},
    {"bit", true},
    {"json"},
};

std::span<const DeclaredType> TypesOf(KX_DBDIALECT::Kind database) {
    switch (database) {
        case KX_DBDIALECT::POSTGRES:
            return kPostgresTypes;
        case KX_DBDIALECT::MYSQL:
            return kMySqlTypes;
        default:
            return kStandardTypes;
    }
}

KX_DBTYPENAME NamedType(const DeclaredType& declared) {
    KX_DBCOLUMN column;
    kxdbApplyDeclaredType(declared.name, column);
    return {std::string(declared.name), column.type, declared.hasLength, declared.hasDecimals};
}

}  // namespace

std::vector<KX_DBTYPENAME> kxvmDbTypeList(KX_TRANSACTION& transaction) {
    const KX_DBDIALECT::Kind database = kxvmDbDialect(transaction).kind;
    std::vector<KX_DBTYPENAME> types;
    std::ranges::transform(TypesOf(database), std::back_inserter(types), NamedType);
    if (database != KX_DBDIALECT::POSTGRES) return types;
    // Only here people make types of their own.
    for (const auto& row :
         kxdbCatalogRows(transaction,
                         "SELECT format_type(t.oid, NULL) FROM pg_type t JOIN pg_namespace n"
                         " ON n.oid = typnamespace WHERE typtype IN ('d', 'e')"
                         " AND nspname NOT IN ('pg_catalog', 'information_schema') ORDER BY 1"))
        types.push_back({.name = row[0]});
    return types;
}
