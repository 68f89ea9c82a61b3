#include "win32/core/messages.h"

#include <QApplication>
#include <QEvent>
#include <QThread>
#include <deque>
#include <optional>

#include "win32/core/application.h"
#include "win32/core/kept_input.h"
#include "win32/core/painting.h"
#include "win32/core/window_object.h"

namespace win32 {
namespace {

struct PostedMessage {
    HWND window;
    UINT message;
    WPARAM wParam;
    LPARAM lParam;
};

// Messages go before painting, and painting before Qt's own update requests.
constexpr int kMessagePriority = 1;
constexpr int kPaintPriority = 0;
constexpr auto kMessageEvent = QEvent::User;
constexpr auto kPaintEvent = static_cast<QEvent::Type>(QEvent::User + 1);

class MessageQueue final : public QObject {
  public:
    static MessageQueue& instance() {
        static MessageQueue queue;
        return queue;
    }

    void post(const PostedMessage& message) {
        messages_.push_back(message);
        QCoreApplication::postEvent(this, new QEvent(kMessageEvent), kMessagePriority);
    }
    void schedulePaint() {
        if (paintScheduled_) return;
        paintScheduled_ = true;
        QCoreApplication::postEvent(this, new QEvent(kPaintEvent), kPaintPriority);
    }
    bool isIdle() const { return messages_.empty() && !paintScheduled_; }

    std::optional<int> exitCode;

  protected:
    bool event(QEvent* event) override {
        if (event->type() == kPaintEvent) {
            paintScheduled_ = false;
            PaintPass();
            return true;
        }
        if (event->type() != kMessageEvent) return QObject::event(event);
        if (messages_.empty()) return true;
        const PostedMessage next = messages_.front();
        messages_.pop_front();
        SendMessage(next.window, next.message, next.wParam, next.lParam);
        return true;
    }

  private:
    std::deque<PostedMessage> messages_;
    bool paintScheduled_ = false;
};

struct WaitingEvent {
    HWND window;
    UINT message;
    LPARAM lParam;
    bool claimed;
    WaitingEvent* outer;
};
WaitingEvent* waitingEvent = nullptr;

int sending = 0;  // so many messages are being answered

}  // namespace

void SchedulePaintPass() {
    MessageQueue::instance().schedulePaint();
}

Delivery DeliverInput(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    WaitingEvent waiting{window, message, lParam, false, waitingEvent};
    waitingEvent = &waiting;
    const LRESULT answer = SendMessage(window, message, wParam, lParam);
    waitingEvent = waiting.outer;
    return {answer, waiting.claimed};
}

bool ClaimDelivery(HWND window, UINT message, LPARAM lParam) {
    const bool isIt = waitingEvent && waitingEvent->window == window && waitingEvent->message == message &&
                      waitingEvent->lParam == lParam;
    if (!isIt) return false;
    waitingEvent->claimed = true;
    return true;
}

}  // namespace win32

using namespace win32;

LRESULT SendMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    // The window may be gone when its procedure returns.
    const WindowObject* object = FindWindowObject(window);
    if (!object) return 0;
    ++sending;
    const LRESULT answer = object->procedure(window, message, wParam, lParam);
    --sending;
    return answer;
}

LRESULT CallWindowProc(WNDPROC procedure, HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    return procedure && IsWindow(window) ? procedure(window, message, wParam, lParam) : 0;
}

bool PostMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    if (!IsWindow(window)) return false;
    MessageQueue::instance().post({window, message, wParam, lParam});
    return true;
}

void PostQuitMessage(int exitCode) {
    MessageQueue::instance().exitCode = exitCode;
    QCoreApplication::exit(exitCode);
}

int RunMessageLoop() {
    MessageQueue& queue = MessageQueue::instance();
    if (!queue.exitCode) QApplication::exec();
    return std::exchange(queue.exitCode, std::nullopt).value_or(0);
}

void PumpMessages() {
    do {
        QCoreApplication::sendPostedEvents();
        QCoreApplication::processEvents();
    } while (!MessageQueue::instance().isIdle() || IsKeptInputDue());
    // What was closed goes when the loop comes back that closed it. Tests have none.
    const bool isAtWork = sending > 0 || IsWithinEvent() || QThread::currentThread()->loopLevel() > 0;
    if (!isAtWork) QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
}

void PumpMessagesUntil(const std::function<bool()>& done) {
    const auto ended = [&done] { return done() || MessageQueue::instance().exitCode; };
    while (!ended()) {
        // What was posted before a handler began this loop wakes no dispatcher any more.
        QCoreApplication::sendPostedEvents();
        if (!ended()) QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    }
}
