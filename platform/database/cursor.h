// Reads that stand on their own: several may run on one transaction, with other statements between their
// fetches. A commit leaves them running; a rollback or a disconnect ends them all.
#pragma once

#include "database/database.h"

#include <functional>
#include <string_view>

struct KX_DBCURSOR;
using KX_DBCURSOROWNER = std::shared_ptr<KX_DBCURSOR>;

// Takes the cells of a row from left to right, each in the form in which the database has it. A text is good
// during the call only. The sink may do anything between two rows: end, drop or start reads, and disconnect.
// Where it finds no memory for a row, the read has failed.
class IKX_DBSINK {
  public:
    virtual ~IKX_DBSINK() = default;
    virtual void addNull() = 0;
    virtual void addInteger(std::int64_t number) = 0;
    virtual void addReal(double number) = 0;
    virtual void addText(std::string_view text) = 0;  // the bytes of a blob too
    virtual void finishRow() {}                       // all its cells have come
    virtual bool endRow() = 0;                        // false: no more for now
};

inline constexpr const char* kDbNoMemory = "There is not enough memory for all rows.";

enum KX_DBFETCHED {
    KXDB_MORE,    // the sink wanted no more for now
    KXDB_END,     // no more rows, or whoever reads ended it
    KXDB_FAILED,  // kxvmDbCursorError tells why
};

struct KX_DBERROR {
    int code = 0;
    std::string text;
};

// Statements come with objects, which may be anybody's: a SELECT can do nothing but read.
enum class KX_DBMAY { READ, CHANGE };

// Opens a read. Null, and the transaction tells why, when the statement can't be read. It runs at the first
// fetch. Of several results, which a procedure may have, it gives that of the number, from 1.
KX_DBCURSOROWNER kxvmDbOpen(KX_TRANSACTION& transaction, const std::string& sql, const KX_DBROW& values = {},
                            KX_DBMAY may = KX_DBMAY::READ, int result = 1);

// Describes what a SELECT gives, in `columns` of the transaction. False: it can't be read.
bool kxvmDbDescribeSelect(KX_TRANSACTION& transaction, const std::string& sql);
// The names of the columns that a SELECT gives, and the types that the database itself knows. None, and the
// transaction tells why, when it can't be read.
std::vector<KX_DBCOLUMN> kxvmDbResultColumns(KX_TRANSACTION& transaction, const std::string& sql);

// Lets the program live while the database works on one row: SQLite calls `goOn` every few
// milliseconds, and false ends the read. Until it returns, other statements on the transaction fail, and a
// rollback waits.
void kxvmDbWhileWaiting(KX_DBCURSOR& cursor, std::function<bool()> goOn);

// Has PostgreSQL give up a read that takes longer.
void kxvmDbLimitSeconds(KX_DBCURSOR& cursor, int most);

KX_DBFETCHED kxvmDbFetchRows(KX_DBCURSOR& cursor, IKX_DBSINK& sink);
// Whether another row follows, which the next fetch then gives. Without it nobody knows before that fetch.
bool kxvmDbHasMore(KX_DBCURSOR& cursor);
const KX_DBERROR& kxvmDbCursorError(const KX_DBCURSOR& cursor);
