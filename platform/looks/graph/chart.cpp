#include "looks/graph/chart.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace looks::graph {
namespace {

constexpr double kGap = 5;  // between a text and what it belongs to
constexpr double kTic = 4;
constexpr double kMostAside = 0.35;  // of the room, for texts
constexpr double kMostForNumbers = 0.6;
constexpr int kMostLines = 3;

constexpr int TextPart(ZVE_AXIS axis) {
    return kGraphAxisTexts + axis;
}
constexpr int LabelPart(ZVE_AXIS axis) {
    return kGraphAxisLabels + axis;
}

}  // namespace

Colors::Colors(const ZVE_GRAPH& graph)
    : ground(graph.backColor & COLORNUMBER_TRANSPARENT ? RGB(255, 255, 255)
                                                       : kxvmColorTranslate(graph.backColor)) {
    const COLORREF ink = kxvmColorTranslate(graph.color);
    line = Mixed(ink, ground, 0.5);
    faint = Mixed(ink, ground, 0.8);
    shade = Mixed(kxvmColorTranslate(graph.shadeColor), ground, 0.55);
}

Chart::Chart(const ZVE_GRAPH& graph, std::span<const DataPoint> points, const Table& table, Texts& texts,
             std::vector<Shape>& shapes)
    : graph_(graph),
      points_(points),
      table_(table),
      texts_(texts),
      shapes_(shapes),
      kind_(KindOf(graph.type)),
      colors_(graph) {}

void Chart::layOut(const Box& room) {
    constexpr int kLeastLines = 4;
    hasTexts_ = room.height() >= kLeastLines * texts_.lineHeight(TextPart(kValuesAxis));
    makeScales(room);
    placeSpace(room);
    drawWalls();
    for (const ZVE_AXIS axis : {kCategoryAxis, kValuesAxis}) drawGrid(axis);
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
    nameAxes(room);
}

// ---- Scales and their texts

void Chart::makeScales(const Box& room) {
    const auto marksIn = [&](ZVE_AXIS axis) {
        constexpr double kWide = 70, kMost = 7;
        return static_cast<int>(
            std::min(kMost, isAtLeft(axis) ? room.height() / (texts_.lineHeight(TextPart(axis)) * 2.5)
                                           : room.width() / kWide));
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
            categories_.emplace(graph_.axes[kCategoryAxis], categories,
                                Scale::Wish{.marks = marksIn(kCategoryAxis)});
    } else if (kind_.isStacked) {
        for (std::size_t category = 0; category < table_.categories.size(); ++category) {
            const Table::Sums sums = table_.sums(category);
            values.insert(values.end(), {sums.above, sums.below});
        }
    } else {
        for (const Table::Row& row : table_.values)
            for (const auto& value : row)
                if (value) values.push_back(*value);
    }
    for (const Table::Overlay& overlay : table_.overlays)
        for (const auto& value : overlay.values)
            if (value) values.push_back(*value);
    // A curve that stays far from zero would look flat with it.
    const auto [low, high] = std::ranges::minmax_element(values);
    const bool isNear = values.empty() || *low < *high * 0.6;
    values_.emplace(
        graph_.axes[kValuesAxis], values,
        Scale::Wish{
            .zero = kind_.hasBase() || isNear, .base = kind_.hasBase(), .marks = marksIn(kValuesAxis)});
}

const std::vector<Chart::Mark>& Chart::marksOf(ZVE_AXIS axis) {
    std::optional<std::vector<Mark>>& known = marks_[axis];
    if (!known) known = hasTexts_ ? makeMarks(axis) : std::vector<Mark>();
    return *known;
}

std::vector<Chart::Mark> Chart::makeMarks(ZVE_AXIS axis) {
    std::vector<Mark> marks;
    const int part = TextPart(axis);
    if (const std::optional<Scale>& scale = axis == kValuesAxis ? values_ : categories_) {
        if (table_.categories.empty()) return marks;
        const ZVE_GRAPHAXIS& own = graph_.axes[axis];
        const bool isPercent = axis == kValuesAxis && IsPercent(own.scaleValue) && kind_.form != Kind::Points;
        // A format with a per cent sign multiplies by itself.
        const double whole =
            isPercent && zveGraphGetDispAttr(graph_, part).format.find('%') != std::string::npos ? 100 : 1;
        for (const double mark : scale->major()) {
            const zve::Value value = ValueOf(mark / whole, own.scaleValue ? 0 : own.dataType);
            std::string text =
                texts_.say(part, value, TypeOf(own),
                           axis == kValuesAxis ? Subject{.value = value} : Subject{.category = value},
                           scale->formatOf(mark));
            if (isPercent && text.find('%') == text.npos) text += '%';
            marks.push_back({*scale->at(mark), std::move(text), texts_.colorFor(part, value, TypeOf(own))});
        }
        return marks;
    }
    for (std::size_t i = 0; i < table_.categories.size(); ++i)
        marks.push_back({placeOf(i), texts_.say(part, table_.categories[i], TypeOf(graph_.axes[axis]),
                                                {.category = table_.categories[i]})});
    return marks;
}

