#include "win32/core/scroll_bars.h"

#include <QScrollBar>

#include "win32/core/plain_surface.h"
#include "win32/core/window_object.h"

using namespace win32;

namespace {

// SB_CTL stands for a control that is a scroll bar itself.
QScrollBar* FindBar(HWND window, int bar) {
    const WindowObject* object = FindWindowObject(window);
    if (!object) return nullptr;
    if (bar == SB_CTL) return dynamic_cast<QScrollBar*>(object->client);
    return object->isPlain() && (bar == SB_HORZ || bar == SB_VERT) ? object->surface->bar(bar) : nullptr;
}

int CodeOf(int action) {
    switch (action) {
        case QAbstractSlider::SliderSingleStepAdd:
            return SB_LINEDOWN;
        case QAbstractSlider::SliderSingleStepSub:
            return SB_LINEUP;
        case QAbstractSlider::SliderPageStepAdd:
            return SB_PAGEDOWN;
        case QAbstractSlider::SliderPageStepSub:
            return SB_PAGEUP;
        case QAbstractSlider::SliderToMinimum:
            return SB_TOP;
        case QAbstractSlider::SliderToMaximum:
            return SB_BOTTOM;
        default:
            return SB_THUMBTRACK;
    }
}

}  // namespace

void win32::ForwardScrollBar(QScrollBar* bar, HWND receiver, HWND control) {
    const UINT message = bar->orientation() == Qt::Horizontal ? WM_HSCROLL : WM_VSCROLL;
    const auto tell = [message, receiver, control](int code, int position) {
        SendMessage(receiver, message,
                    MAKEWPARAM(static_cast<unsigned>(code), static_cast<unsigned>(position)),
                    reinterpret_cast<LPARAM>(control));
    };
    QObject::connect(bar, &QScrollBar::actionTriggered, bar, [bar, tell](int action) {
        const int code = CodeOf(action);
        const int position = bar->sliderPosition();
        // Only the thumb in the user's hand moves by itself.
        if (code != SB_THUMBTRACK) bar->setSliderPosition(bar->value());
        tell(code, code == SB_THUMBTRACK ? position : 0);
    });
    QObject::connect(bar, &QScrollBar::sliderReleased, bar, [bar, tell] {
        tell(SB_THUMBPOSITION, bar->sliderPosition());
        tell(SB_ENDSCROLL, 0);
    });
}

LRESULT win32::TurnWheel(const WindowObject& window, WPARAM wParam, LPARAM lParam) {
    const bool sideways = LOWORD(wParam) & MK_SHIFT;
    if (!(window.style & (sideways ? WS_HSCROLL : WS_VSCROLL)))
        return SendMessage(window.parent, WM_MOUSEWHEEL, wParam, lParam);
    constexpr int kLineTurn = 40;  // three lines for each notch of the wheel
    const HWND handle = window.handle;
    static int rest = 0;
    rest += static_cast<std::int16_t>(HIWORD(wParam));
    for (; std::abs(rest) >= kLineTurn; rest -= rest > 0 ? kLineTurn : -kLineTurn)
        SendMessage(handle, sideways ? WM_HSCROLL : WM_VSCROLL, rest > 0 ? SB_LINEUP : SB_LINEDOWN, 0);
    return 0;
}

bool SetScrollRange(HWND window, int bar, int minimum, int maximum, bool) {
    if (bar != SB_CTL && !ShowScrollBar(window, bar, minimum < maximum)) return false;
    QScrollBar* found = FindBar(window, bar);
    if (found) found->setRange(minimum, maximum);
    return found || minimum >= maximum;
}

bool GetScrollRange(HWND window, int bar, int* minimum, int* maximum) {
    const QScrollBar* found = FindBar(window, bar);
    *minimum = found ? found->minimum() : 0;
    *maximum = found ? found->maximum() : 0;
    return found != nullptr;
}

int SetScrollPos(HWND window, int bar, int position, bool) {
    QScrollBar* found = FindBar(window, bar);
    if (!found) return 0;
    const int previous = found->value();
    found->setValue(position);
    return previous;
}

int GetScrollPos(HWND window, int bar) {
    const QScrollBar* found = FindBar(window, bar);
    return found ? found->value() : 0;
}

void SetScrollPage(HWND window, int bar, int page) {
    if (QScrollBar* found = FindBar(window, bar)) found->setPageStep(page > 0 ? page : 10);
}

bool ShowScrollBar(HWND window, int bar, bool show) {
    WindowObject* object = FindWindowObject(window);
    if (!object) return false;
    if (bar == SB_CTL) {
        ShowWindow(window, show ? SW_SHOW : SW_HIDE);
        return true;
    }
    if (!object->isPlain()) return false;
    const DWORD bit = bar == SB_HORZ ? WS_HSCROLL : WS_VSCROLL;
    if (show == ((object->style & bit) != 0) && (!show || object->surface->bar(bar))) return true;
    object->style = show ? object->style | bit : object->style & ~bit;
    object->surface->showBar(bar, show);
    SetWindowPos(window, nullptr, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOZORDER | SWP_FRAMECHANGED);
    return true;
}
