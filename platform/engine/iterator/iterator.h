// What a compiled object says, in records: its settings, its table, its bands and their controls. A
// std::string_view shows a text of the object: it lives as long as the object does and stays unchanged.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/expression/request.h"

struct ZVE_OBJECT;
namespace zve {
struct Element;
}

// An attribute as the object states it. One that is unset has neither a value nor an expression.
struct ZVE_ATTR {
    std::string_view value;
    std::string_view expression;
    bool isSet = false;

    // The number that the value begins with; yes counts as 1.
    std::int32_t number(std::int32_t whenUnset = 0) const;
};

// ---- Settings of the whole object

struct ZVE_PRINTSETTINGS {
    std::string documentName, printerName;
    int orientation = 0, marginLeft = 0, marginRight = 0, marginTop = 0, marginBottom = 0, paperSize = 0,
        paperSource = 0;
    int columns = 0, columnWidth = 0;
    bool canUseDefaultPrinter = false, prompt = false, buttons = false, previewButtons = false,
         overridePrintJob = false, clipText = false, collate = false;
    bool operator==(const ZVE_PRINTSETTINGS&) const = default;
};

enum class ZVE_LABELSHAPE { ROUND_RECTANGLE, OVAL, RECTANGLE };

struct ZVE_LABELSETTINGS {
    std::string name;
    int width = 0, height = 0, rows = 0, rowSpacing = 0, columns = 0, columnSpacing = 0, ellipseHeight = 0,
        ellipseWidth = 0;
    bool topDown = false, sheet = false;
    ZVE_LABELSHAPE shape = ZVE_LABELSHAPE::RECTANGLE;
    bool operator==(const ZVE_LABELSETTINGS&) const = default;
};

struct ZVE_OBJECTSETTINGS {
    int units, processing, timerInterval, rowsPerDetail, rowResize, gridLines;
    ZVE_ATTR color, pointer;
    bool hideGrayLine, selectedMouse, gridColumnMove, html;
    std::string_view oleClientClass, oleClientName;
    ZVE_PRINTSETTINGS print;
    ZVE_LABELSETTINGS label;
};
ZVE_OBJECTSETTINGS zveGetObjectSettings(const ZVE_OBJECT* object);

struct ZVE_HTMLSETTINGS {
    ZVE_ATTR border, cellPadding, cellSpacing, generateCss, noWrap, width, styleSheet;
    ZVE_ATTR clientEvents, clientValidation, clientComputedFields, clientFormatting, clientScriptable;
    ZVE_ATTR generateJavaScript, pageSize, selfLink, selfLinkArgs, encodeSelfLinkArgs, objectName, browser;
    ZVE_ATTR htmlVersion, commonJsFile, dateJsFile, numberJsFile, stringJsFile, userJsFile, resourceBase;
    ZVE_ATTR netscapeLayers, tabIndexBase;
};
ZVE_HTMLSETTINGS zveGetHtmlSettings(const ZVE_OBJECT* object);

struct ZVE_RICHTEXTFIELD {
    std::string name, expression, format;  // an expression only for a computed field
    int width = 0, alignment = 0;
    bool visible = false, removesLine = false, multiLine = false, autosizesWidth = false;
    bool operator==(const ZVE_RICHTEXTFIELD&) const = default;
};

struct ZVE_RICHTEXTSETTINGS {
    std::string detail, header, footer;
    std::vector<ZVE_RICHTEXTFIELD> computes, columns;
    bool headerFooter = false, wordWrap = false, popMenu = false, pictureFrame = false,
         inputFieldNamesVisible = false, inputFieldsVisible = false;
    bool tabsVisible = false, returnsVisible = false, spacesVisible = false, tabBar = false, rulerBar = false,
         toolBar = false, displayOnly = false;
    std::uint32_t inputFieldBackColor = 0, backColor = 0;
    std::string initialFile;
    bool operator==(const ZVE_RICHTEXTSETTINGS&) const = default;
};
ZVE_RICHTEXTSETTINGS zveGetRichTextSettings(const ZVE_OBJECT* object);

