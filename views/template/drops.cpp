// What a person drops on an element of the open template.
#include <algorithm>

#include "views/template/view.h"

using xmltemplate::Document;
using xmltemplate::References;

// Only the format decides here, wherever the pointer is. Whether the element under it can take the
// drop is settled in Drop.
unsigned CKXWS_ExpTemplateXMLView::DragOver(const KXDragData& data, POINT) {
    return data.format == KXDRAG_GOB || data.format == KXDRAG_COLUMN ? KXDROP_ACCEPT : KXDROP_NONE;
}

namespace {

struct Dropped {
    std::string text;       // of an element; empty: nothing that it could hold
    std::string attribute;  // the value of one; empty: none can hold it
};

// Columns of the table are expressions, whether a control shows them or not.
Dropped ReadDrop(const PZV_PAINTER& painter, const KXDragData& data) {
    if (data.format == KXDRAG_COLUMN) {
        // The column is looked up by its number, not by its place in the table. One that isn't
        // found gives an empty Dropped, which Drop refuses with a beep.
        const auto& columns = painter.object->table.columns;
        const auto found = std::ranges::find(columns, int{data.column}, &PZV_TABLECOLUMN::number);
        if (found == columns.end()) return {};
        const std::string text = References(painter).textFor(*found);
        return {text, xmltemplate::joinValue({{}, text})};
    }
    // For a gob, the object field carries the handle itself. A control of a kind that can't be
    // referred to is answered with NONE and gives nothing to drop.
    const PZV_CONTROL* control = pzvControlOf(painter, reinterpret_cast<HGOB>(data.object));
    if (!control || References(painter).controlNamed(control->name) == PZV_KIND::NONE) return {};
    // A report leaves the attribute empty, so that Drop passes over the attributes and puts the
    // report into the element as content.
    return {control->name, control->kind == PZV_KIND::REPORT ? std::string() : control->name};
}

// A value of spaces alone counts as empty. The first such attribute wins, so repeated drops on one
// element fill its attributes in their order.
IKX_XmlAttribute* EmptyAttribute(const IKX_XmlNode& element) {
    for (IKX_XmlAttribute* attribute : Document::attributesOf(element))
        if (attribute->GetNodeValue().find_first_not_of(' ') == std::string::npos) return attribute;
    return nullptr;
}

}  // namespace

unsigned CKXWS_ExpTemplateXMLView::Drop(const KXDragData& data, POINT point) {
    if (DragOver(data, point) == KXDROP_NONE || !document_.root()) return KXDROP_NONE;
    const Dropped dropped = ReadDrop(*painter_, data);
    Node* element = kxvmGetXmlService().AsElement(tree_.nodeOf(tree_.itemAt(point)));
    IKX_XmlAttribute* empty = element && !dropped.attribute.empty() ? EmptyAttribute(*element) : nullptr;
    // An empty attribute is filled before content is added. Without one, the element must not hold
    // text yet: an element with text and no empty attribute takes nothing.
    if (dropped.text.empty() || !element || (!empty && Document::holdsText(*element))) {
        MessageBeep(0);
        return KXDROP_NONE;
    }
    // A filled attribute leaves this at the element, so take selects the element. Otherwise it is
    // the new reference, or null, for which take shows the document's error.
    const Node* changed = element;
    if (!empty)
        changed = document_.setControlReference(dropped.text, {.parent = element});
    else
        empty->SetNodeValue(dropped.attribute);
    if (take(window(), changed)) ::SetFocus(tree_.window());
    return KXDROP_ACCEPT;
}
