// What the painter knows of a control. The surface keeps its place, font, pen, brush, background and text
// colour; the record keeps all else that the object's source says of it, also what nobody sees.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "engine/iterator/iterator.h"
#include "surface/surface.h"

// The numbers are those of the tools that place the controls.
enum class PZV_KIND : int {
    NONE = 0,
    POINTER = 1,
    TEXT = 2,
    COLUMN = 3,
    RECTANGLE = 4,
    LINE = 5,
    SELECTION = 6,  // several selected controls; lives only as long as they are selected
    BITMAP = 7,
    COMPUTE = 8,
    ELLIPSE = 9,
    ROUNDRECTANGLE = 10,
    TABLEBLOB = 13,
    GRAPH = 14,
    CROSSTAB = 15,
    REPORT = 18,
    OLE = 19,
    BUTTON = 20,
    GROUPBOX = 21,
};

// A text of the source with its expression. An empty text and a missing one are different things there.
struct PZV_TEXTATTR {
    std::optional<std::string> value;
    std::string expression;  // empty: there is none
    bool isSet() const { return value || !expression.empty(); }
    bool operator==(const PZV_TEXTATTR&) const = default;
};

struct PZV_NUMBERATTR {
    int value = 0;
    std::string expression;
    bool operator==(const PZV_NUMBERATTR&) const = default;
};

enum class PZV_SLIDEUP { NO, ALLABOVE, DIRECTLYABOVE };

struct PZV_FONTEXPRESSIONS {
    std::string height, width, weight, italic, underline, strikethrough;
    PZV_NUMBERATTR escapement;  // the surface shows all texts level
    bool operator==(const PZV_FONTEXPRESSIONS&) const = default;
};

// Expressions of what the surface holds for every control with a text.
struct PZV_TEXTLOOK {
    std::string border, color, backgroundColor;
    std::string text, alignment;  // of kinds that have them
    PZV_FONTEXPRESSIONS font;
    bool operator==(const PZV_TEXTLOOK&) const = default;
};

struct PZV_HTMLPART {
    PZV_TEXTATTR link, linkTarget, linkArgs, appendedHtml;
    PZV_NUMBERATTR valueIsHtml;
    bool operator==(const PZV_HTMLPART&) const = default;
};

struct PZV_TEXTPART {
    PZV_TEXTLOOK look;
    PZV_HTMLPART html;
    bool operator==(const PZV_TEXTPART&) const = default;
};

struct PZV_COLUMNPART {
    PZV_TEXTLOOK look;
    PZV_TEXTATTR format;
    PZV_HTMLPART html;
    std::optional<PZV_NUMBERATTR> protect;
    int alignment = 0;
    int border = 0;
    int columnNumber = 0;  // in the table, from 0
    int tabSequence = 0;
    int rowInDetail = 0;
    HGRIDCOLUMN gridColumn = nullptr;  // in the detail of a grid or crosstab

    // The style's bit, and its options in the high bits: see the engine's kEditStyle and its siblings.
    std::uint32_t editStyle = 0;
    std::string editStyleName;
    int limit = 0;            // or the number of radio buttons side by side, or the spin increment
    std::string editFormat;   // or the mask
    std::string spinRange;    // edit mask
    std::string childObject;  // drop-down child object, as all that follow to childLines
    std::string displayColumn, dataColumn;
    int childWidthPercent = 0;
    int childLines = 0;
    int imeMode = 0;
    std::string accelerator;

    bool bitmapName = false;
    bool focusRectangle = true;
    bool criteriaRequired = false;
    bool criteriaOverrideEdit = false;
    bool crosstabRepeat = false;
    bool rightToLeft = false;
    bool operator==(const PZV_COLUMNPART&) const = default;
};

struct PZV_COMPUTEPART {
    PZV_TEXTLOOK look;
    std::string expression;
    PZV_TEXTATTR format;
    PZV_HTMLPART html;
    int alignment = 0;
    int border = 0;
    int resultType = 0;                // the engine's column type; 0 while the expression isn't valid
    HGRIDCOLUMN gridColumn = nullptr;  // in the detail of a grid or crosstab
    bool crosstabRepeat = false;
    bool operator==(const PZV_COMPUTEPART&) const = default;
};

