#include "painter/printing/printing.h"

#include <span>

#include "control/control.h"
#include "engine/format/calendar.h"
#include "engine/format/display_format.h"
#include "engine/source/scanner.h"
#include "painter/object/messages.h"
#include "painter/object/titles.h"
#include "painter/printing/definition.h"
#include "painter/selection/selection.h"
#include "resources/texts.h"
#include "richtext/fields.h"
#include "runtime/library/library.h"
#include "win32/owned.h"

namespace {

richtext::Document TextOnPaper(const ZVE_OBJECT& design) {
    struct Part {
        std::string ZVE_RICHTEXTSETTINGS::*text;
        unsigned name;
    };
    constexpr Part kDetail{&ZVE_RICHTEXTSETTINGS::detail, texts::kDetailBand};
    constexpr Part kParts[] = {{&ZVE_RICHTEXTSETTINGS::header, texts::kHeaderBand},
                               kDetail,
                               {&ZVE_RICHTEXTSETTINGS::footer, texts::kFooterBand}};
    constexpr int kGap = 120;
    const ZVE_RICHTEXTSETTINGS settings = zveGetRichTextSettings(&design);
    richtext::Document whole;
    for (const auto& [text, name] : settings.headerFooter ? std::span(kParts) : std::span(&kDetail, 1)) {
        richtext::Document part = richtext::ReadRtf(settings.*text);
        richtext::ShowFieldNames(part);
        whole.insert(whole.end(), part.begin(), part.end());
        richtext::Paragraph& below = whole.emplace_back();
        below.layout.before = below.layout.after = kGap;
        richtext::Piece& bar = below.pieces.emplace_back();
        bar.text = zve::trimmed(pzvFormatFromId(name));
        bar.format.background = GetSysColor(COLOR_BTNFACE);
    }
    return whole;
}

// Pages that begin with what is printed, and when. They keep nothing of the painter, which messages may end.
class Pages {
  public:
    Pages(const PZV_PAINTER& painter, HDC printer)
        : printer_(printer), width_(GetDeviceCaps(printer, HORZRES)) {
        // The printer's own font has the size of a screen's pixels.
        LOGFONT description;
        description.lfHeight = -MulDiv(9, GetDeviceCaps(printer, LOGPIXELSY), 72);
        font_ = win32::Owned(CreateFontIndirect(description));
        former_ = SelectObject(printer, font_);
        TEXTMETRIC metrics;
        GetTextMetrics(printer, &metrics);
        const int height = metrics.tmHeight + metrics.tmExternalLeading;
        lineHeight_ = height + height / 3;
        const auto entry = painter.isNew ? std::nullopt : kxvmLibSplitName(painter.objectName);
        const std::string name = entry ? pzvWithoutExtension(entry->entry) : pzvMenuTitle(painter, false);
        const zve::DateTime now = zve::currentDateTime();
        header_ = {pzvFormatFromId(
                       painter.companionMode ? texts::kPrintedReportName : texts::kPrintedObjectName, {name}),
                   pzvFormatFromId(texts::kPrintedLibrary, {entry ? entry->library : std::string()}),
                   pzvFormatFromId(texts::kPrintedAt, {zve::show(now.date, "[date]", zve::Type::Date).text,
                                                       zve::show(now.time, "[time]", zve::Type::Time).text})};
    }

    ~Pages() { SelectObject(printer_, former_); }
    Pages(const Pages&) = delete;
    Pages& operator=(const Pages&) = delete;

    // Of the layout only the first page says what it is. Answers the height.
    int beginLayoutPage() { return page_ ? printNumber() : printHeader(); }

    // Answers its height.
    int printHeader() {
        printNumber();
        int y = 0;
        for (const std::string& line : header_) {
            TextOut(printer_, 0, y, line);
            y += lineHeight_;
        }
        return y;
    }

    // As people write it: with the names of its fields, each part above its bar.
    bool printRichText(const PZV_PAINTER& painter, const std::function<bool()>& goesOn) {
        const PZV_DESIGNSOURCE design = painter.object->source;
        bool hasPage = false;
        const auto newPage = [&] {
            if (hasPage && (EndPage(printer_) < 0 || !goesOn())) return -1;
            hasPage = StartPage(printer_) >= 0;
            return hasPage ? beginLayoutPage() + lineHeight_ : -1;
        };
        return zvePrintRichText(*design, TextOnPaper(*design), printer_, newPage) && EndPage(printer_) >= 0 &&
               goesOn();
    }

