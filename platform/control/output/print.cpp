#include "control/output/print.h"

#include <algorithm>
#include <charconv>

#include "control/layout/measuring.h"
#include "engine/source/scanner.h"
#include "win32/owned.h"

namespace control {

namespace {

// Objects call landscape 1 and portrait 2, printers the other way round.
int OtherOrientation(int orientation) {
    return orientation == DMORIENT_PORTRAIT || orientation == DMORIENT_LANDSCAPE ? 3 - orientation : 0;
}

}  // namespace

std::string AssignmentsFor(const DEVMODE& printer) {
    return "zevoform.print.printername=\"" + zveEscapeText(printer.dmDeviceName) +
           "\" zevoform.print.paper.size=" + std::to_string(printer.dmPaperSize) +
           " zevoform.print.paper.source=" + std::to_string(printer.dmDefaultSource) +
           " zevoform.print.orientation=" + std::to_string(OtherOrientation(printer.dmOrientation));
}

PrintOrder OrderOf(const ZVE_OBJECT& object) {
    const zve::Element& view = object.object.view;
    PrintOrder order;
    const ZVE_PRINTSETTINGS print = zveGetObjectSettings(&object).print;
    order.printer.dmDeviceName = print.printerName;
    order.printer.dmPaperSize = print.paperSize;
    order.printer.dmDefaultSource = print.paperSource;
    order.printer.dmOrientation = OtherOrientation(print.orientation);
    order.file = view.value("print.filename");
    order.pageRange = view.value("print.page.range");
    order.include =
        static_cast<PrintOrder::Include>(std::clamp(view.number("print.page.rangeinclude"), 0L, 2L));
    order.printer.dmCopies =
        static_cast<int>(std::clamp(view.number("print.copies"), 1L, long{PrintOrder::kMostCopies}));
    order.printer.dmCollate = print.collate;
    return order;
}

namespace {

struct PageSpan {
    long first = 1;
    long last = 1'000'000'000;
    bool isValid = true;
};

// "2", "8-10", "8-" and "-10"
PageSpan SpanOf(std::string_view part) {
    PageSpan span;
    const auto read = [&](std::string_view text, long& number) {
        text = zve::trimmed(text);
        const char* const end = text.data() + text.size();
        span.isValid &= text.empty() || std::from_chars(text.data(), end, number).ptr == end;
    };
    const std::size_t dash = part.find('-');
    read(part.substr(0, dash), span.first);
    if (dash == std::string_view::npos)
        span.last = span.first;
    else
        read(part.substr(dash + 1), span.last);
    span.isValid &= part.find_first_of("0123456789") != std::string_view::npos && span.first <= span.last;
    return span;
}

std::vector<PageSpan> SpansOf(std::string_view range) {
    std::vector<PageSpan> spans;
    while (!range.empty()) {
        const std::size_t end = std::min(range.find(','), range.size());
        const std::string_view part = zve::trimmed(range.substr(0, end));
        range.remove_prefix(std::min(end + 1, range.size()));
        if (!part.empty()) spans.push_back(SpanOf(part));
    }
    return spans;
}

}  // namespace

bool IsInRange(std::string_view range, long page) {
    if (range.find_first_of("0123456789") == std::string_view::npos) return true;
    return std::ranges::any_of(SpansOf(range),
                               [&](const PageSpan& span) { return page >= span.first && page <= span.last; });
}

}  // namespace control

bool zveIsPageRange(std::string_view range) {
    const std::vector<control::PageSpan> spans = control::SpansOf(range);
    return !spans.empty() && std::ranges::all_of(spans, &control::PageSpan::isValid);
}

namespace control {

void DrawPage(looks::Canvas& canvas, const PageContents& contents, bool buttons, Pictures& pictures) {
    const auto draw = [&](const std::vector<Placed>& placed, const RECT& area) {
        RECT clip{};
        IntersectRect(&clip, canvas.toDevice(area), canvas.area());
        canvas.clipTo(clip);
        for (const Placed& one : placed) {
            if (!buttons && one.item && one.item->kind == ZVE_CONTROLKIND::BUTTON) continue;
            RECT seen = clip;
            if (one.label) IntersectRect(&seen, clip, canvas.toDevice(*one.label));
            canvas.clipTo(seen);
            Draw(canvas, one, pictures);
        }
    };
    draw(contents.behind, contents.printed);
    draw(contents.rows, contents.rowsArea);
    draw(contents.around, contents.printed);
}

namespace {

// A document that is thrown away unless it was finished.
class Document {
  public:
    explicit Document(const DEVMODE& printer) : dc_(CreatePrinterDC(printer)) {}
    ~Document() {
        if (begun_) AbortDoc(dc_);
    }
    Document(const Document&) = delete;
    Document& operator=(const Document&) = delete;

    HDC dc() const { return dc_; }
    bool begin(const DOCINFO& document) { return begun_ = StartDoc(dc_, document) > 0; }
    bool finish() {
        begun_ = false;
        return EndDoc(dc_) > 0;
    }

