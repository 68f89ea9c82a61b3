#include "surface/hit_test.h"

#include <array>
#include <cstdlib>

#include "surface/geometry.h"

namespace surface {
namespace {

constexpr int kLineReach = 8;  // how far beside a line it can still be caught
constexpr int kEdgeReach = 4;  // how far outside the selection its edges can be caught

constexpr std::array<unsigned, 13> kCursors{
    IDC_ARROW,     // none
    IDC_SIZENWSE,  // top left
    IDC_SIZENESW,  // top right
    IDC_SIZENS,    // top
    IDC_SIZENESW,  // bottom left
    IDC_SIZENWSE,  // bottom right
    IDC_SIZENS,    // bottom
    IDC_SIZEWE,    // left
    IDC_SIZEWE,    // right
    IDC_SIZEWE,    // bar along x
    IDC_SIZENS,    // bar along y
    IDC_CROSS,     // line start
    IDC_CROSS,     // line end
};

bool LineIsHit(const KXDRAW_CONTEXT& context, const KXDRAW_GOB& line, POINT point) {
    const RECT ends = ToWindow(context, line.rect);
    RECT box = Normalized(ends);
    ClipRectToSection(context, box, line.section);
    if (box.right - box.left < kLineReach) {
        box.left = std::max(0, box.left - kLineReach / 2);
        box.right += kLineReach / 2;
    }
    if (box.bottom - box.top < kLineReach) {
        box.top = std::max(0, box.top - kLineReach / 2);
        box.bottom += kLineReach / 2;
    }
    if (!PtInRect(box, point)) return false;
    const std::int64_t dx = ends.right == ends.left ? 1 : std::int64_t{ends.right} - ends.left;
    const std::int64_t dy = ends.top == ends.bottom ? 1 : std::int64_t{ends.top} - ends.bottom;
    const std::int64_t lineX = (std::int64_t{ends.top} - point.y) * dx / dy + ends.left;
    const std::int64_t lineY = ends.top - (std::int64_t{point.x} - ends.left) * dy / dx;
    return std::llabs(lineX - point.x) <= kLineReach || std::llabs(lineY - point.y) <= kLineReach;
}

// The gob itself, or the member of a multiple selection that is under the point.
KXDRAW_GOB* HitIn(const KXDRAW_CONTEXT& context, KXDRAW_GOB& gob, POINT point) {
    if (gob.memberHandles) {
        for (KXDRAW_GOB* member = gob.lastMember; member; member = member->prev)
            if (KXDRAW_GOB* hit = HitIn(context, *member, point)) return hit;
        return nullptr;
    }
    if (gob.kind == GobKind::Line) return LineIsHit(context, gob, point) ? &gob : nullptr;
    RECT rect = GobWindowRect(context, gob);
    ClipRectToSection(context, rect, gob.section);
    return PtInRect(rect, point) ? &gob : nullptr;
}

std::vector<KXDRAW_GOB*> GobsNear(KXDRAW_CONTEXT& context, POINT point, int reach) {
    return context.index.find(
        AreaToLayout(context, RECT{point.x - reach, point.y - reach, point.x + reach, point.y + reach}));
}

bool Covers(const KXDRAW_CONTEXT& context, const KXDRAW_GOB& gob, POINT point) {
    for (const KXDRAW_GOB* member = gob.firstMember; member; member = member->next)
        if (Covers(context, *member, point)) return true;
    if (gob.layer != Layer::Foreground) return false;
    RECT rect = GobWindowRect(context, gob);
    if (&gob == context.selection) InflateRect(&rect, context.handleSize.cx, context.handleSize.cy);
    return PtInRect(rect, point);
}

bool ForegroundCovers(KXDRAW_CONTEXT& context, POINT point) {
    if (!context.gobsOnLayer[static_cast<int>(Layer::Foreground)]) return false;
    const int reach = std::max(context.handleSize.cx, context.handleSize.cy);
    for (const KXDRAW_GOB* gob : GobsNear(context, point, reach))
        if (Covers(context, *gob, point)) return true;
    return false;
}

KXDRAW_SECTION* SectionBarAt(KXDRAW_CONTEXT& context, POINT point) {
    if (context.singleObject()) return nullptr;
    for (KXDRAW_SECTION* section : context.sections)
        if (PtInRect(SectionBarRect(context, *section), point))
            return ForegroundCovers(context, point) ? nullptr : section;
    return nullptr;
}

KXDRAW_COLUMN* SeparatorAt(const KXDRAW_CONTEXT& context, POINT point) {
    if (point.y >= ColumnLineBottom(context)) return nullptr;
    for (KXDRAW_COLUMN* column : context.columns)
        if (std::abs(WindowX(context, column->separator) - point.x) <= 1) return column;
    return nullptr;
}

CursorZone LineZone(const KXDRAW_CONTEXT& context, const KXDRAW_GOB& line, POINT point) {
    const LineHandles handles = LineHandlesOf(context, line);
    return PtInRect(handles.first, point)    ? CursorZone::LineStart
           : PtInRect(handles.second, point) ? CursorZone::LineEnd
                                             : CursorZone::None;
}

CursorZone EdgeZone(const RECT& rect, POINT point) {
    RECT reachable = rect;
    InflateRect(&reachable, kEdgeReach, kEdgeReach);
    if (PtInRect(rect, point) || !PtInRect(reachable, point)) return CursorZone::None;
    const auto near = [](int edge, int value) {
        return value >= edge - kEdgeReach && value < edge + kEdgeReach;
    };
    const bool left = near(rect.left, point.x);
    const bool right = near(rect.right, point.x);
    const bool top = near(rect.top, point.y);
    const bool bottom = near(rect.bottom, point.y);
    const std::pair<bool, CursorZone> tests[] = {
        {top && left, CursorZone::TopLeft},
        {top && right, CursorZone::TopRight},
        {bottom && left, CursorZone::BottomLeft},
        {bottom && right, CursorZone::BottomRight},
        {left, CursorZone::Left},
        {right, CursorZone::Right},
        {top, CursorZone::Top},
        {bottom, CursorZone::Bottom},
    };
    for (const auto& [hit, zone] : tests)
        if (hit) return zone;
    return CursorZone::None;
}

// All of a handle can be caught that is seen, though it reaches farther out than the edges do. On a scaled
// screen the pointer's place is rounded to the next pixel.
CursorZone CornerZone(const KXDRAW_CONTEXT& context, const KXDRAW_GOB& gob, POINT point) {
    const CornerHandles handles = CornerHandlesOf(context, gob);
    const std::pair<RECT, CursorZone> corners[] = {
        {handles.topLeft, CursorZone::TopLeft},
        {handles.topRight, CursorZone::TopRight},
        {handles.bottomLeft, CursorZone::BottomLeft},
        {handles.bottomRight, CursorZone::BottomRight},
    };
    for (auto [handle, zone] : corners) {
        InflateRect(&handle, 1, 1);
        if (PtInRect(handle, point)) return zone;
    }
    return CursorZone::None;
}

CursorZone SelectionZone(const KXDRAW_CONTEXT& context, POINT point) {
    const KXDRAW_GOB* selection = context.selection;
    if (!selection || selection->memberHandles) return CursorZone::None;
    if (selection->kind == GobKind::Line) return LineZone(context, *selection, point);
    const CursorZone edge = EdgeZone(GobWindowRect(context, *selection), point);
    return edge != CursorZone::None ? edge : CornerZone(context, *selection, point);
}

}  // namespace

KXDRAW_GOB* HitTest(KXDRAW_CONTEXT& context, POINT clientPoint) {
    const std::vector<KXDRAW_GOB*> near = GobsNear(context, clientPoint, kLineReach);
    for (auto gob = near.rbegin(); gob != near.rend(); ++gob)
        if (KXDRAW_GOB* hit = HitIn(context, **gob, clientPoint)) return hit;
    return nullptr;
}

bool GobIsHit(const KXDRAW_CONTEXT& context, KXDRAW_GOB& gob, POINT clientPoint) {
    return HitIn(context, gob, clientPoint) != nullptr;
}

void TestCursorZone(KXDRAW_CONTEXT& context, POINT clientPoint) {
    context.hotSection = SectionBarAt(context, clientPoint);
    context.hotColumn = context.hotSection ? nullptr : SeparatorAt(context, clientPoint);
    if (context.hotSection)
        context.zone = context.hotSection->kind == 0 ? CursorZone::BarAlongX : CursorZone::BarAlongY;
    else if (context.hotColumn)
        context.zone = CursorZone::ColumnSeparator;
    else
        context.zone = SelectionZone(context, clientPoint);
    context.zoneCursor = context.zone == CursorZone::ColumnSeparator
                             ? context.columnCursor
                             : LoadCursor(nullptr, kCursors[static_cast<std::size_t>(context.zone)]);
    SetCursor(context.zoneCursor);
}

}  // namespace surface
