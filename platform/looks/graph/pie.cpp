#include "looks/graph/pie.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "looks/graph/colors.h"
#include "looks/graph/kind.h"

namespace looks::graph {
namespace {

constexpr double kTurn = 2 * std::numbers::pi;
constexpr double kGap = 6;      // between the slices and their texts
constexpr double kLeader = 10;  // from a slice to its text

struct Label {
    std::vector<std::string> lines{};
    bool isCut = false;
};

struct Slice {
    std::size_t category = 0;
    double share = 0;
    double from = 0;  // angles, clockwise from the right
    double to = 0;
    double value = 0;
    std::string name{};    // unless the legend has it
    std::string amount{};  // the share, or the value
    Label label{};         // as much of both as there is room for
    double middle() const { return (from + to) / 2; }
};

bool IsOnTheRight(const Slice& slice) {
    return std::cos(slice.middle()) >= 0;
}

class Pie {
  public:
    Pie(const ZVE_GRAPH& graph, const Table& table, std::size_t named, const Box& room, Texts& texts,
        std::vector<Shape>& shapes)
        : graph_(graph),
          table_(table),
          named_(named),
          room_(room),
          texts_(texts),
          shapes_(shapes),
          colors_(graph),
          turn_(texts.turnOf(kGraphPieLabels)),
          isSolid_(KindOf(graph.type).isSolid) {
        cut();
        if (!negative_.empty()) tellNegative();
        size();
    }

    void draw() {
        if (slices_.empty()) return drawEmpty();
        if (isSolid_)
            for (const Slice& slice : slices_) drawWall(slice);
        for (const Slice& slice : slices_) drawSlice(slice);
        for (const bool isRight : {false, true}) labelSide(isRight);
    }

  private:
    // Parts of a whole are neither negative nor nothing.
    void cut() {
        double whole = 0;
        for (std::size_t i = 0; i < table_.categories.size(); ++i) {
            const Table::Sums sums = table_.sums(i);
            const double part = sums.above + sums.below;
            if (part < 0) negative_ += (negative_.empty() ? "" : ", ") + nameOf(i);
            if (part <= 0) continue;
            slices_.push_back({i, part});
            whole += part;
        }
        double angle = -kTurn / 4 + (isSolid_ ? graph_.rotation * kTurn / 360 : 0);
        for (Slice& slice : slices_) {
            slice.value = slice.share;
            slice.share /= whole;
            slice.from = angle;
            slice.to = angle += slice.share * kTurn;
        }
    }

    // Otherwise the pie would pass for the whole.
    void tellNegative() {
        const double height = texts_.lineHeight(kGraphPieLabels);
        const std::string text =
            texts_.shortened(kGraphPieLabels, "Left out, as negative: " + negative_, room_.width());
        if (texts_.put(kGraphPieLabels, text, {room_.middle().x, room_.bottom - height / 2}))
            room_.bottom -= height;
    }

    // As the legend would call it.
    std::string nameOf(std::size_t category) {
        const zve::Value& value = table_.categories[category];
        return texts_.say(kGraphLegend, value, TypeOf(graph_.axes[kCategoryAxis]), {.category = value});
    }

    void describe(Slice& slice) {
        constexpr zve::Type kMeasure = zve::Type::Number;
        const ZVE_DISPATTR& look = zveGraphGetDispAttr(graph_, kGraphPieLabels);
        const Subject subject{.category = table_.categories[slice.category], .value = slice.value};
        if (!look.displayExpression.empty()) {
            slice.name = texts_.say(kGraphPieLabels, slice.value, kMeasure, subject);
            return;
        }
        if (slice.category >= named_) slice.name = nameOf(slice.category);
        // Only a format for shares makes one readable.
        const bool showsValue = !IsGeneral(look.format) && look.format.find('%') == look.format.npos;
        slice.amount = showsValue ? texts_.say(kGraphPieLabels, slice.value, kMeasure, subject)
                                  : texts_.say(kGraphPieLabels, slice.share, kMeasure, subject,
                                               slice.share < 0.01 ? "0.0%" : "0%");
    }

