/*
 * Shows selection handles and the outlines of a running gesture by inverting pixels, so that
 * drawing a mark a second time removes it. The context keeps two lists, handles and gesture, which
 * record what is on the screen now. An update works out the wanted list, and if it differs, draws
 * both the old and the new one and stores the new. This holds only while the lists match the
 * pixels, so code that moves pixels lifts the marks first with MarksLifted, and painting puts them
 * back with DrawMarks. InvalidateStaleMarks brings the lists up to date through a repaint instead
 * of drawing.
 */
#include "surface/selection_marks.h"

#include <algorithm>
#include <tuple>

#include "surface/geometry.h"
#include "surface/gob_list.h"
#include "win32/owned.h"

namespace surface {
namespace {

// Combined by exclusive or, this flips the top bit of each colour channel: white FF becomes 7F and
// black 00 becomes 80, so the outline shows on both.
constexpr COLORREF kOutlineGray = 0x808080;

// Draws marks so that drawing them again takes them away.
class MarkPen {
  public:
    explicit MarkPen(HDC dc) : dc_(dc), saved_(SaveDC(dc)), gray_(CreatePen(PS_SOLID, 1, kOutlineGray)) {
        // Without a null brush the shapes would fill their inside too, not just draw an outline.
        SelectObject(dc_, GetStockObject(StockBrush::Null));
    }
    // Puts the former pen back before gray_ is destroyed, as members go after this body. A pen
    // must not be deleted while it is selected.
    ~MarkPen() { RestoreDC(dc_, saved_); }
    MarkPen(const MarkPen&) = delete;
    MarkPen& operator=(const MarkPen&) = delete;

    void draw(const Mark& mark) {
        const RECT& r = mark.rect;
        // R2_NOT inverts the screen whatever the pen's colour, so a stock pen does. Handles need
        // neither mode nor pen, because InvertRect works by itself.
        const bool inverts = mark.shape == MarkShape::BarFrame || mark.shape == MarkShape::SeparatorLine;
        if (mark.shape != MarkShape::Handle) {
            SetROP2(dc_, inverts ? R2_NOT : R2_XORPEN);
            SelectObject(dc_, inverts ? GetStockObject(StockPen::Black) : gray_.get());
        }
        switch (mark.shape) {
            case MarkShape::Handle:
                InvertRect(dc_, r);
                break;
            case MarkShape::Box:
            case MarkShape::BarFrame:
                Rectangle(dc_, r.left, r.top, r.right, r.bottom);
                break;
            case MarkShape::Ellipse:
                Ellipse(dc_, r.left, r.top, r.right, r.bottom);
                break;
            case MarkShape::RoundBox:
                RoundRect(dc_, r.left, r.top, r.right, r.bottom, mark.corners.cx, mark.corners.cy);
                break;
            case MarkShape::Line:
            case MarkShape::SeparatorLine:
                MoveToEx(dc_, r.left, r.top, nullptr);
                LineTo(dc_, r.right, r.bottom);
                break;
        }
    }
    void draw(const Marks& marks) {
        for (const Mark& mark : marks) draw(mark);
    }

