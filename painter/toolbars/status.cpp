// The painter's part of the host's status bar, and the selection on it.
#include <algorithm>

#include "painter/object/measures.h"
#include "painter/object/messages.h"
#include "painter/parts/columns.h"
#include "painter/parts/design.h"
#include "painter/selection/selection.h"
#include "painter/toolbars/toolbars.h"
#include "resources/texts.h"

namespace {

constexpr unsigned kNamePane = 2;
constexpr unsigned kPlacePane = 3;

struct KindText {
    PZV_KIND kind;
    unsigned text;
};
constexpr KindText kKindTexts[] = {
    {PZV_KIND::TEXT, texts::kSelectedText},
    {PZV_KIND::COLUMN, texts::kSelectedColumn},
    {PZV_KIND::GRAPH, texts::kSelectedGraph},
    {PZV_KIND::RECTANGLE, texts::kSelectedRectangle},
    {PZV_KIND::LINE, texts::kSelectedLine},
    {PZV_KIND::SELECTION, texts::kSelectedGroup},
    {PZV_KIND::BITMAP, texts::kSelectedPicture},
    {PZV_KIND::TABLEBLOB, texts::kSelectedBlob},
    {PZV_KIND::COMPUTE, texts::kSelectedCompute},
    {PZV_KIND::ELLIPSE, texts::kSelectedOval},
    {PZV_KIND::ROUNDRECTANGLE, texts::kSelectedRoundRectangle},
    {PZV_KIND::REPORT, texts::kSelectedReport},
    {PZV_KIND::OLE, texts::kSelectedOle},
    {PZV_KIND::GROUPBOX, texts::kSelectedGroupBox},
    {PZV_KIND::BUTTON, texts::kSelectedButton},
};

std::string NameText(const PZV_PAINTER& painter, const PZV_CONTROL& control) {
    const unsigned text = std::ranges::find(kKindTexts, control.kind, &KindText::kind)->text;
    if (!control.name.empty()) return pzvFormatFromId(text, {control.name});
    if (control.kind == PZV_KIND::COLUMN) {
        const PZV_TABLECOLUMN* shown = pzvTableColumnOf(painter, control);
        if (shown && !shown->name.empty()) return pzvFormatFromId(text, {shown->name});
        return pzvFormatFromId(texts::kSelectedUnnamedColumn, {std::to_string(control.number("id"))});
    }
    return pzvFormatFromId(text, {pzvFormatFromId(texts::kNoName)});
}

// As the source would say it, so that the properties show the same.
std::string PlaceText(const PZV_PAINTER& painter, const zve::Element& written) {
    const auto measure = [&](zve::PropertyId property) {
        return pzvFormatThousandths(static_cast<int>(written.number(property)), painter.object->units);
    };
    const std::string separator = pzvDecimalSign() == "." ? "," : ";";
    if (written.section == zve::Section::LINE)
        return measure("x1") + separator + measure("y1") + " - " + measure("x2") + separator + measure("y2");
    return measure("x") + separator + measure("y") + " " + measure("width") + "x" + measure("height");
}

std::string BandHeightText(const PZV_PAINTER& painter, HSECTION band) {
    return pzvFormatFromId(texts::kSelectedHeight) +
           pzvFormatThousandths(pzvBandHeight(painter, band), painter.object->units);
}

}  // namespace

PZV_STATUSLAYOUT pzvStatusLayout(int width) {
    constexpr int kSmallest = 16;
    constexpr int kPanes = 4;
    constexpr int kGap = 2;
    PZV_STATUSLAYOUT layout;
    if (width <= kSmallest) return layout;
    const int room = width - 8;
    layout.reservedWidth = room / 2;
    int start = room / 2 + kGap;
    for (int i = 0; i < kPanes; ++i, start += room / 8 + kGap) layout.panes.push_back({start, room / 8, {}});
    return layout;
}

void pzvShowPlaceStatus(const PZV_PAINTER& painter, const KXDRAW_PLACE& place) {
    const PZV_CONTROL& control = *pzvControlOf(painter, painter.current);
    kxsysSetStatusPane(painter.app, painter.documentWindow, kPlacePane,
                       PlaceText(painter, pzvWrittenControl(painter, *control.source, place)));
}

void pzvShowSelectionStatus(PZV_PAINTER& painter) {
    std::string name = pzvFormatFromId(texts::kNothingSelected);
    std::string place;
    const PZV_CONTROL* control = pzvControlOf(painter, painter.current);
    if (painter.object && control) {
        name = NameText(painter, *control);
        if (control->source) place = PlaceText(painter, pzvWrittenControl(painter, *control));
    } else if (painter.object && painter.selectedBand) {
        name = kxDrawGetSectionText(painter.surface, painter.selectedBand);
        place = BandHeightText(painter, painter.selectedBand);
    }
    kxsysSetStatusPane(painter.app, painter.documentWindow, kNamePane, name);
    kxsysSetStatusPane(painter.app, painter.documentWindow, kPlacePane, place);
    const bool placesInText = painter.style() == PZV_STYLE::RICHTEXT && painter.tool > PZV_KIND::POINTER;
    const bool isZoomed = kxDrawZoom(painter.surface, 0) != 100;
    pzvStatusMessage(painter, placesInText ? texts::kClickInText
                              : isZoomed   ? texts::kMagnificationIsViewOnly
                                           : texts::kReady);
}
