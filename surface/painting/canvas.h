// What gobs are drawn on: the window or a printer page. It knows the way from layout pixels to the device,
// and keeps in mind what is selected, so that drawing code asks for what it needs and restores nothing.
#pragma once

#include <map>
#include <memory>

#include "surface/context.h"

namespace surface {

// Beside the flags of DrawText: words are spread from edge to edge.
constexpr UINT kJustifiedText = 0x1000;

// Whether a gob with this background covers what lies behind it.
inline bool IsOpaque(const KXDRAW_ATTR& background) {
    return background.background.mode == OPAQUE && !(background.background.color & COLORNUMBER_TRANSPARENT);
}

// Of the lines that only help to lay out: faint, but to be seen on the surface's background.
COLORREF GuideColor(const KXDRAW_CONTEXT& context);

// device = layout * numerator / denominator + offset
struct AxisScale {
    int numerator = 1;
    int denominator = 1;
    int offset = 0;
    int length(int layout) const;
    int position(int layout) const;
    int layoutAt(int position) const;
};

class Canvas {
  public:
    enum class Device { Screen, Printer };

    // The whole of `area` (device pixels) is drawn anew.
    Canvas(KXDRAW_CONTEXT& context, HDC dc, Device device, AxisScale x, AxisScale y, const RECT& area);
    ~Canvas();
    Canvas(const Canvas&) = delete;
    Canvas& operator=(const Canvas&) = delete;

    KXDRAW_CONTEXT& context() const { return context_; }
    HDC dc() const { return dc_; }
    bool printing() const { return device_ == Device::Printer; }
    const RECT& area() const { return area_; }
    // Which layer is being drawn: members of groups may lie on different ones.
    Layer pass = Layer::Bands;

    // ---- Places ----
    const AxisScale& x() const { return x_; }
    const AxisScale& y() const { return y_; }
    POINT toDevice(POINT layout) const;
    RECT toDevice(const RECT& layout) const;
    // Whatever shows in the drawn area with its border lies here, in layout pixels.
    RECT layoutArea() const;

    // Keeps what is drawn next inside the band; null: inside the whole area.
    void clipTo(const KXDRAW_SECTION* section);
    bool visible(const RECT& rect) const;

    // ---- What is selected ----
    void usePen(KXDRAW_ATTR& pen);
    void usePen(COLORREF color);  // a thin line
    void useNoPen();
    void useBrush(KXDRAW_ATTR& brush);
    void useBrush(COLORREF color);
    void useNoBrush();
    void useBackground(const KXDRAW_ATTR& background);
    const TEXTMETRIC& useFont(KXDRAW_ATTR& font);
    void useFont(HFONT font);
    void useTextColor(COLORREF color);
    void useTransparentMode();

    // ---- Drawing ----
    // Right and bottom of the rectangle stay free, as everywhere.
    void fill(const RECT& rect, COLORREF color);
    // A thin outline; whatever it holds stays.
    void frame(const RECT& rect, COLORREF color);
    // The same around what was filled or will be: no gap on any display.
    void frameAround(const RECT& rect, COLORREF color);
    void line(POINT from, POINT to, COLORREF color);
    void drawText(std::string_view text, RECT rect, UINT format);

    // Hands the context to code that selects what it likes.
    template <class Drawing>
    auto lend(const Drawing& draw) {
        struct Loan {
            HDC dc;
            int saved;
            ~Loan() { RestoreDC(dc, saved); }
        } loan{dc_, SaveDC(dc_)};
        return draw();
    }

  private:
    HBRUSH brushOf(COLORREF color);
    void select(HPEN pen);
    void select(HBRUSH brush);
    void useMode(int mode);
    void clip(const RECT& rect);
    HGDIOBJ& deviceObject(KXDRAW_ATTR& attribute) const;

    KXDRAW_CONTEXT& context_;
    HDC dc_;
    Device device_;
    AxisScale x_;
    AxisScale y_;
    RECT area_;
    RECT clip_;
    int saved_;

    HPEN pen_ = nullptr;
    HBRUSH brush_ = nullptr;
    HFONT font_ = nullptr;
    int mode_ = 0;
    COLORREF textColor_ = ~COLORREF{0};
    TEXTMETRIC metrics_;

    std::map<COLORREF, HPEN> pens_;
    std::map<COLORREF, HBRUSH> brushes_;
};

// For the window at its current zoom and scroll position.
std::unique_ptr<Canvas> ScreenCanvas(KXDRAW_CONTEXT& context, HDC dc, const RECT& area);

}  // namespace surface
