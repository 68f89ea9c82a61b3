// Runs the statements that save rows. Those with the same text wait for each other: a server does them much
// faster together.
#pragma once

#include <functional>

#include "database/writing.h"
#include "engine/rows/rows.h"

namespace control {

class StatementQueue {
  public:
    struct Statement {
        zve::RowId row;
        std::string sql;
        KX_DBROW values;
    };
    // What becomes of an outcome; false ends the work.
    using Take = std::function<bool(const Statement& statement, const KX_DBOUTCOME& outcome)>;

    // A table that keeps its rows has what is written, whatever becomes of the transaction.
    StatementQueue(KX_DBWRITING& writing, bool keepsRows) : writing_(writing), keepsRows_(keepsRows) {}

    // Statements with the same text have the same `take`.
    bool runLater(Statement statement, Take take);
    bool runWaiting();
    void dropWaiting() { waiting_.clear(); }
    zve::RowId failed() const { return failed_; }  // at which the waiting ones ended

    bool run(const std::string& sql, const KX_DBROW& values);  // at once, before those that wait
    bool refuse(std::string reason);                           // always false: the transaction tells why
    void otherRan() { prepared_.clear(); }                     // on the same connection

  private:
    bool prepare(const std::string& sql);

    KX_DBWRITING& writing_;
    const bool keepsRows_;
    std::string prepared_;
    std::vector<Statement> waiting_;
    Take take_;
    zve::RowId failed_{};
};

}  // namespace control
