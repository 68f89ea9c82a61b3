// The field over the current cell: when there is one, where it stands, and how it looks.
#include <algorithm>

#include "control/edit/editing.h"
#include "control/window/control_window.h"
#include "engine/format/written_value.h"
#include "scope/raised.h"
#include "win32/accessible.h"
#include "win32/input_method.h"
#include "win32/left_out.h"

namespace control {
namespace {

// They come before the cell's text, by key as by command.
bool CopySelectedRows(HWND control) {
    const std::string rows = zveDescribe(control, "zevoform.selected.data");
    if (rows.empty() || !OpenClipboard(control)) return false;
    EmptyClipboard();
    SetClipboardData(CF_TEXT, rows);
    CloseClipboard();
    return true;
}

LRESULT FieldProcedure(HWND field, UINT message, WPARAM wParam, LPARAM lParam) {
    const auto next = reinterpret_cast<WNDPROC>(GetWindowLong(field, GWL_USERDATA));
    const std::shared_ptr<ControlWindow> control = ControlWindow::of(GetParent(field));
    if (!control || control->editing.field() != field)
        return CallWindowProc(next, field, message, wParam, lParam);
    Editing& editing = control->editing;
    const int key = static_cast<int>(wParam);
    switch (message) {
        case WM_KEYDOWN:
        case WM_SYSKEYDOWN:
            if (editing.keyDown(key)) return TRUE;
            break;
        case WM_CHAR:
            // Their keys were taken, or are nobody's here.
            if (key == VK_TAB || key == VK_ESCAPE || (key == VK_RETURN && !editing.writesReturn()) ||
                (key == VK_SPACE && editing.spaceDropsDown()) || (key == VK_BACK && editing.sparesText()))
                return TRUE;
            break;
        case WM_GETDLGCODE:
            return editing.wants(key) ? DLGC_WANTALLKEYS : DLGC_WANTCHARS | DLGC_WANTARROWS;
        case WM_LBUTTONDOWN:
            control->notify(ZVEN_FOCUS_WANTED);
            if (editing.field() != field || editing.fieldPressed()) return TRUE;
            [[fallthrough]];
        case WM_LBUTTONDBLCLK:
            if (editing.endsDoubleClick({GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)})) {
                message = WM_LBUTTONDBLCLK;
                lParam = editing.placeOfFirstPress(lParam);
            }
            if (message == WM_LBUTTONDOWN) break;
            if (control->notify(ZVEN_DOUBLE_CLICK).action == 1 || editing.field() != field) return TRUE;
            break;
        case WM_MOUSEMOVE:
            if (editing.pressSelects()) return TRUE;  // a hand that shakes would select a part
            break;
        case WM_LBUTTONUP:
            editing.fieldReleased();
            editing.caretPlaced();
            break;
        case WM_CLEAR:
            if (editing.sparesText()) return TRUE;
            break;
        case WM_COPY:
        case WM_CUT: {
            if (message == WM_COPY ? CopySelectedRows(control->window) : editing.sparesText()) return TRUE;
            const std::optional<CopiedCell> copied = editing.copied();
            const LRESULT result = CallWindowProc(next, field, message, wParam, lParam);
            if (copied) AddToClipboard(control->window, *copied);
            return result;
        }
        case WM_PASTE:
            if (editing.paste()) return TRUE;
            break;
        case WM_MOUSEWHEEL:                                           // scrolls; a spin field would count
            if (GetWindowLong(field, GWL_STYLE) & WS_VSCROLL) break;  // its own text, where that is long
            return SendMessage(control->window, message, wParam, lParam);
        case WM_KILLFOCUS: {
            const LRESULT result = CallWindowProc(next, field, message, wParam, lParam);
            editing.lostFocus(reinterpret_cast<HWND>(wParam));
            return result;
        }
        case WM_SETFOCUS: {
            const LRESULT result = CallWindowProc(next, field, message, wParam, lParam);
            editing.gainedFocus(reinterpret_cast<HWND>(wParam));
            return result;
        }
        default:
            break;
    }
    return CallWindowProc(next, field, message, wParam, lParam);
}

}  // namespace

CellKind Editing::kindOf(Item& item) const {
    CellKind kind = CellKindOf(control_.report, item, item.in(cell().row).format);
    kind.takesLengths = control_.takesLengths();
    if (!control_.askedTypes.empty()) kind.terms.partsNamesakes = false;  // criteria mean all of them
    return kind;
}

