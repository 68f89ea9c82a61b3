// An office workbook with one sheet.
#include <algorithm>
#include <limits>

#include "control/data/workbook_cells.h"
#include "control/edit/tab_order.h"
#include "control/output/rows_format.h"
#include "control/output/workbook_format.h"
#include "control/output/zip.h"
#include "engine/format/calendar.h"
#include "engine/format/display_format.h"
#include "runtime/xml/characters.h"

namespace control {
namespace {

constexpr std::string_view kTypes =
    "<Types xmlns=\"http://schemas.openxmlformats.org/package/2006/content-types\">"
    "<Default Extension=\"rels\" ContentType=\"application/vnd.openxmlformats-package.relationships+xml\"/>"
    "<Default Extension=\"xml\" "
    "ContentType=\"application/vnd.openxmlformats-officedocument.spreadsheetml.sheet.main+xml\"/>"
    "<Override PartName=\"/xl/styles.xml\" "
    "ContentType=\"application/vnd.openxmlformats-officedocument.spreadsheetml.styles+xml\"/>"
    "<Override PartName=\"/xl/sheet.xml\" "
    "ContentType=\"application/vnd.openxmlformats-officedocument.spreadsheetml.worksheet+xml\"/></Types>";
constexpr std::string_view kPackage =
    "<Relationships xmlns=\"http://schemas.openxmlformats.org/package/2006/relationships\">"
    "<Relationship Id=\"r1\" Target=\"xl/workbook.xml\" "
    "Type=\"http://schemas.openxmlformats.org/officeDocument/2006/relationships/officeDocument\"/>"
    "</Relationships>";
constexpr std::string_view kParts =
    "<Relationships xmlns=\"http://schemas.openxmlformats.org/package/2006/relationships\">"
    "<Relationship Id=\"r1\" Target=\"sheet.xml\" "
    "Type=\"http://schemas.openxmlformats.org/officeDocument/2006/relationships/worksheet\"/>"
    "<Relationship Id=\"r2\" Target=\"styles.xml\" "
    "Type=\"http://schemas.openxmlformats.org/officeDocument/2006/relationships/styles\"/></Relationships>";
const std::string kWorkbook =
    "<workbook xmlns=\"http://schemas.openxmlformats.org/spreadsheetml/2006/main\" "
    "xmlns:r=\"http://schemas.openxmlformats.org/officeDocument/2006/relationships\"><fileVersion "
    "appName=\"" +
    std::string(kOwnWorkbooks) +
    "\"/><sheets><sheet name=\"Rows\" sheetId=\"1\" r:id=\"r1\"/></sheets></workbook>";

constexpr std::size_t kMostZeros = 10;

// In which people see the column's values.
std::string PictureOf(const ShownColumn& column, const Report& report) {
    const std::vector<Item>& items = report.plan.detail.items;
    const auto field = std::ranges::find(items, column.field, &Item::name);
    const Item* const item = column.number          ? ItemOf(report, column.number)
                             : field == items.end() ? nullptr
                                                    : &*field;
    return item && !item->showsCodes ? item->usual().format : std::string();
}

std::string FormatOf(const ZVE_COLUMN& column, const std::string& picture) {
    const auto type = static_cast<zve::Type>(column.type);
    const std::string shown = WorkbookFormat(picture, type);
    if (shown != "General" || type != zve::Type::Decimal || column.decimals > kMostZeros) return shown;
    return column.decimals ? "0." + std::string(column.decimals, '0') : "0";
}

// In letters: no program widens the columns of a file by itself, and values that don't fit show as signs.
std::size_t WidthOf(const ZVE_COLUMN& column, const std::string& picture) {
    constexpr std::size_t kNarrowest = 8, kWidest = 50, kNumber = 14;
    const auto type = static_cast<zve::Type>(column.type);
    constexpr zve::DateTime kLong{{2026, 9, 30}, {22, 59, 59}};  // a Wednesday
    const zve::Value sample = type == zve::Type::Date       ? zve::Value(kLong.date)
                              : type == zve::Type::Time     ? zve::Value(kLong.time)
                              : type == zve::Type::DateTime ? zve::Value(kLong)
                                                            : zve::Value(std::int64_t{-1'234'567});
    const std::size_t length = type == zve::Type::String
                                   ? static_cast<std::size_t>(column.length)
                                   : std::max(zve::show(sample, picture, type).text.size() + 1, kNumber);
    return std::clamp(std::max(length, column.name.size() + 1), kNarrowest, kWidest);
}

std::string WidthsOf(const Columns& columns, const std::vector<std::string>& pictures) {
    std::string text;
    for (std::size_t i = 0; i < columns.size(); ++i) {
        const std::string number = std::to_string(i + 1);
        text += "<col min=\"" + number + "\" max=\"" + number + "\" width=\"" +
                std::to_string(WidthOf(columns[i], pictures[i])) + "\" customWidth=\"1\"/>";
    }
    return text.empty() ? text : "<cols>" + text + "</cols>";
}

// Such programs keep 15 digits. A longer number, most often a code or an account, stays what it is as a text.
bool IsTooLong(const zve::Value& value) {
    if (std::holds_alternative<double>(value)) return false;
    std::string text = zve::plainText(value);
    const std::size_t point = std::min(text.find('.'), text.size());
    // Quotients have no end: the database only stops somewhere.
    if (text.size() > point + 1 + kMostZeros) text.resize(point);
    return std::ranges::count_if(text, [](char c) { return c >= '0' && c <= '9'; }) >
           std::numeric_limits<double>::digits10;
}

// Each column has a style of its own behind the two for plain cells and headings. The last one is that of
// lengths of time, which would lose their days in any other.
constexpr std::size_t kHeading = 1, kFirstColumn = 2;
constexpr int kLengthFormat = 46;  // "[h]:mm:ss", known by number alone

std::string NumberFormat(std::size_t id, std::string_view code) {
    std::string format = "<numFmt numFmtId=\"" + std::to_string(id) + "\" formatCode=\"";
    kxxml::appendEscaped(format, code, true);
    return format + "\"/>";
}

// Another format for some cells of a column.
struct Rule {
    std::string format, cells, condition;
};

std::vector<Rule> RulesFor(const Columns& columns, const std::vector<std::string>& pictures) {
    constexpr long kFirstRow = 2, kLastRow = 1 << 20;
    std::vector<Rule> rules;
    for (std::size_t i = 0; i < columns.size(); ++i) {
        const auto type = static_cast<zve::Type>(columns[i].type);
        const auto whole = zve::isNumeric(type) ? WholeNumbersIn(pictures[i]) : std::nullopt;
        if (!whole) continue;
        const std::string first = NameOfCell(i + 1, kFirstRow);
        const auto rounded = [&](int digits) {
            return "ROUND(" + first + ',' + std::to_string(digits) + ')';
        };
        const int hidden = 2 * whole->percents;
        rules.push_back({WorkbookFormat(whole->format, type), first + ':' + NameOfCell(i + 1, kLastRow),
                         rounded(hidden + whole->fraction) + '=' + rounded(hidden)});
    }
    return rules;
}

std::string WrittenRules(const std::vector<Rule>& rules) {
    std::string text;
    for (std::size_t i = 0; i < rules.size(); ++i)
        text += "<conditionalFormatting sqref=\"" + rules[i].cells +
                "\"><cfRule type=\"expression\" dxfId=\"" + std::to_string(i) + "\" priority=\"" +
                std::to_string(i + 1) + "\"><formula>" + rules[i].condition +
                "</formula></cfRule></conditionalFormatting>";
    return text;
}

std::string StylesFor(const Columns& columns, const std::vector<std::string>& pictures,
                      const std::vector<Rule>& rules) {
    std::size_t id = 164;  // those below are the program's own
    std::string formats, cells, others;
    for (std::size_t i = 0; i < columns.size(); ++i, ++id) {
        formats += NumberFormat(id, FormatOf(columns[i], pictures[i]));
        cells += "<xf numFmtId=\"" + std::to_string(id) + "\" applyNumberFormat=\"1\"/>";
    }
    for (const Rule& rule : rules) others += "<dxf>" + NumberFormat(id++, rule.format) + "</dxf>";
    // Every program wants the two fills at least.
    return "<styleSheet xmlns=\"http://schemas.openxmlformats.org/spreadsheetml/2006/main\"><numFmts "
           "count=\"" +
           std::to_string(columns.size()) + "\">" + formats +
           "</numFmts><fonts count=\"2\"><font><sz val=\"11\"/><name val=\"Arial\"/></font>"
           "<font><b/><sz val=\"11\"/><name val=\"Arial\"/></font></fonts>"
           "<fills count=\"2\"><fill><patternFill patternType=\"none\"/></fill>"
           "<fill><patternFill patternType=\"gray125\"/></fill></fills><borders "
           "count=\"1\"><border/></borders>"
           "<cellStyleXfs count=\"1\"><xf/></cellStyleXfs><cellXfs count=\"" +
           std::to_string(columns.size() + kFirstColumn + 1) + "\"><xf/><xf fontId=\"1\" applyFont=\"1\"/>" +
           cells + "<xf numFmtId=\"" + std::to_string(kLengthFormat) +
           "\" applyNumberFormat=\"1\"/></cellXfs><cellStyles count=\"1\"><cellStyle name=\"Normal\" "
           "xfId=\"0\" builtinId=\"0\"/>"
           "</cellStyles><dxfs count=\"" +
           std::to_string(rules.size()) + "\">" + others + "</dxfs></styleSheet>";
}

class Workbook final : public RowsFormat {
  public:
    Workbook(Columns columns, const Report& report) : columns_(std::move(columns)) {
        std::vector<std::string> pictures;
        for (const ShownColumn& column : columns_) pictures.push_back(PictureOf(column, report));
        const std::vector<Rule> rules = RulesFor(columns_, pictures);
        rules_ = WrittenRules(rules);
        styles_ = StylesFor(columns_, pictures, rules);
        widths_ = WidthsOf(columns_, pictures);
    }

