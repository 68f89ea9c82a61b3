// What the query governor says to a SELECT before the database is asked.
#pragma once

#include <string>

#include "database/dialect.h"
#include "host/frame.h"

// False when it isn't allowed, or the person heeds the warning; he was told over the owner.
bool pzvGovernorAllows(KX_APPRECORD* app, HWND owner, KX_TRANSACTION& transaction, const std::string& sql);

// Whether dialogs may join tables so that rows without a match stay: what they put together by themselves is
// neither refused nor asked about.
bool pzvGovernorKeepsRows(KX_APPRECORD* app);

// What it limits, found in statements of any form.
struct PZV_SELECTTRAITS {
    int tables = 0;  // joined by one SELECT, the largest of several
    bool hasCrossJoin = false;
    bool hasOuterJoin = false;
    bool isDistinct = false;
    bool operator==(const PZV_SELECTTRAITS&) const = default;
};
PZV_SELECTTRAITS pzvTraitsOfSelect(std::string_view sql, KX_DBDIALECT dialect = {});
