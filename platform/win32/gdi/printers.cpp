#include "win32/gdi/printers.h"

#include <QLibrary>
#include <QLocale>
#include <QPrintEngine>
#include <QPrinterInfo>
#include <QProcess>
#include <algorithm>

#include "win32/core/qt_values.h"

namespace win32 {
namespace {

constexpr int kLastStandardPaper = 41;
constexpr int kPdfResolution = 720;  // tenths of points are whole
constexpr const char* kTrayOption = "InputSlot";

QPrinterInfo InfoOf(std::string_view printer) {
    return printer.empty() ? QPrinterInfo::defaultPrinter() : QPrinterInfo::printerInfo(ToQString(printer));
}

QStringList TraysOf(const QPrinterInfo& printer) {
    if (printer.isNull()) return {};
    QProcess options;
    options.start("lpoptions", {"-p", printer.printerName(), "-l"});
    constexpr int kPatience = 2000;
    if (!options.waitForFinished(kPatience)) return {};
    return ReadTrays(QString::fromLocal8Bit(options.readAllStandardOutput()));
}

// They reach what Qt has no number for, such as all trays.
void AddSystemOption(QPrinter& printer, const QString& name, const QString& value) {
    constexpr auto kSystemOptions = static_cast<QPrintEngine::PrintEnginePropertyKey>(0xfe00);
    QStringList options = printer.printEngine()->property(kSystemOptions).toStringList();
    options << name << value;
    printer.printEngine()->setProperty(kSystemOptions, options);
}

QPrinter::DuplexMode DuplexOf(int mode) {
    if (mode == DMDUP_VERTICAL) return QPrinter::DuplexLongSide;
    return mode == DMDUP_HORIZONTAL ? QPrinter::DuplexShortSide : QPrinter::DuplexNone;
}

void Apply(const DEVMODE& settings, QPrinter& printer) {
    if (settings.dmPaperSize > 0) {
        const QPageSize::PageSizeId paper = QPageSize::id(settings.dmPaperSize);
        if (paper != QPageSize::Custom) printer.setPageSize(QPageSize(paper));
    }
    if (settings.dmOrientation > 0)
        printer.setPageOrientation(settings.dmOrientation == DMORIENT_LANDSCAPE ? QPageLayout::Landscape
                                                                                : QPageLayout::Portrait);
    if (settings.dmPrintQuality > 0) printer.setResolution(settings.dmPrintQuality);
    if (settings.dmDuplex > 0) printer.setDuplex(DuplexOf(settings.dmDuplex));
    printer.setCopyCount(std::max(settings.dmCopies, 1));
    printer.setCollateCopies(settings.dmCollate);
}

}  // namespace

bool IsPdfFile(std::string_view printer) {
    return ToQString(printer).endsWith(".pdf", Qt::CaseInsensitive);
}

QStringList ReadTrays(const QString& options) {
    for (const QString& line : options.split('\n')) {
        if (!line.startsWith(kTrayOption)) continue;
        QStringList trays = line.mid(line.indexOf(':') + 1).split(' ', Qt::SkipEmptyParts);
        for (QString& tray : trays)
            if (tray.startsWith('*')) tray.remove(0, 1);
        return trays;
    }
    return {};
}

std::vector<PRINTERCHOICE> SourcesOf(const QStringList& trays) {
    constexpr std::pair<const char*, int> kKnown[] = {
        {"Upper", 1},          {"Lower", 2},    {"Middle", 3},         {"Manual", 4},
        {"ManualFeed", 4},     {"Envelope", 5}, {"EnvelopeManual", 6}, {"Auto", 7},
        {"AutoSelect", 7},     {"Tractor", 8},  {"AnySmallFormat", 9}, {"AnyLargeFormat", 10},
        {"LargeCapacity", 11}, {"Cassette", 14}};
    constexpr int kFirstOwn = 256;  // of a printer's own trays, in its order
    std::vector<PRINTERCHOICE> sources;
    for (const QString& tray : trays) {
        const auto known = std::ranges::find_if(kKnown, [&](const auto& each) {
            return tray.compare(QLatin1String(each.first), Qt::CaseInsensitive) == 0;
        });
        const int own = kFirstOwn + static_cast<int>(sources.size());
        sources.push_back({known == std::end(kKnown) ? own : known->second, tray.toStdString()});
    }
    return sources;
}

std::unique_ptr<QPrinter> OpenPrinter(const DEVMODE& settings) {
    const QPrinterInfo info = InfoOf(settings.dmDeviceName);
    const bool isPdf = IsPdfFile(settings.dmDeviceName) || (settings.dmDeviceName.empty() && info.isNull());
    if (!isPdf && info.isNull()) return nullptr;
    auto printer = isPdf ? std::make_unique<QPrinter>(QPrinter::HighResolution)
                         : std::make_unique<QPrinter>(info, QPrinter::HighResolution);
    if (isPdf) {
        printer->setOutputFormat(QPrinter::PdfFormat);
        printer->setOutputFileName(ToQString(settings.dmDeviceName));
        printer->setResolution(kPdfResolution);
        printer->setPageSize(QPageSize(QPageSize::id(GetUsualPaper())));
    }
    Apply(settings, *printer);
    const double margin = settings.dmPdfMargin / 1000.0;
    if (isPdf) printer->setPageMargins({margin, margin, margin, margin}, QPageLayout::Inch);
    if (settings.dmDefaultSource > 0) {
        const std::vector<PRINTERCHOICE> sources = SourcesOf(TraysOf(info));
        const auto wanted = std::ranges::find(sources, settings.dmDefaultSource, &PRINTERCHOICE::code);
        if (wanted != sources.end())
            AddSystemOption(*printer, kTrayOption, QString::fromStdString(wanted->name));
    }
    return printer;
}

// No print system takes a job without copies.
void LetRefuse(QPrinter& printer) {
    AddSystemOption(printer, "copies", "0");
}

bool WasTaken() {
    constexpr int kFirstError = 0x400;
    const auto lastAnswer = reinterpret_cast<int (*)()>(QLibrary::resolve("cups", 2, "cupsLastError"));
    return !lastAnswer || lastAnswer() < kFirstError;
}

}  // namespace win32

