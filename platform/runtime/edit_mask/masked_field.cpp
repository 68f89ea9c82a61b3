#include "runtime/edit_mask/masked_field.h"

#include <QAbstractSpinBox>
#include <QApplication>
#include <QClipboard>
#include <QContextMenuEvent>
#include <QElapsedTimer>
#include <QKeyEvent>
#include <QLineEdit>
#include <QMenu>
#include <algorithm>
#include <limits>

#include "engine/format/code_table.h"
#include "engine/format/display_format.h"
#include "engine/format/mask_entry.h"
#include "engine/format/written_value.h"
#include "engine/property/letters.h"
#include "engine/property/spelled_entry.h"
#include "runtime/edit_mask/paste_value.h"
#include "win32/controls/edit_control.h"
#include "win32/core/window_object.h"

namespace {

class MaskedField final : public QAbstractSpinBox, public win32::EditControl {
  public:
    MaskedField(const CREATESTRUCT& create, QWidget* parent);

    bool setMask(std::string_view text, zve::MaskKind kind);
    bool setValue(std::string_view text);
    bool begin(std::string_view value);
    bool pasteValue(std::string_view value);
    bool setSpin(const KX_EDITMASKSPIN& spin, unsigned style);
    void allowSpin(bool allowed);
    void allowSkip(bool allowed) { style_ = allowed ? style_ | KXEM_AUTOSKIP : style_ & ~KXEM_AUTOSKIP; }
    std::string shownText() const { return isEmpty() ? std::string() : lineEdit()->text().toStdString(); }
    std::string plainValue() const;
    zve::MaskKind kind() const { return kind_; }

    void stepBy(int steps) override;
    bool isBeingWritten();

  protected:
    void created() override { win32::WatchPart(handle(), lineEdit()); }
    QString text() const override { return QString::fromStdString(shownText()); }
    void setText(const QString& text) override;

    std::pair<int, int> selection() const override;
    void select(int from, int to) override;
    void replaceSelection(const QString& text, bool canUndo) override;
    void showCaret() override {}
    void placeText(const RECT& place) override;
    void limit(int) override {}
    int limit() const override { return 0; }
    void setReadOnlyField(bool readOnly) override { setReadOnly(readOnly); }
    bool isModifiedField() const override { return lineEdit()->isModified(); }
    void setModifiedField(bool modified) override { lineEdit()->setModified(modified); }
    bool canUndoField() const override { return !before_.empty(); }
    void copySelection() override { copy(); }
    void cutSelection() override { cut(); }
    void pasteClipboard() override { paste(); }
    bool canRedoField() const override { return !after_.empty(); }
    void undoEdit() override { goBack(before_, after_); }
    void redoEdit() override { goBack(after_, before_); }
    void forgetEdits() override {
        before_.clear();
        after_.clear();
        lastChange_ = Change::Other;
    }

