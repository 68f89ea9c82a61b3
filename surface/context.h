// Everything one surface window knows.
#pragma once

#include <limits>
#include <map>
#include <memory>
#include <optional>
#include <unordered_map>

#include "surface/gob.h"
#include "surface/gob_index.h"
#include "surface/handle_table.h"
#include "surface/selection_marks.h"

namespace surface {

constexpr int kBarHeight = 15;

struct KXDRAW_SECTION {
    HSECTION handle = nullptr;
    DWORD color = 0;
    int boundary = 0;  // lower end of the band's area; its bar starts there
    std::string barText;
    std::string pointer;
    KXUSERDATA userData = nullptr;
    int kind = 1;  // 0: the boundary moves along X
};

struct KXDRAW_COLUMN {
    HGRIDCOLUMN handle = nullptr;
    int separator = 0;  // right edge
    int split = 0;      // 1 when a control of a numbered header band spans the separator
};

struct KXDRAW_RTEBANDS {
    struct Band {
        RECT rect;  // client pixels
        std::string text;
    };
    Band detail;
    Band header;
    Band footer;
};

struct KXDRAW_TABSTATE {
    bool newNumber = true;  // the next digit starts a number
    bool retyped = false;   // else all numbers are as they were in the end
    int current = 0;
    std::vector<KXDRAW_GOB*> entries;
    std::unordered_map<const KXDRAW_GOB*, int> before;
};

enum class CursorZone {
    None,
    TopLeft,
    TopRight,
    Top,
    BottomLeft,
    BottomRight,
    Bottom,
    Left,
    Right,
    BarAlongX,
    BarAlongY,
    LineStart,
    LineEnd,
    ColumnSeparator
};

// By how much each edge moves towards the origin.
struct Deltas {
    int left = 0;
    int top = 0;
    int right = 0;
    int bottom = 0;
    bool operator==(const Deltas&) const = default;
    bool any() const { return *this != Deltas{}; }
};

// Empty until something is placed.
struct Extents {
    int minX = std::numeric_limits<int>::max();
    int maxX = std::numeric_limits<int>::min();
    int minY = std::numeric_limits<int>::max();
    int maxY = std::numeric_limits<int>::min();
    int width() const;
    int height() const;
};

struct LabelShape {
    GobKind shape = GobKind::Rectangle;
    int width = 0;
    int height = 0;
    SIZE corners;
};

// Coordinates are layout pixels: unzoomed, unscrolled, from the layout's origin.
struct KXDRAW_CONTEXT {
    KXDRAW_CONTEXT(HWND window, HWND owner, int controlId, std::uint32_t number);
    ~KXDRAW_CONTEXT();
    KXDRAW_CONTEXT(const KXDRAW_CONTEXT&) = delete;
    KXDRAW_CONTEXT& operator=(const KXDRAW_CONTEXT&) = delete;

    HWND window = nullptr;  // null once the window is gone
    HWND owner = nullptr;
    int controlId = 0;
    int holds = 0;  // see ContextRef

    // Gobs: the list runs back to front.
    HandleTable<KXDRAW_GOB, HGOB> gobs;
    KXDRAW_GOB* firstGob = nullptr;
    KXDRAW_GOB* lastGob = nullptr;
    KXDRAW_GOB* openGroup = nullptr;
    // Its owner may still ask the group that was dissolved last for what it stands for.
    struct {
        HGOB handle = nullptr;
        KXUSERDATA userData = nullptr;
    } dissolvedGroup;
    KXDRAW_GOB* lastHit = nullptr;
    KXDRAW_GOB* selection = nullptr;
    KXDRAW_GOB* graphOnly = nullptr;
    KXDRAW_GOB* oleOnly = nullptr;
    KXDRAW_GOB* activeOle = nullptr;  // it is active in its place and has the mouse
    int gobsOnLayer[3] = {};
    // Where deleted gobs stood among the others, for those that are made again.
    std::unordered_map<HGOB, std::int64_t> deletedOrders;
    GobIndex index;
    Extents extents;

