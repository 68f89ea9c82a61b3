// A design in words, for paper.
#pragma once

#include "painter/object/painter.h"

// What it retrieves and how, and for each control that shows data what can't be seen on the layout. Nothing
// may be selected meanwhile. Lines end with a line feed.
std::string pzvBuildDefinitionText(const PZV_PAINTER& painter);
