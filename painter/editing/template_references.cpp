#include "painter/editing/template_references.h"

#include "engine/expression/expression.h"
#include "painter/editing/edit.h"
#include "painter/object/expressions.h"
#include "runtime/xml/characters.h"

namespace xmltemplate {
namespace {

constexpr std::string_view kConditionMark = "~t";
constexpr std::string_view kBandAttribute = "__kxband";

class Rewriting {
  public:
    Rewriting(const PZV_PAINTER& painter, const std::set<std::string>& controls, const zve::Rewrite& rewrite,
              const zve::Use& use)
        : controls_(controls), rewrite_(rewrite), use_(use), request_(pzvNewExpressionRequest(painter)) {}

    bool run(IKX_XmlNode& node) {
        bool changed = false;
        const IKX_XmlNamedNodeMap attributes = node.GetAttributes();
        for (std::size_t i = 0; i < attributes.GetLength(); ++i)
            if (attributes.Item(i)->GetNodeName() != kBandAttribute)
                changed |= set(*attributes.Item(i), inValue(attributes.Item(i)->GetNodeValue()));
        for (IKX_XmlNode* child = node.GetFirstChild(); child;) {
            IKX_XmlNode* const next = child->GetNextSibling();
            changed |= follow(node, *child);
            child = next;
        }
        return changed;
    }

  private:
    bool follow(IKX_XmlNode& parent, IKX_XmlNode& node) {
        if (node.GetNodeType() == KX_XMLNODETYPE::ELEMENT) return run(node);
        if (node.GetNodeType() == KX_XMLNODETYPE::CDATA_SECTION) {
            const auto [text, condition] = splitValue(node.GetNodeValue());
            return set(node, joinValue({text, inExpression(condition)}));
        }
        if (node.GetNodeType() != KX_XMLNODETYPE::TEXT) return false;
        const std::string& text = node.GetNodeValue();
        if (!controls_.contains(text)) return set(node, inExpression(text));
        const std::string name = rewrite_(text, use_);
        return isGone(text, name) ? parent.RemoveChild(&node) : set(node, name);
    }

    std::string inValue(const std::string& value) {
        auto [text, condition] = splitValue(value);
        if (controls_.contains(text)) {
            const std::string name = rewrite_(text, use_);
            if (isGone(text, name)) return {};
            text = name;
        }
        return joinValue({text, inExpression(condition)});
    }
    // What only looks like an expression stays as it is.
    std::string inExpression(const std::string& text) {
        if (text.find_first_not_of(kxxml::kBlanks) == text.npos) return text;
        request_.text = rewrite_(text, use_);
        if (request_.text == text || isGone(text, request_.text)) return text;
        return zveParseExpression(request_) != 0 ? request_.text : text;
    }

    static bool isGone(const std::string& before, const std::string& after) {
        return before != after && zve::isCommentedOut(after);
    }
    static bool set(IKX_XmlNode& node, const std::string& value) {
        return value != node.GetNodeValue() && node.SetNodeValue(value);
    }

    const std::set<std::string>& controls_;
    const zve::Rewrite& rewrite_;
    const zve::Use& use_;
    PZV_EXPRREQUEST request_;
};

// Also those that the edit has renamed or deleted.
std::set<std::string> ControlsOf(const PZV_PAINTER& painter) {
    std::set<std::string> names;
    for (const auto& [id, control] : painter.controls) names.insert(control->name);
    if (painter.openEdit)
        for (const std::optional<PZV_SAVED>& saved : painter.openEdit->before)
            if (const auto* control = saved ? std::get_if<PZV_SAVEDCONTROL>(&*saved) : nullptr)
                names.insert(control->record.name);
    names.erase(std::string());
    return names;
}

}  // namespace

Value splitValue(std::string_view value) {
    const std::size_t mark = value.find(kConditionMark);
    if (mark == value.npos) return {std::string(value), {}};
    return {std::string(value.substr(0, mark)), std::string(value.substr(mark + kConditionMark.size()))};
}

std::string joinValue(const Value& value) {
    return value.condition.empty() ? value.text : value.text + std::string(kConditionMark) + value.condition;
}

bool rewriteReferences(IKX_XmlNode& root, const PZV_PAINTER& painter, const std::set<std::string>& controls,
                       const zve::Rewrite& rewrite, const zve::Use& use) {
    return Rewriting(painter, controls, rewrite, use).run(root);
}

}  // namespace xmltemplate

bool pzvRewriteTemplates(const PZV_PAINTER& painter, zve::Element& section, const zve::Rewrite& rewrite) {
    constexpr zve::PropertyId kXml = "xml";
    if (section.children.empty()) return false;
    const std::set<std::string> controls = xmltemplate::ControlsOf(painter);
    bool found = false;
    for (zve::Element& stored : section.children) {
        IKX_XmlDocument document;
        if (!document.LoadXML(stored.value(kXml)) ||
            !xmltemplate::rewriteReferences(*document.GetDocumentElement(), painter, controls, rewrite,
                                            {kXml, stored}))
            continue;
        stored.set(kXml, document.WriteToString());
        found = true;
    }
    return found;
}
