// The text of a design on paper: it belongs to no row.
#include <algorithm>

#include "control/control.h"
#include "control/layout/draw.h"
#include "control/layout/measuring.h"
#include "control/richtext/text_layout.h"

namespace control {
namespace {

bool BeginsLine(const Placed& placed) {
    return !placed.item || placed.item->beginsPage;
}

class TextPages {
  public:
    TextPages(HDC printer, std::vector<Placed> placed) : printer_(printer), placed_(std::move(placed)) {}

    bool print(const std::function<int()>& newPage) {
        for (auto next = placed_.begin(); next != placed_.end();) {
            const int taken = newPage();
            if (taken < 0) return false;
            next = printPage(next, taken);
        }
        return true;
    }

  private:
    using Place = std::vector<Placed>::iterator;

    // A line that is higher than the page is cut off.
    Place printPage(Place line, int taken) {
        const int top = line->rect.top;
        const looks::AxisScale down{dpi_.cy, layout_.cy, taken};
        looks::Canvas canvas({.dpiY = layout_.cy}, printer_, looks::Canvas::Device::Printer,
                             {dpi_.cx, layout_.cx, 0}, {dpi_.cy, layout_.cy, taken - down.length(top)},
                             {0, 0, paper_.cx, paper_.cy});
        const int bottom = top + down.layoutAt(paper_.cy);
        for (bool isFirst = true; line != placed_.end(); isFirst = false) {
            const Place end = std::find_if(std::next(line), placed_.end(), BeginsLine);
            const auto fits = [&](const Placed& one) { return one.rect.bottom <= bottom; };
            if (!isFirst && ((line->item && line->item->beginsPage) || !std::all_of(line, end, fits))) break;
            for (; line != end; ++line)
                if (line->item) Draw(canvas, *line, pictures_);
        }
        return line;
    }

    HDC printer_;
    std::vector<Placed> placed_;
    Pictures pictures_{};
    SIZE layout_ = ScreenResolution();
    SIZE dpi_{GetDeviceCaps(printer_, LOGPIXELSX), GetDeviceCaps(printer_, LOGPIXELSY)};
    SIZE paper_{GetDeviceCaps(printer_, HORZRES), GetDeviceCaps(printer_, VERTRES)};
};

}  // namespace
}  // namespace control

bool zvePrintRichText(const ZVE_OBJECT& object, const richtext::Document& text, HDC printer,
                      const std::function<int()>& newPage) {
    using namespace control;
    looks::AttributeSet attributes;
    LineMaker lines(object, attributes);
    const int width =
        MulDiv(GetDeviceCaps(printer, HORZRES), ScreenResolution().cx, GetDeviceCaps(printer, LOGPIXELSX));
    LineMaker::Text shown(lines, Share(std::make_shared<const richtext::Document>(text)), width);
    shown.layOut(Measuring());
    std::vector<Placed> placed;
    shown.place({}, {}, placed);
    return TextPages(printer, std::move(placed)).print(newPage);
}
