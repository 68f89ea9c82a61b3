// How the templates follow the design, and what is dropped on them.
#include <algorithm>

#include "engine/property/letter_case.h"
#include "views/template/view.h"

using xmltemplate::Document;
using xmltemplate::NameChanges;
using xmltemplate::References;

void CKXWS_ExpTemplateXMLView::follow(const PZV_EDIT& edit) {
    const NameChanges changes(edit);
    if (!changes.any()) return;
    // What the person hasn't begun to work on needn't be saved.
    const bool isUntouched = document_.name.empty() && !isModified();
    const bool refers = followRenames(document_, References(*painter_), changes.renamed);
    const ZVE_XMLTEMPLATE before = document_.stored();
    if (dropReferences(document_, changes.gone)) losses_.push_back({before, document_.stored()});
    if (changes.cameBack) restoreReferences();
    if (isUntouched) settle();
    showTemplate();
    if (refers && !painter_->undoStack->IsApplying()) followInStoredTemplates(changes.renamed);
}

// With the same step that renamed the controls.
void CKXWS_ExpTemplateXMLView::followInStoredTemplates(const std::vector<NameChanges::Rename>& renamed) {
    const References references(*painter_);
    const ZVE_XMLTEMPLATES known = templates();
    std::vector<ZVE_XMLTEMPLATE> changed;
    for (const ZVE_XMLTEMPLATE& stored : known.all()) {
        Document document;
        if (!zve::sameName(stored.name, document_.name) && document.load(stored) &&
            followRenames(document, references, renamed))
            changed.push_back(document.stored());
    }
    if (changed.empty()) return;
    changeTemplates({PZVSTEP_CHANGE, PZV_REPEATS::FOLLOWS}, [&](ZVE_XMLTEMPLATES& all) {
        for (ZVE_XMLTEMPLATE& each : changed) all.store(std::move(each));
    });
}

// When a deletion is undone, and nothing else was changed since.
void CKXWS_ExpTemplateXMLView::restoreReferences() {
    if (losses_.empty() || losses_.back().after != document_.stored()) return;
    Document restored;
    if (restored.load(losses_.back().before)) replaceDocument(std::move(restored));
    losses_.pop_back();
}

// ---- Drops ----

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
        const auto& columns = painter.object->table.columns;
        const auto found = std::ranges::find(columns, int{data.column}, &PZV_TABLECOLUMN::number);
        if (found == columns.end()) return {};
        return {found->name, xmltemplate::joinValue({{}, found->name})};
    }
    const PZV_CONTROL* control = pzvControlOf(painter, reinterpret_cast<HGOB>(data.object));
    if (!control || References(painter).controlNamed(control->name) == PZV_KIND::NONE) return {};
    return {control->name, control->kind == PZV_KIND::REPORT ? std::string() : control->name};
}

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
    if (dropped.text.empty() || !element || (!empty && Document::holdsText(*element))) {
        MessageBeep(0);
        return KXDROP_NONE;
    }
    const Node* changed = element;
    if (!empty)
        changed = document_.setControlReference(dropped.text, {.parent = element});
    else
        empty->SetNodeValue(dropped.attribute);
    if (take(window(), changed)) ::SetFocus(tree_.window());
    return KXDROP_ACCEPT;
}
