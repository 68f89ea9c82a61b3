#include "read.h"

#include "connection.h"
#include "sql_text.h"

#include <QLocale>
#include <QSqlDriver>
#include <QSqlError>
#include <QSqlField>
#include <QSqlRecord>
#include <QSqlResult>

#include <algorithm>
#include <span>

sqlite3_stmt* kxdbEmbeddedStatement(const QSqlQuery& query) {
    const QVariant handle = query.result()->handle();
    return *static_cast<sqlite3_stmt* const*>(handle.constData());
}

namespace {

bool IsPostgres(const QSqlQuery& query) {
    return query.driver()->dbmsType() == QSqlDriver::PostgreSQL;
}

bool IsMySql(const QSqlQuery& query) {
    return query.driver()->dbmsType() == QSqlDriver::MySqlServer;
}

bool BeginsWith(std::string_view sql, std::span<const std::string_view> beginnings) {
    const auto words = kxdbWords(sql);
    return !words.empty() && std::ranges::any_of(beginnings, [&](std::string_view word) {
        return kxdbIsSameWord(word, words.front());
    });
}

constexpr std::string_view kChanges[] = {"insert", "update", "delete", "replace", "merge"};

// The one server doesn't prepare what changes the database itself, nor calls; the other one's driver loses
// what a prepared call gives.
bool CanPrepare(const QSqlQuery& query, std::string_view sql) {
    constexpr std::string_view kReads[] = {"select", "with", "values", "table", "("};
    constexpr std::string_view kCalls[] = {"call", "set"};
    if (!IsPostgres(query)) return !IsMySql(query) || !BeginsWith(sql, kCalls);
    return BeginsWith(sql, kReads) || BeginsWith(sql, kChanges);
}

// That server's own texts come only with a statement that runs as a whole.
bool RunsWhole(const QSqlQuery& query, std::string_view sql) {
    return !CanPrepare(query, sql) || (IsMySql(query) && !BeginsWith(sql, kChanges));
}

// Variables may be set before a call, which gives nothing itself.
bool SkipSettings(QSqlQuery& query, std::string_view sql) {
    constexpr std::string_view kSettings[] = {"set"};
    return !BeginsWith(sql, kSettings) || query.nextResult() || !query.lastError().isValid();
}

// As the driver writes them for its database.
QString WithValues(const QSqlQuery& query, std::string_view sql) {
    QString text;
    int value = 0;
    std::size_t copied = 0;
    for (const std::string_view word : kxdbWords(sql)) {
        if (word != "?") continue;
        const std::size_t at = std::size_t(word.data() - sql.data());
        const QVariant bound = query.boundValue(value++);
        QSqlField field(QString(), bound.metaType());
        field.setValue(bound);
        const bool isReal = bound.typeId() == QMetaType::Double;  // of which it would lose digits
        text += QString::fromUtf8(sql.substr(copied, at - copied)) +
                (isReal ? QString::number(bound.toDouble(), 'g', QLocale::FloatingPointShortest)
                        : query.driver()->formatValue(field));
        copied = at + 1;
    }
    return text + QString::fromUtf8(sql.substr(copied));
}

}  // namespace

bool KX_DBREAD::prepare(const std::string& sql) {
    unprepared_ = RunsWhole(query_, sql) ? sql : std::string();
    return !CanPrepare(query_, sql) || query_.prepare(QString::fromStdString(sql));
}

void KX_DBREAD::bind(const KX_DBROW& values) {
    // That server finds out the type of a text by itself, but takes no number for a truth value.
    const bool asTexts = IsPostgres(query_);
    for (std::size_t i = 0; i < values.size(); ++i) {
        QVariant value = kxdbToVariant(values[i]);
        if (asTexts && !std::holds_alternative<KX_DBBYTES>(values[i]))
            value.convert(QMetaType(QMetaType::QString));
        query_.bindValue(int(i), value);
    }
}

bool KX_DBREAD::run(KX_DBERROR& error, const Exec& exec) {
    finish();
    const auto work = [&] {
        if (unprepared_.empty()) return query_.exec();
        return query_.exec(WithValues(query_, unprepared_)) && SkipSettings(query_, unprepared_);
    };
    if (!(exec ? exec(work) : work())) {
        error = kxdbErrorOf(query_.lastError());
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
    // The driver runs the embedded database into the first row at once.
    const bool atFirstRow = embedded_ && sqlite3_data_count(kxdbEmbeddedStatement(query_)) > 0;
    state_ = atFirstRow ? State::AtFirstRow : embedded_ ? State::Over : State::Running;
    return true;
}

bool KX_DBREAD::next(KX_DBERROR& error) {
    if (state_ == State::Over) return false;
    if (std::exchange(state_, State::Running) == State::AtFirstRow) return true;
    if (!embedded_) {
        if (rows_ ? rows_.next() : query_.next()) return true;
        if (!rows_ && query_.lastError().isValid()) error = kxdbErrorOf(query_.lastError());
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
    types_.clear();
    forms_.clear();
    rows_ = {};
    state_ = State::Over;
}
