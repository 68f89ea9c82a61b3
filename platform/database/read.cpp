#include "read.h"

#include "connection.h"

#include <QSqlError>
#include <QSqlResult>

sqlite3_stmt* kxdbEmbeddedStatement(const QSqlQuery& query) {
    const QVariant handle = query.result()->handle();
    return *static_cast<sqlite3_stmt* const*>(handle.constData());
}

bool KX_DBREAD::run(KX_DBERROR& error) {
    finish();
    if (!query_.exec()) {
        error = kxdbErrorOf(query_.lastError());
        return false;
    }
    if (query_.isSelect()) decimals_ = kxdbDecimals(query_, embedded_);
    // The driver runs the embedded database into the first row at once.
    const bool atFirstRow = embedded_ && sqlite3_data_count(kxdbEmbeddedStatement(query_)) > 0;
    state_ = atFirstRow ? State::AtFirstRow : embedded_ ? State::Over : State::Running;
    return true;
}

bool KX_DBREAD::next(KX_DBERROR& error) {
    if (state_ == State::Over) return false;
    if (std::exchange(state_, State::Running) == State::AtFirstRow) return true;
    if (!embedded_) {
        if (query_.next()) return true;
        if (query_.lastError().isValid()) error = kxdbErrorOf(query_.lastError());
    } else {
        sqlite3_stmt* const statement = kxdbEmbeddedStatement(query_);
        const int answer = sqlite3_step(statement);
        if (answer == SQLITE_ROW) return true;
        if (answer != SQLITE_DONE) error = {answer, sqlite3_errmsg(sqlite3_db_handle(statement))};
    }
    finish();
    return false;
}

void KX_DBREAD::finish() {
    query_.finish();
    decimals_.clear();
    state_ = State::Over;
}
