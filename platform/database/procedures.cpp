// Calling stored procedures, each server in its own way.
#include "connection.h"
#include "database/quoting.h"
#include "database/writing.h"
#include "lasting.h"

#include <algorithm>

namespace {

KX_DBTABLE NameOf(const std::string& procedure) {
    return kxvmDbTableIn(procedure.substr(0, procedure.find(';')));
}

// Calls come with objects, which may be anybody's. Null, and the transaction tells why: it may not be called.
const KX_DBROUTINE* RoutineOf(KX_TRANSACTION& transaction, const std::string& procedure) {
    KX_DBCONNECTION& connection = *transaction.connection;
    const auto [known, isNew] = connection.routines.try_emplace(procedure);
    kxdbClearError(transaction);
    if (isNew) known->second = kxdbRoutineOf(transaction, NameOf(procedure));
    if (transaction.errorCode) {
        connection.routines.erase(known);
        return nullptr;
    }
    const KX_DBROUTINE& routine = known->second;
    if (!routine.isServersOwn && !kxdbIsLasting(routine.name.name, connection.dialect)) return &routine;
    kxdbFail(transaction, "The server's own procedures can't be called here.");
    return nullptr;
}

const std::vector<KX_DBPROCEDUREARG>& ArgumentsOf(KX_TRANSACTION& transaction, const std::string& procedure,
                                                  std::size_t count) {
    const auto [known, isNew] =
        transaction.connection->arguments.try_emplace(procedure + ',' + std::to_string(count));
    if (isNew) known->second = kxdbArgumentsOf(transaction, NameOf(procedure), count);
    return known->second;
}

bool Execute(KX_TRANSACTION& transaction, const std::string& sql, const KX_DBROW& values) {
    return kxvmDbPrepare(transaction, sql) && kxvmDbExecute(transaction, values);
}

// MariaDB leaves the answers in the variables in which the values came.
bool FetchVariables(KX_TRANSACTION& transaction, const std::vector<KX_DBARGUMENT>& arguments,
                    KX_DBROW& answers) {
    std::string sql;
    for (std::size_t i = 0; i < arguments.size(); ++i)
        if (arguments[i].answers) sql += (sql.empty() ? "SELECT " : ", ") + kxdbVariable(i);
    return Execute(transaction, sql, {}) && kxvmDbFetch(transaction, answers);
}

bool Call(KX_TRANSACTION& transaction, const std::string& procedure,
          const std::vector<KX_DBARGUMENT>& arguments, KX_DBROW& answers) {
    const bool hasAnswers = std::ranges::any_of(arguments, &KX_DBARGUMENT::answers);
    const KX_DBROUTINE* const routine = RoutineOf(transaction, procedure);
    if (!routine) return false;
    KX_DBROW values;
    for (const KX_DBARGUMENT& argument : arguments)
        if (argument.takes || !routine->isFunction) values.push_back(argument.value);
    const std::vector<std::string> places(values.size(), "?");
    if (!Execute(transaction, kxvmDbProcedureCall(transaction, procedure, places), values)) return false;
    if (hasAnswers && transaction.connection->isKind("QMYSQL"))
        return FetchVariables(transaction, arguments, answers);
    if (!hasAnswers || kxvmDbFetch(transaction, answers)) return true;
    return transaction.errorCode == 0;
}

}  // namespace

std::string kxvmDbProcedureCall(KX_TRANSACTION& transaction, const std::string& procedure,
                                const std::vector<std::string>& values) {
    const KX_DBROUTINE* const routine = transaction.connection ? RoutineOf(transaction, procedure) : nullptr;
    if (!routine) return {};
    std::string call = kxvmDbQuoteName(transaction, routine->name) + '(';
    for (std::size_t i = 0; i < values.size(); ++i) call += (i ? ", " : "") + values[i];
    call += ')';
    if (transaction.connection->isKind("QODBC")) return "{CALL " + call + '}';
    return (routine->isFunction ? "SELECT * FROM " : "CALL ") + call;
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
