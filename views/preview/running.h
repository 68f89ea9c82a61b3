// An object that runs with its rows: what the painter's preview and the run window have in common.
// Retrieving, printing, saving and asking let messages through, and any of them may end it: its window is
// null then. The record stays until the outermost call is back, so whoever called out looks at the window
// first.
#pragma once

#include <functional>
#include <optional>

#include "control/control.h"
#include "dialogs/rows/find.h"
#include "dialogs/rows/governor_settings.h"
#include "host/host.h"
#include "painter/object/compiled.h"
#include "painter/object/events.h"
#include "painter/object/object_definition.h"
#include "views/preview/shown_rows.h"
#include "views/row_steps.h"
#include "views/typed_text.h"

// How it runs.
constexpr unsigned PZVT_EDITSTEXT = 0x0010;  // rich text
constexpr unsigned PZVT_ADHOC = 0x0020;      // read only; Retrieve asks for a SELECT of its own
constexpr unsigned PZVT_REPORT = 0x0080;     // read only, and shown in pages
constexpr unsigned PZVT_VIEWER = 0x0100;
constexpr unsigned PZVT_DESIGN = 0x0200;     // a painter's: it gets the object back when that was changed
constexpr unsigned PZVT_RETRIEVES = 0x2400;  // at once; else the person's preference says so

struct PZVT_RUNWINDOW {
    PZVT_RUNWINDOW() = default;
    PZVT_RUNWINDOW(const PZVT_RUNWINDOW&) = delete;
    PZVT_RUNWINDOW& operator=(const PZVT_RUNWINDOW&) = delete;

    // ---- Where it runs
    KX_APPRECORD* app = nullptr;
    HWND window = nullptr;    // holds the control; null once it is gone
    HWND document = nullptr;  // whose commands it has
    HWND control = nullptr;
    std::string title;  // of message boxes
    std::string name;   // of the object; empty: it has none yet
    unsigned flags = 0;
    // Which rows or pages are in sight; the second text is empty unless pages lie side by side.
    std::function<void(const std::string& place, const std::string& across)> showPlace;

    // ---- Rows
    std::optional<PZVT_ARGVALUES> arguments;  // nothing: the control asks for them
    bool takesAnswers = false;                // that the person gave it before; he asks for no rows now
    bool hasOtherDatabase = false;            // whose rows nobody has asked for yet
    std::shared_ptr<std::string> retained;    // rows kept between runs; null: nobody keeps any
    preview::ShownRows rows;
    // Stores those of the design after a change, as the step that a text names.
    std::function<void(unsigned stepTextId)> storeRows;
    PZVT_FINDREQUEST find;
    std::optional<views::RowSteps> steps;  // nothing: no changes of rows can be taken back
    PZV_ITEMCHANGE changing;               // the cell that a person is changing
    views::TypedText typed;

    // ---- What goes on
    std::string told;        // by the control, the last time
    bool saysSaved = false;  // the status bar, of the rows
    host::Connected connected;
    bool followsDesign = false;  // by itself: a warning of the step that changed it stays to be read
    bool retrieving = false;
    bool printing = false;
    bool saving = false;     // rows to the database
    bool importing = false;  // rows out of a file
    PZV_GOVERNOR governor;
    long arrived = 0;
    DWORD lastTold = 0;
    bool limitHit = false;  // of rows or of time
};

// ---- Showing (showing.cpp)
// With the rows that the object brings; the caller knows whose they are. Null when the object can't run, or
// the window went while its rows came; the former control stays, and is the caller's, whichever way it goes.
HWND pzvtSetupControl(PZVT_RUNWINDOW& run, PZV_COMPILED object, preview::ShownRows whose = {});
// The control stays, and shows another design; where it keeps no rows, those that the design brings.
void pzvtChangeDesign(PZVT_RUNWINDOW& run, PZV_COMPILED design, ZVE_KEPT kept, preview::ShownRows whose);
void pzvtResize(const PZVT_RUNWINDOW& run, int width, int height);
// Shows on the status bar which rows are in sight, or in print preview which pages.
void pzvtShowStatus(const PZVT_RUNWINDOW& run);
// Its number in the print preview.
std::string pzvtPageShown(const PZVT_RUNWINDOW& run);
// The status bar's layout for a window with two panes of its own beside the host's.
PZV_STATUSLAYOUT pzvtStatusLayout(int width);
void pzvtShowReady(const PZVT_RUNWINDOW& run);
void pzvtRowsDiffer(PZVT_RUNWINDOW& run);  // from those that were saved
void pzvtErrorBox(const PZVT_RUNWINDOW& run, unsigned textId,
                  std::initializer_list<std::string> arguments = {});
