// The keys by which a person moves through the cells.
#include <algorithm>
#include <limits>

#include "ascii/capitals.h"
#include "control/edit/editing.h"
#include "control/window/control_window.h"
#include "control/window/long_rows.h"

namespace control {

bool Editing::wants(int key) const {
    if (control_.listOf) return false;
    if (key == VK_ESCAPE && GetCapture() == control_.window) return true;
    if (key == VK_ESCAPE) return list_.isOpen() || lists.isFetching() || (editor_ && editor_->isChanged());
    return key == VK_TAB || key == VK_RETURN;
}

bool Editing::keeps(int key) const {
    if (!editor_) return false;
    const bool hasLines = GetWindowLong(field(), GWL_STYLE) & ES_MULTILINE;
    return editor_->keeps(key) || (key == VK_RETURN && hasLines && goesOnWithRemark());
}

// Whoever goes to the end of a text, in a column where others have several lines, begins its second one. Who
// has mended the text, or typed a new one, confirms it.
bool Editing::goesOnWithRemark() const {
    if (editor_->kind().terms.onlyShows || !editor_->goesOnInLines()) return false;
    const zve::Rows& rows = *control_.report.rows;
    for (long row = 1; row <= rows.count(); ++row)
        if (zve::plainText(rows.original(rows.id(row), cell().column)).find('\n') != std::string::npos)
            return true;
    return false;
}

// Until then the field has a single line, as long names need it: they scroll there, and don't break.
bool Editing::beginSecondLine() {
    const Item* const shown = item();
    const bool grows = shown && shown->grows && control_.report.plan.detail.hasOwnHeights();
    if (!editor_ || !grows || GetWindowLong(field(), GWL_STYLE) & (ES_MULTILINE | ES_READONLY | ES_PASSWORD))
        return false;
    const CellKind& kind = editor_->kind();
    if (kind.type != zve::Type::String || kind.terms.usesCodes || kind.terms.style & kEditMaskStyle)
        return false;
    if (editor_->isWhollySelected() || (GetKeyState(VK_CONTROL) >= 0 && !goesOnWithRemark())) return false;
    isInLines_ = true;
    renewField();
    SendMessage(field(), WM_CHAR, VK_RETURN, 1);
    return true;
}

// Where the person is at work on a text, its ends are meant, as in any other program: in the last row the
// next letters would replace a value. Dialogs have short lists, through which the keys lead from anywhere.
bool Editing::leadsToEndRow(int key) const {
    if (GetKeyState(VK_CONTROL) >= 0 || (key != VK_HOME && key != VK_END) || keeps(VK_DOWN)) return false;
    const bool isInText = hasTypedText() || (editor_ && isCaretPlaced_ && !editor_->isWhollySelected());
    return !isInText || control_.inDialog;
}

bool Editing::sparesText() const {
    const bool spares = meansRows_ && control_.hasSelectedRows() && !hasTypedText();
    if (spares) MessageBeep(0);
    return spares;
}

bool Editing::keyDown(int key) {
    const bool passes = isPassing_ && (key == VK_UP || key == VK_DOWN) && !list_.isOpen();
    const bool withControl = GetKeyState(VK_CONTROL) < 0, withAlt = GetKeyState(VK_MENU) < 0;
    const bool goesOn = returnMoved_ && !isBegunHere_ && key == VK_RETURN && !withControl;
    fieldReleased();
    if (key == VK_DELETE && !withControl && sparesText()) return true;
    constexpr int kNoWayOn[] = {VK_CONTROL, VK_SHIFT, VK_MENU, VK_BACK};  // which deletes as a character
    if (!withControl && std::ranges::find(kNoWayOn, key) == std::end(kNoWayOn)) meansRows_ = false;
    // Whatever the mouse drags stays where it was.
    if (key == VK_ESCAPE && GetCapture() == control_.window) return ReleaseCapture();
    if (key == VK_ESCAPE && lists.isFetching()) {
        lists.stopFetching();
        return true;
    }
    const bool counts = editor_ && editor_->kind().terms.spins;
    if (passes && !withControl && !withAlt && (counts || isInRecord())) return pass(key == VK_DOWN);
    if (listKey(key)) return true;
    // Both together type on many keyboards.
    if (withAlt) return !withControl && goToAccelerator(key);
    const bool leaves = leadsToEndRow(key);
    constexpr int kCaretKeys[] = {VK_LEFT, VK_RIGHT, VK_HOME, VK_END};
    isCaretPlaced_ |= !leaves && std::ranges::find(kCaretKeys, key) != std::end(kCaretKeys);
    if (key == VK_RETURN && !goesOn && beginSecondLine()) return true;
    if (keeps(key) && !leaves && !goesOn) return false;
    if (choiceKey(key)) return true;
    if (withControl && (key == VK_INSERT || key == VK_DELETE))
        return control_.notify(key == VK_INSERT ? ZVEN_INSERT_KEY : ZVEN_DELETE_KEY).action == 1;
    switch (key) {
        case VK_TAB:
            if (!withControl) tab(GetKeyState(VK_SHIFT) >= 0);
            return !withControl;
        case VK_RETURN:
            returnMoved_ = true;
            enter();
            return true;
        case VK_ESCAPE:
            if (!wants(key)) return false;
            drop();
            selectAll();
            return true;
        case VK_UP:
        case VK_DOWN:
            if (!withControl) return pass(key == VK_DOWN);
            leadTo(RowBelow(control_.report, cell(), key == VK_DOWN ? 1 : -1));
            return true;
        case VK_PRIOR:
            goPage(-1);
            return true;
        case VK_NEXT:
            goPage(1);
            return true;
        case VK_HOME:
            control_.goToRow(1);
            return true;
        case VK_END:
            control_.goToRow(std::numeric_limits<long>::max());  // also when the last one still waits
            return true;
        default:
            return false;
    }
}

// Alt and the letter that a column names.
bool Editing::goToAccelerator(int key) {
    const long row = cell().row;
    for (Item& named : control_.report.plan.detail.items) {
        if (!named.column) continue;
        const std::string_view letter = zveGetColumnAttrs(named.control()).accelerator;
        const bool isMeant = letter.size() == 1 && ascii::toUpper(letter[0]) == key;
        if (!isMeant || !CanEnter(control_.report, named, row)) continue;
        if (control_.setCurrentCell(row, named.column)) arrive();
        return true;
    }
    return false;
}

void Editing::tab(bool forward) {
    const auto self = control_.shared_from_this();
    const int begun = tabbedFrom();
    if (!accept() || !control_.window) return;
    const Cell left = cell();
    const auto next = NextCell(control_.report, left.row, here(), forward);
    if (next && next->row > left.row && isBehindNewRows() && beginRow()) return;
    if (next) {
        // Whoever goes back to mend something is still in the row that he began.
        const int from = begun || !forward ? begun : left.column;
        if (!control_.setCurrentCell(next->row, next->column) || next->row != left.row) return;
        tabbedFrom_ = from;
        tabbedTo_ = next->column;
    } else if (!forward || leave()) {
        control_.notify(forward ? ZVEN_TAB_OUT : ZVEN_TAB_BACK);
        arrive();  // where nothing follows
    }
}

// Also after a look at another window, or when he took back what he typed.
int Editing::tabbedFrom() const {
    return tabbedTo_ == cell().column ? tabbedFrom_ : 0;
}

// The owner may have something else in mind, such as the dialog's OK button. Behind the last row of a table a
// new one begins. Where none does, and in the last field of an old record, the next letters follow what was
// typed.
void Editing::enter() {
    const auto self = control_.shared_from_this();
    const Cell left = cell();
    const bool isTyped = hasTypedText();
    const int begun = tabbedFrom();
    if (!accept() || control_.notify(ZVEN_ENTER).action == 1 || !control_.window || cell() != left) return;
    if (!isInRecord()) {
        if (!endsHere()) goDown(begun);
    } else if (!goToNewRecord()) {
        goThroughRecord(true);
    }
    if (!control_.window || cell() != left) return;
    if (!isTyped || !editor_) return arrive();
    SendMessage(field(), EM_SETSEL, GetWindowText(field()).size(), -1);
    isCaretPlaced_ = false;
}

// Whoever came through a new row by Tab means another one, which begins where he began this one. Who only
// types down a column goes on there.
void Editing::goDown(int begun) {
    const Cell left = cell();
    const bool isTabbed = begun && isAdding();
    const zve::Rows& rows = *control_.report.rows;
    if (!isTabbed || !isBehindNewRows() || !beginRow()) leadTo(left.row + 1);
    if (!isTabbed || !control_.window || cell().row == left.row) return;
    // Names may stand there already, whose numbers he types now.
    if (rows.state(rows.id(cell().row)) == zve::RowState::New) control_.setCurrentCell(cell().row, begun);
}

// Nothing follows a new row that is empty itself.
bool Editing::endsHere() const {
    const zve::Rows& rows = *control_.report.rows;
    const long row = cell().row;
    return row == rows.count() && (!row || rows.state(rows.id(row)) == zve::RowState::New);
}

// Whoever confirms a value in a form, or goes down, means the next field: in the next record he would type
// over what somebody else has. Also from a field that his choice has just protected. Who only reads goes from
// record to record.
bool Editing::isInRecord() const {
    const Item* const field = here();
    const bool takesValues = !control_.isPreview() && !control_.readOnly();
    return takesValues && field && IsInForm(control_.report, *field) &&
           FirstCell(control_.report, cell().row);
}

// Behind the last field of a record that a person adds, he means the next one that he has on his paper. None
// that already has values.
bool Editing::goToNewRecord() {
    const auto next = NextCell(control_.report, cell().row, here(), true);
    if (!isAdding() || (next && next->row == cell().row)) return false;
    const zve::Rows& rows = *control_.report.rows;
    if (next && rows.state(rows.id(next->row)) == zve::RowState::New)
        return control_.setCurrentCell(next->row, next->column);
    return (!next || isBehindNewRows()) && beginRow();
}

// Where a record has a single field, the next one is that of the next record, though not from new records
// into old ones.
void Editing::goThroughRecord(bool forward) {
    const auto self = control_.shared_from_this();
    if (!accept() || !control_.window) return;
    const auto next = NextCell(control_.report, cell().row, here(), forward);
    if (!next) return;
    const bool isOnlyField = !isBeside() && next->column == cell().column && !(forward && isBehindNewRows());
    if (next->row == cell().row || isOnlyField) control_.setCurrentCell(next->row, next->column);
}

// Whoever came to a field by an arrow goes on by the next one: on buttons, in lists and where it counts, that
// would change what he only passes.
bool Editing::pass(bool forward) {
    const auto self = control_.shared_from_this();
    if (isInRecord())
        goThroughRecord(forward);
    else
        leadTo(RowBelow(control_.report, cell(), forward ? 1 : -1));
    isPassing_ = true;
    return true;
}

// Who adds rows above others, and types them with Tab, goes on with another new one: his next letters would
// replace what the others have. Also when he mended one, or deleted a blank one, in between, and from the row
// that he has just saved or sorted. Imported rows only lead on. The others may be unsaved themselves, but not
// those that he added behind this one or together with it, or that a dialog has.
bool Editing::isBehindNewRows() const {
    const zve::Rows& rows = *control_.report.rows;
    const long row = cell().row;
    if (!isAdding() || row == rows.count()) return false;
    const zve::RowId below = rows.id(row + 1);
    const auto added = added_.find(rows.id(row));
    const bool wasBlank = added != added_.end() && added->second.wasBlank;
    const bool wasThere = below < rows.id(row) && !wasBlank && rows.state(below) != zve::RowState::New;
    return rows.isStored(below) || (wasThere && !control_.inDialog);
}

// Whether the row is a new one that the person types, and no longer empty.
bool Editing::isAdding() const {
    const zve::Rows& rows = *control_.report.rows;
    const long row = cell().row;
    if (addedSince_ != rows.resets() || !row || rows.state(rows.id(row)) == zve::RowState::New) return false;
    return begun_ == rows.id(row) || isAdded(row);
}

// Where the owner has one.
bool Editing::beginRow() {
    const Cell left = cell();
    if (!leave()) return true;
    control_.notify(ZVEN_PAST_END);
    if (control_.window && cell() == left) return false;
    arrive();
    return true;
}

// Whoever typed where no text is taken, and doesn't look, means the same value of the next row. That may take
// text there.
bool Editing::goAlong(long row) {
    Item* const clicked = isBeside() && row ? placeIn(row) : nullptr;
    if (clicked && CanEnter(control_.report, *clicked, row))
        return control_.setCurrentCell(row, clicked->column);
    const std::string beside = beside_;
    return control_.setCurrentCell(row, cell().column, beside);
}

void Editing::leadTo(long row) {
    const auto self = control_.shared_from_this();
    const Cell left = cell();
    if (control_.report.isComposite()) return control_.scrolledDown(row < left.row ? SB_LINEUP : SB_LINEDOWN);
    if (row < 1) return;
    const Item* const from = here();
    const int column = from ? from->column : left.column;
    if (row <= control_.report.rows->count()) {
        control_.goToRow(row);
    } else if (leave() && !control_.isPreview() && !control_.readOnly()) {
        control_.notify(ZVEN_PAST_END);
        if (!control_.window) return;
        // The owner of a new one may begin it elsewhere. He has the first cell where that column takes no
        // text.
        Item* const below = ItemOf(control_.report, {cell().row, column});
        if (cell().row != left.row && below && CanEnter(control_.report, *below, cell().row))
            control_.setCurrentCell(cell().row, column);
        arrive();
    }
}

void Editing::goPage(int pages) {
    const auto self = control_.shared_from_this();
    const long first = control_.firstVisibleRow();
    const bool scrolls = control_.scrollPages(pages);
    if (!control_.window || control_.isPreview() || HasLongRows(control_.report)) return;
    const long moved = control_.firstVisibleRow() - first;
    const bool isWithinRow = scrolls && !moved && first == control_.lastVisibleRow();
    if (isWithinRow || !control_.report.rows->count()) return;
    control_.goToRow(control_.rowAfterPages(pages, moved));
}

}  // namespace control
