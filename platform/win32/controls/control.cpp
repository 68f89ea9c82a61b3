#include "win32/controls/control.h"

#include <QAbstractScrollArea>
#include <QApplication>
#include <QMouseEvent>
#include <QPainter>

#include "win32/gdi/qt_bridge.h"

namespace win32 {

LRESULT Control::procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    auto* control = dynamic_cast<Control*>(ClientWidget(window));
    if (!control) return DefWindowProc(window, message, wParam, lParam);
    control->window_ = window;
    return control->take(message, wParam, lParam);
}

LRESULT Control::take(UINT message, WPARAM wParam, LPARAM lParam) {
    const HWND window = window_;
    ++answering_;
    std::optional<LRESULT> answered;
    switch (message) {
        case WM_CREATE:
            created();
            break;
        case WM_SETTEXT:
            setText(TextIn(lParam));
            if (IsWindow(window)) InvalidateRect(window, nullptr, false);
            answered = TRUE;
            break;
        case WM_GETTEXT:
            answered = TextOut(text(), lParam);
            break;
        case WM_GETTEXTLENGTH:
            answered = static_cast<LRESULT>(text().toUtf8().size());
            break;
        default:
            answered = answer(message, wParam, lParam);
    }
    --answering_;
    if (answered) return *answered;
    const LRESULT result = DefWindowProc(window, message, wParam, lParam);
    // The message may have ended the window; its widget lives on until the handlers have returned.
    if ((message == WM_SETFOCUS || message == WM_KILLFOCUS) && IsWindow(window))
        focusChanged(message == WM_SETFOCUS);
    return result;
}

void Control::reportCommand(unsigned notification) const {
    if (!isQuiet()) SendCommand(window_, notification);
}

QString TextIn(LPARAM text) {
    return QString::fromUtf8(reinterpret_cast<const char*>(text));
}

LRESULT TextOut(const QString& text, LPARAM target) {
    const QByteArray bytes = text.toUtf8();
    if (auto* result = reinterpret_cast<std::string*>(target)) *result = bytes.toStdString();
    return static_cast<LRESULT>(bytes.size());
}

LRESULT Notify(HWND control, UINT code) {
    NMHDR header;
    return Notify(control, code, header);
}

bool EndMissedDrag(QAbstractScrollArea& text) {
    if (QApplication::mouseButtons() && text.isVisible()) return false;
    const QPoint place = QCursor::pos();
    QMouseEvent release(QEvent::MouseButtonRelease, text.viewport()->mapFromGlobal(place), place,
                        Qt::LeftButton, {}, {});
    QApplication::sendEvent(text.viewport(), &release);
    return true;
}

void DrawOwnerItem(QPainter& painter, const QRect& place, DRAWITEMSTRUCT item) {
    if (place.isEmpty()) return;
    ImageContext context(place.size(), painter.device()->devicePixelRatioF());
    item.hDC = context.dc();
    item.CtlID = static_cast<UINT>(GetDlgCtrlID(item.hwndItem));
    item.itemAction = ODA_DRAWENTIRE;
    item.rcItem = {0, 0, place.width(), place.height()};
    const bool button = item.CtlType == ODT_BUTTON || item.CtlType == ODT_STATIC;
    FillRect(context.dc(), item.rcItem, GetSysColorBrush(button ? COLOR_BTNFACE : COLOR_WINDOW));
    SetBkMode(context.dc(), TRANSPARENT);
    if (const auto font = SendMessage(item.hwndItem, WM_GETFONT, 0, 0))
        SelectObject(context.dc(), reinterpret_cast<HFONT>(font));
    SendMessage(GetParent(item.hwndItem), WM_DRAWITEM, item.CtlID, reinterpret_cast<LPARAM>(&item));
    painter.drawImage(place.topLeft(), context.image());
}

int MeasureOwnerItem(MEASUREITEMSTRUCT item, HWND control) {
    item.CtlID = static_cast<UINT>(GetDlgCtrlID(control));
    SendMessage(GetParent(control), WM_MEASUREITEM, item.CtlID, reinterpret_cast<LPARAM>(&item));
    return static_cast<int>(item.itemHeight);
}

}  // namespace win32