// Fields that stand in a rich text without being defined: today's date, and the page.
struct ZVE_COMMONFIELD {
    std::string_view name, expression;
};
inline constexpr ZVE_COMMONFIELD ZVE_DATEFIELD{"zvdate", "today()"}, ZVE_PAGEFIELD{"zvpage", "page()"};

// Names of the columns whose repeated values are left out, separated by TABs.
std::string_view zveGetSparseNames(const ZVE_OBJECT* object);

// ---- Export and import

struct ZVE_XMLTEMPLATE {
    std::string name, comment, xml, encoding, publicId, systemId, internalSubset, options;
    bool operator==(const ZVE_XMLTEMPLATE&) const = default;
};

// The templates of an object in their order. Names are the same in any letter case.
class ZVE_XMLTEMPLATES {
  public:
    ZVE_XMLTEMPLATES() = default;
    explicit ZVE_XMLTEMPLATES(std::vector<ZVE_XMLTEMPLATE> templates) : all_(std::move(templates)) {}
    const std::vector<ZVE_XMLTEMPLATE>& all() const { return all_; }
    const ZVE_XMLTEMPLATE* find(std::string_view name) const;
    void store(ZVE_XMLTEMPLATE changed);  // in the place of the one that has its name, or behind all others
    bool remove(std::string_view name);   // false: there is none
    bool operator==(const ZVE_XMLTEMPLATES&) const = default;

  private:
    std::vector<ZVE_XMLTEMPLATE> all_;
};

struct ZVE_EXPORTSETTINGS {
    bool hasXml, hasPdf;  // whether the object says anything about them
    ZVE_ATTR useTemplate, headGroups, includeWhitespace;
    int metadataType, saveMetadata;
    ZVE_XMLTEMPLATES templates;
    int pdfMethod;
    ZVE_ATTR distillCustomPostScript, xslFopPrint;
};
ZVE_EXPORTSETTINGS zveGetExportSettings(const ZVE_OBJECT* object);
// Puts the templates behind what the object's export section says so far, in the place of those it had.
void zveWriteTemplates(const ZVE_XMLTEMPLATES& templates, zve::Element& section);
// What a new XML document declares.
std::string_view zveGetDefaultXmlEncoding();

struct ZVE_IMPORTSETTINGS {
    ZVE_ATTR useTemplate;
    bool trace;
    std::string_view traceFile;
};
ZVE_IMPORTSETTINGS zveGetImportSettings(const ZVE_OBJECT* object);

// ---- The table

struct ZVE_SORTKEY {
    std::string expression;
    bool descending = false;
    bool operator==(const ZVE_SORTKEY&) const = default;
};

enum class ZVE_ARGUMENTSOURCE { COLUMN = 1, COMPUTE, EXPRESSION, UNUSED };
enum class ZVE_ARGUMENTDIRECTION { IN = 1, OUT, INOUT };

// A stored procedure that takes the place of a generated statement.
struct ZVE_UPDATEMETHOD {
    struct Argument {
        std::string name;
        ZVE_ARGUMENTSOURCE source = ZVE_ARGUMENTSOURCE::UNUSED;
        std::string value;  // name of the column or computed field, or the expression
        bool originalValue = false;
        ZVE_ARGUMENTDIRECTION direction = ZVE_ARGUMENTDIRECTION::IN;
        bool operator==(const Argument&) const = default;
    };
    std::string procedure;  // empty: there is none
    std::vector<Argument> arguments;
    bool operator==(const ZVE_UPDATEMETHOD&) const = default;
};

enum class ZVE_DATASOURCE { NONE = 0, SELECT = 2, PROCEDURE = 3, EXTERNAL = 4 };

