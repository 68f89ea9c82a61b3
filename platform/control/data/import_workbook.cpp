// An office workbook: the rows of its first sheet.
#include <algorithm>
#include <charconv>

#include "control/data/markup.h"
#include "control/data/records.h"
#include "control/data/unzip.h"
#include "control/data/workbook_cells.h"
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

// Moments are days there, counted from some beginning.
std::string PlainText(std::string text, zve::Type type, const zve::Date& begins) {
    double days = 0;
    const char* const end = text.data() + text.size();
    const bool isMoment = type == zve::Type::Date || type == zve::Type::Time || type == zve::Type::DateTime;
    if (!isMoment || std::from_chars(text.data(), end, days).ptr != end) return text;
    const std::optional<zve::DateTime> moment = MomentOfWorkbook(days, begins);
    if (!moment) return text;
    if (type == zve::Type::Time) return zve::plainText(moment->time);
    return type == zve::Type::Date ? zve::plainText(moment->date) : zve::plainText(*moment);
}

class Workbook {
  public:
    Workbook(std::string_view file, const GoesOn& goesOn) : file_(file), goesOn_(goesOn) {}

    // False: it was ended, or the sheet can't be read.
    bool eachRow(const std::function<bool(const Record& record)>& take) {
        const auto texts = unzipped("xl/sharedStrings.xml");
        const auto sheet = unzipped(firstSheet());
        if (isStopped_ || isTooLarge()) return false;
        if (!sheet) return isDamaged = true, false;
        if (texts && !each(*texts, "si", [&](const IKX_XmlNode& text) {
                return texts_.push_back(TextOfWorkbook(TextOf(text))), true;
            }))
            return false;
        return each(*sheet, "row", [&](const IKX_XmlNode& row) { return take(recordOf(row)); });
    }
    bool isTooLarge() const { return room_.isExceeded; }
    bool isDamaged = false;
    zve::Date begins = kWorkbookBegins;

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
        const IKX_XmlNode* settings = ChildOf(book.GetDocumentElement(), "workbookPr");
        const std::string since1904 = settings ? AttributeOf(*settings, "date1904") : std::string();
        if (since1904 == "1" || since1904 == "true") begins = kOtherWorkbooksBegin;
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

    Record recordOf(const IKX_XmlNode& row) const {
        Record record;
        for (const IKX_XmlNode* cell = row.GetFirstChild(); cell; cell = cell->GetNextSibling()) {
            if (PlainName(cell->GetNodeName()) != "c") continue;
            const std::size_t said = ColumnIn(AttributeOf(*cell, "r"));
            const std::size_t column = said ? said : record.size() + 1;
            if (record.size() < column) record.resize(column);
            record[column - 1] = contentOf(*cell);
        }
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
};

}  // namespace

Imported ImportWorkbook(Report& report, std::string_view file, const GoesOn& goesOn) {
    Workbook workbook(file, goesOn);
    ArrivingRecords rows(report, [&](std::string text, zve::Type type) {
        return PlainText(std::move(text), type, workbook.begins);
    });
    const bool isWhole = workbook.eachRow([&](const Record& record) { return rows.add(record); });
    if (workbook.isTooLarge())
        return {0, "The spreadsheet is too large: unpacked it would take more than 512 MB.", {}};
    if (workbook.isDamaged) return {0, "The file is no spreadsheet, or it is damaged.", {}};
    return isWhole || rows.wereRefused() ? rows.finish() : Imported();
}

}  // namespace control
