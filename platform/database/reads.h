// For whoever shares a connection: others may still read rows from it.
#pragma once

#include <functional>

struct KX_DBCURSOR;
struct KX_TRANSACTION;

bool kxvmDbHasReads(const KX_TRANSACTION& transaction);  // some have begun and not ended

// As long as a read waits, nobody else can write to the file of an embedded database. This takes the rows
// that are left to a temporary place, where later fetches find them, also after a rollback. `goesOn` is asked
// after each. False: there are more to take.
bool kxvmDbTakeAside(KX_DBCURSOR& cursor, const std::function<bool()>& goesOn);
