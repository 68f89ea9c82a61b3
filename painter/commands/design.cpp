#include "dialogs/presentation/zoom.h"
#include "dialogs/rows/query_governor.h"
#include "painter/commands/options.h"
#include "painter/commands/subjects.h"
#include "painter/load/crosstab.h"
#include "painter/toolbars/toolbars.h"

namespace {

using namespace commands;
using enum PZV_STYLE;

void Zoom(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    pzvZoomDialog(painter.designWindow, painter.surface);
    InvalidateRect(painter.designWindow, nullptr, false);
    pzvShowSelectionStatus(painter);
}

void ChooseCustomColors(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    kxDrawColorDlg(painter.designWindow);
}

bool IsReportingTool(Painter painter) {
    return painter.companionMode;
}
void AskGovernor(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    pzvReportGovernorDlg(painter.designWindow, painter.app);
}

void DefineCrosstab(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    pzvCrosstabDialog(painter);
}

constexpr PZV_COMMAND kCommands[] = {
    {1274, nullptr, nullptr, kComposite},  // Data Source
    {20009, DefineCrosstab, nullptr, ~pzvStyles({CROSSTAB})},
    {3112, ChooseCustomColors, nullptr, kRichText},
    {1322, pzvOptionsCommand},
    {3106, AskGovernor, IsReportingTool},
    {20012, Zoom, nullptr, kRichText, nullptr, DESIGN},
};

}  // namespace

std::span<const PZV_COMMAND> commands::design() {
    return kCommands;
}
