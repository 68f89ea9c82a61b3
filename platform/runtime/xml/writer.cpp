#include "runtime/xml/characters.h"
#include "runtime/xml/xml.h"

using enum KX_XMLNODETYPE;

namespace {

class Writer {
  public:
    void write(const IKX_XmlDocument& document) {
        for (const IKX_XmlNode* node = document.GetFirstChild(); node && node != &document;) {
            begin(*node);
            if (node->HasChildNodes()) {
                node = node->GetFirstChild();
                continue;
            }
            while (node != &document && !node->GetNextSibling()) {
                node = node->GetParentNode();
                if (node != &document) text += "</" + node->GetNodeName() + ">";
            }
            if (node != &document) node = node->GetNextSibling();
        }
    }

    void begin(const IKX_XmlNode& node);

    std::string text;

  private:
    void element(const IKX_XmlNode& node) {
        text += "<" + node.GetNodeName();
        const IKX_XmlNamedNodeMap attributes = node.GetAttributes();
        for (std::size_t i = 0; i < attributes.GetLength(); ++i) {
            text += " " + attributes.Item(i)->GetNodeName() + "=\"";
            kxxml::appendEscaped(text, attributes.Item(i)->GetNodeValue(), true);
            text += '"';
        }
        text += node.HasChildNodes() ? ">" : "/>";
    }

    void identifier(const std::string& id) {
        const char quote = id.find('"') == id.npos ? '"' : '\'';
        text += ' ' + (quote + id + quote);
    }

    void documentType(const IKX_XmlDocumentType& type) {
        text += "<!DOCTYPE " + type.GetName();
        if (!type.GetPublicId().empty()) {
            text += " PUBLIC";
            identifier(type.GetPublicId());
            identifier(type.GetSystemId());
        } else if (!type.GetSystemId().empty()) {
            text += " SYSTEM";
            identifier(type.GetSystemId());
        }
        if (!type.GetInternalSubset().empty()) text += " [" + type.GetInternalSubset() + "]";
        text += '>';
    }

    void declaration(const IKX_XmlDeclaration& declaration) {
        text += "<?xml version=\"" + declaration.GetVersion() + '"';
        if (!declaration.GetEncoding().empty()) text += " encoding=\"" + declaration.GetEncoding() + '"';
        if (!declaration.GetStandalone().empty())
            text += " standalone=\"" + declaration.GetStandalone() + '"';
        text += "?>";
    }
};

void Writer::begin(const IKX_XmlNode& node) {
    const std::string &name = node.GetNodeName(), &value = node.GetNodeValue();
    switch (node.GetNodeType()) {
        case ELEMENT:
            return element(node);
        case TEXT:
            return kxxml::appendEscaped(text, value);
        case DOCUMENT_TYPE:
            return documentType(static_cast<const IKX_XmlDocumentType&>(node));
        case XML_DECLARATION:
            return declaration(static_cast<const IKX_XmlDeclaration&>(node));
        case CDATA_SECTION:
            text += "<![CDATA[" + value + "]]>";
            break;
        case COMMENT:
            text += "<!--" + value + "-->";
            break;
        case PROCESSING_INSTRUCTION:
            text += "<?" + name + (value.empty() ? "" : " ") + value + "?>";
            break;
        case ENTITY_REFERENCE:
            text += "&" + name + ";";
            break;
        default:
            break;
    }
}

}  // namespace

std::string IKX_XmlDocument::WriteToString() const {
    Writer writer;
    writer.write(*this);
    return std::move(writer.text);
}

std::string kxvmXmlNodeText(const IKX_XmlNode& node) {
    Writer writer;
    writer.begin(node);
    return std::move(writer.text);
}
