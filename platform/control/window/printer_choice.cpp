// Which printer or file a report goes to, when the person is asked for it, and what he is told when nothing
// was printed.
#include <algorithm>
#include <utility>

#include "control/dialogs/progress.h"
#include "control/window/control_window.h"
#include "engine/property/letter_case.h"
#include "scope/raised.h"

namespace control {
namespace {

constexpr long kStopped = -2;

std::string AskForPdf(HWND owner, const std::string& proposed) {
    OPENFILENAME request;
    request.hwndOwner = owner;
    request.lpstrTitle = "Print to File";
    request.lpstrFilter = "PDF (*.pdf)\t*.pdf\t";
    request.lpstrFile = proposed;
    request.Flags = OFN_OVERWRITEPROMPT;
    return GetSaveFileName(&request) ? request.lpstrFile : std::string();
}

bool IsFile(const std::string& printer) {
    constexpr std::string_view kEnding = ".pdf";
    return printer.size() >= kEnding.size() &&
           zve::sameName(printer.substr(printer.size() - kEnding.size()), kEnding) &&
           !std::ranges::count(GetPrinters(), printer);
}

// Pages are made for the paper that the object names, also those on the screen.
class PaperMeanwhile {
  public:
    PaperMeanwhile(ControlWindow& control, const DEVMODE& wanted)
        : control_(control), before_(control.printer()), isOther_(!isSame(before_, wanted)) {
        if (isOther_) control_.usePrinter(wanted);
    }
    ~PaperMeanwhile() {
        if (isOther_ && control_.window) control_.usePrinter(before_);
    }
    PaperMeanwhile(const PaperMeanwhile&) = delete;
    PaperMeanwhile& operator=(const PaperMeanwhile&) = delete;

  private:
    static bool isSame(const DEVMODE& one, const DEVMODE& other) {
        return one.dmPaperSize == other.dmPaperSize && one.dmOrientation == other.dmOrientation;
    }

    ControlWindow& control_;
    const DEVMODE before_;
    const bool isOther_;
};

bool IsThere(const std::string& printer) {
    return printer.empty() || IsFile(printer) || std::ranges::count(GetPrinters(), printer);
}

}  // namespace

std::string ControlWindow::documentName() const {
    const std::string name = GetWindowText(window);
    return name.empty() ? zveGetObjectSettings(report.object.get()).print.documentName : name;
}

// A file that the object itself names may be anybody's, and nobody has agreed to lose it.
std::string ControlWindow::takeNamedFile(PrintOrder& order) const {
    std::string& printer = order.printer.dmDeviceName;
    if (!order.file.empty()) return order.file == came_.file ? std::exchange(order.file, {}) : std::string();
    const bool isNamed = printer == came_.printer.dmDeviceName && IsFile(printer);
    return isNamed ? std::exchange(printer, {}) : std::string();
}

DEVMODE ControlWindow::printer() const {
    DEVMODE printer = OrderOf(*report.object).printer;
    printer.dmDuplex = sides_;
    return printer;
}

DEVMODE ControlWindow::usedPrinter() const {
    DEVMODE used = printer();
    const bool mayBeOther = zveGetObjectSettings(report.object.get()).print.canUseDefaultPrinter;
    if (mayBeOther && !IsThere(used.dmDeviceName)) used.dmDeviceName.clear();
    return used;
}

void ControlWindow::usePrinter(const DEVMODE& printer) {
    sides_ = printer.dmDuplex;
    const std::string modified = zveDescribe(window, "zevoform.syntax.modified");
    zveModify(window, AssignmentsFor(printer) + " zevoform.syntax.modified=" + modified);
}

long ControlWindow::print() {
    PrintOrder order = OrderOf(*report.object);
    order.printer = usedPrinter();
    return print(order);
}

long ControlWindow::print(PrintOrder order) {
    if (isBusy() || !fetchAll()) return -1;
    const ZVE_PRINTSETTINGS settings = zveGetObjectSettings(report.object.get()).print;
    const bool asks = settings.prompt && order.file.empty();
    if (asks && !ChoosePrinter(window, &order.printer)) return -1;
    if (!window) return -1;
    if (!asks) {
        const std::string named = takeNamedFile(order);
        if (!named.empty() && (order.file = AskForPdf(window, named)).empty()) return kStopped;
        if (!window) return kStopped;
    }
    // Without any printer the pages go into a file. Who names none has changed his mind.
    if (order.file.empty() && order.printer.dmDeviceName.empty() && GetDefaultPrinter().empty()) {
        order.file = AskForPdf(window, documentName());
        if (order.file.empty() || !window) return kStopped;
    }
    const PaperMeanwhile paper(*this, order.printer);
    return printPages(order);
}

long ControlWindow::printPages(const PrintOrder& order) {
    if (isBusy()) return -1;
    Printed printed = Printed::Failed;
    {
        const auto lasting = work.begin();
        Progress progress(window, "Printing", "Preparing the pages...");
        printed = Print(report, order, module_, [&](long page, long count) {
            return progress.goesOn([&] {
                const bool knows = page && count;
                return knows ? "Printing page " + std::to_string(page) + " of " + std::to_string(count)
                             : std::string();
            }) && window;
        });
    }
    repaint();  // pages that the printer didn't wait for are made on
    if (printed == Printed::Done) return 0;
    if (printed == Printed::Stopped) return kStopped;
    tell(printed == Printed::NoPrinter ? "There is no such printer."
         : printed == Printed::NoPages ? "The report has none of the pages that were asked for."
         : printed == Printed::TooLong
             ? "The document would have more than " + std::to_string(Pages::kMost) + " pages."
         : order.file.empty() ? "The document could not be printed."
                              : "The file \"" + order.file + "\" could not be written.");
    return -1;
}

}  // namespace control
