#include <algorithm>
#include <charconv>

#include "control/data/arriving_rows.h"
#include "control/data/import_trace.h"
#include "control/data/markup.h"
#include "engine/source/saved_rows.h"
#include "runtime/xml/xml.h"

namespace control {
namespace {

bool IsElement(const IKX_XmlNode& node) {
    return node.GetNodeType() == KX_XMLNODETYPE::ELEMENT;
}

bool HoldsElements(const IKX_XmlNode& node) {
    for (const IKX_XmlNode* child = node.GetFirstChild(); child; child = child->GetNextSibling())
        if (IsElement(*child)) return true;
    return false;
}

// Null: there is nothing. An empty text is an empty section.
std::optional<std::string> ContentOf(const IKX_XmlNode& element) {
    std::optional<std::string> text;
    for (const IKX_XmlNode* child = element.GetFirstChild(); child; child = child->GetNextSibling())
        if (child->GetNodeType() == KX_XMLNODETYPE::TEXT ||
            child->GetNodeType() == KX_XMLNODETYPE::CDATA_SECTION)
            text = text.value_or("") + child->GetNodeValue();
    return text;
}

// What a document's elements and attributes hold.
class Shape {
  public:
    explicit Shape(const ZVE_OBJECT& object)
        : object_(object.object), filled_(zve::filledColumns(object.object)) {
        const std::string_view wanted = zveGetImportSettings(&object).useTemplate.value;
        const ZVE_EXPORTSETTINGS settings = zveGetExportSettings(&object);
        const ZVE_XMLTEMPLATE* chosen = settings.templates.find(wanted);
        IKX_XmlDocument document;
        if (chosen && document.LoadXML(chosen->xml)) {
            read(*document.GetDocumentElement(), 0);
            return;
        }
        for (const int column : filled_) {
            columns_["column_" + std::to_string(column)] = column;
            columns_[std::string(object_.tableColumn(column)->value("name"))] = column;
        }
    }

    int columnOf(const std::string& element, const std::string& attribute = {}) const {
        const auto found = columns_.find(attribute.empty() ? element : element + '@' + attribute);
        return found == columns_.end() ? 0 : found->second;
    }
    // `holdsValues`: of columns, directly within it.
    bool isRow(std::string_view element, bool holdsValues) const {
        return row_.empty() ? holdsValues : element == row_;
    }

    // Nothing sensible is nested deeper.
    static constexpr int kDeepest = 200;

  private:
    void read(const IKX_XmlNode& element, int depth) {
        const std::string& name = element.GetNodeName();
        const IKX_XmlNamedNodeMap attributes = element.GetAttributes();
        for (std::size_t i = 0; i < attributes.GetLength(); ++i) {
            const IKX_XmlNode& attribute = *attributes.Item(i);
            if (attribute.GetNodeName() != "__kxband")
                put(name + '@' + attribute.GetNodeName(), attribute.GetNodeValue());
            else if (attribute.GetNodeValue() == "detail")
                row_ = name;
        }
        if (const auto content = ContentOf(element)) put(name, *content);
        for (const IKX_XmlNode* child = element.GetFirstChild(); child; child = child->GetNextSibling())
            if (IsElement(*child) && depth < kDeepest) read(*child, depth + 1);
    }
    void put(const std::string& place, const std::string& reference) {
        // A column alone may stand behind the mark that otherwise begins a condition.
        const std::size_t mark = reference.find("~t");
        const zve::Element* control =
            object_.control(mark == 0 ? reference.substr(2) : reference.substr(0, mark));
        if (!control || control->section != zve::Section::COLUMN) return;
        const int column = static_cast<int>(control->number("id"));
        if (std::ranges::find(filled_, column) != filled_.end()) columns_[place] = column;
    }

    const zve::Object& object_;
    std::vector<int> filled_;
    std::map<std::string, int> columns_;
    std::string row_;
};

class Walk {
  public:
    Walk(const Shape& shape, ArrivingRows& rows, ImportTrace& trace)
        : shape_(shape), rows_(rows), trace_(trace) {}

    // Rows also have what stands around them, such as the values of their group. False: a value was refused.
    bool enter(const IKX_XmlNode& element, ArrivingRows::Texts texts, int depth = 0) {
        if (element.GetNodeName() == "xs:schema") return true;  // of the rows beside it
        bool holdsValues = takeAttributes(element, texts);
        std::vector<const IKX_XmlNode*> inner;
        for (const IKX_XmlNode* child = element.GetFirstChild(); child; child = child->GetNextSibling()) {
            if (!IsElement(*child)) continue;
            if (HoldsElements(*child) || shape_.isRow(child->GetNodeName(), false))
                inner.push_back(child);
            else
                holdsValues |= takeValue(*child, texts);
        }
        if (shape_.isRow(element.GetNodeName(), holdsValues)) {
            for (const IKX_XmlNode* child : inner) takeAll(*child, texts, depth);
            trace_.tellRow(texts);
            return rows_.add(texts);
        }
        for (const IKX_XmlNode* child : inner)
            if (depth < Shape::kDeepest && !enter(*child, texts, depth + 1)) return false;
        return true;
    }

    bool takeAttributes(const IKX_XmlNode& element, ArrivingRows::Texts& texts) const {
        bool any = false;
        const IKX_XmlNamedNodeMap attributes = element.GetAttributes();
        for (std::size_t i = 0; i < attributes.GetLength(); ++i)
            any |= put(texts, element.GetNodeName(), attributes.Item(i)->GetNodeName(),
                       attributes.Item(i)->GetNodeValue());
        return any;
    }
    bool takeValue(const IKX_XmlNode& element, ArrivingRows::Texts& texts) const {
        const bool any = takeAttributes(element, texts);
        return put(texts, element.GetNodeName(), {}, ContentOf(element)) || any;
    }

