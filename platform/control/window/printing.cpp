#include <filesystem>
#include <fstream>

#include "control/output/html.h"
#include "control/output/print.h"
#include "control/window/control_window.h"

namespace control {
namespace {

constexpr int kProgress = 100;
constexpr DialogControl kProgressControls[] = {
    dialog::label("Preparing the pages...", kProgress).at(0, 0).size(40)};
constexpr DialogControl kProgressButtons[] = {dialog::cancel()};
constexpr DialogTemplate kProgressDialog{"Printing", kProgressControls, kProgressButtons};

std::intptr_t progressProcedure(HWND dialog, UINT message, WPARAM wParam, LPARAM) {
    if (message == WM_INITDIALOG) return 1;
    if (message != WM_COMMAND || LOWORD(wParam) != IDCANCEL) return 0;
    return DestroyWindow(dialog);
}

const char* reasonOf(Printed printed) {
    return printed == Printed::NoPrinter ? "There is no such printer." : "The document could not be printed.";
}

}  // namespace

long ControlWindow::print() {
    if (printing_ || retrieving_) return -1;
    PrintOrder order = OrderOf(*report.object);
    const bool asks = zveGetObjectSettings(report.object.get()).print.prompt && order.file.empty();
    if (asks && !ChoosePrinter(window, &order.printer)) return -1;
    if (!window) return -1;
    printing_ = true;
    const HWND progress = CreateDialogIndirectParam(module_, kProgressDialog, window, progressProcedure, 0);
    DWORD last = 0;
    const Printed printed = Print(report, order, module_, [&](long page, long count) {
        constexpr DWORD kPatience = 50;
        if (GetTickCount() - last < kPatience) return window && IsWindow(progress);
        if (page && count)
            SetDlgItemText(progress, kProgress,
                           "Printing page " + std::to_string(page) + " of " + std::to_string(count));
        PumpMessages();
        last = GetTickCount();
        return window && IsWindow(progress);
    });
    printing_ = false;
    DestroyWindow(progress);
    if (printed == Printed::Done) return 0;
    if (printed != Printed::Stopped) tell(reasonOf(printed));
    return -1;
}

// The file appears only when it is whole.
long ControlWindow::saveHtml(const std::string& path) {
    const std::string part = path + ".part";
    std::ofstream file(part, std::ios::binary);
    const HDC dc = GetDC(nullptr);
    WriteHtml(file, report, dc);
    ReleaseDC(nullptr, dc);
    file.close();
    std::error_code error;
    if (file) std::filesystem::rename(part, path, error);
    if (file && !error) return 0;
    std::filesystem::remove(part, error);
    tell("The file " + path + " could not be written.");
    return -1;
}

}  // namespace control
