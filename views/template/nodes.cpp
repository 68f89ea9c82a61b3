// What a person does with the nodes of the open template: commands, menus and dialogs.
#include <algorithm>

#include "dialogs/columns/expression.h"
#include "painter/object/messages.h"
#include "resources/resources.h"
#include "views/control_list.h"
#include "views/template/view.h"

using xmltemplate::Document;
using xmltemplate::Kind;

namespace {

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

std::string ValueOf(const IKX_XmlNode* node) {
    return node ? node->GetNodeValue() : std::string();
}

void GrayIf(bool unusable, HMENU menu, std::initializer_list<unsigned> commands) {
    for (const unsigned command : commands)
        if (unusable) EnableMenuItem(menu, command, MF_BYCOMMAND | MF_GRAYED);
}

// ---- Commands that menus offer for a node ----
constexpr unsigned kDeleteTemplate = 3259;
constexpr unsigned kXmlDeclaration = 3263;
constexpr unsigned kDocumentType = 3275;
constexpr unsigned kStartsDetail = 3281;
constexpr unsigned kStartsGroupHeader = 3284;
constexpr std::initializer_list<unsigned> kAddTexts = {3269, 3270, 3271};
constexpr std::initializer_list<unsigned> kInsertTexts = {3277, 3278, 3279};
constexpr std::initializer_list<unsigned> kInsertContent = {3276, 3277, 3278, 3279, 3280};

unsigned MenuFor(Kind kind) {
    switch (kind) {
        case Kind::DECLARATION:
            return 3194;
        case Kind::DOCUMENT_TYPE:
            return 3195;
        case Kind::ROOT:
            return 3190;
        case Kind::DETAIL:
        case Kind::ELEMENT:
        case Kind::GROUP:
            return 3192;
        default:
            return 3191;
    }
}

void ShowBandStates(HMENU menu, const PZV_PAINTER& painter, const Document& document,
                    const IKX_XmlNode& element, Kind kind) {
    const bool hasRoom = document.groupHeaders() + 1 < std::ssize(painter.object->groups);
    const bool mayBeGroup =
        kind == Kind::GROUP || (kind == Kind::ELEMENT && hasRoom && document.canStartGroupHeader(element));
    const bool mayBeDetail =
        kind == Kind::DETAIL || (kind == Kind::ELEMENT && painter.style() != PZV_STYLE::COMPOSITE);
    GrayIf(!mayBeDetail, menu, {kStartsDetail});
    GrayIf(!mayBeGroup, menu, {kStartsGroupHeader});
    if (kind == Kind::DETAIL) CheckMenuItem(menu, kStartsDetail, MF_BYCOMMAND | MF_CHECKED);
    if (kind == Kind::GROUP) CheckMenuItem(menu, kStartsGroupHeader, MF_BYCOMMAND | MF_CHECKED);
}

}  // namespace

void CKXWS_ExpTemplateXMLView::contextMenu() {
    constexpr unsigned kTemplateMenu = 3193;
    POINT point;
    GetCursorPos(&point);
    const HTREEITEM item = tree_.itemAt(point);
    const Node* node = tree_.nodeOf(item);
    if (node) tree_.select(node);
    const Kind kind = tree_.kindOf(item);
    const HMENU menu = LoadMenu(zvResources(), node ? MenuFor(kind) : kTemplateMenu);
    if (!node) {
        GrayIf(document_.name.empty(), menu, {kDeleteTemplate});
    } else {
        const bool isAtTop = node->GetParentNode() == &document_.nodes();
        GrayIf(document_.declaration(), menu, {kXmlDeclaration});
        GrayIf(document_.nodes().GetDoctype(), menu, {kDocumentType});
        GrayIf(Document::holdsText(*node), menu, kAddTexts);
        GrayIf(
            node->GetNodeType() == KX_XMLNODETYPE::TEXT || Document::holdsText(*node->GetParentNode(), node),
            menu, kInsertTexts);
        GrayIf(isAtTop, menu, kInsertContent);
        ShowBandStates(menu, *painter_, document_, *node, kind);
    }
    TrackPopupMenu(GetSubMenu(menu, 0), TPM_RIGHTBUTTON, point.x, point.y, window());
    DestroyMenu(menu);
}

xmltemplate::Place CKXWS_ExpTemplateXMLView::placeFor(Target target) const {
    Node* node = tree_.selected();
    switch (target) {
        case Target::EDITED:
            return {.edited = node};
        case Target::PARENT:
            return {.parent = node};
        default:
            return {.parent = node->GetParentNode(), .before = node};
    }
}

