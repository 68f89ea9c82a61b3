// What the program's libraries hold for new objects: stored queries, and objects that a composite can show.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "win32/types.h"

// The SELECT of the query that the person chose; nothing when cancelled. Queries are the entries ".srq".
std::optional<std::string> pzvStoredQueryDialog(HWND owner);

// Names of objects, in the order of their list; none when the person cancelled.
std::vector<std::string> pzvNestedObjectsDialog(HWND owner);
