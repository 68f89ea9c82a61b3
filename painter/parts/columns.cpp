#include "painter/parts/columns.h"

#include <algorithm>
#include <cctype>

#include "painter/object/names.h"

namespace {

// Options in the edit style word that change what the surface shows; each counts only with its style's bit.
constexpr std::uint32_t kListAsBorder = 0x04000000;
constexpr std::uint32_t kListShown = 0x08000000;
constexpr std::uint32_t kListEditable = 0x40000000;
constexpr std::uint32_t kChildAsBorder = 0x00200000;
constexpr std::uint32_t kChildShown = 0x10000000;
constexpr std::uint32_t kChildEditable = 0x80000000;
constexpr std::uint32_t kMaskSpins = 0x20000000;
constexpr std::uint32_t kTextOnLeft = 0x80000000;
constexpr std::uint32_t kCheckBoxSunken = 0x20000000;
constexpr std::uint32_t kCheckBoxScaled = 0x10000000;
constexpr std::uint32_t kRadioSunken = 0x40000000;
constexpr std::uint32_t kRadioScaled = 0x20000000;

constexpr int kDropDownBorder = 7;
constexpr int kEditableDropDownBorder = 8;
constexpr int kDropDownFrameBorder = 9;
constexpr int kSpinBorder = 10;

constexpr int kNoTabStop = 32766;

// What a column's parts are made from.
struct Parts {
    PZV_PAINTER& painter;
    const PZV_CONTROL& control;
    const PZV_COLUMNPART& column;
    const PZV_COLUMNGOB& look;
    RECT place;
};

int DropDownBorder(bool shown, bool editable) {
    return shown ? kDropDownFrameBorder : editable ? kEditableDropDownBorder : kDropDownBorder;
}

int StyleBorder(std::uint32_t style) {
    if (style & kDropDownListStyle && style & kListAsBorder)
        return DropDownBorder(style & kListShown, style & kListEditable);
    if (style & kEditMaskStyle && style & kMaskSpins) return kSpinBorder;
    if (style & kDropDownChildStyle && style & kChildAsBorder)
        return DropDownBorder(style & kChildShown, style & kChildEditable);
    return 0;
}

// Mark: 1 as large as the text, 2 sunken, 3 plain.
int MarkStyle(std::uint32_t style, std::uint32_t sunken, std::uint32_t scaled) {
    return style & sunken ? 2 : style & scaled ? 1 : 3;
}

void AddText(const Parts& parts) {
    constexpr int kRightToLeft = 4;
    const int own = parts.column.border;
    const int style = StyleBorder(parts.column.editStyle);
    const PZV_TABLECOLUMN* column = pzvTableColumnOf(parts.painter, parts.control);
    const std::string& text = parts.control.name.empty() && column ? column->name : parts.control.name;
    const HWND surface = parts.painter.surface;
    const HGOB gob = kxDrawText(
        surface, parts.look.band, nullptr, parts.look.font, parts.look.background, text, parts.look.textColor,
        static_cast<DWORD>(
            MAKELONG(parts.column.rightToLeft ? kRightToLeft : 0, static_cast<unsigned>(own ? own : style))),
        parts.place.left, parts.place.top, parts.place.right, parts.place.bottom, false, 0);
    if (own && style) kxDrawSetTextAccent(surface, gob, own, style);
}

void AddCheckBox(const Parts& parts, const std::string& text) {
    const std::uint32_t style = parts.column.editStyle;
    kxDrawCheckbox(parts.painter.surface, parts.look.band, nullptr, parts.look.font, parts.look.background,
                   MarkStyle(style, kCheckBoxSunken, kCheckBoxScaled), text, parts.look.textColor,
                   parts.column.border, parts.column.alignment, style & kTextOnLeft, parts.place.left,
                   parts.place.top, parts.place.right, parts.place.bottom);
}

void AddRadioButtons(const Parts& parts, const std::vector<std::string>& texts) {
    constexpr int kMostAcross = 1000;
    std::vector<const char*> items;
    for (const std::string& text : texts) items.push_back(text.c_str());
    const std::uint32_t style = parts.column.editStyle;
    kxDrawRadioButton(parts.painter.surface, parts.look.band, nullptr, parts.look.font, parts.look.background,
                      MarkStyle(style, kRadioSunken, kRadioScaled), static_cast<int>(items.size()),
                      std::clamp(parts.column.limit, 1, kMostAcross), items.data(), parts.look.textColor,
                      parts.column.border, style & kTextOnLeft, parts.place.left, parts.place.top,
                      parts.place.right, parts.place.bottom);
}

void AddParts(const Parts& parts) {
    const PZV_TABLECOLUMN* column = pzvTableColumnOf(parts.painter, parts.control);
    const std::vector<std::string> texts = pzvSplitCodeTable(column ? column->values : "");
    if (!texts.empty() && parts.column.editStyle & kRadioButtonsStyle)
        AddRadioButtons(parts, texts);
    else if (!texts.empty() && parts.column.editStyle & kCheckBoxStyle)
        AddCheckBox(parts, texts.front());
    else
        AddText(parts);
}

void NameAfterColumn(PZV_PAINTER& painter, PZV_CONTROL& control) {
    const PZV_TABLECOLUMN* column = pzvTableColumnOf(painter, control);
    const auto first = static_cast<unsigned char>(column && !column->name.empty() ? column->name[0] : 0);
    if (!std::isalpha(first) && first < 0x80) return;
    if (pzvValidateName(painter, column->name, true))
        pzvSetControlName(painter, control, column->name);
    else
        pzvMakeUniqueName(painter, control, PZV_NAMEKIND::COLUMN, column->name);
}

void FollowOwnGridColumn(PZV_PAINTER& painter, PZV_COLUMNPART& column, bool follows, RECT& place) {
    const HWND surface = painter.surface;
    if (!column.gridColumn)
        column.gridColumn =
            kxDrawColumn(surface, place.left, place.right, follows ? place.right - place.left : 0);
    int left = 0;
    int width = 0;
    if (!follows || !kxDrawColumnPosition(surface, column.gridColumn, &left, &width)) return;
    place.left = left + kxDrawGetPXtoLX(surface, 2);
    place.right = left + width - kxDrawGetPXtoLX(surface, 1);
}

// Headers and footers line up with the column of the detail that they stand over.
void FollowDetailColumn(const PZV_PAINTER& painter, RECT& place) {
    const HGRIDCOLUMN gridColumn = kxDrawColumnGet(painter.surface, place.left);
    if (!gridColumn) return;
    for (const auto& [id, control] : painter.controls) {
        const auto* column = control->is<PZV_COLUMNPART>();
        if (!column || column->gridColumn != gridColumn) continue;
        const RECT field = pzvGetColumnGobRect(painter, control->gob);
        place.left = field.left;
        place.right = field.right;
        return;
    }
}

RECT PlaceInGrid(PZV_PAINTER& painter, PZV_CONTROL& control, const PZV_COLUMNGOB& look) {
    RECT place = look.place;
    const PZV_STYLE style = painter.style();
    if (style != PZV_STYLE::GRID && style != PZV_STYLE::CROSSTAB) return place;
    if (look.band == painter.object->detail.section)
        FollowOwnGridColumn(painter, control.as<PZV_COLUMNPART>(), look.followsGrid, place);
    else if (look.followsGrid)
        FollowDetailColumn(painter, place);
    return place;
}

int TabOrderOf(const PZV_PAINTER& painter, const PZV_COLUMNPART& column, HSECTION band) {
    if (!painter.object || band != painter.object->detail.section) return TABORDER_NONE;
    return column.tabSequence == kNoTabStop ? 0 : column.tabSequence;
}

}  // namespace

