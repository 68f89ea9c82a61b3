// Queries that the program's libraries keep for others: their entries ".srq".
#pragma once

#include <optional>
#include <string>

#include "dialogs/datasource/may_select.h"

struct PZV_STOREDQUERY {
    std::string name;
    std::string library;
    std::string sql;
};
// Nothing when the library hasn't got it.
std::optional<std::string> pzvReadQuery(const std::string& library, const std::string& name);
// The one that the person chose; nothing when cancelled.
std::optional<PZV_STOREDQUERY> pzvStoredQueryDialog(HWND owner, const PZV_MAYSELECT& mayAsk = {});
