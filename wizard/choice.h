// What the person has chosen in the wizard that runs. There is one at a time.
#pragma once

#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/expression/request.h"
#include "host/database_session.h"
#include "wizard/stored_proc.h"

namespace wizard {

struct Choice {
    PZV_ARGLIST arguments;              // of the data source that was chosen last
    std::optional<std::string> select;  // that the person put together
    HWND selectDocument = nullptr;      // where he does
    bool awaitsSelect = false;          // no other data source was chosen meanwhile
    std::optional<CPZV_StoredProc> procedures;
    host::Connected connected;  // to the database, for the new object's painter

    void readSource(PZV_ARGLIST itsArguments = {});
};
Choice& TheChoice();

// Where no window is active, it is the program's.
HWND ActiveWindow();
void Tell(unsigned textId, std::span<const std::string> arguments = {});
// To the program's database. False after the person was told.
bool Connect(HWND owner);

}  // namespace wizard
