/*
 * Turns a graph's record and points into a drawing. LayOut draws the ground, then hands one box of
 * free room from step to step: the title takes its part from the top, the legend comes next, and
 * the pie or the chart gets what remains. Colours are settled in the table beforehand, so that
 * legend and values agree.
 */
#include <algorithm>
#include <cmath>
#include <iterator>
#include <sstream>

#include "looks/graph/chart.h"
#include "looks/graph/legend.h"
#include "looks/graph/pie.h"

namespace looks::graph {
namespace {

std::vector<std::string> LinesOf(const std::string& title, double longest, Texts& texts) {
    constexpr int kMostLines = 2;  // of what was written in one
    std::vector<std::string> lines;
    std::istringstream written(title);
    for (std::string line; std::getline(written, line);) {
        // getline splits at the line feed alone, so a carriage return before it would stay in the
        // text.
        if (line.ends_with('\r')) line.pop_back();
        std::vector<std::string> broken = texts.broken(kGraphTitle, line, longest, kMostLines);
        // What can't be broken into two lines is cut to one, so each written line keeps its place.
        if (broken.empty()) broken = {texts.shortened(kGraphTitle, line, longest)};
        std::ranges::move(broken, std::back_inserter(lines));
    }
    return lines;
}

void PlaceTitle(const ZVE_GRAPH& graph, Box& room, Texts& texts) {
    const zve::Value title = graph.title;
    const std::string text = texts.say(kGraphTitle, title, zve::Type::String, {});
    if (text.empty()) return;
    const Turn turn = texts.turnOf(kGraphTitle);
    const double height = texts.lineHeight(kGraphTitle);
    // A third of the room at most, but at least one line, or a low graph would lose its title
    // altogether.
    const Box most{room.left, room.top, room.right, room.top + std::max(room.height() / 3, height)};
    std::vector<std::string> lines = LinesOf(text, turn.longest(most, height), texts);
    // Lines pile up downwards if the title is level, otherwise sideways, so the limit is the
    // height or the width. With 50 pixels and lines of 16, three stay and the rest are dropped.
    const double across = turn.isLevel() ? most.height() : most.width();
    lines.resize(std::min(lines.size(), std::max(static_cast<std::size_t>(across / height), std::size_t{1})));
    // One below the other, as seen by who reads them.
    const double length = texts.widest(kGraphTitle, lines),
                 whole = height * static_cast<double>(lines.size());
    const POINTF middle{texts.alignedMiddle(kGraphTitle, turn.width(length, whole), room.left, room.right),
                        room.top + turn.height(length, whole) / 2};
    // Counted from the middle of the block to the middle of the first line: three lines of 10 lie
    // at -10, 0 and 10. These are places before turning; turn.at brings them into the drawing.
    double down = (height - whole) / 2;
    for (const std::string& line : lines) {
        const double along =
            texts.alignedMiddle(kGraphTitle, texts.width(kGraphTitle, line), -length / 2, length / 2);
        texts.put(kGraphTitle, line, turn.at(middle, along, down), turn);
        down += height;
    }
    // The graph begins below the title as turned, with a gap of two fifths of a line.
    room.top += turn.height(length, whole) + height * 0.4;
}

std::vector<LegendName> NamesOf(const ZVE_GRAPH& graph, const Table& table, bool isPie, Texts& texts) {
    std::vector<LegendName> names;
    const zve::Type type = TypeOf(graph.axes[isPie ? kCategoryAxis : kSeriesAxis]);
    for (const zve::Value& value : isPie ? table.categories : table.series)
        names.push_back({texts.say(kGraphLegend, value, type,
                                   isPie ? Subject{.category = value} : Subject{.series = value}),
                         table.colors[names.size()]});
    // Overlays take the colours after those counted in the table, so none gets the number of a
    // series.
    std::size_t color = table.colorCount;
    for (const Table::Overlay& overlay : table.overlays)
        names.push_back({texts.say(kGraphLegend, overlay.name, zve::Type::String, {.series = overlay.name}),
                         color++, true});
    return names;
}

}  // namespace

Drawing LayOut(const ZVE_GRAPH& graph, std::span<const DataPoint> points, SIZE size,
               std::span<const zve::Value> allNames) {
    Drawing drawing;
    if (size.cx <= 0 || size.cy <= 0) return drawing;
    const double width = size.cx, height = size.cy;
    // First of all shapes, since later ones cover it, and also drawn if the graph is too small for
    // anything else.
    if (!(graph.backColor & COLORNUMBER_TRANSPARENT))
        drawing.shapes.push_back(
            {.points = {{0, 0}, {width, 0}, {width, height}, {0, height}}, .color = Colors(graph).ground});
    constexpr double kLeast = 30;
    if (std::min(width, height) < kLeast) return drawing;
    const Kind kind = KindOf(graph.type);
    const bool isPie = kind.form == Kind::Pie;
    const Table table = TableOf(graph, points, allNames);
    Texts texts(graph, size, drawing.texts);
    // Four percent of the shorter side: 200 pixels give 8, while 600 would give 24 and are held to
    // 16.
    const double edge = std::clamp(std::min(width, height) * 0.04, 2.0, 16.0);
    Box room{edge, edge, width - edge, height - edge};
    // Where there is hardly room for texts, the values come first.
    constexpr int kForTitle = 7, kForLegend = 11;  // lines
    // The text is limited first and then measured again: if its line is still higher than a
    // seventh of the room, the title is left out.
    texts.limitHeight(kGraphTitle, room.height() / kForTitle);
    if (room.height() >= kForTitle * texts.lineHeight(kGraphTitle)) PlaceTitle(graph, room, texts);
    // The room is what the title has left, so a title can cost a low graph its legend.
    texts.limitHeight(kGraphLegend, room.height() / kForLegend);
    std::size_t named = 0;  // in the legend
    // A pie gets its legend whatever the count of items says, as its names are categories.
    if ((isPie || zveGraphGetLegendItemCount(graph) > 0) &&
        room.height() >= kForLegend * texts.lineHeight(kGraphLegend))
        named = PlaceLegend(graph, NamesOf(graph, table, isPie, texts), room, texts, drawing.shapes);
    if (isPie)
        LayOutPie(graph, table, named, room, texts, drawing.shapes);
    else
        Chart(graph, points, table, texts, drawing.shapes).layOut(room);
    return drawing;
}

}  // namespace looks::graph
