// Controls that are made of a text, or look like one: texts, group boxes, buttons, computed fields and what
// stands for a large object.
#include "painter/parts/drawing.h"
#include "runtime/runtime.h"

namespace {

constexpr int kWordWrapped = 0;
constexpr int kSingleLine = 1;
constexpr int kCentred = 2;

DWORD ColorOf(const ZVE_ATTR& color) {
    return static_cast<DWORD>(color.number());
}

}  // namespace

HGOB pzvDrawText(const PZV_DRAWING& drawing) {
    const ZVE_TEXTATTRS attributes = zveGetTextAttrs(drawing.source());
    const RECT& place = drawing.place;
    return kxDrawText(drawing.surface(), drawing.band, &drawing.control, FontOf(drawing, attributes.font),
                      BackgroundOf(drawing, attributes.background), attributes.text.value,
                      ColorOf(attributes.color),
                      AlignmentAndBorder(attributes.alignment.number(), attributes.border), place.left,
                      place.top, place.right, place.bottom, false, kWordWrapped);
}

HGOB pzvDrawGroupBox(const PZV_DRAWING& drawing) {
    const ZVE_GROUPBOXATTRS attributes = zveGetGroupBoxAttrs(drawing.source());
    const RECT& place = drawing.place;
    return kxDrawGroupBox(drawing.surface(), drawing.band, &drawing.control, FontOf(drawing, attributes.font),
                          BackgroundOf(drawing, attributes.background), attributes.text.value,
                          ColorOf(attributes.color), AlignmentAndBorder(0, attributes.border), place.left,
                          place.top, place.right, place.bottom, attributes.rightToLeft);
}

HGOB pzvDrawButton(const PZV_DRAWING& drawing) {
    const ZVE_BUTTONATTRS attributes = zveGetButtonAttrs(drawing.source());
    const std::string picture =
        kxvmPictureBeside(drawing.painter.folder, std::string(attributes.fileName.value));
    const KXDRAW_BUTTONLOOK look{.action = attributes.action.number(),
                                 .horizontalAlignment = attributes.horizontalAlignment.number(),
                                 .verticalAlignment = attributes.verticalAlignment.number(),
                                 .pictureFile = picture.empty() ? nullptr : picture.c_str(),
                                 .defaultPicture = attributes.defaultPicture,
                                 .suppressEvents = attributes.suppressEventProcessing,
                                 .enabled = attributes.enabled};
    const RECT& place = drawing.place;
    return kxDrawButton(drawing.surface(), drawing.band, &drawing.control, FontOf(drawing, attributes.font),
                        BackgroundOf(drawing, attributes.background), attributes.text.value,
                        ColorOf(attributes.color), AlignmentAndBorder(0, attributes.border), place.left,
                        place.top, place.right, place.bottom, look);
}

HGOB pzvDrawCompute(const PZV_DRAWING& drawing) {
    const ZVE_COMPUTEATTRS attributes = zveGetComputeAttrs(drawing.source());
    const RECT& place = drawing.place;
    StandInGrid(drawing);
    return kxDrawText(drawing.surface(), drawing.band, &drawing.control, FontOf(drawing, attributes.font),
                      BackgroundOf(drawing, attributes.background), attributes.expression.value,
                      ColorOf(attributes.color), AlignmentAndBorder(0, attributes.border), place.left,
                      place.top, place.right, place.bottom, false, kSingleLine);
}

HGOB pzvDrawTableBlob(const PZV_DRAWING& drawing) {
    const RECT& place = drawing.place;
    const ZVE_ATTR border{drawing.control.value("border"), {}, true};
    return kxDrawText(drawing.surface(), drawing.band, &drawing.control, PlaceholderFont(drawing.painter),
                      kxDrawBkgrnd(drawing.surface(), 0, RGB(255, 255, 255)), "Blob", RGB(0, 0, 0),
                      AlignmentAndBorder(kCentred, border), place.left, place.top, place.right, place.bottom,
                      false, kWordWrapped);
}
