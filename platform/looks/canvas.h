// What looks are drawn on: a window or a printer page. It knows the way from layout pixels to the device,
// and keeps in mind what is selected, so that drawing code asks for what it needs and restores nothing.
#pragma once

#include <map>
#include <memory>

#include "looks/attribute.h"
#include "win32/owned.h"

namespace looks {

// Beside the flags of DrawText: words are spread from edge to edge.
constexpr UINT kJustifiedText = 0x1000;

// Whether something with this background covers what lies behind it.
inline bool IsOpaque(const KXDRAW_ATTR& background) {
    return background.background.mode == OPAQUE && !(background.background.color & COLORNUMBER_TRANSPARENT);
}

// How a layout is looked at.
struct View {
    int zoom = 0;  // percent; 0: not zoomed
    int dpiY = 96;
    DWORD ground = COLORNUMBER_WINDOW;  // behind everything
    bool outlines = false;              // every place shows, also without a border
    bool running = false;               // with rows, also on paper: fields look like those of dialogs
    bool ofPaper = false;               // a picture of it, on the screen

    // The factor by which a zoomed font grows.
    double fontScale(const KXDRAW_ATTR& font) const;
};
// The colour of lines that only help to lay out: faint, but to be seen on the ground.
COLORREF GuideColor(const View& view);

// Borders lie outside what they surround; no style reaches further than this, unzoomed.
constexpr int kWidestBorder = 8;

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
    Canvas(const View& view, HDC dc, Device device, AxisScale x, AxisScale y, const RECT& area);
    ~Canvas();
    Canvas(const Canvas&) = delete;
    Canvas& operator=(const Canvas&) = delete;

    const View& view() const { return view_; }
    HDC dc() const { return dc_; }
    bool printing() const { return device_ == Device::Printer; }
    bool showsPaper() const { return printing() || view_.ofPaper; }
    const RECT& area() const { return area_; }

    // ---- Places ----
    const AxisScale& x() const { return x_; }
    const AxisScale& y() const { return y_; }
    POINT toDevice(POINT layout) const;
    RECT toDevice(const RECT& layout) const;
    // Whatever shows in the drawn area with its border lies here, in layout pixels.
    RECT layoutArea() const;

    // Keeps what is drawn next inside the rectangle.
    void clipTo(const RECT& rect);
    const RECT& clipped() const { return clip_; }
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
    win32::Owned<HGDIOBJ>& deviceObject(KXDRAW_ATTR& attribute) const;

    View view_;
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

    std::map<COLORREF, win32::Owned<HPEN>> pens_;
    std::map<COLORREF, win32::Owned<HBRUSH>> brushes_;
};

}  // namespace looks
