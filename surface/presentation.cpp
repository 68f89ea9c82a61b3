// Presentations with bands of their own making: repeated labels and rich text.
#include "surface/geometry.h"

using namespace surface;

namespace {

struct LabelMode {
    GobKind shape;
    bool rounded;
};
// In the order of the modes, from 1.
constexpr LabelMode kLabelModes[] = {
    {GobKind::Ellipse, false}, {GobKind::Rectangle, false}, {GobKind::RoundRectangle, true}};

void SetBand(KXDRAW_RTEBANDS::Band& band, const RECT& rect, std::string_view text) {
    band.rect = rect;
    // The rectangle follows every call, but the text is taken only while the band has none. To
    // change a text, the bands must be cleaned up first.
    if (band.text.empty()) band.text = text;
}

}  // namespace

void kxDrawLabel(HWND window, int mode, int labelWidth, int labelHeight, int, int cornerSize) {
    const ContextRef context(window);
    if (!context) return;
    // The former label goes first, so a mode outside 1 to 3 switches labels off and puts the
    // origin back to zero.
    context->label.reset();
    context->origin = {};
    if (mode >= 1 && mode <= 3) {
        const LabelMode& chosen = kLabelModes[mode - 1];
        // Mode 3 alone uses the corner size; for modes 1 and 2 the corners are 0 by 0.
        const int corner = chosen.rounded ? cornerSize : 0;
        context->label = {chosen.shape,
                          UnitsToPixelsX(*context, labelWidth),
                          UnitsToPixelsY(*context, labelHeight),
                          {UnitsToPixelsX(*context, corner), UnitsToPixelsY(*context, corner)}};
        // A quarter of an inch on each axis: 24 pixels at 96 dots per inch.
        context->origin = {context->dpiX / 4, context->dpiY / 4};
    }
    InvalidateAll(*context, false);
}

// Both pointers are written in every case and must not be null. Without a context they receive 0.
void kxDrawLabelGetOffsets(HWND window, int* x, int* y) {
    const ContextRef context(window);
    const POINT origin = context ? context->origin : POINT{};
    *x = origin.x;
    *y = origin.y;
}

void kxDrawRTEDetail(HWND window, const RECT* rect, std::string_view text) {
    const ContextRef context(window);
    if (!context) return;
    // The detail band creates the set of bands. Header and footer do not, so calls for them are
    // ignored until a detail has been given, and again after kxDrawRTECleanUp.
    if (!context->richTextBands) context->richTextBands = std::make_unique<KXDRAW_RTEBANDS>();
    SetBand(context->richTextBands->detail, *rect, text);
}

void kxDrawRTEHeader(HWND window, const RECT* rect, std::string_view text) {
    if (const ContextRef context(window); context && context->richTextBands)
        SetBand(context->richTextBands->header, *rect, text);
}

void kxDrawRTEFooter(HWND window, const RECT* rect, std::string_view text) {
    if (const ContextRef context(window); context && context->richTextBands)
        SetBand(context->richTextBands->footer, *rect, text);
}

void kxDrawRTECleanUp(HWND window) {
    if (const ContextRef context(window); context) context->richTextBands.reset();
}

// Tells which band holds the anchor point: 1 for detail, 2 for header, 3 for footer, 0 for none.
// Where bands overlap, the first in this order wins. The right and bottom edges do not belong to a
// band, as PtInRect leaves them out.
int kxDrawGetRTEBandType(HWND window) {
    const ContextRef context(window);
    if (!context || !context->richTextBands) return 0;
    const KXDRAW_RTEBANDS& bands = *context->richTextBands;
    int type = 1;
    for (const KXDRAW_RTEBANDS::Band* band : {&bands.detail, &bands.header, &bands.footer}) {
        if (PtInRect(band->rect, context->anchor)) return type;
        ++type;
    }
    return 0;
}
