// Rebuilds the surface from objects of growing size, beside compiling them from their source.
#include <cstdio>
#include <string>

#include "painter/load/open_object.h"
#include "painter/load/painter_record.h"
#include "timing.h"

namespace {

// Texts without names, columns and computed fields in turn, in rows of ten.
std::string SourceOf(int controls) {
    std::string source = "release 9;zevoform(units=1 )detail(height=" + std::to_string(controls * 2) +
                         " )table(column=(type=long name=amount dbname=\"amount\" ) unbound=\"yes\")";
    const std::string font = "font.face=\"Arial\" font.height=\"-9\" font.weight=\"400\" )";
    for (int i = 0; i < controls; ++i) {
        const std::string place = " x=\"" + std::to_string(i % 10 * 90) + "\" y=\"" +
                                  std::to_string(i / 10 * 20) +
                                  "\" width=\"80\" height=\"18\" color=\"0\" border=\"0\" ";
        const std::string number = std::to_string(i);
        if (i % 3 == 0)
            source += "text(band=detail text=\"Text " + number + "\"" + place + font;
        else if (i % 3 == 1)
            source += "column(band=detail id=1 edit.limit=0 name=amount_" + number + place + font;
        else
            source +=
                "compute(band=detail expression=\"amount + " + number + "\" name=c_" + number + place + font;
    }
    return source;
}

}  // namespace

int main(int argc, char** argv) {
    const Win32Session session(argc, argv);
    KXZVD_Init(nullptr);
    KX_APPRECORD app;
    RegisterClass({.lpfnWndProc = DefWindowProc, .lpszClassName = "painter_bench"});
    const HWND window = CreateWindowEx(0, "painter_bench", "", WS_POPUP | WS_VISIBLE, 0, 0, 1000, 700,
                                       nullptr, nullptr, nullptr, nullptr);
    auto painter = pzvCreatePainterRecord(&app, pzvCreateServices(&app), window, window);
    std::printf("%10s %12s %12s %14s %8s\n", "controls", "compile ms", "rebuild ms", "us a control", "ratio");
    for (const int controls : Sizes({100, 1000, 10000})) {
        const std::string source = SourceOf(controls);
        const double compile = BestOf(5, [&] { const PZV_COMPILED object(zveCompile(source)); });
        const PZV_COMPILED object(zveCompile(source));
        if (!object) return 1;
        const double rebuild = BestOf(5, [&] {
            pzvOpenCompiled(*painter, object.get(), PZV_ORIGIN::EDITED);
            PumpMessages();
        });
        std::printf("%10d %12.2f %12.2f %14.2f %8.1f\n", controls, compile, rebuild,
                    rebuild * 1000 / controls, rebuild / compile);
    }
    painter.reset();
    DestroyWindow(window);
}
