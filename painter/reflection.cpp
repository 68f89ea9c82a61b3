#include "painter/reflection.h"

#include <algorithm>

#include "painter/commands/command.h"
#include "painter/commands/states.h"
#include "painter/modify.h"
#include "painter/selection.h"
#include "painter/toolbars.h"
#include "propmodel/propmodel.h"
#include "resources/resources.h"

namespace {

struct Escape {
    char character;
    char letter;
};
constexpr Escape kEscapes[] = {{'\n', 'n'}, {'\t', 't'}, {'\v', 'v'}, {'\r', 'r'}, {'\f', 'f'}, {'~', '~'}};

}  // namespace

std::string pzvTextToBox(std::string_view text) {
    std::string box;
    for (const char c : text) {
        const auto escape = std::ranges::find(kEscapes, c, &Escape::character);
        if (escape == std::end(kEscapes))
            box += c;
        else
            (box += '~') += escape->letter;
    }
    return box;
}

std::string pzvTextFromBox(std::string_view box) {
    std::string text;
    for (std::size_t i = 0; i < box.size(); ++i) {
        const char next = box[i] == '~' && i + 1 < box.size() ? box[i + 1] : '\0';
        const char letter = next >= 'A' && next <= 'Z' ? static_cast<char>(next | 0x20) : next;
        const auto escape = std::ranges::find(kEscapes, letter, &Escape::letter);
        if (next && escape != std::end(kEscapes)) {
            text += escape->character;
            ++i;
        } else {
            text += box[i];
        }
    }
    return text;
}

void pzvApplyTextBoxText(PZV_PAINTER& painter, HWND textBox) {
    const PZV_CONTROL* control = pzvControlOf(painter, painter.current);
    if (!control || painter.clearingSelection || painter.writingTextBox) return;
    const std::string text = pzvTextFromBox(GetWindowText(textBox));
    if (control->kind == PZV_KIND::GRAPH || kxDrawGetText(painter.surface, painter.current) == text) return;
    kxDrawSetTextString(painter.surface, painter.current, text.c_str(), true);
    pzvDesignChanged(painter);
    pzvShowSelectionStatus(painter);
}

// ---- Context menus ----

namespace {

constexpr unsigned kObjectMenu = 3115;
constexpr unsigned kPinData = 3022;

unsigned ControlMenu(const PZV_PAINTER& painter, PZV_KIND kind) {
    const bool alone = pzvIsWholeObject(painter, painter.current);
    switch (kind) {
        case PZV_KIND::BITMAP:
        case PZV_KIND::BUTTON:
            return 3189;
        case PZV_KIND::GRAPH:
            return alone ? 3110 : 3107;
        case PZV_KIND::REPORT:
            return 3138;
        case PZV_KIND::OLE:
            return alone ? 3150 : 3148;
        default:
            return 3107;
    }
}

// What the menu's commands work on is kept with the painter.
unsigned BandMenu(PZV_PAINTER& painter) {
    const PZV_OBJECTDEF& object = *painter.object;
    painter.contextBand = kxDrawGetSectionCurrent(painter.surface);
    const auto group = std::ranges::find(object.groups, painter.contextBand, &PZV_GROUP::header);
    painter.contextGroup =
        group == object.groups.end() ? -1 : static_cast<int>(group - object.groups.begin());
    if (painter.contextBand == object.detail.section) return 3114;
    return painter.contextGroup >= 0 ? 3026 : 3027;
}

unsigned EmptySpaceMenu(PZV_PAINTER& painter) {
    painter.contextBand = nullptr;
    switch (painter.style()) {
        case PZV_STYLE::GRID:
            return 3154;
        case PZV_STYLE::COMPOSITE:
            return 3145;
        case PZV_STYLE::LABEL:
            return 3116;
        case PZV_STYLE::CROSSTAB:
            return 3144;
        case PZV_STYLE::RICHTEXT: {
            constexpr unsigned kMenus[] = {0, 3127, 3128, 3129};  // none, detail, header, footer
            return kMenus[kxDrawGetRTEBandType(painter.surface)];
        }
        default:
            return kObjectMenu;
    }
}

}  // namespace

void pzvShowContextMenu(PZV_PAINTER& painter) {
    if (!painter.object) return;
    const std::vector<PZV_CONTROL*> selected = pzvSelectedControls(painter);
    const unsigned id = !selected.empty()      ? ControlMenu(painter, selected.front()->kind)
                        : painter.bandSelected ? BandMenu(painter)
                                               : EmptySpaceMenu(painter);
    painter.bandSelected = false;
    if (id == kObjectMenu) pzvSelectObjectProperties(painter);
    const HMENU menu = LoadMenu(zvResources(), id);
    if (!menu) return;
    const auto* ole = selected.empty() ? nullptr : selected.front()->is<PZV_OLEPART>();
    if (!ole || ole->type != 1) DeleteMenu(menu, kPinData, MF_BYCOMMAND);
    pzvShowCommandStates(painter, menu);
    POINT point;
    GetCursorPos(&point);
    TrackPopupMenu(GetSubMenu(menu, 0), TPM_RIGHTBUTTON, point.x, point.y, painter.app->frameWindow);
    DestroyMenu(menu);
}

namespace {

void ShowBandProperties(PZV_PAINTER& painter) {
    if (const HSECTION band = kxDrawGetSectionCurrent(painter.surface))
        pzvPublishBandSelection(painter, band);
    else
        pzvSelectObjectProperties(painter);
}

}  // namespace

void pzvShowSelectionProperties(PZV_PAINTER& painter) {
    if (!painter.current)
        ShowBandProperties(painter);
    else if (pzvIsWholeObject(painter, painter.current))
        pzvSelectObjectProperties(painter);
    else
        pzvPublishSelection(painter, painter.current);
}

void pzvFollowChange(PZV_PAINTER& painter, const HGOB* changed) {
    const HGOB gob = changed ? *changed : nullptr;
    const bool isObject = changed && !gob && painter.style() == PZV_STYLE::GRAPH;
    if (isObject || pzvIsWholeObject(painter, gob))
        pzvSelectObjectProperties(painter);
    else if (!gob)
        ShowBandProperties(painter);
    else if (pzvKindOf(painter, gob) == PZV_KIND::GRAPH)
        pzvPublishSelection(painter, gob);
}
