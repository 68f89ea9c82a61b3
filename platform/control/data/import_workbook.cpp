// An office workbook: the rows of its first sheet.
#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>
#include <map>

#include "control/data/records.h"
#include "control/data/unzip.h"
#include "control/data/workbook_cells.h"
#include "control/data/xml_markup.h"
#include "engine/format/display_format.h"
#include "engine/format/picture_text.h"
#include "runtime/xml/xml.h"

namespace control {
namespace {

// Some programs put a prefix before all names.
std::string_view PlainName(std::string_view name) {
    return name.substr(name.find(':') + 1);
}

const IKX_XmlNode* ChildOf(const IKX_XmlNode* parent, std::string_view name) {
    const IKX_XmlNode* child = parent ? parent->GetFirstChild() : nullptr;
    while (child && PlainName(child->GetNodeName()) != name) child = child->GetNextSibling();
    return child;
}

std::string AttributeOf(const IKX_XmlNode& element, std::string_view name) {
    const IKX_XmlNamedNodeMap attributes = element.GetAttributes();
    for (std::size_t i = 0; i < attributes.GetLength(); ++i)
        if (attributes.Item(i)->GetNodeName() == name) return attributes.Item(i)->GetNodeValue();
    return {};
}

// Of a cell or a shared text: in one piece, or in several that look different.
std::string TextOf(const IKX_XmlNode& element) {
    std::string text;
    for (const IKX_XmlNode* child = element.GetFirstChild(); child; child = child->GetNextSibling()) {
        const std::string_view name = PlainName(child->GetNodeName());
        if (name == "r") text += TextOf(*child);
        if (name != "t") continue;
        for (const IKX_XmlNode* part = child->GetFirstChild(); part; part = part->GetNextSibling())
            text += part->GetNodeValue();
    }
    return text;
}

// "C5" is in the third column. 0: the cell doesn't say where it is.
std::size_t ColumnIn(std::string_view place) {
    constexpr std::size_t kMost = 16384;
    std::size_t column = 0;
    for (const char c : place)
        if (c >= 'A' && c <= 'Z' && column < kMost)
            column = column * 26 + static_cast<std::size_t>(c - 'A' + 1);
    return std::min(column, kMost);
}

// Whether there should be a value, but for an error or a formula that nobody has worked out.
bool HasFailed(const IKX_XmlNode& cell) {
    return AttributeOf(cell, "t") == "e" || (ChildOf(&cell, "f") && !ChildOf(&cell, "v"));
}

bool IsMoment(zve::Type type) {
    return type == zve::Type::Date || type == zve::Type::Time || type == zve::Type::DateTime;
}

// How a cell shows the number that it holds.
struct NumberStyle {
    zve::Type type = zve::Type::None;  // of moment, or Number; none for texts
    std::string zeros = {};            // the format of a code with leading ones
    bool isLength = false;             // of time
};

// As a person reads it: without the noise that it is stored with. Whole numbers have none.
std::string TextOfNumber(const std::string& written, double number, const std::string& zeros) {
    constexpr double kMostExact = 1LL << std::numeric_limits<double>::digits;
    const bool hasSign = written.starts_with('-');
    if (written.find_first_not_of("0123456789", hasSign) == written.npos) {
        std::string text = written;
        return text.insert(hasSign, zeros.size() - std::min(zeros.size(), written.size() - hasSign), '0');
    }
    const bool isWhole = number == std::trunc(number) && std::abs(number) <= kMostExact;
    const zve::Value whole = isWhole ? static_cast<std::int64_t>(number) : 0;
    if (isWhole) return zeros.empty() ? zve::plainText(whole) : zve::show(whole, zeros, zve::Type::Long).text;
    // The digits that such programs show.
    return zve::plainText(zve::withDigits(number, std::numeric_limits<double>::digits10));
}

// Of a cell with a number. Moments are days there, counted from some beginning. In a column of texts only the
// cell's format tells that it is one; a person reads it there as everywhere.
std::string PlainText(std::string text, zve::Type type, const NumberStyle& style,
                      const WorkbookClock& clock) {
    double number = 0;
    const char* const end = text.data() + text.size();
    const bool isPlain = zve::isNumeric(type) && style.zeros.empty();
    if (isPlain || std::from_chars(text.data(), end, number).ptr != end) return text;
    const zve::Type wanted = IsMoment(type) ? type : style.type;
    if (!IsMoment(wanted)) return TextOfNumber(text, number, style.zeros);
    if (wanted == zve::Type::Time && style.isLength) return LengthOfWorkbook(number, clock).value_or(text);
    const std::optional<zve::DateTime> moment = MomentOfWorkbook(number, clock);
    if (!moment) return text;
    const zve::Value value = wanted == zve::Type::Time   ? zve::Value(moment->time)
                             : wanted == zve::Type::Date ? zve::Value(moment->date)
                                                         : zve::Value(*moment);
    return IsMoment(type) ? zve::plainText(value) : zve::displayText(value);
}

class Workbook {
  public:
    Workbook(std::string_view file, const GoesOn& goesOn) : file_(file), goesOn_(goesOn) {}

