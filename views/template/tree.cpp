/*
 * Mirrors an XML template in a Win32 tree view, with one item for each node shown. An item carries
 * its node's pointer in lParam and its Kind as picture number, so nodeOf() and kindOf() read both
 * back from the control and no second map is kept. show() walks nodes and items side by side:
 * itemFor() finds, reuses or inserts an item, assign() fills it, and leftovers are deleted. The
 * pointers don't own the nodes, so the items have to be cleared before their document is replaced.
 */
#include "views/template/tree.h"

#include <algorithm>

#include "dialogs/form/lists.h"
#include "host/commands.h"
#include "resources/resources.h"

namespace xmltemplate {
namespace {

// A COLORREF keeps blue in its third byte and red in the lowest: 0x800000 is dark blue, 0x000080
// dark red.
constexpr COLORREF kNavy = 0x800000;
constexpr COLORREF kMaroon = 0x000080;
constexpr COLORREF kBlack = 0;
constexpr COLORREF kGray = 0x808080;

// Controls have the pictures of the commands that insert them.
struct Look {
    unsigned picture;
    COLORREF color;
    bool bold = false;
};
// Indexed by Kind, with one row for each enumerator in the same order; create() makes the pictures
// in this order too. Kind::Column is 5, so it takes the sixth row, the one with IDM_COLUMN. A new
// kind needs its row at the matching place, or later ones get the wrong look.
constexpr Look kLooks[] = {
    {2911, kNavy},
    {2911, kNavy},
    {2912, kMaroon},
    {2913, kMaroon},
    {2913, kMaroon},
    {IDM_COLUMN, kBlack, true},
    {IDM_COMPUTED_FIELD, kBlack, true},
    {IDM_REPORT, kBlack, true},
    {IDM_TEXT, kBlack, true},
    {2915, kBlack, true},
    {2916, kBlack},
    {2918, kNavy},
    {2914, kBlack},
    {2919, kNavy},
    {2920, kMaroon},
};
const Look& LookOf(Kind kind) {
    return kLooks[static_cast<std::size_t>(kind)];
}

Kind KindOfElement(const Document& document, const IKX_XmlNode& element) {
    if (&element == document.root()) return Kind::Root;
    switch (Document::bandOf(element)) {
        case Band::Detail:
            return Kind::Detail;
        case Band::Group:
            return Kind::Group;
        default:
            return Kind::Element;
    }
}

Kind KindOfText(const std::string& text, const References& references) {
    switch (references.controlNamed(text)) {
        case PZV_KIND::COLUMN:
            return Kind::Column;
        case PZV_KIND::COMPUTE:
            return Kind::Compute;
        case PZV_KIND::REPORT:
            return Kind::Report;
        case PZV_KIND::TEXT:
            return Kind::Label;
        default:
            return references.isExpression(text) ? Kind::Expression : Kind::Text;
    }
}

std::string ElementLabel(const IKX_XmlNode& element, const References& references) {
    std::string label = element.GetNodeName();
    for (const IKX_XmlAttribute* attribute : Document::attributesOf(element)) {
        const std::string& value = attribute->GetNodeValue();
        // Quotes mark a literal: where price is a control, the label reads item id=price,
        // otherwise item id="price".
        const std::string quote = references.isBound(value) ? "" : "\"";
        label += " " + attribute->GetNodeName() + "=" + quote + value + quote;
    }
    return label;
}

// The declaration must exist; LabelOf() calls this for a declaration node. The encoding comes from
// the document. Gives for instance ?xml version="1.0" encoding="UTF-8" standalone="yes" ?, without
// the standalone part if that is empty.
std::string DeclarationLabel(const Document& document) {
    const IKX_XmlDeclaration& declaration = *document.declaration();
    const std::string& standalone = declaration.GetStandalone();
    return "?xml version=\"" + declaration.GetVersion() + "\" encoding=\"" + document.encoding() + "\" " +
           (standalone.empty() ? "" : "standalone=\"" + standalone + "\" ") + "?";
}

std::string LabelOf(const Document& document, const IKX_XmlNode& node, const References& references) {
    const std::string &name = node.GetNodeName(), &value = node.GetNodeValue();
    switch (node.GetNodeType()) {
        case KX_XMLNODETYPE::XML_DECLARATION:
            return DeclarationLabel(document);
        case KX_XMLNODETYPE::DOCUMENT_TYPE:
            return "!DOCTYPE " + name + " (Edit for full doctype...)";
        case KX_XMLNODETYPE::ELEMENT:
            return ElementLabel(node, references);
        case KX_XMLNODETYPE::CDATA_SECTION:
            return "! [CDATA [ " + value + " ] ]";
        case KX_XMLNODETYPE::COMMENT:
            return "! -- " + value + " --";
        case KX_XMLNODETYPE::PROCESSING_INSTRUCTION:
            return "?" + name + " " + value + "?";
        default:
            return value;
    }
}

bool IsShown(const IKX_XmlNode& node) {
    return node.GetNodeType() != KX_XMLNODETYPE::ENTITY_REFERENCE;
}

Kind KindOf(const Document& document, const IKX_XmlNode& node, const References& references) {
    switch (node.GetNodeType()) {
        case KX_XMLNODETYPE::XML_DECLARATION:
            return Kind::Declaration;
        case KX_XMLNODETYPE::DOCUMENT_TYPE:
            return Kind::DocumentType;
        case KX_XMLNODETYPE::ELEMENT:
            return KindOfElement(document, node);
        case KX_XMLNODETYPE::CDATA_SECTION:
            return Kind::Cdata;
        case KX_XMLNODETYPE::COMMENT:
            return Kind::Comment;
        case KX_XMLNODETYPE::PROCESSING_INSTRUCTION:
            return Kind::Instruction;
        default:
            return KindOfText(node.GetNodeValue(), references);
    }
}

}  // namespace

void Tree::create(HWND parent) {
    window_ = CreateWindowEx(0, WC_TREEVIEW, "",
                             WS_CHILD | WS_VISIBLE | WS_CLIPSIBLINGS | WS_CLIPCHILDREN | TVS_HASBUTTONS |
                                 TVS_HASLINES | TVS_LINESATROOT | TVS_SHOWSELALWAYS | TVS_EDITLABELS,
                             0, 0, 0, 0, parent, nullptr, zvResources(), nullptr);
    std::vector<unsigned> pictures;
    for (const Look& look : kLooks) pictures.push_back(look.picture);
    images_ = forms::MakePictures(pictures);
    SendMessage(window_, TVM_SETIMAGELIST, 0, reinterpret_cast<LPARAM>(images_.get()));
    SendMessage(window_, TVM_SETINSERTMARKCOLOR, 0, kGray);
}

void Tree::destroy() {
    ImageList_Destroy(images_);
}

HTREEITEM Tree::next(HTREEITEM item, WPARAM relation) const {
    return reinterpret_cast<HTREEITEM>(
        SendMessage(window_, TVM_GETNEXTITEM, relation, reinterpret_cast<LPARAM>(item)));
}

IKX_XmlNode* Tree::nodeOf(HTREEITEM handle) const {
    TVITEM item;
    item.mask = TVIF_PARAM;
    item.hItem = handle;
    SendMessage(window_, TVM_GETITEM, 0, reinterpret_cast<LPARAM>(&item));
    return reinterpret_cast<IKX_XmlNode*>(item.lParam);
}

Kind Tree::kindOf(HTREEITEM handle) const {
    TVITEM item;
    item.mask = TVIF_IMAGE;
    item.hItem = handle;
    SendMessage(window_, TVM_GETITEM, 0, reinterpret_cast<LPARAM>(&item));
    return static_cast<Kind>(item.iImage);
}

// Null also for the document.
HTREEITEM Tree::find(const IKX_XmlNode* node) const {
    std::vector<const IKX_XmlNode*> way;
    // Collects the way up from the node and leaves out the document, which has no parent. For c in
    // a/b/c it holds c, b, a; the loop below takes it from the back, matching a, then b, then c
    // among siblings.
    for (; node && node->GetParentNode(); node = node->GetParentNode()) way.push_back(node);
    HTREEITEM item = nullptr;
    for (; !way.empty(); way.pop_back()) {
        item = next(item, TVGN_CHILD);
        while (item && nodeOf(item) != way.back()) item = next(item, TVGN_NEXT);
        if (!item) return nullptr;
    }
    return item;
}

void Tree::select(const IKX_XmlNode* node) {
    const HTREEITEM item = find(node);
    SendMessage(window_, TVM_SELECTITEM, TVGN_CARET, reinterpret_cast<LPARAM>(item));
    SendMessage(window_, TVM_ENSUREVISIBLE, 0, reinterpret_cast<LPARAM>(item));
}

HTREEITEM Tree::itemAt(POINT point, bool onLabel) const {
    TVHITTESTINFO hit;
    hit.pt = point;
    ScreenToClient(window_, &hit.pt);
    SendMessage(window_, TVM_HITTEST, 0, reinterpret_cast<LPARAM>(&hit));
    // TVHT_ONITEM covers picture and label, not the expand button or the space beside them, where
    // the result is null.
    return hit.flags & (onLabel ? TVHT_ONITEMLABEL : TVHT_ONITEM) ? hit.hItem : nullptr;
}

// ---- Showing a document ----

HTREEITEM Tree::insert(HTREEITEM parent, HTREEITEM before) const {
    TVINSERTSTRUCT insertion;
    insertion.hParent = parent;
    if (before) {
        // The control can only insert behind an item, so the place before b in a, b becomes behind
        // a, and the place before a becomes TVI_FIRST.
        const HTREEITEM previous = next(before, TVGN_PREVIOUS);
        insertion.hInsertAfter = previous ? previous : TVI_FIRST;
    }
    return reinterpret_cast<HTREEITEM>(
        SendMessage(window_, TVM_INSERTITEM, 0, reinterpret_cast<LPARAM>(&insertion)));
}

void Tree::removeItem(HTREEITEM item) {
    SendMessage(window_, TVM_DELETEITEM, 0, reinterpret_cast<LPARAM>(item));
}

void Tree::clear() {
    // Deleting an item takes its children along; for TVI_ROOT that is the whole tree.
    removeItem(TVI_ROOT);
}

void Tree::expand(HTREEITEM item) const {
    SendMessage(window_, TVM_EXPAND, TVE_EXPAND, reinterpret_cast<LPARAM>(item));
}

void Tree::assign(HTREEITEM handle, const IKX_XmlNode* node, Kind kind, const std::string& label) const {
    TVITEM item;
    item.mask = TVIF_TEXT | TVIF_IMAGE | TVIF_SELECTEDIMAGE | TVIF_PARAM | TVIF_STATE;
    item.hItem = handle;
    item.pszText = label;
    std::ranges::replace(item.pszText, '\n', ' ');
    item.iImage = item.iSelectedImage = static_cast<int>(kind);
    item.lParam = reinterpret_cast<LPARAM>(node);
    item.state = LookOf(kind).bold ? TVIS_BOLD : 0;
    // With TVIS_BOLD in the mask, an item that changes from column to plain text loses its bold
    // face, while its open or selected state isn't touched.
    item.stateMask = TVIS_BOLD;
    SendMessage(window_, TVM_SETITEM, 0, reinterpret_cast<LPARAM>(&item));
}

// From the item reached on, the one that shows the node. One whose node was replaced, or is new, shows the
// new one.
HTREEITEM Tree::itemFor(const IKX_XmlNode& node, HTREEITEM parent, HTREEITEM reached) const {
    HTREEITEM found = reached;
    while (found && nodeOf(found) != &node) found = next(found, TVGN_NEXT);
    if (found) return found;
    const IKX_XmlNode* other = nodeOf(reached);
    // An item can be reused if it has no node, as after typeLabel(), or if its node has left this
    // parent. Otherwise its node still comes later in the list, and a new item goes before it:
    // when a, b becomes a, x, b, the item of b is reached at x and x is inserted. The former node
    // is read here, so it must still be allocated when the tree is shown.
    const bool isFree = reached && (!other || other->GetParentNode() != node.GetParentNode());
    return isFree ? reached : insert(parent, reached);
}

void Tree::showChildren(const IKX_XmlNode& node, HTREEITEM parent, const Document& document,
                        const References& references, int depth) const {
    // Nobody works deeper. What a damaged or hostile object has there stays, but isn't shown.
    constexpr int kDeepest = 200;
    if (depth > kDeepest) return;
    const auto removeUntil = [this](HTREEITEM from, HTREEITEM end) {
        while (from && from != end) {
            // Taken before the deletion, after which from is no longer a valid handle.
            const HTREEITEM following = next(from, TVGN_NEXT);
            SendMessage(window_, TVM_DELETEITEM, 0, reinterpret_cast<LPARAM>(from));
            from = following;
        }
    };
    const bool wasEmpty = !next(parent, TVGN_CHILD);
    HTREEITEM reached = next(parent, TVGN_CHILD);
    for (const IKX_XmlNode* child = node.GetFirstChild(); child; child = child->GetNextSibling()) {
        if (!IsShown(*child)) continue;
        const HTREEITEM item = itemFor(*child, parent, reached);
        // Items between reached and the match belong to nodes that are gone or moved. For a, b, c
        // turned into a, c, b, the item of b is deleted at c and b gets a new one. A newly
        // inserted item stands right before reached, and then none must go.
        if (next(item, TVGN_NEXT) != reached) removeUntil(reached, item);
        assign(item, child, KindOf(document, *child, references), LabelOf(document, *child, references));
        showChildren(*child, item, document, references, depth + 1);
        reached = next(item, TVGN_NEXT);
    }
    removeUntil(reached, nullptr);
    // Opens a branch when it gets its first children; later calls leave it as the person set it.
    if (wasEmpty && parent) expand(parent);
}

void Tree::show(const Document& document, const References& references) {
    SendMessage(window_, WM_SETREDRAW, FALSE, 0);
    showChildren(document.nodes(), nullptr, document, references, 0);
    // Draws the line above the detail element; without one, find() gives null, which removes the
    // mark.
    SendMessage(window_, TVM_SETINSERTMARK, FALSE, reinterpret_cast<LPARAM>(find(document.detail())));
    SendMessage(window_, WM_SETREDRAW, TRUE, 0);
}

LRESULT Tree::draw(NMTVCUSTOMDRAW& stage) const {
    if (stage.nmcd.dwDrawStage == CDDS_PREPAINT) return CDRF_NOTIFYITEMDRAW;
    const auto handle = reinterpret_cast<HTREEITEM>(stage.nmcd.dwItemSpec);
    if (handle == selectedItem()) return CDRF_DODEFAULT;
    stage.clrText = LookOf(kindOf(handle)).color;
    return CDRF_NEWFONT;
}

// ---- Typing labels ----

// The message that led here is answered first.
void Tree::editLabel(HTREEITEM item) const {
    PostMessage(window_, TVM_EDITLABEL, 0, reinterpret_cast<LPARAM>(item));
}

// The line in which it is typed gives up the focus, and with it the text.
void Tree::finishLabel() const {
    if (GetFocus() == window_) SetFocus(window_);
}

void Tree::typeLabel(const Place& place, Kind kind) {
    const HTREEITEM parent = find(place.parent);
    const HTREEITEM item = insert(parent, find(place.before));
    // No node yet: nodeOf() tells acceptLabel() by this that the item is new, and the kind says
    // what to make of the text.
    assign(item, nullptr, kind, {});
    expand(parent);
    SendMessage(window_, TVM_SELECTITEM, TVGN_CARET, reinterpret_cast<LPARAM>(item));
    editLabel(item);
}

}  // namespace xmltemplate
