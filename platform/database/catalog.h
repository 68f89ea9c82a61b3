// What the database itself tells of its tables and procedures.
#pragma once

#include <string>
#include <vector>

struct KX_DBTABLE;
struct KX_TRANSACTION;

// The rows of a catalogue query, all columns as text. It leaves the prepared statement alone.
std::vector<std::vector<std::string>> kxdbCatalogRows(KX_TRANSACTION& transaction, const char* sql,
                                                      const std::vector<std::string>& values = {});
// Only PostgreSQL is asked.
bool kxdbIsView(KX_TRANSACTION& transaction, const KX_DBTABLE& table);
// Views, functions and the like: they read tables, or write to them, that a statement with them doesn't name.
std::vector<std::string> kxdbIndirectReads(KX_TRANSACTION& transaction);
