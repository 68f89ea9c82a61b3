#include "painter/editing/place_tool.h"

#include <algorithm>
#include <cstdlib>
#include <iterator>
#include <utility>

#include "dialogs/columns/expression.h"
#include "dialogs/columns/select_column.h"
#include "dialogs/form/choose_file.h"
#include "painter/editing/compute_width.h"
#include "painter/editing/edit.h"
#include "painter/editing/graph_data.h"
#include "painter/editing/labels.h"
#include "painter/editing/move.h"
#include "painter/editing/nested_reports.h"
#include "painter/editing/new_compute_format.h"
#include "painter/editing/new_control.h"
#include "painter/editing/rich_text_design.h"
#include "painter/editing/table_columns.h"
#include "painter/editing/text_row.h"
#include "painter/object/band_places.h"
#include "painter/object/bands.h"
#include "painter/object/messages.h"
#include "painter/parts/columns.h"
#include "painter/selection/selection.h"
#include "resources/texts.h"
#include "runtime/runtime.h"

namespace {

// ---- What a tool makes; nothing when the person cancelled its dialog ----

using Made = std::optional<PZV_SAVEDCONTROL>;

Made MakeColumn(const PZV_PAINTER& painter) {
    const auto chosen = pzvSelectColumnDialog(painter, painter.designWindow);
    if (!chosen) return std::nullopt;
    return pzvNewColumn(painter, chosen->number, chosen->rowInDetail);
}

// On a label the lines of an address have all the room that the others have, whatever is expected in them.
int EndOfLines(const PZV_PAINTER& painter) {
    int end = 0;
    for (const auto& [id, control] : painter.controls)
        if (control->kind == PZV_KIND::COLUMN || control->kind == PZV_KIND::COMPUTE)
            end = std::max<int>(end, kxDrawGetGobPlace(painter.surface, control->gob).rect.right);
    return end;
}

Made MakeCompute(const PZV_PAINTER& painter, const KXDRAW_PLACE& place) {
    const std::optional<std::string> expression = pzvExpressionDialog(
        painter, painter.designWindow, {.functionsFor = pzvGroupNumberOf(painter, place.section)});
    if (!expression) return std::nullopt;
    const PZV_EXPECTED expected = pzvExpectedResult(painter, *expression);
    const bool isInGrid = pzvHasGrid(painter) && place.section == painter.object->detail;
    PZV_SAVEDCONTROL made =
        pzvNewCompute(painter, *expression, isInGrid ? expected.longest : expected.sample);
    made.set("format", expected.format);
    int width = std::max(pzvUsualWidth(painter), expected.width);
    const bool isLine = painter.style() == PZV_STYLE::LABEL && made.record.number("alignment") == 0;
    if (isLine) width = std::max<int>(width, EndOfLines(painter) - place.rect.left);
    made.place.rect.right = std::max<int>(made.place.rect.right, width);
    return made;
}

Made MakePicture(const PZV_PAINTER& painter) {
    const auto path = pzvChoosePicture(painter.designWindow);
    if (!path) return std::nullopt;
    if (!kxvmPictureLoad({*path})) {  // nobody would know why there is none
        pzvMessageFromId(painter, nullptr, MB_ICONEXCLAMATION, texts::kCannotReadPicture, {*path});
        return std::nullopt;
    }
    return pzvNewPicture(painter, *path);
}

Made MakeReport(const PZV_PAINTER& painter) {
    const auto entry = pzvSelectNestedReport(painter);
    if (!entry) return std::nullopt;
    return pzvNewReport(painter, *entry);
}

Made MakeWith(PZV_PAINTER& painter, PZV_KIND tool, const KXDRAW_PLACE& place) {
    switch (tool) {
        case PZV_KIND::TEXT:
            return pzvNewText(painter, "text");
        case PZV_KIND::COLUMN:
            return MakeColumn(painter);
        case PZV_KIND::COMPUTE:
            return MakeCompute(painter, place);
        case PZV_KIND::TODAY:
            return pzvNewToday(painter);
        case PZV_KIND::PAGE:
            return pzvNewPageNumber(painter);
        case PZV_KIND::BITMAP:
            return MakePicture(painter);
        case PZV_KIND::BUTTON:
            return pzvNewButton(painter);
        case PZV_KIND::GROUPBOX:
            return pzvNewGroupBox(painter);
        case PZV_KIND::LINE:
            return pzvNewLine(painter);
        case PZV_KIND::RECTANGLE:
        case PZV_KIND::ELLIPSE:
        case PZV_KIND::ROUNDRECTANGLE:
            return pzvNewShape(painter, tool);
        case PZV_KIND::GRAPH:
            return pzvWithGraphData(painter, pzvNewGraph(painter));
        case PZV_KIND::REPORT:
            return MakeReport(painter);
        case PZV_KIND::OLE:
            return pzvNewOle(painter);
        default:
            return std::nullopt;
    }
}

// ---- Where it comes to stand ----

// Nothing below the last band. What is drawn out of the surface ends where that begins.
std::optional<KXDRAW_PLACE> PlaceFor(const PZV_PAINTER& painter, PZV_KIND kind, RECT rect) {
    for (auto* side : {&rect.left, &rect.top, &rect.right, &rect.bottom}) *side = std::max(*side, 0);
    // Graphs and OLE objects lie before the bands.
    if (painter.style() == PZV_STYLE::GRAPH || kind == PZV_KIND::GRAPH || kind == PZV_KIND::OLE)
        return KXDRAW_PLACE{SECTION_FOREGROUND, rect};
    const std::vector<KXDRAW_BANDPLACE> bands = kxDrawGetSectionPlaces(painter.surface);
    if (painter.style() == PZV_STYLE::LABEL) return KXDRAW_PLACE{painter.object->detail, rect};
    if (bands.empty() || std::min(rect.top, rect.bottom) >= bands.back().barEnd) return std::nullopt;
    return pzvPlaceInBand(bands, {bands.front().section, rect}, PZV_MOVED::DROPPED, false);
}

// A hand that trembles while it clicks draws nothing.
bool IsClick(const RECT& drawn, PZV_KIND kind) {
    constexpr int kLeast = 4;
    const int width = std::abs(drawn.right - drawn.left);
    const int height = std::abs(drawn.bottom - drawn.top);
    return (kind == PZV_KIND::LINE ? std::max(width, height) : std::min(width, height)) < kLeast;
}

// Clicked into a low band it would be cut off where the band ends.
void ShowWhole(const PZV_PAINTER& painter, KXDRAW_PLACE& place) {
    for (const KXDRAW_BANDPLACE& band : kxDrawGetSectionPlaces(painter.surface))
        if (const int hidden = place.rect.bottom - (band.end - band.top);
            band.section == place.section && hidden > 0)
            OffsetRect(&place.rect, 0, -std::min(hidden, place.rect.top));
}

// A report is as wide as what it shows, and as high unless it grows.
RECT SizedAsDrawn(const PZV_SAVEDCONTROL& made, const RECT& drawn) {
    if (made.record.kind == PZV_KIND::LINE) return drawn;
    RECT rect = OrderedRect(drawn);
    if (made.record.kind != PZV_KIND::REPORT) return rect;
    rect.right = rect.left + made.place.rect.right;
    if (!made.record.flag("height.autosize")) rect.bottom = rect.top + made.place.rect.bottom;
    return rect;
}

std::optional<KXDRAW_PLACE> PlaceFor(const PZV_PAINTER& painter, const PZV_SAVEDCONTROL& made,
                                     const RECT& drawn) {
    const PZV_KIND kind = made.record.kind;
    if (!IsClick(drawn, kind)) return PlaceFor(painter, kind, SizedAsDrawn(made, drawn));
    RECT rect = made.place.rect;
    OffsetRect(&rect, drawn.left, drawn.top);
    if (kind == PZV_KIND::COLUMN || kind == PZV_KIND::COMPUTE) pzvEndAtLabelsEdge(painter, rect);
    if (kind == PZV_KIND::TEXT) pzvFillGridColumn(painter, rect);
    std::optional<KXDRAW_PLACE> place = PlaceFor(painter, kind, rect);
    if (place && kind != PZV_KIND::REPORT) ShowWhole(painter, *place);
    return place;
}

// The columns that a crosstab repeats side by side for each of its values stay together.
bool SplitsOccurrence(const PZV_PAINTER& painter, const KXDRAW_PLACE& place) {
    if (painter.style() != PZV_STYLE::CROSSTAB || place.section != painter.object->detail) return false;
    const HWND surface = painter.surface;
    const std::vector<KXDRAW_COLUMNPLACE> columns = kxDrawGetColumns(surface);
    const HGRIDCOLUMN hit = kxDrawColumnGet(surface, kxDrawGetPXtoLX(surface, place.rect.left));
    const auto found = std::ranges::find(columns, hit, &KXDRAW_COLUMNPLACE::column);
    if (found == columns.end() || found == columns.begin()) return false;
    const HGRIDCOLUMN before = std::prev(found)->column;
    const auto isRepeated = [&](HGRIDCOLUMN column) {
        return std::ranges::any_of(painter.controls, [&](const auto& entry) {
            const PZV_CONTROL& control = *entry.second;
            return control.kind == PZV_KIND::COLUMN && control.gridColumn == column &&
                   control.flag("crosstab.repeat");
        });
    };
    return isRepeated(before) && isRepeated(hit) && kxDrawColumnSplit(surface, before);
}

void LetDetailGrow(PZV_PAINTER& painter) {
    pzvEditDesign(painter, PZVSTEP_ADD, [](zve::Object& design) {
        design.need(zve::Section::DETAIL).set("height.autosize", "yes");
    });
}

void Place(PZV_PAINTER& painter, PZV_SAVEDCONTROL made, const RECT& drawn) {
    const std::optional<KXDRAW_PLACE> place = PlaceFor(painter, made, drawn);
    if (!place) {
        MessageBeep(0);
        return;
    }
    made.place = *place;
    pzvSlideBelowOthers(painter, made);
    HGOB placed = nullptr;
    pzvEdit(painter, PZVSTEP_ADD, pzvAllTargets(painter), [&] {
        pzvClearSelection(painter);
        PZV_CONTROL* control = pzvAddControl(painter, made);
        if (!control) return;
        placed = control->gob;
        if (IsClick(drawn, control->kind)) {
            const bool isComputed = control->kind == PZV_KIND::COMPUTE;
            if (isComputed) pzvStandInRow(painter, *control);
            if (isComputed || control->kind == PZV_KIND::COLUMN) pzvEndBeforeNext(painter, *control);
            if (isComputed) pzvWidenWithResult(painter, *control);
            pzvMakeRoom(painter, kxDrawGetGobPlace(painter.surface, placed));
        }
        if (control->kind == PZV_KIND::COLUMN) pzvAddHeading(painter, *control);
        if (control->kind == PZV_KIND::REPORT) {
            LetDetailGrow(painter);
            pzvMakeRoom(painter, kxDrawGetGobPlace(painter.surface, placed));
        }
    });
    if (placed) pzvSelectGobs(painter, {placed});
}

void BringColumn(PZV_PAINTER& painter, const PZV_LARGEOBJECT& object, PZV_CONTROL& control) {
    pzvEditDesign(painter, PZVSTEP_ADD, [&](zve::Object& design) {
        zve::Element& header = design.need(zve::Section::OBJECT);
        header.set("ole.client.class", object.clientClass);
        header.set("ole.client.name", object.clientName);
    });
    zve::Element column(zve::Section::TABLE_COLUMN);
    column.set("type", "blob");
    column.set("dbname", object.table + "." + object.column);
    pzvBringTableColumn(painter, control, std::move(column));
}

void PlaceLargeObject(PZV_PAINTER& painter, const RECT& drawn) {
    const auto* header = painter.object->source->object.first(zve::Section::OBJECT);
    const auto client = [&](zve::PropertyId property, unsigned usual) {
        const std::string_view own = header ? header->value(property) : "";
        return own.empty() ? pzvFormatFromId(usual) : std::string(own);
    };
    PZV_LARGEOBJECT object;
    object.clientClass = client("ole.client.class", texts::kProduct);
    object.clientName = client("ole.client.name", texts::kUntitled);
    if (!pzvBlobColumnDialog(painter, painter.designWindow, object)) return;
    pzvEdit(painter, PZVSTEP_ADD, pzvAllTargets(painter), [&] {
        Place(painter, pzvNewBlob(painter, object), drawn);
        PZV_CONTROL* control = pzvControlOf(painter, painter.current);
        if (control && control->kind == PZV_KIND::TABLEBLOB) BringColumn(painter, object, *control);
    });
}

}  // namespace

