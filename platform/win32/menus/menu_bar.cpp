// The menu bar of a window.
#include <QMenuBar>
#include <map>

#include "win32/core/window_object.h"
#include "win32/menus/menu.h"
#include "win32/menus/tracking.h"

namespace win32 {
namespace {

class WindowBar;
std::map<HWND, WindowBar*>& Bars() {
    static std::map<HWND, WindowBar*> bars;
    return bars;
}

class WindowBar final : public QMenuBar {
  public:
    explicit WindowBar(HWND window) : window_(window) {
        setNativeMenuBar(false);
        Bars()[window] = this;
    }
    ~WindowBar() override {
        if (BarOf(window_) == this) Bars().erase(window_);
        Menu* shown = FindMenu(menu_);
        if (!shown) return;
        shown->window = nullptr;
        DestroyMenu(menu_);
    }

    HMENU menu() const { return menu_; }

    void showMenu(HMENU menu) {
        if (Menu* before = FindMenu(menu_)) before->window = nullptr;
        menu_ = menu;
        setUpdatesEnabled(false);
        clear();
        if (Menu* now = FindMenu(menu)) {
            now->window = window_;
            addActions(now->popup->actions());
        }
        setUpdatesEnabled(true);
    }

  protected:
    void mousePressEvent(QMouseEvent* event) override {
        // The owner may free a greyed popup that the person is about to open.
        EnterMenu(window_, menu_);
        QMenuBar::mousePressEvent(event);
        LeaveMenuSoon();
    }

  private:
    HWND window_;
    HMENU menu_ = nullptr;
};

WindowBar* FindBar(HWND window) {
    const auto found = Bars().find(window);
    return found == Bars().end() ? nullptr : found->second;
}

}  // namespace

QMenuBar* BarOf(HWND window) {
    return FindBar(window);
}

}  // namespace win32

using namespace win32;

HMENU GetMenu(HWND window) {
    const WindowBar* bar = FindBar(window);
    return bar ? bar->menu() : nullptr;
}

bool SetMenu(HWND window, HMENU menu) {
    const WindowObject* object = FindWindowObject(window);
    if (!object || !object->isPlain() || object->isChild() || (menu && !FindMenu(menu))) return false;
    WindowBar* bar = FindBar(window);
    if (!bar && !menu) return true;
    if (!bar) bar = new WindowBar(window);
    if (bar->menu() != menu) bar->showMenu(menu);
    // The window drops a bar without a menu.
    if (!menu) Bars().erase(window);
    SetTopBar(window, menu ? bar : nullptr);
    return true;
}