    HandleTable<KXDRAW_ATTR, HATTR> attributes;
    std::map<AttributeLook, KXDRAW_ATTR*> attributeOfLook;
    KXDRAW_ATTR* defaultFont = nullptr;  // of band bars and tab-order numbers

    // Bands from top to bottom, columns from left to right.
    HandleTable<KXDRAW_SECTION, HSECTION> sectionTable;
    std::vector<KXDRAW_SECTION*> sections;
    KXDRAW_SECTION* hotSection = nullptr;  // its bar is under the pointer or being dragged
    int hotSectionOrigin = -1;
    HandleTable<KXDRAW_COLUMN, HGRIDCOLUMN> columnTable;
    std::vector<KXDRAW_COLUMN*> columns;
    KXDRAW_COLUMN* hotColumn = nullptr;
    int hotColumnOrigin = -1;
    std::unique_ptr<KXDRAW_RTEBANDS> richTextBands;
    std::optional<LabelShape> label;

    // View
    DWORD backgroundColor = COLORNUMBER_WINDOW;
    int units = 0;
    int dpiX = 96;
    int dpiY = 96;
    int zoom = 0;  // percent; 0: not zoomed
    POINT origin;  // of the layout inside the window
    POINT scroll;
    SIZE scrollRange;
    SIZE client;
    SIZE line{50, 50};
    bool outlineMode = false;
    bool gridShown = false;
    bool snap = true;
    SIZE grid{4, 4};
    SIZE handleSize;

    // Pointer and keys
    HCURSOR zoneCursor = nullptr;
    HCURSOR columnCursor = nullptr;
    CursorZone zone = CursorZone::None;
    bool captured = false;
    bool buttonDown = false;
    KXDRAW_GOB* dragged = nullptr;  // what was selected when the drag under way began
    Deltas pendingDeltas;           // the step that the owner is being asked about
    Deltas acceptedDeltas;          // where the drag outline stands
    POINT anchor;
    std::optional<POINT> lastPoint;  // where the owner last accepted a step; unknown after a scroll
    bool outlineShown = false;
    bool lassoMode = false;
    RECT lasso;  // from the press to the pointer
    std::uintptr_t lassoTimer = 0;
    std::uintptr_t dragTimer = 0;
    int reportedKey = 0;

    // As they stand on the screen.
    Marks handles;
    Marks gesture;

    std::unique_ptr<KXDRAW_TABSTATE> tabState;  // while the tab order is edited
    bool modified = false;

    bool zoomed() const { return zoom != 0; }
    bool singleObject() const { return graphOnly || oleOnly; }
    int barHeight() const { return label ? 0 : kBarHeight; }
};

// Keeps the context alive while it is used: an owner may destroy the window inside a notification.
class ContextRef {
  public:
    explicit ContextRef(HWND window);
    ~ContextRef();
    ContextRef(const ContextRef&) = delete;
    ContextRef& operator=(const ContextRef&) = delete;
    explicit operator bool() const { return context_ != nullptr; }
    KXDRAW_CONTEXT* operator->() const { return context_; }
    KXDRAW_CONTEXT& operator*() const { return *context_; }

  private:
    KXDRAW_CONTEXT* context_;
};

// A surface with one of its gobs; false when either is missing.
class GobRef {
  public:
    GobRef(HWND window, HGOB handle) : context(window), gob(context ? context->gobs.find(handle) : nullptr) {}
    GobRef(HWND window, HGOB handle, GobKind kind) : GobRef(window, handle) {
        gob = gob && gob->kind == kind ? gob : nullptr;
    }
    explicit operator bool() const { return gob != nullptr; }
    KXDRAW_GOB* operator->() const { return gob; }

    ContextRef context;
    KXDRAW_GOB* gob;
};

template <class Record>
auto HandleOf(const Record* record) -> decltype(record->handle) {
    return record ? record->handle : nullptr;
}

// Sends a notification and answers the owner's reply. Everything read from the context before may have
// changed afterwards.
LRESULT NotifyOwner(KXDRAW_CONTEXT& context, WORD code);

}  // namespace surface
