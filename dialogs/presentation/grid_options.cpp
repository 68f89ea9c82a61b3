/*
 * Holds the options page for the design grid and the preview, and keeps its record in the
 * application's preferences. One table binds the page's controls to members of the record, two
 * others bind preference keys to the same members. Reading and writing both loop over the key
 * tables, so an entry added there is at once read and written.
 */
#include "dialogs/presentation/grid_options.h"

#include "painter/object/preferences.h"

namespace {

using enum grid_options::Id;
// The page's lower limit for both distances, in pixels; the record's own default of 8 lies above
// it.
constexpr int kLeastDistance = 4;

constexpr DialogControl kDistances[] = {
    dialog::label("&X :").at(0, 0),
    dialog::edit(kX, ES_NUMBER).at(0, 1).size(6),
    dialog::label("&Y :").at(0, 2),
    dialog::edit(kY, ES_NUMBER).at(0, 3).size(6),
};
constexpr DialogControl kControls[] = {
    dialog::check(kSnap, "&Snap to Grid").at(0, 0),
    dialog::check(kShow, "Show &Grid").at(1, 0),
    dialog::panel(kDistances).at(2, 0),
    dialog::check(kRuler, "Show &Ruler").at(3, 0),
    dialog::check(kEdges, "Show &Edges").at(4, 0),
    dialog::check(kRetrieve, "Re&trieve on Preview").at(5, 0),
};
constexpr DialogTemplate kLayout{"Alignment Grid", kControls};
const zvDialogResource kKnown{PZV_GRIDPAGE, kLayout};

constexpr forms::Field<PZV_GRIDOPTIONS> kFields[] = {
    {forms::Check{kSnap}, &PZV_GRIDOPTIONS::snaps},
    {forms::Check{kShow}, &PZV_GRIDOPTIONS::isShown},
    {forms::Number{kX, kLeastDistance}, &PZV_GRIDOPTIONS::x},
    {forms::Number{kY, kLeastDistance}, &PZV_GRIDOPTIONS::y},
    {forms::Check{kRuler}, &PZV_GRIDOPTIONS::rulers},
    {forms::Check{kEdges}, &PZV_GRIDOPTIONS::outlines},
    {forms::Check{kRetrieve}, &PZV_GRIDOPTIONS::retrievesOnPreview},
};
const forms::Form<PZV_GRIDOPTIONS> kForm{.fields = kFields, .help = {0, 100}};

// The member pointer lets one loop serve all keys of a kind. Distances and switches need separate
// tables because their members differ in type.
template <class Value>
struct Preference {
    const char* key;
    Value PZV_GRIDOPTIONS::*value;
};
constexpr Preference<int> kDistanceKeys[] = {{"GridX", &PZV_GRIDOPTIONS::x}, {"GridY", &PZV_GRIDOPTIONS::y}};
constexpr Preference<bool> kSwitchKeys[] = {
    {"GridOn", &PZV_GRIDOPTIONS::snaps},
    {"GridShow", &PZV_GRIDOPTIONS::isShown},
    {"ruler", &PZV_GRIDOPTIONS::rulers},
    {"outline_objects", &PZV_GRIDOPTIONS::outlines},
    {"PreviewRetrieve", &PZV_GRIDOPTIONS::retrievesOnPreview},
};

constexpr const char* kRetainsRows = "preview_retaindata";

}  // namespace

PZV_GRIDOPTIONS pzvReadGridOptions(KX_APPRECORD* app) {
    PZV_GRIDOPTIONS options;
    const auto read = [&](const char* key, int unset) {
        return kxsysProfileGetInt(app, PZV_PREFERENCES, key, unset);
    };
    // The member's present value is handed over as the one for an unset key, so the defaults stand
    // only in the record: without GridX the distance stays 8.
    for (const auto& [key, value] : kDistanceKeys) options.*value = read(key, options.*value);
    for (const auto& [key, value] : kSwitchKeys) options.*value = read(key, options.*value) != 0;
    // Unlike the switches above, a negative number counts as off here: -1 turns ruler on, but not
    // this.
    options.retainsRows = read(kRetainsRows, options.retainsRows) > 0;
    return options;
}

void pzvWriteGridOptions(KX_APPRECORD* app, const PZV_GRIDOPTIONS& options) {
    const auto write = [&](const char* key, int value) {
        kxsysProfileSetString(app, PZV_PREFERENCES, key, std::to_string(value));
    };
    // Numbers are written as decimal text and switches as 0 or 1, which the integer read above
    // takes back.
    for (const auto& [key, value] : kDistanceKeys) write(key, options.*value);
    for (const auto& [key, value] : kSwitchKeys) write(key, options.*value);
    // Written as 1 whatever the options hold, since no control offers it. A stored 0 therefore
    // lasts only until the options are next written.
    write(kRetainsRows, true);
}

std::intptr_t PZV_PSXgridDlgProc(HWND page, UINT message, WPARAM wParam, LPARAM lParam) {
    return forms::AnswerPage(kForm, page, message, wParam, lParam);
}
