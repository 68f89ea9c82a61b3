// From the call that opens an object to its first painted frame, for growing objects: the time for each
// control should stay the same. The peer only compiles the same source. Likewise to select all controls, one
// instead of them, and to save the object after a change.
#include <algorithm>
#include <cstdio>
#include <fstream>
#include <functional>
#include <string>

#include "engine/engine.h"
#include "many_texts.h"
#include "painter/frame/entry.h"
#include "painter/object/window_messages.h"
#include "resources/resources.h"
#include "timing.h"
#include "win32/system.h"

namespace {

constexpr int kRuns = 5;

struct Times {
    double open = 1e9;
    double selectAll = 1e9;
    double selectOne = 1e9;
    double save = 1e9;
};

void OpenAndClose(KX_APPRECORD* app, const std::string& path, Times& best) {
    constexpr WPARAM kSelectAll = 1268;
    constexpr WPARAM kSave = 1452;
    HWND document = nullptr;
    const auto keep = [](double& least, const std::function<void()>& work) {
        least = std::min(least, Milliseconds([&] {
                             work();
                             PumpMessages();
                         }));
    };
    keep(best.open, [&] { document = PZV_Create(0, {{}, path, KXOBJECT_FILE, {}, KXWINDOW_PAINTER}, app); });
    keep(best.selectAll, [&] { SendMessage(document, WM_COMMAND, kSelectAll, 0); });
    keep(best.selectOne, [] { SendMessage(GetFocus(), WM_KEYDOWN, VK_TAB, 0); });
    SendMessage(document, PZVM_OBJECTCHANGED, 0, 0);
    keep(best.save, [&] { SendMessage(document, WM_COMMAND, kSave, 0); });
    SendMessage(GetParent(document), WM_CLOSE, 0, 0);
    PumpMessages();
}

}  // namespace

int main(int argc, char** argv) {
    const Win32Session session(argc, argv);
    PZV_Startup();
    KX_APPRECORD* app = kxsysStartFrame(zvResources(), PZV_Create);
    PumpMessages();
    const std::string path = GetTempPath() + "bench.srz";
    // The frame's own work for its first document doesn't count.
    const std::string other = GetTempPath() + "other.srz";
    std::ofstream(other) << SourceWithTexts(1);
    PZV_Create(0, {{}, other, KXOBJECT_FILE, {}, KXWINDOW_PAINTER}, app);
    PumpMessages();
    std::printf("%9s %12s %12s %8s %16s %12s %12s %12s\n", "controls", "open ms", "compile ms", "ratio",
                "us per control", "all ms", "one ms", "save ms");
    for (const int controls : Sizes({10, 100, 1000, 10000})) {
        const std::string source = SourceWithTexts(controls);
        std::ofstream(path) << source;
        Times best;
        double compile = 1e9;
        for (int run = 0; run < kRuns; ++run) {
            OpenAndClose(app, path, best);
            compile = std::min(compile, Milliseconds([&] { zveDestroyObject(zveCompile(source)); }));
        }
        std::printf("%9d %12.1f %12.1f %8.1f %16.1f %12.1f %12.1f %12.1f\n", controls, best.open, compile,
                    best.open / compile, best.open * 1000 / controls, best.selectAll, best.selectOne,
                    best.save);
    }
    kxsysEndFrame();
}
