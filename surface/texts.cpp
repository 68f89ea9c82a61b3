// Texts, group boxes and buttons: making them, and fitting them to what they say.
#include <algorithm>
#include <utility>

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

// Texts that break into lines do so between words.
int WidestWord(KXDRAW_CONTEXT& context, KXDRAW_ATTR& font, std::string words) {
    std::ranges::replace(words, ' ', '\n');
    return MeasureText(context, font, words).cx;
}

// A box with room for more lines than its text had is there for a paragraph: it keeps that room, whatever is
// typed into it. Any other follows its text.
void FitText(KXDRAW_CONTEXT& context, KXDRAW_GOB& gob, std::string_view textBefore, KXDRAW_ATTR& fontBefore) {
    KXDRAW_ATTR& font = *gob.font;
    const SIZE size = MeasureText(context, font, gob.text);
    RECT rect = gob.rect;
    const int oldWidth = rect.right - rect.left, oldHeight = rect.bottom - rect.top;
    const int needed = MeasureText(context, fontBefore, textBefore).cy;
    const bool isParagraph = gob.textFlags & DT_WORDBREAK && oldHeight >= needed + fontBefore.lineHeight / 2;
    if (context.columns.empty()) {
        const int widest = isParagraph ? WidestWord(context, font, gob.text) : size.cx;
        const int width = std::max({widest, font.averageWidth, oldWidth});
        if (gob.textFlags & DT_RIGHT)
            rect.left = std::max(rect.right - width, 0);
        else if (gob.textFlags & DT_CENTER)
            rect.left = std::max(rect.left + oldWidth / 2 - width / 2, 0);
        rect.right = rect.left + width;
    }
    int height = std::max(size.cy, font.lineHeight);
    if (isParagraph) {
        const int sameLines = MulDiv(oldHeight, font.lineHeight, fontBefore.lineHeight);
        height = std::max(sameLines, BrokenTextHeight(context, font, gob.text, rect.right - rect.left));
    }
    rect.bottom = rect.top + height;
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
    ResizeToContent(window, text, GobKind::Text, [](KXDRAW_CONTEXT& context, KXDRAW_GOB& gob) {
        KXDRAW_ATTR* const before = std::exchange(gob.fittedFont, nullptr);
        FitText(context, gob, gob.text, before ? *before : *gob.font);
    });
}

void kxDrawGroupBoxTextResize(HWND window, HGOB groupBox) {
    ResizeToContent(window, groupBox, GobKind::GroupBox, FitGroupBox);
}

void kxDrawButtonTextResize(HWND window, HGOB button) {
    ResizeToContent(window, button, GobKind::Button, FitButton);
}

// ---- What they say ----

namespace {

bool CanSay(const KXDRAW_GOB& gob, const char* text) {
    return gob.kind == GobKind::GroupBox || gob.kind == GobKind::Button ||
           (gob.kind == GobKind::Text && text);
}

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
    if (!gob || !CanSay(*gob, text)) return nullptr;
    const std::string before = std::exchange(gob->text, text ? text : "");
    if (resize) {
        gob->picture.reset();
        if (gob->kind == GobKind::Text) FitText(*context, *gob, before, *gob->font);
        if (gob->kind == GobKind::GroupBox) FitGroupBox(*context, *gob);
        if (gob->kind == GobKind::Button) FitButton(*context, *gob);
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
