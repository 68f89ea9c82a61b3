// Questions in plain words, which a library of another maker turns into SELECTs. The person has it, and names
// it in his preferences: section "database", QuestionLibrary.
#pragma once

#include <optional>
#include <string>

#include "host/frame.h"

bool EwizIsNamed(KX_APPRECORD* app);
bool EwizIsInstalled(KX_APPRECORD* app);
// The text that tells why it can't be used on the program's connection; 0: it can.
unsigned EwizRefusal(KX_APPRECORD* app, HWND owner);
// The SELECT that answers; the question, in which the person begins, is then as the library understood it.
// Nothing when he gave it up. Only where nothing refuses it.
std::optional<std::string> EwizGetSQL(KX_APPRECORD* app, HWND owner, std::string& question);
// The dictionary, which tells what the words of questions mean. False when the person left it as it was.
bool EwizEditDictionary(KX_APPRECORD* app, HWND owner);
