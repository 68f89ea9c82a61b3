// What a layout knows of a column.
#pragma once

#include <string>
#include <vector>

#include "database/database.h"
#include "database/first_rows.h"
#include "engine/format/value.h"
#include "newobject/newobject.h"

namespace newobject {

struct Column {
    std::string name;    // as expressions call it
    std::string dbName;  // table.column, or the name alone
    std::string label{};
    zve::Type type = zve::Type::String;
    std::uint32_t size = 0;    // characters of a text; 0: any number
    std::uint32_t digits = 0;  // of a decimal number; 0: any number
    int decimals = 0;
    int moreDecimals = 0;  // which some values have beside these
    bool isKey = false;
    bool isStored = true;  // what a person enters can be saved
    bool isShown = true;
    bool isReckoned = false;  // for each row anew, as years are of their dates
    std::string table{};      // or the view in which the database has it; empty: it is reckoned
};

bool IsNumber(const Column& column);
bool IsFloating(const Column& column);
bool IsText(const Column& column);
// A text of several lines.
bool IsLong(const Column& column);
// The column's type as the source writes it.
std::string TypeOf(const Column& column);
// How values are shown, and how dates and times are entered.
std::string FormatOf(const Column& column);
// What may be added up, and how that is shown. Whole numbers count something else, or nothing.
bool IsAmount(const Column& column);
bool IsTotalled(const Column& column);  // its sum says something
std::string SumFormatOf(const Column& column);

// How people type into a field that shows the column by its format.
void SetEntry(zve::Element& field, const Column& column, bool isTall);

// The columns that a person described, under valid names.
std::vector<Column> ColumnsOf(std::span<const ZVE_NEWCOLUMN> described);

// Makes the labels that nobody gave.
void LabelColumns(std::vector<Column>& columns);

// Where a SELECT takes its rows from, as far as they can be written back.
struct Selected {
    std::vector<Column> columns;
    std::vector<std::string> tables;
    std::string updatedTable;  // empty: what was read can't be written back
    std::string arguments;     // as the language lists them; each takes a text
};
// Describes the statement without running it. False, and the transaction tells why, when it can't be read.
bool DescribeSelect(KX_TRANSACTION& transaction, const std::string& select, Selected& selected);
// Computed amounts have the decimals of the first rows at least where the database doesn't tell how many.
void ReadDecimals(KX_TRANSACTION& transaction, const std::string& select, std::vector<Column>& columns);

}  // namespace newobject
