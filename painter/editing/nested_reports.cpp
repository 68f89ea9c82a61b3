#include "painter/editing/nested_reports.h"

#include <algorithm>

#include "engine/property/letter_case.h"
#include "painter/object/compiled.h"
#include "painter/object/titles.h"
#include "runtime/library/library.h"

PZV_ARGLIST pzvArgumentsOfEntry(std::string_view entry) {
    const PZV_COMPILED object(zveCreateFromLibrary(kxvmLibListGet(), entry));
    return object ? zveGetObjectHeader(object.get()).arguments : PZV_ARGLIST{};
}

void pzvRefreshNestedReports(PZV_PAINTER& painter, const PZV_OPENREQUEST& saved) {
    constexpr unsigned kPainterWindows[] = {1006, 1034};
    if (std::ranges::find(kPainterWindows, saved.windowKind) == std::end(kPainterWindows)) return;
    const std::string entry = pzvWithoutExtension(saved.entryName);
    const PZV_ARGLIST arguments = pzvArgumentsOfEntry(entry);
    bool changed = false;
    for (const auto& [id, control] : painter.controls) {
        auto* report = control->is<PZV_REPORTPART>();
        if (!report || !zve::sameName(pzvWithoutExtension(report->objectName), entry)) continue;
        if (report->arguments == arguments) continue;
        report->arguments = arguments;
        report->nestedArguments.clear();
        changed = true;
    }
    if (changed) pzvDesignChanged(painter);
}