    Label labelOf(const Slice& slice, double longest) {
        const std::string gap = slice.name.empty() || slice.amount.empty() ? "" : "  ";
        const std::string whole = slice.name + gap + slice.amount;
        if (whole.empty()) return {};
        if (texts_.width(kGraphPieLabels, whole) <= longest) return {{whole}};
        if (const std::vector<std::string> lines = inLines(slice, longest); !lines.empty()) return {lines};
        const std::string cut = withCutName(slice, longest);
        return {cut.empty() ? std::vector<std::string>() : std::vector{cut}, true};
    }

    // None where the lines don't hold all.
    std::vector<std::string> inLines(const Slice& slice, double longest) {
        if (mostLines_ == 1) return {};
        std::vector<std::string> lines =
            texts_.broken(kGraphPieLabels, slice.name, longest, static_cast<int>(mostLines_) + 1);
        if (lines.empty()) return {};
        const std::string last = lines.back() + "  " + slice.amount;
        if (!slice.amount.empty() && texts_.width(kGraphPieLabels, last) <= longest)
            lines.back() = last;
        else if (!slice.amount.empty())
            lines.push_back(slice.amount);
        return lines.size() <= mostLines_ ? lines : std::vector<std::string>();
    }

    // The name gives way.
    std::string withCutName(const Slice& slice, double longest) {
        if (slice.amount.empty()) return texts_.shortened(kGraphPieLabels, slice.name, longest);
        const std::string amount = (slice.name.empty() ? "" : "  ") + slice.amount;
        const double room = longest - texts_.width(kGraphPieLabels, amount);
        const std::string name = texts_.shortened(kGraphPieLabels, slice.name, room);
        return name.empty() ? slice.amount : name + amount;
    }

    // Names go on in further lines where that leaves more of them whole.
    void size() {
        constexpr std::size_t kMostLines = 4;
        for (Slice& slice : slices_) describe(slice);
        std::size_t best = 1;
        std::ptrdiff_t fewest = std::ssize(slices_) + 1;
        for (mostLines_ = 1; fewest > 0 && mostLines_ <= kMostLines && haveRoomFor(mostLines_);
             ++mostLines_) {
            sizeWithLines();
            const std::ptrdiff_t cut =
                std::ranges::count_if(slices_, [](const Slice& slice) { return slice.label.isCut; });
            if (cut >= fewest) continue;
            fewest = cut;
            best = mostLines_;
        }
        const bool isSized = mostLines_ == best + 1;
        mostLines_ = best;
        if (!isSized) sizeWithLines();
    }

    bool haveRoomFor(std::size_t lines) {
        if (lines == 1) return true;
        const auto onTheRight = std::ranges::count_if(slices_, IsOnTheRight);
        const auto most = static_cast<double>(std::max(onTheRight, std::ssize(slices_) - onTheRight));
        const double line = texts_.lineHeight(kGraphPieLabels);
        return turn_.angle() == 0 && most * (line * static_cast<double>(lines) + 1) <= room_.height();
    }

    // Where the texts would leave too little of the pie they are shortened, and at last left out.
    void sizeWithLines() {
        constexpr double kLeastShare = 0.25, kMostAside = 0.3, kLess = 0.85;
        const double line = texts_.lineHeight(kGraphPieLabels);
        const Box aside{0, 0, room_.width() * kMostAside, std::max(room_.height() * kMostAside, line)};
        for (double longest = turn_.longest(aside, line); longest >= line; longest *= kLess) {
            for (Slice& slice : slices_) slice.label = labelOf(slice, longest);
            sizeWithTexts();
            if (radius_ >= kLeastShare * std::min(room_.width(), room_.height() / flat_)) return;
        }
        for (Slice& slice : slices_) slice.label = {{}, true};
        sizeWithTexts();
    }

