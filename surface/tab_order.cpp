#include "surface/tab_order.h"

#include <algorithm>

#include "surface/geometry.h"
#include "surface/hit_test.h"
#include "surface/input.h"
#include "surface/painting.h"
#include "win32/owned.h"

namespace surface {
namespace {

constexpr int kNoPlace = 0;    // shown, but not visited
constexpr int kFixed = 32766;  // kept by renumbering
constexpr int kStep = 10;
constexpr int kLargestOrder = 9999;

constexpr COLORREF kRed = RGB(255, 0, 0);
constexpr COLORREF kBlue = RGB(0, 0, 255);

SIZE NumberSize(KXDRAW_CONTEXT& context) {
    const win32::WindowDC dc(context.window);
    const win32::Selected font(dc, ScreenFont(context, *context.defaultFont));
    return GetTextExtent(dc, "9999");
}

// Sits on the gob's top edge.
RECT BoxOf(const KXDRAW_CONTEXT& context, const KXDRAW_GOB& gob, SIZE number) {
    const RECT rect = GobWindowRect(context, gob);
    const int bottom = rect.top + 2;
    return {rect.left, bottom - (number.cy + 1), rect.left + number.cx + 1, bottom};
}

void Collect(KXDRAW_GOB* first, const KXDRAW_SECTION* section, std::vector<KXDRAW_GOB*>& entries) {
    for (KXDRAW_GOB* gob = first; gob; gob = gob->next) {
        const bool numbered = gob->tabOrder <= 0x7FFF;
        if (numbered && (!section || gob->section == section))
            entries.push_back(gob);
        else
            Collect(gob->firstMember, section, entries);
    }
}

void SortEntries(KXDRAW_TABSTATE& state) {
    std::stable_sort(state.entries.begin(), state.entries.end(),
                     [](const KXDRAW_GOB* a, const KXDRAW_GOB* b) { return a->tabOrder < b->tabOrder; });
}

bool HasPlace(const KXDRAW_GOB* gob) {
    return gob->tabOrder != kNoPlace && gob->tabOrder != kFixed;
}

void Renumber(KXDRAW_TABSTATE& state) {
    SortEntries(state);
    int order = 0;
    for (KXDRAW_GOB* gob : state.entries)
        if (HasPlace(gob)) gob->tabOrder = order += kStep;
}

void RepaintBoxes(KXDRAW_CONTEXT& context, std::initializer_list<const KXDRAW_GOB*> gobs) {
    const SIZE number = NumberSize(context);
    for (const KXDRAW_GOB* gob : gobs) {
        const RECT box = BoxOf(context, *gob, number);
        InvalidateRect(context.window, &box, true);
    }
    UpdateWindow(context.window);
}

void MakeCurrent(KXDRAW_CONTEXT& context, int index) {
    KXDRAW_TABSTATE& state = *context.tabState;
    const KXDRAW_GOB* before = state.entries[static_cast<std::size_t>(state.current)];
    state.current = index;
    state.newNumber = true;
    RepaintBoxes(context, {before, state.entries[static_cast<std::size_t>(index)]});
}

void SetCurrentOrder(KXDRAW_CONTEXT& context, int order) {
    KXDRAW_TABSTATE& state = *context.tabState;
    KXDRAW_GOB* gob = state.entries[static_cast<std::size_t>(state.current)];
    state.newNumber = false;
    state.retyped = true;
    gob->tabOrder = order;
    RepaintBoxes(context, {gob});
}

int IndexAfter(const std::vector<KXDRAW_GOB*>& entries, int current) {
    const int next = (current + 1) % static_cast<int>(entries.size());
    const auto found = std::find_if(entries.begin() + next, entries.end(),
                                    [](const KXDRAW_GOB* gob) { return gob->tabOrder != kNoPlace; });
    return found == entries.end() ? next : static_cast<int>(found - entries.begin());
}

int IndexBefore(const std::vector<KXDRAW_GOB*>& entries, int current) {
    const int last = static_cast<int>(entries.size()) - 1;
    const int previous = current ? current - 1 : last;
    return entries[static_cast<std::size_t>(previous)]->tabOrder == kNoPlace ? last : previous;
}

void Walk(KXDRAW_CONTEXT& context, bool backwards) {
    KXDRAW_TABSTATE& state = *context.tabState;
    const KXDRAW_GOB* current = state.entries[static_cast<std::size_t>(state.current)];
    SortEntries(state);
    state.current = static_cast<int>(std::find(state.entries.begin(), state.entries.end(), current) -
                                     state.entries.begin());
    MakeCurrent(context, backwards ? IndexBefore(state.entries, state.current)
                                   : IndexAfter(state.entries, state.current));
}

}  // namespace

void TabOrderKey(KXDRAW_CONTEXT& context, int key) {
    if (context.tabState->entries.empty()) return;
    if (key == VK_BACK)
        SetCurrentOrder(context, kNoPlace);
    else if (key == VK_TAB)
        Walk(context, GetKeyState(VK_SHIFT) < 0);
}

void TabOrderChar(KXDRAW_CONTEXT& context, int character) {
    const KXDRAW_TABSTATE& state = *context.tabState;
    if (character < '0' || character > '9' || state.entries.empty()) return;
    const int soFar =
        state.newNumber ? 0 : state.entries[static_cast<std::size_t>(state.current)]->tabOrder * 10;
    if (soFar > kLargestOrder) {
        MessageBeep(0);
        return;
    }
    SetCurrentOrder(context, soFar + character - '0');
}

void TabOrderClick(KXDRAW_CONTEXT& context, POINT clientPoint) {
    const std::vector<KXDRAW_GOB*>& entries = context.tabState->entries;
    const SIZE number = NumberSize(context);
    const auto hit = std::find_if(entries.begin(), entries.end(), [&](KXDRAW_GOB* gob) {
        return gob->memberHandles ? GobIsHit(context, *gob, clientPoint)
                                  : PtInRect(BoxOf(context, *gob, number), clientPoint);
    });
    if (hit != entries.end()) MakeCurrent(context, static_cast<int>(hit - entries.begin()));
}

void DrawTabNumbers(KXDRAW_CONTEXT& context, HDC dc) {
    const KXDRAW_TABSTATE& state = *context.tabState;
    const SIZE number = NumberSize(context);
    const int saved = SaveDC(dc);
    const win32::Owned red(CreateSolidBrush(kRed));
    SelectObject(dc, GetStockObject(StockPen::Null));
    SelectObject(dc, ScreenFont(context, *context.defaultFont));
    SetBkMode(dc, TRANSPARENT);
    for (std::size_t index = 0; index < state.entries.size(); ++index) {
        const KXDRAW_GOB& gob = *state.entries[index];
        RECT box = BoxOf(context, gob, number);
        if (!RectVisible(dc, box)) continue;
        const bool current = index == static_cast<std::size_t>(state.current);
        SelectObject(dc, current ? red.get() : GetStockObject(StockBrush::Null));
        Rectangle(dc, box.left, box.top, box.right, box.bottom);
        SetTextColor(dc, current ? kBlue : kRed);
        DrawText(dc, std::to_string(gob.tabOrder), &box, DT_RIGHT | DT_VCENTER | DT_SINGLELINE | DT_NOPREFIX);
    }
    RestoreDC(dc, saved);
}

}  // namespace surface

