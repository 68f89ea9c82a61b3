/*
 * Lays out a graph with axes in one pass. Scales come first, from the points and the table's
 * values; then the space that turns places on them into pixels; then the shapes, from back to
 * front; and last the texts along the axes. Each step leaves its result in a member that later
 * ones read without asking, so the order of calls in layOut is part of how it works.
 */
#include "looks/graph/chart.h"

#include <algorithm>

namespace looks::graph {

Chart::Chart(const ZVE_GRAPH& graph, std::span<const DataPoint> points, const Table& table, Texts& texts,
             std::vector<Shape>& shapes)
    : graph_(graph),
      points_(points),
      table_(table),
      texts_(texts),
      shapes_(shapes),
      kind_(KindOf(graph.type)),
      colors_(graph) {
    for (const ZVE_AXIS axis : {kSeriesAxis, kCategoryAxis, kValuesAxis})
        names_[axis] = texts.say(LabelPart(axis), graph.axes[axis].label, zve::Type::String, {});
}

void Chart::layOut(const Box& room) {
    constexpr int kLeastLines = 4;
    room_ = room;
    hasTexts_ = room.height() >= kLeastLines * texts_.lineHeight(TextPart(kValuesAxis));
    // placeSpace has to fill space_ before the walls, which dereference it unchecked.
    makeScales();
    placeSpace();
    drawWalls();
    for (const ZVE_AXIS axis : {kCategoryAxis, kValuesAxis}) drawGrid(axis);
    // Shapes that come later cover earlier ones. With depth the axes come before the values, which
    // may stand in front of them; in a flat graph they come after, so that no bar hides the axis
    // line.
    if (!space_->isFlat()) {
        drawDepthAxis();
        for (const ZVE_AXIS axis : {kCategoryAxis, kValuesAxis}) drawAxis(axis);
    }
    if (kind_.form == Kind::Bars) drawBars();
    if (kind_.form == Kind::Area || kind_.form == Kind::Lines) drawCurves();
    if (kind_.form == Kind::Points) drawPoints();
    drawOverlays();
    if (space_->isFlat())
        for (const ZVE_AXIS axis : {kCategoryAxis, kValuesAxis}) drawAxis(axis);
    for (const ZVE_AXIS axis : {kValuesAxis, kCategoryAxis})
        isAtLeft(axis) ? labelAtLeft(axis) : labelBelow(axis);
    labelDepth();
    nameAxes();
}

void Chart::makeScales() {
    // Marks that find room: one for each two and a half lines of text at the left, or one for each
    // 70 pixels below, but at most seven. A width of 300 gives 300 / 70, so 4.
    const auto marksIn = [&](ZVE_AXIS axis) {
        constexpr double kWide = 70, kMost = 7;
        return static_cast<int>(
            std::min(kMost, isAtLeft(axis) ? room_.height() / (texts_.lineHeight(TextPart(axis)) * 2.5)
                                           : room_.width() / kWide));
    };
    std::vector<double> values;
    if (kind_.form == Kind::Points) {
        std::vector<double> categories;
        for (const DataPoint& point : points_) {
            if (const auto value = Measured(point.value)) values.push_back(*value);
            if (const auto category = Measured(point.category)) categories.push_back(*category);
        }
        // Texts have no measure: they stand side by side.
        if (!categories.empty())
            categories_.emplace(
                graph_.axes[kCategoryAxis], categories,
                Scale::Wish{.marks = marksIn(kCategoryAxis), .step = shortestStep(kCategoryAxis)});
    } else if (kind_.isStacked) {
        // The scale has to reach the ends of the whole stack, which single values would not show.
        for (std::size_t category = 0; category < table_.categories.size(); ++category) {
            const Table::Sums sums = table_.sums(category);
            values.insert(values.end(), {sums.above, sums.below, sums.first});
        }
    } else {
        for (const Table::Row& row : table_.values)
            for (const auto& value : row)
                if (value) values.push_back(*value);
    }
    // Overlays are drawn on the same scale, so it has to hold their values too.
    for (const Table::Overlay& overlay : table_.overlays)
        for (const auto& value : overlay.values)
            if (value) values.push_back(*value);
    values_.emplace(graph_.axes[kValuesAxis], values,
                    Scale::Wish{.zero = HasZero(values, kind_.hasBase()),
                                .base = kind_.hasBase(),
                                .marks = marksIn(kValuesAxis),
                                .step = shortestStep(kValuesAxis)});
}

double Chart::depthFor(const Box& room) const {
    const double share = std::clamp(graph_.depth, 0, 100) / 100.0;
    const double series = std::max<double>(static_cast<double>(table_.series.size()), 1);
    // Three series at a depth of 50 in a room of 400 by 200 get 0.5 * 200 * 3 / 5 = 60 pixels.
    // More series get more, but less than the share of the shorter side.
    if (kind_.isDeep) return share * std::min(room.width(), room.height()) * series / (series + 2);
    // A box is about as deep as it is thick.
    constexpr double kThickest = 50;
    const double length = kind_.isLying ? room.height() : room.width();
    // At least one slot, so that a table without categories doesn't divide by zero.
    const double slots = std::max<double>(static_cast<double>(table_.categories.size()), 1);
    const double beside = kind_.isStacked ? 1 : series;
    // Four categories of two series on 400 pixels at full depth: 400 / 4 / 2.5 = 40, below the
    // limit of 50. Stacked series share one box and count once.
    return kind_.isSolid ? share * std::min(length / slots / (beside + 0.5), kThickest) : 0;
}

}  // namespace looks::graph
