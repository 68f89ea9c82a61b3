// What the object as a whole is made of, beside its controls: its settings, bands and table. A rebuild
// replaces all of it at once.
#pragma once

#include <list>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "painter/control.h"

enum class PZV_STYLE : int { FORM, GRID, LABEL, GRAPH, CROSSTAB, COMPOSITE, OLE, RICHTEXT };

// ---- The table ----
struct PZV_TABLECOLUMN {
    std::string name;  // of an unnamed column "number=what it shows"
    std::string dbName, validation, validationMessage, initial, computeExpression;
    std::string values;  // display TAB data / display TAB data …
    std::uint32_t length = 0;
    std::uint8_t type = 0;  // the engine's column type
    std::uint8_t decimals = 0;
    bool key = false;
    bool update = false;
    bool criteriaDialog = false;
    bool identity = false;
    bool updateWhereClause = false;
    bool operator==(const PZV_TABLECOLUMN&) const = default;
};

struct PZV_UPDATEMETHOD {
    std::string procedure;  // empty: there is none
    std::vector<ZVE_UPDATEMETHOD::Argument> arguments;
    bool operator==(const PZV_UPDATEMETHOD&) const = default;
};

// A copy is a snapshot: nothing is shared.
struct PZV_TABLEDEF {
    ZVE_DATASOURCE dataSource = ZVE_DATASOURCE::NONE;
    std::string retrieve;  // the SELECT or the procedure's call
    std::string language, updateTable, filter;
    std::string savedRows;
    std::vector<ZVE_SORTKEY> sort;
    PZV_ARGLIST arguments;
    std::vector<PZV_TABLECOLUMN> columns;
    std::vector<std::string> crosstabData;
    int updateWhere = 0;
    bool updateKeyInPlace = false;
    bool retrieveAsNeeded = false;
    bool storedOnDisk = false;
    PZV_UPDATEMETHOD updateMethod, insertMethod, deleteMethod;
    bool operator==(const PZV_TABLEDEF&) const = default;
};

// ---- Bands ----
// The user data of a band's section.
struct PZV_BANDATTRS {
    std::string colorExpression, pointerExpression;
};

struct PZV_BAND {
    HSECTION section = nullptr;
    int bottom = 0;  // report units
};

struct PZV_HEADERBAND : PZV_BAND {
    int level = 0;  // 0 the header, n the n-th further one
};

struct PZV_GROUP {
    HSECTION header = nullptr;
    HSECTION trailer = nullptr;
    std::vector<std::string> by;
    std::vector<ZVE_SORTKEY> sort;
    bool newPage = false;
    bool resetPageCount = false;
};

// ---- Settings ----
struct PZV_PRINTSETTINGS {
    std::string documentName, printerName;
    int orientation = 0;
    int marginLeft = 0;
    int marginRight = 0;
    int marginTop = 0;
    int marginBottom = 0;
    int paperSize = 0;
    int paperSource = 0;
    int columns = 0;
    int columnWidth = 0;
    bool canUseDefaultPrinter = true;
    bool prompt = false;
    bool buttons = false;
    bool previewButtons = false;
    bool overridePrintJob = false;
    bool clipText = false;
    bool collate = false;
    bool operator==(const PZV_PRINTSETTINGS&) const = default;
};

struct PZV_LABELSETTINGS {
    std::string name;
    int width = 0;
    int height = 0;
    int rows = 0;
    int rowSpacing = 0;
    int columns = 0;
    int columnSpacing = 0;
    int ellipseHeight = 0;
    int ellipseWidth = 0;
    bool topDown = false;
    bool sheet = false;
    ZVE_LABELSHAPE shape = ZVE_LABELSHAPE::RECTANGLE;
    bool operator==(const PZV_LABELSETTINGS&) const = default;
};

