// What a program that writes rows wants to know of its transaction.
#pragma once

#include <functional>
#include <map>
#include <span>
#include <string>

#include "database/database.h"

struct KX_DBWRITER;

// Whoever writes may let the program live: `goOn` is asked before each statement, and again and again while
// the database is at work. False ends that, and nothing follows but a rollback. During a question nobody else
// can use the connection: their statements fail, and a rollback or disconnect waits, and then ends the
// writing.
class KX_DBWRITING {
  public:
    KX_DBWRITING(KX_TRANSACTION& shared, std::function<bool()> goOn);
    ~KX_DBWRITING();
    KX_DBWRITING(const KX_DBWRITING&) = delete;
    KX_DBWRITING& operator=(const KX_DBWRITING&) = delete;

    // Null, unless it was stopped or somebody else has ended the transaction.
    const char* whyOver() const;
    KX_TRANSACTION transaction;  // for all that is written: the shared record may go meanwhile

  private:
    std::unique_ptr<KX_DBWRITER> writer_;
};

bool kxvmDbInTransaction(const KX_TRANSACTION& transaction);
// Whether what failed last did so because the connection was lost.
bool kxvmDbIsLost(const KX_TRANSACTION& transaction);
// The same, or because the person didn't want to wait: nobody knows what the database would have answered.
bool kxvmDbGaveNoAnswer(const KX_TRANSACTION& transaction);

// Tells once how the open transaction ended: false after a rollback, a disconnect or a commit that failed.
// Without an open one it is told at once, since each statement is then committed by itself.
void kxvmDbWhenEnded(KX_TRANSACTION& transaction, std::function<void(bool committed)> ended);

// The columns that the database itself computes: nobody can write them.
std::vector<std::string> kxvmDbComputedColumns(KX_TRANSACTION& transaction, const KX_DBTABLE& table);
// The same, and those to which the login has no right in a new row.
std::vector<std::string> kxvmDbClosedColumns(KX_TRANSACTION& transaction, const KX_DBTABLE& table);

// The columns that take no empty text, such as those of an enum, or those that name rows of another table:
// whoever empties a cell there means no value.
std::vector<std::string> kxvmDbNeverEmpty(KX_TRANSACTION& transaction, const KX_DBTABLE& table);

// The columns of days and moments. Nothing for SQLite, which keeps what it is given.
std::vector<std::string> kxvmDbColumnsOfDays(KX_TRANSACTION& transaction, const KX_DBTABLE& table);

// Whether a trigger may put other values in the place of those that are written, and people may ask for them.
bool kxvmDbRewrites(KX_TRANSACTION& transaction, const KX_DBTABLE& table);

// By column, what PostgreSQL makes of the values that are written: "numeric(10,1)". Empty for others.
std::map<std::string, std::string> kxvmDbStoredTypes(KX_TRANSACTION& transaction, const KX_DBTABLE& table);

// What a MariaDB that isn't strict by itself fills into a new row where the table demands a value and nobody
// gives one: by the column's name, both as they stand in SQL. Empty for others.
std::map<std::string, std::string> kxvmDbFilledIn(KX_TRANSACTION& transaction, const KX_DBTABLE& table);

// What the table itself puts into a new row where nobody gives a value, by the column's name: as far as it is
// a constant, and the login may give another one. True is 1.
std::map<std::string, std::string> kxvmDbPlainDefaults(KX_TRANSACTION& transaction, const KX_DBTABLE& table);

// The columns for which the table draws a number or an identifier of its own where nobody gives one.
struct KX_DBDRAWN {
    std::vector<std::string> columns;
    // SQLite draws one for each key that is a whole number, also where people number the rows.
    bool mayBeGiven = false;
};
KX_DBDRAWN kxvmDbDrawnColumns(KX_TRANSACTION& transaction, const KX_DBTABLE& table);

// The columns that a row can leave empty.
std::vector<std::string> kxvmDbMayBeEmpty(KX_TRANSACTION& transaction, const KX_DBTABLE& table);

// The columns that can be empty in a new row, and are so only when somebody says it: else the table puts a
// constant there. What it works out for each row, such as the time or a number, is no guess.
std::vector<std::string> kxvmDbFilledUnlessEmptied(KX_TRANSACTION& transaction, const KX_DBTABLE& table);

// Whether a rollback takes back what is written into the table: some of MariaDB's keep it.
bool kxvmDbRollsBack(KX_TRANSACTION& transaction, const KX_DBTABLE& table);

// Whether a row of the table can be deleted and inserted again without a loss: others may go with it or
// forget it, a SELECT may not show all of it, and some numbers only the database gives.
bool kxvmDbComesBackWhole(KX_TRANSACTION& transaction, const KX_DBTABLE& table);

// Ends a SELECT from the table whose rows nobody else may change or delete until the transaction ends.
std::string kxvmDbHolding(KX_TRANSACTION& transaction, const KX_DBTABLE& table);

struct KX_DBOUTCOME {
    long rowsAffected = 0;
    KX_DBROW row;          // the first one that a read gives; empty without one
    bool hasMore = false;  // such rows
};
// Runs the prepared statement with one row of values after the other, for as many as take no time that
// anybody notices; a change that doesn't meet one row is the last. To ask a server for each alone would take
// longer than its work. `outcomes` tells how many ran, also after an error.
bool kxvmDbExecuteSome(KX_TRANSACTION& transaction, std::span<const KX_DBROW> values,
                       std::vector<KX_DBOUTCOME>& outcomes);

struct KX_DBARGUMENT {
    std::string name;  // in the procedure; empty: the place says which one is meant
    KX_DBVALUE value;
    bool takes = true;      // the value
    bool answers = false;   // with another one
    bool isUnused = false;  // whatever the procedure does with it
};
// A stored procedure, given as "owner.name;group". The answers are in the order of their arguments.
bool kxvmDbCall(KX_TRANSACTION& transaction, const std::string& procedure,
                const std::vector<KX_DBARGUMENT>& arguments, KX_DBROW& answers);

// What the database itself put into columns of the row inserted last; empty where it doesn't tell. The
// statement has to end with what kxvmDbAnswering says: nothing where the database tells only of the one
// number that it draws for a row.
std::string kxvmDbAnswering(const KX_TRANSACTION& transaction, const std::string& quotedColumns,
                            bool isNumber);
KX_DBROW kxvmDbInserted(KX_TRANSACTION& transaction);
// The number that PostgreSQL drew for it, also where a trigger then put the row elsewhere. Null for others.
KX_DBVALUE kxvmDbDrawnId(KX_TRANSACTION& transaction, const KX_DBTABLE& table, const std::string& column);
