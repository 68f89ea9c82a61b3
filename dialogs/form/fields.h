// The kinds of fields that a form can have. Each shows one value in its control, or in a few that belong
// together, and takes it back. A new kind is one more of these structs, and its place in `Field` (form.h).
#pragma once

#include <array>
#include <limits>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "win32/win32.h"

namespace forms {

// What a value is shown in. The units are the object's, as kxDrawSetUnits takes them.
struct Place {
    HWND dialog = nullptr;
    int units = 2;
};

struct Option {
    std::string_view text;
    int value = 0;
};
// Lists whose rows are only known when the dialog opens.
void FillChoice(HWND dialog, int control, std::span<const Option> options);
void AddChoice(HWND dialog, int control, const std::string& text, int value);
void FillWords(HWND dialog, int control, std::span<const std::string> words);

struct Text {
    using Value = std::string;
    int control = 0;
    int most = 0;  // characters; 0: any number

    void open(const Place& place) const;
    void show(const Place& place, const std::string& text) const;
    bool read(const Place& place, std::string& text) const;
    bool isChange(int used, unsigned notification) const;
};

// A text of several lines, which the record parts by "\n".
struct Lines : Text {
    void show(const Place& place, const std::string& text) const;
    bool read(const Place& place, std::string& text) const;
};

// A whole number; what is none, or lies outside, is refused.
struct Number {
    using Value = int;
    int control = 0;
    int least = 0;
    int most = std::numeric_limits<int>::max();

    void open(const Place&) const {}
    void show(const Place& place, int number) const;
    bool read(const Place& place, int& number) const;
    bool isChange(int used, unsigned notification) const;
};

// A whole number that is never refused: what is none counts as 0.
struct Count {
    using Value = int;
    int control = 0;

    void open(const Place&) const {}
    void show(const Place& place, int number) const;
    bool read(const Place& place, int& number) const;
    bool isChange(int used, unsigned notification) const;
};

// A length in the object's units. What is none, or lies outside, counts as 0.
struct Measure {
    using Value = int;
    int control = 0;
    int least = std::numeric_limits<int>::min();
    int most = std::numeric_limits<int>::max();

    void open(const Place& place) const;
    void show(const Place& place, int length) const;
    bool read(const Place& place, int& length) const;
    bool isChange(int used, unsigned notification) const;
};

struct Check {
    using Value = bool;
    int control = 0;

    void open(const Place&) const {}
    void show(const Place& place, bool checked) const;
    bool read(const Place& place, bool& checked) const;
    bool isChange(int used, unsigned notification) const;
};

// Two radio buttons.
struct Either {
    using Value = bool;
    int control = 0;  // for true
    int other = 0;

    void open(const Place&) const {}
    void show(const Place& place, bool first) const;
    bool read(const Place& place, bool& first) const;
    bool isChange(int used, unsigned notification) const;
};

struct Radio {
    int control = 0;
    int value = 0;
};
// Of a value that no button has, the last one is chosen.
struct Radios {
    using Value = int;
    std::span<const Radio> buttons;

    void open(const Place&) const {}
    void show(const Place& place, int value) const;
    bool read(const Place& place, int& value) const;
    bool isChange(int used, unsigned notification) const;
};

// One row of a list. Of a value that no row has, the first one is chosen. Without options the dialog fills
// the list itself, by FillChoice.
struct Choice {
    using Value = int;
    int control = 0;
    std::span<const Option> options{};

    void open(const Place& place) const;
    void show(const Place& place, int value) const;
    bool read(const Place& place, int& value) const;
    bool isChange(int used, unsigned notification) const;
};

// The same where the row's text is the value. In a box with CBS_DROPDOWN any other text can be typed.
struct Word {
    using Value = std::string;
    int control = 0;
    std::span<const std::string_view> words{};

    void open(const Place& place) const;
    void show(const Place& place, const std::string& word) const;
    bool read(const Place& place, std::string& word) const;
    bool isChange(int used, unsigned notification) const;
};

// Any number of a list box's rows, by their places in the list; the dialog fills it.
struct Selection {
    using Value = std::vector<int>;
    int control = 0;

    void open(const Place&) const {}
    void show(const Place& place, const std::vector<int>& rows) const;
    bool read(const Place& place, std::vector<int>& rows) const;
    bool isChange(int used, unsigned notification) const;
};

// The selected row of a list view that the dialog fills; -1: none.
struct Row {
    using Value = int;
    int control = 0;

    void open(const Place&) const {}
    void show(const Place& place, int row) const;
    bool read(const Place& place, int& row) const;
    bool isChange(int used, unsigned notification) const;
};

// The rows of a control that runs an object, such as "zvo(es_edit)": a text for each of its columns, by which
// of several values one is chosen and what a check box stores. Typing goes from cell to cell and then on to
// the next control; in a single row, Enter confirms the dialog as in other fields. With buttons the person
// adds and removes rows.
struct Grid {
    using Cells = std::vector<std::string>;
    using Value = std::vector<Cells>;
    int control = 0;
    int add = 0;
    int remove = 0;
    int insert = 0;
    int most = std::numeric_limits<int>::max();  // rows that the person can have
    bool grows = false;                          // typing adds rows also where no button does

    void open(const Place& place) const;
    void show(const Place& place, const Value& rows) const;
    // Without what is still being typed, which `accept` brings in. While it is hidden a grid tells and
    // refuses nothing, so that several can share a place and a value.
    bool read(const Place& place, Value& rows) const;
    bool accept(const Place& place) const;  // false: refused, and the person knows why
    void use(const Place& place, int used, unsigned notification) const;
    bool isChange(int used, unsigned notification) const;
};

// The buttons of a dialog that is about a grid's rows, with others behind them.
template <class... More>
constexpr std::array<DialogControl, 6 + sizeof...(More)> ButtonsOf(const Grid& grid, int help,
                                                                   const More&... more) {
    return {dialog::ok(),
            dialog::cancel(),
            dialog::button(grid.add, "&Add"),
            dialog::button(grid.insert, "&Insert"),
            dialog::button(grid.remove, "&Delete"),
            dialog::button(help, "&Help"),
            more...};
}

// In a static with SS_OWNERDRAW; without a colour as other texts.
void ShowInColor(HWND dialog, int control, const std::string& text, std::optional<DWORD> color);
void DrawInColor(const DRAWITEMSTRUCT& item);

// The rows of the list that drops down from one of a grid's columns.
void FillCellList(HWND dialog, int grid, int column, std::span<const std::string> words);

// A colour number; its control is a `colorBox`.
struct Color {
    using Value = DWORD;
    int control = 0;

    void open(const Place&) const {}
    void show(const Place& place, DWORD color) const;
    bool read(const Place& place, DWORD& color) const;
    bool isChange(int used, unsigned notification) const;
};
constexpr DialogControl colorBox(int id) {
    return dialog::comboBox(id, CBS_DROPDOWNLIST | CBS_OWNERDRAWFIXED | CBS_HASSTRINGS);
}

}  // namespace forms
