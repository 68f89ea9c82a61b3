#include "win32/core/application.h"

#include <QAbstractSpinBox>
#include <QClipboard>
#include <QComboBox>
#include <QInputMethod>
#include <QKeyEvent>
#include <QLineEdit>
#include <QPointer>
#include <QThread>
#include <QWidget>
#include <algorithm>
#include <optional>

#include "win32/controls/edit_control.h"
#include "win32/core/kept_input.h"
#include "win32/core/keys.h"
#include "win32/core/window_object.h"
#include "win32/testing_typing.h"
#include "win32/window.h"

namespace win32 {

static EventUnderWay* innermost = nullptr;

struct EventUnderWay {
    EventUnderWay(const QObject* itsReceiver, QEvent::Type itsType) : receiver(itsReceiver), type(itsType) {
        innermost = this;
    }
    ~EventUnderWay() {
        innermost = outer;
        for (const QPointer<QWidget>& widget : leaving)
            if (widget) widget->deleteLater();
    }
    EventUnderWay(const EventUnderWay&) = delete;
    EventUnderWay& operator=(const EventUnderWay&) = delete;

    const QObject* receiver;
    QEvent::Type type;
    // To whom Qt comes back, too.
    const QObject* gainsFocus = type == QEvent::FocusOut ? QApplication::focusWidget() : nullptr;
    // Which hands it on to a widget, and perhaps another one after it.
    bool isOfDesktop = receiver && receiver->isWindowType();
    DWORD since = GetTickCount();
    EventUnderWay* outer = innermost;
    QList<QPointer<QWidget>> leaving{};  // when it is over
};

namespace {

TypingDropped* dropping = nullptr;

constexpr DWORD kPause = 500;  // milliseconds without a key: nobody types any more
std::optional<DWORD> typedAt;  // the last key

bool WasTyping(DWORD then) {
    return typedAt && then < *typedAt + kPause;
}

// A press comes to the desktop's window, then to the widget with the focus, and may be handed on there.
bool IsPartOfPress(const EventUnderWay& event) {
    const EventUnderWay* const end = dropping->begunIn();
    for (const EventUnderWay* outer = event.outer; outer != end; outer = outer->outer)
        if (outer->type == QEvent::KeyPress) return true;
    return false;
}

bool GoesToAnotherButton(const QEvent& press) {
    constexpr int kKeys[] = {Qt::Key_Tab, Qt::Key_Backtab, Qt::Key_Left,
                             Qt::Key_Up,  Qt::Key_Right,   Qt::Key_Down};
    return std::ranges::count(kKeys, static_cast<const QKeyEvent&>(press).key()) > 0;
}

bool IsDropped(const EventUnderWay& event, const QEvent& key) {
    const bool isPress = event.type == QEvent::KeyPress;
    const bool isKey = isPress || event.type == QEvent::ShortcutOverride;
    if (!isKey || IsModifier(static_cast<const QKeyEvent&>(key).key())) return false;
    const bool isDropped = dropping && WasTyping(event.since) && !IsPartOfPress(event);
    if (isPress) typedAt = event.since;
    // Who goes to another button has seen the message, and means the next key, too.
    if (isPress && dropping && !isDropped && GoesToAnotherButton(key)) typedAt.reset();
    return isDropped;
}

// Fields of Qt's own would delete what is selected.
bool PastesNothing(const QObject* receiver, const QEvent& event) {
    if (event.type() != QEvent::KeyPress ||
        !static_cast<const QKeyEvent&>(event).matches(QKeySequence::Paste))
        return false;
    const bool isLine = qobject_cast<const QLineEdit*>(receiver) ||
                        qobject_cast<const QComboBox*>(receiver) ||
                        qobject_cast<const QAbstractSpinBox*>(receiver);
    return isLine && !dynamic_cast<const EditControl*>(receiver) &&
           QApplication::clipboard()->text().isEmpty();
}

// Fields know where within such letters somebody clicks.
bool EndsOwnComposing(const QWidget& pressed) {
    const QWidget* field = QApplication::focusWidget();
    const WindowObject* window = field ? FindWindowObject(WindowOfWidget(field)) : nullptr;
    return field && !(window && window->isPlain()) && (field == &pressed || field->isAncestorOf(&pressed));
}

// Letters that somebody is still putting together belong to what was chosen before, and to what is saved now.
void EndComposing(const QObject* receiver, QEvent::Type type) {
    if (type != QEvent::MouseButtonPress || !receiver->isWidgetType()) return;
    if (EndsOwnComposing(*static_cast<const QWidget*>(receiver))) return;
    QGuiApplication::inputMethod()->commit();
    QGuiApplication::inputMethod()->reset();  // an accent still waits for its letter
}

}  // namespace

bool Application::notify(QObject* receiver, QEvent* event) {
    if (QThread::currentThread() != thread()) return QApplication::notify(receiver, event);
    if (KeepInput(receiver, *event)) {
        event->setAccepted(event->type() != QEvent::Close);  // whoever closes all would ask for ever
        return true;
    }
    EventUnderWay now(receiver, event->type());
    EndComposing(receiver, event->type());
    const bool isDropped = IsDropped(now, *event) || PastesNothing(receiver, *event);
    if (isDropped) event->accept();
    return isDropped || QApplication::notify(receiver, event);
}

bool IsWithinEvent() {
    return innermost != nullptr;
}

void KeepDuring(const QWidget* widget, const std::function<void()>& work) {
    EventUnderWay now(widget, QEvent::None);
    work();
}

void DeleteAfterEvents(QWidget* widget) {
    QList<const QObject*> all = innermost ? widget->findChildren<const QObject*>() : QList<const QObject*>();
    all.append(widget);
    EventUnderWay* last = nullptr;
    for (EventUnderWay* event = innermost; event; event = event->outer)
        if (all.contains(event->receiver) || all.contains(event->gainsFocus)) last = event;
    if (last && last->outer && last->outer->isOfDesktop) last = last->outer;
    if (last)
        last->leaving.append(widget);
    else
        widget->deleteLater();
}

// Keys that were pressed while the program was busy never arrive, so whoever typed before is still at it.
TypingDropped::TypingDropped() : begunIn_(innermost), outer_(std::exchange(dropping, this)) {
    const EventUnderWay* first = innermost;
    while (first && first->outer) first = first->outer;
    wasTyping_ = WasTyping(first ? first->since : GetTickCount());
}

void TypingDropped::shows() {
    if (dropping && dropping->wasTyping_) typedAt = GetTickCount();
}

TypingDropped::~TypingDropped() {
    dropping = outer_;
}

}  // namespace win32

void PauseTyping() {
    win32::typedAt.reset();
}