    void sizeWithTexts() {
        constexpr double kLeast = 8;
        std::vector<std::string> texts;
        std::size_t lines = 1;
        for (const Slice& slice : slices_) {
            texts.insert(texts.end(), slice.label.lines.begin(), slice.label.lines.end());
            lines = std::max(lines, slice.label.lines.size());
        }
        const double height = texts_.lineHeight(kGraphPieLabels) * static_cast<double>(lines),
                     widest = texts_.widest(kGraphPieLabels, texts);
        labelHeight_ = turn_.height(widest + 2, height);
        const double beside = widest > 0 ? turn_.width(widest + 2, height) + kGap + kLeader : 0;
        const double above = widest > 0 ? labelHeight_ * 0.8 + kLeader : 0;
        radius_ = std::max(room_.width() / 2 - beside, kLeast);
        const double high = std::max(room_.height() / 2 - above, kLeast);
        if (isSolid_) {
            // A little steeper than other graphs: a disc seen from the side can't be read.
            constexpr int kSteeper = 25;
            flat_ = std::sin(std::clamp(graph_.elevation + kSteeper, kSteeper, 90) * kTurn / 360);
            const double thick =
                std::clamp(graph_.depth, 0, 100) / 100.0 * 0.25 * std::sqrt(1 - flat_ * flat_);
            radius_ = std::min(radius_, high / (flat_ + thick / 2));
            thick_ = thick * radius_;
        }
        radius_ = std::min(radius_, high / flat_);
        middle_ = {room_.middle().x, room_.middle().y - thick_ / 2};
    }

    POINTF at(double angle, double radius) const {
        return {middle_.x + radius * std::cos(angle), middle_.y + radius * flat_ * std::sin(angle)};
    }

    std::vector<POINTF> arc(double from, double to) const {
        const int steps = std::max(static_cast<int>(std::ceil((to - from) / kTurn * 90)), 1);
        std::vector<POINTF> points;
        for (int i = 0; i <= steps; ++i) points.push_back(at(from + (to - from) * i / steps, radius_));
        return points;
    }

    void drawSlice(const Slice& slice) {
        constexpr double kBetween = 1.5, kRoomForEdges = 8;
        std::vector<POINTF> corners = arc(slice.from, slice.to);
        if (slices_.size() > 1) corners.push_back(middle_);
        shapes_.push_back(
            {.points = std::move(corners), .color = SeriesColor(table_.colors[slice.category])});
        if (slices_.size() > 1 && (slice.to - slice.from) * radius_ * flat_ >= kRoomForEdges)
            for (const double angle : {slice.from, slice.to})
                shapes_.push_back(
                    {.points = {middle_, at(angle, radius_)}, .color = colors_.ground, .width = kBetween});
    }

    // The rim shows where it faces the reader: below the middle.
    void drawWall(const Slice& slice) {
        for (double round = -2; round <= 2; ++round) {
            const double from = std::max(slice.from, round * kTurn);
            const double to = std::min(slice.to, (round + 0.5) * kTurn);
            if (from >= to) continue;
            std::vector<POINTF> corners = arc(from, to);
            for (std::size_t i = corners.size(); i-- > 0;)
                corners.push_back({corners[i].x, corners[i].y + thick_});
            shapes_.push_back(
                {.points = std::move(corners),
                 .color = Mixed(SeriesColor(table_.colors[slice.category]), RGB(0, 0, 0), 0.25)});
        }
    }

    void drawEmpty() {
        std::vector<POINTF> circle = arc(0, kTurn);
        shapes_.push_back({.points = std::move(circle), .color = colors_.faint, .width = 1});
    }

    double heightOf(const Label& label) {
        const double line = texts_.lineHeight(kGraphPieLabels);
        return turn_.isLevel() ? line * static_cast<double>(label.lines.size()) : labelHeight_;
    }