std::unique_ptr<CellEditor> Editing::makeEditor() {
    list_.close();  // what it was for may have changed
    if (!control_.window || control_.isPreview() || control_.readOnly() || control_.listOf) return nullptr;
    Item* const entered = enterable();
    if (!entered) return nullptr;
    CellKind kind = kindOf(*entered);
    if (kind.terms.isChoice()) return nullptr;
    std::optional<Seat> seat;
    control_.lookAtRows(
        [&](looks::Canvas& canvas, std::vector<Placed>& placed) { seat = seatIn(canvas, placed); });
    if (!seat) return nullptr;
    seat->severalLines &= kind.type == zve::Type::String && !kind.terms.usesCodes;
    const bool masked = kind.terms.style & kEditMaskStyle;
    auto made = (masked ? MakeMaskEditor : MakeTextEditor)(control_.window, std::move(kind), *seat);
    if (!made) return nullptr;
    made->place(*seat);
    return made;
}

// The focus moves before the old field ends: so it never leaves the control.
void Editing::replace(std::unique_ptr<CellEditor> next) {
    const bool focused = hasFocus();
    list_.close();
    picked_.reset();
    dragging_ = false;
    lists.askAgain();
    std::swap(editor_, next);
    if (editor_) {
        const HWND field = editor_->window();
        SetWindowLong(field, GWL_USERDATA,
                      SetWindowLong(field, GWL_WNDPROC, reinterpret_cast<std::intptr_t>(FieldProcedure)));
        if (editor_->kind().terms.plainKeys) UseInputMethod(field, false);
        SetDecimalKey(field, zve::decimalKeySign(typeWritten()));
        SetReadingDirection(field, editor_->readsRightToLeft());
        showValue();
        SetAccessibleText(field, editor_->kind().name, {});
        ShowWindow(field, SW_SHOWNOACTIVATE);
    }
    tellReaders();
    if (focused) focusInside();
    arrive();
    next.reset();
    control_.repaint();
    if (focused && editor_ && editor_->kind().terms.opensList) openList(false);
}

// Not that of the value behind the name of an entry, when only those are taken.
zve::Type Editing::typeWritten() const {
    const auto asked = control_.askedTypes.find(cell().column);
    if (editor_->kind().terms.onlyCodes) return zve::Type::String;
    return asked == control_.askedTypes.end() ? editor_->kind().type : asked->second;
}

void Editing::focusInside() {
    const scope::Raised settling(settling_);
    SetFocus(editor_ ? editor_->window() : control_.window);
}

void Editing::showValue() {
    if (!editor_) return;
    const scope::Raised showing(showing_);
    picked_.reset();
    isName_ = false;
    const std::string before = editor_->text();
    editor_->show(value());
    if (editor_->text() != before) arrive();  // where the caret stood means nothing in another text
}

void Editing::fitHeight() {
    const Item* const shown = item();
    if (!editor_ || !shown || !shown->grows || editor_->kind().terms.dropsDown()) return;
    const auto height = [&] { return place_.bottom - place_.top; };
    const int before = height();
    control_.lookAtRows(
        [&](looks::Canvas& canvas, std::vector<Placed>& placed) { notePlace(canvas, find(placed)); });
    if (height() && height() != before) renewField();
}

zve::Value Editing::value() const {
    const auto [row, column] = cell();
    return control_.report.placement.value({zve::Reference::Kind::Column, column}, row);
}

zve::Value Editing::fieldValue() const {
    if (picked_ && picked_->text == editor_->text()) return picked_->typed.value;
    if (!editor_->isChanged()) return value();
    const Typed typed = read();
    return typed.problem.empty() ? typed.value : zve::Value();
}

void Editing::selectAll() const {
    if (editor_) SendMessage(editor_->window(), EM_SETSEL, 0, -1);
}

// Whoever types next replaces what stands there, without a look at it. Some fields are to be gone on with
// where they begin.
void Editing::arrive() {
    arrival_ = hasFocus() ? Arrival::Done : Arrival::WithFocus;
    isBegunHere_ = isCaretPlaced_ = isPassing_ = isInLines_ = false;
    if (editor_ && arrival_ == Arrival::Done && editor_->kind().terms.selectsAll) selectAll();
}

void Editing::refresh() {
    if (settling_) return;
    if (editor_ || hasFocus()) replace(makeEditor());
}

