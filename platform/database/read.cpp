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
    checked_.reset();
    whole_.clear();
    types_.clear();
    singles_.clear();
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
        const bool isCall = isPostgres && kxdbIsSameWord(first, "call") && std::ranges::count(words, "?");
        return !isCall || checked_.emplace(*keeper_, dialect_).keep(query_, sql, error);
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
    if (keepWithSingles() || kept_->keep(query_, text_, error)) return true;
    keeper_->singles.erase(text_);  // its table may still come
    if (isSure || error.code != kUnknownColumn) return false;
    error = {};
    text_ = sql;
    return kept_->keep(query_, text_, error);
}

bool KX_DBREAD::keepWithSingles() {
    constexpr std::size_t kMostKnown = 1000;
    if (!isExact_ || dialect_.kind != KX_DBDIALECT::MYSQL) return false;
    auto& known = keeper_->singles;
    if (known.size() >= kMostKnown) known.clear();
    const auto [found, isNew] = known.try_emplace(text_);
    if (isNew) found->second = kxdbSinglesIn(*query_.driver(), text_, dialect_);
    KX_DBERROR refused;
    if (found->second.sql.empty() || !kept_->keep(query_, found->second.sql, refused)) return false;
    singles_ = found->second.columns;
    return true;
}

void KX_DBREAD::bind(const KX_DBROW& values) {
    if (embedded_) finish();  // SQLite reads the former ones where they stand
    if (embedded_ || kept_ || !whole_.empty()) {
        values_ = values;
        return;
    }
    for (std::size_t i = 0; i < values.size(); ++i) query_.bindValue(int(i), kxdbToVariant(values[i]));
}

namespace {

int Bind(sqlite3_stmt* statement, int place, const KX_DBVALUE& value) {
    if (const auto* text = std::get_if<std::string>(&value))
        return sqlite3_bind_text64(statement, place, text->data(), text->size(), SQLITE_STATIC, SQLITE_UTF8);
    if (const auto* bytes = std::get_if<KX_DBBYTES>(&value))
        return sqlite3_bind_blob64(statement, place, bytes->data.data(), bytes->data.size(), SQLITE_STATIC);
    if (const auto* whole = std::get_if<std::int64_t>(&value))
        return sqlite3_bind_int64(statement, place, *whole);
    if (const auto* real = std::get_if<double>(&value)) return sqlite3_bind_double(statement, place, *real);
    return sqlite3_bind_null(statement, place);
}

KX_DBERROR EmbeddedError(sqlite3_stmt* statement, int code) {
    if (code == SQLITE_TOOBIG) return {code, kDbTooLong};
    const QString text = QString::fromUtf8(sqlite3_errmsg(sqlite3_db_handle(statement)));
    return kxdbErrorOf({{}, text, QSqlError::StatementError, QString::number(code)});
}

}  // namespace

// Into the first row at once. The driver would describe and convert it each time.
bool KX_DBREAD::runEmbedded(KX_DBERROR& error) {
    sqlite3_stmt* const statement = kxdbEmbeddedStatement(query_);
    int place = 0, refused = SQLITE_OK;
    for (const KX_DBVALUE& value : values_)
        if (!refused) refused = Bind(statement, ++place, value);
    if (refused) error = EmbeddedError(statement, refused);
    state_ = refused ? State::Over : State::Running;
    if (next(error)) state_ = State::AtFirstRow;
    if (int(types_.size()) != sqlite3_column_count(statement)) describe();
    return !error.code;
}

void KX_DBREAD::describe() {
    types_.clear();
    for (const KX_DBCOLUMN& column : kxdbColumnsOf(query_, embedded_)) types_.push_back(column.type);
}

bool KX_DBREAD::execute() {
    if (kept_) return kept_->run(query_, values_);
    if (whole_.empty()) return query_.exec();
    const auto write = [&](std::size_t place) -> std::string {
        if (place >= values_.size()) return "NULL";
        return checked_ ? checked_->written(query_, values_, place) : kxdbLiteral(values_[place], dialect_);
    };
    return query_.exec(QString::fromStdString(kxdbWithValues(whole_, dialect_, write)));
}

bool KX_DBREAD::run(KX_DBERROR& error) {
    finish();
    if (embedded_) return runEmbedded(error);
    if (!execute()) {
        error = kxdbErrorOf(query_.lastError());
        return false;
    }
    for (int result = 1; result < result_; ++result)
        if (!query_.nextResult() || !query_.isSelect()) {
            error = {-1, "The procedure has no result " + std::to_string(result_) + '.'};
            return false;
        }
    describe();
    if (query_.isSelect()) rows_ = KX_DBSERVERROWS(query_);
    if (rows_) findForms();
    types_.resize(types_.size() - singles_.size());
    state_ = State::Running;
    return true;
}

void KX_DBREAD::findForms() {
    const QSqlRecord record = query_.record();
    const int columns = record.count() - int(singles_.size());
    for (int i = 0; i < columns; ++i) {
        forms_.push_back(kxdbFormOf(record.field(i), query_.driver()->dbmsType(), types_[std::size_t(i)]));
        places_.push_back(i);
    }
    for (std::size_t i = 0; i < singles_.size(); ++i) {
        const auto column = std::size_t(singles_[i]);
        if (types_[column] != KXDB_REAL) continue;  // any more
        forms_[column] = KX_DBFORM::SINGLE;
        places_[column] = columns + int(i);
    }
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
        if (answer != SQLITE_DONE) error = EmbeddedError(statement, answer);
    }
    finish();
    return false;
}

bool KX_DBREAD::hasLongValue() const {
    for (std::size_t i = 0; i < forms_.size(); ++i)
        if (const auto text = rows_.cell(places_[i]); text && text->size() > kDbLongestValue) return true;
    return false;
}

int KX_DBREAD::rowsAffected() const {
    return embedded_ ? sqlite3_changes(sqlite3_db_handle(kxdbEmbeddedStatement(query_)))
                     : std::max(query_.numRowsAffected(), 0);
}

void KX_DBREAD::finish() {
    query_.finish();
    if (embedded_) sqlite3_reset(kxdbEmbeddedStatement(query_));
    forms_.clear();
    places_.clear();
    rows_ = {};
    state_ = State::Over;
}
