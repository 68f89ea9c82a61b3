#include "control/data/statement_queue.h"

#include <span>
#include <utility>

namespace control {

bool StatementQueue::runLater(Statement statement, Take take) {
    constexpr std::size_t kTogether = 200;
    const bool fits =
        waiting_.empty() || (statement.sql == waiting_.front().sql && waiting_.size() < kTogether);
    if (!fits && !runWaiting()) return false;
    take_ = std::move(take);
    waiting_.push_back(std::move(statement));
    return true;
}

bool StatementQueue::runWaiting() {
    std::vector<Statement> statements = std::exchange(waiting_, {});
    if (statements.empty()) return true;
    failed_ = statements.front().row;
    std::vector<KX_DBROW> values;
    for (Statement& statement : statements) values.push_back(std::move(statement.values));
    std::vector<KX_DBOUTCOME> outcomes;
    for (std::size_t done = 0; done < statements.size();) {
        if (!prepare(statements.front().sql))
            return false;  // others may have run for what became of the last
        const bool ran = kxvmDbExecuteSome(writing_.transaction, std::span(values).subspan(done), outcomes);
        const char* const reason = writing_.whyOver();
        if (reason && !keepsRows_) return refuse(reason);
        for (const KX_DBOUTCOME& outcome : outcomes) {
            failed_ = statements[done].row;
            if (!take_(statements[done++], outcome)) return false;
        }
        if (reason) return refuse(reason);
        if (!ran) {
            failed_ = statements[done].row;
            return false;
        }
    }
    return true;
}

bool StatementQueue::run(const std::string& sql, const KX_DBROW& values) {
    if (!prepare(sql) || !kxvmDbExecute(writing_.transaction, values)) return false;
    const char* const reason = writing_.whyOver();
    return !reason || keepsRows_ || refuse(reason);
}

bool StatementQueue::refuse(std::string reason) {
    writing_.transaction.errorCode = -1;
    writing_.transaction.errorText = std::move(reason);
    return false;
}

bool StatementQueue::prepare(const std::string& sql) {
    if (sql != prepared_ && !kxvmDbPrepare(writing_.transaction, sql)) return false;
    prepared_ = sql;
    return true;
}

}  // namespace control
