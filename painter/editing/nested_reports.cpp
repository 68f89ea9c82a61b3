#include "painter/editing/nested_reports.h"

#include <algorithm>

#include "engine/property/letter_case.h"
#include "painter/object/compiled.h"
#include "painter/object/titles.h"
#include "runtime/library/library.h"

namespace {

bool TakeArguments(PZV_REPORTPART& report, const PZV_ARGLIST& arguments) {
    if (report.arguments == arguments) return false;
    report.arguments = arguments;
    report.nestedArguments.clear();
    return true;
}

// The report gets room for all that the entry shows.
bool TakeWidth(const PZV_PAINTER& painter, HGOB report, const ZVE_OBJECT* entry) {
    constexpr int kFrame = 8;
    RECT place;
    kxDrawGetGobRect(painter.surface, report, &place);
    const int right = place.left + kxDrawGetPXtoLX(painter.surface, zveGetObjectWidth(entry) + kFrame);
    if (right == place.right) return false;
    place.right = right;
    kxDrawSetReportRect(painter.surface, report, &place);
    return true;
}

}  // namespace

PZV_ARGLIST pzvArgumentsOfEntry(std::string_view entry) {
    const PZV_COMPILED object(zveCreateFromLibrary(kxvmLibListGet(), entry));
    return object ? zveGetObjectHeader(object.get()).arguments : PZV_ARGLIST{};
}

void pzvRefreshNestedReports(PZV_PAINTER& painter, const PZV_OPENREQUEST& saved) {
    constexpr unsigned kPainterWindows[] = {1006, 1034};
    if (std::ranges::find(kPainterWindows, saved.windowKind) == std::end(kPainterWindows)) return;
    const std::string entry = pzvWithoutExtension(saved.entryName);
    const PZV_COMPILED object(zveCreateFromLibrary(kxvmLibListGet(), entry));
    if (!object) return;
    const PZV_ARGLIST arguments = zveGetObjectHeader(object.get()).arguments;
    bool changed = false;
    for (const auto& [id, control] : painter.controls) {
        auto* report = control->is<PZV_REPORTPART>();
        if (!report || !zve::sameName(pzvWithoutExtension(report->objectName), entry)) continue;
        changed = TakeArguments(*report, arguments) || changed;
        changed = TakeWidth(painter, control->gob, object.get()) || changed;
    }
    if (changed) pzvDesignChanged(painter);
}
