/*
 * Draws what stands behind and around the values: walls, grid lines, axes and their tics. Places
 * are shares from 0 to 1 of width, height and depth, which space_ turns into pixels, with depth 1
 * at the back. Everything but the fill of the walls ends in Chart::line, which applies the style
 * numbers of the graph's record. The scales and space_ have to be there before the first call.
 */
#include <algorithm>

#include "looks/graph/chart.h"

namespace looks::graph {
namespace {

constexpr int kNoLine = 5;  // as a graph numbers its lines
constexpr double kLongTic = 4;

}  // namespace

// Adds an open line to the shapes. The style for no line and fewer than two points add nothing, so
// callers pass on the record's style unchecked; a number out of range draws a solid line.
void Chart::line(std::vector<POINTF> points, int style, COLORREF color, double width) {
    constexpr int kPens[] = {PS_SOLID, PS_DASH, PS_DOT, PS_DASHDOT, PS_DASHDOTDOT};
    if (style == kNoLine || points.size() < 2) return;
    const int pen = style >= 0 && style < kNoLine ? kPens[style] : PS_SOLID;
    shapes_.push_back({.points = std::move(points), .color = color, .width = width, .style = pen});
}

// The walls behind the values: each is crossed by one of the axes.
void Chart::drawWalls() {
    if (space_->isFlat()) return;
    // The side wall stands at the left if the depth goes to the right, otherwise at the right.
    const double side = space_->goesRight() ? 0 : 1;
    const ZVE_AXIS across = kind_.isLying ? kValuesAxis : kCategoryAxis;
    const ZVE_AXIS upwards = kind_.isLying ? kCategoryAxis : kValuesAxis;
    const auto at = [&](double x, double y, double depth) { return space_->at(x, y, depth); };
    // Back, side and floor. The share grows with how light a wall is to be: the back is nearest to
    // the ground's colour, the floor darkest. The axis named with each wall decides on its shade
    // and frame.
    const struct {
        ZVE_AXIS axis;
        std::vector<POINTF> corners;
        double share;  // of the ground's colour
    } walls[] = {
        {kSeriesAxis, {at(0, 0, 1), at(1, 0, 1), at(1, 1, 1), at(0, 1, 1)}, 0.7},
        {across, {at(side, 0, 0), at(side, 0, 1), at(side, 1, 1), at(side, 1, 0)}, 0.45},
        {upwards, {at(0, 0, 0), at(1, 0, 0), at(1, 0, 1), at(0, 0, 1)}, 0.3},
    };
    for (const auto& wall : walls) {
        const ZVE_GRAPHAXIS& axis = graph_.axes[wall.axis];
        // A share of 0 leaves the full colour of the shade.
        const double share = axis.shadeBackEdge ? 0 : wall.share;
        shapes_.push_back({.points = wall.corners, .color = Mixed(colors_.shade, colors_.ground, share)});
        std::vector<POINTF> outline = wall.corners;
        // Shapes with a width aren't closed by themselves, so the first corner comes again.
        outline.push_back(outline.front());
        line(std::move(outline), axis.frame, colors_.faint);
    }
}

// Across the back, and on to the front along the wall that both axes share.
void Chart::drawCross(ZVE_AXIS axis, double along, int style, COLORREF color) {
    const bool isLevel = isAtLeft(axis);
    if (!isLevel) {
        line({space_->at(along, 1, 1), space_->at(along, 0, 1)}, style, color);
        if (!space_->isFlat()) line({space_->at(along, 0, 1), space_->at(along, 0, 0)}, style, color);
        return;
    }
    // Lying categories run from the top down, while height counts from the floor: 0.25 along the
    // axis is a height of 0.75.
    const double height = kind_.isLying ? 1 - along : along;
    const double side = space_->goesRight() ? 0 : 1;
    line({space_->at(0, height, 1), space_->at(1, height, 1)}, style, color);
    if (!space_->isFlat()) line({space_->at(side, height, 1), space_->at(side, height, 0)}, style, color);
}

void Chart::drawGrid(ZVE_AXIS axis) {
    const ZVE_GRAPHAXIS& own = graph_.axes[axis];
    const std::optional<Scale>& scale = axis == kValuesAxis ? values_ : categories_;
    // Categories without a scale are texts. Each gets one line at its place, and there are no
    // minor ones.
    if (!scale) {
        for (std::size_t i = 0; i < table_.categories.size(); ++i)
            drawCross(axis, placeOf(i), own.majorGridLine, colors_.faint);
        return;
    }
    // Minor lines first, so that major ones lie over them. The marks come from this very scale,
    // and the code relies on at() having a place for each.
    for (const double mark : scale->minor())
        drawCross(axis, *scale->at(mark), own.minorGridLine, Mixed(colors_.faint, colors_.ground, 0.5));
    for (const double mark : scale->major())
        drawCross(axis, *scale->at(mark), own.majorGridLine, colors_.faint);
}

void Chart::drawTics(ZVE_AXIS axis, double along, int tic, double length) {
    // Outwards is to the left of an axis at the left, and down from one below, as y grows
    // downwards.
    drawTic(edgeOf(axis, along), isAtLeft(axis) ? POINTF{-length, 0} : POINTF{0, length}, tic);
}

void Chart::drawTic(POINTF edge, POINTF outwards, int tic) {
    // In the order of the record's numbers, 0 to 3. A number beyond them draws to both sides like
    // the last.
    enum { kNone, kInside, kOutside, kStraddle };
    if (tic == kNone) return;
    // With the edge at x = 50 and outwards -4, a tic inside runs from 54 to 50, one outside from
    // 50 to 46.
    const double in = tic == kOutside ? 0 : 1, out = tic == kInside ? 0 : 1;
    line({{edge.x - in * outwards.x, edge.y - in * outwards.y},
          {edge.x + out * outwards.x, edge.y + out * outwards.y}},
         0, colors_.line);
}

void Chart::drawDepthAxis() {
    if (!hasDepthAxis()) return;
    const ZVE_GRAPHAXIS& own = graph_.axes[kSeriesAxis];
    // The axis runs along the open side of the floor, opposite the side wall.
    const double outside = space_->goesRight() ? 1 : 0, wall = 1 - outside;
    for (std::size_t i = 0; i < table_.series.size(); ++i) {
        const Layer layer = layerOf(i);
        // The middle of the series' layer. Its line comes down the side wall and crosses the floor
        // to the tic.
        const double depth = (layer.front + layer.back) / 2;
        const POINTF edge = space_->at(outside, 0, depth);
        line({space_->at(wall, 1, depth), space_->at(wall, 0, depth), edge}, own.majorGridLine,
             colors_.faint);
        drawTic(edge, {outside ? kLongTic : -kLongTic, 0}, own.majorTic);
    }
    line({space_->at(outside, 0, 0), space_->at(outside, 0, 1)}, own.primaryLine, colors_.line);
    line({space_->at(wall, 1, 0), space_->at(wall, 1, 1)}, own.secondaryLine, colors_.line);
}

void Chart::drawAxis(ZVE_AXIS axis) {
    constexpr double kShortTic = 2;
    constexpr double kFewest = 4;  // pixels between the tics of categories
    const ZVE_GRAPHAXIS& own = graph_.axes[axis];
    const std::optional<Scale>& scale = axis == kValuesAxis ? values_ : categories_;
    line({edgeOf(axis, 0), edgeOf(axis, 1)}, own.primaryLine, colors_.line);
    // The secondary line closes the graph on the side opposite the axis, at the back.
    if (isAtLeft(axis))
        line({space_->at(1, 0, 1), space_->at(1, 1, 1)}, own.secondaryLine, colors_.line);
    else
        line({space_->at(0, 1, 1), space_->at(1, 1, 1)}, own.secondaryLine, colors_.line);
    if (scale) {
        for (const double mark : scale->major()) drawTics(axis, *scale->at(mark), own.majorTic, kLongTic);
        for (const double mark : scale->minor()) drawTics(axis, *scale->at(mark), own.minorTic, kShortTic);
        // Zero may lie outside the scale; 0 then fails the test below, as does an origin at either
        // end, where other lines already run.
        const double origin = scale->at(0).value_or(0);
        if (origin > 0 && origin < 1) drawCross(axis, origin, own.originLine, colors_.line);
    } else if (space_->categoryLength() >= kFewest * static_cast<double>(table_.categories.size())) {
        for (std::size_t i = 0; i < table_.categories.size(); ++i)
            drawTics(axis, placeOf(i), own.majorTic, kLongTic);
    }
}

}  // namespace looks::graph
