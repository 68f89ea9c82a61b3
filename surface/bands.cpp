// Bands and how the layout follows them.
#include "surface/bands.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "surface/geometry.h"
#include "surface/gob_list.h"
#include "surface/input.h"

namespace surface {
namespace {

void InvalidateBar(const KXDRAW_CONTEXT& context, const KXDRAW_SECTION& section) {
    if (context.window) {
        RECT bar = SectionBarRect(context, section);
        InflateRect(&bar, 1, 1);
        InvalidateRect(context.window, &bar, true);
    }
}

// Everything from the boundary down has moved.
void InvalidateFrom(const KXDRAW_CONTEXT& context, int boundary) {
    if (context.window) {
        const RECT strip{0, WindowY(context, boundary) - 1, context.client.cx + 1, context.client.cy + 1};
        InvalidateRect(context.window, &strip, true);
    }
}

void DropSection(KXDRAW_CONTEXT& context, KXDRAW_SECTION& section) {
    if (context.hotSection == &section) {
        context.hotSection = nullptr;
    }
    std::erase(context.sections, &section);
    context.sectionTable.remove(section);
}

// The band has grown by the distance.
void LetLayoutFollow(KXDRAW_CONTEXT& context, KXDRAW_SECTION& section, int distance) {
    if (distance) {
        context.modified = true;
        GrowExtentsY(context, section.boundary);
        ShiftBelow(context, section, distance);
        UpdateWindow(context.window);
    }
}

KXDRAW_SECTION& AddSection(KXDRAW_CONTEXT& context, std::size_t place, KXUSERDATA data, int kind,
                           int boundary, std::string_view barText) {
    KXDRAW_SECTION& section = context.sectionTable.add(std::make_unique<KXDRAW_SECTION>());
    section.userData = data;
    section.kind = kind;
    section.boundary = boundary;
    section.barText = barText;
    context.sections.insert(context.sections.begin() + static_cast<std::ptrdiff_t>(place), &section);
    context.modified = true;
    GrowExtentsY(context, boundary);
    InvalidateFrom(context, SectionTop(context, section));
    return section;
}

// A surface with one of its bands.
class SectionRef {
  public:
    SectionRef(HWND window, HSECTION handle)
        : context(window), section(context ? SectionOf(*context, handle) : nullptr) {}
    explicit operator bool() const { return section != nullptr; }
    KXDRAW_SECTION* operator->() const { return section; }

    ContextRef context;
    KXDRAW_SECTION* section;
};

}  // namespace

KXDRAW_SECTION* SectionOf(const KXDRAW_CONTEXT& context, HSECTION handle) {
    return context.sectionTable.find(handle);
}

void SetBoundary(KXDRAW_CONTEXT& context, KXDRAW_SECTION& section, int boundary) {
    InvalidateFrom(context, std::min(section.boundary, boundary));
    section.boundary = boundary;
    GrowExtentsY(context, boundary);
    context.modified = true;
}

void ShiftBelow(KXDRAW_CONTEXT& context, const KXDRAW_SECTION& section, int distance) {
    // Bands without a height or a bar end at the same place, so only their order tells what lies below.
    const std::vector<KXDRAW_SECTION*> below(std::ranges::find(context.sections, &section) + 1,
                                             context.sections.end());
    const auto follow = [&](KXDRAW_GOB& gob) {
        if (gob.section && std::ranges::find(below, gob.section) != below.end()) {
            MoveGob(context, gob, {0, -distance, 0, -distance});
        }
    };
    for (KXDRAW_GOB* gob = context.firstGob; gob; gob = gob->next) {
        follow(*gob);
        if (!gob->section && gob->layer == Layer::Bands && gob->firstMember) {
            for (KXDRAW_GOB* member = gob->firstMember; member; member = member->next) {
                follow(*member);
            }
            FitGroup(context, *gob);
        }
    }
    for (KXDRAW_SECTION* other : below) {
        SetBoundary(context, *other, other->boundary + distance);
    }
    InvalidateFrom(context, section.boundary - std::abs(distance));
}

void DragSectionTo(KXDRAW_CONTEXT& context, POINT layoutPoint) {
    KXDRAW_SECTION& section = *context.hotSection;
    const int pointer = section.kind == 0 ? layoutPoint.x : layoutPoint.y;
    const int boundary = std::max(0, pointer - context.barHeight() / 2);
    if (boundary >= SectionTop(context, section)) {
        section.boundary = boundary;
        UpdateGesture(context);
    }
}

bool DrawSurfaceEndSectionDrag(KXDRAW_CONTEXT& context) {
    KXDRAW_SECTION* section = std::exchange(context.hotSection, nullptr);
    const int origin = std::exchange(context.hotSectionOrigin, -1);
    UpdateGesture(context);
    if (!section || origin < 0) {
        return false;
    }
    LetLayoutFollow(context, *section, section->boundary - origin);
    return section->boundary != origin;
}

}  // namespace surface

