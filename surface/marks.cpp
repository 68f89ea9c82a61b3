#include "surface/marks.h"

#include <algorithm>

#include "surface/geometry.h"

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

void addHandles(const KXDRAW_CONTEXT& context, const KXDRAW_GOB& gob, Marks& marks) {
    if (gob.kind == GobKind::Line) {
        const LineHandles handles = LineHandlesOf(context, gob);
        marks.push_back({MarkShape::Handle, handles.first, {}});
        marks.push_back({MarkShape::Handle, handles.second, {}});
        return;
    }
    if (gob.memberHandles) {
        for (const KXDRAW_GOB* member = gob.firstMember; member; member = member->next) {
            addHandles(context, *member, marks);
        }
        return;
    }
    RECT r = GobWindowRect(context, gob);
    InflateRect(&r, 1, 1);
    const auto [w, h] = context.handleSize;
    marks.push_back({MarkShape::Handle, {r.left - w, r.top - h, r.left, r.top}, {}});
    marks.push_back({MarkShape::Handle, {r.right, r.bottom, r.right + w, r.bottom + h}, {}});
    marks.push_back({MarkShape::Handle, {r.right, r.top - h, r.right + w, r.top}, {}});
    marks.push_back({MarkShape::Handle, {r.left - w, r.bottom, r.left, r.bottom + h}, {}});
}

Marks handlesOfSelection(const KXDRAW_CONTEXT& context) {
    Marks marks;
    if (context.selection) {
        addHandles(context, *context.selection, marks);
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
    if (gob.memberHandles) {
        for (const KXDRAW_GOB* member = gob.firstMember; member; member = member->next) {
            addOutline(context, *member, marks);
        }
        return;
    }
    const Deltas& moved = context.acceptedDeltas;
    const RECT window = ToWindow(context, {gob.rect.left - moved.left, gob.rect.top - moved.top,
                                           gob.rect.right - moved.right, gob.rect.bottom - moved.bottom});
    const MarkShape shape = outlineShape(gob.kind);
    marks.push_back({shape, shape == MarkShape::Line ? window : Normalized(window), gob.corners});
}

Marks marksOfGesture(const KXDRAW_CONTEXT& context) {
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
    } else if (context.outlineShown && context.selection) {
        addOutline(context, *context.selection, marks);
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
    for (const Marks* marks : {&shown, &wanted}) {
        for (const Mark& mark : *marks) {
            const RECT area = areaOf(mark);
            InvalidateRect(context.window, &area, true);
        }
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
    drawOnWindow(context, {&marks});
    context.handles.insert(context.handles.end(), marks.begin(), marks.end());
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
