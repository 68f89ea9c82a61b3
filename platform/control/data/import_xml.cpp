#include <algorithm>

#include "control/data/arriving_rows.h"
#include "engine/source/saved_rows.h"
#include "runtime/xml/encoding.h"
#include "runtime/xml/xml.h"

namespace control {
namespace {

bool isElement(const IKX_XmlNode& node) {
    return node.GetNodeType() == KX_XMLNODETYPE::ELEMENT;
}

bool holdsElements(const IKX_XmlNode& node) {
    for (const IKX_XmlNode* child = node.GetFirstChild(); child; child = child->GetNextSibling())
        if (isElement(*child)) return true;
    return false;
}

std::optional<std::string> contentOf(const IKX_XmlNode& element) {
    std::string text;
    for (const IKX_XmlNode* child = element.GetFirstChild(); child; child = child->GetNextSibling())
        if (child->GetNodeType() == KX_XMLNODETYPE::TEXT ||
            child->GetNodeType() == KX_XMLNODETYPE::CDATA_SECTION)
            text += child->GetNodeValue();
    return text.empty() ? std::nullopt : std::optional(text);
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
    bool isRow(const IKX_XmlNode& element, bool holdsValues) const {
        return row_.empty() ? holdsValues : element.GetNodeName() == row_;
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
        if (const auto content = contentOf(element)) put(name, *content);
        for (const IKX_XmlNode* child = element.GetFirstChild(); child; child = child->GetNextSibling())
            if (isElement(*child) && depth < kDeepest) read(*child, depth + 1);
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
    Walk(const Shape& shape, ArrivingRows& rows) : shape_(shape), rows_(rows) {}

    // Rows also have what stands around them, such as the values of their group. False: a value was refused.
    bool enter(const IKX_XmlNode& element, ArrivingRows::Texts texts, int depth = 0) {
        bool holdsValues = takeAttributes(element, texts);
        std::vector<const IKX_XmlNode*> inner;
        for (const IKX_XmlNode* child = element.GetFirstChild(); child; child = child->GetNextSibling()) {
            if (!isElement(*child)) continue;
            if (holdsElements(*child) || shape_.isRow(*child, false))
                inner.push_back(child);
            else
                holdsValues |= takeValue(*child, texts);
        }
        if (shape_.isRow(element, holdsValues)) {
            for (const IKX_XmlNode* child : inner) takeAll(*child, texts, depth);
            return rows_.add(texts);
        }
        for (const IKX_XmlNode* child : inner)
            if (depth < Shape::kDeepest && !enter(*child, texts, depth + 1)) return false;
        return true;
    }

  private:
    static bool put(ArrivingRows::Texts& texts, int column, std::optional<std::string> text) {
        if (column) texts[column] = std::move(text);
        return column != 0;
    }
    bool takeAttributes(const IKX_XmlNode& element, ArrivingRows::Texts& texts) const {
        bool any = false;
        const IKX_XmlNamedNodeMap attributes = element.GetAttributes();
        for (std::size_t i = 0; i < attributes.GetLength(); ++i) {
            const IKX_XmlNode& attribute = *attributes.Item(i);
            any |= put(texts, shape_.columnOf(element.GetNodeName(), attribute.GetNodeName()),
                       attribute.GetNodeValue());
        }
        return any;
    }
    bool takeValue(const IKX_XmlNode& element, ArrivingRows::Texts& texts) const {
        const bool any = takeAttributes(element, texts);
        return put(texts, shape_.columnOf(element.GetNodeName()), contentOf(element)) || any;
    }
    void takeAll(const IKX_XmlNode& element, ArrivingRows::Texts& texts, int depth) const {
        takeValue(element, texts);
        for (const IKX_XmlNode* child = element.GetFirstChild(); child; child = child->GetNextSibling())
            if (isElement(*child) && depth < Shape::kDeepest) takeAll(*child, texts, depth + 1);
    }

    const Shape& shape_;
    ArrivingRows& rows_;
};

}  // namespace

Imported ImportXml(Report& report, std::string_view file) {
    IKX_XmlDocument document;
    if (!document.LoadXML(kxxml::fromDeclared(file))) return {0, document.GetLastError()};
    ArrivingRows rows(report);
    Walk(Shape(*report.object), rows).enter(*document.GetDocumentElement(), {});
    return rows.finish();
}

}  // namespace control
