#include "surface/painting/bands.h"

#include <algorithm>

#include "surface/geometry.h"
#include "win32/owned.h"

namespace surface {
namespace {

constexpr COLORREF kBlack = RGB(0, 0, 0);

// An arrow that points at the band the bar belongs to.
void DrawUpArrow(Canvas& canvas, int x, const RECT& bar, int unit) {
    const int head = std::max(unit / 2, 1);
    const int margin = canvas.y().length(4);
    const int top = bar.top + margin;
    if (bar.bottom - margin <= top + head) return;  // of a zoomed-out bar there is nothing left for it
    const POINT points[] = {
        {x, bar.bottom - margin}, {x, top}, {x - head, top + head}, {x + head, top + head}, {x, top}};
    canvas.usePen(kBlack);
    canvas.useBrush(kBlack);
    Polygon(canvas.dc(), points, static_cast<int>(std::size(points)));
}

void DrawBarText(Canvas& canvas, const RECT& bar, const std::string& text) {
    canvas.useTextColor(kBlack);
    canvas.drawText(text, bar, DT_SINGLELINE | DT_VCENTER);
    const int unit = GetTextExtent(canvas.dc(), " ").cx;
    DrawUpArrow(canvas, bar.left + GetTextExtent(canvas.dc(), text).cx + unit, bar, unit);
}

void DrawBar(Canvas& canvas, const RECT& bar, const std::string& text) {
    if (!canvas.visible(bar)) return;
    canvas.usePen(kBlack);
    canvas.useBrush(GetSysColor(COLOR_BTNFACE));
    Rectangle(canvas.dc(), bar.left - 2, bar.top + 1, bar.right + 2, bar.bottom - 1);
    canvas.useFont(*canvas.context().defaultFont);
    DrawBarText(canvas, bar, text);
}

// On paper a bar is an empty box as wide as the layout, with letters that fill it.
win32::Owned<HFONT> PaperBarFont(const Canvas& canvas) {
    LOGFONT font;
    font.lfHeight = canvas.y().length(kBarHeight - 4);
    font.lfWeight = 1000;
    font.lfPitchAndFamily = 2;
    font.lfQuality = 2;
    font.lfFaceName = "Courier";
    return win32::Owned(kxvmFontCreate(font));
}

}  // namespace

void DrawBandAreas(Canvas& canvas, int left, int right) {
    const KXDRAW_CONTEXT& context = canvas.context();
    int top = 0;
    for (const KXDRAW_SECTION* section : context.sections) {
        if (!(section->color & COLORNUMBER_TRANSPARENT)) {
            const RECT area{left, canvas.y().position(top) - 1, right,
                            canvas.y().position(section->boundary) + 2};
            canvas.fill(area, kxvmColorTranslate(section->color));
        }
        top = section->boundary + context.barHeight();
    }
}

void DrawBandBars(Canvas& canvas) {
    for (const KXDRAW_SECTION* section : canvas.context().sections)
        DrawBar(canvas, SectionBarRect(canvas.context(), *section), section->barText);
}

void PrintBandBars(Canvas& canvas, int left, int right) {
    const auto font = PaperBarFont(canvas);
    for (const KXDRAW_SECTION* section : canvas.context().sections) {
        const RECT bar{left, canvas.y().position(section->boundary), right,
                       canvas.y().position(section->boundary + kBarHeight)};
        if (canvas.visible(bar)) {
            canvas.frame(bar, kBlack);
            canvas.useFont(font);
            DrawBarText(canvas, bar, section->barText);
        }
    }
    canvas.useFont(GetStockObject(StockFont::AnsiVariable));
}

void DrawRichTextBars(Canvas& canvas) {
    const KXDRAW_RTEBANDS& bands = *canvas.context().richTextBands;
    if (!bands.header.text.empty()) {
        DrawBar(canvas, bands.header.rect, bands.header.text);
        DrawBar(canvas, bands.footer.rect, bands.footer.text);
    }
    DrawBar(canvas, bands.detail.rect, bands.detail.text);
}

void DrawLabelFrame(Canvas& canvas) {
    const LabelShape& label = *canvas.context().label;
    const RECT rect = canvas.toDevice(RECT{0, 0, label.width, label.height});
    if (!canvas.visible(rect)) return;
    canvas.usePen(kBlack);
    canvas.useNoBrush();
    const auto& [left, top, right, bottom] = rect;
    if (label.shape == GobKind::Ellipse) {
        Ellipse(canvas.dc(), left, top, right, bottom);
    } else if (label.shape == GobKind::RoundRectangle) {
        RoundRect(canvas.dc(), left, top, right, bottom, canvas.x().length(label.corners.cx),
                  canvas.y().length(label.corners.cy));
    } else {
        Rectangle(canvas.dc(), left, top, right, bottom);
    }
}

}  // namespace surface
