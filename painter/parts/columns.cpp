#include "painter/parts/columns.h"

#include <algorithm>

#include "engine/format/code_table.h"
#include "engine/iterator/edit_style.h"
#include "engine/iterator/tab_stop.h"
#include "looks/looks.h"
#include "painter/parts/drawing.h"

namespace {

// What a column's parts are made from.
struct Parts {
    const PZV_DRAWING& drawing;
    ZVE_COLUMNATTRS column;
    HATTR font, background;
    DWORD textColor;

    int border() const { return looks::BorderOfObject(column.border.number()); }
    const PZV_CONTROL& control() const { return drawing.control; }
};

void AddText(const Parts& parts) {
    constexpr int kRightToLeft = 4;
    const int own = parts.border();
    const int style = looks::BorderOfStyle(parts.column.editStyle);
    const PZV_TABLECOLUMN* column = pzvTableColumnOf(parts.drawing.painter, parts.control());
    const std::string& text = parts.control().name.empty() && column ? column->name : parts.control().name;
    const HWND surface = parts.drawing.surface();
    const RECT& place = parts.drawing.place;
    const HGOB gob =
        kxDrawText(surface, parts.drawing.band, nullptr, parts.font, parts.background, text, parts.textColor,
                   static_cast<DWORD>(MAKELONG(parts.column.rightToLeft ? kRightToLeft : 0,
                                               static_cast<unsigned>(own ? own : style))),
                   place.left, place.top, place.right, place.bottom, false, 0);
    if (own && style) kxDrawSetTextAccent(surface, gob, own, style);
}

void AddCheckBox(const Parts& parts, const std::string& text) {
    const std::uint32_t style = parts.column.editStyle;
    const RECT& place = parts.drawing.place;
    kxDrawCheckbox(parts.drawing.surface(), parts.drawing.band, nullptr, parts.font, parts.background,
                   looks::BoxOfStyle(style), text, parts.textColor, parts.border(),
                   parts.column.alignment.number(), looks::HasTextOnLeft(style), place.left, place.top,
                   place.right, place.bottom);
}

void AddRadioButtons(const Parts& parts, const std::vector<std::string>& texts) {
    constexpr int kMostAcross = 1000;
    std::vector<const char*> items;
    for (const std::string& text : texts) items.push_back(text.c_str());
    const std::uint32_t style = parts.column.editStyle;
    const RECT& place = parts.drawing.place;
    kxDrawRadioButton(parts.drawing.surface(), parts.drawing.band, nullptr, parts.font, parts.background,
                      looks::BoxOfStyle(style), static_cast<int>(items.size()),
                      std::clamp(parts.column.limit, 1, kMostAcross), items.data(), parts.textColor,
                      parts.border(), looks::HasTextOnLeft(style), place.left, place.top, place.right,
                      place.bottom);
}

std::string CodeTableOf(const PZV_DRAWING& drawing) {
    const PZV_TABLECOLUMN* column = pzvTableColumnOf(drawing.painter, drawing.control);
    return column && !column->values.empty() ? column->values : zve::checkBoxValues(drawing.source());
}

void AddParts(const Parts& parts) {
    const std::vector<std::string> texts = pzvSplitCodeTable(CodeTableOf(parts.drawing));
    if (!texts.empty() && parts.column.editStyle & kRadioButtonsStyle)
        AddRadioButtons(parts, texts);
    else if (!texts.empty() && parts.column.editStyle & kCheckBoxStyle)
        AddCheckBox(parts, texts.front());
    else
        AddText(parts);
}

int TabOrderOf(const PZV_DRAWING& drawing) {
    if (drawing.band != drawing.painter.object->detail) return TABORDER_NONE;
    const int place = drawing.control.number("tabsequence");
    return place == kNoTabStop ? 0 : place;
}

}  // namespace

HGOB pzvDrawColumn(const PZV_DRAWING& drawing) {
    StandInGrid(drawing);
    const HGOB group = kxDrawGroupBegin(drawing.surface(), drawing.band, &drawing.control, nullptr);
    const ZVE_COLUMNATTRS attributes = zveGetColumnAttrs(drawing.source());
    AddParts({drawing, attributes, FontOf(drawing, attributes.font),
              BackgroundOf(drawing, attributes.background), static_cast<DWORD>(attributes.color.number())});
    kxDrawGroupEnd(drawing.surface());
    kxDrawSetTabOrder(drawing.surface(), group, TabOrderOf(drawing));
    return group;
}

const PZV_TABLECOLUMN* pzvTableColumnOf(const PZV_PAINTER& painter, const PZV_CONTROL& control) {
    if (!painter.object || control.kind != PZV_KIND::COLUMN) return nullptr;
    const std::vector<PZV_TABLECOLUMN>& columns = painter.object->table.columns;
    // Large objects are numbered too, but aren't among them.
    const auto found = std::ranges::lower_bound(columns, control.number("id"), {}, &PZV_TABLECOLUMN::number);
    return found != columns.end() && found->number == control.number("id") ? &*found : nullptr;
}

HGOB pzvColumnField(const PZV_PAINTER& painter, HGOB column) {
    return kxDrawGetGroupLast(painter.surface, column);
}

std::vector<std::string> pzvSplitCodeTable(std::string_view values) {
    std::vector<std::string> texts;
    for (zve::Code& code : zve::parseCodeTable(values)) texts.push_back(std::move(code.display));
    return texts;
}
