#pragma once

#include <array>
#include <cstdint>
#include <string_view>

namespace zve {

// What a parenthesised section of an object's source stands for.
enum class Section : std::uint8_t {
    OBJECT,
    HEADER,
    DETAIL,
    SUMMARY,
    FOOTER,
    TABLE,
    GROUP,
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
    REPORT,
    OLE,
    BUTTON,
    GROUPBOX,
    CROSSTAB,
    SPARSE,
    HTMLTABLE,
    HTMLGEN,
    EXPORT_XML,
    IMPORT_XML,
    EXPORT_PDF,
    TABLE_COLUMN,
    TEMPLATE,  // written as items of a table and of an export
    STYLE,
    TITLE,  // only in the text that asks for a new object
    VIEW,   // state of a running object, never written
    UNKNOWN,
};

constexpr std::size_t SECTION_COUNT = std::size_t(Section::UNKNOWN) + 1;

constexpr std::array<std::string_view, SECTION_COUNT> SECTION_KEYWORDS = {"zevoform",   "header",
                                                                          "detail",     "summary",
                                                                          "footer",     "table",
                                                                          "group",      "bitmap",
                                                                          "column",     "compute",
                                                                          "ellipse",    "line",
                                                                          "rectangle",  "roundrectangle",
                                                                          "text",       "tableblob",
                                                                          "graph",      "report",
                                                                          "ole",        "button",
                                                                          "groupbox",   "crosstab",
                                                                          "sparse",     "htmltable",
                                                                          "htmlgen",    "export.xml",
                                                                          "import.xml", "export.pdf",
                                                                          "column",     "template",
                                                                          "style",      "title",
                                                                          "",           ""};

constexpr std::string_view keywordOf(Section section) {
    return SECTION_KEYWORDS[std::size_t(section)];
}

constexpr bool isControl(Section section) {
    return section >= Section::BITMAP && section <= Section::GROUPBOX;
}

constexpr bool isBand(Section section) {
    return section >= Section::HEADER && section <= Section::FOOTER;
}

}  // namespace zve