    void begin(std::string& out) override {
        const std::pair<std::string_view, std::string_view> files[] = {
            {"[Content_Types].xml", kTypes},
            {"_rels/.rels", kPackage},
            {"xl/workbook.xml", kWorkbook},
            {"xl/_rels/workbook.xml.rels", kParts}};
        for (const auto& [name, content] : files) {
            zip_.begin(out, name);
            zip_.write(out, content);
        }
        zip_.begin(out, "xl/styles.xml");
        zip_.write(out, styles_);
        zip_.begin(out, "xl/sheet.xml");
        sheet_ = "<worksheet xmlns=\"http://schemas.openxmlformats.org/spreadsheetml/2006/main\">" + widths_ +
                 "<sheetData>";
        beginRow();
        for (const ZVE_COLUMN& column : columns_) text(column.name, kHeading);
        sheet_ += "</row>";
    }
    void addRow(std::string& out, const std::vector<zve::Value>& cells) override {
        beginRow();
        for (std::size_t i = 0; i < cells.size(); ++i) cell(cells[i], kFirstColumn + i);
        sheet_ += "</row>";
        constexpr std::size_t kPiece = 1 << 16;
        if (sheet_.size() >= kPiece) pack(out);
    }
    void finish(std::string& out) override {
        sheet_ += "</sheetData>" + rules_ + "</worksheet>";
        pack(out);
        zip_.finish(out);
    }

