#include "painter/load/open_object.h"

#include <utility>

#include "generate/save.h"
#include "painter/editing/clipboard.h"
#include "painter/editing/edit.h"
#include "painter/editing/rich_text_design.h"
#include "painter/load/client_area.h"
#include "painter/load/library_entries.h"
#include "painter/object/bands.h"
#include "painter/object/messages.h"
#include "painter/object/names.h"
#include "painter/object/shown_objects.h"
#include "painter/object/window_messages.h"
#include "painter/selection/selection.h"
#include "painter/toolbars/toolbars.h"
#include "resources/texts.h"
#include "runtime/library/library.h"
#include "scope/raised.h"

namespace {

unsigned OpeningText(const PZV_PAINTER& painter) {
    return painter.companionMode ? texts::kOpeningReport : texts::kOpeningZevoform;
}

void ClearSurface(PZV_PAINTER& painter) {
    pzvClearSelection(painter);
    pzvDetachCopiedControls(painter);
    // What they name is gone from here on.
    painter.undoStack->Clear();
    if (painter.object) painter.object->richText.reset();
    const HWND surface = painter.surface;
    kxDrawGobPurge(surface);
    kxDrawColumnDelete(surface, nullptr, false, nullptr);
    kxDrawSectionDelete(surface, nullptr);
    kxDrawLabel(surface, 0, 0, 0, 0, 0);  // it has no bars between its bands
    painter.controls.clear();
    painter.names.clear();
    painter.usedNumbers.clear();
    painter.object.reset();
    painter.selectedBand = nullptr;
    painter.contextBand = nullptr;
    painter.contextGroup = -1;
    painter.gesture.reset();
    SendMessage(surface, WM_HSCROLL, SB_TOP, 0);
    SendMessage(surface, WM_VSCROLL, SB_TOP, 0);
}

void ShowObject(PZV_PAINTER& painter, const ZVE_OBJECT* object) {
    painter.previewRequest.reset();
    const scope::Raised initializing(painter.initializing);
    SendMessage(painter.surface, WM_SETREDRAW, FALSE, 0);
    ClearSurface(painter);
    pzvLoadObject(painter, object);
    pzvListGroupsInMenus(painter);
    SendMessage(painter.surface, WM_SETREDRAW, TRUE, 0);
    pzvResizeSurface(painter, painter.clientWidth, painter.clientHeight,
                     painter.maximized ? SIZE_MAXIMIZED : SIZE_RESTORED);
    pzvResetNewControlDefaults(painter);
    pzvShowSelectionStatus(painter);
    InvalidateRect(painter.surface, nullptr, true);
    if (painter.rulers) InvalidateRect(painter.designWindow, nullptr, true);
}

void TellLoaded(PZV_PAINTER& painter) {
    const PZV_OBJECTNAMED named{{}, painter.objectName, &painter};
    SendMessage(painter.documentWindow, PZVM_OBJECTNAMED, 0, reinterpret_cast<LPARAM>(&named));
}

// Shows another object, for which nothing counts that was said or chosen for the one before.
void ShowOther(PZV_PAINTER& painter, const ZVE_OBJECT* object) {
    // What the host says of the first one is known before it is read.
    if (painter.object) {
        painter.fileName.clear();
        painter.saveTarget.clear();
        painter.folder.clear();
        painter.saveAsRefused = false;
        painter.tool = PZV_KIND::POINTER;
        kxDrawZoom(painter.surface, 100);
        pzvForgetMissingObjects(painter.documentWindow);
    }
    ShowObject(painter, object);
}

void SetState(PZV_PAINTER& painter, bool isNew, bool modified) {
    painter.isNew = isNew;
    painter.modified = modified;
    if (!modified) painter.undoStack->MarkSaved();
}

// One that is stored under this name, as it was at that time.
void ShowStored(PZV_PAINTER& painter, const ZVE_OBJECT* object, const std::string& name, bool isFile,
                const PZV_STORED& stored) {
    ShowOther(painter, object);
    painter.objectName = name;
    painter.boundToFile = isFile;
    painter.stored = stored;
    SetState(painter, false, false);
    TellLoaded(painter);
}

// The host didn't say where it is to be saved.
bool HasNoPlace(const PZV_PAINTER& painter) {
    return painter.saveTarget.empty() && painter.fileName.empty();
}

}  // namespace

PZV_COMPILED pzvLoadLibraryEntry(const PZV_PAINTER& painter, const std::string& qualifiedName) {
    const auto name = kxvmLibSplitName(qualifiedName);
    // Also without the library: whoever asks the engine for the reason would hear of an earlier failure.
    PZV_COMPILED object(name ? zveCreateFromLibrary(std::span(&name->library, 1), name->entry)
                             : zveCreateFromLibrary({}, qualifiedName));
    if (object) {
        zveSetLibraryList(object.get(), pzvLibrariesFor(*object));
        return object;
    }
    const std::string failure = name ? pzvEntryFailure(name->library, name->entry) : std::string();
    if (!failure.empty()) MessageBox(painter.designWindow, failure, painter.title, MB_ICONHAND);
    return nullptr;
}

bool pzvOpenLibraryEntry(PZV_PAINTER& painter, const std::string& qualifiedName) {
    const PZV_WORKING working(painter, OpeningText(painter));
    const PZV_STORED stored = pzvStoredAs(qualifiedName, false);
    const PZV_COMPILED object = pzvLoadLibraryEntry(painter, qualifiedName);
    if (!object) return false;
    ShowStored(painter, object.get(), qualifiedName, false, stored);
    return true;
}

bool pzvOpenFile(PZV_PAINTER& painter, const std::string& path) {
    const PZV_WORKING working(painter, OpeningText(painter));
    const PZV_STORED stored = pzvStoredAs(path, true);
    const PZV_COMPILED object(zveCreateFromEntryName(path));
    if (!object) return false;
    zveSetLibraryList(object.get(), pzvLibrariesFor(*object));
    ShowStored(painter, object.get(), path, true, stored);
    return true;
}

void pzvOpenCompiled(PZV_PAINTER& painter, const ZVE_OBJECT* object, PZV_ORIGIN origin) {
    if (origin == PZV_ORIGIN::EDITED) {
        ShowObject(painter, object);
        painter.modified = true;
        return;
    }
    const PZV_WORKING working(painter, OpeningText(painter));
    const bool isCreated = origin == PZV_ORIGIN::CREATED;
    isCreated ? ShowOther(painter, object) : ShowObject(painter, object);
    SetState(painter, isCreated && HasNoPlace(painter), isCreated);
    TellLoaded(painter);
}

void pzvReplaceDesign(PZV_PAINTER& painter, const ZVE_OBJECT& object) {
    const HWND surface = painter.surface;
    pzvClearSelection(painter);
    pzvEdit(painter, PZVSTEP_CHANGE, pzvAllTargets(painter), [&] {
        SendMessage(surface, WM_SETREDRAW, FALSE, 0);
        PZV_FORMERCONTROLS former;
        for (const auto& [id, control] : painter.controls)
            if (!control->name.empty()) former.emplace(control->name, *control);
        while (!painter.controls.empty()) pzvDropControl(painter, painter.controls.begin()->first);
        kxDrawColumnDelete(surface, nullptr, false, nullptr);
        kxDrawSectionDelete(surface, nullptr);
        pzvLoadObject(painter, &object, std::move(former));
        SendMessage(surface, WM_SETREDRAW, TRUE, 0);
    });
    InvalidateRect(surface, nullptr, true);
}
