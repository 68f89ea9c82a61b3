#include <algorithm>

#include "runtime/xml/characters.h"
#include "runtime/xml/encoding.h"
#include "runtime/xml/subset.h"
#include "runtime/xml/xml.h"

using enum KX_XMLNODETYPE;

namespace {

bool IsXmlItself(std::string_view target) {
    return target.size() == 3 && (target[0] | 32) == 'x' && (target[1] | 32) == 'm' &&
           (target[2] | 32) == 'l';
}

bool IsVersion(std::string_view version) {
    return version.starts_with("1.") && version.size() > 2 &&
           version.find_first_not_of("0123456789", 2) == version.npos;
}

bool IsEncoding(std::string_view encoding) {
    const auto isLetter = [](char c) { return (c | 32) >= 'a' && (c | 32) <= 'z'; };
    return encoding.empty() || (isLetter(encoding.front()) && std::ranges::all_of(encoding, [&](char c) {
                                    return isLetter(c) || (c >= '0' && c <= '9') || c == '.' || c == '_' ||
                                           c == '-';
                                }));
}

}  // namespace

IKX_XmlElement* IKX_XmlDocument::CreateElement(std::string_view name) {
    if (kxxml::isName(name)) return make<IKX_XmlElement>(ELEMENT, name);
    refuse("\"" + std::string(name) + "\" is no name for an element.");
    return nullptr;
}

IKX_XmlNode* IKX_XmlDocument::makeWithText(KX_XMLNODETYPE type, std::string_view name,
                                           std::string_view text) {
    IKX_XmlNode* node = make<IKX_XmlNode>(type, name);
    return node->SetNodeValue(text) ? node : nullptr;
}

IKX_XmlNode* IKX_XmlDocument::CreateTextNode(std::string_view text) {
    return makeWithText(TEXT, "#text", text);
}

IKX_XmlNode* IKX_XmlDocument::CreateComment(std::string_view text) {
    return makeWithText(COMMENT, "#comment", text);
}

IKX_XmlNode* IKX_XmlDocument::CreateCDATASection(std::string_view text) {
    return makeWithText(CDATA_SECTION, "#cdata-section", text);
}

IKX_XmlProcessingInstruction* IKX_XmlDocument::CreateProcessingInstruction(std::string_view target,
                                                                           std::string_view data) {
    if (!kxxml::isName(target) || IsXmlItself(target)) {
        refuse("\"" + std::string(target) + "\" is no target for a processing instruction.");
        return nullptr;
    }
    auto* instruction = make<IKX_XmlProcessingInstruction>(PROCESSING_INSTRUCTION, target);
    data.remove_prefix(std::min(data.find_first_not_of(kxxml::kBlanks), data.size()));
    return instruction->SetNodeValue(data) ? instruction : nullptr;
}

IKX_XmlDocumentType* IKX_XmlDocument::CreateDocumentType(std::string_view name, std::string_view publicId,
                                                         std::string_view systemId,
                                                         std::string_view internalSubset) {
    const auto hasBothQuotes = [](std::string_view id) {
        return id.find('"') != id.npos && id.find('\'') != id.npos;
    };
    const std::string subset = kxxml::withPlainLineEnds(internalSubset);
    if (!kxxml::isName(name)) {
        refuse("\"" + std::string(name) + "\" is no name for a document type.");
    } else if (publicId.find('"') != publicId.npos || hasBothQuotes(systemId) ||
               kxxml::findForbidden(publicId) != publicId.npos ||
               kxxml::findForbidden(systemId) != systemId.npos) {
        refuse("The identifier of the document type holds a character that it can't.");
    } else if (kxxml::findForbidden(subset) != subset.npos ||
               kxxml::scanSubset(subset + "]").end != subset.size()) {
        refuse("The internal subset of the document type isn't complete.");
    } else {
        auto* type = make<IKX_XmlDocumentType>(DOCUMENT_TYPE, name);
        type->publicId_ = publicId;
        type->systemId_ = systemId;
        type->internalSubset_ = subset;
        return type;
    }
    return nullptr;
}