void CKXWS_ExpTemplateXMLView::runCommand(unsigned id) {
    using View = CKXWS_ExpTemplateXMLView;
    using enum Target;
    struct TemplateCommand {
        unsigned id;
        void (View::*run)();
    };
    static constexpr TemplateCommand kTemplateCommands[] = {
        {3254, &View::newTemplate},        {3255, &View::newDefaultTemplate},
        {3256, &View::openTemplateDialog}, {3257, &View::saveTemplate},
        {3258, &View::saveTemplateAs},     {kDeleteTemplate, &View::deleteOpenTemplate},
        {3326, &View::schemaOptions},
    };
    struct NodeCommand {
        unsigned id;
        Target target;
        void (View::*run)(const Place& place);
    };
    static constexpr NodeCommand kNodeCommands[] = {
        {3261, EDITED, &View::editDeclaration},
        {3262, EDITED, &View::editDocType},
        {3266, EDITED, &View::editElement},
        {3267, EDITED, &View::editAttributes},
        {3282, EDITED, &View::editNode},
        {3283, EDITED, &View::deleteNode},
        {kStartsDetail, EDITED, &View::startDetail},
        {kStartsGroupHeader, EDITED, &View::startGroupHeader},
        {kXmlDeclaration, NEXT, &View::editDeclaration},
        {kDocumentType, NEXT, &View::editDocType},
        {3264, NEXT, &View::editComment},
        {3265, NEXT, &View::editInstruction},
        {3276, NEXT, &View::editElement},
        {3277, NEXT, &View::editControlReference},
        {3278, NEXT, &View::editExpression},
        {3279, NEXT, &View::editText},
        {3280, NEXT, &View::editCData},
        {3268, PARENT, &View::editElement},
        {3269, PARENT, &View::editControlReference},
        {3270, PARENT, &View::editExpression},
        {3271, PARENT, &View::editText},
        {3272, PARENT, &View::editCData},
        {3273, PARENT, &View::editComment},
        {3274, PARENT, &View::editInstruction},
    };
    const auto ofTemplate = std::ranges::find(kTemplateCommands, id, &TemplateCommand::id);
    const auto ofNode = std::ranges::find(kNodeCommands, id, &NodeCommand::id);
    if (!document_.root()) return;
    if (ofTemplate != std::end(kTemplateCommands)) (this->*ofTemplate->run)();
    if (ofNode != std::end(kNodeCommands) && tree_.selected()) (this->*ofNode->run)(placeFor(ofNode->target));
}

// The dialogs hand over what was entered, and stay open when the document refuses it.
bool CKXWS_ExpTemplateXMLView::take(HWND owner, const Node* made) {
    if (!made) {
        pzvTellTemplateError(owner, document_.getLastError());
        return false;
    }
    showTemplate();
    tree_.select(made);
    return true;
}

// ---- One command for each kind of node ----

void CKXWS_ExpTemplateXMLView::editDeclaration(const Place& place) {
    PZV_XMLDECLARATION declaration{.encoding = std::string(zveGetDefaultXmlEncoding())};
    if (place.edited) {
        const IKX_XmlDeclaration& known = *document_.declaration();
        declaration = {known.GetVersion(), document_.encoding(), known.GetStandalone() == "yes"};
    }
    pzvXmlDeclarationDialog(window(), declaration, [&](HWND dialog, const PZV_XMLDECLARATION& entered) {
        return take(dialog,
                    document_.setXmlDeclaration(entered.version.empty() ? "1.0" : entered.version,
                                                entered.encoding, entered.isStandalone ? "yes" : "no"));
    });
}

void CKXWS_ExpTemplateXMLView::editDocType(const Place& place) {
    PZV_XMLDOCTYPE type{.name = document_.root()->GetTagName()};
    if (place.edited) {
        const IKX_XmlDocumentType& known = *document_.nodes().GetDoctype();
        type = {known.GetName(), known.GetPublicId(), known.GetSystemId(), known.GetInternalSubset()};
    }
    pzvXmlDocTypeDialog(window(), type, [this](HWND dialog, const PZV_XMLDOCTYPE& entered) {
        return take(dialog, document_.setDocType(entered.name, entered.publicId, entered.systemId,
                                                 entered.internalSubset));
    });
}

void CKXWS_ExpTemplateXMLView::editElement(const Place& place) {
    if (place.edited && !Document::attributesOf(*place.edited).empty())
        editAttributes(place);
    else
        editLabel(place, Kind::ELEMENT);
}

