// A first SELECT without writing one: tables, their columns, an order and simple criteria.
#pragma once

#include <array>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "database/database.h"
#include "database/select.h"
#include "dialogs/datasource/may_select.h"
#include "win32/types.h"

// The numbers of its controls.
namespace quick_select {
enum Id {
    kTables = 110,
    kColumns,
    kOrder,
    kDescending,
    kSql,
    kCriteria = 120,  // column, comparison and value of the first, then of the next
};
}  // namespace quick_select

struct PZV_QUICKTABLE {
    KX_DBTABLE table;
    std::vector<KX_DBCOLUMN> columns;
    std::vector<std::string> keys;
    std::vector<KX_DBFOREIGNKEY> foreignKeys{};
    std::vector<std::string> mayBeEmpty{};  // columns
};
PZV_QUICKTABLE pzvReadTable(KX_TRANSACTION& transaction, const KX_DBTABLE& table);

struct PZV_QUICKCRITERION {
    int column = -1;  // as `order`
    std::string comparison = "=";
    std::string value;  // without one the criterion doesn't count
};

struct PZV_QUICKSELECT {
    std::vector<PZV_QUICKTABLE> tables{};
    // Places among the columns of all tables, those of the first table first.
    std::vector<int> columns{};
    int order = -1;
    bool descending = false;
    std::array<PZV_QUICKCRITERION, 3> criteria{};
    bool keepsRows = true;  // also those that refer to nothing in another table
};

// The columns that pair the rows of one table with those of another, by their places.
struct PZV_COLUMNPAIR {
    int one = -1;
    int other = -1;
};
using PZV_RELATION = std::vector<PZV_COLUMNPAIR>;

// Tables are related by a foreign key. Where the database tells of none at all, names may say it: a column is
// called like the other table's key.
enum class PZV_RELATED { BY_KEYS, BY_NAMES };
PZV_RELATED pzvRelatedBy(const std::vector<PZV_QUICKTABLE>& tables);
std::vector<PZV_RELATION> pzvRelations(const PZV_QUICKTABLE& one, const PZV_QUICKTABLE& other,
                                       PZV_RELATED related);
// The first of them.
PZV_RELATION pzvRelation(const PZV_QUICKTABLE& one, const PZV_QUICKTABLE& other, PZV_RELATED related);
// Whether rows of the tables before, of which `one` is, may have none in `other`, as a course without a
// teacher.
bool pzvMayLack(const std::vector<KX_SELECT::Table>& before, const PZV_QUICKTABLE& one,
                const PZV_QUICKTABLE& other, const PZV_RELATION& relation);

// Tables are joined by their relations. Empty, and the reason, when that or a
// criterion doesn't make sense.
std::string pzvQuickSelectSql(const KX_TRANSACTION& transaction, const PZV_QUICKSELECT& select,
                              std::string& reason);

// The SELECT, which the database accepts; nothing when the person cancelled. `begun` is where the person left
// off, if that is to be kept for the next time.
std::optional<std::string> pzvQuickSelectDialog(HWND owner, KX_TRANSACTION& transaction,
                                                const PZV_MAYSELECT& mayAsk = {},
                                                PZV_QUICKSELECT* begun = nullptr);
