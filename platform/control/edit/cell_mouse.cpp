// The mouse in the current cell: in its text, on its buttons and on its choices.
#include <cstdlib>
#include <utility>

#include "control/edit/editing.h"
#include "control/window/control_window.h"

namespace control {

void Editing::pressed(POINT point, POINT corner, bool hadList, bool twice) {
    pressedAt_.reset();  // a press elsewhere right before was no first half of a double click
    Item* pressed = item();
    if (!pressed) return;
    control_.lookAtRows([&](looks::Canvas& canvas, std::vector<Placed>& placed) { follow(canvas, placed); });
    scrolled_ = {place_.left - corner.x, place_.top - corner.y};
    const POINT pointer = std::exchange(point, {point.x + scrolled_.x, point.y + scrolled_.y});
    if (pressed->editStyle & (kCheckBoxStyle | kRadioButtonsStyle)) {
        if (const std::optional<int> code = choiceAt(point)) choose(*pressed, *code);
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
    const bool selects = terms.selectsAll && !twice;
    if (!selects || terms.spins) {  // its arrows count the part with the caret
        fieldReleased();
        dragging_ = true;
        forward(twice ? WM_LBUTTONDBLCLK : WM_LBUTTONDOWN, pointer);
    }
    if (selects) {
        released(pointer);
        selectAll();
    }
    if (!twice) pressedAt_ = {GetTickCount(), pointer};
}

std::optional<int> Editing::choiceAt(POINT point) {
    std::optional<int> code;
    control_.lookAtRows([&](looks::Canvas& canvas, std::vector<Placed>& placed) {
        const Placed* cell = find(placed);
        if (!cell) return;
        const bool isRadio = cell->item->editStyle & kRadioButtonsStyle;
        const int radio = isRadio ? looks::RadioAt(cell->look, place_, point) : -1;
        if (radio >= 0) code = radio;
        if (!isRadio && looks::CheckAt(canvas, cell->look, place_, point)) code = kNext;
    });
    return code;
}

bool Editing::endsDoubleClick(POINT point) {
    constexpr DWORD kLongest = 400;  // milliseconds
    constexpr int kFurthest = 5;     // pixels
    const std::optional<Press> first = std::exchange(pressedAt_, std::nullopt);
    if (!first || GetTickCount() - first->time >= kLongest) return false;
    MapWindowPoints(field(), control_.window, &point, 1);
    return std::abs(point.x - first->place.x) + std::abs(point.y - first->place.y) < kFurthest;
}

// The first one may have scrolled another word under the pointer. Until the button is released, a hand that
// shakes would select up to that.
LPARAM Editing::placeOfFirstPress(LPARAM second) {
    if (scrolled_.x || scrolled_.y) arrival_ = Arrival::Pressing;
    return MAKELPARAM(static_cast<unsigned>(GET_X_LPARAM(second) + scrolled_.x),
                      static_cast<unsigned>(GET_Y_LPARAM(second) + scrolled_.y));
}

// Where only the list counts, the text is as good as its button.
bool Editing::fieldPressed() {
    if (!dragging_) {  // and not what is handed on
        control_.pressedField();
        meansRows_ = false;
    }
    const Terms& terms = editor_->kind().terms;
    const bool isButton = terms.dropsDown() && terms.onlyCodes;
    if (!isButton && !pressSelects()) return false;
    selectAll();
    if (isButton && !closeList()) openList(false);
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
    fieldReleased();
    if (std::exchange(steps_, 0)) KillTimer(control_.window, kStepTimer);
    if (std::exchange(dragging_, false)) forward(WM_LBUTTONUP, point);
}

}  // namespace control
