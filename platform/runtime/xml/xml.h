// XML documents as trees that are read, changed and written back. Texts are UTF-8.
//
// What is refused answers false or null, and GetLastError then says why. Nodes belong to their document and
// live as long as it does, also those that were taken out of the tree. External entities and DTDs are never
// loaded.
#pragma once

#include <deque>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class IKX_XmlDocument;
class IKX_XmlAttribute;

// What becomes of references in texts to the entities that a document declares: whoever only wants to know
// what it says has them read, and a document that names unknown ones is refused.
enum class KX_XMLENTITIES { KEPT, READ };

enum class KX_XMLNODETYPE {
    ELEMENT = 1,
    ATTRIBUTE,
    TEXT,
    CDATA_SECTION,
    ENTITY_REFERENCE,  // kept as written
    ENTITY,
    PROCESSING_INSTRUCTION,
    COMMENT,
    DOCUMENT,
    DOCUMENT_TYPE,
    DOCUMENT_FRAGMENT,
    NOTATION,
    XML_DECLARATION,
};

// The attributes of an element as they are now, in written order.
class IKX_XmlNamedNodeMap {
  public:
    explicit IKX_XmlNamedNodeMap(std::vector<IKX_XmlAttribute*> items = {}) : items_(std::move(items)) {}
    std::size_t GetLength() const { return items_.size(); }
    IKX_XmlAttribute* Item(std::size_t index) const {
        return index < items_.size() ? items_[index] : nullptr;
    }

  private:
    std::vector<IKX_XmlAttribute*> items_;
};

class IKX_XmlNode {
  public:
    virtual ~IKX_XmlNode() = default;
    IKX_XmlNode(const IKX_XmlNode&) = delete;
    IKX_XmlNode& operator=(const IKX_XmlNode&) = delete;

    KX_XMLNODETYPE GetNodeType() const { return type_; }
    const std::string& GetNodeName() const { return name_; }
    const std::string& GetNodeValue() const { return value_; }
    bool SetNodeValue(std::string_view value);  // of nodes that have one

    IKX_XmlNode* GetParentNode() const { return parent_; }
    IKX_XmlNode* GetFirstChild() const { return firstChild_; }
    IKX_XmlNode* GetNextSibling() const { return next_; }
    bool HasChildNodes() const { return firstChild_ != nullptr; }
    virtual IKX_XmlNamedNodeMap GetAttributes() const { return IKX_XmlNamedNodeMap(); }

    // A node that stands elsewhere in the document moves here.
    bool InsertBefore(IKX_XmlNode* node, IKX_XmlNode* next);  // null: behind the last child
    bool AppendChild(IKX_XmlNode* node) { return InsertBefore(node, nullptr); }
    bool ReplaceChild(IKX_XmlNode* node, IKX_XmlNode* old);
    bool RemoveChild(IKX_XmlNode* child);
    IKX_XmlNode* CloneNode(bool deep);  // with its attributes; the copy stands nowhere yet

    const std::string& GetLastError() const;

  protected:
    IKX_XmlNode(IKX_XmlDocument& document, KX_XMLNODETYPE type, std::string name, std::string value = {})
        : document_(document), type_(type), name_(std::move(name)), value_(std::move(value)) {}
    bool refuse(std::string reason) const;

    IKX_XmlDocument& document_;

  private:
    friend class IKX_XmlDocument;
    friend class KX_XmlReader;

    bool canTake(const IKX_XmlNode* node, const IKX_XmlNode* next, const IKX_XmlNode* replaced) const;
    void link(IKX_XmlNode& node, IKX_XmlNode* next);
    void unlink(IKX_XmlNode& child);

    KX_XMLNODETYPE type_;
    std::string name_, value_;
    IKX_XmlNode *parent_ = nullptr, *firstChild_ = nullptr, *lastChild_ = nullptr;
    IKX_XmlNode *previous_ = nullptr, *next_ = nullptr;
};

class IKX_XmlAttribute : public IKX_XmlNode {
    friend class IKX_XmlDocument;
    friend class IKX_XmlElement;
    friend class KX_XmlReader;
    using IKX_XmlNode::IKX_XmlNode;
    const IKX_XmlNode* element_ = nullptr;
};

class IKX_XmlElement : public IKX_XmlNode {
  public:
    const std::string& GetTagName() const { return GetNodeName(); }
    IKX_XmlNamedNodeMap GetAttributes() const override { return IKX_XmlNamedNodeMap(attributes_); }
    bool SetAttribute(std::string_view name, std::string_view value);
    bool SetAttributeNode(IKX_XmlAttribute* attribute);  // in the place of one that has its name
    bool RemoveAttribute(std::string_view name);         // also true when there was none
    bool RemoveAttributeNode(IKX_XmlAttribute* attribute);

