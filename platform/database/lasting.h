// What a SELECT can do that stays when its transaction is rolled back.
#pragma once

#include "database/words.h"

// Whether a function that is called so changes more than a transaction can take back.
bool kxdbIsLasting(std::string_view function, KX_DBDIALECT dialect);
bool kxdbChangesForGood(const std::vector<std::string_view>& words, KX_DBDIALECT dialect);
// The statement that gives back what these words lock for as long as the session lives; null: nothing.
const char* kxdbUnlocking(const std::vector<std::string_view>& words, KX_DBDIALECT dialect);
