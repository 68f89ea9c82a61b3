// The Qt side of a transaction.
#pragma once

#include "database/cursor.h"
#include "database/database.h"
#include "database/dialect.h"
#include "read.h"
#include "server_work.h"

#include <QSqlDatabase>
#include <QSqlQuery>

#include <map>

struct sqlite3;

struct KX_DBWRITER;  // server.h

// What a call means.
struct KX_DBROUTINE {
    KX_DBTABLE name;
    bool isFunction = false;    // it is read like a table
    bool isServersOwn = false;  // some of these run any SQL that they are given
};

// Shared by the transaction and its cursors; closed by the last of them.
struct KX_DBCONNECTION {
    KX_DBCONNECTION() = default;
    KX_DBCONNECTION(const KX_DBCONNECTION&) = delete;
    ~KX_DBCONNECTION();

    QSqlDatabase database;
    KX_DBREAD read;         // the transaction's own
    bool prepared = false;  // it has a statement
    std::string statement;  // its text
    std::size_t placeholders = 0;
    bool inTransaction = false;
    std::vector<std::function<void(bool committed)>> whenEnded;
    std::vector<std::function<void()>> whenClosing;  // see kxvmDbWhenClosing

    std::vector<KX_DBCURSOR*> cursors;
    KX_DBCURSOR* working = nullptr;  // the one that the database is at work for: nothing else may call it
    KX_DBWRITER* writer = nullptr;
    bool isBusy = false;             // at work for somebody else than a cursor
    bool isStopped = false;          // that work was, by the person
    bool rollbackWaits = false;      // until that work is done, as do
    std::vector<KX_DBREAD> dropped;  // the reads that were dropped meanwhile
    KX_DBHELPER helper{};

    std::string defaultOwner;
    KX_DBDIALECT dialect;
    KX_DBKEEPER keeper = std::make_shared<KX_DBKEPTNAMES>();
    std::vector<std::string> words{};  // of a server's own language; none: it doesn't tell them
    bool mustEncrypt = false;
    bool answersInserts = false;  // a MariaDB that knows INSERT … RETURNING
    std::string zoneFault{};      // see kxvmDbZoneFault
    qint64 session = 0;           // its number on the server
    bool isLost = false;          // the server, or only the session
    // Of the procedures that the open transaction called: declared anew they may be others.
    std::map<std::string, KX_DBROUTINE> routines{};
    std::map<std::string, std::vector<KX_DBPROCEDUREARG>> arguments{};

    bool isKind(const char* driver) const { return database.driverName() == QLatin1String(driver); }
    bool isAtWork() const { return working || isBusy; }
    bool embedded() const { return isKind("QSQLITE"); }
};

// How the session reads texts: `mode` is what its server says to that.
KX_DBDIALECT kxdbDialectOf(const KX_DBCONNECTION& connection, const QString& mode);

std::vector<std::string> kxdbReservedWords();  // where the server doesn't tell them
std::string kxdbQuoted(const KX_DBCONNECTION& connection, std::string_view name);
std::string kxdbLiteral(const KX_DBVALUE& value, KX_DBDIALECT dialect);  // as it stands in a statement

void kxdbClearError(KX_TRANSACTION& transaction);
KX_DBERROR kxdbErrorOf(const QSqlError& error);
bool kxdbFail(KX_TRANSACTION& transaction, KX_DBERROR error);        // always false
bool kxdbFail(KX_TRANSACTION& transaction, const QSqlError& error);  // always false
bool kxdbFail(KX_TRANSACTION& transaction, const char* text);        // always false

inline constexpr std::size_t kDbLongestValue = std::size_t{1} << 27;
inline constexpr const char* kDbTooLong = "A value is too long: it would take more than 128 MB.";
inline constexpr const char* kDbLost = "The connection to the database was lost.";
inline constexpr const char* kDbAtWork = "The database is still at work on something else.";
inline constexpr const char* kDbStopped = "The work was stopped.";
inline constexpr const char* kDbEnded = "The transaction was ended before all rows were written.";

// Clears the last error; false, with an error, when there is no connection that can be used.
bool kxdbStart(KX_TRANSACTION& transaction);
// Like kxdbStart, for work that needs nothing of what was before: a session that was lost meanwhile begins
// anew.
bool kxdbStartAnew(KX_TRANSACTION& transaction);
bool kxdbRollBack(KX_DBCONNECTION& connection);
void kxdbTellEnded(KX_DBCONNECTION& connection, bool committed);
void kxdbTellClosing(KX_DBCONNECTION& connection);
KX_DBREAD kxdbReleaseRead(KX_DBCURSOR& cursor);  // of one that has ended
void kxdbEndCursors(KX_DBCONNECTION& connection);
void kxdbSettle(KX_DBCONNECTION& connection);  // does what had to wait for the work's end

void kxdbDrop(KX_DBCONNECTION& connection, KX_DBREAD read);  // a server is told of it

sqlite3* kxdbEmbeddedDatabase(const KX_DBCONNECTION& connection);
// Has SQLite ask its cursor or writer while it works.
void kxdbAskWhileWorking(KX_DBCONNECTION& connection);
// Does work for whoever uses the connection: all that may talk with a server. `goOn`, a writer or the
// program's own patience is asked meanwhile, and may end it. What belongs to other work is done within it.
bool kxdbWork(KX_DBCONNECTION& connection, const std::function<bool()>& work);
// The same; whoever calls it settles once he has taken up how it ended.
bool kxdbWorkUnsettled(KX_DBCONNECTION& connection, const std::function<bool()>& work,
                       std::function<bool()> goOn = {});
// The same for work that tells its errors in a transaction. It gets a record of its own, as others may use
// the one that is given meanwhile.
bool kxdbTalk(KX_TRANSACTION& transaction, const std::function<bool(KX_TRANSACTION& own)>& talk);
// The same for what has to come to its end.
bool kxdbFinish(KX_DBCONNECTION& connection, const std::function<bool()>& work);

QSqlQuery kxdbNewQuery(const KX_DBCONNECTION& connection);

bool kxdbBind(KX_TRANSACTION& transaction, KX_DBREAD& read, std::size_t placeholders, const KX_DBROW& values);
bool kxdbRunWithNulls(QSqlQuery& query, std::size_t placeholders);
std::vector<KX_DBCOLUMN> kxdbColumnsOf(const QSqlQuery& query, bool embedded);
// Describes the columns of a prepared statement. False: the transaction tells why.
bool kxdbDescribe(KX_TRANSACTION& transaction, KX_DBREAD& read, const std::string& sql,
                  std::vector<KX_DBCOLUMN>& columns);

// Of several with one name a person's own comes before the server's.
KX_DBROUTINE kxdbRoutineOf(KX_TRANSACTION& transaction, const KX_DBTABLE& name);
// Of the procedure of that name whose arguments fit; none when there is no such one.
std::vector<KX_DBPROCEDUREARG> kxdbArgumentsOf(
    KX_TRANSACTION& transaction, const KX_DBTABLE& name,
    const std::function<bool(const std::vector<KX_DBPROCEDUREARG>&)>& fits);

// Finds the types of expressions in a prepared read of SQLite, which itself knows only those of a table's own
// columns.
void kxdbTypeExpressions(const KX_DBCONNECTION& connection, QSqlQuery& query, std::size_t placeholders,
                         std::vector<KX_DBCOLUMN>& columns);
