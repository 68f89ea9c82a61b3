// What a dialog holds and in which rows and columns; the toolkit finds the places and sizes, so that
// nothing is cut off in any font. Templates are constant tables:
//
//     constexpr DialogControl range[] = {
//         dialog::radio(112, "&All").at(0, 0, 1, 2),
//         dialog::radio(114, "Pa&ges:").at(1, 0),
//         dialog::edit(115).at(1, 1),
//     };
//     constexpr DialogControl controls[] = {
//         dialog::label("Printer:").at(0, 0),
//         dialog::edit(110, ES_READONLY).at(0, 1),
//         dialog::group("Page Range", range).at(1, 0, 1, 2),
//     };
//     constexpr DialogControl buttons[] = {dialog::ok(), dialog::cancel(), dialog::button(210, "&Help")};
//     constexpr DialogTemplate printDialog{"Print", controls, buttons};
#pragma once

#include <cstddef>
#include <span>
#include <string_view>

#include "win32/controls.h"
#include "win32/types.h"
#include "win32/window.h"

struct DialogControl {
    std::string_view className;
    std::string_view text;
    int id = -1;
    DWORD style = WS_CHILD | WS_VISIBLE;

    int row = 0;
    int column = 0;
    int rows = 1;
    int columns = 1;
    // The least room for its content; 0 leaves it to the kind of control.
    int characters = 0;
    int lines = 0;
    // Keeps its own size where the cell is larger.
    bool tight = false;
    // Takes no more width, but all the height there is.
    bool narrow = false;
    // Begins hidden, and takes no room until the dialog shows it. A panel's holds for all that is in it.
    bool folded = false;

    // A group box's or a panel's own grid. Its controls are the dialog's children all the same.
    const DialogControl* content = nullptr;
    std::size_t contentCount = 0;

    // Controls that share a cell lie on top of each other: the dialog's procedure shows one at a time.
    constexpr DialogControl at(int atRow, int atColumn, int spanRows = 1, int spanColumns = 1) const {
        DialogControl placed = *this;
        placed.row = atRow;
        placed.column = atColumn;
        placed.rows = spanRows;
        placed.columns = spanColumns;
        return placed;
    }
    constexpr DialogControl size(int leastCharacters, int leastLines = 0) const {
        DialogControl sized = *this;
        sized.characters = leastCharacters;
        sized.lines = leastLines;
        return sized;
    }
    constexpr DialogControl keepSize() const {
        DialogControl kept = *this;
        kept.tight = true;
        return kept;
    }
    constexpr DialogControl keepWidth() const {
        DialogControl kept = *this;
        kept.narrow = true;
        return kept;
    }
    constexpr DialogControl fold() const {
        DialogControl hidden = *this;
        hidden.folded = true;
        return hidden;
    }
    constexpr DialogControl with(DWORD more) const {
        DialogControl styled = *this;
        styled.style |= more;
        return styled;
    }
    constexpr DialogControl without(DWORD less) const {
        DialogControl styled = *this;
        styled.style &= ~less;
        return styled;
    }
    constexpr DialogControl hidden() const { return without(WS_VISIBLE); }
    constexpr DialogControl disabled() const { return with(WS_DISABLED); }
};

enum class DialogButtons { Right, Bottom };

struct DialogTemplate {
    std::string_view title;
    std::span<const DialogControl> controls;
    std::span<const DialogControl> buttons;
    DialogButtons buttonsAt = DialogButtons::Right;
    DWORD style = WS_POPUP | WS_CAPTION | WS_SYSMENU | WS_VISIBLE;

    constexpr DialogTemplate(std::string_view caption, std::span<const DialogControl> content,
                             std::span<const DialogControl> commands = {},
                             DialogButtons place = DialogButtons::Right)
        : title(caption), controls(content), buttons(commands), buttonsAt(place) {}
};

// The usual controls with their usual styles. Any other class stands in a template by `control`.
namespace dialog {

constexpr DialogControl control(std::string_view className, int id, std::string_view text, DWORD style) {
    DialogControl made;
    made.className = className;
    made.id = id;
    made.text = text;
    made.style |= style;
    return made;
}
// "&" in a label marks the key that leads to the next control of the table.
constexpr DialogControl label(std::string_view text, int id = -1) {
    return control("STATIC", id, text, SS_LEFT);
}
constexpr DialogControl separator(int id = -1) {
    return control("STATIC", id, "", SS_ETCHEDHORZ);
}
constexpr DialogControl edit(int id, DWORD style = 0) {
    return control("EDIT", id, "", WS_TABSTOP | WS_BORDER | ES_AUTOHSCROLL | style);
}
constexpr DialogControl textBox(int id, int lines, DWORD style = 0) {
    return control("EDIT", id, "", WS_TABSTOP | WS_BORDER | WS_VSCROLL | ES_MULTILINE | style).size(0, lines);
}
constexpr DialogControl button(int id, std::string_view text, DWORD style = 0) {
    return control("BUTTON", id, text, WS_TABSTOP | BS_PUSHBUTTON | style);
}
constexpr DialogControl ok(std::string_view text = "OK") {
    return button(1, text, BS_DEFPUSHBUTTON);
}
constexpr DialogControl cancel(std::string_view text = "Cancel") {
    return button(2, text);
}
constexpr DialogControl check(int id, std::string_view text) {
    return control("BUTTON", id, text, WS_TABSTOP | BS_AUTOCHECKBOX);
}
// Radio buttons that follow each other belong together; one with WS_GROUP begins the next set.
constexpr DialogControl radio(int id, std::string_view text) {
    return control("BUTTON", id, text, WS_TABSTOP | BS_AUTORADIOBUTTON);
}
constexpr DialogControl listBox(int id, int lines, DWORD style = 0) {
    return control("LISTBOX", id, "", WS_TABSTOP | WS_BORDER | WS_VSCROLL | LBS_NOTIFY | style)
        .size(0, lines);
}
// A choice out of a list; with CBS_DROPDOWN the person may type another text.
constexpr DialogControl comboBox(int id, DWORD style = CBS_DROPDOWNLIST) {
    return control("COMBOBOX", id, "", WS_TABSTOP | WS_VSCROLL | style);
}
template <std::size_t N>
constexpr DialogControl group(std::string_view text, const DialogControl (&content)[N], int id = -1) {
    DialogControl made = control("BUTTON", id, text, BS_GROUPBOX | WS_GROUP);
    made.content = content;
    made.contentCount = N;
    return made;
}
// A grid without frame or window of its own: for rows whose columns differ from their neighbours'.
template <std::size_t N>
constexpr DialogControl panel(const DialogControl (&content)[N]) {
    DialogControl made;
    made.content = content;
    made.contentCount = N;
    return made;
}

}  // namespace dialog
