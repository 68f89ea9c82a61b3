#include <QApplication>
#include <QEvent>
#include <QWidget>

#include "win32/testing_dialogs.h"

namespace {

// Also of dialogs that aren't ours, such as those for files.
class Canceller final : public QObject {
  public:
    bool eventFilter(QObject* watched, QEvent* event) override {
        auto* const window = event->type() == QEvent::Show ? qobject_cast<QWidget*>(watched) : nullptr;
        if (window && window->isWindow() && window->isModal())
            QMetaObject::invokeMethod(window, &QWidget::close, Qt::QueuedConnection);
        return false;
    }
};

}  // namespace

CancelledDialogs::CancelledDialogs() : watcher_(std::make_unique<Canceller>()) {
    qApp->installEventFilter(watcher_.get());
}

CancelledDialogs::~CancelledDialogs() = default;
