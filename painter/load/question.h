// Questions that a person asks the program's database in plain words.
#pragma once

#include "dialogs/datasource/sql_select.h"
#include "host/frame.h"

// False, and the person was told why, when the library that understands them can't be used.
bool pzvMayAskQuestions(KX_APPRECORD* app, HWND owner);
// Begins with the question in `select`. False when the person gave it up.
bool pzvAskQuestion(KX_APPRECORD* app, HWND owner, PZV_SQLSELECT& select);
