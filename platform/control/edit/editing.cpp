#include "control/edit/editing.h"

#include <algorithm>
#include <cstdlib>

#include "control/edit/validation_rule.h"
#include "control/window/control_window.h"
#include "engine/expression/text_functions.h"
#include "engine/format/code_table.h"
#include "engine/format/display_format.h"
#include "engine/format/edit_mask.h"
#include "engine/format/written_value.h"
#include "engine/property/letter_case.h"
#include "engine/property/letters.h"
#include "scope/raised.h"
#include "win32/left_out.h"

namespace control {
namespace {

std::string DoesNotFit(std::string_view text, const std::string& label, const zve::Column& column,
                       const zve::Value& value) {
    const int decimals = column.type() == zve::Type::Decimal ? column.decimals().value_or(0) : 0;
    const bool isTooExact = column.fitting(zve::roundTo(value, decimals)).has_value();
    if (!isTooExact) return CannotBe(text, label);
    const std::string most = decimals ? "at most " + std::to_string(decimals) : "no";
    return CannotBe(text, label + ", which has " + most + (decimals == 1 ? " decimal" : " decimals"));
}

bool SameLooked(const std::string& left, const std::string& right) {
    return zve::asLookedFor(left) == zve::asLookedFor(right);
}

bool Begins(const std::string& typed, const std::string& name) {
    const auto found = zve::findWithoutAccents(zve::asLookedFor(typed), zve::asLookedFor(name));
    return found && !found->place;
}

// Letters may be longer than those that were typed for them.
std::size_t EndOfTyped(const std::string& typed, const std::string& name) {
    return Begins(typed, name) ? zve::middle(name, 1, zve::length(typed)).size() : 0;
}

// Fields of letters know only one of the two signs.
std::string WithLineEndsOf(const std::string& before, const std::string& text) {
    if (before.find('\r') == std::string::npos) return text;
    std::string now;
    for (const char sign : text) {
        if (sign == '\n') now += '\r';
        now += sign;
    }
    return now;
}

}  // namespace

Editing::Editing(ControlWindow& control) : lists(control), control_(control) {}

Editing::~Editing() = default;

void Editing::gone() {
    list_.close();
    lists.gone();
    editor_.reset();
}

Cell Editing::cell() const {
    return {control_.currentRow(), control_.currentColumn()};
}

Item* Editing::here() const {
    return placeIn(cell().row);
}

// Where rows stand side by side, each has controls of its own.
Item* Editing::placeIn(long row) const {
    std::vector<Item>& items = control_.report.plan.detail.items;
    const auto clicked = std::ranges::find(items, beside_, &Item::name);
    if (!isBeside() || clicked == items.end()) return ItemOf(control_.report, {row, cell().column});
    Item* const own = ItemOf(control_.report, {row, clicked->column});
    return own && own->rowInDetail != clicked->rowInDetail ? own : &*clicked;
}

Item* Editing::item() const {
    return isBeside() ? nullptr : here();
}

Item* Editing::enterable() const {
    Item* const shown = item();
    return shown && CanEnter(control_.report, *shown, cell().row) ? shown : nullptr;
}

// ---- What becomes of the text

bool Editing::accept() {
    if (offered_ || telling_) return false;
    if (!editor_) return true;
    if (lists.isFetching() && needsList()) return false;
    finishWord();
    if (SendMessage(field(), EM_GETLEFTOUT, 0, 0) > 0) return tellLeftOut();
    const std::string text = editor_->text();
    const bool wasPicked = picked_ && picked_->text == text;
    const bool asksAnew = isName_ && !control_.askedTypes.empty();  // for all of a name, and not for one
    if (!wasPicked && !editor_->isChanged() && !asksAnew) return true;
    // An entry of the code table without a value may have one that the column can't hold.
    const bool isEntry = !(editor_->kind().terms.style & kDropDownChildStyle);
    const bool isKnown = wasPicked && !(isEntry && zve::isNull(picked_->typed.value));
    return offer(isKnown ? picked_->typed : read(), text);
}

// On the screen a text with its mask's signs looks like one without them: the cell keeps to what it had, or
// else to what other rows have.
Typed Editing::read() const {
    Typed typed = editor_->read();
    const CellKind& kind = editor_->kind();
    const auto [row, column] = cell();
    const zve::Value former = control_.report.rows->value(row, column);
    const std::string& picture = kind.terms.format.empty() ? kind.format : kind.terms.format;
    const bool isPlain =
        !kind.terms.usesCodes && !kind.terms.onlyCodes && !(kind.terms.style & kEditMaskStyle);
    zve::Value corrected = isPlain ? zve::inFormerCentury(editor_->text(), kind.type, picture, former,
                                                          zve::show(former, picture, kind.type).text)
                                   : zve::Value();
    if (!zve::isNull(corrected)) return {std::move(corrected), {}};
    const bool isMasked = kind.terms.style & kEditMaskStyle && !kind.terms.usesCodes;
    const auto mask = isMasked ? zve::readEditMask(kind.terms.mask, zve::maskKindOf(kind.type)) : nullptr;
    if (!mask || !mask->tellsSigns(typed.value)) return typed;
    const bool isKnown = mask->tellsSigns(former);
    const zve::Value alike = isKnown ? former : TextThatTellsSigns(*control_.report.rows, column, *mask);
    typed.value = zve::storedLike(*mask, typed.value, alike);
    return typed;
}

// Half a word stands for the entry that it means, whatever the mouse has marked on its way elsewhere. What
// that adds is selected: whoever comes back types on.
void Editing::finishWord() {
    if (editor_ && list_.isOpen() && isWord()) {
        const std::string typed = editor_->text();
        list_.markMeant(typed);
        if (!isOther() && takeMeant())
            SendMessage(field(), EM_SETSEL, EndOfTyped(typed, editor_->text()), -1);
    }
    list_.close();
}

// Who only says the name of several entries has yet to choose.
bool Editing::takeMeant() {
    const std::optional<Picked> entry = marked();
    if (!entry || !isOneOfSeveral(*entry)) return acceptMarked();
    if (!SameLooked(editor_->text(), entry->text)) setText(entry->text);
    return true;
}

// Whether what is typed doesn't tell the entry from others with its name. A code does, and a cell keeps the
// entry that it has.
bool Editing::isOneOfSeveral(const Picked& entry) const {
    const std::string typed = editor_->text();
    if (zve::isSame(entry.typed.value, value())) return false;
    if (SameLooked(typed, entry.text)) return editor_->kind().isUnclear(typed);
    const std::string code = zve::displayText(entry.typed.value);
    return !zve::sameName(typed, code) && !zve::isWithoutZeros(typed, code) &&
           editor_->kind().isUnclear(entry.text);
}

// Where others are allowed, what may be a value of its own is one: a number, and "Mal" beside "Malta". But
// half a name that stands for a code is no code.
bool Editing::isOther() const {
    const std::string typed = editor_->text();
    const CellKind& kind = editor_->kind();
    if (typed.empty() || kind.terms.onlyCodes) return typed.empty();
    const std::optional<Picked> entry = marked();
    if (!entry) return true;
    if (zve::isWithoutZeros(typed, entry->text)) return false;
    const std::string stored = zve::displayText(entry->typed.value);
    if (kind.type == zve::Type::String && zve::isWithoutZeros(typed, stored)) return false;
    const bool isNamed = kind.type == zve::Type::String && !SameLooked(stored, entry->text);
    if (!isNamed && editor_->read().problem.empty()) return true;
    return !Begins(typed, entry->text) && !(isNamed && zve::sameName(typed, stored));
}

// Whether the cell gets the marked entry's value from what is typed. No other entry stays marked: people take
// what they see there for what they get.
bool Editing::storesMarked() const {
    const std::optional<Picked> entry = marked();
    if (entry && isOneOfSeveral(*entry)) return false;
    if (!isOther()) return true;
    const Typed own = editor_->read();
    return entry && own.problem.empty() && zve::isSame(own.value, entry->typed.value);
}

// An old value that the list doesn't allow may look like the beginning of one that it has.
bool Editing::isWord() const {
    if (picked_) return false;
    const CellKind& kind = editor_->kind();
    const bool isForbidden = kind.terms.onlyCodes && kind.codes && kind.codes->find(value()) < 0;
    return editor_->isChanged() || (list_.isFiltered() && isForbidden);
}

// Whoever goes back may have something to mend there. What is missing then, saving asks for.
bool Editing::leave(std::optional<Cell> to) {
    if (!accept()) return false;
    const auto [row, column] = cell();
    const bool isBegun =
        row && control_.report.rows->state(control_.report.rows->id(row)) == zve::RowState::NewModified;
    const bool lacks = isBegun && editor_ && editor_->kind().terms.required && editor_->text().empty();
    const bool goesOn = !to || (to != cell() && !IsBefore(control_.report, *to, cell()));
    return !lacks || !goesOn || refuse(editor_->read().problem);
}

bool Editing::leaveForALook(Cell to) {
    const scope::Raised silent(silent_);
    return leave(to);
}

void Editing::acceptSilently() {
    // Nobody stays to hear that a part of it is missing.
    if (editor_) SendMessage(field(), EM_SETLEFTOUT, 0, 0);
    const scope::Raised silent(silent_);
    SendMessage(control_.window, ZVEM_ACCEPT_EDIT, 0, 0);  // a letter has its own fields
}

std::string Editing::labelOf(int column) const {
    const zve::Object& object = control_.report.object->object;
    return LabelOf(object, std::string(object.tableColumn(column)->value("name")));
}

bool Editing::acceptText(int column, const std::string& text) {
    if (offered_ || telling_) return false;
    control_.makeCurrent({control_.currentRow(), column});
    CellKind kind;
    kind.type = control_.report.rows->column(column).type();
    kind.name = labelOf(column);
    const std::string before = kind.textOf(control_.report.rows->value(control_.currentRow(), column));
    const std::string now = WithLineEndsOf(before, text);
    return offer(kind.read(now), now);
}

void Editing::drop() {
    list_.close();
    showValue();
}

// Whoever asks for the rows of a name can't know which of those who have it comes first in the list.
void Editing::noteNamesakes(Cell cell, const std::string& text) {
    const auto asked = control_.askedTypes.find(cell.column);
    if (asked == control_.askedTypes.end()) return;
    control_.askedNamesakes.erase(cell);
    const Codes* const codes = isName_ && editor_ ? editor_->kind().codes : nullptr;
    if (!codes) return;
    std::vector<zve::Value> namesakes;
    for (const zve::Code& code : zve::codesShownAs(codes->entries(), text))
        namesakes.push_back(zve::storedValue(code.stored(), asked->second));
    std::erase_if(namesakes, zve::isNull);
    if (namesakes.size() > 1) control_.askedNamesakes[cell] = std::move(namesakes);
}

// Whether the cell had nothing when its row was read or made, and has nothing again. A list may have an entry
// for an empty text, which new rows can need: their column may take no null.
bool Editing::putsNothingBack(const zve::Value& typed) const {
    const zve::Rows& rows = *control_.report.rows;
    const zve::RowId row = rows.id(cell().row);
    if (!zve::plainText(typed).empty() || !zve::isNull(rows.original(row, cell().column))) return false;
    const Item* const shown = ItemOf(control_.report, cell());
    return rows.isStored(row) || !shown || !shown->codes || shown->codes->find(typed) < 0;
}

// Asks the owner, then the rule. Any of them may take away the row, the object or the control.
bool Editing::offer(Typed typed, const std::string& text) {
    const auto self = control_.shared_from_this();
    const auto [row, column] = cell();
    const zve::RowId id = control_.report.rows->id(row);
    const auto rows = control_.report.rows;
    // With as many decimals as the column has: not every database sees to that.
    const std::optional<zve::Value> fitting = rows->column(column).fitting(typed.value);
    if (!fitting && typed.problem.empty())
        typed.problem = DoesNotFit(text, labelOf(column), rows->column(column), typed.value);
    typed.value = fitting.value_or(zve::Value());
    if (text.empty() && putsNothingBack(typed.value)) typed.value = {};
    {
        const scope::Meanwhile offering(offered_, text);
        if (typed.problem.empty() && control_.notify(ZVEN_ITEM_CHANGING).action == 1) return false;
        if (!control_.window) return false;
        const long now = rows == control_.report.rows ? rows->rowOf(id) : 0;
        if (!now) return true;
        if (typed.problem.empty())
            typed.problem = BrokenRule(control_.report, now, column, typed.value, text);
        if (typed.problem.empty()) {
            rows->set(now, column, typed.value);
            noteNamesakes({now, column}, text);
        }
    }
    if (!typed.problem.empty()) return refuse(typed.problem);
    showValue();
    fitHeight();
    tellReaders();
    control_.notify(ZVEN_ITEM_CHANGED);
    return control_.window != nullptr;
}

// The owner may tell by itself (1) or let the old value come back (3).
bool Editing::refuse(const std::string& problem) {
    if (silent_) return false;
    const auto self = control_.shared_from_this();
    const int action = control_.notify(ZVEN_OWN_DIALOG).action;
    if (!control_.window || action == 1) return false;
    if (action == 3) {
        drop();
        return true;
    }
    if (tellInside(problem)) selectAll();
    return false;
}

// False: the control is gone.
bool Editing::tellInside(const std::string& problem) {
    const auto self = control_.shared_from_this();
    if (!control_.isPreview()) showCell();
    focusInside();  // so that the owner sees the box take it
    tell(problem);
    if (control_.window) control_.notify(ZVEN_FOCUS_WANTED);  // else whatever was clicked would keep it
    if (!control_.window) return false;
    focusInside();
    control_.repaint();  // with the frame around the cell again
    return true;
}

// Who types from paper doesn't see it. He stays, and may leave the text so when he goes again; what he typed
// on meanwhile finds no room either, and harms nothing.
bool Editing::tellLeftOut() {
    if (silent_) return false;
    SendMessage(field(), EM_SETLEFTOUT, 0, 0);
    tellInside(leftOut());
    return false;
}

// Whoever was clicked may want the focus twice: that is told once, however long he takes. What is wrong
// besides is news.
void Editing::tell(const std::string& problem) {
    constexpr UINT kSamePress = 200;  // milliseconds
    if (told_ == problem) return;
    const scope::Raised telling(telling_);
    const std::string_view title = control_.report.object->object.view.value("message.title");
    MessageBox(control_.window, problem, title.empty() ? "Zevoform" : title, MB_OK | MB_ICONEXCLAMATION);
    if (!control_.window) return;
    told_ = problem;
    SetTimer(control_.window, ControlWindow::kToldTimer, kSamePress,
             [](HWND window, UINT, std::uintptr_t timer, DWORD) {
                 KillTimer(window, timer);
                 if (const auto control = ControlWindow::of(window)) control->editing.told_.clear();
             });
}

bool Editing::closeList() {
    const bool wasOpen = list_.wasOpen();
    finishWord();
    return wasOpen;
}

// ---- Focus

bool Editing::hasFocus() const {
    const HWND focus = GetFocus();
    return control_.window && (focus == control_.window || IsChild(control_.window, focus));
}

void Editing::needCell() const {
    if (isBeside()) return;
    const std::optional<Cell> entered = enterable() ? cell() : FirstCell(control_.report, cell().row);
    if (entered) control_.makeCurrent(*entered);
}

// The field stands where the cell is, so that has to be in sight.
void Editing::comeIntoSight() {
    if (control_.isPreview() || !enterable()) return;
    control_.showRow(cell().row);
    if (!editor_) replace(makeEditor());
}

// The person comes to the cell anew, now or with the focus.
void Editing::rowMoved() {
    if (!editor_ && !hasFocus()) return void(place_ = {});
    comeIntoSight();
    if (!hasTypedText()) arrive();
}

void Editing::rowEntered() {
    const zve::Rows& rows = *control_.report.rows;
    const long row = cell().row;
    if (std::exchange(addedSince_, rows.resets()) != rows.resets()) added_.clear();
    const bool isEmpty = rows.state(rows.id(row)) == zve::RowState::New;
    if (isEmpty) added_[rows.id(row)] = belowOf(rows, row);
    begun_ = isEmpty || isAdded(row) ? std::optional(rows.id(row)) : std::nullopt;
    tabbedFrom_ = tabbedTo_ = 0;
}

// The one below may be blank, or not wanted any more. Sorted rows have others below them.
void Editing::rowBelowChanged(long row) {
    const zve::Rows& rows = *control_.report.rows;
    if (row < 2 || row > rows.count()) return;
    const auto added = added_.find(rows.id(row - 1));
    if (added == added_.end()) return;
    const long former = added->second.id ? rows.rowOf(*added->second.id) : 0;
    if (!former || former == row + 1) added->second = belowOf(rows, row - 1);
}

Editing::Below Editing::belowOf(const zve::Rows& rows, long row) {
    if (row == rows.count()) return {};
    const zve::RowId below = rows.id(row + 1);
    return {below, rows.state(below) == zve::RowState::New};
}

// Whether it's a new row that still stands where a person added it.
bool Editing::isAdded(long row) const {
    const zve::Rows& rows = *control_.report.rows;
    const auto added = added_.find(rows.id(row));
    return added != added_.end() && added->second.id == belowOf(rows, row).id && !rows.isStored(added->first);
}

long Editing::rowInSight() {
    Item* const left = hasFocus() && !control_.isPreview() && (isBeside() || enterable()) ? here() : nullptr;
    if (!left || !IsInForm(control_.report, *left)) return 0;
    const auto isMeant = [&](Item& item, long row) {
        if (isBeside()) return &item == left;
        return item.column == left->column && CanEnter(control_.report, item, row);
    };
    const long current = cell().row;
    long next = 0;
    control_.lookAtRows([&](looks::Canvas&, std::vector<Placed>& placed) {
        for (Placed& one : placed) {
            const bool isCell = one.item && isMeant(*one.item, one.row);
            const RECT place = control_.onWindow(one.rect), room = control_.rowsPlace(one.rect.left);
            // Whoever goes on there is led to it sideways.
            const bool isSeen = place.top < room.bottom && place.bottom > room.top;
            const bool isNearer = !next || std::abs(one.row - current) < std::abs(next - current);
            if (isCell && isSeen && isNearer) next = one.row;
        }
    });
    if (next) return next;
    // Of a record higher than the window there may be only other cells.
    const long first = control_.firstVisibleRow(), last = std::max(first, control_.lastVisibleRow());
    const long nearest = std::clamp(current, first, last);
    return isMeant(*left, nearest) ? nearest : 0;
}

void Editing::gainedFocus(HWND from) {
    const bool isNew = from != control_.window && !IsChild(control_.window, from);
    if (settling_ || control_.listOf) return;
    needCell();
    if (!editor_) replace(makeEditor());
    if (!editor_ && IsRectEmpty(place_)) comeIntoSight();
    if (GetFocus() == control_.window && editor_) focusInside();
    if (arrival_ == Arrival::WithFocus) {
        arrive();
        if (editor_ && editor_->kind().terms.selectsAll) arrival_ = Arrival::Pressing;
    }
    control_.repaint();
    if (isNew && !telling_) control_.notify(ZVEN_FOCUS_GAINED);
}

namespace {

// A document that is being opened takes the focus while no window is active.
HWND FrameOf(HWND window) {
    if (const HWND active = GetActiveWindow()) return active;
    while (const HWND parent = GetParent(window)) window = parent;
    return window;
}

}  // namespace

void Editing::lostFocus(HWND to) {
    const bool staysInside = to == control_.window || (to && IsChild(control_.window, to));
    if (staysInside || settling_ || control_.listOf) return;
    finishWord();
    // A dialog only covers the text, also when that was taken for it. Whoever was elsewhere in the window
    // comes to the cell anew, but not who types and gives the document another size.
    const HWND frame = to ? FrameOf(control_.window) : GetActiveWindow();  // nobody: another program has it
    const bool isElsewhere = IsChild(frame, to) && !IsChild(to, control_.window);
    if (isElsewhere) beside_.clear();
    if (IsChild(frame, control_.window))
        arrival_ = isElsewhere || !isBegunHere_ ? Arrival::WithFocus : Arrival::Done;
    control_.repaint();
    control_.notify(ZVEN_FOCUS_LOST);
}

void Editing::typed() {
    if (showing_ || !editor_) return;
    typedAt_ = GetTickCount();
    arrival_ = Arrival::Done;
    isBegunHere_ = isCaretPlaced_ = true;
    meansRows_ = false;
    isName_ = editor_->kind().terms.usesCodes;
    if (picked_ && picked_->text != editor_->text()) picked_.reset();
    const auto self = control_.shared_from_this();
    if (IsRectEmpty(place_)) control_.showRow(cell().row);
    // The window may have become smaller since.
    if (RECT seen; !IntersectRect(&seen, place_, room_) || seen != place_) reveal();
    if (editor_->kind().terms.dropsDown()) openList(true);
    control_.notify(ZVEN_EDIT_TYPED);
}

bool Editing::isTyping() const {
    constexpr DWORD kPause = 500;  // milliseconds
    return hasFocus() && hasTypedText() && GetTickCount() - typedAt_ < kPause;
}

bool Editing::hasTypedText() const {
    return editor_ && editor_->isChanged();
}

bool Editing::needsList() const {
    return hasTypedText() && editor_->kind().terms.dropsDown();
}

void Editing::tellLimit() {
    if (!editor_) return;
    const auto self = control_.shared_from_this();
    tell(leftOut());
}

// A remark that grows takes any text.
bool Editing::refusesRows() {
    const Item* const shown = item();
    if (!editor_ || !shown || shown->grows) return false;
    const auto self = control_.shared_from_this();
    tell("Several rows can't be a value of " + editor_->kind().name + '.');
    return true;
}

std::string Editing::leftOut() const {
    const CellKind& kind = editor_->kind();
    return TakesOnly(kind.room(), kind.name) + " The rest was left out.";
}

}  // namespace control
