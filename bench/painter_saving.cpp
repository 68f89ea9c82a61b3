// Opens an object, changes one of its controls and saves it, for growing objects: the times for each control
// should stay the same. Writing the text alone stands beside QDomDocument, which writes the same object as
// XML.
#include <QDomDocument>
#include <cstdio>
#include <fstream>

#include "engine/source/writer.h"
#include "generate/save.h"
#include "generate/xml.h"
#include "many_texts.h"
#include "painter/editing/edit.h"
#include "painter/frame/entry.h"
#include "painter/load/open_object.h"
#include "painter/load/painter_record.h"
#include "painter/parts/design.h"
#include "resources/resources.h"
#include "timing.h"
#include "win32/system.h"

namespace {

void ChangeOne(PZV_PAINTER& painter) {
    static int changes = 0;
    pzvEditControls(
        painter, PZVSTEP_CHANGE, {painter.controls.begin()->second.get()},
        [](PZV_SAVEDCONTROL& control) { control.set("text", "Changed " + std::to_string(++changes)); });
}

}  // namespace

int main(int argc, char** argv) {
    KeepFreedMemory();
    const Win32Session session(argc, argv);
    PZV_Startup();
    KX_APPRECORD* app = kxsysStartFrame(zvResources(), PZV_Create);
    RegisterClass({.lpfnWndProc = DefWindowProc, .lpszClassName = "bench_window"});
    const HWND design = CreateWindowEx(0, "bench_window", "", WS_POPUP | WS_VISIBLE, 0, 0, 1000, 700, nullptr,
                                       nullptr, nullptr, nullptr);
    auto record = pzvCreatePainterRecord(app, pzvCreateServices(app), design, design);
    PZV_PAINTER& painter = *record;
    const std::string path = GetTempPath() + "saving.srz";

    std::printf("%9s %10s %10s %10s %10s %10s %10s %8s\n", "controls", "open ms", "change ms", "save ms",
                "us each", "write ms", "XML ms", "ratio");
    for (const int controls : Sizes({100, 1000, 10000})) {
        std::ofstream(path) << SourceWithTexts(controls);
        const double open = BestOf(7, [&] { pzvOpenFile(painter, path); });
        const double change = BestOf(7, [&] { ChangeOne(painter); });
        const double save = BestOf(7, [&] {
            ChangeOne(painter);
            if (!pzvSaveInPlace(painter)) std::abort();
        });
        const double write = BestOf(7, [&] { zve::writeObject(pzvWrittenObject(painter)->object); });
        QDomDocument document;
        if (!document.setContent(QByteArray::fromStdString(pzvWriteXml(pzvWrittenObject(painter)->object))))
            std::abort();
        const double xml = BestOf(7, [&] { document.toByteArray(); });
        std::printf("%9d %10.2f %10.2f %10.2f %10.2f %10.2f %10.2f %8.2f\n", controls, open, change, save,
                    (open + change + save) * 1000 / controls, write, xml, write / xml);
    }
    record.reset();
    DestroyWindow(design);
    kxsysEndFrame();
}