  private:
    friend class IKX_XmlDocument;
    friend class KX_XmlReader;
    using IKX_XmlNode::IKX_XmlNode;
    std::vector<IKX_XmlAttribute*> attributes_;
};

// Parts that aren't stated are empty.
class IKX_XmlDeclaration : public IKX_XmlNode {
  public:
    const std::string& GetVersion() const { return version_; }
    const std::string& GetEncoding() const { return encoding_; }
    const std::string& GetStandalone() const { return standalone_; }

  private:
    friend class IKX_XmlDocument;
    using IKX_XmlNode::IKX_XmlNode;
    std::string version_, encoding_, standalone_;
};

class IKX_XmlDocumentType : public IKX_XmlNode {
  public:
    const std::string& GetName() const { return GetNodeName(); }
    const std::string& GetPublicId() const { return publicId_; }
    const std::string& GetSystemId() const { return systemId_; }
    const std::string& GetInternalSubset() const { return internalSubset_; }

  private:
    friend class IKX_XmlDocument;
    using IKX_XmlNode::IKX_XmlNode;
    std::string publicId_, systemId_, internalSubset_;
};

class IKX_XmlProcessingInstruction : public IKX_XmlNode {
  public:
    const std::string& GetTarget() const { return GetNodeName(); }
    const std::string& GetData() const { return GetNodeValue(); }

  private:
    friend class IKX_XmlDocument;
    using IKX_XmlNode::IKX_XmlNode;
};

using IKX_XmlErrorList = std::vector<std::string>;

class IKX_XmlDocument : public IKX_XmlNode {
  public:
    IKX_XmlDocument() : IKX_XmlNode(*this, KX_XMLNODETYPE::DOCUMENT, "#document") {}

    IKX_XmlElement* CreateElement(std::string_view name);
    IKX_XmlNode* CreateTextNode(std::string_view text);
    IKX_XmlNode* CreateComment(std::string_view text);
    IKX_XmlNode* CreateCDATASection(std::string_view text);
    IKX_XmlDocumentType* CreateDocumentType(std::string_view name, std::string_view publicId = {},
                                            std::string_view systemId = {},
                                            std::string_view internalSubset = {});
    IKX_XmlProcessingInstruction* CreateProcessingInstruction(std::string_view target, std::string_view data);
    IKX_XmlDeclaration* CreateXMLDecl(std::string_view version, std::string_view encoding,
                                      std::string_view standalone);

    // The document as it then stands: a document type, unless its name is empty, and the root element.
    bool InitDocument(std::string_view namespaceUri, std::string_view rootName,
                      std::string_view typeName = {}, std::string_view publicId = {},
                      std::string_view systemId = {}, std::string_view internalSubset = {});

    // Takes the place of all that the document held; after a failure it is empty. The text is decoded as what
    // it is, whatever encoding it declares.
    bool LoadXML(std::string_view text, KX_XMLENTITIES entities = KX_XMLENTITIES::KEPT);
    const IKX_XmlErrorList& GetParseErrors() const { return parseErrors_; }
    // The whole document. Line ends in texts and attributes are written as references, so that callers can
    // keep it on one line.
    std::string WriteToString() const;

    IKX_XmlDocumentType* GetDoctype() const;
    IKX_XmlElement* GetDocumentElement() const;

  private:
    friend class IKX_XmlNode;
    friend class IKX_XmlElement;
    friend class KX_XmlReader;

    template <typename Node>
    Node* make(KX_XMLNODETYPE type, std::string_view name, std::string_view value = {}) {
        std::unique_ptr<Node> node(new Node(*this, type, std::string(name), std::string(value)));
        Node* made = node.get();
        nodes_.push_back(std::move(node));
        return made;
    }
    IKX_XmlNode* makeWithText(KX_XMLNODETYPE type, std::string_view name, std::string_view text);
    IKX_XmlNode* copyOf(const IKX_XmlNode& node);
    void clear();

    std::deque<std::unique_ptr<IKX_XmlNode>> nodes_;
    std::string lastError_;
    IKX_XmlErrorList parseErrors_;
};

// The node as it is written, alone: of an element its opening tag.
std::string kxvmXmlNodeText(const IKX_XmlNode& node);

// Every interface is a node, so only the way from a node to its interface needs a call. Null: it is none.
class IKX_XmlService {
  public:
    std::unique_ptr<IKX_XmlDocument> CreateDocument() const { return std::make_unique<IKX_XmlDocument>(); }
    IKX_XmlNode* AsText(IKX_XmlNode* node) const;
    IKX_XmlElement* AsElement(IKX_XmlNode* node) const { return dynamic_cast<IKX_XmlElement*>(node); }
    IKX_XmlAttribute* AsAttribute(IKX_XmlNode* node) const { return dynamic_cast<IKX_XmlAttribute*>(node); }
};

const IKX_XmlService& kxvmGetXmlService();
