// The painter's library as the host calls it.
#pragma once

#include "generate/new_object.h"
#include "host/host.h"

// Makes the library ready; to be called once, before the first painter is made.
void PZV_Startup();

// The open mode for a report painter: the object is a report of the library that it came from, and stays
// there.
constexpr unsigned PZV_REPORTMODE = 1028;
// Opens the object in a painter of its own; one that is open already comes to front instead. Where the
// request names none, the person chooses it. Answers the painter's window, or null after the person was told
// why.
HWND PZV_Create(unsigned openMode, const PZV_OPENREQUEST& request, KX_APPRECORD* app);

// Opens a new object that is described already. Null also without a description.
HWND OpenPainterForRequest(const std::shared_ptr<const PZV_WIZARDREQUEST>& newObject, KX_APPRECORD* app);

// ---- Only hosts call this ----
// Prints a library's entry, as its painter does, on a printer whose job the caller has opened, for as long
// as the owner window exists. False when the entry can't be loaded.
bool PZV_PrintLibraryEntry(KX_APPRECORD* app, const std::string& library, const std::string& entry,
                           HWND owner, HDC printer);