    StepEnabled stepEnabled() const override;
    bool event(QEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void inputMethodEvent(QInputMethodEvent* event) override;
    void focusInEvent(QFocusEvent* event) override;
    void focusOutEvent(QFocusEvent* event) override;
    void contextMenuEvent(QContextMenuEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;
    void paintEvent(QPaintEvent* event) override;

  private:
    void useMask(std::unique_ptr<const zve::EditMask> mask, zve::MaskKind kind);
    struct Content {
        zve::MaskEntry typed;
        int entry;
        std::optional<zve::MaskedText> written;
    };
    Content content() const { return {typed_, entry_, written_}; }
    enum class Change : std::uint8_t { Typing, Erasing, Other };
    void noteChange(const Content& before, Change change = Change::Other);
    void goBack(std::vector<Content>& from, std::vector<Content>& to);
    bool isNumber() const { return zve::isNumeric(zve::typeOf(kind_)); }
    bool usesTable() const { return (style_ & KXEM_CODETABLE) && !table_.empty(); }
    bool isFixed() const { return isReadOnly() || (style_ & KXEM_READONLY); }
    bool isEmpty() const { return usesTable() ? entry_ < 0 : typed_.isEmpty(); }
    void readField();
    void showField();
    void showEntry(int entry);
    void showValue(const zve::Value& value);
    bool chooseEntry(const QString& letter);
    int entryCalled(const std::string& typed) const;  // or with that value; -1: there is none
    void type(const QString& text);
    void erase(bool forward);
    void moveCaret(const QKeyEvent& event);
    void copy();
    void cut();
    void paste();
    int placeOf(std::size_t characters) const;
    void placeCaret();

    zve::MaskEntry typed_{zve::freeEntry(zve::MaskKind::String)};
    zve::MaskKind kind_ = zve::MaskKind::String;
    unsigned style_ = 0;
    zve::SpinRange range_;
    int increment_ = 1;
    std::vector<zve::Code> table_;
    int entry_ = -1;
    QString spelled_;  // by letters in quick succession
    QElapsedTimer sinceLetter_;
    std::vector<Content> before_;  // each change by the person
    std::vector<Content> after_;   // those taken back
    Change lastChange_ = Change::Other;
    zve::MaskedText sinceChange_;             // as that left the field
    std::optional<zve::MaskedText> written_;  // as the person left it, until he counts
    bool isPlaced_ = false;                   // the text, by the owner
    bool isPlacing_ = false;                  // the caret, by the field itself
};

MaskedField::MaskedField(const CREATESTRUCT& create, QWidget* parent)
    : QAbstractSpinBox(parent), EditControl(create.style) {
    setAttribute(Qt::WA_InputMethodEnabled);
    setFrame((create.style & WS_BORDER) || (create.dwExStyle & WS_EX_CLIENTEDGE));
    lineEdit()->setAcceptDrops(false);
    if (hasStyle(ES_RIGHT)) setAlignment(Qt::AlignRight);
    if (hasStyle(ES_CENTER)) setAlignment(Qt::AlignCenter);
    // Whatever reached the line past the mask is taken back.
    connect(lineEdit(), &QLineEdit::textEdited, this, [this] { showField(); });
    connect(lineEdit(), &QLineEdit::cursorPositionChanged, this, [this] { placeCaret(); });
    connect(lineEdit(), &QLineEdit::textChanged, this, [this] {
        if (handle()) win32::SendCommand(handle(), EN_CHANGE);
    });
    if (const auto* request = static_cast<const KX_EDITMASKCREATE*>(create.lpCreateParams)) {
        const auto kind = static_cast<zve::MaskKind>(request->kind);
        if (!setMask(request->mask, kind)) useMask(zve::freeEntry(kind), kind);
        style_ = request->style;
        setSpin(request->spin, request->style);
    }
    allowSpin(style_ & KXEM_SPIN);
    setValue(create.lpszName);
}

bool MaskedField::setMask(std::string_view text, zve::MaskKind kind) {
    auto mask = zve::readEditMask(text, kind);
    if (!mask) return false;
    useMask(std::move(mask), kind);
    return true;
}

void MaskedField::useMask(std::unique_ptr<const zve::EditMask> mask, zve::MaskKind kind) {
    const zve::Value kept = kind == kind_ ? typed_.value() : zve::Value();
    typed_ = zve::MaskEntry(std::move(mask));
    kind_ = kind;
    if (!usesTable()) showValue(kept);
}

bool MaskedField::setValue(std::string_view text) {
    if (usesTable()) {
        const auto entry = std::ranges::find(table_, text, &zve::Code::data);
        showEntry(entry == table_.end() ? -1 : static_cast<int>(entry - table_.begin()));
        return text.empty() || entry != table_.end();
    }
    const zve::Value value = text.empty() ? zve::Value() : zve::parseValue(text, zve::typeOf(kind_));
    showValue(value);
    return text.empty() || !zve::isNull(value);
}

// What was typed over another value can't come back to this one.
bool MaskedField::begin(std::string_view value) {
    const std::string typed = shownText();
    const bool isValue = setValue(value);
    if (shownText() != typed) forgetEdits();
    return isValue;
}

bool MaskedField::pasteValue(std::string_view value) {
    if (isFixed()) return false;
    const Content before = content();
    const bool isValue = setValue(value);
    noteChange(before);
    return isValue;
}

// As if it was typed there.
void MaskedField::setText(const QString& text) {
    if (!usesTable()) {
        typed_.write(text.toStdU32String());
        return showField();
    }
    showEntry(entryCalled(text.toStdString()));
}

bool MaskedField::setSpin(const KX_EDITMASKSPIN& spin, unsigned style) {
    const auto range = zve::readSpinRange(spin.range, kind_);
    if (!range) return false;
    const std::string before = plainValue();
    range_ = *range;
    increment_ = spin.increment;
    table_ = zve::parseCodeTable(spin.codeTable);
    for (zve::Code& code : table_)
        if (!code.hasData) code.data = code.display;
    const bool usedTable = usesTable();
    style_ = (style_ & ~(KXEM_READONLY | KXEM_CODETABLE)) | (style & (KXEM_READONLY | KXEM_CODETABLE));
    if (usesTable())
        setValue(before);
    else if (usedTable)
        showValue({});
    update();
    return true;
}

void MaskedField::allowSpin(bool allowed) {
    style_ = allowed ? style_ | KXEM_SPIN : style_ & ~KXEM_SPIN;
    setButtonSymbols(allowed && !(style_ & KXEM_BARE) ? UpDownArrows : NoButtons);
}

std::string MaskedField::plainValue() const {
    if (usesTable()) return entry_ < 0 ? std::string() : table_[static_cast<std::size_t>(entry_)].data;
    return zve::plainText(typed_.value());
}

// ---- What the field shows ----

// Qt counts a letter beyond the first plane as two; masks count it as one.
std::size_t CharactersIn(const QString& text) {
    return text.toStdU32String().size();
}

void MaskedField::readField() {
    const QLineEdit& line = *lineEdit();
    const int caret = line.cursorPosition();
    const int anchor = !line.hasSelectedText()          ? caret
                       : line.selectionStart() == caret ? line.selectionEnd()
                                                        : line.selectionStart();
    // An empty field may hide its mask.
    if (line.text().toStdU32String() == typed_.field().text)
        typed_.select(CharactersIn(line.text().left(anchor)), CharactersIn(line.text().left(caret)));
}

int MaskedField::placeOf(std::size_t characters) const {
    return static_cast<int>(QString::fromStdU32String(typed_.field().text.substr(0, characters)).size());
}

void MaskedField::showField() {
    if (usesTable()) return showEntry(entry_);
    // An empty field shows its mask to those only who type into it.
    const bool hidden = isEmpty() && !hasFocus();
    const zve::MaskedText& field = typed_.field();
    isPlacing_ = true;
    lineEdit()->setText(hidden ? QString() : QString::fromStdU32String(field.text));
    if (field.anchor == field.caret)
        lineEdit()->setCursorPosition(placeOf(field.caret));
    else
        lineEdit()->setSelection(placeOf(field.anchor), placeOf(field.caret) - placeOf(field.anchor));
    isPlacing_ = false;
}

void MaskedField::showEntry(int entry) {
    entry_ = entry;
    lineEdit()->setText(entry < 0 ? QString()
                                  : QString::fromStdString(table_[static_cast<std::size_t>(entry)].display));
    if (hasFocus()) lineEdit()->selectAll();
}

void MaskedField::showValue(const zve::Value& value) {
    typed_.show(value);
    showField();
}

// ---- Typing ----

// The same letter again goes on to the next entry. Whoever types a whole name doesn't mean a longer one.
bool MaskedField::chooseEntry(const QString& letter) {
    if (!sinceLetter_.isValid() || sinceLetter_.hasExpired(QApplication::keyboardInputInterval()))
        spelled_.clear();
    sinceLetter_.start();
    if (spelled_ != letter) spelled_ += letter;
    const bool isWord = spelled_ != letter;
    const auto nameOf = [this](std::size_t entry) { return std::string_view(table_[entry].display); };
    const auto found = zve::spelledEntry(spelled_.toStdString(), isWord,
                                         static_cast<std::size_t>(isWord ? std::max(entry_, 0) : entry_ + 1),
                                         table_.size(), nameOf);
    if (found) showEntry(static_cast<int>(*found));
    return found.has_value();
}

int MaskedField::entryCalled(const std::string& typed) const {
    const std::string text = zve::asInList(table_, typed);
    if (zve::isUnknownNumber(table_, text)) return -1;
    for (const auto part : {&zve::Code::display, &zve::Code::data}) {
        const auto entry = std::ranges::find(table_, text, part);
        if (entry != table_.end()) return static_cast<int>(entry - table_.begin());
    }
    const zve::Code* entry = zve::codeShownAs(table_, text);
    if (!entry) entry = zve::codeShownAs(table_, zve::withAccentsOf(table_, text));
    return entry ? static_cast<int>(entry - table_.data()) : -1;
}

// What is typed or erased without a pause for the caret goes back at once.
void MaskedField::noteChange(const Content& before, Change change) {
    written_ = typed_.field();
    const bool goesOn =
        change != Change::Other && change == lastChange_ && before.typed.field() == sinceChange_;
    const bool isChanged = before.typed.field().text != typed_.field().text || before.entry != entry_;
    if (!isChanged && !goesOn) return;
    lastChange_ = change;
    sinceChange_ = typed_.field();
    if (isChanged) after_.clear();
    if (!goesOn) before_.push_back(before);
}

void MaskedField::type(const QString& text) {
    if (isFixed() || text.isEmpty()) return;
    if (!usesTable()) readField();
    const Content before = content();
    if (usesTable()) {
        if (!chooseEntry(text)) QApplication::beep();
        return noteChange(before, Change::Typing);
    }
    bool isTaken = false;
    for (const char32_t character : text.toStdU32String()) isTaken |= typed_.type(character);
    if (!isTaken) QApplication::beep();
    showField();
    noteChange(before, Change::Typing);
    const bool isFull = typed_.field().text != before.typed.field().text && typed_.isFull();
    if ((style_ & KXEM_AUTOSKIP) && isFull && !SendMessage(handle(), WM_KEYDOWN, VK_TAB, 1)) focusNextChild();
}

void MaskedField::erase(bool forward) {
    if (isFixed()) return;
    readField();
    const Content before = content();
    const bool makesRoom = typed_.field().anchor != typed_.field().caret;  // for what is typed next
    if (usesTable()) {
        showEntry(-1);
    } else {
        typed_.erase(forward);
        showField();
    }
    noteChange(before, makesRoom ? Change::Typing : Change::Erasing);
}

void MaskedField::moveCaret(const QKeyEvent& event) {
    readField();
    const bool selects = event.modifiers() & Qt::ShiftModifier;
    const bool forward = event.key() == Qt::Key_Right;
    const zve::MaskedText& field = typed_.field();
    const auto [from, to] = std::minmax(field.anchor, field.caret);
    const std::size_t caret = from == to || selects ? typed_.beside(forward) : forward ? to : from;
    typed_.select(selects ? field.anchor : caret, caret);
    showField();
}

void MaskedField::copy() {
    if (!usesTable()) readField();
    const QString text =
        usesTable() ? lineEdit()->selectedText() : QString::fromStdU32String(typed_.copied());
    if (!text.isEmpty()) QApplication::clipboard()->setText(text);
}

void MaskedField::cut() {
    if (isFixed() || !lineEdit()->hasSelectedText()) return;
    copy();
    erase(true);
}

void MaskedField::paste() {
    const QString text = QApplication::clipboard()->text();
    if (isFixed() || text.isEmpty()) return;
    if (!usesTable()) readField();
    const Content before = content();
    if (usesTable()) {
        const int entry = entryCalled(text.trimmed().toStdString());
        entry < 0 ? QApplication::beep() : showEntry(entry);
    } else {
        typed_.paste(text.toStdU32String());
        showField();
    }
    noteChange(before);
}

// A click or the End key may land behind the mask's signs, where nothing can be typed, or behind places that
// nobody has come to yet. Whoever is there already goes on with what he types.
void MaskedField::placeCaret() {
    if (usesTable() || isPlacing_ || lineEdit()->hasSelectedText()) return;
    const zve::MaskEntry before = typed_;
    readField();
    const std::size_t caret = typed_.field().caret, place = typed_.placeFor(caret);
    if (place == caret) return;
    typed_.select(place, place);
    if (typed_.field() == before.field()) typed_ = before;
    isPlacing_ = true;
    lineEdit()->setCursorPosition(placeOf(place));
    isPlacing_ = false;
}

bool MaskedField::event(QEvent* event) {
    // Qt would give it to the line, past the mask.
    if (event->type() == QEvent::InputMethod) {
        inputMethodEvent(static_cast<QInputMethodEvent*>(event));
        return true;
    }
    return takesRedo(*event) || (!leavesToOwner(*event) && QAbstractSpinBox::event(event));
}

void MaskedField::keyPressEvent(QKeyEvent* event) {
    if (sendsClipboardKey(*event)) return;
    const bool moves = event->key() == Qt::Key_Left || event->key() == Qt::Key_Right;
    const bool plain = !(event->modifiers() & (Qt::ControlModifier | Qt::AltModifier));
    if (event->key() == Qt::Key_Backspace || event->key() == Qt::Key_Delete)
        erase(event->key() == Qt::Key_Delete);
    else if (moves && plain && !usesTable())
        moveCaret(*event);
    else if (types(*event))
        type(event->text());
    else if (event->matches(QKeySequence::Undo))
        undoEdit();
    else if (event->matches(QKeySequence::Redo))
        redoEdit();
    else
        QAbstractSpinBox::keyPressEvent(event);
}

void MaskedField::inputMethodEvent(QInputMethodEvent* event) {
    if (isFixed()) return;
    // The line shows what isn't yet a letter.
    QInputMethodEvent composing(event->preeditString(), event->attributes());
    lineEdit()->event(&composing);
    type(event->commitString());
}

void MaskedField::focusInEvent(QFocusEvent* event) {
    QAbstractSpinBox::focusInEvent(event);
    if (usesTable() || !isEmpty()) return;
    showField();
    placeCaret();
}

void MaskedField::focusOutEvent(QFocusEvent* event) {
    QAbstractSpinBox::focusOutEvent(event);
    if (event->reason() == Qt::PopupFocusReason || usesTable()) return;
    typed_.settle();
    const zve::Value now = typed_.value();
    if (!zve::isNull(now) && (style_ & KXEM_SPIN) && !(style_ & KXEM_BARE) && !range_.holds(now))
        showValue(range_.nearest(now));
    else
        showField();
}

void MaskedField::contextMenuEvent(QContextMenuEvent* event) {
    QMenu menu(this);
    const bool selected = lineEdit()->hasSelectedText();
    const auto add = [&](const QString& text, UINT message, bool isPossible) {
        menu.addAction(text, this, [this, message] { SendMessage(handle(), message, 0, 0); })
            ->setEnabled(isPossible);
    };
    add(tr("Cu&t"), WM_CUT, selected && !isFixed());
    add(tr("&Copy"), WM_COPY, selected);
    add(tr("&Paste"), WM_PASTE, !isFixed());
    menu.addSeparator();
    menu.addAction(tr("Select &All"), lineEdit(), &QLineEdit::selectAll);
    menu.exec(event->globalPos());
}

// ---- Spinning ----

QAbstractSpinBox::StepEnabled MaskedField::stepEnabled() const {
    if (!(style_ & KXEM_SPIN) || isReadOnly()) return StepNone;
    const bool atEnd = usesTable() && entry_ + 1 >= static_cast<int>(table_.size());
    const bool atStart = usesTable() && entry_ == 0;
    return (atEnd ? StepNone : StepUpEnabled) | (atStart ? StepNone : StepDownEnabled);
}

// A selection doesn't say which part is meant: the caret did, before it. What is typed next replaces a number
// that was counted, for its digits would join those.
void MaskedField::stepBy(int steps) {
    if (!usesTable() && !lineEdit()->hasSelectedText()) readField();
    const Content before = content();
    if (usesTable()) {
        showEntry(std::clamp(entry_ + steps, 0, static_cast<int>(table_.size()) - 1));
    } else {
        using Most = std::numeric_limits<int>;
        const std::int64_t by =
            std::clamp<std::int64_t>(std::int64_t{steps} * increment_, Most::min(), Most::max());
        const zve::Value next = typed_.stepped(static_cast<int>(by));
        showValue(zve::isNull(next) ? next : range_.nearest(next));
        if (isNumber()) lineEdit()->selectAll();
    }
    noteChange(before);
    written_.reset();
}

// Of a date that isn't whole, or behind whose caret other parts stand, the part may be meant.
bool MaskedField::isBeingWritten() {
    if (!written_ || usesTable() || lineEdit()->hasSelectedText()) return false;
    readField();
    const zve::MaskedText& field = typed_.field();
    const bool isWhole = !zve::isNull(typed_.value()) && field.caret == typed_.placeFor(field.text.size());
    return field == *written_ && (isNumber() || isWhole);
}

// ---- What every entry field answers ----

std::pair<int, int> MaskedField::selection() const {
    const QLineEdit& line = *lineEdit();
    if (!line.hasSelectedText()) return {line.cursorPosition(), line.cursorPosition()};
    return {line.selectionStart(), line.selectionEnd()};
}

void MaskedField::select(int from, int to) {
    if (from == to)
        lineEdit()->setCursorPosition(to);
    else
        lineEdit()->setSelection(to, from - to);  // so that a long text shows its beginning
}

void MaskedField::replaceSelection(const QString& text, bool) {
    if (text.isEmpty())
        erase(true);
    else
        type(text);
}

void MaskedField::goBack(std::vector<Content>& from, std::vector<Content>& to) {
    if (from.empty()) return;
    to.push_back(content());
    typed_ = from.back().typed;
    entry_ = from.back().entry;
    written_ = from.back().written;
    from.pop_back();
    lastChange_ = Change::Other;
    showField();
}

void MaskedField::placeText(const RECT& place) {
    isPlaced_ = true;
    lineEdit()->setGeometry(rect());
    win32::PlaceText(*lineEdit(), place);
}

void MaskedField::resizeEvent(QResizeEvent* event) {
    QAbstractSpinBox::resizeEvent(event);
    if (isPlaced_) lineEdit()->setGeometry(rect());
}

void MaskedField::paintEvent(QPaintEvent* event) {
    useColors(*this, isReadOnly());
    QAbstractSpinBox::paintEvent(event);
}

MaskedField* FieldOf(HWND window) {
    return dynamic_cast<MaskedField*>(win32::ClientWidget(window));
}

// Dialogs name the class in their templates, so it is there before any of them.
const bool isRegistered = [] {
    WNDCLASS description;
    description.lpszClassName = KXEDIT_CLASS;
    description.lpfnWndProc = win32::Control::procedure;
    description.style = CS_GLOBALCLASS | CS_DBLCLKS;
    return win32::RegisterWidgetClass(description, win32::MakeControl<MaskedField>);
}();

}  // namespace

bool kxvmEditMaskSet(HWND field, std::string_view mask, KX_MASKKIND kind) {
    MaskedField* found = FieldOf(field);
    return found && found->setMask(mask, static_cast<zve::MaskKind>(kind));
}

bool kxvmEditMaskSetValue(HWND field, std::string_view value) {
    MaskedField* found = FieldOf(field);
    return found && found->begin(value);
}

bool kxvmEditMaskPasteValue(HWND field, std::string_view value) {
    MaskedField* found = FieldOf(field);
    return found && found->pasteValue(value);
}

std::string kxvmEditMaskGetText(HWND field) {
    const MaskedField* found = FieldOf(field);
    return found ? found->shownText() : std::string();
}

std::string kxvmEditMaskGetValue(HWND field) {
    const MaskedField* found = FieldOf(field);
    return found ? found->plainValue() : std::string();
}

void kxvmEditMaskSetSkip(HWND field, bool skips) {
    if (MaskedField* found = FieldOf(field)) found->allowSkip(skips);
}

void kxvmEditMaskSpinOn(HWND field) {
    if (MaskedField* found = FieldOf(field)) found->allowSpin(true);
}

void kxvmEditMaskSpinOff(HWND field) {
    if (MaskedField* found = FieldOf(field)) found->allowSpin(false);
}

void kxvmEditMaskStep(HWND field, int steps) {
    if (MaskedField* found = FieldOf(field)) found->stepBy(steps);
}

bool kxvmEditMaskIsBeingWritten(HWND field) {
    MaskedField* found = FieldOf(field);
    return found && found->isBeingWritten();
}

bool kxvmEditMaskSetSpin(HWND field, const KX_EDITMASKSPIN& spin, unsigned style) {
    MaskedField* found = FieldOf(field);
    return found && found->setSpin(spin, style);
}

bool kxvmEditMaskParseValue(HWND field, std::string_view text) {
    const MaskedField* found = FieldOf(field);
    return found && !zve::isNull(zve::parseValue(text, zve::typeOf(found->kind())));
}

bool kxvmEditMaskCheckRange(HWND field, std::string_view least, std::string_view most) {
    const MaskedField* found = FieldOf(field);
    if (!found) return false;
    const std::string range = std::string(least) + '~' + std::string(most);
    return zve::readSpinRange(range, found->kind()).has_value();
}
