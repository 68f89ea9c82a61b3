// What an object is called in captions and titles.
#pragma once

#include "painter/object/painter.h"

// Names of entries come with and without one.
std::string pzvWithoutExtension(std::string_view entry);

// The object's own name, without folders, library and extension; empty when it has none yet.
std::string pzvObjectName(const PZV_PAINTER& painter);
// Of the document window. "*" stands behind the name of a changed object.
std::string pzvDocumentTitle(const PZV_PAINTER& painter, bool modified);
// The same without folders, for a list of open documents.
std::string pzvMenuTitle(const PZV_PAINTER& painter, bool modified);
// Of a view; its own name is the text with that number.
std::string pzvViewTitle(const PZV_PAINTER& painter, unsigned viewTextId);
