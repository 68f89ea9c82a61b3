#include "surface/marks.h"

#include <algorithm>
#include <tuple>

#include "surface/geometry.h"
#include "surface/gob_list.h"

namespace surface {
namespace {

constexpr COLORREF kOutlineGray = 0x808080;

// Draws marks so that drawing them again takes them away.
class MarkPen {
  public:
    explicit MarkPen(HDC dc) : dc_(dc), saved_(SaveDC(dc)), gray_(CreatePen(PS_SOLID, 1, kOutlineGray)) {
        SelectObject(dc_, GetStockObject(StockBrush::Null));
    }
    ~MarkPen() {
        RestoreDC(dc_, saved_);
        DeleteObject(gray_);
    }
    MarkPen(const MarkPen&) = delete;
    MarkPen& operator=(const MarkPen&) = delete;

    void draw(const Mark& mark) {
        const RECT& r = mark.rect;
        const bool inverts = mark.shape == MarkShape::BarFrame || mark.shape == MarkShape::SeparatorLine;
        if (mark.shape != MarkShape::Handle) {
            SetROP2(dc_, inverts ? R2_NOT : R2_XORPEN);
            SelectObject(dc_, inverts ? GetStockObject(StockPen::Black) : gray_);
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
        for (const Mark& mark : marks) {
            draw(mark);
        }
    }

  private:
    HDC dc_;
    int saved_;
    HPEN gray_;
};

void drawOnWindow(const KXDRAW_CONTEXT& context, std::initializer_list<const Marks*> lists) {
    if (!context.window) {
        return;
    }
    const HDC dc = GetDC(context.window);
    {
        MarkPen pen(dc);
        for (const Marks* marks : lists) {
            pen.draw(*marks);
        }
    }
    ReleaseDC(context.window, dc);
}

RECT clientArea(const KXDRAW_CONTEXT& context) {
    return {0, 0, context.client.cx, context.client.cy};
}

// Calls visit(gob) for the gob, or for those members of a multiple selection that are in view after the step:
// everything may be selected, and all but a few out of sight.
template <class Visitor>
void visitShown(KXDRAW_CONTEXT& context, KXDRAW_GOB& gob, const Deltas& step, const Visitor& visit) {
    if (!gob.memberHandles) {
        visit(gob);
        return;
    }
    RECT view = clientArea(context);
    InflateRect(&view, context.handleSize.cx + 1, context.handleSize.cy + 1);
    RECT area = AreaToLayout(context, view);
    OffsetRect(&area, step.left, step.top);
    for (const KXDRAW_GOB* near : context.index.find(area)) {
        if (Holds(gob, near)) {
            visit(*near);
        }
    }
}

void addHandles(const KXDRAW_CONTEXT& context, const KXDRAW_GOB& gob, Marks& marks) {
    const auto add = [&](const RECT& handle) {
        if (RECT shown; IntersectRect(&shown, handle, clientArea(context))) {
            marks.push_back({MarkShape::Handle, handle, {}});
        }
    };
    if (gob.kind == GobKind::Line) {
        const LineHandles handles = LineHandlesOf(context, gob);
        add(handles.first);
        add(handles.second);
        return;
    }
    RECT r = GobWindowRect(context, gob);
    InflateRect(&r, 1, 1);
    const auto [w, h] = context.handleSize;
    add({r.left - w, r.top - h, r.left, r.top});
    add({r.right, r.bottom, r.right + w, r.bottom + h});
    add({r.right, r.top - h, r.right + w, r.top});
    add({r.left - w, r.bottom, r.left, r.bottom + h});
}

// The same handles are equal lists, in whatever order the gobs were selected.
void sortByPlace(Marks& marks) {
    std::ranges::sort(marks, {}, [](const Mark& mark) {
        return std::tuple(mark.rect.top, mark.rect.left, mark.rect.bottom, mark.rect.right);
    });
}

Marks handlesOfSelection(KXDRAW_CONTEXT& context) {
    Marks marks;
    if (context.selection) {
        visitShown(context, *context.selection, {},
                   [&](const KXDRAW_GOB& gob) { addHandles(context, gob, marks); });
        sortByPlace(marks);
    }
    return marks;
}

MarkShape outlineShape(GobKind kind) {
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

void addOutline(const KXDRAW_CONTEXT& context, const KXDRAW_GOB& gob, Marks& marks) {
    const RECT window = ToWindow(context, MovedRect(gob, context.acceptedDeltas));
    const MarkShape shape = outlineShape(gob.kind);
    marks.push_back({shape, shape == MarkShape::Line ? window : Normalized(window), gob.corners});
}

Marks marksOfGesture(KXDRAW_CONTEXT& context) {
    Marks marks;
    if (context.lassoTimer) {
        marks.push_back({MarkShape::Box, Normalized(ToWindow(context, context.lasso)), {}});
    } else if (context.buttonDown && context.hotSection && context.hotSectionOrigin >= 0) {
        const RECT bar = SectionBarRect(context, *context.hotSection);
        marks.push_back(
            {MarkShape::BarFrame, {bar.left - 2, bar.top + 1, bar.right + 2, bar.bottom - 1}, {}});
    } else if (context.buttonDown && context.hotColumn && context.hotColumnOrigin >= 0) {
        const int x = WindowX(context, context.hotColumn->separator);
        const int bottom = ColumnLineBottom(context) + (context.sections.empty() ? 0 : context.barHeight());
        marks.push_back({MarkShape::SeparatorLine, {x, 0, x, bottom}, {}});
    } else if (context.outlineShown && context.dragged) {
        visitShown(context, *context.dragged, context.acceptedDeltas,
                   [&](const KXDRAW_GOB& gob) { addOutline(context, gob, marks); });
    }
    return marks;
}

void replace(const KXDRAW_CONTEXT& context, Marks& shown, Marks wanted) {
    if (wanted != shown) {
        drawOnWindow(context, {&shown, &wanted});
        shown = std::move(wanted);
    }
}

RECT areaOf(const Mark& mark) {
    RECT area = Normalized(mark.rect);
    InflateRect(&area, 1, 1);
    return area;
}

void refresh(const KXDRAW_CONTEXT& context, Marks& shown, Marks wanted) {
    if (wanted == shown) {
        return;
    }
    // To keep so many areas apart would cost more than to paint what lies between them.
    constexpr std::size_t kMany = 100;
    const bool together = shown.size() + wanted.size() > kMany;
    RECT all;
    for (const Marks* marks : {&shown, &wanted}) {
        for (const Mark& mark : *marks) {
            const RECT area = areaOf(mark);
            if (together) {
                UnionRect(&all, all, area);
            } else {
                InvalidateRect(context.window, &area, true);
            }
        }
    }
    if (together) {
        InvalidateRect(context.window, &all, true);
    }
    shown = std::move(wanted);
}

}  // namespace

LineHandles LineHandlesOf(const KXDRAW_CONTEXT& context, const KXDRAW_GOB& line) {
    const RECT ends = ToWindow(context, line.rect);
    const auto [w, h] = context.handleSize;
    const auto before = [&](int x, int y) { return RECT{x - w, y - h, x, y}; };
    const auto after = [&](int x, int y) { return RECT{x, y, x + w, y + h}; };
    if (ends.left <= ends.right) {
        return {before(ends.left, ends.top), after(ends.right, ends.bottom)};
    }
    return {after(ends.left, ends.top), before(ends.right, ends.bottom)};
}

void UpdateHandles(KXDRAW_CONTEXT& context) {
    replace(context, context.handles, handlesOfSelection(context));
}

void UpdateGesture(KXDRAW_CONTEXT& context) {
    replace(context, context.gesture, marksOfGesture(context));
}

void ShowMemberHandles(KXDRAW_CONTEXT& context, const KXDRAW_GOB& member) {
    Marks marks;
    addHandles(context, member, marks);
    if (!marks.empty()) {
        drawOnWindow(context, {&marks});
        context.handles.insert(context.handles.end(), marks.begin(), marks.end());
        sortByPlace(context.handles);
    }
}

void InvalidateStaleMarks(KXDRAW_CONTEXT& context) {
    refresh(context, context.handles, handlesOfSelection(context));
    refresh(context, context.gesture, marksOfGesture(context));
}

void DrawMarks(const KXDRAW_CONTEXT& context, HDC dc, const RECT& area) {
    MarkPen pen(dc);
    for (const Marks* marks : {&context.handles, &context.gesture}) {
        for (const Mark& mark : *marks) {
            if (RECT common; IntersectRect(&common, areaOf(mark), area)) {
                pen.draw(mark);
            }
        }
    }
}

MarksLifted::MarksLifted(KXDRAW_CONTEXT& context) : context_(context) {
    drawOnWindow(context, {&context.handles, &context.gesture});
    context.handles.clear();
    context.gesture.clear();
}

MarksLifted::~MarksLifted() {
    UpdateHandles(context_);
    UpdateGesture(context_);
}

}  // namespace surface
