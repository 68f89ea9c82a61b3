// What a program that writes rows wants to know of its transaction.
#pragma once

#include <functional>
#include <optional>

#include "database/database.h"

bool kxvmDbInTransaction(const KX_TRANSACTION& transaction);

// Tells once how the open transaction ended: false after a rollback, a disconnect or a commit that failed.
// Without an open one it is told at once, since each statement is then committed by itself.
void kxvmDbWhenEnded(KX_TRANSACTION& transaction, std::function<void(bool committed)> ended);

// The number that the database gave to the row inserted last.
std::optional<std::int64_t> kxvmDbInsertedId(const KX_TRANSACTION& transaction);
