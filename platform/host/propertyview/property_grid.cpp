#include "host/propertyview/property_grid.h"

#include <QApplication>
#include <QKeyEvent>
#include <QMenuBar>
#include <QPainter>
#include <QScrollBar>
#include <algorithm>
#include <cmath>

#include "host/frame/status_bar.h"
#include "host/propertyview/row_painter.h"
#include "host/propertyview/value_text.h"
#include "win32/core/application.h"
#include "win32/core/focus.h"
#include "win32/core/window_object.h"

namespace host {

constexpr int kLeastColumn = 50;

PropertyGrid::PropertyGrid(QWidget* parent, std::function<void(const PropertyEntry*)> chosen)
    : QAbstractScrollArea(parent), chosen_(std::move(chosen)) {
    setFrameShape(QFrame::NoFrame);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    setFocusPolicy(Qt::StrongFocus);
    viewport()->setMouseTracking(true);
    viewport()->setBackgroundRole(QPalette::Base);
    connect(qApp, &QApplication::focusChanged, this,
            [this](QWidget*, QWidget* now) { win32::KeepDuring(now, [this, now] { watchFocus(now); }); });
}

PropertyGrid::~PropertyGrid() {
    if (selection_) selection_->list().watch(nullptr);
}

void PropertyGrid::show(std::shared_ptr<Selection> selection) {
    const bool hadFocus = isAncestorOf(QApplication::focusWidget());
    finishEditing();
    if (selection_) selection_->list().watch(nullptr);
    // The focus must not wander to another pane while the field is replaced.
    if (hadFocus) setFocus();
    closeEditor();
    const auto old = std::exchange(selection_, std::move(selection));
    if (selection_) selection_->list().watch(this);
    rowsChanged();
    rows();
    if (hadFocus) openEditor();
}

void PropertyGrid::finishEditing() {
    if (editor_) editor_->finish();
}

const PropertyEntry* PropertyGrid::typedEntry() const {
    return editor_ && editor_->isChanged() ? editor_->entry().get() : nullptr;
}

void PropertyGrid::forget() {
    if (editor_) editor_->revert();
    show(nullptr);
}

// ---- Layout ----

void PropertyGrid::rowsChanged() {
    laidOut_ = false;
    viewport()->update();
}

const std::vector<PropertyGrid::Row>& PropertyGrid::rows() {
    if (!std::exchange(laidOut_, true)) layOutRows();
    return rows_;
}

void PropertyGrid::layOutRows() {
    const int height = rowHeight();
    const int scrolled = verticalScrollBar()->value();
    // What the person looks at stays where it is: the row in hand, or else the topmost one.
    const int top = scrolled / height;
    const bool seesCurrent = current_ >= top && current_ <= top + seenHeight_ / height;
    const int anchor = seesCurrent ? current_ : top;
    const std::string anchorKey = anchor >= 0 && anchor < static_cast<int>(rows_.size())
                                      ? rows_[static_cast<std::size_t>(anchor)].key()
                                      : "";

    rows_.clear();
    for (PropertyList::Group& group :
         selection_ ? selection_->list().groups() : std::vector<PropertyList::Group>()) {
        rows_.push_back({group.name, nullptr});
        if (folded_.contains(group.name)) continue;
        for (EntryPointer& entry : group.entries) rows_.push_back({group.name, std::move(entry)});
    }
    shareRoom();
    current_ = indexOf(currentKey_);
    verticalScrollBar()->setSingleStep(height);
    verticalScrollBar()->setPageStep(viewport()->height());
    verticalScrollBar()->setRange(
        0, std::max(0, static_cast<int>(rows_.size()) * height - viewport()->height()));
    if (const int now = indexOf(anchorKey); now >= 0)
        verticalScrollBar()->setValue(scrolled + (now - anchor) * height);

    const bool resized = std::exchange(seenHeight_, viewport()->height()) != viewport()->height();
    if (resized && seesCurrent && current_ >= 0) showRow(current_);

    const Row* row = current();
    if (editor_ && (!row || row->entry != editor_->entry())) closeEditor();
    refreshEditor();
    chosen_(row ? row->entry.get() : nullptr);
}

int PropertyGrid::nameWidth(const PropertyEntry& entry, const win32::TextMeasure& texts) {
    return kIndent + texts.width(QString::fromStdString(entry.label())) + 2 * kTextMargin;
}

// Texts that people type may have any length: they claim no room.
int PropertyGrid::choiceWidth(PropertyEntry& entry, const win32::TextMeasure& texts) const {
    const FieldKind kind = entry.field().kind;
    if (kind != FieldKind::Choice && kind != FieldKind::Color) return 0;
    const int text = texts.width(ShownText(entry.field(), entry.GetValue()));
    return PictureWidth(entry, rowHeight()) + text + 3 * kTextMargin + SignWidth(entry);
}

// The line moves only when something would be cut off, so that it stays calm from one selection to the next.
// Where there isn't room for both, names come first: a value can be read in its field.
void PropertyGrid::shareRoom() {
    constexpr double kMostNameShare = 0.57;
    const int room = viewport()->width();
    if (hasOwnSplit_ || room <= 0) return;
    const win32::TextMeasure texts(font());
    int names = 0;
    int choices = 0;
    for (const Row& row : rows_) {
        if (!row.entry || !row.canBeInHand()) continue;
        names = std::max(names, nameWidth(*row.entry, texts));
        choices = std::max(choices, choiceWidth(*row.entry, texts));
    }
    const int split = columns().split;
    if (names <= split && choices <= room - split) return;
    const int most = std::max(room - choices, static_cast<int>(room * kMostNameShare));
    nameShare_ = double(std::min(names, most)) / room;
}

PropertyGrid::Columns PropertyGrid::columns() const {
    const int end = viewport()->width() - kSignWidth;
    const int split = std::clamp(static_cast<int>(std::lround(viewport()->width() * nameShare_)),
                                 std::min(kLeastColumn, end), std::max(kLeastColumn, end - kLeastColumn));
    return {split, end};
}

QRect PropertyGrid::placeOf(int row) const {
    const int height = rowHeight();
    return {0, row * height - verticalScrollBar()->value(), viewport()->width(), height};
}

int PropertyGrid::rowAt(QPoint point) {
    const int row = (point.y() + verticalScrollBar()->value()) / rowHeight();
    return point.y() >= 0 && row < static_cast<int>(rows().size()) ? row : -1;
}

int PropertyGrid::indexOf(const std::string& key) const {
    const auto found = std::ranges::find_if(rows_, [&key](const Row& row) { return row.key() == key; });
    return found == rows_.end() ? -1 : static_cast<int>(found - rows_.begin());
}

QRect PropertyGrid::rowRect(std::string_view name) {
    const std::string wanted = Folded(name);
    int group = -1;
    for (int i = 0; i < static_cast<int>(rows().size()); ++i) {
        const Row& row = rows_[static_cast<std::size_t>(i)];
        if (row.entry && Folded(row.entry->GetName()) == wanted) return placeOf(i);
        if (row.isHead() && Folded(row.group) == wanted) group = i;
    }
    return group < 0 ? QRect() : placeOf(group);
}

PropertyGrid::Row* PropertyGrid::current() {
    return current_ >= 0 && current_ < static_cast<int>(rows_.size())
               ? &rows_[static_cast<std::size_t>(current_)]
               : nullptr;
}

void PropertyGrid::resizeEvent(QResizeEvent*) {
    if (!hasOwnSplit_) nameShare_ = kUsualNameShare;
    rowsChanged();
    rows();
}

void PropertyGrid::changeEvent(QEvent* event) {
    QAbstractScrollArea::changeEvent(event);
    if (event->type() == QEvent::FontChange) rowsChanged();
}

void PropertyGrid::scrollContentsBy(int, int) {
    placeEditor();
    viewport()->update();
}

void PropertyGrid::paintEvent(QPaintEvent* event) {
    rows();
    QPainter painter(viewport());
    RowPainter draw(painter, *viewport());
    if (rows_.empty()) {
        painter.setPen(viewport()->palette().color(QPalette::PlaceholderText));
        painter.drawText(viewport()->rect().adjusted(kIndent, rowHeight() / 2, -kIndent, 0),
                         Qt::AlignHCenter | Qt::TextWordWrap, tr("There are no properties to show."));
        return;
    }
    const int split = columns().split;
    const bool focused = hasFocus() || (editor_ && editor_->isAncestorOf(QApplication::focusWidget()));
    const int first = std::max(0, rowAt(event->rect().topLeft()));
    for (int i = first; i < static_cast<int>(rows_.size()); ++i) {
        const QRect place = placeOf(i);
        if (place.top() > event->rect().bottom()) break;
        // Reading a value may lead to other rows.
        const Row row = rows_[static_cast<std::size_t>(i)];
        const RowLook look{i == current_, focused, split};
        if (row.isHead())
            draw.drawGroup(place, QString::fromStdString(row.group), folded_.contains(row.group), look);
        else if (row.entry->kind() == PropertyEntry::Kind::Divider)
            draw.drawDivider(place, QString::fromStdString(row.entry->label()));
        else
            draw.drawEntry(place, *row.entry, look);
    }
}

void PropertyGrid::entryChanged(const PropertyEntry& entry) {
    if (editor_ && editor_->entry().get() == &entry) refreshEditor();
    viewport()->update();
}

// ---- The row in hand ----

void PropertyGrid::showRow(int row) {
    const QRect place = placeOf(row);
    QScrollBar& bar = *verticalScrollBar();
    if (place.top() < 0) bar.setValue(bar.value() + place.top());
    if (place.bottom() >= viewport()->height())
        bar.setValue(bar.value() + place.bottom() + 1 - viewport()->height());
}

void PropertyGrid::choose(int row) {
    if (row < 0 || row >= static_cast<int>(rows().size())) return;
    // A new value may show or hide other rows.
    const std::string key = rows_[static_cast<std::size_t>(row)].key();
    finishEditing();
    rows();
    row = indexOf(key);
    if (row < 0) return;
    const bool other = row != current_;
    current_ = row;
    currentKey_ = key;
    showRow(row);
    if (other) {
        closeEditor();
        chosen_(current()->entry.get());
    }
    viewport()->update();
    openEditor();
}

// Dividers are passed over.
void PropertyGrid::chooseNear(int row, int direction) {
    const int count = static_cast<int>(rows().size());
    row = std::clamp(row, 0, std::max(0, count - 1));
    while (row >= 0 && row < count && !rows_[static_cast<std::size_t>(row)].canBeInHand()) row += direction;
    choose(row);
}

bool PropertyGrid::moveBy(int by) {
    const int before = current_;
    const int target = current_ + by;
    if (target < 0 || target >= static_cast<int>(rows().size())) return false;
    chooseNear(target, by < 0 ? -1 : 1);
    return current_ != before;
}

void PropertyGrid::fold(const std::string& group, bool folded) {
    finishEditing();
    if (folded)
        folded_.insert(group);
    else
        folded_.erase(group);
    rowsChanged();
    rows();
}

void PropertyGrid::openEditor() {
    const Row* row = current();
    const bool needsField = row && row->entry && row->canBeInHand() &&
                            row->entry->field().kind != FieldKind::Flag &&
                            row->entry->field().kind != FieldKind::Command && row->entry->IsEnabled();
    if (!needsField) {
        setFocus();
        return;
    }
    if (!editor_) {
        editor_ = new CellEditor(viewport(), *this, row->entry);
        placeEditor();
        editor_->QWidget::show();
    }
    opening_ = true;
    editor_->selectAnew();
    opening_ = false;
}

void PropertyGrid::closeEditor() {
    if (!editor_) return;
    CellEditor* editor = editor_;
    editor_ = nullptr;
    if (editor->isAncestorOf(QApplication::focusWidget())) setFocus();
    editor->hide();
    win32::DeleteAfterEvents(editor);
}

void PropertyGrid::refreshEditor() {
    if (!editor_) return;
    editor_->entry()->IsEnabled() ? editor_->refresh() : closeEditor();
    placeEditor();
}

void PropertyGrid::placeEditor() {
    if (!editor_ || current_ < 0) return;
    const QRect row = placeOf(current_);
    const int end = row.width() - SignWidth(*editor_->entry());
    const int start = columns().split + 1 + PictureWidth(*editor_->entry(), row.height());
    editor_->setGeometry(start, row.top(), end - start, row.height() - 1);
}

void PropertyGrid::watchFocus(QWidget* now) {
    viewport()->update();
    // A menu is about the text, also when it is opened by keys.
    const bool hasMenu = QApplication::activePopupWidget() || qobject_cast<QMenuBar*>(now);
    // From and to a list on the toolbar, which is no window of its own either, nobody else tells it.
    const HWND pane = win32::WindowOfWidget(this);
    const bool isBeside = now && now->window() == window() && !hasMenu;
    if (now && isAncestorOf(now))
        win32::NoteFocus(pane);
    else if (isBeside && GetFocus() == pane)
        win32::NoteFocus(win32::WindowOfWidget(now));
    if (!editor_ || opening_ || hasMenu || (now && isAncestorOf(now))) return;
    const QPointer<PropertyGrid> alive = this;
    const unsigned spoken = CountStatusMessages();
    finishEditing();
    if (CountStatusMessages() != spoken) KeepStatusError();
    // Another window may be in front for a moment only.
    if (alive && now) closeEditor();
}

void PropertyGrid::focusInEvent(QFocusEvent* event) {
    QAbstractScrollArea::focusInEvent(event);
    if (event->reason() == Qt::TabFocusReason || event->reason() == Qt::BacktabFocusReason) selectAnew();
}

void PropertyGrid::selectAnew() {
    if (current_ < 0 && !rows().empty())
        chooseNear(0, 1);
    else
        openEditor();
}

}  // namespace host
