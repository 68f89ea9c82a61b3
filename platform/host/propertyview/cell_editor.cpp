#include "host/propertyview/cell_editor.h"

#include <QApplication>
#include <QCalendarWidget>
#include <QFontDatabase>
#include <QKeyEvent>
#include <QLineEdit>
#include <QMenu>
#include <QSlider>
#include <QToolButton>
#include <QWidgetAction>
#include <algorithm>
#include <cmath>

#include "engine/property/spelled_entry.h"
#include "host/look/color_choice.h"
#include "host/propertyview/choice_pictures.h"
#include "host/propertyview/value_text.h"
#include "win32/controls/line_as_text.h"

namespace host {
namespace {

bool HasList(const Descriptor& field) {
    return field.kind == FieldKind::Choice || field.kind == FieldKind::Menu ||
           field.kind == FieldKind::Color || (field.kind == FieldKind::DateTime && field.withDate);
}

bool InsertsChoices(const Descriptor& field) {
    return field.kind == FieldKind::Menu && !field.replacesWhole;
}

bool HasDialog(const Descriptor& field) {
    return field.kind == FieldKind::File || field.kind == FieldKind::Object ||
           field.kind == FieldKind::Dialog || field.kind == FieldKind::Grid || field.multiLine ||
           field.fontPart == FontPart::Face;
}

// The field shows one line only: further ones would be lost.
bool IsTyped(PropertyEntry& entry) {
    const Descriptor& field = entry.field();
    if (!entry.canBeEdited() || field.kind == FieldKind::Grid) return false;
    if (field.kind == FieldKind::Choice) return field.typed;
    return entry.GetValue().find('\n') == std::string::npos;
}

std::vector<FieldChoice> ChoicesOf(const Descriptor& field) {
    if (field.fontPart != FontPart::Face) return field.choices;
    std::vector<FieldChoice> faces;
    for (const QString& family : QFontDatabase::families())
        faces.push_back({family.toStdString(), family.toStdString()});
    return faces;
}

constexpr QSize kPicture(24, 16);

}  // namespace

CellEditor::CellEditor(QWidget* parent, CellOwner& owner, EntryPointer entry)
    : QWidget(parent), owner_(owner), entry_(std::move(entry)), line_(new win32::TypedLine(this)) {
    line_->setFrame(false);
    line_->setTextMargins(2, 0, 0, 0);
    line_->setReadOnly(!IsTyped(*entry_));
    line_->installEventFilter(this);
    line_->setAccessibleName(QString::fromStdString(entry_->label()));
    const Descriptor& field = entry_->field();
    if (field.kind == FieldKind::Text && !field.numeric && field.most)
        line_->setMaxLength(static_cast<int>(*field.most));
    setFocusProxy(line_);
    setAutoFillBackground(true);
    setBackgroundRole(QPalette::Base);
    if (entry_->canBeEdited() || entry_->hasOwnDialog()) addButtons();
    refresh();
}

void CellEditor::addButtons() {
    const Descriptor& field = entry_->field();
    if (field.kind == FieldKind::Number) {
        if (field.slider) addSlider();
        addButton(Qt::UpArrow, &CellEditor::stepUp);
        addButton(Qt::DownArrow, &CellEditor::stepDown);
    }
    if (HasList(field)) addButton(Qt::DownArrow, &CellEditor::dropDown);
    if (!HasDialog(field) && !entry_->hasOwnDialog()) return;
    auto* dots = new QToolButton(this);
    dots->setText(QStringLiteral("…"));
    dots->setFocusPolicy(Qt::NoFocus);
    dots->setEnabled(field.kind != FieldKind::Dialog || entry_->hasOwnDialog());
    connect(dots, &QToolButton::clicked, this, [this] { owner_.openDialog(EntryPointer(entry_)); });
    buttons_.push_back(dots);
}

QWidget* CellEditor::addButton(Qt::ArrowType arrow, void (CellEditor::*act)()) {
    auto* button = new QToolButton(this);
    button->setArrowType(arrow);
    button->setFocusPolicy(Qt::NoFocus);
    button->setAutoRepeat(entry_->field().kind == FieldKind::Number);
    connect(button, &QToolButton::clicked, this, act);
    buttons_.push_back(button);
    return button;
}

void CellEditor::addSlider() {
    const Descriptor& field = entry_->field();
    slider_ = new QSlider(Qt::Horizontal, this);
    slider_->setFocusPolicy(Qt::NoFocus);
    slider_->installEventFilter(this);
    slider_->setRange(static_cast<int>(field.least.value_or(0)), static_cast<int>(field.most.value_or(100)));
    connect(slider_, &QSlider::valueChanged, this, [this](int value) {
        line_->setText(QString::number(value));
        line_->setModified(true);
        if (!slider_->isSliderDown()) finish();
    });
    connect(slider_, &QSlider::sliderReleased, this, &CellEditor::finish);
}

void CellEditor::resizeEvent(QResizeEvent*) {
    int right = width();
    const int side = std::min(height(), 20);
    const bool spins = entry_->field().kind == FieldKind::Number && buttons_.size() == 2;
    if (spins) {
        right -= side - 2;
        buttons_[0]->setGeometry(right, 0, side - 2, height() / 2);
        buttons_[1]->setGeometry(right, height() / 2, side - 2, height() - height() / 2);
    } else {
        for (auto button = buttons_.rbegin(); button != buttons_.rend(); ++button) {
            right -= side;
            (*button)->setGeometry(right, 0, side, height());
        }
    }
    if (slider_) {
        const int start = std::min(right, fontMetrics().horizontalAdvance(QStringLiteral("00000")) + 6);
        slider_->setGeometry(start, 0, std::max(0, right - start - 2), height());
        right = start;
    }
    line_->setGeometry(0, 0, std::max(0, right), height());
}

void CellEditor::show(const QString& text) {
    line_->setText(text);
    line_->setCursorPosition(0);
    if (line_->hasFocus()) selectWhole();
    line_->setModified(false);
}

void CellEditor::refresh() {
    // Lists are emptied and filled in several steps.
    if (isListOpen()) QMetaObject::invokeMethod(this, &CellEditor::refreshList, Qt::QueuedConnection);
    if (line_->isModified()) return;
    const std::string value = entry_->GetValue();
    const QString text = ShownText(entry_->field(), value);
    line_->setPlaceholderText(entry_->isMixed() ? SeveralValues() : QString());
    if (slider_) {
        const QSignalBlocker quiet(slider_);
        slider_->setValue(std::atoi(value.c_str()));
    }
    if (text != line_->text()) show(text);
}

void CellEditor::finish() {
    endSearch();
    if (!line_->isModified()) return;
    line_->setModified(false);
    const EntryPointer entry = entry_;
    if (entry->isMixed() && line_->text().isEmpty()) return;
    const TypedValue typed = ReadTyped(entry->field(), line_->text());
    if (!typed.problem.isEmpty()) {
        owner_.refuse(entry, typed.problem);
        refresh();
    } else if (entry->isMixed() || typed.value != entry->GetValue()) {
        owner_.acceptValue(entry, typed.value);
    } else {
        refresh();
    }
}

bool CellEditor::isChanged() const {
    return line_->isModified() && line_->text() != ShownText(entry_->field(), entry_->GetValue());
}

void CellEditor::endSearch() {
    searching_.stop();
    searched_.clear();
}

bool CellEditor::revert() {
    endSearch();
    if (!line_->isModified()) return false;
    line_->setModified(false);
    refresh();
    return true;
}

void CellEditor::selectAnew() {
    line_->setFocus();
    selectWhole();
}

// From behind, so that a long text shows its beginning.
void CellEditor::selectWhole() {
    const int length = static_cast<int>(line_->text().size());
    line_->setSelection(length, -length);
}

void CellEditor::step(int direction) {
    const Descriptor& field = entry_->field();
    const std::string present = ReadTyped(field, line_->text()).value;
    double value = std::strtod(present.c_str(), nullptr) + direction * field.step;
    value = std::clamp(value, field.least.value_or(-HUGE_VAL), field.most.value_or(HUGE_VAL));
    const QString next = QString::number(value, 'f', QLocale::FloatingPointShortest);
    line_->setText(ShownText(field, next.toStdString()));
    line_->setModified(true);
    finish();
}

QRect CellEditor::screenRow() const {
    return {mapToGlobal(QPoint(0, 0)), size()};
}

void CellEditor::dropDown() {
    const Descriptor& field = entry_->field();
    if (!entry_->canBeEdited() || isListOpen()) return;
    if (field.kind == FieldKind::Color) return dropColors();
    if (field.kind == FieldKind::DateTime) return dropCalendar();
    if (!HasList(field) || ChoicesOf(field).empty()) return;
    popup_ = new ChoicePopup(line_, [this](int index) {
        acceptMenuChoice(std::string(listed_[static_cast<std::size_t>(index)].value));
    });
    fillList();
}

void CellEditor::fillList() {
    const Descriptor& field = entry_->field();
    // What somebody has typed may be none of the choices. Then none is marked, and the text stays.
    const bool isTyped = line_->isModified() && !InsertsChoices(field);
    const TypedValue typed = ReadTyped(field, line_->text());
    const bool isKnown = isTyped ? typed.problem.isEmpty() : !entry_->isMixed();
    const std::string present = Folded(isTyped ? typed.value : entry_->GetValue());
    listed_ = ChoicesOf(field);
    std::vector<PopupItem> items;
    int current = -1;
    for (const FieldChoice& choice : listed_) {
        if (isKnown && Folded(choice.value) == present) current = static_cast<int>(items.size());
        items.push_back({QString::fromStdString(choice.label),
                         ChoicePicture(field.pictures, std::atoi(choice.value.c_str()), kPicture,
                                       palette().color(QPalette::Text))});
    }
    popup_->fill(items, current);
    popup_->open(screenRow());
}

void CellEditor::refreshList() {
    if (isListOpen() && listed_ != ChoicesOf(entry_->field())) fillList();
}

void CellEditor::acceptMenuChoice(const std::string& value) {
    const Descriptor& field = entry_->field();
    if (InsertsChoices(field)) {
        // More parts may follow before it is a value.
        line_->insert(QString::fromStdString(value));
        line_->setModified(true);
        line_->setFocus();
        return;
    }
    revert();
    owner_.acceptValue(EntryPointer(entry_), std::string(value));
}

void CellEditor::dropColors() {
    auto* menu = new QMenu(this);
    menu->setAttribute(Qt::WA_DeleteOnClose);
    const auto current = [entry = entry_] {
        return static_cast<DWORD>(std::strtoll(entry->GetValue().c_str(), nullptr, 10));
    };
    FillColorMenu(*menu, {.transparent = entry_->field().transparent, .systemColors = true}, current,
                  [&owner = owner_, entry = entry_, editor = QPointer(this)](DWORD color) {
                      if (editor) editor->revert();
                      owner.acceptValue(entry, std::to_string(color));
                  });
    menu->popup(screenRow().bottomLeft());
}

void CellEditor::dropCalendar() {
    auto* menu = new QMenu(this);
    menu->setAttribute(Qt::WA_DeleteOnClose);
    auto* calendar = new QCalendarWidget(menu);
    const QString text = QString::fromStdString(ReadTyped(entry_->field(), line_->text()).value);
    if (const QDate date = QDate::fromString(text.left(10), Qt::ISODate); date.isValid())
        calendar->setSelectedDate(date);
    auto* action = new QWidgetAction(menu);
    action->setDefaultWidget(calendar);
    menu->addAction(action);
    connect(calendar, &QCalendarWidget::clicked, this, [this, menu, text](QDate date) {
        menu->close();
        const QString time = entry_->field().withTime ? text.mid(10) : QString();
        line_->setText(date.toString(Qt::ISODate) + time);
        line_->setModified(true);
        finish();
    });
    menu->popup(screenRow().bottomLeft());
}

bool CellEditor::choosesByLetters() const {
    return line_->isReadOnly() && entry_->canBeEdited() && entry_->field().kind == FieldKind::Choice;
}

// The choice is shown at once and taken over when the person pauses, as a whole word may follow. Whoever
// types its whole name doesn't mean a longer one. The same letter again goes on to the next choice.
void CellEditor::searchChoice(const QString& letter) {
    if (searched_ != letter) searched_ += letter;
    searching_.start(QApplication::keyboardInputInterval(), this);
    const std::vector<FieldChoice>& choices = entry_->field().choices;
    const auto label = [&](std::size_t i) { return QString::fromStdString(choices[i].label); };
    std::size_t start = 0;
    while (start < choices.size() && label(start) != line_->text()) ++start;
    const bool isWord = searched_ != letter;
    if (!isWord && start < choices.size()) ++start;
    const auto found = zve::spelledEntry(searched_.toStdString(), isWord, start, choices.size(),
                                         [&](std::size_t i) { return std::string_view(choices[i].label); });
    if (!found) return;
    show(label(*found));
    line_->setModified(true);
}

void CellEditor::timerEvent(QTimerEvent*) {
    finish();
}

// With nothing typed there is nothing to take back here.
bool CellEditor::leavesToDocument(const QKeyEvent& key) const {
    return !line_->isModified() && (key.matches(QKeySequence::Undo) || key.matches(QKeySequence::Redo));
}

// Of a text that the person is at work on: in the last row the next letters would replace a value. From one
// as he finds it the keys lead through the rows.
bool CellEditor::goesToEnd(const QKeyEvent& key) {
    const bool isAsFound = !line_->isModified() && line_->selectedText() == line_->text();
    return !line_->isReadOnly() && !isAsFound && win32::GoToEnd(*line_, key);
}

bool CellEditor::handleLineKey(QKeyEvent& event) {
    refreshList();
    if (isListOpen() && popup_->handleKey(event)) return true;
    const bool alt = event.modifiers() & Qt::AltModifier;
    if (event.key() == Qt::Key_F4 || (alt && event.key() == Qt::Key_Down)) {
        HasDialog(entry_->field()) && !HasList(entry_->field()) ? owner_.openDialog(EntryPointer(entry_))
                                                                : dropDown();
        return true;
    }
    if (goesToEnd(event) || owner_.handleKey(event)) return true;
    if (!choosesByLetters() || event.text().isEmpty() || !event.text().at(0).isPrint()) return false;
    isListOpen() ? popup_->keyboardSearch(event.text()) : searchChoice(event.text());
    return true;
}

bool CellEditor::eventFilter(QObject* watched, QEvent* event) {
    if (watched == slider_) {
        // The wheel moves through the rows, whatever lies below it.
        if (event->type() != QEvent::Wheel) return false;
        event->ignore();
        return true;
    }
    const bool isKey = event->type() == QEvent::ShortcutOverride || event->type() == QEvent::KeyPress;
    if (isKey && leavesToDocument(*static_cast<QKeyEvent*>(event))) {
        event->ignore();
        return true;
    }
    if (event->type() == QEvent::KeyPress) return handleLineKey(*static_cast<QKeyEvent*>(event));
    // A list opens wherever it is clicked.
    if (event->type() == QEvent::MouseButtonPress && line_->isReadOnly() &&
        entry_->field().kind == FieldKind::Choice) {
        line_->setFocus();
        dropDown();
        return true;
    }
    return false;
}

}  // namespace host