  private:
    HDC dc_;
    int saved_;
    win32::Owned<HPEN> gray_;
};

void DrawOnWindow(const KXDRAW_CONTEXT& context, std::initializer_list<const Marks*> lists) {
    if (!context.window) return;
    const win32::WindowDC dc(context.window);
    MarkPen pen(dc);
    for (const Marks* marks : lists) pen.draw(*marks);
}

RECT ClientArea(const KXDRAW_CONTEXT& context) {
    return {0, 0, context.client.cx, context.client.cy};
}

// Calls visit(gob) for the gob, or for those members of a multiple selection that are in view after the step:
// everything may be selected, and all but a few out of sight.
template <class Visitor>
void VisitShown(KXDRAW_CONTEXT& context, KXDRAW_GOB& gob, const Deltas& step, const Visitor& visit) {
    // A gob without member handles is visited even when out of view; the search by area is for
    // multiple selections.
    if (!gob.memberHandles) {
        visit(gob);
        return;
    }
    RECT view = ClientArea(context);
    // Handles stand outside their gob, so a gob just beyond the edge may still show some. The view
    // is widened by a handle and the one pixel gap.
    InflateRect(&view, context.handleSize.cx + 1, context.handleSize.cy + 1);
    RECT area = AreaToLayout(context, view);
    OffsetRect(&area, step.left, step.top);
    for (const KXDRAW_GOB* near : context.index.find(area))
        if (Holds(gob, near)) visit(*near);
}

void AddHandles(const KXDRAW_CONTEXT& context, const KXDRAW_GOB& gob, Marks& marks) {
    const auto add = [&](const RECT& handle) {
        // A handle wholly outside the window is not recorded, which keeps the lists short. One
        // partly inside is kept whole.
        if (RECT shown; IntersectRect(&shown, handle, ClientArea(context)))
            marks.push_back({MarkShape::Handle, handle, {}});
    };
    if (gob.kind == GobKind::Line) {
        const LineHandles handles = LineHandlesOf(context, gob);
        add(handles.first);
        add(handles.second);
        return;
    }
    const CornerHandles handles = CornerHandlesOf(context, gob);
    add(handles.topLeft);
    add(handles.topRight);
    add(handles.bottomLeft);
    add(handles.bottomRight);
}

// The same handles are equal lists, in whatever order the gobs were selected.
void SortByPlace(Marks& marks) {
    // Lists are compared element by element, so without one fixed order the same handles would
    // count as changed and be redrawn.
    std::ranges::sort(marks, {}, [](const Mark& mark) {
        return std::tuple(mark.rect.top, mark.rect.left, mark.rect.bottom, mark.rect.right);
    });
}

Marks HandlesOfSelection(KXDRAW_CONTEXT& context) {
    // Without a selection the list stays empty, and comparing it with the shown one takes the old
    // handles away.
    Marks marks;
    if (context.selection) {
        VisitShown(context, *context.selection, {},
                   [&](const KXDRAW_GOB& gob) { AddHandles(context, gob, marks); });
        SortByPlace(marks);
    }
    return marks;
}

MarkShape OutlineShape(GobKind kind) {
    switch (kind) {
        case GobKind::Ellipse:
            return MarkShape::Ellipse;
        case GobKind::RoundRectangle:
            return MarkShape::RoundBox;
        case GobKind::Line:
            return MarkShape::Line;
        default:
            return MarkShape::Box;
    }
}

void AddOutline(const KXDRAW_CONTEXT& context, const KXDRAW_GOB& gob, Marks& marks) {
    const RECT window = ToWindow(context, MovedRect(gob, context.acceptedDeltas));
    const MarkShape shape = OutlineShape(gob.kind);
    // A line keeps its direction. From 10, 50 to 40, 20 it rises, but normalized it would run from
    // 10, 20 to 40, 50 and fall.
    marks.push_back({shape, shape == MarkShape::Line ? window : Normalized(window), gob.corners});
}

Marks MarksOfGesture(KXDRAW_CONTEXT& context) {
    Marks marks;
    // The first case that applies wins, so the marks of one gesture are shown at a time. When none
    // applies, the empty list removes what was there.
    if (context.lassoTimer) {
        marks.push_back({MarkShape::Box, Normalized(ToWindow(context, context.lasso)), {}});
    } else if (context.buttonDown && context.hotSection && context.hotSectionOrigin >= 0) {
        const RECT bar = SectionBarRect(context, *context.hotSection);
        marks.push_back(
            {MarkShape::BarFrame, {bar.left - 2, bar.top + 1, bar.right + 2, bar.bottom - 1}, {}});
    } else if (context.buttonDown && context.hotColumn && context.hotColumnOrigin >= 0) {
        const int x = WindowX(context, context.hotColumn->separator);
        // With sections the separator line also crosses the height of one more bar.
        const int bottom = ColumnLineBottom(context) + (context.sections.empty() ? 0 : context.barHeight());
        marks.push_back({MarkShape::SeparatorLine, {x, 0, x, bottom}, {}});
    } else if (context.outlineShown && context.dragged) {
        VisitShown(context, *context.dragged, context.acceptedDeltas,
                   [&](const KXDRAW_GOB& gob) { AddOutline(context, gob, marks); });
    }
    return marks;
}

void Replace(const KXDRAW_CONTEXT& context, Marks& shown, Marks wanted) {
    if (wanted != shown) {
        // A mark found in both lists is drawn twice and so ends as it was; old ones vanish and new
        // ones appear. The shown list must be replaced right after, or the next call would invert
        // the wrong places.
        DrawOnWindow(context, {&shown, &wanted});
        shown = std::move(wanted);
    }
}

RECT AreaAround(const Mark& mark) {
    RECT area = Normalized(mark.rect);
    // A vertical line has a rectangle of no width, which would be empty when intersected or
    // invalidated. One pixel on each side gives it an area and also takes in the right and bottom
    // ends, which a RECT leaves out.
    InflateRect(&area, 1, 1);
    return area;
}

void Refresh(const KXDRAW_CONTEXT& context, Marks& shown, Marks wanted) {
    if (wanted == shown) return;
    // To keep so many areas apart would cost more than to paint what lies between them.
    constexpr std::size_t kMany = 100;
    // Old and new marks count together: 60 and 50 make 110, so one area around them is invalidated
    // instead of 110 small ones.
    const bool together = shown.size() + wanted.size() > kMany;
    RECT all;
    for (const Marks* marks : {&shown, &wanted}) {
        for (const Mark& mark : *marks) {
            const RECT area = AreaAround(mark);
            if (together)
                UnionRect(&all, all, area);
            else
                InvalidateRect(context.window, &area, true);
        }
    }
    if (together) InvalidateRect(context.window, &all, true);
    // Nothing is drawn here. The repaint shows the new list through DrawMarks, so it is stored at
    // once.
    shown = std::move(wanted);
}

}  // namespace

SIZE HandleSize() {
    // With the usual border of one pixel a handle is 4 by 4.
    return {4 * GetSystemMetrics(SM_CXBORDER), 4 * GetSystemMetrics(SM_CYBORDER)};
}

LineHandles LineHandlesOf(const KXDRAW_CONTEXT& context, const KXDRAW_GOB& line) {
    const RECT ends = ToWindow(context, line.rect);
    const auto [w, h] = context.handleSize;
    const auto before = [&](int x, int y) { return RECT{x - w, y - h, x, y}; };
    const auto after = [&](int x, int y) { return RECT{x, y, x + w, y + h}; };
    // The handles extend the line outwards from its ends. With a size of 4, a line from 10, 10 to
    // 50, 30 gets 6, 6, 10, 10 and 50, 30, 54, 34. A line running to the left has the two swapped
    // around.
    if (ends.left <= ends.right) return {before(ends.left, ends.top), after(ends.right, ends.bottom)};
    return {after(ends.left, ends.top), before(ends.right, ends.bottom)};
}

CornerHandles CornerHandlesOf(const KXDRAW_CONTEXT& context, const KXDRAW_GOB& gob) {
    RECT r = GobWindowRect(context, gob);
    // Leaves one pixel between gob and handle. For a gob at 10, 10, 50, 30 and a size of 4 the top
    // left handle is 5, 5, 9, 9 and the bottom right one 51, 31, 55, 35.
    InflateRect(&r, 1, 1);
    const auto [w, h] = context.handleSize;
    return {.topLeft = {r.left - w, r.top - h, r.left, r.top},
            .topRight = {r.right, r.top - h, r.right + w, r.top},
            .bottomLeft = {r.left - w, r.bottom, r.left, r.bottom + h},
            .bottomRight = {r.right, r.bottom, r.right + w, r.bottom + h}};
}

void UpdateHandles(KXDRAW_CONTEXT& context) {
    Replace(context, context.handles, HandlesOfSelection(context));
}

void UpdateGesture(KXDRAW_CONTEXT& context) {
    Replace(context, context.gesture, MarksOfGesture(context));
}

// Adds the handles of one member without working out the whole selection again. They must not be
// on the screen already, as drawing them again would remove them.
void ShowMemberHandles(KXDRAW_CONTEXT& context, const KXDRAW_GOB& member) {
    Marks marks;
    AddHandles(context, member, marks);
    if (!marks.empty()) {
        DrawOnWindow(context, {&marks});
        context.handles.insert(context.handles.end(), marks.begin(), marks.end());
        // Sorted again so that the list compares equal to a fresh HandlesOfSelection.
        SortByPlace(context.handles);
    }
}

void InvalidateStaleMarks(KXDRAW_CONTEXT& context) {
    Refresh(context, context.handles, HandlesOfSelection(context));
    Refresh(context, context.gesture, MarksOfGesture(context));
}

// For use while painting: the area must have been painted without marks, as they are drawn just
// once. It draws the stored lists and does not work them out again.
void DrawMarks(const KXDRAW_CONTEXT& context, HDC dc, const RECT& area) {
    MarkPen pen(dc);
    for (const Marks* marks : {&context.handles, &context.gesture}) {
        for (const Mark& mark : *marks)
            if (RECT common; IntersectRect(&common, AreaAround(mark), area)) pen.draw(mark);
    }
}

MarksLifted::MarksLifted(KXDRAW_CONTEXT& context) : context_(context) {
    DrawOnWindow(context, {&context.handles, &context.gesture});
    // With the lists empty, the updates in the destructor have nothing old to take away and draw
    // just the marks wanted by then.
    context.handles.clear();
    context.gesture.clear();
}

MarksLifted::~MarksLifted() {
    UpdateHandles(context_);
    UpdateGesture(context_);
}

}  // namespace surface
