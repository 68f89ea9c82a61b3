#include "views/template/document.h"

#include <algorithm>

#include "runtime/xml/characters.h"

namespace xmltemplate {
namespace {

using enum KX_XMLNODETYPE;

constexpr std::string_view kBandAttribute = "__kxband";

struct BandName {
    Band band;
    std::string_view name;
};
constexpr BandName kBands[] = {{Band::Detail, "detail"}, {Band::Group, "group"}};

bool IsBandMark(const IKX_XmlAttribute& attribute) {
    return attribute.GetNodeName() == kBandAttribute &&
           std::ranges::find(kBands, attribute.GetNodeValue(), &BandName::name) != std::end(kBands);
}

IKX_XmlElement* AsElement(IKX_XmlNode* node) {
    return kxvmGetXmlService().AsElement(node);
}

IKX_XmlElement* FirstElement(IKX_XmlNode* node) {
    while (node && node->GetNodeType() != ELEMENT) node = node->GetNextSibling();
    return AsElement(node);
}

bool HoldsNode(const IKX_XmlNode& outer, const IKX_XmlNode* node) {
    while (node && node != &outer) node = node->GetParentNode();
    return node != nullptr;
}

std::vector<NamedValue> ValuesOf(const IKX_XmlElement& element) {
    std::vector<NamedValue> values;
    for (const IKX_XmlAttribute* attribute : Document::attributesOf(element))
        values.push_back({attribute->GetNodeName(), attribute->GetNodeValue()});
    return values;
}

// ---- The schema's options, which are kept as a document of their own ----

struct OptionField {
    std::string_view element;
    std::string SchemaOptions::*member;
    bool isAlwaysThere;
};
constexpr OptionField kOptions[] = {{"prefix", &SchemaOptions::prefix, true},
                                    {"uri", &SchemaOptions::uri, false},
                                    {"rootname", &SchemaOptions::rootName, false}};

std::string WriteOptions(const SchemaOptions& options) {
    if (options == SchemaOptions()) return {};
    const std::unique_ptr<IKX_XmlDocument> dom = kxvmGetXmlService().CreateDocument();
    dom->AppendChild(dom->CreateXMLDecl("1.0", zveGetDefaultXmlEncoding(), {}));
    IKX_XmlElement* root = dom->CreateElement("options");
    IKX_XmlElement* schema = dom->CreateElement("schema");
    dom->AppendChild(root);
    root->AppendChild(schema);
    for (const auto& [element, member, isAlwaysThere] : kOptions) {
        if ((options.*member).empty() && !isAlwaysThere) continue;
        IKX_XmlElement* option = dom->CreateElement(element);
        schema->AppendChild(option);
        option->AppendChild(dom->CreateTextNode(options.*member));
    }
    return dom->WriteToString();
}

SchemaOptions ReadOptions(const std::string& text) {
    SchemaOptions options;
    const std::unique_ptr<IKX_XmlDocument> dom = kxvmGetXmlService().CreateDocument();
    if (text.empty() || !dom->LoadXML(text)) return options;
    for (IKX_XmlNode* schema = dom->GetDocumentElement()->GetFirstChild(); schema;
         schema = schema->GetNextSibling()) {
        if (schema->GetNodeName() != "schema") continue;
        for (IKX_XmlNode* option = schema->GetFirstChild(); option; option = option->GetNextSibling()) {
            const auto known = std::ranges::find(kOptions, option->GetNodeName(), &OptionField::element);
            if (known == std::end(kOptions)) continue;
            for (IKX_XmlNode* value = option->GetFirstChild(); value; value = value->GetNextSibling())
                if (value->GetNodeType() == TEXT) options.*known->member = value->GetNodeValue();
        }
    }
    return options;
}

}  // namespace

IKX_XmlNode* nextNode(const IKX_XmlNode* node, const IKX_XmlNode* top) {
    if (node->HasChildNodes()) return node->GetFirstChild();
    while (node != top && !node->GetNextSibling()) node = node->GetParentNode();
    return node == top ? nullptr : node->GetNextSibling();
}

std::string elementName(std::string_view text) {
    std::string name;
    while (!text.empty()) {
        const std::string_view before = text;
        kxxml::readCharacter(text);
        const std::string character(before.substr(0, before.size() - text.size()));
        name += kxxml::isName("_" + character) ? character : "_";
    }
    return kxxml::isName(name) ? name : "_" + name;
}

// ---- Reading and writing ----

// Those between nodes only lay out a text that somebody else wrote.
void Document::dropLineBreaks() {
    const auto isLayout = [](const IKX_XmlNode& node) {
        const std::string& text = node.GetNodeValue();
        return node.GetNodeType() == TEXT && text.find('\n') != text.npos &&
               text.find_first_not_of(kxxml::kBlanks) == text.npos &&
               (node.GetNextSibling() || node.GetParentNode()->GetFirstChild() != &node);
    };
    for (IKX_XmlNode* node = dom_->GetFirstChild(); node;) {
        IKX_XmlNode* const next = nextNode(node, dom_.get());
        if (isLayout(*node)) node->GetParentNode()->RemoveChild(node);
        node = next;
    }
}

bool Document::load(const ZVE_XMLTEMPLATE& stored) {
    if (!dom_->LoadXML(stored.xml)) return false;
    dropLineBreaks();
    name = stored.name;
    comment = stored.comment;
    schema = ReadOptions(stored.options);
    if (const IKX_XmlDeclaration* known = declaration())
        if (!setXmlDeclaration(known->GetVersion(),
                               stored.encoding.empty() ? known->GetEncoding() : stored.encoding,
                               known->GetStandalone()))
            return false;
    // Only one element starts the detail.
    if (IKX_XmlElement* first = detail()) startDetail(first);
    const bool hasType =
        !stored.publicId.empty() || !stored.systemId.empty() || !stored.internalSubset.empty();
    return !hasType || setDocType({}, stored.publicId, stored.systemId, stored.internalSubset);
}

ZVE_XMLTEMPLATE Document::stored() const {
    ZVE_XMLTEMPLATE stored;
    stored.name = name;
    stored.comment = comment;
    stored.xml = dom_->WriteToString();
    stored.options = WriteOptions(schema);
    if (declaration()) stored.encoding = encoding_;
    if (const IKX_XmlDocumentType* type = dom_->GetDoctype()) {
        stored.publicId = type->GetPublicId();
        stored.systemId = type->GetSystemId();
        stored.internalSubset = type->GetInternalSubset();
    }
    return stored;
}

// ---- Nodes ----

IKX_XmlDeclaration* Document::declaration() const {
    IKX_XmlNode* first = dom_->GetFirstChild();
    const bool isDeclaration = first && first->GetNodeType() == XML_DECLARATION;
    return isDeclaration ? static_cast<IKX_XmlDeclaration*>(first) : nullptr;
}

template <class Node>
Node* Document::put(Node* made, const Place& place) {
    if (!made) return nullptr;
    IKX_XmlNode* const parent = place.edited   ? place.edited->GetParentNode()
                                : place.parent ? place.parent
                                               : dom_.get();
    const bool isThere =
        place.edited ? parent->ReplaceChild(made, place.edited) : parent->InsertBefore(made, place.before);
    return isThere ? made : nullptr;
}

IKX_XmlNode* Document::setXmlDeclaration(const std::string& version, const std::string& encoding,
                                         const std::string& standalone) {
    if (!dom_->CreateXMLDecl(version, encoding, standalone)) return nullptr;
    const std::string_view written = encoding.empty() ? std::string_view() : zveGetDefaultXmlEncoding();
    IKX_XmlNode* made = put(dom_->CreateXMLDecl(version, written, standalone),
                            {.edited = declaration(), .before = dom_->GetFirstChild()});
    if (made) encoding_ = encoding;
    return made;
}

IKX_XmlNode* Document::setDocType(const std::string& typeName, const std::string& publicId,
                                  const std::string& systemId, const std::string& internalSubset) {
    const std::string& rootName = root()->GetTagName();
    IKX_XmlNode* made = put(
        dom_->CreateDocumentType(typeName.empty() ? rootName : typeName, publicId, systemId, internalSubset),
        {.edited = dom_->GetDoctype(), .before = root()});
    if (made && made->GetNodeName() != rootName) setElement(made->GetNodeName(), {.edited = root()});
    return made;
}

IKX_XmlElement* Document::setElement(const std::string& tagName, const Place& place) {
    if (IKX_XmlElement* edited = AsElement(place.edited))
        return setElement(tagName, ValuesOf(*edited), *edited);
    return put(dom_->CreateElement(tagName), place);
}

IKX_XmlElement* Document::setElement(const std::string& tagName, const std::vector<NamedValue>& attributes,
                                     IKX_XmlElement& edited) {
    IKX_XmlElement* made = dom_->CreateElement(tagName);
    if (!made || !copyAttributes(*made, attributes)) return nullptr;
    for (const BandName& known : kBands)
        if (known.band == bandOf(edited)) made->SetAttribute(kBandAttribute, known.name);
    const bool isRoot = &edited == root();
    while (edited.HasChildNodes()) made->AppendChild(edited.GetFirstChild());
    put(made, {.edited = &edited});
    successors_[&edited] = made;
    const IKX_XmlDocumentType* type = isRoot ? dom_->GetDoctype() : nullptr;
    if (type && type->GetName() != tagName)
        setDocType(tagName, type->GetPublicId(), type->GetSystemId(), type->GetInternalSubset());
    return made;
}

bool Document::copyAttributes(IKX_XmlElement& target, const std::vector<NamedValue>& attributes) const {
    return std::ranges::all_of(attributes, [&](const NamedValue& attribute) {
        return target.SetAttribute(attribute.name, attribute.value);
    });
}

IKX_XmlNode* Document::setControlReference(const std::string& text, const Place& place) {
    return put(dom_->CreateTextNode(text), place);
}

IKX_XmlNode* Document::setCDataSection(const std::string& text, const Place& place) {
    return put(dom_->CreateCDATASection(text), place);
}

IKX_XmlNode* Document::setComment(const std::string& text, const Place& place) {
    return put(dom_->CreateComment(text), place);
}

IKX_XmlNode* Document::setProcessingInstruction(const std::string& target, const std::string& data,
                                                const Place& place) {
    return put(dom_->CreateProcessingInstruction(target, data), place);
}

IKX_XmlElement* Document::presentOf(IKX_XmlElement* element) const {
    for (auto next = successors_.find(element); next != successors_.end(); next = successors_.find(element))
        element = next->second;
    return HoldsNode(*dom_, element) ? element : nullptr;
}

void Document::remove(IKX_XmlNode& node) {
    const IKX_XmlElement* former = detail();
    IKX_XmlElement* heir = &node == former ? FirstElement(node.GetNextSibling()) : nullptr;
    const bool takesDetail = HoldsNode(node, former);
    node.GetParentNode()->RemoveChild(&node);
    if (takesDetail) startDetail(heir ? heir : FirstElement(root()->GetFirstChild()));
}

bool Document::holdsText(const IKX_XmlNode& element, const IKX_XmlNode* besides) {
    const IKX_XmlNode* child = element.GetFirstChild();
    while (child && (child == besides || child->GetNodeType() != TEXT)) child = child->GetNextSibling();
    return child != nullptr;
}

// ---- Attributes and bands ----

std::vector<IKX_XmlAttribute*> Document::attributesOf(const IKX_XmlNode& node) {
    std::vector<IKX_XmlAttribute*> attributes;
    const IKX_XmlNamedNodeMap all = node.GetAttributes();
    for (std::size_t i = 0; i < all.GetLength(); ++i)
        if (!IsBandMark(*all.Item(i))) attributes.push_back(all.Item(i));
    return attributes;
}

Band Document::bandOf(const IKX_XmlNode& node) {
    const IKX_XmlNamedNodeMap all = node.GetAttributes();
    for (std::size_t i = 0; i < all.GetLength(); ++i)
        if (IsBandMark(*all.Item(i)))
            return std::ranges::find(kBands, all.Item(i)->GetNodeValue(), &BandName::name)->band;
    return Band::None;
}

IKX_XmlElement* Document::detail() const {
    for (IKX_XmlNode* node = root(); node; node = nextNode(node, root()))
        if (bandOf(*node) == Band::Detail && node != root()) return AsElement(node);
    return nullptr;
}

void Document::startDetail(IKX_XmlElement* element) {
    for (IKX_XmlNode* node = root(); node; node = nextNode(node, root()))
        if (node != element && bandOf(*node) == Band::Detail)
            AsElement(node)->RemoveAttribute(kBandAttribute);
    if (element) element->SetAttribute(kBandAttribute, "detail");
}

void Document::startGroup(IKX_XmlElement& element, bool starts) {
    if (starts)
        element.SetAttribute(kBandAttribute, "group");
    else
        element.RemoveAttribute(kBandAttribute);
}

void Document::clearGroupHeaders() {
    for (IKX_XmlNode* node = root(); node; node = nextNode(node, root()))
        if (bandOf(*node) == Band::Group) startGroup(*AsElement(node), false);
}

int Document::groupHeaders() const {
    int count = 0;
    for (const IKX_XmlNode* node = root(); node; node = nextNode(node, root()))
        if (bandOf(*node) == Band::Group) ++count;
    return count;
}

// Its rows hold those of the detail.
bool Document::canStartGroupHeader(const IKX_XmlNode& element) const {
    const IKX_XmlElement* inner = detail();
    return inner && !HoldsNode(*inner, &element) && element.GetParentNode() != inner->GetParentNode();
}

}  // namespace xmltemplate
