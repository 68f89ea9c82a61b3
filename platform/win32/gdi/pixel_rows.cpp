#include "win32/gdi/pixel_rows.h"

#include <QPainterPath>
#include <algorithm>
#include <cmath>

#include "win32/core/qt_values.h"

namespace win32 {

namespace {

// Larger shapes than any page are cut, so that a wild coordinate costs no minutes.
constexpr int kFarthest = 1 << 16;

int Cut(int coordinate) {
    return std::clamp(coordinate, -kFarthest, kFarthest);
}

}  // namespace

Rows RoundedRows(const RECT& rect, SIZE corner) {
    Rows rows;
    if (IsRectEmpty(rect)) return rows;
    const double a = std::clamp(corner.cx, 0, rect.right - rect.left) / 2.0;
    const double b = std::clamp(corner.cy, 0, rect.bottom - rect.top) / 2.0;
    rows.reserve(Cut(rect.bottom) - Cut(rect.top));
    for (int y = Cut(rect.top); y < Cut(rect.bottom); ++y) {
        const double middle = y + 0.5;
        const double beyond = std::max(rect.top + b - middle, middle - (rect.bottom - b));
        int inset = 0;
        if (beyond > 0 && b > 0) {
            const double part = beyond / b;
            inset = static_cast<int>(std::ceil(a * (1 - std::sqrt(1 - part * part)) - 0.5));
        }
        inset = std::min(std::max(inset, 0), (rect.right - rect.left - 1) / 2);
        rows.push_back({y, Cut(rect.left + inset), Cut(rect.right - inset)});
    }
    return rows;
}

Rows Ring(const Rows& outer, const Rows& inner) {
    Rows ring;
    ring.reserve(outer.size() * 2);
    std::size_t next = 0;
    for (const Row& row : outer) {
        while (next < inner.size() && inner[next].y < row.y) ++next;
        const bool open =
            next < inner.size() && inner[next].y == row.y && inner[next].left < inner[next].right;
        if (!open) {
            ring.push_back(row);
            continue;
        }
        ring.push_back({row.y, row.left, inner[next].left});
        ring.push_back({row.y, inner[next].right, row.right});
    }
    return ring;
}

Rows WithoutEdge(const Rows& rows) {
    Rows inner;
    for (std::size_t i = 1; i + 1 < rows.size(); ++i) {
        const int left = std::max({rows[i].left + 1, rows[i - 1].left, rows[i + 1].left});
        const int right = std::min({rows[i].right - 1, rows[i - 1].right, rows[i + 1].right});
        if (left < right) inner.push_back({rows[i].y, left, right});
    }
    return inner;
}

namespace {

struct Edge {
    double top;
    double bottom;
    double x;  // at the top
    double slope;
    int turn;
};

std::vector<Edge> EdgesOf(const QList<QPolygonF>& polygons) {
    std::vector<Edge> edges;
    for (const QPolygonF& polygon : polygons) {
        for (qsizetype i = 0; i < polygon.size(); ++i) {
            QPointF from = polygon[i];
            QPointF to = polygon[(i + 1) % polygon.size()];
            if (from.y() == to.y()) continue;
            const int turn = from.y() < to.y() ? 1 : -1;
            if (turn < 0) std::swap(from, to);
            edges.push_back({from.y(), to.y(), from.x(), (to.x() - from.x()) / (to.y() - from.y()), turn});
        }
    }
    std::ranges::sort(edges, {}, &Edge::top);
    return edges;
}

}  // namespace

Rows PathRows(const QPainterPath& path, const RECT& seen) {
    struct Crossing {
        double x;
        int turn;
    };
    const std::vector<Edge> edges = EdgesOf(path.toSubpathPolygons());
    const bool alternate = path.fillRule() == Qt::OddEvenFill;
    const QRectF box = path.boundingRect() & QRectF(ToQRect(seen));
    const auto pixelAt = [](double x) { return static_cast<int>(std::ceil(std::clamp(x, -1e9, 1e9) - 0.5)); };

    Rows rows;
    std::vector<Crossing> crossings;
    std::vector<const Edge*> active;
    std::size_t next = 0;
    for (int y = pixelAt(box.top()); y < pixelAt(box.bottom()); ++y) {
        const double middle = y + 0.5;
        while (next < edges.size() && edges[next].top <= middle) active.push_back(&edges[next++]);
        std::erase_if(active, [&](const Edge* edge) { return edge->bottom <= middle; });
        crossings.clear();
        for (const Edge* edge : active)
            crossings.push_back({edge->x + (middle - edge->top) * edge->slope, edge->turn});
        std::ranges::sort(crossings, {}, &Crossing::x);
        int winding = 0;
        for (std::size_t i = 0; i + 1 < crossings.size(); ++i) {
            winding += alternate ? 1 : crossings[i].turn;
            const bool inside = alternate ? (winding & 1) : winding != 0;
            const int left = std::max<int>(pixelAt(crossings[i].x), seen.left);
            const int right = std::min<int>(pixelAt(crossings[i + 1].x), seen.right);
            if (!inside || left >= right) continue;
            if (!rows.empty() && rows.back().y == y && rows.back().right == left)
                rows.back().right = right;
            else
                rows.push_back({y, left, right});
        }
    }
    return rows;
}

}  // namespace win32
