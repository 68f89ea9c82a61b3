// The reports within its rows that an object keeps beside them. Each belongs to a control, by its name, and
// to a row, by its number. While the object is designed each knows what it was asked for: a control may ask
// for something else by now, and for the same again later.
#pragma once

#include <string>
#include <vector>

#include "engine/engine.h"
#include "win32/types.h"

// What a file or a save brought is what its object asks for. The design may be that object without controls.
void zveNoteWhatReportsAnswer(zve::Object& design, const zve::Object& object);
// Before it is stored: without those that it asks for no more, and without notes.
void zveDropUnaskedReports(zve::Object& object);
// One of its controls asks for something that nothing was retrieved for.
bool zveLacksReports(const zve::Object& object);

bool zveRenameKeptReports(zve::Object& object, const std::string& from,
                          const std::string& to);  // false: none
bool zveKeepsReports(const zve::Object& object);
// Some of the object's rows came, went or changed: `places` tells where the former ones stand now, from 1; 0:
// it is gone. `after` may be its design without controls.
void zveFollowKeptRows(const ZVE_OBJECT& before, const std::vector<long>& places, zve::Object& after);

// From now on the object of a control keeps its rows as they show, or all as zveAllSavedRows tells them.
// Answers the places of those that it kept before.
enum class ZVE_ROWS { SHOWN, ALL };
std::vector<long> zveKeepRows(HWND control, ZVE_ROWS which);
// The object has a row for each that shows, also for those that only began by themselves here.
void zveWantAllRows(HWND control);

// Gives an object that keeps a control's rows those within them that it lacks. False: not all have come, and
// zveLastMessage tells why.
bool zveKeepReports(HWND control, ZVE_OBJECT* object);
// Before a control's rows go where a person wants them: he is asked for what reports within them get from
// nobody. False: he cancelled it, and zveLastMessage is empty.
bool zveAskForReports(HWND control);
void zveNeedReports(HWND control);  // those that lack in the control: they come by themselves
