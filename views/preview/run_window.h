// Windows in which objects run outside of a painter: reports from a library, a viewer that opens them,
// queries made up on the spot, and whatever else the host hands over.
#pragma once

#include "dialogs/datasource/sql_select.h"
#include "host/frame.h"
#include "painter/object/compiled.h"
#include "views/preview/running.h"

// How the window was asked for; any other number counts as the first.
constexpr unsigned PZVT_RUNSOBJECT = 1030;
constexpr unsigned PZVT_RUNSVIEWER = 1031;
constexpr unsigned PZVT_RUNSENTRY = 1032;
constexpr unsigned PZVT_RUNSREPORT = 1033;
constexpr unsigned PZVT_RUNSREPORTENTRY = 1034;

// False when the person gave it up. The program is connected.
using PZVT_ASKSELECT = std::function<bool(HWND owner, PZV_SQLSELECT& select)>;

struct PZVT_RUNREQUEST {
    PZV_COMPILED object{};                      // null: `entry` names it
    PZV_OPENREQUEST entry{};                    // empty: the person chooses one
    std::string title{};                        // empty: the usual one
    unsigned flags = 0;                         // PZVT_…
    std::shared_ptr<std::string> retained{};    // rows kept between runs; null: nobody keeps any
    std::optional<PZVT_ARGVALUES> arguments{};  // of each retrieval; nothing: the person is asked
    PZVT_ASKSELECT askSelect{};                 // for PZVT_ADHOC; null: a quick select
};
// Answers the document window; null after the person was told why, or chose nothing. The owner is the
// document that the window was opened from.
HWND PZVT_Create(HWND owner, unsigned mode, PZVT_RUNREQUEST request, KX_APPRECORD* app);

// The same, with the mode that the flags ask for.
HWND pzvPreview(HWND owner, KX_APPRECORD* app, PZVT_RUNREQUEST request);

// ---- Only hosts call this ----
// What can be asked of a stored object and of its controls: a line for each, with its name, a tab and the
// names of its attributes. Empty when there is no such object.
std::string pzvPreviewObjects(std::span<const std::string> libraries, std::string_view entry);
