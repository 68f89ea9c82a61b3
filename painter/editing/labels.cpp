#include "painter/editing/labels.h"

#include <algorithm>

#include "painter/editing/edit.h"
#include "painter/object/measures.h"
#include "painter/object/messages.h"
#include "painter/parts/columns.h"
#include "resources/texts.h"

namespace {

ZVE_LABELSETTINGS SettingsOf(const PZV_PAINTER& painter) {
    return zveGetObjectSettings(painter.object->source.get()).label;
}

struct StockValue {
    zve::PropertyId property;
    int PZV_LABELSPEC::*value;
};
constexpr StockValue kCounts[] = {{"label.columns", &PZV_LABELSPEC::across},
                                  {"label.rows", &PZV_LABELSPEC::down}};
constexpr StockValue kWidths[] = {{"label.columns.spacing", &PZV_LABELSPEC::acrossSpacing},
                                  {"print.margin.left", &PZV_LABELSPEC::left},
                                  {"print.margin.right", &PZV_LABELSPEC::right},
                                  {"label.width", &PZV_LABELSPEC::width},
                                  {"label.ellipse_width", &PZV_LABELSPEC::ellipseWidth}};
constexpr StockValue kHeights[] = {{"label.rows.spacing", &PZV_LABELSPEC::downSpacing},
                                   {"print.margin.top", &PZV_LABELSPEC::top},
                                   {"print.margin.bottom", &PZV_LABELSPEC::bottom},
                                   {"label.height", &PZV_LABELSPEC::height},
                                   {"label.ellipse_height", &PZV_LABELSPEC::ellipseHeight}};

int InchOf(const PZV_LABELSPEC& spec) {
    return spec.units == PZV_THOUSANDTHCENTIMETRE ? 2540 : 1000;
}

// The object's inch, in its own units.
struct Inch {
    explicit Inch(const PZV_PAINTER& painter)
        : across(kxDrawGetPXtoLX(painter.surface, painter.dpiX)),
          down(kxDrawGetPYtoLY(painter.surface, painter.dpiY)) {}
    int across, down;
};

// In pixels; 0 without labels.
int EdgeOf(const PZV_PAINTER& painter) {
    return kxDrawGetLXtoPX(painter.surface, SettingsOf(painter).width);
}

}  // namespace

PZV_LABELSPEC pzvLabelSpecOf(const PZV_PAINTER& painter) {
    const zve::Element& object = *painter.object->source->object.first(zve::Section::OBJECT);
    const ZVE_LABELSETTINGS labels = SettingsOf(painter);
    const Inch inch(painter);
    const bool isMetric = painter.object->units == PZV_THOUSANDTHCENTIMETRE;
    PZV_LABELSPEC spec{.stock = labels.name,
                       .units = isMetric ? PZV_THOUSANDTHCENTIMETRE : PZV_THOUSANDTHINCH,
                       .paper = static_cast<int>(object.number("print.paper.size")),
                       .sheetFeed = labels.sheet,
                       .leftToRight = !labels.topDown,
                       .shape = labels.shape};
    const auto take = [&](std::span<const StockValue> values, int own) {
        for (const StockValue& each : values)
            spec.*each.value = MulDiv(static_cast<int>(object.number(each.property)), InchOf(spec), own);
    };
    take(kCounts, InchOf(spec));
    take(kWidths, inch.across);
    take(kHeights, inch.down);
    return spec;
}

void pzvGiveLabels(PZV_PAINTER& painter, const PZV_LABELSPEC& stock) {
    const Inch inch(painter);
    pzvEditDesign(painter, PZVSTEP_CHANGE, [&](zve::Object& design) {
        zve::Element& object = design.need(zve::Section::OBJECT);
        const auto give = [&](std::span<const StockValue> values, int own) {
            for (const StockValue& each : values)
                object.set(each.property, std::to_string(MulDiv(stock.*each.value, own, InchOf(stock))));
        };
        object.set("label.name", stock.stock);
        if (stock.paper) object.set("print.paper.size", std::to_string(stock.paper));
        object.set("label.sheet", stock.sheetFeed ? "yes" : "no");
        object.set("label.shape", std::string(pzvLabelShapeName(stock.shape)));
        give(kCounts, InchOf(stock));
        give(kWidths, inch.across);
        give(kHeights, inch.down);
    });
}

void pzvSetLabels(PZV_PAINTER& painter, const PZV_LABELSPEC& labels) {
    pzvEdit(painter, PZVSTEP_CHANGE, {PZV_DESIGN{}}, [&] {
        pzvGiveLabels(painter, labels);
        pzvEditDesign(painter, PZVSTEP_CHANGE, [&](zve::Object& object) {
            object.need(zve::Section::OBJECT).set("label.topdown", labels.leftToRight ? "no" : "yes");
        });
        pzvFitDetailToLabel(painter);
        pzvCutFieldsAtLabel(painter);
    });
}

void pzvFitDetailToLabel(PZV_PAINTER& painter) {
    const HWND surface = painter.surface;
    pzvEdit(painter, PZVSTEP_CHANGE, {PZV_DESIGN{}}, [&] {
        const int own = SettingsOf(painter).height;
        if (own > 0)
            pzvEditDesign(painter, PZVSTEP_CHANGE, [own](zve::Object& design) {
                design.need(zve::Section::DETAIL).set("height", std::to_string(own));
            });
        const int height = kxDrawGetLYtoPY(surface, own);
        const HSECTION detail = painter.object->detail;
        kxDrawSectionSize(surface, detail,
                          height - kxDrawGetLYtoPY(surface, kxDrawGetSectionHeight(surface, detail)));
    });
}

void pzvEndAtLabelsEdge(const PZV_PAINTER& painter, RECT& rect) {
    if (painter.style() != PZV_STYLE::LABEL) return;
    if (const int edge = EdgeOf(painter); rect.left < edge) rect.right = std::min(rect.right, edge);
}

void pzvCutFieldsAtLabel(PZV_PAINTER& painter) {
    const int edge = EdgeOf(painter);
    std::vector<PZV_CONTROL*> cut;
    std::string names;
    for (const auto& [id, control] : painter.controls) {
        if (control->kind != PZV_KIND::COLUMN && control->kind != PZV_KIND::COMPUTE) continue;
        const RECT rect = kxDrawGetGobPlace(painter.surface, control->gob).rect;
        if (edge <= 0 || rect.right <= edge) continue;
        if (rect.left < edge) cut.push_back(control.get());
        const PZV_TABLECOLUMN* column = pzvTableColumnOf(painter, *control);
        names += (names.empty() ? "" : ", ") + (column ? column->name : control->name);
    }
    if (names.empty()) return;
    pzvEditControls(painter, PZVSTEP_CHANGE, cut,
                    [edge](PZV_SAVEDCONTROL& control) { control.place.rect.right = edge; });
    pzvMessageFromId(painter, nullptr, MB_ICONEXCLAMATION, texts::kCutAtLabel, {names});
}
