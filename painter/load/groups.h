// Groups come and go with bands of their own, so the surface is made anew: what was done before can't be
// taken back any more.
#pragma once

#include "painter/object/painter.h"

// Inside all others.
void pzvCreateGroup(PZV_PAINTER& painter, const std::vector<std::string>& by);
// With all that stands in its bands. Groups count from 0, the outermost one.
void pzvDeleteGroup(PZV_PAINTER& painter, std::size_t group);
