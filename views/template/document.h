// An XML template while it is edited: a tree of nodes, and what the object keeps beside its text.
#pragma once

#include <map>

#include "engine/engine.h"
#include "painter/editing/template_references.h"
#include "runtime/runtime.h"

namespace xmltemplate {

// Where an operation puts its node.
struct Place {
    IKX_XmlNode* edited = nullptr;  // whose place it takes; the others don't count then
    IKX_XmlNode* parent = nullptr;  // null: the document
    IKX_XmlNode* before = nullptr;  // null: behind the last child
};

// The part of the object whose rows repeat an element. The element says it in an attribute that isn't shown.
enum class Band { None, Detail, Group };

struct NamedValue {
    std::string name, value;
    bool operator==(const NamedValue&) const = default;
};

struct SchemaOptions {
    std::string prefix, uri, rootName;
    bool operator==(const SchemaOptions&) const = default;
};

// All nodes under `top` in written order: the one behind `node`, or null.
IKX_XmlNode* nextNode(const IKX_XmlNode* node, const IKX_XmlNode* top);
// The text with what no element can be called like replaced.
std::string elementName(std::string_view text);

// Nodes live as long as it does. Operations answer the node that they made or changed; null when that was
// refused: nothing has changed then, and getLastError tells why.
class Document {
  public:
    Document() : dom_(kxvmGetXmlService().CreateDocument()) {}

    bool load(const ZVE_XMLTEMPLATE& stored);
    ZVE_XMLTEMPLATE stored() const;
    const std::string& getLastError() const { return dom_->GetLastError(); }

    std::string name, comment;
    SchemaOptions schema;

    const IKX_XmlDocument& nodes() const { return *dom_; }
    IKX_XmlElement* root() const { return dom_->GetDocumentElement(); }
    IKX_XmlDeclaration* declaration() const;
    const std::string& encoding() const { return encoding_; }

    IKX_XmlNode* setXmlDeclaration(const std::string& version, const std::string& encoding,
                                   const std::string& standalone);
    // The root element and the type are called alike: each follows the other.
    IKX_XmlNode* setDocType(const std::string& name, const std::string& publicId = {},
                            const std::string& systemId = {}, const std::string& internalSubset = {});
    // An edited element keeps its children, its band and, unless others are given, its attributes.
    IKX_XmlElement* setElement(const std::string& name, const Place& place);
    IKX_XmlElement* setElement(const std::string& name, const std::vector<NamedValue>& attributes,
                               IKX_XmlElement& edited);
    IKX_XmlNode* setControlReference(const std::string& text, const Place& place);
    IKX_XmlNode* setCDataSection(const std::string& text, const Place& place);
    IKX_XmlNode* setComment(const std::string& text, const Place& place);
    IKX_XmlNode* setProcessingInstruction(const std::string& target, const std::string& data,
                                          const Place& place);
    // An element that is renamed becomes another one. Null: it is gone.
    IKX_XmlElement* presentOf(IKX_XmlElement* element) const;
    // When the detail goes with it, another element becomes the detail.
    void remove(IKX_XmlNode& node);
    // Whether elements can be called so.
    bool allowsName(const std::string& name) { return dom_->CreateElement(name) != nullptr; }

    // An element has one text at most: two would be one when the template is read again.
    static bool holdsText(const IKX_XmlNode& element, const IKX_XmlNode* besides = nullptr);
    static std::vector<IKX_XmlAttribute*> attributesOf(const IKX_XmlNode& node);
    static Band bandOf(const IKX_XmlNode& node);
    IKX_XmlElement* detail() const;
    void startDetail(IKX_XmlElement* element);  // null: nothing does
    void startGroup(IKX_XmlElement& element, bool starts);
    void clearGroupHeaders();
    int groupHeaders() const;
    bool canStartGroupHeader(const IKX_XmlNode& element) const;

  private:
    template <class Node>
    Node* put(Node* made, const Place& place);
    bool copyAttributes(IKX_XmlElement& target, const std::vector<NamedValue>& attributes) const;
    void dropLineBreaks();

    std::unique_ptr<IKX_XmlDocument> dom_;
    std::map<IKX_XmlElement*, IKX_XmlElement*> successors_;  // of those that were renamed
    std::string encoding_;  // what the written document is to have; the template's own text has the default
};

}  // namespace xmltemplate