    // False: it was ended, or the sheet can't be read. `row` is its number there.
    bool eachRow(const std::function<bool(const Record& record, long row)>& take) {
        const auto texts = unzipped("xl/sharedStrings.xml");
        const auto sheet = unzipped(firstSheet());
        readStyles(unzipped("xl/styles.xml").value_or(""));
        if (isStopped_ || isTooLarge()) return false;
        if (!sheet) {
            isDamaged = true;
            return false;
        }
        if (texts && !each(*texts, "si", [&](const IKX_XmlNode& text) {
                texts_.push_back(TextOfWorkbook(TextOf(text)));
                return true;
            }))
            return false;
        return each(*sheet, "row", [&](const IKX_XmlNode& row) {
            const Record record = recordOf(row);
            return take(record, row_);
        });
    }
    // How a cell of the record that was taken last is shown.
    NumberStyle shownAs(std::size_t cell) const {
        return cell < shownAs_.size() ? shownAs_[cell] : NumberStyle();
    }
    bool isText(std::size_t cell) const { return shownAs(cell).type == zve::Type::None; }
    // What cells hold no value, though they should.
    std::string remark() const {
        if (!failed_) return {};
        const bool isOne = failed_ == 1;
        return (isOne ? "A cell has" : std::to_string(failed_) + " cells have") +
               " an error or a formula without a result" + (isOne ? ": " : ", the first one is ") +
               firstFailed_ + (isOne ? ". It is empty here." : ". They are empty here.");
    }
    bool isTooLarge() const { return room_.isExceeded; }
    bool isDamaged = false;
    WorkbookClock clock;

  private:
    std::optional<std::string> unzipped(std::string_view name) {
        return UnzippedFile(file_, name, room_, [&] { return !(isStopped_ = isStopped_ || !goesOn_(0, 1)); });
    }

    // The names of the parts are the choice of whoever wrote the file.
    std::string firstSheet() {
        IKX_XmlDocument book, parts;
        if (!book.LoadXML(unzipped("xl/workbook.xml").value_or("")) ||
            !parts.LoadXML(unzipped("xl/_rels/workbook.xml.rels").value_or("")))
            return {};
        const IKX_XmlNode* writer = ChildOf(book.GetDocumentElement(), "fileVersion");
        const std::string program = writer ? AttributeOf(*writer, "appName") : std::string();
        if (program == kOwnWorkbooks) clock = kOwnClock;
        const IKX_XmlNode* settings = ChildOf(book.GetDocumentElement(), "workbookPr");
        const std::string since1904 = settings ? AttributeOf(*settings, "date1904") : std::string();
        if (since1904 == "1" || since1904 == "true")
            clock.begins = kOtherWorkbooksBegin;
        else
            clock.hasFalseLeapDay = program != kWorkbooksWithoutFalseLeapDay;
        const IKX_XmlNode* sheet = ChildOf(ChildOf(book.GetDocumentElement(), "sheets"), "sheet");
        const std::string id = sheet ? AttributeOf(*sheet, "r:id") : std::string();
        for (const IKX_XmlNode* part = parts.GetDocumentElement()->GetFirstChild(); part;
             part = part->GetNextSibling()) {
            const std::string target = AttributeOf(*part, "Target");
            if (AttributeOf(*part, "Id") == id)
                return target.starts_with('/') ? target.substr(1) : "xl/" + target;
        }
        return {};
    }

