// What a person does with the nodes of the open template: commands, menus and dialogs.
#include <algorithm>

#include "dialogs/columns/expression.h"
#include "host/commands.h"
#include "painter/commands/text_commands.h"
#include "painter/object/messages.h"
#include "resources/menus.h"
#include "resources/resources.h"
#include "resources/texts.h"
#include "views/control_list.h"
#include "views/template/view.h"
#include "win32/owned.h"

using xmltemplate::Document;
using xmltemplate::Kind;

namespace {

// Reports are included here, unlike in ControlsForAttributes, since an element can hold one.
std::vector<PZV_XMLCONTROL> ControlsToReferTo(const PZV_PAINTER& painter) {
    std::vector<PZV_XMLCONTROL> controls;
    for (const PZV_CONTROLROW& row : pzvListControls(painter))
        if (xmltemplate::canBeReferredTo(row.kind))
            controls.push_back({row.name, row.tag, pzvPictureOf(row.kind)});
    return controls;
}

// An attribute can't hold a report.
std::vector<std::string> ControlsForAttributes(const PZV_PAINTER& painter) {
    std::vector<std::string> names;
    for (const PZV_CONTROLROW& row : pzvListControls(painter))
        if (xmltemplate::canBeReferredTo(row.kind) && row.kind != PZV_KIND::REPORT) names.push_back(row.name);
    return names;
}

// The commands that make a new node have no edited one, so their dialogs start out blank.
std::string ValueOf(const IKX_XmlNode* node) {
    return node ? node->GetNodeValue() : std::string();
}

// This only grays and never enables, so calls whose commands overlap add up: a command stays gray
// if one of them found it unusable.
void GrayIf(bool unusable, HMENU menu, std::initializer_list<unsigned> commands) {
    for (const unsigned command : commands)
        if (unusable) EnableMenuItem(menu, command, MF_BYCOMMAND | MF_GRAYED);
}

// ---- Commands that menus offer for a node ----
constexpr std::initializer_list<unsigned> kAddTexts = {IDM_ZEVOFORM_CONTROL_REFERENCE,
                                                       IDM_ZEVOFORM_EXPRESSION, IDM_TEXT_3271};
// The first list puts text into the selected node, this one puts it before the node. They are
// grayed for different reasons, so they are kept apart.
constexpr std::initializer_list<unsigned> kInsertTexts = {IDM_ZEVOFORM_CONTROL_REFERENCE_3277,
                                                          IDM_ZEVOFORM_EXPRESSION_3278, IDM_TEXT_3279};
// What can't stand outside the root element. Comments and instructions are missing here because
// XML allows them there.
constexpr std::initializer_list<unsigned> kInsertContent = {
    IDM_ELEMENT_3276, IDM_ZEVOFORM_CONTROL_REFERENCE_3277, IDM_ZEVOFORM_EXPRESSION_3278, IDM_TEXT_3279,
    IDM_CDATA_SECTION_3280};

// The root has a menu of its own, while details, groups and plain elements share one, in which
// ShowBandStates marks what the element starts.
unsigned MenuFor(Kind kind) {
    switch (kind) {
        case Kind::Declaration:
            return menus::kXmlDeclaration;
        case Kind::DocumentType:
            return menus::kDocumentType;
        case Kind::Root:
            return menus::kRootElement;
        case Kind::Detail:
        case Kind::Element:
        case Kind::Group:
            return menus::kElement;
        default:
            return menus::kTemplateContent;
    }
}

// An element that already starts a band keeps that command usable, because choosing it again takes
// the band away.
void ShowBandStates(HMENU menu, const PZV_PAINTER& painter, const Document& document,
                    const IKX_XmlNode& element, Kind kind) {
    // The last group of the design needs no header, as the detail stands for it. With three
    // groups, one header leaves room (1 + 1 < 3), but two don't (2 + 1 < 3 is false). With one
    // group or none there is never room.
    const bool hasRoom = document.groupHeaders() + 1 < std::ssize(painter.object->groups);
    const bool mayBeGroup =
        kind == Kind::Group || (kind == Kind::Element && hasRoom && document.canStartGroupHeader(element));
    // A composite has no rows to repeat, so its plain elements can't start a detail.
    const bool mayBeDetail =
        kind == Kind::Detail || (kind == Kind::Element && painter.style() != PZV_STYLE::COMPOSITE);
    GrayIf(!mayBeDetail, menu, {IDM_STARTS_DETAIL});
    GrayIf(!mayBeGroup, menu, {IDM_STARTS_GROUP_HEADER});
    if (kind == Kind::Detail) CheckMenuItem(menu, IDM_STARTS_DETAIL, MF_BYCOMMAND | MF_CHECKED);
    if (kind == Kind::Group) CheckMenuItem(menu, IDM_STARTS_GROUP_HEADER, MF_BYCOMMAND | MF_CHECKED);
}

}  // namespace

