// The window in which a person says which database to use, and which connects to it.
#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "database/database.h"
#include "win32/types.h"

namespace host {

// Null when the person gave up. The first of the known ones is proposed.
std::unique_ptr<KX_TRANSACTION> AskConnection(HWND owner, std::string_view title,
                                              const std::vector<KX_DBLOGIN>& known);

}  // namespace host
