// A new object's first source: what it shows and its style, made into a text that the engine compiles.
#pragma once

#include <string>
#include <vector>

#include "engine/expression/request.h"
#include "generate/new_object_style.h"
#include "host/database_session.h"
#include "newobject/newobject.h"

struct PZV_WIZARDREQUEST {
    PZV_NEWSTYLE kind = PZV_NEWSTYLE::TABULAR;
    // Where its rows come from: a SELECT of the program's database or a procedure's call. Where that doesn't
    // tell the columns, or there is none, the person does.
    std::string dataSource{};
    PZV_ARGLIST arguments{};  // that it asks for
    std::string question{};   // that it answers, in plain words
    std::vector<ZVE_NEWCOLUMN> columns{};
    std::string styleText{};  // how it looks, as the engine reads it

    // ---- Of some styles ----
    // Nobody is asked for them any more: what is empty stays as the engine lays it out.
    bool isComplete = false;
    std::vector<std::string> reports{};  // of a composite
    // Expressions, as the crosstab's section lists them.
    std::string crosstabRows{}, crosstabValues{}, crosstabColumns{};
    bool crosstabDynamic = false;  // its columns are those of the rows that come
    std::string graphCategory{}, graphValues{}, graphSeries{}, graphTitle{};
    int graphType = 0;  // as the object's source says it
    std::string oleTarget{}, oleGrouping{};

    std::string source{};                 // once it is generated
    mutable host::Connected connected{};  // to the database: its painter takes that over
};

// Asks for what the style needs beside, unless the request is complete. False when the person cancelled, or
// was told why it can't be made.
bool pzvGenerateNewObject(KX_APPRECORD* app, HWND owner, PZV_WIZARDREQUEST& request);

// The source as the engine lays it out, where a crosstab is still the rows that it is made of. Empty, and
// why, when it can't be had.
std::string pzvSyntaxOfRequest(KX_TRANSACTION* transaction, const PZV_WIZARDREQUEST& request,
                               std::string& error);
