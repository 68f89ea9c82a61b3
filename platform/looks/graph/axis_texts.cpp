// The texts along the axes and the axes' names, and how they share the room with the values.
#include <algorithm>
#include <cmath>

#include "looks/graph/chart.h"

namespace looks::graph {
namespace {

constexpr double kGap = 5;  // between a text and what it belongs to
constexpr double kTic = 4;
constexpr double kMostAside = 0.35;  // of the room, for texts
constexpr double kMostForNumbers = 0.6;
constexpr double kMostForName = 0.25;
constexpr double kMostForFirst = 0.15;  // slanted name below, which begins to the left of its column
constexpr int kMostLines = 3;
constexpr POINTF kToLeft{-1, 0}, kDown{0, 1};

// Months differ in length.
double ShortestStep(const auto& marks, double length) {
    double shortest = 1;
    for (std::size_t i = 1; i < marks.size(); ++i)
        shortest = std::min(shortest, std::abs(marks[i].at - marks[i - 1].at));
    return shortest * length;
}

// A single text would tell nobody what the others are.
bool TellsTwo(const auto& marks, int every) {
    const auto texts = [&](int step) {
        int count = 0;
        for (std::size_t i = 0; i < marks.size(); i += static_cast<std::size_t>(step))
            count += !marks[i].text.empty();
        return count;
    };
    return texts(every) >= std::min(texts(1), 2);
}

}  // namespace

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
        std::string before;
        for (const double mark : scale->major()) {
            const zve::Value value = valueAt(axis, scale->told(mark));
            std::string text = say(axis, value, scale->formatOf(mark, axis == kCategoryAxis));
            // Of several months with the name of their year the first one has it.
            const bool isNews = text != before;
            if (isNews) before = text;
            marks.push_back({*scale->at(mark), isNews ? std::move(text) : std::string(),
                             texts_.colorFor(part, value, TypeOf(graph_.axes[axis]))});
        }
        return marks;
    }
    for (std::size_t i = 0; i < table_.categories.size(); ++i)
        marks.push_back({placeOf(i), texts_.say(part, table_.categories[i], TypeOf(graph_.axes[axis]),
                                                {.category = table_.categories[i]})});
    return marks;
}

bool Chart::isPercent(ZVE_AXIS axis) const {
    return axis == kValuesAxis && IsPercent(graph_.axes[axis].scaleValue) && kind_.form != Kind::Points;
}

zve::Value Chart::valueAt(ZVE_AXIS axis, double mark) const {
    const ZVE_GRAPHAXIS& own = graph_.axes[axis];
    // A format with a per cent sign multiplies by itself.
    const bool multiplies =
        isPercent(axis) && zveGraphGetDispAttr(graph_, TextPart(axis)).format.find('%') != std::string::npos;
    return ValueOf(mark / (multiplies ? 100 : 1), own.scaleValue ? 0 : own.dataType);
}

std::string Chart::say(ZVE_AXIS axis, const zve::Value& value, const std::string& format) {
    std::string text =
        texts_.say(TextPart(axis), value, TypeOf(graph_.axes[axis]),
                   axis == kValuesAxis ? Subject{.value = value} : Subject{.category = value}, format);
    if (isPercent(axis) && text.find('%') == text.npos) text += '%';
    return text;
}

// With a format that has no decimals, marks at 0.5 and 1 would both say 1.
double Chart::shortestStep(ZVE_AXIS axis) {
    constexpr double kFinest = 1e-9, kCoarsest = 1e12;
    const ZVE_DISPATTR& look = zveGraphGetDispAttr(graph_, TextPart(axis));
    if (IsGeneral(look.format) && look.displayExpression.empty()) return 0;
    const std::string zero = say(axis, valueAt(axis, 0), {});
    for (double step = kFinest; step <= kCoarsest; step *= 10)
        if (say(axis, valueAt(axis, step), {}) != zero) return step;
    return 0;
}