struct ZVE_OBJECTHEADER {
    ZVE_DATASOURCE dataSource = ZVE_DATASOURCE::NONE;
    std::string retrieve;  // the SELECT or the procedure's call
    std::string language, updateTable, filter;
    std::string savedRows;
    std::vector<ZVE_SORTKEY> sort;
    PZV_ARGLIST arguments;
    std::vector<std::string> crosstabData;
    int updateWhere = 0;
    bool updateKeyInPlace = false;
    bool retrieveAsNeeded = false;
    bool storedOnDisk = false;
    ZVE_UPDATEMETHOD updateMethod, insertMethod, deleteMethod;
    bool operator==(const ZVE_OBJECTHEADER&) const = default;
};
ZVE_OBJECTHEADER zveGetObjectHeader(const ZVE_OBJECT* object);

// Columns of large objects aren't among them: those belong to their controls.
struct ZVE_COLUMN {
    int number = 0;  // by which its controls know it, from 1; large objects count
    std::string name, dbName, validation, validationMessage, computeExpression, initial;
    std::string values;  // display TAB data / display TAB data …; a check box has a pair for each state
    std::uint32_t length = 0;
    std::uint8_t type = 0;
    std::uint8_t decimals = 0;
    bool key = false, update = false, criteriaDialog = false, identity = false, updateWhereClause = false;
    bool operator==(const ZVE_COLUMN&) const = default;
};
std::vector<ZVE_COLUMN> zveGetColumns(const ZVE_OBJECT* object);

// The number of a column by its own name or its control's, from 1; 0: there is none.
int zveFindColumnRef(const ZVE_OBJECT* object, std::string_view name);

// ---- Bands and controls

enum class ZVE_BANDKIND {
    HEADER = 1,
    DETAIL,
    SUMMARY,
    FOOTER,
    GROUP_HEADER,
    GROUP_TRAILER,
    BACKGROUND,
    FOREGROUND,
};

struct ZVE_GROUP {
    std::vector<std::string> by;
    std::vector<ZVE_SORTKEY> sort;
    bool newPage = false;
    bool resetPageCount = false;
};

using ZVE_CONTROL = zve::Element;

struct ZVE_BAND {
    ZVE_BANDKIND kind;
    const zve::Element* element = nullptr;  // that tells of it, if there is one
    int level = 0;                          // of a group from 1, of a header from 0
    bool isOneOfSeveral = false;            // headers only
    int height = 0;
    ZVE_ATTR color, pointer;
    bool autosizesHeight = false;  // the detail only
    ZVE_GROUP group;               // of a group's header
    std::vector<const ZVE_CONTROL*> controls;
};

// Up to the right edge of the last control, in pixels of 96 to the inch.
int zveGetObjectWidth(const ZVE_OBJECT* object);

// From top to bottom, between the background and the foreground layer. An object that isn't a label has a
// header, a detail, a summary and a footer, also where its source leaves out the empty ones.
std::vector<ZVE_BAND> zveGetBands(const ZVE_OBJECT* object);

enum class ZVE_CONTROLKIND {
    BITMAP,
    COLUMN,
    COMPUTE,
    ELLIPSE,
    LINE,
    RECTANGLE,
    ROUNDRECTANGLE,
    TEXT,
    TABLEBLOB,
    GRAPH,
    CROSSTAB,
    REPORT,
    OLE,
    BUTTON,
    GROUPBOX,
};
ZVE_CONTROLKIND zveGetControlKind(const ZVE_CONTROL& control);

// ---- Attributes of the controls

struct ZVE_COMMONATTRS {
    ZVE_ATTR visible, name, tag, pointer;
    bool resizeable, moveable, slideLeft, slideUpAllAbove, slideUpDirectlyAbove, hideSnaked;
};

struct ZVE_PLACE {
    ZVE_ATTR x, y, width, height;
};

struct ZVE_FONT {
    ZVE_ATTR height, width, weight, italic, underline, strikethrough, charset, pitch, family, face,
        escapement;
};

struct ZVE_BACKGROUND {
    ZVE_ATTR mode, color;
};

struct ZVE_PEN {
    ZVE_ATTR style, width, color;
};

