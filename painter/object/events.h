// What the painter and its views tell and ask each other through the notification publisher.
#pragma once

#include <vector>

#include "host/services.h"

struct PZV_PAINTER;

// Questions carry the address of one of these in lParam. It is 0 unless somebody answers.
using PZV_ANSWER = std::intptr_t;

constexpr unsigned PZVE_COMMAND = 256;  // wParam: PZV_COMMANDRECORD*; a command that the frame doesn't run
constexpr unsigned PZVE_GETPREVIEW = 34001;  // answer: the object to preview, prepared when there is none yet
constexpr unsigned PZVE_HOSTCHANGE = 34003;  // wParam: what a property dialog changed
constexpr unsigned PZVE_HOST34012 = 34012;   // wParam: address of the lParam of the host's KXFM_3
constexpr unsigned PZVE_OBJECTEVENT = 35001;     // wParam: PZV_OBJECTNAMED*: see window_messages.h
constexpr unsigned PZVE_QUERYCLOSE = 35004;      // answer 1 keeps the document open
constexpr unsigned PZVE_DISCONNECTING = 35008;   // last use of the application's transaction
constexpr unsigned PZVE_HOST35009 = 35009;       // likewise, of KXFM_25
constexpr unsigned PZVE_GETOBJECT = 35010;       // answer: PZV_PAINTER*, from the design view
constexpr unsigned PZVE_STYLETOOLBAR = 35011;    // wParam: const KXTEXTSTYLE*
constexpr unsigned PZVE_TOOLCOLOR700 = 35012;    // wParam: const KXCOLORCHOICE*; the background colour
constexpr unsigned PZVE_TOOLCOLOR702 = 35013;    // likewise; the text colour
constexpr unsigned PZVE_OBJECTLOADED = 35014;    // the painter's record is complete and holds an object
constexpr unsigned PZVE_GETEDITCONTEXT = 35015;  // answer: PZV_PAINTER*, from the painter
constexpr unsigned PZVE_OBJECTGONE = 35016;      // the record is freed
constexpr unsigned PZVE_MODIFIED = 35017;        // the design was changed
constexpr unsigned PZVE_PREVIEW = 35018;         // answer: the window in which the preview runs
constexpr unsigned PZVE_CLEARSELECTION = 35019;
constexpr unsigned PZVE_SELECTIONCHANGED = 35020;  // other controls are selected, or none
// wParam: address of a const ZVE_OBJECT*, the design as it was changed where it runs
constexpr unsigned PZVE_REPLACEOBJECT = 35021;
constexpr unsigned PZVE_TOOLCHANGED = 35022;     // a tool or a toolbar's value changed
constexpr unsigned PZVE_LISTCHANGED = 35025;     // controls came or went, or a band is selected
constexpr unsigned PZVE_OBJECTREPLACED = 35027;  // there is a record again, for the design that was left
constexpr unsigned PZVE_ROWSRESET = 35028;
constexpr unsigned PZVE_ROWS35030 = 35030;  // a view's rows were changed by a step that was taken back
constexpr unsigned PZVE_ROWS35032 = 35032;  // wParam: a command on rows; answer 1: it means the active view's
constexpr unsigned PZVE_QUERYRETRIEVE = 35033;  // answer 1: rows can be retrieved
constexpr unsigned PZVE_PROPERTYCHANGE = 35034;
constexpr unsigned PZVE_ROWS35035 = 35035;    // the preview has rows of its own again
constexpr unsigned PZVE_ROWS35036 = 35036;    // the preview shows the rows that the object keeps
constexpr unsigned PZVE_RETRIEVING = 35038;   // answer 1: the preview retrieves
constexpr unsigned PZVE_CONTROLLIST = 35037;  // wParam: the gob whose name or tag changed
constexpr unsigned PZVE_CLOSING = 35041;
constexpr unsigned PZVE_REFRESHPROPERTIES =
    35042;                                    // wParam: const HGOB*, or null; what the property view shows
constexpr unsigned PZVE_QUERYMOVE = 35043;    // answer 1 refuses a move
constexpr unsigned PZVE_STYLECHANGE = 35044;  // the object was read anew from a file
constexpr unsigned PZVE_SAVING = 35045;
constexpr unsigned PZVE_QUERYSAVE = 35046;  // answer 1 stops the save
constexpr unsigned PZVE_DESIGNCLOSE = 35047;
constexpr unsigned PZVE_EDITED = 35048;  // wParam: const PZV_EDIT*, see editing/edit.h
// Answer: IKX_History*, of an active view with one of its own. wParam: std::string*, to be filled by the view
// in which a person is typing, with the name of the step that this will be.
constexpr unsigned PZVE_GETSTEPS = 35049;

