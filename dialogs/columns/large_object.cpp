#include "dialogs/columns/large_object.h"

#include "dialogs/form/form.h"
#include "painter/object/expressions.h"
#include "painter/object/messages.h"
#include "painter/object/shown_tables.h"
#include "resources/texts.h"

namespace {

using enum large_object::Id;

constexpr DialogControl kControls[] = {
    dialog::label("&Client Class:").at(0, 0),
    dialog::edit(kClientClass).at(0, 1, 1, 2),
    dialog::label("Cl&ient Name:").at(1, 0),
    dialog::edit(kClientName).at(1, 1, 1, 2),
    dialog::label("&Table:").at(2, 0),
    dialog::comboBox(kTable, CBS_DROPDOWN).at(2, 1, 1, 2).size(40),
    dialog::label("&Large Binary/Text Columns:").at(3, 0),
    dialog::comboBox(kColumn, CBS_DROPDOWN).at(3, 1, 1, 2),
    dialog::label("&Key Clause:").at(4, 0),
    dialog::edit(kKeyClause).at(4, 1, 1, 2),
    dialog::label("&File template:").at(5, 0),
    dialog::edit(kTemplate).at(5, 1),
    dialog::button(kBrowse, "&Browse...").at(5, 2),
    dialog::label("&OLE Class:").at(6, 0),
    dialog::edit(kOleClass).at(6, 1, 1, 2),
    dialog::label("Client Name &Expression:").at(7, 0),
    dialog::edit(kClientExpression).at(7, 1, 1, 2),
};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel(), dialog::button(kHelp, "&Help")};
constexpr DialogTemplate kLayout{"Database Binary/Text Large Object", kControls, kButtons};

constexpr forms::Field<PZV_LARGEOBJECT> kFields[] = {
    {forms::Text{kClientClass}, &PZV_LARGEOBJECT::clientClass},
    {forms::Text{kClientName}, &PZV_LARGEOBJECT::clientName},
    {forms::Word{kTable}, &PZV_LARGEOBJECT::table},
    {forms::Word{kColumn}, &PZV_LARGEOBJECT::column},
    {forms::Text{kKeyClause}, &PZV_LARGEOBJECT::keyClause},
    {forms::Text{kTemplate}, &PZV_LARGEOBJECT::fileTemplate},
    {forms::Text{kOleClass}, &PZV_LARGEOBJECT::oleClass},
    {forms::Text{kClientExpression}, &PZV_LARGEOBJECT::clientNameExpression},
};

// In the list a column's type stands behind its name, which may have blanks itself.
constexpr std::string_view kBeforeType = "  ";

std::string NameIn(const std::string& shownColumn) {
    return shownColumn.substr(0, shownColumn.find(kBeforeType));
}

void TellError(const PZV_PAINTER& painter, HWND dialog) {
    const KX_TRANSACTION* const transaction = painter.app->transaction;
    if (transaction && transaction->errorCode)
        pzvMessageFromId(painter, dialog, MB_ICONHAND, texts::kDatabaseErrorNumber,
                         {std::to_string(transaction->errorCode), transaction->errorText});
}

// What was typed stays.
void ListColumns(const PZV_PAINTER& painter, HWND dialog, const PZV_LARGEOBJECT& entered) {
    std::vector<std::string> columns;
    for (const KX_DBCOLUMN& column : pzvColumnsOfShownTable(painter, entered.table))
        columns.push_back(column.name + std::string(kBeforeType) + pzvColumnTypeText(column));
    forms::FillWords(dialog, kColumn, columns);
    SetDlgItemText(dialog, kColumn, entered.column);
}

// The control that is to be filled in first, after a message.
int Refuse(const PZV_PAINTER& painter, HWND dialog, PZV_LARGEOBJECT& entered) {
    const struct {
        bool isMissing;
        unsigned text;
        int control;
    } demands[] = {
        {entered.table.empty(), texts::kTableNameMissing, kTable},
        {NameIn(entered.column).empty(), texts::kBlobColumnMissing, kColumn},
        {entered.keyClause.empty(), texts::kKeyClauseMissing, kKeyClause},
        {entered.fileTemplate.empty() && entered.oleClass.empty(), texts::kTemplateOrClassMissing, kOleClass},
        {entered.clientNameExpression.empty(), texts::kClientNameMissing, kClientExpression},
        {!pzvReadTextExpression(painter, entered.clientNameExpression), texts::kClientNameNoText,
         kClientExpression},
    };
    for (const auto& demand : demands) {
        if (!demand.isMissing) continue;
        pzvMessageFromId(painter, dialog, MB_ICONHAND, demand.text);
        return demand.control;
    }
    return 0;
}

bool Browse(HWND dialog, PZV_LARGEOBJECT& entered) {
    OPENFILENAME request;
    request.hwndOwner = dialog;
    request.lpstrFile = entered.fileTemplate;
    request.Flags = OFN_FILEMUSTEXIST;
    if (!GetOpenFileName(&request)) return false;
    entered.fileTemplate = request.lpstrFile;
    return true;
}

}  // namespace

bool pzvBlobColumnDialog(const PZV_PAINTER& painter, HWND owner, PZV_LARGEOBJECT& object) {
    std::string listed;
    const forms::Form<PZV_LARGEOBJECT> form{
        .fields = kFields,
        .help = {kHelp, 97},
        .open =
            [&](const forms::Place& place, PZV_LARGEOBJECT& entered) {
                std::vector<std::string> tables;
                for (const KX_DBTABLE& table : pzvTablesByOwner(painter))
                    tables.push_back(pzvShownTableName(table));
                TellError(painter, place.dialog);
                forms::FillWords(place.dialog, kTable, tables);
                ListColumns(painter, place.dialog, entered);
            },
        .refuse = [&](HWND dialog, PZV_LARGEOBJECT& entered) { return Refuse(painter, dialog, entered); },
        .keep = [](PZV_LARGEOBJECT& accepted) { accepted.column = NameIn(accepted.column); },
        .used =
            [&](HWND dialog, PZV_LARGEOBJECT& entered, int control, unsigned notification) {
                if (control == kTable && std::exchange(listed, entered.table) != entered.table) {
                    ListColumns(painter, dialog, entered);
                    if (notification == CBN_SELCHANGE) TellError(painter, dialog);
                }
                return control == kBrowse && Browse(dialog, entered);
            },
    };
    return forms::EditInDialog(kLayout, form, owner, object);
}
