// All properties of the object language with their defaults, and the order in which they are written.
// Everything that reads or writes an object goes by these rows, through table.h: only what is built into the
// engine includes them.
#pragma once

#include "engine/property/row.h"

namespace zve {

constexpr PropertyRow referring(Refers refers, PropertyRow row) {
    row.refers = refers;
    return row;
}

// Texts of a graph and its axes share one set of display attributes.
#define GRAPH_DISPLAY_ROWS(PREFIX)                                                                           \
    {PREFIX "backcolor", NUMBER, GRAPHS, true, "0"}, {PREFIX "alignment", NUMBER, GRAPHS, true, "0"},        \
        {PREFIX "autosize", NUMBER, GRAPHS, true, "0"},                                                      \
        {PREFIX "font.charset", NUMBER, GRAPHS, true, "0", Choices::CHARSET},                                \
        {PREFIX "font.escapement", NUMBER, GRAPHS, true, "0"}, {PREFIX "font.face", TEXT, GRAPHS, true},     \
        {PREFIX "font.family", NUMBER, GRAPHS, true, "0", Choices::FAMILY},                                  \
        {PREFIX "font.height", NUMBER, GRAPHS, true, "0"}, {PREFIX "font.width", NUMBER, GRAPHS, true, "0"}, \
        {PREFIX "font.italic", SWITCH, GRAPHS, true, "0"},                                                   \
        {PREFIX "font.orientation", NUMBER, GRAPHS, true, "0"},                                              \
        {PREFIX "font.pitch", NUMBER, GRAPHS, true, "0", Choices::PITCH},                                    \
        {PREFIX "font.strikethrough", SWITCH, GRAPHS, true, "0"},                                            \
        {PREFIX "font.underline", SWITCH, GRAPHS, true, "0"},                                                \
        {PREFIX "font.weight", NUMBER, GRAPHS, true, "400"}, {PREFIX "format", TEXT, GRAPHS, true},          \
        {PREFIX "textcolor", NUMBER, GRAPHS, true, "0"}, {                                                   \
        PREFIX "displayexpression", TEXT, GRAPHS, true                                                       \
    }

#define GRAPH_AXIS_ROWS(AXIS)                                                                              \
    {AXIS ".autoscale", NUMBER, GRAPHS, true, "0"},                                                        \
        {AXIS ".displayeverynlabels", NUMBER, GRAPHS, true, "0"},                                          \
        {AXIS ".droplines", NUMBER, GRAPHS, true, "0"}, {AXIS ".frame", NUMBER, GRAPHS, true, "0"},        \
        {AXIS ".label", TEXT, GRAPHS, true}, {AXIS ".majordivisions", NUMBER, GRAPHS, true, "0"},          \
        {AXIS ".majorgridline", NUMBER, GRAPHS, true, "0"}, {AXIS ".majortic", NUMBER, GRAPHS, true, "0"}, \
        {AXIS ".maximumvalue", TEXT, GRAPHS, true}, {AXIS ".minimumvalue", TEXT, GRAPHS, true},            \
        {AXIS ".maxvaldatetime", TEXT, GRAPHS, true}, {AXIS ".minvaldatetime", TEXT, GRAPHS, true},        \
        {AXIS ".minordivisions", NUMBER, GRAPHS, true, "0"},                                               \
        {AXIS ".minorgridline", NUMBER, GRAPHS, true, "0"}, {AXIS ".minortic", NUMBER, GRAPHS, true, "0"}, \
        {AXIS ".originline", NUMBER, GRAPHS, true, "0"}, {AXIS ".primaryline", NUMBER, GRAPHS, true, "0"}, \
        {AXIS ".roundto", TEXT, GRAPHS, true}, {AXIS ".roundtounit", NUMBER, GRAPHS, true, "0"},           \
        {AXIS ".scaletype", NUMBER, GRAPHS, true, "0"}, {AXIS ".scalevalue", NUMBER, GRAPHS, true, "0"},   \
        {AXIS ".secondaryline", NUMBER, GRAPHS, true, "0"},                                                \
        {AXIS ".shadebackedge", NUMBER, GRAPHS, true, "0"}, {AXIS ".sort", NUMBER, GRAPHS, true, "0"},     \
        GRAPH_DISPLAY_ROWS(AXIS ".dispattr."), GRAPH_DISPLAY_ROWS(AXIS ".labeldispattr.")

namespace detail {
using namespace homes;
using enum ValueKind;
using enum Refers;

// Every property there is. Rows of one name follow each other; the first one gives the name its id.
constexpr PropertyRow ROWS[] = {
    // Places and looks of controls
    {"band", WORD, CONTROLS | CROSSTABS, false, "detail"},
    {"x", NUMBER, BOXED, true, "0"},
    {"y", NUMBER, BOXED, true, "0"},
    {"height", NUMBER, BOXED | BANDS, true, "0"},
    {"height", NUMBER, LAYERS, true, "-1"},
    {"width", NUMBER, BOXED | HTMLTABLES, true, "0"},
    {"x1", NUMBER, LINES, true, "0"},
    {"y1", NUMBER, LINES, true, "0"},
    {"x2", NUMBER, LINES, true, "0"},
    {"y2", NUMBER, LINES, true, "0"},
    {"name", WORD, CONTROLS | TABLE_COLUMNS},
    {"name", TEXT, TEMPLATES},
    {"tag", TEXT, CONTROLS},
    {"pointer", TEXT, CONTROLS | BANDS | LAYERS | OBJECTS, true},
    {"visible", SWITCH, CONTROLS, true, "1"},
    {"resizeable", SWITCH, CONTROLS, false, "0"},
    {"moveable", SWITCH, CONTROLS, false, "0"},
    {"sizetodisplay", SWITCH, CONTROLS, false, "0"},
    {"hidesnaked", TOGGLE, CONTROLS, false, "0"},
    {"slideleft", FLAG, CONTROLS, false, "no"},
    {"slideup", WORD, CONTROLS, false, "no", Choices::SLIDE_UP},
    {"height.autosize", FLAG, TEXTUAL | REPORTS | in(DETAIL), false, "no"},
    {"width.autosize", FLAG, FIELDS, false, "no"},
    {"border", NUMBER, BORDERED | HTMLTABLES, true, "0"},
    {"color", NUMBER, TEXTUAL | GRAPHS | BANDS | OBJECTS, true, "0"},
    {"color", NUMBER, LAYERS, true, "-1"},
    {"alignment", NUMBER, TEXTS | FIELDS, true, "0"},
    {"text", TEXT, TEXTS | in(BUTTON, GROUPBOX) | BANDS, true},
    {"righttoleft", SWITCH, in(COLUMN, GROUPBOX), false, "0"},
    {"html.link", TEXT, LINKED, true},
    {"html.linktarget", TEXT, LINKED, true},
    referring(BY_NAMED_EXPRESSIONS, {"html.linkargs", TEXT, LINKED}),
    {"html.valueishtml", TOGGLE, LINKED, true, "0"},
    {"html.appendedhtml", TEXT, LINKED, true},
    {"font.face", TEXT, TEXTUAL},
    {"font.height", NUMBER, TEXTUAL, true, "0"},
    {"font.width", NUMBER, TEXTUAL, true, "0"},
    {"font.weight", NUMBER, TEXTUAL, true, "400"},
    {"font.family", NUMBER, TEXTUAL, false, "0", Choices::FAMILY},
    {"font.pitch", NUMBER, TEXTUAL, false, "0", Choices::PITCH},
    {"font.charset", NUMBER, TEXTUAL, false, "0", Choices::CHARSET},
    {"font.italic", SWITCH, TEXTUAL, true, "0"},
    {"font.underline", SWITCH, TEXTUAL, true, "0"},
    {"font.strikethrough", SWITCH, TEXTUAL, true, "0"},
    {"font.escapement", NUMBER, TEXTUAL, true, "0"},
    {"background.mode", NUMBER, TEXTUAL | SHAPES | LINES, false, "0"},
    {"background.color", NUMBER, TEXTUAL | SHAPES | LINES, true, "536870912"},
    {"brush.hatch", NUMBER, SHAPES, true, "0"},
    {"brush.color", NUMBER, SHAPES, true, "0"},
    {"pen.style", NUMBER, SHAPES | LINES, true, "0"},
    {"pen.width", NUMBER, SHAPES | LINES, true, "0"},
    {"pen.color", NUMBER, SHAPES | LINES, true, "0"},
    {"ellipseheight", NUMBER, in(ROUNDRECTANGLE), false, "0"},
    {"ellipsewidth", NUMBER, in(ROUNDRECTANGLE), false, "0"},

    // Buttons, pictures and fields
    {"filename", TEXT, in(BUTTON, BITMAP), true},
    {"defaultpicture", FLAG, BUTTONS, false, "no"},
    {"suppresseventprocessing", FLAG, BUTTONS, false, "no"},
    {"enabled", FLAG, BUTTONS, false, "yes"},
    {"action", NUMBER, BUTTONS, true, "0"},
    {"vtextalign", NUMBER, BUTTONS, true, "0"},
    {"htextalign", NUMBER, BUTTONS, true, "0"},
    {"invert", SWITCH, in(BITMAP), false, "0"},
    {"expression", EXPRESSION, in(COMPUTE)},
    {"format", TEXT, FIELDS, true},
    {"crosstab.repeat", FLAG, FIELDS, false, "no"},
    {"lineremove", FLAG, FIELDS, false, "no"},
    {"multiline", FLAG, FIELDS, false, "no"},
    referring(BY_NUMBER, {"id", NUMBER, COLUMNS | BLOBS, false, "0"}),
    {"tabsequence", NUMBER, COLUMNS, false, "0"},
    {"protect", NUMBER, COLUMNS, true, "0"},
    {"row_in_detail", NUMBER, COLUMNS, false, "1"},
    {"bitmapname", FLAG, COLUMNS, false, "no"},
    {"accelerator", TEXT, COLUMNS, false, "", Choices::KEY},
    {"criteria.required", FLAG, COLUMNS, false, "no"},
    {"criteria.override_edit", FLAG, COLUMNS, false, "no"},

    // Edit styles
    {"edit.name", TEXT, COLUMNS},
    {"edit.limit", NUMBER, COLUMNS, false, "0"},
    {"edit.case", WORD, COLUMNS, false, "any", Choices::CASE},
    {"edit.format", TEXT, COLUMNS},
    {"edit.focusrectangle", FLAG, COLUMNS, false, "yes"},
    {"edit.autoselect", FLAG, COLUMNS, false, "no"},
    {"edit.password", FLAG, COLUMNS, false, "no"},
    {"edit.required", FLAG, COLUMNS, false, "no"},
    {"edit.nilisnull", FLAG, COLUMNS, false, "no"},
    {"edit.autohscroll", FLAG, COLUMNS, false, "no"},
    {"edit.autovscroll", FLAG, COLUMNS, false, "no"},
    {"edit.hscrollbar", FLAG, COLUMNS, false, "no"},
    {"edit.vscrollbar", FLAG, COLUMNS, false, "no"},
    {"edit.displayonly", FLAG, COLUMNS, false, "no"},
    {"edit.codetable", FLAG, COLUMNS, false, "no"},
    {"edit.validatecode", FLAG, COLUMNS, false, "no"},
    {"edit.imemode", NUMBER, COLUMNS, false, "0"},
    {"ddlb.limit", NUMBER, COLUMNS, false, "0"},
    {"ddlb.sorted", FLAG, COLUMNS, false, "no"},
    {"ddlb.allowedit", FLAG, COLUMNS, false, "no"},
    {"ddlb.case", WORD, COLUMNS, false, "any", Choices::CASE},
    {"ddlb.required", FLAG, COLUMNS, false, "no"},
    {"ddlb.nilisnull", FLAG, COLUMNS, false, "no"},
    {"ddlb.autohscroll", FLAG, COLUMNS, false, "no"},
    {"ddlb.vscrollbar", FLAG, COLUMNS, false, "no"},
    {"ddlb.showlist", FLAG, COLUMNS, false, "no"},
    {"ddlb.useasborder", FLAG, COLUMNS, false, "no"},
    {"ddlb.imemode", NUMBER, COLUMNS, false, "0"},
    {"checkbox.text", TEXT, COLUMNS},
    {"checkbox.on", TEXT, COLUMNS},
    {"checkbox.off", TEXT, COLUMNS},
    {"checkbox.other", TEXT, COLUMNS},
    {"checkbox.lefttext", FLAG, COLUMNS, false, "no"},
    {"checkbox.scale", FLAG, COLUMNS, false, "no"},
    {"checkbox.threed", FLAG, COLUMNS, false, "no"},
    {"checkbox.threestates", FLAG, COLUMNS, false, "no"},
    {"radiobuttons.columns", NUMBER, COLUMNS, false, "0"},
    {"radiobuttons.lefttext", FLAG, COLUMNS, false, "no"},
    {"radiobuttons.scale", FLAG, COLUMNS, false, "no"},
    {"radiobuttons.threed", FLAG, COLUMNS, false, "no"},
    {"ddzv.name", WORD, COLUMNS, false, "", Choices::NAME_OR_NONE},
    {"ddzv.displaycolumn", WORD, COLUMNS, false, "", Choices::NAME_OR_NONE},
    {"ddzv.datacolumn", WORD, COLUMNS, false, "", Choices::NAME_OR_NONE},
    {"ddzv.percentwidth", NUMBER, COLUMNS, false, "0"},
    {"ddzv.lines", NUMBER, COLUMNS, false, "0"},
    {"ddzv.limit", NUMBER, COLUMNS, false, "0"},
    {"ddzv.allowedit", FLAG, COLUMNS, false, "no"},
    {"ddzv.useasborder", FLAG, COLUMNS, false, "no"},
    {"ddzv.case", WORD, COLUMNS, false, "any", Choices::CASE},
    {"ddzv.required", FLAG, COLUMNS, false, "no"},
    {"ddzv.nilisnull", FLAG, COLUMNS, false, "no"},
    {"ddzv.autohscroll", FLAG, COLUMNS, false, "no"},
    {"ddzv.imemode", NUMBER, COLUMNS, false, "0"},
    {"ddzv.hsplitscroll", FLAG, COLUMNS, false, "no"},
    {"ddzv.hscrollbar", FLAG, COLUMNS, false, "no"},
    {"ddzv.vscrollbar", FLAG, COLUMNS, false, "no"},
    {"ddzv.autoretrieve", FLAG, COLUMNS, false, "yes"},
    {"ddzv.showlist", FLAG, COLUMNS, false, "no"},
    {"editmask.required", FLAG, COLUMNS, false, "no"},
    {"editmask.autoskip", FLAG, COLUMNS, false, "no"},
    {"editmask.useformat", FLAG, COLUMNS, false, "no"},
    {"editmask.readonly", FLAG, COLUMNS, false, "no"},
    {"editmask.codetable", FLAG, COLUMNS, false, "no"},
    {"editmask.spin", FLAG, COLUMNS, false, "no"},
    {"editmask.mask", TEXT, COLUMNS},
    {"editmask.imemode", NUMBER, COLUMNS, false, "0"},
    {"editmask.spinrange", RANGE, COLUMNS},
    {"editmask.spinincr", NUMBER, COLUMNS, false, "0"},
    {"editmask.focusrectangle", FLAG, COLUMNS, false, "yes"},

    // Nested reports, embedded objects and large objects of the database
    {"dataobject", TEXT, REPORTS},
    {"criteria", TEXT, REPORTS},
    referring(BY_ARGUMENTS, {"nest_arguments", LIST, REPORTS}),
    {"newpage", FLAG, REPORTS | GROUPS, false, "no"},
    {"trail_footer", FLAG, REPORTS, false, "yes"},
    referring(BY_COMMAS, {"groupby", TEXT, OLES}),
    referring(BY_COMMAS, {"target", TEXT, OLES}),
    {"clientname", TEXT, OLES},
    referring(BY_EXPRESSION, {"clientname", TEXT, BLOBS}),
    {"oleclass", TEXT, BLOBS},
    {"table", TEXT, BLOBS},
    referring(BY_PLACEHOLDERS, {"keyclause", TEXT, BLOBS}),
    {"template", TEXT, BLOBS},
    {"binaryindex", NUMBER, OLES, false, "0"},
    {"smi_retrieve", TEXT, OLES},
    {"smi_thematic_domain", TEXT, OLES},
    {"smi_geo_domain", TEXT, OLES},
    {"activation", NUMBER, OLES, false, "0"},
    {"linkupdateoptions", NUMBER, OLES, false, "0"},
    {"contentsallowed", NUMBER, OLES, false, "0"},
    {"displaytype", NUMBER, OLES, false, "0"},

    // Graphs
    {"graphtype", NUMBER, GRAPHS, true, "7"},
    {"perspective", NUMBER, GRAPHS, true, "0"},
    {"rotation", NUMBER, GRAPHS, true, "0"},
    {"backcolor", NUMBER, GRAPHS, true, "0"},
    {"shadecolor", NUMBER, GRAPHS, true, "0"},
    {"range", NUMBER, GRAPHS | OLES, false, "0"},
    {"overlappercent", NUMBER, GRAPHS, true, "0"},
    {"spacing", NUMBER, GRAPHS, true, "0"},
    {"elevation", NUMBER, GRAPHS, true, "0"},
    {"depth", NUMBER, GRAPHS, true, "0"},
    {"title", TEXT, GRAPHS, true},
    {"legend", NUMBER, GRAPHS, true, "0"},
    {"series", EXPRESSION, GRAPHS},
    {"category", EXPRESSION, GRAPHS},
    GRAPH_DISPLAY_ROWS("dispattr."),
    GRAPH_DISPLAY_ROWS("title.dispattr."),
    GRAPH_DISPLAY_ROWS("legend.dispattr."),
    GRAPH_DISPLAY_ROWS("pie.dispattr."),
    GRAPH_AXIS_ROWS("series"),
    GRAPH_AXIS_ROWS("category"),
    GRAPH_AXIS_ROWS("values"),

    // The object
    {"units", NUMBER, OBJECTS, false, "0"},
    {"timer_interval", NUMBER, OBJECTS, false, "0"},
    {"processing", NUMBER, OBJECTS, false, "0"},
    {"HTMLZV", FLAG, OBJECTS, false, "no"},
    {"hidegrayline", FLAG, OBJECTS, false, "no"},
    {"rows_per_detail", NUMBER, OBJECTS, false, "1"},
    {"row.resize", SWITCH, OBJECTS, false, "0"},
    {"ole.client.class", TEXT, OBJECTS},
    {"ole.client.name", TEXT, OBJECTS},
    {"grid.lines", NUMBER, OBJECTS, false, "0"},
    {"grid.columnmove", FLAG, OBJECTS, false, "yes"},
    {"selected.mouse", FLAG, OBJECTS, false, "yes"},
    {"crosstab.dynamic", FLAG, OBJECTS, false, "no"},
    {"print.printername", TEXT, OBJECTS},
    {"print.documentname", TEXT, OBJECTS},
    {"print.orientation", NUMBER, OBJECTS, false, "0"},
    {"print.margin.left", NUMBER, OBJECTS, false, "0"},
    {"print.margin.right", NUMBER, OBJECTS, false, "0"},
    {"print.margin.top", NUMBER, OBJECTS, false, "0"},
    {"print.margin.bottom", NUMBER, OBJECTS, false, "0"},
    {"print.paper.source", NUMBER, OBJECTS, false, "0"},
    {"print.paper.size", NUMBER, OBJECTS, false, "0"},
    {"print.canusedefaultprinter", FLAG, OBJECTS, false, "yes"},
    {"print.prompt", FLAG, OBJECTS, false, "no"},
    {"print.buttons", FLAG, OBJECTS, false, "no"},
    {"print.preview.buttons", FLAG, OBJECTS, false, "no"},
    {"print.cliptext", FLAG, OBJECTS, false, "no"},
    {"print.overrideprintjob", FLAG, OBJECTS, false, "no"},
    {"print.collate", FLAG, OBJECTS, false, "yes"},
    {"print.columns", NUMBER, OBJECTS, false, "1"},
    {"print.columns.width", NUMBER, OBJECTS, false, "0"},
    {"label.name", TEXT, OBJECTS},
    {"label.width", NUMBER, OBJECTS, false, "0"},
    {"label.height", NUMBER, OBJECTS, false, "0"},
    {"label.rows", NUMBER, OBJECTS, false, "0"},
    {"label.rows.spacing", NUMBER, OBJECTS, false, "0"},
    {"label.columns", NUMBER, OBJECTS, false, "0"},
    {"label.columns.spacing", NUMBER, OBJECTS, false, "0"},
    {"label.topdown", FLAG, OBJECTS, false, "no"},
    {"label.sheet", FLAG, OBJECTS, false, "no"},
    {"label.shape", WORD, OBJECTS, false, "", Choices::LABEL_SHAPE},
    {"label.ellipse_height", NUMBER, OBJECTS, false, "0"},
    {"label.ellipse_width", NUMBER, OBJECTS, false, "0"},
    {"richtext.headerfooter", FLAG, OBJECTS, false, "no"},
    {"richtext.wordwrap", FLAG, OBJECTS, false, "no"},
    {"richtext.popmenu", FLAG, OBJECTS, false, "no"},
    {"richtext.pictureframe", FLAG, OBJECTS, false, "no"},
    {"richtext.inputfieldnamesvisible", FLAG, OBJECTS, false, "no"},
    {"richtext.inputfieldsvisible", FLAG, OBJECTS, false, "no"},
    {"richtext.tabsvisible", FLAG, OBJECTS, false, "no"},
    {"richtext.returnsvisible", FLAG, OBJECTS, false, "no"},
    {"richtext.spacesvisible", FLAG, OBJECTS, false, "no"},
    {"richtext.tabbar", FLAG, OBJECTS, false, "no"},
    {"richtext.rulerbar", FLAG, OBJECTS, false, "no"},
    {"richtext.toolbar", FLAG, OBJECTS, false, "no"},
    {"richtext.displayonly", FLAG, OBJECTS, false, "no"},
    {"richtext.inputfieldbackcolor", NUMBER, OBJECTS, false, "0"},
    {"richtext.backcolor", NUMBER, OBJECTS, false, "0"},
    {"richtext.initialfile", TEXT, OBJECTS},

    // Groups
    {"level", NUMBER, GROUPS, false, "0"},
    {"header.height", NUMBER, GROUPS, false, "0"},
    {"header.color", NUMBER, GROUPS, true, "536870912"},
    {"header.pointer", TEXT, GROUPS, true},
    {"trailer.height", NUMBER, GROUPS, false, "0"},
    {"trailer.color", NUMBER, GROUPS, true, "536870912"},
    {"trailer.pointer", TEXT, GROUPS, true},
    referring(BY_LIST, {"by", LIST, GROUPS}),
    {"resetpagecount", FLAG, GROUPS, false, "no"},

    // The table, its data source and its columns
    {"column", LIST, 0},  // begins a column; no value of the table
    {"crosstabdata", TEXT, TABLES},
    {"retrieve", TEXT, TABLES},
    {"procedure", TEXT, TABLES},
    {"unbound", FLAG, TABLES, false, "no"},
    {"language", TEXT, TABLES},
    {"update", FLAG, TABLE_COLUMNS, false, "no"},
    {"update", TEXT, TABLES},
    {"updatewhere", NUMBER, TABLES, false, "0"},
    {"updatekeyinplace", FLAG, TABLES, false, "no"},
    {"retrieve.asneeded", FLAG, TABLES, false, "no"},
    {"data.storage", WORD, TABLES, false, "memory"},
    {"filter", EXPRESSION, TABLES},
    {"arguments", LIST, TABLES, false, "", Choices::ARGUMENTS},
    referring(BY_SORT_KEYS, {"sort", TEXT, TABLES | GROUPS}),
    {"update.method.type", WORD, TABLES},
    {"update.method", TEXT, TABLES},
    referring(BY_METHOD_ARGUMENTS, {"update.method.arguments", LIST, TABLES}),
    {"insert.method.type", WORD, TABLES},
    {"insert.method", TEXT, TABLES},
    referring(BY_METHOD_ARGUMENTS, {"insert.method.arguments", LIST, TABLES}),
    {"delete.method.type", WORD, TABLES},
    {"delete.method", TEXT, TABLES},
    referring(BY_METHOD_ARGUMENTS, {"delete.method.arguments", LIST, TABLES}),
    {"type", WORD, TABLE_COLUMNS | in(Section::STYLE)},
    {"type", NUMBER, OLES, false, "0"},
    {"compute", EXPRESSION, TABLE_COLUMNS},
    {"updatewhereclause", FLAG, TABLE_COLUMNS, false, "no"},
    {"key", FLAG, TABLE_COLUMNS, false, "no"},
    {"identity", FLAG, TABLE_COLUMNS, false, "no"},
    {"dbname", TEXT, TABLE_COLUMNS},
    {"initial", TEXT, TABLE_COLUMNS},
    {"values", TEXT, TABLE_COLUMNS | CROSSTABS},
    {"values", EXPRESSION, GRAPHS},
    {"validation", EXPRESSION, TABLE_COLUMNS},
    {"validationmsg", EXPRESSION, TABLE_COLUMNS},
    {"criteria.dialog", FLAG, TABLE_COLUMNS, false, "no"},

    // Crosstab, suppressed repeats
    {"crosstabonly", FLAG, CROSSTABS, false, "no"},
    {"columns", TEXT, CROSSTABS},
    {"rows", TEXT, CROSSTABS},
    {"sourcenames", TEXT, CROSSTABS},
    referring(BY_TABS, {"names", TEXT, in(SPARSE)}),

    // Web output
    {"cellpadding", NUMBER, HTMLTABLES, true, "0"},
    {"cellspacing", NUMBER, HTMLTABLES, true, "0"},
    {"generatecss", TOGGLE, HTMLTABLES, true, "0"},
    {"nowrap", TOGGLE, HTMLTABLES, true, "0"},
    {"stylesheet", TEXT, HTMLTABLES},
    {"clientevents", TOGGLE, HTMLGENS, true, "1"},
    {"clientvalidation", TOGGLE, HTMLGENS, true, "1"},
    {"clientcomputedfields", TOGGLE, HTMLGENS, true, "1"},
    {"clientformatting", TOGGLE, HTMLGENS, true, "0"},
    {"clientscriptable", TOGGLE, HTMLGENS, true, "0"},
    {"generatejavascript", TOGGLE, HTMLGENS, true, "1"},
    {"encodeselflinkargs", TOGGLE, HTMLGENS, true, "1"},
    {"netscapelayers", TOGGLE, HTMLGENS, true, "0"},
    {"pagesize", NUMBER, HTMLGENS, true, "0"},
    {"tabindexbase", NUMBER, HTMLGENS, true, "0"},
    {"selflink", TEXT, HTMLGENS, true},
    referring(BY_NAMED_EXPRESSIONS, {"selflinkargs", TEXT, HTMLGENS}),
    {"objectname", TEXT, HTMLGENS, true},
    {"browser", TEXT, HTMLGENS, true},
    {"htmlversion", TEXT, HTMLGENS, true},
    {"commonjsfile", TEXT, HTMLGENS, true},
    {"datejsfile", TEXT, HTMLGENS, true},
    {"numberjsfile", TEXT, HTMLGENS, true},
    {"stringjsfile", TEXT, HTMLGENS, true},
    {"userjsfile", TEXT, HTMLGENS, true},
    {"resourcebase", TEXT, HTMLGENS, true},

    // Export and import
    {"usetemplate", TEXT, EXPORTS | IMPORTS, true},
    {"headgroups", SWITCH, EXPORTS, true, "1"},
    {"includewhitespace", SWITCH, EXPORTS, true, "0"},
    {"metadatatype", NUMBER, EXPORTS, false, "0"},
    {"savemetadata", NUMBER, EXPORTS, false, "0"},
    {"comment", TEXT, TEMPLATES},
    {"encoding", TEXT, TEMPLATES},
    {"internalsubset", TEXT, TEMPLATES},
    {"publicid", TEXT, TEMPLATES},
    {"systemid", TEXT, TEMPLATES},
    {"xml", TEXT, TEMPLATES},
    {"options", TEXT, TEMPLATES},
    {"trace", FLAG, IMPORTS, false, "no"},
    {"tracefile", TEXT, IMPORTS},
    {"method", NUMBER, PDFS, false, "0"},
    {"distill.custompostscript", SWITCH, PDFS, true, "0"},
    {"xslfop.print", SWITCH, PDFS, true, "0"},

    // State of a running object
    {"syntax.modified", FLAG, VIEWS, false, "no"},
    {"readonly", FLAG, VIEWS, false, "no"},
    {"zoom", NUMBER, VIEWS, false, "100"},
    {"export", NUMBER, VIEWS, false, "0"},  // the format whose settings are shown
    {"import", NUMBER, VIEWS, false, "0"},
    {"message.title", TEXT, VIEWS},
    {"selected", TEXT, VIEWS},
    {"horizontalscrollsplit", NUMBER, VIEWS, false, "0"},
    {"horizontalscrollposition", NUMBER, VIEWS, false, "0"},
    {"horizontalscrollposition2", NUMBER, VIEWS, false, "0"},
    {"print.preview", FLAG, VIEWS, false, "no"},
    {"print.preview.zoom", NUMBER, VIEWS, false, "100"},
    {"print.preview.rulers", FLAG, VIEWS, false, "no"},
    {"print.filename", TEXT, VIEWS},
    {"print.copies", NUMBER, VIEWS, false, "1"},
    {"print.page.range", TEXT, VIEWS},
    {"print.page.rangeinclude", NUMBER, VIEWS, false, "0"},
    {"help.file", TEXT, VIEWS},
    {"help.command", NUMBER, VIEWS, false, "0"},
    {"help.typeid.setfilter", TEXT, VIEWS},
    {"help.typeid.retrieve.argument", TEXT, VIEWS},
    {"help.typeid.importfile", TEXT, VIEWS},
    {"help.typeid.setsort", TEXT, VIEWS},
    {"help.typeid.setcrosstab", TEXT, VIEWS},
    {"help.typeid.setsortexpr", TEXT, VIEWS},
    {"help.typeid.saveas", TEXT, VIEWS},
    {"help.typeid.retrieve.criteria", TEXT, VIEWS},

    // The text that asks for a new object
    {"report", FLAG, in(Section::STYLE), false, "no"},
    {"vertical_size", NUMBER, in(Section::STYLE), false, "0"},
};
}  // namespace detail

#undef GRAPH_AXIS_ROWS
#undef GRAPH_DISPLAY_ROWS

namespace detail {
// ---- The written order ----
// A property without a place here stands behind the others of its section, and only where it is set.
// Keys as they follow each other, with "!" behind those that are always written, and their value where it
// isn't the property table's. "font." stands for all that begin so, in the order of that table; of an edit
// style only those count that the column has.
#define BOX "x! y! height! width! "
#define HTML "html.link html.linktarget html.linkargs html.valueishtml! html.appendedhtml "
#define COMMON "name tag pointer visible! resizeable moveable sizetodisplay hidesnaked slideleft slideup "
#define FONT                                                                                   \
    "font.face! font.height! font.weight! font.family! font.pitch! font.charset! font.italic " \
    "font.underline font.strikethrough font.escapement font. "
#define BACKGROUND_KEYS "background.mode! background.color! "
#define PEN "pen.style! pen.width! pen.color! "
#define SHAPE BOX COMMON "brush.hatch! brush.color! " PEN BACKGROUND_KEYS
#define EDIT_STYLES                                                                                       \
    "edit.name edit.limit! edit.case! edit.format edit.focusrectangle edit.autoselect! edit.password "    \
    "edit.required edit.nilisnull edit.autohscroll edit.autovscroll edit.hscrollbar edit.imemode! edit. " \
    "ddlb.limit! ddlb.sorted ddlb.allowedit! ddlb.case! ddlb. ddlb.imemode! "                             \
    "checkbox.text! checkbox.on! checkbox.off! checkbox.other checkbox.lefttext checkbox.scale! "         \
    "checkbox.threed! checkbox. ddzv.name! ddzv.displaycolumn! ddzv.datacolumn! ddzv.percentwidth! "      \
    "ddzv.lines! ddzv.limit! ddzv.allowedit! ddzv.useasborder! ddzv.case! ddzv.required ddzv.nilisnull "  \
    "ddzv.autohscroll ddzv.imemode! ddzv. radiobuttons.columns! radiobuttons.lefttext "                   \
    "radiobuttons.scale! radiobuttons.threed! editmask.required editmask.autoskip editmask.useformat "    \
    "editmask.readonly editmask.codetable editmask.spin editmask.mask! editmask.imemode! editmask. "

struct Order {
    Section section;
    std::string_view keys;
};
constexpr Order ORDERS[] = {
    {Section::OBJECT,
     "units! timer_interval! color!1073741824 processing! HTMLZV! print.printername! print.documentname! "
     "print.orientation! print.margin.left! print.margin.right! print.margin.top! print.margin.bottom! "
     "print.paper.source! print.paper.size! print.canusedefaultprinter! print.prompt! print.buttons! "
     "print.preview.buttons! print.cliptext! print.overrideprintjob! print.collate! hidegrayline! "
     "print.columns print.columns.width label. crosstab.dynamic rows_per_detail row.resize pointer "
     "ole.client.class ole.client.name grid.lines grid.columnmove selected.mouse richtext. "},
    {Section::HEADER, "height! color!536870912 pointer text "},
    {Section::DETAIL, "height! color!536870912 pointer text height.autosize "},
    {Section::SUMMARY, "height! color!536870912 pointer "},
    {Section::FOOTER, "height! color!536870912 pointer text "},
    {Section::TABLE,
     "update.method.type update.method update.method.arguments insert.method.type insert.method "
     "insert.method.arguments delete.method.type delete.method delete.method.arguments column crosstabdata "
     "retrieve "
     "procedure unbound language update updatewhere updatekeyinplace retrieve.asneeded data.storage filter "
     "arguments sort "},
    {Section::TABLE_COLUMN,
     "type compute update updatewhereclause! key identity name dbname initial values validation "
     "validationmsg criteria.dialog "},
    {Section::GROUP,
     "level! header.height! trailer.height! by! newpage resetpagecount header.color! header.pointer "
     "trailer.color! trailer.pointer sort "},
    {Section::TEXT,
     "band! alignment! text border! color! " BOX HTML COMMON FONT BACKGROUND_KEYS "height.autosize "},
    {Section::BUTTON,
     "band! text! filename defaultpicture suppresseventprocessing enabled! action! border! color! " BOX
     "vtextalign! htextalign! " COMMON FONT BACKGROUND_KEYS},
    {Section::GROUPBOX,
     "band! text! border! color! " BOX COMMON FONT BACKGROUND_KEYS "height.autosize righttoleft "},
    {Section::COMPUTE, "band! alignment! expression! border! color! " BOX
                       "format " HTML COMMON FONT BACKGROUND_KEYS "height.autosize crosstab.repeat "},
    {Section::COLUMN,
     "band! id! alignment! tabsequence! border! color! " BOX "format " HTML "protect row_in_detail " COMMON
     "height.autosize bitmapname accelerator righttoleft " EDIT_STYLES
     "criteria.required criteria.override_edit crosstab.repeat " FONT BACKGROUND_KEYS},
    {Section::BITMAP, "band! filename! " BOX "border! html. invert " COMMON},
    {Section::RECTANGLE, "band! " SHAPE},
    {Section::ELLIPSE, "band! " SHAPE},
    {Section::ROUNDRECTANGLE, "band! ellipseheight! ellipsewidth! " SHAPE},
    {Section::LINE, "band! x1! y1! x2! y2! " COMMON PEN BACKGROUND_KEYS},
    {Section::REPORT, "band! dataobject! " BOX
                      "border! height.autosize criteria! nest_arguments newpage trail_footer! " COMMON},
    {Section::OLE,
     "band! " BOX
     "border! groupby target clientname range! binaryindex type smi_retrieve smi_thematic_domain "
     "smi_geo_domain activation! linkupdateoptions! contentsallowed! displaytype! " COMMON},
    {Section::TABLEBLOB,
     "band! table! keyclause! template! id! " BOX "border! oleclass! clientname! " COMMON},
    {Section::GRAPH,
     "band! height! width! graphtype! perspective! rotation! color! backcolor! shadecolor! range! border! "
     "overlappercent! spacing! elevation! depth! x! y! " COMMON
     "series category values title title.dispattr. legend legend.dispattr. pie.dispattr. series. series.sort "
     "category. category.sort values. "},
    {Section::CROSSTAB, "band! crosstabonly columns! rows! values! sourcenames! "},
    {Section::HTMLTABLE, "border! cellpadding cellspacing generatecss nowrap width stylesheet "},
    {Section::HTMLGEN,
     "clientevents! clientvalidation! clientcomputedfields! clientformatting! clientscriptable! "
     "generatejavascript! pagesize selflink selflinkargs encodeselflinkargs! objectname browser htmlversion "
     "commonjsfile datejsfile numberjsfile stringjsfile userjsfile resourcebase netscapelayers! "
     "tabindexbase "},
    {Section::EXPORT_XML, "usetemplate headgroups includewhitespace metadatatype savemetadata "},
    {Section::TEMPLATE, "comment encoding internalsubset name publicid systemid xml options "},
    {Section::IMPORT_XML, "usetemplate trace tracefile "},
    {Section::EXPORT_PDF, "method distill.custompostscript xslfop.print "},
};

// A rich text has no controls and nothing of what only those need. Its other sections are as everywhere.
constexpr Order RICH_TEXT_ORDERS[] = {
    {Section::OBJECT,
     "units! timer_interval! color!1073741824 processing! print.printername! print.documentname! "
     "print.orientation! print.margin.left! print.margin.right! print.margin.top! print.margin.bottom! "
     "print.paper.source! print.paper.size! print.canusedefaultprinter! print.prompt! print.cliptext! "
     "print.overrideprintjob! print.collate! pointer richtext.headerfooter! richtext.wordwrap! "
     "richtext.popmenu! richtext.pictureframe! richtext.inputfieldnamesvisible! "
     "richtext.inputfieldsvisible! richtext.tabsvisible! richtext.returnsvisible! richtext.spacesvisible! "
     "richtext.inputfieldbackcolor! richtext.backcolor! richtext.tabbar! richtext.rulerbar! "
     "richtext.toolbar! richtext.displayonly! "},
    {Section::HEADER, "text! "},
    {Section::DETAIL, "text! "},
    {Section::FOOTER, "text! "},
    {Section::COMPUTE,
     "name! visible! lineremove! multiline! width.autosize!yes width! alignment! format![general] "
     "expression! "},
    {Section::COLUMN,
     "name! id! visible! lineremove! multiline! width.autosize!yes width! alignment! tabsequence! "
     "format![general] "},
    {Section::HTMLTABLE, "border!1 cellpadding! cellspacing! generatecss!no nowrap!yes "},
};

#undef BOX
#undef HTML
#undef COMMON
#undef FONT
#undef BACKGROUND_KEYS
#undef PEN
#undef SHAPE
#undef EDIT_STYLES
}  // namespace detail

}  // namespace zve