    // Each element of that name, in the root or in one of its parts.
    bool each(std::string_view part, std::string_view name,
              const std::function<bool(const IKX_XmlNode& element)>& take, int depth = 0) {
        const Markup markup(part, goesOn_);
        const Markup::Result result = markup.eachElement(part, [&](const MarkupElement& element) {
            constexpr int kDeepest = 2;
            if (PlainName(element.name) != name)
                return depth == kDeepest || each(element.inside(), name, take, depth + 1);
            IKX_XmlDocument read;
            isDamaged = !read.LoadXML(element.text);
            return !isDamaged && take(*read.GetDocumentElement());
        });
        isDamaged |= result == Markup::Result::Unbalanced;
        return result == Markup::Result::All;
    }

    void readStyles(std::string_view styles) {
        IKX_XmlDocument document;
        if (styles.empty() || !document.LoadXML(styles)) return;
        std::map<std::string, NumberStyle> own;
        const IKX_XmlNode* formats = ChildOf(document.GetDocumentElement(), "numFmts");
        for (const IKX_XmlNode* format = formats ? formats->GetFirstChild() : nullptr; format;
             format = format->GetNextSibling()) {
            const std::string code = AttributeOf(*format, "formatCode");
            // Nothing is shown by a longer one, and each cell would take its time over it.
            const bool hasZeros = code.size() <= zve::kLongestPicture && ShowsLeadingZeros(code);
            const ShownMoment shown = ShownByFormat(code);
            own[AttributeOf(*format, "numFmtId")] = {shown.type, hasZeros ? code : "", shown.isLength};
        }
        const IKX_XmlNode* cells = ChildOf(document.GetDocumentElement(), "cellXfs");
        for (const IKX_XmlNode* style = cells ? cells->GetFirstChild() : nullptr; style;
             style = style->GetNextSibling()) {
            const std::string id = AttributeOf(*style, "numFmtId");
            const auto found = own.find(id);
            const ShownMoment shown = ShownByFormat(std::atoi(id.c_str()));
            styles_.push_back(found == own.end() ? NumberStyle{shown.type, {}, shown.isLength}
                                                 : found->second);
        }
    }

    Record recordOf(const IKX_XmlNode& row) {
        Record record;
        const long failed = failed_;
        shownAs_.clear();
        ++row_;
        if (const int said = std::atoi(AttributeOf(row, "r").c_str())) row_ = said;
        for (const IKX_XmlNode* cell = row.GetFirstChild(); cell; cell = cell->GetNextSibling()) {
            if (PlainName(cell->GetNodeName()) != "c") continue;
            const std::size_t said = ColumnIn(AttributeOf(*cell, "r"));
            std::optional<std::string> content = contentOf(*cell);
            const bool isColoured = !content && said && !AttributeOf(*cell, "s").empty();
            if (isColoured && !HasFailed(*cell)) continue;
            const std::size_t column = said ? said : record.size() + 1;
            if (!content && HasFailed(*cell) && !failed_++) firstFailed_ = NameOfCell(column, row_);
            if (record.size() < column) record.resize(column);
            record[column - 1] = std::move(content);
            const auto style = static_cast<std::size_t>(std::atoi(AttributeOf(*cell, "s").c_str()));
            const bool isNumber = AttributeOf(*cell, "t").empty() || AttributeOf(*cell, "t") == "n";
            shownAs_.resize(record.size());
            if (!isNumber) continue;
            NumberStyle& shown = shownAs_[column - 1] =
                style < styles_.size() ? styles_[style] : NumberStyle();
            if (!IsMoment(shown.type)) shown.type = zve::Type::Number;
        }
        if (failed == failed_) ClearIfEmpty(record);
        return record;
    }

