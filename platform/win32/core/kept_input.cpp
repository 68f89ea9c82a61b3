#include "win32/core/kept_input.h"

#include <QApplication>
#include <QKeyEvent>
#include <QMouseEvent>
#include <QPointer>
#include <QWidget>
#include <QWindow>
#include <algorithm>
#include <deque>
#include <memory>
#include <vector>

#include "win32/core/keys.h"
#include "win32/core/window_object.h"
#include "win32/kept_input.h"

namespace win32 {
namespace {

struct Keeper {
    HWND window;
    std::function<std::optional<RECT>()> typed;
};
std::vector<Keeper> keepers;  // the innermost last

class KeptEvents final : public QObject {
  public:
    static KeptEvents& instance() {
        static KeptEvents events;
        return events;
    }

    bool isEmpty() const { return events_.empty(); }
    bool areOf(const QWindow* window) const { return !isEmpty() && events_.front().window == window; }
    bool isGiven(const QEvent& event) const { return &event == given_; }
    void add(QWindow* window, QObject* receiver, const QEvent& event) {
        events_.push_back({window, receiver, std::unique_ptr<QEvent>(event.clone())});
    }
    void clear() { events_.clear(); }
    // Behind what handlers have posted, as other input.
    void giveNext() {
        if (!isEmpty()) QCoreApplication::postEvent(this, new QEvent(QEvent::User), Qt::LowEventPriority);
    }

  protected:
    bool event(QEvent* event) override {
        if (event->type() != QEvent::User) return QObject::event(event);
        if (!IsKeptInputDue()) return true;
        const Kept next = std::move(events_.front());
        events_.pop_front();
        giveNext();  // also while this one runs a loop of its own
        given_ = next.event.get();
        // Composed letters go to whatever has the focus.
        const bool isComposed = given_->type() == QEvent::InputMethod;
        QObject* const receiver = isComposed ? QGuiApplication::focusObject() : next.receiver.data();
        if (receiver) qApp->notify(receiver, next.event.get());  // what is sent doesn't count as a person's
        given_ = nullptr;
        return true;
    }

  private:
    struct Kept {
        QPointer<QWindow> window;
        QPointer<QObject> receiver;
        std::unique_ptr<QEvent> event;
    };
    std::deque<Kept> events_;
    const QEvent* given_ = nullptr;
};

bool TypesOn(const QKeyEvent& key) {
    constexpr int kKeys[] = {Qt::Key_Backspace, Qt::Key_Delete, Qt::Key_Left,
                             Qt::Key_Right,     Qt::Key_Home,   Qt::Key_End};
    const Qt::KeyboardModifiers held = key.modifiers();
    // Both together type on many keyboards.
    const bool isCommand = held.testFlag(Qt::ControlModifier) != held.testFlag(Qt::AltModifier);
    const bool isLetter = !key.text().isEmpty() && key.text().at(0).isPrint();
    return IsModifier(key.key()) || (!isCommand && (isLetter || std::ranges::count(kKeys, key.key()) > 0));
}

// It comes anyway. Afterwards the same key would close it.
bool AsksForList(const QKeyEvent& key) {
    const bool withAlt = key.modifiers().testFlag(Qt::AltModifier);
    return key.key() == (withAlt ? Qt::Key_Down : Qt::Key_F4);
}

bool LeadsAway(const QEvent& event, const RECT& field) {
    switch (event.type()) {
        case QEvent::KeyPress: {
            const auto& key = static_cast<const QKeyEvent&>(event);
            return !TypesOn(key) && !AsksForList(key);
        }
        case QEvent::MouseButtonPress:
        case QEvent::MouseButtonDblClick: {
            const QPoint place = static_cast<const QMouseEvent&>(event).globalPosition().toPoint();
            return !PtInRect(field, {place.x(), place.y()});
        }
        default:
            return event.type() == QEvent::Shortcut || event.type() == QEvent::Close;
    }
}

bool IsInput(const QEvent& event) {
    constexpr QEvent::Type kTypes[] = {QEvent::KeyPress,           QEvent::KeyRelease,
                                       QEvent::Shortcut,           QEvent::InputMethod,
                                       QEvent::MouseButtonPress,   QEvent::MouseButtonDblClick,
                                       QEvent::MouseButtonRelease, QEvent::Close};
    // Other moves of the mouse only show what lies under it.
    if (event.type() == QEvent::MouseMove) return static_cast<const QMouseEvent&>(event).buttons();
    return std::ranges::count(kTypes, event.type()) > 0;
}

bool EndsWork(const QEvent& event) {
    return !keepers.empty() && event.type() == QEvent::KeyPress &&
           static_cast<const QKeyEvent&>(event).key() == Qt::Key_Escape;
}

// Null for what a widget gets from its window, which has let it through. Letters whose composing ends with a
// press that is given back belong to the field that it leaves.
QWindow* WindowMeant(QObject* receiver, const QEvent& event) {
    const bool isTyped = event.type() == QEvent::InputMethod && !keepers.empty();
    if (isTyped || event.type() == QEvent::Shortcut) return QGuiApplication::focusWindow();
    return qobject_cast<QWindow*>(receiver);
}

bool LeavesField(const QWindow* window, const QEvent& event) {
    const QWidget* around = keepers.empty() ? nullptr : ClientWidget(keepers.back().window);
    if (!around || around->window()->windowHandle() != window) return false;
    const std::optional<RECT> field = keepers.back().typed();
    return field && LeadsAway(event, *field);
}

}  // namespace

bool IsInputKept() {
    return !keepers.empty() || !KeptEvents::instance().isEmpty();
}

bool IsKeptInputDue() {
    return keepers.empty() && !KeptEvents::instance().isEmpty();
}

bool KeepInput(QObject* receiver, const QEvent& event) {
    KeptEvents& kept = KeptEvents::instance();
    if (!IsInputKept() || EndsWork(event) || kept.isGiven(event)) return false;
    QWindow* const window = WindowMeant(receiver, event);
    const bool waits = kept.areOf(window) ? IsInput(event) : LeavesField(window, event);
    if (!window || !waits) return false;
    kept.add(window, receiver, event);
    return true;
}

}  // namespace win32

using namespace win32;

KeptInput::KeptInput(HWND window, std::function<std::optional<RECT>()> typed) {
    keepers.push_back({window, std::move(typed)});
}

KeptInput::~KeptInput() {
    keepers.pop_back();
    KeptEvents::instance().giveNext();
}

void KeptInput::forget() {
    KeptEvents::instance().clear();
}
