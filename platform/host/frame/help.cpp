// Help: a window that lists the topics and shows the one that was asked for.
#include <QApplication>
#include <QDialog>
#include <QListWidget>
#include <QPointer>
#include <QScreen>
#include <QSplitter>
#include <QTextBrowser>
#include <QVBoxLayout>
#include <algorithm>
#include <string_view>

#include "host/frame.h"
#include "host/frame/help_topics.h"
#include "host/look/glyphs.h"
#include "win32/controls/control.h"

namespace {

// Escape closes the window also while a person drags over its text, and nobody sees the text scroll on.
class HelpPage final : public QTextBrowser {
  protected:
    void timerEvent(QTimerEvent* event) override {
        if (!win32::EndMissedDrag(*this)) QTextBrowser::timerEvent(event);
    }
};

class HelpWindow final : public QDialog {
  public:
    explicit HelpWindow(QWidget* parent) : QDialog(parent), topics_(new QListWidget), page_(new HelpPage) {
        setWindowTitle(tr("Help"));
        setWindowIcon(host::GlyphIcon(host::Glyph::Help));
        for (const host::HelpTopic& topic : host::HelpTopics()) shown_.push_back(&topic);
        std::sort(shown_.begin() + 1, shown_.end(),
                  [](const host::HelpTopic* one, const host::HelpTopic* other) {
                      return std::string_view(one->title) < other->title;
                  });
        for (const host::HelpTopic* topic : shown_) topics_->addItem(tr(topic->title));
        page_->document()->setDocumentMargin(16);
        auto* parts = new QSplitter;
        parts->addWidget(topics_);
        parts->addWidget(page_);
        parts->setSizes({220, 400});
        auto* column = new QVBoxLayout(this);
        column->addWidget(parts);
        resize(QSize(fontMetrics().height() * 46, fontMetrics().height() * 30)
                   .boundedTo(screen()->availableSize() * 9 / 10));
        connect(topics_, &QListWidget::currentRowChanged, this, [this](int row) {
            const host::HelpTopic& topic = *shown_[static_cast<std::size_t>(row)];
            page_->setHtml(QStringLiteral("<h2>%1</h2>%2").arg(tr(topic.title), tr(topic.text)));
        });
    }

    void showTopic(unsigned number) {
        const auto found = std::ranges::find(shown_, number, &host::HelpTopic::number);
        topics_->setCurrentRow(found == shown_.end() ? 0 : static_cast<int>(found - shown_.begin()));
        show();
        raise();
        activateWindow();
    }

  private:
    std::vector<const host::HelpTopic*> shown_;  // the general one, then by their titles
    QListWidget* topics_;
    HelpPage* page_;
};

}  // namespace

void kxsysShowHelpTopic(KX_APPRECORD* app, unsigned topic) {
    static QPointer<HelpWindow> window;
    // Beside an open dialog only its own windows can be used.
    QWidget* owner = QApplication::activeModalWidget();
    if (!owner) owner = win32::ClientWidget(app ? app->frameWindow : nullptr);
    if (window && window->parentWidget() != owner) delete window;
    if (!window) window = new HelpWindow(owner);
    window->showTopic(topic);
}
