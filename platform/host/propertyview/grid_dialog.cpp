#include <QComboBox>
#include <QDialog>
#include <QDialogButtonBox>
#include <QHBoxLayout>
#include <QHeaderView>
#include <QKeyEvent>
#include <QLineEdit>
#include <QPointer>
#include <QPushButton>
#include <QRegularExpressionValidator>
#include <QTableWidget>
#include <QToolButton>
#include <QVBoxLayout>
#include <algorithm>

#include "host/propertyview/grid_value.h"
#include "host/propertyview/value_dialogs.h"
#include "win32/choosers/ask.h"

namespace host {
namespace {

// Knows what it held when the person came.
class CellLine final : public QLineEdit {
  public:
    using QLineEdit::QLineEdit;
    bool giveUp() {
        if (!isModified()) return false;
        setText(before_);
        selectAll();
        return true;
    }

  protected:
    void focusInEvent(QFocusEvent* event) override {
        if (!isModified()) before_ = text();
        QLineEdit::focusInEvent(event);
    }
    void focusOutEvent(QFocusEvent* event) override {
        QLineEdit::focusOutEvent(event);
        const bool comesBack =
            event->reason() == Qt::ActiveWindowFocusReason || event->reason() == Qt::PopupFocusReason;
        if (!comesBack) setModified(false);
    }

  private:
    QString before_;
};

class GridDialog final : public QDialog {
  public:
    GridDialog(QWidget* owner, PropertyEntry& entry, const PressCell& press, const AcceptGrid& take);
    void accept() override;

  protected:
    bool focusNextPrevChild(bool next) override;
    void keyPressEvent(QKeyEvent* event) override;

  private:
    bool giveUpCell();
    GridRows rows() const;
    bool mayGrow() const { return !field_.fixedRows && entry_.canBeEdited(); }
    bool isBlank(int row) const;
    void focusFirst();
    void goTo(int row, int column);
    void addRow(int row, const std::vector<std::string>& cells);
    QWidget* makeCell(const GridColumn& column, const std::string& value);
    QWidget* makeDialogCell(const std::string& value);
    std::string textAt(int row, int column) const;
    void addRowButtons(QBoxLayout& layout);
    void moveRow(int by);
    std::vector<std::string> cellsOf(int row) const;

