#include "dialogs/form/choose_file.h"
#include "generate/save.h"
#include "host/commands.h"
#include "host/library_dialogs.h"
#include "painter/commands/subjects.h"
#include "painter/editing/tab_order.h"
#include "painter/load/held_objects.h"
#include "painter/load/library_entries.h"
#include "painter/load/open_object.h"
#include "painter/object/messages.h"
#include "painter/object/shown_objects.h"
#include "painter/object/titles.h"
#include "painter/parts/design.h"
#include "painter/printing/printing.h"
#include "runtime/library/library.h"

namespace {

using namespace commands;
using enum PZV_STYLE;

// What is still being numbered would be missing in the copy.
bool CanSaveCopy(Painter painter) {
    return painter.object && !painter.tabOrderMode;
}
bool CanSaveAs(Painter painter) {
    return CanSaveCopy(painter) && !painter.saveAsRefused;
}

void TellOpened(const PZV_PAINTER& painter, const std::string& name, bool isOpen) {
    if (!isOpen) {
        MessageBox(painter.documentWindow, pzvOpenFailure(name), painter.title, MB_ICONEXCLAMATION);
        return;
    }
    kxlibNoteRecentObject(name);
    pzvPublisherOf(painter).Publish(nullptr, PZVE_STYLECHANGE, 0, 0);
    SetFocus(painter.designWindow);  // the windows of a letter that was open are gone
    pzvTellMissingObjects(painter.documentWindow, painter.title, *pzvWrittenObject(painter),
                          pzvNotStoredIn(name, painter.boundToFile));
}

void OpenFile(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    pzvLeaveTabOrder(painter);
    if (!pzvCloseHeldObjects(painter) || !pzvPromptSave(painter)) return;
    const auto path = pzvChooseReportFile(painter, PZV_FILEUSE::OPEN);
    if (!path || !pzvMayRowsGo(pzvPublisherOf(painter))) return;
    TellOpened(painter, *path, pzvOpenFile(painter, *path));
}

// Of the same kind of place as the object that is open.
void OpenExisting(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command) {
    if (painter.boundToFile) return OpenFile(painter, command);
    pzvLeaveTabOrder(painter);
    if (!pzvCloseHeldObjects(painter) || !pzvPromptSave(painter)) return;
    const auto chosen = pzvSelectLibraryEntry(painter);
    if (!chosen || !pzvMayRowsGo(pzvPublisherOf(painter))) return;
    if (chosen->entryName.empty())
        return TellOpened(painter, chosen->path, pzvOpenFile(painter, chosen->path));
    const std::string name = kxvmLibJoinName(chosen->path, chosen->entryName);
    TellOpened(painter, name, pzvOpenLibraryEntry(painter, name));
}

void FinishEdits(const PZV_PAINTER& painter) {
    pzvPublisherOf(painter).Publish(nullptr, PZVOC_FINISHEDITS, 0, 0);
    pzvPublisherOf(painter).Publish(nullptr, PZVE_SAVING, 0, 0);
}

// What is stored already stays as it is. What was deleted or replaced meanwhile comes back when the person
// means it, and not all that is open.
void Save(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command) {
    pzvLeaveTabOrder(painter);
    FinishEdits(painter);
    const bool hasOtherPlace = !painter.saveTarget.empty() || !painter.fileName.empty();
    if (pzvHasChanges(painter) || pzvHasOtherRows(painter) || hasOtherPlace ||
        (command.command != IDM_SAVE_ALL && (pzvIsDeleted(painter) || pzvIsReplaced(painter))))
        pzvSaveInPlace(painter);
}

void SaveAs(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    FinishEdits(painter);
    pzvSaveUnderNewName(painter);
}

void SaveCopy(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    FinishEdits(painter);
    pzvSaveCopy(painter);
}

void DeleteSaved(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    kxlibDeleteEntryDialog(painter.documentWindow);
}

void PrintDefinition(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    pzvLeaveTabOrder(painter);
    pzvPrintDefinition(painter);
}

// The preview prints its rows, when it is the active view.
void Print(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command) {
    IKX_Publisher& publisher = pzvPublisherOf(painter);
    if (pzvAsk(publisher, PZVE_ROWS35032, command.command))
        publisher.Publish(nullptr, PZVE_COMMAND, reinterpret_cast<WPARAM>(&command), 0);
    else
        PrintDefinition(painter, command);
}

constexpr PZV_COMMAND kCommands[] = {
    {IDM_SAVE, {"&Save", 'S', kCtrl}, Save},
    {IDM_SAVE_REPORT, "", Save},  // the report painter's
    {IDM_SAVE_AS, "Save &As...", SaveAs, CanSaveAs, kDialog},
    {IDM_SAVE_REPORT_AS, "", SaveAs, CanSaveAs},  // the report painter's
    {IDM_SAVE_ALL, "Save Al&l", Save},            // the host lets each document do it
    {IDM_OPEN_FILE, "Open File...", OpenFile, Always, kDialog},
    {IDM_OPEN_EXISTING, {"", "Open an existing Zevoform"}, OpenExisting, Always, kDialog},
    {IDM_OPEN_EXISTING_REPORT, {"", "Open an existing Report"}, OpenExisting, Always, kDialog},
    {IDM_SAVE_AS_FILE, "Save As File...", SaveCopy, CanSaveCopy, kDialog},
    {IDM_DELETE_SAVED, {"Dele&te Saved...", "Delete a saved report"}, DeleteSaved, Always, kDialog},
    {IDM_PRINT_DEFINITION, {"&Print Definition...", 'P', kCtrl}, Print, kWhenLoaded, kDialog},
    {IDM_PRINT_REPORT_DEFINITION, {"", "Print Report definition"}, PrintDefinition},  // the report painter's
};

}  // namespace

std::span<const PZV_COMMAND> commands::file() {
    return kCommands;
}