// Shows the menu for the node under the pointer, or the one for the whole template when there is
// none. What is chosen arrives as a command at the window, since TrackPopupMenu isn't asked to
// return it.
void CKXWS_ExpTemplateXMLView::contextMenu() {
    POINT point;
    GetCursorPos(&point);
    const HTREEITEM item = tree_.itemAt(point);
    const Node* node = tree_.nodeOf(item);
    // The commands work on the selected node, not on the one clicked, so the two have to be made
    // the same first.
    if (node) tree_.select(node);
    const Kind kind = tree_.kindOf(item);
    const win32::Owned menu(LoadMenu(zvResources(), node ? MenuFor(kind) : menus::kTemplate));
    if (!node) {
        GrayIf(document_.name.empty(), menu, {IDM_DELETE_3259});
    } else {
        // Nodes at the top are children of the document itself: the root and what stands beside
        // it.
        const bool isAtTop = node->GetParentNode() == &document_.nodes();
        // A document has at most one declaration and one document type.
        GrayIf(document_.declaration(), menu, {IDM_XML_DECLARATION});
        GrayIf(document_.nodes().GetDoctype(), menu, {IDM_DOCUMENT_TYPE});
        GrayIf(Document::holdsText(*node), menu, kAddTexts);
        // Two texts side by side would be read back as one, so none is offered in front of a text.
        GrayIf(
            node->GetNodeType() == KX_XMLNODETYPE::TEXT || Document::holdsText(*node->GetParentNode(), node),
            menu, kInsertTexts);
        // Inserting puts the new node beside the selected one, which at the top would be outside
        // the root.
        GrayIf(isAtTop, menu, kInsertContent);
        ShowBandStates(menu, *painter_, document_, *node, kind);
    }
    // A loaded menu is a menu bar, and the popup to show is its first submenu.
    TrackPopupMenu(GetSubMenu(menu, 0), TPM_RIGHTBUTTON, point.x, point.y, window());
}

// Tells the document where a command's result goes: in place of the selected node, into it, or
// before it under the same parent. The last case reads the node's parent, so a node must be
// selected.
xmltemplate::Place CKXWS_ExpTemplateXMLView::placeFor(Target target) const {
    Node* node = tree_.selected();
    switch (target) {
        case Target::Edited:
            return {.edited = node};
        case Target::Parent:
            return {.parent = node};
        default:
            return {.parent = node->GetParentNode(), .before = node};
    }
}

