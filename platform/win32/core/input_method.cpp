#include "win32/input_method.h"

#include <QApplication>
#include <QKeyEvent>
#include <QLineEdit>
#include <QPlainTextEdit>

#include "win32/core/window_object.h"

void UseInputMethod(HWND field, bool use) {
    if (QWidget* client = win32::ClientWidget(field)) client->setAttribute(Qt::WA_InputMethodEnabled, use);
}

void SetDecimalKey(HWND field, char sign) {
    if (win32::WindowObject* object = win32::FindWindowObject(field)) object->decimalKey = sign;
}

void SetReadingDirection(HWND field, bool rightToLeft) {
    QWidget* client = win32::ClientWidget(field);
    if (auto* text = qobject_cast<QPlainTextEdit*>(client)) {
        QTextOption option = text->document()->defaultTextOption();
        option.setTextDirection(rightToLeft ? Qt::RightToLeft : Qt::LeftToRight);
        text->document()->setDefaultTextOption(option);
        return;
    }
    auto* line = qobject_cast<QLineEdit*>(client);
    if (!line && client) line = client->findChild<QLineEdit*>();
    if (!line) return;
    // A line has no other way to be told.
    QKeyEvent key(QEvent::KeyPress, rightToLeft ? Qt::Key_Direction_R : Qt::Key_Direction_L, Qt::NoModifier);
    QApplication::sendEvent(line, &key);
}
