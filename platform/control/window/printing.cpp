#include "control/window/printing.h"

#include <algorithm>
#include <utility>

#include "control/dialogs/progress.h"
#include "control/layout/filled_rows.h"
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
        : control_(control), before_(control.printing.printer()), isOther_(!isSame(before_, wanted)) {
        if (isOther_) control_.printing.usePrinter(wanted);
    }
    ~PaperMeanwhile() {
        if (isOther_ && control_.window) control_.printing.usePrinter(before_);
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

Printing::Printing(ControlWindow& control, HINSTANCE module, const ZVE_OBJECT& design)
    : control_(control), module_(module), designed_(OrderOf(design)) {}

void Printing::followDesign(const ZVE_OBJECT& design) {
    designed_ = OrderOf(design);
}

// A file that the object itself names may be anybody's, and nobody has agreed to lose it.
std::string Printing::releaseFileName(PrintOrder& order) const {
    std::string& printer = order.printer.dmDeviceName;
    if (!order.file.empty())
        return order.file == designed_.file ? std::exchange(order.file, {}) : std::string();
    const bool isNamed = printer == designed_.printer.dmDeviceName && IsFile(printer);
    return isNamed ? std::exchange(printer, {}) : std::string();
}

DEVMODE Printing::printer() const {
    DEVMODE printer = OrderOf(*control_.report.object).printer;
    printer.dmDuplex = sides_;
    return printer;
}

DEVMODE Printing::usedPrinter() const {
    DEVMODE used = printer();
    const bool mayBeOther = zveGetObjectSettings(control_.report.object.get()).print.canUseDefaultPrinter;
    if (mayBeOther && !IsThere(used.dmDeviceName)) used.dmDeviceName.clear();
    return used;
}

void Printing::usePrinter(const DEVMODE& printer) {
    sides_ = printer.dmDuplex;
    const std::string modified = zveDescribe(control_.window, "zevoform.syntax.modified");
    zveModify(control_.window, AssignmentsFor(printer) + " zevoform.syntax.modified=" + modified);
}

long Printing::print() {
    PrintOrder order = OrderOf(*control_.report.object);
    order.printer = usedPrinter();
    return print(order);
}

long Printing::print(PrintOrder order) {
    if (control_.isBusy() || !control_.fetchAll()) return -1;
    const ZVE_PRINTSETTINGS settings = zveGetObjectSettings(control_.report.object.get()).print;
    const bool asks = settings.prompt && order.file.empty();
    if (asks && !ChoosePrinter(control_.window, &order.printer)) return -1;
    if (!control_.window) return -1;
    if (!asks) {
        const std::string named = releaseFileName(order);
        if (!named.empty() && (order.file = AskForPdf(control_.window, named)).empty()) return kStopped;
        if (!control_.window) return kStopped;
    }
    // Without any printer the pages go into a file. Who names none has changed his mind.
    if (order.file.empty() && order.printer.dmDeviceName.empty() && GetDefaultPrinter().empty()) {
        order.file = AskForPdf(control_.window, control_.fileName());
        if (order.file.empty() || !control_.window) return kStopped;
    }
    const PaperMeanwhile paper(control_, order.printer);
    return printAsOrdered(order);
}

long Printing::printAsOrdered(PrintOrder order) {
    if (control_.isBusy()) return -1;
    order.title = control_.title();
    Printed printed = Printed::Failed;
    {
        const auto lasting = control_.work.begin();
        Progress progress(control_.window, "Printing", "Preparing the pages...");
        const FilledRows rows(control_.report.placement);
        printed = Print(control_.report, order, module_, [&](long page, long count) {
            return progress.goesOn([&] {
                const bool knows = page && count;
                return knows ? "Printing page " + std::to_string(page) + " of " + std::to_string(count)
                             : std::string();
            }) && control_.window;
        });
    }
    control_.repaint();  // pages that the printer didn't wait for are made on
    if (printed == Printed::Done) {
        if (const std::string behind = control_.textsBehind(); !behind.empty()) control_.tell(behind);
        return 0;
    }
    if (printed == Printed::Stopped) return kStopped;
    control_.tell(printed == Printed::NoPrinter ? "There is no such printer."
                  : printed == Printed::NoPages ? "The report has none of the pages that were asked for."
                  : printed == Printed::TooLong
                      ? "The document would have more than " + std::to_string(Pages::kMost) + " pages."
                  : order.file.empty() ? "The document could not be printed."
                                       : "The file \"" + order.file + "\" could not be written.");
    return -1;
}

}  // namespace control
