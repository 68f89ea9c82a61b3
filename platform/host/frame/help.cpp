// Help: a window that lists the topics and shows the one that was asked for.
#include <QApplication>
#include <QDialog>
#include <QListWidget>
#include <QPointer>
#include <QScreen>
#include <QSplitter>
#include <QTextBrowser>
#include <QVBoxLayout>

#include "host/frame.h"
#include "host/look/pictures.h"
#include "win32/core/window_object.h"

namespace {

struct Topic {
    unsigned number;
    const char* title;
    const char* text;
};
// The first one answers for topics without a text of their own.
constexpr Topic kTopics[] = {
    {0, "The Zevoform Painter",
     "<p>Here you draw reports and data-entry forms. A layout consists of <b>bands</b>: the header stands "
     "on top of each page, the detail comes once for each row, and summary and footer end the report and "
     "the page. In the bands lie <b>controls</b>: columns, texts, computed fields, pictures and shapes.</p>"
     "<h3>Open an object</h3>"
     "<p><b>File &gt; Open</b> lists the objects of the libraries; type a part of the name or the comment to "
     "find one. <b>Browse Files</b> opens an object that lies in a file of its own. The objects opened last "
     "stand at the end of the File menu.</p>"
     "<h3>Select</h3>"
     "<p>Click a control, add others with Ctrl and a click, or draw a frame round them. The properties of "
     "what is selected stand in the Properties pane, where you change them.</p>"
     "<h3>Arrange the panes</h3>"
     "<p>Drag the gap between two panes to size them. Close a pane with the cross on its tab; the "
     "<b>View</b> menu brings it back. The arrangement is kept.</p>"},
    {98, "New Name",
     "<p>Gives the selected control another name. Expressions find a control by its name.</p>"
     "<p>A name begins with a letter and goes on with letters, digits, $ and _. No two "
     "controls of an object have the same name.</p>"},
    {99, "Zoom",
     "<p>Shows the layout larger or smaller. Choose a percentage or write your own under <b>Custom</b>.</p>"
     "<p>A zoomed layout is there to look at; choose 100% to go on drawing.</p>"},
    {128, "Prompt For Criteria",
     "<p>Choose the columns for which people are asked before rows are retrieved. They say which rows they "
     "want, and the database gives no others.</p>"
     "<p>With <b>Equality Required</b> a column takes a value and no comparison; with <b>Override Edit</b> "
     "it "
     "takes any text, whatever its edit style is.</p>"},
    {195, "Filter Rows",
     "<p>Shows only the rows for which a condition is true; the others stay where they are. Write the "
     "condition, or put it together: choose a column and a comparison, type a value, then press <b>And</b> "
     "or "
     "<b>Or</b>.</p>"
     "<p>An empty condition shows all rows again.</p>"},
    {196, "Retrieval Arguments",
     "<p>The object needs these values to know which rows to retrieve. Where several are taken, part them by "
     "commas.</p>"},
    {197, "Import Rows",
     "<p>Adds the rows of a file behind those that are there: texts with tabs or commas between the columns, "
     "or an XML document.</p>"},
    {198, "Sort Rows",
     "<p>Choose the columns by which the rows are put in order, the most important one first. An expression "
     "will do, too. <b>Descending</b> begins with the largest value.</p>"},
    {199, "Save Rows As",
     "<p>Writes the rows to a file for other programs. The file's type says in which form.</p>"},
    {200, "Retrieval Criteria",
     "<p>Say which rows you want. A row comes when everything in one of the lines is true for it; without "
     "any "
     "entry all rows come.</p>"
     "<p><b>Research</b> finds that value, <b>A%</b> what begins so, <b>&gt; 100</b> and <b>&gt;= 10 and "
     "&lt; "
     "20</b> what lies there, <b>is null</b> what is missing.</p>"},
    {201, "Crosstab Definition",
     "<p>Drag columns of the source to <b>Columns</b>, <b>Rows</b> and <b>Values</b>: for each combination "
     "of a "
     "column and a row the crosstab shows what its values come to. Double-click an entry to change it.</p>"},
};

class HelpWindow final : public QDialog {
  public:
    explicit HelpWindow(QWidget* parent)
        : QDialog(parent), topics_(new QListWidget), page_(new QTextBrowser) {
        setWindowTitle(tr("Help"));
        setWindowIcon(host::GlyphIcon(host::Glyph::Help));
        for (const Topic& topic : kTopics) topics_->addItem(tr(topic.title));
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
            const Topic& topic = kTopics[row];
            page_->setHtml(QStringLiteral("<h2>%1</h2>%2").arg(tr(topic.title), tr(topic.text)));
        });
    }

    void showTopic(unsigned number) {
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
    QTextBrowser* page_;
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
