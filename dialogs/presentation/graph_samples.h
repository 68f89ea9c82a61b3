// Graphs as dialogs show them: the types to choose from, each with its picture, and a sample.
#pragma once

#include <optional>

#include "engine/graph/graph.h"
#include "win32/owned.h"

// The object's source and the engine number the types differently. 0, and a column graph, for an unknown one.
int pzvGraphTypeCode(int engineType);
int pzvGraphTypeOf(int code);

namespace graphs {

// Shown in a static with SS_BITMAP.
class Sample {
  public:
    void show(HWND dialog, int control, const ZVE_GRAPH& graph, SIZE size);

  private:
    win32::Owned<HBITMAP> picture_;
};

constexpr DialogControl TypeListControl(int id) {
    return dialog::control(WC_LISTVIEW, id, "",
                           WS_TABSTOP | WS_BORDER | LVS_ICON | LVS_SINGLESEL | LVS_SHOWSELALWAYS)
        .size(56, 18);
}
// The types are the engine's.
class TypeList {
  public:
    void open(HWND dialog, int control, int type);
    std::optional<int> chosen() const;

  private:
    HWND list_ = nullptr;
    win32::Owned<HIMAGELIST> icons_;
};

}  // namespace graphs
