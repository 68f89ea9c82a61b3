#include "painter/load/new_object.h"

#include "engine/property/letter_case.h"
#include "host/commands.h"
#include "painter/editing/graph_data.h"
#include "painter/load/open_object.h"
#include "painter/object/preferences.h"
#include "painter/toolbars/toolbars.h"
#include "runtime/library/library.h"

namespace {

bool Create(PZV_PAINTER& painter, PZV_WIZARDREQUEST request) {
    return pzvGenerateNewObject(painter.app, painter.designWindow, request) &&
           pzvInstallNewObject(painter, request);
}

// What is posted runs when the painter is whole: a new one is still being opened.
void GoOn(const PZV_PAINTER& painter, bool hasGraphData) {
    const PZV_OBJECTDEF& made = *painter.object;
    const auto post = [&](unsigned command) { PostMessage(painter.documentWindow, WM_COMMAND, command, 0); };
    if (made.oleOnly)
        post(IDM_OLE_INSERT);
    else if (made.graphOnly && !hasGraphData)
        post(IDM_NEW_GRAPH_DATA);
    else if (pzvPreviewOnNew(painter))
        post(IDM_SHOW_WITH_DATA);
}

// What the one control of a graph or OLE object is to show.
void Complete(PZV_PAINTER& painter, const PZV_WIZARDREQUEST& request) {
    const PZV_OBJECTDEF& made = *painter.object;
    if (made.graphOnly) pzvApplyGraphData(painter, made.graphOnly, request);
    if (!made.oleOnly) return;
    PZV_SAVEDCONTROL held = pzvSaveControl(painter, *pzvControlOf(painter, made.oleOnly));
    held.set("target", request.oleTarget);
    held.set("groupby", request.oleGrouping);
    pzvPlaceControl(painter, held);
}

}  // namespace

bool pzvInstallNewObject(PZV_PAINTER& painter, const PZV_WIZARDREQUEST& request) {
    const PZV_COMPILED object(zveCompile(request.source));
    if (!object) return false;
    if (!request.question.empty()) object->object.need(zve::Section::TABLE).set("language", request.question);
    zveSetLibraryList(object.get(), kxvmLibListGet());
    pzvOpenCompiled(painter, object.get(), PZV_ORIGIN::CREATED);
    painter.connected.takeOver(request.connected);
    if (request.isComplete) Complete(painter, request);
    // An object that is one graph or OLE object is worked on at once.
    const PZV_OBJECTDEF& made = *painter.object;
    if (const HGOB alone = made.graphOnly ? made.graphOnly : made.oleOnly) {
        painter.current = alone;
        pzvShowControlAttributes(painter, alone);
    }
    GoOn(painter, request.isComplete);
    return true;
}

bool pzvPreviewOnNew(const PZV_PAINTER& painter) {
    return zve::sameName(kxsysProfileGetString(painter.app, PZV_PREFERENCES, "PreviewOnNew", "no"), "yes");
}

bool pzvCreateNewObjectFromSQL(PZV_PAINTER& painter, const std::string& select, PZV_NEWSTYLE kind) {
    return painter.app->transaction && Create(painter, {.kind = kind, .dataSource = select});
}

bool pzvCreateNewObjectFromDescription(PZV_PAINTER& painter, const std::vector<ZVE_NEWCOLUMN>& columns,
                                       PZV_NEWSTYLE kind) {
    return Create(painter, {.kind = kind, .columns = columns});
}
