#include "engine/format/code_table.h"
#include "store.h"

#include "engine/iterator/iterator.h"

#include <algorithm>
#include <charconv>

namespace {

constexpr std::uint32_t kSpin = 0x20000000;  // an edit mask's option

struct StyleKind {
    KX_STYLECODE code;
    std::uint32_t style;
    std::size_t fixedRows;  // before the code table; a mask with a spin control has one more
};

constexpr StyleKind kStyleKinds[] = {
    {KXSC_CHECKBOX, kCheckBoxStyle, 4},
    {KXSC_RADIOBUTTONS, kRadioButtonsStyle, 1},
    {KXSC_DROPDOWNLIST, kDropDownListStyle, 1},
    {KXSC_DROPDOWNCHILD, kDropDownChildStyle, 3},
    {KXSC_EDIT, kEditStyle, 2},
    {KXSC_EDITMASK, kEditMaskStyle, 1},
};

// The types of edit masks by the digit that a definition has for them.
constexpr int kMaskTypes[] = {1, 2, 4, 5, 3};

// Each column of the table with the field that it keeps.
struct StyleColumn {
    const char* name;
    std::string PZV_EDITSTYLE::*text = nullptr;
    int PZV_EDITSTYLE::*number = nullptr;
};

constexpr StyleColumn kStyleColumns[] = {
    {"name", &PZV_EDITSTYLE::name},
    {"code_table", &PZV_EDITSTYLE::values},
    {"child_object", &PZV_EDITSTYLE::childObject},
    {"display_column", &PZV_EDITSTYLE::displayColumn},
    {"data_column", &PZV_EDITSTYLE::dataColumn},
    {"format", &PZV_EDITSTYLE::format},
    {"spin_range", &PZV_EDITSTYLE::spinRange},
    {"accelerator", &PZV_EDITSTYLE::accelerator},
    {"width_percent", nullptr, &PZV_EDITSTYLE::percentWidth},
    {"size_limit", nullptr, &PZV_EDITSTYLE::limit},
    {"column_type", nullptr, &PZV_EDITSTYLE::type},
    {"line_count", nullptr, &PZV_EDITSTYLE::lines},
};

template <typename Number = int>
Number NumberOf(std::string_view text) {
    Number number = 0;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

std::vector<std::string> RowOf(const PZV_EDITSTYLE& style) {
    std::vector<std::string> row;
    for (const StyleColumn& column : kStyleColumns)
        row.push_back(column.text ? style.*column.text : std::to_string(style.*column.number));
    row.push_back(std::to_string(style.style));
    row.push_back(style.focusRectangle ? "1" : "0");
    return row;
}

PZV_EDITSTYLE StyleOf(const std::vector<std::string>& row) {
    PZV_EDITSTYLE style;
    std::size_t at = 0;
    for (const StyleColumn& column : kStyleColumns) {
        if (column.text)
            style.*column.text = row[at++];
        else
            style.*column.number = NumberOf(row[at++]);
    }
    style.style = NumberOf<std::uint32_t>(row[at]);
    style.focusRectangle = row[at + 1] == "1";
    return style;
}

// MariaDB takes no long text as a key.
const char* SqlTypeOf(const StyleColumn& column) {
    if (column.number) return " INTEGER, ";
    return column.text == &PZV_EDITSTYLE::name ? " VARCHAR(60), " : " TEXT, ";
}

const KX_CATALOGUETABLE& StyleTable() {
    static const KX_CATALOGUETABLE table = [] {
        KX_CATALOGUETABLE made{.name = "kxcat_edit_styles", .columns = {}, .order = "name", .first = {}};
        for (const StyleColumn& column : kStyleColumns)
            made.columns += column.name + std::string(SqlTypeOf(column));
        made.columns += "style BIGINT, focus_rectangle INTEGER, PRIMARY KEY (name)";
        constexpr std::uint32_t kUpperCase = 0x80000000;
        made.first = {
            RowOf({.style = kEditMaskStyle, .format = "###,###,##0.00", .name = "Amount", .type = 2}),
            RowOf({.style = kEditMaskStyle, .format = "mm/dd/yyyy", .name = "Date", .type = 4}),
            RowOf({.style = kEditMaskStyle, .format = "hh:mm", .name = "Time", .type = 5}),
            RowOf({.style = kEditStyle | kUpperCase, .name = "Upper case"}),
            RowOf({.style = kCheckBoxStyle, .values = "\tY/\tN/", .name = "Yes or no"}),
        };
        return made;
    }();
    return table;
}

void AppendPair(std::string& table, std::string_view text, std::string_view value) {
    zve::appendCodeText(table, text);
    table += '\t';
    zve::appendCodeText(table, value);
    table += '/';
}

void ReadFixedRows(const std::vector<PZV_ESDEFROW>& rows, PZV_EDITSTYLE& style) {
    const auto first = [&](std::size_t i) { return i < rows.size() ? rows[i].first : std::string(); };
    const auto second = [&](std::size_t i) { return i < rows.size() ? rows[i].second : std::string(); };
    switch (rows[0].code) {
        case KXSC_CHECKBOX:
            for (std::size_t i = 1; i < rows.size(); ++i) AppendPair(style.values, first(0), first(i));
            break;
        case KXSC_RADIOBUTTONS:
            style.limit = NumberOf(first(0));
            break;
        case KXSC_DROPDOWNLIST:
        case KXSC_EDIT:
            style.limit = NumberOf(first(0));
            style.accelerator = second(0);
            if (rows[0].code == KXSC_DROPDOWNLIST) break;
            style.format = first(1);
            style.focusRectangle = second(1) == "1";
            break;
        case KXSC_DROPDOWNCHILD: {
            const std::string size = second(2);
            style.childObject = first(0);
            style.limit = NumberOf(second(0));
            style.dataColumn = first(1);
            style.accelerator = second(1);
            style.displayColumn = first(2);
            style.percentWidth = NumberOf(size);
            if (const std::size_t comma = size.find(','); comma != size.npos)
                style.lines = NumberOf(std::string_view(size).substr(comma + 1));
            break;
        }
        case KXSC_EDITMASK: {
            const std::string marks = second(0) + "   ";
            style.format = first(0);
            const unsigned type = unsigned(marks[0] - '0');
            style.type = type < std::size(kMaskTypes) ? kMaskTypes[type] : 0;
            style.focusRectangle = marks[1] == '1';
            style.accelerator = second(0).size() > 2 ? second(0).substr(2) : std::string();
            if (!(rows[0].flags & kSpin)) break;
            style.spinRange = first(1);
            style.limit = NumberOf(second(1));
        }
    }
}

std::optional<PZV_EDITSTYLE> StyleOf(const std::vector<PZV_ESDEFROW>& rows) {
    if (rows.empty() || rows[0].name.empty()) return std::nullopt;
    const auto kind = std::find_if(std::begin(kStyleKinds), std::end(kStyleKinds),
                                   [&](const StyleKind& each) { return each.code == rows[0].code; });
    if (kind == std::end(kStyleKinds)) return std::nullopt;
    PZV_EDITSTYLE style{.style = rows[0].flags | kind->style, .name = rows[0].name};
    ReadFixedRows(rows, style);
    const bool spins = kind->code == KXSC_EDITMASK && rows[0].flags & kSpin;
    for (std::size_t i = kind->fixedRows + spins; i + 1 < rows.size(); i += 2)
        AppendPair(style.values, rows[i].first, rows[i + 1].first);
    return style;
}

bool Replace(KX_TRANSACTION& transaction, const PZV_EDITSTYLE& style) {
    std::string sql = "UPDATE " + StyleTable().name + " SET ";
    for (const StyleColumn& column : kStyleColumns) sql += std::string(column.name) + " = ?, ";
    std::vector<std::string> values = RowOf(style);
    values.push_back(style.name);
    return kxcatRun(transaction, sql + "style = ?, focus_rectangle = ? WHERE name = ?", values).has_value();
}

}  // namespace

const KX_EDITSTYLECATALOG& kxvmLoadEditStyleCatalog(KX_TRANSACTION& transaction) {
    static const KX_EDITSTYLECATALOG none;
    auto& styles = kxcatOf(transaction).editStyles;
    if (styles) return *styles;
    const auto rows = kxcatRead(transaction, StyleTable());
    if (!rows) return none;
    styles.emplace();
    for (const auto& row : *rows) styles->emplace(row[0], StyleOf(row));
    return *styles;
}

std::optional<PZV_EDITSTYLE> kxvmGetEditStyle(KX_TRANSACTION& transaction, const std::string& name) {
    const KX_EDITSTYLECATALOG& styles = kxvmLoadEditStyleCatalog(transaction);
    const auto found = styles.find(name);
    return found == styles.end() ? std::nullopt : std::optional(found->second);
}

bool kxvmSaveEditStyle(KX_TRANSACTION& transaction, const std::vector<PZV_ESDEFROW>& rows) {
    const auto style = StyleOf(rows);
    if (!style) return kxcatFail(transaction, "The edit style has no name or no known kind.");
    if (!kxcatMake(transaction, StyleTable())) return false;
    const bool saved = rows[0].isNew ? kxcatInsert(transaction, StyleTable().name, {RowOf(*style)})
                                     : Replace(transaction, *style);
    if (!saved) return false;
    kxcatOf(transaction).editStyles.reset();  // others may have changed theirs
    return kxvmGetEditStyle(transaction, style->name) ||
           kxcatFail(transaction, "Somebody has deleted the edit style.");
}

bool kxvmEditStyleFits(const PZV_EDITSTYLE& style, int columnType) {
    constexpr int kNumber = 2;
    constexpr int kFirstExactNumber = 10;
    const bool known =
        std::find(std::begin(kMaskTypes), std::end(kMaskTypes), columnType) != std::end(kMaskTypes);
    const int type = columnType >= kFirstExactNumber ? kNumber : known ? columnType : 1;
    return !(style.style & kEditMaskStyle) || style.type == type;
}
