#include "painter/views/gestures.h"

#include <algorithm>
#include <utility>

#include "host/commands.h"
#include "painter/commands/command.h"
#include "painter/commands/context_menu.h"
#include "painter/editing/edit.h"
#include "painter/editing/erase.h"
#include "painter/editing/move.h"
#include "painter/editing/place_tool.h"
#include "painter/load/held_objects.h"
#include "painter/selection/selection.h"
#include "painter/toolbars/toolbars.h"
#include "painter/views/rulers.h"
#include "propmodel/follow.h"
#include "propmodel/propmodel.h"

namespace {

// The tool waits for the release, which says how large the control is to be. When its rectangle was given up,
// so was the tool.
bool IsPlacing(PZV_PAINTER& painter) {
    if (painter.tool <= PZV_KIND::POINTER) return false;
    if (!kxDrawLassoState(painter.surface)) pzvChooseTool(painter, PZV_KIND::POINTER);
    return painter.tool > PZV_KIND::POINTER;
}

void ShowWholeObject(PZV_PAINTER& painter) {
    pzvShowControlAttributes(painter, nullptr);
    pzvShowSelectionStatus(painter);
    pzvSelectObjectProperties(painter);
}

LRESULT OnButtonDown(PZV_PAINTER& painter) {
    if (IsPlacing(painter)) return 0;
    if (kxDrawLassoState(painter.surface) && GetKeyState(VK_CONTROL) >= 0) {
        painter.selectedBand = nullptr;
        if (painter.current)
            pzvClearSelection(painter);
        else
            ShowWholeObject(painter);
    }
    SetFocus(painter.surface);
    return 0;
}

LRESULT OnSelected(PZV_PAINTER& painter) {
    const HSECTION band = std::exchange(painter.selectedBand, nullptr);
    pzvSelectControl(painter, kxDrawGetGob(painter.surface));
    if (band && !painter.current) ShowWholeObject(painter);
    SetFocus(painter.surface);
    return 0;
}

LRESULT OnSectionDragStart(PZV_PAINTER& painter) {
    pzvClearSelection(painter);
    painter.selectedBand = kxDrawGetSectionCurrent(painter.surface);
    painter.gesture = std::make_shared<PZV_OPENEDIT>(pzvBeginEdit(painter, {PZV_DESIGN{}}));
    pzvPublisherOf(painter).Publish(nullptr, PZVE_LISTCHANGED, 0, 0);
    pzvPublishBandSelection(painter, painter.selectedBand);
    pzvShowControlAttributes(painter, nullptr);
    pzvShowSelectionStatus(painter);
    return 0;
}

LRESULT OnSectionSized(PZV_PAINTER& painter) {
    if (const auto drag = std::move(painter.gesture)) pzvEndEdit(painter, PZVSTEP_CHANGE, std::move(*drag));
    pzvShowSelectionStatus(painter);
    return 0;
}

LRESULT OnBeforeMove(PZV_PAINTER& painter) {
    if (pzvAsk(pzvPublisherOf(painter), PZVE_QUERYMOVE) || pzvBeforeMove(painter)) return 1;
    if (const auto place = pzvPlaceAfterStep(painter)) pzvShowPlaceStatus(painter, *place);
    return 0;
}

LRESULT OnMoved(PZV_PAINTER& painter) {
    pzvAfterMove(painter);
    pzvShowSelectionStatus(painter);  // it may have come to stand elsewhere
    return 0;
}

LRESULT OnTab(PZV_PAINTER& painter) {
    pzvTabToControl(painter, true);
    return 0;
}
LRESULT OnBackTab(PZV_PAINTER& painter) {
    pzvTabToControl(painter, false);
    return 0;
}

LRESULT OnColumnDragStart(PZV_PAINTER& painter) {
    pzvClearSelection(painter);
    return 0;
}

LRESULT OnStatus(PZV_PAINTER& painter) {
    pzvShowSelectionStatus(painter);
    return 0;
}

LRESULT OnColumnSizing(PZV_PAINTER& painter) {
    painter.gesture = std::make_shared<PZV_OPENEDIT>(pzvBeginEdit(painter, pzvAllTargets(painter)));
    return 0;
}

// A column of a grid has another width, and all that stands beside it another place.
LRESULT OnColumnSized(PZV_PAINTER& painter) {
    if (painter.openEdit) return 0;  // not by hand
    if (const auto sizing = std::move(painter.gesture))
        pzvEndEdit(painter, {PZVSTEP_CHANGE, PZV_REPEATS::KEYS}, std::move(*sizing));
    kxDrawSetGob(painter.surface, painter.current);
    pzvShowSelectionStatus(painter);
    return 0;
}

LRESULT OnRightButton(PZV_PAINTER& painter) {
    pzvShowContextMenu(painter);
    SetFocus(painter.surface);
    return 0;
}

void PlaceDrawn(PZV_PAINTER& painter, const RECT& drawn) {
    if (painter.tool == PZV_KIND::OLE)
        pzvPlaceHeldObject(painter, drawn);
    else
        pzvPlaceWithTool(painter, drawn);
}

LRESULT OnLassoDone(PZV_PAINTER& painter) {
    const RECT drawn = kxDrawLassoEnds(painter.surface);
    if (IsPlacing(painter)) {
        if (GetKeyState(VK_CONTROL) >= 0) PlaceDrawn(painter, drawn);
        SetFocus(painter.surface);
        return 0;
    }
    pzvSelectByLasso(painter);
    // With Shift, where nothing stands, one more of the last ones.
    if (GetKeyState(VK_SHIFT) < 0 && !painter.current && pzvRepeatTool(painter, drawn))
        PlaceDrawn(painter, drawn);
    kxsysFrameCommandDone(painter.app, painter.documentWindow);
    SetFocus(painter.surface);
    return 0;
}

LRESULT OnVerticalScroll(PZV_PAINTER& painter) {
    pzvInvalidateRulers(painter, PZV_RULER::LEFT);
    return 0;
}
LRESULT OnHorizontalScroll(PZV_PAINTER& painter) {
    pzvInvalidateRulers(painter, PZV_RULER::TOP);
    return 0;
}

LRESULT OnQueryLasso(PZV_PAINTER& painter) {
    return painter.tool <= PZV_KIND::POINTER && painter.style() != PZV_STYLE::RICHTEXT;
}

LRESULT OnDelete(PZV_PAINTER& painter) {
    if (pzvCanDeleteControl(painter, painter.current)) pzvDeleteSelected(painter);
    return 0;
}

// Typing goes on in the toolbar's text box, which shows the text of the selected control.
LRESULT OnCharacter(PZV_PAINTER& painter) {
    constexpr int kNotForwarded[] = {0, '\b', '\t', '\n', '\r', VK_ESCAPE};
    const int character = kxDrawGetChar(painter.surface);
    if (character == VK_ESCAPE && painter.tool > PZV_KIND::POINTER) pzvChooseTool(painter, PZV_KIND::POINTER);
    const PZV_COMMAND* textBox = pzvFindCommand(IDM_TOOLBAR_TEXTBOX);
    if (std::ranges::find(kNotForwarded, character) != std::end(kNotForwarded)) return 0;
    if (!pzvIsCommandEnabled(painter, *textBox)) return 0;
    const HWND box = kxsysGetToolbarControl(painter.app, painter.documentWindow, textBox->id);
    if (!box) return 0;
    kxsysSetTextBox(painter.app, painter.documentWindow, "", true);
    kxsysFocusTextBox(painter.app, painter.documentWindow);
    SendMessage(box, WM_CHAR, static_cast<WPARAM>(character), 1);
    return 0;
}

LRESULT OnOpen(PZV_PAINTER& painter) {
    const PZV_CONTROL* control = pzvControlOf(painter, painter.current);
    if (control && pzvHoldsObject(*control)) pzvOpenHeldObject(painter, *control);
    return 0;
}

struct Answer {
    WORD notification;
    LRESULT (*answer)(PZV_PAINTER& painter);
};
constexpr Answer kAnswers[] = {
    {KXDN_BUTTONDOWN, OnButtonDown},
    {KXDN_SELECTED, OnSelected},
    {KXDN_DBLCLK, OnOpen},
    {KXDN_ENTER, OnOpen},
    {KXDN_SECTIONSIZED, OnSectionSized},
    {KXDN_BEFOREMOVE, OnBeforeMove},
    {KXDN_MOVED, OnMoved},
    {KXDN_SECTIONDRAGSTART, OnSectionDragStart},
    {KXDN_TAB, OnTab},
    {KXDN_BACKTAB, OnBackTab},
    {KXDN_COLUMNDRAGSTART, OnColumnDragStart},
    {KXDN_SECTIONDRAGMOVE, OnStatus},
    {KXDN_NOTMOVED, OnStatus},
    {KXDN_DELETE, OnDelete},
    {KXDN_COLUMNSIZING, OnColumnSizing},
    {KXDN_COORDCHANGED, OnColumnSized},
    {KXDN_RBUTTONDOWN, OnRightButton},
    {KXDN_LASSODONE, OnLassoDone},
    {KXDN_VSCROLL, OnVerticalScroll},
    {KXDN_HSCROLL, OnHorizontalScroll},
    {KXDN_QUERYLASSO, OnQueryLasso},
    {KXDN_CHAR, OnCharacter},
};

}  // namespace

LRESULT pzvAnswerSurface(PZV_PAINTER& painter, WORD notification) {
    const auto found = std::ranges::find(kAnswers, notification, &Answer::notification);
    return found == std::end(kAnswers) ? 0 : found->answer(painter);
}
