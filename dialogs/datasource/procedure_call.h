// The call of the stored procedure that gives an object's rows.
#pragma once

#include "dialogs/datasource/procedures.h"

// The call and the arguments that it names. False, and nothing changed, when the person cancelled.
bool pzvProcedureCallDialog(HWND owner, KX_TRANSACTION& transaction, std::string& call,
                            PZV_ARGLIST& arguments);
