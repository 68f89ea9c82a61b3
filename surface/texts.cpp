// Texts, group boxes and buttons: making them, their looks, and fitting them to what they say.
#include <algorithm>

#include "surface/attributes.h"
#include "surface/geometry.h"
#include "surface/gob_list.h"
#include "surface/painting/border.h"
#include "surface/text_measure.h"

using namespace surface;

namespace {

constexpr int kRightToLeftAlignment = 4;

UINT alignmentFlags(int alignment) {
    constexpr UINT flags[] = {DT_LEFT, DT_RIGHT, DT_CENTER, kJustifiedText, DT_RIGHT};
    return alignment >= 0 && alignment < static_cast<int>(std::size(flags)) ? flags[alignment] : DT_LEFT;
}

UINT buttonFlags(int horizontal, int vertical) {
    const UINT across = horizontal == 1 ? DT_LEFT : horizontal == 2 ? DT_RIGHT : DT_CENTER;
    switch (vertical) {
        case 1:
            return across | DT_SINGLELINE;
        case 2:
            return across | DT_SINGLELINE | DT_BOTTOM;
        case 3:
            return across | DT_WORDBREAK;
        default:
            return across | DT_SINGLELINE | DT_VCENTER;
    }
}

int validBorder(int border) {
    return border >= kNoBorder && border <= kButtonEdge ? border : kNoBorder;
}

// Null when an attribute is missing: a text without a font could not be drawn.
KXDRAW_GOB* makeWritten(KXDRAW_CONTEXT& context, GobKind kind, HSECTION section, KXUSERDATA data, HATTR font,
                        HATTR background, std::string_view text, DWORD color, DWORD border) {
    KXDRAW_ATTR* fontRecord = AttributeOf(context, font, AttributeKind::Font);
    KXDRAW_ATTR* backgroundRecord = AttributeOf(context, background, AttributeKind::Background);
    if (!fontRecord || !backgroundRecord) {
        return nullptr;
    }
    KXDRAW_GOB& gob = MakeGob(context, kind, section, data);
    gob.font = fontRecord;
    gob.background = backgroundRecord;
    gob.text = text;
    gob.textColor = color;
    gob.border = validBorder(HIWORD(border));
    return &gob;
}

void resizeGob(KXDRAW_CONTEXT& context, KXDRAW_GOB& gob, const RECT& rect) {
    InvalidateGob(context, gob);
    SetGobRect(context, gob, rect);
    GrowExtents(context, rect);
    InvalidateGob(context, gob);
}

void widenTo(KXDRAW_CONTEXT& context, KXDRAW_GOB& gob, int width) {
    RECT rect = gob.rect;
    rect.right = std::max(rect.right, rect.left + width);
    resizeGob(context, gob, rect);
}

// A text made in a grid fills the column to the right of the last separator before it.
void fitIntoColumn(const KXDRAW_CONTEXT& context, RECT& rect) {
    const auto& columns = context.columns;
    const auto next = std::find_if(columns.begin(), columns.end(), [&](const KXDRAW_COLUMN* column) {
        return column->separator >= rect.left;
    });
    if (next == columns.end()) {
        return;
    }
    rect.left = next == columns.begin() ? 1 : (*(next - 1))->separator + 2;
    rect.right = (*next)->separator;
}

void fitText(KXDRAW_CONTEXT& context, KXDRAW_GOB& gob) {
    SIZE size = MeasureText(context, *gob.font, gob.text);
    RECT rect = gob.rect;
    const int oldWidth = rect.right - rect.left;
    rect.bottom = rect.top + std::max(size.cy, gob.font->lineHeight);
    if (context.columns.empty()) {
        const int width = std::max({size.cx, gob.font->averageWidth, oldWidth});
        if (gob.textFlags & DT_RIGHT) {
            rect.left = std::max(rect.right - width, 0);
        } else if (gob.textFlags & DT_CENTER) {
            rect.left = std::max(rect.left + oldWidth / 2 - width / 2, 0);
        }
        rect.right = rect.left + width;
    }
    resizeGob(context, gob, rect);
}

void fitGroupBox(KXDRAW_CONTEXT& context, KXDRAW_GOB& gob) {
    constexpr int margin = 10;
    if (!gob.text.empty()) {
        widenTo(context, gob,
                std::max(TextWidth(context, *gob.font, gob.text) + margin, gob.font->averageWidth));
    }
}

void fitButton(KXDRAW_CONTEXT& context, KXDRAW_GOB& gob) {
    if (context.columns.empty() && !gob.text.empty()) {
        widenTo(context, gob, std::max(MeasureText(context, *gob.font, gob.text).cx, gob.font->averageWidth));
    }
}

void resizeToContent(HWND window, HGOB handle, GobKind kind, void (*fit)(KXDRAW_CONTEXT&, KXDRAW_GOB&)) {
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
    KXDRAW_GOB* gob = context ? makeWritten(*context, GobKind::Text, section, data, font, background, text,
                                            color, alignmentAndBorder)
                              : nullptr;
    if (!gob) {
        return nullptr;
    }
    const int alignment = LOWORD(alignmentAndBorder);
    gob->textFlags = (flags & 1 ? DT_SINGLELINE : DT_WORDBREAK) | alignmentFlags(alignment);
    gob->rightToLeft = alignment == kRightToLeftAlignment;
    RECT rect = UnitsToPixels(*context, x1, y1, x2, y2);
    if (autosize) {
        const SIZE size = MeasureText(*context, *gob->font, text);
        rect.right = rect.left + size.cx;
        rect.bottom = rect.top + size.cy;
        fitIntoColumn(*context, rect);
    }
    return PlaceGob(*context, *gob, rect);
}

HGOB kxDrawGroupBox(HWND window, HSECTION section, KXUSERDATA data, HATTR font, HATTR background,
                    std::string_view caption, DWORD color, DWORD alignmentAndBorder, int x1, int y1, int x2,
                    int y2, bool rightToLeft) {
    const ContextRef context(window);
    KXDRAW_GOB* gob = context ? makeWritten(*context, GobKind::GroupBox, section, data, font, background,
                                            caption, color, alignmentAndBorder)
                              : nullptr;
    if (!gob) {
        return nullptr;
    }
    gob->textFlags = DT_SINGLELINE;
    gob->rightToLeft = rightToLeft;
    return PlaceGob(*context, *gob, UnitsToPixels(*context, x1, y1, x2, y2));
}

HGOB kxDrawButton(HWND window, HSECTION section, KXUSERDATA data, HATTR font, HATTR background,
                  std::string_view text, DWORD color, DWORD alignmentAndBorder, int x1, int y1, int x2,
                  int y2, const KXDRAW_BUTTONLOOK& look) {
    const ContextRef context(window);
    KXDRAW_GOB* gob = context ? makeWritten(*context, GobKind::Button, section, data, font, background, text,
                                            color, alignmentAndBorder)
                              : nullptr;
    if (!gob) {
        return nullptr;
    }
    gob->action = look.action;
    gob->horizontalAlignment = look.horizontalAlignment;
    gob->verticalAlignment = look.verticalAlignment;
    gob->textFlags = buttonFlags(look.horizontalAlignment, look.verticalAlignment);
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
    if (!record) {
        return false;
    }
    const SIZE size = MeasureText(*context, *record, text);
    *height = PixelsToUnitsY(*context, size.cy);
    *width = PixelsToUnitsX(*context, size.cx);
    return true;
}

void kxDrawTextResize(HWND window, HGOB text) {
    resizeToContent(window, text, GobKind::Text, fitText);
}

void kxDrawGroupBoxTextResize(HWND window, HGOB groupBox) {
    resizeToContent(window, groupBox, GobKind::GroupBox, fitGroupBox);
}

void kxDrawButtonTextResize(HWND window, HGOB button) {
    resizeToContent(window, button, GobKind::Button, fitButton);
}

// ---- What they say ----

namespace {

// A bitmap's text is the name of its picture file.
void setPictureName(KXDRAW_CONTEXT& context, KXDRAW_GOB& gob, const char* file, bool resize) {
    if (file) {
        gob.pictureFile = file;
    }
    gob.picture.reset();
    InvalidateGob(context, gob);
    const PictureOwner picture = resize ? kxvmPictureLoad({gob.pictureFile}) : nullptr;
    if (picture) {
        resizeGob(
            context, gob,
            {gob.rect.left, gob.rect.top, gob.rect.left + picture->width, gob.rect.top + picture->height});
    }
}

struct Fitting {
    GobKind kind;
    void (*fit)(KXDRAW_CONTEXT& context, KXDRAW_GOB& gob);
};
constexpr Fitting kFittings[] = {
    {GobKind::Text, fitText}, {GobKind::GroupBox, fitGroupBox}, {GobKind::Button, fitButton}};

}  // namespace

HGOB kxDrawSetTextString(HWND window, HGOB handle, const char* text, bool resize) {
    const ContextRef context(window);
    if (!context) {
        return nullptr;
    }
    context->modified = true;
    KXDRAW_GOB* gob = context->gobs.find(handle);
    if (gob && gob->kind == GobKind::Bitmap) {
        setPictureName(*context, *gob, text, resize);
        return handle;
    }
    const auto fitting =
        std::find_if(std::begin(kFittings), std::end(kFittings),
                     [&](const Fitting& candidate) { return gob && candidate.kind == gob->kind; });
    if (fitting == std::end(kFittings) || (!text && gob->kind == GobKind::Text)) {
        return nullptr;
    }
    gob->text = text ? text : "";
    if (resize) {
        gob->picture.reset();
        fitting->fit(*context, *gob);
    }
    InvalidateGob(*context, *gob);
    return handle;
}

std::string kxDrawGetText(HWND window, HGOB handle) {
    const GobRef gob(window, handle);
    if (!gob) {
        return {};
    }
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

// ---- How they look ----

HGOB kxDrawSetTextAlign(HWND window, HGOB handle, int alignment) {
    const GobRef gob(window, handle);
    if (!gob) {
        return nullptr;
    }
    if (gob->kind == GobKind::Text) {
        gob->textFlags =
            DT_WORDBREAK | (alignment == kRightToLeftAlignment ? DT_LEFT : alignmentFlags(alignment));
        gob.context->modified = true;
        InvalidateGob(*gob.context, *gob.gob);
    }
    return handle;
}

int kxDrawGetTextAlign(HWND window, HGOB handle) {
    const GobRef gob(window, handle, GobKind::Text);
    const UINT flags = gob ? gob->textFlags : 0;
    return flags & DT_RIGHT ? 1 : flags & DT_CENTER ? 2 : flags & kJustifiedText ? 3 : 0;
}

HGOB kxDrawSetTextAccent(HWND window, HGOB handle, int border, int secondBorder) {
    const GobRef gob(window, handle);
    if (!gob) {
        return nullptr;
    }
    const bool choice = gob->kind == GobKind::Checkbox || gob->kind == GobKind::RadioButton;
    if (TraitsOf(gob->kind).border && !choice) {
        InvalidateGob(*gob.context, *gob.gob);
        gob->border = validBorder(border);
        if (gob->kind == GobKind::Text || gob->kind == GobKind::GroupBox) {
            gob->secondBorder = validBorder(secondBorder);
        }
        gob.context->modified = true;
        InvalidateGob(*gob.context, *gob.gob);
    }
    return handle;
}

int kxDrawGetTextAccent(HWND window, HGOB handle) {
    const GobRef gob(window, handle);
    return gob ? gob->border : 0;
}

void kxDrawSetGroupBoxRTOL(HWND window, HGOB handle, bool rightToLeft) {
    const GobRef gob(window, handle, GobKind::GroupBox);
    if (gob) {
        gob->rightToLeft = rightToLeft;
        gob.context->modified = true;
        InvalidateGob(*gob.context, *gob.gob);
    }
}

namespace {

template <class Value>
Value valueOf(HWND window, HGOB handle, GobKind kind, Value KXDRAW_GOB::*member) {
    const GobRef gob(window, handle, kind);
    return gob ? (*gob.gob).*member : Value{};
}

// Sets a field and what follows from it, and shows the gob anew. Null for a gob of another kind.
template <class Change>
HGOB change(HWND window, HGOB handle, GobKind kind, const Change& apply) {
    const GobRef gob(window, handle, kind);
    if (!gob) {
        return nullptr;
    }
    apply(*gob.gob);
    InvalidateGob(*gob.context, *gob.gob);
    return handle;
}

void markModified(HWND window) {
    if (const ContextRef context(window); context) {
        context->modified = true;
    }
}

}  // namespace

int kxDrawGetButtonAction(HWND window, HGOB gob) {
    return valueOf(window, gob, GobKind::Button, &KXDRAW_GOB::action);
}

void kxDrawSetButtonAction(HWND window, HGOB handle, int action) {
    change(window, handle, GobKind::Button, [&](KXDRAW_GOB& gob) {
        gob.action = action;
        gob.picture.reset();
    });
}

int kxDrawGetButtonHTextAlign(HWND window, HGOB gob) {
    return valueOf(window, gob, GobKind::Button, &KXDRAW_GOB::horizontalAlignment);
}

void kxDrawSetButtonHTextAlign(HWND window, HGOB handle, int alignment) {
    change(window, handle, GobKind::Button, [&](KXDRAW_GOB& gob) {
        gob.horizontalAlignment = alignment;
        gob.textFlags = buttonFlags(alignment, gob.verticalAlignment);
    });
}

int kxDrawGetButtonVTextAlign(HWND window, HGOB gob) {
    return valueOf(window, gob, GobKind::Button, &KXDRAW_GOB::verticalAlignment);
}

void kxDrawSetButtonVTextAlign(HWND window, HGOB handle, int alignment) {
    change(window, handle, GobKind::Button, [&](KXDRAW_GOB& gob) {
        gob.verticalAlignment = alignment;
        gob.textFlags = buttonFlags(gob.horizontalAlignment, alignment);
    });
}

std::string kxDrawGetButtonPictureFile(HWND window, HGOB gob) {
    return valueOf(window, gob, GobKind::Button, &KXDRAW_GOB::pictureFile);
}

void kxDrawSetButtonPictureFile(HWND window, HGOB handle, const char* file) {
    change(window, handle, GobKind::Button, [&](KXDRAW_GOB& gob) { gob.pictureFile = file ? file : ""; });
}

HGOB kxDrawSetPicture(HWND window, HGOB handle, const char* file, bool load, bool reload) {
    constexpr int edges = 5;
    markModified(window);
    const GobRef gob(window, handle, GobKind::Button);
    if (!gob) {
        return nullptr;
    }
    gob->picture.reset();
    if (!reload) {
        gob->pictureFile = file ? file : "";
        if (!file) {
            return nullptr;
        }
    }
    InvalidateGob(*gob.context, *gob.gob);
    const PictureOwner picture = load ? kxvmPictureLoad({gob->pictureFile}) : nullptr;
    if (picture) {
        resizeGob(*gob.context, *gob.gob,
                  {gob->rect.left, gob->rect.top, gob->rect.left + picture->width + edges,
                   gob->rect.top + picture->height + edges});
    }
    return handle;
}

void kxDrawSetDefaultPicture(HWND window, HGOB handle, bool on) {
    const HGOB changed = change(window, handle, GobKind::Button, [&](KXDRAW_GOB& gob) {
        gob.defaultPicture = on;
        gob.picture.reset();
    });
    if (changed) {
        markModified(window);
    }
}

HGOB kxDrawSetEnabled(HWND window, HGOB handle, bool on) {
    markModified(window);
    return change(window, handle, GobKind::Button, [&](KXDRAW_GOB& gob) { gob.enabled = on; });
}

bool kxDrawGetBitmapInvert(HWND window, HGOB gob) {
    return valueOf(window, gob, GobKind::Bitmap, &KXDRAW_GOB::invert);
}

void kxDrawSetBitmapInvert(HWND window, HGOB handle, bool invert) {
    change(window, handle, GobKind::Bitmap, [&](KXDRAW_GOB& gob) { gob.invert = invert; });
}

int kxDrawGetBitmapSize(HWND window, HGOB gob) {
    return valueOf(window, gob, GobKind::Bitmap, &KXDRAW_GOB::sizeMode);
}

void kxDrawSetBitmapSize(HWND window, HGOB handle, int mode) {
    change(window, handle, GobKind::Bitmap, [&](KXDRAW_GOB& gob) { gob.sizeMode = mode; });
}
