// Opens an object, changes one of its controls and saves it, for growing objects: the times for each control
// should stay the same. Writing the text alone stands beside QDomDocument, which writes the same object as
// XML.
#include <malloc.h>

#include <QDomDocument>
#include <algorithm>
#include <chrono>
#include <cstdio>
#include <fstream>
#include <functional>

#include "engine/source/writer.h"
#include "generate/save.h"
#include "generate/xml.h"
#include "painter/editing/edit.h"
#include "painter/frame/entry.h"
#include "painter/load/painter_record.h"
#include "painter/load/rebuild.h"
#include "painter/parts/design.h"
#include "resources/resources.h"
#include "win32/system.h"

namespace {

double Best(const std::function<void()>& work) {
    constexpr int kRuns = 7;
    double best = 1e9;
    for (int run = 0; run < kRuns; ++run) {
        const auto start = std::chrono::steady_clock::now();
        work();
        const auto end = std::chrono::steady_clock::now();
        best = std::min(best, std::chrono::duration<double, std::milli>(end - start).count());
    }
    return best;
}

std::string SourceWith(int controls) {
    std::string source =
        "release 9;\nzevoform(units=1 processing=0)\nheader(height=0)\nsummary(height=0)\nfooter(height=0)\n"
        "detail(height=20100)\ntable(column=(type=char(20) name=name dbname=\"name\"))\n";
    for (int i = 0; i < controls; ++i)
        source += "text(band=detail alignment=\"0\" text=\"Text " + std::to_string(i) +
                  "\" border=\"0\" color=\"0\" x=\"" + std::to_string(i % 10 * 100) + "\" y=\"" +
                  std::to_string(i / 10 * 20) + "\" height=\"18\" width=\"96\" name=t_" + std::to_string(i) +
                  " visible=\"1\" font.face=\"Arial\" font.height=\"-9\" font.weight=\"400\""
                  " font.family=\"2\" font.pitch=\"2\" font.charset=\"0\" background.mode=\"1\")\n";
    return source;
}

void ChangeOne(PZV_PAINTER& painter) {
    static int changes = 0;
    pzvEditControls(
        painter, PZVSTEP_CHANGE, {painter.controls.begin()->second.get()},
        [](PZV_SAVEDCONTROL& control) { control.set("text", "Changed " + std::to_string(++changes)); });
}

}  // namespace

int main(int argc, char** argv) {
    // Freed memory stays with the program: fetching its pages anew would outweigh the work.
    mallopt(M_TRIM_THRESHOLD, 1 << 30);
    mallopt(M_MMAP_THRESHOLD, 1 << 30);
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
    for (const int controls : {100, 1000, 10000}) {
        std::ofstream(path) << SourceWith(controls);
        const double open = Best([&] { pzvOpenFile(painter, path); });
        const double change = Best([&] { ChangeOne(painter); });
        const double save = Best([&] {
            ChangeOne(painter);
            if (!pzvSaveToFile(painter, false)) std::abort();
        });
        const double write = Best([&] { zve::writeObject(pzvWrittenObject(painter)->object); });
        QDomDocument document;
        if (!document.setContent(QByteArray::fromStdString(pzvWriteXml(pzvWrittenObject(painter)->object))))
            std::abort();
        const double xml = Best([&] { document.toByteArray(); });
        std::printf("%9d %10.2f %10.2f %10.2f %10.2f %10.2f %10.2f %8.2f\n", controls, open, change, save,
                    (open + change + save) * 1000 / controls, write, xml, write / xml);
    }
    record.reset();
    DestroyWindow(design);
    kxsysEndFrame();
}