struct ZVE_BRUSH {
    ZVE_ATTR color, hatch;
};

struct ZVE_HTML {
    ZVE_ATTR link, linkTarget, linkArgs, valueIsHtml, appendedHtml;
};

// What controls that show a text have in common.
struct ZVE_TEXTUALATTRS : ZVE_COMMONATTRS {
    ZVE_PLACE place;
    ZVE_FONT font;
    ZVE_BACKGROUND background;
    ZVE_ATTR color, border;
    bool autosizesHeight;
};

struct ZVE_TEXTATTRS : ZVE_TEXTUALATTRS {
    ZVE_ATTR text, alignment;
    ZVE_HTML html;
};

struct ZVE_GROUPBOXATTRS : ZVE_TEXTUALATTRS {
    ZVE_ATTR text;
    bool rightToLeft;
};

struct ZVE_BUTTONATTRS : ZVE_TEXTUALATTRS {
    ZVE_ATTR text, fileName, action, verticalAlignment, horizontalAlignment;
    bool defaultPicture, suppressEventProcessing, enabled;
};

struct ZVE_COMPUTEATTRS : ZVE_TEXTUALATTRS {
    ZVE_ATTR format, expression, alignment;
    ZVE_HTML html;
    bool crosstabRepeat;
};

// Bits of a column's edit style word.
inline constexpr std::uint32_t kEditStyle = 0x01;
inline constexpr std::uint32_t kDropDownListStyle = 0x02;
inline constexpr std::uint32_t kCheckBoxStyle = 0x04;
inline constexpr std::uint32_t kRadioButtonsStyle = 0x08;
inline constexpr std::uint32_t kDropDownChildStyle = 0x10;
inline constexpr std::uint32_t kEditMaskStyle = 0x20;

struct ZVE_COLUMNATTRS : ZVE_TEXTUALATTRS {
    ZVE_ATTR format, alignment, protect;
    ZVE_HTML html;
    std::uint32_t editStyle;  // the style and, in its high bits, the style's options
    std::string_view editStyleName, childObjectName, displayColumn, dataColumn, spinRange;
    std::string_view editFormat;  // or the mask
    int limit;                    // or the number of radio buttons side by side, or the spin increment
    int childWidthPercent, childLines, imeMode;
    int columnNumber;  // from 1
    int tabSequence, rowInDetail;
    std::string_view accelerator;  // one character, or none
    bool bitmapName, focusRectangle, criteriaRequired, criteriaOverrideEdit, crosstabRepeat, rightToLeft;
};

struct ZVE_BITMAPATTRS : ZVE_COMMONATTRS {
    ZVE_PLACE place;
    ZVE_ATTR fileName, invert, border;
    ZVE_HTML html;
};

struct ZVE_TABLEBLOBATTRS : ZVE_COMMONATTRS {
    ZVE_PLACE place;
    ZVE_ATTR border;
    std::string_view table, keyClause, dbColumn, templateName, oleClass, clientName;
};

struct ZVE_LINEATTRS : ZVE_COMMONATTRS {
    ZVE_ATTR x1, y1, x2, y2;
    ZVE_PEN pen;
    ZVE_BACKGROUND background;
};

struct ZVE_SHAPEATTRS : ZVE_COMMONATTRS {
    ZVE_PLACE place;
    ZVE_PEN pen;
    ZVE_BRUSH brush;
    ZVE_BACKGROUND background;
};

struct ZVE_ROUNDRECTATTRS : ZVE_SHAPEATTRS {
    ZVE_ATTR cornerWidth, cornerHeight;
};

struct ZVE_REPORTATTRS : ZVE_COMMONATTRS {
    ZVE_PLACE place;
    ZVE_ATTR border;
    std::string_view criteria, dataObject;
    std::vector<std::string> nestedArguments;
    bool autosizesHeight, newPage, trailFooter;
};

