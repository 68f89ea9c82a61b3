// Which stored procedures there are, and what they take and answer.
#include "catalog.h"
#include "connection.h"
#include "database/words.h"
#include "types.h"

namespace {

bool IsSystemOwner(const KX_DBCONNECTION& connection, const std::string& owner) {
    if (connection.isKind("QPSQL")) return owner == "information_schema" || owner == "pg_catalog";
    return kxdbIsOneOf(owner, {"information_schema", "mysql", "performance_schema", "sys"});
}

}  // namespace

// Databases with procedures list them in the standard's catalogue.
bool kxvmDbHasProcedures(KX_TRANSACTION& transaction) {
    if (!kxdbStart(transaction)) return false;
    kxdbCatalogRows(transaction, "SELECT routine_name FROM information_schema.routines WHERE 1 = 0");
    const bool has = transaction.errorCode == 0;
    kxdbClearError(transaction);
    return has;
}

KX_DBROUTINE kxdbRoutineOf(KX_TRANSACTION& transaction, const KX_DBTABLE& name) {
    const KX_DBCONNECTION& connection = *transaction.connection;
    const std::string& owner = name.owner.empty() ? connection.defaultOwner : name.owner;
    if (!connection.isKind("QPSQL")) return {name, false, IsSystemOwner(connection, owner)};
    // Without an owner PostgreSQL looks among its own first.
    const auto found = kxdbCatalogRows(transaction,
                                       "SELECT routine_schema, routine_type FROM information_schema.routines"
                                       " WHERE routine_name = ? AND CASE CAST(? AS text) WHEN '' THEN"
                                       " CAST(routine_schema AS name) = ANY (current_schemas(true))"
                                       " ELSE routine_schema = ? END ORDER BY routine_schema = 'pg_catalog',"
                                       " array_position(current_schemas(true), CAST(routine_schema AS name)),"
                                       " routine_type DESC NULLS LAST",
                                       {name.name, name.owner, name.owner});
    if (found.empty()) return {name, true, IsSystemOwner(connection, name.owner)};
    const std::string& first = found.front()[0];
    const bool isHidden = first != found.back()[0] && found.back()[0] == "pg_catalog";
    return {isHidden ? KX_DBTABLE{name.name, first} : name, found.front()[1] != "PROCEDURE",
            IsSystemOwner(connection, first)};
}

// Where only procedures can be called, functions give no rows.
std::vector<KX_DBPROCEDURE> kxvmDbProcedureList(KX_TRANSACTION& transaction) {
    std::vector<KX_DBPROCEDURE> procedures;
    if (!kxvmDbHasProcedures(transaction)) return procedures;
    const auto rows = kxdbCatalogRows(transaction,
                                      "SELECT routine_name, routine_schema, specific_name, routine_type"
                                      " FROM information_schema.routines"
                                      " ORDER BY routine_schema, routine_name");
    const bool hasFunctions = !transaction.connection->isKind("QMYSQL");
    for (const auto& row : rows)
        if (hasFunctions || row[3] == "PROCEDURE")
            procedures.push_back({row[0], row[1], 1, IsSystemOwner(*transaction.connection, row[1]), row[2]});
    return procedures;
}

std::vector<KX_DBPROCEDUREARG> kxvmDbProcedureArgs(KX_TRANSACTION& transaction,
                                                   const KX_DBPROCEDURE& procedure) {
    std::vector<KX_DBPROCEDUREARG> args;
    const auto rows = kxdbCatalogRows(transaction,
                                      "SELECT p.parameter_name, p.data_type, p.parameter_mode"
                                      " FROM information_schema.parameters p"
                                      " JOIN information_schema.routines r"
                                      " ON p.specific_schema = r.routine_schema"
                                      " AND p.specific_name = r.specific_name"
                                      " WHERE r.routine_schema = ? AND r.specific_name = ?"
                                      " AND p.ordinal_position > 0"
                                      " AND (p.parameter_mode <> 'OUT' OR r.routine_type = 'PROCEDURE')"
                                      " ORDER BY p.ordinal_position",
                                      {procedure.owner, procedure.specificName});
    for (const auto& row : rows) {
        KX_DBCOLUMN column;
        kxdbApplyDeclaredType(row[1], column);
        args.push_back({row[0], column.type, row[2] != "OUT", row[2] != "IN"});
    }
    return args;
}

std::vector<KX_DBPROCEDUREARG> kxdbArgumentsOf(
    KX_TRANSACTION& transaction, const KX_DBTABLE& name,
    const std::function<bool(const std::vector<KX_DBPROCEDUREARG>&)>& fits) {
    const auto rows = kxdbCatalogRows(transaction,
                                      "SELECT routine_schema, specific_name FROM information_schema.routines"
                                      " WHERE routine_name = ? AND routine_schema LIKE ?",
                                      {name.name, name.owner.empty() ? "%" : name.owner});
    std::vector<KX_DBPROCEDUREARG> found;
    for (const auto& row : rows) {
        const bool isOwn = row[0] == transaction.defaultOwner;
        const std::vector<KX_DBPROCEDUREARG> arguments =
            kxvmDbProcedureArgs(transaction, {.name = name.name, .owner = row[0], .specificName = row[1]});
        if (fits(arguments) && (found.empty() || isOwn)) found = arguments;
    }
    return found;
}

std::string kxvmDbProcedureSource(KX_TRANSACTION& transaction, const KX_DBPROCEDURE& procedure) {
    const auto rows = kxdbCatalogRows(transaction,
                                      "SELECT routine_definition FROM information_schema.routines"
                                      " WHERE routine_schema = ? AND specific_name = ?",
                                      {procedure.owner, procedure.specificName});
    return rows.empty() ? std::string() : rows[0][0];
}
