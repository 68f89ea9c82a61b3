#include <algorithm>

#include "runtime/xml/characters.h"
#include "runtime/xml/encoding.h"
#include "runtime/xml/xml.h"

using enum KX_XMLNODETYPE;

namespace {

// The order at the top of a document; what may stand everywhere has none.
int RankOf(const IKX_XmlNode& node) {
    switch (node.GetNodeType()) {
        case XML_DECLARATION:
            return 1;
        case DOCUMENT_TYPE:
            return 2;
        case ELEMENT:
            return 3;
        default:
            return 0;
    }
}

bool MayStandIn(KX_XMLNODETYPE type, KX_XMLNODETYPE parent) {
    switch (type) {
        case ELEMENT:
        case COMMENT:
        case PROCESSING_INSTRUCTION:
            return parent == DOCUMENT || parent == ELEMENT;
        case TEXT:
        case CDATA_SECTION:
        case ENTITY_REFERENCE:
            return parent == ELEMENT;
        case XML_DECLARATION:
        case DOCUMENT_TYPE:
            return parent == DOCUMENT;
        default:
            return false;
    }
}

// What a value must not hold, because it would end there when it is read again.
std::string ProblemOf(KX_XMLNODETYPE type, std::string_view value) {
    if (kxxml::findForbidden(value) != value.npos)
        return "The text holds a character that XML doesn't allow.";
    if (type == CDATA_SECTION && value.find("]]>") != value.npos)
        return "A CDATA section can't hold \"]]>\".";
    if (type == COMMENT && (value.find("--") != value.npos || value.ends_with('-')))
        return "A comment can't hold \"--\" or end with \"-\".";
    if (type == PROCESSING_INSTRUCTION && value.find("?>") != value.npos)
        return "A processing instruction can't hold \"?>\".";
    return {};
}

}  // namespace

const std::string& IKX_XmlNode::GetLastError() const {
    return document_.lastError_;
}

bool IKX_XmlNode::refuse(std::string reason) const {
    document_.lastError_ = std::move(reason);
    return false;
}

bool IKX_XmlNode::SetNodeValue(std::string_view value) {
    const bool hasValue = type_ == ATTRIBUTE || type_ == TEXT || type_ == CDATA_SECTION || type_ == COMMENT ||
                          type_ == PROCESSING_INSTRUCTION;
    if (!hasValue) return refuse("\"" + name_ + "\" has no value.");
    if (std::string problem = ProblemOf(type_, value); !problem.empty()) return refuse(std::move(problem));
    value_ = kxxml::withPlainLineEnds(value);
    return true;
}

bool IKX_XmlNode::canTake(const IKX_XmlNode* node, const IKX_XmlNode* next,
                          const IKX_XmlNode* replaced) const {
    if (!node || &node->document_ != &document_) return refuse("The node belongs to another document.");
    if (next && next->parent_ != this) return refuse("The place to insert before isn't inside this node.");
    if (!MayStandIn(node->type_, type_))
        return refuse("\"" + node->name_ + "\" can't stand inside \"" + name_ + "\".");
    for (const IKX_XmlNode* outer = this; outer && node->firstChild_; outer = outer->parent_)
        if (outer == node) return refuse("\"" + node->name_ + "\" can't stand inside itself.");
    if (type_ != DOCUMENT) return true;

    int reached = 0;
    bool isFirst = true;
    const auto fits = [&](const IKX_XmlNode& child) {
        const int rank = RankOf(child);
        const bool isInOrder = rank == 0 || (rank > reached && (rank > 1 || isFirst));
        reached = std::max(reached, rank);
        isFirst = false;
        return isInOrder;
    };
    bool isInOrder = true;
    for (const IKX_XmlNode* child = firstChild_; child; child = child->next_) {
        if (child == next) isInOrder &= fits(*node);
        if (child != node && child != replaced) isInOrder &= fits(*child);
    }
    if (!next) isInOrder &= fits(*node);
    return isInOrder ||
           refuse("A document holds its declaration, its type and one root element, in this order.");
}