    // One below the other, each as near to its slice as the others let it. The smallest give way.
    void labelSide(bool isRight) {
        std::vector<const Slice*> side;
        for (const Slice& slice : slices_)
            if (!slice.label.lines.empty() && IsOnTheRight(slice) == isRight) side.push_back(&slice);
        std::ranges::stable_sort(side, std::greater(), &Slice::share);
        const auto halfOf = [&](const Slice* slice) { return (heightOf(slice->label) + 1) / 2; };
        double left = room_.height();
        side.erase(
            std::ranges::find_if(side, [&](const Slice* slice) { return (left -= 2 * halfOf(slice)) < 0; }),
            side.end());
        std::ranges::stable_sort(side, {}, [&](const Slice* slice) { return at(slice->middle(), 1).y; });
        std::vector<double> places;
        double top = room_.top;
        for (const Slice* slice : side) {
            const double wanted = wallBelow(*slice) + at(slice->middle(), radius_ + kLeader).y;
            places.push_back(std::max(wanted, top + halfOf(slice)));
            top = places.back() + halfOf(slice);
        }
        double bottom = room_.bottom;
        for (std::size_t i = places.size(); i-- > 0; bottom = places[i] - halfOf(side[i]))
            places[i] = std::min(places[i], bottom - halfOf(side[i]));
        for (std::size_t i = 0; i < side.size(); ++i) label(*side[i], isRight, places[i]);
    }

    // How far the slices reach to the side of a text in that place, with a little air.
    double reachAt(double y, double half) const {
        const double reach = radius_ + kLeader * 0.7;
        const double top = middle_.y, bottom = middle_.y + thick_;
        const double away = std::max({y - half - bottom, top - y - half, 0.0}) / (reach * flat_);
        return away < 1 ? reach * std::sqrt(1 - away * away) : 0;
    }

    double wallBelow(const Slice& slice) const { return std::sin(slice.middle()) > 0 ? thick_ : 0; }

    // Their middle is beside the end of the line that leads there.
    bool putLines(const std::vector<std::string>& lines, POINTF end, double sign) {
        const double line = texts_.lineHeight(kGraphPieLabels);
        double y = end.y - line * static_cast<double>(lines.size() - 1) / 2;
        std::vector<POINTF> middles;
        for (const std::string& text : lines) {
            const double half = turn_.width(texts_.width(kGraphPieLabels, text), line) / 2;
            middles.push_back({end.x + sign * (kGap / 2 + half), y});
            y += line;
        }
        return texts_.putAll(kGraphPieLabels, lines, middles, turn_);
    }

    void label(const Slice& slice, bool isRight, double y) {
        const POINTF edge = at(slice.middle(), radius_ + 1);
        const double from = edge.y + wallBelow(slice);
        const double sign = isRight ? 1 : -1;
        const double end = middle_.x + sign * reachAt(y, heightOf(slice.label) / 2);
        // Above and below its middle the pie leaves more room than the labels were measured for.
        const double room = (isRight ? room_.right - end : end - room_.left) - kGap / 2;
        const double line = texts_.lineHeight(kGraphPieLabels);
        const Label longer = labelOf(slice, turn_.longest({0, 0, room, labelHeight_}, line));
        const auto isShown = [&](const Label& label) {
            return !label.lines.empty() && putLines(label.lines, {end, y}, sign);
        };
        if (isShown(longer) || isShown(slice.label))
            shapes_.push_back({.points = {{edge.x, from}, {end, y}}, .color = colors_.line, .width = 1});
    }

    const ZVE_GRAPH& graph_;
    const Table& table_;
    std::size_t named_;  // categories, in the legend
    Box room_;
    Texts& texts_;
    std::vector<Shape>& shapes_;
    Colors colors_;
    Turn turn_;  // of the labels
    bool isSolid_;
    std::vector<Slice> slices_;
    std::string negative_;  // categories
    POINTF middle_;
    double radius_ = 0;
    double flat_ = 1;         // height of the ellipse for its width
    double thick_ = 0;        // of the disc, in pixels
    double labelHeight_ = 0;  // of the highest
    std::size_t mostLines_ = 1;
};

}  // namespace

void LayOutPie(const ZVE_GRAPH& graph, const Table& table, std::size_t named, const Box& room, Texts& texts,
               std::vector<Shape>& shapes) {
    Pie(graph, table, named, room, texts, shapes).draw();
}

}  // namespace looks::graph
