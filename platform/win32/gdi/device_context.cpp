#include "win32/gdi/device_context.h"

#include <algorithm>

#include "win32/core/handle_table.h"
#include "win32/gdi/printout.h"
#include "win32/gdi/scaled_canvas.h"

namespace win32 {
namespace {

HandleTable<HDC, DeviceContext>& Contexts() {
    static HandleTable<HDC, DeviceContext> contexts;
    return contexts;
}

constexpr int kScreenDpi = 96;

int ScreenCaps(int index) {
    switch (index) {
        case LOGPIXELSX:
        case LOGPIXELSY:
            return kScreenDpi;
        case HORZRES:
        case PHYSICALWIDTH:
            return GetSystemMetrics(SM_CXSCREEN);
        case VERTRES:
        case PHYSICALHEIGHT:
            return GetSystemMetrics(SM_CYSCREEN);
        case BITSPIXEL:
            return 32;
        case PLANES:
            return 1;
        case RASTERCAPS:
            return 1;  // copies bitmaps; no palette
        default:
            return 0;
    }
}

// Swaps the object in one slot of the state and answers the handle that was there.
template <class Kind, class Handle>
Handle Select(HDC dc, Handle handle, Kind DrawState::*value, Handle DrawState::*slot) {
    DeviceContext* context = FindContext(dc);
    const Kind* object = FindObject<Kind>(handle);
    if (!context || !object) return nullptr;
    context->state.*value = *object;
    return std::exchange(context->state.*slot, handle);
}

template <class Value>
Value SetState(HDC dc, Value DrawState::*member, Value value, Value failure) {
    DeviceContext* context = FindContext(dc);
    return context ? std::exchange(context->state.*member, value) : failure;
}

constexpr COLORREF kInvalidColor = 0xFFFFFFFF;

}  // namespace

DeviceContext::DeviceContext(Kind contextKind, std::unique_ptr<Canvas> target)
    : kind(contextKind), canvas(std::move(target)), visible(canvas->area()) {
    static const HPEN pen = GetStockObject(StockPen::Black);
    static const HBRUSH brush = GetStockObject(StockBrush::White);
    static const HFONT font = GetStockObject(StockFont::DefaultGui);
    state.penHandle = pen;
    state.brushHandle = brush;
    state.fontHandle = font;
    state.font = DefaultFont();
}

void DeviceContext::setVisible(const QRegion& region) {
    visible = region;
    updateClip();
}

void DeviceContext::updateClip() {
    canvas->setClip(state.clip ? visible & *state.clip : visible);
}

HDC AddContext(std::unique_ptr<DeviceContext> context) {
    return Contexts().add(std::move(context));
}
DeviceContext* FindContext(HDC dc) {
    return Contexts().find(dc);
}
bool RemoveContext(HDC dc) {
    return Contexts().take(dc) != nullptr;
}

}  // namespace win32

using namespace win32;

HDC CreateCompatibleDC(HDC dc) {
    const DeviceContext* context = FindContext(dc);
    const PixelScale scale = context ? context->canvas->scale() : PixelScale();
    return AddContext(std::make_unique<DeviceContext>(
        DeviceContext::Kind::Memory, CanvasOn(std::make_shared<Raster>(1, 1, 0xFFFFFFFF, scale))));
}

bool DeleteDC(HDC dc) {
    return RemoveContext(dc);
}

int GetDeviceCaps(HDC dc, int index) {
    const DeviceContext* context = FindContext(dc);
    if (!context) return 0;
    return context->printout ? context->printout->caps(index) : ScreenCaps(index);
}

HPEN SelectObject(HDC dc, HPEN pen) {
    return Select(dc, pen, &DrawState::pen, &DrawState::penHandle);
}
HBRUSH SelectObject(HDC dc, HBRUSH brush) {
    return Select(dc, brush, &DrawState::brush, &DrawState::brushHandle);
}
HFONT SelectObject(HDC dc, HFONT font) {
    return Select(dc, font, &DrawState::font, &DrawState::fontHandle);
}

HBITMAP SelectObject(HDC dc, HBITMAP bitmap) {
    static const HBITMAP none = static_cast<HBITMAP>(AddObject(std::make_shared<Raster>(1, 1)));
    DeviceContext* context = FindContext(dc);
    const RasterPointer* raster = FindObject<RasterPointer>(bitmap);
    if (!context || !raster || context->kind != DeviceContext::Kind::Memory) return nullptr;
    context->canvas = CanvasOn(*raster);
    context->setVisible(context->canvas->area());
    const HBITMAP previous = std::exchange(context->bitmap, bitmap);
    return previous ? previous : none;
}

int SetBkMode(HDC dc, int mode) {
    return SetState(dc, &DrawState::backgroundMode, mode, 0);
}
COLORREF SetBkColor(HDC dc, COLORREF color) {
    return SetState(dc, &DrawState::background, color, kInvalidColor);
}
COLORREF SetTextColor(HDC dc, COLORREF color) {
    return SetState(dc, &DrawState::textColor, color, kInvalidColor);
}
int SetROP2(HDC dc, int operation) {
    return SetState(dc, &DrawState::operation, operation, 0);
}
COLORREF GetTextColor(HDC dc) {
    const DeviceContext* context = FindContext(dc);
    return context ? context->state.textColor : kInvalidColor;
}

int SaveDC(HDC dc) {
    DeviceContext* context = FindContext(dc);
    if (!context) return 0;
    context->saved.push_back(context->state);
    return static_cast<int>(context->saved.size());
}

bool RestoreDC(HDC dc, int saved) {
    DeviceContext* context = FindContext(dc);
    if (!context) return false;
    const int count = static_cast<int>(context->saved.size());
    const int level = saved < 0 ? count + saved + 1 : saved;
    if (level < 1 || level > count) return false;
    context->state = context->saved[level - 1];
    context->saved.resize(level - 1);
    context->updateClip();
    return true;
}
