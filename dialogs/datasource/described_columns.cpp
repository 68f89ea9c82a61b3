#include "dialogs/datasource/described_columns.h"

#include <algorithm>

#include "control/control.h"
#include "dialogs/datasource/calls.h"
#include "dialogs/form/form.h"
#include "engine/property/letter_case.h"
#include "painter/object/messages.h"
#include "painter/object/names.h"
#include "resources/texts.h"

namespace {

enum Id { kAdd = 110, kDelete, kInsert, kRows, kMore, kHelp = 123 };
enum Cell { kName, kType, kFormer, kLength, kDecimals, kCells };

constexpr int kMostColumns = 1000;
constexpr forms::Grid kGrid{kRows, kAdd, kDelete, kInsert, kMostColumns};
constexpr DialogControl kDescription[] = {
    dialog::control("kxzv90", kRows, "zvo(modify_result_set)", WS_TABSTOP | WS_BORDER | WS_VSCROLL)
        .at(0, 0)
        .size(66, 12),
};
constexpr auto kButtons = forms::ButtonsOf(kGrid, kHelp);
constexpr DialogTemplate kLayout{"Result Set Description", kDescription, kButtons};

// How the procedure is called shows on demand.
constexpr DialogControl kResultSet[] = {
    dialog::panel(kDescription).at(0, 0),
    dialog::panel(calls::kControls).at(1, 0).fold(),
};
constexpr auto kModifyButtons = forms::ButtonsOf(
    kGrid, kHelp, dialog::button(calls::kProcedures, "&Procedures...").hidden(),
    dialog::button(calls::kArguments, "A&rguments...").hidden(), dialog::button(kMore, "&More >>").hidden());
constexpr DialogTemplate kModifyLayout{"Modify Result Set Description", kResultSet, kModifyButtons};
constexpr int kCallControls[] = {calls::kTextLabel,  calls::kText,  calls::kResultLabel, calls::kResult,
                                 calls::kPasteLabel, calls::kPaste, calls::kProcedures,  calls::kArguments};

struct Entered : calls::Call {
    forms::Grid::Value rows{};
};
constexpr forms::Field<Entered> kFields[] = {{kGrid, &Entered::rows}};
constexpr forms::Field<Entered> kModifyFields[] = {
    {kGrid, &Entered::rows},
    {forms::Lines{{calls::kText}}, &Entered::text},
    {forms::Count{calls::kResult}, &Entered::result},
};

constexpr int Code(zve::Type type) {
    return static_cast<int>(type);
}
constexpr forms::Option kTypes[] = {
    {"string", Code(zve::Type::String)},      {"number", Code(zve::Type::Number)},
    {"decimal", Code(zve::Type::Decimal)},    {"long", Code(zve::Type::Long)},
    {"ulong", Code(zve::Type::UnsignedLong)}, {"real", Code(zve::Type::Real)},
    {"date", Code(zve::Type::Date)},          {"time", Code(zve::Type::Time)},
    {"datetime", Code(zve::Type::DateTime)},  {"timestamp", Code(zve::Type::Timestamp)},
};

forms::Grid::Cells RowOf(const ZVE_NEWCOLUMN& column, int former = 0) {
    const auto* const type = std::ranges::find(kTypes, column.type, &forms::Option::value);
    forms::Grid::Cells row(kCells);
    row[kName] = column.name;
    row[kType] = type == std::end(kTypes) ? kTypes[0].text : type->text;
    row[kFormer] = former ? std::to_string(former) : "-1";
    row[kLength] = std::to_string(column.length);
    row[kDecimals] = std::to_string(column.decimals);
    return row;
}

// The engine's own limits; what is no number counts as 0.
ZVE_NEWCOLUMN ColumnOf(const forms::Grid::Cells& row) {
    constexpr int kMostLength = 32766, kMostDecimals = 30;
    const auto number = [&](Cell cell, int most) {
        return std::clamp(std::atoi(row[cell].c_str()), 0, most);
    };
    const auto* const type = std::ranges::find(kTypes, row[kType], &forms::Option::text);
    return {row[kName], static_cast<std::uint8_t>(type == std::end(kTypes) ? kTypes[0].value : type->value),
            static_cast<std::uint32_t>(number(kLength, kMostLength)),
            static_cast<std::uint16_t>(number(kDecimals, kMostDecimals))};
}

// A cell shows only where its type has such a thing.
void Open(const forms::Place& place, Entered&) {
    const HWND grid = GetDlgItem(place.dialog, kRows);
    zveModify(grid, "#4.visible=\"1\tif(#2 = 'string',1,0)\"");
    zveModify(grid, "#5.visible=\"1\tif(#2 = 'decimal',1,0)\"");
}

// Tab leads from the last cell into a new row, which then is nobody's.
void DropUnnamed(forms::Grid::Value& rows) {
    const auto isUnnamed = [](const forms::Grid::Cells& row) {
        return row[kName].empty() && row[kFormer] == "-1";
    };
    if (!std::ranges::all_of(rows, isUnnamed)) std::erase_if(rows, isUnnamed);
}

// A database may have other names than people can give.
int RefuseNames(HWND dialog, const forms::Grid::Value& before, forms::Grid::Value& rows) {
    DropUnnamed(rows);
    for (std::size_t i = 0; i < rows.size(); ++i) {
        const std::string& name = rows[i][kName];
        const auto isSame = [&](const forms::Grid::Cells& row) { return zve::sameName(row[kName], name); };
        const auto isItself = [&](const forms::Grid::Cells& row) {
            return row[kFormer] == rows[i][kFormer] && row[kName] == name;
        };
        const bool isValid = pzvIsName(name) || std::ranges::any_of(before, isItself);
        if (isValid && std::ranges::count_if(rows, isSame) == 1) continue;
        MessageBox(dialog, pzvFormatFromId(texts::kNameNotValid, {name}), GetWindowText(dialog), MB_ICONHAND);
        const HWND grid = GetDlgItem(dialog, kRows);
        zveSendMessage(grid, ZVEM_GO_TO_ROW, 0, static_cast<LPARAM>(i) + 1);
        zveSetCurrentCell(grid, static_cast<long>(i) + 1, 1);
        return kRows;
    }
    return 0;
}

const ZVE_NEWCOLUMN kFirst{{}, Code(zve::Type::String), 10, 2};

}  // namespace

