#include "read.h"

#include "connection.h"
#include "database/words.h"
#include "requoting.h"

#include <QSqlDriver>
#include <QSqlError>
#include <QSqlField>
#include <QSqlRecord>
#include <QSqlResult>

#include <algorithm>
#include <utility>

sqlite3_stmt* kxdbEmbeddedStatement(const QSqlQuery& query) {
    const QVariant handle = query.result()->handle();
    return *static_cast<sqlite3_stmt* const*>(handle.constData());
}

KX_DBREAD::KX_DBREAD(const KX_DBCONNECTION& connection)
    : query_(kxdbNewQuery(connection)),
      embedded_(connection.embedded()),
      dialect_(connection.dialect),
      keeper_(connection.keeper) {}

// SQLite's driver would take what it finds in comments for values, and fall over them.
static std::string WithoutComments(const std::vector<std::string_view>& words) {
    std::string text;
    const char* end = nullptr;
    for (const std::string_view word : words) {
        if (end && (end != word.data() || text.back() == '?')) text += ' ';
        text += word;
        end = word.data() + word.size();
    }
    return text;
}

// Servers keep what they answer to. MariaDB's driver prepares other changes, which it then runs in one go;
// what PostgreSQL can't keep runs as a whole.
bool KX_DBREAD::prepare(const std::string& sql, KX_DBERROR& error) {
    kept_.reset();
    whole_.clear();
    const auto words = kxdbWords(sql, dialect_);
    const std::string_view first = words.empty() ? std::string_view() : words.front();
    const bool isChange = kxdbIsOneOf(first, {"insert", "update", "delete", "replace", "merge"});
    const bool isPostgres = dialect_.kind == KX_DBDIALECT::POSTGRES;
    const bool isMySql = dialect_.kind == KX_DBDIALECT::MYSQL;
    if ((isPostgres || isMySql) && kxdbBeginsRead(words)) return keepRead(sql, error);
    const auto isReturning = [](std::string_view word) { return kxdbIsSameWord(word, "returning"); };
    const bool answers = kxdbIsSameWord(first, "call") || std::ranges::any_of(words, isReturning);
    if ((isPostgres && isChange) || (isMySql && answers))
        return kept_.emplace(*keeper_, dialect_).keep(query_, sql, error);
    if (isPostgres || (isMySql && !isChange)) {
        whole_ = sql;
        return true;
    }
    if (!query_.prepare(QString::fromStdString(embedded_ ? WithoutComments(words) : sql))) {
        error = kxdbErrorOf(query_.lastError());
        return false;
    }
    // SQLite knows other forms of values, which nobody gives.
    const bool isKnown =
        !embedded_ || std::size_t(sqlite3_bind_parameter_count(kxdbEmbeddedStatement(query_))) ==
                          std::size_t(std::ranges::count(words, "?"));
    if (!isKnown) error = {-1, "The statement wants a value that isn't a retrieval argument."};
    return isKnown;
}

bool KX_DBREAD::keepRead(const std::string& sql, KX_DBERROR& error) {
    constexpr int kUnknownColumn = 1054;
    auto [own, isSure] = kxdbInOwnQuotes(sql, dialect_);
    text_ = std::move(own);
    kept_.emplace(*keeper_, dialect_);
    if (kept_->keep(query_, text_, error)) return true;
    if (isSure || error.code != kUnknownColumn) return false;
    error = {};
    text_ = sql;
    return kept_->keep(query_, text_, error);
}

void KX_DBREAD::bind(const KX_DBROW& values) {
    if (kept_ || !whole_.empty()) {
        values_ = values;
        return;
    }
    for (std::size_t i = 0; i < values.size(); ++i) query_.bindValue(int(i), kxdbToVariant(values[i]));
}

bool KX_DBREAD::execute() {
    if (kept_) return kept_->run(query_, values_);
    if (whole_.empty()) return query_.exec();
    const auto write = [&](std::size_t place) {
        return place < values_.size() ? kxdbLiteral(values_[place], dialect_) : "NULL";
    };
    return query_.exec(QString::fromStdString(kxdbWithValues(whole_, dialect_, write)));
}

bool KX_DBREAD::run(KX_DBERROR& error) {
    finish();
    if (!execute()) {
        error = kxdbErrorOf(query_.lastError());
        if (embedded_ && error.code == SQLITE_TOOBIG) error.text = kDbTooLong;
        return false;
    }
    for (int result = 1; result < result_; ++result)
        if (!query_.nextResult() || !query_.isSelect()) {
            error = {-1, "The procedure has no result " + std::to_string(result_) + '.'};
            return false;
        }
    if (query_.isSelect())
        for (const KX_DBCOLUMN& column : kxdbColumnsOf(query_, embedded_)) types_.push_back(column.type);
    if (!embedded_ && query_.isSelect()) rows_ = KX_DBSERVERROWS(query_);
    if (rows_) {
        const QSqlRecord record = query_.record();
        for (int i = 0; i < record.count(); ++i)
            forms_.push_back(
                kxdbFormOf(record.field(i), query_.driver()->dbmsType(), types_[std::size_t(i)]));
    }
    // The driver runs SQLite into the first row at once.
    const bool atFirstRow = embedded_ && sqlite3_data_count(kxdbEmbeddedStatement(query_)) > 0;
    state_ = atFirstRow ? State::AtFirstRow : embedded_ ? State::Over : State::Running;
    return true;
}

bool KX_DBREAD::next(KX_DBERROR& error) {
    if (state_ == State::Over) return false;
    if (std::exchange(state_, State::Running) == State::AtFirstRow) return true;
    if (rows_) {
        if (rows_.next()) {
            if (!hasLongValue()) return true;
            error = {-1, kDbTooLong};
        }
    } else if (!embedded_) {
        if (query_.next()) return true;
        if (query_.lastError().isValid()) error = kxdbErrorOf(query_.lastError());
    } else {
        sqlite3_stmt* const statement = kxdbEmbeddedStatement(query_);
        const int answer = sqlite3_step(statement);
        if (answer == SQLITE_ROW) return true;
        const bool isTooLong = answer == SQLITE_TOOBIG;
        if (answer != SQLITE_DONE)
            error = {answer, isTooLong ? kDbTooLong : sqlite3_errmsg(sqlite3_db_handle(statement))};
    }
    finish();
    return false;
}

bool KX_DBREAD::hasLongValue() const {
    for (std::size_t i = 0; i < forms_.size(); ++i)
        if (const auto text = rows_.cell(int(i)); text && text->size() > kDbLongestValue) return true;
    return false;
}

void KX_DBREAD::finish() {
    query_.finish();
    types_.clear();
    forms_.clear();
    rows_ = {};
    state_ = State::Over;
}
