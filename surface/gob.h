// Graphic objects and the facts that differ from kind to kind.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "looks/looks.h"
#include "surface/objects.h"

namespace surface {

using namespace looks;  // what the surface shows looks as everywhere

struct KXDRAW_SECTION;

enum class GobKind {
    Arc,
    Bitmap,
    Checkbox,
    Chord,
    Ellipse,
    Graph,
    Group,
    Line,
    Ole,
    Pie,
    RadioButton,
    Rectangle,
    Report,
    RoundRectangle,
    Text,
    Button,
    GroupBox
};

// Which of the shared fields a kind uses.
struct GobTraits {
    bool pen = false;
    bool brush = false;
    bool background = false;
    bool textStyle = false;  // font and text colour can be read and set
    bool border = false;
};
const GobTraits& TraitsOf(GobKind kind);

enum class Layer { Bands = 0, Background = 1, Foreground = 2 };

// What a gob is and looks like, apart from who it is and where it stands: see kxDrawGobRefill.
struct GobLook : Look {
    GobKind kind = GobKind::Text;
    KXUSERDATA userData = nullptr;
    int tabOrder = TABORDER_NONE;

    PictureOwner picture;  // loaded when first drawn, at the size it was drawn
    int sizeMode = 0;

    // Buttons
    int verticalAlignment = 0;
    int horizontalAlignment = 0;
    bool suppressEvents = false;

    std::shared_ptr<ZVE_GRAPH> graph;

    void* oleControl = nullptr;
    KXDRAW_OLEDRAWER oleDrawer = nullptr;
    bool memberHandles = false;  // a group's
};

// Coordinates are layout pixels: unzoomed, unscrolled, from the layout's origin.
struct KXDRAW_GOB : GobLook {
    HGOB handle = nullptr;
    KXDRAW_GOB* next = nullptr;
    KXDRAW_GOB* prev = nullptr;
    KXDRAW_GOB* group = nullptr;
    KXDRAW_SECTION* section = nullptr;  // null on a layer
    Layer layer = Layer::Bands;

    // As given, not normalised; a line's end points. Changed by SetGobRect only.
    RECT rect;
    KXDRAW_ATTR* fittedFont = nullptr;  // for which the rectangle was made; null: the present one

    // Groups
    KXDRAW_GOB* firstMember = nullptr;
    KXDRAW_GOB* lastMember = nullptr;

    // Kept by GobIndex.
    RECT indexedRect;
    std::int64_t order = 0;
    int pendingSlot = -1;
    bool listed = false;
    bool indexed = false;
    unsigned lastQuery = 0;
};

}  // namespace surface
