// The sections of an object's source, such as bands, the table and each kind of control, and the keywords
// that they begin with.
#pragma once

#include <array>
#include <cstdint>
#include <string_view>

namespace zve {

enum class Section : std::uint8_t {
    OBJECT,
    HEADER,
    DETAIL,
    SUMMARY,
    FOOTER,
    TABLE,
    GROUP,
    BITMAP,  // from here on in the order of the control kinds that callers know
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
    SPARSE,
    HTMLTABLE,
    HTMLGEN,
    EXPORT_XML,
    IMPORT_XML,
    EXPORT_PDF,
    TABLE_COLUMN,
    TEMPLATE,  // written as items of a table and of an export
    BACKGROUND,
    FOREGROUND,  // the layers behind and before all bands
    STYLE,
    TITLE,  // only in the text that asks for a new object
    VIEW,   // state of a running object, never written
    UNKNOWN,
};

constexpr std::size_t kSectionCount = std::size_t(Section::UNKNOWN) + 1;

// clang-format off
constexpr std::array<std::string_view, kSectionCount> kSectionKeywords = {
    "zevoform", "header", "detail", "summary", "footer", "table", "group",
    "bitmap", "column", "compute", "ellipse", "line", "rectangle", "roundrectangle", "text", "tableblob",
    "graph", "crosstab", "report", "ole", "button", "groupbox",
    "sparse", "htmltable", "htmlgen", "export.xml", "import.xml", "export.pdf", "column", "template",
    "background", "foreground", "style", "title", "", ""};
// clang-format on

constexpr std::string_view keywordOf(Section section) {
    return kSectionKeywords[std::size_t(section)];
}

constexpr bool isControl(Section section) {
    return section >= Section::BITMAP && section <= Section::GROUPBOX && section != Section::CROSSTAB;
}

}  // namespace zve
