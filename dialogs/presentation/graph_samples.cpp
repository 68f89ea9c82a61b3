/*
 * Translates graph types between the numbers of the source and those of the engine, and draws
 * example graphs into bitmaps for dialogs. A single table serves both translations and the list of
 * types, where a row's index is at once its place in the table and the index of its icon. The
 * icons and the sample come from the same Draw, which lays out example points at the wanted size.
 */
#include "dialogs/presentation/graph_samples.h"

#include <algorithm>
#include <utility>

#include "looks/graph/graph.h"

namespace {

struct Type {
    const char* name;
    int code;  // in the source
    int type;
};
// The order is that in which the list offers the types. Neither number follows from the other:
// Column is 7 in the source and 6 for the engine, while 3D Area is 15 in both.
constexpr Type kTypes[] = {
    {"Area", 1, 0},
    {"Bar", 2, 1},
    {"Column", 7, 6},
    {"Line", 12, 11},
    {"Pie", 13, 12},
    {"Scatter", 14, 13},
    {"3D Area", 15, 15},
    {"3D Bar", 3, 2},
    {"3D Column", 8, 7},
    {"3D Line", 16, 16},
    {"3D Pie", 17, 14},
    {"Stacked Bar", 5, 4},
    {"Stacked Column", 10, 9},
    {"Solid Bar", 4, 3},
    {"Solid Column", 9, 8},
    {"Solid Stacked Bar", 6, 5},
    {"Solid Stacked Column", 11, 10},
};

win32::Owned<HBITMAP> Draw(HWND dialog, const ZVE_GRAPH& graph, SIZE size) {
    const win32::WindowDC window(dialog);
    // Made to suit the window and not the memory DC, since a new memory DC holds a monochrome
    // bitmap and would yield another one.
    win32::Owned picture(CreateCompatibleBitmap(window, size.cx, size.cy));
    const win32::Owned dc(CreateCompatibleDC(window));
    const win32::Selected drawn(dc, picture.get());
    looks::Canvas canvas({}, dc, looks::Canvas::Device::Screen, {}, {}, {0, 0, size.cx, size.cy});
    // A new bitmap has no defined content, and the icons have a transparent background, so the
    // window's colour has to be laid down first.
    canvas.fill(canvas.area(), GetSysColor(COLOR_WINDOW));
    const auto points = looks::graph::ExamplePoints(graph);
    looks::graph::Draw(canvas, looks::graph::LayOut(graph, points, size), {});
    return picture;
}

// Only its values, in two series where these make the difference.
ZVE_GRAPH IconOf(int type) {
    ZVE_GRAPH icon;
    icon.type = type;
    icon.backColor = COLORNUMBER_TRANSPARENT;
    for (ZVE_GRAPHAXIS& axis : icon.axes) axis.majorTic = 0;
    // The engine's numbers of the four stacked types in kTypes, solid ones included; without a
    // series there would be nothing to stack.
    constexpr int kStacked[] = {4, 5, 9, 10};
    icon.useSeries = std::ranges::find(kStacked, type) != std::end(kStacked);
    return icon;
}

}  // namespace

int pzvGraphTypeCode(int engineType) {
    // No row has the code 0, so that result can't be confused with a known type.
    const auto found = std::ranges::find(kTypes, engineType, &Type::type);
    return found == std::end(kTypes) ? 0 : found->code;
}

int pzvGraphTypeOf(int code) {
    constexpr int kColumn = 6;
    const auto found = std::ranges::find(kTypes, code, &Type::code);
    return found == std::end(kTypes) ? kColumn : found->type;
}

namespace graphs {

void Sample::show(HWND dialog, int control, const ZVE_GRAPH& graph, SIZE size) {
    // The old bitmap is held until the function ends, so the control has been given the new one
    // before the old is released.
    const auto before = std::exchange(picture_, Draw(dialog, graph, size));
    SendDlgItemMessage(dialog, control, STM_SETIMAGE, IMAGE_BITMAP, reinterpret_cast<LPARAM>(picture_.get()));
}

void TypeList::open(HWND dialog, int control, int chosen) {
    constexpr SIZE kIcon{32, 32};
    list_ = GetDlgItem(dialog, control);
    icons_ = win32::Owned(ImageList_Create(kIcon.cx, kIcon.cy, 0, static_cast<int>(std::size(kTypes)), 1));
    // The image list copies each bitmap, so the temporary one may go at once. Adding them in table
    // order makes image i belong to row i.
    for (const Type& type : kTypes) ImageList_Add(icons_, Draw(dialog, IconOf(type.type), kIcon));
    SendMessage(list_, LVM_SETIMAGELIST, LVSIL_NORMAL, reinterpret_cast<LPARAM>(icons_.get()));
    for (int i = 0; i < static_cast<int>(std::size(kTypes)); ++i) {
        const bool isChosen = kTypes[i].type == chosen;
        const LVITEM item{.mask = LVIF_TEXT | LVIF_IMAGE | LVIF_STATE,
                          .iItem = i,
                          .state = isChosen ? LVIS_SELECTED | LVIS_FOCUSED : 0,
                          .stateMask = LVIS_SELECTED | LVIS_FOCUSED,
                          .pszText = kTypes[i].name,
                          .iImage = i};
        SendMessage(list_, LVM_INSERTITEM, 0, reinterpret_cast<LPARAM>(&item));
        // With so many icons the chosen one may lie out of view. If the table lacks the type, no
        // row is selected and chosen returns nothing.
        if (isChosen) SendMessage(list_, LVM_ENSUREVISIBLE, static_cast<WPARAM>(i), 0);
    }
}

std::optional<int> TypeList::chosen() const {
    // The search begins before the first row, and as the list allows a single selection, the first
    // hit is the only one. The row found indexes kTypes directly, so the list must keep the
    // table's order.
    const LRESULT row = SendMessage(list_, LVM_GETNEXTITEM, static_cast<WPARAM>(-1), LVNI_SELECTED);
    return row < 0 ? std::nullopt : std::optional(kTypes[row].type);
}

}  // namespace graphs
