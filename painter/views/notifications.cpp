#include "painter/views/notifications.h"

#include <algorithm>

#include "painter/commands/command.h"
#include "painter/modify.h"
#include "painter/reflection.h"
#include "painter/selection.h"
#include "painter/toolbars.h"
#include "painter/views/rulers.h"
#include "propmodel/propmodel.h"

namespace {

struct Talk {
    PZV_PAINTER& painter;
    IKX_Subscriber& view;

    void publish(unsigned event) const { pzvPublisherOf(painter).Publish(nullptr, event, 0, 0); }
    void selectionChanged() const { pzvAsk(pzvPublisherOf(painter), PZVE_SELECTIONCHANGED, 0, &view); }
};

LRESULT OnButtonDown(const Talk& talk) {
    PZV_PAINTER& painter = talk.painter;
    if (kxDrawLassoState(painter.surface) && GetKeyState(VK_CONTROL) >= 0) {
        constexpr int kSurfaceColors = 4;
        pzvSetKindColors(painter, kSurfaceColors, kxDrawGetBkColor(painter.surface),
                         painter.defaults.textColors[kSurfaceColors]);
        pzvSelectObjectProperties(painter);
        pzvClearSelection(painter);
    }
    SetFocus(painter.surface);
    return 0;
}

LRESULT OnSelected(const Talk& talk) {
    pzvSelectControl(talk.painter, kxDrawGetGob(talk.painter.surface));
    talk.selectionChanged();
    pzvShowSelectionStatus(talk.painter);
    SetFocus(talk.painter.surface);
    return 0;
}

LRESULT OnSectionDragStart(const Talk& talk) {
    PZV_PAINTER& painter = talk.painter;
    pzvClearSelection(painter);
    painter.bandSelected = true;
    painter.pressedBand = kxDrawGetSectionCurrent(painter.surface);
    painter.pressedBandHeight = kxDrawGetSectionHeight(painter.surface, painter.pressedBand);
    talk.publish(PZVE_LISTCHANGED);
    pzvPublishBandSelection(painter, painter.pressedBand);
    pzvShowSelectionStatus(painter);
    return 0;
}

LRESULT OnSectionSized(const Talk& talk) {
    PZV_PAINTER& painter = talk.painter;
    const bool resized =
        kxDrawGetSectionHeight(painter.surface, painter.pressedBand) != painter.pressedBandHeight;
    painter.bandSelected = false;
    painter.pressedBand = nullptr;
    pzvShowSelectionStatus(painter);
    pzvInvalidateRulers(painter, PZV_RULER::LEFT);
    if (resized) pzvDesignChanged(painter);
    return 0;
}

// Until controls can be moved with their undo steps, every step is refused.
LRESULT OnBeforeMove(const Talk&) {
    return 1;
}

LRESULT OnTab(const Talk& talk) {
    pzvTabToControl(talk.painter, true);
    talk.selectionChanged();
    return 0;
}
LRESULT OnBackTab(const Talk& talk) {
    pzvTabToControl(talk.painter, false);
    talk.selectionChanged();
    return 0;
}

LRESULT OnColumnDragStart(const Talk& talk) {
    pzvClearSelection(talk.painter);
    return 0;
}

LRESULT OnStatus(const Talk& talk) {
    pzvShowSelectionStatus(talk.painter);
    return 0;
}

// A column of a grid has another width.
LRESULT OnColumnSized(const Talk& talk) {
    PZV_PAINTER& painter = talk.painter;
    const bool hasGrid = painter.style() == PZV_STYLE::GRID || painter.style() == PZV_STYLE::CROSSTAB;
    if (hasGrid) {
        pzvDesignChanged(painter, PZVE_PROPERTYCHANGE);
        pzvShowControlAttributes(painter, painter.current);
    }
    pzvShowSelectionStatus(painter);
    return 0;
}

LRESULT OnRightButton(const Talk& talk) {
    pzvShowContextMenu(talk.painter);
    SetFocus(talk.painter.surface);
    return 0;
}

LRESULT OnLassoDone(const Talk& talk) {
    pzvSelectByLasso(talk.painter);
    talk.selectionChanged();
    kxsysFrameCommandDone(talk.painter.app, talk.painter.documentWindow);
    SetFocus(talk.painter.surface);
    return 0;
}

LRESULT OnVerticalScroll(const Talk& talk) {
    pzvInvalidateRulers(talk.painter, PZV_RULER::LEFT);
    return 0;
}
LRESULT OnHorizontalScroll(const Talk& talk) {
    pzvInvalidateRulers(talk.painter, PZV_RULER::TOP);
    return 0;
}

LRESULT OnQueryLasso(const Talk& talk) {
    return talk.painter.tool <= PZV_KIND::POINTER && talk.painter.style() != PZV_STYLE::RICHTEXT;
}

// Typing goes on in the toolbar's text box, which shows the text of the selected control.
LRESULT OnCharacter(const Talk& talk) {
    const PZV_PAINTER& painter = talk.painter;
    constexpr int kNotForwarded[] = {0, '\b', '\t', '\n', '\r', VK_ESCAPE};
    const int character = kxDrawGetChar(painter.surface);
    const PZV_COMMAND* textBox = pzvFindCommand(600);
    if (std::ranges::find(kNotForwarded, character) != std::end(kNotForwarded)) return 0;
    if (!pzvIsCommandEnabled(painter, *textBox)) return 0;
    const HWND box = kxsysGetToolbarControl(painter.app, painter.documentWindow, textBox->id);
    if (!box) return 0;
    kxsysSetTextBox(painter.app, painter.documentWindow, "", true);
    kxsysFocusTextBox(painter.app, painter.documentWindow);
    PostMessage(box, WM_CHAR, static_cast<WPARAM>(character), 1);
    return 0;
}

struct Answer {
    WORD notification;
    LRESULT (*answer)(const Talk& talk);
};
constexpr Answer kAnswers[] = {
    {KXDN_BUTTONDOWN, OnButtonDown},
    {KXDN_SELECTED, OnSelected},
    {KXDN_SECTIONSIZED, OnSectionSized},
    {KXDN_BEFOREMOVE, OnBeforeMove},
    {KXDN_SECTIONDRAGSTART, OnSectionDragStart},
    {KXDN_TAB, OnTab},
    {KXDN_BACKTAB, OnBackTab},
    {KXDN_COLUMNDRAGSTART, OnColumnDragStart},
    {KXDN_SECTIONDRAGMOVE, OnStatus},
    {KXDN_COORDCHANGED, OnColumnSized},
    {KXDN_RBUTTONDOWN, OnRightButton},
    {KXDN_LASSODONE, OnLassoDone},
    {KXDN_VSCROLL, OnVerticalScroll},
    {KXDN_HSCROLL, OnHorizontalScroll},
    {KXDN_QUERYLASSO, OnQueryLasso},
    {KXDN_CHAR, OnCharacter},
};

}  // namespace

LRESULT pzvAnswerSurface(PZV_PAINTER& painter, IKX_Subscriber& view, WORD notification) {
    const auto found = std::ranges::find(kAnswers, notification, &Answer::notification);
    return found == std::end(kAnswers) ? 0 : found->answer({painter, view});
}
