// Statements that come with an object may be anybody's: what they can't do.
#pragma once

#include "connection.h"

// Prepares a statement, if all that it does is to read. False: the transaction tells why.
bool kxdbPrepareOnly(KX_TRANSACTION& transaction, KX_DBREAD& read, const std::string& sql, KX_DBMAY may);

// Has SQLite refuse, on the whole connection, what no statement may do, and values that would fill the
// memory.
void kxdbRefuseHarm(const KX_DBCONNECTION& connection);

// While it lives, its server refuses all changes. Inside an open transaction MariaDB can't: it takes back at
// the end what was changed, and so are the locks given back that the statement takes.
class KX_DBREADONLY {
  public:
    KX_DBREADONLY(const KX_DBCONNECTION& connection, std::string_view sql);
    ~KX_DBREADONLY();
    KX_DBREADONLY(const KX_DBREADONLY&) = delete;
    const KX_DBERROR& error() const { return error_; }  // then nothing may be read

  private:
    void begin(std::initializer_list<const char*> statements);

    const KX_DBCONNECTION& connection_;
    std::vector<const char*> end_;
    KX_DBERROR error_;
};

// While it lives, a statement that can't be prepared undoes nothing: PostgreSQL would end the open
// transaction.
std::unique_ptr<KX_DBREADONLY> kxdbKeepOpenTransaction(const KX_DBCONNECTION& connection);
