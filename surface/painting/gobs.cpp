#include "surface/painting/gobs.h"

#include <algorithm>

#include "surface/geometry.h"

namespace surface {

void DrawGob(Canvas& canvas, KXDRAW_GOB& gob) {
    canvas.clipTo(gob.section);
    switch (gob.kind) {
        case GobKind::Arc:
        case GobKind::Chord:
        case GobKind::Ellipse:
        case GobKind::Pie:
        case GobKind::Rectangle:
        case GobKind::RoundRectangle:
            return DrawShape(canvas, gob);
        case GobKind::Bitmap:
            return DrawPicture(canvas, gob);
        case GobKind::Button:
            return DrawButton(canvas, gob);
        case GobKind::Checkbox:
            return DrawCheckbox(canvas, gob);
        case GobKind::Graph:
            return DrawGraph(canvas, gob);
        case GobKind::Group:
            return DrawGroup(canvas, gob);
        case GobKind::GroupBox:
            return DrawGroupBox(canvas, gob);
        case GobKind::Line:
            return DrawLine(canvas, gob);
        case GobKind::Ole:
            return DrawOle(canvas, gob);
        case GobKind::RadioButton:
            return DrawRadioButtons(canvas, gob);
        case GobKind::Report:
            return DrawReport(canvas, gob);
        case GobKind::Text:
            return DrawTextGob(canvas, gob);
    }
}

RECT DeviceRect(const Canvas& canvas, const KXDRAW_GOB& gob) {
    return OrderedRect(canvas.toDevice(gob.rect));
}

void DrawLabel(Canvas& canvas, const RECT& rect, std::string_view text, COLORREF color) {
    canvas.useFont(*canvas.context().defaultFont);
    canvas.useTextColor(color);
    canvas.drawText(text, rect, DT_CENTER | DT_VCENTER | DT_SINGLELINE | DT_NOPREFIX);
}

namespace {

// What stands for a control shows its place in outline mode even without a border.
template <auto Draw>
void DrawLook(Canvas& canvas, const KXDRAW_GOB& gob) {
    const RECT rect = DeviceRect(canvas, gob);
    if (canvas.view().outlines && !gob.border && gob.userData && !canvas.printing())
        DrawOutlineFrame(canvas, {.rect = rect});
    Draw(canvas, gob, rect);
}

Shape ShapeOf(GobKind kind) {
    switch (kind) {
        case GobKind::Arc:
            return Shape::Arc;
        case GobKind::Chord:
            return Shape::Chord;
        case GobKind::Pie:
            return Shape::Pie;
        case GobKind::Ellipse:
            return Shape::Ellipse;
        case GobKind::RoundRectangle:
            return Shape::RoundRectangle;
        default:
            return Shape::Rectangle;
    }
}

}  // namespace

void DrawShape(Canvas& canvas, KXDRAW_GOB& gob) {
    looks::DrawShape(canvas, gob, ShapeOf(gob.kind), DeviceRect(canvas, gob));
}

void DrawLine(Canvas& canvas, KXDRAW_GOB& gob) {
    looks::DrawLine(canvas, gob, canvas.toDevice(gob.rect));
}

void DrawTextGob(Canvas& canvas, KXDRAW_GOB& gob) {
    DrawLook<DrawTextBox>(canvas, gob);
}

void DrawGroupBox(Canvas& canvas, KXDRAW_GOB& gob) {
    DrawGroupFrame(canvas, gob, DeviceRect(canvas, gob));
}

void DrawCheckbox(Canvas& canvas, KXDRAW_GOB& gob) {
    DrawLook<DrawCheck>(canvas, gob);
}

void DrawRadioButtons(Canvas& canvas, KXDRAW_GOB& gob) {
    if (!gob.items.empty()) DrawLook<DrawRadios>(canvas, gob);
}

// Members decide for themselves which layer they lie on; on paper they all appear with their group.
void DrawGroup(Canvas& canvas, KXDRAW_GOB& gob) {
    const bool placed = gob.section || gob.layer != Layer::Bands;
    if (canvas.context().outlineMode && placed && !canvas.printing())
        DrawOutlineFrame(canvas, {.rect = DeviceRect(canvas, gob)});
    for (KXDRAW_GOB* member = gob.firstMember; member; member = member->next)
        if (canvas.printing() || member->layer == canvas.pass) DrawGob(canvas, *member);
}

}  // namespace surface
