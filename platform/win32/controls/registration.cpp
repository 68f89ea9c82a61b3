/*
 * Makes the standard control classes known by name, so that windows can be created from them. A
 * table pairs each class name with a factory for its widget, and one loop registers them all with
 * the same window procedure and class styles. The scroll bar is defined here as well, as a thin
 * layer over Qt's own.
 */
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
    // SBS_HORZ is 0 and can't be tested for, so a bar without SBS_VERT is horizontal.
    ScrollBar(const CREATESTRUCT& create, QWidget* parent)
        : QScrollBar((create.style & SBS_VERT) ? Qt::Vertical : Qt::Horizontal, parent) {
        setRange(0, 100);
        setCursor(Qt::ArrowCursor);  // and not what the window below shows beside it
    }

  protected:
    void keyPressEvent(QKeyEvent* event) override {
        // Qt turns the arrow keys round for all scroll bars, which is right for upright ones only.
        setInvertedControls(orientation() == Qt::Vertical);
        // The base class reads the inversion while it handles the key, so it is set just before
        // and put back to true straight after.
        QScrollBar::keyPressEvent(event);
        setInvertedControls(true);
    }
    void created() override { ForwardScrollBar(this, GetParent(handle()), handle()); }
    // Leaves every message unanswered, as the bar has none of its own to handle.
    std::optional<LRESULT> answer(UINT, WPARAM, LPARAM) override { return std::nullopt; }
};

struct StandardClass {
    std::string_view name;
    WidgetFactory makeWidget;
};
// A control has to be listed here to be registered by RegisterControls.
constexpr StandardClass kStandardClasses[] = {
    {"STATIC", MakeControl<StaticControl>},
    {"EDIT", MakeEdit},
    {"BUTTON", MakeButton},
    {"LISTBOX", MakeControl<ListBox>},
    {"COMBOBOX", MakeControl<ComboBox>},
    {"SCROLLBAR", MakeControl<ScrollBar>},
    {WC_TREEVIEW, MakeControl<TreeView>},
    {WC_LISTVIEW, MakeControl<ListView>},
    {WC_TABCONTROL, MakeControl<TabControl>},
    {UPDOWN_CLASS, MakeControl<UpDown>},
};

bool RegisterControl(std::string_view className, WidgetFactory makeWidget) {
    WNDCLASS description;
    description.lpszClassName = className;
    description.lpfnWndProc = Control::procedure;
    // CS_DBLCLKS is what makes a window class receive double-click messages, and CS_GLOBALCLASS
    // opens the class to all modules of the process.
    description.style = CS_GLOBALCLASS | CS_DBLCLKS;
    return RegisterWidgetClass(description, makeWidget);
}

}  // namespace

void RegisterControls() {
    for (const StandardClass& standard : kStandardClasses)
        RegisterControl(standard.name, standard.makeWidget);
}

}  // namespace win32
