// Texts, group boxes and buttons: making them, and fitting them to what they say.
#include <algorithm>

#include "surface/attributes.h"
#include "surface/geometry.h"
#include "surface/gob_list.h"
#include "surface/pictures.h"
#include "surface/text_measure.h"

using namespace surface;

namespace {

// Null when an attribute is missing: a text without a font could not be drawn.
KXDRAW_GOB* MakeWritten(KXDRAW_CONTEXT& context, GobKind kind, HSECTION section, KXUSERDATA data, HATTR font,
                        HATTR background, std::string_view text, DWORD color, DWORD border) {
    KXDRAW_ATTR* fontRecord = AttributeOf(context, font, AttributeKind::Font);
    KXDRAW_ATTR* backgroundRecord = AttributeOf(context, background, AttributeKind::Background);
    if (!fontRecord || !backgroundRecord) return nullptr;
    KXDRAW_GOB& gob = MakeGob(context, kind, section, data);
    gob.font = fontRecord;
    gob.background = backgroundRecord;
    gob.text = text;
    gob.textColor = color;
    gob.border = ValidBorder(HIWORD(border));
    return &gob;
}

void WidenTo(KXDRAW_CONTEXT& context, KXDRAW_GOB& gob, int width) {
    RECT rect = gob.rect;
    rect.right = std::max(rect.right, rect.left + width);
    ResizeGob(context, gob, rect);
}

// A text made in a grid fills the column to the right of the last separator before it.
void FitIntoColumn(const KXDRAW_CONTEXT& context, RECT& rect) {
    const auto& columns = context.columns;
    const auto next = std::find_if(columns.begin(), columns.end(), [&](const KXDRAW_COLUMN* column) {
        return column->separator >= rect.left;
    });
    if (next == columns.end()) return;
    rect.left = next == columns.begin() ? 1 : (*(next - 1))->separator + 2;
    rect.right = (*next)->separator;
}

// Somebody gave it room for more lines than it has by itself, and less width than these need.
bool IsBroken(const KXDRAW_GOB& gob, SIZE size) {
    const int width = gob.rect.right - gob.rect.left, height = gob.rect.bottom - gob.rect.top;
    return gob.textFlags & DT_WORDBREAK && size.cx > width && height >= size.cy + gob.font->lineHeight / 2;
}

// Somebody drew it for several lines, of which the first letters need none.
bool IsForMoreLines(KXDRAW_CONTEXT& context, const KXDRAW_GOB& gob) {
    const int height = gob.rect.bottom - gob.rect.top;
    return gob.kind == GobKind::Text && gob.textFlags & DT_WORDBREAK && context.columns.empty() &&
           height >= MeasureText(context, *gob.font, gob.text).cy + gob.font->lineHeight;
}

bool FitsInto(KXDRAW_CONTEXT& context, const KXDRAW_GOB& gob) {
    const SIZE size = MeasureText(context, *gob.font, gob.text);
    return size.cx <= gob.rect.right - gob.rect.left && size.cy <= gob.rect.bottom - gob.rect.top;
}

void FitText(KXDRAW_CONTEXT& context, KXDRAW_GOB& gob) {
    const SIZE size = MeasureText(context, *gob.font, gob.text);
    RECT rect = gob.rect;
    const int oldWidth = rect.right - rect.left;
    if (IsBroken(gob, size)) {
        const int height = BrokenTextHeight(context, *gob.font, gob.text, oldWidth);
        rect.bottom = std::max(rect.bottom, rect.top + height);
        return ResizeGob(context, gob, rect);
    }
    rect.bottom = rect.top + std::max(size.cy, gob.font->lineHeight);
    if (context.columns.empty()) {
        const int width = std::max({size.cx, gob.font->averageWidth, oldWidth});
        if (gob.textFlags & DT_RIGHT)
            rect.left = std::max(rect.right - width, 0);
        else if (gob.textFlags & DT_CENTER)
            rect.left = std::max(rect.left + oldWidth / 2 - width / 2, 0);
        rect.right = rect.left + width;
    }
    ResizeGob(context, gob, rect);
}

void FitGroupBox(KXDRAW_CONTEXT& context, KXDRAW_GOB& gob) {
    constexpr int kMargin = 10;
    if (!gob.text.empty()) {
        WidenTo(context, gob,
                std::max(TextWidth(context, *gob.font, gob.text) + kMargin, gob.font->averageWidth));
    }
}

void FitButton(KXDRAW_CONTEXT& context, KXDRAW_GOB& gob) {
    if (context.columns.empty() && !gob.text.empty())
        WidenTo(context, gob, std::max(MeasureText(context, *gob.font, gob.text).cx, gob.font->averageWidth));
}

void ResizeToContent(HWND window, HGOB handle, GobKind kind, void (*fit)(KXDRAW_CONTEXT&, KXDRAW_GOB&)) {
    const GobRef gob(window, handle, kind);
    if (gob) {
        gob.context->modified = true;
        fit(*gob.context, *gob.gob);
    }
}

}  // namespace

