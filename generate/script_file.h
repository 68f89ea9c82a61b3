// JavaScript files for web pages. Those that were made are offered to objects from then on.
#pragma once

#include "control/webscript/script_file.h"
#include "runtime/script/call.h"
#include "win32/win32.h"

// Writes the file. Empty when it is there, else why it isn't.
std::string pzvGenerateScriptFile(const std::string& path, const ZVE_JSOPTIONS& options);
void pzvScriptFileDialog(HWND owner);

// ---- Only hosts call this, for their scripts ----
// Arguments: the names of options, their values, and a text that takes the error.
// The result is 1, or -1 when there is no file. False when the arguments are no such call.
bool kxzv_gen_jsfile(KX_CALL& call);
