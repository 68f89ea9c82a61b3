// What a person in the companion reporting tool may ask of the database.
#pragma once

#include "engine/format/value.h"
#include "host/frame.h"

// The numbers of its controls.
namespace governor_settings {
enum Id { kGrid = 111, kHelp };
}  // namespace governor_settings

struct PZV_GOVERNOR {
    int tables = 0;  // not 0: no more than tablesCount
    int tablesCount = 0;
    int rows = 0;  // not 0: no more than rowsLimit
    int rowsLimit = 0;
    int time = 0;  // not 0: no longer than timeLimit
    zve::Time timeLimit{};
    int cross = 0;  // 0 allowed, 1 with a warning, 2 prevented; also the next two
    int outerJoin = 0;
    int distinct = 0;
};

// Read anew each time, so that a change holds for the next retrieval. Outside of the companion tool nothing
// is limited.
PZV_GOVERNOR pzvReportGovernorValues(KX_APPRECORD* app);
// False when the person cancelled.
bool pzvReportGovernorDlg(HWND owner, KX_APPRECORD* app);