IKX_XmlDeclaration* IKX_XmlDocument::CreateXMLDecl(std::string_view version, std::string_view encoding,
                                                   std::string_view standalone) {
    const bool isAnswer = standalone.empty() || standalone == "yes" || standalone == "no";
    if (!IsVersion(version) || !IsEncoding(encoding) || !isAnswer) {
        refuse("The XML declaration can't say version \"" + std::string(version) + "\", encoding \"" +
               std::string(encoding) + "\", standalone \"" + std::string(standalone) + "\".");
        return nullptr;
    }
    auto* declaration = make<IKX_XmlDeclaration>(XML_DECLARATION, "xml");
    declaration->version_ = version;
    declaration->encoding_ = encoding;
    declaration->standalone_ = standalone;
    return declaration;
}

bool IKX_XmlDocument::InitDocument(std::string_view namespaceUri, std::string_view rootName,
                                   std::string_view typeName, std::string_view publicId,
                                   std::string_view systemId, std::string_view internalSubset) {
    IKX_XmlElement* root = CreateElement(rootName);
    if (!root || (!namespaceUri.empty() && !root->SetAttribute("xmlns", namespaceUri))) return false;
    IKX_XmlDocumentType* type = nullptr;
    if (!typeName.empty()) {
        type = CreateDocumentType(typeName, publicId, systemId, internalSubset);
        if (!type) return false;
    }
    clear();
    return (!type || AppendChild(type)) && AppendChild(root);
}

IKX_XmlNode* IKX_XmlDocument::copyOf(const IKX_XmlNode& node) {
    const std::string &name = node.GetNodeName(), &value = node.GetNodeValue();
    switch (node.GetNodeType()) {
        case ELEMENT: {
            auto* element = make<IKX_XmlElement>(ELEMENT, name);
            for (const IKX_XmlAttribute* attribute : static_cast<const IKX_XmlElement&>(node).attributes_)
                element->SetAttributeNode(static_cast<IKX_XmlAttribute*>(copyOf(*attribute)));
            return element;
        }
        case ATTRIBUTE:
            return make<IKX_XmlAttribute>(ATTRIBUTE, name, value);
        case PROCESSING_INSTRUCTION:
            return make<IKX_XmlProcessingInstruction>(PROCESSING_INSTRUCTION, name, value);
        case DOCUMENT_TYPE: {
            const auto& type = static_cast<const IKX_XmlDocumentType&>(node);
            return CreateDocumentType(name, type.publicId_, type.systemId_, type.internalSubset_);
        }
        case XML_DECLARATION: {
            const auto& declaration = static_cast<const IKX_XmlDeclaration&>(node);
            return CreateXMLDecl(declaration.version_, declaration.encoding_, declaration.standalone_);
        }
        default:
            return make<IKX_XmlNode>(node.GetNodeType(), name, value);
    }
}

void IKX_XmlDocument::clear() {
    while (IKX_XmlNode* child = GetFirstChild()) RemoveChild(child);
}

IKX_XmlDocumentType* IKX_XmlDocument::GetDoctype() const {
    for (IKX_XmlNode* node = GetFirstChild(); node; node = node->GetNextSibling())
        if (node->GetNodeType() == DOCUMENT_TYPE) return static_cast<IKX_XmlDocumentType*>(node);
    return nullptr;
}

IKX_XmlElement* IKX_XmlDocument::GetDocumentElement() const {
    for (IKX_XmlNode* node = GetFirstChild(); node; node = node->GetNextSibling())
        if (node->GetNodeType() == ELEMENT) return static_cast<IKX_XmlElement*>(node);
    return nullptr;
}

IKX_XmlNode* IKX_XmlService::AsText(IKX_XmlNode* node) const {
    return node && node->GetNodeType() == TEXT ? node : nullptr;
}

const IKX_XmlService& kxvmGetXmlService() {
    static const IKX_XmlService service;
    return service;
}
