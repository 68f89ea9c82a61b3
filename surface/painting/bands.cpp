#include "surface/painting/bands.h"

#include <algorithm>

#include "surface/geometry.h"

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
class PaperBarFont {
  public:
    explicit PaperBarFont(const Canvas& canvas) {
        LOGFONT font;
        font.lfHeight = canvas.y().length(kBarHeight - 4);
        font.lfWeight = 1000;
        font.lfPitchAndFamily = 2;
        font.lfQuality = 2;
        font.lfFaceName = "Courier";
        font_ = kxvmFontCreate(font);
    }
    ~PaperBarFont() { DeleteObject(font_); }
    PaperBarFont(const PaperBarFont&) = delete;
    PaperBarFont& operator=(const PaperBarFont&) = delete;
    HFONT get() const { return font_; }

  private:
    HFONT font_;
};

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
    const PaperBarFont font(canvas);
    for (const KXDRAW_SECTION* section : canvas.context().sections) {
        const RECT bar{left, canvas.y().position(section->boundary), right,
                       canvas.y().position(section->boundary + kBarHeight)};
        if (canvas.visible(bar)) {
            canvas.frame(bar, kBlack);
            canvas.useFont(font.get());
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

// ---- Grid dots ----

namespace {

// One line of dots, laid over what is already drawn.
class DotLine {
  public:
    DotLine(Canvas& canvas, int left, int right, int firstDot, int step)
        : canvas_(canvas), left_(left), width_(right - left), dc_(CreateCompatibleDC(canvas.dc())) {
        bitmap_ = CreateCompatibleBitmap(canvas.dc(), width_, 1);
        before_ = SelectObject(dc_, bitmap_);
        PatBlt(dc_, 0, 0, width_, 1, PATCOPY);
        for (int x = firstDot; x < right; x += step) SetPixel(dc_, x - left, 0, kBlack);
    }
    ~DotLine() {
        SelectObject(dc_, before_);
        DeleteObject(bitmap_);
        DeleteDC(dc_);
    }
    DotLine(const DotLine&) = delete;
    DotLine& operator=(const DotLine&) = delete;

    void drawAt(int y) const { BitBlt(canvas_.dc(), left_, y, width_, 1, dc_, 0, 0, SRCAND); }

  private:
    Canvas& canvas_;
    int left_;
    int width_;
    HDC dc_;
    HBITMAP bitmap_;
    HBITMAP before_;
};

// The first multiple of the step, but not 0 itself, that is not below the value.
int FirstStep(int value, int step) {
    return std::max((value + step - 1) / step, 1) * step;
}

}  // namespace

void DrawGridDots(Canvas& canvas) {
    const KXDRAW_CONTEXT& context = canvas.context();
    RECT area = canvas.area();
    if (context.label) {
        area.right = std::min(area.right, canvas.x().position(context.label->width));
        area.bottom = std::min(area.bottom, canvas.y().position(context.label->height));
    }
    if (IsRectEmpty(area)) return;
    const POINT from = ToLayout(context, {area.left, area.top});
    const int firstDot = canvas.x().position(FirstStep(from.x, context.grid.cx));
    const DotLine dots(canvas, area.left, area.right, firstDot, context.grid.cx);
    int top = 0;
    for (const KXDRAW_SECTION* section : context.sections) {
        const int first = top + FirstStep(from.y - top, context.grid.cy);
        for (int y = first; y < section->boundary && canvas.y().position(y) < area.bottom;
             y += context.grid.cy)
            dots.drawAt(canvas.y().position(y));
        top = section->boundary + context.barHeight();
    }
}

// ---- Lines between grid columns ----

namespace {

bool HasNumberedHeaders(const KXDRAW_CONTEXT& context) {
    return !context.sections.empty() && context.sections.front()->barText.find('[') != std::string::npos;
}

bool IsSpanned(KXDRAW_CONTEXT& context, const KXDRAW_SECTION& section, int separator) {
    const int x = WindowX(context, separator);
    const RECT strip{separator, SectionTop(context, section), separator, section.boundary};
    return std::ranges::any_of(context.index.find(strip), [&](const KXDRAW_GOB* gob) {
        const RECT rect = GobWindowRect(context, *gob);
        return gob->section == &section && rect.left + 2 < x && rect.right > x + 1;
    });
}

// Headers that stand over several columns interrupt the line between them.
void DrawSplitLine(Canvas& canvas, KXDRAW_COLUMN& column, COLORREF color) {
    KXDRAW_CONTEXT& context = canvas.context();
    const int x = canvas.x().position(column.separator);
    const int end = ColumnLineBottom(context);
    int top = 0;
    for (const KXDRAW_SECTION* section : context.sections) {
        const int bottom = std::min(SectionBarRect(context, *section).bottom, end);
        const bool first = section == context.sections.front() || &column == context.columns.front();
        if (!first && IsSpanned(context, *section, column.separator))
            column.split = 1;
        else
            canvas.line({x, top}, {x, bottom}, color);
        top = bottom;
    }
    canvas.line({x, top}, {x, end}, color);
}

}  // namespace

void DrawColumnLines(Canvas& canvas) {
    KXDRAW_CONTEXT& context = canvas.context();
    const bool split = HasNumberedHeaders(context);
    const int bottom = ColumnLineBottom(context);
    const COLORREF color = GuideColor(canvas.view());
    for (KXDRAW_COLUMN* column : context.columns) {
        const int x = canvas.x().position(column->separator);
        if (!canvas.visible({x - 1, 0, x + 2, bottom})) continue;
        if (split)
            DrawSplitLine(canvas, *column, color);
        else
            canvas.line({x, 0}, {x, bottom}, color);
    }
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
