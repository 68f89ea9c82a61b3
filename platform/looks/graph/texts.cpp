#include "looks/graph/texts.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

#include "engine/format/display_format.h"
#include "engine/property/letter_case.h"

namespace looks::graph {

double RoomForTexts(double length, double share) {
    constexpr double kWord = 64, kMost = 0.45;
    return std::max(length * share, std::min(length * kMost, kWord));
}

namespace {

// The sine of half a turn isn't quite nothing.
double WithoutNoise(double share) {
    return std::abs(share) < 1e-9 ? 0 : share;
}

}  // namespace

Turn::Turn(int angle)
    : angle_((angle % 3600 + 3600) % 3600),
      x_(WithoutNoise(std::cos(angle_ * std::numbers::pi / 1800))),
      y_(WithoutNoise(-std::sin(angle_ * std::numbers::pi / 1800))) {}

double Turn::width(double length, double height) const {
    return std::abs(x_) * length + std::abs(y_) * height;
}

double Turn::height(double length, double height) const {
    return std::abs(y_) * length + std::abs(x_) * height;
}

double Turn::longest(const Box& room, double height) const {
    double longest = std::numeric_limits<double>::max();
    if (x_ != 0) longest = std::min(longest, (room.width() - std::abs(y_) * height) / std::abs(x_));
    if (y_ != 0) longest = std::min(longest, (room.height() - std::abs(x_) * height) / std::abs(y_));
    return std::max(longest, 0.0);
}

Box Turn::beside(POINTF point, POINTF outwards, double length, double height) const {
    const double along = x_ * outwards.x + y_ * outwards.y, across = x_ * outwards.y - y_ * outwards.x;
    const double half = along == 0 ? 0 : std::copysign(length / 2, along);
    const double away = std::abs(across) * height / 2;
    const POINTF middle{point.x + half * x_ + away * outwards.x, point.y + half * y_ + away * outwards.y};
    const double x = width(length, height) / 2, y = this->height(length, height) / 2;
    return {middle.x - x, middle.y - y, middle.x + x, middle.y + y};
}

double Turn::apart(POINTF outwards, double length, double height) const {
    const double along = std::abs(x_ * outwards.x + y_ * outwards.y);
    const double whole = outwards.x == 0 ? width(length, height) : this->height(length, height);
    return along > 0 ? std::min(whole, height / along) : whole;
}

class Texts::Speech final : public zve::RowSource {
  public:
    explicit Speech(std::string title) : title_(std::move(title)) {}
    Subject subject;

    long rowCount() const override { return 1; }
    zve::Value value(const zve::Reference& reference, long) const override {
        const zve::Value* const known[] = {&subject.series, &subject.category, &subject.value, &title_};
        return *known[std::clamp(reference.index, 0, 3)];
    }

