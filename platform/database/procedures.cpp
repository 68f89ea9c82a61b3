// Calling stored procedures, each server in its own way.
#include "connection.h"
#include "database/quoting.h"
#include "database/writing.h"

#include <algorithm>

namespace {

KX_DBTABLE NameOf(const std::string& procedure) {
    return kxvmDbTableIn(procedure.substr(0, procedure.find(';')));
}

// Whether it is a function, which is read like a table. Only one of the servers has both.
bool IsRead(KX_TRANSACTION& transaction, const std::string& procedure) {
    KX_DBCONNECTION& connection = *transaction.connection;
    if (!connection.isKind("QPSQL")) return false;
    const auto [known, isNew] = connection.functions.try_emplace(procedure);
    if (isNew) known->second = !kxdbIsProcedure(transaction, NameOf(procedure));
    return known->second;
}

bool Execute(KX_TRANSACTION& transaction, const std::string& sql, const KX_DBROW& values) {
    return kxvmDbPrepare(transaction, sql) && kxvmDbExecute(transaction, values);
}

// There only variables can take an answer.
bool CallWithVariables(KX_TRANSACTION& transaction, const std::string& procedure,
                       const std::vector<KX_DBARGUMENT>& arguments, KX_DBROW& answers) {
    std::vector<std::string> places;
    std::string settings, variables;
    KX_DBROW passed, kept;
    for (const KX_DBARGUMENT& argument : arguments) {
        if (!argument.answers) {
            places.push_back("?");
            passed.push_back(argument.value);
            continue;
        }
        const std::string name = "@kx_answer" + std::to_string(places.size());
        places.push_back(name);
        settings += (settings.empty() ? "SET " : ", ") + name + " = ?";
        variables += (variables.empty() ? "SELECT " : ", ") + name;
        kept.push_back(argument.value);
    }
    return Execute(transaction, settings, kept) &&
           Execute(transaction, kxvmDbProcedureCall(transaction, procedure, places), passed) &&
           Execute(transaction, variables, {}) && kxvmDbFetch(transaction, answers);
}

}  // namespace

std::string kxvmDbProcedureCall(KX_TRANSACTION& transaction, const std::string& procedure,
                                const std::vector<std::string>& values) {
    if (!transaction.connection) return {};
    std::string call = kxvmDbQuoteName(transaction, NameOf(procedure)) + '(';
    for (std::size_t i = 0; i < values.size(); ++i) call += (i ? ", " : "") + values[i];
    call += ')';
    if (transaction.connection->isKind("QODBC")) return "{CALL " + call + '}';
    return (IsRead(transaction, procedure) ? "SELECT * FROM " : "CALL ") + call;
}

bool kxvmDbCall(KX_TRANSACTION& transaction, const std::string& procedure,
                const std::vector<KX_DBARGUMENT>& arguments, KX_DBROW& answers) {
    answers.clear();
    if (!kxdbStart(transaction)) return false;
    const bool hasAnswers = std::ranges::any_of(arguments, &KX_DBARGUMENT::answers);
    if (hasAnswers && transaction.connection->isKind("QMYSQL"))
        return CallWithVariables(transaction, procedure, arguments, answers);
    const bool takesOnlyValues = IsRead(transaction, procedure);
    KX_DBROW values;
    for (const KX_DBARGUMENT& argument : arguments)
        if (argument.takes || !takesOnlyValues) values.push_back(argument.value);
    const std::vector<std::string> places(values.size(), "?");
    if (!Execute(transaction, kxvmDbProcedureCall(transaction, procedure, places), values)) return false;
    if (!hasAnswers || kxvmDbFetch(transaction, answers)) return true;
    return transaction.errorCode == 0;
}
