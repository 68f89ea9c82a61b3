// New objects: the engine lays out a first design for the columns of a data source, in one of the
// presentation styles. What it answers is source text to compile; the design can then be changed like any
// other.
//
// A style text says how the object is to look, in sections of the object language:
//     style(type=tabular report=yes) text(font.height=-9 border=0) column(border=5) zevoform(units=2)
//     group( 2 4 newpage) title("Salaries")       by columns 2 and 4, for the style "group"
//     report(dataobject="sales" x="10" …)         one for each report that a "nested" object shows, in pixels
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

struct KX_TRANSACTION;  // database.h
struct KX_DBCOLUMN;
struct ZVE_OBJECT;
namespace zve {
struct Element;
}

// A column that a person describes where no database does.
struct ZVE_NEWCOLUMN {
    std::string name;
    std::uint8_t type = 0;     // a code of zve::Type; 0: a text
    std::uint32_t length = 0;  // characters of a text; 0: any number
    std::uint16_t decimals = 0;
    std::string heading{};  // empty: made from the name
    bool operator==(const ZVE_NEWCOLUMN&) const = default;
};

// Each answers an empty text, and why, when there is nothing to lay out. Retrieval arguments stand in a
// SELECT as :name, and in `arguments` as the language lists them: (("name", number)). Without that list,
// those of the SELECT are texts.
std::string zveSyntaxFromSQL(KX_TRANSACTION& transaction, const std::string& select,
                             std::string_view arguments, std::string_view style, std::string& error);
// The same for a SELECT that reads what a procedure gives. Other procedures may save what is entered there.
std::string zveSyntaxFromProcedure(KX_TRANSACTION& transaction, const std::string& select,
                                   std::string_view arguments, std::string_view style, std::string& error);
// Without a SELECT the object's rows come from elsewhere.
std::string zveSyntaxFromDescription(std::span<const ZVE_NEWCOLUMN> columns, const std::string& select,
                                     std::string_view arguments, std::string_view style, std::string& error);

// Gives a graph all that it has beside its data. Its texts look like the text given.
void zveDressGraph(zve::Element& graph, const zve::Element& text);
// Where a graph has become a pie, its labels look as its legend does, until somebody says otherwise.
void zveDressPieLabels(zve::Element& graph);
// Says where the axis of a new graph ends, by the type of what it shows. It still finds its ends itself.
void zveSayAxisEnds(zve::Element& graph, const std::string& axis, int type);

// What a new OLE control says of the object that it is to hold.
void zveDressOle(zve::Element& control);

// Lets people type into a field that was laid out for a column that couldn't be saved. False when somebody
// has already said how it is used.
bool zveTypeInto(zve::Element& field, const ZVE_NEWCOLUMN& column, bool isTall);

// What a new object would call the columns of a table section to people.
std::vector<std::string> zveLabelsOf(const zve::Element& table);

// Empty when the SELECT can't be read.
std::vector<std::string> zveColumnsOfSelect(KX_TRANSACTION& transaction, const std::string& select);
// The tables whose columns the SELECT shows.
std::vector<std::string> zveTablesOfSelect(KX_TRANSACTION& transaction, const std::string& select);

// What the columns of a described statement are called in an object: unique, and fit for expressions.
std::vector<std::string> zveResultColumnNames(std::span<const KX_DBCOLUMN> columns);

// The layout of a crosstab. The base's table says what its rows are made of, and its crosstab section how.
// The table of the crosstab has a column for each result: of the section's row expressions, of the column
// expressions, of the values, and of the values over a whole row. What is marked to repeat stands there once,
// for the first of the column values. Null, and why, when there is nothing to lay out. What a person changed
// in the crosstab `before` stays; where it has lost its columns, `told` says what is left out.
ZVE_OBJECT* zveBuildCrosstab(const ZVE_OBJECT& base, const ZVE_OBJECT* before, std::string& told);
// Whether an expression speaks of what stands there once for each of the column values.
bool zveRepeatsInCrosstab(const ZVE_OBJECT& crosstab, const std::string& expression);
// The base of a crosstab that was laid out.
ZVE_OBJECT zveCrosstabSource(const ZVE_OBJECT& crosstab);
