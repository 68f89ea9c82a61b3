// "SysTabControl32"
#pragma once

#include <QTabWidget>

#include "win32/controls/control.h"

namespace win32 {

class TabControl final : public QTabWidget, public Control {
  public:
    TabControl(const CREATESTRUCT& create, QWidget* parent);

  protected:
    std::optional<LRESULT> answer(UINT message, WPARAM wParam, LPARAM lParam) override;

  private:
    bool has(int place) const { return place >= 0 && place < count(); }
    LRESULT insert(int place, const TCITEM& item);
    LRESULT choose(int place);
    void shrinkToPage(RECT& room) const;
};

}  // namespace win32
