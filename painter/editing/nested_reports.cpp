#include "painter/editing/nested_reports.h"

#include <algorithm>
#include <filesystem>

#include "dialogs/datasource/report_choice.h"
#include "engine/iterator/lists.h"
#include "engine/property/letter_case.h"
#include "painter/editing/edit.h"
#include "painter/object/shown_objects.h"
#include "painter/object/titles.h"
#include "painter/parts/design.h"

namespace {

std::vector<PZV_CONTROL*> ReportsOf(const PZV_PAINTER& painter, const std::string& entry) {
    std::vector<PZV_CONTROL*> reports;
    for (const auto& [id, control] : painter.controls)
        if (control->kind == PZV_KIND::REPORT &&
            zve::sameName(pzvWithoutExtension(control->value("dataobject")), entry))
            reports.push_back(control.get());
    return reports;
}

// An object in a file of its own is no entry, and none can show it.
std::string EntryOf(const PZV_PAINTER& painter) {
    return painter.boundToFile || painter.heldByContainer ? std::string() : pzvObjectName(painter);
}

PZV_REPORTPLACE PlaceIn(const PZV_PAINTER& painter) {
    return {EntryOf(painter), painter.style() == PZV_STYLE::COMPOSITE, pzvLibrariesFor(painter)};
}

bool ShowsOthers(const PZV_PAINTER& painter) {
    return std::ranges::any_of(painter.controls, [](const auto& known) {
        const PZV_CONTROL& control = *known.second;
        return control.kind == PZV_KIND::REPORT || !control.value("ddzv.name").empty();
    });
}

// Those that show it themselves get the width and take the arguments that it has by now.
void RefitReports(PZV_PAINTER& painter, const std::string& entry, const std::string& library) {
    const std::vector<PZV_CONTROL*> reports = ReportsOf(painter, entry);
    if (reports.empty()) return;
    const PZV_COMPILED object(zveCreateFromLibrary(pzvLibrariesFor(painter), entry));
    // Another library may have one of that name, too.
    if (!object || !pzvIsSameLibrary(library, object->libraries.front())) return;
    const PZV_ARGLIST arguments = zveGetObjectHeader(object.get()).arguments;
    const int width = pzvWidthAsReport(*object);
    pzvEditControls(painter, PZVSTEP_CHANGE, reports, [&](PZV_SAVEDCONTROL& report) {
        report.place.rect.right = report.place.rect.left + width;
        if (report.record.arguments == arguments) return;
        report.unset("nest_arguments");
        report.record.arguments = arguments;
    });
}

}  // namespace

std::string pzvNestedReportFault(const PZV_PAINTER& painter, const std::string& entry) {
    return pzvCheckNestedReport(entry, PlaceIn(painter));
}

std::optional<std::string> pzvSelectNestedReport(const PZV_PAINTER& painter) {
    return pzvSelectReportDialog(painter.designWindow, PlaceIn(painter), {}, pzvCheckNestedReport);
}

std::optional<std::string> pzvSelectReportName(const PZV_PAINTER& painter, HWND owner,
                                               const std::string& present) {
    return pzvSelectReportDialog(owner, PlaceIn(painter), present);
}

void pzvRefreshNestedReports(PZV_PAINTER& painter, const PZV_OPENREQUEST& saved) {
    constexpr unsigned kPainterWindows[] = {KXWINDOW_PAINTER, KXWINDOW_REPORTPAINTER};
    if (std::ranges::find(kPainterWindows, saved.windowKind) == std::end(kPainterWindows)) return;
    const std::string entry = pzvWithoutExtension(saved.entryName);
    if (!ShowsOthers(painter) || !pzvShowsEntry(*pzvWrittenObject(painter), saved.path, entry)) return;
    RefitReports(painter, entry, saved.path);
    // They show something else by now, also where the design itself stays the same.
    painter.previewRequest.reset();
    pzvPublisherOf(painter).Publish(nullptr, PZVE_PROPERTYCHANGE, 0, 0);
}

std::string pzvNestedValues(const std::vector<std::string>& expressions) {
    std::string list;
    for (const std::string& expression : expressions)
        list += (list.empty() ? "(" : ",") + zve::textList({expression});
    return list + ")";
}
