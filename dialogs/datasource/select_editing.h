// What a person does to a SELECT by its tables: adds them, checks their columns, joins them.
#pragma once

#include <map>

#include "database/named_columns.h"
#include "dialogs/datasource/quick_select.h"
#include "dialogs/datasource/table_canvas.h"

class PZV_SELECTEDITING {
  public:
    explicit PZV_SELECTEDITING(KX_TRANSACTION& transaction, bool keepsRows = true)
        : transaction_(transaction), dialect_(kxvmDbDialect(transaction)), keepsRows_(keepsRows) {}

    KX_SELECT select;

    std::vector<PZV_TABLEBOX> boxes();
    std::vector<PZV_TABLELINE> lines();
    // The name of a table that no condition joins to the largest group of them, so that each row comes with
    // each. Empty: there is none.
    std::string loneTable();
    // The name of a column that has many values where a row of the result shows one: it stands beside totals,
    // or groups, and belongs to none. Empty: there is none.
    std::string looseColumn();
    // The columns of all tables, as they stand in expressions.
    std::vector<std::string> columnNames();
    // The type of an expression as the database gives it; a text where it doesn't tell.
    KX_DBCOLUMN typeOf(const std::string& expression);

    void addTable(const KX_DBTABLE& table);  // joined to those that it has a relation to
    void removeTable(int table);             // with all that names it
    void check(PZV_COLUMNPLACE place);       // or no longer; a title: all
    void join(PZV_COLUMNPLACE from, PZV_COLUMNPLACE to);
    void changeLine(int line, const std::string& comparison, bool keepsFrom, bool keepsTo);
    void removeLine(int line);
    // Before columns of the result change their places, or one goes or gets another name: what is sorted and
    // grouped by them stays so.
    void nameNumbers();
    void renameResult(std::size_t column, const std::string& alias);  // empty: it goes

  private:
    // Where a line comes from: a condition of that table's join, or of WHERE.
    struct Link {
        PZV_COLUMNPLACE from, to;
        int table = -1;
        std::size_t condition = 0;
    };

    // ---- What names mean
    const PZV_QUICKTABLE& tableOf(const KX_SELECT::Table& table);
    bool isSameName(std::string_view one, std::string_view other) const;
    std::string shownName(const KX_SELECT::Table& table) const;
    int columnOf(const KX_SELECT::Table& table, std::string_view name);  // -1: it has none
    PZV_COLUMNPLACE placeOf(const KX_COLUMNNAME& name);
    PZV_COLUMNPLACE placeOf(const std::string& expression);
    std::string nameOf(PZV_COLUMNPLACE place);
    bool isColumn(std::string_view name);     // of any table, perhaps of several
    bool isOwn(const KX_NAMEDCOLUMN& named);  // of these tables, not of a read within the expression
    bool names(const std::string& expression, std::size_t table);
    bool showsAllOf(const std::string& expression, std::size_t table);
    const KX_SELECT::Column* resultCalled(const KX_COLUMNNAME& name) const;
    const KX_SELECT::Column* resultSortedBy(const KX_SELECT::Order& order) const;
    bool isHavingOfResults() const;
    KX_DBCOLUMN typeOfResult(const std::string& expression);

    // ---- The same SELECT in other words
    template <class NameFor>
    void replaceNames(std::string& expression, const NameFor& nameFor);  // empty: it stays
    std::string qualified(const KX_NAMEDCOLUMN& named);
    void qualify();
    void spellOutResults(const std::function<bool(const KX_SELECT::Column&)>& isMeant, bool alsoFirst);
    std::vector<KX_SELECT::Column> columnsWithoutStars();
    void spellOut();

    std::vector<bool> tablesJoinedTo(std::size_t table);  // by any way
    std::vector<Link> links();
    KX_CONDITIONS& conditionsOf(const Link& link);
    PZV_RELATION relationOf(std::size_t one, std::size_t other);
    bool hasTwin(std::size_t own, std::size_t other, const PZV_RELATION& relation);
    PZV_RELATED relatedBy();
    bool isRelated(const KX_SELECT::Table& table);
    void addJoined(KX_SELECT::Table added);
    bool isNewList();
    std::vector<KX_SELECT::Table> joined(std::vector<KX_SELECT::Table> tables);  // as in a new list

    KX_TRANSACTION& transaction_;
    const KX_DBDIALECT dialect_;
    const bool keepsRows_;                     // see PZV_SQLSELECT
    std::vector<KX_SELECT::Table> newTables_;  // as they were joined before anybody changed that
    std::map<std::string, PZV_QUICKTABLE> known_;
    std::map<std::string, KX_DBCOLUMN> types_;  // of expressions, by the statement that asked for one
};
