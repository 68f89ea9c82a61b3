// What is left of computing with doubles in the last digits of a number.
#pragma once

namespace zve {

// With the digits that a double holds. Long sums lose one or two more of them: that shows where all others
// before them are zeros.
double withoutNoise(double number);
bool isMuchShorter(double number, double than);  // to write down: what it lacks was noise

}  // namespace zve
