// Controls that grow with their texts, and those that slide to where others left room.
#pragma once

#include <span>

#include "control/layout/text_breaking.h"

namespace control {

struct Band;
struct Placed;

// Moves and stretches what stands in the band, and answers the height that the band then has. In one that
// keeps its height nothing is pushed out of the room.
int GrowAndSlide(TextBreaker& breaker, HDC dc, const Band& band, int room, std::span<Placed> placed);

// Where a text on a label is longer than its field it takes the room that those leave which slide along in
// its line, unless something else stands between them.
void ShareLines(TextBreaker& breaker, HDC dc, int labelEnd, std::span<Placed> placed);

}  // namespace control
