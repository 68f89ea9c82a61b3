// Labels: what they measure, and how they lie on their paper.
#include "dialogs/presentation/label_options.h"
#include "painter/object/measures.h"
#include "painter/object/messages.h"
#include "painter/parts/columns.h"
#include "painter/parts/design.h"
#include "propmodel/rows/descriptors.h"
#include "propmodel/rows/rows.h"
#include "resources/texts.h"

namespace {

ZVE_LABELSETTINGS SettingsOf(const PZV_ITEM& item) {
    return zveGetObjectSettings(item.painter.object->source.get()).label;
}

// The detail is as high as a label.
void FitDetail(const PZV_ITEM& item) {
    const HWND surface = item.painter.surface;
    pzvEdit(item.painter, PZVSTEP_CHANGE, {PZV_DESIGN{}}, [&] {
        const int height = kxDrawGetLYtoPY(surface, SettingsOf(item).height);
        const HSECTION detail = item.painter.object->detail;
        kxDrawSectionSize(surface, detail,
                          height - kxDrawGetLYtoPY(surface, kxDrawGetSectionHeight(surface, detail)));
    });
}

// What reaches over the edge would be printed over the next label.
void CutFields(const PZV_ITEM& item) {
    PZV_PAINTER& painter = item.painter;
    const int edge = kxDrawGetLXtoPX(painter.surface, SettingsOf(item).width);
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

void FitLabel(const PZV_ITEM& item) {
    FitDetail(item);
    CutFields(item);
}

void ListStocks(const PZV_ITEM&, IKX_ChoiceList& list) {
    for (const std::string& stock : pzvLabelStocks()) list.AddItem(stock, false);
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

void GiveLabels(const PZV_ITEM& item, const PZV_LABELSPEC& spec) {
    const Inch inch(item.painter);
    pzvEditDesign(item.painter, PZVSTEP_CHANGE, [&](zve::Object& design) {
        zve::Element& object = design.need(zve::Section::OBJECT);
        const auto give = [&](std::span<const StockValue> values, int own) {
            for (const StockValue& each : values)
                object.set(each.property, std::to_string(MulDiv(spec.*each.value, own, InchOf(spec))));
        };
        object.set("label.name", spec.stock);
        object.set("label.sheet", spec.sheetFeed ? "yes" : "no");
        object.set("label.shape", std::string(pzvLabelShapeName(spec.shape)));
        give(kCounts, InchOf(spec));
        give(kWidths, inch.across);
        give(kHeights, inch.down);
    });
}

// The reverse.
PZV_LABELSPEC LabelsOf(const PZV_ITEM& item) {
    const zve::Element& object = *item.painter.object->source->object.first(zve::Section::OBJECT);
    const ZVE_LABELSETTINGS labels = SettingsOf(item);
    const Inch inch(item.painter);
    const bool isMetric = item.painter.object->units == PZV_THOUSANDTHCENTIMETRE;
    PZV_LABELSPEC spec{.stock = labels.name,
                       .units = isMetric ? PZV_THOUSANDTHCENTIMETRE : PZV_THOUSANDTHINCH,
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

// A stock has a unit of its own.
bool TakeStock(const PZV_ITEM& item, const PZV_PROPERTY&, const std::string& name) {
    PZV_LABELSPEC stock = pzvReadLabelStock(name);
    stock.stock = name;
    GiveLabels(item, stock);
    return true;
}

std::optional<std::string> OpenLabels(const PZV_ITEM& item, HWND owner) {
    const PZV_LABELSPEC before = LabelsOf(item);
    PZV_LABELSPEC labels = before;
    if (!pzvEditLabelSpec(owner, labels) || labels == before) return std::nullopt;
    pzvEdit(item.painter, PZVSTEP_CHANGE, {PZV_DESIGN{}}, [&] {
        GiveLabels(item, labels);
        pzvEditDesign(item.painter, PZVSTEP_CHANGE, [&](zve::Object& design) {
            design.need(zve::Section::OBJECT).set("label.topdown", labels.leftToRight ? "no" : "yes");
        });
        FitLabel(item);
    });
    return std::nullopt;
}

const PZV_PROPERTY kLabel[] = {
    {"redoLabel.Name",
     "DataType=String\tDivider=Label ZV\tGroup=General\tOrder=5\tStyle=SingleChoice\tLabel=Predefined Label",
     {.engineName = "label.name",
      .take = TakeStock,
      .follow = FitLabel,
      .choices = ListStocks,
      .press = OpenLabels}},
    {"Label.Height",
     "DataType=Decimal\tDivider= "
     "Label\tGroup=General\tOrder=6\tStyle=EditText\tLabel=Height\tMin=0\tMax=32767",
     {.tell = pzvTellMeasure, .take = pzvTakeMeasure, .follow = FitDetail}},
    {"Label.Width",
     "DataType=Decimal\tGroup=General\tOrder=7\tStyle=EditText\tLabel=Width\tMin=0\tMax=32767",
     {.tell = pzvTellMeasure, .take = pzvTakeMeasure, .follow = CutFields}},
    {"Label.Columns", NUMBER("General", "Labels Across") "\tOrder=8\tMin=1\tMax=32767"},
    {"Label.Rows", NUMBER("General", "Labels Down") "\tOrder=9\tMin=1\tMax=32767"},
    {"Label.Sheet", CHOICE("General", "Paper", "Sheet fed (yes)|Continuous (no)",
                           "yes|no") "\tDivider=Arrangement\tOrder=10"},
    {"Label.TopDown",
     CHOICE("General", "Arrange", "Top To Bottom (yes)|Left To Right (no)", "yes|no") "\tOrder=11"},
    {"Label.Columns.Spacing",
     "DataType=Decimal\tGroup=General\tOrder=16\tStyle=EditText\tLabel=Between Columns\tMin=0\tMax=32767",
     {.tell = pzvTellMeasure, .take = pzvTakeMeasure}},
    {"Label.Rows.Spacing",
     "DataType=Decimal\tGroup=General\tOrder=17\tStyle=EditText\tLabel=Between Rows\tMin=0\tMax=32767",
     {.tell = pzvTellMeasure, .take = pzvTakeMeasure}},
};

}  // namespace

PZV_PROPERTIES pzvLabelProperties() {
    return kLabel;
}
