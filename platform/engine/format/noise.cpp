#include "engine/format/noise.h"

#include <limits>

#include "engine/format/value.h"

namespace zve {

double withoutNoise(double number) {
    const double whole = withDigits(number, std::numeric_limits<double>::digits10);
    const double summed = withDigits(number, std::numeric_limits<double>::digits10 - 2);
    return isMuchShorter(summed, whole) ? summed : whole;
}

bool isMuchShorter(double number, double than) {
    constexpr std::size_t kZeros = 4;
    return plainText(number).size() + kZeros < plainText(than).size();
}

}  // namespace zve
