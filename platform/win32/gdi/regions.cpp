#include <algorithm>

#include "win32/core/qt_values.h"
#include "win32/gdi/device_context.h"

using namespace win32;

namespace {

// What the region functions answer.
constexpr int kError = 0;
constexpr int kNullRegion = 1;
constexpr int kSimpleRegion = 2;
constexpr int kComplexRegion = 3;

int KindOf(const QRegion& region) {
    return region.isEmpty() ? kNullRegion : region.rectCount() == 1 ? kSimpleRegion : kComplexRegion;
}

}  // namespace

HRGN CreateRectRgn(int left, int top, int right, int bottom) {
    return static_cast<HRGN>(AddObject(QRegion(ToQRect(OrderedRect({left, top, right, bottom})))));
}

int CombineRgn(HRGN result, HRGN a, HRGN b, int mode) {
    QRegion* target = FindObject<QRegion>(result);
    const QRegion* first = FindObject<QRegion>(a);
    const QRegion* second = FindObject<QRegion>(b);
    if (!target || !first || !second) return kError;
    switch (mode) {
        case RGN_AND:
            *target = *first & *second;
            break;
        case RGN_OR:
            *target = *first | *second;
            break;
        case RGN_DIFF:
            *target = *first - *second;
            break;
        default:
            return kError;
    }
    return KindOf(*target);
}

int SelectClipRgn(HDC dc, HRGN region) {
    DeviceContext* context = FindContext(dc);
    const QRegion* shape = FindObject<QRegion>(region);
    if (!context || (region && !shape)) return kError;
    if (shape)
        context->state.clip = *shape;
    else
        context->state.clip.reset();
    context->updateClip();
    return shape ? KindOf(*shape) : kSimpleRegion;
}

int IntersectClipRect(HDC dc, int left, int top, int right, int bottom) {
    DeviceContext* context = FindContext(dc);
    if (!context) return kError;
    const QRegion rect(ToQRect(OrderedRect({left, top, right, bottom})));
    context->state.clip = context->state.clip ? *context->state.clip & rect : rect;
    context->updateClip();
    return KindOf(*context->state.clip);
}

bool RectVisible(HDC dc, const RECT& rect) {
    const DeviceContext* context = FindContext(dc);
    if (!context) return false;
    const QRect area = ToQRect(OrderedRect(rect));
    return context->visible.intersects(area) &&
           (!context->state.clip || context->state.clip->intersects(area));
}