    const Descriptor& field_;
    PropertyEntry& entry_;
    const PressCell& press_;
    const AcceptGrid& take_;
    QTableWidget* table_;
};

GridDialog::GridDialog(QWidget* owner, PropertyEntry& entry, const PressCell& press, const AcceptGrid& take)
    : QDialog(owner),
      field_(entry.field()),
      entry_(entry),
      press_(press),
      take_(take),
      table_(new QTableWidget(this)) {
    setWindowTitle(QString::fromStdString(entry.label()));
    table_->setColumnCount(static_cast<int>(field_.columns.size()));
    QStringList titles;
    for (const GridColumn& column : field_.columns) titles.append(QString::fromStdString(column.title));
    table_->setHorizontalHeaderLabels(titles);
    table_->horizontalHeader()->setSectionResizeMode(QHeaderView::Stretch);
    table_->verticalHeader()->setDefaultSectionSize(fontMetrics().height() + 12);
    table_->setSelectionBehavior(QAbstractItemView::SelectRows);
    table_->setTabKeyNavigation(false);
    table_->setFocusPolicy(Qt::ClickFocus);
    // Whoever comes to a cell by keys types over its text.
    connect(table_, &QTableWidget::currentCellChanged, this, [this](int row, int column) {
        if (auto* line = dynamic_cast<QLineEdit*>(table_->cellWidget(row, column))) line->selectAll();
    });
    for (const auto& cells : ReadGrid(field_, entry.GetValue())) addRow(table_->rowCount(), cells);

    auto* layout = new QVBoxLayout(this);
    auto* middle = new QHBoxLayout;
    middle->addWidget(table_);
    if (mayGrow()) addRowButtons(*middle);
    layout->addLayout(middle);
    auto* buttons = new QDialogButtonBox(QDialogButtonBox::Ok | QDialogButtonBox::Cancel, this);
    buttons->button(QDialogButtonBox::Ok)->setEnabled(entry.canBeEdited());
    connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);
    layout->addWidget(buttons);
    int widest = 0;
    for (int column = 0; column < table_->columnCount(); ++column)
        widest = std::max(widest, table_->horizontalHeader()->sectionSizeHint(column));
    const int em = fontMetrics().height();
    resize(std::max(em * 36, widest * table_->columnCount() + em * 4), em * 22);
    focusFirst();
}

// What is typed at once goes into the first cell that takes it.
void GridDialog::focusFirst() {
    for (int column = 0; table_->rowCount() > 0 && column < table_->columnCount(); ++column) {
        if (field_.columns[static_cast<std::size_t>(column)].kind == FieldKind::Static) continue;
        return goTo(0, column);
    }
}

// Tab leads from the last cell to a new row, and from an empty one out of the table.
bool GridDialog::focusNextPrevChild(bool next) {
    const int last = table_->rowCount() - 1;
    const QWidget* end = table_->cellWidget(last, table_->columnCount() - 1);
    if (next && mayGrow() && end && end->hasFocus() && !isBlank(last)) addRow(last + 1, {});
    return QDialog::focusNextPrevChild(next);
}

// What is typed in the cell, or the row that was just added.
bool GridDialog::giveUpCell() {
    if (auto* line = dynamic_cast<CellLine*>(focusWidget()); line && line->giveUp()) return true;
    const int row = table_->currentRow();
    if (!mayGrow() || row < 1 || !isBlank(row) || !table_->isAncestorOf(focusWidget())) return false;
    table_->removeRow(row);
    goTo(row - 1, 0);
    return true;
}

// Enter leads from what is typed to the next row, and only then confirms. Escape gives up no more than the
// cell before it leaves the dialog with all rows.
void GridDialog::keyPressEvent(QKeyEvent* event) {
    if (event->key() == Qt::Key_Escape && giveUpCell()) return;
    const bool isEnter = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
    auto* line = dynamic_cast<QLineEdit*>(focusWidget());
    const int next = table_->currentRow() + 1;
    const bool isLast = next == table_->rowCount();
    if (!isEnter || !line || !line->isModified() || (isLast && !mayGrow()))
        return QDialog::keyPressEvent(event);
    line->setModified(false);
    if (isLast) addRow(next, {});
    goTo(next, isLast ? 0 : table_->currentColumn());
}

void GridDialog::goTo(int row, int column) {
    table_->setCurrentCell(row, column);
    if (QWidget* cell = table_->cellWidget(row, column)) cell->setFocus();
}

// Who refuses the value has said why.
void GridDialog::accept() {
    const std::string value = WriteGrid(field_, rows());
    const QPointer<GridDialog> alive = this;
    const bool isTaken = value == entry_.GetValue() || take_(value);
    if (isTaken && alive) QDialog::accept();
}

void GridDialog::addRowButtons(QBoxLayout& layout) {
    auto* column = new QVBoxLayout;
    const auto add = [&](const QString& title, auto act) {
        auto* button = new QPushButton(title, this);
        button->setAutoDefault(false);
        connect(button, &QPushButton::clicked, this, act);
        column->addWidget(button);
    };
    add(tr("&Add"), [this] {
        addRow(table_->rowCount(), {});
        goTo(table_->rowCount() - 1, 0);
    });
    add(tr("&Delete"), [this] { table_->removeRow(table_->currentRow()); });
    add(tr("Move &Up"), [this] { moveRow(-1); });
    add(tr("Move Do&wn"), [this] { moveRow(1); });
    column->addStretch();
    layout.addLayout(column);
}

void GridDialog::moveRow(int by) {
    const int from = table_->currentRow(), to = from + by;
    if (from < 0 || to < 0 || to >= table_->rowCount()) return;
    const std::vector<std::string> cells = cellsOf(from);
    table_->removeRow(from);
    addRow(to, cells);
    table_->setCurrentCell(to, 0);
}

void GridDialog::addRow(int row, const std::vector<std::string>& cells) {
    table_->insertRow(row);
    QWidget* before = row > 0 ? table_->cellWidget(row - 1, table_->columnCount() - 1) : table_;
    for (std::size_t i = 0; i < field_.columns.size(); ++i) {
        QWidget* cell = makeCell(field_.columns[i], i < cells.size() ? cells[i] : std::string());
        table_->setCellWidget(row, static_cast<int>(i), cell);
        setTabOrder(before, cell);
        before = cell;
    }
}

QWidget* GridDialog::makeCell(const GridColumn& column, const std::string& value) {
    if (column.kind == FieldKind::Choice) {
        auto* box = new QComboBox;
        const QString text = QString::fromStdString(value);
        for (const FieldChoice& choice : column.choices) box->addItem(QString::fromStdString(choice.label));
        const bool isOffered = text.isEmpty() || box->findText(text, Qt::MatchFixedString) >= 0;
        if (!isOffered) box->addItem(text);
        box->setCurrentIndex(std::max(0, box->findText(text, Qt::MatchFixedString)));
        return box;
    }
    if (column.kind == FieldKind::Dialog) return makeDialogCell(value);
    auto* line = new CellLine(QString::fromStdString(value));
    line->setFrame(false);
    line->setReadOnly(column.kind == FieldKind::Static);
    // No name or text holds what separates them.
    const QString allowed = field_.gridForm == GridForm::Pipes ? "[^|]*" : "[^\\t]*";
    line->setValidator(new QRegularExpressionValidator(QRegularExpression(allowed), line));
    const int present = static_cast<int>(line->text().size());
    if (column.maxLength > 0) line->setMaxLength(std::max(column.maxLength, present));
    return line;
}

// Its text is an expression, in which anything may stand.
QWidget* GridDialog::makeDialogCell(const std::string& value) {
    auto* cell = new QWidget;
    auto* layout = new QHBoxLayout(cell);
    layout->setContentsMargins(0, 0, 0, 0);
    layout->setSpacing(0);
    auto* line = new CellLine(QString::fromStdString(value));
    line->setFrame(false);
    layout->addWidget(line);
    auto* dots = new QToolButton;
    dots->setFocusPolicy(Qt::NoFocus);
    dots->setText(QStringLiteral("…"));
    layout->addWidget(dots);
    cell->setFocusProxy(line);
    connect(dots, &QToolButton::clicked, this, [this, cell, line] {
        for (int row = 0; row < table_->rowCount(); ++row)
            for (int column = 0; column < table_->columnCount(); ++column)
                if (table_->cellWidget(row, column) == cell) {
                    if (const auto text = press_(row, column)) line->setText(QString::fromStdString(*text));
                    return;
                }
    });
    return cell;
}

std::string GridDialog::textAt(int row, int column) const {
    const QWidget* cell = table_->cellWidget(row, column);
    if (const auto* box = dynamic_cast<const QComboBox*>(cell)) return box->currentText().toStdString();
    const auto* line = dynamic_cast<const QLineEdit*>(cell);
    if (!line && cell) line = cell->findChild<const QLineEdit*>();
    return line ? line->text().toStdString() : std::string();
}

std::vector<std::string> GridDialog::cellsOf(int row) const {
    std::vector<std::string> cells;
    for (int column = 0; column < table_->columnCount(); ++column) cells.push_back(textAt(row, column));
    return cells;
}

// It was added and never filled in: a list chooses by itself.
bool GridDialog::isBlank(int row) const {
    bool takesText = false;
    for (int column = 0; column < table_->columnCount(); ++column) {
        if (field_.columns[static_cast<std::size_t>(column)].kind == FieldKind::Choice) continue;
        if (!textAt(row, column).empty()) return false;
        takesText = true;
    }
    return takesText;
}

GridRows GridDialog::rows() const {
    GridRows rows;
    for (int row = 0; row < table_->rowCount(); ++row)
        if (field_.fixedRows || !isBlank(row)) rows.push_back(cellsOf(row));
    return rows;
}

}  // namespace

void EditGrid(QWidget* owner, PropertyEntry& entry, const PressCell& press, const AcceptGrid& take) {
    win32::Ask(new GridDialog(owner, entry, press, take), [](const GridDialog&) { return true; });
}

}  // namespace host