  private:
    bool put(ArrivingRows::Texts& texts, const std::string& element, const std::string& attribute,
             std::optional<std::string> text) const {
        const int column = shape_.columnOf(element, attribute);
        if (column)
            texts[column] = std::move(text);
        else
            trace_.tellUnknown(element, attribute);
        return column != 0;
    }
    void takeAll(const IKX_XmlNode& element, ArrivingRows::Texts& texts, int depth) const {
        takeValue(element, texts);
        for (const IKX_XmlNode* child = element.GetFirstChild(); child; child = child->GetNextSibling())
            if (IsElement(*child) && depth < Shape::kDeepest) takeAll(*child, texts, depth + 1);
    }

    const Shape& shape_;
    ArrivingRows& rows_;
    ImportTrace& trace_;
};

// A large document is never read as a whole: its large elements are taken apart, and what they hold is read
// piece by piece.
class Reading {
  public:
    Reading(std::string_view document, const Shape& shape, Walk& walk, const GoesOn& goesOn)
        : document_(document), markup_(document, goesOn), shape_(shape), walk_(walk), goesOn_(goesOn) {}

    // False: it was ended, a value was refused, or `error` tells what is wrong with the document.
    bool run() {
        MarkupElement root;
        int roots = 0;
        const Markup::Result scanned = markup_.eachElement(document_, [&](const MarkupElement& element) {
            if (++roots == 1) root = element;
            return true;
        });
        if (scanned == Markup::Result::Ended) return false;
        if (document_.size() <= kSmall) {
            IKX_XmlDocument whole;
            return load(document_, document_, whole) && walk_.enter(*whole.GetDocumentElement(), {});
        }
        const std::string_view before = document_.substr(0, offsetOf(root.text));
        const std::size_t type = before.find("<!DOCTYPE");
        if (type != std::string_view::npos) type_ = before.substr(type);
        if (scanned == Markup::Result::Unbalanced || roots != 1)
            error = "The document has no single root element that holds all others.";
        return error.empty() && enter(root, {}, 0);
    }
    std::string error;

  private:
    static constexpr std::size_t kSmall = 1 << 16;

    bool enter(const MarkupElement& element, const ArrivingRows::Texts& around, int depth) {
        if (!goesOn_(static_cast<long>(offsetOf(element.text)), static_cast<long>(document_.size())))
            return false;
        ArrivingRows::Texts texts = around;
        if (element.text.size() > kSmall && depth < Shape::kDeepest) {
            const std::optional<bool> holdsValues = takeValues(element, texts);
            if (!holdsValues) return false;
            if (!shape_.isRow(element.name, *holdsValues))
                return each(element.inside(), [&](const MarkupElement& child) {
                    return isValue(child) || enter(child, texts, depth + 1);
                });
        }
        IKX_XmlDocument read;
        return load(element.text, element.text, read) &&
               walk_.enter(*read.GetDocumentElement(), around, depth);
    }

    bool isValue(const MarkupElement& element) const {
        return !element.holdsElements && !shape_.isRow(element.name, false);
    }
    // Those of the element itself, whether there are any. Nothing: something is wrong.
    std::optional<bool> takeValues(const MarkupElement& element, ArrivingRows::Texts& texts) {
        IKX_XmlDocument read;
        const std::string alone = std::string(element.tag) + "</" + std::string(element.name) + '>';
        if (!load(alone, element.text, read)) return std::nullopt;
        bool any = walk_.takeAttributes(*read.GetDocumentElement(), texts);
        const bool complete = each(element.inside(), [&](const MarkupElement& child) {
            if (!isValue(child)) return true;
            if (!load(child.text, child.text, read)) return false;
            any |= walk_.takeValue(*read.GetDocumentElement(), texts);
            return true;
        });
        return complete ? std::optional(any) : std::nullopt;
    }

    bool each(std::string_view part, const std::function<bool(const MarkupElement&)>& take) {
        const Markup::Result result = markup_.eachElement(part, take);
        if (result == Markup::Result::Unbalanced) error = "An element isn't closed where it should be.";
        return result == Markup::Result::All;
    }

    std::size_t offsetOf(std::string_view part) const {
        return static_cast<std::size_t>(part.data() - document_.data());
    }
    // `place` is where the text stands in the document.
    bool load(std::string_view text, std::string_view place, IKX_XmlDocument& read) {
        if (read.LoadXML(type_ + std::string(text), KX_XMLENTITIES::READ)) return true;
        const std::string& reason = read.GetLastError();
        constexpr std::string_view kLine = "Line ";
        long line = 0;
        const char* end =
            std::from_chars(reason.data() + kLine.size(), reason.data() + reason.size(), line).ptr;
        line +=
            std::ranges::count(document_.substr(0, offsetOf(place)), '\n') - std::ranges::count(type_, '\n');
        error = std::string(kLine) + std::to_string(line) + end;
        return false;
    }

    std::string_view document_;
    Markup markup_;
    const Shape& shape_;
    Walk& walk_;
    const GoesOn& goesOn_;
    std::string type_;  // declares entities that any piece may use
};

}  // namespace

Imported ImportXml(Report& report, std::string_view document, const std::string& path, const GoesOn& goesOn) {
    const Shape shape(*report.object);
    ArrivingRows rows(report);
    ImportTrace trace(*report.object, path);
    Walk walk(shape, rows, trace);
    Reading reading(document, shape, walk, goesOn);
    Imported imported;
    if (reading.run() || rows.wereRefused())
        imported = rows.finish();
    else
        imported.error = reading.error;
    trace.finish(imported);
    return imported;
}

}  // namespace control
