// What stands on the page and in the dialogs of edit styles: a pane for each kind of style, of which one is
// shown.
#pragma once

#include "dialogs/columns/edit_style.h"

namespace edit_style {

enum Id {
    kName = 111,
    kStyle = 113,
    kCheckBoxPane,
    kEditPane,
    kRadioPane,
    kListPane,
    kChildPane,
    kCodes = 120,
    kAdd,
    kDelete,
    kInsert,
    kMasks,
    kMaskPane,
    kMasksLabel,
    kMask,
    kMaskLabel,
    kTest,
    kHelp,
    kTestLabel,
};

}  // namespace edit_style

// The pane of the page's kind, with the test field and the lists as its style asks for them.
void pzvShowEditStylePane(HWND dialog, PZV_EDITSTYLEPAGE& page);
// The masks that suit values of the type.
void pzvShowMasks(HWND dialog, int columnType);
