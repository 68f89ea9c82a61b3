// Pictures, and buttons, which can show one, too.
#include "surface/pictures.h"

#include "surface/attributes.h"
#include "surface/geometry.h"
#include "surface/gob_list.h"

namespace surface {

// An empty string is not null, so it replaces the stored name where null would keep it. The
// picture held so far is dropped either way.
void SetPictureFile(KXDRAW_CONTEXT& context, KXDRAW_GOB& gob, const char* file, bool resize) {
    if (file) gob.pictureFile = file;
    gob.picture.reset();
    // Comes before the resize, while gob.rect still holds the old place.
    InvalidateGob(context, gob);
    // This copy serves for its size alone and goes when the function ends; gob.picture stays
    // empty. If loading fails, the gob keeps its rectangle.
    const PictureOwner picture = resize ? kxvmPictureLoad({gob.pictureFile}) : nullptr;
    if (picture) {
        // The top left corner stays put: a gob at 10, 20 with a picture of 100 by 50 gets the
        // rectangle 10, 20, 110, 70.
        ResizeGob(
            context, gob,
            {gob.rect.left, gob.rect.top, gob.rect.left + picture->width, gob.rect.top + picture->height});
    }
}

}  // namespace surface

using namespace surface;

HGOB kxDrawBitmap(HWND window, HSECTION section, KXUSERDATA data, const char* file, int x1, int y1, int x2,
                  int y2, bool invert, int border) {
    const ContextRef context(window);
    if (!context) return nullptr;
    // The coordinates arrive in units and are turned into pixels further down. The look is filled
    // in before PlaceGob, whose result is what the caller gets.
    KXDRAW_GOB& gob = MakeGob(*context, GobKind::Bitmap, section, data);
    gob.pictureFile = file ? file : "";
    gob.invert = invert;
    gob.border = border;
    return PlaceGob(*context, gob, UnitsToPixels(*context, x1, y1, x2, y2));
}

namespace {

// Reads one field through a pointer to member. Owner is deduced apart from KXDRAW_GOB because a
// pointer to an inherited member names the base that declares it. A handle that is not found or is
// of another kind gives 0, false or an empty string, which a caller cannot tell from such a value
// really stored.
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
    // The changes passed in leave the rectangle alone, so one call after them is enough. A change
    // that moved the gob would have to invalidate its old place as well, before moving it.
    InvalidateGob(*gob.context, *gob.gob);
    return handle;
}

// ChangeLook leaves the modified flag alone, so a setter that is to raise it calls this itself.
// Without a context nothing happens.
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
        // No picture obtained under the former action is kept.
        gob.picture.reset();
    });
}

int kxDrawGetButtonHTextAlign(HWND window, HGOB gob) {
    return ValueOf(window, gob, GobKind::Button, &KXDRAW_GOB::horizontalAlignment);
}

void kxDrawSetButtonHTextAlign(HWND window, HGOB handle, int alignment) {
    ChangeLook(window, handle, GobKind::Button, [&](KXDRAW_GOB& gob) {
        gob.horizontalAlignment = alignment;
        // textFlags is derived from both alignments, so the new one is combined with the stored
        // vertical one. The vertical setter does the reverse, and the order in which the two are
        // called does not matter.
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
    // A reload ignores file and goes by the stored name. Otherwise null empties the name and ends
    // the call with null, so a null result does not prove that nothing changed.
    if (!reload) {
        gob->pictureFile = file ? file : "";
        if (!file) return nullptr;
    }
    InvalidateGob(*gob.context, *gob.gob);
    // Without load the picture is not read here and the size stays as it was.
    const PictureOwner picture = load ? kxvmPictureLoad({gob->pictureFile}) : nullptr;
    if (picture) {
        // The edges are added once to the width and once to the height: a picture of 100 by 50 on
        // a button at 10, 20 gives 10, 20, 115, 75.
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
    // ChangeLook gives null for a handle it cannot use, and then the flag stays as it was.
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

// ChangeLook hands its change the gob alone, while looking up the font needs the context too, so
// the steps are written out here. The texts replace the former ones, and an empty list clears
// them.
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
