#include "looks/graph/legend.h"

#include <algorithm>
#include <cmath>

namespace looks::graph {
namespace {

constexpr double kGap = 6;
constexpr double kBetween = 14;    // entries side by side
constexpr double kMostRoom = 0.3;  // of the graph

enum Side { kNone, kLeft, kRight, kTop, kBottom };

struct Entry {
    std::size_t number = 0;
    std::string text;
    double width = 0;  // with its colour
};

class Legend {
  public:
    Legend(Texts& texts, std::vector<Shape>& shapes)
        : texts_(texts),
          shapes_(shapes),
          height_(texts.lineHeight(kGraphLegend)),
          mark_(std::round(height_ * 0.6)) {}

    std::vector<Entry> entries(std::span<const std::string> names, double mostWidth) const {
        std::vector<Entry> entries;
        for (const std::string& name : names) {
            std::string text = texts_.shortened(kGraphLegend, name, mostWidth - mark_ - kGap);
            const double width = mark_ + kGap + texts_.width(kGraphLegend, text);
            entries.push_back({entries.size(), std::move(text), width});
        }
        return entries;
    }

    void beside(std::span<const std::string> names, bool isLeft, Box& room) const {
        const std::vector<Entry> all = entries(names, room.width() * kMostRoom);
        const auto count =
            std::min(all.size(), static_cast<std::size_t>(std::max(room.height() / height_, 0.0)));
        const double width = std::ranges::max(all, {}, &Entry::width).width;
        const double left = isLeft ? room.left : room.right - width;
        double y = room.middle().y - height_ * static_cast<double>(count) / 2;
        for (std::size_t i = 0; i < count; ++i, y += height_) put(all[i], left, y);
        (isLeft ? room.left : room.right) += (isLeft ? 1 : -1) * (width + 2 * kGap);
    }

    void across(std::span<const std::string> names, bool isTop, Box& room) const {
        const std::vector<Entry> all = entries(names, room.width());
        std::vector<std::vector<Entry>> lines(1);
        double width = 0;
        for (const Entry& entry : all) {
            if (!lines.back().empty() && width + kBetween + entry.width > room.width()) lines.emplace_back();
            width = lines.back().empty() ? entry.width : width + kBetween + entry.width;
            lines.back().push_back(entry);
        }
        const double most = std::max(std::floor(room.height() * kMostRoom / height_), 1.0);
        if (static_cast<double>(lines.size()) > most) lines.resize(static_cast<std::size_t>(most));
        const double height = height_ * static_cast<double>(lines.size());
        double y = isTop ? room.top : room.bottom - height;
        for (const std::vector<Entry>& line : lines) {
            double whole = -kBetween;
            for (const Entry& entry : line) whole += entry.width + kBetween;
            double x = room.middle().x - whole / 2;
            for (const Entry& entry : line) {
                put(entry, x, y);
                x += entry.width + kBetween;
            }
            y += height_;
        }
        (isTop ? room.top : room.bottom) += (isTop ? 1 : -1) * (height + 2 * kGap);
    }

  private:
    void put(const Entry& entry, double x, double y) const {
        const double middle = y + height_ / 2;
        const double half = texts_.width(kGraphLegend, entry.text) / 2.0;
        if (!texts_.put(kGraphLegend, entry.text, {x + mark_ + kGap + half, middle})) return;
        const double left = std::round(x), top = std::round(middle - mark_ / 2);
        shapes_.push_back(
            {.points = {{left, top}, {left + mark_, top}, {left + mark_, top + mark_}, {left, top + mark_}},
             .color = SeriesColor(entry.number)});
    }

    Texts& texts_;
    std::vector<Shape>& shapes_;
    double height_;
    double mark_;
};

}  // namespace

void PlaceLegend(const ZVE_GRAPH& graph, std::span<const std::string> names, Box& room, Texts& texts,
                 std::vector<Shape>& shapes) {
    if (graph.legend == kNone || names.empty()) return;
    const Legend legend(texts, shapes);
    if (graph.legend == kLeft || graph.legend == kRight)
        legend.beside(names, graph.legend == kLeft, room);
    else
        legend.across(names, graph.legend == kTop, room);
}

}  // namespace looks::graph