std::string pzvtDescribe(const PZVT_RUNWINDOW& run, std::string_view path);  // empty: there is no answer
// Changes how the rows are shown, not what the object is.
void pzvtModifyDisplay(const PZVT_RUNWINDOW& run, std::string_view assignments);
PZV_STYLE pzvtStyle(const PZVT_RUNWINDOW& run);
bool pzvtIsPrintPreview(const PZVT_RUNWINDOW& run);

// ---- Retrieving (retrieving.cpp)
bool pzvtConnect(PZVT_RUNWINDOW& run);        // false: the person was told why
void pzvtDisconnecting(PZVT_RUNWINDOW& run);  // the transaction is about to go
bool pzvtHasDataSource(const ZVE_OBJECT& object);
bool pzvtHasDataSource(const PZVT_RUNWINDOW& run);
bool pzvtHasRows(const PZVT_RUNWINDOW& run);  // also where a filter hides them all
bool pzvtRetrieve(PZVT_RUNWINDOW& run);
bool pzvtCameToNothing(const PZVT_RUNWINDOW& run);  // it ended before the first row
void pzvtFetchWaiting(PZVT_RUNWINDOW& run);         // the person may cancel it: then the others wait on
void pzvtRetrievalStarted(PZVT_RUNWINDOW& run);     // the person has answered what it depends on
void pzvtRowRetrieved(PZVT_RUNWINDOW& run);         // stops at the limit
void pzvtEndRetrieve(PZVT_RUNWINDOW& run);          // what came stays
// The window hands on its timers; false for one of its own.
bool pzvtTimer(PZVT_RUNWINDOW& run, WPARAM timer);
// The rows stand in another order, or are others: steps that know them by their numbers are void.
void pzvtRowsReordered(PZVT_RUNWINDOW& run);

// ---- Saving (saving.cpp)
// What is typed goes into its cell. False: that refuses it, and the person knows why, or the window is gone.
bool pzvtAcceptEdit(const PZVT_RUNWINDOW& run);
bool pzvtIsReadOnly(const PZVT_RUNWINDOW& run);
bool pzvtHasRowsToLose(const PZVT_RUNWINDOW& run);  // changed ones that can't be saved
bool pzvtIsTypedInto(const PZVT_RUNWINDOW& run);    // Tab leads to a field
// True only when the database has committed the rows.
bool pzvtUpdate(PZVT_RUNWINDOW& run);
bool pzvtHasUnsavedRows(const PZVT_RUNWINDOW& run);  // or texts that people wrote for them
bool pzvtHasUnsavedRowsOf(const PZVT_RUNWINDOW& run, const KX_DBLOGIN& login);  // that came from there
// Asks about rows that aren't saved. False: the person wants to go on with them.
bool pzvtQuerySaveChanges(PZVT_RUNWINDOW& run);
// Hands the rows to whoever keeps them between runs.
void pzvtRetainRows(PZVT_RUNWINDOW& run);
// Whether the window may close: asks about unsaved rows, and tells what else stands against it.
bool pzvtMayClose(PZVT_RUNWINDOW& run);
void pzvtDestroy(PZVT_RUNWINDOW& run);  // its window goes
void pzvtSaveRowsAs(PZVT_RUNWINDOW& run);
void pzvtSaveReportAs(PZVT_RUNWINDOW& run);
void pzvtSendReport(PZVT_RUNWINDOW& run);