void IKX_XmlNode::link(IKX_XmlNode& node, IKX_XmlNode* next) {
    node.parent_ = this;
    node.next_ = next;
    node.previous_ = next ? next->previous_ : lastChild_;
    (node.previous_ ? node.previous_->next_ : firstChild_) = &node;
    (next ? next->previous_ : lastChild_) = &node;
}

void IKX_XmlNode::unlink(IKX_XmlNode& child) {
    (child.previous_ ? child.previous_->next_ : firstChild_) = child.next_;
    (child.next_ ? child.next_->previous_ : lastChild_) = child.previous_;
    child.parent_ = child.previous_ = child.next_ = nullptr;
}

bool IKX_XmlNode::InsertBefore(IKX_XmlNode* node, IKX_XmlNode* next) {
    if (node && node == next) next = node->next_;
    if (!canTake(node, next, nullptr)) return false;
    if (node->parent_) node->parent_->unlink(*node);
    link(*node, next);
    return true;
}

bool IKX_XmlNode::ReplaceChild(IKX_XmlNode* node, IKX_XmlNode* old) {
    if (!old || old->parent_ != this) return refuse("The node to replace isn't inside this node.");
    if (node == old) return true;
    IKX_XmlNode* next = old->next_ == node ? node->next_ : old->next_;
    if (!canTake(node, next, old)) return false;
    unlink(*old);
    if (node->parent_) node->parent_->unlink(*node);
    link(*node, next);
    return true;
}

bool IKX_XmlNode::RemoveChild(IKX_XmlNode* child) {
    if (!child || child->parent_ != this) return refuse("The node to remove isn't inside this node.");
    unlink(*child);
    return true;
}

IKX_XmlNode* IKX_XmlNode::CloneNode(bool deep) {
    if (type_ == DOCUMENT) {
        refuse("A document can't be copied into itself.");
        return nullptr;
    }
    IKX_XmlNode* const copy = document_.copyOf(*this);
    const IKX_XmlNode* from = this;
    IKX_XmlNode* to = copy;
    while (deep) {
        if (from->firstChild_) {
            from = from->firstChild_;
        } else {
            for (; from != this && !from->next_; to = to->parent_) from = from->parent_;
            if (from == this) break;
            from = from->next_;
            to = to->parent_;
        }
        IKX_XmlNode* const inner = document_.copyOf(*from);
        to->link(*inner, nullptr);
        to = inner;
    }
    return copy;
}

bool IKX_XmlElement::SetAttribute(std::string_view name, std::string_view value) {
    const auto known = std::ranges::find(attributes_, name, &IKX_XmlNode::GetNodeName);
    if (known != attributes_.end()) return (*known)->SetNodeValue(value);
    if (!kxxml::isName(name)) return refuse("\"" + std::string(name) + "\" is no name for an attribute.");
    auto* attribute = document_.make<IKX_XmlAttribute>(ATTRIBUTE, name);
    return attribute->SetNodeValue(value) && SetAttributeNode(attribute);
}

bool IKX_XmlElement::SetAttributeNode(IKX_XmlAttribute* attribute) {
    if (!attribute || &attribute->document_ != &document_)
        return refuse("The attribute belongs to another document.");
    if (attribute->element_ == this) return true;
    if (attribute->element_) return refuse("The attribute belongs to another element.");
    const auto known = std::ranges::find(attributes_, attribute->GetNodeName(), &IKX_XmlNode::GetNodeName);
    if (known != attributes_.end()) {
        (*known)->element_ = nullptr;
        *known = attribute;
    } else {
        attributes_.push_back(attribute);
    }
    attribute->element_ = this;
    return true;
}

bool IKX_XmlElement::RemoveAttribute(std::string_view name) {
    const auto known = std::ranges::find(attributes_, name, &IKX_XmlNode::GetNodeName);
    return known == attributes_.end() || RemoveAttributeNode(*known);
}

bool IKX_XmlElement::RemoveAttributeNode(IKX_XmlAttribute* attribute) {
    if (!attribute || attribute->element_ != this) return refuse("The element has no such attribute.");
    std::erase(attributes_, attribute);
    attribute->element_ = nullptr;
    return true;
}
