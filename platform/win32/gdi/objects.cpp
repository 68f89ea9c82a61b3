#include "win32/gdi/objects.h"

#include <algorithm>
#include <array>
#include <map>
#include <set>
#include <vector>

#include "win32/core/handle_table.h"
#include "win32/gdi/system_look.h"

namespace win32 {
namespace {

struct Objects {
    HandleTable<HGDIOBJ, DrawingObject> table;
    // The layer's own, which DeleteObject spares.
    std::set<HGDIOBJ> lasting;
};

Objects& AllObjects() {
    static Objects objects;
    return objects;
}

HGDIOBJ AddLasting(DrawingObject object) {
    const HGDIOBJ handle = AddObject(std::move(object));
    AllObjects().lasting.insert(handle);
    return handle;
}

// Callers make and delete the same few fonts with every paint; their measures and pictures outlive that.
FontPointer SharedFont(const LOGFONT& description) {
    constexpr std::size_t kMost = 64;
    static std::vector<FontPointer> recent;
    const auto known = std::ranges::find(recent, description, &Font::description);
    if (known != recent.end()) {
        std::rotate(recent.begin(), known, known + 1);
        return recent.front();
    }
    if (recent.size() == kMost) recent.pop_back();
    recent.insert(recent.begin(), std::make_shared<Font>(description));
    return recent.front();
}

}  // namespace

HGDIOBJ AddObject(DrawingObject object) {
    return AllObjects().table.add(std::make_unique<DrawingObject>(std::move(object)));
}

template <class Kind>
Kind* FindObject(HGDIOBJ handle) {
    DrawingObject* object = AllObjects().table.find(handle);
    return object ? std::get_if<Kind>(object) : nullptr;
}
template Pen* FindObject<Pen>(HGDIOBJ);
template Brush* FindObject<Brush>(HGDIOBJ);
template FontPointer* FindObject<FontPointer>(HGDIOBJ);
template RasterPointer* FindObject<RasterPointer>(HGDIOBJ);
template QRegion* FindObject<QRegion>(HGDIOBJ);

const FontPointer& DefaultFont() {
    return *FindObject<FontPointer>(GetStockObject(StockFont::DefaultGui));
}

}  // namespace win32

using namespace win32;

bool DeleteObject(HGDIOBJ object) {
    Objects& objects = AllObjects();
    if (objects.lasting.contains(object)) return objects.table.find(object) != nullptr;
    return objects.table.take(object) != nullptr;
}

HPEN CreatePen(int style, int width, COLORREF color) {
    return static_cast<HPEN>(AddObject(Pen{style, width < 1 ? 1 : width, color}));
}

HBRUSH CreateSolidBrush(COLORREF color) {
    return static_cast<HBRUSH>(AddObject(Brush{Brush::Kind::Solid, color, 0}));
}

HBRUSH CreateHatchBrush(int hatch, COLORREF color) {
    if (hatch < HS_HORIZONTAL || hatch > HS_DIAGCROSS) return nullptr;
    return static_cast<HBRUSH>(AddObject(Brush{Brush::Kind::Hatch, color, hatch}));
}

HFONT CreateFontIndirect(const LOGFONT& font) {
    return static_cast<HFONT>(AddObject(SharedFont(font)));
}

bool GetFontDescription(HFONT font, LOGFONT* description) {
    const FontPointer* found = FindObject<FontPointer>(font);
    if (found) *description = (*found)->description();
    return found != nullptr;
}

HPEN GetStockObject(StockPen pen) {
    static const std::array<HGDIOBJ, 3> pens = {AddLasting(Pen{PS_SOLID, 1, RGB(255, 255, 255)}),
                                                AddLasting(Pen{PS_SOLID, 1, 0}),
                                                AddLasting(Pen{PS_NULL, 1, 0})};
    return static_cast<HPEN>(pens[static_cast<int>(pen) - static_cast<int>(StockPen::White)]);
}

HBRUSH GetStockObject(StockBrush brush) {
    constexpr auto solid = [](unsigned level) {
        return Brush{Brush::Kind::Solid, RGB(level, level, level), 0};
    };
    static const std::array<HGDIOBJ, 6> brushes = {
        AddLasting(solid(255)), AddLasting(solid(192)), AddLasting(solid(128)),
        AddLasting(solid(64)),  AddLasting(solid(0)),   AddLasting(Brush{Brush::Kind::Null, 0, 0})};
    return static_cast<HBRUSH>(brushes[static_cast<int>(brush)]);
}

HFONT GetStockObject(StockFont font) {
    static std::map<StockFont, HGDIOBJ> fonts;
    HGDIOBJ& handle = fonts[font];
    if (!handle) handle = AddLasting(std::make_shared<Font>(StockDescription(font)));
    return static_cast<HFONT>(handle);
}

HBRUSH GetSysColorBrush(int index) {
    static std::map<int, HGDIOBJ> brushes;
    HGDIOBJ& handle = brushes[index];
    if (!handle) handle = AddLasting(Brush{Brush::Kind::Solid, GetSysColor(index), 0});
    return static_cast<HBRUSH>(handle);
}
