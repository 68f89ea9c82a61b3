// Other objects that one shows: as reports within it, and as the lists behind its columns. They stand in
// libraries of their own accord, and may be missing where the object came to.
#pragma once

#include <string>
#include <vector>

#include "painter/object/painter.h"

// Where the others are found: first in the object's own library, then in those of the program.
std::vector<std::string> pzvLibrariesFor(const ZVE_OBJECT& object);
std::vector<std::string> pzvLibrariesFor(const PZV_PAINTER& painter);  // the open one

struct PZV_OBJECTWITHIN {
    std::string name;
    bool isMissing = false;  // none of the object's libraries has it, or it can't be read
};
// Also those that they show in turn.
std::vector<PZV_OBJECTWITHIN> pzvShownObjects(const ZVE_OBJECT& object);

// Tells which ones are missing, each once for a document until another object comes into it.
void pzvTellMissingObjects(HWND document, const std::string& caption, const ZVE_OBJECT& object);
void pzvForgetMissingObjects(HWND document);
// Tells what a file that holds only the object needs beside it.
void pzvTellNeededObjects(HWND document, const std::string& caption, const ZVE_OBJECT& object);