struct PZV_HTMLSETTINGS {
    bool htmlObject = false;
    PZV_NUMBERATTR border, cellPadding, cellSpacing, generateCss, noWrap, width;
    PZV_NUMBERATTR clientEvents, clientValidation, clientComputedFields, clientFormatting, clientScriptable;
    PZV_NUMBERATTR generateJavaScript, pageSize, encodeSelfLinkArgs, netscapeLayers, tabIndexBase;
    PZV_TEXTATTR styleSheet, selfLink, selfLinkArgs, objectName, browser, htmlVersion, resourceBase;
    PZV_TEXTATTR commonJsFile, dateJsFile, numberJsFile, stringJsFile, userJsFile;
    bool operator==(const PZV_HTMLSETTINGS&) const = default;
};

struct PZV_XMLTEMPLATE {
    std::string name, comment, xml, encoding, publicId, systemId, internalSubset, options;
    bool operator==(const PZV_XMLTEMPLATE&) const = default;
};

struct PZV_EXPORTSETTINGS {
    bool hasXml = false;
    bool hasPdf = false;
    PZV_TEXTATTR useTemplate;
    PZV_NUMBERATTR headGroups, includeWhitespace;
    int metadataType = 0;
    int saveMetadata = 0;
    std::vector<PZV_XMLTEMPLATE> templates;
    int pdfMethod = 0;
    PZV_NUMBERATTR distillCustomPostScript, xslFopPrint;
    bool operator==(const PZV_EXPORTSETTINGS&) const = default;
};

struct PZV_IMPORTSETTINGS {
    PZV_TEXTATTR useTemplate;
    bool trace = false;
    std::string traceFile;
    bool operator==(const PZV_IMPORTSETTINGS&) const = default;
};

struct PZV_CROSSTAB {
    std::string columns, rows, values;
    // The expressions that those texts list; empty when one of them isn't valid.
    std::vector<std::string> columnList, rowList, valueList;
    std::vector<std::string> sourceNames;
    bool dynamic = false;
    bool operator==(const PZV_CROSSTAB&) const = default;
};

struct PZV_RICHTEXTFIELD {
    std::string name, expression, format;  // an expression only for a computed field
    int width = 0;
    int alignment = 0;
    bool visible = true;
    bool removesLine = false;
    bool multiLine = false;
    bool autosizesWidth = false;
    bool operator==(const PZV_RICHTEXTFIELD&) const = default;
};

struct PZV_RICHTEXT {
    std::string detail, header, footer;
    std::vector<PZV_RICHTEXTFIELD> computes, columns;
    bool headerFooter, wordWrap, popMenu, pictureFrame, inputFieldNamesVisible, inputFieldsVisible;
    bool tabsVisible, returnsVisible, spacesVisible, tabBar, rulerBar, toolBar, displayOnly;
    std::uint32_t inputFieldBackColor, backColor;
    std::string initialFile;
    // The editing windows; header and footer only where the object has them.
    HWND detailWindow = nullptr;
    HWND headerWindow = nullptr;
    HWND footerWindow = nullptr;
    bool operator==(const PZV_RICHTEXT&) const = default;
};

struct PZV_OBJECTDEF {
    PZV_STYLE style = PZV_STYLE::FORM;
    int units = 0;  // see kxDrawSetUnits
    int timerInterval = 0;
    int rowsPerDetail = 1;
    int rowResize = 0;
    int gridLines = 0;
    bool hideGrayLine = false;
    bool selectedMouse = false;
    bool gridColumnMove = false;
    PZV_TEXTATTR pointer;
    std::string colorExpression;
    std::string oleClientClass, oleClientName;
    PZV_PRINTSETTINGS print;
    PZV_LABELSETTINGS label;
    PZV_HTMLSETTINGS html;
    PZV_EXPORTSETTINGS exports;
    PZV_IMPORTSETTINGS imports;

    std::vector<PZV_HEADERBAND> headers;
    PZV_BAND detail, summary, footer;
    bool detailAutosizes = false;
    std::vector<PZV_GROUP> groups;  // from the outermost one
    std::list<PZV_BANDATTRS> bandAttributes;

    PZV_TABLEDEF table;
    std::string suppressedNames;  // whose repeated values are left out, separated by TABs
    std::optional<PZV_CROSSTAB> crosstab;
    std::optional<PZV_RICHTEXT> richText;
    // The one object of a graph or OLE presentation.
    HGOB graphOnly = nullptr;
    HGOB oleOnly = nullptr;
};
