/*
 * Keeps a template's references in step with the controls and columns that they name. NameChanges
 * sorts an edit into names that are renamed, gone or back, and one function for each applies them
 * to the document. Dropping a reference records where it stood, and restoring uses up that record
 * when the name returns. References answers what a text refers to and how a column is to be
 * written.
 */
#include "views/template/references.h"

#include <algorithm>

#include "engine/property/letter_case.h"
#include "painter/object/expressions.h"
#include "painter/object/names.h"
#include "views/control_list.h"

namespace xmltemplate {
namespace {

using enum KX_XMLNODETYPE;

// Empty stands for no control, for something else that was saved, and for a control of a kind that
// can't be referred to. A control that changes to such a kind therefore counts as gone.
std::string NameIn(const std::optional<PZV_SAVED>& saved) {
    const auto* control = saved ? std::get_if<PZV_SAVEDCONTROL>(&*saved) : nullptr;
    return control && canBeReferredTo(control->record.kind) ? control->record.name : std::string();
}

// Columns may have no control that goes by their names.
void FindRenamedColumns(const PZV_EDITED& edited, std::vector<NameChanges::Rename>& renamed) {
    const auto* before = edited.before ? std::get_if<PZV_SAVEDDESIGN>(&*edited.before) : nullptr;
    const auto* after = edited.after ? std::get_if<PZV_SAVEDDESIGN>(&*edited.after) : nullptr;
    if (!before || !after) return;
    const zve::Object &former = before->source->object, &now = after->source->object;
    const std::size_t count = former.tableColumnCount();
    // Columns are paired by number, which means little once some were added or removed, so then
    // none counts as renamed.
    if (count != now.tableColumnCount()) return;
    for (long number = 1; number <= static_cast<long>(count); ++number) {
        const zve::Element &column = *former.tableColumn(number), &other = *now.tableColumn(number);
        if (column.value("dbname") != other.value("dbname")) continue;  // another one stands there
        const std::string from(column.value("name")), to(other.value("name"));
        const long place = now.columnNumber(from);
        // The former name may now belong to another column. If columns 1 and 2 swap the names a
        // and b, a is found at 2 while looking at column 1, so neither counts as renamed. A place
        // of 0 means that no column has the former name any more.
        const bool hasMoved = place != 0 && place != number;
        if (from != to && !from.empty() && !to.empty() && !hasMoved) renamed.push_back({from, to});
    }
}

// True only when the value really became another one, so dropReferences records nothing for an
// attribute that stayed as it was.
bool Change(IKX_XmlNode& node, const std::string& value) {
    return value != node.GetNodeValue() && node.SetNodeValue(value);
}

}  // namespace

// This rule decides what the dialogs offer, what can be dropped and which edits count as changes
// of a name, so a kind added here affects them all.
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
    // Blank text is refused before the parser is asked. The request is reused for each text, and
    // only its text changes.
    if (text.find_first_not_of(" \t\r\n\v\f") == text.npos) return false;
    request_.text = text;
    return zveParseExpression(request_) != 0;
}

// A name is used only if it can be understood later, as a control or as an expression. Otherwise
// the column is written by its number, such as #3 for the third.
std::string References::textFor(const PZV_TABLECOLUMN& column) const {
    const bool isNamed = pzvBeginsName(column.name) &&
                         (controlNamed(column.name) != PZV_KIND::NONE || isExpression(column.name));
    return isNamed ? column.name : '#' + std::to_string(column.number);
}

// A control that appears has only a name after the edit and is back, one that disappears has only
// a name before it and is gone, and two different names make a rename. Equal names, or none on
// both sides, add nothing.
NameChanges::NameChanges(const PZV_EDIT& edit) {
    for (const PZV_EDITED& edited : edit) {
        const std::string before = NameIn(edited.before);
        const std::string after = NameIn(edited.after);
        FindRenamedColumns(edited, renamed);
        if (before == after) continue;
        if (before.empty())
            back.push_back(after);
        else if (after.empty())
            gone.push_back(before);
        else
            renamed.push_back({before, after});
    }
}

void followRenames(Document& document, const PZV_PAINTER& painter,
                   const std::vector<NameChanges::Rename>& renamed) {
    if (renamed.empty()) return;
    zve::ColumnChanges changes;
    std::set<std::string> names;
    // All renames are handed over together. One by one, a to b followed by b to c would turn a
    // into c.
    for (const auto& [from, to] : renamed) {
        changes.names[zve::lowerCase(from)] = to;
        names.insert(from);
    }
    const zve::Element none;
    rewriteReferences(*document.root(), painter, names,
                      [&](const std::string& expression, const zve::Use&) {
                          return zve::followColumns(expression, changes);
                      },
                      {"xml", none});
}

// Only a value that is the bare name, with or without a condition, is dropped. An expression that
// merely uses the name stays. Attributes are emptied but kept, while text nodes are removed.
std::vector<LostReference> dropReferences(Document& document, const std::vector<std::string>& gone) {
    const auto isGone = [&](const std::string& name) { return std::ranges::find(gone, name) != gone.end(); };
    std::vector<LostReference> lost;
    for (IKX_XmlNode* node = document.root(); node;) {
        // The next node has to be found before this one may be removed from the document.
        IKX_XmlNode* const next = nextNode(node, document.root());
        for (IKX_XmlAttribute* attribute : Document::attributesOf(*node)) {
            const std::string value = attribute->GetNodeValue();
            // The value is recorded whole, so a condition comes back together with the reference.
            if (isGone(splitValue(value).text) && Change(*attribute, {}))
                lost.push_back(
                    {kxvmGetXmlService().AsElement(node), attribute->GetNodeName(), value, nullptr});
        }
        if (node->GetNodeType() == TEXT && isGone(node->GetNodeValue())) {
            // The parent and the next sibling have to be read before the node is removed. The
            // empty attribute name marks the record as one of text.
            lost.push_back({kxvmGetXmlService().AsElement(node->GetParentNode()),
                            {},
                            node->GetNodeValue(),
                            node->GetNextSibling()});
            document.remove(*node);
        }
        node = next;
    }
    return lost;
}

void restoreReferences(Document& document, std::vector<LostReference>& lost,
                       const std::vector<std::string>& back) {
    // A record is used up once its name is back, even if there was no room to restore it. Records
    // of other names stay for later edits.
    std::erase_if(lost, [&](const LostReference& each) {
        if (std::ranges::find(back, splitValue(each.value).text) == back.end()) return false;
        IKX_XmlElement* element = document.presentOf(each.element);
        // The element itself may have left the document since, and then there is nowhere to
        // restore to.
        if (!element) return true;
        for (IKX_XmlAttribute* attribute : Document::attributesOf(*element))
            if (attribute->GetNodeName() == each.attribute && attribute->GetNodeValue().empty())
                Change(*attribute, each.value);
        // Text returns only if the element has not been given other text meanwhile.
        if (each.attribute.empty() && !Document::holdsText(*element)) {
            // The former neighbour marks the position only while it is still in the same element.
            // Otherwise the reference is added without one.
            const bool isThere = each.next && each.next->GetParentNode() == element;
            document.setControlReference(each.value,
                                         {.parent = element, .before = isThere ? each.next : nullptr});
        }
        return true;
    });
}

}  // namespace xmltemplate