HGOB kxDrawText(HWND window, HSECTION section, KXUSERDATA data, HATTR font, HATTR background,
                std::string_view text, DWORD color, DWORD alignmentAndBorder, int x1, int y1, int x2, int y2,
                bool autosize, int flags) {
    const ContextRef context(window);
    KXDRAW_GOB* gob = context ? MakeWritten(*context, GobKind::Text, section, data, font, background, text,
                                            color, alignmentAndBorder)
                              : nullptr;
    if (!gob) return nullptr;
    const int alignment = LOWORD(alignmentAndBorder);
    gob->textFlags = (flags & 1 ? DT_SINGLELINE : DT_WORDBREAK) | AlignmentFlags(alignment);
    gob->rightToLeft = alignment == kRightToLeftAlignment;
    RECT rect = UnitsToPixels(*context, x1, y1, x2, y2);
    if (autosize) {
        const SIZE size = MeasureText(*context, *gob->font, text);
        rect.right = rect.left + size.cx;
        rect.bottom = rect.top + size.cy;
        FitIntoColumn(*context, rect);
    }
    return PlaceGob(*context, *gob, rect);
}

HGOB kxDrawGroupBox(HWND window, HSECTION section, KXUSERDATA data, HATTR font, HATTR background,
                    std::string_view caption, DWORD color, DWORD alignmentAndBorder, int x1, int y1, int x2,
                    int y2, bool rightToLeft) {
    const ContextRef context(window);
    KXDRAW_GOB* gob = context ? MakeWritten(*context, GobKind::GroupBox, section, data, font, background,
                                            caption, color, alignmentAndBorder)
                              : nullptr;
    if (!gob) return nullptr;
    gob->textFlags = DT_SINGLELINE;
    gob->rightToLeft = rightToLeft;
    return PlaceGob(*context, *gob, UnitsToPixels(*context, x1, y1, x2, y2));
}

HGOB kxDrawButton(HWND window, HSECTION section, KXUSERDATA data, HATTR font, HATTR background,
                  std::string_view text, DWORD color, DWORD alignmentAndBorder, int x1, int y1, int x2,
                  int y2, const KXDRAW_BUTTONLOOK& look) {
    const ContextRef context(window);
    KXDRAW_GOB* gob = context ? MakeWritten(*context, GobKind::Button, section, data, font, background, text,
                                            color, alignmentAndBorder)
                              : nullptr;
    if (!gob) return nullptr;
    gob->action = look.action;
    gob->horizontalAlignment = look.horizontalAlignment;
    gob->verticalAlignment = look.verticalAlignment;
    gob->textFlags = ButtonFlags(look.horizontalAlignment, look.verticalAlignment);
    gob->pictureFile = look.pictureFile ? look.pictureFile : "";
    gob->defaultPicture = look.defaultPicture;
    gob->suppressEvents = look.suppressEvents;
    gob->enabled = look.enabled;
    return PlaceGob(*context, *gob, UnitsToPixels(*context, x1, y1, x2, y2));
}

// ---- Sizes ----

bool kxDrawTextSize(HWND window, std::string_view text, HATTR font, int* height, int* width) {
    const ContextRef context(window);
    KXDRAW_ATTR* record = context ? AttributeOf(*context, font, AttributeKind::Font) : nullptr;
    if (!record) return false;
    const SIZE size = MeasureText(*context, *record, text);
    *height = PixelsToUnitsY(*context, size.cy);
    *width = PixelsToUnitsX(*context, size.cx);
    return true;
}

void kxDrawTextResize(HWND window, HGOB text) {
    ResizeToContent(window, text, GobKind::Text, FitText);
}

void kxDrawGroupBoxTextResize(HWND window, HGOB groupBox) {
    ResizeToContent(window, groupBox, GobKind::GroupBox, FitGroupBox);
}

void kxDrawButtonTextResize(HWND window, HGOB button) {
    ResizeToContent(window, button, GobKind::Button, FitButton);
}

// ---- What they say ----

namespace {

struct Fitting {
    GobKind kind;
    void (*fit)(KXDRAW_CONTEXT& context, KXDRAW_GOB& gob);
};
constexpr Fitting kFittings[] = {
    {GobKind::Text, FitText}, {GobKind::GroupBox, FitGroupBox}, {GobKind::Button, FitButton}};

}  // namespace

HGOB kxDrawSetTextString(HWND window, HGOB handle, const char* text, bool resize) {
    const ContextRef context(window);
    if (!context) return nullptr;
    context->modified = true;
    KXDRAW_GOB* gob = context->gobs.find(handle);
    if (gob && gob->kind == GobKind::Bitmap) {
        SetPictureFile(*context, *gob, text, resize);
        return handle;
    }
    const auto fitting =
        std::find_if(std::begin(kFittings), std::end(kFittings),
                     [&](const Fitting& candidate) { return gob && candidate.kind == gob->kind; });
    if (fitting == std::end(kFittings) || (!text && gob->kind == GobKind::Text)) return nullptr;
    const bool keepsRoom = resize && IsForMoreLines(*context, *gob);
    gob->text = text ? text : "";
    if (resize) {
        gob->picture.reset();
        if (!keepsRoom || !FitsInto(*context, *gob)) fitting->fit(*context, *gob);
    }
    InvalidateGob(*context, *gob);
    return handle;
}

std::string kxDrawGetText(HWND window, HGOB handle) {
    const GobRef gob(window, handle);
    if (!gob) return {};
    switch (gob->kind) {
        case GobKind::Text:
        case GobKind::GroupBox:
        case GobKind::Button:
            return gob->text;
        case GobKind::Bitmap:
            return gob->pictureFile;
        default:
            return {};
    }
}
