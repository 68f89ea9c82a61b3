#include "win32/metafile/play.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "win32/core/qt_values.h"
#include "win32/gdi/ink.h"

namespace win32::metafile {
namespace {

const std::map<std::uint16_t, const Record*>& AllRecords() {
    static const auto all = [] {
        std::map<std::uint16_t, const Record*> records;
        for (const auto& kinds : {ChoosingRecords(), ShapeRecords(), TextRecords(), BitmapRecords()})
            for (const Record& record : kinds) records.emplace(record.function, &record);
        return records;
    }();
    return all;
}

// Sizes with which nothing can be reckoned change nothing.
QRectF Resized(QRectF rect, QSizeF size) {
    constexpr double kLeast = 1e-6, kMost = 1e9;
    const auto isGood = [](double length) { return std::abs(length) >= kLeast && std::abs(length) <= kMost; };
    if (isGood(size.width()) && isGood(size.height())) rect.setSize(size);
    return rect;
}

}  // namespace

Play::Play(const QRectF& window, const Sheet& sheet)
    : sheet_(sheet.raster),
      canvas_(sheet_),
      fineness_(sheet.fineness),
      window_(window),
      viewport_(canvas_.area()) {
    // What shows on the screen shows on paper, too: sheets of every size may be filled equally often, and be
    // crossed by equally many edges.
    constexpr double kSheets = 100, kEdges = 25'000, kSmallest = 300;
    const double width = std::max(viewport_.width(), kSmallest);
    const double height = std::max(viewport_.height(), kSmallest);
    costOfPixel_ = rest_ / (kSheets * width * height);
    costOfRow_ = rest_ / (kEdges * height);
    chosen.window = window;
    chosen.look.dot = sheet.dot;
}

void Play::spend(double steps) {
    rest_ -= steps;
    if (rest_ < 0) throw Damaged();
}

void Play::run(std::string_view records) {
    constexpr std::uint32_t kWordsBefore = 3;
    Words words(records);
    while (true) {
        const std::uint32_t length = words.longWord();
        const std::uint16_t function = words.word();
        if (function == 0) return;
        if (length < kWordsBefore) throw Damaged();
        Words own(words.bytes(std::size_t{length - kWordsBefore} * 2));
        const auto known = AllRecords().find(function);
        if (known == AllRecords().end()) continue;
        known->second->draw(*this, own);
        spendOnDrawn(costOfPixel_);
    }
}

void Play::spendOnDrawn(double costOfPixel) {
    constexpr int kClipsInRow = 20;
    const RECT drawn = sheet_->resetTouched();
    const int clips = chosen.look.clip ? chosen.look.clip->rectCount() : 1;
    spend((drawn.bottom - drawn.top) *
          (costOfPixel * (drawn.right - drawn.left) + costOfRow_ / kClipsInRow * clips));
}

double Play::costOfArea(double pixels) const {
    return std::min(pixels, 1.0 * sheet_->width() * sheet_->height()) * costOfPixel_;
}

// Hatches, patterns and colours that mix with what lies below are put together pixel by pixel.
void Play::spendOnFill(const Brush& brush, int operation) {
    constexpr int kPlainInOne = 20;
    const bool isPlain =
        brush.kind == Brush::Kind::Null || (brush.kind == Brush::Kind::Solid && operation == R2_COPYPEN);
    spendOnDrawn(isPlain ? costOfPixel_ / kPlainInOne : costOfPixel_);
}

QRectF Play::ownWindow() const {
    if (firstWindow_) return *firstWindow_;
    if (!drawn_) return {};
    const auto& [left, top, right, bottom] = *drawn_;
    const QRectF drawn(left, top, std::max(right - left, 1), std::max(bottom - top, 1));
    return chosen.isMetric ? QRectF(drawn.left(), drawn.bottom(), drawn.width(), -drawn.height()) : drawn;
}

void Play::save() {
    constexpr std::size_t kDeepest = 4096;
    if (saved_.size() == kDeepest) throw Damaged();
    saved_.push_back(chosen);
}

void Play::restore(int which) {
    const int count = static_cast<int>(saved_.size());
    const int level = which < 0 ? count + which : which - 1;
    if (level < 0 || level >= count) return;
    chosen = saved_[static_cast<std::size_t>(level)];
    saved_.resize(static_cast<std::size_t>(level));
    setClip(chosen.look.clip);
}

void Play::setMapMode(int mode) {
    constexpr int kFirstMetric = 2, kLastMetric = 6;
    chosen.isMetric = mode >= kFirstMetric && mode <= kLastMetric;
    // Their units grow upward.
    if (chosen.isMetric && window_.height() > 0)
        chosen.window = QRectF(window_.x(), -window_.y(), window_.width(), -window_.height());
}

void Play::setWindowOrigin(QPointF origin) {
    chosen.window.moveTopLeft(origin);
}

void Play::setWindowSize(QSizeF size) {
    if (chosen.isMetric) return;
    chosen.window = Resized(chosen.window, size);
    hasWindow_ = true;
}

void Play::setViewportOrigin(QPointF origin) {
    if (!std::exchange(hasViewportOrigin_, true)) viewport_.moveTopLeft(origin);
    chosen.viewport.moveTopLeft({0, 0});
    moveViewport(origin - viewport_.topLeft());
}

void Play::setViewportSize(QSizeF size) {
    if (!std::exchange(hasViewportSize_, true)) viewport_ = Resized(viewport_, size);
    const QSizeF sheets(size.width() / viewport_.width(), size.height() / viewport_.height());
    chosen.viewport = Resized(chosen.viewport, sheets);
}

void Play::scaleViewport(QSizeF by) {
    const QSizeF& size = chosen.viewport.size();
    chosen.viewport = Resized(chosen.viewport, {size.width() * by.width(), size.height() * by.height()});
}

void Play::moveViewport(QPointF by) {
    chosen.viewport.translate(by.x() / viewport_.width(), by.y() / viewport_.height());
}

void Play::keep(Object object) {
    const auto free = std::ranges::find_if(
        objects_, [](const Object& one) { return std::holds_alternative<std::monostate>(one); });
    spend(static_cast<double>(free - objects_.begin()));
    if (free == objects_.end())
        objects_.push_back(std::move(object));
    else
        *free = std::move(object);
}

void Play::forget(std::size_t index) {
    if (index < objects_.size()) objects_[index] = std::monostate();
}

void Play::select(std::size_t index) {
    if (const Pen* pen = find<Pen>(index)) chosen.pen = *pen;
    if (const Brush* brush = find<Brush>(index)) chosen.look.brush = *brush;
    if (const LOGFONT* font = find<LOGFONT>(index)) chosen.font = *font;
    if (const QRegion* region = find<QRegion>(index)) setClip(pixelsAt(*region));
}

COLORREF Play::colorOf(std::uint32_t written) const {
    constexpr std::uint32_t kByNumber = 1;
    if (written >> 24 != kByNumber) return written & 0x00FFFFFF;
    const std::size_t number = written & 0xFFFF;
    return chosen.palette && number < chosen.palette->size() ? (*chosen.palette)[number] : 0;
}

POINT Play::pixelAt(POINT place) const {
    const QRectF &from = chosen.window, &to = chosen.viewport;
    const double x = to.x() + (place.x - from.x()) * to.width() / from.width();
    const double y = to.y() + (place.y - from.y()) * to.height() / from.height();
    return {WholePixel(x * sheet_->width()), WholePixel(y * sheet_->height())};
}

POINT Play::unitAt(POINT pixel) const {
    const QRectF &from = chosen.viewport, &to = chosen.window;
    const double x = 1.0 * pixel.x / sheet_->width(), y = 1.0 * pixel.y / sheet_->height();
    return {WholePixel(to.x() + (x - from.x()) * to.width() / from.width()),
            WholePixel(to.y() + (y - from.y()) * to.height() / from.height())};
}

POINT Play::at(POINT place) {
    if (hasWindow_ && !firstWindow_) firstWindow_ = chosen.window;
    RECT& drawn = drawn_ ? *drawn_ : drawn_.emplace(RECT{place.x, place.y, place.x, place.y});
    drawn = {std::min(drawn.left, place.x), std::min(drawn.top, place.y), std::max(drawn.right, place.x),
             std::max(drawn.bottom, place.y)};
    return pixelAt(place);
}

RECT Play::at(const RECT& rect) {
    const POINT from = at(POINT{rect.left, rect.top}), to = at(POINT{rect.right, rect.bottom});
    return OrderedRect({from.x, from.y, to.x, to.y});
}

QRegion Play::pixelsAt(const QRegion& region) {
    spend(std::pow(region.rectCount(), 2));
    QRegion result;
    for (const QRect& rect : region) {
        const POINT from = pixelAt({rect.x(), rect.y()});
        const POINT to = pixelAt({rect.x() + rect.width(), rect.y() + rect.height()});
        result |= ToQRect(OrderedRect({from.x, from.y, to.x, to.y}));
    }
    return result;
}

QSizeF Play::scale() const {
    return {std::abs(chosen.viewport.width() / chosen.window.width()) * sheet_->width(),
            std::abs(chosen.viewport.height() / chosen.window.height()) * sheet_->height()};
}

void Play::setClip(std::optional<QRegion> clip) {
    if (clip) spend((*clip &= canvas_.area()).rectCount());
    canvas_.setClip(clip.value_or(canvas_.area()));
    chosen.look.clip = std::move(clip);
}

// Drawings choose between a few for each of their texts. The letters of many tall ones would fill the memory.
FontPointer Play::fontOf(const LOGFONT& description) {
    constexpr double kCost = 1e5;
    constexpr std::size_t kMost = 16;
    constexpr int kTall = 256;
    if (const FontPointer& last = chosen.look.font; last && last->description() == description) return last;
    const auto known = std::ranges::find(fonts_, description, &Font::description);
    if (known != fonts_.end()) return *known;
    spend(kCost);
    auto font = std::make_shared<Font>(description);
    if (std::abs(description.lfHeight) > kTall) return font;
    if (fonts_.size() == kMost) fonts_.erase(fonts_.begin());
    return fonts_.emplace_back(std::move(font));
}

const DrawState& Play::look() {
    constexpr double kWidest = 1e6;
    const double width = std::min(chosen.pen.width * scale().width(), kWidest);
    chosen.look.pen = {chosen.pen.style, std::max(static_cast<int>(std::lround(width)), dot()),
                       chosen.pen.color};
    return chosen.look;
}

void Play::fill(const RECT& pixels, const Brush& brush, int operation) {
    DrawState state = chosen.look;
    state.operation = operation;
    canvas_.fill(pixels, brush, state);
    spendOnFill(brush, operation);
}

void Play::box(const RECT& pixels, SIZE corner) {
    const DrawState& state = look();
    canvas_.box(pixels, corner, state);
    if (!DashesOf(state.pen, state.dot).empty()) spendOnDrawn(costOfPixel_);
    spendOnFill(state.brush, state.operation);
}

void Play::spendOnEdges(const std::vector<POINT>& pixels, int lineWidth) {
    const int sides = lineWidth ? 2 : 1;
    double rows = 0;
    for (std::size_t i = 1; i < pixels.size(); ++i)
        rows += std::min(std::abs(pixels[i].y - pixels[i - 1].y) + lineWidth, sheet_->height());
    spend(rows * sides * costOfRow_);
}

void Play::inside(QPainterPath path) {
    const DrawState& state = look();
    if (state.pen.style != PS_NULL)
        path.translate(dot() / 2, dot() / 2);  // to the middle of the line around it
    canvas_.inside(path, state);
    spendOnFill(state.brush, state.operation);
}

void Play::line(std::vector<POINT> pixels, bool isClosed) {
    DrawState state = look();
    if (state.pen.style == PS_NULL) return;
    if (isClosed && !pixels.empty()) pixels.push_back(pixels.front());
    // One along the far edges of the window would lie outside.
    const auto inside = [this](int place, int size) {
        return place > size - dot() && place <= size ? size - dot() : place;
    };
    for (POINT& pixel : pixels) pixel = {inside(pixel.x, sheet_->width()), inside(pixel.y, sheet_->height())};
    spendOnEdges(pixels, state.pen.width);
    if (DashesOf(state.pen, state.dot).empty()) {
        // Strokes are equally wide in every direction. Their middle is that of a thin line.
        for (POINT& pixel : pixels) pixel = {pixel.x + dot() / 2, pixel.y + dot() / 2};
        state.dot = 1;
    }
    canvas_.line(pixels, state);
    sheet_->resetTouched();  // a line costs little, however much room it crosses
}

}  // namespace win32::metafile
