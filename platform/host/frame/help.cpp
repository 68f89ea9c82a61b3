// Help: a window that lists the topics and shows the one that was asked for.
#include <QDialog>
#include <QLabel>
#include <QListWidget>
#include <QPointer>
#include <QSplitter>
#include <QVBoxLayout>

#include "host/frame.h"
#include "host/look/pictures.h"
#include "win32/core/window_object.h"

namespace {

struct Topic {
    unsigned number;
    const char* title;
};
constexpr Topic kTopics[] = {
    {0, "The Zevoform Painter"},
    {97, "Database Binary/Text Large Object"},
    {98, "New Name"},
    {99, "Zoom"},
    {100, "Alignment Grid"},
    {101, "Generation Options"},
    {103, "Column Specifications"},
    {104, "Crosstab Definition"},
    {105, "Specify Group Columns"},
    {107, "Print Specifications"},
    {108, "Data Retained On Save"},
    {109, "Modify Result Set Description"},
    {113, "Edit Mask"},
    {115, "Specify Retrieve Arguments"},
    {116, "Display Formats"},
    {117, "Specify Label Specifications"},
    {118, "Specify Rows in Detail"},
    {119, "Specify Filter"},
    {120, "Modify Expression"},
    {121, "Function for Toolbar"},
    {124, "Select Column"},
    {125, "Specify Repeating Value Suppression List"},
    {128, "Prompt For Criteria"},
    {129, "Specify Update Properties"},
    {130, "Result Set Description"},
    {131, "Specify Sort Columns"},
    {132, "Select Stored Procedure"},
    {133, "Query Governor"},
    {134, "Column Validation Definition"},
    {163, "Print"},
    {164, "Describe Rows"},
    {165, "Preview Zoom"},
    {166, "Print Preview Zoom"},
    {204, "Select Report"},
    {242, "Nested Report Arguments"},
    {244, "RichText Definition"},
    {303, "Edit Style"},
    {348, "Prefixes"},
    {373, "Find"},
    {630, "Save Template"},
    {631, "Open Template"},
    {632, "XML Declaration"},
    {633, "Document Type Declaration"},
    {634, "Element Attributes"},
    {635, "Zevoform Control Reference"},
    {636, "CDATA Section"},
    {637, "Comment"},
    {638, "Processing Instruction"},
    {663, "Schema Options"},
};

class HelpWindow final : public QDialog {
  public:
    explicit HelpWindow(QWidget* parent) : QDialog(parent), topics_(new QListWidget), page_(new QLabel) {
        setWindowTitle(tr("Help"));
        setWindowIcon(host::GlyphIcon(host::Glyph::Help));
        for (const Topic& topic : kTopics) topics_->addItem(tr(topic.title));
        page_->setAlignment(Qt::AlignTop | Qt::AlignLeft);
        page_->setWordWrap(true);
        page_->setMargin(16);
        page_->setStyleSheet(QStringLiteral("background: #ffffff"));
        auto* parts = new QSplitter;
        parts->addWidget(topics_);
        parts->addWidget(page_);
        parts->setSizes({220, 400});
        auto* column = new QVBoxLayout(this);
        column->addWidget(parts);
        resize(660, 420);
        connect(topics_, &QListWidget::currentRowChanged, this, [this](int row) {
            page_->setText(QStringLiteral("<h2>%1</h2><p>%2</p>")
                               .arg(tr(kTopics[row].title).toHtmlEscaped(),
                                    tr("There is no text for this topic yet.").toHtmlEscaped()));
        });
    }

    void showTopic(unsigned number) {
        // The companion tool has a number of its own for this one.
        constexpr unsigned kColumns = 103;
        if (number + 1 == kColumns) number = kColumns;
        int row = 0;
        for (int i = 0; i < topics_->count(); ++i)
            if (kTopics[i].number == number) row = i;
        topics_->setCurrentRow(row);
        show();
        raise();
        activateWindow();
    }

  private:
    QListWidget* topics_;
    QLabel* page_;
};

}  // namespace

void kxsysShowHelpTopic(KX_APPRECORD* app, unsigned topic) {
    static QPointer<HelpWindow> window;
    if (!window) window = new HelpWindow(win32::ClientWidget(app ? app->frameWindow : nullptr));
    window->showTopic(topic);
}