void Editing::needField() {
    if (!editor_) replace(makeEditor());
}

void Editing::reveal() {
    if (!enterable()) return;  // as in a list to pick from
    RECT cell{}, room{};
    control_.lookAtRows([&](looks::Canvas&, std::vector<Placed>& placed) {
        const Placed* current = find(placed);
        if (!current) return;
        cell = control_.onWindow(current->rect);
        room = control_.rowsPlace(current->rect.left);
    });
    if (!IsRectEmpty(cell)) control_.reveal(cell, room);
}

// It may have been scrolled away. Where it is in sight nothing moves.
void Editing::showCell() {
    control_.lookAtRows(
        [&](looks::Canvas& canvas, std::vector<Placed>& placed) { notePlace(canvas, find(placed)); });
    if (IsRectEmpty(place_)) control_.showRow(cell().row);
    if (control_.window) reveal();
}

// The object may change with every letter that is typed: the field stays unless it is its own column's turn.
void Editing::objectChanged() {
    if (!editor_) return;
    if (Item* shown = item()) {
        CellKind kind = kindOf(*shown);
        const bool isSame = kind.terms == editor_->kind().terms && kind.format == editor_->kind().format;
        if (isSame) return editor_->use(std::move(kind));
    }
    renewField();
}

// Who types goes on where he was, if he can.
void Editing::renewField() {
    if (!editor_) return;
    const std::string text = editor_->text();
    const bool isChanged = editor_->isChanged();
    const bool hadList = list_.isOpen();
    const Arrival arrival = arrival_;
    const bool isCaretPlaced = isCaretPlaced_;
    const bool isInLines = isInLines_;
    const LRESULT leftOut = SendMessage(field(), EM_GETLEFTOUT, 0, 0);
    int first = 0, last = 0;
    SendMessage(field(), EM_GETSEL, reinterpret_cast<WPARAM>(&first), reinterpret_cast<LPARAM>(&last));
    refresh();
    if (isChanged) setText(text);
    if (!editor_ || editor_->text() != text) return;
    arrival_ = arrival;
    isCaretPlaced_ = isCaretPlaced;
    isInLines_ = isInLines;
    SendMessage(field(), EM_SETSEL, static_cast<WPARAM>(first), last);
    SendMessage(field(), EM_SETLEFTOUT, static_cast<WPARAM>(leftOut), 0);
    if (hadList && isChanged) openList(true);
}

// Nobody types into pages, or into what is only to be read.
void Editing::viewChanged() {
    const bool canType = !control_.isPreview() && !control_.readOnly();
    if (editor_ && !canType) acceptForGood();
    if (canType ? !editor_ : editor_ != nullptr) refresh();
}

// The field goes, and nobody can mend its text there: what it has is kept.
void Editing::acceptForGood() {
    finishWord();
    const bool lacksSome = SendMessage(field(), EM_GETLEFTOUT, 0, 0) > 0;
    SendMessage(field(), EM_SETLEFTOUT, 0, 0);
    if (accept() && lacksSome) tellLimit();
}

void Editing::cellChanged(long row, int column) {
    if (!editor_ || offered_ || cell() != Cell{row, column} || editor_->isChanged()) return;
    showValue();
    fitHeight();
}

std::string Editing::text() const {
    if (offered_) return *offered_;
    return editor_ ? editor_->text() : std::string();
}

void Editing::setText(const std::string& text) {
    needField();
    if (!editor_) return;
    const scope::Raised showing(showing_);
    editor_->setText(text);
}

// ---- Painting

namespace {

bool HasButton(int border) {
    return border >= looks::kDropDown && border <= looks::kSpinButtons;
}

// What lies behind a cell: its own background, or that of its band.
DWORD GroundOf(const std::vector<Placed>& placed, const Placed& cell, DWORD behind) {
    if (looks::IsOpaque(*cell.look.background)) return cell.look.background->background.color;
    DWORD ground = behind;
    for (const Placed& one : placed) {
        if (&one == &cell) break;
        const bool isGround = !one.item && one.band == cell.band && one.rect.top <= cell.rect.top;
        if (isGround) ground = one.look.textColor & COLORNUMBER_TRANSPARENT ? behind : one.look.textColor;
    }
    return ground;
}

}  // namespace