void CKXWS_ExpTemplateXMLView::editAttributes(const Place& place) {
    IKX_XmlElement& edited = *kxvmGetXmlService().AsElement(place.edited);
    const std::vector<std::string> controls = ControlsForAttributes(*painter_);
    PZV_XMLELEMENT element{edited.GetTagName(), {}};
    for (const IKX_XmlAttribute* attribute : Document::attributesOf(edited)) {
        const auto [text, condition] = xmltemplate::splitValue(attribute->GetNodeValue());
        const bool isControl = std::ranges::find(controls, text) != controls.end();
        element.attributes.push_back({attribute->GetNodeName(), isControl ? text : std::string(),
                                      isControl ? std::string() : text, condition});
    }
    const auto taken = [&](HWND dialog, const PZV_XMLELEMENT& entered) {
        std::vector<xmltemplate::NamedValue> values;
        for (const auto& [name, control, text, condition] : entered.attributes)
            values.push_back({name, xmltemplate::joinValue({text.empty() ? control : text, condition})});
        const std::string& name = entered.name.empty() ? element.name : entered.name;
        return take(dialog, document_.setElement(name, values, edited));
    };
    pzvXmlAttributesDialog(
        window(), element, controls,
        [this](HWND owner, const std::string& known) { return askCondition(owner, known); }, taken);
}

std::optional<std::string> CKXWS_ExpTemplateXMLView::askCondition(HWND owner,
                                                                  const std::string& known) const {
    return pzvExpressionDialog(*painter_, owner, {.text = known, .mayBeEmpty = true});
}

void CKXWS_ExpTemplateXMLView::editControlReference(const Place& place) {
    pzvXmlControlRefDialog(window(), ControlsToReferTo(*painter_), ValueOf(place.edited),
                           [&](HWND dialog, const std::string& name) {
                               return take(dialog, document_.setControlReference(name, place));
                           });
}

void CKXWS_ExpTemplateXMLView::editExpression(const Place& place) {
    const auto entered = pzvExpressionDialog(*painter_, window(), {.text = ValueOf(place.edited)});
    if (entered && !entered->empty()) take(window(), document_.setControlReference(*entered, place));
}

void CKXWS_ExpTemplateXMLView::editCData(const Place& place) {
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
    PZV_XMLINSTRUCTION instruction;
    if (place.edited) instruction = {place.edited->GetNodeName(), place.edited->GetNodeValue()};
    pzvXmlInstructionDialog(window(), instruction, [&](HWND dialog, const PZV_XMLINSTRUCTION& entered) {
        return take(dialog, document_.setProcessingInstruction(entered.target, entered.data, place));
    });
}

void CKXWS_ExpTemplateXMLView::editNode(const Place& place) {
    switch (tree_.kindOf(tree_.selectedItem())) {
        case Kind::DECLARATION:
            return editDeclaration(place);
        case Kind::DOCUMENT_TYPE:
            return editDocType(place);
        case Kind::COLUMN:
        case Kind::COMPUTE:
        case Kind::REPORT:
        case Kind::LABEL:
            return editControlReference(place);
        case Kind::EXPRESSION:
            return editExpression(place);
        case Kind::TEXT:
            return editText(place);
        case Kind::CDATA:
            return editCData(place);
        case Kind::COMMENT:
            return editComment(place);
        case Kind::INSTRUCTION:
            return editInstruction(place);
        default:
            return editElement(place);
    }
}

void CKXWS_ExpTemplateXMLView::deleteNode(const Place& place) {
    constexpr unsigned kRemove = 8352;
    if (place.edited == document_.root() ||
        pzvMessageFromId(*painter_, window(), MB_YESNO | MB_ICONQUESTION, kRemove) != IDYES)
        return;
    document_.remove(*place.edited);
    showTemplate();
}

// The groups follow the detail: they have to be chosen anew.
void CKXWS_ExpTemplateXMLView::startDetail(const Place& place) {
    const bool wasDetail = place.edited == document_.detail();
    document_.startDetail(wasDetail ? nullptr : kxvmGetXmlService().AsElement(place.edited));
    document_.clearGroupHeaders();
    showTemplate();
}

void CKXWS_ExpTemplateXMLView::startGroupHeader(const Place& place) {
    document_.startGroup(*kxvmGetXmlService().AsElement(place.edited),
                         Document::bandOf(*place.edited) != xmltemplate::Band::GROUP);
    showTemplate();
}
