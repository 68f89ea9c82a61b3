#include "win32/mdi/maximized.h"

#include <QHBoxLayout>
#include <QMdiArea>
#include <QMdiSubWindow>
#include <QMenuBar>
#include <QPointer>
#include <QStyle>
#include <QToolButton>

#include "win32/core/window_object.h"
#include "win32/menus/menu.h"
#include "win32/text_size.h"

namespace win32 {
namespace {

QMenuBar* FrameBar(const QMdiArea& client) {
    return BarOf(WindowOfWidget(client.window()));
}

class DocumentButtons final : public QWidget {
  public:
    explicit DocumentButtons(QWidget* parent) : QWidget(parent) {
        auto* row = new QHBoxLayout(this);
        row->setContentsMargins(0, 0, 4, 0);
        row->setSpacing(1);
        add(QStyle::SP_TitleBarMinButton, QObject::tr("Minimize Document"), &QMdiSubWindow::showMinimized);
        add(QStyle::SP_TitleBarNormalButton, QObject::tr("Restore Document"), &QMdiSubWindow::showNormal);
        add(QStyle::SP_TitleBarCloseButton, QObject::tr("Close Document"), &QMdiSubWindow::close);
    }

    void serve(QMdiSubWindow* document) { document_ = document; }

  private:
    template <class Command>
    void add(QStyle::StandardPixmap picture, const QString& title, Command command) {
        auto* button = new QToolButton(this);
        button->setAutoRaise(true);
        button->setFocusPolicy(Qt::NoFocus);
        button->setIcon(style()->standardIcon(picture));
        button->setIconSize(QSize(BesideTexts(12), BesideTexts(12)));
        button->setToolTip(title);
        button->setAccessibleName(title);
        // The command may take the buttons away.
        const auto run = [this, command] {
            if (document_) (document_->*command)();
        };
        connect(button, &QToolButton::clicked, this, run, Qt::QueuedConnection);
        layout()->addWidget(button);
    }

    QPointer<QMdiSubWindow> document_;
};

void ShowButtons(QMenuBar& bar, QMdiSubWindow* document) {
    auto* buttons = dynamic_cast<DocumentButtons*>(bar.cornerWidget());
    if (!buttons && document) {
        buttons = new DocumentButtons(&bar);
        bar.setCornerWidget(buttons);
    }
    if (!buttons) return;
    buttons->serve(document);
    buttons->setVisible(document != nullptr);
}

}  // namespace

bool CanMergeCaption(const QMdiArea& client) {
    return FrameBar(client) != nullptr;
}

void MergeCaption(QMdiArea& client, QMdiSubWindow* front) {
    QWidget* frame = client.window();
    const WindowObject* object = FindWindowObject(WindowOfWidget(frame));
    if (!object) return;
    const bool isMerged = front && front->isMaximized() && CanMergeCaption(client);
    const QString own = QString::fromStdString(object->text);
    frame->setWindowTitle(isMerged && !front->windowTitle().isEmpty() ? front->windowTitle() : own);
    if (QMenuBar* bar = FrameBar(client)) ShowButtons(*bar, isMerged ? front : nullptr);
}

}  // namespace win32
