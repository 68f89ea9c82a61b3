#include "dialogs/form/code_table.h"

#include <algorithm>
#include <utility>

#include "engine/format/code_table.h"
#include "engine/format/display_format.h"
#include "engine/format/written_value.h"

namespace {

constexpr std::string_view kNull = "NULL!";
constexpr std::string_view kStoredNull = "null!";  // as the engine spells it

const std::string& DataOf(const PZV_CODEROW& row) {
    return row.data.empty() ? row.display : row.data;
}

}  // namespace

std::vector<PZV_CODEROW> pzvReadCodeTable(std::string_view text) {
    std::vector<PZV_CODEROW> rows;
    for (zve::Code& code : zve::parseCodeTable(text))
        rows.push_back({std::move(code.display), std::move(code.data)});
    return rows;
}

std::string pzvCodeTableText(std::span<const PZV_CODEROW> rows) {
    std::string text;
    for (const PZV_CODEROW& row : rows) {
        if (row.display.empty()) break;
        const std::string_view data = DataOf(row);
        zve::appendCodeText(text, row.display);
        text += '\t';
        zve::appendCodeText(text, data == kNull ? kStoredNull : data);
        text += '/';
    }
    return text;
}

int pzvCodeTableGap(std::span<const PZV_CODEROW> rows) {
    const auto gap = std::ranges::find(rows, "", &PZV_CODEROW::display);
    return gap == rows.begin() || gap == rows.end() ? -1 : static_cast<int>(gap - rows.begin());
}

std::vector<PZV_CODEROW> pzvShownCodes(std::vector<PZV_CODEROW> rows, zve::Type type) {
    for (PZV_CODEROW& row : rows) row.data = zve::localText(row.data, type);
    return rows;
}

std::vector<PZV_CODEROW> pzvTypedCodes(std::vector<PZV_CODEROW> rows, zve::Type type) {
    for (PZV_CODEROW& row : rows) row.data = zve::storedText(DataOf(row), type);
    return rows;
}

int pzvWrongCode(std::span<const PZV_CODEROW> rows, zve::Type type) {
    const auto wrong = std::ranges::find_if(rows, [&](const PZV_CODEROW& row) {
        const std::string& data = DataOf(row);
        return !data.empty() && data != kNull && data != kStoredNull &&
               zve::isNull(zve::writtenValue(data, type));
    });
    return wrong == rows.end() ? -1 : static_cast<int>(wrong - rows.begin());
}
