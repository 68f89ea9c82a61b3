#include <algorithm>

#include "host/commands.h"
#include "painter/commands/subjects.h"
#include "painter/commands/text_commands.h"
#include "painter/editing/clipboard.h"
#include "painter/editing/erase.h"
#include "painter/editing/place_tool.h"
#include "painter/editing/rich_text_design.h"
#include "painter/object/window_messages.h"
#include "painter/selection/selection.h"
#include "painter/toolbars/text_box.h"
#include "win32/system.h"

namespace {

using namespace commands;

bool HasText(Painter painter) {
    constexpr PZV_KIND kKinds[] = {PZV_KIND::TEXT, PZV_KIND::GRAPH, PZV_KIND::BUTTON, PZV_KIND::GROUPBOX};
    return std::ranges::find(kKinds, pzvKindOf(painter, painter.current)) != std::end(kKinds);
}
bool CanUndo(Painter painter) {
    return pzvSteps(painter).CanUndo();
}
bool CanRedo(Painter painter) {
    return pzvSteps(painter).CanRedo();
}

void ReportUndo(const PZV_PAINTER& painter, HRESULT result) {
    if (FAILED(result)) PostMessage(painter.documentWindow, PZVM_UNDOVIEWGONE, 0, 0);
}

// What a person is typing is the last step. False: that has to be mended first.
bool FinishEntry(const PZV_PAINTER& painter) {
    return pzvAsk(pzvPublisherOf(painter), PZVOC_FINISHEDITS) == 0;
}

void Undo(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    const PZV_STEPS steps = pzvSteps(painter);
    const unsigned long last = steps.done.StepToUndo();
    if (!FinishEntry(painter)) return;
    // A text that was refused is gone without a step.
    const bool isGone = !steps.typed.empty() && steps.done.StepToUndo() == last;
    if (!isGone) ReportUndo(painter, steps.done.Undo());
}

void Redo(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    if (FinishEntry(painter)) ReportUndo(painter, pzvSteps(painter).done.Redo());
}

// Beside the design: in the toolbar's text box, or as a property's value. Null: none.
HWND TypedText(Painter painter) {
    const HWND focus = GetFocus();
    const bool isBeside = kxsysTextBoxHasFocus(painter.app, painter.documentWindow) ||
                          (IsChild(painter.documentWindow, focus) && !IsChild(painter.designWindow, focus));
    return isBeside && pzvIsTypedIn(focus) ? focus : nullptr;
}

// Of several places in which a person may edit, these commands mean the one with the cursor.
bool EditsText(const PZV_PAINTER& painter, unsigned command) {
    if (pzvEditLine(TypedText(painter), command)) return true;
    if (!IsRichText(painter)) return false;
    painter.object->richText->send(pzvFindTextCommand(command)->toRichText);
    return true;
}
bool RichTextAnswers(Painter painter, RTC_MESSAGE question) {
    return IsRichText(painter) && SendMessage(painter.object->richText->active(), question, 0, 0) != 0;
}
bool CanEdit(Painter painter) {
    return HasSelection(painter) || TypedText(painter) || RichTextAnswers(painter, RTCM_CANCOPY);
}
// The object of another program is one control that fills the window.
bool TakesMore(Painter painter) {
    return painter.object && !painter.object->oleOnly;
}
bool CanPaste(Painter painter) {
    if (TypedText(painter)) return IsClipboardFormatAvailable(CF_TEXT);
    if (IsRichText(painter)) return RichTextAnswers(painter, RTCM_CANPASTE);
    return TakesMore(painter) && pzvCanPasteControls();
}

bool CanDuplicate(Painter painter) {
    return HasSelection(painter) && TakesMore(painter) && !pzvIsWholeObject(painter, painter.current);
}

void Copy(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command) {
    if (EditsText(painter, command.command)) return;
    pzvCopyControls(painter);
    pzvChooseTool(painter, PZV_KIND::POINTER);
}

void Cut(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command) {
    if (EditsText(painter, command.command)) return;
    if (pzvCanDeleteControl(painter, painter.current)) pzvCutControls(painter);
    pzvChooseTool(painter, PZV_KIND::POINTER);
}

void Paste(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command) {
    if (EditsText(painter, command.command)) return;
    pzvPasteControls(painter);
    SetFocus(painter.designWindow);
}

void Duplicate(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    if (!pzvCopyControls(painter)) return;
    pzvChooseTool(painter, PZV_KIND::POINTER);
    pzvPasteControls(painter);
    SetFocus(painter.designWindow);
}

void Delete(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command) {
    if (EditsText(painter, command.command)) return;
    if (pzvCanDeleteControl(painter, painter.current)) pzvDeleteSelected(painter);
    pzvChooseTool(painter, PZV_KIND::POINTER);
}

void Select(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command) {
    struct Choice {
        unsigned command;
        PZV_SELECT which;
    };
    constexpr Choice kChoices[] = {
        {IDM_SELECT_ALL, PZV_SELECT::ALL},     {IDM_SELECT_COLUMNS, PZV_SELECT::COLUMNS},
        {IDM_SELECT_TEXT, PZV_SELECT::TEXTS},  {IDM_SELECT_LEFT, PZV_SELECT::LEFT},
        {IDM_SELECT_RIGHT, PZV_SELECT::RIGHT}, {IDM_SELECT_ABOVE, PZV_SELECT::ABOVE},
        {IDM_SELECT_BELOW, PZV_SELECT::BELOW},
    };
    if (!EditsText(painter, command.command))
        pzvSelectByCommand(painter, std::ranges::find(kChoices, command.command, &Choice::command)->which);
}
bool CanSelectBeside(Painter painter) {
    return HasSelection(painter) || IsRichText(painter);
}

void FindText(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command) {
    const unsigned message =
        command.command == IDM_REPLACE ? RTCM_REPLACE : RTCM_FIND + (command.command - IDM_FIND);
    const auto richText = painter.object->richText;  // a dialog may outlast it
    richText->send(static_cast<RTC_MESSAGE>(message));
}

void FocusTextBox(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    kxsysFocusTextBox(painter.app, painter.documentWindow);
}

void FocusObject(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    SetFocus(painter.designWindow);
}

void AcceptTypedText(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command) {
    if (command.notification == EN_CHANGE) pzvApplyTextBoxText(painter, command.control);
}

constexpr PZV_COMMAND kCommands[] = {
    {IDM_UNDO, {"&Undo", 'Z', kCtrl}, Undo, CanUndo},
    {IDM_REDO, {"&Redo", 'Y', kCtrl}, Redo, CanRedo},
    {IDM_CUT, {"Cu&t", 'X', kCtrl}, Cut, CanEdit, kDesign},
    {IDM_COPY, {"&Copy", 'C', kCtrl}, Copy, CanEdit, kDesign},
    {IDM_PASTE, {"&Paste", 'V', kCtrl}, Paste, CanPaste, kDesign},
    {IDM_DUPLICATE, "Duplicate", Duplicate, CanDuplicate, kDesign, kNotInRichText},
    {IDM_DELETE, {"&Delete", VK_DELETE, kShown}, Delete, CanEdit, kDesign},
    {IDM_SELECT_ALL, {"&Select All", 'A', kCtrl}, Select, kWhenLoaded, kSelection},
    {IDM_SELECT_COLUMNS, "Select &Columns", Select, kWhenLoaded, kSelection},
    {IDM_SELECT_TEXT, "Select &Text", Select, kWhenLoaded, kSelection},
    {IDM_SELECT_LEFT, {"Select &Left", VK_LEFT, kCtrl}, Select, CanSelectBeside, kSelection},
    {IDM_SELECT_RIGHT, {"Select &Right", VK_RIGHT, kCtrl}, Select, CanSelectBeside, kSelection},
    {IDM_SELECT_ABOVE, {"Select &Above", VK_UP, kCtrl}, Select, CanSelectBeside, kSelection},
    {IDM_SELECT_BELOW, {"Select &Below", VK_DOWN, kCtrl}, Select, CanSelectBeside, kSelection},
    {IDM_FIND, {"&Find...", 'F', kCtrl}, FindText, IsRichText, kDesign | kDialog, kOnlyInRichText},
    {IDM_FIND_NEXT, {"Find Next", VK_F1 + 2}, FindText, IsRichText, kDesign, kOnlyInRichText},
    {IDM_FIND_PREVIOUS, {"Find Previous", VK_F1 + 2, kShift}, FindText, IsRichText, kDesign, kOnlyInRichText},
    {IDM_REPLACE, {"R&eplace...", 'H', kCtrl}, FindText, IsRichText, kDesign | kDialog, kOnlyInRichText},
    {IDM_EDIT_FOCUS, "Edit Focus", FocusTextBox, HasText, kDesign},
    {IDM_OBJECT_FOCUS, "Object Focus", FocusObject, kWhenLoaded, kDesign},
    {IDM_TOOLBAR_TEXTBOX, "", AcceptTypedText, HasText, kTool},
};

}  // namespace

std::span<const PZV_COMMAND> commands::edit() {
    return kCommands;
}
