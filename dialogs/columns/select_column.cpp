#include "dialogs/columns/select_column.h"

#include <algorithm>

#include "dialogs/form/form.h"

namespace {

enum Id { kColumns = 110, kHelp, kRowLabel, kRow };

struct Choice {
    std::vector<int> places;  // in the table
    int row = 1;
};

constexpr DialogControl kControls[] = {
    dialog::listBox(kColumns, 0, LBS_EXTENDEDSEL).at(0, 0, 1, 2).size(36, 12),
    dialog::label("&Row in detail:", kRowLabel).at(1, 0),
    dialog::edit(kRow, ES_NUMBER).at(1, 1).size(6),
};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel(), dialog::button(kHelp, "&Help")};
constexpr DialogTemplate kLayout{"Select Column", kControls, kButtons};

constexpr forms::Field<Choice> kFields[] = {
    {forms::Selection{kColumns}, &Choice::places},
    {forms::Count{kRow}, &Choice::row},
};

// The first column that no control shows yet.
std::vector<int> FirstUnused(const PZV_PAINTER& painter) {
    const std::vector<PZV_TABLECOLUMN>& columns = painter.object->table.columns;
    const auto isUnused = [&](const PZV_TABLECOLUMN& column) {
        return std::ranges::none_of(painter.controls, [&](const auto& entry) {
            return entry.second->kind == PZV_KIND::COLUMN && entry.second->number("id") == column.number;
        });
    };
    const auto found = std::ranges::find_if(columns, isUnused);
    if (found == columns.end()) return {};
    return {static_cast<int>(found - columns.begin())};
}

}  // namespace

std::optional<PZV_CHOSENCOLUMN> pzvSelectColumnDialog(const PZV_PAINTER& painter, HWND owner) {
    const std::vector<PZV_TABLECOLUMN>& columns = painter.object->table.columns;
    const int rows = painter.object->rowsPerDetail;
    const bool hasRows = rows > 1;
    const auto allowOk = [](HWND dialog, const Choice& entered) {
        EnableWindow(GetDlgItem(dialog, IDOK), entered.places.size() == 1);
    };
    const auto open = [&](const forms::Place& place, Choice& entered) {
        allowOk(place.dialog, entered);
        for (const PZV_TABLECOLUMN& column : columns)
            SendDlgItemMessage(place.dialog, kColumns, LB_ADDSTRING, 0,
                               reinterpret_cast<LPARAM>(column.name.c_str()));
        for (const int id : {kRowLabel, kRow})
            ShowWindow(GetDlgItem(place.dialog, id), hasRows ? SW_SHOW : SW_HIDE);
    };
    const auto used = [&](HWND dialog, Choice& entered, int control, unsigned notification) {
        allowOk(dialog, entered);
        if (control == kColumns && notification == LBN_DBLCLK) PostMessage(dialog, WM_COMMAND, IDOK, 0);
        return false;
    };
    const auto refuse = [&](HWND, Choice& entered) {
        return hasRows && (entered.row < 1 || entered.row > rows) ? int{kRow} : 0;
    };
    Choice choice{FirstUnused(painter)};
    const forms::Form<Choice> form{
        .fields = kFields, .help = {kHelp, 124}, .open = open, .refuse = refuse, .used = used};
    if (!forms::EditInDialog(kLayout, form, owner, choice)) return std::nullopt;
    const PZV_TABLECOLUMN& column = columns[static_cast<std::size_t>(choice.places.front())];
    return PZV_CHOSENCOLUMN{column.number, hasRows ? choice.row : 0};
}
