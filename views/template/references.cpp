#include "views/template/references.h"

#include <algorithm>

#include "painter/editing/rename.h"
#include "painter/object/modify.h"
#include "views/control_list.h"

namespace xmltemplate {
namespace {

using enum KX_XMLNODETYPE;

std::string NameIn(const std::optional<PZV_SAVED>& saved) {
    const auto* control = saved ? std::get_if<PZV_SAVEDCONTROL>(&*saved) : nullptr;
    return control && canBeReferredTo(control->record.kind) ? control->record.name : std::string();
}

using Renames = std::vector<NameChanges::Rename>;

std::string Renamed(const std::string& text, const Renames& renamed) {
    const auto found = std::ranges::find(renamed, text, &NameChanges::Rename::from);
    return found == renamed.end() ? text : found->to;
}

std::string RenamedInExpression(std::string expression, const Renames& renamed) {
    for (const auto& [from, to] : renamed) expression = pzvRenameInExpression(expression, from, to);
    return expression;
}

// A text that only looks like an expression stays.
std::string RenamedInText(const std::string& text, const References& references, const Renames& renamed) {
    const std::string name = Renamed(text, renamed);
    if (name != text) return name;
    const std::string expression = RenamedInExpression(text, renamed);
    return expression != text && references.isExpression(expression) ? expression : text;
}

bool Change(IKX_XmlNode& node, const std::string& value) {
    return value != node.GetNodeValue() && node.SetNodeValue(value);
}

}  // namespace

bool canBeReferredTo(PZV_KIND kind) {
    constexpr PZV_KIND kKinds[] = {PZV_KIND::TEXT, PZV_KIND::COLUMN, PZV_KIND::COMPUTE, PZV_KIND::REPORT};
    return std::ranges::find(kKinds, kind) != std::end(kKinds);
}

References::References(const PZV_PAINTER& painter) : request_(pzvNewExpressionRequest(painter)) {
    for (const PZV_CONTROLROW& control : pzvListControls(painter))
        if (canBeReferredTo(control.kind)) controls_.emplace(control.name, control.kind);
}

PZV_KIND References::controlNamed(const std::string& text) const {
    const auto found = controls_.find(text);
    return found == controls_.end() ? PZV_KIND::NONE : found->second;
}

bool References::isExpression(const std::string& text) const {
    if (text.find_first_not_of(" \t\r\n\v\f") == text.npos) return false;
    request_.text = text;
    return zveParseExpression(request_) != 0;
}

NameChanges::NameChanges(const PZV_EDIT& edit) {
    for (const PZV_EDITED& edited : edit) {
        const std::string before = NameIn(edited.before);
        const std::string after = NameIn(edited.after);
        if (before == after) continue;
        if (before.empty())
            cameBack = true;
        else if (after.empty())
            gone.push_back(before);
        else
            renamed.push_back({before, after});
    }
}

bool followRenames(Document& document, const References& references, const Renames& renamed) {
    bool changed = false;
    for (IKX_XmlNode* node = document.root(); node; node = nextNode(node, document.root())) {
        if (node->GetNodeType() == TEXT)
            changed |= Change(*node, RenamedInText(node->GetNodeValue(), references, renamed));
        if (node->GetNodeType() == CDATA_SECTION) {
            const auto [text, condition] = splitValue(node->GetNodeValue());
            changed |= Change(*node, joinValue({text, RenamedInExpression(condition, renamed)}));
        }
        for (IKX_XmlAttribute* attribute : Document::attributesOf(*node)) {
            const auto [text, condition] = splitValue(attribute->GetNodeValue());
            changed |= Change(*attribute,
                              joinValue({Renamed(text, renamed), RenamedInExpression(condition, renamed)}));
        }
    }
    return changed;
}

bool dropReferences(Document& document, const std::vector<std::string>& gone) {
    const auto isGone = [&](const std::string& name) { return std::ranges::find(gone, name) != gone.end(); };
    bool changed = false;
    for (IKX_XmlNode* node = document.root(); node;) {
        IKX_XmlNode* const next = nextNode(node, document.root());
        for (IKX_XmlAttribute* attribute : Document::attributesOf(*node))
            if (isGone(splitValue(attribute->GetNodeValue()).text)) changed |= Change(*attribute, {});
        if (node->GetNodeType() == TEXT && isGone(node->GetNodeValue())) {
            document.remove(*node);
            changed = true;
        }
        node = next;
    }
    return changed;
}

}  // namespace xmltemplate
