#include "painter/commands/handlers.h"

#include <algorithm>

#include "generate/save.h"
#include "painter/editing/tab_order.h"
#include "painter/load/rebuild.h"
#include "painter/object/messages.h"
#include "painter/object/window_messages.h"
#include "painter/selection/selection.h"
#include "painter/toolbars/text_box.h"
#include "painter/toolbars/toolbars.h"
#include "propmodel/follow.h"
#include "propmodel/propmodel.h"

// ---- File ----

void pzvOpenFileCommand(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    pzvLeaveTabOrder(painter);
    if (!pzvPromptSave(painter)) return;
    OPENFILENAME request;
    request.hwndOwner = painter.documentWindow;
    request.lpstrFilter = "Source File (*.srz)\t*.srz\tReport (*.qrf)\t*.qrf\t";
    request.Flags = OFN_FILEMUSTEXIST;
    if (!GetOpenFileName(&request)) return;
    if (!pzvOpenFile(painter, request.lpstrFile)) {
        MessageBox(painter.documentWindow, pzvOpenFailure(request.lpstrFile), painter.title,
                   MB_ICONEXCLAMATION);
        return;
    }
    pzvPublisherOf(painter).Publish(nullptr, PZVE_STYLECHANGE, 0, 0);
}

// ---- Edit ----

namespace {

void ReportUndo(const PZV_PAINTER& painter, HRESULT result) {
    if (FAILED(result)) PostMessage(painter.documentWindow, PZVM_UNDOVIEWGONE, 0, 0);
}

}  // namespace

void pzvUndoCommand(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    ReportUndo(painter, painter.undoStack->Undo());
}

void pzvRedoCommand(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    ReportUndo(painter, painter.undoStack->Redo());
}

void pzvSelectCommand(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command) {
    struct Choice {
        unsigned command;
        PZV_SELECT which;
    };
    constexpr Choice kChoices[] = {
        {1268, PZV_SELECT::ALL},   {3036, PZV_SELECT::COLUMNS}, {3037, PZV_SELECT::TEXTS},
        {3089, PZV_SELECT::LEFT},  {3090, PZV_SELECT::RIGHT},   {3091, PZV_SELECT::ABOVE},
        {3092, PZV_SELECT::BELOW},
    };
    const auto choice = std::ranges::find(kChoices, command.command, &Choice::command);
    pzvSelectByCommand(painter, choice->which);
}

void pzvPointerToolCommand(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    painter.tool = PZV_KIND::POINTER;
}

void pzvEditFocusCommand(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    kxsysFocusTextBox(painter.app, painter.documentWindow);
}

void pzvObjectFocusCommand(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    SetFocus(painter.surface);
}

void pzvTextBoxCommand(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command) {
    if (command.notification == EN_CHANGE) pzvApplyTextBoxText(painter, command.control);
}

// ---- View ----

namespace {

struct ViewCommand {
    unsigned command;
    const char* view;
};
constexpr ViewCommand kViewCommands[] = {
    {3155, PZVIEW_DESIGN},   {3158, PZVIEW_PREVIEW}, {3159, PZVIEW_COLUMNS},    {3160, PZVIEW_DATA},
    {3161, PZVIEW_CONTROLS}, {3162, PZVIEW_XML},     {3156, PZVIEW_PROPERTIES}, {20024, PZVIEW_PROPERTIES},
};

const char* ViewOf(unsigned command) {
    const auto found = std::ranges::find(kViewCommands, command, &ViewCommand::command);
    return found == std::end(kViewCommands) ? nullptr : found->view;
}

}  // namespace

bool pzvCanShowView(const PZV_PAINTER& painter, unsigned command) {
    constexpr unsigned kBringsForward = 20024;
    const char* view = ViewOf(command);
    return painter.object && pzvAsk(pzvPublisherOf(painter), PZVOC_HASVIEW, reinterpret_cast<WPARAM>(view)) &&
           (command == kBringsForward || !pzvIsViewOpen(pzvPublisherOf(painter), view));
}

void pzvShowViewCommand(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command) {
    const char* view = ViewOf(command.command);
    const bool wasOpen = pzvIsViewOpen(pzvPublisherOf(painter), view);
    painter.registry->QueryService<IVS_PaneManager>()->ShowView(view);
    // One that is open follows the selection anyway.
    if (view == PZVIEW_PROPERTIES && !wasOpen) pzvShowSelectionProperties(painter);
}

void pzvZoomCommand(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    pzvZoomDialog(painter.designWindow, painter);
    InvalidateRect(painter.designWindow, nullptr, false);
    pzvShowSelectionStatus(painter);
}

// ---- Format and Design ----

void pzvOrderCommand(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command) {
    constexpr unsigned kToFront = 3017;
    if (command.command == kToFront)
        kxDrawGobTop(painter.surface, painter.current);
    else
        kxDrawGobBottom(painter.surface, painter.current);
    pzvDesignChanged(painter);
}

void pzvTabOrderCommand(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    pzvToggleTabOrder(painter);
}

void pzvCustomColorsCommand(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    kxDrawColorDlg(painter.designWindow);
}

// ---- Rows ----

void pzvRowsOptionCommand(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command) {
    constexpr unsigned kAsNeeded = 3087;
    PZV_TABLEDEF& table = painter.object->table;
    bool& option = command.command == kAsNeeded ? table.retrieveAsNeeded : table.storedOnDisk;
    option = !option;
    painter.modified = true;
}

void pzvEditGroupCommand(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command) {
    const unsigned group = (command.command - PZVCMD_FIRSTGROUP) / 2;
    if (group >= painter.object->groups.size()) return;
    painter.contextGroup = static_cast<int>(group);
    painter.contextBand = painter.object->groups[group].header;
    painter.registry->QueryService<IVS_PaneManager>()->ShowView(PZVIEW_PROPERTIES);
    pzvPublishBandSelection(painter, painter.contextBand);
}
