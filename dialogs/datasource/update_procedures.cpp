#include "dialogs/datasource/update_procedures.h"

#include <algorithm>

#include "control/control.h"
#include "dialogs/columns/expression.h"
#include "dialogs/datasource/procedures.h"
#include "dialogs/form/expressions.h"
#include "dialogs/form/page.h"
#include "engine/property/letter_case.h"
#include "painter/object/names.h"
#include "resources/texts.h"

namespace {

using Argument = ZVE_UPDATEMETHOD::Argument;

using enum update_procedures::Id;
enum Cell { kArgument, kValue, kOriginal, kDirection };

constexpr DialogControl kNames[] = {
    dialog::edit(kName, ES_READONLY).at(0, 0).size(44),
    dialog::button(kProcedure, "&Procedure...").at(0, 1),
    dialog::button(kReset, "&Reset").at(0, 2),
};
constexpr DialogControl kControls[] = {
    dialog::label("Stored Procedure Name").at(0, 0),
    dialog::panel(kNames).at(1, 0),
    dialog::control("kxzv90", kArguments, "zvo(sp_update)", WS_TABSTOP | WS_BORDER | WS_VSCROLL)
        .at(2, 0)
        .size(80, 10),
};
constexpr DialogTemplate kLayout{"Stored Procedure Update", kControls};
constexpr unsigned kUpdatePage = 3483, kInsertPage = 3482, kDeletePage = 3484;
const zvDialogResource kKnownUpdate{kUpdatePage, kLayout}, kKnownInsert{kInsertPage, kLayout},
    kKnownDelete{kDeletePage, kLayout};

struct Page {
    const PZV_PAINTER* painter = nullptr;
    const std::function<KX_TRANSACTION*()>* connect = nullptr;
    ZVE_UPDATEMETHOD method{};
    std::string name{};          // the procedure, as it shows
    forms::Grid::Value shown{};  // the arguments
};
constexpr forms::Field<Page> kFields[] = {
    {forms::Text{kName}, &Page::name},
    {forms::Grid{kArguments}, &Page::shown},
};

std::string TextOf(const Argument& argument) {
    if (argument.source == ZVE_ARGUMENTSOURCE::UNUSED) return LoadString(zvResources(), texts::kUnusedValue);
    if (argument.source == ZVE_ARGUMENTSOURCE::EXPRESSION)
        return LoadString(zvResources(), texts::kExpressionValue);
    return argument.value;
}

void Show(Page& page) {
    page.name = page.method.procedure;
    page.shown.clear();
    for (const Argument& argument : page.method.arguments) {
        const bool isColumn = argument.source == ZVE_ARGUMENTSOURCE::COLUMN;
        page.shown.push_back({argument.name, TextOf(argument), isColumn && argument.originalValue ? "1" : "0",
                              isColumn ? std::to_string(static_cast<int>(argument.direction)) : ""});
    }
}

// Only a column can take an answer. One without a name is known to expressions only.
std::vector<std::string> ColumnsOf(const PZV_PAINTER& painter) {
    std::vector<std::string> names = pzvListNames(painter, {.columns = true});
    std::erase_if(names, [](const std::string& name) { return !pzvBeginsName(name); });
    return names;
}

// Of that name in any letter case; leaves the argument unused when there is none.
void FindValue(const PZV_PAINTER& painter, const std::string& name, Argument& argument) {
    const std::pair<ZVE_ARGUMENTSOURCE, std::vector<std::string>> sources[] = {
        {ZVE_ARGUMENTSOURCE::COLUMN, ColumnsOf(painter)},
        {ZVE_ARGUMENTSOURCE::COMPUTE, pzvListNames(painter, {.computes = true})}};
    argument.source = ZVE_ARGUMENTSOURCE::UNUSED;
    argument.value.clear();
    for (const auto& [source, names] : sources)
        for (const std::string& known : names)
            if (zve::lowerCase(known) == zve::lowerCase(name)) {
                argument.source = source;
                argument.value = known;
                return;
            }
}

void AskExpression(HWND dialog, const Page& page, Argument& argument) {
    const bool isExpression = argument.source == ZVE_ARGUMENTSOURCE::EXPRESSION;
    const auto expression =
        pzvExpressionDialog(*page.painter, dialog, {.text = isExpression ? argument.value : ""});
    if (!expression || expression->empty()) return;
    argument.source = ZVE_ARGUMENTSOURCE::EXPRESSION;
    argument.value = *expression;
}

// What the person chose in the list.
void ReadCells(HWND dialog, Page& page) {
    for (std::size_t i = 0; i < std::min(page.shown.size(), page.method.arguments.size()); ++i) {
        const forms::Grid::Cells& cells = page.shown[i];
        Argument& argument = page.method.arguments[i];
        const std::string text = cells[kValue];
        if (text != TextOf(argument)) {
            if (text == LoadString(zvResources(), texts::kExpressionValue))
                AskExpression(dialog, page, argument);
            else
                FindValue(*page.painter, text, argument);
        }
        argument.originalValue = cells[kOriginal] == "1";
        if (const int direction = std::atoi(cells[kDirection].c_str()))
            argument.direction = static_cast<ZVE_ARGUMENTDIRECTION>(direction);
    }
}

bool ChooseProcedure(HWND dialog, Page& page) {
    KX_TRANSACTION* const transaction = (*page.connect)();
    const auto chosen = transaction ? pzvSelectStoredProcedure(dialog, *transaction) : std::nullopt;
    if (!chosen) return false;
    page.method = {chosen->name, {}};
    for (const KX_DBPROCEDUREARG& known : chosen->arguments) {
        Argument& argument = page.method.arguments.emplace_back();
        argument.name = known.name;
        if (known.answers)
            argument.direction = known.takes ? ZVE_ARGUMENTDIRECTION::INOUT : ZVE_ARGUMENTDIRECTION::OUT;
        FindValue(*page.painter, known.name.substr(known.name.starts_with('@')), argument);
    }
    return true;
}

void Open(const forms::Place& place, Page& page) {
    constexpr int kValueColumn = kValue + 1;
    const HWND grid = GetDlgItem(place.dialog, kArguments);
    std::vector<std::string> values = ColumnsOf(*page.painter);
    for (std::string& name : pzvListNames(*page.painter, {.computes = true}))
        values.push_back(std::move(name));
    for (const unsigned text : {texts::kExpressionValue, texts::kUnusedValue})
        values.push_back(LoadString(zvResources(), text));
    zveClearValues(grid, kValueColumn);
    for (int number = 0; const std::string& value : values) zveSetValue(grid, kValueColumn, ++number, value);
    Show(page);
}

bool Use(HWND dialog, Page& page, int control, unsigned notification) {
    if (control == kArguments && notification == ZVEN_ITEM_CHANGED) {
        ReadCells(dialog, page);
    } else if (control == kArguments && notification == ZVEN_DOUBLE_CLICK) {
        const auto row =
            static_cast<std::size_t>(SendDlgItemMessage(dialog, kArguments, ZVEM_CURRENT_ROW, 0, 0));
        if (row < 1 || row > page.method.arguments.size()) return false;
        Argument& argument = page.method.arguments[row - 1];
        if (argument.source != ZVE_ARGUMENTSOURCE::EXPRESSION) return false;
        AskExpression(dialog, page, argument);
        zveSetActionCode(GetDlgItem(dialog, kArguments), 1);
    } else if (control == kProcedure && notification == BN_CLICKED) {
        if (!ChooseProcedure(dialog, page)) return false;
    } else if (control == kReset && notification == BN_CLICKED) {
        page.method = {};
    } else {
        return false;
    }
    Show(page);
    return true;
}

// A cell that was still open when the person confirmed.
int Finish(HWND dialog, Page& page) {
    ReadCells(dialog, page);
    return 0;
}

const forms::Form<Page> kForm{.fields = kFields, .open = Open, .refuse = Finish, .used = Use};

std::intptr_t Procedure(HWND page, UINT message, WPARAM wParam, LPARAM lParam) {
    return forms::AnswerPage(kForm, page, message, wParam, lParam);
}

}  // namespace

bool pzvUpdateProceduresSheet(const PZV_PAINTER& painter, HWND owner, PZV_UPDATEMETHODS& methods,
                              const std::function<KX_TRANSACTION*()>& connect) {
    const auto pageOf = [&](const ZVE_UPDATEMETHOD& method) {
        return PZV_SHEET<Page>{.record = {.painter = &painter, .connect = &connect, .method = method}};
    };
    PZV_SHEET<Page> update = pageOf(methods.update), insert = pageOf(methods.insert),
                    remove = pageOf(methods.remove);
    const PROPSHEETPAGE pages[] = {forms::PageOf(kUpdatePage, "Update", Procedure, update),
                                   forms::PageOf(kInsertPage, "Insert", Procedure, insert),
                                   forms::PageOf(kDeletePage, "Delete", Procedure, remove)};
    if (!forms::ShowSheet(owner, LoadString(zvResources(), texts::kProcedureUpdateSheet), pages))
        return false;
    methods = {update.record.method, insert.record.method, remove.record.method};
    return true;
}
