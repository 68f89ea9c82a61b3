// What undo calls a change of a rich text.
#pragma once

#include "richtext/richtext.h"

// The number of the step's text. `erases`: the change was made with Backspace.
unsigned pzvWrittenStep(const richtext::Document& before, const richtext::Document& now, bool erases);
