// Alignments and borders of single gobs.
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
