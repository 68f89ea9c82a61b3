// The object as a whole: its paper, its output for the web and other programs, and what its presentation
// adds.
#include <algorithm>

#include "dialogs/presentation/label_options.h"
#include "engine/iterator/lists.h"
#include "engine/property/letter_case.h"
#include "generate/script_file.h"
#include "generate/web_lists.h"
#include "painter/editing/units.h"
#include "painter/object/measures.h"
#include "painter/object/messages.h"
#include "painter/parts/design.h"
#include "propmodel/rows/rows.h"
#include "resources/resources.h"
#include "resources/texts.h"

namespace {

using enum PZV_STYLE;

template <PZV_STYLE... Styles>
bool IsStyle(const PZV_ITEM& item) {
    const PZV_STYLE style = item.painter.style();
    return ((style == Styles) || ...);
}
template <PZV_STYLE... Styles>
bool IsOtherStyle(const PZV_ITEM& item) {
    return !IsStyle<Styles...>(item);
}
constexpr auto kHasWeb = IsOtherStyle<COMPOSITE, OLE, GRAPH>;

const ZVE_OBJECT* SourceOf(const PZV_ITEM& item) {
    return item.painter.object->source.get();
}
ZVE_OBJECTSETTINGS SettingsOf(const PZV_ITEM& item) {
    return zveGetObjectSettings(SourceOf(item));
}

void StoreInObject(const PZV_ITEM& item, zve::PropertyId property, const std::string& value) {
    pzvEditDesign(item.painter, PZVSTEP_CHANGE,
                  [&](zve::Object& object) { object.need(zve::Section::OBJECT).set(property, value); });
}

bool TakeUnits(const PZV_ITEM& item, const PZV_PROPERTY&, const std::string& value) {
    pzvChangeUnits(item.painter, zve::numberIn(value));
    return true;
}

std::string TellColor(const PZV_ITEM& item, const PZV_PROPERTY&) {
    return std::to_string(kxDrawGetBkColor(item.painter.surface));
}

bool HasGroups(const PZV_ITEM& item) {
    return !item.painter.object->groups.empty();
}

std::string TellArguments(const PZV_ITEM& item, const PZV_PROPERTY& row) {
    return zve::argumentGrid(pzvStoredValue(item, row));
}

// ---- Web pages ----

struct WebList {
    std::vector<std::string> (*entries)();
    bool (*add)(std::string_view entry);
    unsigned askToAddText;
};
constexpr WebList kScripts{pzvRegEnumJSFiles, pzvRegAddJSFile, texts::kAddScriptName};
constexpr WebList kResourceBases{pzvRegEnumResourceBases, pzvRegAddResourceBase, texts::kAddResourceName};

template <const WebList& List>
void ListEntries(const PZV_ITEM&, IKX_ChoiceList& list) {
    for (const std::string& entry : List.entries()) list.AddItem(entry, false);
}

// A new one is kept for other objects when the person wants that.
template <const WebList& List>
bool TakeEntry(const PZV_ITEM& item, const PZV_PROPERTY& row, const std::string& value) {
    if (!pzvStore(item, row, value)) return false;
    const auto isEntry = [&value](const std::string& entry) { return zve::sameName(entry, value); };
    const bool isBlank = value.find_first_not_of(' ') == value.npos;
    if (!isBlank && !std::ranges::any_of(List.entries(), isEntry) &&
        pzvMessageFromId(item.painter, nullptr, MB_YESNO | MB_ICONQUESTION, List.askToAddText, {value}) ==
            IDYES)
        List.add(value);
    return true;
}

// ---- Paper ----

void ListPaperSizes(const PZV_ITEM&, IKX_ChoiceList& list) {
    for (unsigned size = 0; size <= PZV_MOSTPAPERS; ++size)
        list.AddItem(LoadString(zvResources(), texts::kPapers + size) + "\t" + std::to_string(size), false);
}

// Several columns need a width.
void FollowColumns(const PZV_ITEM& item) {
    const ZVE_PRINTSETTINGS print = SettingsOf(item).print;
    if (print.columns > 1 && print.columnWidth == 0)
        StoreInObject(item, "print.columns.width", std::to_string(kxDrawGetGobMaxX(item.painter.surface)));
}
bool TakeColumnWidth(const PZV_ITEM& item, const PZV_PROPERTY& row, const std::string& value) {
    const bool isNone = value.find_first_of("123456789") == value.npos;
    return !(isNone && SettingsOf(item).print.columns > 1) && pzvTakeMeasure(item, row, value);
}

// ---- Web ----

std::string TellNothing(const PZV_ITEM&, const PZV_PROPERTY&) {
    return {};
}
std::optional<std::string> GenerateScript(const PZV_ITEM&, HWND owner) {
    pzvScriptFileDialog(owner);
    return std::nullopt;
}

// ---- Export and import ----

std::string TellExport(const PZV_ITEM& item, const PZV_PROPERTY&) {
    return std::to_string(item.chosen.exportFormat);
}
// Chooses only which settings are shown.
bool TakeExport(const PZV_ITEM& item, const PZV_PROPERTY&, const std::string& value) {
    item.chosen.exportFormat = zve::numberIn(value);
    return true;
}
std::string TellImport(const PZV_ITEM&, const PZV_PROPERTY&) {
    return "0";
}
bool TakeImport(const PZV_ITEM&, const PZV_PROPERTY&, const std::string& value) {
    return value == "0";
}
bool ExportsXml(const PZV_ITEM& item) {
    return item.chosen.exportFormat == 0;
}
bool ExportsPdf(const PZV_ITEM& item) {
    return item.chosen.exportFormat == 1;
}

void ListTemplates(const PZV_ITEM& item, IKX_ChoiceList& list) {
    list.Clear();
    const ZVE_EXPORTSETTINGS settings = zveGetExportSettings(SourceOf(item));
    if (settings.templates.all().empty()) return;
    list.AddItem("", false);
    for (const ZVE_XMLTEMPLATE& known : settings.templates.all()) list.AddItem(known.name, false);
}

void ListMethods(const PZV_ITEM& item, IKX_ChoiceList& list) {
    if (IsStyle<COMPOSITE, GRAPH>(item)) list.RemoveItem("XSLFOP!");
}

const PZV_PROPERTY kObject[] = {
    {"redoUnits", 5950, {.engineName = "units", .take = TakeUnits}},
    {"TimerInterval", 5951},
    {"Color", 5952, {.tell = TellColor}},
    {"HideGrayLine", 8331, {.exists = IsOtherStyle<GRAPH>, .shown = HasGroups}},
    {"HTMLZV", 5968, {.exists = kHasWeb}},
    {"Nest_Arguments", 5953, {.exists = IsStyle<COMPOSITE>, .tell = TellArguments}},
    {"Pointer", 5954},
    {"Print.DocumentName", 5955},
    {"Print.PrinterName", 8353},
    {"Print.Margin.Left", 5956, {.tell = pzvTellMeasure, .take = pzvTakeMeasure}},
    {"Print.Margin.Right", 5957, {.tell = pzvTellMeasure, .take = pzvTakeMeasure}},
    {"Print.Margin.Top", 5958, {.tell = pzvTellMeasure, .take = pzvTakeMeasure}},
    {"Print.Margin.Bottom", 5959, {.tell = pzvTellMeasure, .take = pzvTakeMeasure}},
    {"Print.Orientation", 5960},
    {"Print.Paper.Size", 5961, {.choices = ListPaperSizes}},
    {"Print.Paper.Source", 5962},
    {"Print.Default.Printer", 8362},
    {"Print.Prompt", 5963},
    {"Print.Preview.Buttons", 5964},
    {"Print.Buttons", 5965},
    {"Print.Cliptext", 8354, {.exists = IsOtherStyle<GRAPH>}},
    {"Print.Overrideprintjob", 8355, {.exists = IsOtherStyle<GRAPH>}},
    {"Print.Collate.Copies", 8356, {.exists = IsOtherStyle<GRAPH>}},
    {"Print.Columns", 5966, {.exists = IsOtherStyle<LABEL>, .follow = FollowColumns}},
    {"Print.Columns.Width",
     5967,
     {.exists = IsOtherStyle<LABEL>, .tell = pzvTellMeasure, .take = TakeColumnWidth}},
    {"HTMLTABLE.Border", 5969, {.exists = kHasWeb}},
    {"HTMLTABLE.CellSpacing", 5970, {.exists = kHasWeb}},
    {"HTMLTABLE.CellPadding", 5971, {.exists = kHasWeb}},
    {"HTMLTABLE.Width", 5972, {.exists = kHasWeb}},
    {"HTMLTABLE.NoWrap", 5973, {.exists = kHasWeb}},
    {"HTMLTABLE.GenerateCSS", 5974, {.exists = kHasWeb}},
    {"HTMLGEN.PageSize", 5976, {.exists = kHasWeb}},
    {"HTMLGEN.GenerateJavaScript", 5977, {.exists = kHasWeb}},
    {"HTMLGEN.ClientEvents", 5978, {.exists = kHasWeb}},
    {"HTMLGEN.ClientValidation", 5979, {.exists = kHasWeb}},
    {"HTMLGEN.ClientComputedFields", 5980, {.exists = kHasWeb}},
    {"HTMLGEN.ClientFormatting", 5981, {.exists = kHasWeb}},
    {"HTMLGEN.ClientScriptable", 5982, {.exists = kHasWeb}},
    {"HTMLGEN.Browser", 5983, {.exists = kHasWeb}},
    {"HTMLGEN.NetscapeLayers", 6010, {.exists = kHasWeb}},
    {"HTMLGEN.HTMLVersion", 5984, {.exists = kHasWeb}},
    {"HTMLGEN.ObjectName", 5985, {.exists = kHasWeb}},
    {"HTMLGEN.SelfLink", 5986, {.exists = kHasWeb}},
    {"HTMLGEN.SelfLinkArgs", 5987, {.exists = kHasWeb, .take = pzvTakeLinkArguments}},
    {"HTMLGEN.EncodeSelfLinkArgs", 6012, {.exists = kHasWeb}},
    {"HTMLGEN.TabIndexBase", 6011, {.exists = kHasWeb}},
    {"HTMLGEN.ResourceBase",
     8316,
     {.exists = kHasWeb, .take = TakeEntry<kResourceBases>, .choices = ListEntries<kResourceBases>}},
    {"HTMLGEN.CommonJSFile",
     8317,
     {.exists = kHasWeb, .take = TakeEntry<kScripts>, .choices = ListEntries<kScripts>}},
    {"HTMLGEN.DateJSFile",
     8318,
     {.exists = kHasWeb, .take = TakeEntry<kScripts>, .choices = ListEntries<kScripts>}},
    {"HTMLGEN.NumberJSFile",
     8319,
     {.exists = kHasWeb, .take = TakeEntry<kScripts>, .choices = ListEntries<kScripts>}},
    {"HTMLGEN.StringJSFile",
     8320,
     {.exists = kHasWeb, .take = TakeEntry<kScripts>, .choices = ListEntries<kScripts>}},
    {"HTMLGEN.UserJSFile",
     8328,
     {.exists = kHasWeb, .take = TakeEntry<kScripts>, .choices = ListEntries<kScripts>}},
    {"HTMLGEN.JSFile", 8321, {.exists = kHasWeb, .tell = TellNothing, .press = GenerateScript}},
    {"Export", 8332, {.exists = IsOtherStyle<OLE>, .tell = TellExport, .take = TakeExport}},
    {"Export.XML.UseTemplate",
     8333,
     {.exists = IsOtherStyle<OLE>, .shown = ExportsXml, .choices = ListTemplates}},
    {"Export.XML.HeadGroups", 8357, {.exists = IsOtherStyle<OLE, GRAPH>, .shown = ExportsXml}},
    {"Export.XML.IncludeWhitespace", 8361, {.exists = IsOtherStyle<OLE>, .shown = ExportsXml}},
    {"Export.XML.MetaDataType", 8334, {.exists = IsOtherStyle<OLE>, .shown = ExportsXml}},
    {"Export.XML.SaveMetaData", 8335, {.exists = IsOtherStyle<OLE>, .shown = ExportsXml}},
    {"Export.PDF.Method", 8363, {.exists = IsOtherStyle<OLE>, .shown = ExportsPdf, .choices = ListMethods}},
    {"Export.PDF.Distill.CustomPostScript", 8364, {.exists = IsOtherStyle<OLE>, .shown = ExportsPdf}},
    {"Export.PDF.XSLFOP.Print", 8365, {.exists = IsOtherStyle<OLE, COMPOSITE, GRAPH>, .shown = ExportsPdf}},
    {"Import", 8336, {.exists = IsOtherStyle<OLE>, .tell = TellImport, .take = TakeImport}},
    {"Import.XML.UseTemplate", 8337, {.exists = IsOtherStyle<OLE>, .choices = ListTemplates}},
    {"Import.XML.Trace", 8358, {.exists = IsOtherStyle<OLE, GRAPH>}},
    {"Import.XML.TraceFile", 8359, {.exists = IsOtherStyle<OLE>}},
};

// ---- Grids and crosstabs ----

// Off, or printed only.
bool ShowsGrid(const PZV_ITEM& item) {
    const int lines = SettingsOf(item).gridLines;
    return lines != 1 && lines != 3;
}

const PZV_PROPERTY kGrid[] = {
    {"Grid.Lines", 5988, {.exists = IsStyle<CROSSTAB>}},
    {"Grid.Lines", 5989, {.exists = IsStyle<PZV_STYLE::GRID>}},
    {"Grid.ColumnMove", 5990, {.shown = ShowsGrid}},
    {"Selected.Mouse", 5991, {.shown = ShowsGrid}},
    {"Row.Resize", 5992, {.shown = ShowsGrid}},
};

// ---- Labels ----

// The detail is as high as a label.
void FitDetail(const PZV_ITEM& item) {
    const HWND surface = item.painter.surface;
    pzvEdit(item.painter, PZVSTEP_CHANGE, {PZV_DESIGN{}}, [&] {
        const int height = kxDrawGetLYtoPY(surface, SettingsOf(item).label.height);
        const HSECTION detail = item.painter.object->detail;
        kxDrawSectionSize(surface, detail,
                          height - kxDrawGetLYtoPY(surface, kxDrawGetSectionHeight(surface, detail)));
    });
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

// A stock has a unit of its own.
bool TakeStock(const PZV_ITEM& item, const PZV_PROPERTY&, const std::string& name) {
    const PZV_PAINTER& painter = item.painter;
    const PZV_LABELSPEC stock = pzvReadLabelStock(name);
    const int stockInch = stock.units == PZV_THOUSANDTHCENTIMETRE ? 2540 : 1000;
    pzvEditDesign(item.painter, PZVSTEP_CHANGE, [&](zve::Object& design) {
        zve::Element& object = design.need(zve::Section::OBJECT);
        const auto take = [&](std::span<const StockValue> values, int inch) {
            for (const StockValue& each : values)
                object.set(each.property, std::to_string(MulDiv(stock.*each.value, inch, stockInch)));
        };
        object.set("label.name", name);
        object.set("label.sheet", stock.sheetFeed ? "yes" : "no");
        object.set("label.shape", std::string(pzvLabelShapeName(stock.shape)));
        take(kCounts, stockInch);
        take(kWidths, kxDrawGetPXtoLX(painter.surface, painter.dpiX));
        take(kHeights, kxDrawGetPYtoLY(painter.surface, painter.dpiY));
    });
    return true;
}

const PZV_PROPERTY kLabel[] = {
    {"redoLabel.Name",
     6008,
     {.engineName = "label.name", .take = TakeStock, .follow = FitDetail, .choices = ListStocks}},
    {"Label.Height", 5993, {.tell = pzvTellMeasure, .take = pzvTakeMeasure, .follow = FitDetail}},
    {"Label.Width", 5994, {.tell = pzvTellMeasure, .take = pzvTakeMeasure}},
    {"Label.Columns", 5995},
    {"Label.Rows", 5996},
    {"Label.Sheet", 5997},
    {"Label.TopDown", 5998},
    {"Label.Columns.Spacing", 5999, {.tell = pzvTellMeasure, .take = pzvTakeMeasure}},
    {"Label.Rows.Spacing", 6000, {.tell = pzvTellMeasure, .take = pzvTakeMeasure}},
};

}  // namespace

PZV_PROPERTIES pzvObjectProperties() {
    return kObject;
}

PZV_PROPERTIES pzvStyleProperties(PZV_STYLE style) {
    if (style == PZV_STYLE::GRID || style == CROSSTAB) return kGrid;
    return style == LABEL ? PZV_PROPERTIES(kLabel) : PZV_PROPERTIES();
}
