/*
 * Derives a graph's colours by mixing: those of series towards white, those of lines, grids and
 * walls from the graph's own colours towards its ground.
 */
#include "looks/graph/colors.h"

#include <cmath>
#include <iterator>

namespace looks::graph {

COLORREF Mixed(COLORREF color, COLORREF other, double share) {
    // The bytes are widened to int, so b - a may be negative. From 58 to 255 with a share of 0.25
    // gives 107.
    const auto mix = [share](BYTE a, BYTE b) {
        return static_cast<unsigned>(std::lround(a + (b - a) * share));
    };
    return RGB(mix(GetRValue(color), GetRValue(other)), mix(GetGValue(color), GetGValue(other)),
               mix(GetBValue(color), GetBValue(other)));
}

COLORREF SeriesColor(std::size_t series) {
    constexpr COLORREF kColors[] = {
        RGB(58, 123, 200), RGB(240, 148, 77),  RGB(61, 164, 141),  RGB(212, 94, 116), RGB(137, 110, 196),
        RGB(226, 184, 66), RGB(100, 178, 214), RGB(122, 138, 153), RGB(128, 178, 92), RGB(184, 124, 90)};
    // After ten series the colours return lighter: series 10 is the first one a quarter white,
    // series 20 half white, and series 30 equals series 0.
    const std::size_t round = series / std::size(kColors);
    return Mixed(kColors[series % std::size(kColors)], RGB(255, 255, 255),
                 0.25 * static_cast<double>(round % 3));
}

Colors::Colors(const ZVE_GRAPH& graph)
    : ground(graph.backColor & COLORNUMBER_TRANSPARENT ? RGB(255, 255, 255)
                                                       : kxvmColorTranslate(graph.backColor)) {
    // The mixes need ground, which is set before the body runs.
    const COLORREF ink = kxvmColorTranslate(graph.color);
    line = Mixed(ink, ground, 0.5);
    faint = Mixed(ink, ground, 0.8);
    shade = Mixed(kxvmColorTranslate(graph.shadeColor), ground, 0.55);
}

}  // namespace looks::graph
