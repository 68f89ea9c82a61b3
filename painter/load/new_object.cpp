#include "painter/load/new_object.h"

#include "painter/load/rebuild.h"
#include "painter/toolbars/toolbars.h"
#include "runtime/library/library.h"

namespace {

bool Create(PZV_PAINTER& painter, PZV_WIZARDREQUEST request) {
    return pzvGenerateNewObject(painter.app, painter.designWindow, request) &&
           pzvInstallNewObject(painter, request);
}

}  // namespace

bool pzvInstallNewObject(PZV_PAINTER& painter, const PZV_WIZARDREQUEST& request) {
    const PZV_COMPILED object(zveCompile(request.source));
    if (!object) return false;
    if (!request.question.empty()) object->object.need(zve::Section::TABLE).set("language", request.question);
    zveSetLibraryList(object.get(), kxvmLibListGet());
    pzvOpenCompiled(painter, object.get(), PZV_ORIGIN::CREATED);
    painter.connectedHere = painter.connectedHere || request.connectedHere;
    // An object that is one graph or OLE object is worked on at once.
    const PZV_OBJECTDEF& made = *painter.object;
    if (const HGOB alone = made.graphOnly ? made.graphOnly : made.oleOnly) {
        painter.current = alone;
        pzvShowControlAttributes(painter, alone);
    }
    return true;
}

bool pzvCreateNewObjectFromSQL(PZV_PAINTER& painter, const std::string& select, PZV_NEWSTYLE kind) {
    return Create(painter, {.kind = kind, .dataSource = select});
}

bool pzvCreateNewObjectFromDescription(PZV_PAINTER& painter, const std::vector<ZVE_NEWCOLUMN>& columns,
                                       PZV_NEWSTYLE kind) {
    return Create(painter, {.kind = kind, .columns = columns});
}
