// What a row of the property table can say: which kind of value a property has, where it belongs, what it is
// while unset, and how it refers to columns. The rows themselves: rows.h.
#pragma once

#include <cstdint>
#include <string_view>

#include "engine/object/section.h"

namespace zve {

enum class ValueKind : std::uint8_t {
    NUMBER,  // decimal, also RGB(r, g, b) where a colour stands
    SWITCH,  // 1 or 0
    FLAG,    // yes or no
    TOGGLE,  // stored as 1 or 0, told as yes or no
    WORD,    // a name or keyword, written without quotes
    TEXT,
    RANGE,       // a text whose tildes stay doubled when it is described
    EXPRESSION,  // a text that is itself an expression
    LIST,        // parenthesised, kept as written
};

// Sets of words that stand for the same value.
enum class Choices : std::uint8_t {
    NONE,
    CASE,
    CHARSET,
    PITCH,
    FAMILY,
    SLIDE_UP,
    LABEL_SHAPE,
    NAME_OR_NONE,  // any name; "none" stands for a missing one
    KEY,           // one character; a blank stands for none
    ARGUMENTS,     // also as name|type|name|type
};

// How a value refers to columns, beside one that is an EXPRESSION as a whole. Each piece stands for an
// expression: rewrite.h changes them all alike.
enum class Refers : std::uint8_t {
    NOT,
    BY_EXPRESSION,
    BY_SORT_KEYS,          // salary D upper(emp_name) A
    BY_LIST,               // ("state", "id")
    BY_ARGUMENTS,          // (("id + 1"),("name")): each has its place, also when it is empty
    BY_COMMAS,             // dept_id, dept_name
    BY_TABS,               // names; a number stands for a column without one
    BY_PLACEHOLDERS,       // id = :id
    BY_NAMED_EXPRESSIONS,  // order='id + 1'|name="emp_name"
    BY_METHOD_ARGUMENTS,   // (("id",column=("id",orig,in)),("sum",compute=("total")),("none",unused))
    BY_NUMBER,
};

using Homes = std::uint64_t;

constexpr Homes in(Section section) {
    return Homes(1) << unsigned(section);
}

template <typename... More>
constexpr Homes in(Section section, More... more) {
    return in(section) | in(more...);
}

struct PropertyRow {
    std::string_view name;  // as the source writes it
    ValueKind kind;
    Homes homes;
    bool takesExpression = false;
    std::string_view fallback = "";  // described while unset; empty: nothing to tell
    Choices choices = Choices::NONE;
    Refers refers = Refers::NOT;
};

// Sections that take the same properties.
namespace homes {
using enum Section;
constexpr Homes OBJECTS = in(OBJECT), VIEWS = in(VIEW), TABLES = in(TABLE), TABLE_COLUMNS = in(TABLE_COLUMN);
constexpr Homes BANDS = in(HEADER, DETAIL, SUMMARY, FOOTER), LAYERS = in(BACKGROUND, FOREGROUND),
                GROUPS = in(GROUP);
constexpr Homes COLUMNS = in(COLUMN), GRAPHS = in(GRAPH), OLES = in(OLE), REPORTS = in(REPORT);
constexpr Homes BLOBS = in(TABLEBLOB), BUTTONS = in(BUTTON), CROSSTABS = in(CROSSTAB), LINES = in(LINE);
constexpr Homes SHAPES = in(RECTANGLE, ELLIPSE, ROUNDRECTANGLE);
constexpr Homes TEXTS = in(TEXT), FIELDS = in(COLUMN, COMPUTE);
constexpr Homes TEXTUAL = in(TEXT, COLUMN, COMPUTE, BUTTON, GROUPBOX);
constexpr Homes BOXED = TEXTUAL | SHAPES | in(BITMAP, TABLEBLOB, GRAPH, REPORT, OLE);
constexpr Homes CONTROLS = BOXED | LINES;
constexpr Homes BORDERED = TEXTUAL | in(BITMAP, TABLEBLOB, GRAPH, REPORT, OLE);
constexpr Homes LINKED = in(TEXT, COLUMN, COMPUTE, BITMAP);
constexpr Homes HTMLTABLES = in(HTMLTABLE), HTMLGENS = in(HTMLGEN);
constexpr Homes EXPORTS = in(EXPORT_XML), IMPORTS = in(IMPORT_XML), PDFS = in(EXPORT_PDF),
                TEMPLATES = in(Section::TEMPLATE);
}  // namespace homes

}  // namespace zve
