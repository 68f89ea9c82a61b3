// The rows of an object as their table has them: by what one is found there, and what its cells are to the
// database. What is written, and when, is decided elsewhere.
#pragma once

#include <algorithm>
#include <map>
#include <optional>
#include <span>

#include "control/data/key_moves.h"
#include "control/data/retrieval_statement.h"
#include "control/report.h"
#include "database/comparing.h"

namespace control {

class TableRows {
  public:
    struct Column {
        ZVE_COLUMN attributes;
        std::string own;   // as the catalogue has it
        std::string name;  // quoted for the database
        bool isReadBack;
    };

    TableRows(const Report& report, KX_TRANSACTION& transaction);
    void findUnwritten();  // to be read back, too

    bool isNew(zve::RowId row) const { return rows_.state(row) == zve::RowState::NewModified; }
    bool isChanged(zve::RowId row, const Column& column) const {
        return rows_.isModified(row, column.attributes.number) && value(row, column) != original(row, column);
    }
    bool isChanged(zve::RowId row) const {
        return std::ranges::any_of(columns, [&](const Column& column) { return isChanged(row, column); });
    }
    bool changesKey(zve::RowId row) const;
    KeyMove keyMoveOf(zve::RowId row) const;

    std::vector<const Column*> keys() const;
    bool isOnlyKey(const Column& column) const;
    bool isDrawn(const Column& column) const;
    static std::string namesOf(std::span<const Column* const> columns);

    zve::Type typeOf(const Column& column) const { return rows_.column(column.attributes.number).type(); }
    KX_DBVALUE value(zve::RowId row, const Column& column) const;
    // Whether it's still a text whose order the server would guess, while the table has dates there.
    bool lacksDate(const Column& column, const KX_DBVALUE& value) const;
    zve::Value cellOf(const Column& column, const KX_DBVALUE& found) const;

    // Conditions with their values. Empty: nothing tells the row apart.
    std::string where(zve::RowId row, KX_DBROW& values, bool onlyKey = false) const;
    std::string whereWritten(zve::RowId row, KX_DBROW& values);  // by all that it has now
    // In SQL, the place of the first column that isn't what it was; null without one.
    std::string changedColumn(zve::RowId row, KX_DBROW& values) const;

    const ZVE_OBJECTHEADER header;
    const KX_DBTABLE id;  // without a name there is no table
    std::string name;     // in SQL
    std::vector<Column> columns;
    std::vector<int> marks;  // the numbers of those that only the SELECT computes
    struct Aside {
        zve::RowId row;
        const Column* column;  // null: the row is deleted until then
        KX_DBVALUE key;
    };
    std::optional<Aside> aside;  // until its new key is free
    bool areHeld = false;        // nobody else can change them: their keys are enough

  private:
    void leaveOutMarks();
    bool tellsApart(zve::RowId row, const Column& column) const;
    bool takesEmpty(const Column& column) const;
    KX_DBVALUE original(zve::RowId row, const Column& column) const {
        if (aside && aside->row == row && aside->column == &column) return aside->key;
        return boundTo(column, rows_.original(row, column.attributes.number));
    }
    KX_DBVALUE boundTo(const Column& column, const zve::Value& value) const {
        const auto* text = std::get_if<std::string>(&value);
        return text && typeOf(column) == zve::Type::Blob ? KX_DBVALUE(KX_DBBYTES{*text}) : Bound(value);
    }
    KX_DBSTORED stored(zve::RowId row, const Column& column) const;
    std::string isStill(zve::RowId row, const Column& column, KX_DBROW& values) const {
        return kxvmDbIsStill(transaction_, stored(row, column), original(row, column), values);
    }

    const zve::Rows& rows_;
    KX_TRANSACTION& transaction_;
    std::optional<std::map<std::string, std::string>> storedTypes_;  // see there; asked for when needed
    mutable std::optional<std::vector<std::string>> neverEmpty_;     // the same
    mutable std::optional<std::vector<std::string>> days_;           // the same
};

}  // namespace control