using namespace win32;

std::vector<std::string> GetPrinters() {
    std::vector<std::string> printers;
    for (const QString& name : QPrinterInfo::availablePrinterNames()) printers.push_back(name.toStdString());
    return printers;
}

std::string GetDefaultPrinter() {
    return QPrinterInfo::defaultPrinterName().toStdString();
}

std::vector<PRINTERCHOICE> GetPrinterPapers(std::string_view printer) {
    std::vector<PRINTERCHOICE> papers;
    const auto add = [&](const QPageSize& size) {
        // Papers without a code can't be stored.
        if (size.windowsId() > 0) papers.push_back({size.windowsId(), size.name().toStdString()});
    };
    const QPrinterInfo info = InfoOf(printer);
    for (const QPageSize& size : info.supportedPageSizes()) add(size);
    if (info.isNull() && (printer.empty() || IsPdfFile(printer)))
        for (int code = 1; code <= kLastStandardPaper; ++code)
            if (const auto paper = QPageSize::id(code); paper != QPageSize::Custom) add(QPageSize(paper));
    std::ranges::sort(papers, {}, &PRINTERCHOICE::code);
    const auto repeated = std::ranges::unique(papers, {}, &PRINTERCHOICE::code);
    papers.erase(repeated.begin(), repeated.end());
    return papers;
}

int GetUsualPaper() {
    const bool usesLetter = QLocale().measurementSystem() == QLocale::ImperialUSSystem;
    return QPageSize(usesLetter ? QPageSize::Letter : QPageSize::A4).windowsId();
}

SIZE GetPaperSize(int paper) {
    const QPageSize::PageSizeId known = QPageSize::id(paper);
    if (paper <= 0 || known == QPageSize::Custom) return {};
    const QSizeF size = QPageSize::size(known, QPageSize::Inch) * 1000;
    return {qRound(size.width()), qRound(size.height())};
}

std::vector<PRINTERCHOICE> GetPrinterSources(std::string_view printer) {
    return SourcesOf(TraysOf(InfoOf(printer)));
}

bool CanPrintBothSides(std::string_view printer) {
    const QList<QPrinter::DuplexMode> modes = InfoOf(printer).supportedDuplexModes();
    return std::ranges::any_of(modes, [](QPrinter::DuplexMode mode) { return mode != QPrinter::DuplexNone; });
}
