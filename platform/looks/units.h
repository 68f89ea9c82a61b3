// The units in which objects give measures, and pixels.
#pragma once

namespace looks {

enum Units { kOwnUnits, kPixels, kInchThousandths, kCentimetreThousandths };

// Whether rulers show centimetres: where the units don't say so, as the desktop does.
bool HasMetricRulers(int units);

// Stored layouts rely on the roundings, so that a value that comes and goes stays the same.
int UnitsToPixelsX(int units, int dpiX, int value);
int UnitsToPixelsY(int units, int dpiY, int value);
int PixelsToUnitsX(int units, int dpiX, int pixels);
int PixelsToUnitsY(int units, int dpiY, int pixels);

}  // namespace looks
