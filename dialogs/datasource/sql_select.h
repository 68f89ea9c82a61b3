// The SELECT of an object, put together out of tables, or written.
#pragma once

#include <memory>

#include "database/database.h"
#include "dialogs/datasource/may_select.h"
#include "engine/expression/request.h"
#include "win32/types.h"

// The numbers of its controls.
namespace sql_select {
enum Id {
    kTables = 110,
    kCanvas,
    kTabs,
    kDistinct,
    kUp,
    kDown,
    kDelete,
    kVerify,
    kAddTable,
    kInserts,
};
constexpr int kGrids = kInserts + 1;  // one for each tab
}  // namespace sql_select

struct PZV_SQLSELECT {
    std::string sql;
    PZV_ARGLIST arguments;
    std::string question{};  // that it answers, in plain words
    bool keepsRows = true;   // also those that refer to nothing in a table that is added
};
enum class PZV_SELECTED {
    CANCELLED,  // and nothing was changed
    SAME,
    TEXT,     // another statement or other arguments, with the same columns
    COLUMNS,  // other columns
};
// Why an object can't take such columns; empty when it can.
using PZV_COLUMNSFAULT = std::function<std::string(const std::vector<KX_DBCOLUMN>& columns)>;
PZV_SELECTED pzvSqlSelectDialog(HWND owner, KX_TRANSACTION& transaction, PZV_SQLSELECT& select,
                                const PZV_MAYSELECT& mayAsk = {}, const PZV_COLUMNSFAULT& fault = {});

// The same as a pane inside its owner, for no longer than there is the transaction.
struct PZV_SELECTPANE {
    HWND window = nullptr;                        // null: the person was told why there is none
    std::shared_ptr<const PZV_SQLSELECT> select;  // as it stands there now
};
PZV_SELECTPANE pzvSqlSelectPane(HWND owner, KX_TRANSACTION& transaction, const PZV_SQLSELECT& select,
                                const PZV_MAYSELECT& mayAsk, const std::function<void(bool isChosen)>& ended);