// The preview's rows are about to make room for others; answer 1: a person keeps them, or could not save
// them. Ask right before the act: who gives up his changes is not asked again about them.
constexpr unsigned PZVE_QUERYROWSGO = 35050;  // wParam: const KX_DBLOGIN*, when another database is why
constexpr unsigned PZVE_CONNECTED = 35052;    // to a database that the person chose
// The preview's rows are about to be saved, as the design has them by now; answer 1: it shows those that the
// design keeps.
constexpr unsigned PZVE_QUERYKEPTROWS = 35051;

constexpr unsigned PZVE_ARRANGEROWS = 35053;  // the preview's rows are filtered and sorted once more

constexpr unsigned PZVOC_VIEWGONE = 0x70000030;    // the active view went away
constexpr unsigned PZVOC_VIEWACTIVE = 0x70000031;  // wParam: const char*, the code of the view now active
constexpr unsigned PZVOC_INITMENU = 0x70000032;
constexpr unsigned PZVOC_MENUSTATE = 0x70000035;   // wParam: const PZV_MENUSTATE*
constexpr unsigned PZVOC_QUERYVIEW = 0x70000036;   // wParam: view code; answer 1: that view is open
constexpr unsigned PZVOC_VIEWCLOSED = 0x70000037;  // wParam: code of the view that was current among its like
constexpr unsigned PZVOC_HASVIEW = 0x70000038;     // wParam: view code; answer 1: there is such a view
constexpr unsigned PZVOC_SHOWVIEW = 0x70000040;    // wParam: code of the view to come forward
constexpr unsigned PZVOC_VIEWUNUSED = 0x70000041;  // wParam: code of a view that the object has no use for
// wParam: HWND, which has the focus; the view that it stands in becomes active. Answer 1: it works on what
// the design view selects, which is to be active in its place.
constexpr unsigned PZVOC_FOLLOWFOCUS = 0x70000047;
constexpr unsigned PZVOC_FINISHEDITS = 0x70000044;  // edits under way end; answer 1: a cell refuses its own

// ---- Only hosts publish these ----
constexpr unsigned PZVE_PREVIEW35024 = 35024;  // the active preview tells the states of its commands again
// The current preview answers; without one nobody does.
constexpr unsigned PZVE_HOST34019 = 34019;        // answer: const ZVE_OBJECT*, which runs there
constexpr unsigned PZVE_PREVIEW35026 = 35026;     // answer: its IKX_Subscriber*, which hears events by itself
constexpr unsigned PZVE_PREVIEW35031 = 35031;     // it comes forward; answer 1
constexpr unsigned PZVE_RETRIEVE = 35039;         // as its command does, also to end a retrieval; answer 1
constexpr unsigned PZVOC_COMMAND33 = 0x70000033;  // as PZVE_COMMAND, for the preview alone
// A host reads the object anew in between. Answer 1 to the first: the person keeps the preview's rows.
constexpr unsigned PZVOC_BEFOREREBUILD = 0x70000042;
constexpr unsigned PZVOC_AFTERREBUILD = 0x70000043;

struct PZV_COMMANDRECORD {
    unsigned command = 0;
    HWND control = nullptr;
    unsigned notification = 0;
};

// Which commands of a view can be used now. Drop-downs and popup menus have numbers of their own here.
struct PZV_COMMANDSTATE {
    unsigned command = 0;
    unsigned flags = 0;  // PZVMS_…
};
using PZV_MENUSTATE = std::vector<PZV_COMMANDSTATE>;
constexpr unsigned PZVMS_ENABLED = 1;
constexpr unsigned PZVMS_GRAYED = 2;
constexpr unsigned PZVMS_CHECK = 4;
constexpr unsigned PZVMS_UNCHECK = 8;

constexpr const char* PZVIEW_DESIGN = "ZVLO";
constexpr const char* PZVIEW_PREVIEW = "ZVPR";
constexpr const char* PZVIEW_COLUMNS = "ZVCS";
constexpr const char* PZVIEW_DATA = "ZVDA";
constexpr const char* PZVIEW_CONTROLS = "ZVCL";
constexpr const char* PZVIEW_XML = "ZVEX";
constexpr const char* PZVIEW_PROPERTIES = "KXPL";

// Publishes a question, and returns what somebody answers; 0: nobody does.
inline PZV_ANSWER pzvAsk(IKX_Publisher& publisher, unsigned event, WPARAM wParam = 0,
                         IKX_Subscriber* sender = nullptr) {
    PZV_ANSWER answer = 0;
    publisher.Publish(sender, event, wParam, reinterpret_cast<LPARAM>(&answer));
    return answer;
}
inline bool pzvMayRowsGo(IKX_Publisher& publisher) {
    return pzvAsk(publisher, PZVE_QUERYROWSGO) == 0;
}
inline bool pzvIsViewOpen(IKX_Publisher& publisher, const char* viewCode) {
    return pzvAsk(publisher, PZVOC_QUERYVIEW, reinterpret_cast<WPARAM>(viewCode)) != 0;
}
