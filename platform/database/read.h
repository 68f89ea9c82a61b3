// A statement that runs and gives rows: the transaction's own, or a cursor's.
#pragma once

#include "database/cursor.h"
#include "kept_statement.h"
#include "server_rows.h"
#include "types.h"

#include <QSqlQuery>

#include <optional>

#include <sqlite3.h>

struct KX_DBCONNECTION;

struct KX_DBBLOB {
    std::string_view bytes;
};

class KX_DBREAD {
  public:
    KX_DBREAD() = default;
    explicit KX_DBREAD(const KX_DBCONNECTION& connection);

    QSqlQuery& query() { return query_; }
    // For whoever wants the rows, and not only to know which columns they have: it may ask for others.
    void tellExactly() { isExact_ = true; }
    bool prepare(const std::string& sql, KX_DBERROR& error);
    // What was prepared on a server: names may have got other quotes.
    const std::string& text() const { return text_; }
    void bind(const KX_DBROW& values);
    void choose(int result) { result_ = result; }  // of several ones, from 1
    bool run(KX_DBERROR& error);
    bool next(KX_DBERROR& error);  // true on a row; false at the end and on an error
    void finish();                 // gives up the rows that are left, and the hold on their tables

    // Calls `take` with each cell of the row: a std::monostate, std::int64_t, double, std::string_view or
    // KX_DBBLOB.
    template <typename Take>
    void eachCell(Take take) const {
        embedded_ ? eachEmbeddedCell(take) : rows_ ? eachServerCell(take) : eachDriverCell(take);
    }
    const std::vector<KX_DBTYPE>& types() const { return types_; }
    int rowsAffected() const;  // by a statement that changes some

  private:
    enum class State { Over, AtFirstRow, Running };
    bool keepRead(const std::string& sql, KX_DBERROR& error);
    bool keepWithSingles();
    void findForms();
    bool execute();
    bool runEmbedded(KX_DBERROR& error);
    void describe();
    bool hasLongValue() const;

    template <typename Take>
    void eachEmbeddedCell(Take& take) const;
    template <typename Take>
    void eachServerCell(Take& take) const;
    template <typename Take>
    void eachDriverCell(Take& take) const;

    QSqlQuery query_;
    bool embedded_ = false;
    State state_ = State::Over;
    std::vector<KX_DBTYPE> types_;  // of the columns
    std::vector<KX_DBFORM> forms_;  // of their values, where the server's own texts are read
    std::vector<int> places_;       // where these stand in the server's row
    std::vector<int> singles_;      // see KX_DBSINGLES
    bool isExact_ = false;
    KX_DBSERVERROWS rows_;
    int result_ = 1;
    KX_DBDIALECT dialect_;
    KX_DBKEEPER keeper_;
    KX_DBROW values_;
    std::optional<KX_DBKEPT> kept_;  // by the server itself
    std::string text_;
    std::string whole_;                 // it can't be prepared
    std::optional<KX_DBKEPT> checked_;  // that one, for the types of its values
};

// The driver's statement, for questions to SQLite itself: that is much faster.
sqlite3_stmt* kxdbEmbeddedStatement(const QSqlQuery& query);

template <typename Take>
void KX_DBREAD::eachEmbeddedCell(Take& take) const {
    sqlite3_stmt* const statement = kxdbEmbeddedStatement(query_);
    const auto view = [&](int column, const void* data) {
        return std::string_view(static_cast<const char*>(data),
                                std::size_t(sqlite3_column_bytes(statement, column)));
    };
    const int columns = sqlite3_data_count(statement);
    for (int i = 0; i < columns; ++i) {
        switch (sqlite3_column_type(statement, i)) {
            case SQLITE_NULL:
                take(std::monostate());
                break;
            case SQLITE_INTEGER:
                take(std::int64_t(sqlite3_column_int64(statement, i)));
                break;
            case SQLITE_FLOAT:
                take(sqlite3_column_double(statement, i));
                break;
            case SQLITE_BLOB:
                take(KX_DBBLOB{view(i, sqlite3_column_blob(statement, i))});
                break;
            default:
                take(view(i, sqlite3_column_text(statement, i)));
        }
    }
}

template <typename Take>
void kxdbGive(const KX_DBVALUE& value, Take& take) {
    if (const auto* text = std::get_if<std::string>(&value))
        take(std::string_view(*text));
    else if (const auto* bytes = std::get_if<KX_DBBYTES>(&value))
        take(KX_DBBLOB{bytes->data});
    else if (const auto* whole = std::get_if<std::int64_t>(&value))
        take(*whole);
    else if (const auto* real = std::get_if<double>(&value))
        take(*real);
    else
        take(std::monostate());
}

template <typename Take>
void KX_DBREAD::eachServerCell(Take& take) const {
    for (std::size_t i = 0; i < forms_.size(); ++i) {
        const auto text = rows_.cell(places_[i]);
        if (!text)
            take(std::monostate());
        else if (forms_[i] == KX_DBFORM::TEXT)
            take(*text);
        else
            kxdbGive(kxdbFromServer(*text, forms_[i]), take);
    }
}

template <typename Take>
void KX_DBREAD::eachDriverCell(Take& take) const {
    for (std::size_t i = 0; i < types_.size(); ++i)
        kxdbGive(kxdbFromVariant(query_.value(int(i)), types_[i]), take);
}
