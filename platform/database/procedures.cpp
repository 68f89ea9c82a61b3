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

const std::vector<KX_DBPROCEDUREARG>& ArgumentsOf(KX_TRANSACTION& transaction, const std::string& procedure,
                                                  std::size_t count) {
    const auto [known, isNew] =
        transaction.connection->arguments.try_emplace(procedure + ',' + std::to_string(count));
    if (isNew) known->second = kxdbArgumentsOf(transaction, NameOf(procedure), count);
    return known->second;
}

struct Called {
    std::string settings;  // a statement of its own before the call
    std::vector<std::string> values;
};

// There only a variable can take an answer, also one that nobody waits for. All values move then, as their
// order tells which is which.
Called WithVariables(KX_TRANSACTION& transaction, const std::string& procedure,
                     const std::vector<std::string>& values) {
    if (values.empty()) return {};
    const std::vector<KX_DBPROCEDUREARG>& known = ArgumentsOf(transaction, procedure, values.size());
    const auto isVariable = [](const std::string& value) { return value.starts_with('@'); };
    bool mustMove = false;
    for (std::size_t i = 0; i < std::min(known.size(), values.size()); ++i)
        mustMove |= known[i].answers && !isVariable(values[i]);
    Called called{{}, values};
    if (!mustMove) return called;
    for (std::size_t i = 0; i < values.size(); ++i) {
        if (isVariable(values[i])) continue;
        called.values[i] = "@kx_value" + std::to_string(i);
        called.settings += (called.settings.empty() ? "SET " : ", ") + called.values[i] + " = " + values[i];
    }
    called.settings += "; ";
    return called;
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

bool Call(KX_TRANSACTION& transaction, const std::string& procedure,
          const std::vector<KX_DBARGUMENT>& arguments, KX_DBROW& answers) {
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

}  // namespace

std::string kxvmDbProcedureCall(KX_TRANSACTION& transaction, const std::string& procedure,
                                const std::vector<std::string>& values) {
    if (!transaction.connection) return {};
    const bool isMySql = transaction.connection->isKind("QMYSQL");
    const Called called = isMySql ? WithVariables(transaction, procedure, values) : Called{{}, values};
    std::string call = kxvmDbQuoteName(transaction, NameOf(procedure)) + '(';
    for (std::size_t i = 0; i < called.values.size(); ++i) call += (i ? ", " : "") + called.values[i];
    call += ')';
    if (transaction.connection->isKind("QODBC")) return "{CALL " + call + '}';
    return called.settings + (IsRead(transaction, procedure) ? "SELECT * FROM " : "CALL ") + call;
}

bool kxvmDbCall(KX_TRANSACTION& transaction, const std::string& procedure,
                const std::vector<KX_DBARGUMENT>& used, KX_DBROW& answers) {
    answers.clear();
    if (!kxdbStart(transaction)) return false;
    std::vector<KX_DBARGUMENT> arguments = used;
    if (std::ranges::any_of(used, &KX_DBARGUMENT::isUnused)) {
        const std::vector<KX_DBPROCEDUREARG>& known = ArgumentsOf(transaction, procedure, used.size());
        for (std::size_t i = 0; i < known.size(); ++i)
            if (used[i].isUnused) {
                arguments[i].takes = known[i].takes;
                arguments[i].answers = known[i].answers;
            }
    }
    if (!Call(transaction, procedure, arguments, answers)) return false;
    std::size_t next = 0;
    for (const KX_DBARGUMENT& argument : arguments) {
        if (!argument.answers || next == answers.size()) continue;
        if (argument.isUnused)
            answers.erase(answers.begin() + static_cast<std::ptrdiff_t>(next));
        else
            ++next;
    }
    return true;
}
