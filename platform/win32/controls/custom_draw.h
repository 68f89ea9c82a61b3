// NM_CUSTOMDRAW: a tree's or list view's parent chooses the colours of single items.
#pragma once

#include <QStyledItemDelegate>

#include "win32/controls/control.h"

namespace win32 {

class CustomDraw {
  public:
    // Before each painting of the control.
    void begin(HWND control);
    void color(std::uintptr_t item, LPARAM parameter, QStyleOptionViewItem& option) const;

  private:
    HWND control_ = nullptr;
    bool perItem_ = false;
};

}  // namespace win32
