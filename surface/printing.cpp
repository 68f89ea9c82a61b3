// Printing the layout: as many pages as it takes, down first, then across.
#include <algorithm>

#include "surface/geometry.h"
#include "surface/painting/bands.h"
#include "surface/painting/gobs.h"

namespace surface {
namespace {

class PrintJob {
  public:
    PrintJob(KXDRAW_CONTEXT& context, HDC printer, HWND abortDialog, const std::function<int()>& header)
        : context_(context), dc_(printer), abortDialog_(abortDialog), header_(header) {
        dpi_ = {GetDeviceCaps(printer, LOGPIXELSX), GetDeviceCaps(printer, LOGPIXELSY)};
        page_ = {GetDeviceCaps(printer, HORZRES), GetDeviceCaps(printer, VERTRES)};
        // What was moved back leaves no empty pages behind.
        const RECT bounds = context.firstGob ? BoundsOf(context.firstGob) : RECT{};
        layout_ = {deviceX(std::max(bounds.right, 0)) + dpi_.cx / 3,
                   deviceY(layoutBottom(bounds)) + dpi_.cy / 2};
        if (layout_.cx <= page_.cx) leftOffset_ = (page_.cx - layout_.cx) / 2;
        if (dpi_.cy + layout_.cy <= page_.cy) topMargin_ = dpi_.cy / 4;
        dropPrinterObjects();
    }
    ~PrintJob() { dropPrinterObjects(); }
    PrintJob(const PrintJob&) = delete;
    PrintJob& operator=(const PrintJob&) = delete;

    // False when it was stopped before the end.
    bool run() {
        for (int x = 0; x < layout_.cx; x += page_.cx) {
            // The header of the first page pushes the layout down, and may make one more page of it.
            for (int y = 0; y < layout_.cy + topMargin_; y += page_.cy - headerHeight_)
                if (!printPage({x, y})) return false;
        }
        return true;
    }

  private:
    int deviceX(int pixels) const { return scaled(pixels, dpi_.cx, context_.dpiX); }
    int deviceY(int pixels) const { return scaled(pixels, dpi_.cy, context_.dpiY); }
    static int scaled(int value, int numerator, int denominator) {
        return AxisScale{numerator, denominator, 0}.length(value);
    }

    int layoutBottom(const RECT& bounds) const {
        if (!context_.sections.empty()) return context_.sections.back()->boundary + context_.barHeight();
        return bounds.bottom > 0 ? bounds.bottom : context_.scrollRange.cy;
    }

    void dropPrinterObjects() {
        context_.attributes.forEach([](KXDRAW_ATTR& attribute) { attribute.printerObject = {}; });
    }

    // Lets the abort dialog and the program answer while a page is being printed.
    bool goesOn() const {
        PumpMessages();
        return context_.window && (!abortDialog_ || IsWindow(abortDialog_));
    }

    bool printPage(POINT offset) {
        if (!goesOn() || StartPage(dc_) < 0) return false;
        const int header = header_ ? std::clamp(header_(), 0, page_.cy / 2) : 0;
        if (offset == POINT{}) topMargin_ += header;
        // Beside the first page it stands in the margin.
        headerHeight_ = offset.y ? header : 0;
        return printLayout(offset) && EndPage(dc_) >= 0 && goesOn();
    }

    bool printLayout(POINT offset) {
        const AxisScale x{dpi_.cx, context_.dpiX, leftOffset_ - offset.x};
        const AxisScale y{dpi_.cy, context_.dpiY, topMargin_ + headerHeight_ - offset.y};
        Canvas canvas(context_, dc_, Canvas::Device::Printer, x, y, {0, headerHeight_, page_.cx, page_.cy});
        const bool plain = !context_.label && !context_.singleObject();
        if (!printLayer(canvas, Layer::Background)) return false;
        if (plain) {
            // Light texts on a dark band would be lost on white paper.
            DrawBandAreas(canvas, x.offset, x.offset + layout_.cx);
            canvas.frame({x.offset, y.offset, x.offset + layout_.cx, y.offset + layout_.cy}, RGB(0, 0, 0));
        }
        if (!printLayer(canvas, Layer::Bands)) return false;
        if (context_.label)
            DrawLabelFrame(canvas);
        else if (plain)
            PrintBandBars(canvas, x.offset - 1, x.offset + layout_.cx);
        return printLayer(canvas, Layer::Foreground);
    }

    // Group boxes first, so that the others lie on top of them.
    bool printLayer(Canvas& canvas, Layer layer) {
        canvas.pass = layer;
        const bool printed = printGobs(canvas, layer, true) && printGobs(canvas, layer, false);
        canvas.clipTo(nullptr);
        return printed;
    }

    // The handles are gathered first: messages are handled between two gobs and may take some away.
    bool printGobs(Canvas& canvas, Layer layer, bool groupBoxes) {
        std::vector<HGOB> handles;
        for (const KXDRAW_GOB* gob : context_.index.find(canvas.layoutArea()))
            if (gob->layer == layer && (gob->kind == GobKind::GroupBox) == groupBoxes)
                handles.push_back(gob->handle);
        for (const HGOB handle : handles) {
            if (!goesOn()) return false;
            if (KXDRAW_GOB* gob = context_.gobs.find(handle)) DrawGob(canvas, *gob);
        }
        return true;
    }

    KXDRAW_CONTEXT& context_;
    HDC dc_;
    HWND abortDialog_;
    const std::function<int()>& header_;
    SIZE dpi_;
    SIZE page_;
    SIZE layout_;
    int leftOffset_ = 0;
    int topMargin_ = 0;
    int headerHeight_ = 0;  // above the layout of this page
};

}  // namespace
}  // namespace surface

int kxDrawPrint(HWND window, HDC printer, HWND abortDialog, const std::function<int()>& header) {
    const surface::ContextRef context(window);
    return context && !surface::PrintJob(*context, printer, abortDialog, header).run() ? 1 : 0;
}