struct PZV_BUTTONPART {
    PZV_TEXTLOOK look;
    std::string action, verticalAlignment, horizontalAlignment, picture;  // expressions
    bool defaultPicture = false;
    bool suppressEventProcessing = false;
    bool enabled = true;
    bool operator==(const PZV_BUTTONPART&) const = default;
};

struct PZV_GROUPBOXPART {
    PZV_TEXTLOOK look;
    bool rightToLeft = false;
    bool operator==(const PZV_GROUPBOXPART&) const = default;
};

struct PZV_BITMAPPART {
    std::string border, fileName;  // expressions
    PZV_HTMLPART html;
    bool operator==(const PZV_BITMAPPART&) const = default;
};

struct PZV_TABLEBLOBPART {
    std::string table, dbColumn, keyClause, templateName, clientName, oleClass;
    std::string border;  // expression
    bool operator==(const PZV_TABLEBLOBPART&) const = default;
};

// Expressions of a line, and of the shapes; a line has no brush.
struct PZV_SHAPEPART {
    std::string penColor, penWidth, penStyle, brushColor, brushHatch, backgroundColor;
    bool operator==(const PZV_SHAPEPART&) const = default;
};

// All else of a graph is in the engine graph that the surface keeps.
struct PZV_GRAPHPART {
    std::string series, category, values;  // empty: none
    int range = 0;
    std::string border;  // expression
    // Of the engine graph's attributes, by their names in the source.
    std::map<std::string, std::string> expressions;
    bool operator==(const PZV_GRAPHPART&) const = default;
};

struct PZV_REPORTPART {
    std::string objectName, criteria;
    std::vector<std::string> nestedArguments;  // expressions
    PZV_ARGLIST arguments;                     // of the nested object, as far as it could be read
    std::string border;                        // expression
    bool newPage = false;
    bool trailFooter = false;
    bool operator==(const PZV_REPORTPART&) const = default;
};

struct PZV_OLEPART {
    std::string groupBy, target, clientName;
    std::string mapRetrieve, mapThematicDomain, mapGeographicDomain;  // type 1
    int type = 0;
    int activation = 0;
    int displayType = 0;
    int contentsAllowed = 0;
    int linkUpdateOptions = 0;
    int range = 0;
    int binaryIndex = 0;  // 0: the object has no data of its own
    std::string border;   // expression
    bool operator==(const PZV_OLEPART&) const = default;
};

// Says of a control which one it is, for as long as its painter lives: also when it was deleted and came
// back.
using PZV_CONTROLID = std::uint32_t;

struct PZV_CONTROL {
    PZV_KIND kind = PZV_KIND::NONE;
    PZV_CONTROLID id = 0;
    HGOB gob = nullptr;  // its user data is this record

    std::string name;  // lower case; change it with pzvSetControlName
    std::optional<std::string> tag;
    PZV_TEXTATTR pointer;
    PZV_NUMBERATTR visible{.value = 1, .expression = {}};
    // Expressions; those of a line are of x1, y1, x2 and y2.
    std::string x, y, width, height;

    bool resizeable = false;
    bool moveable = false;
    bool autosizesHeight = false;
    bool sizeToDisplay = false;
    bool slideLeft = false;
    bool hideSnaked = false;
    PZV_SLIDEUP slideUp = PZV_SLIDEUP::NO;

    // The alternative that belongs to the kind.
    std::variant<std::monostate, PZV_TEXTPART, PZV_COLUMNPART, PZV_COMPUTEPART, PZV_BUTTONPART,
                 PZV_GROUPBOXPART, PZV_BITMAPPART, PZV_TABLEBLOBPART, PZV_SHAPEPART, PZV_GRAPHPART,
                 PZV_REPORTPART, PZV_OLEPART>
        part;

    bool operator==(const PZV_CONTROL&) const = default;

    template <class Part>
    Part& as() {
        return std::get<Part>(part);
    }
    template <class Part>
    const Part& as() const {
        return std::get<Part>(part);
    }
    // Null for a control of another kind.
    template <class Part>
    Part* is() {
        return std::get_if<Part>(&part);
    }
};
