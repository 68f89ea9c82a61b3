// What a SELECT can do that stays when its transaction is rolled back.
#pragma once

#include "database/words.h"

// Whether a function that is called so changes more than a transaction can take back.
bool kxdbIsLasting(std::string_view function, KX_DBDIALECT dialect);
// Whether it runs the SELECT that a text says, which it gets as an argument.
bool kxdbRunsText(std::string_view function, KX_DBDIALECT dialect);

// The first name behind a dot that may call such a function: "(7).pg_cancel_backend" does, unless a column is
// called so. Empty: none.
std::string_view kxdbCallBehindDot(const std::vector<std::string_view>& words, KX_DBDIALECT dialect);

enum class KX_DBHARM {
    NONE,
    LASTING,
    HIDDEN,  // nobody can tell: it runs a text that doesn't stand there as a whole
};
KX_DBHARM kxdbHarmIn(const std::vector<std::string_view>& words, KX_DBDIALECT dialect);
// The statement that gives back what these words lock for as long as the session lives; null: nothing.
const char* kxdbUnlocking(const std::vector<std::string_view>& words, KX_DBDIALECT dialect);
