#include <QScrollBar>

#include "win32/controls/button_control.h"
#include "win32/controls/combo_box.h"
#include "win32/controls/edit_control.h"
#include "win32/controls/list_box.h"
#include "win32/controls/list_view.h"
#include "win32/controls/static_control.h"
#include "win32/controls/tab_control.h"
#include "win32/controls/tree_view.h"
#include "win32/controls/up_down.h"

namespace win32 {
namespace {

class ScrollBar final : public QScrollBar, public Control {
  public:
    ScrollBar(const CREATESTRUCT& create, QWidget* parent)
        : QScrollBar((create.style & SBS_VERT) ? Qt::Vertical : Qt::Horizontal, parent) {
        setRange(0, 100);
    }

  protected:
    void created() override { ForwardScrollBar(this, GetParent(handle()), handle()); }
    std::optional<LRESULT> answer(UINT, WPARAM, LPARAM) override { return std::nullopt; }
};

}  // namespace

void RegisterControls() {
    RegisterControl("STATIC", MakeControl<StaticControl>);
    RegisterControl("EDIT", MakeEdit);
    RegisterControl("BUTTON", MakeButton);
    RegisterControl("LISTBOX", MakeControl<ListBox>);
    RegisterControl("COMBOBOX", MakeControl<ComboBox>);
    RegisterControl("SCROLLBAR", MakeControl<ScrollBar>);
    RegisterControl(WC_TREEVIEW, MakeControl<TreeView>);
    RegisterControl(WC_LISTVIEW, MakeControl<ListView>);
    RegisterControl(WC_TABCONTROL, MakeControl<TabControl>);
    RegisterControl(UPDOWN_CLASS, MakeControl<UpDown>);
}

}  // namespace win32