// Finds the command in one of two tables. Those for the template run without a place, those for a
// node get the one that placeFor makes from the selection.
void CKXWS_ExpTemplateXMLView::runCommand(unsigned id) {
    using View = CKXWS_ExpTemplateXMLView;
    using enum Target;
    struct TemplateCommand {
        unsigned id;
        void (View::*run)();
    };
    static constexpr TemplateCommand kTemplateCommands[] = {
        {IDM_NEW, &View::newTemplate},
        {IDM_NEW_DEFAULT, &View::newDefaultTemplate},
        {IDM_OPEN_3256, &View::openTemplateDialog},
        {IDM_SAVE_3257, &View::saveTemplate},
        {IDM_SAVE_AS_3258, &View::saveTemplateAs},
        {IDM_DELETE_3259, &View::deleteOpenTemplate},
        {IDM_SCHEMA_OPTIONS, &View::schemaOptions},
    };
    // The target is what tells apart commands that share a method: IDM_COMMENT puts a comment
    // before the selected node, IDM_COMMENT_3273 puts one into it.
    struct NodeCommand {
        unsigned id;
        Target target;
        void (View::*run)(const Place& place);
    };
    static constexpr NodeCommand kNodeCommands[] = {
        {IDM_EDIT, Edited, &View::editDeclaration},
        {IDM_EDIT_3262, Edited, &View::editDocType},
        {IDM_EDIT_3266, Edited, &View::editElement},
        {IDM_EDIT_ADD_ATTRIBUTE, Edited, &View::editAttributes},
        {IDM_EDIT_3282, Edited, &View::editNode},
        {IDM_DELETE_3283, Edited, &View::deleteNode},
        {IDM_STARTS_DETAIL, Edited, &View::startDetail},
        {IDM_STARTS_GROUP_HEADER, Edited, &View::startGroupHeader},
        {IDM_XML_DECLARATION, Next, &View::editDeclaration},
        {IDM_DOCUMENT_TYPE, Next, &View::editDocType},
        {IDM_COMMENT, Next, &View::editComment},
        {IDM_PROCESSING_INSTRUCTION, Next, &View::editInstruction},
        {IDM_ELEMENT_3276, Next, &View::editElement},
        {IDM_ZEVOFORM_CONTROL_REFERENCE_3277, Next, &View::editControlReference},
        {IDM_ZEVOFORM_EXPRESSION_3278, Next, &View::editExpression},
        {IDM_TEXT_3279, Next, &View::editText},
        {IDM_CDATA_SECTION_3280, Next, &View::editCData},
        {IDM_ELEMENT, Parent, &View::editElement},
        {IDM_ZEVOFORM_CONTROL_REFERENCE, Parent, &View::editControlReference},
        {IDM_ZEVOFORM_EXPRESSION, Parent, &View::editExpression},
        {IDM_TEXT_3271, Parent, &View::editText},
        {IDM_CDATA_SECTION, Parent, &View::editCData},
        {IDM_COMMENT_3273, Parent, &View::editComment},
        {IDM_PROCESSING_INSTRUCTION_3274, Parent, &View::editInstruction},
    };
    // While a person types in the tree, the editing commands belong to the typed text. Without
    // this check first, Delete would go on to remove the node.
    if (isActive() && pzvIsTypedIn(tree_.window()) && pzvEditLine(tree_.window(), id)) return;
    // The general Delete command means the selected node while this view is active. It has to be
    // translated before the tables are searched, as they know only the view's own number.
    if (isActive() && id == IDM_DELETE) id = IDM_DELETE_3283;
    const auto ofTemplate = std::ranges::find(kTemplateCommands, id, &TemplateCommand::id);
    const auto ofNode = std::ranges::find(kNodeCommands, id, &NodeCommand::id);
    // The methods below read the root without asking, for example for the name of a new document
    // type, so nothing runs before there is one.
    if (!document_.root()) return;
    if (ofTemplate != std::end(kTemplateCommands)) (this->*ofTemplate->run)();
    if (ofNode != std::end(kNodeCommands) && tree_.selected()) (this->*ofNode->run)(placeFor(ofNode->target));
}

// The dialogs hand over what was entered, and stay open when the document refuses it.
bool CKXWS_ExpTemplateXMLView::take(HWND owner, const Node* made) {
    // The editing methods pass on what the document returned. Null means refused: the error is
    // shown over the owner, usually the dialog still open, and the false keeps that dialog from
    // closing.
    if (!made) {
        pzvTellTemplateError(owner, document_.getLastError());
        return false;
    }
    changed();
    tree_.select(made);
    return true;
}

// ---- One command for each kind of node ----