using namespace surface;

int kxDrawStartTab(HWND window, HSECTION handle) {
    const ContextRef context(window);
    const KXDRAW_SECTION* section = context ? context->sectionTable.find(handle) : nullptr;
    if (!context || (handle && !section)) return 0;
    CancelGesture(*context);
    context->modified = true;
    context->tabState = std::make_unique<KXDRAW_TABSTATE>();
    KXDRAW_TABSTATE& state = *context->tabState;
    Collect(context->firstGob, section, state.entries);
    for (const KXDRAW_GOB* gob : state.entries) state.before[gob] = gob->tabOrder;
    Renumber(state);
    const auto first = std::find_if(state.entries.begin(), state.entries.end(), HasPlace);
    state.current = first == state.entries.end() ? 0 : static_cast<int>(first - state.entries.begin());
    InvalidateAll(*context);
    return static_cast<int>(state.entries.size());
}

void kxDrawStopTab(HWND window) {
    const ContextRef context(window);
    if (context && context->tabState) {
        KXDRAW_TABSTATE& state = *context->tabState;
        Renumber(state);
        if (!state.retyped)
            for (KXDRAW_GOB* gob : state.entries) gob->tabOrder = state.before.at(gob);
        context->tabState.reset();
        InvalidateAll(*context);
    }
}

int kxDrawGetTabOrder(HWND window, HGOB handle) {
    const GobRef gob(window, handle);
    return gob ? gob->tabOrder : TABORDER_NONE;
}

void kxDrawSetTabOrder(HWND window, HGOB handle, int order) {
    if (const GobRef gob(window, handle); gob) {
        gob->tabOrder = order & 0xFFFF;
        if (gob.context->tabState) gob.context->tabState->retyped = true;
        gob.context->modified = true;
    }
}

int kxDrawGetTabRect(HWND window, HGOB handle, RECT* rect) {
    *rect = {};
    const GobRef gob(window, handle);
    if (!gob) return -1;
    *rect = BoxOf(*gob.context, *gob.gob, NumberSize(*gob.context));
    return 0;
}

int kxDrawGetTabWindowRect(HWND window, HGOB gob, RECT* rect) {
    kxDrawGetTabRect(window, gob, rect);
    return 0;
}
