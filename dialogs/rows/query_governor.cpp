#include "dialogs/rows/query_governor.h"

#include "control/control.h"
#include "dialogs/form/form.h"
#include "engine/format/display_format.h"
#include "painter/object/preferences.h"

namespace {

constexpr const char* kTimeKey = "report_governor_time_limit";

// In the order of the columns in which the dialog shows them.
struct Setting {
    int column;
    const char* key;
    int PZV_GOVERNOR::*member;
    int otherwise;
};
constexpr int kTimeLimitColumn = 6;
constexpr Setting kSettings[] = {
    {1, "report_governor_tables", &PZV_GOVERNOR::tables, 0},
    {2, "report_governor_tablescount", &PZV_GOVERNOR::tablesCount, 0},
    {3, "report_governor_rows", &PZV_GOVERNOR::rows, 0},
    {4, "report_governor_rows_limit", &PZV_GOVERNOR::rowsLimit, 0},
    {5, "report_governor_time", &PZV_GOVERNOR::time, 0},
    {7, "report_governor_cross", &PZV_GOVERNOR::cross, 2},
    {8, "report_governor_outerjoin", &PZV_GOVERNOR::outerJoin, 0},
    {9, "report_governor_distinct", &PZV_GOVERNOR::distinct, 0},
};

PZV_GOVERNOR Read(KX_APPRECORD* app) {
    PZV_GOVERNOR values;
    for (const Setting& setting : kSettings)
        values.*setting.member = kxsysProfileGetInt(app, PZV_PREFERENCES, setting.key, setting.otherwise);
    const zve::Value limit =
        zve::parseValue(kxsysProfileGetString(app, PZV_PREFERENCES, kTimeKey, "00:00:00"), zve::Type::Time);
    if (const auto* time = std::get_if<zve::Time>(&limit)) values.timeLimit = *time;
    return values;
}

void Write(KX_APPRECORD* app, const PZV_GOVERNOR& values) {
    for (const Setting& setting : kSettings)
        kxsysProfileSetString(app, PZV_PREFERENCES, setting.key, std::to_string(values.*setting.member));
    kxsysProfileSetString(app, PZV_PREFERENCES, kTimeKey, zve::plainText(values.timeLimit));
}

// ---- The dialog ----

enum Id { kGrid = 111, kHelp };

constexpr DialogControl kControls[] = {
    dialog::control("kxzv90", kGrid, "zvo(report_governor)", WS_TABSTOP).at(0, 0).size(46, 16)};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel(), dialog::button(kHelp, "&Help")};
constexpr DialogTemplate kLayout{"Query Governor", kControls, kButtons};

void FillGrid(const forms::Place& place, PZV_GOVERNOR& values) {
    const HWND grid = GetDlgItem(place.dialog, kGrid);
    if (!zveSendMessage(grid, ZVEM_ROW_COUNT, 0, 0)) zveSendMessage(grid, ZVEM_INSERT_ROW, 0, 0);
    for (const Setting& setting : kSettings) zveSetItemLong(grid, 1, setting.column, values.*setting.member);
    zveSetItem(grid, 1, kTimeLimitColumn, values.timeLimit);
}

int TakeGrid(HWND dialog, PZV_GOVERNOR& values) {
    const HWND grid = GetDlgItem(dialog, kGrid);
    if (zveSendMessage(grid, ZVEM_ACCEPT_EDIT, 0, 0) < 0) return kGrid;
    for (const Setting& setting : kSettings) {
        double number = 0;
        zveGetItemNumber(grid, 1, setting.column, &number);
        values.*setting.member = static_cast<int>(number);
    }
    zve::Value limit;
    zveGetItem(grid, 1, kTimeLimitColumn, &limit);
    const auto* time = std::get_if<zve::Time>(&limit);
    values.timeLimit = time ? *time : zve::Time{};
    return 0;
}

// Whoever switches a limit on that has no value yet is offered one.
void OfferLimit(HWND grid) {
    struct Offer {
        int column;
        int limit;
        zve::Value value;
    };
    const Offer offers[] = {
        {1, 2, std::int64_t{5}}, {3, 4, std::int64_t{1000}}, {5, kTimeLimitColumn, zve::Time{.minute = 10}}};
    const long column = zveSendMessage(grid, ZVEM_CURRENT_COLUMN, 0, 0);
    for (const Offer& offer : offers) {
        zve::Value limit;
        zveGetItem(grid, 1, offer.limit, &limit);
        const auto* time = std::get_if<zve::Time>(&limit);
        const bool isSet = time ? *time != zve::Time{} : zve::toDouble(limit).value_or(0) >= 1;
        double isOn = 0;
        zveGetItemNumber(grid, 1, offer.column, &isOn);
        if (offer.column == column && isOn < 1 && !isSet) zveSetItem(grid, 1, offer.limit, offer.value);
    }
}

bool Use(HWND dialog, PZV_GOVERNOR&, int control, unsigned notification) {
    if (control != kGrid) return false;
    const HWND grid = GetDlgItem(dialog, kGrid);
    switch (notification) {
        case ZVEN_ITEM_CHANGING:
            OfferLimit(grid);
            break;
        case ZVEN_TAB_OUT:
        case ZVEN_TAB_BACK:
            SetFocus(GetDlgItem(dialog, IDOK));
            break;
        case ZVEN_ENTER:
            zveSetActionCode(grid, 1);
            PostMessage(dialog, WM_COMMAND, IDOK, 0);
            break;
        default:
            break;
    }
    return false;
}

}  // namespace

PZV_GOVERNOR pzvReportGovernorValues(KX_APPRECORD* app) {
    return app->companionTool ? Read(app) : PZV_GOVERNOR();
}

bool pzvReportGovernorDlg(HWND owner, KX_APPRECORD* app) {
    PZV_GOVERNOR values = Read(app);
    const forms::Form<PZV_GOVERNOR> form{
        .fields = {}, .help = {kHelp, 133}, .open = FillGrid, .refuse = TakeGrid, .used = Use};
    if (!forms::EditInDialog(kLayout, form, owner, values)) return false;
    Write(app, values);
    return true;
}
