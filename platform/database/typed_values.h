// PostgreSQL gives a value the type of what stands beside it, and none to one that stands alone.
#pragma once

#include "database/dialect.h"

#include <string>
#include <string_view>

// The statement with the types of its values, where their places alone would give them others.
std::string kxdbWithTypes(std::string_view sql, KX_DBDIALECT dialect, const KX_DBROW& values);

// The same for a statement whose values aren't known yet.
enum class KX_DBTRIAL { DECIMALS, WHOLE, NONE, DAYS };  // what those that are counted with are taken for
std::string kxdbWithTrialTypes(std::string_view sql, KX_DBDIALECT dialect, KX_DBTRIAL counted);
