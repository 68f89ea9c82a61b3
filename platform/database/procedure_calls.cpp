// Calling stored procedures, each server in its own way.
#include "ascii/ascii.h"
#include "connection.h"
#include "database/quoting.h"
#include "database/writing.h"
#include "lasting.h"

#include <algorithm>
#include <map>
#include <numeric>

namespace {

constexpr const char* kNotCalled = "The server's own procedures can't be called here.";

KX_DBTABLE NameOf(const std::string& procedure) {
    return kxvmDbTableIn(procedure.substr(0, procedure.find(';')));
}

// Calls come with objects, which may be anybody's. Null, and the transaction tells why: it may not be called.
const KX_DBROUTINE* RoutineOf(KX_TRANSACTION& transaction, const std::string& procedure) {
    KX_DBCONNECTION& connection = *transaction.connection;
    if (!connection.inTransaction) connection.routines.clear();
    const auto [known, isNew] = connection.routines.try_emplace(procedure);
    kxdbClearError(transaction);
    if (isNew) known->second = kxdbRoutineOf(transaction, NameOf(procedure));
    if (transaction.errorCode) {
        connection.routines.erase(known);
        return nullptr;
    }
    const KX_DBROUTINE& routine = known->second;
    if (!routine.isServersOwn && !kxdbIsLasting(routine.name.name, connection.dialect)) return &routine;
    kxdbFail(transaction, kNotCalled);
    return nullptr;
}

using Names = std::vector<std::string>;
using Declared = std::vector<KX_DBPROCEDUREARG>;

// "@label" and "LABEL" are one argument.
std::string PlainName(std::string_view name) {
    std::string plain(name.substr(name.starts_with('@')));
    std::ranges::transform(plain, plain.begin(), ascii::toLower);
    return plain;
}

// None where the server itself has to find the procedure.
const Declared& ArgumentsOf(KX_TRANSACTION& transaction, const std::string& procedure, const Names& names) {
    KX_DBCONNECTION& connection = *transaction.connection;
    if (!connection.inTransaction) connection.arguments.clear();
    std::string key = procedure;
    for (const std::string& name : names) key += ',' + name;
    const auto [known, isNew] = connection.arguments.try_emplace(key);
    const auto fits = [&](const Declared& declared) {
        const auto isKnown = [&](const std::string& name) {
            const auto nameOf = [](const KX_DBPROCEDUREARG& argument) { return PlainName(argument.name); };
            return name.empty() || std::ranges::count(declared, name, nameOf);
        };
        // Only PostgreSQL has several procedures of one name.
        return declared.size() == names.size() &&
               (connection.isKind("QMYSQL") || std::ranges::all_of(names, isKnown));
    };
    if (isNew) known->second = kxdbArgumentsOf(transaction, NameOf(procedure), fits);
    return known->second;
}

// The values' places in the order in which the procedure takes them. Nothing, and the transaction tells why,
// when it has no argument of a name.
std::optional<std::vector<std::size_t>> OrderOf(KX_TRANSACTION& transaction, const Declared& declared,
                                                const Names& names) {
    std::vector<std::size_t> order;
    std::vector<bool> isUsed(names.size());
    for (const KX_DBPROCEDUREARG& argument : declared) {
        const auto named = std::ranges::find(names, PlainName(argument.name));
        order.push_back(static_cast<std::size_t>(named - names.begin()));
        if (named != names.end() && !named->empty()) isUsed[order.back()] = true;
    }
    for (std::size_t i = 0; i < names.size(); ++i)
        if (!names[i].empty() && !isUsed[i]) {
            kxdbFail(transaction, KX_DBERROR{-1, "The procedure has no argument \"" + names[i] +
                                                     "\", or has it already."});
            return std::nullopt;
        }
    for (std::size_t& place : order)
        if (place == names.size() || !isUsed[place]) {
            place = static_cast<std::size_t>(std::ranges::find(isUsed, false) - isUsed.begin());
            isUsed[place] = true;
        }
    return order;
}

template <class Value>
struct Arranged {
    std::vector<Value> values;
    std::vector<std::size_t> order;  // where they stood
    Declared declared;               // of each; empty when nobody knows
};

// As the procedure takes them. Nothing, and the transaction tells why, when it doesn't.
template <class Value>
std::optional<Arranged<Value>> Arrange(KX_TRANSACTION& transaction, const std::string& procedure,
                                       const std::vector<Value>& values) {
    Names names;
    for (const Value& value : values) names.push_back(PlainName(value.name));
    Arranged<Value> arranged{values, std::vector<std::size_t>(values.size()), {}};
    std::iota(arranged.order.begin(), arranged.order.end(), 0);
    if (transaction.connection->embedded()) return arranged;
    arranged.declared = ArgumentsOf(transaction, procedure, names);
    if (!arranged.declared.empty()) {
        auto order = OrderOf(transaction, arranged.declared, names);
        if (!order) return std::nullopt;
        arranged.order = std::move(*order);
    }
    const bool areNamed = !std::ranges::count(names, std::string());
    for (std::size_t i = 0; i < values.size(); ++i) {
        Value& value = arranged.values[i] = values[arranged.order[i]];
        value.name = !areNamed ? "" : arranged.declared.empty() ? names[i] : arranged.declared[i].name;
    }
    return arranged;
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

std::string CallText(KX_TRANSACTION& transaction, const KX_DBROUTINE& routine,
                     const std::vector<KX_DBPASSED>& values) {
    const bool takesNames = transaction.connection->isKind("QPSQL");
    std::string call = kxvmDbQuoteName(transaction, routine.name) + '(';
    for (const KX_DBPASSED& passed : values) {
        call += &passed == values.data() ? "" : ", ";
        if (takesNames && !passed.name.empty()) call += kxvmDbQuoteName(transaction, passed.name) + " => ";
        call += passed.value;
    }
    call += ')';
    if (transaction.connection->isKind("QODBC")) return "{CALL " + call + '}';
    return (routine.isFunction ? "SELECT * FROM " : "CALL ") + call;
}

bool Call(KX_TRANSACTION& transaction, const std::string& procedure,
          const std::vector<KX_DBARGUMENT>& arguments, KX_DBROW& answers) {
    const bool hasAnswers = std::ranges::any_of(arguments, &KX_DBARGUMENT::answers);
    const KX_DBROUTINE* const routine = RoutineOf(transaction, procedure);
    if (!routine) return false;
    KX_DBROW values;
    std::vector<KX_DBPASSED> passed;
    for (const KX_DBARGUMENT& argument : arguments) {
        if (!argument.takes && routine->isFunction) continue;
        values.push_back(argument.value);
        passed.push_back({argument.name, "?"});
    }
    if (!Execute(transaction, CallText(transaction, *routine, passed), values)) return false;
    if (hasAnswers && transaction.connection->isKind("QMYSQL"))
        return FetchVariables(transaction, arguments, answers);
    if (!hasAnswers || kxvmDbFetch(transaction, answers)) return true;
    return transaction.errorCode == 0;
}

}  // namespace

std::string kxvmDbProcedureCall(KX_TRANSACTION& transaction, const std::string& procedure,
                                const std::vector<KX_DBPASSED>& values) {
    const KX_DBROUTINE* const routine = transaction.connection ? RoutineOf(transaction, procedure) : nullptr;
    const auto arranged = routine ? Arrange(transaction, procedure, values) : std::nullopt;
    return arranged ? CallText(transaction, *routine, arranged->values) : std::string();
}

bool kxvmDbCall(KX_TRANSACTION& transaction, const std::string& procedure,
                const std::vector<KX_DBARGUMENT>& used, KX_DBROW& answers) {
    answers.clear();
    if (!kxdbStart(transaction)) return false;
    // What it would run comes from the rows of an object.
    if (kxdbRunsText(NameOf(procedure).name, transaction.connection->dialect))
        return kxdbFail(transaction, kNotCalled);
    auto arranged = Arrange(transaction, procedure, used);
    if (!arranged) return false;
    std::vector<KX_DBARGUMENT>& arguments = arranged->values;
    if (std::ranges::any_of(arguments, &KX_DBARGUMENT::isUnused))
        for (std::size_t i = 0; i < arranged->declared.size(); ++i)
            if (arguments[i].isUnused) {
                arguments[i].takes = arranged->declared[i].takes;
                arguments[i].answers = arranged->declared[i].answers;
            }
    KX_DBROW found;
    if (!Call(transaction, procedure, arguments, found)) return false;
    std::map<std::size_t, KX_DBVALUE> byArgument;
    for (std::size_t i = 0, next = 0; i < arguments.size() && next < found.size(); ++i) {
        if (!arguments[i].answers) continue;
        if (!arguments[i].isUnused) byArgument.emplace(arranged->order[i], std::move(found[next]));
        ++next;
    }
    for (auto& [place, value] : byArgument) answers.push_back(std::move(value));
    return true;
}
