// What an object is called in captions and titles.
#pragma once

#include "painter/object/painter.h"

// The name of an entry without its extension, if it has one.
std::string pzvWithoutExtension(std::string_view entry);

// The object's own name, without folders, library and extension; empty when it has none yet.
std::string pzvObjectName(const PZV_PAINTER& painter);
std::string pzvUntitledName();  // what people read in its place
// The title of the document window. "*" stands behind the name of a changed object.
std::string pzvDocumentTitle(const PZV_PAINTER& painter, bool modified);
// The title without folders, for a list of open documents.
std::string pzvMenuTitle(const PZV_PAINTER& painter, bool modified);
// The title of a view, whose own name is the text with that number.
std::string pzvViewTitle(const PZV_PAINTER& painter, unsigned viewTextId);
