#include "dialogs/datasource/described_columns.h"

#include <algorithm>

#include "control/control.h"
#include "dialogs/form/form.h"
#include "engine/property/letter_case.h"
#include "painter/object/messages.h"
#include "painter/object/names.h"
#include "resources/texts.h"

namespace {

enum Id { kAdd = 110, kDelete, kInsert, kRows, kHelp };
enum Cell { kName, kType, kOrigin, kLength, kDecimals, kCells };

constexpr DialogControl kControls[] = {
    dialog::control("kxzv90", kRows, "zvo(modify_result_set)", WS_TABSTOP | WS_BORDER | WS_VSCROLL)
        .at(0, 0)
        .size(66, 12),
};
constexpr DialogControl kButtons[] = {dialog::ok(),
                                      dialog::cancel(),
                                      dialog::button(kAdd, "&Add"),
                                      dialog::button(kInsert, "&Insert"),
                                      dialog::button(kDelete, "&Delete"),
                                      dialog::button(kHelp, "&Help")};
constexpr DialogTemplate kLayout{"Result Set Description", kControls, kButtons};

struct Entered {
    forms::Grid::Value rows;
};
constexpr int kMostColumns = 1000;
constexpr forms::Field<Entered> kFields[] = {
    {forms::Grid{kRows, kAdd, kDelete, kInsert, kMostColumns}, &Entered::rows}};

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

forms::Grid::Cells RowOf(const ZVE_NEWCOLUMN& column) {
    const auto* const type = std::ranges::find(kTypes, column.type, &forms::Option::value);
    forms::Grid::Cells row(kCells);
    row[kName] = column.name;
    row[kType] = type == std::end(kTypes) ? kTypes[0].text : type->text;
    row[kOrigin] = "-1";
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

int Refuse(HWND dialog, Entered& entered) {
    for (std::size_t i = 0; i < entered.rows.size(); ++i) {
        const std::string& name = entered.rows[i][kName];
        const auto isSame = [&](const forms::Grid::Cells& row) { return zve::sameName(row[kName], name); };
        if (pzvIsName(name) && std::ranges::count_if(entered.rows, isSame) == 1) continue;
        MessageBox(dialog, pzvFormatFromId(texts::kNameNotValid, {name}), kLayout.title, MB_ICONHAND);
        const HWND grid = GetDlgItem(dialog, kRows);
        zveSendMessage(grid, ZVEM_GO_TO_ROW, 0, static_cast<LPARAM>(i) + 1);
        zveSetCurrentCell(grid, static_cast<long>(i) + 1, 1);
        return kRows;
    }
    return 0;
}

}  // namespace

bool pzvDescribeColumnsDialog(HWND owner, std::vector<ZVE_NEWCOLUMN>& columns) {
    const ZVE_NEWCOLUMN first{{}, static_cast<std::uint8_t>(zve::Type::String), 10, 2};
    const forms::Form<Entered> form{.fields = kFields, .help = {kHelp, 130}, .open = Open, .refuse = Refuse};
    Entered entered;
    for (const ZVE_NEWCOLUMN& column : columns) entered.rows.push_back(RowOf(column));
    if (entered.rows.empty()) entered.rows.push_back(RowOf(first));
    if (!forms::EditInDialog(kLayout, form, owner, entered)) return false;
    columns.clear();
    for (const forms::Grid::Cells& row : entered.rows) columns.push_back(ColumnOf(row));
    return true;
}
