#include <QPainterPathStroker>
#include <algorithm>
#include <cmath>

#include "win32/gdi/device_context.h"
#include "win32/gdi/ink.h"

using namespace win32;

namespace {

QColor ColorWith(COLORREF color, double opacity) {
    return QColor(GetRValue(color), GetGValue(color), GetBValue(color),
                  static_cast<int>(std::lround(std::clamp(opacity, 0.0, 1.0) * 255)));
}

QPolygonF OnDevice(const DeviceContext& context, std::span<const POINTF> points) {
    // Farther away nothing shows, and the numbers stay exact.
    constexpr double kFarthest = 1e6;
    const double scale = context.canvas->scale().factor;
    const auto placed = [&](double place) { return std::clamp(place * scale, -kFarthest, kFarthest); };
    QPolygonF polygon;
    for (const POINTF& point : points) polygon << QPointF(placed(point.x), placed(point.y));
    return polygon;
}

// Between two pixels a thin line would be a wide pale one.
void AlignToPixels(QPolygonF& line, double width) {
    const double half = std::fmod(width, 2) / 2;
    const auto aligned = [half](double place) { return std::floor(place - half + 0.5) + half; };
    if (line.size() != 2) return;
    if (line[0].x() == line[1].x()) line[0].rx() = line[1].rx() = aligned(line[0].x());
    if (line[0].y() == line[1].y()) line[0].ry() = line[1].ry() = aligned(line[0].y());
}

}  // namespace

bool FillSmooth(HDC dc, std::span<const POINTF> corners, COLORREF color, double opacity) {
    const DeviceContext* context = FindContext(dc);
    if (!context || corners.size() < 3) return false;
    QPainterPath path;
    path.addPolygon(OnDevice(*context, corners));
    path.closeSubpath();
    path.setFillRule(Qt::WindingFill);
    context->canvas->smooth(path, ColorWith(color, opacity));
    return true;
}

bool StrokeSmooth(HDC dc, std::span<const POINTF> points, double width, COLORREF color, int style) {
    const DeviceContext* context = FindContext(dc);
    if (!context || points.size() < 2 || style == PS_NULL) return false;
    QPolygonF line = OnDevice(*context, points);
    const double wide = std::max(std::round(width * context->canvas->scale().factor), 1.0);
    AlignToPixels(line, wide);
    QPainterPathStroker stroker;
    stroker.setWidth(wide);
    stroker.setJoinStyle(Qt::RoundJoin);
    stroker.setCapStyle(line.size() > 2 ? Qt::RoundCap : Qt::FlatCap);
    QList<qreal> dashes;
    for (const int length : DashesOf({style, 1, color})) dashes.push_back(length);
    if (!dashes.isEmpty()) {
        stroker.setCapStyle(Qt::FlatCap);
        stroker.setDashPattern(dashes);
    }
    QPainterPath middle;
    middle.addPolygon(line);
    QPainterPath path = stroker.createStroke(middle);
    path.setFillRule(Qt::WindingFill);
    context->canvas->smooth(path, ColorWith(color, 1));
    return true;
}
