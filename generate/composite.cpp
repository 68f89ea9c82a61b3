/*
 * Lays out the reports of a new composite and writes them as style text. Each library entry is
 * loaded and measured, `Rows` gives it a rectangle, and the attributes of the resulting report
 * element are appended to the text.
 */
#include "generate/composite.h"

#include <algorithm>

#include "painter/object/compiled.h"
#include "painter/object/names.h"
#include "painter/parts/design.h"
#include "runtime/library/library.h"
#include "win32/owned.h"
#include "win32/printing.h"

namespace {

// Pixels of 96 to the inch, as all that follows.
int PageWidth() {
    const win32::Owned printer(CreatePrinterDC(GetDefaultPrinter()));
    // At 600 dots to the inch, 4800 printable dots make 768 pixels. Without a printer the width is
    // 0, so each report starts a row of its own.
    return printer ? MulDiv(GetDeviceCaps(printer, HORZRES), 96, GetDeviceCaps(printer, LOGPIXELSX)) : 0;
}

class Rows {
  public:
    RECT place(SIZE size) {
        // A row's first report stays even when it is wider than the page. On 768 pixels a second
        // one 400 wide would reach from 420 to 820, so it goes below.
        if (x_ > kGap && x_ + size.cx > pageWidth_) begin();
        const RECT placed{x_, y_, x_ + size.cx, y_ + size.cy};
        x_ = placed.right + kGap;
        // The lowest edge so far, so that the next row clears the tallest report.
        end_ = std::max(end_, placed.bottom);
        return placed;
    }
    // Nothing stands beside it, however wide it gets.
    RECT placeAlone(SIZE size) {
        if (x_ > kGap) begin();
        const RECT placed = place(size);
        begin();
        return placed;
    }

  private:
    void begin() {
        x_ = kGap;
        y_ = end_ + kGap;
    }

    static constexpr int kGap = 10, kTop = 20;

    const int pageWidth_ = PageWidth();
    int x_ = kGap, y_ = kTop, end_ = kTop;
};

}  // namespace

std::string pzvPlaceCompositeReports(const std::vector<std::string>& entries) {
    std::string text;
    Rows rows;
    int number = 0;
    for (const std::string& entry : entries) {
        const PZV_COMPILED object(zveCreateFromLibrary(kxvmLibListGet(), entry));
        // An entry that can't be loaded is left out and uses up no number.
        if (!object) continue;
        zve::Element report(zve::Section::REPORT);
        report.set("name", pzvNamePrefix(PZV_NAMEKIND::REPORT) + std::to_string(++number));
        report.set("dataobject", entry);
        const SIZE size = pzvSizeAsReport(*object);
        const bool growsWithData = pzvGetObjectStyle(object.get()) == PZV_STYLE::CROSSTAB;
        pzvSetRectIn(report, growsWithData ? rows.placeAlone(size) : rows.place(size));
        pzvArrangeAsReport(*object, report);
        text += " report(";
        for (const zve::Attribute& attribute : report.attributes)
            text += std::string(attribute.name()) + "=\"" + zveEscapeText(attribute.value) + "\" ";
        text += ')';
    }
    return text;
}
