// A transaction's connection for a library of another maker that asks the same database by itself.
#pragma once

#include "database/database.h"

// As the database's own library knows it. Null when nobody can use it now, or its driver doesn't tell.
void* kxvmDbNativeHandle(KX_TRANSACTION& transaction);
// The last use of that handle: the connection ends, or a lost one begins anew.
void kxvmDbWhenClosing(KX_TRANSACTION& transaction, std::function<void()> closing);