Placed* Editing::find(std::vector<Placed>& placed) const {
    const Item* current = here();
    const long row = cell().row;
    const auto found = std::ranges::find_if(
        placed, [&](const Placed& one) { return current && one.item == current && one.row == row; });
    if (found == placed.end()) return nullptr;
    found->rect = found->entry();
    return &*found;
}

std::optional<Seat> Editing::seatIn(looks::Canvas& canvas, std::vector<Placed>& placed) {
    Placed* found = find(placed);
    notePlace(canvas, found);
    if (!found) return std::nullopt;
    looks::Look& look = found->look;
    const bool dropsDown = found->item->editStyle & (kDropDownListStyle | kDropDownChildStyle);
    if (dropsDown && !HasButton(look.border) && !HasButton(look.secondBorder))
        (look.border ? look.secondBorder : look.border) = looks::kDropDown;
    const RECT room =
        looks::BesideButton(canvas, looks::BesideButton(canvas, place_, look.border), look.secondBorder);
    if (room.right < place_.right) button_ = {room.right, room.top, place_.right, room.bottom};

    Seat seat;
    IntersectRect(&seat.window, room, control_.rowsPlace(found->rect.left));
    const int line = looks::LineHeight(canvas.useFont(*look.font));
    seat.text = looks::TextPlace(canvas, look, room, line);
    OffsetRect(&seat.text, -seat.window.left, -seat.window.top);
    seat.textFlags = look.textFlags;
    seat.rightToLeft = look.rightToLeft && looks::IsOpaque(*look.background);
    seat.font = static_cast<HFONT>(look.font->screenObject.get());
    const auto holdsSeveral = [line](const RECT& place) {
        return place.bottom - place.top >= line + line / 2;
    };
    seat.severalLines = isInLines_ || holdsSeveral(room);
    seat.breaksLines = holdsSeveral(control_.onWindow(found->item->in(found->row).place));

    const COLORREF ground =
        kxvmColorTranslate(GroundOf(placed, *found, control_.report.plan.ground.colorIn(found->row)));
    const COLORREF text = kxvmColorTranslate(look.textColor);
    if (ground != ground_ || text != textColor_ || !brush_) {
        brush_ = win32::Owned(CreateSolidBrush(ground));
        ground_ = ground;
        textColor_ = text;
        if (editor_) InvalidateRect(editor_->window(), nullptr, true);
    }
    return seat;
}

HBRUSH Editing::colorsOf(HDC dc) const {
    SetTextColor(dc, textColor_);
    return brush_;
}

void Editing::follow(looks::Canvas& canvas, std::vector<Placed>& placed) {
    if (!editor_) return hasFocus() ? notePlace(canvas, find(placed)) : void();
    editor_->place(seatIn(canvas, placed).value_or(Seat()));
    // The field says it. Where the screen is scaled its edges may lie a pixel within those of the cell.
    if (Placed* covered = find(placed)) {
        covered->look.text.clear();
        covered->look.lines.clear();
    }
}

void Editing::notePlace(const looks::Canvas& canvas, const Placed* current) {
    const RECT before = std::exchange(place_, {});
    button_ = frame_ = {};
    if (!current || control_.onWindow(current->rect) != before) finishWord();
    if (!current) return;
    place_ = control_.onWindow(current->rect);
    room_ = control_.rowsPlace(current->rect.left);
    border_ = current->look.border;
    frame_ = looks::Grown(looks::Widened(place_, looks::MarginsOf(canvas, current->look.border)), 1);
}

void Editing::drawFocus(looks::Canvas& canvas) const {
    if (IsRectEmpty(place_) || !hasFocus()) return;
    const Item* entered = here();
    if (!entered) return;
    const bool isField = border_ == looks::kLowered && editor_;
    const bool isChoice = entered->editStyle & (kCheckBoxStyle | kRadioButtonsStyle);
    const bool asked = editor_ && editor_->kind().terms.focusRectangle;
    // Columns that stay cover those that scrolled away.
    RECT seen{};
    if (!(isField || isChoice || asked || isBeside()) || !IntersectRect(&seen, canvas.area(), room_)) return;
    canvas.clipTo(seen);
    if (isField) {
        looks::BorderPlace place{.rect = place_, .active = true};
        return looks::DrawBorder(canvas, place, border_);
    }
    canvas.lend([&] { return DrawFocusRect(canvas.dc(), frame_); });
}

}  // namespace control
