#include "looks/graph/legend.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "looks/graph/colors.h"
#include "looks/graph/kind.h"

namespace looks::graph {
namespace {

constexpr double kGap = 6;
constexpr double kBetween = 14;    // entries side by side
constexpr double kMostRoom = 0.3;  // of the graph

struct Entry {
    std::size_t color = 0;
    std::string text;
    double width = 0;  // with its colour
    bool isLine = false;
    bool isRest = false;  // stands for those without room
};

class Legend {
  public:
    Legend(std::span<const LegendName> names, const Box& room, Texts& texts, std::vector<Shape>& shapes)
        : names_(names),
          texts_(texts),
          shapes_(shapes),
          turn_(texts.turnOf(kGraphLegend)),
          line_(texts.lineHeight(kGraphLegend)),
          mark_(std::round(line_ * 0.6)) {
        for (const LegendName& name : names)
            longest_ = std::max<double>(longest_, texts.width(kGraphLegend, name.text));
        const Box most{0, 0, room.width(), std::max(room.height() * kMostRoom, line_)};
        height_ = std::max(
            std::ceil(turn_.height(std::min(longest_, turn_.longest(most, line_)) + kGap, line_)), line_);
    }

    bool fitsBeside(const Box& room) const {
        return longest_ <= longestWithin(RoomForTexts(room.width(), kMostRoom));
    }
    bool fitsAcross(const Box& room) const { return linesIn(room).entries.size() == names_.size(); }

    // Both answer how many of the names are shown.
    std::size_t beside(bool isLeft, Box& room) const {
        const std::vector<Entry> shown =
            entries(RoomForTexts(room.width(), kMostRoom), static_cast<std::size_t>(room.height() / height_));
        if (shown.empty()) return 0;
        const double width = std::ranges::max(shown, {}, &Entry::width).width;
        const double left = isLeft ? room.left : room.right - width;
        const double top = room.middle().y - height_ * static_cast<double>(shown.size()) / 2;
        std::size_t named = 0;
        for (std::size_t i = 0; i < shown.size(); ++i)
            if (put(shown[i], left, top + height_ * static_cast<double>(i)) && named == i) ++named;
        (isLeft ? room.left : room.right) += (isLeft ? 1 : -1) * (width + 2 * kGap);
        return named;
    }

    std::size_t across(bool isTop, Box& room) const {
        const auto [shown, columns] = linesIn(room);
        const std::size_t lines = (shown.size() + columns.size() - 1) / columns.size();
        const double height = height_ * static_cast<double>(lines);
        const double left = room.middle().x - WidthOf(columns) / 2;
        const double top = isTop ? room.top : room.bottom - height;
        double x = left;
        std::size_t named = 0;
        for (std::size_t i = 0; i < shown.size(); ++i) {
            const std::size_t column = i % columns.size();
            if (put(shown[i], x, top + height_ * static_cast<double>(i / columns.size())) && named == i)
                ++named;
            x = column + 1 == columns.size() ? left : x + columns[column] + kBetween;
        }
        (isTop ? room.top : room.bottom) += (isTop ? 1 : -1) * (height + 2 * kGap);
        return named;
    }

  private:
    double longestWithin(double width) const {
        return turn_.longest({0, 0, width - mark_ - kGap, height_}, line_);
    }

    struct Lines {
        std::vector<Entry> entries;
        std::vector<double> columns;  // how wide they are
    };
    Lines linesIn(const Box& room) const {
        const auto most = static_cast<std::size_t>(std::max(room.height() * kMostRoom / height_, 1.0));
        double widest = room.width();
        std::vector<double> columns = columnsFor(entries(widest, names_.size()), room);
        if (columns.size() == 1 && names_.size() > most) {
            // A very long name must not take the room of the others.
            widest = (room.width() - kBetween) / 2;
            columns = columnsFor(entries(widest, names_.size()), room);
        }
        return {entries(widest, most * columns.size()), std::move(columns)};
    }

    std::vector<Entry> entries(double mostWidth, std::size_t most) const {
        const double longest = longestWithin(mostWidth);
        std::vector<Entry> entries;
        for (const LegendName& name : names_.first(std::min(names_.size(), most))) {
            const bool isRest = entries.size() + 1 == most && most < names_.size();
            std::string text = isRest ? "..." : texts_.shortened(kGraphLegend, name.text, longest);
            const double width =
                mark_ + kGap + turn_.width(texts_.width(kGraphLegend, text), text.empty() ? 0 : line_);
            entries.push_back({name.color, std::move(text), width, name.isLine, isRest});
        }
        return entries;
    }

    static double WidthOf(const std::vector<double>& columns) {
        return std::accumulate(columns.begin(), columns.end(), -kBetween,
                               [](double sum, double width) { return sum + width + kBetween; });
    }

    // As few lines as possible, and these equally long.
    std::vector<double> columnsFor(const std::vector<Entry>& entries, const Box& room) const {
        const auto linesOf = [&](std::size_t columns) { return (entries.size() + columns - 1) / columns; };
        const auto most = static_cast<std::size_t>(room.width() / (mark_ + kGap + kBetween)) + 1;
        std::vector<double> best;
        for (std::size_t count = std::min(entries.size(), most); count > 0; --count) {
            if (!best.empty() && linesOf(count) > linesOf(best.size())) break;
            std::vector<double> columns(count);
            for (std::size_t i = 0; i < entries.size(); ++i)
                columns[i % count] = std::max(columns[i % count], entries[i].width);
            if (count == 1 || WidthOf(columns) <= room.width()) best = std::move(columns);
        }
        return best;
    }

    // False: nobody learns here what the colour stands for.
    bool put(const Entry& entry, double x, double y) const {
        const double middle = y + height_ / 2;
        const double half = turn_.width(texts_.width(kGraphLegend, entry.text), line_) / 2;
        if (!texts_.put(kGraphLegend, entry.text, {x + mark_ + kGap + half, middle}, turn_) || entry.isRest)
            return false;
        constexpr double kLine = 3;
        const double height = entry.isLine ? kLine : mark_;
        const double left = std::round(x), top = std::round(middle - height / 2);
        shapes_.push_back(
            {.points = {{left, top}, {left + mark_, top}, {left + mark_, top + height}, {left, top + height}},
             .color = SeriesColor(entry.color)});
        return true;
    }

    std::span<const LegendName> names_;
    Texts& texts_;
    std::vector<Shape>& shapes_;
    Turn turn_;
    double line_;
    double mark_;
    double longest_ = 0;  // of the names
    double height_ = 0;   // of an entry
};

}  // namespace

std::size_t PlaceLegend(const ZVE_GRAPH& graph, std::span<const LegendName> names, Box& room, Texts& texts,
                        std::vector<Shape>& shapes) {
    if (graph.legend == kNoLegend || names.empty()) return 0;
    const Legend legend(names, room, texts, shapes);
    // Between a legend and the texts of an axis nothing would be left of a narrow graph. Long names of a tall
    // pie have more room below it, unless they are too many.
    constexpr int kNarrow = 20;  // lines
    const bool hasNoRoomBeside =
        KindOf(graph.type).form == Kind::Pie
            ? room.width() < room.height() && !legend.fitsBeside(room) && legend.fitsAcross(room)
            : room.width() < kNarrow * texts.lineHeight(kGraphLegend);
    if (!hasNoRoomBeside && (graph.legend == kLegendLeft || graph.legend == kLegendRight))
        return legend.beside(graph.legend == kLegendLeft, room);
    return legend.across(graph.legend == kLegendAbove, room);
}

}  // namespace looks::graph
