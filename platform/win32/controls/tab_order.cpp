#include "win32/controls/tab_order.h"

#include <QWidget>

namespace win32 {

QWidget* NextInTabOrder(const QWidget* from, bool forward) {
    const auto step = [forward](const QWidget* widget) {
        return forward ? widget->nextInFocusChain() : widget->previousInFocusChain();
    };
    for (QWidget* widget = step(from); widget != from; widget = step(widget)) {
        const bool takesTab = (widget->focusPolicy() & Qt::TabFocus) && !widget->focusProxy();
        if (takesTab && widget->isEnabled() && widget->isVisibleTo(from->window()) && !widget->isWindow())
            return widget;
    }
    return nullptr;
}

}  // namespace win32
