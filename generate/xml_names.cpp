#include "generate/xml_names.h"

#include <algorithm>
#include <span>
#include <utility>

#include "engine/graph/graph.h"
#include "engine/object/model.h"

namespace {

using enum zve::Section;
using Name = std::pair<zve::Section, std::string_view>;

constexpr Name kElements[] = {
    {OBJECT, "BaseDefinition"},
    {HEADER, "Header"},
    {DETAIL, "Detail"},
    {SUMMARY, "Summary"},
    {FOOTER, "Footer"},
    {TABLE, "TableDefinition"},
    {TABLE_COLUMN, "table_column"},
    {TEXT, "TextObject"},
    {COLUMN, "ColumnObject"},
    {COMPUTE, "ComputedField"},
    {BUTTON, "ButtonObject"},
    {GROUPBOX, "GroupBox"},
    {BITMAP, "Bitmap"},
    {LINE, "LineObject"},
    {RECTANGLE, "Rectangle"},
    {ELLIPSE, "Ellipse"},
    {ROUNDRECTANGLE, "RoundRectangle"},
    {GRAPH, "Graph"},
    {REPORT, "Report"},
    {OLE, "OleObject"},
    {TABLEBLOB, "TableBlob"},
    {CROSSTAB, "Crosstab"},
    {SPARSE, "Sparse"},
    {HTMLTABLE, "HtmlTable"},
    {HTMLGEN, "HtmlGen"},
    {EXPORT_XML, "Export.XML"},
    {IMPORT_XML, "Import.XML"},
    {EXPORT_PDF, "Export.PDF"},
    {zve::Section::TEMPLATE, "Template"},
};
constexpr Name kRichTextElements[] = {
    {HEADER, "Band"},     {DETAIL, "Band"},   {FOOTER, "Band"},
    {COMPUTE, "compute"}, {COLUMN, "column"}, {HTMLTABLE, "htmltable"},
};

constexpr xml_names::Family kFamilies[] = {
    {"html.", "html"},
    {"font.", "font"},
    {"background.", "background"},
    {"brush.", "brush"},
    {"pen.", "pen"},
    {"print.", "print"},
    {"margin.", "margin"},
    {"paper.", "paper"},
    {"label.", "label"},
    {"richtext.", "richtext"},
    {"title.dispattr.", "title.dispattr"},
    {"legend.dispattr.", "legend.dispattr"},
    {"pie.dispattr.", "pie.dispattr"},
    {"series.", "series"},
    {"category.", "category"},
    {"values.", "values"},
    {"dispattr.", "dispattr"},
    {"labeldispattr.", "labeldispattr"},
};

constexpr std::string_view kEditStyles[] = {"edit", "ddlb", "checkbox", "ddzv", "radiobuttons", "editmask"};

// ---- Graphs ----

constexpr std::string_view kAlignments[] = {"BGRHZALGNLEFT", "BGRHZALGNRIGHT", "BGRHZALGNCENTER"};
constexpr std::string_view kFamilyWords[] = {"FF_DONTCARE", "FF_ROMAN",  "FF_SWISS",
                                             "FF_MODERN",   "FF_SCRIPT", "FF_DECORATIVE"};
constexpr std::string_view kPitches[] = {"DEFAULT_PITCH", "FIXED_PITCH", "VARIABLE_PITCH"};
constexpr std::string_view kLegends[] = {"ZVGR_LEGEND_NONE", "ZVGR_LEGEND_LEFT", "ZVGR_LEGEND_RIGHT",
                                         "ZVGR_LEGEND_TOP", "ZVGR_LEGEND_BOTTOM"};
constexpr std::string_view kLines[] = {"ZVGR_LINE_NONE", "ZVGR_LINE_SOLID",   "ZVGR_LINE_DASH",
                                       "ZVGR_LINE_DOT",  "ZVGR_LINE_DASHDOT", "ZVGR_LINE_DASHDOTDOT"};
constexpr std::string_view kTics[] = {"", "ZVGR_TIC_NO", "ZVGR_TIC_INSIDE", "ZVGR_TIC_OUTSIDE",
                                      "ZVGR_TIC_STRADDLE"};
constexpr std::string_view kRoundings[] = {
    "ZVGR_ROUND_DEFAULT", "ZVGR_ROUND_YEARS",   "ZVGR_ROUND_MONTHS",  "ZVGR_ROUND_DAYS",
    "ZVGR_ROUND_HOURS",   "ZVGR_ROUND_MINUTES", "ZVGR_ROUND_SECONDS", "ZVGR_ROUND_MICROSECONDS"};
constexpr std::string_view kScaleTypes[] = {"", "ZVGR_SCALE_LINEAR", "ZVGR_SCALE_LOG10", "ZVGR_SCALE_LOGE"};
constexpr std::string_view kScaleValues[] = {"", "ZVGR_SCALE_ACTUAL", "ZVGR_SCALE_CUMULATIVE",
                                             "ZVGR_SCALE_PERCENTAGE", "ZVGR_SCALE_CUMPERCENT"};
constexpr std::string_view kSorts[] = {"ZVGR_SORT_UNSORTED", "ZVGR_SORT_ASCENDING", "ZVGR_SORT_DESCENDING"};
constexpr std::string_view kTypes[] = {
    "",
    "ZVGR_AREA",
    "ZVGR_BAR",
    "ZVGR_BAR3D",
    "ZVGR_BAR3DOBJ",
    "ZVGR_BARSTACKED",
    "ZVGR_BARSTACKED3DOBJ",
    "ZVGR_COL",
    "ZVGR_COL3D",
    "ZVGR_COL3DOBJ",
    "ZVGR_COLSTACKED",
    "ZVGR_COLSTACKED3DOBJ",
    "ZVGR_LINE",
    "ZVGR_PIE",
    "ZVGR_SCATTER",
    "ZVGR_AREA3D",
    "ZVGR_LINE3D",
    "ZVGR_PIE3D",
};

struct Code {
    std::string_view key;
    std::span<const std::string_view> words;
    std::size_t otherwise;  // what a code without a word stands for
};
constexpr Code kCodes[] = {
    {"alignment", kAlignments, 0}, {"family", kFamilyWords, 0},
    {"pitch", kPitches, 0},        {"legend", kLegends, kLegendBelow},
    {"droplines", kLines, 1},      {"frame", kLines, 1},
    {"majorgridline", kLines, 1},  {"minorgridline", kLines, 1},
    {"originline", kLines, 1},     {"primaryline", kLines, 1},
    {"secondaryline", kLines, 1},  {"majortic", kTics, 3},
    {"minortic", kTics, 3},        {"roundtounit", kRoundings, 0},
    {"scaletype", kScaleTypes, 1}, {"scalevalue", kScaleValues, 1},
    {"sort", kSorts, 0},           {"graphtype", kTypes, 7},
};

}  // namespace

