// The rows on the screen: names at the left, values at the right, in groups that fold. Everything is drawn
// but the field of the row in hand.
#pragma once

#include <QAbstractScrollArea>
#include <QPointer>
#include <functional>

#include "host/propertyview/cell_editor.h"
#include "host/propertyview/selection.h"
#include "win32/gdi/qt_bridge.h"

namespace host {

class PropertyGrid final : public QAbstractScrollArea, public ListWatcher, public CellOwner {
  public:
    // `chosen` hears of the row in hand; null for none.
    PropertyGrid(QWidget* parent, std::function<void(const PropertyEntry*)> chosen);
    ~PropertyGrid() override;

    // What is being typed goes to the old selection first. The row in hand and the scroll position stay, by
    // name.
    void show(std::shared_ptr<Selection> selection);
    void finishEditing();
    // The row whose value is being typed; null: none is.
    const PropertyEntry* typedEntry() const;
    // The keys come to the row in hand.
    void selectAnew();
    // The old objects can't be written to any more.
    void forget();
    // In the viewport; empty when the row isn't there.
    QRect rowRect(std::string_view name);

    void rowsChanged() override;
    void entryChanged(const PropertyEntry& entry) override;
    void acceptValue(const EntryPointer& entry, const std::string& value) override;
    void refuse(const EntryPointer& entry, const QString& problem) override;
    void openDialog(const EntryPointer& entry) override;
    bool handleKey(const QKeyEvent& event) override;

  protected:
    void paintEvent(QPaintEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;
    void scrollContentsBy(int dx, int dy) override;
    void changeEvent(QEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void focusInEvent(QFocusEvent* event) override;
    bool focusNextPrevChild(bool next) override;
    bool viewportEvent(QEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;

  private:
    static constexpr double kUsualNameShare = 0.5;

    struct Row {
        std::string group;   // a group's head, unless there is an entry
        EntryPointer entry;  // a property or a divider
        // Tells rows apart, also when another selection's rows take their place.
        std::string key() const { return group + "\t" + (entry ? Folded(entry->GetName()) : ""); }
        bool isHead() const { return !entry; }
        bool canBeInHand() const { return !entry || entry->kind() == PropertyEntry::Kind::Row; }
    };
    struct Columns {
        int split = 0;  // where values begin
        int end = 0;    // where they end in rows that have an expression sign behind it
    };

    // Rows are laid out when somebody asks for them, so that many changes cost one layout.
    const std::vector<Row>& rows();
    void layOutRows();
    static int nameWidth(const PropertyEntry& entry, const win32::TextMeasure& texts);
    int choiceWidth(PropertyEntry& entry, const win32::TextMeasure& texts) const;
    void shareRoom();
    int rowHeight() const { return fontMetrics().height() + 8; }
    Columns columns() const;
    QRect placeOf(int row) const;
    int rowAt(QPoint point);
    int indexOf(const std::string& key) const;
    Row* current();

    void showRow(int row);
    void choose(int row);
    void chooseNear(int row, int direction);
    bool moveBy(int rows);
    void fold(const std::string& group, bool folded);
    void openEditor();
    void closeEditor();
    void placeEditor();
    void refreshEditor();
    void watchFocus(QWidget* now);

    void toggle(const EntryPointer& entry);
    void chooseNext(const EntryPointer& entry);
    void press(const EntryPointer& entry);
    void editFont(const EntryPointer& entry);
    void editExpression(const EntryPointer& entry);
    void click(Row row, QPoint point);
    QString hintAt(QPoint point);

    std::function<void(const PropertyEntry*)> chosen_;
    std::shared_ptr<Selection> selection_;
    std::vector<Row> rows_;
    bool laidOut_ = true;
    std::set<std::string> folded_;
    int seenHeight_ = 0;  // when the rows were laid out last
    int current_ = -1;
    std::string currentKey_;
    QPointer<CellEditor> editor_;
    double nameShare_ = kUsualNameShare;
    bool movingSplit_ = false;
    bool hasOwnSplit_ = false;  // the person's
    bool opening_ = false;
};

}  // namespace host