double Chart::widestOf(ZVE_AXIS axis) {
    int widest = 0;
    for (const Mark& mark : marksOf(axis)) widest = std::max(widest, texts_.width(TextPart(axis), mark.text));
    return widest;
}

void Chart::placeSpace() {
    if (placeWithin(room_)) return;
    // The texts of single categories tell more than the names of the axes.
    hasNames_ = false;
    placeWithin(room_);
}

double Chart::roomAside(int part, double widest, double most) const {
    if (widest <= 0) return 0;
    return std::min(texts_.turnOf(part).width(widest, texts_.lineHeight(part)) + 2, most) + kGap + kTic;
}

// At the sides stand the texts of the left axis and of the series that go back.
void Chart::makeRoomAside(Box& room, ZVE_AXIS left) {
    constexpr double kForValues = 0.45;
    const double width = room.width(), most = RoomForTexts(width, kMostAside);
    const double aside =
        roomAside(TextPart(left), widestOf(left), isMeasured(left) ? width * kMostForNumbers : most);
    double behind = 0;
    if (hasDepthAxis())
        for (const zve::Value& value : table_.series) {
            const int part = TextPart(kSeriesAxis);
            const std::string text =
                texts_.say(part, value, TypeOf(graph_.axes[kSeriesAxis]), {.series = value});
            behind = std::max(behind, roomAside(part, texts_.width(part, text), most));
        }
    const bool isLeft = graph_.rotation > 0;
    const double whole = isLeft ? std::max(aside, behind) : aside + behind;
    showsDepth_ = behind > 0 && width - whole >= width * kForValues;
    room.left += showsDepth_ && isLeft ? whole : aside;
    if (showsDepth_ && !isLeft) room.right -= behind;
}

// The first and the last text below may stand out at the sides.
void Chart::makeRoomForEnds(Box& room, ZVE_AXIS below) {
    const std::vector<Mark>& marks = marksOf(below);
    const bool areWords = hasWords(below);
    if (marks.empty() || (areWords && below_ != Below::Slanted)) return;
    const int part = TextPart(below);
    const double line = texts_.lineHeight(part);
    const double longest = areWords ? belowTurn_.longest({0, 0, room_.width(), belowHeight_}, line) : 1e9;
    const auto boxOf = [&](const Mark& mark) {
        const Box& front = space_->front();
        return belowTurn_.beside({front.left + mark.at * front.width(), 0}, kDown,
                                 std::min<double>(texts_.width(part, mark.text), longest), line);
    };
    const double left = boxOf(marks.front()).left, right = boxOf(marks.back()).right;
    const double most = areWords ? room_.width() * kMostForFirst : room_.width();
    room.left += std::clamp((areWords ? room_.left : textsLeft_) - left, 0.0, most);
    room.right = std::max(room.right - std::max(right - room.right, 0.0), room.left + 4);
    space_.emplace(graph_, room, kind_.isLying, depthFor(room));
}

// How far the texts at the left reach below the values, when there is room for that and the texts below.
double Chart::reachAtLeft(ZVE_AXIS left) {
    const std::vector<Mark>& marks = marksOf(left);
    if (marks.empty()) return 0;
    const Mark& lowest = left == kValuesAxis ? marks.front() : marks.back();
    const double up = left == kValuesAxis ? lowest.at : 1 - lowest.at;
    const int part = TextPart(left);
    const Turn turn = texts_.turnOf(part);
    const double length = std::min<double>(texts_.width(part, lowest.text), longestAtLeft(left));
    const double reach = turn.beside({0, 0}, kToLeft, length, texts_.lineHeight(part)).bottom +
                         (turn.isLevel() && belowTurn_.isLevel() ? 0 : kGap / 2);
    return (reach - up * (space_->front().height() - belowHeight_)) / (1 - up);
}

