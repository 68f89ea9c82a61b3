// What gobs are drawn on: it knows their surface and keeps them inside their bands.
#pragma once

#include <memory>

#include "surface/context.h"

namespace surface {

View ViewOf(const KXDRAW_CONTEXT& context);

class Canvas : public looks::Canvas {
  public:
    // The whole of `area` (device pixels) is drawn anew.
    Canvas(KXDRAW_CONTEXT& context, HDC dc, Device device, AxisScale x, AxisScale y, const RECT& area);

    KXDRAW_CONTEXT& context() const { return context_; }
    // Which layer is being drawn: members of groups may lie on different ones.
    Layer pass = Layer::Bands;

    // Keeps what is drawn next inside the band; null: inside the whole area.
    void clipTo(const KXDRAW_SECTION* section);

  private:
    KXDRAW_CONTEXT& context_;
};

// For the window at its current zoom and scroll position.
std::unique_ptr<Canvas> ScreenCanvas(KXDRAW_CONTEXT& context, HDC dc, const RECT& area);

}  // namespace surface
