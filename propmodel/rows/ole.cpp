// OLE objects, and large objects of the database.
#include "dialogs/presentation/sort_and_group.h"
#include "painter/object/expressions.h"
#include "painter/object/messages.h"
#include "painter/object/names.h"
#include "painter/object/shown_tables.h"
#include "painter/parts/columns.h"
#include "painter/parts/design.h"
#include "propmodel/rows/descriptors.h"
#include "propmodel/rows/rows.h"
#include "resources/resources.h"
#include "resources/texts.h"

namespace {

// ---- OLE objects ----

template <PZV_OLEDATALIST Which>
std::optional<std::string> EditData(const PZV_ITEM& item, HWND owner) {
    constexpr zve::PropertyId kList =
        Which == PZV_OLEDATALIST::TARGET ? zve::PropertyId("target") : zve::PropertyId("groupby");
    std::string list(item.control->value(kList));
    if (!pzvOleDataListDialog(item.painter, owner, Which, list)) return std::nullopt;
    return list;
}

const PZV_PROPERTY kOle[] = {
    {"border", BORDER "\tHelp=911", {.exists = pzvIsOneOfMany}},
    {"Clientname", LINE("Options", "Client Name") "\tHelp=911"},
    {"Activation", CHOICE("Options", "Activation", "Manual (0)|Double Click (1)", "0|1") "\tHelp=911"},
    {"Contentsallowed", CONTENTS},
    {"DisplayType", CHOICE("Options", "Display Type", "Icon (0)|Content (1)", "0|1") "\tHelp=911"},
    {"LinkUpdateOptions", CHOICE("Options", "Link Update", "Automatic (0)|Manual (1)", "0|1") "\tHelp=911"},
    {"Sizetodisplay", SWITCH("General", "Size to Display", "1", "0"), {.exists = pzvIsOneOfMany}},
    {"GroupBy", DIALOG("Data", "Group By"), {.press = EditData<PZV_OLEDATALIST::GROUPBY>}},
    {"Target", DIALOG("Data", "Target Data"), {.press = EditData<PZV_OLEDATALIST::TARGET>}},
    {"Range",
     CHOICE("Data", "Rows", "Current Row (-2)|Page (-1)|All (0)", "-2|-1|0") "\tHelp=911",
     {.exists = pzvIsOneOfMany, .choices = pzvListGroups}},
};

// ---- Large objects: each is found again by the keys of its row ----

const PZV_TABLEDEF& TableOf(const PZV_ITEM& item) {
    return item.painter.object->table;
}

std::string NameWithoutTable(const std::string& dbName) {
    return dbName.substr(dbName.rfind('.') + 1);
}

std::string UsualKeyClause(const PZV_ITEM& item) {
    if (TableOf(item).updateTable.empty()) return {};
    std::string clause;
    for (const PZV_TABLECOLUMN& column : TableOf(item).columns) {
        if (!column.key) continue;
        clause += (clause.empty() ? "" : " and ") + NameWithoutTable(column.dbName) +
                  " = :" + (pzvBeginsName(column.name) ? column.name : std::to_string(column.number));
    }
    return clause;
}
std::string TellKeyClause(const PZV_ITEM& item, const PZV_PROPERTY& row) {
    const std::string own = pzvStoredValue(item, row);
    return own.empty() ? UsualKeyClause(item) : own;
}

template <unsigned Usual>
std::string TellClient(const PZV_ITEM& item, const PZV_PROPERTY& row) {
    const std::string own = pzvStoredValue(item, row);
    return own.empty() ? pzvFormatFromId(Usual) : own;
}

bool SetClientName(const PZV_ITEM& item, const PZV_PROPERTY& row, const std::string& value) {
    std::string expression = value;
    return pzvReadTextExpression(item.painter, expression) ? pzvStore(item, row, expression)
                                                           : pzvRefuse(item, texts::kClientNameNoText);
}

void ListTables(const PZV_ITEM& item, IKX_ChoiceList& list) {
    for (const KX_DBTABLE& table : pzvTablesByOwner(item.painter))
        list.AddItem(pzvShownTableName(table), false);
    const KX_TRANSACTION* const transaction = item.painter.app->transaction;
    if (!transaction || !transaction->errorCode) return;
    const std::string reason[] = {std::to_string(transaction->errorCode), transaction->errorText};
    kxsysMessageById(item.painter.app, zvResources(), texts::kDatabaseErrorNumber, KXMSG_ERROR, reason);
}

// The object keeps it with its table, as those of all columns.
const PZV_PROPERTY kLargeColumn{"dbname"};

std::string TellLargeColumn(const PZV_ITEM& item, const PZV_PROPERTY&) {
    return NameWithoutTable(pzvStoredValue(item, kLargeColumn));
}
bool SetLargeColumn(const PZV_ITEM& item, const PZV_PROPERTY&, const std::string& name) {
    const std::string table(item.control->value("table"));
    return pzvStore(item, kLargeColumn, table.empty() ? name : table + "." + name);
}
void FollowTable(const PZV_ITEM& item) {
    const std::string name = TellLargeColumn(item, kLargeColumn);
    if (!name.empty()) SetLargeColumn(item, kLargeColumn, name);
}

void ListTableColumns(const PZV_ITEM& item, IKX_ChoiceList& list) {
    list.Clear();
    for (const KX_DBCOLUMN& column : pzvColumnsOfShownTable(item.painter, item.control->value("table")))
        list.AddItem(column.name + ": " + pzvColumnTypeText(column) + "\t" + column.name, false);
}

const PZV_PROPERTY kBlob[] = {
    {"border", BORDER "\tHelp=911"},
    {"blobtable",
     "DataType=string\tGroup=Definition\tStyle=SingleChoice\tLabel=Table",
     {.engineName = "table", .isForOne = true, .follow = FollowTable, .choices = ListTables}},
    {"blobcolumn",
     "DataType=string\tGroup=Definition\tStyle=SingleChoice\tLabel=Large Binary/Text Col",
     {.isForOne = true, .tell = TellLargeColumn, .set = SetLargeColumn, .choices = ListTableColumns}},
    {"KeyClause", LINE("Definition", "Key Clause") "\tHelp=911", {.tell = TellKeyClause}},
    {"OleClass",
     "DataType=String\tGroup=Definition\tStyle=SingleChoice\tEdit=true\tLabel=OLE Class Desc",
     {.isForOne = true}},
    {"Template", "DataType=String\tGroup=Definition\tStyle=File\tLabel=File Template\tHelp=911"},
    {"Clientname", LINE("Definition", "Client Name Expression"), {.set = SetClientName}},
    {"OleClientClass",
     LINE("Definition", "Client Class") "\tHelp=911",
     {.tell = TellClient<texts::kProduct>}},
    {"OleClientName", LINE("Definition", "Client Name") "\tHelp=911", {.tell = TellClient<texts::kUntitled>}},
};

}  // namespace

PZV_PROPERTIES pzvOleProperties() {
    return kOle;
}
PZV_PROPERTIES pzvBlobProperties() {
    return kBlob;
}
