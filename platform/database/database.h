// Access to databases through one transaction record. Statements take their values as bound
// parameters only. A transaction belongs to the thread that connected it.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

// The type numbers of described columns.
enum KX_DBTYPE : std::uint16_t {
    KXDB_CHAR = 1,
    KXDB_VARCHAR = 2,
    KXDB_DOUBLE = 3,
    KXDB_DECIMAL = 4,
    KXDB_LONG = 5,
    KXDB_DATE = 7,
    KXDB_TIME = 8,
    KXDB_DATETIME = 9,
    KXDB_LONGTEXT = 14,
    KXDB_BLOB = 15,
    KXDB_ULONG = 19,
    KXDB_REAL = 21,
};

struct KX_DBBYTES {
    std::string data;
    bool operator==(const KX_DBBYTES&) const = default;
};

// A null, whole number, floating number, text or bytes. Dates, times and decimals are text, so
// that nothing is rounded: "2024-05-31", "13:05:00", "2024-05-31 13:05:00", "1234.5".
using KX_DBVALUE = std::variant<std::monostate, std::int64_t, double, std::string, KX_DBBYTES>;
using KX_DBROW = std::vector<KX_DBVALUE>;

struct KX_DBCOLUMN {
    std::string name;
    std::string table;  // by its own name; empty for an expression, or where the driver doesn't tell
    KX_DBTYPE type = KXDB_VARCHAR;
    std::uint32_t length = 0;  // characters of a text, digits of a decimal
    std::uint32_t decimals = 0;
    bool expression = false;
    std::string stored{};  // what the table itself calls a described column; empty as above
};

struct KX_DBTABLE {
    std::string name;
    std::string owner;  // empty where tables have no owner
};

struct KX_DBPROCEDURE {
    std::string name;
    std::string owner;
    std::uint32_t group = 1;
    bool system = false;
    std::string specificName{};  // of several with the same name each has its own
};

struct KX_DBPROCEDUREARG {
    std::string name;  // as the database writes it, often with an at sign
    KX_DBTYPE type = KXDB_VARCHAR;
    bool takes = true;     // a value
    bool answers = false;  // with another one
};

// What a connection needs beside the password, which is only ever an argument of kxvmDbConnect.
struct KX_DBLOGIN {
    std::string kind = "QSQLITE";  // of QSqlDatabase's drivers
    std::string database{};        // the file, for SQLite
    std::string host{};
    int port = 0;  // 0 is the kind's own
    std::string user{};
    std::string options{};   // the driver's connect options
    bool encrypted = false;  // refuses a server that can't; otherwise it is encrypted where the server can
    bool create = false;     // SQLite may make a missing file
};

std::string kxvmDbNameOf(const KX_DBLOGIN& login);  // for people: the file, or "stock on db.example"

struct KX_DBCONNECTION;
struct KX_CATALOGUES;  // runtime/catalogue/

// Each operation leaves its error here; 0 means that it succeeded. Only kxvmDbRollback keeps the
// error that it finds, so that the failure that led to it can still be shown.
struct KX_TRANSACTION {
    KX_TRANSACTION();
    ~KX_TRANSACTION();
    KX_TRANSACTION(KX_TRANSACTION&&) noexcept;
    KX_TRANSACTION& operator=(KX_TRANSACTION&&) noexcept;

    int errorCode = 0;
    std::string errorText;
    KX_DBLOGIN login;
    std::string defaultOwner;          // the owner of tables that are named without one
    std::vector<KX_DBCOLUMN> columns;  // of the last kxvmDbDescribe
    std::int64_t rowsAffected = 0;     // by the last kxvmDbExecute

    std::shared_ptr<KX_CATALOGUES> catalogues;  // of display formats and edit styles, once they are read
    std::shared_ptr<KX_DBCONNECTION> connection;
};

// A server may be slow to answer: `goOn` is asked again and again meanwhile; false gives up.
bool kxvmDbConnect(KX_TRANSACTION& transaction, const KX_DBLOGIN& login, const std::string& password = {},
                   const std::function<bool()>& goOn = {});
void kxvmDbDisconnect(KX_TRANSACTION& transaction);  // undoes what isn't committed

bool kxvmDbBeginTrans(KX_TRANSACTION& transaction);
bool kxvmDbCommit(KX_TRANSACTION& transaction);  // a commit that fails is rolled back
// Its error when the server was lost meanwhile: it may have committed all the same.
inline constexpr int KXDB_UNSURE = -2;
bool kxvmDbRollback(KX_TRANSACTION& transaction);  // also just ends all reads

// Whether it is at work for somebody who lets messages through: all else on the connection has to wait.
bool kxvmDbIsAtWork(const KX_TRANSACTION& transaction);

// Makes a statement ready to run, in which values stand as ?.
bool kxvmDbPrepare(KX_TRANSACTION& transaction, const std::string& sql);
bool kxvmDbExecute(KX_TRANSACTION& transaction, const KX_DBROW& values = {});
bool kxvmDbFetch(KX_TRANSACTION& transaction, KX_DBROW& row);  // false at the end and on an error

// Tables whose names begin so are the program's own, and in no list.
inline constexpr std::string_view kDbOwnTables = "kxcat_";

// What a column can be declared as, by the database's own names: usual ones first.
struct KX_DBTYPENAME {
    std::string name;
    KX_DBTYPE type = KXDB_VARCHAR;
    bool hasLength = false;  // characters of a text, digits of a decimal
    bool hasDecimals = false;
};
std::vector<KX_DBTYPENAME> kxvmDbTypeList(KX_TRANSACTION& transaction);

std::vector<KX_DBTABLE> kxvmDbTableList(KX_TRANSACTION& transaction);
std::vector<KX_DBCOLUMN> kxvmDbColumnList(KX_TRANSACTION& transaction, const KX_DBTABLE& table);
std::vector<std::string> kxvmDbPrimaryKeys(KX_TRANSACTION& transaction, const KX_DBTABLE& table);

// What finds the row of another table to which one belongs.
struct KX_DBFOREIGNKEY {
    KX_DBTABLE table;                                          // the other one
    std::vector<std::pair<std::string, std::string>> columns;  // by their names here and there
};
// The foreign keys of a table; none where the database doesn't tell.
std::vector<KX_DBFOREIGNKEY> kxvmDbForeignKeys(KX_TRANSACTION& transaction, const KX_DBTABLE& table);

bool kxvmDbHasProcedures(KX_TRANSACTION& transaction);
std::vector<KX_DBPROCEDURE> kxvmDbProcedureList(KX_TRANSACTION& transaction);
std::vector<KX_DBPROCEDUREARG> kxvmDbProcedureArgs(KX_TRANSACTION& transaction,
                                                   const KX_DBPROCEDURE& procedure);
std::string kxvmDbProcedureSource(KX_TRANSACTION& transaction, const KX_DBPROCEDURE& procedure);

// ---- Only hosts call this ----
// Tells the columns of the statement that is ready to run.
bool kxvmDbDescribe(KX_TRANSACTION& transaction);