double Chart::widestOf(ZVE_AXIS axis) {
    int widest = 0;
    for (const Mark& mark : marksOf(axis)) widest = std::max(widest, texts_.width(TextPart(axis), mark.text));
    return widest;
}

// ---- Room

double Chart::depthFor(const Box& room) const {
    const double share = std::clamp(graph_.depth, 0, 100) / 100.0;
    const double series = std::max<double>(static_cast<double>(table_.series.size()), 1);
    if (kind_.isDeep) return share * std::min(room.width(), room.height()) * series / (series + 2);
    // A box is about as deep as it is thick.
    constexpr double kThickest = 50;
    const double length = kind_.isLying ? room.height() : room.width();
    const double slots = std::max<double>(static_cast<double>(table_.categories.size()), 1);
    const double beside = kind_.isStacked ? 1 : series;
    return kind_.isSolid ? share * std::min(length / slots / (beside + 0.5), kThickest) : 0;
}

void Chart::placeSpace(const Box& room) {
    edge_ = room.left;
    if (placeWithin(room)) return;
    // The texts of single categories tell more than the names of the axes.
    hasNames_ = false;
    placeWithin(room);
}

// At the sides stand the texts of the left axis and of the series that go back.
void Chart::makeRoomAside(Box& room, ZVE_AXIS left) {
    constexpr double kForValues = 0.45;
    const auto roomFor = [](double widest, double most) {
        return widest > 0 ? std::min(widest + 2, most) + kGap + kTic : 0;
    };
    const double width = room.width(), most = RoomForTexts(width, kMostAside);
    // Half a number would be a wrong one.
    const double aside = roomFor(widestOf(left), isMeasured(left) ? width * kMostForNumbers : most);
    double behind = 0;
    if (hasDepthAxis())
        for (const zve::Value& value : table_.series) {
            const std::string text =
                texts_.say(TextPart(kSeriesAxis), value, TypeOf(graph_.axes[kSeriesAxis]), {.series = value});
            behind = std::max(behind, roomFor(texts_.width(TextPart(kSeriesAxis), text), most));
        }
    const bool isLeft = graph_.rotation > 0;
    const double whole = isLeft ? std::max(aside, behind) : aside + behind;
    showsDepth_ = behind > 0 && width - whole >= width * kForValues;
    room.left += showsDepth_ && isLeft ? whole : aside;
    if (showsDepth_ && !isLeft) room.right -= behind;
}

bool Chart::placeWithin(Box room) {
    const ZVE_AXIS left = kind_.isLying ? kCategoryAxis : kValuesAxis;
    const ZVE_AXIS below = kind_.isLying ? kValuesAxis : kCategoryAxis;
    const Box whole = room;
    const auto lineFor = [&](ZVE_AXIS axis) {
        return isNamed(axis, whole) ? texts_.lineHeight(LabelPart(axis)) + kGap : 0;
    };
    room.left += lineFor(left);
    room.bottom -= std::max(lineFor(below), lineFor(kSeriesAxis));
    textsLeft_ = room.left;
    textsRight_ = room.right;
    makeRoomAside(room, left);
    // The uppermost text stands out by half of its height, and the last one below by half of its width.
    room.top += texts_.lineHeight(TextPart(left)) / 2.0;
    if (isMeasured(below))
        if (const auto& marks = marksOf(below); !marks.empty())
            room.right -= texts_.width(TextPart(below), marks.back().text) / 2.0;
    space_.emplace(graph_, room, kind_.isLying, depthFor(room));
    const bool showsAll = arrangeBelow(room);
    room.bottom -= belowHeight_ + kGap + kTic;
    room.bottom = std::max(room.bottom, room.top + 4);
    room.right = std::max(room.right, room.left + 4);
    space_.emplace(graph_, room, kind_.isLying, depthFor(room));
    return showsAll;
}

