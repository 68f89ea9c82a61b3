#include "painter/views/rulers.h"

#include "looks/looks.h"
#include "painter/load/client_area.h"
#include "runtime/runtime.h"
#include "win32/owned.h"

namespace {

constexpr int kRulerLengthInches = 50;
constexpr int kStripHeight = 2;

struct Scale {
    bool metric;
    int ticks;  // in the whole ruler
    int labelled;
};
constexpr Scale kMetric = {true, 1270, 10};
constexpr Scale kInches = {false, 800, 16};

Scale ScaleOf(const PZV_PAINTER& painter) {
    return looks::HasMetricRulers(painter.object ? painter.object->units : 0) ? kMetric : kInches;
}

class Rulers {
  public:
    Rulers(const PZV_PAINTER& painter, HDC dc)
        : painter_(painter),
          dc_(dc),
          size_(pzvRulerSize(painter)),
          scale_(ScaleOf(painter)),
          zoom_(kxDrawZoom(painter.surface, 0)) {
        kxDrawGetScrollPositions(painter.surface, &scroll_.x, &scroll_.y);
        if (painter.style() == PZV_STYLE::LABEL) kxDrawLabelGetOffsets(painter.surface, &label_.x, &label_.y);
    }

    void paint() {
        const HBRUSH face = GetSysColorBrush(COLOR_BTNFACE);
        FillRect(dc_, {0, 0, painter_.clientWidth, size_.cy}, face);
        FillRect(dc_, {0, 0, size_.cx, painter_.clientHeight}, face);
        LOGFONT description;
        description.lfFaceName = "Arial";
        description.lfHeight = -(7 * painter_.dpiY) / 72;
        const win32::Selected font(dc_, win32::Owned(kxvmFontCreate(description)));
        SelectObject(dc_, GetStockObject(StockPen::Black));
        SetBkMode(dc_, TRANSPARENT);
        paintTop();
        paintLeft();
    }

  private:
    int zoomed(int pixels) const { return pixels * zoom_ / 100; }
    int offset(int tick, int dpi) const {
        return zoomed(
            static_cast<int>(static_cast<long long>(dpi) * kRulerLengthInches * tick / scale_.ticks));
    }
    std::string labelOf(int tick) const {
        return tick && tick % scale_.labelled == 0 ? std::to_string(tick / scale_.labelled) : std::string();
    }

    void paintTop() {
        for (int tick = 0; tick <= scale_.ticks; ++tick) {
            const int x = size_.cx + label_.x - scroll_.x + offset(tick, painter_.dpiX);
            if (x > painter_.clientWidth) return;
            if (x < size_.cx) continue;
            const int length = pzvRulerTickLength(size_.cy, tick, scale_.metric);
            MoveToEx(dc_, x, size_.cy, nullptr);
            LineTo(dc_, x, size_.cy - length);
            RECT room = {x - 40, size_.cy - length, x - 1, size_.cy};
            DrawText(dc_, labelOf(tick), &room, DT_RIGHT | DT_SINGLELINE | DT_NOCLIP | DT_NOPREFIX);
        }
    }

    // Measures start anew in every band.
    void paintLeft() {
        const HWND surface = painter_.surface;
        const int bar = zoomed(kxDrawGetLYtoPY(surface, kxDrawGetSectionBarHeight(surface)));
        int top = size_.cy + label_.y + 1;
        // A graph fills the view, whatever bands it has.
        if (painter_.style() == PZV_STYLE::GRAPH) return paintBand(top - scroll_.y, painter_.clientHeight);
        for (HSECTION band = kxDrawGetSectionFirst(surface); band;
             band = kxDrawGetSectionNext(surface, band)) {
            paintBand(top - scroll_.y,
                      zoomed(kxDrawGetLYtoPY(surface, kxDrawGetSectionHeight(surface, band))));
            top = size_.cy + label_.y + bar +
                  zoomed(kxDrawGetLYtoPY(surface, kxDrawGetSectionPos(surface, band)));
        }
    }

    void paintBand(int top, int height) {
        if (height <= 0) return;
        for (int tick = 0; tick <= scale_.ticks; ++tick) {
            const int y = top + offset(tick, painter_.dpiY);
            if (y > top + height || y > painter_.clientHeight) return;
            if (y < size_.cy) continue;
            const int length = pzvRulerTickLength(size_.cx, tick, scale_.metric);
            MoveToEx(dc_, size_.cx, y, nullptr);
            LineTo(dc_, size_.cx - length, y);
            RECT room = {size_.cx - length, y - 20, size_.cx, y};
            DrawText(dc_, labelOf(tick), &room, DT_BOTTOM | DT_SINGLELINE | DT_NOCLIP | DT_NOPREFIX);
        }
    }

    const PZV_PAINTER& painter_;
    HDC dc_;
    SIZE size_;
    Scale scale_;
    int zoom_;
    POINT scroll_;
    POINT label_;
};

}  // namespace

int pzvRulerTickLength(int thickness, int tick, bool metric) {
    struct Step {
        int every;
        int sixteenths;  // of three quarters of the ruler
    };
    constexpr Step kMetricSteps[] = {{5, 12}, {1, 6}};
    constexpr Step kInchSteps[] = {{8, 15}, {4, 12}, {2, 9}, {1, 6}};
    if (tick % (metric ? kMetric.labelled : kInches.labelled) == 0) return 7 * thickness / 8;
    for (const Step& step : metric ? std::span<const Step>(kMetricSteps) : std::span<const Step>(kInchSteps))
        if (tick % step.every == 0) return step.sixteenths * (3 * thickness / 4) / 16;
    return 0;
}

// One copy of a finished picture, so that nothing flickers while the surface scrolls.
void pzvPaintDesignView(const PZV_PAINTER& painter) {
    const win32::Painting window(painter.designWindow);
    const win32::Owned dc(CreateCompatibleDC(window));
    const win32::Selected bitmap(
        dc, win32::Owned(CreateCompatibleBitmap(window, painter.clientWidth, painter.clientHeight)));
    FillRect(dc, {0, 0, painter.clientWidth, kStripHeight}, GetSysColorBrush(COLOR_BTNFACE));
    if (pzvRulerSize(painter).cx) Rulers(painter, dc).paint();
    BitBlt(window, 0, 0, painter.clientWidth, painter.clientHeight, dc, 0, 0, SRCCOPY);
}

void pzvInvalidateRulers(const PZV_PAINTER& painter, PZV_RULER ruler) {
    const SIZE size = pzvRulerSize(painter);
    if (!size.cx) return;
    const RECT strip = ruler == PZV_RULER::TOP ? RECT{size.cx, 0, painter.clientWidth, size.cy}
                                               : RECT{0, 0, size.cx, painter.clientHeight};
    InvalidateRect(painter.designWindow, &strip, false);
    UpdateWindow(painter.designWindow);
}
