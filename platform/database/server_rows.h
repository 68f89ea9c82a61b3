// The texts in which a server sends its rows. The drivers make dates and numbers of them, and lose what those
// can't hold: microseconds, bits, times of other days.
#pragma once

#include "database/cursor.h"

#include <QSqlQuery>

#include <optional>
#include <string_view>
#include <vector>

// The column of a table that a column of a result is, as the server itself tells it: by numbers of its
// catalogue, or by names. All are empty for an expression.
struct KX_DBORIGIN {
    unsigned tableNumber = 0;
    int columnNumber = 0;
    std::string table{}, column{};
};

class KX_DBSERVERROWS {
  public:
    KX_DBSERVERROWS() = default;
    // Takes the rows of a statement that ran. False when only the driver knows them.
    explicit KX_DBSERVERROWS(const QSqlQuery& query);
    explicit operator bool() const { return rows_ != nullptr; }

    bool next();
    std::optional<std::string_view> cell(int column) const;  // nothing for null
    KX_DBORIGIN origin(int column) const;

  private:
    void* rows_ = nullptr;  // as the server's own library knows them
    bool isPostgres_ = false;
    int row_ = -1;
    char** cells_ = nullptr;
    unsigned long* lengths_ = nullptr;
};

// Has the server check and keep one statement, in which its values are $1, $2 … An error: it didn't.
KX_DBERROR kxdbPrepareNatively(const QSqlDriver& driver, const std::string& name, const std::string& sql);
// The server's own numbers for the types of its values; empty when it doesn't tell.
std::vector<unsigned> kxdbValueTypes(const QSqlDriver& driver, const std::string& name);
// The columns of a SELECT's result that are a FLOAT of MariaDB without a number of decimals.
struct KX_DBSINGLE {
    int column = 0;     // from 0
    int columns = 0;    // that the result has
    KX_DBORIGIN shown;  // by the names that the statement gives
};
std::vector<KX_DBSINGLE> kxdbSinglesOf(const QSqlDriver& driver, const std::string& sql);
// Has the server refuse a second statement behind the first.
bool kxdbAllowOneAtATime(const QSqlDriver& driver);

bool kxdbIsEncrypted(const QSqlDriver& driver);
// The connection's end on this side; -1 when it can't be told.
int kxdbSocketOf(const QSqlDriver& driver);