// How the texts below find room: side by side, in several lines, or slanted. False: only for some of them.
bool Chart::arrangeBelow(const Box& room) {
    const ZVE_AXIS axis = kind_.isLying ? kValuesAxis : kCategoryAxis;
    const int part = TextPart(axis);
    const int height = texts_.lineHeight(part);
    const std::vector<Mark>& marks = marksOf(axis);
    belowHeight_ = marks.empty() ? 0 : height;
    below_ = Below::Level;
    angle_ = zveGraphGetDispAttr(graph_, part).font.escapement;
    const double widest = widestOf(axis);
    const double slot = space_->front().width() / std::max<double>(static_cast<double>(marks.size()), 1);
    const bool isNamed = axis == kCategoryAxis && !categories_ && !table_.categories.empty() &&
                         std::holds_alternative<std::string>(table_.categories.back());
    if (angle_ % 3600 == 0) {
        angle_ = 0;
        if (!isNamed || widest + kGap <= slot) return true;
        std::size_t lines = 0;
        const bool fits = std::ranges::all_of(marks, [&](const Mark& mark) {
            const auto broken = texts_.broken(part, mark.text, slot - kGap, kMostLines);
            lines = std::max(lines, broken.size());
            return mark.text.empty() || !broken.empty();
        });
        if (fits && height * static_cast<double>(lines) <= room.height() * 0.25) {
            below_ = Below::Broken;
            belowHeight_ = height * static_cast<double>(lines);
            return true;
        }
        angle_ = 450;
    }
    constexpr int kLeast = 5;  // lines
    below_ = Below::Slanted;
    const double angle = angle_ * std::numbers::pi / 1800;
    const double needed = std::abs(std::sin(angle)) * (widest + 1) + std::abs(std::cos(angle)) * height;
    belowHeight_ = std::min(needed, room.height() * kMostAside);
    if (belowHeight_ >= std::min<double>(needed, kLeast * height)) return true;
    // A few letters of each would tell nothing.
    below_ = Below::Level;
    angle_ = 0;
    belowHeight_ = height;
    return false;
}

POINTF Chart::edgeOf(ZVE_AXIS axis, double along) const {
    return isAtLeft(axis)  ? kind_.isLying ? space_->at({along, 0, space_->leftDepth()})
                                           : space_->at({0, along, space_->leftDepth()})
            : kind_.isLying ? space_->at({1, along, 0})
                           : space_->at({along, 0, 0});
}

// ---- Texts

// Those that show are equally far apart.
int Chart::everyOf(ZVE_AXIS axis, double step, double needed) const {
    const int wanted = std::max(graph_.axes[axis].displayEveryNLabels, 1);
    if (!(step > 0)) return 1 << 20;
    const double count = std::min(std::ceil(needed / (step * wanted) - 1e-6), 1e6);
    return wanted * std::max(static_cast<int>(count), 1);
}

namespace {

double StepOf(const auto& marks, double length) {
    return marks.size() < 2 ? length : std::abs(marks[1].at - marks[0].at) * length;
}

}  // namespace

void Chart::labelAtLeft(ZVE_AXIS axis) {
    const int part = TextPart(axis);
    const std::vector<Mark>& marks = marksOf(axis);
    const int every = everyOf(axis, StepOf(marks, space_->front().height()), texts_.lineHeight(part));
    for (std::size_t i = 0; i < marks.size(); i += static_cast<std::size_t>(every)) {
        const POINTF edge = edgeOf(axis, marks[i].at);
        const double right = edge.x - kTic - kGap;
        const std::string text =
            isMeasured(axis) ? marks[i].text : texts_.shortened(part, marks[i].text, right - textsLeft_);
        texts_.put(part, text, {right - texts_.width(part, text) / 2.0, edge.y}, 0, marks[i].color);
    }
}

void Chart::labelBelow(ZVE_AXIS axis) {
    const int part = TextPart(axis);
    const std::vector<Mark>& marks = marksOf(axis);
    const double step = StepOf(marks, space_->front().width());
    // Where some texts are left out, a very long one must not take the room of all others.
    constexpr int kWide = 5;  // lines
    const double most = std::max<double>(space_->front().width() / 3, kWide * texts_.lineHeight(part));
    const double longest = isMeasured(axis) ? widestOf(axis) : std::min(widestOf(axis), most);
    double needed = below_ == Below::Broken ? 0 : longest + kGap;
    if (below_ == Below::Slanted) {
        const double slope = std::abs(std::sin(angle_ * std::numbers::pi / 1800));
        needed = std::min(needed, texts_.lineHeight(part) / std::max(slope, 0.1) + 2);
    }
    const int every = everyOf(axis, step, needed);
    for (std::size_t i = 0; i < marks.size(); i += static_cast<std::size_t>(every)) {
        const POINTF edge = edgeOf(axis, marks[i].at);
        const POINTF top{edge.x, edge.y + kTic + kGap / 2};
        const std::string& text = marks[i].text;
        if (below_ == Below::Slanted)
            putSlanted(part, marks[i], top);
        else if (below_ == Below::Broken)
            putLines(part, texts_.broken(part, text, step - kGap, kMostLines), marks[i], top);
        else
            putLines(part, {texts_.shortened(part, text, std::max(longest, step - kGap))}, marks[i], top);
    }
}