HGOB pzvCreateColumnGob(PZV_PAINTER& painter, PZV_CONTROL& control, const PZV_COLUMNGOB& look) {
    if (control.name.empty()) NameAfterColumn(painter, control);
    const HWND surface = painter.surface;
    const RECT place = PlaceInGrid(painter, control, look);
    const bool isSelected = control.gob && control.gob == painter.current;
    if (isSelected) kxDrawHilite(surface, nullptr);
    control.gob = kxDrawGroupBegin(surface, look.band, &control, control.gob);
    const auto& column = control.as<PZV_COLUMNPART>();
    AddParts({painter, control, column, look, place});
    kxDrawGroupEnd(surface);
    kxDrawSetTabOrder(surface, control.gob, TabOrderOf(painter, column, look.band));
    if (isSelected) kxDrawHilite(surface, control.gob);
    return control.gob;
}

const PZV_TABLECOLUMN* pzvTableColumnOf(const PZV_PAINTER& painter, const PZV_CONTROL& control) {
    const auto number = static_cast<std::size_t>(control.as<PZV_COLUMNPART>().columnNumber);
    const bool exists = painter.object && number < painter.object->table.columns.size();
    return exists ? &painter.object->table.columns[number] : nullptr;
}

HGOB pzvColumnField(const PZV_PAINTER& painter, HGOB column) {
    return kxDrawGetGroupLast(painter.surface, column);
}

RECT pzvGetColumnGobRect(const PZV_PAINTER& painter, HGOB column) {
    RECT rect;
    kxDrawGetGobRect(painter.surface, pzvColumnField(painter, column), &rect);
    return rect;
}

void pzvSetColumnGobCoords(const PZV_PAINTER& painter, HGOB column, const RECT& place) {
    kxDrawSetTextCoord(painter.surface, kxDrawGetGroupFirst(painter.surface, column), place.left, place.top,
                       place.right, place.bottom);
    kxDrawSetGroupCoord(painter.surface, column);
}

std::vector<std::string> pzvSplitCodeTable(std::string_view values) {
    std::vector<std::string> texts;
    std::string text;
    bool inData = false;
    const auto endEntry = [&] {
        if (!inData && !text.empty()) texts.push_back(text);
        text.clear();
        inData = false;
    };
    for (std::size_t i = 0; i < values.size(); ++i) {
        const char c = values[i];
        const bool isSeparator = c == '/' && (i + 1 == values.size() || values[i + 1] != '/');
        if (isSeparator) {
            endEntry();
            continue;
        }
        if (c == '/') ++i;  // a doubled one stands for itself
        if (inData) continue;
        if (c == '\t') {
            texts.push_back(text);
            inData = true;
        } else {
            text += c;
        }
    }
    endEntry();
    return texts;
}