    std::optional<std::string> contentOf(const IKX_XmlNode& cell) const {
        const std::string type = AttributeOf(cell, "t");
        if (const IKX_XmlNode* own = ChildOf(&cell, "is")) return TextOfWorkbook(TextOf(*own));
        const IKX_XmlNode* value = ChildOf(&cell, "v");
        if (!value || !value->GetFirstChild() || type == "e") return std::nullopt;
        std::string text = value->GetFirstChild()->GetNodeValue();
        if (type == "str") return TextOfWorkbook(text);
        if (type == "d") std::ranges::replace(text, 'T', ' ');
        if (type != "s") return text;
        std::size_t number = 0;
        std::from_chars(text.data(), text.data() + text.size(), number);
        return number < texts_.size() ? std::optional(texts_[number]) : std::nullopt;
    }

    std::string_view file_;
    const GoesOn& goesOn_;
    UnzipRoom room_;
    bool isStopped_ = false;
    std::vector<std::string> texts_;  // that cells share
    std::vector<NumberStyle> styles_;
    std::vector<NumberStyle> shownAs_;  // by the cells and their styles
    int row_ = 0;
    long failed_ = 0;
    std::string firstFailed_;
};

FileCountry CountryOf(Report& report, std::string_view file, Answer answer, const ArrivingRecords& looked,
                      const GoesOn& goesOn) {
    FileCountry country;
    Workbook workbook(file, goesOn);
    ArrivingRecords rows(report, answer);
    rows.haveSeenAs(looked);
    const auto hear = [&](Record record, long) {
        for (std::size_t cell = 0; cell < record.size(); ++cell)
            if (!workbook.isText(cell)) record[cell].reset();
        rows.hear(record, country);
        return true;
    };
    workbook.eachRow(hear);
    return country;
}

}  // namespace

Imported ImportWorkbook(Report& report, std::string_view file, Answer answer, const GoesOn& goesOn) {
    Workbook workbook(file, goesOn);
    std::optional<Workbook> first;       // while only its first rows are looked at
    std::optional<FileCountry> country;  // of the few files that have texts for numbers or dates
    ArrivingRecords rows(report, answer, [&](std::string text, zve::Type type, std::size_t cell) {
        const Workbook& read = first ? *first : workbook;
        if (!read.isText(cell)) return PlainText(std::move(text), type, read.shownAs(cell), read.clock);
        if (!FileCountry::matters(type) || first) return text;
        if (!country) country = CountryOf(report, file, answer, rows, goesOn);
        return country->plainText(std::move(text), type);
    });
    if (!report.drawnKeys.empty()) {
        first.emplace(file, goesOn).eachRow([&](const Record& record, long) { return rows.look(record); });
        first.reset();
    }
    bool takesMore = true;
    const bool isWhole = workbook.eachRow(
        [&](const Record& record, long row) { return takesMore = rows.add(record, row, row); });
    if (workbook.isTooLarge())
        return {0, "The spreadsheet is too large: unpacked it would take more than 512 MB.", {}};
    if (workbook.isDamaged) return {0, "The file is no spreadsheet, or it is damaged.", {}};
    if (!isWhole && takesMore) return {};
    Imported imported = rows.finish();
    if (imported.rows && country)
        for (const std::string& guess : country->guesses()) imported.add(guess);
    if (const std::string remark = workbook.remark(); imported.error.empty() && !remark.empty())
        imported.add(remark);
    return imported;
}

}  // namespace control