bool pzvDescribeColumnsDialog(HWND owner, std::vector<ZVE_NEWCOLUMN>& columns) {
    const forms::Form<Entered> form{
        .fields = kFields, .help = {kHelp, 130}, .open = Open, .refuse = [](HWND dialog, Entered& entered) {
            return RefuseNames(dialog, {}, entered.rows);
        }};
    Entered entered;
    for (const ZVE_NEWCOLUMN& column : columns) entered.rows.push_back(RowOf(column));
    if (entered.rows.empty()) entered.rows.push_back(RowOf(kFirst));
    if (!forms::EditInDialog(kLayout, form, owner, entered)) return false;
    columns.clear();
    for (const forms::Grid::Cells& row : entered.rows) columns.push_back(ColumnOf(row));
    return true;
}

bool pzvModifyResultSetDialog(HWND owner, KX_TRANSACTION* transaction, PZV_RESULTSET& resultSet) {
    const bool isCall = transaction && !resultSet.call.empty();
    Entered entered{calls::CallOf(resultSet.call, resultSet.arguments)};
    for (const auto& [column, former] : resultSet.columns) entered.rows.push_back(RowOf(column, former));
    const forms::Grid::Value before = entered.rows;
    const forms::Form<Entered> form{
        .fields = kModifyFields,
        .help = {kHelp, 109},
        .open =
            [&](const forms::Place& place, Entered& shown) {
                Open(place, shown);
                calls::Open(place.dialog, shown);
                if (isCall) ShowWindow(GetDlgItem(place.dialog, kMore), SW_SHOW);
            },
        .refuse =
            [&](HWND dialog, Entered& taken) {
                const int refused = RefuseNames(dialog, before, taken.rows);
                return refused || !isCall ? refused : calls::Refuse(dialog, *transaction, taken);
            },
        .used =
            [&](HWND dialog, Entered& taken, int control, unsigned notification) {
                if (control != kMore)
                    return isCall && calls::Use(dialog, *transaction, taken, control, notification);
                for (const int id : kCallControls) ShowWindow(GetDlgItem(dialog, id), SW_SHOW);
                SetFocus(GetDlgItem(dialog, calls::kText));
                ShowWindow(GetDlgItem(dialog, kMore), SW_HIDE);
                return false;
            }};
    if (!forms::EditInDialog(kModifyLayout, form, owner, entered)) return false;
    resultSet.columns.clear();
    for (const forms::Grid::Cells& row : entered.rows)
        resultSet.columns.push_back({ColumnOf(row), std::max(std::atoi(row[kFormer].c_str()), 0)});
    if (isCall) resultSet.call = calls::SourceOf(entered);
    resultSet.arguments = entered.arguments;
    return true;
}
