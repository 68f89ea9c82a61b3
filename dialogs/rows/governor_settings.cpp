#include "dialogs/rows/governor_settings.h"

#include <algorithm>

#include "control/control.h"
#include "dialogs/form/form.h"
#include "engine/format/display_format.h"
#include "engine/format/written_value.h"
#include "engine/object/model.h"
#include "painter/object/preferences.h"

namespace {

// In the order of the columns in which the dialog shows them.
enum Cell { kTables, kTablesCount, kRows, kRowsLimit, kTime, kTimeLimit, kCross, kOuterJoin, kDistinct };
struct Setting {
    const char* key;
    const char* otherwise;
};
constexpr Setting kSettings[] = {
    {"report_governor_tables", "0"},   {"report_governor_tablescount", "0"},
    {"report_governor_rows", "0"},     {"report_governor_rows_limit", "0"},
    {"report_governor_time", "0"},     {"report_governor_time_limit", "00:00:00"},
    {"report_governor_cross", "2"},    {"report_governor_outerjoin", "0"},
    {"report_governor_distinct", "0"},
};

forms::Grid::Cells Read(KX_APPRECORD* app) {
    forms::Grid::Cells cells;
    for (const auto& [key, otherwise] : kSettings)
        cells.push_back(kxsysProfileGetString(app, PZV_PREFERENCES, key, otherwise));
    return cells;
}

void Write(KX_APPRECORD* app, const forms::Grid::Cells& cells) {
    for (std::size_t i = 0; i < cells.size(); ++i)
        kxsysProfileSetString(app, PZV_PREFERENCES, kSettings[i].key, cells[i]);
}

zve::Time TimeIn(const std::string& text) {
    const zve::Value value = zve::parseValue(text, zve::Type::Time);
    const auto* time = std::get_if<zve::Time>(&value);
    return time ? *time : zve::Time{};
}

PZV_GOVERNOR ValuesOf(const forms::Grid::Cells& cells) {
    const auto number = [&](Cell cell) { return zve::numberIn(cells[cell]); };
    return {number(kTables),    number(kTablesCount), number(kRows),
            number(kRowsLimit), number(kTime),        TimeIn(cells[kTimeLimit]),
            number(kCross),     number(kOuterJoin),   number(kDistinct)};
}

// ---- The dialog ----

using enum governor_settings::Id;

constexpr DialogControl kControls[] = {
    dialog::control("kxzv90", kGrid, "zvo(report_governor)", WS_TABSTOP).at(0, 0).size(46, 16)};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel(), dialog::button(kHelp, "&Help")};
constexpr DialogTemplate kLayout{"Query Governor", kControls, kButtons};

struct Entered {
    forms::Grid::Value rows;
};
constexpr forms::Field<Entered> kFields[] = {{forms::Grid{kGrid}, &Entered::rows}};

// Whoever switches a limit on that has no value yet is offered one.
bool OfferLimit(HWND dialog, Entered& entered, int control, unsigned notification) {
    struct Offer {
        Cell isOn, limit;
        const char* value;
    };
    constexpr Offer kOffers[] = {
        {kTables, kTablesCount, "5"}, {kRows, kRowsLimit, "1000"}, {kTime, kTimeLimit, "00:10:00"}};
    if (control != kGrid || notification != ZVEN_ITEM_CHANGED) return false;
    const auto changed = zveSendMessage(GetDlgItem(dialog, kGrid), ZVEM_CURRENT_COLUMN, 0, 0) - 1;
    forms::Grid::Cells& cells = entered.rows.front();
    const auto* const offer = std::ranges::find(kOffers, changed, &Offer::isOn);
    if (offer == std::end(kOffers) || !zve::numberIn(cells[offer->isOn])) return false;
    std::string& limit = cells[offer->limit];
    const bool isSet = offer->limit == kTimeLimit ? TimeIn(limit) != zve::Time{} : zve::numberIn(limit) > 0;
    if (!isSet) limit = offer->value;
    return !isSet;
}

}  // namespace

PZV_GOVERNOR pzvReportGovernorValues(KX_APPRECORD* app) {
    return app->companionTool ? ValuesOf(Read(app)) : PZV_GOVERNOR();
}

bool pzvReportGovernorDlg(HWND owner, KX_APPRECORD* app) {
    Entered entered{{Read(app)}};
    const forms::Form<Entered> form{.fields = kFields, .help = {kHelp, 133}, .used = OfferLimit};
    if (!forms::EditInDialog(kLayout, form, owner, entered)) return false;
    Write(app, entered.rows.front());
    return true;
}
