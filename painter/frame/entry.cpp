#include "painter/frame/entry.h"

#include <algorithm>
#include <filesystem>
#include <fstream>

#include "control/control.h"
#include "host/library_dialogs.h"
#include "painter/editing/graph_data.h"
#include "painter/frame/frame.h"
#include "painter/load/ask_new_object.h"
#include "painter/load/library_entries.h"
#include "painter/object/messages.h"
#include "painter/object/shown_objects.h"
#include "painter/object/titles.h"
#include "painter/object/window_messages.h"
#include "painter/parts/design.h"
#include "resources/resources.h"
#include "resources/texts.h"
#include "runtime/library/library.h"
#include "surface/objects.h"

namespace {

bool CanRead(const std::string& path) {
    std::error_code error;
    return std::filesystem::is_regular_file(path, error) && std::ifstream(path).good();
}

// Objects of other kinds may be open more than once.
HWND FindHolder(KX_APPRECORD* app, const PZV_OPENREQUEST& request) {
    constexpr unsigned kHeldOnce[] = {KXOBJECT_ENTRY, KXOBJECT_FILE, 7};
    if (std::ranges::find(kHeldOnce, request.objectKind) == std::end(kHeldOnce)) return nullptr;
    return reinterpret_cast<HWND>(
        kxsysSendToSheets(app, PZVM_QUERYHOLDS, 0, reinterpret_cast<LPARAM>(&request)));
}

bool NamesObject(const PZV_OPENREQUEST& request) {
    return !request.path.empty() || !request.entryName.empty() || request.objectKind == KXOBJECT_HELD;
}

// The host leaves it to the person which one it is to be.
HWND OpenChosen(unsigned openMode, PZV_OPENREQUEST request, KX_APPRECORD* app) {
    const auto chosen = kxlibSelectEntryDialog(app, app->frameWindow);
    if (!chosen) return nullptr;
    request.path = chosen->path;
    request.entryName = pzvWithoutExtension(chosen->entryName);
    if (request.entryName.empty()) request.objectKind = KXOBJECT_FILE;
    const HWND document = PZV_Create(openMode, request, app);
    if (document)
        kxlibNoteRecentObject(request.entryName.empty() ? request.path
                                                        : kxvmLibJoinName(request.path, request.entryName));
    return document;
}

// The host may say under which name it is to be saved, and that it is a report.
HWND OpenNew(const std::shared_ptr<const PZV_WIZARDREQUEST>& newObject, KX_APPRECORD* app, bool asReport,
             const std::string& arguments) {
    if (!newObject) return nullptr;
    const PZV_OPENREQUEST request{
        {}, {}, KXOBJECT_NEW, arguments, asReport ? KXWINDOW_REPORTPAINTER : KXWINDOW_PAINTER};
    return std::make_shared<CKXWS_ZevoformPainter>(app, request, asReport, newObject)->open();
}

}  // namespace

void PZV_Startup() {
    KXZVD_Init(zvResources());
    zveInitControls(zvResources());
    kxDrawSetGraphDialogs(pzvAskGraphDefinition, pzvAskGraph3DView);
    ReadLibrariesForEngine();
}

HWND PZV_Create(unsigned openMode, const PZV_OPENREQUEST& request, KX_APPRECORD* app) {
    const bool asReport = openMode == PZV_REPORTMODE;
    if (request.objectKind == KXOBJECT_NEW)
        return OpenNew(pzvAskNewObject(app), app, asReport, request.arguments);
    if (!NamesObject(request)) return OpenChosen(openMode, request, app);
    if (!request.path.empty() && !CanRead(request.path)) {
        const std::string arguments[] = {request.path};
        kxsysMessageBoxById(app, app->frameWindow, LoadString(zvResources(), texts::kTitle), MB_ICONHAND,
                            zvResources(), texts::kCannotOpenLibrary, arguments);
        return nullptr;
    }
    PZV_OPENREQUEST inWindow = request;
    inWindow.windowKind = asReport ? KXWINDOW_REPORTPAINTER : KXWINDOW_PAINTER;
    if (const HWND holder = FindHolder(app, inWindow)) return holder;
    const bool isInLibrary = !request.path.empty() && !request.entryName.empty();
    const std::string failure =
        isInLibrary ? pzvEntryFailure(request.path, pzvWithoutExtension(request.entryName)) : std::string();
    if (!failure.empty()) {
        MessageBox(app->frameWindow, failure, LoadString(zvResources(), texts::kTitle), MB_ICONHAND);
        return nullptr;
    }
    const HWND document = std::make_shared<CKXWS_ZevoformPainter>(app, inWindow, asReport)->open();
    if (const PZV_PAINTER* opened = pzvPainterOf(document))
        pzvTellMissingObjects(document, opened->title, *pzvWrittenObject(*opened),
                              pzvNotStoredIn(opened->objectName, opened->boundToFile));
    return IsWindow(document) ? document : nullptr;
}

HWND OpenPainterForRequest(const std::shared_ptr<const PZV_WIZARDREQUEST>& newObject, KX_APPRECORD* app) {
    return OpenNew(newObject, app, false, {});
}
