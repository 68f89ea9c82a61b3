#include "looks/attribute_set.h"

namespace looks {

template <class Look>
KXDRAW_ATTR* AttributeSet::find(AttributeKind kind, Look KXDRAW_ATTR::*member, const Look& look) {
    for (KXDRAW_ATTR& attribute : attributes_)
        if (attribute.kind == kind && attribute.*member == look) return &attribute;
    KXDRAW_ATTR& made = attributes_.emplace_back();
    made.kind = kind;
    made.*member = look;
    return &made;
}

KXDRAW_ATTR* AttributeSet::background(const BackgroundLook& look) {
    return find(AttributeKind::Background, &KXDRAW_ATTR::background, look);
}

KXDRAW_ATTR* AttributeSet::brush(const BrushLook& look) {
    return find(AttributeKind::Brush, &KXDRAW_ATTR::brush, look);
}

KXDRAW_ATTR* AttributeSet::font(const FontLook& look) {
    return find(AttributeKind::Font, &KXDRAW_ATTR::font, look);
}

KXDRAW_ATTR* AttributeSet::pen(const PenLook& look) {
    return find(AttributeKind::Pen, &KXDRAW_ATTR::pen, look);
}

void AttributeSet::dropScreenObjects() {
    for (KXDRAW_ATTR& attribute : attributes_) attribute.screenObject = {};
}

void AttributeSet::dropPrinterObjects() {
    for (KXDRAW_ATTR& attribute : attributes_) attribute.printerObject = {};
}

}  // namespace looks
