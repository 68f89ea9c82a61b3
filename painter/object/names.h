// What default names of controls begin with, and which names a control may have: each is used once in an
// object. The beginnings stand in resources/strings.cpp, unless the person chose others.
#pragma once

#include <span>

#include "painter/object/painter.h"

// Kinds of default names; each has a preference for its prefix.
enum class PZV_NAMEKIND {
    COMPUTE = 1,
    GRAPH,
    REPORT,
    OLE,
    TABLEBLOB,
    GROUPBOX,
    BUTTON,
    TEXT,
    PICTURE,
    LINE,
    ELLIPSE,
    RECTANGLE,
    ROUNDRECTANGLE,
    COUNT,
    SUM,
    AVERAGE,
    PAGE,
    DATE,
    COLUMN,
};
struct PZV_NAMEPREFIX {
    const char* key;  // in section PZV_PREFERENCES
    unsigned textId;  // the default
};
std::span<const PZV_NAMEPREFIX> pzvNamePrefixes();  // in the order of PZV_NAMEKIND
std::string pzvNamePrefix(PZV_NAMEKIND kind);       // the person's, or the default

// "dept_name" reads "Dept Name".
std::string pzvAsTitle(std::string name);

// Whether a name can begin like the text. Columns whose names can't are known by their numbers.
bool pzvBeginsName(std::string_view text);
bool pzvIsName(std::string_view text);  // of a control or a column
// Today's date and its page stand in a rich text under names that nothing else may have.
bool pzvIsCommonField(std::string_view name);
bool pzvIsColumnName(const PZV_PAINTER& painter, std::string_view name);  // of the object's table
// Whether the text can name a control; with `checkFree` also whether nothing else is called so that an
// expression could mean: no control, no argument and no column of the table but `column`, which may share the
// name of its control.
bool pzvValidateName(const PZV_PAINTER& painter, std::string_view name, bool checkFree, int column = 0);
// Renames a control. False, and nothing changed, for the name that it has already and for one that another
// control has. An empty name takes its name away.
bool pzvSetControlName(PZV_PAINTER& painter, PZV_CONTROL& control, std::string_view name);
// One of the kind that is free, such as "date_3".
std::string pzvNewName(PZV_PAINTER& painter, PZV_NAMEKIND kind);
// The name begins like that of the model, if there is one: a column's heading is called after the column.
void pzvMakeUniqueName(PZV_PAINTER& painter, PZV_CONTROL& control, PZV_NAMEKIND kind,
                       std::string_view model = {});
// Takes the names of computed fields from the source: those of a rich text have no controls.
void pzvNameFields(PZV_PAINTER& painter);
bool pzvRemoveName(PZV_PAINTER& painter, std::string_view name);
