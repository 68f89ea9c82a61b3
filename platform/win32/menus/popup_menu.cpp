#include "win32/menus/popup_menu.h"

#include <QApplication>
#include <QKeyEvent>
#include <QMenu>
#include <QMenuBar>
#include <QPointer>

namespace win32 {
namespace {

void LeaveBar() {
    auto* bar = qobject_cast<QMenuBar*>(QApplication::focusWidget());
    if (!bar) return;
    QKeyEvent escape(QEvent::KeyPress, Qt::Key_Escape, Qt::NoModifier);
    QApplication::sendEvent(bar, &escape);
}

class PopupMenu final : public QMenu {
  protected:
    void keyPressEvent(QKeyEvent* event) override {
        const QPointer<PopupMenu> self = this;
        const bool leaves = event->key() == Qt::Key_Escape;
        QMenu::keyPressEvent(event);
        // The bar would keep the keys until a second Escape.
        if (leaves && self && !QApplication::activePopupWidget()) LeaveBar();
    }
};

}  // namespace

std::unique_ptr<QMenu> MakePopup() {
    return std::make_unique<PopupMenu>();
}

}  // namespace win32
