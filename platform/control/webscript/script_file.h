// Files with JavaScript functions for pages that show objects.
#pragma once

#include <string>

struct ZVE_JSOPTIONS {
    bool commonFunctions = false;
    bool datetimeFunctions = false;
    bool numberFunctions = false;
    bool stringFunctions = false;
    bool clientEvents = false;
    bool clientScripts = false;
    bool version40 = true;  // for browsers that let several listeners hear of an event
    bool entries = false;   // of a page that people type into; needs the functions for all values and numbers
};

std::string zveJSFunctions(const ZVE_JSOPTIONS& options);

// False when the file can't be written; one that was there then stays.
bool zveGenerateJSFile(const std::string& path, const ZVE_JSOPTIONS& options);
