// Bringing a painter's object into a library or file. A save is whole, or nothing happened: then the person
// was told why, and the object still counts as changed.
#pragma once

#include "painter/object/painter.h"

struct KX_LIBOBJECT;

// What the frame's savedObject says of an object in a report file; in a source file it is a KXOBJECT_FILE.
constexpr unsigned PZV_SAVEDREPORT = 5;

// True when nothing is lost by going on: the object is unchanged, was saved, or the person lets the changes
// go.
bool pzvPromptSave(PZV_PAINTER& painter);
bool pzvHasChanges(const PZV_PAINTER& painter);
// Rows that a report is to be saved with, though its design is the same.
bool pzvHasOtherRows(const PZV_PAINTER& painter);
// The design has them from now on, and a save brings them into the file: the preview is about to close, or
// the person to be asked about changes.
void pzvKeepOtherRows(PZV_PAINTER& painter);

// Where the object came from. A new one has no such place: the person chooses it.
bool pzvSaveInPlace(PZV_PAINTER& painter);
// Where the person chooses; the object goes on as what is stored there.
bool pzvSaveUnderNewName(PZV_PAINTER& painter);
// Into a file that the person chooses, whose extension says in which form. The object keeps its place; a new
// one gets this.
bool pzvSaveCopy(PZV_PAINTER& painter);
// Gives the program that holds the object what that shall keep: the object with its rows, and the data of its
// OLE controls.
bool pzvSaveReport(PZV_PAINTER& painter, KX_LIBOBJECT& storage);
// The file or library entry of that name, as it is now.
PZV_STORED pzvStoredAs(const std::string& name, bool isFile);
// It was stored, and is there no more.
bool pzvIsDeleted(const PZV_PAINTER& painter);
// Another one was stored in its place meanwhile.
bool pzvIsReplaced(const PZV_PAINTER& painter);