void CKXWS_ExpTemplateXMLView::editDeclaration(const Place& place) {
    // A new declaration starts with the default encoding. The place only tells whether there is
    // one to show, since a document has a single declaration and needs no position for it.
    PZV_XMLDECLARATION declaration{.encoding = std::string(zveGetDefaultXmlEncoding())};
    if (place.edited) {
        const IKX_XmlDeclaration& known = *document_.declaration();
        declaration = {known.GetVersion(), document_.encoding(), known.GetStandalone() == "yes"};
    }
    pzvXmlDeclarationDialog(window(), declaration, [&](HWND dialog, const PZV_XMLDECLARATION& entered) {
        // A version left empty becomes 1.0, because XML requires one in the declaration.
        return take(dialog,
                    document_.setXmlDeclaration(entered.version.empty() ? "1.0" : entered.version,
                                                entered.encoding, entered.isStandalone ? "yes" : "no"));
    });
}

void CKXWS_ExpTemplateXMLView::editDocType(const Place& place) {
    // The name in a document type has to match the root element for the document to be valid, so
    // the root's name is suggested.
    PZV_XMLDOCTYPE type{.name = document_.root()->GetTagName()};
    if (place.edited) {
        const IKX_XmlDocumentType& known = *document_.nodes().GetDoctype();
        // An existing type replaces the suggestion completely, even if its name differs from the
        // root's.
        type = {known.GetName(), known.GetPublicId(), known.GetSystemId(), known.GetInternalSubset()};
    }
    pzvXmlDocTypeDialog(window(), type, [this](HWND dialog, const PZV_XMLDOCTYPE& entered) {
        return take(dialog, document_.setDocType(entered.name, entered.publicId, entered.systemId,
                                                 entered.internalSubset));
    });
}

// An element with attributes opens the dialog that shows them. One without, or a new one, only
// needs a name, which goes through editLabel.
void CKXWS_ExpTemplateXMLView::editElement(const Place& place) {
    if (place.edited && !Document::attributesOf(*place.edited).empty())
        editAttributes(place);
    else
        editLabel(place, Kind::Element);
}

// Needs an existing element. The values are split for the dialog and joined again when it hands
// them back.
void CKXWS_ExpTemplateXMLView::editAttributes(const Place& place) {
    IKX_XmlElement& edited = *kxvmGetXmlService().AsElement(place.edited);
    const std::vector<std::string> controls = ControlsForAttributes(*painter_);
    PZV_XMLELEMENT element{edited.GetTagName(), {}};
    for (const IKX_XmlAttribute* attribute : Document::attributesOf(edited)) {
        const auto [text, condition] = xmltemplate::splitValue(attribute->GetNodeValue());
        // The dialog has one field for a control and one for free text, and a value fills just one
        // of them. With a control called price, the text price goes into the first, while price *
        // 2 goes into the second.
        const bool isControl = std::ranges::find(controls, text) != controls.end();
        element.attributes.push_back({attribute->GetNodeName(), isControl ? text : std::string(),
                                      isControl ? std::string() : text, condition});
    }
    const auto taken = [&](HWND dialog, const PZV_XMLELEMENT& entered) {
        std::vector<xmltemplate::NamedValue> values;
        // Text wins over a chosen control when both are there, and the condition is joined to
        // whichever is used.
        for (const auto& [name, control, text, condition] : entered.attributes)
            values.push_back({name, xmltemplate::joinValue({text.empty() ? control : text, condition})});
        // Clearing the name doesn't rename the element: it keeps the one it had.
        const std::string& name = entered.name.empty() ? element.name : entered.name;
        return take(dialog, document_.setElement(name, values, edited));
    };
    // The functions handed over refer to locals of this method, so they must not be called after
    // it returns.
    pzvXmlAttributesDialog(
        window(), element, controls,
        [this](HWND owner, const std::string& known) { return askCondition(owner, known); }, taken);
}

std::optional<std::string> CKXWS_ExpTemplateXMLView::askCondition(HWND owner,
                                                                  const std::string& known) const {
    // A condition may be empty, which is how a person takes one away. An empty optional says that
    // nothing was entered.
    return pzvExpressionDialog(*painter_, owner, {.text = known, .mayBeEmpty = true});
}

void CKXWS_ExpTemplateXMLView::editControlReference(const Place& place) {
    pzvXmlControlRefDialog(window(), ControlsToReferTo(*painter_), ValueOf(place.edited),
                           [&](HWND dialog, const std::string& name) {
                               return take(dialog, document_.setControlReference(name, place));
                           });
}