  private:
    zve::Value title_;
};

namespace {

constexpr std::string_view kEllipsis = "...";

// Letters grow with the graph, but stay readable and calm.
int AutomaticHeight(SIZE size, int part) {
    const double usual = std::clamp(std::sqrt(double{1} * size.cx * size.cy) / 44, 9.0, 16.0);
    return static_cast<int>(std::lround(part == kGraphTitle ? usual * 1.35 : usual));
}

using Corners = std::array<POINTF, 4>;

Corners CornersOf(const Text& text, double margin) {
    const double angle = text.font.lfEscapement * std::numbers::pi / 1800;
    const double x = std::cos(angle), y = std::sin(angle);
    const double across = text.size.cx / 2.0 + margin, down = text.size.cy / 2.0;
    const auto corner = [&](double dx, double dy) {
        return POINTF{text.middle.x + dx * x + dy * y, text.middle.y - dx * y + dy * x};
    };
    return {corner(-across, -down), corner(across, -down), corner(across, down), corner(-across, down)};
}

// Two turned rectangles are apart when they are so as seen along one of their edges.
bool Overlap(const Corners& a, const Corners& b) {
    for (const Corners* own : {&a, &b})
        for (int edge = 0; edge < 2; ++edge) {
            const POINTF& from = (*own)[edge];
            const POINTF& to = (*own)[edge + 1];
            const auto reach = [&](const Corners& corners) {
                double low = 1e9, high = -1e9;
                for (const POINTF& corner : corners) {
                    const double along = corner.x * (to.x - from.x) + corner.y * (to.y - from.y);
                    low = std::min(low, along);
                    high = std::max(high, along);
                }
                return std::pair(low, high);
            };
            const auto [lowA, highA] = reach(a);
            const auto [lowB, highB] = reach(b);
            const double hair = 0.01 * std::hypot(to.x - from.x, to.y - from.y);
            if (highA <= lowB + hair || highB <= lowA + hair) return false;
        }
    return true;
}

std::size_t CharacterStart(std::string_view text, std::size_t at) {
    while (at > 0 && at < text.size() && zve::continuesCharacter(text[at])) --at;
    return at;
}

}  // namespace

Texts::Texts(const ZVE_GRAPH& graph, SIZE size, std::vector<Text>& placed)
    : graph_(graph), size_(size), placed_(placed), speech_(std::make_unique<Speech>(graph.title)) {}

Texts::~Texts() = default;

const Texts::Font& Texts::fontOf(int part) {
    Font& font = fonts_[static_cast<std::size_t>(part)];
    if (!font.handle) {
        const ZVE_DISPATTR& look = zveGraphGetDispAttr(graph_, part);
        const ZVE_GRAPHFONT& own = look.font;
        font.description = {.lfHeight = look.autosize ? -AutomaticHeight(size_, part) : own.height,
                            .lfWidth = look.autosize ? 0 : own.width,
                            .lfWeight = own.weight,
                            .lfItalic = own.italic,
                            .lfUnderline = own.underline,
                            .lfStrikeOut = own.strikeOut,
                            .lfCharSet = own.charset,
                            .lfPitchAndFamily = own.pitchAndFamily,
                            .lfFaceName = own.face};
        make(font);
    }
    SelectObject(dc_, font.handle);
    return font;
}

void Texts::make(Font& font) {
    font.description.lfExactHeight = font.description.lfHeight;  // as wide on every device
    font.handle = win32::Owned(CreateFontIndirect(font.description));
    SelectObject(dc_, font.handle);
    TEXTMETRIC metrics;
    GetTextMetrics(dc_, &metrics);
    font.height = metrics.tmHeight;
}

void Texts::limitHeight(int part, double most) {
    fontOf(part);
    Font& font = fonts_[static_cast<std::size_t>(part)];
    int& height = font.description.lfHeight;  // negative without the room above the letters
    const int least = AutomaticHeight(size_, part);
    while (font.height > most && std::abs(height) > least) {
        const int fits = static_cast<int>(std::abs(height) * most / font.height);
        const int smaller = std::clamp(fits, least, std::abs(height) - 1);
        height = height < 0 ? -smaller : smaller;
        make(font);
    }
}

zve::Evaluator* Texts::expressionOf(int part) {
    const auto [entry, isNew] = expressions_.try_emplace(part);
    const std::string& text = zveGraphGetDispAttr(graph_, part).displayExpression;
    if (isNew && !text.empty()) {
        std::string error;
        if (auto expression = zve::Expression::compile(text, *zveGraphGetExprContext(graph_), error))
            entry->second = std::make_unique<zve::Evaluator>(std::move(*expression), *speech_);
    }
    return entry->second.get();
}

zve::Type TypeOf(const ZVE_GRAPHAXIS& axis) {
    return static_cast<zve::Type>(axis.dataType);
}

bool IsGeneral(std::string_view format) {
    return format.empty() || zve::lowerCase(format) == "[general]";
}

std::string Texts::say(int part, const zve::Value& value, zve::Type type, const Subject& subject,
                       const std::string& format) {
    const std::string& own = zveGraphGetDispAttr(graph_, part).format;
    const std::string& used = IsGeneral(own) && !format.empty() ? format : own;
    zve::Evaluator* expression = expressionOf(part);
    if (!expression) return zve::show(value, used, type).text;
    speech_->subject = subject;
    expression->rowsChanged();
    const zve::Value said = expression->evaluate(1);
    // A format for numbers would stand in the place of a text.
    const bool isForTexts = type == zve::Type::String || own.find('@') != own.npos;
    const bool isText = std::holds_alternative<std::string>(said);
    return zve::show(said, !isText ? used : isForTexts ? own : std::string(), expression->type()).text;
}

std::optional<DWORD> Texts::colorFor(int part, const zve::Value& value, zve::Type type) const {
    return zve::show(value, zveGraphGetDispAttr(graph_, part).format, type).color;
}

int Texts::width(int part, std::string_view text) {
    fontOf(part);
    return GetTextExtent(dc_, text).cx;
}

int Texts::widest(int part, std::span<const std::string> texts) {
    int widest = 0;
    for (const std::string& text : texts) widest = std::max(widest, width(part, text));
    return widest;
}

std::string Texts::shortened(int part, const std::string& text, double width) {
    if (this->width(part, text) <= width) return text;
    const double room = width - this->width(part, kEllipsis);
    std::size_t fits = 0, most = text.size();
    while (fits < most) {
        const std::size_t tried = (fits + most + 1) / 2;
        if (this->width(part, std::string_view(text).substr(0, CharacterStart(text, tried))) <= room)
            fits = tried;
        else
            most = tried - 1;
    }
    fits = CharacterStart(text, fits);
    while (fits && text[fits - 1] == ' ') --fits;
    return fits ? text.substr(0, fits) + std::string(kEllipsis) : std::string();
}

std::vector<std::string> Texts::broken(int part, const std::string& text, double width, int lines) {
    std::vector<std::string> broken;
    std::size_t begin = 0;
    while (begin < text.size()) {
        if (static_cast<int>(broken.size()) == lines - 1) {
            broken.push_back(shortened(part, text.substr(begin), width));
            break;
        }
        std::size_t end = begin;
        for (std::size_t next = begin; next < text.size();) {
            next = std::min(text.find(' ', next + 1), text.size());
            if (this->width(part, std::string_view(text).substr(begin, next - begin)) > width) break;
            end = next;
        }
        if (end == begin) return {};
        broken.push_back(text.substr(begin, end - begin));
        begin = std::min(text.find_first_not_of(' ', end), text.size());
    }
    return broken;
}

bool Texts::isFree(const Text& text) const {
    // Other devices round their places in other ways.
    constexpr double kApart = 2;
    const Corners own = CornersOf(text, kApart / 2);
    constexpr double kEdge = 1;
    for (const POINTF& corner : CornersOf(text, 0))
        if (corner.x < kEdge || corner.y < -0.5 || corner.x > size_.cx - kEdge || corner.y > size_.cy + 0.5)
            return false;
    return std::ranges::none_of(
        placed_, [&](const Text& other) { return Overlap(own, CornersOf(other, kApart / 2)); });
}

bool Texts::put(int part, const std::string& text, POINTF middle, const Turn& turn,
                std::optional<DWORD> color) {
    if (text.empty()) return true;
    const Font& font = fontOf(part);
    const ZVE_DISPATTR& look = zveGraphGetDispAttr(graph_, part);
    Text placed{.text = text,
                .part = part,
                .middle = middle,
                .size = {GetTextExtent(dc_, text).cx, font.height},
                .font = font.description,
                .color = color.value_or(look.textColor),
                .ground = look.backColor};
    placed.font.lfEscapement = placed.font.lfOrientation = turn.angle();
    if (!isFree(placed)) return false;
    placed_.push_back(std::move(placed));
    return true;
}

bool Texts::putAll(int part, std::span<const std::string> texts, std::span<const POINTF> middles,
                   const Turn& turn) {
    const std::ptrdiff_t before = std::ssize(placed_);
    for (std::size_t i = 0; i < texts.size(); ++i)
        if (!put(part, texts[i], middles[i], turn)) {
            placed_.erase(placed_.begin() + before, placed_.end());
            return false;
        }
    return true;
}

double Texts::alignedMiddle(int part, double length, double begin, double end) const {
    enum { kLeft, kCentre, kRight };
    const double half = std::copysign(length / 2, end - begin);
    switch (zveGraphGetDispAttr(graph_, part).alignment) {
        case kLeft:
            return begin + half;
        case kRight:
            return end - half;
        default:
            return (begin + end) / 2;
    }
}

}  // namespace looks::graph
