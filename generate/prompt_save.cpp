#include "generate/save.h"
#include "painter/object/events.h"
#include "painter/object/messages.h"

bool pzvHasChanges(const PZV_PAINTER& painter) {
    return painter.object && (painter.modified || painter.isNew || !painter.undoStack->IsSaved());
}

bool pzvPromptSave(PZV_PAINTER& painter) {
    // Views settle changes of their own first.
    if (pzvAsk(*painter.registry->QueryService<IKX_Publisher>(), PZVE_QUERYSAVE)) return false;
    if (!pzvHasChanges(painter)) return true;
    const std::string& name = painter.isNew ? painter.untitledText : painter.objectName;
    const int answer =
        pzvMessageFromId(painter, painter.documentWindow, MB_YESNOCANCEL | MB_ICONQUESTION, 3790, {name});
    if (answer != IDYES) return answer == IDNO;
    return pzvSave(painter, false) && !pzvHasChanges(painter);
}