std::string_view xml_names::elementOf(zve::Section section, bool isRichText) {
    if (isRichText)
        if (const auto* own = std::ranges::find(kRichTextElements, section, &Name::first);
            own != std::end(kRichTextElements))
            return own->second;
    const auto* found = std::ranges::find(kElements, section, &Name::first);
    return found == std::end(kElements) ? zve::keywordOf(section) : found->second;
}

const xml_names::Family* xml_names::familyOf(std::string_view key) {
    if (key.find('.') == key.npos) return nullptr;
    const auto* found = std::ranges::find_if(
        kFamilies, [key](const Family& family) { return key.starts_with(family.prefix); });
    return found == std::end(kFamilies) ? nullptr : found;
}

std::string_view xml_names::editStyleOf(std::string_view key) {
    const std::string_view style = key.substr(0, std::min(key.find('.'), key.size()));
    const bool isStyle = style.size() < key.size() && std::ranges::count(kEditStyles, style) > 0;
    return isStyle ? style : std::string_view();
}

std::string_view xml_names::graphWord(std::string_view key, std::string_view code) {
    const auto* found = std::ranges::find(kCodes, key, &Code::key);
    if (found == std::end(kCodes)) return {};
    const auto number = static_cast<std::size_t>(zve::numberIn(code));
    const bool hasWord = number < found->words.size() && !found->words[number].empty();
    return found->words[hasWord ? number : found->otherwise];
}