struct ZVE_OLEATTRS : ZVE_COMMONATTRS {
    ZVE_PLACE place;
    ZVE_ATTR border;
    std::string_view target, groupBy, clientName;
    std::string_view mapRetrieve, mapThematicDomain, mapGeographicDomain;
    int type, activation, displayType, contentsAllowed, linkUpdateOptions, range;
    int binaryIndex;  // 0: the object has no data of its own
    bool sizeToDisplay;
};

struct ZVE_CROSSTABATTRS {
    std::string_view columns, rows, values;
    std::vector<std::string> sourceNames;
    bool crosstabOnly, dynamic;
};

struct ZVE_GRAPHTEXT : ZVE_FONT {
    ZVE_ATTR orientation, backColor, textColor, alignment, displayExpression, autosize, format;
};

struct ZVE_GRAPHAXISATTRS {
    ZVE_ATTR autoScale, displayEveryNLabels, dropLines, frame, label, majorDivisions, majorGridLine, majorTic;
    ZVE_ATTR maximumValue, minimumValue, maxValDateTime, minValDateTime, minorDivisions, minorGridLine;
    ZVE_ATTR minorTic, originLine, primaryLine, roundTo, roundToUnit, scaleType, scaleValue, secondaryLine;
    ZVE_ATTR shadeBackEdge, sort;
    ZVE_GRAPHTEXT text, labelText;
    int dataType;  // of the expression: 1 text, 2 number, 3 date and time, 4 date, 5 time; 0 without one
};

struct ZVE_GRAPHATTRS : ZVE_COMMONATTRS {
    ZVE_PLACE place;
    ZVE_ATTR graphType, color, backColor, shadeColor, perspective, rotation, spacing, depth, elevation;
    ZVE_ATTR overlapPercent, border, legend, title;
    ZVE_ATTR series, category, values;
    ZVE_GRAPHTEXT titleText, legendText, pieText;
    ZVE_GRAPHAXISATTRS seriesAxis, categoryAxis, valuesAxis;
    int range;
    bool sizeToDisplay;
};

// Each is for controls of its own kind. Where the table or the whole object has a say, it is asked for too.
ZVE_TEXTATTRS zveGetTextAttrs(const ZVE_CONTROL& control);
ZVE_GROUPBOXATTRS zveGetGroupBoxAttrs(const ZVE_CONTROL& control);
ZVE_BUTTONATTRS zveGetButtonAttrs(const ZVE_CONTROL& control);
ZVE_COMPUTEATTRS zveGetComputeAttrs(const ZVE_CONTROL& control);
// Of a computed field; 0 when its expression is no longer valid.
int zveGetResultType(const ZVE_OBJECT* object, const ZVE_CONTROL& control);
ZVE_COLUMNATTRS zveGetColumnAttrs(const ZVE_CONTROL& control);
ZVE_BITMAPATTRS zveGetBitmapAttrs(const ZVE_CONTROL& control);
ZVE_TABLEBLOBATTRS zveGetTableBlobAttrs(const ZVE_OBJECT* object, const ZVE_CONTROL& control);
ZVE_LINEATTRS zveGetLineAttrs(const ZVE_CONTROL& control);
ZVE_SHAPEATTRS zveGetRectangleAttrs(const ZVE_CONTROL& control);
ZVE_SHAPEATTRS zveGetEllipseAttrs(const ZVE_CONTROL& control);
ZVE_ROUNDRECTATTRS zveGetRoundRectAttrs(const ZVE_CONTROL& control);
ZVE_REPORTATTRS zveGetReportAttrs(const ZVE_CONTROL& control);
ZVE_OLEATTRS zveGetOleAttrs(const ZVE_CONTROL& control);
ZVE_CROSSTABATTRS zveGetCrosstabAttrs(const ZVE_OBJECT* object, const ZVE_CONTROL& control);
ZVE_GRAPHATTRS zveGetGraphAttrs(const ZVE_OBJECT* object, const ZVE_CONTROL& control);

// ---- Only hosts call this ----
std::uint8_t zveGetColumnRefType(const ZVE_OBJECT* object, int column);