bool Chart::placeWithin(Box room) {
    const ZVE_AXIS left = kind_.isLying ? kCategoryAxis : kValuesAxis;
    const ZVE_AXIS below = kind_.isLying ? kValuesAxis : kCategoryAxis;
    room.left += roomForName(left);
    room.bottom -= std::max(roomForName(below), roomForName(kSeriesAxis));
    textsLeft_ = room.left;
    textsRight_ = room.right;
    makeRoomAside(room, left);
    // The uppermost text stands out at the top.
    const int part = TextPart(left);
    const double longest = longestAtLeft(left), line = texts_.lineHeight(part);
    room.top -= texts_.turnOf(part).beside({0, 0}, kToLeft, longest, line).top;
    space_.emplace(graph_, room, kind_.isLying, depthFor(room));
    const bool showsAll = arrangeBelow(room);
    belowTop_ = std::max(kTic + kGap / 2, reachAtLeft(left));
    room.bottom -= belowTop_ + belowHeight_ + kGap / 2;
    room.bottom = std::max(room.bottom, room.top + 4);
    room.right = std::max(room.right, room.left + 4);
    space_.emplace(graph_, room, kind_.isLying, depthFor(room));
    makeRoomForEnds(room, below);
    return showsAll;
}

bool Chart::hasWords(ZVE_AXIS axis) const {
    return axis == kCategoryAxis && !categories_ && !table_.categories.empty() &&
           std::holds_alternative<std::string>(table_.categories.back());
}

