#include <QPolygonF>
#include <algorithm>

#include "win32/core/qt_values.h"
#include "win32/metafile/play.h"

namespace win32::metafile {
namespace {

RECT ReadRect(Play& play, Words& words) {
    const POINT to = words.point(), from = words.point();
    return play.at(RECT{from.x, from.y, to.x, to.y});
}

std::vector<POINT> ReadPoints(Play& play, Words& words, std::size_t count) {
    Words own(words.bytes(count * 4));
    std::vector<POINT> points(count);
    for (POINT& point : points) {
        point.x = own.number();
        point.y = own.number();
        point = play.at(point);
    }
    return points;
}

void AddPolygon(QPainterPath& path, const std::vector<POINT>& points) {
    QPolygonF polygon;
    for (const POINT& point : points) polygon << QPointF(point.x, point.y);
    path.addPolygon(polygon);
    path.closeSubpath();
}

void DrawPolygons(Play& play, const std::vector<std::vector<POINT>>& polygons) {
    QPainterPath path;
    path.setFillRule(play.chosen.fillRule);
    for (const std::vector<POINT>& polygon : polygons) {
        play.spendOnEdges(polygon);
        AddPolygon(path, polygon);
    }
    play.inside(path);
    for (const std::vector<POINT>& polygon : polygons) play.line(polygon, true);
}

void DrawLine(Play& play, Words& words) {
    const POINT from = std::exchange(play.chosen.position, words.point());
    play.line({play.at(from), play.at(play.chosen.position)}, false);
}

void DrawManyPolygons(Play& play, Words& words) {
    std::vector<std::size_t> counts(words.word());
    for (std::size_t& count : counts) count = words.word();
    std::vector<std::vector<POINT>> polygons;
    for (const std::size_t count : counts) polygons.push_back(ReadPoints(play, words, count));
    DrawPolygons(play, polygons);
}

void DrawBox(Play& play, const RECT& rect, SIZE corner) {
    // Without a line around them neighbours would leave a gap.
    if (play.look().pen.style == PS_NULL && corner == SIZE())
        play.fill(rect, play.chosen.look.brush, play.chosen.look.operation);
    else
        play.box(rect, corner);
}

void DrawRounded(Play& play, Words& words) {
    const POINT corner = words.point();
    const QSizeF scale = play.scale();
    const RECT rect = ReadRect(play, words);
    DrawBox(
        play, rect,
        {WholePixel(std::abs(corner.x) * scale.width()), WholePixel(std::abs(corner.y) * scale.height())});
}

void DrawArc(Play& play, Words& words, ArcKind kind) {
    const POINT end = play.at(words.point()), start = play.at(words.point());
    const RECT rect = ReadRect(play, words);
    const QPainterPath path = ArcPath(kind, ToQRect(rect), start, end);
    if (kind != ArcKind::Arc) play.inside(path);
    std::vector<POINT> points;
    for (const QPointF& point : path.toSubpathPolygons().value(0)) {
        const QPoint pixel = point.toPoint();
        points.push_back({pixel.x(), pixel.y()});
    }
    play.line(std::move(points), false);
}

void DrawPixel(Play& play, Words& words) {
    const Brush brush{Brush::Kind::Solid, play.colorOf(words.longWord())};
    const POINT place = words.point();
    RECT pixel = play.at(RECT{place.x, place.y, place.x + 1, place.y + 1});
    pixel.right = std::max(pixel.right, pixel.left + play.dot());
    pixel.bottom = std::max(pixel.bottom, pixel.top + play.dot());
    play.fill(pixel, brush, R2_COPYPEN);
}

void FillRegion(Play& play, std::size_t index, const Brush& brush, int operation) {
    const QRegion* region = play.find<QRegion>(index);
    if (!region) return;
    for (const QRect& rect : play.pixelsAt(*region))
        play.fill({rect.x(), rect.y(), rect.x() + rect.width(), rect.y() + rect.height()}, brush, operation);
}

constexpr Record kRecords[] = {
    {0x0214, [](Play& play, Words& words) { play.chosen.position = words.point(); }},
    {0x0213, DrawLine},
    {0x0325, [](Play& play, Words& words) { play.line(ReadPoints(play, words, words.word()), false); }},
    {0x0324, [](Play& play, Words& words) { DrawPolygons(play, {ReadPoints(play, words, words.word())}); }},
    {0x0538, DrawManyPolygons},
    {0x041B, [](Play& play, Words& words) { DrawBox(play, ReadRect(play, words), {}); }},
    {0x0418,
     [](Play& play, Words& words) {
         const RECT rect = ReadRect(play, words);
         DrawBox(play, rect, {rect.right - rect.left, rect.bottom - rect.top});
     }},
    {0x061C, DrawRounded},
    {0x0817, [](Play& play, Words& words) { DrawArc(play, words, ArcKind::Arc); }},
    {0x081A, [](Play& play, Words& words) { DrawArc(play, words, ArcKind::Pie); }},
    {0x0830, [](Play& play, Words& words) { DrawArc(play, words, ArcKind::Chord); }},
    {0x041F, DrawPixel},
    {0x0228,
     [](Play& play, Words& words) {
         const std::size_t region = words.word();
         if (const Brush* brush = play.find<Brush>(words.word()))
             FillRegion(play, region, *brush, play.chosen.look.operation);
     }},
    {0x012B,
     [](Play& play, Words& words) {
         FillRegion(play, words.word(), play.chosen.look.brush, play.chosen.look.operation);
     }},
    {0x012A, [](Play& play, Words& words) { FillRegion(play, words.word(), Brush{}, R2_NOT); }},
};

}  // namespace

std::span<const Record> ShapeRecords() {
    return kRecords;
}

}  // namespace win32::metafile
