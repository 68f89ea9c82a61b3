#include <algorithm>

#include "engine/property/letter_case.h"
#include "engine/source/parser.h"
#include "newobject/newobject.h"
#include "newobject/styles.h"

using namespace newobject;

namespace {

using zve::Element;
using zve::Section;

struct Style {
    std::string_view name;
    void (*lay)(Draft& draft);
};
constexpr Style kStyles[] = {
    {"tabular", LayTabular},   {"grid", LayGrid},        {"form", LayForm},
    {"group", LayGroup},       {"label", LayLabel},      {"crosstab", LayCrosstabBase},
    {"graph", LayGraph},       {"nested", LayNested},    {"ole", LayOle},
    {"richtext", LayRichText}, {"spreadsheet", LayGrid},
};

struct Source {
    std::string select;
    std::string_view arguments;
    std::string updatedTable;
};

void FillTable(Draft& draft, const Source& source) {
    Element& table = draft.table();
    for (const Column& column : draft.columns()) {
        Element& made = table.children.emplace_back(Section::TABLE_COLUMN);
        made.set("type", TypeOf(column));
        if (column.isStored) made.set("update", "yes");
        made.set("updatewhereclause", column.isStored ? "yes" : "no");
        if (column.isKey) made.set("key", "yes");
        made.set("name", column.name);
        made.set("dbname", column.dbName);
    }
    if (source.select.empty())
        table.set("unbound", "yes");
    else
        table.set("retrieve", source.select);
    if (!source.updatedTable.empty()) {
        constexpr const char* kKeyAndUpdatableColumns = "1";
        table.set("update", source.updatedTable);
        table.set("updatewhere", kKeyAndUpdatableColumns);
        table.set("updatekeyinplace", "yes");
    }
    if (!source.arguments.empty()) table.set("arguments", std::string(source.arguments));
}

std::string LayOut(std::vector<Column> columns, const Source& source, std::string_view styleText,
                   std::string& error) {
    std::vector<Element> sections;
    zve::SourceError fault;
    if (!zve::parseSections(styleText, sections, fault)) {
        error = fault.text;
        return {};
    }
    const auto asked = std::ranges::find(sections, Section::STYLE, &Element::section);
    const std::string_view name = asked == sections.end() ? kStyles[0].name : asked->value("type");
    const auto* style =
        std::ranges::find_if(kStyles, [&](const Style& row) { return zve::sameName(row.name, name); });
    if (style == std::end(kStyles)) {
        error = "There is no presentation style \"" + std::string(name) + "\".";
        return {};
    }
    LabelColumns(columns);
    // Several rows in one detail make the tabular style n-up.
    Draft draft(std::move(columns), std::move(sections));
    const bool isNUp = style->lay == LayTabular && draft.header().number("rows_per_detail") > 1;
    FillTable(draft, source);
    (isNUp ? LayNUp : style->lay)(draft);
    return draft.source();
}

bool Describe(KX_TRANSACTION& transaction, const std::string& select, Selected& selected,
              std::string& error) {
    error.clear();
    if (!DescribeSelect(transaction, select, selected)) error = transaction.errorText;
    if (selected.columns.empty() && error.empty()) error = "The statement has no result.";
    return error.empty();
}

std::string LayOut(const Selected& selected, const std::string& select, std::string_view arguments,
                   std::string_view style, std::string& error) {
    const Source source{select, arguments.empty() ? selected.arguments : arguments, selected.updatedTable};
    return LayOut(selected.columns, source, style, error);
}

}  // namespace

std::vector<Column> newobject::ColumnsOf(std::span<const ZVE_NEWCOLUMN> described) {
    std::vector<KX_DBCOLUMN> named;
    for (const ZVE_NEWCOLUMN& from : described) named.emplace_back().name = from.name;
    const std::vector<std::string> names = zveResultColumnNames(named);
    std::vector<Column> columns;
    for (std::size_t i = 0; i < described.size(); ++i) {
        const ZVE_NEWCOLUMN& from = described[i];
        Column& column = columns.emplace_back();
        column.name = column.dbName = names[i];
        column.label = from.heading;
        column.type = from.type ? static_cast<zve::Type>(from.type) : zve::Type::String;
        column.size = IsText(column) ? from.length : 0;
        column.decimals = from.decimals;
    }
    return columns;
}

void newobject::SetProcessing(Draft& draft, Processing processing) {
    draft.header().set("processing", std::to_string(static_cast<int>(processing)));
}

void newobject::LayNoBands(Draft& draft) {
    for (const Section section : {Section::HEADER, Section::FOOTER, Section::DETAIL}) draft.band(section, 0);
}

std::string zveSyntaxFromSQL(KX_TRANSACTION& transaction, const std::string& select,
                             std::string_view arguments, std::string_view style, std::string& error) {
    Selected selected;
    if (!Describe(transaction, select, selected, error)) return {};
    ReadDecimals(transaction, select, selected.columns);
    return LayOut(selected, select, arguments, style, error);
}

std::string zveSyntaxFromProcedure(KX_TRANSACTION& transaction, const std::string& select,
                                   std::string_view arguments, std::string_view style, std::string& error) {
    Selected selected;
    if (!Describe(transaction, select, selected, error)) return {};
    for (Column& column : selected.columns) column.isStored = column.isShown;
    return LayOut(selected, select, arguments, style, error);
}

std::string zveSyntaxFromDescription(std::span<const ZVE_NEWCOLUMN> described, const std::string& select,
                                     std::string_view arguments, std::string_view style, std::string& error) {
    error.clear();
    return LayOut(ColumnsOf(described), {select, arguments, {}}, style, error);
}
