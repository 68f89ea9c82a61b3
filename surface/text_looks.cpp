// Alignments, borders and pictures of single gobs.
#include "surface/attributes.h"
#include "surface/geometry.h"

using namespace surface;

HGOB kxDrawSetTextAlign(HWND window, HGOB handle, int alignment) {
    const GobRef gob(window, handle);
    if (!gob) return nullptr;
    if (gob->kind == GobKind::Text) {
        gob->textFlags =
            DT_WORDBREAK | (alignment == kRightToLeftAlignment ? DT_LEFT : AlignmentFlags(alignment));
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
    if (!gob) return nullptr;
    const bool choice = gob->kind == GobKind::Checkbox || gob->kind == GobKind::RadioButton;
    if (TraitsOf(gob->kind).border && !choice) {
        InvalidateGob(*gob.context, *gob.gob);
        gob->border = ValidBorder(border);
        if (gob->kind == GobKind::Text || gob->kind == GobKind::GroupBox)
            gob->secondBorder = ValidBorder(secondBorder);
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

template <class Owner, class Value>
Value ValueOf(HWND window, HGOB handle, GobKind kind, Value Owner::*member) {
    const GobRef gob(window, handle, kind);
    return gob ? (*gob.gob).*member : Value{};
}

// Sets a field and what follows from it, and shows the gob anew. Null for a gob of another kind.
template <class Change>
HGOB ChangeLook(HWND window, HGOB handle, GobKind kind, const Change& apply) {
    const GobRef gob(window, handle, kind);
    if (!gob) return nullptr;
    apply(*gob.gob);
    InvalidateGob(*gob.context, *gob.gob);
    return handle;
}

void MarkModified(HWND window) {
    if (const ContextRef context(window); context) context->modified = true;
}

}  // namespace

int kxDrawGetButtonAction(HWND window, HGOB gob) {
    return ValueOf(window, gob, GobKind::Button, &KXDRAW_GOB::action);
}

void kxDrawSetButtonAction(HWND window, HGOB handle, int action) {
    ChangeLook(window, handle, GobKind::Button, [&](KXDRAW_GOB& gob) {
        gob.action = action;
        gob.picture.reset();
    });
}

int kxDrawGetButtonHTextAlign(HWND window, HGOB gob) {
    return ValueOf(window, gob, GobKind::Button, &KXDRAW_GOB::horizontalAlignment);
}

void kxDrawSetButtonHTextAlign(HWND window, HGOB handle, int alignment) {
    ChangeLook(window, handle, GobKind::Button, [&](KXDRAW_GOB& gob) {
        gob.horizontalAlignment = alignment;
        gob.textFlags = ButtonFlags(alignment, gob.verticalAlignment);
    });
}

int kxDrawGetButtonVTextAlign(HWND window, HGOB gob) {
    return ValueOf(window, gob, GobKind::Button, &KXDRAW_GOB::verticalAlignment);
}

void kxDrawSetButtonVTextAlign(HWND window, HGOB handle, int alignment) {
    ChangeLook(window, handle, GobKind::Button, [&](KXDRAW_GOB& gob) {
        gob.verticalAlignment = alignment;
        gob.textFlags = ButtonFlags(gob.horizontalAlignment, alignment);
    });
}

std::string kxDrawGetButtonPictureFile(HWND window, HGOB gob) {
    return ValueOf(window, gob, GobKind::Button, &KXDRAW_GOB::pictureFile);
}

void kxDrawSetButtonPictureFile(HWND window, HGOB handle, const char* file) {
    ChangeLook(window, handle, GobKind::Button, [&](KXDRAW_GOB& gob) { gob.pictureFile = file ? file : ""; });
}

HGOB kxDrawSetPicture(HWND window, HGOB handle, const char* file, bool load, bool reload) {
    constexpr int kEdges = 5;
    MarkModified(window);
    const GobRef gob(window, handle, GobKind::Button);
    if (!gob) return nullptr;
    gob->picture.reset();
    if (!reload) {
        gob->pictureFile = file ? file : "";
        if (!file) return nullptr;
    }
    InvalidateGob(*gob.context, *gob.gob);
    const PictureOwner picture = load ? kxvmPictureLoad({gob->pictureFile}) : nullptr;
    if (picture) {
        ResizeGob(*gob.context, *gob.gob,
                  {gob->rect.left, gob->rect.top, gob->rect.left + picture->width + kEdges,
                   gob->rect.top + picture->height + kEdges});
    }
    return handle;
}

void kxDrawSetDefaultPicture(HWND window, HGOB handle, bool on) {
    const HGOB changed = ChangeLook(window, handle, GobKind::Button, [&](KXDRAW_GOB& gob) {
        gob.defaultPicture = on;
        gob.picture.reset();
    });
    if (changed) MarkModified(window);
}

HGOB kxDrawSetEnabled(HWND window, HGOB handle, bool on) {
    MarkModified(window);
    return ChangeLook(window, handle, GobKind::Button, [&](KXDRAW_GOB& gob) { gob.enabled = on; });
}

bool kxDrawGetBitmapInvert(HWND window, HGOB gob) {
    return ValueOf(window, gob, GobKind::Bitmap, &KXDRAW_GOB::invert);
}

void kxDrawSetBitmapInvert(HWND window, HGOB handle, bool invert) {
    ChangeLook(window, handle, GobKind::Bitmap, [&](KXDRAW_GOB& gob) { gob.invert = invert; });
}

void kxDrawSetBitmapTexts(HWND window, HGOB handle, HATTR font, std::vector<std::string> texts) {
    const GobRef gob(window, handle, GobKind::Bitmap);
    if (!gob) return;
    gob->font = AttributeOf(*gob.context, font, AttributeKind::Font);
    gob->items = std::move(texts);
    InvalidateGob(*gob.context, *gob.gob);
}

int kxDrawGetBitmapSize(HWND window, HGOB gob) {
    return ValueOf(window, gob, GobKind::Bitmap, &KXDRAW_GOB::sizeMode);
}

void kxDrawSetBitmapSize(HWND window, HGOB handle, int mode) {
    ChangeLook(window, handle, GobKind::Bitmap, [&](KXDRAW_GOB& gob) { gob.sizeMode = mode; });
}
