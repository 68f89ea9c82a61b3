// What the object as a whole is made of, beside its controls: its settings, bands and table. A rebuild
// replaces all of it at once.
#pragma once

#include <list>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "painter/object/control.h"

enum class PZV_STYLE : int { FORM, GRID, LABEL, GRAPH, CROSSTAB, COMPOSITE, OLE, RICHTEXT };

// ---- The table ----
// An unnamed one is called "number=what it shows".
using PZV_TABLECOLUMN = ZVE_COLUMN;

// A copy is a snapshot: nothing is shared.
struct PZV_TABLEDEF : ZVE_OBJECTHEADER {
    std::vector<PZV_TABLECOLUMN> columns;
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
struct PZV_HTMLSETTINGS {
    bool htmlObject = false;
    PZV_NUMBERATTR border, cellPadding, cellSpacing, generateCss, noWrap, width;
    PZV_NUMBERATTR clientEvents, clientValidation, clientComputedFields, clientFormatting, clientScriptable;
    PZV_NUMBERATTR generateJavaScript, pageSize, encodeSelfLinkArgs, netscapeLayers, tabIndexBase;
    PZV_TEXTATTR styleSheet, selfLink, selfLinkArgs, objectName, browser, htmlVersion, resourceBase;
    PZV_TEXTATTR commonJsFile, dateJsFile, numberJsFile, stringJsFile, userJsFile;
    bool operator==(const PZV_HTMLSETTINGS&) const = default;
};

struct PZV_EXPORTSETTINGS {
    bool hasXml = false;
    bool hasPdf = false;
    PZV_TEXTATTR useTemplate;
    PZV_NUMBERATTR headGroups, includeWhitespace;
    int metadataType = 0;
    int saveMetadata = 0;
    ZVE_XMLTEMPLATES templates;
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

struct PZV_RICHTEXT : ZVE_RICHTEXTSETTINGS {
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
    ZVE_PRINTSETTINGS print;
    ZVE_LABELSETTINGS label;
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
