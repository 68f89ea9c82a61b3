// The fields of a rich text, as its source describes them. Where they stand, its text says.
#pragma once

#include "painter/editing/edit.h"
#include "richtext/document.h"

// Null: the object has no field of that name.
const zve::Element* pzvFindRichTextField(const zve::Object& object, std::string_view name);
// How a field of that name begins that nobody has described: one of a column, of today's date or the page,
// or one that is computed from nothing yet.
zve::Element pzvNewRichTextField(const PZV_PAINTER& painter, const std::string& name);
zve::Element pzvNewRichTextField(const PZV_PAINTER& painter, const PZV_TABLECOLUMN& column);

// The name, or the next one of its kind that neither the object nor its text uses.
std::string pzvFreeFieldName(const PZV_PAINTER& painter, std::string name);

// Describes a field anew, or for the first time.
void pzvSetRichTextField(PZV_PAINTER& painter, PZV_STEP step, const zve::Element& field);

// A column that came into the text by a paste is described as if it had been placed there.
void pzvDescribeColumnsIn(PZV_PAINTER& painter, const richtext::Document& text);

// New names for computed fields, by their former ones in lower case; empty: the field is deleted. Text and
// expressions follow. `more` belongs to the same step.
void pzvRenameRichTextFields(PZV_PAINTER& painter,
                             const std::map<std::string, std::string, std::less<>>& names,
                             const std::function<void()>& more = {});

// Lets the person say how a field looks and what it shows.
void pzvEditRichTextField(PZV_PAINTER& painter, const std::string& name);