void pzvChooseTool(PZV_PAINTER& painter, PZV_KIND tool) {
    painter.tool = tool;
    if (tool > PZV_KIND::POINTER) painter.lastTool = tool;
    kxDrawLasso(painter.surface, tool > PZV_KIND::POINTER);  // it draws where the control is to stand
    if (const auto richText = painter.object ? painter.object->richText : nullptr) {
        richText->follow();
        pzvStatusMessage(painter, tool > PZV_KIND::POINTER ? texts::kClickInText : texts::kReady);
    }
    kxsysFrameCommandDone(painter.app, painter.documentWindow);
}

void pzvPlaceWithTool(PZV_PAINTER& painter, const RECT& drawn) {
    const PZV_KIND tool = painter.tool;
    pzvChooseTool(painter, PZV_KIND::POINTER);
    if (!painter.object) return;
    const std::optional<KXDRAW_PLACE> place = PlaceFor(painter, tool, drawn);
    if (!place) {
        MessageBeep(0);
        return;
    }
    if (tool == PZV_KIND::COMPUTE && SplitsOccurrence(painter, *place)) {
        pzvMessageFromId(painter, nullptr, MB_OK, texts::kCannotSplitCrosstab);
        return;
    }
    if (tool == PZV_KIND::TABLEBLOB) return PlaceLargeObject(painter, drawn);
    if (Made made = MakeWith(painter, tool, *place)) Place(painter, std::move(*made), drawn);
}

bool pzvRepeatTool(PZV_PAINTER& painter, const RECT& drawn) {
    if (painter.lastTool <= PZV_KIND::POINTER || !IsClick(drawn, painter.lastTool)) return false;
    painter.tool = painter.lastTool;
    return true;
}

void pzvPlaceColumn(PZV_PAINTER& painter, int column, POINT at) {
    if (!painter.object) return;
    const std::vector<PZV_TABLECOLUMN>& columns = painter.object->table.columns;
    if (std::ranges::find(columns, column, &PZV_TABLECOLUMN::number) == columns.end()) return;
    Place(painter, pzvNewColumn(painter, column, 0), {at.x, at.y, at.x, at.y});
}
