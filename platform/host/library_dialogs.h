// The dialogs in which a person chooses an object of a library, or a place for one.
#pragma once

#include <optional>

#include "host/frame.h"

// Sent to the document in front when a dialog of the host's is about to open; the answer 1 refuses it.
constexpr UINT KXFM_QUERYDIALOG = WM_USER + 76;

// Path and entry name of the object; for one in a file of its own only the path. Nothing when cancelled.
std::optional<PZV_OPENREQUEST> kxlibSelectEntryDialog(KX_APPRECORD* app, HWND owner);

// Deletes objects that the person chooses, each after a question.
void kxlibDeleteEntryDialog(HWND owner);

// Among those that the File menu lists: a file's path, or an entry's whole name.
void kxlibNoteRecentObject(const std::string& name);

// The library is searched and offered like the program's own from now on, also after the next start.
void kxlibJoinLibrary(const std::string& path);
// Those that joined, as far as they are there.
std::vector<std::string> kxlibJoinedLibraries();

struct KX_SAVECHOICE {
    std::string entryName;
    std::string library;
    std::string comment;
    bool isInFile = false;
};
// Starts from the names given. What is in a file can go into one again: the person then says so instead of
// choosing a library. Nothing when cancelled.
std::optional<KX_SAVECHOICE> kxlibSaveEntryDialog(KX_APPRECORD* app, HWND owner, const KX_SAVECHOICE& start);
