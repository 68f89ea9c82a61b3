// What a program that writes rows wants to know of its transaction.
#pragma once

#include <functional>

#include "database/database.h"

bool kxvmDbInTransaction(const KX_TRANSACTION& transaction);
// Whether what failed last did so because the connection was lost.
bool kxvmDbIsLost(const KX_TRANSACTION& transaction);

// Tells once how the open transaction ended: false after a rollback, a disconnect or a commit that failed.
// Without an open one it is told at once, since each statement is then committed by itself.
void kxvmDbWhenEnded(KX_TRANSACTION& transaction, std::function<void(bool committed)> ended);

struct KX_DBARGUMENT {
    KX_DBVALUE value;
    bool takes = true;     // the value
    bool answers = false;  // with another one
};
// A stored procedure, given as "owner.name;group". The answers are in the order of their arguments.
bool kxvmDbCall(KX_TRANSACTION& transaction, const std::string& procedure,
                const std::vector<KX_DBARGUMENT>& arguments, KX_DBROW& answers);

// What the database itself put into the column of the row inserted last. The statement has to end with what
// kxvmDbAnswering says.
std::string kxvmDbAnswering(const KX_TRANSACTION& transaction, const std::string& quotedColumn);
KX_DBVALUE kxvmDbInsertedId(KX_TRANSACTION& transaction);
