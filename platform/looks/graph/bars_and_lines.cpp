/*
 * Turns the values of a chart's table into polygons and lines for bars, areas, curves and single
 * points. Positions are first worked out as shares from 0 to 1 along categories, values and depth,
 * and space_ then turns them into pixels. What is drawn later covers what was drawn before, so the
 * order of the calls and of the pushes into shapes_ decides what is seen, and overlays have to
 * follow the series. Bars go from bars() through a sort to drawBox(), while curves are split by
 * runsOf() at gaps and by ShownParts() where they leave the axis.
 */
#include <algorithm>
#include <cmath>
#include <numbers>
#include <unordered_map>

#include "looks/graph/chart.h"

namespace looks::graph {
namespace {

constexpr COLORREF kWhite = RGB(255, 255, 255);
constexpr COLORREF kBlack = RGB(0, 0, 0);
constexpr double kLineWidth = 2;
constexpr double kPointRadius = 3;

// The shoelace sum, whose sign tells the winding. As y grows downwards in pixels, corners that go
// clockwise on the screen count as positive: (0,0), (1,0), (1,1), (0,1) sum to 2 and return 1.
// face() and drawRibbon() rely on this sign to know which side of a surface is seen.
double AreaOf(const std::vector<POINTF>& corners) {
    double twice = 0;
    for (std::size_t i = 0; i < corners.size(); ++i) {
        const POINTF& a = corners[i];
        const POINTF& b = corners[(i + 1) % corners.size()];
        twice += a.x * b.y - b.x * a.y;
    }
    return twice / 2;
}

double InRange(double share) {
    return std::clamp(share, 0.0, 1.0);
}

// At least one pixel, which lies before the end or behind the beginning.
std::pair<double, double> WholePixels(double begin, double end, bool growsBefore) {
    // From 10.2 to 10.4 both ends become 10, which gives 9 to 10 with growsBefore and 10 to 11
    // without.
    begin = std::round(begin), end = std::round(end);
    if (begin < end) return {begin, end};
    return growsBefore ? std::pair(end - 1, end) : std::pair(begin, begin + 1);
}

// With a point more wherever the curve passes one of the values.
std::vector<Spot> WithCrossings(const std::vector<Spot>& run, std::vector<double> passed) {
    // Sorted so that the crossings can be walked in the curve's direction, forwards when it rises
    // and backwards when it falls. A step from (0.2, -0.5) to (0.6, 1.5) passes 0 at way 0.25 and
    // 1 at way 0.75, which adds points at categories 0.3 and 0.5.
    std::ranges::sort(passed);
    std::vector<Spot> points;
    for (const Spot& spot : run) {
        if (!points.empty()) {
            // A copy, because push_back may move the elements while meet still needs the start of
            // the step.
            const Spot before = points.back();
            const auto meet = [&](double level) {
                const double way = (level - before.value) / (spot.value - before.value);
                // Strictly between, so that a spot lying on a level is not doubled. Steps between
                // equal values don't call meet, which keeps the divisor from being zero.
                if (way > 0 && way < 1)
                    points.push_back({before.category + (spot.category - before.category) * way, level});
            };
            if (before.value < spot.value)
                std::for_each(passed.begin(), passed.end(), meet);
            else if (before.value > spot.value)
                std::for_each(passed.rbegin(), passed.rend(), meet);
        }
        points.push_back(spot);
    }
    return points;
}

// Both ends count as shown. Crossings carry the level itself, exactly 0 or 1, so rounding can't
// push them out.
bool IsShown(const Spot& spot) {
    return spot.value >= 0 && spot.value <= 1 && spot.category >= 0 && spot.category <= 1;
}

// A curve may leave the axis and come back.
std::vector<std::vector<Spot>> ShownParts(const std::vector<Spot>& run, double depth) {
    std::vector<std::vector<Spot>> parts(1);
    // Values 0.5, 1.5, 0.5 become 0.5, 1, 1.5, 1, 0.5; the hidden 1.5 closes the first part, and
    // two parts of two spots remain.
    for (const Spot& spot : WithCrossings(run, {0, 1}))
        if (IsShown(spot))
            parts.back().push_back({spot.category, spot.value, depth});
        else if (!parts.back().empty())
            parts.emplace_back();
    // The last part may still be empty, and a single spot makes no line.
    std::erase_if(parts, [](const std::vector<Spot>& part) { return part.size() < 2; });
    return parts;
}

}  // namespace

// With a measured category axis the scale gives the place, and what can't be placed gets -1, which
// IsShown() rejects. Otherwise the place is the middle of an even slot: category 1 of 4 lies at
// 1.5 / 4 = 0.375.
double Chart::placeOf(std::size_t category) const {
    if (categories_) {
        constexpr double kNowhere = -1;
        const std::optional<double> measured = Measured(table_.categories[category]);
        return measured ? categories_->at(*measured).value_or(kNowhere) : kNowhere;
    }
    return (static_cast<double>(category) + 0.5) / static_cast<double>(table_.categories.size());
}

Chart::Layer Chart::layerOf(std::size_t series) const {
    // Flat kinds fill the whole depth. In deep ones each series has an equal share, of which 0.3
    // stays free, half before and half behind: series 1 of 4 reaches from 0.2875 to 0.4625.
    if (!kind_.isDeep) return {0, 1};
    constexpr double kBetween = 0.3;
    const double count = static_cast<double>(std::max<std::size_t>(table_.series.size(), 1));
    const double front = static_cast<double>(series) / count;
    return {front + kBetween / 2 / count, front + (1 - kBetween / 2) / count};
}

// ---- Bars and columns

std::vector<Chart::Bar> Chart::bars() const {
    // One behind the other, thick ones would hide too much.
    const double thickest = kind_.isDeep ? 40 : 72;
    std::vector<Bar> bars;
    const bool isShared = !kind_.isStacked && !kind_.isDeep;  // a slot for all series side by side
    const double beside = isShared ? static_cast<double>(table_.series.size()) : 1;
    const bool mayOverlap = isShared && !kind_.isSolid;
    const double step = 1 - (mayOverlap ? std::clamp(graph_.overlapPercent, 0, 100) / 100.0 : 0);
    const double gap = std::clamp(graph_.spacing, 0, 1000) / 100.0;
    const double slot = 1 / static_cast<double>(table_.categories.size());
    // The gap is measured in bar widths, so a slot holds the bars, less their overlap, plus one
    // gap. Five categories with two series, no overlap and a spacing of 50 give 0.2 / 2.5 = 0.08
    // for a bar. The second limit turns the greatest thickness into a share of the axis.
    const double width =
        std::min(slot / (1 + (beside - 1) * step + gap), thickest / std::max(space_->categoryLength(), 1.0));
    const double whole = width * (1 + (beside - 1) * step);
    const double origin = values_->origin();
    for (std::size_t category = 0; category < table_.categories.size(); ++category) {
        // Stacks grow apart from zero in both directions: 3, -2, 4 cover 0 to 3, 0 to -2 and 3 to
        // 7.
        double above = 0, below = 0;
        for (std::size_t series = 0; series < table_.series.size(); ++series) {
            const auto& value = table_.values[series][category];
            if (!value) continue;
            double& base = *value < 0 ? below : above;
            const double from = kind_.isStacked ? base : 0;
            if (kind_.isStacked) base += *value;
            // Clamping cuts a bar at the edge of the axis. One that lies wholly beyond it ends up
            // with no length and is skipped below.
            const double end = InRange(values_->at(from + *value).value_or(origin));
            const double begin = from == 0 ? origin : InRange(values_->at(from).value_or(origin));
            if (std::abs(begin - end) < kTrace) continue;
            const double first =
                placeOf(category) - whole / 2 + (isShared ? static_cast<double>(series) * step * width : 0);
            const Layer layer = layerOf(series);
            bars.push_back({series, first, first + width, std::min(begin, end), std::max(begin, end),
                            layer.front, layer.back});
        }
    }
    return bars;
}

void Chart::drawBars() {
    if (table_.categories.empty()) return;
    std::vector<Bar> all = bars();
    if (kind_.isDeep || !space_->isFlat()) {
        // What lies farther away comes first: the back, then what is turned away, then what is below.
        const double across = space_->goesRight() ? 1 : -1;
        // Within a layer, a bar's visible side may reach behind its neighbour, so the neighbour on
        // that side is drawn later. Flat bars keep the order of the series, and where they overlap
        // the later series lies on top.
        std::ranges::stable_sort(all, {}, [&](const Bar& bar) {
            return kind_.isLying ? std::tuple(-bar.front, -bar.first, across * bar.low)
                                 : std::tuple(-bar.front, across * bar.first, bar.low);
        });
    }
    for (const Bar& bar : all) drawBox(bar);
}

// Corners must go clockwise as seen from outside the body. Faces turned away then have a negative
// area and drop out, as do those seen from their edge, so drawBox() can offer both the left and
// the right side.
void Chart::face(std::vector<POINTF> corners, COLORREF color) {
    constexpr double kHair = 0.05;
    if (AreaOf(corners) > kHair) shapes_.push_back({.points = std::move(corners), .color = color});
}

void Chart::drawBox(const Bar& bar) {
    const COLORREF color = SeriesColor(table_.colors[bar.series]);
    const bool isLying = kind_.isLying;
    const double left = isLying ? bar.low : bar.first, right = isLying ? bar.high : bar.last;
    // Lying bars run from top to bottom, so the category place is turned over: 0.1 to 0.2 becomes
    // a top of 0.9 and a bottom of 0.8.
    const double bottom = isLying ? 1 - bar.last : bar.low, top = isLying ? 1 - bar.first : bar.high;
    const double front = bar.front, back = bar.back;
    const auto at = [&](double x, double y, double depth) { return space_->at(x, y, depth); };
    if (!space_->isFlat()) {
        const COLORREF side = Mixed(color, kBlack, 0.22);
        face({at(left, top, back), at(right, top, back), at(right, top, front), at(left, top, front)},
             Mixed(color, kWhite, 0.3));
        face({at(right, top, front), at(right, top, back), at(right, bottom, back), at(right, bottom, front)},
             side);
        face({at(left, top, back), at(left, top, front), at(left, bottom, front), at(left, bottom, back)},
             side);
    }
    // The front comes last, over the edges of the other faces.
    std::vector<POINTF> corners{at(left, top, front), at(right, top, front), at(right, bottom, front),
                                at(left, bottom, front)};
    // Edges between two pixels would look blurred, and a very thin bar would vanish.
    if (space_->isFlat()) {
        // A bar too thin for a pixel must grow away from the origin, not across it. A standing bar
        // above the origin has its foot at the larger y and so grows before it; a lying one below
        // the origin has its foot at the right.
        const bool isBelowZero = bar.low < values_->origin();
        const auto [x0, x1] = WholePixels(corners[0].x, corners[2].x, isLying && isBelowZero);
        const auto [y0, y1] = WholePixels(corners[0].y, corners[2].y, !isLying && !isBelowZero);
        corners = {{x0, y0}, {x1, y0}, {x1, y1}, {x0, y1}};
    }
    shapes_.push_back({.points = std::move(corners), .color = color});
}

// ---- Lines and areas

// At a null the curve ends, and begins anew behind the gap. It goes on over categories that only other series
// have.
std::vector<std::vector<Spot>> Chart::runsOf(std::size_t series) const {
    return runsOf(table_.values[series], [&](std::size_t category) {
        return table_.gaps.contains({series, category});
    });
}

template <class IsGap>
std::vector<std::vector<Spot>> Chart::runsOf(const Table::Row& values, const IsGap& isGap) const {
    std::vector<std::vector<Spot>> runs;
    bool goesOn = false;
    for (std::size_t category = 0; category < table_.categories.size(); ++category) {
        const auto& value = values[category];
        // A missing value that is no gap is passed over, and goesOn stays as it was. With a gap at
        // the second place and a mere absence at the fourth, 1, -, 3, -, 5 gives the runs {1} and
        // {3, 5}.
        if (!value && !isGap(category)) continue;
        const std::optional<double> place = value ? values_->at(*value) : std::nullopt;
        if (place && !goesOn) runs.emplace_back();
        if (place) runs.back().push_back({placeOf(category), *place});
        // A value the scale can't place ends the run just as a gap does. Runs are created together
        // with their first spot, so none is empty.
        goesOn = place.has_value();
    }
    return runs;
}

void Chart::drawCurves() {
    // In a row that goes back, the front hides what is behind it.
    std::vector<std::size_t> order(table_.series.size());
    // Series 0 has the foremost layer, so deep kinds start with the last series.
    for (std::size_t i = 0; i < order.size(); ++i) order[i] = kind_.isDeep ? order.size() - 1 - i : i;
    for (const std::size_t series : order)
        for (const std::vector<Spot>& run : runsOf(series)) {
            if (kind_.form == Kind::Area) drawArea(series, run);
            if (kind_.form == Kind::Lines || !kind_.isDeep) drawLine(series, run);
        }
}

void Chart::drawArea(std::size_t series, const std::vector<Spot>& run) {
    const Layer layer = layerOf(series);
    const COLORREF color = SeriesColor(table_.colors[series]);
    const double origin = values_->origin();
    // The bends must be there before the values are clamped: from 0.5 to 1.5 the outline should
    // rise to 1 halfway and then stay level, not rise more gently all the way. The origin is
    // needed for the same reason where upper is cut off.
    std::vector<Spot> top = WithCrossings(run, {0, 1, origin});
    if (run.size() == 1) {
        // A single value has an area as well.
        const double half = 0.25 / static_cast<double>(table_.categories.size());
        // Half a slot wide: with 4 categories it reaches 0.0625 to either side.
        top = {{run[0].category - half, run[0].value}, {run[0].category + half, run[0].value}};
    }
    for (Spot& spot : top) spot = {spot.category, InRange(spot.value), layer.front};
    std::vector<POINTF> corners;
    for (const Spot& spot : top) corners.push_back(space_->at(spot));
    corners.push_back(space_->at({top.back().category, origin, layer.front}));
    corners.push_back(space_->at({top.front().category, origin, layer.front}));
    if (!kind_.isDeep) {
        constexpr double kShinesThrough = 0.3;
        shapes_.push_back({.points = std::move(corners), .color = color, .opacity = kShinesThrough});
        return;
    }
    // Values below the origin hang from it.
    std::vector<Spot> upper = top;
    for (Spot& spot : upper) spot.value = std::max(spot.value, origin);
    drawRibbon(upper, layer.back, color);
    // The end face that shows is on the side the depth goes to. It and the ribbon come before the
    // front, which covers their edges.
    const Spot& end = space_->goesRight() ? top.back() : top.front();
    shapes_.push_back({.points = {space_->at(end), space_->at({end.category, end.value, layer.back}),
                                  space_->at({end.category, origin, layer.back}),
                                  space_->at({end.category, origin, layer.front})},
                       .color = Mixed(color, kBlack, 0.22)});
    shapes_.push_back({.points = std::move(corners), .color = color});
}

// Draws the surface between a run and its copy at the depth back, segment by segment towards the
// side that lies nearer. The run must not be empty, as the count would wrap around; a single spot
// draws nothing.
void Chart::drawRibbon(const std::vector<Spot>& run, double back, COLORREF color) {
    const auto farOff = [back](const Spot& spot) { return Spot{spot.category, spot.value, back}; };
    const std::size_t count = run.size() - 1;
    for (std::size_t i = 0; i < count; ++i) {
        const std::size_t step = space_->goesRight() ? i : count - 1 - i;
        const Spot &from = run[step], &to = run[step + 1];
        // For a segment going right, this order is clockwise when seen from above, so a positive
        // area means the upper side shows.
        std::vector<POINTF> corners{space_->at(from), space_->at(farOff(from)), space_->at(farOff(to)),
                                    space_->at(to)};
        // Seen from below it is darker.
        const bool isAbove = AreaOf(corners) > 0;
        shapes_.push_back({.points = std::move(corners),
                           .color = isAbove ? Mixed(color, kWhite, 0.25) : Mixed(color, kBlack, 0.25)});
    }
}

void Chart::drawLine(std::size_t series, const std::vector<Spot>& run) {
    const COLORREF color = SeriesColor(table_.colors[series]);
    const Layer layer = layerOf(series);
    for (const std::vector<Spot>& part : ShownParts(run, layer.front)) {
        if (!kind_.isDeep) {
            line(curve(part), 0, color, kLineWidth);
            continue;
        }
        drawRibbon(part, layer.back, color);
        // Also where the ribbon is seen from its edge.
        line(curve(part), 0, Mixed(color, kBlack, 0.1));
    }
    // Goes over the run and not its parts, so crossings added at the edges get neither drop lines
    // nor points.
    for (const Spot& spot : run) {
        if (!IsShown(spot)) continue;
        dropLines({spot.category, spot.value, layer.front});
        // A run of one value has no line and would be invisible without its point.
        if ((hasRoomForPoints() && !kind_.isDeep) || run.size() == 1)
            drawPoint(space_->at({spot.category, spot.value, layer.front}), kPointRadius, color);
    }
}

// Asks for 12 units of axis length per category, so 10 categories need 120.
bool Chart::hasRoomForPoints() const {
    constexpr double kRoom = 12;
    return space_->categoryLength() >= kRoom * static_cast<double>(table_.categories.size());
}

std::vector<POINTF> Chart::curve(const std::vector<Spot>& spots) const {
    std::vector<POINTF> points;
    for (const Spot& spot : spots) points.push_back(space_->at(spot));
    return points;
}

// In front of everything, and set off from it.
void Chart::drawOverlays() {
    constexpr double kSetOff = 1.5;
    for (std::size_t i = 0; i < table_.overlays.size(); ++i) {
        const COLORREF color = SeriesColor(table_.colorCount + i);
        std::vector<std::vector<Spot>> runs =
            runsOf(table_.overlays[i].values, [](std::size_t) { return true; });
        for (std::vector<Spot>& run : runs) {
            // Measured places need not follow the order of the table, and unsorted the line would
            // run back and forth.
            if (categories_) std::ranges::sort(run, {}, &Spot::category);
            const std::vector<std::vector<Spot>> parts = ShownParts(run, 0);
            // The wider line in the ground colour, 2 + 2 * 1.5 = 5, leaves a rim of 1.5 on either
            // side. It is drawn for the whole run first, so that no part's rim covers another
            // part's line.
            for (const std::vector<Spot>& part : parts)
                line(curve(part), 0, colors_.ground, kLineWidth + 2 * kSetOff);
            for (const std::vector<Spot>& part : parts) line(curve(part), 0, color, kLineWidth);
            for (const Spot& spot : run) {
                if (!IsShown(spot) || (!hasRoomForPoints() && run.size() > 1)) continue;
                drawPoint(space_->at(spot), kPointRadius + kSetOff, colors_.ground);
                drawPoint(space_->at(spot), kPointRadius, color);
            }
        }
    }
}

// The lines end at share 0 of each axis, which need not be where the origin lies.
void Chart::dropLines(const Spot& spot) {
    line({space_->at(spot), space_->at({spot.category, 0, spot.depth})}, graph_.axes[kCategoryAxis].dropLines,
         colors_.line);
    line({space_->at(spot), space_->at({0, spot.value, spot.depth})}, graph_.axes[kValuesAxis].dropLines,
         colors_.line);
}

// ---- Points in a plane

void Chart::drawPoint(POINTF middle, double radius, COLORREF color) {
    // With 20 corners a radius of 3 strays from the true circle by less than 0.04.
    constexpr int kCorners = 20;
    Shape shape{.points = {}, .color = color};
    for (int i = 0; i < kCorners; ++i) {
        const double angle = 2 * std::numbers::pi * i / kCorners;
        shape.points.push_back({middle.x + radius * std::cos(angle), middle.y + radius * std::sin(angle)});
    }
    shapes_.push_back(std::move(shape));
}

void Chart::drawPoints() {
    const auto numbersOf = [](const std::vector<zve::Value>& values) {
        std::unordered_map<std::string, std::size_t> numbers;
        // A repeated text keeps its first number and uses up none, so the numbers match the
        // positions in the table as long as the texts differ.
        for (const zve::Value& value : values) numbers.emplace(zve::plainText(value), numbers.size());
        return numbers;
    };
    const auto series = numbersOf(table_.series), categories = numbersOf(table_.categories);
    for (const DataPoint& point : points_) {
        const std::optional<double> value = Measured(point.value);
        const std::optional<double> place = value ? values_->at(*value) : std::nullopt;
        // Overlay points are left out before the lookups below, where at() throws for a series or
        // category that is not in the table.
        if (point.isOverlay || !place) continue;
        const Spot spot{placeOf(categories.at(zve::plainText(point.category))), *place};
        if (!IsShown(spot)) continue;
        dropLines(spot);
        drawPoint(space_->at(spot), kPointRadius + 0.5,
                  SeriesColor(table_.colors[series.at(zve::plainText(point.series))]));
    }
}

}  // namespace looks::graph