using namespace surface;

HSECTION kxDrawSection(HWND window, KXUSERDATA data, int kind, int boundary, std::string_view barText,
                       DWORD color, const char* pointer) {
    const ContextRef context(window);
    if (!context) {
        return nullptr;
    }
    KXDRAW_SECTION& section = AddSection(*context, context->sections.size(), data, kind,
                                         UnitsToPixelsY(*context, boundary), barText);
    section.color = color;
    section.pointer = pointer ? pointer : "";
    return section.handle;
}

HSECTION kxDrawSectionInsert(HWND window, KXUSERDATA data, int kind, HSECTION after,
                             std::string_view barText) {
    const SectionRef above(window, after);
    if (!above) {
        return nullptr;
    }
    KXDRAW_CONTEXT& context = *above.context;
    CancelGesture(context);
    const auto place = std::find(context.sections.begin(), context.sections.end(), above.section) + 1;
    const int boundary = above->boundary + context.barHeight();
    KXDRAW_SECTION& section = AddSection(context, static_cast<std::size_t>(place - context.sections.begin()),
                                         data, kind, boundary, barText);
    section.color = COLORNUMBER_TRANSPARENT;
    ShiftBelow(context, section, context.barHeight());
    return section.handle;
}

void kxDrawSectionDelete(HWND window, HSECTION handle) {
    const ContextRef context(window);
    KXDRAW_SECTION* section = context ? SectionOf(*context, handle) : nullptr;
    if (!context || (handle && !section)) {
        return;
    }
    CancelGesture(*context);
    context->modified = true;
    if (section) {
        const int end = section->boundary + context->barHeight();
        ShiftBelow(*context, *section, SectionTop(*context, *section) - end);
        InvalidateFrom(*context, SectionTop(*context, *section) - context->barHeight());
    }
    // What the owner left in a band that goes belongs to none.
    context->gobs.forEach([&](KXDRAW_GOB& gob) {
        if (gob.section && (!section || gob.section == section)) {
            gob.section = nullptr;
        }
    });
    if (section) {
        DropSection(*context, *section);
        return;
    }
    while (!context->sections.empty()) {
        DropSection(*context, *context->sections.back());
    }
    InvalidateAll(*context);
}

bool kxDrawSectionRestoreHandle(HWND window, HSECTION handle, HSECTION former) {
    const SectionRef section(window, handle);
    return section && section.context->sectionTable.rename(*section.section, former);
}

void kxDrawSectionSize(HWND window, HSECTION handle, int deltaPixels) {
    const SectionRef section(window, handle);
    if (!section) {
        return;
    }
    CancelGesture(*section.context);
    section->boundary += deltaPixels;
    LetLayoutFollow(*section.context, *section.section, deltaPixels);
}

void kxDrawSectionText(HWND window, HSECTION handle, std::string_view text) {
    if (const SectionRef section(window, handle); section) {
        section->barText = text;
        InvalidateBar(*section.context, *section.section);
    }
}

