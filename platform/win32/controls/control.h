// What all standard controls have in common: a Qt widget that answers the familiar messages.
#pragma once

#include <QString>
#include <QWidget>
#include <optional>

#include "win32/controls.h"
#include "win32/core/window_object.h"

class QAbstractScrollArea;
class QPainter;
class QRect;

namespace win32 {

// Classes of all standard controls. The session calls it once.
void RegisterControls();

class Control {
  public:
    virtual ~Control() = default;
    static LRESULT procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam);

  protected:
    virtual QString text() const { return {}; }
    virtual void setText(const QString&) {}
    virtual void created() {}
    virtual void focusChanged(bool /*gained*/) {}
    // Nothing for what DefWindowProc answers.
    virtual std::optional<LRESULT> answer(UINT message, WPARAM wParam, LPARAM lParam) = 0;

    HWND handle() const { return window_; }
    DWORD styleBits() const { return static_cast<DWORD>(GetWindowLong(window_, GWL_STYLE)); }
    // Whether a message is changing the control, and no person.
    bool isQuiet() const { return answering_ > 0; }
    // Tells the parent unless it knows, because the change was its own.
    void reportCommand(unsigned notification) const;

  private:
    LRESULT take(UINT message, WPARAM wParam, LPARAM lParam);

    HWND window_ = nullptr;
    int answering_ = 0;
};

template <class Widget>
QWidget* MakeControl(const CREATESTRUCT& create, QWidget* parent) {
    return new Widget(create, parent);
}

QString TextIn(LPARAM text);
// Puts the text into the std::string that the word points to; answers its length.
LRESULT TextOut(const QString& text, LPARAM target);

// WM_NOTIFY from the control to its parent, with the header filled in.
template <class Notification>
LRESULT Notify(HWND control, UINT code, Notification& notification) {
    NMHDR* header = reinterpret_cast<NMHDR*>(&notification);
    *header = {control, static_cast<std::uintptr_t>(GetDlgCtrlID(control)), code};
    return SendMessage(GetParent(control), WM_NOTIFY, header->idFrom, reinterpret_cast<LPARAM>(header));
}
LRESULT Notify(HWND control, UINT code);

// A dialog that opened while a person dragged over a text, or what is behind a window that closed, has got
// the release: the text would scroll on for ever. True when it has just got one of its own.
bool EndMissedDrag(QAbstractScrollArea& text);

// Lets the parent paint: WM_DRAWITEM on a picture of the item, which then goes to the painter.
void DrawOwnerItem(QPainter& painter, const QRect& place, DRAWITEMSTRUCT item);
// The item's height as WM_MEASUREITEM answers it, or what the caller proposes.
int MeasureOwnerItem(MEASUREITEMSTRUCT item, HWND control);

}  // namespace win32
