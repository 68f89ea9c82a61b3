#include "painter/commands/options.h"

#include "dialogs/presentation/generation_options.h"
#include "dialogs/presentation/name_prefixes.h"
#include "painter/load/client_area.h"
#include "painter/load/painter_record.h"
#include "painter/toolbars/toolbars.h"
#include "resources/texts.h"

namespace {

// Of the styles that the page offers, the one that is most like the object's.
int LookOf(PZV_STYLE style) {
    enum Look { kCrosstab, kForm, kGrid, kGroup, kLabel };
    switch (style) {
        case PZV_STYLE::CROSSTAB:
            return kCrosstab;
        case PZV_STYLE::GRID:
            return kGrid;
        case PZV_STYLE::LABEL:
            return kLabel;
        default:
            return kForm;
    }
}

}  // namespace

PZV_GRIDOPTIONS pzvGridOptionsOf(const PZV_PAINTER& painter) {
    return {
        .x = kxDrawGetGridX(painter.surface),
        .y = kxDrawGetGridY(painter.surface),
        .isShown = kxDrawGetGridShow(painter.surface),
        .snaps = kxDrawGetGridSnap(painter.surface),
        .rulers = painter.rulers,
        .outlines = kxDrawOutlineState(painter.surface),
        .retrievesOnPreview = pzvReadGridOptions(painter.app).retrievesOnPreview,
    };
}

bool pzvInvokeGridUpdate(PZV_PAINTER& painter, const PZV_GRIDOPTIONS& options) {
    pzvUseGridOptions(painter.surface, options);
    pzvWriteGridOptions(painter.app, options);
    if (painter.rulers == options.rulers) return true;
    painter.rulers = options.rulers;
    pzvResizeSurface(painter, painter.clientWidth, painter.clientHeight,
                     painter.maximized ? SIZE_MAXIMIZED : SIZE_RESTORED);
    InvalidateRect(painter.designWindow, nullptr, true);
    return true;
}

void pzvOptionsCommand(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    PZV_SHEET<PZV_GRIDOPTIONS> grid{.record = pzvGridOptionsOf(painter), .apply = [&](const auto& options) {
                                        return pzvInvokeGridUpdate(painter, options);
                                    }};
    PZV_SHEET<PZV_GENOPTIONS> generation{.record = pzvReadGenerationOptions(LookOf(painter.style())),
                                         .apply = pzvInvokeGenOptionsUpdate};
    PZV_SHEET<PZV_PREFIXES> prefixes{.record = pzvReadNamePrefixes(), .apply = [](const auto& options) {
                                         pzvWriteNamePrefixes(options);
                                         return true;
                                     }};
    const auto text = [](unsigned id) { return LoadString(zvResources(), id); };
    const PROPSHEETPAGE pages[] = {
        forms::PageOf(PZV_GRIDPAGE, text(texts::kGeneralPage), PZV_PSXgridDlgProc, grid),
        forms::PageOf(PZV_GENERATIONPAGE, text(texts::kGenerationPage), PZV_PSXstylesDlgProc, generation),
        forms::PageOf(PZV_PREFIXPAGE, text(texts::kPrefixesPage), PZV_PSXprefixesDlgProc, prefixes),
    };
    PROPSHEETHEADER sheet;
    sheet.hwndParent = painter.designWindow;
    sheet.hInstance = zvResources();
    sheet.pszCaption = text(painter.companionMode ? texts::kReportOptionsSheet : texts::kOptionsSheet);
    sheet.ppsp = pages;
    PropertySheet(sheet);
}
