// Backgrounds, brushes, fonts and pens of one layout, each made once.
#pragma once

#include <deque>

#include "looks/attribute.h"

namespace looks {

class AttributeSet {
  public:
    KXDRAW_ATTR* background(const BackgroundLook& look);
    KXDRAW_ATTR* brush(const BrushLook& look);
    KXDRAW_ATTR* font(const FontLook& look);
    KXDRAW_ATTR* pen(const PenLook& look);

    // To be called after another zoom, and after printing.
    void dropScreenObjects();
    void dropPrinterObjects();

  private:
    template <class Look>
    KXDRAW_ATTR* find(AttributeKind kind, Look KXDRAW_ATTR::*member, const Look& look);

    std::deque<KXDRAW_ATTR> attributes_;
};

}  // namespace looks
