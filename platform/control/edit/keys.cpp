// Keys, the mouse and the list: the ways in which a person moves through the cells.
#include <algorithm>
#include <cctype>

#include "control/edit/editing.h"
#include "control/window/control_window.h"

namespace control {

bool Editing::wants(int key) const {
    if (control_.listOf) return false;
    if (key == VK_ESCAPE && GetCapture() == control_.window) return true;
    if (key == VK_ESCAPE) return list_.isOpen() || lists.isFetching() || (editor_ && editor_->isChanged());
    return key == VK_TAB || key == VK_RETURN;
}

bool Editing::keyDown(int key) {
    const bool withControl = GetKeyState(VK_CONTROL) < 0, withAlt = GetKeyState(VK_MENU) < 0;
    // Whatever the mouse drags stays where it was.
    if (key == VK_ESCAPE && GetCapture() == control_.window) return ReleaseCapture();
    if (key == VK_ESCAPE && lists.isFetching()) {
        lists.stopFetching();
        return true;
    }
    if (listKey(key)) return true;
    // Both together type on many keyboards.
    if (withAlt) return !withControl && goToAccelerator(key);
    const bool isOverEnds = (key == VK_HOME || key == VK_END) && !keeps(VK_DOWN);
    const bool leaves = withControl && (key == VK_RETURN || isOverEnds);
    if (keeps(key) && !leaves) return false;
    if (choiceKey(key)) return true;
    if (withControl && (key == VK_INSERT || key == VK_DELETE))
        return control_.notify(key == VK_INSERT ? ZVEN_INSERT_KEY : ZVEN_DELETE_KEY).action == 1;
    switch (key) {
        case VK_TAB:
            if (!withControl) tab(GetKeyState(VK_SHIFT) >= 0);
            return !withControl;
        case VK_RETURN:
            enter();
            return true;
        case VK_ESCAPE:
            if (!wants(key)) return false;
            drop();
            selectAll();
            return true;
        case VK_UP:
            goDown(-1);
            return true;
        case VK_DOWN:
            goDown(1);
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
            control_.goToRow(control_.report.rows->count());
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
        const bool isMeant = letter.size() == 1 && std::toupper(static_cast<unsigned char>(letter[0])) == key;
        if (!isMeant || !CanEnter(control_.report, named, row)) continue;
        if (control_.setCurrentCell(row, named.column)) arrive();
        return true;
    }
    return false;
}

void Editing::tab(bool forward) {
    const auto self = control_.shared_from_this();
    if (!leave() || !control_.window) return;
    if (const auto next = NextCell(control_.report, cell(), forward)) {
        control_.setCurrentCell(next->row, next->column);
        arrive();
    } else {
        control_.notify(forward ? ZVEN_TAB_OUT : ZVEN_TAB_BACK);
    }
}

// The owner may have something else in mind, such as the dialog's OK button.
void Editing::enter() {
    const auto self = control_.shared_from_this();
    if (!accept() || control_.notify(ZVEN_ENTER).action == 1 || !control_.window) return;
    if (cell().row < control_.report.rows->count()) goDown(1);
}

void Editing::goDown(long rows) {
    const auto self = control_.shared_from_this();
    const long row = cell().row + rows;
    if (row < 1) return;
    if (row <= control_.report.rows->count()) {
        if (control_.goToRow(row)) arrive();
    } else if (leave() && !control_.isPreview() && !control_.readOnly()) {
        control_.notify(ZVEN_PAST_END);
    }
}

void Editing::goPage(int pages) {
    const auto self = control_.shared_from_this();
    const long first = control_.firstVisibleRow();
    const bool scrolls = control_.scrollPages(pages);
    if (!control_.window || control_.isPreview()) return;
    const long moved = control_.firstVisibleRow() - first, count = control_.report.rows->count();
    const bool isWithinRow = scrolls && !moved && first == control_.lastVisibleRow();
    if (isWithinRow || !count) return;
    const long row = std::clamp(moved ? cell().row + moved : pages < 0 ? 1 : count, 1L, count);
    if (row != cell().row) control_.goToRow(row);
}

// ---- Check boxes and radio buttons

bool Editing::choiceKey(int key) {
    Item* chosen = item();
    if (editor_ || !chosen || !hasFocus()) return false;
    const std::optional<int> code = choiceBy(*chosen, key);
    if (!code || control_.isPreview()) return code.has_value();
    const auto self = control_.shared_from_this();
    // It may have been scrolled away: nobody changes what he doesn't see.
    control_.lookAtRows(
        [&](looks::Canvas& canvas, std::vector<Placed>& placed) { notePlace(canvas, find(placed)); });
    if (IsRectEmpty(place_)) control_.showRow(cell().row);
    if (control_.window) reveal();
    if (Item* shown = control_.window ? item() : nullptr) choose(*shown, *code);
    return true;
}

// Up and down lead through buttons that stand below each other, and at their ends on to the other rows.
std::optional<int> Editing::choiceBy(Item& chosen, int key) const {
    const bool isRadio = chosen.editStyle & kRadioButtonsStyle;
    if (key == VK_SPACE && (isRadio || chosen.editStyle & kCheckBoxStyle)) return kNext;
    if (!isRadio || !chosen.codes) return std::nullopt;
    if (key == VK_LEFT || key == VK_RIGHT) return key == VK_LEFT ? kPrevious : kNext;
    const auto [row, column] = cell();
    const int count = static_cast<int>(chosen.codes->entries().size());
    const int now = chosen.codes->find(control_.report.rows->value(row, column));
    const int next = key == VK_UP ? now - 1 : key == VK_DOWN ? now + 1 : -1;
    const bool isBelowEachOther = count > chosen.in(row).look.columnsAcross;
    return isBelowEachOther && next >= 0 && next < count ? std::optional(next) : std::nullopt;
}

// The values of a check box follow each other: on, off, and perhaps a third one.
void Editing::choose(Item& chosen, int code) {
    const auto [row, column] = cell();
    if (control_.isPreview() || control_.readOnly() || !chosen.codes || chosen.codes->entries().empty())
        return;
    if (!CanEnter(control_.report, *item(), row)) return;
    const std::vector<zve::Code>& codes = chosen.codes->entries();
    const auto valueOf = [](const zve::Code& each) { return each.hasData ? each.data : each.display; };
    const auto isLikeFirst = [&](const zve::Code& each) { return valueOf(each) == valueOf(codes.front()); };
    // States without values of their own would only take away what the cell holds.
    if (chosen.editStyle & kCheckBoxStyle && std::ranges::all_of(codes, isLikeFirst)) return;
    const CellKind kind = kindOf(chosen);
    const int count = static_cast<int>(codes.size());
    const int now = chosen.codes->find(control_.report.rows->value(row, column));
    if (code == kNext) code = (now + 1) % count;
    if (code == kPrevious) code = (std::max(now, 0) + count - 1) % count;
    if (code == now) return;
    const zve::Code entry = codes[static_cast<std::size_t>(code)];
    offer(kind.read(entry), valueOf(entry));
}

// ---- The mouse

void Editing::pressed(POINT point, POINT corner, bool hadList, bool twice) {
    Item* pressed = item();
    if (!pressed) return;
    control_.lookAtRows([&](looks::Canvas& canvas, std::vector<Placed>& placed) { follow(canvas, placed); });
    scrolled_ = {place_.left - corner.x, place_.top - corner.y};
    const POINT pointer = std::exchange(point, {point.x + scrolled_.x, point.y + scrolled_.y});
    if (pressed->editStyle & kCheckBoxStyle) return choose(*pressed, kNext);
    if (pressed->editStyle & kRadioButtonsStyle) {
        int chosen = -1;
        control_.lookAtRows([&](looks::Canvas&, std::vector<Placed>& placed) {
            if (const Placed* cell = find(placed)) chosen = looks::RadioAt(cell->look, place_, point);
        });
        if (chosen >= 0) choose(*pressed, chosen);
        return;
    }
    if (!editor_) return;
    const Terms& terms = editor_->kind().terms;
    const bool onButton = PtInRect(button_, point);
    if (terms.dropsDown() && (onButton || terms.onlyCodes)) {
        selectAll();
        return hadList ? void() : openList(false);
    }
    if (onButton) return step(point.y < (button_.top + button_.bottom) / 2 ? 1 : -1, kBeforeRepeat);
    if (terms.selectsAll && !twice) {
        selectAll();
    } else {
        dragging_ = true;
        forward(twice ? WM_LBUTTONDBLCLK : WM_LBUTTONDOWN, pointer);
    }
    if (!twice) pressedAt_ = GetTickCount();
}

bool Editing::endsDoubleClick() {
    constexpr DWORD kLongest = 400;  // milliseconds
    const std::optional<DWORD> first = std::exchange(pressedAt_, std::nullopt);
    return first && GetTickCount() - *first < kLongest;
}

// Where only the list counts, the text is as good as its button.
bool Editing::fieldPressed() {
    const Terms& terms = editor_->kind().terms;
    if (!terms.dropsDown() || !terms.onlyCodes) return false;
    selectAll();
    if (!closeList()) openList(false);
    return true;
}

// Goes on as long as the button is held.
void Editing::step(int steps, UINT pause) {
    if (!editor_) return;
    editor_->step(steps);
    if (!editor_) return;  // whoever heard of it took the cell away
    steps_ = steps;
    SetTimer(control_.window, kStepTimer, pause, [](HWND window, UINT, std::uintptr_t, DWORD) {
        const auto control = ControlWindow::of(window);
        if (control && control->editing.steps_) control->editing.step(control->editing.steps_, kRepeat);
    });
}

// The press went to the control, so the rest of the gesture does, too.
void Editing::forward(UINT message, POINT point) const {
    if (!editor_) return;
    point = {point.x + scrolled_.x, point.y + scrolled_.y};
    MapWindowPoints(control_.window, editor_->window(), &point, 1);
    SendMessage(editor_->window(), message, MK_LBUTTON,
                MAKELPARAM(static_cast<unsigned>(point.x), static_cast<unsigned>(point.y)));
}

void Editing::moved(POINT point) {
    if (dragging_) forward(WM_MOUSEMOVE, point);
}

void Editing::released(POINT point) {
    if (std::exchange(steps_, 0)) KillTimer(control_.window, kStepTimer);
    if (std::exchange(dragging_, false)) forward(WM_LBUTTONUP, point);
}

// ---- The list

bool Editing::listKey(int key) {
    const bool opens = key == VK_F4 || (key == VK_DOWN && GetKeyState(VK_MENU) < 0);
    if (!list_.isOpen()) {
        if (!opens || !editor_ || !editor_->kind().terms.dropsDown()) return false;
        openList(false);
        return true;
    }
    if (opens) {
        list_.close();
        return true;
    }
    if (key == VK_ESCAPE) {
        drop();
        selectAll();
        return true;
    }
    const bool isOther = !picked_ && !editor_->kind().terms.onlyCodes && editor_->isChanged();
    if (key == VK_RETURN && !isOther) {
        picked();
        return true;
    }
    if (!list_.move(key)) return false;
    takeMarked();
    selectAll();
    return true;
}

void Editing::openList(bool filtered) {
    if (!editor_ || lists.isFetching()) return;
    const std::string before = editor_->text();
    if (!list_.isOpen() && !dropDown()) return;
    const std::string text = editor_->text();
    filtered |= text != before;  // typed while the rows came
    if (filtered)
        list_.filter(text);
    else
        list_.mark(text, markedValue());
    if (!list_.marked()) list_.close();
}

// As the list has it: a code is known there by its place.
zve::Value Editing::markedValue() const {
    const auto [row, column] = cell();
    const zve::Value value = picked_ ? picked_->typed.value : control_.report.rows->value(row, column);
    const CellKind& kind = editor_->kind();
    const bool isCode = kind.codes && !(kind.terms.style & kDropDownChildStyle);
    return isCode ? zve::Value(std::int64_t{kind.codes->find(value)}) : value;
}

bool Editing::dropDown() {
    const CellKind& kind = editor_->kind();
    const Terms& terms = kind.terms;
    const bool isReport = terms.style & kDropDownChildStyle;
    DropList::Source source;
    if (isReport) {
        source = lists.sourceOf(cell().column);
        if (!editor_ || &editor_->kind() != &kind) return false;  // the person went on meanwhile
    } else if (kind.codes) {
        source =
            MakeCodeList(control_.window, *kind.codes, item()->in(cell().row).look.font->font, terms.sorted);
    }
    if (!source.list) return false;
    const int zoom = control_.zoom();
    zveModify(source.list, "zevoform.zoom=" + std::to_string(zoom));

    POINT corner{place_.left, place_.top};
    ClientToScreen(control_.window, &corner);
    RECT under = place_;
    OffsetRect(&under, corner.x - place_.left, corner.y - place_.top);
    constexpr int kLines = 8;
    const int percent = isReport && terms.childWidthPercent > 0 ? terms.childWidthPercent : 100;
    const int asked = (under.right - under.left) * percent / 100;
    const int frame = GetSystemMetrics(SM_CXVSCROLL) + 2 * GetSystemMetrics(SM_CXBORDER);
    const int needed = source.isOwn ? source.width * zoom / 100 + frame : 0;
    list_.open(source, under, std::max(asked, needed), terms.childLines > 0 ? terms.childLines : kLines);
    return true;
}

bool Editing::takeMarked() {
    const auto marked = list_.marked();
    if (!editor_ || !marked) return false;
    const bool isEntry = !(editor_->kind().terms.style & kDropDownChildStyle);
    const Codes* codes = editor_->kind().codes;
    const auto entry = static_cast<std::size_t>(zve::toDouble(marked->value).value_or(0));
    const zve::Code code =
        isEntry ? codes->entries()[entry] : zve::Code{marked->text, zve::plainText(marked->value), true};
    picked_ = {marked->text, editor_->kind().read(code)};
    setText(picked_->text);
    return true;
}

void Editing::picked() {
    const auto self = control_.shared_from_this();
    takeMarked();
    accept();
    if (control_.window) selectAll();
}

}  // namespace control