  private:
    void pack(std::string& out) {
        zip_.write(out, sheet_);
        sheet_.clear();
    }
    void beginRow() {
        sheet_ += "<row>";
        ++row_;
        column_ = 0;
    }
    // Some programs show no cell that doesn't say where it is.
    std::string nextCell() { return "<c r=\"" + NameOfCell(++column_, row_) + '"'; }
    void cell(const zve::Value& value, std::size_t style) {
        const std::optional<double> moment = WorkbookDays(value);
        const auto* const time = std::get_if<zve::Time>(&value);
        if (time && !zve::isOfDay(*time)) style = kFirstColumn + columns_.size();
        const bool isNumber = moment || (zve::toDouble(value) && !IsTooLong(value));
        if (zve::isNull(value))
            sheet_ += nextCell() + "/>";
        else if (isNumber)
            sheet_ += nextCell() + " s=\"" + std::to_string(style) + "\"><v>" +
                      zve::plainText(moment ? zve::Value(*moment) : value) + "</v></c>";
        else
            text(zve::plainText(value), style);
    }
    void text(std::string_view content, std::size_t style) {
        sheet_ += nextCell() + " t=\"inlineStr\" s=\"" + std::to_string(style) +
                  "\"><is><t xml:space=\"preserve\">";
        kxxml::appendEscaped(sheet_, WorkbookText(content));
        sheet_ += "</t></is></c>";
    }

    Columns columns_;
    std::string styles_, widths_, rules_;
    Zip zip_;
    std::string sheet_;  // what isn't packed yet
    long row_ = 0;
    std::size_t column_ = 0;
};

}  // namespace

std::unique_ptr<RowsFormat> Spreadsheet(const Columns& columns, const Report& report) {
    return std::make_unique<Workbook>(columns, report);
}

}  // namespace control
