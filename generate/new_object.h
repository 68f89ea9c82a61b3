// A new object's first source: what it shows and its style, made into a text that the engine compiles.
#pragma once

#include <string>
#include <vector>

#include "engine/expression/request.h"
#include "generate/style_text.h"
#include "newobject/newobject.h"

struct PZV_WIZARDREQUEST {
    PZV_NEWSTYLE kind = PZV_NEWSTYLE::TABULAR;
    // Where its rows come from: a SELECT of the program's database or a procedure's call. Where that doesn't
    // tell the columns, or there is none, the person does.
    std::string dataSource{};
    PZV_ARGLIST arguments{};  // that it asks for
    std::string question{};   // that it answers, in plain words
    std::vector<ZVE_NEWCOLUMN> columns{};
    std::vector<std::string> reports{};  // of a composite
    std::string source{};                // once it is generated
    bool connectedHere = false;          // for it, to the database: its painter disconnects when it goes
};

// Asks for what the style needs beside. False when the person cancelled, or was told why it can't be made.
bool pzvGenerateNewObject(KX_APPRECORD* app, HWND owner, PZV_WIZARDREQUEST& request);
