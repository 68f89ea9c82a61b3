// The descriptor of a property, read once: which editor it gets, and all that the editor must know.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace host {

enum class FieldKind {
    Text,
    Number,
    Flag,
    Choice,
    Color,
    File,
    Object,   // an object of a library
    Dialog,   // a text with a button; who owns the property edits it
    Menu,     // a text with a menu of parts to write into it
    Static,   // only to be read
    Grid,     // a table, edited in a window of its own
    Command,  // a button and no value
    DateTime,
};

enum class FontPart { None, Face, Size, Weight, Italic, Underline, Strikeout, Color };

struct FieldChoice {
    std::string label;
    std::string value;
    bool operator==(const FieldChoice&) const = default;
};

struct GridColumn {
    FieldKind kind = FieldKind::Text;
    std::string title;
    std::vector<FieldChoice> choices;
    int maxLength = 0;  // 0: any
};
enum class GridForm { Pipes, CodeTable };

struct Descriptor {
    FieldKind kind = FieldKind::Text;
    std::string group;
    int order = 0;  // 0: anywhere
    std::string label;
    std::string help;  // a text, or the number of a help topic
    std::optional<std::string> divider;
    bool hidden = false;
    bool readOnly = false;
    bool takesExpression = false;

    // Flags; empty when the value itself tells which pair of words it uses.
    std::string trueText;
    std::string falseText;

    std::vector<FieldChoice> choices;
    bool typed = false;  // values beside the choices are taken
    bool sorted = false;
    bool replacesWhole = false;  // menus: a choice is the whole value and no part of it
    int pictures = 0;            // the set of pictures that stand before the choices

    std::optional<double> least;
    std::optional<double> most;
    double step = 1;
    bool slider = false;
    bool multiLine = false;
    bool numeric = false;      // also when it is typed as a text
    bool whole = false;        // a number without decimals
    bool transparent = false;  // colours
    bool withDate = true;
    bool withTime = false;

    FontPart fontPart = FontPart::None;
    std::string fontSet;  // rows of one group and set are one font

    std::vector<GridColumn> columns;
    GridForm gridForm = GridForm::Pipes;
    bool fixedRows = false;
};

Descriptor ReadDescriptor(std::string_view text);
std::vector<FieldChoice> ReadChoices(std::string_view labels, std::string_view values);

std::string Folded(std::string_view text);  // for names that are compared without case
std::vector<std::string> SplitText(std::string_view text, char separator);

}  // namespace host
