#include "win32/gdi/arc_path.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace win32 {
namespace {

double AngleOf(const QRectF& box, POINT ray) {
    const QPointF away = QPointF(ray.x, ray.y) - box.center();
    return std::atan2(-away.y() / std::max(box.height(), 1.0), away.x() / std::max(box.width(), 1.0)) * 180 /
           std::numbers::pi;
}

}  // namespace

QPainterPath ArcPath(ArcKind kind, const QRectF& box, POINT start, POINT end) {
    const double from = AngleOf(box, start);
    double sweep = AngleOf(box, end) - from;
    if (sweep <= 0) sweep += 360;
    QPainterPath path;
    if (kind == ArcKind::Pie)
        path.moveTo(box.center());
    else
        path.arcMoveTo(box, from);
    path.arcTo(box, from, sweep);
    if (kind != ArcKind::Arc) path.closeSubpath();
    return path;
}

}  // namespace win32