  private:
    win32::Owned<HDC> dc_;
    bool begun_ = false;
};

class Job {
  public:
    Job(Report& report, const PrintOrder& order, HINSTANCE module, HDC printer,
        const std::function<bool(long, long)>& goesOn)
        : report_(report),
          order_(order),
          pictures_(module),
          printer_(printer),
          goesOn_(goesOn),
          buttons_(zveGetObjectSettings(report.object.get()).print.buttons) {
        report_.dropObjects(&looks::AttributeSet::dropPrinterObjects);
    }
    ~Job() { report_.dropObjects(&looks::AttributeSet::dropPrinterObjects); }
    Job(const Job&) = delete;
    Job& operator=(const Job&) = delete;

    Printed run() {
        const int rounds = order_.printer.dmCollate ? order_.printer.dmCopies : 1;
        for (int round = 0; round < rounds; ++round)
            for (long page = 0; ready(page); ++page)
                if (!printCopies(page)) return Printed::Failed;
        if (isTooLong_) return Printed::TooLong;
        return stopped_ ? Printed::Stopped : hasPages_ ? Printed::Done : Printed::NoPages;
    }

  private:
    // Goes on to the next page that is wanted. The rows may have changed since the last one.
    bool ready(long& page) {
        constexpr long kOften = 4096;
        while (report_.pages.made() && page < report_.pages.count() && !isWanted(page + 1))
            if (++page % kOften == 0 && !goesOn_(0, 0)) {
                stopped_ = true;
                return false;
            }
        return reachPage(page);
    }

    bool reachPage(long page) {
        stopped_ = stopped_ || !goesOn_(page + 1, report_.pages.count());
        if (!stopped_ && !report_.pages.made())
            stopped_ = !report_.pages.make(screen_, PaperOf(*report_.object), [&] { return goesOn_(0, 0); });
        isTooLong_ = report_.pages.areTooMany() && order_.pageRange.empty();
        return !stopped_ && !isTooLong_ && page < report_.pages.count();
    }

    bool isWanted(long page) const {
        const bool even = page % 2 == 0;
        const bool included =
            order_.include == PrintOrder::All || even == (order_.include == PrintOrder::Even);
        return included && IsInRange(order_.pageRange, page);
    }

    bool printCopies(long page) {
        if (!isWanted(page + 1)) return true;
        for (int copy = 0; copy < (order_.printer.dmCollate ? 1 : order_.printer.dmCopies); ++copy)
            for (int across = 1; across <= report_.pages.countAcross(); ++across) {
                if ((copy || across > 1) && !reachPage(page)) return true;
                if (!printPage(page, across)) return false;
            }
        return true;
    }

    bool printPage(long page, int across) {
        report_.pages.place(screen_, page, across, contents_);
        if (contents_.isBlank) return true;
        if (StartPage(printer_) < 0) return false;
        hasPages_ = true;
        const SIZE dpi{GetDeviceCaps(printer_, LOGPIXELSX), GetDeviceCaps(printer_, LOGPIXELSY)};
        const SIZE layout = ScreenResolution();
        const RECT area{0, 0, GetDeviceCaps(printer_, HORZRES), GetDeviceCaps(printer_, VERTRES)};
        {
            looks::Canvas canvas({.dpiY = layout.cy, .running = true}, printer_,
                                 looks::Canvas::Device::Printer,
                                 {dpi.cx, layout.cx, -GetDeviceCaps(printer_, PHYSICALOFFSETX)},
                                 {dpi.cy, layout.cy, -GetDeviceCaps(printer_, PHYSICALOFFSETY)}, area);
            DrawPage(canvas, contents_, buttons_, pictures_);
        }
        return EndPage(printer_) > 0;
    }

    Report& report_;
    const PrintOrder& order_;
    Pictures pictures_;
    HDC printer_;
    const Measuring screen_;
    const std::function<bool(long, long)>& goesOn_;
    bool buttons_;
    bool stopped_ = false;
    bool hasPages_ = false;
    bool isTooLong_ = false;
    PageContents contents_;
};

}  // namespace

Printed Print(Report& report, const PrintOrder& order, HINSTANCE pictures,
              const std::function<bool(long page, long count)>& goesOn) {
    const Paper paper = PaperOf(*report.object);
    DEVMODE settings = order.printer;
    if (!order.file.empty()) settings.dmDeviceName = ".pdf";
    settings.dmPaperSize = paper.kind;
    settings.dmOrientation = paper.landscape ? DMORIENT_LANDSCAPE : DMORIENT_PORTRAIT;
    settings.dmCopies = 1;  // the job repeats the pages, so that every printer can
    Document document(settings);
    if (!document.dc()) return Printed::NoPrinter;
    if (!document.begin({order.title, order.file})) return Printed::Failed;
    const Printed printed = Job(report, order, pictures, document.dc(), goesOn).run();
    if (printed != Printed::Done) return printed;
    return document.finish() ? Printed::Done : Printed::Failed;
}

}  // namespace control