void Chart::putLines(int part, const std::vector<std::string>& lines, const Mark& mark, POINTF top) {
    const double height = texts_.lineHeight(part);
    for (std::size_t line = 0; line < lines.size(); ++line)
        texts_.put(part, lines[line], {top.x, top.y + height * (static_cast<double>(line) + 0.5)}, 0,
                   mark.color);
}

// The end that is higher stands at the mark.
void Chart::putSlanted(int part, const Mark& mark, POINTF top) {
    constexpr double kHair = 0.01;
    const double angle = angle_ * std::numbers::pi / 1800;
    const double x = std::cos(angle), y = std::sin(angle);
    const double height = texts_.lineHeight(part) * std::abs(x);
    const double down = std::max(belowHeight_ - height, 0.0);
    const double across = y > 0 ? top.x - edge_ : textsRight_ - top.x;
    const std::string fitting = texts_.shortened(
        part, mark.text,
        std::min(down / std::max(std::abs(y), kHair), across / std::max(std::abs(x), kHair)));
    const double half = texts_.width(part, fitting) / 2.0 * (y > 0 ? 1 : -1);
    texts_.put(part, fitting, {top.x - half * x, top.y + half * y + height / 2}, angle_, mark.color);
}

void Chart::labelDepth() {
    if (!showsDepth_ || space_->isFlat()) return;
    const int part = TextPart(kSeriesAxis);
    const bool isRight = space_->goesRight();
    const auto every = static_cast<std::size_t>(std::max(graph_.axes[kSeriesAxis].displayEveryNLabels, 1));
    for (std::size_t i = 0; i < table_.series.size(); i += every) {
        const Layer layer = layerOf(i);
        const POINTF edge = space_->at(isRight ? 1 : 0, 0, (layer.front + layer.back) / 2);
        const zve::Value& series = table_.series[i];
        const double room = isRight ? textsRight_ - edge.x - kTic - kGap : edge.x - kTic - kGap - textsLeft_;
        const std::string text = texts_.shortened(
            part, texts_.say(part, series, TypeOf(graph_.axes[kSeriesAxis]), {.series = series}), room);
        const double half = texts_.width(part, text) / 2.0 + kTic + kGap;
        texts_.put(part, text, {edge.x + (isRight ? half : -half), edge.y + kGap / 2});
    }
}

// In a small graph the values need the room more.
bool Chart::isNamed(ZVE_AXIS axis, const Box& room) const {
    constexpr int kLeastLines = 9;
    return hasNames_ && !graph_.axes[axis].label.empty() && (axis != kSeriesAxis || hasDepthAxis()) &&
           room.height() >= kLeastLines * texts_.lineHeight(LabelPart(axis));
}

void Chart::nameAxes(const Box& room) {
    constexpr int kUpwards = 900;
    const Box& front = space_->front();
    for (const ZVE_AXIS axis : {kCategoryAxis, kValuesAxis}) {
        const std::string& label = graph_.axes[axis].label;
        const int part = LabelPart(axis);
        const double half = texts_.lineHeight(part) / 2.0;
        if (!isNamed(axis, room)) continue;
        if (isAtLeft(axis)) {
            // Slanted texts may reach below the name.
            const bool mayLeave = below_ != Below::Slanted && texts_.width(part, label) > front.height();
            const Box& beside = mayLeave ? room : front;
            const std::string text = texts_.shortened(part, label, beside.height());
            texts_.put(part, text,
                       {room.left + half, texts_.alignedMiddle(part, text, beside.bottom, beside.top)},
                       kUpwards);
        } else {
            texts_.putAligned(part, texts_.shortened(part, label, front.width()),
                              {front.left, room.bottom - 2 * half, front.right, room.bottom});
        }
    }
    if (!isNamed(kSeriesAxis, room) || !showsDepth_ || space_->isFlat()) return;
    const int part = LabelPart(kSeriesAxis);
    const double left = space_->goesRight() ? front.right : textsLeft_;
    const double right = space_->goesRight() ? textsRight_ : front.left;
    texts_.putAligned(part, texts_.shortened(part, graph_.axes[kSeriesAxis].label, right - left),
                      {left, room.bottom - texts_.lineHeight(part), right, room.bottom});
}

}  // namespace looks::graph
