// Groups of rows: they come and go with bands of their own.
#pragma once

#include "painter/object/painter.h"

// Makes a group inside all others.
void pzvCreateGroup(PZV_PAINTER& painter, const std::vector<std::string>& by);
// Deletes a group with all that stands in its bands. Groups count from 0, the outermost one. Expressions
// follow the groups' new numbers; the person is told of those that name a group that there isn't any more.
void pzvDeleteGroup(PZV_PAINTER& painter, std::size_t group);

// Here groups count from 1. Without one it is the object's rows that are sorted.
void pzvSetSort(PZV_PAINTER& painter, const std::vector<ZVE_SORTKEY>& keys, int group = 0);
void pzvSetInGroup(PZV_PAINTER& painter, int group, zve::PropertyId property, const std::string& value);
