#include "looks/units.h"

#include <algorithm>
#include <cstdint>
#include <limits>

#include "win32/system.h"

namespace looks {
namespace {

int Saturated(std::int64_t value) {
    constexpr std::int64_t kLimit = std::numeric_limits<int>::max();
    return static_cast<int>(std::clamp(value, -kLimit, kLimit));
}

// The nearest, halves towards zero.
std::int64_t MeasureToPixels(int units, std::int64_t dpi, std::int64_t value) {
    const std::int64_t perInch = units == kInchThousandths ? 1000 : 2540;
    const std::int64_t half = perInch / 2 - 1;
    return (dpi * value + (value < 0 ? -half : half)) / perInch;
}

std::int64_t PixelsToMeasure(int units, std::int64_t dpi, std::int64_t value) {
    return value * (units == kInchThousandths ? 1000 : 2540) / dpi;
}

// The nearest, halves away from zero.
std::int64_t NearestQuotient(std::int64_t dividend, std::int64_t divisor) {
    const std::int64_t half = divisor / 2;
    return (dividend + (dividend < 0 ? -half : half)) / divisor;
}

}  // namespace

bool HasMetricRulers(int units) {
    if (units == kInchThousandths || units == kCentimetreThousandths) return units == kCentimetreThousandths;
    return GetProfileInt("intl", "iMeasure", 1) != 1;
}

int UnitsToPixelsX(int units, int dpiX, int value) {
    if (units == kPixels) return value;
    return Saturated(units == kOwnUnits ? NearestQuotient(std::int64_t{7} * dpiX * value, 3072)
                                        : MeasureToPixels(units, dpiX, value));
}

int UnitsToPixelsY(int units, int dpiY, int value) {
    if (units == kPixels) return value;
    return Saturated(units == kOwnUnits ? NearestQuotient(std::int64_t{dpiY} * value, 384)
                                        : MeasureToPixels(units, dpiY, value));
}

int PixelsToUnitsX(int units, int dpiX, int pixels) {
    if (units == kPixels) return pixels;
    return Saturated(units == kOwnUnits
                         ? NearestQuotient(std::int64_t{6144} * pixels, std::int64_t{14} * dpiX)
                         : PixelsToMeasure(units, dpiX, pixels));
}

int PixelsToUnitsY(int units, int dpiY, int pixels) {
    if (units == kPixels) return pixels;
    return Saturated(units == kOwnUnits ? NearestQuotient(std::int64_t{768} * pixels, std::int64_t{2} * dpiY)
                                        : PixelsToMeasure(units, dpiY, pixels));
}

}  // namespace looks