void CKXWS_ExpTemplateXMLView::editExpression(const Place& place) {
    // An expression is stored in the same way as a reference to a control, so both go through
    // setControlReference. Leaving the dialog or entering nothing changes nothing. The dialog is
    // over by the time the document is asked, so an error is shown over the view.
    const auto entered = pzvExpressionDialog(*painter_, window(), {.text = ValueOf(place.edited)});
    if (entered && !entered->empty()) take(window(), document_.setControlReference(*entered, place));
}

void CKXWS_ExpTemplateXMLView::editCData(const Place& place) {
    // A CDATA section can carry a condition inside its value, as an attribute can. It is split off
    // for the dialog and joined again before the document gets it.
    const auto [text, condition] = xmltemplate::splitValue(ValueOf(place.edited));
    pzvXmlCDataDialog(
        window(), {text, condition},
        [this](HWND owner, const std::string& known) { return askCondition(owner, known); },
        [&](HWND dialog, const PZV_XMLCDATA& entered) {
            const std::string value = xmltemplate::joinValue({entered.text, entered.condition});
            return take(dialog, document_.setCDataSection(value, place));
        });
}

void CKXWS_ExpTemplateXMLView::editComment(const Place& place) {
    pzvXmlCommentDialog(window(), ValueOf(place.edited), [&](HWND dialog, const std::string& text) {
        return take(dialog, document_.setComment(text, place));
    });
}

void CKXWS_ExpTemplateXMLView::editInstruction(const Place& place) {
    // An instruction keeps its target as the node's name and its data as the node's value. A new
    // one starts with both empty.
    PZV_XMLINSTRUCTION instruction;
    if (place.edited) instruction = {place.edited->GetNodeName(), place.edited->GetNodeValue()};
    pzvXmlInstructionDialog(window(), instruction, [&](HWND dialog, const PZV_XMLINSTRUCTION& entered) {
        return take(dialog, document_.setProcessingInstruction(entered.target, entered.data, place));
    });
}

// Chooses the dialog by the kind shown in the tree. The place comes from the same selection, so
// the kind and the edited node belong together.
void CKXWS_ExpTemplateXMLView::editNode(const Place& place) {
    switch (tree_.kindOf(tree_.selectedItem())) {
        case Kind::Declaration:
            return editDeclaration(place);
        case Kind::DocumentType:
            return editDocType(place);
        // These four differ only in the kind of control that is named, so one dialog serves them.
        case Kind::Column:
        case Kind::Compute:
        case Kind::Report:
        case Kind::Label:
            return editControlReference(place);
        case Kind::Expression:
            return editExpression(place);
        case Kind::Text:
            return editText(place);
        case Kind::Cdata:
            return editCData(place);
        case Kind::Comment:
            return editComment(place);
        case Kind::Instruction:
            return editInstruction(place);
        // The root, the detail, groups and plain elements are all edited as elements.
        default:
            return editElement(place);
    }
}

void CKXWS_ExpTemplateXMLView::deleteNode(const Place& place) {
    // The root is ruled out before the question is asked, since a template can't do without it.
    if (place.edited == document_.root() ||
        pzvMessageFromId(*painter_, window(), MB_YESNO | MB_ICONQUESTION, texts::kRemoveNode) != IDYES)
        return;
    document_.remove(*place.edited);
    changed();
}

// The groups follow the detail: they have to be chosen anew.
void CKXWS_ExpTemplateXMLView::startDetail(const Place& place) {
    // Choosing the command on the present detail takes the detail away, which is what the null
    // stands for.
    const bool wasDetail = place.edited == document_.detail();
    document_.startDetail(wasDetail ? nullptr : kxvmGetXmlService().AsElement(place.edited));
    document_.clearGroupHeaders();
    changed();
}

// Works as a switch: an element that starts a group stops doing so, another one begins to.
void CKXWS_ExpTemplateXMLView::startGroupHeader(const Place& place) {
    document_.startGroup(*kxvmGetXmlService().AsElement(place.edited),
                         Document::bandOf(*place.edited) != xmltemplate::Band::Group);
    changed();
}
