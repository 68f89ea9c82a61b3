#include "engine/property/letter_case.h"
#include "generate/save.h"
#include "painter/object/events.h"
#include "painter/object/messages.h"
#include "painter/object/titles.h"
#include "resources/texts.h"

bool pzvHasChanges(const PZV_PAINTER& painter) {
    return painter.object && (painter.modified || painter.isNew || !painter.undoStack->IsSaved());
}

namespace {

// The end tells long paths apart.
std::string ShownName(const std::string& name) {
    constexpr std::size_t kMost = 80;
    if (name.size() < kMost) return name;
    std::size_t begin = name.size() - kMost;
    while (zve::continuesCharacter(name[begin])) ++begin;
    return "..." + name.substr(begin);
}

}  // namespace

bool pzvPromptSave(PZV_PAINTER& painter) {
    // Views settle changes of their own first.
    if (pzvAsk(*painter.registry->QueryService<IKX_Publisher>(), PZVE_QUERYSAVE)) return false;
    if (!pzvHasChanges(painter)) return true;
    // Whose document it is decides; only when that doesn't keep the changes the person is asked.
    const HWND document = painter.documentWindow;
    if (painter.heldByContainer && pzvSaveInPlace(painter)) return true;
    if (!pzvPainterOf(document)) return false;  // it closed the painter instead
    const std::string name = painter.isNew ? pzvUntitledName() : ShownName(painter.objectName);
    const int answer = pzvMessageFromId(painter, painter.documentWindow, MB_YESNOCANCEL | MB_ICONQUESTION,
                                        texts::kSaveChanges, {name});
    if (answer != IDYES) return answer == IDNO;
    return pzvSaveInPlace(painter) && !pzvHasChanges(painter);
}
