// Qt's application. It knows what events are under way, and which keys a person can't have meant.
#pragma once

#include <QApplication>
#include <functional>

namespace win32 {

struct EventUnderWay;

class Application final : public QApplication {
  public:
    using QApplication::QApplication;
    bool notify(QObject* receiver, QEvent* event) override;
};

bool IsWithinEvent();

// A window may go while it, or what lies in it, handles an event, such as one that opened a menu. Qt comes
// back to its widget afterwards, so that has to wait.
void DeleteAfterEvents(QWidget* widget);
// The same for what Qt tells outside of events, such as who has got the focus: `widget` is what it comes back
// to.
void KeepDuring(const QWidget* widget, const std::function<void()>& work);

// While it lives, keys of somebody who went on typing are dropped until he pauses: they were meant for what
// was there before.
class TypingDropped {
  public:
    TypingDropped();
    ~TypingDropped();
    TypingDropped(const TypingDropped&) = delete;
    TypingDropped& operator=(const TypingDropped&) = delete;

    const EventUnderWay* begunIn() const { return begunIn_; }
    // What comes up may have taken a while: the pause counts from now on.
    static void shows();

  private:
    const EventUnderWay* begunIn_;
    bool wasTyping_;
    TypingDropped* outer_;
};

}  // namespace win32
