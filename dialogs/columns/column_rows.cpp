#include "dialogs/columns/column_rows.h"

#include <algorithm>
#include <cstdlib>

#include "ascii/ascii.h"
#include "control/shown_values.h"
#include "engine/format/code_table.h"
#include "engine/format/display_format.h"
#include "engine/format/written_value.h"
#include "engine/property/letter_case.h"
#include "engine/rows/column.h"
#include "host/database_session.h"
#include "painter/object/names.h"
#include "painter/object/shown_objects.h"

namespace {

using zve::Type;

struct TypeName {
    Type type;
    const char* name;
};
constexpr TypeName kTypes[] = {
    {Type::String, "string"},      {Type::Number, "number"}, {Type::DateTime, "datetime"},
    {Type::Date, "date"},          {Type::Time, "time"},     {Type::Timestamp, "timestamp"},
    {Type::Decimal, "decimal"},    {Type::Real, "real"},     {Type::Long, "long"},
    {Type::UnsignedLong, "ulong"},
};

void FillType(const PZV_TABLECOLUMN& column, bool isWhole, PZV_COLUMNROW& row) {
    const auto type = static_cast<Type>(column.type);
    const auto found = std::ranges::find(kTypes, type, &TypeName::type);
    row[PZVCELL_TYPE] = found == std::end(kTypes) ? "???" : found->name;
    const std::string length = std::to_string(column.length), decimals = std::to_string(column.decimals);
    if (type == Type::String && isWhole) row[PZVCELL_TYPE] = "char(" + length + ")";
    if (type == Type::Decimal && isWhole) row[PZVCELL_TYPE] += "(" + decimals + ")";
    if (type == Type::String && !isWhole) row[PZVCELL_LENGTH] = length;
    if (type == Type::Decimal && !isWhole) row[PZVCELL_DECIMALS] = decimals;
}

// Those of the reports that its fields drop down.
std::vector<zve::Code> EntriesOf(const PZV_PAINTER& painter, int column) {
    std::vector<zve::Code> entries;
    host::Connected connected;
    for (const auto& [id, control] : painter.controls) {
        if (control->kind != PZV_KIND::COLUMN || control->number("id") != column) continue;
        if (!(zveGetColumnAttrs(*control->source).editStyle & kDropDownChildStyle)) continue;
        connected.needQuietly(painter.app);
        std::ranges::move(
            zveListEntries(*control->source, pzvLibrariesFor(painter), painter.app->transaction),
            std::back_inserter(entries));
    }
    return entries;
}

}  // namespace

std::vector<PZV_COLUMNROW> pzvColumnRows(const PZV_TABLEDEF& table, PZV_TYPETEXT types) {
    std::vector<PZV_COLUMNROW> rows;
    for (const PZV_TABLECOLUMN& column : table.columns) {
        if (!column.computeExpression.empty()) continue;
        PZV_COLUMNROW& row = rows.emplace_back();
        row.number = column.number;
        if (pzvBeginsName(column.name)) row[PZVCELL_NAME] = column.name;
        FillType(column, types == PZV_TYPETEXT::WHOLE, row);
        row[PZVCELL_CRITERIA] = column.criteriaDialog ? "1" : "0";
        row.type = column.type;
        row.initial = column.initial;
        row[PZVCELL_INITIAL] = zve::localText(column.initial, static_cast<Type>(column.type));
        row[PZVCELL_VALIDATION] = column.validation;
        row[PZVCELL_MESSAGE] = column.validationMessage;
        row[PZVCELL_DBNAME] = column.dbName;
    }
    return rows;
}

std::optional<std::string> pzvInitialValue(const PZV_PAINTER& painter, const std::string& typed, int column) {
    constexpr std::string_view kWords[] = {"today", "null", "empty"};
    const std::string_view text = ascii::trimmed(typed);
    if (text.empty()) return typed;
    const zve::Element& definition = *painter.object->source->object.tableColumn(column);
    std::vector<zve::Code> codes = zve::parseCodeTable(definition.value("values"));
    if (!zve::codeShownAs(codes, text)) {
        codes = EntriesOf(painter, column);
        if (zve::isNameOfSeveral(codes, text)) return std::nullopt;
    }
    if (const zve::Code* code = zve::codeShownAs(codes, text)) {
        const std::string& data = code->stored();
        return data == "null!" ? std::string() : data;
    }
    const zve::Column cells(zve::columnType(definition.value("type")));
    const bool isWord =
        std::ranges::any_of(kWords, [&](std::string_view word) { return zve::sameName(word, text); });
    if (isWord || cells.type() == Type::String) return typed;
    const zve::Value value = zve::writtenValue(text, cells.type());
    if (zve::isNull(value) || !cells.fitting(value)) return std::nullopt;
    return zve::storedText(text, cells.type());
}

std::string pzvTypeOfRow(const PZV_COLUMNROW& row) {
    constexpr int kUsualLength = 10, kMostDecimals = 18;
    const std::string& type = row[PZVCELL_TYPE];
    const int length = std::atoi(row[PZVCELL_LENGTH].c_str());
    const int decimals = std::clamp(std::atoi(row[PZVCELL_DECIMALS].c_str()), 0, kMostDecimals);
    if (type == "decimal") return "decimal(" + std::to_string(decimals) + ")";
    const bool isKnown = std::ranges::any_of(kTypes, [&](const TypeName& row) { return type == row.name; });
    if (isKnown && type != "string") return type;
    return "char(" + std::to_string(length > 0 ? length : kUsualLength) + ")";
}
