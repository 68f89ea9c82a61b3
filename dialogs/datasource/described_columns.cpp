#include "dialogs/datasource/described_columns.h"

#include <algorithm>

#include "control/control.h"
#include "dialogs/datasource/calls.h"
#include "dialogs/form/form.h"
#include "engine/access/answer.h"
#include "engine/property/letter_case.h"
#include "painter/object/messages.h"
#include "painter/object/names.h"
#include "resources/texts.h"

namespace {

using enum described_columns::Id;
enum Cell { kName, kType, kFormer, kLength, kDecimals, kHasLength, kHasDecimals, kCells };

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
void Open(HWND grid) {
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

// Who names columns, and who is told of names that can't be used.
struct Naming {
    std::string_view caption;  // of messages
    bool (*isName)(std::string_view name) = pzvIsName;
};

// A database may have other names than people can give.
int RefuseNames(HWND dialog, const Naming& naming, const forms::Grid::Value& before,
                forms::Grid::Value& rows) {
    DropUnnamed(rows);
    for (std::size_t i = 0; i < rows.size(); ++i) {
        const std::string& name = rows[i][kName];
        const auto isSame = [&](const forms::Grid::Cells& row) { return zve::sameName(row[kName], name); };
        const auto isItself = [&](const forms::Grid::Cells& row) {
            return row[kFormer] != "-1" && row[kFormer] == rows[i][kFormer] && row[kName] == name;
        };
        const bool isValid = naming.isName(name) || std::ranges::any_of(before, isItself);
        if (isValid && std::ranges::count_if(rows, isSame) == 1) continue;
        MessageBox(dialog, pzvFormatFromId(texts::kNameNotValid, {name}), std::string(naming.caption),
                   MB_ICONHAND);
        const HWND grid = GetDlgItem(dialog, kRows);
        zveSendMessage(grid, ZVEM_GO_TO_ROW, 0, static_cast<LPARAM>(i) + 1);
        zveSetCurrentCell(grid, static_cast<long>(i) + 1, 1);
        return kRows;
    }
    return 0;
}

constexpr std::uint32_t kUsualLength = 10;
const ZVE_NEWCOLUMN kFirst{{}, Code(zve::Type::String), kUsualLength, 2};

// A row that was just added is the current one. False: none was.
bool NameAddedRow(HWND dialog, forms::Grid::Value& rows, int control, unsigned notification) {
    const bool isTyped = notification == ZVEN_PAST_END || notification == ZVEN_TAB_OUT;
    if (control == kRows ? !isTyped : control != kAdd && control != kInsert) return false;
    const LRESULT row = zveSendMessage(GetDlgItem(dialog, kRows), ZVEM_CURRENT_ROW, 0, 0);
    std::string& name = rows[static_cast<std::size_t>(row) - 1][kName];
    if (!name.empty()) return false;
    name = "col_" + std::to_string(row);
    return true;
}

}  // namespace

bool pzvDescribeColumnsDialog(HWND owner, std::vector<ZVE_NEWCOLUMN>& columns, bool namesRows) {
    const forms::Form<Entered> form{
        .fields = kFields,
        .help = {kHelp, 130},
        .open = [](const forms::Place& place, Entered&) { Open(GetDlgItem(place.dialog, kRows)); },
        .refuse = [](HWND dialog,
                     Entered& entered) { return RefuseNames(dialog, {kLayout.title}, {}, entered.rows); },
        .used =
            [namesRows](HWND dialog, Entered& entered, int control, unsigned notification) {
                return namesRows && NameAddedRow(dialog, entered.rows, control, notification);
            }};
    Entered entered;
    for (const ZVE_NEWCOLUMN& column : columns) entered.rows.push_back(RowOf(column));
    if (entered.rows.empty()) entered.rows.push_back(RowOf(kFirst));
    if (!forms::EditInDialog(kLayout, form, owner, entered)) return false;
    columns.clear();
    for (const forms::Grid::Cells& row : entered.rows) columns.push_back(ColumnOf(row));
    return true;
}

namespace {

// What the painter's form of the dialog and that of hosts don't share.
struct ResultSetForm {
    std::string_view title;
    Naming naming;
    KX_TRANSACTION* called;  // null: no procedure gives the columns
    std::function<void(HWND grid)> open;
    std::function<bool(forms::Grid::Value& rows)> follow;  // what depends on other cells; true: it changed
};

bool ModifyResultSet(HWND owner, const ResultSetForm& its, Entered& entered) {
    const forms::Grid::Value before = entered.rows;
    const forms::Form<Entered> form{
        .fields = kModifyFields,
        .help = {kHelp, 109},
        .open =
            [&](const forms::Place& place, Entered& shown) {
                its.open(GetDlgItem(place.dialog, kRows));
                calls::Open(place.dialog, shown);
                if (its.called) ShowWindow(GetDlgItem(place.dialog, kMore), SW_SHOW);
            },
        .refuse =
            [&](HWND dialog, Entered& taken) {
                const int refused = RefuseNames(dialog, its.naming, before, taken.rows);
                if (refused || !its.called) return refused;
                return calls::Refuse(dialog, its.naming.caption, *its.called, taken);
            },
        .used =
            [&](HWND dialog, Entered& taken, int control, unsigned notification) {
                if (its.follow && its.follow(taken.rows)) return true;
                if (control != kMore)
                    return its.called && calls::Use(dialog, *its.called, taken, control, notification);
                for (const int id : kCallControls) ShowWindow(GetDlgItem(dialog, id), SW_SHOW);
                SetFocus(GetDlgItem(dialog, calls::kText));
                ShowWindow(GetDlgItem(dialog, kMore), SW_HIDE);
                return false;
            }};
    DialogTemplate layout = kModifyLayout;
    layout.title = its.title;
    return forms::EditInDialog(layout, form, owner, entered);
}

}  // namespace

bool pzvModifyResultSetDialog(HWND owner, KX_TRANSACTION* transaction, PZV_RESULTSET& resultSet) {
    const bool isCall = transaction && !resultSet.call.empty();
    Entered entered{calls::CallOf(resultSet.call, resultSet.arguments)};
    for (const auto& [column, former] : resultSet.columns) entered.rows.push_back(RowOf(column, former));
    const ResultSetForm form{.title = kModifyLayout.title,
                             .naming = {kModifyLayout.title},
                             .called = isCall ? transaction : nullptr,
                             .open = Open,
                             .follow = {}};
    if (!ModifyResultSet(owner, form, entered)) return false;
    resultSet.columns.clear();
    for (const forms::Grid::Cells& row : entered.rows)
        resultSet.columns.push_back({ColumnOf(row), std::max(std::atoi(row[kFormer].c_str()), 0)});
    if (isCall) resultSet.call = calls::SourceOf(entered);
    resultSet.arguments = entered.arguments;
    return true;
}

// ---- By the database's own types ----

namespace {

using Types = std::vector<KX_DBTYPENAME>;
using Described = PZV_RESULTSETDESC::Column;

const KX_DBTYPENAME* TypeOf(const Types& types, std::string_view name) {
    const auto isIt = [&](const KX_DBTYPENAME& type) { return zve::sameName(type.name, name); };
    const auto found = std::ranges::find_if(types, isIt);
    return found == types.end() ? nullptr : &*found;
}

std::string NameOfType(const Types& types, const Described& column) {
    if (const KX_DBTYPENAME* type = TypeOf(types, column.typeName)) return type->name;
    const auto known = std::ranges::find(types, column.type, &KX_DBTYPENAME::type);
    return column.typeName.empty() && known != types.end() ? known->name : column.typeName;
}

bool FollowTypes(const Types& types, forms::Grid::Value& rows) {
    const forms::Grid::Value before = rows;
    for (forms::Grid::Cells& row : rows) {
        const KX_DBTYPENAME* type = TypeOf(types, row[kType]);
        row[kHasLength] = type && type->hasLength ? "1" : "-1";
        row[kHasDecimals] = type && type->hasDecimals ? "1" : "-1";
    }
    return rows != before;
}

void OfferTypes(const Types& types, HWND grid) {
    zveClearValues(grid, kType + 1);
    for (int place = 0; const KX_DBTYPENAME& type : types) zveSetValue(grid, kType + 1, ++place, type.name);
    zveModify(grid, zve::assignment("#2.initial", {types.front().name}));
    zveModify(grid, "#4.visible=\"1\tif(#6 > 0,1,0)\"");
    zveModify(grid, "#5.visible=\"1\tif(#7 > 0,1,0)\"");
}

forms::Grid::Cells RowOf(const Types& types, const Described& column, std::size_t place) {
    forms::Grid::Cells row(kCells);
    row[kName] = column.name;
    row[kType] = NameOfType(types, column);
    row[kFormer] = place ? std::to_string(place) : "-1";
    // Once another type is chosen it begins with the usual length.
    const KX_DBTYPENAME* type = TypeOf(types, row[kType]);
    row[kLength] = std::to_string(type && !type->hasLength ? kUsualLength : column.length);
    row[kDecimals] = std::to_string(column.decimals);
    return row;
}

// What the database doesn't list may have both.
Described ColumnOf(const Types& types, const forms::Grid::Cells& row) {
    const KX_DBTYPENAME* type = TypeOf(types, row[kType]);
    const auto number = [&](Cell cell, bool hasIt) {
        return static_cast<std::uint32_t>(hasIt ? std::max(std::atoi(row[cell].c_str()), 0) : 0);
    };
    return {.name = row[kName],
            .typeName = row[kType],
            .length = number(kLength, !type || type->hasLength),
            .decimals = number(kDecimals, !type || type->hasDecimals)};
}

}  // namespace

bool pzvModifyResultSet(HWND owner, KX_TRANSACTION& transaction, const std::string& caption,
                        PZV_RESULTSETDESC& description) {
    const Types types = kxvmDbTypeList(transaction);
    Entered entered{calls::CallOf(description.call, description.arguments)};
    for (const Described& column : description.columns)
        entered.rows.push_back(RowOf(types, column, entered.rows.size() + 1));
    const bool isNew = entered.rows.empty();
    if (isNew)
        entered.rows.push_back(
            RowOf(types,
                  {.typeName = types.front().name, .length = kFirst.length, .decimals = kFirst.decimals}, 0));
    FollowTypes(types, entered.rows);
    const ResultSetForm form{.title = isNew ? kLayout.title : kModifyLayout.title,
                             .naming = {caption, [](std::string_view name) { return !name.empty(); }},
                             .called = &transaction,
                             .open = [&](HWND grid) { OfferTypes(types, grid); },
                             .follow = [&](forms::Grid::Value& rows) { return FollowTypes(types, rows); }};
    if (!ModifyResultSet(owner, form, entered)) return false;
    description.columns.clear();
    for (const forms::Grid::Cells& row : entered.rows) description.columns.push_back(ColumnOf(types, row));
    description.call = entered.text.empty() ? std::string() : calls::SourceOf(entered);
    description.arguments = entered.arguments;
    return true;
}