// How the texts below find room: side by side, in several lines, or slanted. False: only for some of them.
bool Chart::arrangeBelow(const Box& room) {
    const ZVE_AXIS axis = kind_.isLying ? kValuesAxis : kCategoryAxis;
    const int part = TextPart(axis);
    const int height = texts_.lineHeight(part);
    const std::vector<Mark>& marks = marksOf(axis);
    const Turn own = texts_.turnOf(part);
    belowHeight_ = marks.empty() ? 0 : height;
    below_ = Below::Level;
    belowTurn_ = own;
    const double widest = widestOf(axis);
    const double slot = space_->front().width() / std::max<double>(static_cast<double>(marks.size()), 1);
    if (own.isLevel()) {
        const int every = everyOf(axis, ShortestStep(marks, space_->front().width()), widest + kGap);
        if (hasWords(axis) ? widest + kGap <= slot : TellsTwo(marks, every)) return true;
        std::size_t lines = 0;
        const bool fits = hasWords(axis) && std::ranges::all_of(marks, [&](const Mark& mark) {
                              const auto broken = texts_.broken(part, mark.text, slot - kGap, kMostLines);
                              lines = std::max(lines, broken.size());
                              return mark.text.empty() || !broken.empty();
                          });
        if (fits && height * static_cast<double>(lines) <= room.height() * 0.25) {
            below_ = Below::Broken;
            belowHeight_ = height * static_cast<double>(lines);
            return true;
        }
        constexpr int kHalfUpwards = 450;
        belowTurn_ = Turn(own.angle() + kHalfUpwards);
    }
    constexpr int kLeast = 5;  // lines
    below_ = Below::Slanted;
    const double needed = belowTurn_.height(widest + 1, height);
    belowHeight_ = std::min(needed, room.height() * kMostAside);
    if (belowHeight_ >= (hasWords(axis) ? std::min<double>(needed, kLeast * height) : needed)) return true;
    // A few letters of each would tell nothing.
    below_ = Below::Level;
    belowTurn_ = Turn(own.isLevel() ? own.angle() : 0);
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

double Chart::longestAtLeft(ZVE_AXIS axis) {
    const double widest = widestOf(axis);
    if (!hasWords(axis)) return widest;
    const int part = TextPart(axis);
    const Box most{0, 0, room_.width(), room_.height() * kMostAside};
    return std::min(widest, texts_.turnOf(part).longest(most, texts_.lineHeight(part)));
}

void Chart::labelAtLeft(ZVE_AXIS axis) {
    const int part = TextPart(axis);
    const double line = texts_.lineHeight(part);
    const Turn turn = texts_.turnOf(part);
    const std::vector<Mark>& marks = marksOf(axis);
    const double longest = longestAtLeft(axis);
    const int every = everyOf(axis, ShortestStep(marks, space_->front().height()),
                              turn.apart(kToLeft, longest + kGap, line));
    for (std::size_t i = 0; i < marks.size(); i += static_cast<std::size_t>(every)) {
        const POINTF edge = edgeOf(axis, marks[i].at);
        const double right = edge.x - kTic - kGap;
        const Box most{textsLeft_, 0, right, room_.height() * kMostAside};
        const std::string text = isMeasured(axis)
                                     ? marks[i].text
                                     : texts_.shortened(part, marks[i].text, turn.longest(most, line));
        const Box place = turn.beside({right, edge.y}, kToLeft, texts_.width(part, text), line);
        texts_.put(part, text, place.middle(), turn, marks[i].color);
    }
}

void Chart::labelBelow(ZVE_AXIS axis) {
    const int part = TextPart(axis);
    const std::vector<Mark>& marks = marksOf(axis);
    const double step = ShortestStep(marks, space_->front().width());
    // Where some texts are left out, a very long one must not take the room of all others.
    constexpr int kWide = 5;  // lines
    const double most = std::max<double>(space_->front().width() / 3, kWide * texts_.lineHeight(part));
    const double longest = isMeasured(axis) ? widestOf(axis) : std::min(widestOf(axis), most);
    const double needed =
        below_ == Below::Broken ? 0 : belowTurn_.apart(kDown, longest + kGap, texts_.lineHeight(part) + 2);
    const int every = everyOf(axis, step, needed);
    const auto roomAt = [&](double middle) {
        const double aside = std::min(middle - room_.left, room_.right - middle);
        return std::min(std::max(longest, step - kGap), 2 * aside);
    };
    for (std::size_t i = 0; i < marks.size(); i += static_cast<std::size_t>(every)) {
        const POINTF edge = edgeOf(axis, marks[i].at);
        const POINTF top{edge.x, edge.y + belowTop_};
        const std::string& text = marks[i].text;
        if (below_ == Below::Slanted)
            putSlanted(part, marks[i], top);
        else if (below_ == Below::Broken)
            putLines(part, texts_.broken(part, text, step - kGap, kMostLines), marks[i], top);
        else
            putLines(part, {hasWords(axis) ? texts_.shortened(part, text, roomAt(top.x)) : text}, marks[i],
                     top);
    }
}

void Chart::putLines(int part, const std::vector<std::string>& lines, const Mark& mark, POINTF top) {
    const double height = texts_.lineHeight(part), whole = height * static_cast<double>(lines.size());
    double down = (height - whole) / 2;
    for (const std::string& line : lines) {
        texts_.put(part, line, belowTurn_.at({top.x, top.y + whole / 2}, 0, down), belowTurn_, mark.color);
        down += height;
    }
}

void Chart::putSlanted(int part, const Mark& mark, POINTF top) {
    const double line = texts_.lineHeight(part);
    const auto placeOf = [&](const std::string& text) {
        return belowTurn_.beside(top, kDown, texts_.width(part, text), line);
    };
    const double aside = placeOf(mark.text).middle().x < top.x ? top.x - room_.left : textsRight_ - top.x;
    const Box most{0, 0, aside + belowTurn_.width(0, line), belowHeight_};
    const std::string text = texts_.shortened(part, mark.text, belowTurn_.longest(most, line));
    texts_.put(part, text, placeOf(text).middle(), belowTurn_, mark.color);
}

void Chart::labelDepth() {
    if (!showsDepth_ || space_->isFlat()) return;
    const int part = TextPart(kSeriesAxis);
    const double line = texts_.lineHeight(part);
    const Turn turn = texts_.turnOf(part);
    const bool isRight = space_->goesRight();
    const POINTF outwards{isRight ? 1.0 : -1.0, 0};
    const auto every = static_cast<std::size_t>(std::max(graph_.axes[kSeriesAxis].displayEveryNLabels, 1));
    for (std::size_t i = 0; i < table_.series.size(); i += every) {
        const Layer layer = layerOf(i);
        const POINTF edge = space_->at(isRight ? 1 : 0, 0, (layer.front + layer.back) / 2);
        const zve::Value& series = table_.series[i];
        const double room = isRight ? textsRight_ - edge.x - kTic - kGap : edge.x - kTic - kGap - textsLeft_;
        const Box most{0, 0, room, room_.height() * kMostAside};
        const std::string text = texts_.shortened(
            part, texts_.say(part, series, TypeOf(graph_.axes[kSeriesAxis]), {.series = series}),
            turn.longest(most, line));
        const POINTF begin{edge.x + outwards.x * (kTic + kGap), edge.y + kGap / 2};
        texts_.put(part, text, turn.beside(begin, outwards, texts_.width(part, text), line).middle(), turn);
    }
}

// In a small graph the values need the room more.
bool Chart::isNamed(ZVE_AXIS axis) const {
    constexpr int kLeastLines = 9;
    return hasNames_ && !names_[axis].empty() && (axis != kSeriesAxis || hasDepthAxis()) &&
           room_.height() >= kLeastLines * texts_.lineHeight(LabelPart(axis));
}

// As new graphs have them, names run along their axes, also after these have changed places.
Turn Chart::nameTurn(ZVE_AXIS axis) const {
    constexpr int kUpwards = 900;
    const Turn own = texts_.turnOf(LabelPart(axis));
    const int usual = axis == kValuesAxis ? kUpwards : 0;
    return own.angle() == usual ? Turn(isNamedAtLeft(axis) ? kUpwards : 0) : own;
}

double Chart::longestName(ZVE_AXIS axis, const Box& beside) const {
    Box most = beside;
    if (isNamedAtLeft(axis))
        most.right = most.left + room_.width() * kMostForName;
    else
        most.bottom = most.top + room_.height() * kMostForName;
    return nameTurn(axis).longest(most, texts_.lineHeight(LabelPart(axis)));
}

double Chart::roomForName(ZVE_AXIS axis) const {
    if (!isNamed(axis)) return 0;
    const int part = LabelPart(axis);
    const double line = texts_.lineHeight(part);
    const double length = std::min<double>(texts_.width(part, names_[axis]), longestName(axis, room_));
    const Turn turn = nameTurn(axis);
    return (isNamedAtLeft(axis) ? turn.width(length, line) : turn.height(length, line)) + kGap;
}

void Chart::putName(ZVE_AXIS axis, const Box& beside) {
    const int part = LabelPart(axis);
    const Turn turn = nameTurn(axis);
    const std::string text = texts_.shortened(part, names_[axis], longestName(axis, beside));
    const double length = texts_.width(part, text), line = texts_.lineHeight(part);
    const double width = turn.width(length, line), height = turn.height(length, line);
    const POINTF middle =
        isNamedAtLeft(axis)
            ? POINTF{room_.left + width / 2, texts_.alignedMiddle(part, height, beside.bottom, beside.top)}
            : POINTF{texts_.alignedMiddle(part, width, beside.left, beside.right), room_.bottom - height / 2};
    texts_.put(part, text, middle, turn);
}

void Chart::nameAxes() {
    const Box& front = space_->front();
    for (const ZVE_AXIS axis : {kCategoryAxis, kValuesAxis}) {
        if (!isNamed(axis)) continue;
        // Slanted texts may reach below the name.
        const bool mayLeave = isAtLeft(axis) && below_ != Below::Slanted &&
                              texts_.width(LabelPart(axis), names_[axis]) > front.height();
        putName(axis, mayLeave ? room_ : front);
    }
    if (!isNamed(kSeriesAxis) || !showsDepth_ || space_->isFlat()) return;
    const bool isRight = space_->goesRight();
    putName(kSeriesAxis, {isRight ? front.right : textsLeft_, front.top, isRight ? textsRight_ : front.left,
                          front.bottom});
}

}  // namespace looks::graph
