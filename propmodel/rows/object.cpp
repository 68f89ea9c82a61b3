// The object as a whole: its paper, its output for the web and other programs, and what its presentation
// adds.
#include <algorithm>

#include "dialogs/datasource/arguments.h"
#include "engine/iterator/lists.h"
#include "engine/property/letter_case.h"
#include "generate/script_file.h"
#include "generate/web_lists.h"
#include "painter/editing/print_settings.h"
#include "painter/editing/units.h"
#include "painter/object/messages.h"
#include "painter/parts/columns.h"
#include "painter/parts/design.h"
#include "propmodel/rows/descriptors.h"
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

bool SetUnits(const PZV_ITEM& item, const PZV_PROPERTY&, const std::string& value) {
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
bool SetArguments(const PZV_ITEM& item, const PZV_PROPERTY& row, const std::string& value) {
    const std::string fault = pzvArgumentFault(zve::parseArguments(zve::argumentsOfGrid(value)));
    return fault.empty() ? pzvStore(item, row, value) : pzvRefuseFor(item, fault);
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
bool SetEntry(const PZV_ITEM& item, const PZV_PROPERTY& row, const std::string& value) {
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

// Several columns need a width: that of all that stands in one.
void GiveColumnWidth(const PZV_ITEM& item) {
    StoreInObject(item, "print.columns.width", std::to_string(kxDrawGetGobMaxX(item.painter.surface)));
}
void FollowColumns(const PZV_ITEM& item) {
    const ZVE_PRINTSETTINGS print = SettingsOf(item).print;
    if (print.columns > 1 && print.columnWidth == 0) GiveColumnWidth(item);
}
bool SetColumnWidth(const PZV_ITEM& item, const PZV_PROPERTY& row, const std::string& value) {
    const bool isNone = value.find_first_of("123456789") == value.npos;
    if (!isNone || SettingsOf(item).print.columns <= 1) return pzvSetMeasure(item, row, value);
    GiveColumnWidth(item);
    return false;
}

std::optional<std::string> OpenPrintPage(const PZV_ITEM& item, HWND owner) {
    PZV_SHEET<PZV_PRINTSPEC> page{.record = pzvPrintSpecOf(item.painter),
                                  .units = item.painter.object->units};
    const std::string title = LoadString(zvResources(), texts::kPrintPage);
    const PROPSHEETPAGE pages[] = {forms::PageOf(PZV_PRINTPAGE, title, PZV_PSXpspecDlgProc, page)};
    if (forms::ShowSheet(owner, title, pages)) pzvInvokePrintSpecUpdate(item.painter, page.record);
    return std::nullopt;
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
bool SetExport(const PZV_ITEM& item, const PZV_PROPERTY&, const std::string& value) {
    item.chosen.exportFormat = zve::numberIn(value);
    return true;
}
std::string TellImport(const PZV_ITEM&, const PZV_PROPERTY&) {
    return "0";
}
bool SetImport(const PZV_ITEM&, const PZV_PROPERTY&, const std::string& value) {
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
    {"redoUnits",
     CHOICE("General", "Units", "Korvex (0)|Pixels (1)|1/1000 Inch (2)|1/1000 Centimeter (3)",
            "0|1|2|3") "\tOrder=1",
     {.engineName = "units", .set = SetUnits}},
    {"TimerInterval", NUMBER("General", "Timer Interval") "\tOrder=2\tMin=0"},
    {"Color", FONT("General", "3", "long", "backcolor", "Color"), {.tell = TellColor}},
    {"HideGrayLine",
     SWITCH("General", "Hide Gray Line on page break", "yes", "no"),
     {.exists = IsOtherStyle<GRAPH>, .shown = HasGroups}},
    {"HTMLZV", SWITCH("General", "HTML Zevoform", "yes", "no"), {.exists = kHasWeb}},
    {"Nest_Arguments",
     "DataType=string\tDivider=Composite\tGroup=General\tOrder=4\tStyle=Grid\tStyles=EditText|"
     "SingleChoice\tLabel=Retrieval "
     "Arguments\tvalues=pipe\tHeaders=Name|Type\t1=Items1\tItems1=string|number|date|time|datetime",
     {.exists = IsStyle<COMPOSITE>, .tell = TellArguments, .set = SetArguments}},
    {"Pointer", POINTER("Pointer")},
    {"Print.DocumentName", LINE("Print Specifications", "Document Name")},
    {"Print.PrinterName", LINE("Print Specifications", "Printer Name")},
    {"Print.Margin.Left",
     MEASURE("Print Specifications", "Left Margin"),
     {.tell = pzvTellMeasure, .set = pzvSetMeasure}},
    {"Print.Margin.Right",
     MEASURE("Print Specifications", "Right Margin"),
     {.tell = pzvTellMeasure, .set = pzvSetMeasure}},
    {"Print.Margin.Top",
     MEASURE("Print Specifications", "Top Margin"),
     {.tell = pzvTellMeasure, .set = pzvSetMeasure}},
    {"Print.Margin.Bottom",
     MEASURE("Print Specifications", "Bottom Margin"),
     {.tell = pzvTellMeasure, .set = pzvSetMeasure}},
    {"Print.Orientation",
     CHOICE("Print Specifications", "Paper Orientation", "Default (0)|Landscape (1)|Portrait (2)", "0|1|2")},
    {"Print.Paper.Size",
     "DataType=string\tGroup=Print Specifications\tStyle=SingleChoice\tLabel=Paper Size",
     {.choices = ListPaperSizes, .press = OpenPrintPage}},
    {"Print.Paper.Source",
     CHOICE("Print Specifications", "Paper Source",
            "Default (0)|Upper (1)|Lower (2)|Middle (3)|Manual (4)|Envelope (5)|Envelope manual "
            "(6)|Auto (7)|Tractor (8)|Smallfmt (9)|Largefmt (10)|Large Capacity (11)|Cassette (14)",
            "0|1|2|3|4|5|6|7|8|9|10|11|14")},
    {"Print.Default.Printer", PRINT_FLAG("Can Use Default Printer")},
    {"Print.Prompt", PRINT_FLAG("Prompt Before Printing")},
    {"Print.Preview.Buttons", PRINT_FLAG("Display Buttons - Print Preview")},
    {"Print.Buttons", PRINT_FLAG("Display Buttons - Print")},
    {"Print.Cliptext", PRINT_FLAG("Clip Text"), {.exists = IsOtherStyle<GRAPH>}},
    {"Print.Overrideprintjob", PRINT_FLAG("Override Print Job"), {.exists = IsOtherStyle<GRAPH>}},
    {"Print.Collate.Copies", PRINT_FLAG("Collate Copies"), {.exists = IsOtherStyle<GRAPH>}},
    {"Print.Columns",
     NUMBER("Print Specifications", "Newspaper Columns Across") "\tMin=1",
     {.exists = IsOtherStyle<LABEL>, .follow = FollowColumns}},
    {"Print.Columns.Width",
     MEASURE("Print Specifications", "Newspaper Columns Width"),
     {.exists = IsOtherStyle<LABEL>, .tell = pzvTellMeasure, .set = SetColumnWidth}},
    {"HTMLTABLE.Border", NUMBER("HTML Table", "Border") "\tExpression=true", {.exists = kHasWeb}},
    {"HTMLTABLE.CellSpacing", NUMBER("HTML Table", "Cell Spacing") "\tExpression=true", {.exists = kHasWeb}},
    {"HTMLTABLE.CellPadding", NUMBER("HTML Table", "Cell Padding") "\tExpression=true", {.exists = kHasWeb}},
    {"HTMLTABLE.Width", NUMBER("HTML Table", "Width") "\tExpression=true", {.exists = kHasWeb}},
    {"HTMLTABLE.NoWrap", HTML_FLAG("HTML Table", "No Wrap"), {.exists = kHasWeb}},
    {"HTMLTABLE.GenerateCSS", HTML_FLAG("HTML Table", "Generate CSS"), {.exists = kHasWeb}},
    {"HTMLGEN.PageSize", NUMBER("HTML Generation", "Rows Per Page") "\tExpression=true", {.exists = kHasWeb}},
    {"HTMLGEN.GenerateJavaScript", HTML_FLAG("HTML Generation", "Generate JavaScript"), {.exists = kHasWeb}},
    {"HTMLGEN.ClientEvents", HTML_FLAG("HTML Generation", "Client Events"), {.exists = kHasWeb}},
    {"HTMLGEN.ClientValidation", HTML_FLAG("HTML Generation", "Client Validation"), {.exists = kHasWeb}},
    {"HTMLGEN.ClientComputedFields",
     HTML_FLAG("HTML Generation", "Client Computed Fields"),
     {.exists = kHasWeb}},
    {"HTMLGEN.ClientFormatting", HTML_FLAG("HTML Generation", "Client Formatting"), {.exists = kHasWeb}},
    {"HTMLGEN.ClientScriptable", HTML_FLAG("HTML Generation", "Client Scriptable"), {.exists = kHasWeb}},
    {"HTMLGEN.Browser",
     "DataType=String\tGroup=HTML Generation\tStyle=SingleChoice\tLabel=Browser\tItems=Mozilla/3.x () : "
     "Netscape 3.x|Mozilla/4.x (): Netscape 4.x|Mozilla/2.0 (compatible; MSIE 3.x;) : Microsoft Internet "
     "Explorer 3.0|Mozilla/4.0 (compatible; MSIE 4.x;) : Microsoft Internet Explorer 4.0|Mozilla/4.0 "
     "(compatible; MSIE 5.x;) : Microsoft Internet Explorer 5.0\tedit=true\tHelp=911\tExpression=true",
     {.exists = kHasWeb}},
    {"HTMLGEN.NetscapeLayers", HTML_FLAG("HTML Generation", "Use Layers for Netscape"), {.exists = kHasWeb}},
    {"HTMLGEN.HTMLVersion",
     LINE("HTML Generation", "HTML Version") "\tHelp=911\tExpression=true",
     {.exists = kHasWeb}},
    {"HTMLGEN.ObjectName",
     LINE("HTML Generation", "Object Name") "\tHelp=911\tExpression=true",
     {.exists = kHasWeb}},
    {"HTMLGEN.SelfLink",
     LINE("HTML Generation", "Self Link") "\tHelp=911\tExpression=true",
     {.exists = kHasWeb}},
    {"HTMLGEN.SelfLinkArgs",
     LINE("HTML Generation", "Self Link Arguments") "\tMultiLine=true\tHelp=911",
     {.exists = kHasWeb, .set = pzvSetLinkArguments}},
    {"HTMLGEN.EncodeSelfLinkArgs",
     HTML_FLAG("HTML Generation", "Encode Self Link Arguments"),
     {.exists = kHasWeb}},
    {"HTMLGEN.TabIndexBase",
     NUMBER("HTML Generation", "TabIndex Base") "\tExpression=true",
     {.exists = kHasWeb}},
    {"HTMLGEN.ResourceBase",
     JAVASCRIPT("Resource Base"),
     {.exists = kHasWeb, .set = SetEntry<kResourceBases>, .choices = ListEntries<kResourceBases>}},
    {"HTMLGEN.CommonJSFile",
     JAVASCRIPT("Common Class Filename"),
     {.exists = kHasWeb, .set = SetEntry<kScripts>, .choices = ListEntries<kScripts>}},
    {"HTMLGEN.DateJSFile",
     JAVASCRIPT("DateTime Management Filename"),
     {.exists = kHasWeb, .set = SetEntry<kScripts>, .choices = ListEntries<kScripts>}},
    {"HTMLGEN.NumberJSFile",
     JAVASCRIPT("Number Format Filename"),
     {.exists = kHasWeb, .set = SetEntry<kScripts>, .choices = ListEntries<kScripts>}},
    {"HTMLGEN.StringJSFile",
     JAVASCRIPT("String Format Filename"),
     {.exists = kHasWeb, .set = SetEntry<kScripts>, .choices = ListEntries<kScripts>}},
    {"HTMLGEN.UserJSFile",
     JAVASCRIPT("User Class Filename"),
     {.exists = kHasWeb, .set = SetEntry<kScripts>, .choices = ListEntries<kScripts>}},
    {"HTMLGEN.JSFile",
     "DataType=Boolean\tGroup=JavaScript Generation\tStyle=Command\tLabel=Generate File",
     {.exists = kHasWeb, .tell = TellNothing, .press = GenerateScript}},
    {"Export",
     CHOICE("Data Export", "Format to configure", "XML|PDF", "0|1") "\tHelp=911",
     {.exists = IsOtherStyle<OLE>, .tell = TellExport, .set = SetExport}},
    {"Export.XML.UseTemplate",
     "DataType=String\tGroup=Data Export\tStyle=SingleChoice\tLabel=Use Template\tHelp=911\tExpression=true",
     {.exists = IsOtherStyle<OLE>, .shown = ExportsXml, .choices = ListTemplates}},
    {"Export.XML.HeadGroups",
     EXPORT_FLAG("Iterate Header for Groups"),
     {.exists = IsOtherStyle<OLE, GRAPH>, .shown = ExportsXml}},
    {"Export.XML.IncludeWhitespace",
     EXPORT_FLAG("Include Whitespace"),
     {.exists = IsOtherStyle<OLE>, .shown = ExportsXml}},
    {"Export.XML.MetaDataType",
     CHOICE("Data Export", "Meta Data Type", "XMLNone!|XMLSchema!|XMLDTD!", "0|1|2") "\tHelp=911",
     {.exists = IsOtherStyle<OLE>, .shown = ExportsXml}},
    {"Export.XML.SaveMetaData",
     CHOICE("Data Export", "Save Meta Data", "MetaDataInternal!|MetaDataExternal!", "0|1") "\tHelp=911",
     {.exists = IsOtherStyle<OLE>, .shown = ExportsXml}},
    {"Export.PDF.Method",
     CHOICE("Data Export", "Method", "Distill!|XSLFOP!", "0|1") "\tHelp=911",
     {.exists = IsOtherStyle<OLE>, .shown = ExportsPdf, .choices = ListMethods}},
    {"Export.PDF.Distill.CustomPostScript",
     EXPORT_FLAG("Distill Custom PostScript"),
     {.exists = IsOtherStyle<OLE>, .shown = ExportsPdf}},
    {"Export.PDF.XSLFOP.Print",
     EXPORT_FLAG("Print Using XSLFOP"),
     {.exists = IsOtherStyle<OLE, COMPOSITE, GRAPH>, .shown = ExportsPdf}},
    {"Import",
     CHOICE("Data Import", "Format to configure", "XML", "0") "\tHelp=911",
     {.exists = IsOtherStyle<OLE>, .tell = TellImport, .set = SetImport}},
    {"Import.XML.UseTemplate",
     "DataType=String\tGroup=Data Import\tStyle=SingleChoice\tLabel=Use Template\tHelp=911\tExpression=true",
     {.exists = IsOtherStyle<OLE>, .choices = ListTemplates}},
    {"Import.XML.Trace",
     SWITCH("Data Import", "Trace XML Import", "yes", "no") "\tHelp=911",
     {.exists = IsOtherStyle<OLE, GRAPH>}},
    {"Import.XML.TraceFile",
     LINE("Data Import", "Trace File Name") "\tHelp=911",
     {.exists = IsOtherStyle<OLE>}},
};

// ---- Grids and crosstabs ----

// Off, or printed only.
bool ShowsGrid(const PZV_ITEM& item) {
    const int lines = SettingsOf(item).gridLines;
    return lines != 1 && lines != 3;
}

const PZV_PROPERTY kGrid[] = {
    {"Grid.Lines",
     CHOICE("General", "Display", "On (0)|Off (1)|Display Only (2)|Print Only (3)",
            "0|1|2|3") "\tDivider=Crosstab",
     {.exists = IsStyle<CROSSTAB>}},
    {"Grid.Lines",
     CHOICE("General", "Display", "On (0)|Off (1)|Display Only (2)|Print Only (3)",
            "0|1|2|3") "\tDivider=Grid",
     {.exists = IsStyle<PZV_STYLE::GRID>}},
    {"Grid.ColumnMove", SWITCH("General", "Column Moving", "yes", "no"), {.shown = ShowsGrid}},
    {"Selected.Mouse", SWITCH("General", "Mouse Selection", "yes", "no"), {.shown = ShowsGrid}},
    {"Row.Resize", SWITCH("General", "Row Resize", "1", "0"), {.shown = ShowsGrid}},
};

}  // namespace

PZV_PROPERTIES pzvObjectProperties() {
    return kObject;
}

PZV_PROPERTIES pzvStyleProperties(PZV_STYLE style) {
    if (style == PZV_STYLE::GRID || style == CROSSTAB) return kGrid;
    return style == LABEL ? pzvLabelProperties() : PZV_PROPERTIES();
}