std::string kxDrawGetSectionText(HWND window, HSECTION handle) {
    const SectionRef section(window, handle);
    return section ? section->barText : std::string();
}

void kxDrawSetSectionPointer(HWND window, HSECTION handle, const char* pointer) {
    if (const SectionRef section(window, handle); section) {
        section->pointer = pointer ? pointer : "";
        section.context->modified = true;
    }
}

std::string kxDrawGetSectionPointer(HWND window, HSECTION handle) {
    const SectionRef section(window, handle);
    return section ? section->pointer : std::string();
}

void kxDrawSetSectionColor(HWND window, HSECTION handle, DWORD color) {
    if (const SectionRef section(window, handle); section) {
        section->color = color;
        section.context->modified = true;
        InvalidateAll(*section.context);
    }
}

DWORD kxDrawGetSectionColor(HWND window, HSECTION handle) {
    const SectionRef section(window, handle);
    return section ? section->color : 0xFFFFFFFF;
}

int kxDrawSetSectionPos(HWND window, HSECTION handle, int boundary) {
    const SectionRef section(window, handle);
    if (!section) {
        return -1;
    }
    const int before = PixelsToUnitsY(*section.context, section->boundary);
    SetBoundary(*section.context, *section.section, UnitsToPixelsY(*section.context, boundary));
    return before;
}

int kxDrawGetSectionPos(HWND window, HSECTION handle) {
    const SectionRef section(window, handle);
    if (!section) {
        return -1;
    }
    return section->kind == 0 ? PixelsToUnitsX(*section.context, section->boundary)
                              : PixelsToUnitsY(*section.context, section->boundary);
}

int kxDrawGetSectionStart(HWND window, HSECTION handle) {
    const SectionRef section(window, handle);
    return section ? PixelsToUnitsY(*section.context, SectionTop(*section.context, *section.section)) : 0;
}

int kxDrawGetSectionHeight(HWND window, HSECTION handle) {
    const SectionRef section(window, handle);
    return section ? PixelsToUnitsY(*section.context,
                                    section->boundary - SectionTop(*section.context, *section.section))
                   : -1;
}

std::vector<KXDRAW_BANDPLACE> kxDrawGetSectionPlaces(HWND window) {
    std::vector<KXDRAW_BANDPLACE> places;
    if (const ContextRef context(window); context) {
        int top = 0;
        for (const KXDRAW_SECTION* section : context->sections) {
            const int barEnd = section->boundary + context->barHeight();
            places.push_back({section->handle, top, section->boundary, barEnd});
            top = barEnd;
        }
    }
    return places;
}

int kxDrawGetSectionBarHeight(HWND window) {
    const ContextRef context(window);
    return context ? PixelsToUnitsY(*context, context->barHeight()) : -1;
}

int kxDrawGetSectionRect(HWND window, HSECTION handle, RECT* bar) {
    const SectionRef section(window, handle);
    *bar = section ? SectionBarRect(*section.context, *section.section) : RECT{};
    return 0;
}

HSECTION kxDrawGetSectionFirst(HWND window) {
    const ContextRef context(window);
    return context && !context->sections.empty() ? context->sections.front()->handle : nullptr;
}

HSECTION kxDrawGetSectionNext(HWND window, HSECTION handle) {
    const SectionRef section(window, handle);
    if (!section || section.section == section.context->sections.back()) {
        return nullptr;
    }
    const std::vector<KXDRAW_SECTION*>& sections = section.context->sections;
    return (*(std::find(sections.begin(), sections.end(), section.section) + 1))->handle;
}

HSECTION kxDrawGetSectionCurrent(HWND window) {
    const ContextRef context(window);
    return context ? HandleOf(context->hotSection) : nullptr;
}

KXUSERDATA kxDrawSectionGetUserdata(HWND window, HSECTION handle) {
    const SectionRef section(window, handle);
    return section ? section->userData : nullptr;
}