    // False when `goesOn` or the printer said so.
    bool print(std::string_view text, const std::function<bool()>& goesOn) {
        SelectObject(printer_, font_);
        std::vector<std::string> lines = BreakText(printer_, text, width_, DT_WORDBREAK | DT_NOPREFIX);
        std::erase(lines, "");
        const int bottom = GetDeviceCaps(printer_, VERTRES) - lineHeight_;
        SetBkMode(printer_, TRANSPARENT);
        for (std::size_t next = 0; next < lines.size();) {
            if (StartPage(printer_) < 0) return false;
            int y = printHeader() + lineHeight_;
            // Paper that is too low for anything still takes one line.
            do {
                TextOut(printer_, 0, y, lines[next++]);
                y += lineHeight_;
            } while (next < lines.size() && y <= bottom);
            if (EndPage(printer_) < 0 || !goesOn()) return false;
        }
        return true;
    }

  private:
    int printNumber() {
        SelectObject(printer_, font_);  // the layout has left another one
        const std::string page = pzvFormatFromId(texts::kPrintedPage, {std::to_string(++page_)});
        TextOut(printer_, width_ - GetTextExtent(printer_, page).cx, 0, page);
        return lineHeight_;
    }

    HDC printer_;
    win32::Owned<HFONT> font_;
    HFONT former_;
    int width_, lineHeight_ = 0, page_ = 0;
    std::vector<std::string> header_;
};

// While it lives, the person can only cancel.
class AbortDialog {
  public:
    explicit AbortDialog(const PZV_PAINTER& painter)
        : focus_(GetFocus()), frame_(painter.app->frameWindow), surface_(painter.surface) {
        constexpr DialogControl kControls[] = {
            dialog::label("Printing current definition.").at(0, 0).size(40)};
        constexpr DialogControl kButtons[] = {dialog::cancel()};
        window_ =
            CreateDialogIndirectParam(nullptr, {painter.title, kControls, kButtons}, frame_, procedure, 0);
        EnableWindow(surface_, false);
        EnableWindow(frame_, false);
    }
    ~AbortDialog() {
        EnableWindow(frame_, true);
        EnableWindow(surface_, true);
        if (IsWindow(window_)) DestroyWindow(window_);
        if (IsWindow(focus_)) SetFocus(focus_);
    }
    AbortDialog(const AbortDialog&) = delete;
    AbortDialog& operator=(const AbortDialog&) = delete;

    HWND window() const { return window_; }

  private:
    static std::intptr_t procedure(HWND dialog, UINT message, WPARAM, LPARAM) {
        return message == WM_COMMAND && DestroyWindow(dialog);
    }

    HWND focus_, frame_, surface_, window_ = nullptr;
};

enum class Printed { Done, Cancelled, Failed };

Printed PrintDocument(PZV_PAINTER& painter, HDC printer) {
    // Where a file takes the place of paper, the person may choose none. The report's own stands beside it.
    const std::string name = pzvObjectName(painter);
    if (StartDoc(printer, {.lpszDocName = (name.empty() ? painter.title : name) + " definition",
                           .title = pzvFormatFromId(texts::kPrintDefinition)}) < 0)
        return Printed::Cancelled;
    const AbortDialog dialog(painter);
    if (pzvPrintObjectPages(painter, printer, dialog.window()) && EndDoc(printer) > 0) return Printed::Done;
    AbortDoc(printer);
    return IsWindow(dialog.window()) ? Printed::Failed : Printed::Cancelled;
}

}  // namespace

bool pzvPrintObjectPages(PZV_PAINTER& painter, HDC printer, HWND abortDialog) {
    pzvClearSelection(painter);
    const std::string definition = pzvBuildDefinitionText(painter);
    Pages pages(painter, printer);
    const auto goesOn = [&] {
        PumpMessages();
        return !abortDialog || IsWindow(abortDialog);
    };
    const bool isPrinted = painter.style() == PZV_STYLE::RICHTEXT
                               ? pages.printRichText(painter, goesOn)
                               : kxDrawPrint(painter.surface, printer, abortDialog,
                                             [&] { return pages.beginLayoutPage(); }) == 0;
    return isPrinted && pages.print(definition, goesOn);
}

void pzvPrintDefinition(PZV_PAINTER& painter) {
    const HWND owner = painter.designWindow;
    const std::string title = painter.title;
    DEVMODE settings;
    settings.dmPdfMargin = 500;
    const win32::Owned printer(CreatePrinterDC(settings));
    const Printed printed = printer ? PrintDocument(painter, printer) : Printed::Failed;
    if (printed == Printed::Failed)
        MessageBox(owner, pzvFormatFromId(texts::kCannotPrint), title, MB_ICONEXCLAMATION);
}
