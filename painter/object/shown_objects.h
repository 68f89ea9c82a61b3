// What an object shows beside its own: others, as reports within it and as the lists behind its columns, and
// the files of its pictures. They are stored of their own accord, and may be missing where the object came
// to.
#pragma once

#include <string>
#include <vector>

#include "painter/object/painter.h"

// Where the others are found: first in the object's own library, then in those of the program.
std::vector<std::string> pzvLibrariesFor(const ZVE_OBJECT& object);
std::vector<std::string> pzvLibrariesFor(const PZV_PAINTER& painter);  // the open one

enum class PZV_WITHIN {
    ALL,       // whatever rows the object keeps: others were retrieved
    UNKEPT,    // not the reports and lists that it keeps with their rows
    PICTURES,  // a report file has all the others
};

// Also when a host names it by no file.
bool pzvIsSameLibrary(const std::string& one, const std::string& other);
// Whether the object shows that entry, be it within another one, and keeps it not itself with its rows.
bool pzvShowsEntry(const ZVE_OBJECT& object, const std::string& library, const std::string& entry);
std::string pzvEndlessReportText(const std::string& entry);  // of a report that would show itself

// Among files: a report file keeps the rows, and all that the object shows but its pictures.
bool pzvIsReportFile(const std::string& path);
// What may be missing beside an object that is stored in that file or entry.
PZV_WITHIN pzvNotStoredIn(const std::string& name, bool isFile);

// Tells which ones are missing, each once for a document until another object comes into it.
void pzvTellMissingObjects(HWND document, const std::string& caption, const ZVE_OBJECT& object,
                           PZV_WITHIN which);
void pzvForgetMissingObjects(HWND document);
// Tells which ones are no longer those that the former libraries have under these names. False: none.
bool pzvTellOtherObjects(HWND document, const std::string& caption, const ZVE_OBJECT& object,
                         const std::vector<std::string>& formerLibraries);
// Tells what a file that holds the object needs beside it.
void pzvTellNeededObjects(HWND document, const std::string& caption, const ZVE_OBJECT& object,
                          PZV_WITHIN which);
// Tells which stored objects give values to the arguments of that entry, after these have changed: what each
// gets there is found by its place.
void pzvTellWhoGivesValues(HWND document, const std::string& caption, const std::string& library,
                           const std::string& entry);
