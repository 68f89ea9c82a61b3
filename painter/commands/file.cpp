#include "generate/save.h"
#include "painter/commands/subjects.h"
#include "painter/editing/tab_order.h"
#include "painter/load/rebuild.h"
#include "painter/object/messages.h"

namespace {

using namespace commands;
using enum PZV_STYLE;

bool Always(Painter) {
    return true;
}
bool CanSaveAs(Painter painter) {
    return painter.object && !painter.saveAsRefused;
}

void OpenFile(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    pzvLeaveTabOrder(painter);
    if (!pzvPromptSave(painter)) return;
    OPENFILENAME request;
    request.hwndOwner = painter.documentWindow;
    request.lpstrFilter = "Source File (*.srz)\t*.srz\tReport (*.qrf)\t*.qrf\t";
    request.Flags = OFN_FILEMUSTEXIST;
    if (!GetOpenFileName(&request)) return;
    if (!pzvOpenFile(painter, request.lpstrFile)) {
        MessageBox(painter.documentWindow, pzvOpenFailure(request.lpstrFile), painter.title,
                   MB_ICONEXCLAMATION);
        return;
    }
    pzvPublisherOf(painter).Publish(nullptr, PZVE_STYLECHANGE, 0, 0);
}

constexpr PZV_COMMAND kCommands[] = {
    {1452},                      // Save
    {2308},                      // Save Report
    {3009, nullptr, CanSaveAs},  // Save As
    {3121, nullptr, CanSaveAs},  // Save Report As
    {167},                       // Save All, by the host with the command of each document
    {3139, OpenFile, Always},    // Open File
    {3140},                      // Save As File
    {20007},                     // Save Rows As
    {20028, nullptr, nullptr, pzvStyles({COMPOSITE, OLE})},  // HTML Preview
    {1438},                                                  // Print Definition
    {3122},                                                  // likewise
};

}  // namespace

std::span<const PZV_COMMAND> commands::file() {
    return kCommands;
}
